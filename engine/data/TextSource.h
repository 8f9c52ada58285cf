// Where the texts of views come from: they name keys, and the game looks them up in the player's language.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Brastel::TextSource {

using Translate = std::function<std::string(std::string_view key)>;

void Set(Translate translate);  // null: keys are shown as they are
std::string Find(std::string_view key);
int Number();  // grows with every Set, so that whoever shows a text knows that there are new ones

}
