/*
 * Keeps the packs of ranked levels and works out the players' points and positions. A new best run
 * updates its player's sum at once through SumUp, while positions wait for a full pass.
 * ScoreRankedLevels sets the champion times and leaves a JobDate record; RankedScoring::GoOn works
 * while that record exists, first through the points of all listed players and then through their
 * places. Any change of the packs must end in ScoreRankedLevels, or points would still rest on the
 * old times. A pass can be cut off at any portion, as a new record or a restart makes it begin
 * anew.
 */
#include "src/server/levels/RankedLevels.h"

#include <algorithm>
#include <cmath>

#include "engine/content/ContentFiles.h"
#include "src/server/Server.h"
#include "src/server/levels/Levels.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/StockFolder.h"
#include "src/shared/records/Constants.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

namespace {

constexpr size_t LONGEST_TIMELINE = 30;

// In 32-bit floats, as the client works it out.
float GetSpeedPoints(const RankedLevelParams& params, const RankedLevel& level, int64_t time) {
    // While too few runs exist for a champion time it is 0, and the author's time stands in for
    // it.
    const auto champion = float(level.championMedalTime > 0 ? level.championMedalTime : level.authorTime);
    const float range = params.maxModeTime - champion;
    // x is 0 at maxModeTime or slower and 1 at the champion's time or faster. If the champion's
    // time isn't below maxModeTime, the range can't be divided by and everyone gets x = 1.
    const float x = range <= 0 ? 1 : std::clamp((params.maxModeTime - float(time)) / range, 0.0f, 1.0f);
    // The two weights add up to 1, so x = 1 gives exactly maxSpeedPoints. With 100 points, a
    // constant of 0.5, a limit of 60000 and a champion at 20000, a time of 40000 gives x = 0.5 and
    // 100 * (0.125 + 0.25) = 37.5.
    return params.maxSpeedPoints * (params.quadraticConstant * x * x + (1 - params.quadraticConstant) * x);
}

// Only results for a level's current version in the given packs count. Others stay stored with
// their old points but add nothing to the sum.
void SumUp(Server& server, const RankedLevels& levels, StoredRanked& ranked) {
    float sum = 0;
    for (const RankedLevelPack& pack : levels.packs) {
        for (const RankedLevel& level : pack.levels) {
            auto* versions = ranked.levels.Find(level.id);
            UserRankedLevel* result = versions ? versions->Find(level.version) : nullptr;
            if (!result) continue;
            result->speedPoints = GetSpeedPoints(GetRankedLevelParams(server, level), level, result->time);
            sum += result->speedPoints;
        }
    }
    // Floats added in the same order give the same sum, so an exact comparison works here. The
    // date moves only when the points really change, not with every scoring.
    if (sum != ranked.speedPoints) ranked._date = server.clock.Now();
    ranked.speedPoints = sum;
}

// Between two midnights only the points change, and only for who has stands in the statistics already.
void UpdateStats(Server& server, const StoredRanked& ranked) {
    const User* user = server.store.Find<User>(ranked._userId);
    if (!user || !user->rankedStats) return;
    UserRankedStats& stats = *server.store.Edit<User>(ranked._userId).rankedStats;
    stats.speedPoints = ranked.speedPoints;
    // The highest sum stays even when a removed run lowers the present one.
    stats.maxSpeedPoints = std::max(stats.maxSpeedPoints, ranked.speedPoints);
}

}

// A temporary ban is over at the very moment of its endDate. Of the temporary penalties, only the
// ranked ban counts here.
bool IsBannedFromRanked(const User& user, DateTime now) {
    return std::ranges::any_of(user.penalties, [&](const UserPenalty& penalty) {
        return penalty.type == PenaltyType::PERMANENT_BAN ||
               penalty.type == PenaltyType::PERMANENT_RANKED_BAN ||
               (penalty.type == PenaltyType::TEMPORARY_RANKED_BAN && penalty.endDate > now);
    });
}

