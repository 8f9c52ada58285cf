// Shows a picture from the web while its object is active, and keeps it on the device when it has a place
// there.
//
// As with ImageLoader, `image` is a child that is hidden while the picture loads.
#pragma once

#include <string>

#include "src/client/ui/images/ImageLoader.h"

namespace Brastel {

class RemoteImageLoader : public Component {
public:
    // The cache path is the file that keeps the picture; empty for none. A kept picture is never fetched
    // again. The callback is that of ImageLoader.
    void Initialize(std::string address, std::string cachePath = "", ImageCallback callback = nullptr);
    AssetHandleState State() const { return state; }

    void OnEnable() override;
    void OnDisable() override { UnloadImage(); }

private:
    DESCRIBED_PRIVATELY(RemoteImageLoader)
    void LoadImage();
    void UnloadImage();
    Routine Download();
    bool TryShowKept();
    void Show(const Picture& picture);
    void ShowPicture(bool value);

    Ref<Image> image;
    Ref<Object> spinnerGo;

    std::string address, cachePath;
    ImageCallback callback;
    AssetHandleState state = AssetHandleState::NOT_LOADED;
    RoutineHandle loading;
    std::shared_ptr<const Sprite> sprite;
};
DESCRIBE(RemoteImageLoader, image, spinnerGo)

}
