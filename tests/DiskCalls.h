// The tests have their own rename (FilesTest.cpp), which can refuse.
#pragma once

#include <climits>

namespace Brastel {

// When none are left, every file stays as it is: as though the program had been killed there.
inline thread_local int renamesLeft = INT_MAX;

}
