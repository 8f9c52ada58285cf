// A level of 10,000 objects, from file to memory and back.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Gzip.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelDataWriter.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

// As an author leaves them: half with a colour alone, some turned and sized, some ground.
static std::shared_ptr<LevelData> MakeLevel() {
    auto level = LevelData::NewRavuPerformanceTestLevel(10000, true, 0.75f);
    for (auto& [id, object] : level->objects) {
        // Objects with even ids stay as they were made. An odd one is turned and sized by its id:
        // 21 gets a width of 7 and a height of 3.
        if (id % 2 == 0) continue;
        object->rotation = float(id);
        object->properties.Set(WIDTH, RavuPropertyValue::Float(float(id) / 3));
        object->properties.Set(HEIGHT, RavuPropertyValue::Float(float(id) / 7));
        // Among odd ids these are the ones ending in 5, a tenth of all. They get one path of eight
        // points.
        if (id % 5 != 0) continue;
        const std::vector<Vector2> outline(8, Vector2(float(id), 1));
        object->properties.Set(
            PATHS,
            RavuPropertyValue::VectorLists(std::make_shared<std::vector<std::vector<Vector2>>>(1, outline)));
    }
    return level;
}

static void SaveLevel(benchmark::State& state) {
    // Points the data folder at a place of its own. This has to come first, because the whole data
    // folder is deleted at the end.
    Folders::SetData(Folders::Cache() + "/bench");
    const auto level = MakeLevel();
    std::exception_ptr error;
    for (auto _ : state) LevelDataSerializer::Save(*level, error);
    Files::DeleteFolder(Folders::Data());
}
BENCHMARK(SaveLevel)->Unit(benchmark::kMillisecond);

static void LoadLevel(benchmark::State& state) {
    LevelDataWriter writer;
    // Builds in memory what the loader expects: characters, version and level in this order,
    // packed as a whole.
    writer.WriteCharacters("VEK%");
    writer.WriteInt32(LevelData::SERIALIZATION_VERSION);
    writer.Write(*MakeLevel());
    const Bytes file = Gzip::Compress(writer.data);
    std::exception_ptr error;
    for (auto _ : state) benchmark::DoNotOptimize(LevelDataSerializer::LoadStockLevelData(file, error));

    // Large blocks are mapped on their own and missing from uordblks, so both numbers are added.
    const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    const auto level = LevelDataSerializer::LoadStockLevelData(file, error);
    const size_t after = mallinfo2().uordblks + mallinfo2().hblkhd;
    // The level is still held when `after` is read. Its memory is compared with the unpacked size,
    // not with that of the packed file.
    state.counters["memory/file"] = double(after - before) / double(writer.data.size());
}
BENCHMARK(LoadLevel)->Unit(benchmark::kMillisecond);

}
