/*
 * Draws the look of the ground in layers that start at its outline and go inwards.
 * DrawGroundRelief turns the outlines so that the inside lies to the left, takes off the border,
 * and adds buried things, crust, light, snow and grass in that order. GroundReliefRenderer puts
 * the strata below. With a theme that has a light colour it then draws the whole relief, otherwise
 * only the light in the edge colour, from meshes it keeps until the next Initialize. Themes are
 * loaded on first use and shared through the runtime.
 */
#include "src/shared/graphics/GroundRelief.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/content/Content.h"
#include "engine/data/OrderedMap.h"
#include "engine/draw/Geometry.h"
#include "engine/geometry/ClipperUtils.h"
#include "engine/geometry/Triangulator.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(GroundReliefRenderer)

namespace {

// A level of more corners than that does without: it would take too long to work out.
constexpr size_t MOST_CORNERS = 6000;

constexpr float EDGE = 0.1f;  // from the outline
constexpr float SNOW_DEPTH = 0.36f;
// Flat discs in a row, which join to a wavy band: their middles' distance from the outline, which is half
// their depth too, and half their length, which is shorter near corners.
struct Bumps {
    float depth, longest;
};
constexpr Bumps CRUST_BUMPS{0.48f, 1.1f}, SNOW_BUMPS{0.36f, 0.8f};
// Below 2, so that neighbours of equal length overlap.
constexpr float BUMP_DISTANCE = 1.75f;  // of half their length
constexpr Color SNOW{212 / 255.0f, 232 / 255.0f, 1}, DRY_GRASS{190 / 255.0f, 88 / 255.0f, 62 / 255.0f};
constexpr float STEEPEST_TOP = 0.6f;                                        // cosine: where one can run
constexpr std::array<float, 4> GRASS_DISTANCES{0.34f, 0.42f, 0.3f, 0.52f};  // one after another
// The light, from the edge inwards.
constexpr std::array<std::pair<float, float>, 6> LIGHT{
    {{EDGE, 0.46f}, {0.45f, 0.34f}, {0.9f, 0.19f}, {1.4f, 0.08f}, {2.0f, 0.02f}, {2.5f, 0}}};
// One thing lies in each block of that size whose middle is that far from the edge.
constexpr Vector2 BLOCK{11, 6};
// Just past the last step of LIGHT at 2.5, so the middle of a buried thing never lies in the
// light.
constexpr double DEEP = 2.6;

struct GroundThemes {
    OrderedMap<std::string, GroundTheme> known;
};

// The ice theme stays as it was constructed and the one with own colours gets strata only; neither
// is given a light here, which is what Build and SetEdge go by.
GroundTheme Load(const std::string& name) {
    GroundTheme theme;
    if (name == GroundTheme::ICE) return theme;
    if (name == GroundTheme::OWN_COLORS) {
        theme.strata = Content::Current().Get<Texture>("themes/mountains/strata");
        return theme;
    }
    theme.strata = Content::Current().Get<Texture>("themes/" + name + "/strata");
    theme.wall = Content::Current().Get<Texture>("themes/mountains/wall");
    theme.wallColor = PaletteColor(name + "ThemeWallColor");
    theme.crust = PaletteColor(name + "ThemeCrustColor");
    theme.light = PaletteColor(name + "ThemeGroundLightColor");
    if (name == "christmas") theme.snow = SNOW;
    if (name == "halloween") theme.grass = DRY_GRASS;
    for (int n = 1; n <= 4; ++n) {
        const std::string address = "ground/" + name + "_" + std::to_string(n);
        // Numbers may be absent, so a theme can have from none to four buried pictures.
        if (Content::Current().Has<const Sprite>(address))
            theme.buried.push_back(Content::Current().Get<const Sprite>(address));
    }
    return theme;
}

// The same number for the same place, as good as random.
uint32_t Hash(int x, int y) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return h ^ (h >> 16);
}
// Takes one of the four bytes, 0 being the lowest, as a number from 0 to 1 with both ends
// included: a byte of 51 gives 0.2.
float Share(uint32_t hash, int byte) { return float((hash >> (8 * byte)) & 255) / 255; }

