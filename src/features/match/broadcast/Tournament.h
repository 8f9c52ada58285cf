// What the pages of a tournament between countries have in common.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/shared/records/players/Country.h"

namespace Brastel::Tournament {

std::string GetTitle();  // with the round that is being played
// Its pages stand over a still background, and lead back to the play tab.
void CalmBackground();
void ReturnToMenu();
void ShowFlag(Image& icon, Country country);
void ShowCountry(Label& label, Image& icon, Country country);

}