// Copies the ban into the StoredRanked record. A temporary ban that runs out isn't noticed by
// itself: the copy changes with the player's next better result or the next scoring. A player
// without a user record counts as banned, and one without a ranked record gets none here.
void RenewRankedBan(Server& server, const std::string& userId) {
    const StoredRanked* ranked = server.store.Find<StoredRanked>(userId);
    const User* user = server.store.Find<User>(userId);
    const bool isBanned = !user || IsBannedFromRanked(*user, server.clock.Now());
    if (ranked && ranked->_isBanned != isBanned) EditRanked(server, userId)._isBanned = isBanned;
}

// Searches all packs, also those whose season hasn't come. The pointer leads into the pack itself,
// so don't keep it while levels are added there.
const RankedLevel* FindRankedLevel(Server& server, const std::string& levelId) {
    for (const std::string& packId : server.store.List("rankedLevels")) {
        const StoredRankedPack& pack = server.store.Get<StoredRankedPack>(packId);
        if (const RankedLevel* level = FindBy(pack.levels, &RankedLevel::id, levelId)) return level;
    }
    return nullptr;
}

namespace {

void PutInto(RankedLevelPack& pack, RankedLevel level, DateTime now) {
    level.creationDateStr = level.updateDateStr = level.packUpdateDateStr = now.ToRoundTripText();
    if (RankedLevel* old = FindBy(pack.levels, &RankedLevel::id, level.id)) {
        // A correction keeps the day on which the level first appeared; the other two dates are
        // those of now.
        level.creationDateStr = old->creationDateStr;
        *old = std::move(level);
    } else {
        pack.levels.push_back(std::move(level));
    }
}

// A listed level without one of its files is an error in the content, so it throws instead of
// leaving the level half stored without notice.
Bytes ReadShipped(const std::string& address) {
    std::optional<Bytes> bytes = ReadContentFile("bytes", address);
    if (!bytes) throw MissingValueError("the content has no " + address);
    return std::move(*bytes);
}

// The copies in the store are what FindCorrected reads once the content has moved on to a newer
// version. With onlyMissing, files that are already there are neither read nor replaced.
void StoreShippedFiles(Store& store, const RankedLevel& level, bool onlyMissing) {
    constexpr const char* GROUP = "ranked";
    const int version = level.version;
    const auto put = [&](const std::string& name, const std::string& address) {
        if (!onlyMissing || !store.HasFile(name)) store.PutFile(name, ReadShipped(address));
    };
    put(LevelFile(level.id, version), LevelDataSerializer::GetStockFilePath(level.id, version, GROUP));
    // The address in the content has no version, the name in the store does, so the picture of a
    // replaced version stays.
    put(PictureFile(level.id, version), GetStockFolder(GROUP, "Thumbnails") + level.id + ".png");
    put(ReplayFile(level.id, version, Constants::AUTHOR_RUN_ID),
        ReplayFolders::GetStockFilePath(level.id, version, GROUP) + ".gz");
}

}

void TakeShippedRankedLevels(Server& server) {
    const std::optional<Bytes> text = ReadContentFile("text", "data/rankedLevels");
    if (!text) return;
    const auto shipped = FromJson<RankedLevels>(Json::Parse(AsText(*text)));
    bool isAnyNew = false;
    for (int place = 0; const RankedLevelPack& shippedPack : shipped.packs) {
        const bool isNew = !server.store.Find<StoredRankedPack>(shippedPack.id);
        StoredRankedPack& pack = isNew ? server.store.Make<StoredRankedPack>(shippedPack.id)
                                       : server.store.Edit<StoredRankedPack>(shippedPack.id);
        // Names, season and place follow the content at every start, whereas levels already in the
        // pack stay even if the content no longer lists them.
        pack.id = shippedPack.id;
        pack.names = shippedPack.names;
        pack.requiredSeason = shippedPack.requiredSeason;
        pack._place = place++;
        for (const RankedLevel& level : shippedPack.levels) {
            const RankedLevel* old = FindRankedLevel(server, level.id);
            // With version 3 stored, a shipped 2 or 3 changes nothing in the pack, and a shipped 4
            // replaces it.
            if (old && old->version >= level.version) {
                // An admin's own level under that name and version may do without some of them.
                const bool isIt = old->version == level.version && old->authorTime == level.authorTime;
                if (isIt) StoreShippedFiles(server.store, level, true);
                continue;
            }
            isAnyNew = true;
            StoreShippedFiles(server.store, level, false);
            PutInto(pack, level, server.clock.Now());
        }
        const std::string icon = "packs/" + pack.id + ".png";
        if (isNew && !pack.levels.empty()) {
            const RankedLevel& first = pack.levels.front();
            // A new pack holds only levels that were put in just above, so the picture of the
            // first one is already in the store.
            server.store.PutFile(icon, *server.store.FindFile(PictureFile(first.id, first.version)));
        }
    }
    // Without a new level the champion times and points can stay, which spares a full pass at
    // every start.
    if (isAnyNew) ScoreRankedLevels(server);
}

