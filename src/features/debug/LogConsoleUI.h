// The window of the log console: what the program logs, and a line to type commands into.
#pragma once

#include <memory>
#include <optional>

#include "engine/base/Log.h"
#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/SingletonUI.h"
#include "src/client/ui/lists/LongList.h"

namespace Brastel {

struct LogLine {
    LogLevel level;
    std::string text;
};

class LogLineItem final : public Component, public IPoolItem<LogLine> {
public:
    void Initialize(const LogLine& line) override;

private:
    DESCRIBED_PRIVATELY(LogLineItem)

    Ref<Label> label;
};
DESCRIBE(LogLineItem, label)

class LogConsoleUI final : public SingletonUI<LogConsoleUI> {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void Toggle() { IsOpen() ? Close() : Open(); }
    void OnSubmit();

    void OnCreate() override;  // it listens from here on
    void Update() override;
    void OnDestroy() override;

private:
    DESCRIBED_PRIVATELY(LogConsoleUI)
    struct Mailbox;

    Ref<Object> lineList;
    Ref<TextField> commandInputField;

    std::shared_ptr<Mailbox> mailbox;  // of lines that come from any thread
    std::optional<LongList<LogLineItem, LogLine>> lines;
};
DESCRIBE(LogConsoleUI, animController, lineList, commandInputField, Back, OnSubmit)

}
