// What boxes can still hold for a player.
#pragma once

#include "src/shared/records/economy/Rarity.h"

namespace Brastel {

struct UserInventory;

// Whether there is a blueprint of that rarity left to find.
bool CanFindBlueprint(Rarity rarity, const UserInventory& inventory);

}
