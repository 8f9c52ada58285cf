// A line through points that code gives, for graphs.
#pragma once

#include <vector>

#include "engine/widgets/Widget.h"

namespace Brastel {

class Polyline final : public Widget {
public:
    // From the lower left corner of the element.
    std::vector<Vector2> points;
    float thickness = 4;
    Color color = Color::White();

    void Draw(Painter& painter) override;
};
DESCRIBE(Polyline, thickness, color)

}
