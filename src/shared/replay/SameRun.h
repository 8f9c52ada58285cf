// Whether two replays are of one and the same run: one is a copy then, whatever was changed in it that makes
// no difference, such as the seed of a level without chance, or a press in mid-air, or that makes little,
// such as a shorter wait.
//
// Players are told apart by the steps in which their button makes the character do something else: a jump
// from the ground, its end, a hook that is let go. Two of them never hit nearly all of these alike. What
// comes by itself, such as the next jump of whoever presses before landing, is the same for many.
#pragma once

#include <cstdint>

#include "engine/files/Bytes.h"

namespace Brastel {

// Unpacked replays, and the time of the first one's run in milliseconds. Damaged ones are like no other.
bool AreSameRun(ByteSpan replay, ByteSpan other, int64_t time);

// When an unpacked replay itself says that its run reached the finish, in milliseconds. 0 when it never does.
int64_t GetRecordedFinish(ByteSpan replay);

}
