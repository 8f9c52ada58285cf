/*
 * Answers what is known about a level by its id and version, and turns stored levels into what
 * clients get. FindLevel goes through the sources in a fixed order: levels from the content, the
 * current ranked ones, uploaded ones, and finally files of corrected ranked levels. Deleting
 * leaves a record behind that blocks the id and lists the versions whose runs still have to go;
 * these are removed in small portions. Files in the store are found by names built from id and
 * version, so all code that reads or removes them must use the same three name functions.
 */
#include "src/server/levels/Levels.h"

#include <algorithm>

#include "engine/content/ContentFiles.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "engine/files/Base64.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/Gzip.h"
#include "src/server/Refusal.h"
#include "src/server/Server.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/levels/Runs.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/ObjectTileData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

namespace {

// RequireReplay refuses lower versions, because it reads the seed directly after the version
// number.
constexpr int32_t FIRST_VERSION_WITH_SEED = 13;
constexpr size_t NOT_COUNTED = 8;  // bytes of a replay's header, by clients that compare it with the limit

KnownLevel KnownFrom(LevelKind kind, const LocalLevel& level) {
    return {kind, level.id, level.version, level.laps, RankedLevel(level)};
}

// A ranked level as it was before it was corrected: whoever is at it goes on with that until the next start.
std::optional<KnownLevel> FindCorrected(Server& server, const RankedLevel& newest, int version) {
    // Laps and times come from the stored file, as the pack holds only the newest entry. A file
    // that is missing or can't be read gives nullopt, and the loader's error is dropped.
    const std::optional<Bytes> file = server.store.FindFile(LevelFile(newest.id, version));
    std::exception_ptr error;
    const std::shared_ptr<LevelData> level =
        file ? LevelDataSerializer::LoadStockLevelData(*file, error) : nullptr;
    if (!level) return std::nullopt;
    KnownLevel known{LevelKind::RANKED, newest.id, version, level->laps};
    // Copies just the LevelTimes part. The id and version inside times stay at their defaults;
    // those of the KnownLevel itself are the ones to use.
    static_cast<LevelTimes&>(known.times) = *level;
    return known;
}

// There may be thousands of runs on a level.
void DeleteSomeRuns(Server& server, StoredLevel& level) {
    // A version leaves _deletedVersions only when DeleteRuns answers true for it. On false the
    // loop stops, and a later call goes on with the same version.
    int left = 10;
    while (!level._deletedVersions.empty() &&
           DeleteRuns(server, level.id, level._deletedVersions.back(), left))
        level._deletedVersions.pop_back();
}

}

std::optional<KnownLevel> FindLevel(Server& server, const std::string& levelId, int levelVersion) {
    const StockLevels& stock = GetCatalogues().levels;
    if (const StockLevel* level = stock.Find(levelId)) {
        // An id from the content is never looked up among ranked or uploaded levels, even if the
        // version differs.
        if (level->version != levelVersion) return std::nullopt;
        const bool isOfficial =
            stock.IsEasyLevel(levelId) || stock.IsMediumLevel(levelId) || stock.IsHardLevel(levelId);
        const LevelKind kind = isOfficial                     ? LevelKind::OFFICIAL
                               : stock.IsSeasonLevel(levelId) ? LevelKind::SEASON
                                                              : LevelKind::OTHER;
        return KnownFrom(kind, level->ToLocalLevel());
    }
    const RankedLevel* ranked = FindRankedLevel(server, levelId);
    if (ranked && ranked->version == levelVersion)
        return KnownLevel{LevelKind::RANKED, levelId, levelVersion, ranked->laps, *ranked};
    // A player's level may have become a ranked one: theirs is still there.
    const StoredLevel* level = server.store.Find<StoredLevel>(levelId);
    // If version 3 is ranked and 2 is asked for, an uploaded level that has a version 2 comes
    // first, and only then the ranked file of version 2.
    if (!level || level->_isDeleted || !Contains(level->_versions, levelVersion))
        return ranked ? FindCorrected(server, *ranked, levelVersion) : std::nullopt;
    KnownLevel known = KnownFrom(LevelKind::UPLOADED, level->ToLocalLevel());
    // Laps and times are those of the level's current record, whichever of its versions was asked
    // for.
    known.version = levelVersion;
    return known;
}

// Ids become parts of file names, so slashes, dots and anything outside ASCII are refused. The
// ranges are compared directly, which keeps the result independent of the locale.
bool IsClientId(std::string_view id) {
    return !id.empty() && id.size() <= 64 && std::ranges::all_of(id, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
               c == '_';
    });
}

