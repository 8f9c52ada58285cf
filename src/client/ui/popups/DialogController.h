// The speech box of the tutorial's robot. It pages through its texts at taps, and tells at the end whether
// the player read all of them.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/SingletonUI.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class DialogController final : public SingletonUI<DialogController> {
public:
    static constexpr float NON_CLOSABLE_DELAY = 1;  // seconds for which taps don't count

    Event<> onLogin, onSkipTutorial;  // the player pressed that button; the box closes

    using SingletonUI::Open;
    // Takes the place of what is open, whose callback never comes. After the last lesson there is nothing
    // left to skip.
    void Open(
        std::vector<std::string> texts, std::function<void(bool dismissed)> callback = nullptr,
        bool showLoginPanel = false, bool canSkipTutorial = true);
    void Open(
        const std::string& text, std::function<void(bool dismissed)> callback = nullptr,
        bool showLoginPanel = false, bool canSkipTutorial = true) {
        Open(std::vector{text}, std::move(callback), showLoginPanel, canSkipTutorial);
    }
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override {}

    void OnClickDismiss();
    void OnClickLogin();
    void OnClickSkipTutorial();

private:
    DESCRIBED_PRIVATELY(DialogController)
    void ShowNext();

    Ref<Label> label;
    Ref<Object> loginPanelGo, skipButton;
    std::shared_ptr<const AudioPreset> robotDialogAudioPreset;

    std::vector<std::string> texts;  // still to be read; the first is shown
    std::function<void(bool)> callback;
    double openTime = 0;
    bool dismissed = false;
};
DESCRIBE(
    DialogController, animController, label, loginPanelGo, skipButton, robotDialogAudioPreset, OnClickDismiss,
    OnClickLogin, OnClickSkipTutorial)

}
