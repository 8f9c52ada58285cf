/*
 * Links each virtual currency to its picture in prices and to the counter in the player's
 * inventory that holds it. Both switches list every currency, so a new one needs a case in each:
 * without them its price shows no icon and it has no purse.
 */
#include "src/shared/records/economy/Shop.h"

#include "engine/base/Log.h"
#include "src/shared/records/players/UserInventory.h"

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
        case VirtualCurrency::NONE:
            break;
    }
    // NONE comes here too, so asking for its icon logs an error.
    Log::Error("Enum " + std::string(EnumName(currency)) + " is missing font icon");
    return "";
}

std::string GetPriceText(int price, VirtualCurrency currency) {
    // The icon goes before the number. The price isn't checked, so zero is written as 0.
    return "<sprite name=\"" + GetFontIcon(currency) + "\">" + std::to_string(price);
}

// Returns a pointer into the inventory itself: writing through it changes the player's balance. It
// stays valid only as long as the inventory and the event inside it do, so callers must check for
// null and not keep it.
int* FindPurse(UserInventory& inventory, VirtualCurrency currency) {
    // Takes the event and a pointer to one of its members, since each event has its own type and
    // the Christmas one holds two purses. An absent event gives null instead of being
    // dereferenced.
    const auto of = [](auto& event, auto purse) { return event ? &(*event.*purse) : nullptr; };
    switch (currency) {
        case VirtualCurrency::COINS:
            return &inventory.coins;
        case VirtualCurrency::DIAMONDS:
            return &inventory.diamonds;
        case VirtualCurrency::PLATINUM_TROPHIES:
            return &inventory.platinumTrophies;
        case VirtualCurrency::STARS:
            return &inventory.stars;
        case VirtualCurrency::SCIENCE_POINTS:
            return &inventory.sciencePoints;
        case VirtualCurrency::PIRATE_KEYS:
            return of(inventory.pirateEvent, &UserPirateEvent::keys);
        case VirtualCurrency::HALLOWEEN_PUMPKINS:
            return of(inventory.halloweenEvent, &UserHalloweenEvent::pumpkins);
        case VirtualCurrency::CHRISTMAS_CANDY_CANES:
            return of(inventory.christmasEvent, &UserChristmasEvent::candyCanes);
        case VirtualCurrency::CHRISTMAS_BISCUITS:
            return of(inventory.christmasEvent, &UserChristmasEvent::biscuits);
        case VirtualCurrency::EASTER_EGGS:
            return of(inventory.easterEvent, &UserEasterEvent::eggs);
        case VirtualCurrency::NONE:
            break;
    }
    return nullptr;
}

}
