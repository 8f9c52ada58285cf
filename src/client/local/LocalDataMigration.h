// Version 3 kept progress, runs and the level list inside the local data; now each has a file of its own.
#pragma once

#include <string>

#include "engine/data/Json.h"

namespace Brastel {

// Writes those files and puts the default settings into the document. What it can't read is logged and left
// out; the old file stays as a copy beside its path.
void MigrateDataFromV3(Json& document, const std::string& path);

}