void PutRankedLevel(Server& server, const LocalLevel& record) {
    const std::vector<std::string> packs = server.store.List("rankedLevels");
    StoredRankedPack* pack = nullptr;
    for (const std::string& packId : packs) {
        StoredRankedPack& other = server.store.Edit<StoredRankedPack>(packId);
        // A level goes into the pack that has it already, else into the last one. With packs A, B
        // and C, one known in B ends the search there, an unknown one ends up in C.
        if (!pack || FindBy(other.levels, &RankedLevel::id, record.id) || packId == packs.back())
            pack = &other;
        if (FindBy(other.levels, &RankedLevel::id, record.id)) break;
    }
    if (!pack) {
        pack = &server.store.Make<StoredRankedPack>("pack_1");
        pack->id = "pack_1";
        pack->names.Set("EN", "Ranked");
    }
    PutInto(*pack, RankedLevel(record), server.clock.Now());
    ScoreRankedLevels(server);
}

RankedLevels GetRankedLevels(Server& server) {
    RankedLevels levels;
    for (const std::string& packId : server.store.List("rankedLevels")) {
        const StoredRankedPack& pack = server.store.Get<StoredRankedPack>(packId);
        // As SumUp works on this result too, levels of a pack give no points before its season has
        // come.
        if (pack.requiredSeason <= server.SeasonNumber()) levels.packs.push_back(pack);
    }
    return levels;
}

// The limit follows the author's time: 30000 with a factor of 2 gives 60000, and slower runs get
// no points. The values are given by position, so their order must match the fields of
// RankedLevelParams.
RankedLevelParams GetRankedLevelParams(const Server& server, const RankedLevel& level) {
    const Json& rules = server.numbers["rankedLevels"];
    return {
        level.id, level.version, rules["maxSpeedPoints"].ToFloat(),
        float(level.authorTime) * rules["slowestOfAuthorTime"].ToFloat(),
        rules["quadraticConstant"].ToFloat()};
}

StoredRanked& EditRanked(Server& server, const std::string& userId) {
    // Makes the record on first use. Callers that don't want an empty one must check with Find
    // first, as RemoveRankedResult does.
    if (server.store.Find<StoredRanked>(userId)) return server.store.Edit<StoredRanked>(userId);
    StoredRanked& ranked = server.store.Make<StoredRanked>(userId);
    ranked._userId = userId;
    return ranked;
}

void AddRankedResult(Server& server, const Run& run) {
    StoredRanked& ranked = EditRanked(server, run.user.id);
    UserRankedLevel& result = ranked.levels[run.levelId][run.levelVersion];
    // A time of 0 means the entry was only just created by the lookup above. An equal time doesn't
    // replace the old one, so the date of the first run with it stays.
    if (result.time > 0 && result.time <= run.time) return;
    result.time = run.time;
    result.date = run.date;
    RenewRankedBan(server, run.user.id);
    SumUp(server, GetRankedLevels(server), ranked);
    UpdateStats(server, ranked);
}

void RemoveRankedResult(Server& server, const Run& run) {
    if (!server.store.Find<StoredRanked>(run.user.id)) return;
    StoredRanked& ranked = EditRanked(server, run.user.id);
    auto* versions = ranked.levels.Find(run.levelId);
    // The whole result of that version goes; no slower run of the player takes its place here.
    if (!versions || !versions->Remove(run.levelVersion)) return;
    SumUp(server, GetRankedLevels(server), ranked);
    UpdateStats(server, ranked);
}

