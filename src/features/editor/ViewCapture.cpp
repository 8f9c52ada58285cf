/*
 * Draws what a camera sees into a texture, samples a frame of it into a picture of the wanted
 * size, and makes level thumbnails that way. A thumbnail ends up twice: as Base64 text of a PNG in
 * the level's record, and as a sprite in the cache.
 */
#include "src/features/editor/ViewCapture.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Display.h"
#include "engine/files/Base64.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/renderers/Camera.h"
#include "src/client/session/Assets.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

namespace {

constexpr Vector2Int THUMBNAIL_SIZE{201, 134};

}

Picture CutOut(Texture& texture, Rect frame, Vector2Int size) {
    Picture picture{size.x, size.y, Bytes(size_t(size.x) * size_t(size.y) * 4)};
    const Vector2 whole(float(texture.Size().x), float(texture.Size().y));
    // Without the clamp a channel above 1 would wrap around in the byte: 1.2 gives 306, stored as
    // 50.
    auto toByte = [](float channel) {
        return uint8_t(std::lrint(std::clamp(channel, 0.0f, 1.0f) * 255));  // halves to the even neighbour
    };
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            // One sample per pixel, without averaging: a frame at x 100, 402 wide, cut to 201
            // pixels, is read at 100, 102, 104 and so on.
            const Vector2 place(
                frame.x + frame.width * float(x) / float(size.x),
                frame.y + frame.height * float(y) / float(size.y));
            const Color color = texture.Sample({place.x / whole.x, place.y / whole.y});
            // Rows are flipped: of 134, y 0 fills row 133.
            uint8_t* pixel = &picture.pixels[(size_t(size.y - 1 - y) * size_t(size.x) + size_t(x)) * 4];
            pixel[0] = toByte(color.r);
            pixel[1] = toByte(color.g);
            pixel[2] = toByte(color.b);
            pixel[3] = toByte(color.a);
        }
    }
    return picture;
}

Picture CaptureView(const Camera& camera, Rect frame, Vector2Int size) {
    Painter& painter = Runtime::Current().Service<Painter>();
    if (!painter.CanDraw()) return {size.x, size.y, Bytes(size_t(size.x) * size_t(size.y) * 4)};
    // Captured at display size, so the frame counts in display pixels.
    Texture view(painter.CaptureCamera(camera, Display::Size()));
    return CutOut(view, frame, size);
}

void TakeLevelThumbnail(const Camera& camera, Rect frame, LocalLevel& level) {
    const Picture picture = CaptureView(camera, frame, THUMBNAIL_SIZE);
    level.thumbnail = ToBase64(EncodePng(picture));
    Assets::Instance().levelThumbnailSpriteCache.SetSprite(
        level.id + "_editor", std::make_shared<Texture>(picture));
}

}
