// Described records to JSON and back: the form that the backend, the match server and local files share.
//
//     User user = FromJson<User>(answer["user"]);
//     body.Set("localLevel", ToJson(level));
//
// Reading fills a value in place: members that the JSON lacks keep what the constructor gave them, lists and
// maps gain the elements that it holds, members that the record lacks are skipped. Names match exactly or
// else ignoring case. What doesn't fit throws a JsonError that names the record and the member.
//
//     numbers, truth values    null fails
//     std::string, Bytes       null reads as empty; as a member, empty is written as null. Bytes are Base64
//     std::optional, pointers  null reads as null. Take an optional text where a peer tells null from empty
//     records held by value    null leaves what the constructor gave; lists and maps of records skip nulls
//     enumerations             by name; read ignoring case, or as a number
//     OrderedMap               a record; a list of {Key, Value} for keys that aren't texts, numbers or names
//     DateTime                 ISO 8601; also read as milliseconds since 1970 or {_seconds, _nanoseconds}
//     Vector2, Color, ...      {x, y}, {r, g, b, a}, ...; every member is required
//
// A record with `void OnDeserialized()` has it called after reading. Pointers to a base class with a
// JsonFamily hold the kind that the JSON names. Other types join with a FromJson and a ToJson beside them.
//
// What a newer program may have written is read with FromNewerJson. A name that this version doesn't know
// then costs as little as possible, and a line in the log:
//
//     in a list, map or optional member    the innermost one lacks what holds the name
//     in a record within the record        the member keeps what the constructor gave
//     in the record itself                 it says what the record is, so that fails as ever
//
// Levels of the versions 3 to 9 go through here as well: their records hold enumerations as numbers.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/Json.h"
#include "engine/data/JsonRecordType.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/OrderedSet.h"

namespace Brastel {

template <class T>
concept Record = std::is_class_v<T> && Described<T>;

inline void FromJson(const Json& json, bool& value) { value = json.ToBool(); }
inline void FromJson(const Json& json, int32_t& value) { value = json.ToInt32(); }
inline void FromJson(const Json& json, int64_t& value) { value = json.ToInt64(); }
inline void FromJson(const Json& json, float& value) { value = json.ToFloat(); }
inline void FromJson(const Json& json, double& value) { value = json.ToDouble(); }
inline void FromJson(const Json& json, Json& value) { value = json; }
void FromJson(const Json& json, std::string& value);
void FromJson(const Json& json, std::vector<uint8_t>& value);
void FromJson(const Json& json, DateTime& value);
void FromJson(const Json& json, Vector2& value);
void FromJson(const Json& json, Vector2Int& value);
void FromJson(const Json& json, Vector3& value);
void FromJson(const Json& json, Rect& value);
void FromJson(const Json& json, Color& value);
template <DescribedEnum T>
void FromJson(const Json& json, T& value);
template <Record T>
void FromJson(const Json& json, T& record);
template <class T>
void FromJson(const Json& json, std::optional<T>& value);
template <class T>
void FromJson(const Json& json, std::shared_ptr<T>& value);
template <class T>
void FromJson(const Json& json, std::unique_ptr<T>& value);
template <class T>
void FromJson(const Json& json, std::vector<T>& values);
template <class T>
void FromJson(const Json& json, OrderedSet<T>& values);
template <class K, class V>
void FromJson(const Json& json, OrderedMap<K, V>& map);

template <class T>
    requires std::constructible_from<Json, const T&>
Json ToJson(const T& value) {
    return Json(value);
}
Json ToJson(const std::vector<uint8_t>& value);
Json ToJson(const DateTime& value);
Json ToJson(const Vector2& value);
Json ToJson(const Vector2Int& value);
Json ToJson(const Vector3& value);
Json ToJson(const Rect& value);
Json ToJson(const Color& value);
template <Record T>
Json ToJson(const T& record);
template <class T>
Json ToJson(const std::optional<T>& value);
template <class T>
Json ToJson(const std::shared_ptr<T>& value);
template <class T>
Json ToJson(const std::unique_ptr<T>& value);
template <class T>
Json ToJson(const std::vector<T>& values);
template <class T>
Json ToJson(const OrderedSet<T>& values);
template <class K, class V>
Json ToJson(const OrderedMap<K, V>& map);

template <class T>
T FromJson(const Json& json) {
    T value{};
    FromJson(json, value);
    return value;
}

// For answers and messages of servers only: what is saved again must not lose what it has left out.
template <class T>
T FromNewerJson(const Json& json);

}

#include "engine/data/JsonBindingTemplates.h"
#include "engine/data/JsonFamily.h"
