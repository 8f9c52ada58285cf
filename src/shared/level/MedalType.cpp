/*
 * Names a medal's picture by its enum value: GOLD gives "medal_gold".
 */
#include "src/shared/level/MedalType.h"

#include "src/shared/texts/Texts.h"

namespace Brastel {

std::string GetSprite(MedalType medal) { return UiSprite("main", "medal_" + LowerCaseName(medal)); }

}