std::string LevelFile(std::string_view levelId, int levelVersion) {
    return "levels/" + LevelVersion(levelId, levelVersion) + ".level";
}

std::string PictureFile(std::string_view levelId, int levelVersion) {
    return "levels/" + LevelVersion(levelId, levelVersion) + ".png";
}

std::string ReplayFile(std::string_view levelId, int levelVersion, const std::string& runId) {
    return "replays/" + LevelVersion(levelId, levelVersion) + "/" + runId + ".replay";
}

Level ToSentLevel(Server& server, const StoredLevel& level, bool forModerators) {
    Level sent = level;
    // A level whose picture isn't in the store is sent without it.
    if (const std::optional<Bytes> picture = server.store.FindFile(PictureFile(level.id, level.version))) {
        sent.thumbnail = ToBase64(*picture);
    }
    // The copy of the author inside the level may be out of date, so it is replaced by the present
    // user. If that user is gone, the stored copy is sent.
    if (const User* author = server.store.Find<User>(level.author.id)) {
        sent.author = {author->id,         author->displayName,   author->clubName,   author->country,
                       author->playerIcon, author->skin,          author->gliderSkin, author->hookSkin,
                       author->trail,      author->secondaryTrail};
    }
    const DailyLevelSubmission* submission = server.store.Find<DailyLevelSubmission>(level.id);
    // A private one, which older versions have accepted, never gets its day.
    const bool isQueued =
        submission && submission->state == DailyLevelSubmissionState::QUEUED && !level.privateLevel;
    sent.locked = level.dailyFeature || isQueued;
    // Whatever locks changes also locks deletion. An event or a club league locks deletion alone.
    sent.deleteLocked = sent.locked || IsNeeded(server, level);
    if (!forModerators) sent.pendingReports = 0;
    return sent;
}

// Only the level with the newest dailyFeatureDate is looked at. If its dailyFeature is off, the
// answer is null even if another level had the flag, so whoever sets the flag must also set the
// newest date.
const StoredLevel* FindDailyLevel(Server& server) {
    const std::vector<std::string> newest =
        server.store.List("levels.dailyFeatureDate", {.limit = 1, .descending = true});
    if (newest.empty()) return nullptr;
    const StoredLevel& level = server.store.Get<StoredLevel>(newest.front());
    return level.dailyFeature ? &level : nullptr;
}

bool IsNeeded(Server& server, const StoredLevel& level) {
    if (level.dailyFeature) return true;
    using Event = std::shared_ptr<GameEvent>;
    const ListQuery running{.after = std::pair(ListValue(Moment(server.clock.Now())), std::string())};
    for (const std::string& id : server.store.List("events", running)) {
        const GameEvent& event = *server.store.Get<Event>(id);
        const auto* race = dynamic_cast<const RaceEvent*>(&event);
        const auto* cup = dynamic_cast<const CupEvent*>(&event);
        if ((race && race->levelId == level.id) || (cup && cup->levelId == level.id)) return true;
    }
    // Only the newest season can need a level, and only until it has ended.
    const std::vector<std::string> seasons =
        server.store.List("clubLeagueSeasons", {.limit = 1, .descending = true});
    if (seasons.empty()) return false;
    const ClubLeagueSeason& season = server.store.Get<ClubLeagueSeason>(seasons.front());
    return season.state != ClubLeagueSeasonState::ENDED &&
           FindBy(season.levels, &ClubLeagueLevel::id, level.id);
}

void DeleteLevel(Server& server, const std::string& levelId) {
    Store& store = server.store;
    // A copy, because Make at the end puts a new record in place of this one while its values are
    // still needed.
    const StoredLevel old = store.Get<StoredLevel>(levelId);
    for (int version : old._versions) {
        store.RemoveFile(LevelFile(levelId, version));
        store.RemoveFile(PictureFile(levelId, version));
    }
    for (const std::string& id : store.List("levelSubmissions.level", {.scope = levelId}))
        store.Remove<LevelSubmission>(id);
    store.Remove<DailyLevelSubmission>(levelId);
    // Clients keep its files for ever: no other content may come under its name.
    StoredLevel left;
    left.id = levelId;
    left.version = old.version;
    left.author.id = old.author.id;
    // Players go on liking it, in case it is uploaded again.
    left.likes = old.likes;
    left.likesPerTimeFrame = old.likesPerTimeFrame;
    left._isDeleted = true;
    left._deletedVersions = old._deletedVersions;
    // Versions from an earlier deletion may still have runs, so they are kept: {1} and the
    // versions {2, 3} become {1, 2, 3}. DeleteSomeRuns takes them from the back, 3 first.
    left._deletedVersions.insert(left._deletedVersions.end(), old._versions.begin(), old._versions.end());
    DeleteSomeRuns(server, store.Make<StoredLevel>(levelId, std::move(left)));
}

