/*
 * Repeats a call until its answer is a success. Each round makes a new Heard, so a late answer to
 * an earlier one can't be mistaken for its own.
 */
#include "src/client/session/UntilHeard.h"

namespace Brastel {

Routine UntilHeard(std::function<void(Heard)> say, std::function<bool()> isDue, double pause) {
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
        co_await RealSeconds(pause);
    }
}

}
