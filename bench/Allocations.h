// Counts what the program asks the system's memory for, shared libraries included.
#pragma once

#include <cstdint>

namespace Brastel {

uint64_t AllocationCount();  // since the start, of all threads

}
