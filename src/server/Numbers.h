// What the servers alone decide about rewards, prices and dates: content/server/numbers.json. Whoever hosts
// may change it, and learns at the start what can't be what they meant.
#pragma once

#include "engine/base/Error.h"
#include "engine/data/Json.h"

namespace Brastel {

BRASTEL_ERROR(NumbersError)  // names the file, the entry and what it must be; also for the catalogues

Json ReadNumbers();
// Without "about", which is for people, wherever it stands. A JsonError names the entry that can't be meant.
Json TakeNumbers(Json file);

}
