/*
 * Turns a list of points into a line, markers and two rounded end labels. Initialize finds the
 * range of both axes, widens it by the padding, and maps each point to the size of the container;
 * the markers then take their positions from the finished line. Too few points lead to
 * InitializeNoData instead. Both use the pool that OnCreate makes, so they must run after it.
 */
#include "src/client/ui/GraphView.h"

#include <algorithm>
#include <cmath>

#include "engine/widgets/Rectangle.h"
#include "src/client/ui/popups/TooltipController.h"

namespace Brastel {

REGISTER_COMPONENT(GraphPointItem)
REGISTER_COMPONENT(GraphView)

namespace {

// Where a value lies between both ends, from 0 to 1.
float Fraction(float value, float from, float to) {
    // Equal ends would divide by zero. Reversed ends work too, as both signs turn: 2 between 10
    // and 0 gives -8 / -10 = 0.8.
    return from == to ? 0 : std::clamp((value - from) / (to - from), 0.0f, 1.0f);
}

std::string WholeNumber(float value) { return std::to_string(std::lrint(value)); }

}

void GraphPointItem::OnClickSelect() {
    TooltipController::Instance().Open(
        *object, TooltipSide::TOP, false, {{.text = Point.text, .type = TooltipOptionType::TEXT}});
}

void GraphView::OnCreate() { pointPool.emplace(*pointContainer); }

void GraphView::InitializeNoData() {
    lineRenderer->object->SetActive(false);
    topValueLabel->SetText("--");
    bottomValueLabel->SetText("--");
    pointPool->Reset();
    noDataGo->SetActive(true);
}

void GraphView::Initialize(const std::vector<GraphPoint>& points) {
    // The test for empty isn't covered by the first one when minPoints is 0 or less, and minmax
    // needs at least one element.
    if (int(points.size()) < minPoints || points.empty()) return InitializeNoData();
    const auto [left, right] =
        std::ranges::minmax(points, {}, [](const GraphPoint& point) { return point.position.x; });
    const auto [lowest, highest] =
        std::ranges::minmax(points, {}, [](const GraphPoint& point) { return point.position.y; });
    const float leftValue = left.position.x - horizontalPadding,
                rightValue = right.position.x + horizontalPadding;
    float bottomValue = lowest.position.y - verticalPadding, topValue = highest.position.y + verticalPadding;
    // Swapped ends give the smallest value the larger fraction, and the labels below follow the
    // swap.
    if (reverseY) std::swap(bottomValue, topValue);

    noDataGo->SetActive(false);
    lineRenderer->object->SetActive(true);
    Rectangle& frame = *Rectangle::Of(*pointContainer);
    // The size is read right after this, so the layout has to be current or the points would be
    // fitted to an old one.
    frame.UpdateLayout();
    const Vector2 size = frame.Size();
    lineRenderer->points.clear();
    for (const GraphPoint& point : points) {
        lineRenderer->points.push_back(
            {Fraction(point.position.x, leftValue, rightValue) * size.x,
             Fraction(point.position.y, bottomValue, topValue) * size.y});
    }
    topValueLabel->SetText(WholeNumber(topValue));
    bottomValueLabel->SetText(WholeNumber(bottomValue));
    pointPool->Set(points);
    const auto& markers = pointPool->GetActiveItems();
    for (size_t n = 0; n < markers.size(); ++n) {
        // Marker n takes the line's point n, so this relies on the pool keeping its items in the
        // order of the points.
        Rectangle::Of(*markers[n]->object)->SetPosition(lineRenderer->points[n]);
    }
}

}