// Counts the edges that a ray to the right crosses; an odd count is inside. A point in a hole
// crosses the hole and the outer contour and comes out even, whichever way the paths run.
bool Contains(const PathsD& paths, double x, double y) {
    bool isInside = false;
    for (const PathD& path : paths) {
        for (size_t n = 0, before = path.size() - 1; n < path.size(); before = n++) {
            const PointD &a = path[n], &b = path[before];
            // The first comparison skips level edges, so the division never meets 0, and counts a
            // corner shared by a rising pair of edges once.
            if ((a.y > y) != (b.y > y) && x < (b.x - a.x) * (y - a.y) / (b.y - a.y) + a.x)
                isInside = !isInside;
        }
    }
    return isInside;
}

// Negative when the inside lies to the right of the way.
double TwiceArea(const PathsD& paths) {
    double area = 0;
    for (const PathD& path : paths) {
        for (size_t n = 0, before = path.size() - 1; n < path.size(); before = n++)
            area += path[before].x * path[n].y - path[n].x * path[before].y;
    }
    return area;
}

using Points = std::set<std::pair<int, int>>;
// Rounds to steps of 0.002, so a point still matches after clipping and the change from double to
// float: 1 and 1.0001 both give 500.
std::pair<int, int> KeyOf(double x, double y) {
    return {int(std::lround(x * 500)), int(std::lround(y * 500))};
}
Points PointsOf(const PathsD& paths) {
    Points points;
    for (const PathD& path : paths) {
        for (const PointD& point : path) points.insert(KeyOf(point.x, point.y));
    }
    return points;
}

// Between an outline and one further in; each corner takes the colour of its own.
void AddRing(
    std::vector<GroundMesh>& meshes, const PathsD& outer, const PathsD& inner, Color outerColor,
    Color innerColor) {
    const Points innerPoints = PointsOf(inner);
    // What remains has its corners on one of the two outlines, so a corner that isn't among the
    // inner points takes the outer colour. With nothing inside, the whole area is filled in that
    // colour.
    for (const FlatPolygon& polygon : ClipperUtils::Flatten(ClipperUtils::Difference(outer, inner))) {
        GroundMesh& mesh = meshes.emplace_back();
        for (size_t n = 0; n < polygon.coordinates.size(); n += 2) {
            const float x = polygon.coordinates[n], y = polygon.coordinates[n + 1];
            mesh.places.emplace_back(x, y, 0.0f);
            mesh.colors.push_back(innerPoints.contains(KeyOf(x, y)) ? innerColor : outerColor);
        }
        mesh.triangles = Triangulator::Triangulate(polygon.coordinates, polygon.holeIndices, 2);
    }
}

void Draw(Geometry& geometry, const Paint& paint, const std::vector<GroundMesh>& meshes) {
    geometry.SetPaint(paint);
    for (const GroundMesh& mesh : meshes)
        geometry.AddMesh(mesh.places, mesh.colors, mesh.texturePlaces, mesh.triangles);
}

// A straight piece of an outline; the inside lies to its left.
struct Edge {
    Vector2 from, along, inwards;
    float length;

    // The last point leads back to the first. An edge of no length gets zero directions and so
    // never counts as a top.
    Edge(const PathD& path, size_t n) {
        const PointD &a = path[n], &b = path[(n + 1) % path.size()];
        from = Vector2(float(a.x), float(a.y));
        const Vector2 way = Vector2(float(b.x), float(b.y)) - from;
        length = way.Length();
        along = length > 0 ? way / length : Vector2();
        // A quarter turn to the left: a flat top runs along (-1, 0), and its inside is at (0, -1),
        // straight down.
        inwards = {-along.y, along.x};
    }
    // With the inside to the left, tops run towards smaller x: flat ground has -1 and a slope of
    // 45 degrees -0.71, both tops, while a wall has 0.
    bool IsTop() const { return along.x < -STEEPEST_TOP; }
};

