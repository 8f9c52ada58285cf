// Content that the game reads as it is: templates, catalogues, texts, sounds.
#pragma once

#include <string>

namespace Brastel {

// Brings the folder up to date with everything in the source but the folders that have builders of their own,
// and writes its index. The address of a file is its path without the ending.
void BuildPlainFiles(const std::string& contentFolder, const std::string& outputFolder);

}
