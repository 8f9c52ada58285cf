/*
 * Derives a medal's sprite from its name in lower case.
 */
#include "src/core/records/MedalType.h"

#include "src/core/records/Texts.h"

namespace Brastel {

std::string GetSprite(MedalType medal) { return UiSprite("main", "medal_" + LowerCaseName(medal)); }

}