// Where snow can lie.
struct Tops {
    // Must be sorted by x, then y, as IsFree searches it by halves.
    std::span<const Vector2Int> spiked;

    bool IsFree(const Edge& edge, Vector2 place) const {
        // Goes from a place just inside the ground to the cell above it: under a top at y = 3,
        // snow at 2.9 looks at 3.6 and so at row 3.
        const Vector2 above = place - edge.inwards * 0.7f;
        return edge.IsTop() &&
               !std::ranges::binary_search(
                   spiked, Vector2Int{int32_t(std::floor(above.x)), int32_t(std::floor(above.y))},
                   [](Vector2Int a, Vector2Int b) { return std::pair(a.x, a.y) < std::pair(b.x, b.y); });
    }
};

// All along the ground, or only on its tops.
void AddBumps(Geometry& geometry, const PathsD& ground, const Bumps& bumps, const Tops* tops = nullptr) {
    static constexpr int CORNERS = 12;
    std::array<Vector3, CORNERS> places;
    std::vector<int32_t> triangles;
    for (int32_t n = 2; n < CORNERS; ++n) triangles.insert(triangles.end(), {0, n - 1, n});
    // The middles lie on the outline shrunk by the depth, so a disc can spread evenly to both
    // sides of that line.
    for (const PathD& path : ClipperUtils::Inflate(ground, -double(bumps.depth))) {
        float next = 0.4f;
        for (size_t n = 0; n < path.size(); ++n) {
            const Edge edge(path, n);
            while (next < edge.length) {
                const Vector2 middle = edge.from + edge.along * next;
                const float size = 0.6f + 0.4f * Share(Hash(int(middle.x * 7), int(middle.y * 7)), 0);
                const float toCorner = std::min(next, edge.length - next);
                // Near a corner a disc may pass it by no more than its depth less the edge: 0.2
                // before a corner, one of the crust reaches 0.58 at most. This is above 0 even
                // right at the corner, so the loop always moves on.
                const float reach = std::min(bumps.longest * size, toCorner + bumps.depth - EDGE);
                // Has to come before the test of the tops, or a place that isn't free would be
                // tried for ever.
                next += BUMP_DISTANCE * reach;
                if (tops && !tops->IsFree(edge, middle)) continue;
                // At full size a disc of the crust reaches 0.38 to each side of 0.48, so from 0.1
                // to 0.86 within the outline.
                const float depth = (bumps.depth - EDGE) * (0.7f + 0.3f * size);  // the edge stays free
                for (int corner = 0; corner < CORNERS; ++corner) {
                    const float angle = float(corner) * 6.2831853f / CORNERS;
                    places[size_t(corner)] = Vector3(
                        middle + edge.along * (std::cos(angle) * reach) +
                        edge.inwards * (std::sin(angle) * depth));
                }
                geometry.AddMesh(places, {}, {}, triangles);
            }
            // What is left over carries on along the next edge, so the spacing doesn't start anew
            // at corners: 2.3 on an edge of 2 becomes 0.3. Edges that are too short are just
            // passed.
            next -= edge.length;
        }
    }
}

