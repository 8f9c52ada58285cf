// Writes one small level the way that older versions of the game did: the files in tests/fixtures/levels come
// from here. It repeats the layout on purpose, so that a mistake in the reader can't hide in the writer.
#pragma once

#include "engine/files/Bytes.h"

namespace Brastel {

// The whole file. Versions 11 to 18 are binary, 2 and 9 are texts.
Bytes WriteOldLevel(int version);

}
