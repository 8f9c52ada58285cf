/*
 * Holds the current context, one for each Runtime, and replaces it on request while keeping one
 * step of history.
 */
#include "src/client/session/Context.h"

#include "engine/base/Random.h"
#include "engine/object/Runtime.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

namespace {

struct CurrentContext {
    std::shared_ptr<Context> context = std::make_shared<Context>();
};

std::shared_ptr<Context>& Current() { return Runtime::Current().Service<CurrentContext>().context; }

}

Context::Context() : id(Random::Guid()) {}

std::shared_ptr<Context> Context::ForPractice(
    ContextOrigin origin, std::string levelId, int32_t levelVersion) {
    auto params = std::make_shared<PracticeGameParams>();
    params->levelId = std::move(levelId);
    params->levelVersion = levelVersion;
    auto context = std::make_shared<Context>();
    context->origin = origin;
    context->gameParams = std::move(params);
    return context;
}

const std::shared_ptr<Context>& Context::Instance() { return Current(); }

// The context must not be null. Setting A, B and then C leaves C with B behind it, and B without
// A. Setting the current one again keeps its predecessor and only gives it a new id.
void Context::SetContext(std::shared_ptr<Context> context) {
    std::shared_ptr<Context>& current = Current();
    if (context != current) {
        current->prevContext = nullptr;  // nobody looks further back
        context->prevContext = std::move(current);
        current = std::move(context);
    }
    current->id = Random::Guid();
}

void Context::ResetContext() { SetContext(std::make_shared<Context>()); }

}
