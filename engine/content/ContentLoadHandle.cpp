/*
 * Ends a request for content: Complete stores the asset and runs the callbacks, Release drops
 * both.
 */
#include "engine/content/ContentLoadHandle.h"

#include "engine/base/Log.h"

namespace Brastel {

void ContentLoadState::Complete(std::shared_ptr<void> asset) {
    if (done || released) return;
    done = true;
    result = std::move(asset);
    // Taken out of the state first, so that a callback that calls Release doesn't destroy itself
    // while it runs.
    for (const auto& callback : std::exchange(callbacks, {})) {
        if (released) return;  // an earlier callback did it
        try {
            callback();
        } catch (...) {
            Log::Error("unhandled exception after loading content: " + Log::CurrentException());
        }
    }
}

void ContentLoadHandleBase::Release() {
    if (!IsValid()) return;
    state->released = true;
    state->result = nullptr;
    state->callbacks.clear();
    if (state->wanted && !state->done) --*state->wanted;
}

}
