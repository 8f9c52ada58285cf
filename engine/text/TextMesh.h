// The letters of a text as parts of the glyph atlas, ready to be drawn again and again.
#pragma once

#include <vector>

#include "engine/draw/Geometry.h"

namespace Brastel {

class Painter;
class TextLayout;
struct Sprite;
struct TextStyle;

class TextMesh {
public:
    // Letters for a layout that is shown with that many pixels for each of its units. Does nothing while they
    // are still right. While the scale changes from frame to frame, letters are stretched rather than
    // redrawn, unless they are wanted `exactly`.
    void Update(
        const TextLayout& layout, const TextStyle& style, Color color, float pixelsPerUnit,
        bool exactly = false);

    // `corner` is where the upper left corner of the layout comes to lie.
    void Draw(Painter& painter, Vector2 corner) const;
    void AddTo(Geometry& geometry, Vector2 corner) const;

private:
    struct Run {  // letters of one texture that follow each other
        const Texture* texture;
        size_t first, count;
    };
    struct Picture {
        const Sprite* sprite;
        Rect place;
        Color color;
    };
    void AddLetters(const TextLayout& layout, Color color, float outline, Vector2 shift, bool inOneColor);

    std::vector<Glyph> letters;
    std::vector<Run> runs;
    std::vector<Picture> pictures;
    const TextStyle* builtStyle = nullptr;
    Color builtColor;
    int builtChanges = -1, builtGeneration = -1;
    float scale = 0, lastScale = 0;
};

}
