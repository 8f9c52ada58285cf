#include "src/client/session/UntilHeard.h"

namespace Brastel {

namespace {

constexpr double BEFORE_SAID_AGAIN = 3;  // seconds

}

Routine UntilHeard(std::function<void(Heard)> say, std::function<bool()> isDue) {
    for (;;) {
        if (isDue) {
            Until due(isDue);
            co_await std::move(due);
        }
        const Heard heard;
        say(heard);
        Until answered([heard] { return heard.Answer().has_value(); });
        co_await std::move(answered);
        if (*heard.Answer()) co_return;
        co_await RealSeconds(BEFORE_SAID_AGAIN);
    }
}

}
