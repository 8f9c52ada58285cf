// A scene of content/trials in place of the program's own: something that developers try by itself.
#pragma once

#include <string>
#include <vector>

namespace Brastel {

class Runtime;

std::vector<std::string> TrialNames();
void AddTrialScene(Runtime& runtime, const std::string& name);  // one of these

}
