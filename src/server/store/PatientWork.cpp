/*
 * Runs work at once, but after a database error turns further calls away for five seconds, so an
 * owner may call as often as it likes.
 */
#include "src/server/store/PatientWork.h"

#include "src/server/Server.h"

namespace Brastel {

namespace {

constexpr TimeSpan BETWEEN_TRIES = TimeSpan::FromSeconds(5);

}

bool PatientWork::Try(Server& server, const std::string& what, const std::function<void()>& work) {
    const DateTime now = server.clock.Steady();
    if (now < next) return false;
    try {
        work();
        return true;
    } catch (const DatabaseError&) {
        server.notices.TellError(what + " can't be stored yet");
        // Counted from before the work began, so a slow failure shortens the pause.
        next = now + BETWEEN_TRIES;
        return false;
    }
}

}
