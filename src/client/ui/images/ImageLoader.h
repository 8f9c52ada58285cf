// Shows a picture of the content that is loaded when it is needed and given back when it is hidden.
//
// The picture, in the interface or in the world, is hidden while it loads, so it is a child of the loader's
// object; `spinnerGo` is seen instead. All of them may be missing.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/content/AssetHandle.h"
#include "engine/renderers/SpriteRenderer.h"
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
    AssetHandleState State() const { return state; }

    void OnEnable() override;
    void OnDisable() override { UnloadImage(); }

protected:
    // Gets the picture at `address` and ends with a call of Finish.
    virtual void Start();
    virtual void Stop() { handle.Unload(); }
    void Finish(std::shared_ptr<const Sprite> loaded);  // null: it can't be had

    DESCRIBED_PRIVATELY(ImageLoader)

    std::string address;  // loaded whenever the object becomes active; empty: nothing
    Ref<Image> image;

private:
    void LoadImage();
    void UnloadImage();
    void ShowPictures(bool value);
    void SetSprite(std::shared_ptr<const Sprite> value);

    Ref<SpriteRenderer> spriteRenderer;
    Ref<Object> spinnerGo;

    ImageCallback callback;
    AssetHandleState state = AssetHandleState::NOT_LOADED;
    AssetHandle<Sprite> handle;
    std::shared_ptr<const Sprite> sprite;  // the loaded one
    std::optional<PictureFit> fit;         // of the image while it shows one
};
DESCRIBE(ImageLoader, address, image, spriteRenderer, spinnerGo)

}
