#include "src/shared/level/files/LevelDataReader.h"

#include <algorithm>

#include "src/shared/level/files/LayoutWriter.h"

namespace Brastel {

namespace {

// Deeper than any author nests. Values and blocks are read, copied and evaluated by functions that call
// themselves.
constexpr int DEEPEST_NESTING = 1000;
// An action of a tile script takes a hundred times as much memory as the fewest bytes that name one.
constexpr int MOST_TILE_SCRIPT_ACTIONS = 100000;
// In bytes, for all records of a level: three times as much as a level of 100,000 objects takes. A file of a
// few kilobytes can unpack to millions of empty records.
constexpr size_t MOST_MEMORY = 256 << 20;
// What the system adds to each record that it makes room for.
constexpr size_t ALLOCATION = 32;

// The bytes that an element of a list takes at least, in any version: those of an empty one.
template <class T>
struct Smallest {
    static size_t Size() {
        static const size_t SIZE = [] {
            BinaryWriter bytes;
            LayoutWriter write(bytes, LevelData::MIN_COMPATIBLE_SERIALIZATION_VERSION);
            write(T{});
            return bytes.data.size();
        }();
        return SIZE;
    }
};
template <class T>
struct Smallest<std::shared_ptr<T>> : Smallest<T> {};
template <>
struct Smallest<GameScriptAction> {
    static size_t Size() { return 9; }
};
template <>
struct Smallest<RavuScriptAction> {
    static size_t Size() { return 6; }
};

// Fills records from a file, field by field, as LevelLayout.h lists them.
class LayoutReader {
public:
    LayoutReader(BinaryReader& in, int32_t version) : version(version), in(in) {}

    template <class... Fields>
    void operator()(Fields&... fields) {
        (Take(fields), ...);
    }

    void Optional(RavuValuePtr& value) {
        if (in.ReadBool()) Take(value);
    }

    template <class K, class T>
    void Records(RecordMap<K, T>& records) {
        // One block for all: a level has thousands of objects, and an allocation for each would cost more
        // than them.
        const int32_t count = ReadCount<T>();
        UseMemory(size_t(count) * sizeof(typename RecordMap<K, T>::Entry));
        const auto block = std::make_shared<std::vector<T>>(count);
        records.Reserve(block->size());
        for (T& record : *block) {
            Take(record);
            records.Set(record.id, std::shared_ptr<T>(block, &record));
        }
    }

    class Nesting {
    public:
        explicit Nesting(int& depth) : depth(depth) {
            if (++depth > DEEPEST_NESTING) throw InvalidDataError("The scripts of the level nest too deeply");
        }
        ~Nesting() { --depth; }

    private:
        int& depth;
    };
    Nesting Nest() { return Nesting(depth); }

    const int32_t version;

private:
    // Also makes sure that there may be room for so many.
    template <class T>
    int32_t ReadCount() {
        const int32_t count = in.ReadCount(Smallest<T>::Size());
        UseMemory(size_t(count) * sizeof(T));
        return count;
    }
    void UseMemory(size_t size) {
        memory += size;
        if (memory > MOST_MEMORY) throw InvalidDataError("The level takes too much memory");
    }

    void Take(bool& value) { value = in.ReadBool(); }
    void Take(int32_t& value) { value = in.ReadInt32(); }
    void Take(int64_t& value) { value = in.ReadInt64(); }
    void Take(float& value) { value = in.ReadFloat(); }
    void Take(std::string& text) { text = in.ReadString(); }
    void Take(SharedText& text) { text = in.ReadString(); }
    void Take(Vector2& v) { (*this)(v.x, v.y); }
    void Take(Vector2Int& cell) { (*this)(cell.x, cell.y); }
    void Take(Color& color) { (*this)(color.r, color.g, color.b, color.a); }
    void Take(DateTime& date);
    template <class T>
        requires std::is_enum_v<T>
    void Take(T& value) {
        value = static_cast<T>(in.ReadInt32());
    }

