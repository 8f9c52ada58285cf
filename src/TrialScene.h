// A scene of content/trials in place of the program's own: something that developers try by itself.
#pragma once

#include <string>

namespace Brastel {

class Runtime;

void AddTrialScene(Runtime& runtime, const std::string& name);

}
