/*
 * Splits a typed line into words, picks the command by its name and number of arguments, and calls
 * it. The line is echoed to the log before the call, and the answer or the exception follows it
 * there. Commands live in one list, which Add, Remove, Run and Help share.
 */
#include "engine/debug/LogConsole.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/TextFormat.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

constexpr std::string_view SECRET = "password";

// Parted by blanks, except between quotation marks.
std::vector<std::string> Words(std::string_view line) {
    std::vector<std::string> words;
    // Trimming before each word swallows any run of blanks, so that no empty words arise between
    // them.
    for (line = Trim(line); !line.empty(); line = Trim(line)) {
        bool isQuoted = line[0] == '"';
        if (isQuoted) line.remove_prefix(1);
        // Without a closing quotation mark the word reaches to the end of the line.
        size_t end = std::min(line.find_first_of(isQuoted ? "\"" : " \t"), line.size());
        words.emplace_back(line.substr(0, end));
        // Steps over the closing mark too: with "a b" in quotation marks, `end` is 3 and 4
        // characters go. An empty pair of marks gives an empty argument.
        line.remove_prefix(std::min(end + isQuoted, line.size()));
    }
    return words;
}

}

LogConsole& LogConsole::Current() { return Runtime::Current().Service<LogConsole>(); }

LogConsole::LogConsole() {
    // The command holds `this`, so the console must stay where it was made.
    Add("help", "List all commands", {}, [this] { Help(); });
}

void LogConsole::Add(Command command) {
    // A replaced command keeps its position in the list that Help shows.
    auto same = std::ranges::find_if(commands, [&](const Command& other) {
        return other.name == command.name && other.parameters.size() == command.parameters.size();
    });
    if (same == commands.end()) {
        commands.push_back(std::move(command));
    } else {
        *same = std::move(command);
    }
}

void LogConsole::Remove(std::string_view name) {
    std::erase_if(commands, [&](const Command& command) { return command.name == name; });
}

void LogConsole::Run(std::string_view line) {
    std::vector<std::string> arguments = Words(line);
    if (arguments.empty()) return;
    std::string name = std::move(arguments.front());
    arguments.erase(arguments.begin());

    // The number of arguments decides between commands of one name: "trophies" asks, "trophies
    // 300" sets.
    auto found = std::ranges::find_if(commands, [&](const Command& command) {
        return command.name == name && command.parameters.size() == arguments.size();
    });
    if (found == commands.end()) {
        // Nothing else of the line is shown: it may hold a password.
        bool isKnown = std::ranges::any_of(commands, [&](const Command& c) { return c.name == name; });
        return Log::Error(
            isKnown ? name + " doesn't take " + std::to_string(arguments.size()) + " arguments"
                    : "there is no command \"" + name + "\"; \"help\" lists them");
    }

    Command command = *found;  // it may remove itself
    std::string shown = "> " + name;
    for (size_t n = 0; n < arguments.size(); ++n) {
        // Both lists are equally long, as the search above demanded. The command itself gets the
        // real text.
        shown += " " + (command.parameters[n] == SECRET ? "***" : arguments[n]);
    }
    Log::Info(shown);
    try {
        // Texts are turned into values within this call, so one that doesn't fit throws here
        // before the command's own code runs.
        Json answer = command.call(arguments);
        if (answer.IsNone()) return;
        std::string text;
        AppendValue(text, answer);
        Log::Info(text);
    } catch (...) {
        Log::Error(name + ": " + Log::CurrentException());
    }
}

void LogConsole::Help() const {
    std::string text = "Commands:";
    for (const Command& command : commands) {
        text += "\n" + command.name;
        for (const std::string& parameter : command.parameters) text += " <" + parameter + ">";
        text += ": " + command.description;
    }
    Log::Info(text);
}

}
