/*
 * Keeps views only for the lines of a long list that are in sight of the ScrollView around it,
 * with spare ones at the edges. SetCount and Extend mark the window stale; the next LateUpdate
 * works out the lines in view, frees the views of rows that left and binds them to rows that came
 * in. Measure reports the height of all lines, so the list scrolls as if every row existed, and
 * ArrangeChildren places each view by its row number.
 */
#include "src/client/ui/lists/RowWindow.h"

#include <algorithm>
#include <cmath>

#include "engine/controls/ScrollView.h"

namespace Brastel {

REGISTER_COMPONENT(RowWindow)

namespace {

constexpr int SPARE_LINES = 1;  // above and below, for a flick that is faster than the views

}

void RowWindow::OnCreate() {
    LayoutGroup::OnCreate();
    if (object->Children().empty()) return;
    Object& design = *object->Children().front();
    rowHeight = Rectangle::Of(design)->Height();
    design.SetActive(false);
    views = {{&design}};
}

void RowWindow::OnEnable() {
    LayoutGroup::OnEnable();
    isStale = true;
}

void RowWindow::SetCount(int value) {
    for (View& view : views) {
        // Views of rows past the new end are hidden at once. The others stay on, though free,
        // until ShowRows binds them anew or hides them.
        if (view.row != NONE && view.row >= value) view.object->SetActive(false);
        view.row = NONE;
    }
    Extend(value);
}

void RowWindow::Extend(int value) {
    count = value;
    isStale = true;
    if (emptyGo) emptyGo->SetActive(count == 0);
    MarkLayout();
}

const std::vector<RowWindow::View>& RowWindow::Views() {
    // As unsigned, NONE (-1) is the largest value, so views without a row come last.
    std::ranges::sort(views, {}, [](const View& view) { return unsigned(view.row); });
    return views;
}

// --- Layout -----------------------------------------------------------------------------------------------

int RowWindow::Columns() const {
    if (columnWidth <= 0) return 1;
    const float room = Area().Size().x - PaddingOn(Axis::X) + spacing.x;
    // The last column needs no gap after it, so room holds one spacing extra: 320 wide without
    // padding, columns of 100 and spacing 10 give 330.5 / 110, so 3. The half keeps rounding from
    // losing a column that just fits.
    return std::max(1, int((room + 0.5f) / (columnWidth + spacing.x)));
}

SizeWish RowWindow::Measure(Axis axis) {
    if (axis == Axis::X) return {0, columnWidth, 1};
    // Rounds up: 7 rows in 3 columns take (7 + 2) / 3 = 3 lines.
    const int columns = Columns(), lines = (count + columns - 1) / columns;
    const float height = PaddingOn(Axis::Y) + std::max(float(lines) * LineHeight() - spacing.y, 0.0f);
    return {height, height, 0};
}

void RowWindow::ArrangeChildren(Axis axis) {
    const int columns = Columns();
    const float room = Area().Size().x - PaddingOn(Axis::X) + spacing.x;
    const float step = room / float(columns);
    for (const View& view : views) {
        if (view.row == NONE) continue;
        Rectangle& area = *Rectangle::Of(*view.object);
        if (axis == Axis::X) {
            area.PutInGroup(axis, padding.left + step * float(view.row % columns), step - spacing.x);
        } else {
            area.PutInGroup(axis, padding.top + LineHeight() * float(view.row / columns), rowHeight);
        }
    }
}

// --- What is in view --------------------------------------------------------------------------------------

void RowWindow::LateUpdate() { ShowRows(); }

void RowWindow::ShowRows() {
    const auto* scrollView = object->GetInParents<ScrollView>();
    if (!scrollView || views.empty() || !(rowHeight > 0)) return;
    if (isStale) Area().UpdateLayout();

    // How far the upper edge of the list lies above that of the view.
    const Rect view = scrollView->Area().Local(), own = Area().Local();
    const Vector2 top = scrollView->object->ToLocal(object->ToWorld(Vector2{0, own.y + own.height}));
    const float hidden = top.y - (view.y + view.height) - padding.top;
    const int columns = Columns(), lines = (count + columns - 1) / columns;
    const int first = std::clamp(int(std::floor(hidden / LineHeight())) - SPARE_LINES, 0, lines);
    const int end =
        std::clamp(int(std::ceil((hidden + view.height) / LineHeight())) + SPARE_LINES, first, lines);
    if (!isStale && first == firstLine && end == endLine) return;
    isStale = false;
    firstLine = first;
    endLine = end;

    const int firstRow = first * columns, endRow = std::min(end * columns, count);
    // Frees views before the loop below looks for some, so that it clones only when none is left.
    for (View& each : views) {
        if (each.row < firstRow || each.row >= endRow) each.row = NONE;
    }
    for (int row = firstRow; row < endRow; ++row) {
        if (std::ranges::find(views, row, &View::row) != views.end()) continue;
        View& free = FindFreeView();
        free.row = row;
        free.object->SetActive(true);
        if (bind) bind(*free.object, row);
    }
    for (const View& each : views) {
        if (each.row == NONE) each.object->SetActive(false);
    }
    MarkLayout();
}

RowWindow::View& RowWindow::FindFreeView() {
    const auto free = std::ranges::find(views, NONE, &View::row);
    if (free != views.end()) return *free;
    // Growing the vector can move its elements, so a returned reference holds only until the next
    // call.
    return views.emplace_back(View{views.front().object->CloneInactive(*object)});
}

}
