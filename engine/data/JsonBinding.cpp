/*
 * Fills described records from `Json` trees and writes them back, working on untyped memory
 * through each field's offset and its read and write functions. `JsonRecordType::Read` finds a
 * member for each field and hands it to `ReadField`, which adds the field's name to any error on
 * its way out, so that the final message carries the whole path. A thread-local `Reading` tells
 * how strict the current read is and how deep it stands; the scope objects set it. An enumeration
 * name that isn't known travels as `UnknownNameError`, the only error that may be forgiven, and
 * only inside a `NewerJsonScope`. The rest converts texts, bytes, dates and geometric values.
 */
#include "engine/data/JsonBinding.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/data/KnownNumbers.h"
#include "engine/files/Base64.h"

namespace Brastel {

namespace {

// A name that an enumeration doesn't have. Another version of the program may have it.
struct UnknownNameError : JsonError {
    // `JsonError::Inside` returns a plain `JsonError`, so the error has to be wrapped again each
    // time a place is added, or it could no longer be forgiven further out.
    explicit UnknownNameError(const JsonError& error) : JsonError(error) {}
};

struct Reading {
    bool isFromNewer = false, hasKnownNumbers = false;
    int records = 0, removables = 0;  // around what is being read
};
// One per thread, so a lenient read on one thread doesn't loosen those on others.
thread_local Reading reading;

// Counting in a destructor keeps the number right when a field throws in the middle of a record.
struct RecordScope {
    RecordScope() { ++reading.records; }
    ~RecordScope() { --reading.records; }
};

// Inside a catch block: whether what was caught may cost only this place.
bool IsForgiven(std::string_view place) {
    // Outside a `NewerJsonScope` nothing is forgiven. Otherwise the current exception is thrown
    // again just to learn its type, which is why this may be called only while one is being
    // handled.
    if (!reading.isFromNewer) return false;
    try {
        throw;
    } catch (const UnknownNameError& error) {
        Log::Info("this version leaves out " + std::string(error.Inside(place).what()));
        return true;
    } catch (...) {
        return false;
    }
}

// Names of members are plain letters.
bool IsSameName(std::string_view a, std::string_view b) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

// The member that fills the field. Records mostly hold their members in the order of the description, so the
// search starts behind the last one found.
const Json* FindMember(const Json::Members& members, std::string_view name, size_t& next) {
    // Goes round the whole list once from `next`: with three members and `next` at 2 it looks at
    // 2, 0 and 1. Only when no name matches exactly does a second pass ignore case, so an exact
    // match wins wherever it stands.
    for (size_t n = 0; n < members.size(); ++n) {
        size_t index = next + n < members.size() ? next + n : next + n - members.size();
        if (members[index].name == name) {
            next = index + 1 == members.size() ? 0 : index + 1;
            return &members[index].value;
        }
    }
    auto found = std::ranges::find_if(
        members, [&](const Json::Member& member) { return IsSameName(member.name, name); });
    return found == members.end() ? nullptr : &found->value;
}

template <class T>
T ReadMember(const Json& json, std::string_view name) {
    // Stands outside the try block because the error for a missing member already names it;
    // inside, the name would appear twice.
    const Json& member = json[name];
    try {
        return FromJson<T>(member);
    } catch (...) {
        RethrowInside(name);
    }
}

// The form in which document databases keep a moment.
DateTime ReadSeconds(const Json& json) {
    int64_t seconds = ReadMember<int64_t>(json, "_seconds");
    // The bound of 2^40 seconds leaves room for the multiplication by 1000 within 64 bits. With 5
    // seconds and 250000000 nanoseconds the timestamp is 5250 milliseconds.
    if (std::abs(seconds) > int64_t(1) << 40) throw JsonError("the date is out of range");
    return DateTime::FromTimestamp(seconds * 1000 + ReadMember<int64_t>(json, "_nanoseconds") / 1000000);
}

}

// To be called inside a catch block. The handlers go from the most derived class to the base,
// since an unknown name caught as a `JsonError` would lose its type. Places build up from the
// inside: "type", then "[2].type", then "rewards[2].type". Exceptions that aren't an `Error` pass
// through unchanged.
void RethrowInside(std::string_view place) {
    try {
        throw;
    } catch (const UnknownNameError& error) {
        throw UnknownNameError(error.Inside(place));
    } catch (const JsonError& error) {
        throw error.Inside(place);
    } catch (const Error& error) {
        throw JsonError(error.what(), std::string(place));
    }
}

// These scopes replace the whole state, counters included, and clear it at their end. They
// therefore belong around a complete read, not inside one another or in the middle of a record.
Detail::NewerJsonScope::NewerJsonScope() { reading = {.isFromNewer = true}; }
Detail::NewerJsonScope::~NewerJsonScope() { reading = {}; }
KnownNumbersScope::KnownNumbersScope() { reading = {.hasKnownNumbers = true}; }
KnownNumbersScope::~KnownNumbersScope() { reading = {}; }
// Marks that something around the current value can be left out as a whole. `ReadField` then lets
// an unknown name travel out to that place instead of keeping the field's start value.
Detail::RemovableScope::RemovableScope() { ++reading.removables; }
Detail::RemovableScope::~RemovableScope() { --reading.removables; }

// For catch blocks: returns when the loss of this place is forgiven, so that the caller can go on
// without it, and otherwise throws the error again with the place added.
void Detail::LeaveOut(std::string_view place) {
    if (!IsForgiven(place)) RethrowInside(place);
}
void Detail::LeaveOut(size_t index) { LeaveOut("[" + std::to_string(index) + "]"); }

int32_t Detail::ReadEnum(const Json& json, std::span<const EnumEntry> entries, const std::type_info& type) {
    // A number is taken as it stands, even without a matching entry, unless a `KnownNumbersScope`
    // is open. One written with a point, such as 2.0, is not of this kind and is refused below as
    // not being a text.
    if (json.GetKind() == Json::Kind::INTEGER) {
        const int32_t number = json.ToInt32();
        if (reading.hasKnownNumbers &&
            std::ranges::find(entries, number, &EnumEntry::number) == entries.end())
            throw UnknownNameError(JsonError("no " + TypeName(type) + " has the number " + json.ToString()));
        return number;
    }
    const std::string& name = json.ToText();
    auto found = std::ranges::find(entries, name, &EnumEntry::name);
    if (found == entries.end()) {
        // The spelling with other capitals counts only after the exact one has failed, so names
        // that differ only in case stay distinct.
        found = std::ranges::find_if(
            entries, [&](const EnumEntry& entry) { return IsSameName(entry.name, name); });
    }
    if (found == entries.end()) {
        throw UnknownNameError(JsonError("no " + TypeName(type) + " is called \"" + name + "\""));
    }
    return found->number;
}

int64_t Detail::ReadNumberKey(const std::string& text) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be used up: "12a", an empty key and a number beyond 64 bits are all
    // refused.
    if (error != std::errc() || end != text.data() + text.size()) throw JsonError("the key is not a number");
    return number;
}

