// Tiles that are being edited, as one mass with a lit edge. It stands in for TileGround, which shows more but
// must be made anew as a whole.
//
// Each block of the map works out its own part of the outline when a camera first sees it: a change costs the
// same in a level of any size.
#pragma once

#include "engine/geometry/Path.h"
#include "engine/renderers/TileMap.h"

namespace Brastel {

class EditedGround final : public TileMap {
public:
    void SetBorderColor(Color value);

    void BuildPiece(Geometry& geometry, int piece) const override;

protected:
    int Reach() const override { return 1; }

private:
    DESCRIBED_PRIVATELY(EditedGround)
    struct Part;
    void AddMass(Geometry& geometry, const Part& part) const;
    void AddEdge(Geometry& geometry, const Part& part) const;

    Color borderColor = Color::White();
    float borderWidth = 0.15f, cornerRadius = 0.3f;
};
DESCRIBE_DERIVED(EditedGround, TileMap, borderColor, borderWidth, cornerRadius)

}
