// The menu page and its five tabs, as far as other features call them.
//
// A tab is a Panel with a view. Its feature derives it from the class here and writes the view named here:
// the menu then has the tab, and its button in the bar below.
//
//     class ShopPanel final : public ShopPanelBase { ... };                         // in features/shop
//     MenuTabs::Get<ClubPanelBase>().ForceTab = ClubTab::CLUB_LEAGUE;                // before it opens
//     if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);  // only when it is shown
//     Dialogs::Get<MenuUIBase>().Open(MenuPanel::SHOP);
#pragma once

#include <optional>
#include <string_view>

#include "engine/data/Describe.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/dialogs/Panel.h"

namespace Brastel {

enum class QueueType : int32_t;

DESCRIBED_ENUM(MenuPanel, SHOP, COLLECTION, PLAY, CLUB, EVENTS)

class MenuUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/menu";
    using BaseUI::Open;
    virtual void Open(MenuPanel panel) = 0;  // the page, on that tab
    virtual void OpenPanel(MenuPanel panel, bool animateButtons = true) = 0;
    // Makes it from its view when it is first asked for; null when the program has no such view.
    virtual Panel* GetPanel(MenuPanel panel) = 0;
    virtual std::optional<MenuPanel> GetOpenPanel() const = 0;

    // Level, coins and diamonds at the top, after something changed them.
    virtual void UpdateTopBar() = 0;
    // Puts the player, with the whole group if there is one, into a queue. True once the request is on its
    // way; else a toast says why not. `needLeader`: in a group only its leader may.
    virtual bool JoinQueue(QueueType queueType, bool needLeader) = 0;
};

class ShopPanelBase : public Panel {
public:
    static constexpr std::string_view VIEW = "views/shop_panel";
    static constexpr MenuPanel TAB = MenuPanel::SHOP;
    virtual void UpdateUI() = 0;
    virtual void ScrollToCoins() = 0;
    virtual void ScrollToDiamonds() = 0;
};

DESCRIBED_ENUM(CollectionTab, SKINS, TRAILS, MATERIALS)

class CollectionPanelBase : public Panel {
public:
    static constexpr std::string_view VIEW = "views/collection_panel";
    static constexpr MenuPanel TAB = MenuPanel::COLLECTION;
    virtual void UpdateUI() = 0;
    // What the player will wear once the tab is closed.
    virtual void SetSelectedSkin(const std::string& id) = 0;
    virtual void SetSelectedTrail(const std::string& id) = 0;

    std::string SelectedTrail;
    CollectionTab CurrentTab{};  // which one it shows when it next opens
};

class HomePanelBase : public Panel {
public:
    static constexpr std::string_view VIEW = "views/home_panel";
    static constexpr MenuPanel TAB = MenuPanel::PLAY;
    virtual void UpdateUI(bool firstUpdate) = 0;
    virtual void HideLinkWarning() {}  // the account is linked now
};

DESCRIBED_ENUM(ClubTab, CLUB_LIST, REQUESTS, INVITATIONS, CLUB, DONATIONS, CLUB_LEAGUE)
DESCRIBED_ENUM(ClubSubtab, MEMBERS, REQUESTS, CHAT)

class ClubPanelBase : public Panel {
public:
    static constexpr std::string_view VIEW = "views/club_panel";
    static constexpr MenuPanel TAB = MenuPanel::CLUB;
    virtual void UpdateUI() = 0;
    virtual void Renew() = 0;  // asks the servers for what it shows

    std::optional<ClubTab> ForceTab;  // which tab it shows when it next opens
    ClubTab CurrentTab{};
    ClubSubtab CurrentSubtab{};
};

class EventsPanelBase : public Panel {
public:
    static constexpr std::string_view VIEW = "views/events_panel";
    static constexpr MenuPanel TAB = MenuPanel::EVENTS;
    virtual void UpdateUI() = 0;
};

namespace MenuTabs {

// Whether the program has the view of that tab.
std::string_view GetView(MenuPanel panel);
inline bool Exists(MenuPanel panel) { return Dialogs::Exists(GetView(panel)); }

// Throws MissingValueError when the program has no such tab.
template <class T>
T& Get() {
    if (auto* panel = dynamic_cast<T*>(Dialogs::Get<MenuUIBase>().GetPanel(T::TAB))) return *panel;
    throw MissingValueError("the menu has no " + std::string(T::VIEW));
}

// Null while another tab or no menu is shown.
template <class T>
T* FindOpen() {
    auto* menu = Dialogs::FindOpen<MenuUIBase>();
    return menu && menu->GetOpenPanel() == T::TAB ? dynamic_cast<T*>(menu->GetPanel(T::TAB)) : nullptr;
}

}
}
