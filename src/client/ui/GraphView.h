// A small line chart: the points joined by a line, each with a marker that tells more when it is tapped.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/widgets/Label.h"
#include "engine/widgets/Polyline.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

struct GraphPoint {
    Vector2 position;  // in units of the chart
    std::string text;  // with tags
};

// The marker of a point.
class GraphPointItem final : public Component, public IPoolItem<GraphPoint> {
public:
    void Initialize(const GraphPoint& point) override { Point = point; }
    void OnClickSelect();

    GraphPoint Point;
};
DESCRIBE(GraphPointItem, OnClickSelect)

class GraphView final : public Component {
public:
    // Fits the points into the chart as it is laid out: call this a frame after it was first shown.
    void Initialize(const std::vector<GraphPoint>& points);
    void InitializeNoData();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(GraphView)

    Ref<Polyline> lineRenderer;
    Ref<Label> topValueLabel, bottomValueLabel;
    Ref<Object> pointContainer, noDataGo;  // the markers lie as the line does
    bool reverseY = false;                 // the smallest value is at the top
    int minPoints = 3;
    float horizontalPadding = 0, verticalPadding = 0;  // around the points, in units of the chart

    std::optional<ItemPool<GraphPointItem, GraphPoint>> pointPool;
};
DESCRIBE(
    GraphView, lineRenderer, topValueLabel, bottomValueLabel, pointContainer, noDataGo, reverseY, minPoints,
    horizontalPadding, verticalPadding)

}
