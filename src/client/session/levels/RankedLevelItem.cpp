#include "src/client/session/levels/RankedLevelItem.h"

#include <cmath>

#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/platform/LinkController.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(RankedLevelItem)

std::string GetSpeedPointsText(float speedPoints) { return std::to_string(std::lrint(speedPoints)); }

void RankedLevelItem::Initialize(const RankedLevel& level) {
    rankedLevel = level;
    thumbnail->Initialize(
        Constants::GetLevelThumbnailUrl(level.id, level.version),
        Constants::GetLevelThumbnailCachePath(level.id, level.version));
    nameLabel->SetText(level.name);
    authorLabel->SetText(level.authorDisplayName);
    authorGo->SetActive(!level.authorId.empty());
    officialGo->SetActive(level.authorId.empty());

    const DataController& data = Session();
    medalIcon->Initialize(data.GetLevelMedal(level.id, level.version));
    const RankedLevelParams* params = data.TryGetRankedLevelParams(level.id, level.version);
    const UserRankedLevel* own = params ? data.TryGetUserRankedLevel(level.id, level.version) : nullptr;
    speedPointsLabel->SetText(own ? GetSpeedPointsText(own->speedPoints) : "--");
    maxSpeedPointsLabel->SetText(params ? GetSpeedPointsText(params->maxSpeedPoints) : "--");
}

void RankedLevelItem::OnClickPlay() {
    auto* picker = object->GetInParents<LevelPickerUIBase>();
    picker ? picker->SelectLevel(rankedLevel.id, rankedLevel.version) : Play();
}

void RankedLevelItem::Play() { LevelActions::Play(rankedLevel, ContextOrigin::PRACTICE); }

void RankedLevelItem::OnLongPressTooltip() {
    using enum TooltipOptionRole;
    const RankedLevel& level = rankedLevel;
    TooltipBuilder::Options options{{.key = "share", .callback = [id = level.id, version = level.version] {
                                         LinkController::Instance().ShareLevel(id, version);
                                     }}};
    LevelActions::AddClearLevelFromCache(options, level.id, level.version);
    if (Session().User->IsModerator()) {
        options.push_back(
            {.key = "copy_level_id",
             .callback = [id = level.id] { TooltipBuilder::Copy(id); },
             .role = MODERATOR,
             .order = 2});
        options.push_back(
            {.key = "copy_player_id",
             .callback = [id = level.authorId] { TooltipBuilder::Copy(id); },
             .role = MODERATOR,
             .order = 2});
        options.push_back(
            {.key = "open_in_editor",
             .callback = [level] { LevelActions::OpenInEditor(level); },
             .role = MODERATOR,
             .order = 3});
    }
    TooltipBuilder::ShowGenericTooltip(*object, std::move(options), TooltipSide::RIGHT);
}

void RankedLevelItem::ShowUser() { TooltipBuilder::ShowUser(rankedLevel.authorId); }

}
