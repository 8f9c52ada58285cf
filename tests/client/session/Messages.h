// What the player is told, for tests to read and to answer.
#pragma once

#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"

namespace Brastel {

// Popups that show nothing and keep what they were told in plain fields, so that a test reads a
// message as one string, with | between its parts, and answers an alert by the index of its
// button.
struct SpinnerInTest : SpinnerController {
    bool open = false;
    void Open() override { open = true; }
    void Close(std::function<void()>) override { open = false; }
};

struct ToastInTest : ToastController {
    std::string said;
    void Show(const std::string& text, const std::string& detail) override {
        said = detail.empty() ? text : text + "|" + detail;
    }
};

struct AlertInTest : AlertController {
    std::string said;  // "text|detail|button|button"
    std::vector<AlertButton> buttons;

    void Open(
        const std::string& text, const std::string& detail, std::vector<AlertButton> newButtons) override {
        said = text + "|" + detail;
        for (const AlertButton& button : newButtons) said += "|" + button.key;
        buttons = std::move(newButtons);
    }
    void Press(size_t index) {
        // A copy, because the callback may open the next alert and so replace buttons while it
        // runs. For the same reason said is cleared beforehand: the new text has to stay.
        const AlertButton button = buttons.at(index);
        said.clear();
        if (button.callback) button.callback();
    }
};

}
