// Shows tiles of a level as one mass with a lit edge, rounded where it turns.
//
// It stands beside the TileMap that holds the tiles, which then needn't be drawn itself. The outline is
// worked out when a camera first sees it: games without a display never pay for it.
#pragma once

#include "engine/geometry/Path.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class TileGround final : public Renderer {
public:
    // Whole cells, and the outlines of all other tiles.
    void SetShape(std::vector<Vector2Int> wholeCells, Paths slopes);
    void SetObjects(std::vector<Vector2Int> cells);  // what stands on endless ground, and what lies below it
    void SetSpikes(std::vector<Vector2Int> cells);   // where they stand
    // Endless ground goes on to the sides, too, though nobody can get there.
    void SetWide(bool value);
    void SetBorderColor(Color value);
    // The look of the ground in that theme (GroundRelief.h); none for plain colours.
    void SetTheme(std::string_view value);

    void OnStart() override;
    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;

private:
    DESCRIBED_PRIVATELY(TileGround)

    std::string theme;
    Color borderColor = Color::White();
    float borderWidth = 0.15f, cornerRadius = 0.3f;
    bool endless = false;         // it goes on where the level ends
    int32_t pattern = 0;          // a built-in one (GameTextures.h)
    Vector2 patternTiling{1, 1};  // how often it repeats in a unit

    bool isWide = false;
    std::vector<Vector2Int> cells, objects, spiked;
    Paths slopes;
    Bounds bounds;
    mutable Paths outlines;            // of all of it together; empty until they are needed
    mutable std::vector<Rect> beyond;  // what lies outside of the level
};
DESCRIBE_DERIVED(
    TileGround, Renderer, theme, borderColor, borderWidth, cornerRadius, endless, pattern, patternTiling)

}
