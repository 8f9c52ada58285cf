/*
 * Shows the log as a list and runs the commands typed below it. Lines may arrive from any thread,
 * so the listener only puts them into a locked mailbox, and Update moves them into the list once a
 * frame, also while the console is closed. Long or multi-line texts are first cut into rows of one
 * height.
 */
#include "src/features/debug/LogConsoleUI.h"

#include <mutex>

#include "engine/base/Unicode.h"
#include "engine/controls/ScrollView.h"
#include "engine/debug/LogConsole.h"
#include "engine/object/FieldText.h"

namespace Brastel {

REGISTER_COMPONENT(LogLineItem)
REGISTER_COMPONENT(LogConsoleUI)

namespace {

constexpr int LONGEST_LINE = 125;  // characters that fit in
constexpr size_t MOST_LINES = 5000;

// As rows of the list, which are all of one height.
void AppendRows(std::vector<LogLine>& rows, const LogLine& line) {
    // The comparison includes the size, so an empty text still gives one blank row, and "a\n"
    // gives "a" and a blank one.
    for (size_t start = 0; start <= line.text.size();) {
        const size_t end = std::min(line.text.find('\n', start), line.text.size());
        std::string_view rest(line.text.data() + start, end - start);
        do {
            // Cut by characters, not bytes, so none is split: 300 of them become rows of 125, 125
            // and 50.
            const std::string_view row = Unicode::Part(rest, 0, LONGEST_LINE);
            rows.push_back({line.level, std::string(row)});
            rest.remove_prefix(row.size());
        } while (!rest.empty());
        start = end + 1;
    }
}

}

// Shared with the listener, which keeps it alive by its own pointer and never touches the console
// itself.
struct LogConsoleUI::Mailbox {
    std::mutex mutex;
    std::vector<LogLine> lines;
};

void LogLineItem::Initialize(const LogLine& line) {
    static constexpr const char* COLORS[] = {"pale", "gold", "pink"};
    // One colour for each level, by its number; a new level needs an entry here, or the index runs
    // past the end.
    if (Color color; FindNamedColor(COLORS[size_t(line.level)], color)) label->SetColor(color);
    label->SetText(line.text);
}

void LogConsoleUI::OnCreate() {
    SingletonUI::OnCreate();
    lines.emplace(*lineList);
    mailbox = std::make_shared<Mailbox>();
    Log::SetListener([box = mailbox](LogLevel level, std::string_view text) {
        std::scoped_lock lock(box->mutex);
        box->lines.push_back({level, std::string(text)});
    });
}

void LogConsoleUI::OnDestroy() {
    Log::SetListener(nullptr);
    SingletonUI::OnDestroy();
}

void LogConsoleUI::Open() {
    SingletonUI::Open();
    LogConsole::Current().isShown = true;
    CallNextFrame([this] {
        commandInputField->StartEditing();
        lineList->Get<ScrollView>()->SetVerticalPosition(0);
    });
}

void LogConsoleUI::Close(std::function<void()> callback) {
    // Cleared so that the P key works again, which DeveloperTools blocks while this is set.
    LogConsole::Current().isShown = false;
    commandInputField->EndEditing();
    SingletonUI::Close(std::move(callback));
}

void LogConsoleUI::OnSubmit() {
    const std::string command = commandInputField->Text();
    commandInputField->SetText("");
    LogConsole::Current().Run(command);
    CallNextFrame([this] {
        // The command may have closed the console in the meantime.
        if (IsOpen()) commandInputField->StartEditing();
    });
}

void LogConsoleUI::Update() {
    std::vector<LogLine> added;
    {
        std::scoped_lock lock(mailbox->mutex);
        // Swapping keeps the lock short, so threads that log don't wait for the list to be built.
        added.swap(mailbox->lines);
    }
    if (added.empty()) return;
    std::vector<LogLine> rows;
    for (const LogLine& line : added) AppendRows(rows, line);

    auto* view = lineList->Get<ScrollView>();
    // Asked before the rows are added, since they change where the end is. Somebody who has
    // scrolled up is left there.
    const bool isAtEnd = !IsOpen() || view->VerticalPosition() <= 0.01f;
    // Old rows go all at once: with 4990 in the list and 20 new ones, only the 20 remain.
    if (lines->Records().size() + rows.size() > MOST_LINES) {
        lines->Set(std::move(rows));  // a fresh page
    } else {
        lines->AddRange(rows);
    }
    if (isAtEnd) CallNextFrame([view = Ref(view)] { view->SetVerticalPosition(0); });
}

}
