/*
 * Stores lap times as a plain list; reading fills the shared one.
 */
#include "src/shared/level/LapTimes.h"

#include "engine/data/JsonBinding.h"

namespace Brastel {

void FromJson(const Json& json, LapTimes& times) { FromJson(json, *times); }
Json ToJson(const LapTimes& times) { return ToJson(*times); }

}