void JsonRecordType::AddField(std::string_view name, std::ptrdiff_t offset, const JsonFieldType& fieldType) {
    // Only the address of the field type is kept, so that object must outlive this one. The order
    // of these calls is the order in which fields are read and written.
    fields.push_back({name, offset, &fieldType});
}

// Null leaves the record untouched and doesn't run `afterReading`. A field without a member keeps
// the value it had, and members that no field asks for are ignored. `afterReading` runs last, so
// it sees every field, and it is skipped when one of them throws.
void JsonRecordType::Read(const Json& json, void* record) const {
    if (json.IsNone()) return;
    const Json::Members& members = json.GetMembers();
    const RecordScope scope;
    size_t next = 0;
    for (const Field& field : fields) {
        const Json* member = FindMember(members, field.name, next);
        if (member) ReadField(field, *member, static_cast<char*>(record) + field.offset);
    }
    if (afterReading) afterReading(record);
}

void JsonRecordType::ReadField(const Field& field, const Json& json, void* value) const {
    // An error without a place arose at this very field, so the name of the type is added here,
    // once; the levels further out only put their names in front.
    const auto locate = [&](const JsonError& error) {
        if (error.HasPlace()) return error.Inside(field.name);
        return JsonError(std::string(error.what()) + " (" + TypeName(*type) + ")", std::string(field.name));
    };
    try {
        if (field.type->isOptional) {
            // While an optional field is read, an unknown name deep inside it isn't settled there
            // but comes out to this field, which can be emptied as a whole.
            const Detail::RemovableScope scope;
            field.type->read(json, value);
        } else {
            field.type->read(json, value);
        }
    } catch (const UnknownNameError& error) {
        // A plain name may keep its start value only in a record within another, with nothing
        // removable around it; in the outermost record the error goes on to the caller. The scope
        // opened in the try block has ended by now, so this field doesn't count itself.
        // `IsForgiven` is asked last because it logs the omission.
        const bool keepsItsStart = field.type->isName && reading.records > 1 && reading.removables == 0;
        if (!(field.type->isOptional || keepsItsStart) || !IsForgiven(field.name)) {
            throw UnknownNameError(locate(error));
        }
        // Reads the field once more, from null, to replace whatever the failed attempt left in it.
        if (field.type->isOptional) field.type->read({}, value);
    } catch (const JsonError& error) {
        throw locate(error);
    } catch (...) {
        RethrowInside(field.name);
    }
}

