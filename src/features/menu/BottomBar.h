// The menu's tabs at its lower edge.
#pragma once

#include <vector>

#include "src/client/animation/AnimController.h"
#include "src/client/session/MenuTabs.h"

namespace Brastel {

class BottomBar final : public Component {
public:
    void SetOpenButton(MenuPanel menuPanel, bool animate);

    void OnClickShop() { Choose(MenuPanel::SHOP); }
    void OnClickCollection() { Choose(MenuPanel::COLLECTION); }
    void OnClickPlay() { Choose(MenuPanel::PLAY); }
    void OnClickClub();  // says how many trophies it takes while clubs are locked
    void OnClickEvents() { Choose(MenuPanel::EVENTS); }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(BottomBar)
    static void Choose(MenuPanel menuPanel);

    std::vector<Ref<AnimController>> animControllers;  // a button for each tab, in their order
};
DESCRIBE(BottomBar, animControllers, OnClickShop, OnClickCollection, OnClickPlay, OnClickClub, OnClickEvents)

}