// Answers true even when this call removed the last runs; the next call then finds the list empty
// and answers false.
bool DeleteRunsOfDeletedLevels(Server& server) {
    const auto next = server.store.List("levels.deletedVersions", {.limit = 1});
    if (next.empty()) return false;
    DeleteSomeRuns(server, server.store.Edit<StoredLevel>(next.front()));
    return true;
}

MedalCountersByType CountMedals(const UserProgressPart& progress) {
    const StockLevels& stock = GetCatalogues().levels;
    MedalCountersByType counters;
    for (const auto& [levelId, level] : progress.levelProgresses) {
        if (FindBy(stock.eventLevels, &StockLevel::id, levelId)) continue;
        // Only the medal of the highest version counts for a level. The keys are text and are
        // compared as numbers, so "10" wins over "9"; keys that aren't positive numbers are passed
        // over.
        int newest = 0;
        MedalType medal{};
        for (const auto& [version, best] : level.levelVersionProgresses) {
            int number = 0;
            if (!TryParseNumber(version, number) || number <= newest) continue;
            newest = number;
            medal = best.medalType;
        }
        MedalCounters& counter = stock.IsSeasonLevel(levelId) ? counters.season
                                 : stock.Find(levelId)        ? counters.stock
                                                              : counters.uploaded;
        if (medal > MedalType::AUTHOR) continue;
        // A better medal includes the lesser ones: gold adds one to bronze, silver and gold.
        counter.bronze += medal >= MedalType::BRONZE;
        counter.silver += medal >= MedalType::SILVER;
        counter.gold += medal >= MedalType::GOLD;
        counter.author += medal >= MedalType::AUTHOR;
    }
    return counters;
}

// Levels from the content are read from there, ranked and uploaded ones from the store. Without a
// readable file the answer is false.
bool HasTrigger(Server& server, const std::string& levelId, int levelVersion, const std::string& tag) {
    const StockLevel* stock = GetCatalogues().levels.Find(levelId);
    const std::optional<Bytes> file =
        stock ? ReadContentFile(
                    "bytes", LevelDataSerializer::GetStockFilePath(levelId, levelVersion, stock->group))
              : server.store.FindFile(LevelFile(levelId, levelVersion));
    std::exception_ptr error;
    const std::shared_ptr<LevelData> level =
        file ? LevelDataSerializer::LoadStockLevelData(*file, error) : nullptr;
    return level && std::ranges::any_of(level->objectTiles, [&](const auto& entry) {
               return entry.value->properties.GetOr("tag", "") == tag;
           });
}

ReplayHead RequireReplay(const Server& server, ByteSpan packed, Bytes* unpacked) {
    const size_t largest = size_t(server.numbers["serverConstants"]["maxReplaySize"].ToInt64()) + NOT_COUNTED;
    try {
        // Unpacks one byte more than allowed at most, which is enough to tell that a replay is too
        // big without unpacking all of it. With a maxReplaySize of 1000, 1008 bytes pass and 1009
        // are refused.
        if (Gzip::DecompressStart(packed, largest + 1).size() > largest) throw Refusal("REPLAY_TOO_BIG");
        Bytes replay = Gzip::Decompress(packed, largest);
        BinaryReader reader(replay);
        Require(reader.ReadCharacters(Replay::REPLAY_MAGIC_NUMBER.size()) == Replay::REPLAY_MAGIC_NUMBER);
        const int32_t version = reader.ReadInt32();
        Require(Replay::IsVersionSupported(version) && version >= FIRST_VERSION_WITH_SEED);
        // Values in braces are evaluated from left to right, so the seed is read before the
        // seconds, as they lie in the file.
        const ReplayHead head{.seed = reader.ReadInt64(), .seconds = reader.ReadDouble()};
        // The content of the frames isn't used. Reading through them shows that each is complete,
        // and a replay that was cut off ends in EndOfStreamError.
        while (!reader.IsAtEnd()) {
            reader.ReadDouble();
            reader.ReadBytes(size_t(reader.ReadCount(1)));
        }
        // Handed over only after the last read, so a refused replay leaves the caller's bytes as
        // they were.
        if (unpacked) *unpacked = std::move(replay);
        return head;
    } catch (const InvalidDataError&) {
        throw InvalidData();
    } catch (const EndOfStreamError&) {
        throw InvalidData();
    }
}

}