    void Take(Bytes& bytes) {
        const ByteSpan span = in.ReadBytes(in.ReadCount(1));
        bytes.assign(span.begin(), span.end());
    }
    template <class T>
    void Take(std::vector<T>& list) {
        const int32_t count = ReadCount<T>();
        list.reserve(count);
        for (int32_t n = 0; n < count; ++n) Take(list.emplace_back());
    }
    template <class K, class V>
    void Take(OrderedMap<K, V>& map) {
        const int32_t count = in.ReadCount(Smallest<K>::Size() + Smallest<V>::Size());
        UseMemory(size_t(count) * sizeof(typename OrderedMap<K, V>::Entry));
        map.Reserve(count);
        for (int32_t n = 0; n < count; ++n) {
            K key{};
            V value{};
            (*this)(key, value);
            if constexpr (requires { value->id = key; }) value->id = key;
            map.Set(key, std::move(value));
        }
    }
    template <class T>
    void Take(std::optional<T>& value) {
        if (in.ReadBool()) Take(value.emplace());
    }
    // Reads into the record that is there, if any, so that what the file lacks keeps its default.
    template <class T>
    void Take(std::shared_ptr<T>& record) {
        if (!record) {
            UseMemory(sizeof(T) + ALLOCATION);
            record = std::make_shared<T>();
        }
        Take(*record);
    }

    void Take(RavuPropertyMap& properties);
    void Take(std::shared_ptr<GameScriptAction>& action);
    void Take(std::shared_ptr<RavuScriptAction>& action);
    template <LevelRecord Record>
    void Take(Record& record) {
        Layout(*this, record);
    }

    BinaryReader& in;
    int depth = 0, tileScriptActions = 0;
    size_t memory = 0;
};

void LayoutReader::Take(RavuPropertyMap& properties) {
    constexpr size_t SMALLEST = sizeof(int32_t) + 1;
    const int32_t count = in.ReadCount(SMALLEST);
    const int32_t most = std::min(count, EnumCount<RavuPrefabPropertyId>());
    UseMemory(size_t(most) * sizeof(RavuPropertyMap::Entry) + ALLOCATION);
    properties.Reserve(most);
    for (int32_t n = 0; n < count; ++n) {
        RavuPrefabPropertyId id{};
        Take(id);
        properties.Set(id, RavuPropertyValue::OfKind(GetKind(id), [this](auto value) {
                           Take(value);
                           return value;
                       }));
    }
}

void LayoutReader::Take(std::shared_ptr<GameScriptAction>& action) {
    if (++tileScriptActions > MOST_TILE_SCRIPT_ACTIONS) {
        throw InvalidDataError("The level has too many script actions");
    }
    GameScriptActionType type{};
    Take(type);
    action = Create(type);
    Take(action->wait);
    for (int32_t count = in.ReadCount(2); count > 0; --count) {
        const std::string name = in.ReadString();
        action->SetProperty(name, in.ReadString());
    }
}

void LayoutReader::Take(std::shared_ptr<RavuScriptAction>& action) {
    RavuScriptActionType type{};
    Take(type);
    UseMemory(sizeof(RavuScriptAction) + ALLOCATION);
    action = Create(type);
    for (RavuScriptAction::Property* property : action->properties) {
        if (version >= property->firstVersion)
            property->value = nullptr;  // the stored value replaces it whole
    }
    Layout(*this, *action);
}

void LayoutReader::Take(DateTime& date) {
    constexpr uint64_t TICKS = (uint64_t(1) << DATE_KIND_SHIFT) - 1;
    const uint64_t bits = static_cast<uint64_t>(in.ReadInt64());
    const uint64_t kind = bits >> DATE_KIND_SHIFT;
    // A later date could be stored as a text, and then not be read any more.
    static const int64_t END = DateTime::Of(9999, 12, 31).ticks + TimeSpan::TICKS_PER_DAY;
    if (static_cast<int64_t>(bits & TICKS) >= END) throw InvalidDataError("The level has an impossible date");
    date = {static_cast<int64_t>(bits & TICKS), kind == 0 ? DateTimeKind::UNSPECIFIED : DateTimeKind::UTC};
    if (kind >= static_cast<uint64_t>(DateTimeKind::LOCAL)) date = date.ToLocal();
}

}

std::shared_ptr<LevelData> LevelDataReader::ReadLevelData(int32_t serializationVersion) {
    auto level = std::make_shared<LevelData>();
    LayoutReader(*this, serializationVersion)(static_cast<StoredLevelData&>(*level));
    return level;
}

LocalLevel LevelDataReader::ReadLocalLevel(int32_t serializationVersion) {
    LocalLevel level;
    LayoutReader(*this, serializationVersion)(level);
    return level;
}

}
