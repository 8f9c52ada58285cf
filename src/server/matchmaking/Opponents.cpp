#include "src/server/matchmaking/Opponents.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/content/ContentFiles.h"
#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/server/levels/Runs.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/Looks.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

namespace {

constexpr int MOST_RUNS_OF_A_LEVEL = 200;

// How much longer than the author somebody with so many trophies takes.
double GetPace(int trophies) { return 1.05 + 0.85 / (1 + trophies / 800.0); }

template <class T>
const T& AnyOf(const std::vector<T>& things) {
    // The list mustn't be empty, and has to outlive the reference that is returned.
    return things[Random::Int(0, int(things.size()))];
}

std::shared_ptr<const RecordedRun> FindAuthorRun(const StockLevel& level) {
    const std::string address = ReplayFolders::GetStockRunFilePath(level.id, level.version, level.group);
    const std::optional<Bytes> stream = ReadContentFile("bytes", address);
    if (!stream) return nullptr;
    auto run = std::make_shared<RecordedRun>(*stream);
    run->time = level.authorTime;
    run->lapTimes = level.authorLapTimes;
    return run;
}

// An earlier run of a player who isn't in the race.
bool AddEarlierRunner(
    Server& server, const StockLevel& level, double time, std::deque<MatchMember>& members) {
    std::vector<const BotRun*> fitting;
    for (const std::string& runId :
         server.store.List("botRuns", {.scope = LevelVersion(level.id, level.version)})) {
        const BotRun& run = server.store.Get<BotRun>(runId);
        // For a time of 40000 a run has to lie between 34000 and 46000, both excluded.
        const bool isNear = run.time > 0 && std::abs(double(run.time) - time) < time * 0.15;
        const bool isThere = std::ranges::any_of(
            members, [&](const MatchMember& member) { return member.player.id == run.userId; });
        // Looked up only when the run fits and its player isn't in the race; a user who is gone
        // drops out as well.
        const User* runner = isNear && !isThere ? server.store.Find<User>(run.userId) : nullptr;
        if (runner && !IsBannedForEver(*runner)) fitting.push_back(&run);
    }
    if (fitting.empty()) return false;
    const BotRun& chosen = *AnyOf(fitting);
    const std::optional<Bytes> stream = server.store.FindFile(RecordedRunFile(chosen.id));
    if (!stream) return false;
    auto run = std::make_shared<RecordedRun>(*stream);
    run->id = chosen.id;
    run->time = chosen.time;
    run->lapTimes = chosen.lapTimes;

    const User& user = server.store.Get<User>(chosen.userId);
    MatchMember& member = members.emplace_back();
    RacePlayer& player = member.player;
    player.id = user.id;
    CopyLooks(player, user);
    player.competitive1v1Elo = user.competitive1v1Event.elo;
    player.competitive1v1League = user.competitive1v1Event.leagueNum;
    member.run = std::move(run);
    return true;
}

// Those who run as the author did, only slower.
constexpr std::array STAND_INS{"Mira", "Otto", "Juno", "Pim",  "Kai",   "Nia",  "Lumi", "Ada",
                               "Bo",   "Finn", "Ilka", "Momo", "Quinn", "Rafi", "Tove", "Zeno"};
constexpr std::array STAND_IN_ICONS{"default", "cat", "frog", "heart", "penguin", "rocket", "star"};

// In a duel they are rated as their opponent.
void AddStandIn(const RecordedRun& run, double factor, int trophies, std::deque<MatchMember>& members) {
    std::vector<std::string> names;
    // Real players' names count as taken too. When all are, the first name is used again.
    for (const char* name : STAND_INS) {
        const auto isName = [&](const MatchMember& member) { return member.player.displayName == name; };
        if (std::ranges::none_of(members, isName)) names.push_back(name);
    }
    // Stays valid after the emplace_back, as a deque keeps references when it grows at its end; a
    // vector wouldn't. There has to be somebody in members already.
    const RacePlayer& first = members.front().player;
    MatchMember& member = members.emplace_back();
    RacePlayer& player = member.player;
    player.competitive1v1Elo = first.competitive1v1Elo;
    player.competitive1v1League = first.competitive1v1League;
    player.displayName = names.empty() ? STAND_INS.front() : AnyOf(names);
    std::vector<std::string> skins{"default"};
    for (const Skin& skin : GetCatalogues().skins) {
        if (skin.rarity == Rarity::COMMON && !skin.unique) skins.push_back(skin.id);
    }
    player.skin = AnyOf(skins);
    player.playerIcon = STAND_IN_ICONS[size_t(Random::Int(0, int(STAND_IN_ICONS.size())))];
    player.gliderSkin = player.hookSkin = player.trail = "default";
    player.trophies = trophies;
    player.league = Constants::GetLeagueFromTrophies(trophies);
    member.run = std::make_shared<RecordedRun>(run.Slowed(factor));
}

}

