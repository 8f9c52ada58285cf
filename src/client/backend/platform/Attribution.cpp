/*
 * Keeps one Attribution for the whole program: the plain base class until Set brings another, and
 * again after Set(nullptr).
 */
#include "src/client/backend/platform/Attribution.h"

namespace Brastel {

static std::unique_ptr<Attribution>& Current() {
    static std::unique_ptr<Attribution> current = std::make_unique<Attribution>();
    return current;
}

Attribution& Attribution::Instance() { return *Current(); }
void Attribution::Set(std::unique_ptr<Attribution> attribution) {
    Current() = attribution ? std::move(attribution) : std::make_unique<Attribution>();
}

}
