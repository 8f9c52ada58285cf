/*
 * Slides the rows of a list to new places while its layout is switched off. Sort checks the order,
 * ends a sort still under way, lets Start measure and record the rows, and runs Move over the
 * frames; Finish then sets the final places and switches the layout on again. A filled `rows` is
 * the sign that a sort is running.
 */
#include "src/client/ui/lists/LayoutSorter.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Error.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(LayoutSorter)

void LayoutSorter::OnCreate() {
    layout = Get<LayoutGroup>();
    contentSizeFitter = Get<SizeFitter>();
}

// As many numbers as places, and each from 0 on present, leaves no room for a duplicate or one out
// of range: {0, 0, 1} fails for want of 2. Start relies on this when it uses order[n] as an index.
bool LayoutSorter::IsValid(const std::vector<int32_t>& order) {
    for (int32_t n = 0; n < int32_t(order.size()); ++n) {
        if (std::ranges::find(order, n) == order.end()) return false;
    }
    return true;
}

RoutineHandle LayoutSorter::Sort(std::vector<int32_t> order, int32_t siblingIndexOffset) {
    if (!IsValid(order)) {
        std::string numbers;
        for (int32_t number : order) numbers += (numbers.empty() ? "" : ", ") + std::to_string(number);
        throw ArgumentError("Invalid sort order: " + numbers);
    }
    // Rows of an earlier sort go to their ends first, so that Start counts and measures them there
    // and not halfway.
    Finish();
    Start(order, siblingIndexOffset);
    // Start leaves `rows` empty when it finds too few visible children; then nothing runs.
    return rows.empty() ? RoutineHandle() : Run(Move());
}

void LayoutSorter::Start(const std::vector<int32_t>& order, int32_t offset) {
    std::vector<Object*> found;
    for (Object* child : object->Children().subspan(std::min(size_t(offset), object->Children().size()))) {
        if (child->IsActiveInTree() && found.size() < order.size()) found.push_back(child);
    }
    if (found.size() < order.size()) return;  // a row was hidden meanwhile

    // An active layout group would put the rows back while they move.
    SwitchLayout(false);
    auto* stack = dynamic_cast<StackGroup*>(layout.Get());
    const bool isVertical = stack && stack->IsVertical();
    for (size_t n = 0; n < found.size(); ++n) {
        // Targets are the present positions of other rows, so they are all read before anything
        // moves. For {2, 0, 1} row 0 goes to the place of row 2, and rows 1 and 2 go up by one.
        const Vector3 start = found[n]->LocalPosition(), target = found[order[n]]->LocalPosition();
        const Vector3 end =
            isVertical ? Vector3{start.x, target.y, start.z} : Vector3{target.x, start.y, start.z};
        rows.push_back({found[n], start, end, order[n] + offset});
    }

    // The farther a row travels, the higher it lies.
    std::vector<int32_t> byTravel(found.size());
    for (size_t n = 0; n < byTravel.size(); ++n) byTravel[n] = int32_t(n);
    std::ranges::stable_sort(byTravel, {}, [&](int32_t n) { return std::abs(n - order[n]); });
    // Later children are drawn over earlier ones. In {2, 0, 1} the travels are 2, 1 and 1, so row
    // 0 becomes the last child and passes over the others. These indexes are for the move only;
    // Finish sets the real ones.
    for (size_t n = 0; n < byTravel.size(); ++n) found[byTravel[n]]->SetChildIndex(int(n) + offset);
}

Routine LayoutSorter::Move() {
    // With a duration of 0 the loop is skipped, nothing is divided by it, and the rows go straight
    // to their ends.
    for (float timer = 0; timer < duration; timer += GetClock().deltaTime) {
        const float k = std::clamp(curve.At(timer / duration), 0.0f, 1.0f);
        for (const Row& row : rows) {
            if (row.transform) {
                row.transform->SetLocalPosition(
                    row.startPosition + (row.endPosition - row.startPosition) * k);
            }
        }
        co_await NextFrame();
    }
    // Has to be the last step, since Finish stops the routines, this one included.
    Finish();
}

void LayoutSorter::Finish() {
    if (rows.empty()) return;
    StopRoutines();
    std::vector<Row> moved = std::exchange(rows, {});
    // From the first place on, so that no row pushes away one that already has its place.
    std::ranges::sort(moved, {}, &Row::endIndex);
    for (const Row& row : moved) {
        if (!row.transform) continue;
        row.transform->SetLocalPosition(row.endPosition);
        row.transform->SetChildIndex(row.endIndex);
    }
    SwitchLayout(true);
}

void LayoutSorter::OnDisable() {
    // Unlike Finish, this drops the move without placing the rows and only switches the layout
    // back on.
    if (rows.empty()) return;
    rows.clear();
    SwitchLayout(true);
}

void LayoutSorter::SwitchLayout(bool value) {
    if (layout) layout->SetEnabled(value);
    if (contentSizeFitter) contentSizeFitter->SetEnabled(value);
}

}
