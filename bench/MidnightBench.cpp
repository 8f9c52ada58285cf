// How long calls wait while the server does the work of a start, a midnight, a league's start and a season's
// end, with 100,000 players who all race, are ranked and have a club. Making them takes a minute.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>

#include "engine/net/HttpCall.h"
#include "engine/object/Runtime.h"
#include "src/server/ServerThread.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagues.h"
#include "src/server/store/Database.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

namespace {

// Measures how long a client waits for answers while the server works through big jobs. World
// fills a folder with players once, PassDays() starts a server on it and moves its clock, and
// Callers sends one request after another until a test given by the benchmark says the work is
// over. The benchmarks share that folder and run in the order of their registration, with days
// that rise from 0 to 57. Players fill 6,667 clubs, the last of them with 10 members.
constexpr int PLAYERS = 100'000, IN_A_CLUB = 15, AT_ONCE = 500;

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Has to run inside a commit and with rising numbers, because the first of each fifteen makes the
// club that the others then edit.
void AddPlayer(Server& server, int number, const RankedLevels& ranked, const StockLevel& leagueLevel) {
    const std::string id = "player" + std::to_string(number),
                      clubId = "club" + std::to_string(number / IN_A_CLUB);
    const DateTime past = server.clock.Now() - TimeSpan::FromDays(1);
    MakePlayer(server, id, "EN");
    User& user = server.store.Edit<User>(id);
    // Scatters trophies below 8000 without chance: player 1 has 7919 and player 2 has 7838. The
    // product stays within an int for 100,000 players.
    user.trophies = number * 7919 % 8000;
    user.trophiesUpdateDate = past;
    user.club = {.clubId = clubId, .joinDate = past};
    Club& club = number % IN_A_CLUB == 0 ? server.store.Make<Club>(clubId) : server.store.Edit<Club>(clubId);
    club.id = club.name = clubId;
    club.creationDate = past;
    club.season = server.SeasonNumber();
    // Whole clubs share a league from 1 to 12: player 200 is in club 13, which plays in league 2.
    club.league = {.participating = true, .leagueNum = 1 + number / IN_A_CLUB % 12};
    club.memberIds.push_back(id);
    club.trophies += user.trophies;
    StoredRanked& results = EditRanked(server, id);
    for (const RankedLevelPack& pack : ranked.packs) {
        // Each player has a time on every ranked level, up to 19,999 behind the author's, so all
        // the rankings are full.
        for (const RankedLevel& level : pack.levels)
            results.levels[level.id][level.version].time = level.authorTime + number * 31 % 20000;
    }
    results.speedPoints = 1;
    Run run{
        .id = id,
        .levelId = leagueLevel.id,
        .levelVersion = leagueLevel.version,
        .time = 60000 + number % 9999};
    run.user.id = id;
    run.global = true;
    run.date = past;
    server.store.Make<StoredRun>(id, {std::move(run)});
}

// A folder with all of them.
struct World {
    World() {
        // Clears what an interrupted run may have left. `path` is already set here, as members are
        // initialised before the body runs.
        std::filesystem::remove_all(path);
        std::filesystem::create_directories(path);
        // Lives until the constructor ends, so it has let go of the folder before a benchmark
        // opens it.
        Server server({.folder = path});
        for (int first = 0; first < PLAYERS; first += AT_ONCE) {
            // 500 players a commit make 200 commits, which keeps each of them small. PLAYERS must
            // be a multiple of AT_ONCE, or the last batch would go beyond it.
            server.store.Commit([&] {
                const RankedLevels ranked = GetRankedLevels(server);
                const StockLevel& level = GetCatalogues().levels.seasonLevels.begin()->value.front();
                for (int n = first; n < first + AT_ONCE; ++n) AddPlayer(server, n, ranked, level);
            });
        }
    }
    ~World() { std::filesystem::remove_all(path); }  // gigabytes

