/*
 * Draws the ground of a level: Build fills the outlines with a texture, then DrawGroundRelief adds
 * buried pictures, a crust and light, all placed by their depth from the outline. Relief holds the
 * outlines, theme and optional area that these steps share. They cut rings out of the ground, or
 * scatter things by Hash, which gives the same numbers for the same place however often it is
 * drawn. Themes are loaded when first asked for and then kept with the Runtime.
 */
#include "src/shared/looks/GroundRelief.h"

#include <algorithm>
#include <cmath>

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

constexpr float EDGE = 0.1f, CRUST_DEPTH = 0.38f;  // from the outline
constexpr float BUMP_RADIUS = 0.42f;
constexpr std::array<float, 3> BUMP_DISTANCES{1.35f, 2.05f, 1.0f};  // one after another along the edge
// The light, from the edge inwards.
constexpr std::array<std::pair<float, float>, 6> LIGHT{
    {{EDGE, 0.46f}, {0.45f, 0.34f}, {0.9f, 0.19f}, {1.4f, 0.08f}, {2.0f, 0.02f}, {2.5f, 0}}};
// One thing lies in each block of that size whose middle is that far from the edge.
constexpr Vector2 BLOCK{11, 6};
constexpr float DEEP = 2.6f, WIDEST = 3000;

struct GroundThemes {
    OrderedMap<std::string, GroundTheme> known;
};

// Every theme gets the same wall texture. Numbers without a sprite are passed over, so buried may
// hold fewer than four pictures or none, which AddBuried allows for.
GroundTheme Load(const std::string& name) {
    GroundTheme theme;
    theme.strata = Content::Current().Get<Texture>("themes/" + name + "/strata");
    theme.wall = Content::Current().Get<Texture>("themes/mountains/wall");
    theme.wallColor = PaletteColor(name + "ThemeWallColor");
    theme.crust = PaletteColor(name + "ThemeCrustColor");
    theme.light = PaletteColor(name + "ThemeGroundLightColor");
    for (int n = 1; n <= 4; ++n) {
        const std::string address = "ground/" + name + "_" + std::to_string(n);
        if (Content::Current().Has<const Sprite>(address))
            theme.buried.push_back(Content::Current().Get<const Sprite>(address));
    }
    return theme;
}

// The same number for the same place, as good as random.
uint32_t Hash(int x, int y) {
    // Unsigned numbers wrap around where signed ones would overflow, so negative places work too.
    // Multiplying carries bits only upwards; the shifts bring the high ones back down.
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return h ^ (h >> 16);
}
// Takes one of the four bytes, 0 being the lowest, so one hash gives several numbers. Both 0 and 1
// can come out; a byte of 51 gives 0.2.
float Share(uint32_t hash, int byte) { return float((hash >> (8 * byte)) & 255) / 255; }

// Counts the edges that a line from the place towards greater x crosses: an odd count is inside.
// All paths share one count, so the outline of a hole turns its inside back into outside. A level
// edge fails the first test, which also keeps the division from having zero below it.
bool Contains(const PathsD& paths, double x, double y) {
    bool isInside = false;
    for (const PathD& path : paths) {
        for (size_t n = 0, before = path.size() - 1; n < path.size(); before = n++) {
            const PointD &a = path[n], &b = path[before];
            if ((a.y > y) != (b.y > y) && x < (b.x - a.x) * (y - a.y) / (b.y - a.y) + a.x)
                isInside = !isInside;
        }
    }
    return isInside;
}

// Goes by the nearest point of each edge, ends included. Inside and outside look alike to it, so
// AddBuried asks Contains as well. Nothing beyond REACH is told apart.
float DistanceTo(const PathsD& outlines, Vector2 place) {
    float nearest = GroundTheme::REACH;
    for (const PathD& path : outlines) {
        for (size_t n = 0, before = path.size() - 1; n < path.size(); before = n++) {
            const Vector2 from(float(path[before].x), float(path[before].y)),
                way = Vector2(float(path[n].x), float(path[n].y)) - from;
            const float length = way.LengthSquared();
            const float share = length > 0 ? std::clamp(Dot(place - from, way) / length, 0.0f, 1.0f) : 0;
            nearest = std::min(nearest, (place - from - way * share).Length());
        }
    }
    return nearest;
}

