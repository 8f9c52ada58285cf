// The commands that developers type into the log console while the program runs. Each group of them stands in
// a file of its own; DebugController has them all.
//
// A command says what is wrong with its arguments, or what the servers refuse, in one line of the log, and
// changes nothing then. What the servers confirm is repeated on the session at once, so that open views show
// it. They may refuse all of it: most commands need the rights of an administrator.
#pragma once

#include "engine/base/ExceptionText.h"
#include "engine/base/Log.h"
#include "engine/data/Text.h"
#include "engine/debug/LogConsole.h"
#include "src/client/session/WhenAnswered.h"

namespace Brastel {

struct LevelData;
enum class Country : int32_t;

void AddProfileCommands(LogConsole& console);    // what players are called, wear and have
void AddGhostCommands(LogConsole& console);      // how the runners of a replay look
void AddSettingCommands(LogConsole& console);    // hidden settings of this device, and its local data
void AddAccountCommands(LogConsole& console);    // signing in and out
void AddLevelCommands(LogConsole& console);      // any level, run or replay by its id
void AddServerCommands(LogConsole& console);     // offers, lobbies, links
void AddBroadcastCommands(LogConsole& console);  // what the screens of a tournament show

// For the answer to a call: `then` gets what a success brings, a failure is logged by the key of its text.
template <class Then>
auto Done(Then then) {
    return [then = std::move(then)](auto result, auto... answers) {
        if (result != decltype(result)::SUCCESS) return Log::Error("result_" + ToLower(EnumName(result)));
        then(std::move(answers)...);
    };
}
inline auto Confirm(const char* confirmation) {
    return Done([confirmation] { Log::Info(confirmation); });
}

// Whether the text, in any case, names a country; the log says when not.
bool ParseCountry(const std::string& text, Country& country);

// Loads a level from wherever it is: built in, downloaded or on the servers. Version 0 is the latest.
void LoadLevelWithCallback(
    const std::string& levelId, int32_t levelVersion,
    std::function<void(std::shared_ptr<LevelData>)> callback);

}
