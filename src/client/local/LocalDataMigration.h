// Version 3 kept progress, runs and the level list inside the local data; now each has a file of its own.
#pragma once

#include <string>

#include "engine/data/Json.h"

namespace Brastel {

class LocalData;

// Adds what the old document holds to the records of the local data and writes their files. What it can't
// read is logged and left out; the old file stays as a copy beside its path. False: not everything could be
// written, so the old file must stay. The next try adds only what is still missing.
bool MigrateDataFromV3(const Json& document, const std::string& path, LocalData& data);

}
