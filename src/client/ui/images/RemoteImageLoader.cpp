#include "src/client/ui/images/RemoteImageLoader.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/net/HttpCall.h"
#include "engine/object/EndWait.h"

namespace Brastel {

REGISTER_COMPONENT(RemoteImageLoader)

namespace {

constexpr size_t LARGEST_FILE = 8 << 20;
constexpr int LONGEST_SIDE = 4096;
constexpr double TIMEOUT = 30;

void Keep(const Picture& picture, const std::string& path) try {
    Files::MakeFolder(path.substr(0, path.rfind('/')));
    Files::Write(path, EncodePng(picture));
} catch (const std::exception&) {
    Log::Error("can't keep a picture: " + Log::CurrentException());
}

}

void RemoteImageLoader::Initialize(std::string newAddress, std::string newCachePath,
                                   ImageCallback newCallback) {
    if (newAddress == address && state == AssetHandleState::LOADED) {
        if (newCallback) newCallback(sprite);
        return;
    }
    address = std::move(newAddress);
    cachePath = std::move(newCachePath);
    callback = std::move(newCallback);
    if (IsActiveAndEnabled()) {
        LoadImage();
    } else {
        object->SetActive(true);  // becoming active loads it, now or with the parent
    }
}

void RemoteImageLoader::OnEnable() {
    if (!address.empty()) LoadImage();
}

void RemoteImageLoader::LoadImage() {
    UnloadImage();
    if (TryShowKept()) return;
    state = AssetHandleState::LOADING;
    ShowPicture(false);
    loading = Run(Download());
}

void RemoteImageLoader::UnloadImage() {
    if (state == AssetHandleState::NOT_LOADED) return;
    state = AssetHandleState::NOT_LOADED;
    loading.Stop();
    sprite = nullptr;
    if (image) image->SetSprite(nullptr);
}

bool RemoteImageLoader::TryShowKept() {
    if (cachePath.empty() || !Files::Exists(cachePath)) return false;
    Picture picture;
    try {
        picture = DecodePicture(Files::Read(cachePath), LONGEST_SIDE);
    } catch (const std::exception&) {
        Log::Error("can't read a kept picture: " + Log::CurrentException());
        Files::Delete(cachePath);
        return false;
    }
    Show(picture);
    return true;
}

Routine RemoteImageLoader::Download() {
    HttpCall call({.url = address, .timeout = TIMEOUT, .maxSize = LARGEST_FILE});
    co_await Ended(call);
    Picture picture;
    try {
        if (call.State() != HttpState::SUCCESS) throw InvalidDataError(call.Problem());
        picture = DecodePicture(call.Body(), LONGEST_SIDE);
    } catch (const std::exception&) {
        Log::Error("can't load the picture " + address + ": " + Log::CurrentException());
    }
    if (picture.width == 0) {
        state = AssetHandleState::NOT_LOADED;
        ShowPicture(true);
        if (image) image->SetSprite(LoadingErrorIcon());
        co_return;
    }
    if (!cachePath.empty()) Keep(picture, cachePath);
    Show(picture);
}

void RemoteImageLoader::Show(const Picture& picture) {
    state = AssetHandleState::LOADED;
    sprite = Sprite::Whole(std::make_shared<Texture>(picture));
    ShowPicture(true);
    if (image) image->SetSprite(sprite);
    if (!callback) return;
    const ImageCallback called = callback;  // it may ask this loader for something else
    called(sprite);
}

void RemoteImageLoader::ShowPicture(bool value) {
    // Hiding the own object would end the load.
    if (image && image->object != object) image->object->SetActive(value);
    if (spinnerGo) spinnerGo->SetActive(!value);
}

}
