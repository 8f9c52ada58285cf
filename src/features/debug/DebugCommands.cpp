#include "src/features/debug/DebugCommands.h"

#include "src/shared/records/Country.h"

namespace Brastel {

void AddAllCommands(LogConsole& console) {
    AddProfileCommands(console);
    AddGhostCommands(console);
    AddSettingCommands(console);
    AddAccountCommands(console);
    AddLevelCommands(console);
    AddServerCommands(console);
    AddBroadcastCommands(console);
}

std::string ExceptionText(std::exception_ptr exception) {
    try {
        std::rethrow_exception(exception);
    } catch (...) {
        return Log::CurrentException();
    }
}

bool ParseCountry(const std::string& text, Country& country) {
    if (TryParseEnum(ToUpper(text), country)) return true;
    Log::Error("unsupported country " + text);
    return false;
}

}
