// What the server knows of all levels: those that come with the game, ranked ones, and those that players
// have uploaded.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "src/server/store/LevelCollections.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

class Server;

DESCRIBED_ENUM(LevelKind, OTHER, OFFICIAL, SEASON, RANKED, UPLOADED)

// One version of a level. Times are milliseconds, 0 where there is none.
struct KnownLevel {
    LevelKind kind{};
    std::string id;
    int version = 0;
    int laps = 0;
    RankedLevel times;  // those of the medals

    MedalType GetMedalType(int64_t time) const { return times.GetMedalType(time); }
};
// Null for a version that was never there, or whose file is gone.
std::optional<KnownLevel> FindLevel(Server& server, const std::string& levelId, int levelVersion);

// What a client may use as the id of a level or run: 1 to 64 letters, digits, "-" or "_".
bool IsClientId(std::string_view id);

std::string LevelFile(std::string_view levelId, int levelVersion);  // of the server, and its picture
std::string PictureFile(std::string_view levelId, int levelVersion);
std::string ReplayFile(std::string_view levelId, int levelVersion, const std::string& runId);

// As clients get it: with its picture, and its author of today.
Level ToSentLevel(Server& server, const StoredLevel& level, bool forModerators = false);

// The level of the day; null while there is none.
const StoredLevel* FindDailyLevel(Server& server);
// Whether an event, a club league or today needs it.
bool IsNeeded(Server& server, const StoredLevel& level);
// All versions with their files, runs and submissions. Its id can't be used again. Where there are many runs,
// most of them go later.
void DeleteLevel(Server& server, const std::string& levelId);
bool DeleteRunsOfDeletedLevels(Server& server);  // some of these; false once none is left

// Counts the medals of a player's progress, as their profile shows them.
MedalCountersByType CountMedals(const UserProgressPart& progress);

// Whether a trigger of a level of tiles has that tag: there lies what events hide.
bool HasTrigger(Server& server, const std::string& levelId, int levelVersion, const std::string& tag);

struct ReplayHead {
    int64_t seed = 0;    // of all that is left to chance in the run
    double seconds = 0;  // from the countdown to the last frame
};
// Of a packed replay that can be read from start to end. REPLAY_TOO_BIG when it is larger than allowed. Takes
// long: uploads are read on another thread.
ReplayHead RequireReplay(const Server& server, ByteSpan packed, Bytes* unpacked = nullptr);

}
