// Shows a picture of the content that is loaded when it is needed and given back when it is hidden.
//
// The picture, in the interface or in the world, is hidden while it loads, so it is a child of the loader's
// object; `spinnerGo` is seen instead. All of them may be missing.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/content/AssetHandle.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/widgets/Image.h"

namespace Brastel {

using ImageCallback = std::function<void(const std::shared_ptr<const Sprite>&)>;

// What stands in for a picture that can't be had.
std::shared_ptr<const Sprite> LoadingErrorIcon();

class ImageLoader : public Component {
public:
    // Shows the object and loads the sprite. The callback gets it once it is there, at once when it is shown
    // already; it never comes after a failure or when something else was asked for meanwhile.
    void Initialize(std::string address, ImageCallback callback = nullptr);
    AssetHandleState State() const { return handle.State(); }

    void OnEnable() override;
    void OnDisable() override { UnloadImage(); }

protected:
    std::string address;  // loaded whenever the object becomes active; empty: nothing

private:
    DESCRIBED_PRIVATELY(ImageLoader)
    void LoadImage();
    void UnloadImage();
    void ShowPictures(bool value);
    void SetSprite(std::shared_ptr<const Sprite> value);

    Ref<Image> image;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Object> spinnerGo;

    ImageCallback callback;
    AssetHandle<Sprite> handle;
    std::shared_ptr<const Sprite> sprite;  // the loaded one
};
DESCRIBE(ImageLoader, address, image, spriteRenderer, spinnerGo)

}
