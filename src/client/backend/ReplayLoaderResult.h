// How the request for a replay ended.
#pragma once

#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(
    ReplayLoaderResult, SUCCESS, ERROR_REPLAY_UNAVAILABLE, ERROR_DOWNLOADING_REPLAY,
    ERROR_DECOMPRESSING_REPLAY)

std::string GetText(ReplayLoaderResult result);

}
