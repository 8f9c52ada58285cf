// Which blueprints boxes hold.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

enum class Rarity : int32_t;
struct UserInventory;

// Those of that rarity that a box can still hold for this player: none that they have.
std::vector<std::string> GetBlueprintsInBoxes(const UserInventory& inventory, Rarity rarity);
std::vector<std::string> GetBlueprintsInBoxes(const UserInventory& inventory, std::string_view rarityName);

}
