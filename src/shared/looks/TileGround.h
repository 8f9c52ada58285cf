// Tiles that are seen as one mass with a lit edge, rounded where it turns.
//
// Each block of the map works out its own part of the outline when a camera first sees it: a change costs the
// same in a level of any size, and games without a display never pay for it.
#pragma once

#include "engine/draw/TileMap.h"
#include "engine/geometry/Path.h"

namespace Brastel {

// Whether a tile fills its cell; else it is a slope.
bool IsWholeCell(const Sprite& tile);

class TileGround final : public TileMap {
public:
    void SetBorderColor(Color value);
    // The look of the ground in that theme (GroundRelief.h); none for plain colours.
    void SetTheme(std::string_view value);

    void OnStart() override;
    void BuildPiece(Geometry& geometry, int piece) const override;

protected:
    int Reach() const override { return 1; }

private:
    DESCRIBED_PRIVATELY(TileGround)
    struct Part;
    void AddMass(Geometry& geometry, const Part& part) const;
    void AddEdge(Geometry& geometry, const Part& part) const;

    std::string theme;
    Color borderColor = Color::White();
    float borderWidth = 0.15f, cornerRadius = 0.3f;
    int32_t pattern = 0;          // a built-in one (GameTextures.h)
    Vector2 patternTiling{1, 1};  // how often it repeats in a unit
};
DESCRIBE_DERIVED(TileGround, TileMap, borderColor, borderWidth, cornerRadius, pattern, patternTiling)

}
