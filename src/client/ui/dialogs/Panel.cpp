/*
 * Shows and hides panels, and lets a group switch between them by opening the next one from the
 * callback of the one that closes.
 */
#include "src/client/ui/dialogs/Panel.h"

#include "src/client/ui/dialogs/Opening.h"

namespace Brastel {

REGISTER_COMPONENT(Panel)
REGISTER_COMPONENT(PanelGroup)

void Panel::Open() {
    isOpen = true;
    Opening::Show(*object, animController.Get());
}

void Panel::Close(std::function<void()> callback) {
    if (isOpen) {
        isOpen = false;
        Opening::Hide(*object, animController.Get(), std::move(callback));
    } else if (callback) {
        callback();
    }
}

void PanelGroup::OpenPanel(int index) {
    // An index outside the list, a negative one included, throws std::out_of_range.
    wanted = panels.at(size_t(index));
    if (wanted->IsOpen()) return;
    Panel* open = nullptr;
    for (const Ref<Panel>& panel : panels) {
        if (panel->IsOpen()) open = panel.Get();
    }
    if (!open) return wanted->Open();
    open->Close([this, panel = wanted] {
        // The last request counts: if B and then C are asked for while A closes, C opens at once,
        // and A's callback finds that B is no longer wanted.
        if (panel && panel == wanted && !panel->IsOpen()) panel->Open();
    });
}

void PanelGroup::CloseAll() {
    // Cleared first, so that a callback still pending opens nothing.
    wanted = nullptr;
    for (const Ref<Panel>& panel : panels) panel->Close();
}

}
