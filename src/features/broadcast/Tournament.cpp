/*
 * Words the title of the tournament from the saved round, and shows countries by name and flag.
 */
#include "src/features/broadcast/Tournament.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/client/local/LocalData.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel::Tournament {

std::string GetTitle() {
    std::string round = LocalData::Instance().zptRound;
    // Works on a copy, so the saved round keeps its hyphens: "semi-final" becomes "semi final".
    std::ranges::replace(round, '-', ' ');
    return "ZPT 2023 - " + StringUtils::Capitalize(round);
}

void ShowFlag(Image& icon, Country country) {
    icon.SetSprite(Content::Current().Get<Sprite>(GetSprite(country)));
}

void ShowCountry(Label& label, Image& icon, Country country) {
    label.SetText(GetName(country));
    ShowFlag(icon, country);
}

}
