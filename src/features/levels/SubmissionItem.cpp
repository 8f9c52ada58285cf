#include "src/features/levels/SubmissionItem.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/Assets.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/LinkController.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

void SubmissionItem::ShowLevel(
    const std::string& levelId, const std::string& thumbnail, const std::string& name, int version,
    DateTime date) {
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(levelId, thumbnail));
    nameLabel->SetText(name);
    versionLabel->SetText(version < 2 ? "" : "v" + std::to_string(version));
    dateLabel->SetText(StringUtils::GetAgoString(date, ServerTime::Now()));
}

void SubmissionItem::AddLevelOptions(
    TooltipBuilder::Options& options, const std::string& levelId, int levelVersion, const std::string& userId,
    const std::string& info, std::function<void()> toggleNames) {
    using enum TooltipOptionRole;
    const User& user = *Session().User;
    options.push_back(
        {.key = "share", .callback = [=] { LinkController::Instance().ShareLevel(levelId, levelVersion); }});
    LevelActions::AddClearLevelFromCache(options, levelId, levelVersion);
    if (user.IsModerator()) {
        options.push_back(
            {.key = "copy_level_id",
             .callback = [=] { TooltipBuilder::Copy(levelId); },
             .role = MODERATOR,
             .order = 2});
        options.push_back(
            {.key = "copy_player_id",
             .callback = [=] { TooltipBuilder::Copy(userId); },
             .role = MODERATOR,
             .order = 2});
    }
    if (user.admin) {
        options.push_back(
            {.text = "Copy info",
             .callback = [=] { TooltipBuilder::Copy(info); },
             .role = ADMIN,
             .order = 2});
        options.push_back(
            {.text = "Toggle names", .callback = std::move(toggleNames), .role = ADMIN, .order = 4});
    }
}

}
