/*
 * Shows a button for each menu tab that exists and animates the one that is open. Clicks go to the
 * menu, which opens the panel.
 */
#include "src/features/menu/BottomBar.h"

#include "src/client/session/FeatureLocks.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

REGISTER_COMPONENT(BottomBar)

void BottomBar::OnCreate() {
    for (size_t n = 0; n < animControllers.size(); ++n) {
        // The index of a button is the value of its MenuPanel, so the order of both must agree.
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
            // Buttons that shrank last are left alone, so the animation doesn't repeat with every
            // change of tab.
            show(button, "Shrink");
        }
    }
}

void BottomBar::Choose(MenuPanel menuPanel) { Dialogs::Get<MenuUIBase>().OpenPanel(menuPanel); }

void BottomBar::OnClickClub() {
    // While the feature is locked the panel stays as it is.
    if (CheckFeature(Feature::CLUBS)) Choose(MenuPanel::CLUB);
}

}