void AddSnow(Geometry& geometry, const PathsD& ground, const Tops& tops) {
    for (const PathD& path : ClipperUtils::Inflate(ground, -double(EDGE))) {
        for (size_t n = 0; n < path.size(); ++n) {
            const Edge edge(path, n);
            if (!edge.IsTop()) continue;
            const Vector2 down = edge.inwards * (SNOW_DEPTH - EDGE);
            // In pieces as long as tiles, as spikes stand on these.
            for (float start = 0; start < edge.length;) {
                const Vector2 from = edge.from + edge.along * start;
                // The whole x where the piece ends, as tops run to the left: from 5.3 it is 5,
                // from 5 it is 4. The small tolerance keeps a start just above a whole number from
                // making a sliver.
                const float column = std::ceil(from.x - 0.001f) - 1;
                // Tops have an along.x below -0.6, so this never divides by 0; on a slope the
                // piece grows longer to span the same column.
                const float end = std::min(edge.length, start + (from.x - column) / -edge.along.x);
                const Vector2 to = edge.from + edge.along * end;
                if (tops.IsFree(edge, (from + to) / 2))
                    geometry.AddQuad({from, to, to + down, from + down}, {});
                // The tiny step puts the next start clearly into the next column.
                start = end + 0.0005f;
            }
        }
    }
    // Their middles lie at the snow's lower edge, 0.36 deep, and make it wavy.
    AddBumps(geometry, ground, SNOW_BUMPS, &tops);
}

void AddGrass(Geometry& geometry, const PathsD& ground) {
    constexpr float WIDTH = 0.11f;
    for (const PathD& path : ClipperUtils::Inflate(ground, -double(EDGE))) {
        for (size_t n = 0; n < path.size(); ++n) {
            const Edge edge(path, n);
            if (!edge.IsTop()) continue;
            size_t blade = 0;
            // The first blades of an edge stand at 0.2, 0.54, 0.96 and 1.26. Every third is long,
            // starting with the first, and with four distances the pattern repeats after twelve
            // blades.
            for (float at = 0.2f; at + WIDTH < edge.length;
                 at += GRASS_DISTANCES[blade++ % GRASS_DISTANCES.size()]) {
                const Vector2 from = edge.from + edge.along * at, to = from + edge.along * WIDTH;
                const Vector2 down = edge.inwards * (blade % 3 == 0 ? 0.42f : 0.32f);
                geometry.AddQuad({from, to, to + down, from + down}, {});
            }
        }
    }
}

void AddBuried(Geometry& geometry, const PathsD& deep, const GroundTheme& theme) {
    if (deep.empty() || theme.buried.empty()) return;
    double left = 1e9, right = -1e9, bottom = 1e9, top = -1e9;
    for (const PathD& path : deep) {
        for (const PointD& point : path) {
            left = std::min(left, point.x), right = std::max(right, point.x);
            bottom = std::min(bottom, point.y), top = std::max(top, point.y);
        }
    }
    struct Thing {
        const Sprite* sprite;
        Vector2 place;
        uint32_t hash;
    };
    std::vector<Thing> things;
    constexpr double FARTHEST = 3000;  // nobody gets there
    // Bounds the number of blocks to go through, however far apart the ground's corners lie.
    left = std::max(left, -FARTHEST), right = std::min(right, FARTHEST);
    bottom = std::max(bottom, -FARTHEST), top = std::min(top, FARTHEST);
    for (int row = int(std::floor(bottom / BLOCK.y)); row * BLOCK.y <= top; ++row) {
        for (int column = int(std::floor(left / BLOCK.x)); column * BLOCK.x <= right; ++column) {
            const uint32_t hash = Hash(column, row);
            // The margins keep neighbours apart: middles in adjoining blocks differ by at least
            // 3.3 sideways or 3 upwards. The block's own hash decides the place, so changes
            // elsewhere in the ground don't move it.
            const Vector2 place(
                (float(column) + 0.15f + 0.7f * Share(hash, 0)) * BLOCK.x,
                (float(row) + 0.25f + 0.5f * Share(hash, 1)) * BLOCK.y);
            // Nearly a third of the blocks stay empty, and a thing is dropped if its middle isn't
            // deep enough.
            if (Share(hash, 3) < 0.3f || !Contains(deep, place.x, place.y)) continue;
            things.push_back({theme.buried[(hash >> 5) % theme.buried.size()].get(), place, hash});
        }
    }
    std::ranges::stable_sort(things, {}, &Thing::sprite);  // each picture once
    for (const Thing& thing : things) {
        Paint paint;
        paint.texture = thing.sprite->texture.get();
        paint.part = thing.sprite->area;
        geometry.SetPaint(paint);
        // Half the extent, so things are drawn at 0.7 to 1.1 times their picture's size; the angle
        // below stays within 0.3 radians to either side.
        const Vector2 half = thing.sprite->Size() * (0.35f + 0.2f * Share(thing.hash, 2));
        const float angle = (Share(thing.hash, 1) - 0.5f) * 0.6f;
        const Vector2 x = Vector2(std::cos(angle), std::sin(angle)) * half.x,
                      y = Vector2(-std::sin(angle), std::cos(angle)) * half.y;
        geometry.AddQuad(
            {thing.place - x - y, thing.place + x - y, thing.place + x + y, thing.place - x + y},
            {0, 0, 1, 1});
    }
}

