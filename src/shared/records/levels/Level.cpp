/*
 * Converts uploaded levels to local ones, refreshes them from submissions, averages review scores
 * and supplies text and sort keys. It also holds the JSON code for Level, which the header
 * declares as compiled once.
 */
#include "src/shared/records/levels/Level.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

COMPILE_JSON(Level)

float LevelSubmission::GetAverageScore() const {
    float sum = 0;
    for (const auto& [userId, review] : reviews) sum += review.score;
    // Scores of 3 and 4 give 3.5. Without reviews the result is 0, which avoids dividing by zero.
    return reviews.IsEmpty() ? 0 : sum / reviews.Count();
}

LocalLevel Level::ToLocalLevel() const {
    LocalLevel level;
    level.id = id;
    level.version = version;
    level.name = name;
    level.thumbnail = thumbnail;
    level.creationDate = creationDate;
    level.updateDate = updateDate;
    // Copies the whole LevelTimes base, so times added there come along; fields of Level itself
    // must be added by hand.
    static_cast<LevelTimes&>(level) = *this;
    level.laps = laps;
    level.authorId = author.id;
    level.authorDisplayName = author.displayName;
    level.privateLevel = privateLevel;
    level.ravuLevel = ravuLevel;
    return level;
}

// Only these four fields change; author, times and laps stay as they were.
void Level::UpdateFromLevelSubmission(const LevelSubmission& submission) {
    id = submission.levelId;
    version = submission.levelVersion;
    name = submission.levelName;
    thumbnail = submission.levelThumbnail;
}

void Level::UpdateFromDailyLevelSubmission(const DailyLevelSubmission& submission) {
    id = submission.levelId;
    version = submission.levelVersion;
    name = submission.levelName;
    thumbnail = submission.levelThumbnail;
}

std::string GetText(LevelReportType type) { return Localization::Get("level_report_" + LowerCaseName(type)); }

std::string GetSortOrder(LevelSortOrder order) {
    switch (order) {
        case LevelSortOrder::TOP:
            return "likes";
        case LevelSortOrder::NEW:
            return "creationDate";
    }
    // Reached only by a value outside the enumeration.
    return "";
}

std::string GetText(CustomLevelTopTimeFrame timeFrame) {
    return Localization::Get("time_frame_" + LowerCaseName(timeFrame));
}

}
