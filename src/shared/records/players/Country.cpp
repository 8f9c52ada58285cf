#include "src/shared/records/players/Country.h"

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

std::string GetName(Country country) {
    // The full names of these two don't fit into a row.
    if (country == Country::HK) return Localization::GetCountryName("HK-alt-short");
    if (country == Country::PS) return Localization::GetCountryName("PS-alt-short");
    return Localization::GetCountryName(EnumName(country));
}

std::string GetSprite(Country country) { return UiSprite("flags", LowerCaseName(country)); }

}