Color WithAlpha(Color color, float alpha) {
    color.a = alpha;
    return color;
}

// Empty when there is too much of it.
PathsD GroundWithin(const Paths& outlines) {
    size_t corners = 0;
    for (const Path& path : outlines) corners += path.size();
    if (corners > MOST_CORNERS) return {};
    PathsD ground = ClipperUtils::ToPaths(outlines);
    // The inside has to lie to the left.
    if (TwiceArea(ground) < 0) {
        for (PathD& path : ground) std::ranges::reverse(path);
    }
    return ground;
}

// Makes a ring between each two steps of LIGHT, white with only the alpha changing. The colour
// comes from the paint, so kept meshes can be drawn again in another edge colour.
std::vector<GroundMesh> MakeLight(const PathsD& ground) {
    std::vector<GroundMesh> meshes;
    PathsD outer = ClipperUtils::Inflate(ground, -double(LIGHT.front().first));
    // Once a step finds no ground left, its ring fills the rest and the loop ends.
    for (size_t n = 1; n < LIGHT.size() && !outer.empty(); ++n) {
        PathsD inner = ClipperUtils::Inflate(ground, -double(LIGHT[n].first));
        AddRing(
            meshes, outer, inner, WithAlpha(Color::White(), LIGHT[n - 1].second),
            WithAlpha(Color::White(), LIGHT[n].second));
        outer = std::move(inner);
    }
    return meshes;
}

// What lies within a border that is wider than the edge, which is free anyway.
PathsD WithinBorder(const PathsD& ground, float border) {
    return border > EDGE ? ClipperUtils::Inflate(ground, double(EDGE) - double(border)) : ground;
}

std::vector<GroundMesh> MakeStrata(const Paths& outlines, float border) {
    std::vector<GroundMesh> meshes;
    // Takes the outlines directly, not by GroundWithin, so ground with too many corners for a
    // relief still has its strata.
    const PathsD inside =
        ClipperUtils::Inflate(ClipperUtils::ToPaths(outlines), -double(std::max(border, EDGE)));
    for (const FlatPolygon& polygon : ClipperUtils::Flatten(ClipperUtils::Union(inside))) {
        GroundMesh& mesh = meshes.emplace_back();
        for (size_t n = 0; n < polygon.coordinates.size(); n += 2) {
            const Vector2 place(polygon.coordinates[n], polygon.coordinates[n + 1]);
            mesh.places.emplace_back(place);
            // Follows the place in the level, so the texture runs on from one polygon to the next.
            mesh.texturePlaces.push_back(place * GroundTheme::STRATA_TILING);
        }
        mesh.triangles = Triangulator::Triangulate(polygon.coordinates, polygon.holeIndices, 2);
    }
    return meshes;
}

}

// The result may point into the level's own text and must not outlive it. The empty name of a
// custom theme makes Find return null, and Build then draws nothing.
std::string_view GroundTheme::NameOf(const LevelData& level) {
    if (level.theme == "custom") return "";
    return level.theme == "halloween" || level.theme == "christmas" ? level.theme
                                                                    : std::string_view("mountains");
}

