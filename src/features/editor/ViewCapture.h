// Pictures of what an editor shows: thumbnails of levels, and patterns that authors cut out of their levels.
#pragma once

#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/files/Picture.h"

namespace Brastel {

class Camera;
class Texture;
struct LocalLevel;

// What a frame holds of a texture, in pixels from its lower left corner, stretched to that size.
Picture CutOut(Texture& texture, Rect frame, Vector2Int size);

// What a camera sees inside a frame on the screen, in pixels, stretched to that size. The interface isn't in
// it. Transparent where nothing can be drawn.
Picture CaptureView(const Camera& camera, Rect frame, Vector2Int size);

// Takes the level's thumbnail from inside the frame, for its record and for the dialogs that are open.
void TakeLevelThumbnail(const Camera& camera, Rect frame, LocalLevel& level);

}
