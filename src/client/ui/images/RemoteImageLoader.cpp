/*
 * Gets a picture from its kept file or, failing that, from the web, and hands the texture to
 * Finish as a sprite. Load is a routine that waits for each background task or call to end, so the
 * component is touched only between those waits and never by the background work.
 */
#include "src/client/ui/images/RemoteImageLoader.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"
#include "engine/files/Files.h"
#include "engine/net/HttpCall.h"
#include "engine/object/EndWait.h"

namespace Brastel {

REGISTER_COMPONENT(RemoteImageLoader)

namespace {

// 8 << 20 is 8,388,608 bytes, or 8 MiB.
constexpr size_t LARGEST_FILE = 8 << 20;
constexpr int LONGEST_SIDE = 4096;
constexpr double TIMEOUT = 30;

using LoadedTexture = std::shared_ptr<Texture>;

// The returned task gets the result of the work or its exception. The work must bring copies of
// what it needs and not use the component, which can change or go meanwhile.
Task<LoadedTexture> InBackground(std::function<LoadedTexture()> work) {
    TaskSource<LoadedTexture> source;
    Files::RunInBackground(
        [source, work = std::move(work)]() mutable { source.Complete(work()); },
        [source](std::exception_ptr problem) mutable { source.Fail(problem); });
    return source.GetTask();
}

LoadedTexture Unpack(ByteSpan file) { return std::make_shared<Texture>(DecodePicture(file, LONGEST_SIDE)); }

// Null means that there is no file or that it couldn't be read. The second kind is deleted, and
// Load goes on to the web in both cases.
LoadedTexture ReadKept(const std::string& path) {
    if (!Files::Exists(path)) return nullptr;
    try {
        return Unpack(Files::Read(path));
    } catch (const std::exception&) {
        Log::Error("can't read a kept picture: " + Log::CurrentException());
        Files::Delete(path);
        return nullptr;
    }
}

// A failed write is only logged, so the picture that was just unpacked is still shown.
void Keep(ByteSpan file, const std::string& path) try {
    Files::Write(path, file);
} catch (const std::exception&) {
    Log::Error("can't keep a picture: " + Log::CurrentException());
}

}

void RemoteImageLoader::Initialize(std::string newAddress, std::string newCachePath, ImageCallback callback) {
    // Set before the base is called, since that may start Load, which reads it.
    cachePath = std::move(newCachePath);
    ImageLoader::Initialize(std::move(newAddress), std::move(callback));
}

Routine RemoteImageLoader::Load() {
    const std::string path = cachePath;
    if (!path.empty()) {
        const Task<LoadedTexture> kept = InBackground([path] { return ReadKept(path); });
        co_await Ended(kept);
        // The first test asks whether the task gave a result, the second whether that result is a
        // texture.
        if (kept.Result() && *kept.Result()) {
            Finish(Sprite::Whole(*kept.Result()));
            co_return;
        }
    }
    HttpCall call({.url = address, .timeout = TIMEOUT, .maxSize = LARGEST_FILE});
    co_await Ended(call);
    std::string problem = call.Problem();
    if (call.State() == HttpState::SUCCESS) {
        const Task<LoadedTexture> unpacked = InBackground([path, file = call.Body()] {
            // Unpacked before it is kept: when this throws, the file is never written. What is
            // kept are the bytes as they came, not the texture.
            LoadedTexture texture = Unpack(file);
            if (!path.empty()) Keep(file, path);
            return texture;
        });
        co_await Ended(unpacked);
        if (unpacked.Result()) {
            Finish(Sprite::Whole(*unpacked.Result()));
            co_return;
        }
        problem = "it is not a picture that can be read";
    }
    Log::Error("can't load the picture " + address + ": " + problem);
    // A failed call and a failed unpacking both end here, so the base can leave LOADING and show
    // the error icon.
    Finish(nullptr);
}

}
