// The table by which records of one type are read and written. Built once from the type's description, so
// that a record costs the compiler a table and no code of its own.
#pragma once

#include <cstddef>
#include <functional>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/data/Json.h"

namespace Brastel {

// How a record reads and writes its fields of one type.
struct JsonFieldType {
    void (*read)(const Json&, void* value);
    Json (*write)(const void* value);
    bool emptyIsNull;
    bool isOptional;
    bool isName;  // of an enumeration
};

struct JsonRecordType {
    struct Field {
        std::string_view name;
        std::ptrdiff_t offset;  // from the start of the record
        const JsonFieldType* type;
    };
    struct Property {
        std::string_view name;
        std::function<Json(const void* record)> write;
    };

    const std::type_info* type;
    std::vector<Field> fields;
    std::vector<Property> properties;
    void (*afterReading)(void* record) = nullptr;

    // Not inline: it is called for every field of every record.
    void AddField(std::string_view name, std::ptrdiff_t offset, const JsonFieldType& fieldType);
    void Read(const Json& json, void* record) const;
    Json Write(const void* record) const;

private:
    void ReadField(const Field& field, const Json& json, void* value) const;
};

}