int GetRankedPosition(Server& server, const std::string& userId) {
    const StoredRanked* ranked = server.store.Find<StoredRanked>(userId);
    const Places places = ranked ? Collection<StoredRanked>::GetPlaces(*ranked) : Places();
    // A player who has no place in this list gets POSITION_MISSING instead of a count.
    const Place* place = FindBy(places, &Place::list, "userRanked");
    if (!place) return POSITION_MISSING;
    return server.store.Count("userRanked", {.descending = true, .after = std::pair(place->value, userId)});
}

namespace {

constexpr const char* JOB = "rankedLevels";  // is there while points or places are due
constexpr int PLAYERS_AT_ONCE = 20;

// Once a day, however often the levels change.
void AddToTimeline(UserRankedStats& stats, DateTime now) {
    // A second scoring on the same day replaces that day's entry. Each call adds one at most, so
    // dropping a single old entry is enough to stay at 30.
    if (!stats.timeline.empty() && stats.timeline.back().date.Date() == now.Date()) stats.timeline.pop_back();
    stats.timeline.push_back({now, stats.speedPoints, stats.position});
    if (stats.timeline.size() > LONGEST_TIMELINE) stats.timeline.erase(stats.timeline.begin());
}

void SetPlace(Server& server, const std::string& userId, int position) {
    User& user = server.store.Edit<User>(userId);
    const bool isNew = !user.rankedStats;
    UserRankedStats& stats = isNew ? user.rankedStats.emplace() : *user.rankedStats;
    stats.speedPoints = server.store.Get<StoredRanked>(userId).speedPoints;
    stats.maxSpeedPoints = std::max(stats.maxSpeedPoints, stats.speedPoints);
    stats.position = position;
    // Lower is better. A record made just now has no earlier position to compare with, so the
    // first one is taken as it is.
    stats.bestPosition = isNew ? position : std::min(stats.bestPosition, position);
    AddToTimeline(stats, server.clock.Now());
}

}

void ScoreRankedLevels(Server& server) {
    const size_t place = server.numbers["rankedLevels"]["championMedalPlaces"].ToInt32();
    for (const std::string& packId : server.store.List("rankedLevels")) {
        for (RankedLevel& level : server.store.Edit<StoredRankedPack>(packId).levels) {
            const std::vector<std::string> best = server.store.List(
                "runs", {.scope = LevelVersion(level.id, level.version), .limit = int(place)});
            // With 10 places this is the time of the tenth run in the list; with only 9 runs it is
            // 0, and GetSpeedPoints falls back to the author's time.
            level.championMedalTime = best.size() < place ? 0 : server.store.Get<StoredRun>(best.back()).time;
        }
    }
    // A new stamp makes a pass that is under way start over, as its points were worked out with
    // the old champion times.
    server.store.Make<JobDate>(JOB, {server.clock.Stamp()});
}

// One portion per call, true while more is left. Places come only after every listed player's
// points are renewed, because a position depends on the points of the others.
bool RankedScoring::GoOn(Server& server) {
    const JobDate* due = server.store.Find<JobDate>(JOB);
    if (!due) return false;
    if (due->date != date) {  // anew, also after a start of the server
        *this = {};
        date = due->date;
    }
    if (!players.IsThrough()) {
        const RankedLevels levels = GetRankedLevels(server);
        for (const std::string& userId : players.Next(server.store, PLAYERS_AT_ONCE)) {
            RenewRankedBan(server, userId);
            SumUp(server, levels, EditRanked(server, userId));
        }
        if (!players.IsThrough()) return true;
    }
    const std::vector<std::string> next = places.Next(server.store, PLAYERS_AT_ONCE);
    // Whoever has got better since the first portion was counted twice. Counting anew takes long at the end
    // of a long list, and only the best notice.
    constexpr int EXACT_PLACES = 1000;
    // The 1 makes up for the decrement before use: if the position is 41, the first player of the
    // portion gets 41 and the next 40. From 1000 up, portions go on counting down from the one
    // before; below that each portion asks anew.
    if (placesLeft < EXACT_PLACES && !next.empty()) placesLeft = GetRankedPosition(server, next.front()) + 1;
    for (const std::string& userId : next) SetPlace(server, userId, --placesLeft);
    if (!places.IsThrough()) return true;
    // The record is still the one this pass began with, since a newer one would have restarted it
    // above, so no later request gets lost.
    server.store.Remove<JobDate>(JOB);
    return false;
}

}
