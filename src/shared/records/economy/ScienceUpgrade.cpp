/*
 * Builds the text keys and sprite names of the lab's upgrades from the lower-case type, so a new
 * type needs matching texts and a sprite.
 */
#include "src/shared/records/economy/ScienceUpgrade.h"

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

std::string ScienceUpgrade::GetName() const {
    // All skin upgrades share one name; their descriptions and sprites stay separate.
    return Localization::Get("science_upgrade_" + (GetSkin().empty() ? LowerCaseName(type) : "special_skin"));
}

std::string ScienceUpgrade::GetDescription() const {
    return Localization::Get("science_upgrade_description_" + LowerCaseName(type));
}

std::string ScienceUpgrade::GetPaidDescription() const {
    return Localization::Get("science_upgrade_paid_description_" + LowerCaseName(type));
}

std::string ScienceUpgrade::GetSprite() const {
    return UiSprite("rewards", "science_upgrade_" + LowerCaseName(type));
}

// GetName also uses this to recognise skins, so a new skin upgrade needs a case here.
std::string ScienceUpgrade::GetSkin() const {
    switch (type) {
        case ScienceUpgradeType::SKIN_1:
            return "lab_apprentice";
        case ScienceUpgradeType::SKIN_2:
            return "science_adept";
        case ScienceUpgradeType::SKIN_3:
            return "mad_scientist";
        default:
            return "";
    }
}

}
