// The message that the player has to answer before going on.
//
//     ShowAlert("no_replay_file");                      // with an "Ok"
//     Ask("quit_game_confirm", [] { ... });             // with "Yes" and "No"
//     AlertController::Instance().Open(text, buttons);  // with any others
#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/dialogs/SingletonUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

struct AlertButton {
    std::string key;   // of its localized label,
    std::string text;  // or the label itself
    std::function<void()> callback;
    bool closeAlert = true;  // before the callback runs

    static AlertButton Ok(std::function<void()> callback = nullptr) { return {"ok", "", callback}; }
    static AlertButton Cancel(std::function<void()> callback = nullptr) { return {"cancel", "", callback}; }
    static AlertButton Yes(std::function<void()> callback = nullptr) { return {"yes", "", callback}; }
    static AlertButton No(std::function<void()> callback = nullptr) { return {"no", "", callback}; }
    static AlertButton Retry(std::function<void()> callback = nullptr) { return {"retry", "", callback}; }
};

// One button of the alert.
class AlertButtonItem final : public Component, public IPoolItem<AlertButton> {
public:
    void Initialize(const AlertButton& data) override;
    void SetMain(bool value);  // what most people want
    void OnClickButton();

private:
    DESCRIBED_PRIVATELY(AlertButtonItem)

    Ref<Label> label;
    AlertButton alertButton;
};
DESCRIBE(AlertButtonItem, label, OnClickButton)

class AlertController : public SingletonUI<AlertController> {
public:
    using SingletonUI::Open;
    // Replaces an alert that is open. An empty detail line is not shown.
    virtual void Open(const std::string& text, const std::string& detail, std::vector<AlertButton> buttons);
    void Open(const std::string& text, std::vector<AlertButton> buttons) {
        Open(text, "", std::move(buttons));
    }
    // With the name of the exception's type as the detail line.
    void Open(const std::string& text, std::exception_ptr exception, std::vector<AlertButton> buttons);

    void Back() override {}  // only its buttons answer it

private:
    DESCRIBED_PRIVATELY(AlertController)

    Ref<Label> label, detailLabel;
    Ref<Object> buttonContainer;

    std::optional<ItemPool<AlertButtonItem, AlertButton>> buttonPool;
};
DESCRIBE(AlertController, animController, label, detailLabel, buttonContainer)

// The text of a key, with its arguments.
template <class Key, class... Arguments>
void ShowAlert(const Key& key, const Arguments&... arguments) {
    AlertController::Instance().Open(Localization::Get(key, arguments...), {AlertButton::Ok()});
}

// The same as a question; `yes` follows that answer.
template <class Key, class... Arguments>
void Ask(const Key& key, std::function<void()> yes, const Arguments&... arguments) {
    AlertController::Instance().Open(
        Localization::Get(key, arguments...), {AlertButton::Yes(std::move(yes)), AlertButton::No()});
}

}
