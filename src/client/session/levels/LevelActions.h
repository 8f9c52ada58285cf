// What players do with a level that they see in a list, wherever it comes from.
//
//     LevelActions::Play(level, ContextOrigin::LEVEL_BROWSER);
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "src/client/session/Context.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

struct DailyLevelSubmission;
struct LevelSubmission;
struct RankedLevel;
struct StockLevel;

namespace LevelActions {

template <class Record>
std::pair<std::string, int32_t> LevelOf(const Record& record) {
    if constexpr (requires { record.levelId; }) {
        return {record.levelId, record.levelVersion};
    } else {
        return {record.id, record.version};
    }
}

// Loads a level and opens the game on it. `complete` gives it what its file lacks: name and author. Refused
// while an online game runs, which it would end.
void Play(
    const std::string& levelId, int32_t levelVersion, std::shared_ptr<Context> context,
    std::function<void(LevelData&)> complete);

// A record of a level, or of anything that names one. It is practised unless the context says otherwise.
template <class Record>
void Play(const Record& record, std::shared_ptr<Context> context) {
    const auto [levelId, levelVersion] = LevelOf(record);
    Play(levelId, levelVersion, std::move(context), [record](LevelData& data) {
        data.UpdateLevelInfo(record);
    });
}
template <class Record>
void Play(const Record& record, ContextOrigin origin) {
    const auto [levelId, levelVersion] = LevelOf(record);
    Play(record, Context::ForPractice(origin, levelId, levelVersion));
}

// The player's own copy, which is made when there is none.
void OpenInEditor(const StockLevel& level);
void OpenInEditor(const RankedLevel& level);
void OpenInEditor(const LevelSubmission& submission);
void OpenInEditor(const DailyLevelSubmission& submission);
void OpenInEditor(const std::string& levelId);

// Adds "clear_from_cache" when one of those files is on the device. Ids that can't be the name of a file have
// none.
void AddClearFromCache(
    TooltipBuilder::Options& options, const std::vector<std::function<std::string()>>& paths);

}
}
