/*
 * Maps each menu tab to the view its panel is made from, so that Exists can ask the dialogs about
 * a tab by its enum value alone.
 */
#include "src/client/session/MenuTabs.h"

namespace Brastel::MenuTabs {

std::string_view GetView(MenuPanel panel) {
    switch (panel) {
        case MenuPanel::SHOP:
            return ShopPanelBase::VIEW;
        case MenuPanel::COLLECTION:
            return CollectionPanelBase::VIEW;
        case MenuPanel::PLAY:
            return HomePanelBase::VIEW;
        case MenuPanel::CLUB:
            return ClubPanelBase::VIEW;
        case MenuPanel::EVENTS:
            return EventsPanelBase::VIEW;
    }
    return "";
}

}