// Runs straight between neighbouring entries of LIGHT: 0.675 is halfway from 0.45 to 0.9 and gives
// 0.265, halfway from 0.34 to 0.19. Depths short of EDGE get the full 0.46, those past 2.5 get
// none.
float LightAt(float depth) {
    for (size_t n = 1; n < LIGHT.size(); ++n) {
        const auto [from, strong] = LIGHT[n - 1];
        const auto [to, weak] = LIGHT[n];
        if (depth <= to)
            return strong + (weak - strong) * std::clamp((depth - from) / (to - from), 0.0f, 1.0f);
    }
    return 0;
}

// The ground in one block of a map, or all of it.
class Relief {
public:
    Relief(Geometry& geometry, const Paths& outlines, const GroundTheme& theme, std::optional<Rect> area)
        : geometry(geometry), theme(theme), area(area), ground(ClipperUtils::ToPaths(outlines)) {
        if (!area) return;
        const double left = area->x, bottom = area->y, right = left + area->width,
                     top = bottom + area->height;
        // The width of a frame around the area. Its inner path runs the other way round and makes
        // the area a hole, so taking the frame away from a ring leaves what lies in the area.
        // Ground farther out than the frame would stay uncut, so outlines given with an area must
        // end within it.
        constexpr double FAR = 2 * GroundTheme::REACH + 1;
        around = {{{left - FAR, bottom - FAR},
                   {right + FAR, bottom - FAR},
                   {right + FAR, top + FAR},
                   {left - FAR, top + FAR}},
                  {{left, bottom}, {left, top}, {right, top}, {right, bottom}}};
    }

    void AddBuried();
    void AddCrust();
    void AddLight();

private:
    // Whether something of that size is drawn here: whole, as the next block lies over this one.
    bool Has(Vector2 middle, float radius) const {
        return !area ||
               (middle.x - radius >= area->x && middle.y - radius >= area->y &&
                middle.x + radius <= area->x + area->width && middle.y + radius <= area->y + area->height);
    }
    // What lies between two depths.
    void AddRing(float from, float to, bool isLight);
    void AddBumps();

    Geometry& geometry;
    const GroundTheme& theme;
    const std::optional<Rect> area;
    const PathsD ground;
    PathsD around;  // what isn't in the area
};

void Relief::AddRing(float from, float to, bool isLight) {
    // The ground shrunk by the smaller depth, less the ground shrunk by the greater one. Where it
    // is too narrow for the greater depth, nothing is taken away and the ring fills it.
    PolyTreeD ring = ClipperUtils::Difference(ClipperUtils::Inflate(ground, -double(from)),
                                              ClipperUtils::Inflate(ground, -double(to)));
    if (area) {
        PathsD paths;
        for (const Paths& polygon : ClipperUtils::FlattenToPaths(ring)) {
            for (const Path& path : polygon) paths.push_back(ClipperUtils::ToPath(path));
        }
        ring = ClipperUtils::Difference(paths, around);
    }
    for (const FlatPolygon& polygon : ClipperUtils::Flatten(ring)) {
        std::vector<Vector3> places;
        std::vector<Color> colors;
        for (size_t n = 0; n < polygon.coordinates.size(); n += 2) {
            const Vector2 place(polygon.coordinates[n], polygon.coordinates[n + 1]);
            places.emplace_back(place);
            // Measured to the whole outlines, not to the cut ring: corners made by the border of
            // the area get the light of their true depth.
            if (isLight) colors.push_back({1, 1, 1, LightAt(DistanceTo(ground, place))});
        }
        geometry.AddMesh(places, colors, {},
                         Triangulator::Triangulate(polygon.coordinates, polygon.holeIndices, 2));
    }
}

