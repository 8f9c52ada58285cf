/*
 * Names the font icon that stands for each currency. The switch has no default, so a compiler that
 * checks switches over enums can point out a currency without a case. Whatever finds no icon gets
 * an error in the log and an empty name.
 */
#include "src/shared/records/Shop.h"

#include "engine/base/Log.h"

namespace Brastel {

std::string GetFontIcon(VirtualCurrency currency) {
    switch (currency) {
        case VirtualCurrency::COINS:
            return "coin";
        case VirtualCurrency::DIAMONDS:
            return "diamond";
        case VirtualCurrency::PLATINUM_TROPHIES:
            return "platinum_trophy";
        case VirtualCurrency::STARS:
            return "star_currency";
        case VirtualCurrency::SCIENCE_POINTS:
            return "flask";
        case VirtualCurrency::PIRATE_KEYS:
            return "pirate_key";
        case VirtualCurrency::HALLOWEEN_PUMPKINS:
            return "halloween_pumpkin";
        case VirtualCurrency::CHRISTMAS_CANDY_CANES:
            return "christmas_candy_cane";
        case VirtualCurrency::CHRISTMAS_BISCUITS:
            return "christmas_biscuit";
        case VirtualCurrency::EASTER_EGGS:
            return "easter_egg";
        // NONE has no icon, so asking for one is logged as an error like an unlisted value.
        case VirtualCurrency::NONE:
            break;
    }
    Log::Error("Enum " + std::string(EnumName(currency)) + " is missing font icon");
    return "";
}

}
