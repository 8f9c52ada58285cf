// Draws a frame: the cameras from back to front, then the interface over them.
//
// The painter is a service of the runtime: a program asks for Runtime::Service<Painter>() once at its start,
// and from then on every frame is drawn while there is a window. The interface draws in `onInterface`, last
// in front. Its places are pixels of the window from the lower left corner, seen through the matrix in force;
// so widgets can turn and grow. Nothing has to be kept between frames, and nothing allocates once the buffers
// have grown.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "engine/base/Color.h"
#include "engine/base/Matrix.h"
#include "engine/base/Rect.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Event.h"

namespace Brastel {

class Camera;
class Renderer;

// A box of the interface: panel, button, circle, shadow, glow. Crisp at any size. Widths are in the units of
// the matrix in force.
struct BoxLook {
    Color color = Color::White();
    std::optional<Color> bottomColor;  // with one, the colour runs to it from top to bottom
    float radius = 0;                  // of the corners; half the height makes a pill, a square a circle
    float borderWidth = 0;             // inside the edge
    Color borderColor = Color::White();
    float softness = 0;               // width of a blurred edge, half of it outside: shadows and glows
    const Sprite* picture = nullptr;  // fills the box, multiplied by the colour

    static BoxLook Plain(Color color, float radius = 0);
    static BoxLook Gradient(Color top, Color bottom, float radius = 0);
    static BoxLook Soft(Color color, float radius, float softness);
};

// Statistics of a frame.
struct DrawCounts {
    int drawCalls = 0, stateChanges = 0, vertices = 0;
};

class Painter {
public:
    Painter();
    ~Painter();

    Event<Painter&> onInterface;

    // --- State of the interface: what is in force from here on. Pop brings back what was there at Push.
    void Push();
    void Pop();
    void Transform(const Matrix& inner);  // inner places → places so far
    void Clip(Rect place);                // only inside of it, and of the clips before
    void Fade(float alpha);               // multiplies the alpha of all that follows, each thing by itself
    void SetBlending(Blending value);

    // --- Things of the interface
    void DrawBox(Rect place, const BoxLook& look);
    void DrawSprite(Rect place, const Sprite& sprite, Color color = Color::White());  // stretched
    // With borders that keep `scale` pixels for each of theirs.
    void DrawSliced(Rect place, const Sprite& sprite, Color color = Color::White(), float scale = 1);
    // A part in fractions of the texture.
    void DrawTexture(
        Rect place, const Texture& texture, Color color = Color::White(), Rect part = {0, 0, 1, 1});
    // Letters from an atlas, moved by `offset`. For letters of one colour the atlas is filled by WriteAlpha;
    // coloured pictures keep their colours where the glyph is white.
    void DrawGlyphs(
        std::span<const Glyph> glyphs, const Texture& atlas, Vector2 offset = {},
        Color color = Color::White());
    void DrawLine(std::span<const Vector2> points, float width, Color color, bool closed = false);
    // The part of `place` outside of a rounded box of any size around `center`, turned by `angle` degrees:
    // covers with a hole.
    void DrawCover(Rect place, Vector2 center, Vector2 holeSize, float radius, float angle, Color color);
    // A box that shows the world behind the interface, blurred, under a veil of `veil`'s colour and alpha.
    // Off when the blur is off: then it draws nothing and answers false, for the caller to draw something
    // else.
    bool DrawGlass(Rect place, float radius, Color veil);
    // A renderer of the world as a part of the interface, through its object's matrix: particles on a dialog.
    void DrawRenderer(const Renderer& renderer);
    // What a camera sees, as a picture. The camera's own object may be inactive.
    void DrawCamera(const Camera& camera, Rect place, float radius = 0);

    // --- Objects that the interface draws by itself, with all below them: cameras don't see them.
    void SetPartOfInterface(const Object& root, bool value);

    // --- Blur behind the interface
    void SetBlur(bool on);
    // 0 or less keeps the picture as long as something shows it.
    void SetBlurRefreshRate(float perSecond);

    // --- Pictures
    // Draws now, with nothing behind it but the camera's background, and reads back.
    Picture CaptureCamera(const Camera& camera, Vector2Int size);
    // What the window shows with the interface; from the end of the frame on (FramePhase::END_OF_FRAME).
    std::shared_ptr<Texture> CaptureScreen() const;

    bool CanDraw() const;              // there is a window with graphics
    const DrawCounts& Counts() const;  // of the last frame

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}
