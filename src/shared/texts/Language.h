// The languages that the game speaks.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(Language, EN, FR, ES, DE, IT, PT)

}