void Relief::AddCrust() {
    Paint paint;
    paint.color = theme.crust;
    geometry.SetPaint(paint);
    AddBumps();
    AddRing(EDGE, CRUST_DEPTH, false);
}

void Relief::AddLight() {
    Paint paint;
    paint.color = theme.light;
    geometry.SetPaint(paint);
    // The light changes its slope at each depth in LIGHT, so each stretch is a ring of its own,
    // with corners where the slope changes.
    for (size_t n = 1; n < LIGHT.size(); ++n) AddRing(LIGHT[n - 1].first, LIGHT[n].first, true);
}

void Relief::AddBumps() {
    static constexpr int CORNERS = 10;
    std::array<Vector3, CORNERS> places;
    std::vector<int32_t> triangles;
    for (int32_t n = 2; n < CORNERS; ++n) triangles.insert(triangles.end(), {0, n - 1, n});
    for (const PathD& path : ClipperUtils::Inflate(ground, -double(BUMP_RADIUS))) {
        float next = 0.5f;
        size_t bump = 0;
        for (size_t n = 0; n < path.size(); ++n) {
            const PointD &a = path[n], &b = path[(n + 1) % path.size()];
            const Vector2 from(float(a.x), float(a.y)), way = Vector2(float(b.x), float(b.y)) - from;
            const float length = way.Length();
            // What is left of next carries on into the following edge. On an edge 3 long, bumps
            // come at 0.5 and 1.85; next is then 3.9, and the following edge starts with 0.9. A
            // bump that Has turns down still moves next on, so the others keep their places.
            for (; next < length; next += BUMP_DISTANCES[bump++ % BUMP_DISTANCES.size()]) {
                const Vector2 middle = from + way * (next / length);
                const float radius =
                    BUMP_RADIUS * (0.75f + 0.25f * Share(Hash(int(middle.x * 7), int(middle.y * 7)), 0));
                if (!Has(middle, radius)) continue;
                for (int corner = 0; corner < CORNERS; ++corner) {
                    const float angle = float(corner) * 6.2831853f / CORNERS;
                    places[size_t(corner)] =
                        Vector3(middle + Vector2(std::cos(angle), std::sin(angle)) * radius);
                }
                geometry.AddMesh(places, {}, {}, triangles);
            }
            next -= length;
        }
    }
}

void Relief::AddBuried() {
    if (theme.buried.empty()) return;
    Rect where;
    if (area) {
        where = *area;
    } else {
        Bounds bounds;
        for (const PathD& path : ground) {
            for (const PointD& point : path) bounds.Add(Vector3(float(point.x), float(point.y), 0));
        }
        where = {bounds.min.x, bounds.min.y, std::min(bounds.Size().x, WIDEST),
                 std::min(bounds.Size().y, WIDEST)};
    }
    struct Thing {
        const Sprite* sprite;
        Vector2 place, half;
        uint32_t hash;
    };
    std::vector<Thing> things;
    // Blocks are counted from the origin, not from the corner of the area, so each area finds the
    // same thing in the same block. Column 2 spans 22 to 33, and its thing lies between 23.65 and
    // 31.35.
    for (int row = int(std::floor(where.y / BLOCK.y)); float(row) * BLOCK.y <= where.y + where.height;
         ++row) {
        for (int column = int(std::floor(where.x / BLOCK.x));
             float(column) * BLOCK.x <= where.x + where.width; ++column) {
            const uint32_t hash = Hash(column, row);
            const Vector2 place((float(column) + 0.15f + 0.7f * Share(hash, 0)) * BLOCK.x,
                                (float(row) + 0.25f + 0.5f * Share(hash, 1)) * BLOCK.y);
            const Sprite* sprite = theme.buried[(hash >> 5) % theme.buried.size()].get();
            const Vector2 half = sprite->Size() * (0.35f + 0.2f * Share(hash, 2));
            // About one block in four stays empty. half.Length() reaches to the corners of the
            // picture, so the test holds at any angle.
            if (Share(hash, 3) < 0.25f || !Has(place, half.Length()) || !Contains(ground, place.x, place.y))
                continue;
            if (DistanceTo(ground, place) >= DEEP) things.push_back({sprite, place, half, hash});
        }
    }
    std::ranges::stable_sort(things, {}, &Thing::sprite);  // each picture once
    for (const Thing& thing : things) {
        Paint paint;
        paint.texture = thing.sprite->texture.get();
        paint.part = thing.sprite->area;
        geometry.SetPaint(paint);
        // Up to 0.3 either way, about 17 degrees.
        const float angle = (Share(thing.hash, 1) - 0.5f) * 0.6f;
        const Vector2 x = Vector2(std::cos(angle), std::sin(angle)) * thing.half.x,
                      y = Vector2(-std::sin(angle), std::cos(angle)) * thing.half.y;
        geometry.AddQuad({thing.place - x - y, thing.place + x - y, thing.place + x + y, thing.place - x + y},
                         {0, 0, 1, 1});
    }
}

}

