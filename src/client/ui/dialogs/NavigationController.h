// The focus list: all that is open and can answer the back key, in the order in which it was opened. The last
// one has the focus and gets the key alone.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "src/client/ui/dialogs/INavigatable.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class NavigationController final : public Singleton<NavigationController> {
public:
    // Raised with the class name of every dialog that opens, for whoever counts what players look at.
    Event<const std::string&> onView;

    // Puts it last, also when it stands further up; twice in a row it isn't listed.
    void Add(INavigatable& navigatable);
    void Remove(INavigatable& navigatable);  // its first place in the list
    bool IsFocused(const INavigatable& navigatable);

    // Between two screens: closes the old one, then the dialogs that don't stay, the alert and the robot's
    // speech box. All of it is gone at once, as it would lie over the next screen while it fades.
    void CloseOnScreenChange(const std::function<void()>& closeScreen);
    bool IsChangingScreen() const { return isChangingScreen; }
    // All dialogs but these, and the overlays that wait for an answer.
    void CloseAllUIs(const std::vector<INavigatable*>& exceptNavigatables = {});

    void Update() override;

private:
    void ForgetDestroyed();

    std::vector<Ref<Component>> navigatables;
    bool isChangingScreen = false;
};

}
