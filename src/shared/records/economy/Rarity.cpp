/*
 * Turns a rarity into its colour and its localized texts. The text functions build keys from the
 * lower-case name, so a new rarity needs four texts as well as a case in GetColor.
 */
#include "src/shared/records/economy/Rarity.h"

#include "engine/base/Log.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

Color GetColor(Rarity rarity) {
    switch (rarity) {
        case Rarity::COMMON:
            return PaletteColor("commonColor");
        case Rarity::RARE:
            return PaletteColor("rareColor");
        case Rarity::EPIC:
            return PaletteColor("epicColor");
    }
    // Reached only by a value with no case above; it's logged and drawn white.
    Log::Error("Enum " + std::to_string(int(rarity)) + " is missing text");
    return Color::White();
}

std::string GetText(Rarity rarity) { return Localization::Get(LowerCaseName(rarity)); }
std::string GetSkinText(Rarity rarity) { return Localization::Get(LowerCaseName(rarity) + "_skin"); }
std::string GetTrailText(Rarity rarity) { return Localization::Get(LowerCaseName(rarity) + "_trail"); }
std::string GetMaterialText(Rarity rarity) { return Localization::Get(LowerCaseName(rarity) + "_material"); }

}