std::string_view GroundTheme::NameOf(const LevelData& level) {
    if (level.theme == "custom") return "";
    return level.theme == "halloween" || level.theme == "christmas" ? level.theme
                                                                    : std::string_view("mountains");
}

// Gives null for an empty name, which is what NameOf returns for custom themes; Build then draws
// nothing.
const GroundTheme* GroundTheme::Find(std::string_view name) {
    if (name.empty()) return nullptr;
    auto& known = Runtime::Current().Service<GroundThemes>().known;
    const std::string key(name);
    if (!known.Has(key)) known.Set(key, Load(key));
    return known.Find(key);
}

void DrawGroundRelief(Geometry& geometry, const Paths& outlines, const GroundTheme& theme,
                      std::optional<Rect> area) {
    size_t corners = 0;
    for (const Path& path : outlines) corners += path.size();
    // Each corner of the light is measured against every edge, so the work grows much faster than
    // the corners. Above the limit Build still shows its textured ground, just without relief.
    if (corners == 0 || corners > MOST_CORNERS) return;
    Relief relief(geometry, outlines, theme, area);
    relief.AddBuried();
    relief.AddCrust();
    relief.AddLight();
}

void GroundReliefRenderer::Initialize(Paths value, std::string_view name, Color massColor) {
    outlines = std::move(value);
    theme = name;
    mass = massColor;
    bounds = {};
    for (const Path& path : outlines) {
        for (Vector2 point : path) bounds.Add(Vector3(point));
    }
    MarkChanged();
}

void GroundReliefRenderer::Build(Geometry& geometry) const {
    const GroundTheme* look = GroundTheme::Find(theme);
    if (!look) return;
    Paint paint;
    paint.texture = look->strata.get();
    paint.color = Color(mass.r * 2, mass.g * 2, mass.b * 2, mass.a);
    geometry.SetPaint(paint);
    // Shrunk by EDGE, the depth at which the crust's ring and the light begin too.
    const PathsD inside = ClipperUtils::Inflate(ClipperUtils::ToPaths(outlines), -double(EDGE));
    for (const FlatPolygon& polygon : ClipperUtils::Flatten(ClipperUtils::Union(inside))) {
        std::vector<Vector3> places;
        std::vector<Vector2> texturePlaces;
        for (size_t n = 0; n < polygon.coordinates.size(); n += 2) {
            const Vector2 place(polygon.coordinates[n], polygon.coordinates[n + 1]);
            places.emplace_back(place);
            // Taken from the place itself, so the pattern runs on from one polygon to the next.
            texturePlaces.push_back(place * GroundTheme::STRATA_TILING);
        }
        geometry.AddMesh(places, {}, texturePlaces,
                         Triangulator::Triangulate(polygon.coordinates, polygon.holeIndices, 2));
    }
    DrawGroundRelief(geometry, outlines, *look);
}

}
