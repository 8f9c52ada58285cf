// Levels that players have uploaded, and their submissions to contests and to the daily feature.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/level/LevelTimes.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

// Declaring it is enough here, as ToLocalLevel only names it as a return type; callers need its
// full header.
struct LocalLevel;

// A copy of the author's profile kept within the level. LevelData takes the display name, skins
// and trails from it, and ToLocalLevel the id and display name.
struct LevelAuthor {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
};
// A new field must be added to this list as well as to the struct, or code that works from the
// description won't see it.
DESCRIBE(
    LevelAuthor, id, displayName, clubName, country, playerIcon, skin, gliderSkin, hookSkin, trail,
    secondaryTrail)

struct LevelSubmissionReview {
    // Each review weighs the same in GetAverageScore.
    float score = 0;
    std::string text;
    DateTime creationDate, updateDate;
};
DESCRIBE(LevelSubmissionReview, score, text, creationDate, updateDate)

// To a contest.
struct LevelSubmission {
    // LevelData shows this displayName as the author of the level.
    std::string id, userId, displayName, code;
    std::string levelId;
    // Copied into the level together with the id, name and thumbnail, so that these four describe
    // the same upload.
    int levelVersion = 0;
    std::string levelName, levelThumbnail;
    DateTime date;
    // The key allows one review for each reviewer, so nobody counts twice in the average.
    OrderedMap<std::string, LevelSubmissionReview> reviews;  // by reviewer
    std::string vault;
    bool used = false;

    // The plain mean of the scores, or 0 if there are no reviews.
    float GetAverageScore() const;
};
DESCRIBE(
    LevelSubmission, id, userId, displayName, code, levelId, levelVersion, levelName, levelThumbnail, date,
    reviews, vault, used)

DESCRIBED_ENUM(DailyLevelSubmissionState, PENDING, QUEUED, REJECTED, FEATURED)

struct DailyLevelSubmission {
    // Has the same level fields as LevelSubmission but is a separate type, so code that reads both
    // needs an overload for each.
    std::string id, userId, displayName;
    std::string levelId;
    int levelVersion = 0;
    std::string levelName, levelThumbnail;
    DateTime date;
    DailyLevelSubmissionState state{};
    std::string reviewerUserId;
    bool createdByReviewer = false;
};
DESCRIBE(
    DailyLevelSubmission, id, userId, displayName, levelId, levelVersion, levelName, levelThumbnail, date,
    state, reviewerUserId, createdByReviewer)

struct Level : LevelTimes {
    std::string id;
    int version = 0;
    std::string name, nameSearch;
    std::string thumbnail;
    LevelAuthor author;
    DateTime creationDate, updateDate;
    // Passed on by ToLocalLevel, from which LevelData takes it.
    int laps = 0;
    bool privateLevel = false;
    int likes = 0;
    OrderedMap<std::string, int> likesPerTimeFrame;  // by name of CustomLevelTopTimeFrame
    double hotScore = 0;
    int pendingReports = 0;
    bool locked = false, deleteLocked = false;
    bool dailyFeature = false;
    DateTime dailyFeatureDate;
    std::vector<std::string> tags;
    bool ravuLevel = false;  // of objects instead of tiles

    // Leaves out what only matters online, such as likes, reports, tags and locks.
    LocalLevel ToLocalLevel() const;
    // Both updates overwrite id, version, name and thumbnail, and keep the rest.
    void UpdateFromLevelSubmission(const LevelSubmission& submission);
    void UpdateFromDailyLevelSubmission(const DailyLevelSubmission& submission);
};
// The author and medal times come from LevelTimes and are listed here too, because the description
// has to name inherited fields itself.
DESCRIBE(
    Level, id, version, name, nameSearch, thumbnail, author, creationDate, updateDate, authorTime,
    authorLapTimes, silverMedalTime, goldMedalTime, laps, privateLevel, likes, likesPerTimeFrame, hotScore,
    pendingReports, locked, deleteLocked, dailyFeature, dailyFeatureDate, tags, ravuLevel)
JSON_COMPILED_ONCE(Level)

DESCRIBED_ENUM(LevelReportType, INAPPROPRIATE_INFO, INAPPROPRIATE_CONTENT)

DESCRIBED_ENUM(LevelSortOrder, TOP, NEW)

DESCRIBED_ENUM(CustomLevelTopTimeFrame, MONTH, YEAR)

std::string GetText(LevelReportType type);
std::string GetSortOrder(LevelSortOrder order);  // the field by which the backend sorts
std::string GetText(CustomLevelTopTimeFrame timeFrame);

}
