// How rare a skin, a trail or a material is. A higher value is rarer.
#pragma once

#include <string>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(Rarity, COMMON, RARE, EPIC)

Color GetColor(Rarity rarity);
std::string GetText(Rarity rarity);
std::string GetSkinText(Rarity rarity);
std::string GetTrailText(Rarity rarity);
std::string GetMaterialText(Rarity rarity);

}
