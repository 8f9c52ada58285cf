// A JSON value: what a peer or a file says before anybody knows which record it is, and any value whose kind
// only its reader knows. Members keep their order.
//
//     Json answer = Json::Parse(text);
//     int version = answer["version"].ToInt32();          // a missing or unfit member throws, named
//     Json body = Json::Record({{"userId", id}, {"force", true}});
//
// JsonBinding.h turns described records into this and back.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/Error.h"
#include "engine/data/Describe.h"

namespace Brastel {

// What doesn't fit: where it stands, and why.
class JsonError : public InvalidDataError {
public:
    explicit JsonError(std::string reason, std::string place = "")
        : InvalidDataError(place.empty() ? reason : place + ": " + reason), place(place), reason(reason) {}
    bool HasPlace() const { return !place.empty(); }
    // The same, seen from the record or list around it.
    JsonError Inside(std::string_view outer) const {
        return JsonError(reason, std::string(outer) + (place.empty() || place[0] == '[' ? "" : ".") + place);
    }

private:
    std::string place, reason;
};

class Json {
public:
    enum class Kind { NONE, BOOL, INTEGER, FLOAT, DOUBLE, TEXT, LIST, RECORD };
    struct Member;
    using Elements = std::vector<Json>;
    using Members = std::vector<Member>;

    // Defined below the class: a list of members can only be copied or destroyed once `Member` is complete.
    Json();
    Json(const Json& other);
    Json(Json&& other) noexcept;
    Json& operator=(const Json& other);
    Json& operator=(Json&& other) noexcept;
    ~Json();
    Json(std::nullptr_t);
    Json(std::same_as<bool> auto value);
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    Json(T value);
    Json(float value);
    Json(double value);
    Json(std::string value);
    Json(std::string_view value);
    Json(const char* value);
    template <DescribedEnum T>
    Json(T value);
    static Json List(Elements elements = {});
    static Json Record(std::initializer_list<std::pair<std::string_view, Json>> members = {});

    Kind GetKind() const { return Kind(value.index()); }
    bool IsNone() const { return GetKind() == Kind::NONE; }

    // Each throws a JsonError when the value is of another kind, or doesn't fit.
    bool ToBool() const;
    int32_t ToInt32() const;
    int64_t ToInt64() const;  // also from a number with a point whose fraction is 0
    float ToFloat() const;
    double ToDouble() const;
    const std::string& ToText() const;
    const Elements& GetElements() const;
    const Members& GetMembers() const;
    Elements& GetElements();
    Members& GetMembers();

    // Members of a record. Finding gives null when the member is missing or this isn't a record.
    const Json* Find(std::string_view name) const;
    const Json& operator[](std::string_view name) const;  // throws when it is missing
    Json& Set(std::string_view name, Json value);         // in its old place, or as the last member
    bool Remove(std::string_view name);
    void Add(Json element) { GetElements().push_back(std::move(element)); }

    // Throws a JsonError for a text that isn't JSON or nests deeper than any record does.
    static Json Parse(std::string_view text);
    std::string ToString(bool indented = false) const;

    bool operator==(const Json& other) const;

private:
    std::variant<std::monostate, bool, int64_t, float, double, std::string, Elements, Members> value;
};

struct Json::Member {
    std::string name;
    Json value;
    bool operator==(const Member&) const = default;
};

inline Json::Json() = default;
inline Json::Json(const Json& other) = default;
inline Json::Json(Json&& other) noexcept = default;
inline Json& Json::operator=(const Json& other) = default;
inline Json& Json::operator=(Json&& other) noexcept = default;
inline Json::~Json() = default;
inline Json::Json(std::nullptr_t) {}
inline Json::Json(std::same_as<bool> auto value) : value(value) {}
template <std::integral T>
    requires(!std::same_as<T, bool>)
inline Json::Json(T value) : value(int64_t(value)) {}
inline Json::Json(float value) : value(value) {}
inline Json::Json(double value) : value(value) {}
inline Json::Json(std::string value) : value(std::move(value)) {}
inline Json::Json(std::string_view value) : value(std::string(value)) {}
inline Json::Json(const char* value) : value(std::string(value)) {}
template <DescribedEnum T>
inline Json::Json(T value) : Json(EnumName(value)) {
    if (EnumName(value).empty()) *this = int32_t(value);
}
inline bool Json::operator==(const Json& other) const { return value == other.value; }

}
