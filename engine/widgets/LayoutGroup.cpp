/*
 * Places children in columns, rows and grids, one axis at a time. Measure() reports a group's wish
 * from those of its children; ArrangeChildren() then shares out the room the group really got.
 * Widths have to be settled before heights, as the number of columns in a grid and the height of
 * wrapped texts depend on them. SizeFitter gives an element the size it wishes for, within a
 * range.
 */
#include "engine/widgets/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/widgets/Theme.h"

namespace Brastel {

REGISTER_COMPONENT(StackGroup)
REGISTER_COMPONENT(GridGroup)
REGISTER_COMPONENT(SizeFitter)

namespace {

float Along(Axis axis, Vector2 v) { return axis == Axis::X ? v.x : v.y; }

}

void LayoutGroup::OnCreate() {
    // A named spacing replaces both padding and spacing, whatever the group had before.
    if (gaps.empty()) return;
    const SpacingStyle& style = Theme::Spacing(gaps);
    padding = style.padding;
    spacing = style.spacing;
}

float LayoutGroup::PaddingOn(Axis axis) const {
    return axis == Axis::X ? padding.left + padding.right : padding.bottom + padding.top;
}
float LayoutGroup::StartOn(Axis axis) const { return axis == Axis::X ? padding.left : padding.top; }
// Places in a group count from the top but alignment from the bottom, so y is turned round: 1, the
// top, becomes 0.
float LayoutGroup::AlignmentOn(Axis axis) const { return axis == Axis::X ? align.at.x : 1 - align.at.y; }

// --- Columns and rows -------------------------------------------------------------------------------------

SizeWish StackGroup::WishOf(Rectangle& child, Axis axis) const {
    bool controls = axis == Axis::X ? controlWidth : controlHeight;
    bool expands = axis == Axis::X ? expandWidth : expandHeight;
    SizeWish wish;
    if (controls) {
        wish = child.Wish(axis);
    } else {
        // The child sets its own size, which must be up to date before it is read. With minimum
        // and preferred alike, it can't be squeezed.
        child.FitSizes(axis);
        wish.minimum = wish.preferred = Along(axis, child.Size());
    }
    // At least one share of the surplus; a child that wishes for more keeps its own number.
    if (expands) wish.flexible = std::max(wish.flexible, 1.0f);
    return wish;
}

SizeWish StackGroup::Total(Axis axis) const {
    SizeWish all;
    int count = 0;
    ForEachChild([&](Rectangle& child) {
        SizeWish wish = WishOf(child, axis);
        if (IsMain(axis)) {
            all.minimum += wish.minimum;
            all.preferred += wish.preferred;
            all.flexible += wish.flexible;
        } else {
            all.minimum = std::max(all.minimum, wish.minimum);
            all.preferred = std::max(all.preferred, wish.preferred);
            all.flexible = std::max(all.flexible, wish.flexible);
        }
        ++count;
    });
    // Three children have two gaps: lengths of 100 each, a spacing of 12 and a padding of 20 in
    // all make 344. The max keeps an empty group from counting a gap of -1.
    float extra = PaddingOn(axis) + (IsMain(axis) ? Along(axis, spacing) * float(std::max(count - 1, 0)) : 0);
    return {all.minimum + extra, all.preferred + extra, all.flexible};
}

SizeWish StackGroup::Measure(Axis axis) {
    SizeWish all = Total(axis);
    all.flexible = 0;  // the group grows only when it says so itself
    return all;
}

void StackGroup::ArrangeChildren(Axis axis) {
    bool controls = axis == Axis::X ? controlWidth : controlHeight;
    float room = Along(axis, Area().Size());
    if (!IsMain(axis)) {
        float inner = room - PaddingOn(axis);
        ForEachChild([&](Rectangle& child) {
            SizeWish wish = WishOf(child, axis);
            float length = wish.preferred;
            // A child that prefers 200 with a minimum of 50 gets 120 where there is room for 120.
            // With a minimum of 150 it gets 150 and stands out.
            if (controls)
                length = wish.flexible > 0 ? inner : std::min(length, std::max(inner, wish.minimum));
            child.PutInGroup(axis, StartOn(axis) + (inner - length) * AlignmentOn(axis), length);
        });
        return;
    }
    SizeWish all = Total(axis);
    float surplus = room - all.preferred;
    // With 300 of room, 240 preferred and 3 shares in all, each share is 20.
    float flexUnit = surplus > 0 && all.flexible > 0 ? surplus / all.flexible : 0;
    // Where there is too little room, all give way between what they prefer and their minimum.
    float range = all.preferred - all.minimum;
    // With 250 of room, 300 preferred and a minimum of 200, the squeeze is 0.5: a child between
    // 100 and 200 gets 150. At 1 all are at their minimum, and what is still too long runs over.
    float squeeze = surplus < 0 && range > 0 ? std::min(-surplus / range, 1.0f) : 0;
    // Alignment moves the children as a block only if none of them takes up the surplus.
    float pen = StartOn(axis) + (surplus > 0 && all.flexible == 0 ? surplus * AlignmentOn(axis) : 0);
    ForEachChild([&](Rectangle& child) {
        SizeWish wish = WishOf(child, axis);
        float share = wish.preferred - (wish.preferred - wish.minimum) * squeeze + wish.flexible * flexUnit;
        // A child whose size isn't controlled keeps it and is aligned within its share: 60 long in
        // a share of 100, it starts 20 in when centred.
        float length = controls ? share : wish.preferred;
        child.PutInGroup(axis, pen + (share - length) * AlignmentOn(axis), length);
        pen += share + Along(axis, spacing);
    });
}

// --- Grids ------------------------------------------------------------------------------------------------

int GridGroup::Count() const {
    int count = 0;
    ForEachChild([&](Rectangle&) { ++count; });
    return count;
}

int GridGroup::ColumnsIn(float width) const {
    if (columns > 0) return columns;
    float step = std::max(cell.x + spacing.x, 1.0f);
    // The last column has no gap after it, so one spacing is added to the room: 500 wide with
    // cells of 90 and gaps of 12 gives 512 / 102, so 5 columns. The 0.01 keeps an exact fit from
    // losing a column to rounding.
    return std::max(1, int((width - PaddingOn(Axis::X) + spacing.x + 0.01f) / step));
}

SizeWish GridGroup::Measure(Axis axis) {
    int count = Count();
    auto lengthOf = [&](int cells) {
        return PaddingOn(axis) + Along(axis, cell) * float(cells) +
               Along(axis, spacing) * float(std::max(cells - 1, 0));
    };
    if (axis == Axis::X) {
        // Without a fixed number the grid prefers to be about square, 4 across for 10 children,
        // but can shrink to a single column.
        int wanted = columns > 0 ? columns : int(std::ceil(std::sqrt(float(count))));
        return {lengthOf(columns > 0 ? columns : 1), lengthOf(wanted), 0};
    }
    int across = ColumnsIn(Area().Size().x);
    // Rounded up, so that a last line that isn't full counts: 10 children with 4 across need 3
    // lines.
    float height = lengthOf((count + across - 1) / across);
    return {height, height, 0};
}

void GridGroup::ArrangeChildren(Axis axis) {
    int across = ColumnsIn(Area().Size().x), count = Count();
    // Where as many stand side by side as there is room for, a few have the places they have among many.
    int lines = axis == Axis::Y ? (count + across - 1) / across
                : columns > 0   ? std::min(across, count)
                                : across;
    float step = Along(axis, cell) + Along(axis, spacing);
    float used = step * float(lines) - Along(axis, spacing);
    // The lines are aligned as one block. With a fixed number of columns, 2 children in 4 columns
    // count as 2, so they are centred as a pair.
    float start = StartOn(axis) + (Along(axis, Area().Size()) - PaddingOn(axis) - used) * AlignmentOn(axis);
    int index = 0;
    ForEachChild([&](Rectangle& child) {
        // Filled line by line: with 4 across, index 5 is in the second column of the second line.
        int line = axis == Axis::X ? index % across : index / across;
        child.PutInGroup(axis, start + step * float(line), Along(axis, cell));
        ++index;
    });
}

// --- Fitting ----------------------------------------------------------------------------------------------

void SizeFitter::FitSize(Axis axis) {
    if (!(axis == Axis::X ? fitWidth : fitHeight)) return;
    Vector2 range = axis == Axis::X ? widthRange : heightRange;
    // A wish of 500 in a range from 200 to 400 gives 400. std::clamp needs its upper bound not to
    // be below the lower, so a range from 200 to 100 gives 200.
    Area().FitTo(axis, std::clamp(Area().Wish(axis).preferred, range.x, std::max(range.x, range.y)));
}

}
