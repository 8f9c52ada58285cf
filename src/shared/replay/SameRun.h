// Whether two replays are of one and the same run: one is a copy then, whatever was changed in it that makes
// no difference, such as the seed of a level without chance, or a press in mid-air.
//
// In both the character goes the same way to the finish, and the button goes down in the same steps, more
// often than two players would ever hit by chance.
#pragma once

#include <cstdint>

#include "engine/files/Bytes.h"

namespace Brastel {

// Unpacked replays of runs that took the same time, in milliseconds. Damaged ones are like no other.
bool AreSameRun(ByteSpan replay, ByteSpan other, int64_t time);

// When an unpacked replay itself says that its run reached the finish, in milliseconds. 0 when it never does.
int64_t GetRecordedFinish(ByteSpan replay);

}
