/*
 * Fills a card of a pooled list from one stock level and keeps a copy of it, which the taps, the
 * long press and the visit to the author read later, so Initialize has to run before them.
 */
#include "src/client/session/levels/StockLevelItem.h"

#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(StockLevelItem)

void StockLevelItem::Initialize(const StockLevel& level) {
    stockLevel = level;
    thumbnailView->Initialize(level);
    nameLabel->SetText(level.name);
    // A time below 1 counts as missing: 0 shows "--", while 1 is formatted.
    authorTimeLabel->SetText(level.authorTime < 1 ? "--" : StringUtils::GetRunTimeString(level.authorTime));
    // Some levels of a season are our own: there is nobody to visit.
    const bool hasAuthor = !level.authorId.empty() && GetCatalogues().levels.IsSeasonLevel(level.id);
    // Both are set on each call, and to opposite values, so nothing is left over from the level
    // that the card showed before.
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

void StockLevelItem::OnLongPressTooltip() { LevelMenu::Show(stockLevel, *object); }

void StockLevelItem::ShowUser() { TooltipBuilder::ShowUser(stockLevel.authorId); }

}
