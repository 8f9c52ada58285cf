#include "src/server/store/PatientWork.h"

#include "engine/base/Log.h"
#include "src/server/Server.h"

namespace Brastel {

namespace {

constexpr TimeSpan BETWEEN_TRIES = TimeSpan::FromSeconds(5);

}

bool PatientWork::Try(const Server& server, const std::string& what, const std::function<void()>& work) {
    const DateTime now = server.clock.Steady();
    if (now < next) return false;
    try {
        work();
        return true;
    } catch (const DatabaseError&) {
        Log::Error(what + " can't be stored yet: " + Log::CurrentException());
        next = now + BETWEEN_TRIES;
        return false;
    }
}

}
