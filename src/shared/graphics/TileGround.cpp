#include "src/shared/graphics/TileGround.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Geometry.h"
#include "engine/geometry/CellShape.h"
#include "src/shared/graphics/GameTextureAnimator.h"
#include "src/shared/graphics/GameTextures.h"
#include "src/shared/graphics/GroundOutline.h"
#include "src/shared/graphics/GroundRelief.h"

namespace Brastel {

using namespace GroundOutline;

REGISTER_COMPONENT(TileGround)

void TileGround::SetShape(std::vector<Vector2Int> wholeCells, Paths slopeOutlines) {
    cells = std::move(wholeCells);
    slopes = std::move(slopeOutlines);
    outlines.clear();
    bounds = {};
    for (Vector2Int cell : cells) {
        bounds.Add(Vector3(float(cell.x), float(cell.y), 0));
        bounds.Add(Vector3(float(cell.x + 1), float(cell.y + 1), 0));
    }
    for (const Path& slope : slopes) {
        for (Vector2 point : slope) bounds.Add(Vector3(point));
    }
    MarkChanged();
}

void TileGround::SetSpikes(std::vector<Vector2Int> value) {
    spiked = std::move(value);
    std::ranges::sort(spiked, {}, [](Vector2Int cell) { return std::pair(cell.x, cell.y); });
    MarkChanged();
}

void TileGround::OnStart() {
    constexpr float FRAMES_A_SECOND = 12;
    if (pattern == 0) return;
    const auto& pictures = GetDefaultPatternTextures(pattern);
    if (pictures.empty()) return;
    SetColorTexture(pictures.front());
    if (pictures.size() > 1) {
        object->GetOrAdd<GameTextureAnimator>()->Initialize(this, pictures, FRAMES_A_SECOND);
    }
}

void TileGround::SetBorderColor(Color value) {
    if (borderColor == value) return;
    borderColor = value;
    MarkChanged();
}

void TileGround::SetTheme(std::string_view value) {
    if (theme == value) return;
    theme = value;
    MarkChanged();
}

void TileGround::Build(Geometry& geometry) const {
    if (outlines.empty()) outlines = OutlinesOf(cells, slopes);

    const GroundTheme* look = GroundTheme::Find(theme);
    const Texture* strata = look ? look->strata.get() : nullptr;
    const Vector2 tiling = strata ? GroundTheme::STRATA_TILING : patternTiling;
    Paint paint = MakePaint(strata);
    if (strata) paint.color = Color(paint.color.r * 2, paint.color.g * 2, paint.color.b * 2, paint.color.a);
    geometry.SetPaint(paint);
    AddMass(geometry, cells, slopes, outlines, cornerRadius, tiling);
    if (look) DrawGroundRelief(geometry, outlines, *look, borderColor, spiked);

    // The edge
    paint.texture = nullptr;
    paint.color = borderColor;
    geometry.SetPaint(paint);
    std::vector<LinePoint> line;
    for (const Path& path : outlines) {
        line.clear();
        auto add = [&](Vector2 place) { line.push_back({place, borderWidth}); };
        for (size_t n = 0; n < path.size(); ++n) {
            Corner corner(path, n);
            Vector2 inside = corner.Inside(borderWidth / 2);
            float radius = cornerRadius - borderWidth / 2;
            if (corner.IsRound() && radius > 0) {
                AddArc(inside, corner.in, corner.out, radius, add);
            } else {
                add(inside);
            }
        }
        geometry.AddLine(line, true, true);
    }
}

}
