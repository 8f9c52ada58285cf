// The message that the player has to answer before going on.
#pragma once

#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "src/core/Singleton.h"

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

class AlertController : public Singleton<AlertController> {
public:
    // Replaces an alert that is open. An empty detail line is not shown.
    virtual void Open(const std::string& text, const std::string& detail,
                      std::vector<AlertButton> buttons) = 0;
    void Open(const std::string& text, std::vector<AlertButton> buttons) {
        Open(text, "", std::move(buttons));
    }
    // With the name of the exception's type as the detail line.
    void Open(const std::string& text, std::exception_ptr exception, std::vector<AlertButton> buttons);
};

}
