/*
 * Takes one picture at a time through loading, showing and giving back. Initialize notes what is
 * wanted, becoming active starts the load, Finish shows its outcome, and becoming inactive unloads
 * it. Derived loaders may replace Start and Stop, but every Start has to end in Finish.
 */
#include "src/client/ui/images/ImageLoader.h"

#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(ImageLoader)

std::shared_ptr<const Sprite> LoadingErrorIcon() {
    return Content::Current().Get<Sprite>(UiSprite("main", "loading_error_icon"));
}

void ImageLoader::Initialize(std::string newAddress, ImageCallback newCallback) {
    // Only a finished picture is answered at once. The same address while still LOADING starts
    // over, with the new callback in place of the old.
    if (newAddress == address && State() == AssetHandleState::LOADED) {
        if (newCallback) newCallback(sprite);
        return;
    }
    address = std::move(newAddress);
    callback = std::move(newCallback);
    if (IsActiveAndEnabled()) {
        LoadImage();
    } else {
        object->SetActive(true);  // becoming active loads it, now or with the parent
    }
}

void ImageLoader::OnEnable() {
    if (!address.empty()) LoadImage();
}

void ImageLoader::LoadImage() {
    UnloadImage();
    // Set before Start, so that a load that ends at once isn't marked as loading afterwards.
    state = AssetHandleState::LOADING;
    ShowPictures(false);
    Start();
}

void ImageLoader::Start() {
    handle.Load(address, [this](std::shared_ptr<Sprite> loaded) { Finish(std::move(loaded)); });
}

void ImageLoader::Finish(std::shared_ptr<const Sprite> loaded) {
    state = loaded ? AssetHandleState::LOADED : AssetHandleState::NOT_LOADED;
    ShowPictures(true);
    sprite = std::move(loaded);
    SetSprite(sprite ? sprite : LoadingErrorIcon());
    if (image) {
        // The fit is noted once, before the error icon can change it to SCALE_DOWN, and is put
        // back by the next success.
        if (!fit) fit = image->GetFit();
        image->SetFit(sprite ? *fit : PictureFit::SCALE_DOWN);
    }
    // The callback is kept, so it runs again when the picture is reloaded after a time inactive.
    if (!sprite || !callback) return;
    // It may ask this loader for something else.
    const ImageCallback called = callback;
    called(sprite);
}

void ImageLoader::UnloadImage() {
    if (state == AssetHandleState::NOT_LOADED) return;
    state = AssetHandleState::NOT_LOADED;
    Stop();
    sprite = nullptr;
    SetSprite(nullptr);
}

void ImageLoader::ShowPictures(bool value) {
    // Hiding the own object would end the load.
    if (image && image->object != object) image->object->SetActive(value);
    if (spriteRenderer && spriteRenderer->object != object) spriteRenderer->object->SetActive(value);
    if (spinnerGo) spinnerGo->SetActive(!value);
}

void ImageLoader::SetSprite(std::shared_ptr<const Sprite> value) {
    if (image) image->SetSprite(value);
    if (spriteRenderer) spriteRenderer->SetSprite(std::move(value));
}

}