const StockLevel* ChooseLevel(Server& server, QueueType queue, const std::vector<Party>& parties) {
    const StockLevels& levels = GetCatalogues().levels;
    const std::shared_ptr<GameEvent> event = FindEventOf(server, queue);
    // A race event has its own level, whatever the players have unlocked; null if the catalogue
    // doesn't know it.
    if (const auto* race = dynamic_cast<const RaceEvent*>(event.get())) return levels.Find(race->levelId);
    auto have = [&](bool UserRoom::* kind) {
        return std::ranges::all_of(parties, [&](const Party& party) {
            return std::ranges::all_of(party.members, [&](const UserRoom& room) { return room.*kind; });
        });
    };
    // The opposite of have: one player is enough to hold everybody to generation 1.
    const bool isFirstGeneration = std::ranges::any_of(parties, [](const Party& party) {
        return std::ranges::any_of(party.members, &UserRoom::forceGeneration1Levels);
    });
    const int generation =
        isFirstGeneration ? 1 : server.numbers["gameSettings"]["currentGeneration"].ToInt32();
    std::vector<const StockLevel*> choice;
    auto add = [&](const std::vector<StockLevel>& more) {
        for (const StockLevel& level : more) choice.push_back(&level);
    };
    // All kinds go into one list, so a kind with more levels is drawn more often. Without that
    // generation only season levels are left.
    if (const OfficialLevels* official = levels.officialLevels.Find(generation)) {
        add(official->easyLevels);
        if (have(&UserRoom::mediumLevels)) add(official->mediumLevels);
        if (have(&UserRoom::hardLevels)) add(official->hardLevels);
    }
    if (have(&UserRoom::seasonLevels)) {
        for (const auto& [season, more] : levels.seasonLevels) {
            if (season <= server.SeasonNumber()) add(more);
        }
    }
    return choice.empty() ? nullptr : AnyOf(choice);
}

void AddOpponents(Server& server, const StockLevel& level, size_t players, std::deque<MatchMember>& members) {
    if (members.size() >= players) return;
    int trophies = 0;
    for (const MatchMember& member : members) trophies += member.player.trophies;
    // The mean in whole numbers, from the players before any opponent: 500 and 301 make 400. The
    // divisor is at least 1, which covers an empty list.
    trophies /= std::max(int(members.size()), 1);
    const std::shared_ptr<const RecordedRun> authorRun = FindAuthorRun(level);
    // Their paces are evenly apart. Else they would hop on top of each other, as most repeat the author's
    // run. Among beginners the last one is slow enough for somebody who only presses on.
    const double pace = GetPace(trophies), fastest = std::max(pace * 0.85, 1.0),
                 slowest = pace + 0.8 * (pace - 1.05);
    const size_t free = players - members.size();
    // Drawn once for all places: it shifts the series and keeps the gaps equal. With 0 trophies
    // pace is 1.9, fastest 1.615 and slowest 2.58; three free places and a chance of 0.5 give
    // factors of about 1.78, 2.10 and 2.42.
    const double chance = Random::Float(0, 1);
    for (size_t n = 0; n < free; ++n) {
        const double factor = std::lerp(fastest, slowest, (double(n) + chance) / double(free));
        if (AddEarlierRunner(server, level, double(level.authorTime) * factor, members)) continue;
        if (!authorRun) return;
        AddStandIn(*authorRun, factor, trophies, members);
    }
}

void KeepRuns(Server& server, const Race& race, const RunCutter& cutter) {
    const StockLevel* level = GetCatalogues().levels.Find(race.levelId);
    // AddEarlierRunner lists by the version in the catalogue, so a run on another one wouldn't be
    // found.
    if (!level || level->version != race.levelVersion) return;
    const std::string scope = LevelVersion(level->id, level->version);
    for (const RacePlayer& player : race.players) {
        if (player.bot || player.time < 1) continue;
        const std::string id = scope + "." + player.id;  // one for each player: their best
        const BotRun* old = server.store.Find<BotRun>(id);
        if (old && old->time <= player.time) continue;
        const std::optional<RecordedRun> run = cutter.Cut(player.playerId, player.time);
        // Nothing could be cut: an older, slower run stays.
        if (!run) continue;
        server.store.PutFile(RecordedRunFile(id), run->ToStream());
        server.store.Make<BotRun>(
            id, {.id = id,
                 .userId = player.id,
                 .levelId = level->id,
                 .levelVersion = level->version,
                 .duration = run->GetSeconds(),
                 .time = player.time,
                 .lapTimes = player.lapTimes,
                 .date = server.clock.Now()});
    }
    // Listed after the new runs are in, so one of them can go again at once. The list has to come
    // fastest first: of 203 runs those at 200 to 202 are removed.
    const std::vector<std::string> all = server.store.List("botRuns", {.scope = scope});
    // The slowest leave first.
    for (size_t n = MOST_RUNS_OF_A_LEVEL; n < all.size(); ++n) RemoveBotRun(server, all[n]);
}

}
