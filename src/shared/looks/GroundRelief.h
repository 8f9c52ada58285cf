// What makes a mass of ground look like ground: strata, a bumpy crust and soft light along its edge, and
// things that lie deep in it. Each theme has its own; a level with colours of its own has none.
//
//     if (auto theme = GroundTheme::Find(level.theme)) DrawGroundRelief(geometry, outlines, *theme);
//
// It is drawn over the mass and under the lit edge.
#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/geometry/Path.h"

namespace Brastel {

class Geometry;
struct LevelData;

struct GroundTheme {
    std::shared_ptr<Texture> strata;  // half as bright as it should be, so that it can lighten the mass too
    std::shared_ptr<Texture> wall;    // behind rooms in the ground (BackWall.h)
    Color crust, light, wallColor;
    std::vector<std::shared_ptr<const Sprite>> buried;

    // How often the strata repeat in a unit.
    static constexpr Vector2 STRATA_TILING{1 / 32.0f, 1 / 12.0f}, WALL_TILING{1 / 48.0f, 1 / 24.0f};
    // Empty for a level with colours of its own.
    static std::string_view NameOf(const LevelData& level);
    // Reads its pictures when it is first asked for. None for an empty name.
    static const GroundTheme* Find(std::string_view name);
};

void DrawGroundRelief(Geometry& geometry, const Paths& outlines, const GroundTheme& theme);

// The same for a single object of the level, its strata included. It lies over what the object shows.
class GroundReliefRenderer final : public Renderer {
public:
    // Without a theme it shows nothing. `mass` is the colour of the ground.
    void Initialize(Paths outlines, std::string_view theme, Color mass);

    Bounds LocalBounds() const override { return bounds; }
    void Build(Geometry& geometry) const override;

private:
    Paths outlines;
    std::string theme;
    Color mass;
    Bounds bounds;
};
DESCRIBE_DERIVED(GroundReliefRenderer, Renderer)

}
