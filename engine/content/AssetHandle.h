// A slot for one asset that may be replaced by another at any time: a character's skin, the picture of a row.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/content/Content.h"

namespace Brastel {

enum class AssetHandleState { NOT_LOADED = 0, LOADING = 1, LOADED = 2 };

template <class T>
class AssetHandle {
public:
    AssetHandle() = default;
    AssetHandle(const AssetHandle&) = delete;
    ~AssetHandle() { Unload(); }

    // Gives up what the slot holds or is loading. The callback gets the asset, or null when it can't be had;
    // it never comes once the slot was unloaded or asked for something else.
    void Load(std::string_view address, std::function<void(std::shared_ptr<T>)> callback) {
        Unload();
        state = AssetHandleState::LOADING;
        assetHandle = Content::Current().Load<T>(address);
        assetHandle.OnCompleted([this, callback = std::move(callback)](ContentLoadHandle<T> completed) {
            if (state != AssetHandleState::LOADING || completed != assetHandle) return;
            std::shared_ptr<T> asset = completed.Result();
            state = asset ? AssetHandleState::LOADED : AssetHandleState::NOT_LOADED;
            if (!asset) ContentLoadHandleExtensions::SafeRelease(completed);
            callback(std::move(asset));
        });
    }

    void Unload() {
        if (state == AssetHandleState::NOT_LOADED) return;
        state = AssetHandleState::NOT_LOADED;
        ContentLoadHandleExtensions::SafeRelease(assetHandle);
    }

    AssetHandleState State() const { return state; }

private:
    AssetHandleState state = AssetHandleState::NOT_LOADED;
    ContentLoadHandle<T> assetHandle;
};

}
