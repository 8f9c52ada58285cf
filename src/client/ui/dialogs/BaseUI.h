// The base of dialogs and full pages over the screen.
//
//     class ProfileUI : public BaseUI {
//     public:
//         static constexpr std::string_view VIEW = "views/profile";
//         void Open(const UserProfile& profile) { BaseUI::Open(); ... }
//     };
//     DESCRIBE_DERIVED(ProfileUI, BaseUI, nameLabel, OnClickReport)
//
//     Dialogs::Get<ProfileUI>().Open(profile);
//
// Its view is a <Dialog component="ProfileUI">, or anything else with a component of the class at its root.
// Its creation hooks have run when Dialogs::Get returns it, also before it first opens: its lists can be
// filled.
#pragma once

#include "src/client/animation/AnimController.h"
#include "src/client/ui/dialogs/INavigatable.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class BaseUI : public DeferredCalls, public INavigatable {
public:
    bool IsOpen() const { return isOpen; }
    virtual void Open();
    // The callback runs once it is hidden; at once when it wasn't open.
    virtual void Close(std::function<void()> callback = nullptr);
    void Back() override { Close(); }
    virtual bool KeepOnScreenChange() const { return false; }

    bool IsFocused() const;  // nothing lies over it

protected:
    DESCRIBED_PRIVATELY(BaseUI)

    Ref<AnimController> animController;

private:
    bool isOpen = false;
};
DESCRIBE(BaseUI, animController, Back)

}
