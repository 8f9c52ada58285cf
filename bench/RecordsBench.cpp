// A megabyte of the largest records that the backend sends.
#include <benchmark/benchmark.h>

#include "engine/data/JsonBinding.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

// Repeats one filled User record in a JSON array until the text holds a million characters, then
// times parsing that text and binding it to a vector of users as one piece of work. Building the
// text stays outside the timed loop.
static void DecodeMegabyteOfUsers(benchmark::State& state) {
    User user;
    user.id = "5f0c1d7e-0d7a-4a39-8d16-100000000000";
    user.displayName = "A player";
    user.stats.positions = {31, 12, 9, 40};
    for (int season = 1; season < 12; ++season) user.seasons[season] = {season * 100, "gold_1"};
    user.penalties.resize(2);
    user.badges.resize(4);
    user.showcases.resize(2);
    std::string text = "[" + ToJson(user).ToString();
    while (text.size() < 1'000'000) text += "," + ToJson(user).ToString();
    text += "]";
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::vector<User>>(Json::Parse(text)));
}
BENCHMARK(DecodeMegabyteOfUsers)->Unit(benchmark::kMillisecond);

}