// Fields come first, then properties, whose values are computed from the record; `Read` goes
// through the fields alone and so never sets a property.
Json JsonRecordType::Write(const void* record) const {
    Json json = Json::Record();
    Json::Members& members = json.GetMembers();
    members.reserve(fields.size() + properties.size());
    for (const Field& field : fields) {
        Json value = field.type->write(static_cast<const char*>(record) + field.offset);
        // `ToText` throws for other kinds, so `emptyIsNull` suits only fields that are written as
        // texts.
        if (field.type->emptyIsNull && value.ToText().empty()) value = nullptr;
        members.push_back({std::string(field.name), std::move(value)});
    }
    for (const Property& property : properties) {
        members.push_back({std::string(property.name), property.write(record)});
    }
    return json;
}

void FromJson(const Json& json, std::string& value) {
    if (json.IsNone()) {
        value.clear();
    } else {
        value = json.ToText();
    }
}

void FromJson(const Json& json, std::vector<uint8_t>& value) {
    value = json.IsNone() ? Bytes() : FromBase64(json.ToText());
}

// Whole numbers are milliseconds, as in `ReadSeconds`. Null isn't accepted as it is for texts and
// bytes: it reaches `ToText` and throws.
void FromJson(const Json& json, DateTime& value) {
    switch (json.GetKind()) {
        case Json::Kind::INTEGER:
            value = DateTime::FromTimestamp(json.ToInt64());
            break;
        case Json::Kind::RECORD:
            value = ReadSeconds(json);
            break;
        default:
            value = DateTime::Parse(json.ToText());
    }
}

void FromJson(const Json& json, Vector2& value) {
    // All coordinates are required, and they are read before the assignment, so a failure leaves
    // the old value whole. The same holds for the types below.
    value = {ReadMember<float>(json, "x"), ReadMember<float>(json, "y")};
}
void FromJson(const Json& json, Vector2Int& value) {
    value = {ReadMember<int32_t>(json, "x"), ReadMember<int32_t>(json, "y")};
}
void FromJson(const Json& json, Vector3& value) {
    value = {ReadMember<float>(json, "x"), ReadMember<float>(json, "y"), ReadMember<float>(json, "z")};
}
void FromJson(const Json& json, Rect& value) {
    value = {
        ReadMember<float>(json, "x"), ReadMember<float>(json, "y"), ReadMember<float>(json, "width"),
        ReadMember<float>(json, "height")};
}
void FromJson(const Json& json, Color& value) {
    value = {
        ReadMember<float>(json, "r"), ReadMember<float>(json, "g"), ReadMember<float>(json, "b"),
        ReadMember<float>(json, "a")};
}

Json ToJson(const std::vector<uint8_t>& value) { return ToBase64(value); }
Json ToJson(const DateTime& value) { return value.ToText(); }
// The member names here and below must stay the same as those the matching `FromJson` asks for,
// since it accepts no others.
Json ToJson(const Vector2& value) { return Json::Record({{"x", value.x}, {"y", value.y}}); }
Json ToJson(const Vector2Int& value) { return Json::Record({{"x", value.x}, {"y", value.y}}); }
Json ToJson(const Vector3& value) { return Json::Record({{"x", value.x}, {"y", value.y}, {"z", value.z}}); }
Json ToJson(const Rect& value) {
    return Json::Record({{"x", value.x}, {"y", value.y}, {"width", value.width}, {"height", value.height}});
}
Json ToJson(const Color& value) {
    return Json::Record({{"r", value.r}, {"g", value.g}, {"b", value.b}, {"a", value.a}});
}

}
