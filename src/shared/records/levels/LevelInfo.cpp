// What the records from which levels are opened say about them.
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/StockLevels.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

// Sets what the race needs, the times and laps; the UpdateLevelInfo overloads set what is shown
// about the level.
void LevelData::UpdateLevelProperties(const LocalLevel& localLevel) {
    static_cast<LevelTimes&>(*this) = localLevel;
    // Has to follow the assignment above, which writes the lap times as well.
    authorLapTimes.ShareWith(localLevel.authorLapTimes);
    laps = localLevel.laps;
}

// Like the other overloads, it sets only what its record knows; fields that it doesn't mention
// keep their earlier values.
void LevelData::UpdateLevelInfo(const StockLevel& stockLevel) {
    levelName = stockLevel.name;
    authorDisplayName = stockLevel.authorDisplayName;
}

// Takes the name alone and leaves the author untouched.
void LevelData::UpdateLevelInfo(const LocalLevel& localLevel) { levelName = localLevel.name; }

// The only overload that fills in the author's skins and trails, since Level carries a whole
// LevelAuthor.
void LevelData::UpdateLevelInfo(const Level& level) {
    levelName = level.name;
    authorDisplayName = level.author.displayName;
    authorSkin = level.author.skin;
    authorGliderSkin = level.author.gliderSkin;
    authorHookSkin = level.author.hookSkin;
    authorTrail = level.author.trail;
    authorSecondaryTrail = level.author.secondaryTrail;
}

void LevelData::UpdateLevelInfo(const CupEvent& cup) {
    levelName = cup.levelName;
    authorDisplayName = cup.levelAuthorDisplayName;
}

// A submission names its submitter, who is shown as the author.
void LevelData::UpdateLevelInfo(const LevelSubmission& submission) {
    levelName = submission.levelName;
    authorDisplayName = submission.displayName;
}

void LevelData::UpdateLevelInfo(const DailyLevelSubmission& submission) {
    levelName = submission.levelName;
    authorDisplayName = submission.displayName;
}

void LevelData::UpdateLevelInfo(const ClubLeagueLevel& level) {
    levelName = level.name;
    authorDisplayName = level.authorDisplayName;
}

void LevelData::UpdateLevelInfo(const RankedLevel& level) {
    levelName = level.name;
    authorDisplayName = level.authorDisplayName;
    // Ranked levels bring a medal time of their own, which no other overload here sets.
    championMedalTime = level.championMedalTime;
}

}
