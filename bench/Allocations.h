// How often the program asked for memory, so that what must not allocate can be measured.
#pragma once

#include <cstdint>

namespace Brastel {

int64_t CountAllocations();     // by our own code
int64_t CountAllAllocations();  // by shared libraries too

}
