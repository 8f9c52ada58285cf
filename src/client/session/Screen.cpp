/*
 * Keeps a screen's open flag in step with its place in the navigation controller, which also
 * answers whether the screen has the focus.
 */
#include "src/client/session/Screen.h"

#include "src/client/ui/dialogs/NavigationController.h"

namespace Brastel {

void Screen::Open() {
    isOpen = true;
    NavigationController::Instance().Add(*this);
}

void Screen::Close(const std::shared_ptr<LevelData>&, std::function<void()> callback) {
    isOpen = false;
    NavigationController::Instance().Remove(*this);
    if (callback) callback();
}

bool Screen::IsFocused() const { return NavigationController::Instance().IsFocused(*this); }

}
