// What makes a mass of ground look like ground: strata, a bumpy crust and soft light along its edge, and
// things that lie deep in it. Each theme has its own. Colours of an author's own get strata and light in
// them, for objects only; ice has light alone.
//
//     if (auto theme = GroundTheme::Find(level.theme)) DrawGroundRelief(geometry, outlines, *theme, edge);
//
// It is drawn over the mass and under the lit edge.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/geometry/Path.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class Geometry;
struct LevelData;

struct GroundTheme {
    // Half as bright as it should be, so that it can lighten the mass too. Null in ice.
    std::shared_ptr<Texture> strata;
    std::shared_ptr<Texture> wall;  // behind rooms in the ground (BackWall.h)
    std::optional<Color> crust;
    std::optional<Color> light;  // null: as its outline
    // What lies or grows where one can run.
    std::optional<Color> snow, grass;
    Color wallColor;
    std::vector<std::shared_ptr<const Sprite>> buried;

    // How often the strata repeat in a unit.
    static constexpr Vector2 STRATA_TILING{1 / 32.0f, 1 / 12.0f}, WALL_TILING{1 / 48.0f, 1 / 24.0f};
    static constexpr std::string_view OWN_COLORS = "own", ICE = "ice";
    // Empty for a level with colours of its own.
    static std::string_view NameOf(const LevelData& level);
    // Reads its pictures when it is first asked for. Null for an empty name.
    static const GroundTheme* Find(std::string_view name);
};

// `edge` is the colour of the outline. On the cells in `spiked`, which are sorted, no snow lies. A wide
// border stays free.
void DrawGroundRelief(
    Geometry& geometry, const Paths& outlines, const GroundTheme& theme, Color edge,
    std::span<const Vector2Int> spiked = {}, float border = 0);

struct GroundMesh {
    std::vector<Vector3> places;
    std::vector<Color> colors;
    std::vector<Vector2> texturePlaces;
    std::vector<int32_t> triangles;
};

// The same for a single object of the level, its strata included. It lies over what the object shows.
class GroundReliefRenderer final : public Renderer {
public:
    // Without a theme it shows nothing. `mass` is the colour of the ground; its border, which is that wide,
    // stays free.
    void Initialize(Paths outlines, float border, std::string_view theme, Color mass, Color edge);
    void SetEdge(Color edge);

    Bounds LocalBounds() const override { return bounds; }
    void Build(Geometry& geometry) const override;

private:
    Paths outlines;
    float border = 0;
    std::string theme;
    Color mass, edge;
    Bounds bounds;
    // Where the light takes the colour of the outline, which scripts may fade: working them out takes long.
    mutable std::vector<GroundMesh> strata, light;
};
DESCRIBE_DERIVED(GroundReliefRenderer, Renderer)

}
