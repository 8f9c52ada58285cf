// Puts records into a file, field by field, as LevelLayout.h lists them. Only the level room includes this.
#pragma once

#include "engine/base/Error.h"
#include "engine/files/BinaryWriter.h"
#include "src/shared/level/files/LevelLayout.h"

namespace Brastel {

// Layout names the fields of a record to operator(), which sends each to the Put for its type; a
// nested record goes through Layout again. No names or types are stored, so order and width of the
// fields must match what LayoutReader takes.
class LayoutWriter {
public:
    // Keeps a reference, so the output must outlive the writer.
    explicit LayoutWriter(BinaryWriter& out, int32_t version = LevelData::SERIALIZATION_VERSION)
        : version(version), out(out) {}

    template <class... Fields>
    void operator()(const Fields&... fields) {
        (Put(fields), ...);
    }

    // A value that may be absent, behind a flag that says so.
    void Optional(const RavuValuePtr& value) {
        // Null is allowed here, unlike in Put for shared pointers, which throws.
        Put(value != nullptr);
        if (value) Put(*value);
    }

    // Records that carry their own keys.
    template <class K, class T>
    void Records(const RecordMap<K, T>& records) {
        // The keys aren't written, since the reader sets each record under its own id.
        PutCount(records.Count());
        for (const auto& [key, record] : records) Put(record);
    }

    int Nest() const { return 0; }  // the reader's business

    const int32_t version;

private:
    void PutCount(size_t count) { out.WriteInt32(static_cast<int32_t>(count)); }

    // Takes exactly bool. A plain bool parameter would also accept pointers and other numbers by
    // conversion and write them as a flag.
    void Put(std::same_as<bool> auto value) { out.WriteBool(value); }
    void Put(int32_t value) { out.WriteInt32(value); }
    void Put(int64_t value) { out.WriteInt64(value); }
    void Put(float value) { out.WriteFloat(value); }
    void Put(const std::string& text) { out.WriteString(text); }
    void Put(const SharedText& text) { out.WriteString(text.Get()); }
    void Put(Vector2 v) { (*this)(v.x, v.y); }
    void Put(Vector2Int cell) { (*this)(cell.x, cell.y); }
    void Put(Color color) { (*this)(color.r, color.g, color.b, color.a); }
    void Put(DateTime date);
    template <class T>
        requires std::is_enum_v<T>
    void Put(T value) {
        // Enums are stored by number, so reordering their values would change the meaning of
        // existing files.
        Put(static_cast<int32_t>(value));
    }

    void Put(const Bytes& bytes) {
        PutCount(bytes.size());
        out.WriteBytes(bytes);
    }
    template <class T>
    void Put(const std::vector<T>& list) {
        PutCount(list.size());
        for (const T& element : list) Put(element);
    }
    template <class K, class V>
    void Put(const OrderedMap<K, V>& map) {
        // Unlike Records, this writes each key before its value.
        PutCount(map.Count());
        for (const auto& [key, value] : map) (*this)(key, value);
    }
    template <class T>
    void Put(const std::optional<T>& value) {
        Put(value.has_value());
        if (value) Put(*value);
    }
    template <class T>
    void Put(const std::shared_ptr<T>& record) {
        // The file has no flag for a missing record here, and the reader would take the next bytes
        // for its fields. What was written before the error stays in the output.
        if (!record) throw MissingValueError("A record of the level lacks a part");
        Put(*record);
    }

    void Put(const RavuPropertyMap& properties);
    void Put(const GameScriptAction& action);
    void Put(const RavuScriptAction& action) {
        // The type goes first, because the reader must create the action from it before it can
        // fill the fields.
        Put(action.type);
        Layout(*this, action);
    }
    template <LevelRecord Record>
    void Put(const Record& record) {
        Layout(*this, record);
    }

    BinaryWriter& out;
};

}
