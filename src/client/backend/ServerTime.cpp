#include "src/client/backend/ServerTime.h"

#include <utility>

#include "engine/object/Runtime.h"
#include "engine/platform/FrameTimer.h"
#include "src/client/backend/ServerAddress.h"

namespace Brastel::ServerTime {

namespace {

constexpr TimeSpan LONGEST_DELAY = TimeSpan::FromSeconds(5);

// Nobody can set this one, and it goes on while the device sleeps.
TimeSpan SinceStart() { return TimeSpan::FromSeconds(GetClock().realTime); }

struct Known {
    DateTime start = DateTime::Now() - SinceStart();  // of the program, by the first clock that it knew
    TimeSpan distance;                                // from there to the server's
    bool isTold = false;
};

Known& Get() { return Runtime::Current().Service<Known>(); }

}

DateTime Steady() {
    const int64_t asleep = IsServerHere() ? Runtime::Current().Service<FrameTimes>().asleep : 0;
    return Get().start + SinceStart() - TimeSpan{asleep / 100};
}

DateTime Now() { return Get().isTold ? Get().start + SinceStart() + Get().distance : DateTime::Now(); }

void Set(DateTime serverNow) {
    Known& known = Get();
    if (!std::exchange(known.isTold, true)) known.start = serverNow - SinceStart();
    // Messages can be late, never early: of two times the later one is right. A much earlier one means that
    // the server's clock has been set back.
    const TimeSpan delay = Now() - serverNow;
    if (delay < TimeSpan() || delay > LONGEST_DELAY) known.distance = known.distance - delay;
}

}
