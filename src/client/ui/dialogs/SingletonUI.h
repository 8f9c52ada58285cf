// The base of overlays of which there is one, such as the alert: any code reaches it, it has its place in the
// focus list while it is open, and its own object is always active, so that it can be found; what it shows
// and hides is the element of its animController.
#pragma once

#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/dialogs/Opening.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

template <class T>
class SingletonUI : public Singleton<T>, public INavigatable {
public:
    bool IsOpen() const { return isOpen; }

    virtual void Open() {
        isOpen = true;
        Opening::Show(*this->object, animController.Get());
        NavigationController::Instance().Add(*this);
    }
    // The callback runs once it is hidden; at once when it wasn't open.
    virtual void Close(std::function<void()> callback = nullptr) {
        if (isOpen) {
            isOpen = false;
            NavigationController::Instance().Remove(*this);
            Opening::Hide(*this->object, animController.Get(), std::move(callback));
        } else if (callback) {
            callback();
        }
    }
    void Back() override { Close(); }

    bool IsFocused() const { return NavigationController::Instance().IsFocused(*this); }

protected:
    Ref<AnimController> animController;

private:
    bool isOpen = false;
};

}
