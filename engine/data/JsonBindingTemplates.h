// The templates of JsonBinding.h, which includes this.
#pragma once

#include <array>
#include <bit>
#include <span>

namespace Brastel {

// Inside a catch block: throws on what was caught as a JsonError that names the place.
[[noreturn]] void RethrowInside(std::string_view place);

namespace Detail {

// While one lives, this thread reads what a newer program may have written.
class NewerJsonScope {
public:
    NewerJsonScope();
    ~NewerJsonScope();
    NewerJsonScope(const NewerJsonScope&) = delete;
};

// While one lives, what this thread reads can be left out alone.
class RemovableScope {
public:
    RemovableScope();
    ~RemovableScope();
    RemovableScope(const RemovableScope&) = delete;
};

// Inside a catch block: returns when the element can be left out for what was caught, else throws on.
void LeaveOut(std::string_view place);
void LeaveOut(size_t index);

// An enumeration's entry without its type, so that ReadEnum can be one ordinary function for all
// enumerations instead of a template.
struct EnumEntry {
    std::string_view name;
    int32_t number;
};

// Made at compile time, one table for each enumeration, in the order of its description.
template <DescribedEnum T>
inline constexpr auto ENUM_NUMBERS = [] {
    std::array<EnumEntry, ENUM_ENTRIES<T>.size()> entries{};
    for (size_t n = 0; n < entries.size(); ++n) {
        entries[n] = {ENUM_ENTRIES<T>[n].first, int32_t(ENUM_ENTRIES<T>[n].second)};
    }
    return entries;
}();

int32_t ReadEnum(const Json& json, std::span<const EnumEntry> entries, const std::type_info& type);

template <class K>
concept TextKey = std::same_as<K, std::string> || std::integral<K> || DescribedEnum<K>;

template <TextKey K>
std::string WriteKey(const K& key) {
    if constexpr (std::same_as<K, std::string>) {
        return key;
    } else if constexpr (std::integral<K>) {
        return std::to_string(key);
    } else {
        // A value that no name describes still needs a key, so its number stands in: an
        // undescribed 7 becomes "7".
        std::string_view name = EnumName(key);
        return name.empty() ? std::to_string(int32_t(key)) : std::string(name);
    }
}

int64_t ReadNumberKey(const std::string& text);

template <TextKey K>
K ReadKey(const std::string& text) {
    if constexpr (std::same_as<K, std::string>) {
        return text;
    } else if constexpr (std::integral<K>) {
        // The text is read in 64 bits first; the FromJson of K then does the narrowing, so a key
        // obeys the same range as a value of that type.
        return FromJson<K>(Json(ReadNumberKey(text)));
    } else {
        // Goes the way of an enumeration's value, so with ReadsUnknownNames an unknown name
        // becomes the key T(0).
        return FromJson<K>(Json(text));
    }
}

// Pointers count whatever they point to. An optional doesn't, so a list of optionals keeps its
// nulls as empty elements.
template <class T>
inline constexpr bool IS_RECORD = Record<T>;
template <class T>
inline constexpr bool IS_RECORD<std::shared_ptr<T>> = true;
template <class T>
inline constexpr bool IS_RECORD<std::unique_ptr<T>> = true;

// No record where there should be one: nobody who walks a list or a map expects that.
template <class T>
bool IsSkipped(const Json& element) {
    return IS_RECORD<T> && element.IsNone();
}

// Hands the elements to add one by one. A failure concerns one element: LeaveOut either returns,
// and the walk goes on, or throws and ends it.
template <class T, class Add>
void ReadElements(const Json& json, Add&& add) {
    const RemovableScope scope;
    size_t index = 0;
    for (const Json& element : json.GetElements()) {
        try {
            // The element is read completely before add sees it, so one that fails halfway leaves
            // nothing behind in the container.
            if (!IsSkipped<T>(element)) add(FromJson<T>(element));
        } catch (...) {
            LeaveOut(index);
        }
        // Skipped and failed elements count too, so that the index is the one in the JSON: in a
        // list of a null and a bad record, LeaveOut gets 1.
        ++index;
    }
}

template <class T>
inline constexpr bool IS_OPTIONAL = false;
template <class T>
inline constexpr bool IS_OPTIONAL<std::optional<T>> = true;

// One for each record that has such fields: a source file may read a general type in a way of its own there.
template <class Owner, class T>
inline constexpr JsonFieldType FIELD_TYPE{
    // The table passes fields as void*, and the cast holds only because AddField gets offset and
    // field type from the same member.
    [](const Json& json, void* value) { FromJson(json, *static_cast<T*>(value)); },
    [](const void* value) { return ToJson(*static_cast<const T*>(value)); },
    std::same_as<T, std::string> || std::same_as<T, std::vector<uint8_t>>, IS_OPTIONAL<T>, DescribedEnum<T>};

// Builds the table at the first call, which the language makes safe between threads, and returns
// the same one from then on. Described data members become fields; described methods become
// properties.
template <class T>
const JsonRecordType& RecordTypeOf() {
    static const JsonRecordType TYPE = [] {
        JsonRecordType type{&typeid(T), {}, {}, nullptr};
        VisitMembers(
            std::type_identity<T>{},
            [&]<class Owner, class Member>(std::string_view name, Member Owner::* member) {
                if constexpr (std::is_member_object_pointer_v<decltype(member)>) {
                    // On all our platforms a pointer to a member is its distance from the start.
                    Member T::* own = member;
                    // The conversion to a member of T matters for inherited members, which count
                    // from the start of their base: at 4 in a base that begins 8 bytes into T, the
                    // offset is 12.
                    type.AddField(name, std::bit_cast<std::ptrdiff_t>(own), FIELD_TYPE<T, Member>);
                } else {
                    // A method gives a value but can't take one, so a property is written and has
                    // no way to be read.
                    type.properties.push_back({name, [member](const void* record) {
                                                   return ToJson((static_cast<const T*>(record)->*member)());
                                               }});
                }
            });
        // Decided while compiling; for a record without the method the pointer stays null.
        if constexpr (requires(T& record) { record.OnDeserialized(); }) {
            type.afterReading = [](void* record) { static_cast<T*>(record)->OnDeserialized(); };
        }
        return type;
    }();
    return TYPE;
}

// FamilyOf must be declared before a pointer to T is first read or written. Without the
// declaration the pointer is handled as one to a plain T.
template <class T>
concept HasFamily = requires { FamilyOf(std::type_identity<T>{}); };

template <class T>
Json WritePointer(const T* value) {
    if (!value) return {};
    // The family looks at the object's real type, so a derived record is written with its own
    // members and not just those of T.
    if constexpr (HasFamily<T>) {
        return FamilyOf(std::type_identity<T>{}).Write(*value);
    } else {
        return ToJson(*value);
    }
}

template <class Pointer, class Make>
void ReadPointer(const Json& json, Pointer& value, Make&& make) {
    using T = typename Pointer::element_type;
    if (json.IsNone()) {
        value = nullptr;
    } else if constexpr (HasFamily<T>) {
        // The JSON decides the kind, so the family makes a new record each time, and what the
        // pointer held before is replaced.
        value = FamilyOf(std::type_identity<T>{}).Read(json);
    } else {
        // An object that is there is read in place: members that the JSON lacks stay, and other
        // owners of a shared one see the change.
        if (!value) value = make();
        FromJson(json, *value);
    }
}

}

template <DescribedEnum T>
void FromJson(const Json& json, T& value) {
    // An enumeration opts in by declaring ReadsUnknownNames beside it. Whatever ReadEnum refuses
    // with a JsonError then reads as 0; other enumerations let the error through.
    if constexpr (requires { ReadsUnknownNames(std::type_identity<T>{}); }) {
        try {
            value = T(Detail::ReadEnum(json, Detail::ENUM_NUMBERS<T>, typeid(T)));
        } catch (const JsonError&) {
            value = T(0);
        }
    } else {
        value = T(Detail::ReadEnum(json, Detail::ENUM_NUMBERS<T>, typeid(T)));
    }
}

template <Record T>
void FromJson(const Json& json, T& record) {
    Detail::RecordTypeOf<T>().Read(json, &record);
}

template <class T>
void FromJson(const Json& json, std::optional<T>& value) {
    if (json.IsNone()) {
        value.reset();
    } else {
        // A value that is there is read in place and keeps what the JSON lacks; an empty optional
        // gets a default one first.
        FromJson(json, value ? *value : value.emplace());
    }
}

template <class T>
void FromJson(const Json& json, std::shared_ptr<T>& value) {
    Detail::ReadPointer(json, value, [] { return std::make_shared<T>(); });
}

template <class T>
void FromJson(const Json& json, std::unique_ptr<T>& value) {
    Detail::ReadPointer(json, value, [] { return std::make_unique<T>(); });
}

// Null empties the list, while elements are appended to those it already has. Bytes don't come
// here: their own overload, which isn't a template, is preferred.
template <class T>
void FromJson(const Json& json, std::vector<T>& values) {
    if (json.IsNone()) return values.clear();
    // Room for the most that can come; skipped elements leave some of it unused.
    values.reserve(values.size() + json.GetElements().size());
    Detail::ReadElements<T>(json, [&](T element) { values.push_back(std::move(element)); });
}

template <class T>
void FromJson(const Json& json, OrderedSet<T>& values) {
    if (json.IsNone()) return values.Clear();
    Detail::ReadElements<T>(json, [&](const T& element) { values.Add(element); });
}

template <class K, class V>
void FromJson(const Json& json, OrderedMap<K, V>& map) {
    if (json.IsNone()) return map.Clear();
    // Covers both forms below, as every entry can be left out without harm to the others.
    const Detail::RemovableScope scope;
    if constexpr (Detail::TextKey<K>) {
        for (const Json::Member& member : json.GetMembers()) {
            if (Detail::IsSkipped<V>(member.value)) continue;
            try {
                // Key and value are both read before Set runs, so a failure leaves the map as it
                // was. A key that is there already gets the new value and keeps its place.
                map.Set(Detail::ReadKey<K>(member.name), FromJson<V>(member.value));
            } catch (...) {
                Detail::LeaveOut(member.name);
            }
        }
    } else {
        // Unlike the form above, this one replaces the content: Add refuses keys that are there,
        // so earlier entries would pass for duplicates.
        map.Clear();
        size_t index = 0;
        for (const Json& pair : json.GetElements()) {
            try {
                // The throw lands in the catch just below, so a repeated key takes the same way
                // through LeaveOut as an unreadable pair.
                if (!map.Add(FromJson<K>(pair["Key"]), FromJson<V>(pair["Value"]))) {
                    throw JsonError("the key is there twice");
                }
            } catch (...) {
                Detail::LeaveOut(index);
            }
            ++index;
        }
    }
}

template <class T>
T FromNewerJson(const Json& json) {
    // Holds for everything nested in the value, and ends on return as well as on a throw.
    const Detail::NewerJsonScope scope;
    return FromJson<T>(json);
}

template <Record T>
Json ToJson(const T& record) {
    return Detail::RecordTypeOf<T>().Write(&record);
}

template <class T>
Json ToJson(const std::optional<T>& value) {
    return value ? ToJson(*value) : Json();
}

template <class T>
Json ToJson(const std::shared_ptr<T>& value) {
    return Detail::WritePointer(value.get());
}

template <class T>
Json ToJson(const std::unique_ptr<T>& value) {
    return Detail::WritePointer(value.get());
}

template <class T>
Json ToJson(const std::vector<T>& values) {
    Json list = Json::List();
    list.GetElements().reserve(values.size());
    for (const T& value : values) list.Add(ToJson(value));
    return list;
}

template <class T>
Json ToJson(const OrderedSet<T>& values) {
    Json list = Json::List();
    for (const T& value : values) list.Add(ToJson(value));
    return list;
}

template <class K, class V>
Json ToJson(const OrderedMap<K, V>& map) {
    if constexpr (Detail::TextKey<K>) {
        Json record = Json::Record();
        for (const auto& [key, value] : map) {
            // The keys of a map differ, so members are appended in its order without a search for
            // an equal name.
            record.GetMembers().push_back({Detail::WriteKey(key), ToJson(value)});
        }
        return record;
    } else {
        Json list = Json::List();
        for (const auto& [key, value] : map) {
            // FromJson looks for exactly these two names, so both sides must change together.
            list.Add(Json::Record({{"Key", ToJson(key)}, {"Value", ToJson(value)}}));
        }
        return list;
    }
}

}
