#include "src/client/session/levels/StockLevelItem.h"

#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(StockLevelItem)

void StockLevelItem::Initialize(const StockLevel& level) {
    stockLevel = level;
    thumbnailView->Initialize(level);
    nameLabel->SetText(level.name);
    authorTimeLabel->SetText(level.authorTime < 1 ? "--" : StringUtils::GetRunTimeString(level.authorTime));
    // Some levels of a season are our own: there is nobody to visit.
    const bool hasAuthor = !level.authorId.empty() && GetCatalogues().levels.IsSeasonLevel(level.id);
    officialGo->SetActive(!hasAuthor);
    authorGo->SetActive(hasAuthor);
    authorLabel->SetText(level.authorDisplayName);
    medalIcon->Initialize(Session().GetLevelMedal(level.id, level.version));
}

void StockLevelItem::OnClickPlay() {
    auto* picker = object->GetInParents<LevelPickerUIBase>();
    picker ? picker->SelectLevel(stockLevel.id, stockLevel.version) : Play();
}

void StockLevelItem::Play() { LevelActions::Play(stockLevel, ContextOrigin::PRACTICE); }

// Levels of a season are works of players: only moderators may take them apart.
void StockLevelItem::OnLongPressTooltip() {
    using enum TooltipOptionRole;
    const bool isModerator = Session().User->IsModerator(),
               isSeasonLevel = GetCatalogues().levels.IsSeasonLevel(stockLevel.id);
    const auto openInEditor = [level = stockLevel] { LevelActions::OpenInEditor(level); };
    TooltipBuilder::Options options;
    if (!isSeasonLevel) options.push_back({.key = "open_in_editor", .callback = openInEditor});
    if (isModerator) {
        options.push_back(
            {.key = "copy_level_id",
             .callback = [id = stockLevel.id] { TooltipBuilder::Copy(id); },
             .role = MODERATOR,
             .order = 2});
    }
    if (isModerator && isSeasonLevel) {
        options.push_back(
            {.key = "copy_player_id",
             .callback = [id = stockLevel.authorId] { TooltipBuilder::Copy(id); },
             .role = MODERATOR,
             .order = 2});
        options.push_back({.key = "open_in_editor", .callback = openInEditor, .role = MODERATOR, .order = 3});
    }
    TooltipBuilder::ShowGenericTooltip(*object, std::move(options), TooltipSide::RIGHT);
}

void StockLevelItem::ShowUser() { TooltipBuilder::ShowUser(stockLevel.authorId); }

}
