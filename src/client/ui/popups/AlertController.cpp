/*
 * Fills the alert with its texts and a pooled row of buttons. Open wraps the callback of each
 * closing button, then gives the buttons to the pool, whose items keep a copy and run its callback
 * when clicked. The first button gets the main style, the others the quiet one.
 */
#include "src/client/ui/popups/AlertController.h"

#include "src/client/ui/ExceptionName.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(AlertController)
REGISTER_COMPONENT(AlertButtonItem)

void AlertButtonItem::Initialize(const AlertButton& data) {
    alertButton = data;
    label->SetText(data.key.empty() ? data.text : Localization::Get(data.key));
}

void AlertButtonItem::SetMain(bool value) {
    if (auto* box = Get<StyledBox>()) box->SetStyle(value ? "button" : "quiet button");
}

void AlertButtonItem::OnClickButton() {
    // It may open the next alert, which fills this row anew.
    auto callback = alertButton.callback;
    if (callback) callback();
}

void AlertController::Open(
    const std::string& text, std::exception_ptr exception, std::vector<AlertButton> buttons) {
    Open(text, ExceptionName(exception), std::move(buttons));
}

void AlertController::Open(
    const std::string& text, const std::string& detail, std::vector<AlertButton> buttons) {
    SingletonUI::Open();
    label->SetText(text);
    detailLabel->SetText(detail);
    detailLabel->object->SetActive(!detail.empty());
    for (AlertButton& button : buttons) {
        if (!button.closeAlert) continue;
        // Closes before the callback runs, so an alert that the callback opens is not closed
        // again. Once the alert is no longer open, further taps on such a button do nothing.
        button.callback = [this, callback = std::move(button.callback)] {
            if (!IsOpen()) return;
            Close();
            if (callback) callback();
        };
    }
    if (!buttonPool) buttonPool.emplace(*buttonContainer);
    buttonPool->Set(buttons);
    for (const auto& item : buttonPool->GetActiveItems()) {
        item->SetMain(item == buttonPool->GetActiveItems().front());
    }
}

}
