// A text that a record brings along in several languages: the name of a skin, the words of a notification.
#pragma once

#include <string>

#include "engine/data/OrderedMap.h"

namespace Brastel {

// By the name of the language, such as "EN". Localization::Get shows the player's.
using LocalizedTexts = OrderedMap<std::string, std::string>;

}