    const std::string path = std::filesystem::temp_directory_path() / "brastel_midnight";
};
const std::string& GetWorld() {
    // Made at the first call and removed when the program ends, so what one benchmark changes is
    // there for the next.
    static const World world;  // made once
    return world.path;
}

// Calls one after the other until the jobs are done, each from a player who waits for it.
class Callers {
public:
    explicit Callers(const std::string& address) : url(address + "/settings") {}

    void CallUntil(const std::function<bool()>& isDone) {
        // Calls go on for at least three seconds before the first look, so jobs that haven't begun
        // aren't taken for finished. Later looks are a second apart, as each one takes up the
        // server too.
        for (double nextLook = Now() + 3;;) {
            const double start = Now();
            const HttpCall call({.url = url});
            while (!call.HasEnded()) runtime.RunFrame(0.001);
            waits.push_back(Now() - start);
            if (Now() < nextLook) continue;
            if (isDone()) return;
            nextLook = Now() + 1;
        }
    }

    void Report(benchmark::State& state) {
        // CallUntil() stores a wait before it can return, so there is at least one here. Once
        // sorted, the middle one is the usual wait and the last the longest.
        std::ranges::sort(waits);
        state.counters["calls"] = double(waits.size());
        state.counters["usual_ms"] = waits[waits.size() / 2] * 1000;
        state.counters["longest_ms"] = waits.back() * 1000;
    }

private:
    Runtime runtime;
    std::string url;
    std::vector<double> waits;
};

bool HasJob(Server& server, const char* name) { return server.store.Find<JobDate>(name); }

// The server with all its players, after that many days.
void PassDays(benchmark::State& state, double days, const std::function<bool(Server&)>& isBusy) {
    // Makes the players before the clock starts.
    GetWorld();
    for (auto _ : state) {
        ServerThread server({.folder = GetWorld()}, {.survivesPowerCuts = true});
        Callers callers(server.Address());
        // The clock belongs to the server, so it is moved inside Run() and not from this thread.
        server.Run([&](Server& own) { own.clock.offset = TimeSpan::FromDays(days); });
        callers.CallUntil([&] {
            bool isAtWork = false;
            // The test reads the store within a commit, on the server's side, and hands its answer
            // back through the captured variable.
            server.Run([&](Server& own) { own.store.Commit([&] { isAtWork = isBusy(own); }); });
            return !isAtWork;
        });
        callers.Report(state);
    }
}

void Start(benchmark::State& state) {
    PassDays(state, 0, [](Server& server) { return HasJob(server, "rankedLevels"); });
}
// Of a new version that keeps other lists. Nobody can call meanwhile.
void StartAfterUpdate(benchmark::State& state) {
    const std::string file = GetWorld() + "/server.db";
    for (auto _ : state) {
        // The temporary closes the database at the end of the statement, so the Store opens it
        // afresh and finds version 0.
        Database(file).Run("PRAGMA user_version = 0");
        const Store store(file);
    }
}
void Midnight(benchmark::State& state) {
    PassDays(state, 1, [](Server& server) { return HasJob(server, "rankedLevels"); });
}
void LeagueStart(benchmark::State& state) {
    PassDays(state, 15, [](Server& server) {
        // Busy until the season is running, the jobs are gone and no group is left to score. Any
        // one of these is enough to go on calling.
        return GetClubLeagueSeason(server).state != ClubLeagueSeasonState::RUNNING ||
               HasJob(server, "clubLeagueRuns") || !server.clubLeagueGroupsToScore.empty() ||
               HasJob(server, "rankedLevels");
    });
}
void SeasonEnd(benchmark::State& state) {
    PassDays(state, 57, [](Server& server) {
        // A single entry shows that the list isn't empty yet, so the limit of 1 keeps the question
        // cheap.
        return !server.store.List("users.trophies", {.scope = "1", .limit = 1}).empty() ||
               HasJob(server, "rankedLevels");
    });
}

// One round, since the work is done once it has run on the shared folder. Real time is needed
// because most of it happens on the server's thread, whose processor time wouldn't show here.
BENCHMARK(Start)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(StartAfterUpdate)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(Midnight)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(LeagueStart)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(SeasonEnd)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);

}

}
