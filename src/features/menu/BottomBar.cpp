#include "src/features/menu/BottomBar.h"

#include "src/client/session/DataController.h"
#include "src/client/ui/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(BottomBar)

void BottomBar::OnCreate() {
    for (size_t n = 0; n < animControllers.size(); ++n) {
        animControllers[n]->object->SetActive(MenuTabs::Exists(MenuPanel(n)));
    }
}

void BottomBar::SetOpenButton(MenuPanel menuPanel, bool animate) {
    const auto show = [&](AnimController& button, const std::string& animation) {
        animate ? button.PlayAnimation(animation) : button.SetAnimationFinalState(animation);
    };
    for (size_t n = 0; n < animControllers.size(); ++n) {
        AnimController& button = *animControllers[n];
        if (!button.object->IsActive()) continue;
        if (MenuPanel(n) == menuPanel) {
            show(button, "Expand");
        } else if (button.LastAnimation() != "Shrink") {
            show(button, "Shrink");
        }
    }
}

void BottomBar::Choose(MenuPanel menuPanel) { Dialogs::Get<MenuUIBase>().OpenPanel(menuPanel); }

void BottomBar::OnClickClub() {
    if (Contains(DataController::Instance().UserInventory->features, Feature::CLUBS))
        return Choose(MenuPanel::CLUB);
    for (const TrophyRoadReward& step : GetCatalogues().trophyRoad.rewards) {
        if (step.reward.type != ClaimableRewardType::FEATURE || step.reward.subType != "CLUBS") continue;
        return ToastController::Instance().Show(
            Localization::Get("reach_x_trophies_for_clubs", step.trophies));
    }
}

}
