// The text that was copied last, in any program.
#pragma once

#include <string>

namespace Brastel::Clipboard {

// Without a window the text stays within the program.
std::string Get();
void Set(const std::string& text);

}
