/*
 * Helpers shared by the pages of a tournament: its title, the still background, and a country's
 * name with its flag.
 */
#include "src/features/match/broadcast/Tournament.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/Game.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel::Tournament {

std::string GetTitle() {
    std::string round = LocalData::Instance().zptRound;
    // A round kept as "semi-final" becomes "semi final" before it is capitalized.
    std::ranges::replace(round, '-', ' ');
    return "ZPT 2023 - " + StringUtils::Capitalize(round);
}

void CalmBackground() { GameScreen::Instance().game->ShowMenuBackground(false); }

void ReturnToMenu() {
    // Undoes CalmBackground, which would otherwise leave the background still in the menu.
    GameScreen::Instance().game->ShowMenuBackground(true);
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
}

void ShowFlag(Image& icon, Country country) {
    icon.SetSprite(Content::Current().Get<Sprite>(GetSprite(country)));
}

void ShowCountry(Label& label, Image& icon, Country country) {
    label.SetText(GetName(country));
    ShowFlag(icon, country);
}

}
