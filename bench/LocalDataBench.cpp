// Saving the local data of somebody who has played for years: it happens with every tap on a setting.
#include <benchmark/benchmark.h>

#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"

namespace Brastel {

// Times LocalData::Save() on data grown large: 500 entries in each of several lists, and as many
// levels with thumbnails of 20,000 characters, ten million in all. The data folder is set before
// loading, under a random name, so the benchmark works on files of its own and can delete the
// whole folder afterwards.
static void PlayForYears() {
    Folders::SetData("/tmp/brastel-bench-" + Random::Guid());
    LocalData::Load();
    LocalData& data = LocalData::Instance();
    for (int n = 0; n < 500; ++n) {
        data.seenOffers.push_back(Random::Guid());
        data.seenActiveEventIds.push_back(Random::Guid());
        data.seenTrophyRoadRewards.push_back(std::to_string(n * 10) + "_1");
        data.alerts["skins_" + Random::Guid()] = 1;
        auto level = std::make_shared<LocalLevel>();
        level->name = "Level " + std::to_string(n);
        // Thumbnails run through the letters A to T.
        level->thumbnail = std::string(20000, 'A' + n % 20);
        data.GetLocalLevelList().localLevels.push_back(level);
    }
}

static void SaveLocalData(benchmark::State& state) {
    PlayForYears();
    for (auto _ : state) LocalData::Save();
    Files::DeleteFolder(Folders::Data());
}
BENCHMARK(SaveLocalData)->Unit(benchmark::kMillisecond);

}
