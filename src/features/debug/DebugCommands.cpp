/*
 * Reads a country's name in upper or lower case, and logs what it can't match.
 */
#include "src/features/debug/DebugCommands.h"

#include "src/shared/records/Country.h"

namespace Brastel {

bool ParseCountry(const std::string& text, Country& country) {
    if (TryParseEnum(ToUpper(text), country)) return true;
    Log::Error("unsupported country " + text);
    return false;
}

}