const GroundTheme* GroundTheme::Find(std::string_view name) {
    if (name.empty()) return nullptr;
    auto& known = Runtime::Current().Service<GroundThemes>().known;
    const std::string key(name);
    if (!known.Has(key)) known.Set(key, Load(key));
    return known.Find(key);
}

void DrawGroundRelief(
    Geometry& geometry, const Paths& outlines, const GroundTheme& theme, Color edge,
    std::span<const Vector2Int> spiked, float border) {
    // Kept beside the shrunk ground because the snow starts from the outer outline.
    const PathsD whole = GroundWithin(outlines);
    if (whole.empty()) return;
    const PathsD ground = WithinBorder(whole, border);
    AddBuried(geometry, ClipperUtils::Inflate(ground, -DEEP), theme);

    Paint paint;
    if (theme.crust) {
        paint.color = *theme.crust;
        geometry.SetPaint(paint);
        AddBumps(geometry, ground, CRUST_BUMPS);
        std::vector<GroundMesh> ring;
        // A solid band from 0.1 to 0.48 closes the gaps between the discs, so the crust is wavy
        // only on its inner side.
        AddRing(
            ring, ClipperUtils::Inflate(ground, -double(EDGE)),
            ClipperUtils::Inflate(ground, -double(CRUST_BUMPS.depth)), Color::White(), Color::White());
        Draw(geometry, paint, ring);
    }

    paint.color = theme.light.value_or(edge);
    Draw(geometry, paint, MakeLight(ground));

    if (theme.snow) {
        paint.color = *theme.snow;
        geometry.SetPaint(paint);
        AddSnow(geometry, whole, Tops{spiked});  // on the border, too
    }
    if (theme.grass) {
        paint.color = *theme.grass;
        geometry.SetPaint(paint);
        AddGrass(geometry, ground);
    }
}

void GroundReliefRenderer::Initialize(
    Paths value, float borderThickness, std::string_view name, Color massColor, Color edgeColor) {
    outlines = std::move(value);
    border = borderThickness;
    theme = name;
    mass = massColor;
    edge = edgeColor;
    // Both were made from the old outlines and border; left empty, they are made again by the next
    // Build that needs them.
    strata.clear();
    light.clear();
    bounds = {};
    for (const Path& path : outlines) {
        for (Vector2 point : path) bounds.Add(Vector3(point));
    }
    MarkChanged();
}

void GroundReliefRenderer::SetEdge(Color value) {
    if (value == edge) return;
    edge = value;
    const GroundTheme* look = GroundTheme::Find(theme);
    // A theme with its own light never shows the edge colour, so nothing has to be built again.
    if (look && !look->light) MarkChanged();
}

void GroundReliefRenderer::Build(Geometry& geometry) const {
    const GroundTheme* look = GroundTheme::Find(theme);
    if (!look) return;
    Paint paint;
    paint.texture = look->strata.get();
    // A channel of 0.5 becomes 1; the alpha stays as it is.
    paint.color = Color(mass.r * 2, mass.g * 2, mass.b * 2, mass.a);
    if (look->light) {
        Draw(geometry, paint, MakeStrata(outlines, border));
        // No spiked cells are passed on, so snow lies on all tops here. Nothing of this way is
        // kept; each Build works it out anew.
        return DrawGroundRelief(geometry, outlines, *look, edge, {}, border);
    }
    // Only the colours can change between two calls of Initialize, so the costly meshes are made
    // once and just painted again after SetEdge.
    if (strata.empty()) {
        strata = MakeStrata(outlines, border);
        light = MakeLight(WithinBorder(GroundWithin(outlines), border));
    }
    Draw(geometry, paint, strata);
    // Drops the strata's texture, which the light must not show.
    paint = {};
    paint.color = edge;
    Draw(geometry, paint, light);
}

}
