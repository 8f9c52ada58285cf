/*
 * Opens and closes a dialog while keeping its open flag, its entry in the focus list and its
 * visibility in step.
 */
#include "src/client/ui/dialogs/BaseUI.h"

#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/dialogs/Opening.h"

namespace Brastel {

void BaseUI::Open() {
    isOpen = true;
    object->SetChildIndex(int(object->Parent()->Children().size()));  // over what is open already
    Opening::Show(*object, animController.Get());
    auto& navigation = NavigationController::Instance();
    navigation.Add(*this);
    // The type is taken from the object itself, so the name is that of the derived class.
    navigation.onView.Raise(TypeName(typeid(*this)));
}

void BaseUI::Close(std::function<void()> callback) {
    if (isOpen) {
        // Falls before the hiding ends: a second Close during the animation takes the other branch
        // and runs its callback at once.
        isOpen = false;
        NavigationController::Instance().Remove(*this);
        Opening::Hide(*object, animController.Get(), std::move(callback));
    } else if (callback) {
        callback();
    }
}

bool BaseUI::IsFocused() const { return NavigationController::Instance().IsFocused(*this); }

}
