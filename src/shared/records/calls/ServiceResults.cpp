/*
 * Looks up a localized message for a service result under "result_" plus its lower-cased name.
 */
#include "src/shared/records/calls/ServiceResults.h"

#include "engine/data/Text.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

std::string GetServiceResultText(std::string_view name) {
    return Localization::Get("result_" + ToLower(name));
}

}
