/*
 * Fills the card of a ranked level from the record it is given and from what the session knows
 * about the player. Initialize keeps a copy of the record, which the handlers for clicks, long
 * presses and the author work on later, so it has to come before them.
 */
#include "src/client/session/levels/RankedLevelItem.h"

#include <cmath>

#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/shared/records/Constants.h"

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
    // A level without an author id counts as official, so exactly one of the two is on.
    authorGo->SetActive(!level.authorId.empty());
    officialGo->SetActive(level.authorId.empty());

    const DataController& data = Session();
    medalIcon->Initialize(data.GetLevelMedal(level.id, level.version));
    const RankedLevelParams* params = data.TryGetRankedLevelParams(level.id, level.version);
    // Without params for this version both numbers read "--". With params but no result of the
    // player only the first does.
    const UserRankedLevel* own = params ? data.TryGetUserRankedLevel(level.id, level.version) : nullptr;
    speedPointsLabel->SetText(own ? GetSpeedPointsText(own->speedPoints) : "--");
    maxSpeedPointsLabel->SetText(params ? GetSpeedPointsText(params->maxSpeedPoints) : "--");
}

void RankedLevelItem::OnClickPlay() {
    // Inside a picker a click chooses the level; anywhere else it starts it.
    auto* picker = object->GetInParents<LevelPickerUIBase>();
    picker ? picker->SelectLevel(rankedLevel.id, rankedLevel.version) : Play();
}

void RankedLevelItem::Play() { LevelActions::Play(rankedLevel, ContextOrigin::PRACTICE); }

void RankedLevelItem::OnLongPressTooltip() { LevelMenu::Show(rankedLevel, *object); }

void RankedLevelItem::ShowUser() { TooltipBuilder::ShowUser(rankedLevel.authorId); }

}
