/*
 * Turns typed text into a Country, upper-casing it first so that case doesn't matter.
 */
#include "src/features/debug/commands/DebugCommands.h"

#include "src/shared/records/players/Country.h"

namespace Brastel {

bool ParseCountry(const std::string& text, Country& country) {
    if (TryParseEnum(ToUpper(text), country)) return true;
    Log::Error("unsupported country " + text);
    return false;
}

}
