/*
 * Splits a grant at its first equals sign and looks the right up by its exact spelling.
 */
#include "src/server/players/Grants.h"

#include "engine/base/Error.h"
#include "engine/data/OrderedMap.h"

namespace Brastel {

std::pair<std::string, Right> ReadGrant(const std::string& text) {
    static const OrderedMap<std::string, Right> RIGHTS{
        {"admin", Right::ADMIN},
        {"moderator", Right::MODERATOR},
        {"levelReviewer", Right::LEVEL_REVIEWER},
        {"dailyLevelReviewer", Right::DAILY_LEVEL_REVIEWER},
        {"botRunner", Right::BOT_RUNNER}};
    const size_t sign = text.find('=');
    const Right* right = sign == std::string::npos ? nullptr : RIGHTS.Find(text.substr(sign + 1));
    // "=admin" fails for want of a user, "anna=" and "a=b=admin" because "" and "b=admin" are no
    // rights.
    if (!right || sign == 0) throw ArgumentError("no USER=RIGHT: " + text);
    return {text.substr(0, sign), *right};
}

}
