// What a request to the content loader gives: whether it has finished, and the asset.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Brastel {

// Shared by the copies of a handle and the loader.
struct ContentLoadState {
    bool done = false, released = false;
    std::shared_ptr<void> result;  // null when the load failed
    std::vector<std::function<void()>> callbacks;
    std::shared_ptr<std::atomic<int>> wanted;  // counts the requests for the same asset, while it is read

    void Complete(std::shared_ptr<void> asset);
};

class ContentLoadHandleBase {
public:
    ContentLoadHandleBase() = default;
    explicit ContentLoadHandleBase(std::shared_ptr<ContentLoadState> state) : state(std::move(state)) {}

    bool IsValid() const { return state && !state->released; }  // asked for, and not yet released
    bool IsDone() const { return IsValid() && state->done; }
    bool Succeeded() const { return IsDone() && state->result; }

    // Gives the asset back, or gives up loading it: no completion follows. Once for all copies of the handle.
    void Release();

    // Whether both are the same request.
    bool operator==(const ContentLoadHandleBase&) const = default;

protected:
    std::shared_ptr<ContentLoadState> state;
};

template <class T>
class ContentLoadHandle : public ContentLoadHandleBase {
public:
    using ContentLoadHandleBase::ContentLoadHandleBase;

    std::shared_ptr<T> Result() const {
        return IsDone() ? std::static_pointer_cast<T>(state->result) : nullptr;
    }

    // Runs on the main thread in a later frame, after success and failure alike; at once when that was
    // before.
    void OnCompleted(std::function<void(ContentLoadHandle)> callback) {
        if (!IsValid()) return;
        if (state->done) return callback(*this);
        // The loader keeps the state until then; the callback must not.
        state->callbacks.push_back([weak = std::weak_ptr(state), callback = std::move(callback)] {
            callback(ContentLoadHandle(weak.lock()));
        });
    }
};

namespace ContentLoadHandleExtensions {

// Releases the handle if, and only if, it is valid.
inline void SafeRelease(ContentLoadHandleBase& handle) {
    if (handle.IsValid()) handle.Release();
}

}

}
