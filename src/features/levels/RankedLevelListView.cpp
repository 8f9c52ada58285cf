/*
 * Shows ranked levels on two pages: the packs, or the levels of one pack. `currentPackId` chooses
 * between them. A card passes its pack's id to SelectPack, which stores it and calls UpdateUI, and
 * an empty id leads back to the packs.
 */
#include "src/features/levels/RankedLevelListView.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RankedLevelPackItem)
REGISTER_COMPONENT(RankedInfoUI)
REGISTER_COMPONENT(RankedLevelListView)

void RankedLevelPackItem::Initialize(const RankedLevelPack& pack) {
    packId = pack.id;
    icon->Initialize(
        Constants::GetRankedLevelPackIconUrl(pack.id), Constants::GetRankedLevelPackIconCachePath(pack.id));
    nameLabel->SetText(Localization::Get(pack.names));
    medalIcon->Initialize(Session().GetPackMedal(pack.id));
}

void RankedLevelPackItem::OnClickSelect() {
    // Copied because SelectPack takes a reference and still reads it after UpdateUI, while
    // Initialize can overwrite this card's `packId`.
    object->GetInParents<RankedLevelListView>()->SelectPack(std::string(packId));
}

void RankedLevelListView::UpdateUI() {
    const RankedLevels* ranked = Session().RankedLevels.get();
    const bool showsLevels = !currentPackId.empty();
    levelsGo->SetActive(showsLevels);
    packsGo->SetActive(!showsLevels);
    if (showsLevels) {
        // Null both while there are no ranked levels and when none of the packs has this id;
        // either way label and list end up empty.
        const RankedLevelPack* pack =
            ranked ? FindBy(ranked->packs, &RankedLevelPack::id, currentPackId) : nullptr;
        packLabel->SetText(pack ? Localization::Get(pack->names) : "");
        if (!levelPool) levelPool.emplace(*levelList->object);
        levelPool->Set(pack ? pack->levels : std::vector<RankedLevel>());
        return;
    }
    // Counts to the next midnight of the server's time: at 21:30 that is two and a half hours
    // away.
    Countdown::Show(
        *headerLabel, ServerTime::Now().Date() + TimeSpan::FromDays(1), "next_speed_point_adjustment_in",
        [this] { UpdateUI(); });
    if (!packPool) packPool.emplace(*packList->object);
    packPool->Set(ranked ? ranked->packs : std::vector<RankedLevelPack>());
}

void RankedLevelListView::SelectPack(const std::string& packId) {
    currentPackId = packId;
    UpdateUI();
    if (!packId.empty()) ScrollViewExtensions::ScrollToTop(*levelList);
}

}
