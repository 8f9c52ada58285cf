/*
 * Holds the list of what is open, passes the back key to its last entry, and closes dialogs and
 * overlays on a screen change or on request. Dialogs add and remove themselves as they open and
 * close. Entries whose object was destroyed turn null, so they are dropped before the end of the
 * list is read.
 */
#include "src/client/ui/dialogs/NavigationController.h"

#include <algorithm>

#include "engine/controls/Dropdown.h"
#include "engine/input/Input.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/DialogController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/TooltipController.h"

namespace Brastel {

REGISTER_COMPONENT(NavigationController)

namespace {

// Casts across from the interface to the component, since the list holds references to components.
// The result is null for anything that isn't one.
Component* ComponentOf(const INavigatable& navigatable) {
    return const_cast<Component*>(dynamic_cast<const Component*>(&navigatable));
}

template <class T>
void CloseOverlay() {
    if (T* overlay = T::FindInstance()) overlay->Close();
}

}

void NavigationController::ForgetDestroyed() {
    std::erase_if(navigatables, [](const Ref<Component>& entry) { return !entry; });
}

void NavigationController::Add(INavigatable& navigatable) {
    if (!IsFocused(navigatable)) navigatables.push_back(ComponentOf(navigatable));
}

void NavigationController::Remove(INavigatable& navigatable) {
    auto place = std::ranges::find(navigatables, Ref(ComponentOf(navigatable)));
    if (place != navigatables.end()) navigatables.erase(place);
}

bool NavigationController::IsFocused(const INavigatable& navigatable) {
    ForgetDestroyed();
    return !navigatables.empty() && navigatables.back() == ComponentOf(navigatable);
}

void NavigationController::Update() {
    // An open dropdown comes first: when CloseOpened returns true the key is used up, and the
    // dialog beneath stays. It is only called once the key went down.
    if (!Input::Current().WentDown(Key::ESCAPE) || Dropdown::CloseOpened()) return;
    ForgetDestroyed();
    if (!navigatables.empty()) dynamic_cast<INavigatable&>(*navigatables.back()).Back();
}

void NavigationController::CloseOnScreenChange(const std::function<void()>& closeScreen) {
    // Opening::Hide reads this flag and skips the closing animation, so it has to be set before
    // anything closes and stay set until the last overlay is done.
    isChangingScreen = true;
    closeScreen();
    // Goes over a copy, because Close removes the dialog from the list itself.
    for (const Ref<Component>& entry : std::vector(navigatables)) {
        // Null for destroyed entries and for those that aren't dialogs, such as screens; both are
        // passed over.
        auto* dialog = dynamic_cast<BaseUI*>(entry.Get());
        if (dialog && !dialog->KeepOnScreenChange()) dialog->Close();
    }
    CloseOverlay<AlertController>();
    CloseOverlay<DialogController>();
    CloseOverlay<TooltipController>();
    isChangingScreen = false;
}

void NavigationController::CloseAllUIs(const std::vector<INavigatable*>& exceptNavigatables) {
    for (const Ref<Component>& entry : std::vector(navigatables)) {
        auto* dialog = dynamic_cast<BaseUI*>(entry.Get());
        // KeepOnScreenChange isn't asked here: only the exceptions stay. The changing flag isn't
        // set either, so dialogs may play their closing animation.
        if (dialog && std::ranges::find(exceptNavigatables, dialog) == exceptNavigatables.end())
            dialog->Close();
    }
    CloseOverlay<AlertController>();
    CloseOverlay<DialogController>();
    CloseOverlay<TooltipController>();
    CloseOverlay<SpinnerController>();
}

}
