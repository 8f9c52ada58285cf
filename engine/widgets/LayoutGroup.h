// Elements that place their children: one below the other, side by side, or in a grid.
//
// Children are placed in their order; inactive ones and free ones (Rectangle::IsFree) are left out. A group
// that is switched off leaves them where they are.
#pragma once

#include "engine/text/Alignment.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

class LayoutGroup : public Widget {
public:
    void SetPadding(const Insets& value) { Change(padding, value); }
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 value) { Change(spacing, value); }

    void OnCreate() override;
    void OnEnable() override { MarkLayout(); }
    void OnDisable() override { MarkLayout(); }

protected:
    DESCRIBED_PRIVATELY(LayoutGroup)

    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = value;
        MarkLayout();
    }
    template <class Call>
    void ForEachChild(Call&& call) const {
        for (Object* child : object->Children()) {
            Rectangle* area = child->IsActive() ? Rectangle::Of(*child) : nullptr;
            if (area && !area->IsFree()) call(*area);
        }
    }
    float PaddingOn(Axis axis) const;  // both sides
    float StartOn(Axis axis) const;    // the side from which children are placed
    float AlignmentOn(Axis axis) const;

    std::string gaps;  // the name of a spacing of the theme, in place of the numbers
    Insets padding;
    Vector2 spacing;
    Alignment align;
};
DESCRIBE(LayoutGroup, gaps, padding, spacing, align)

// A column, or a row. Children get the lengths that they want; those with `flex` share what is left over.
class StackGroup final : public LayoutGroup {
public:
    bool IsVertical() const { return vertical; }

    SizeWish Measure(Axis axis) override;
    void ArrangeChildren(Axis axis) override;

private:
    DESCRIBED_PRIVATELY(StackGroup)
    SizeWish WishOf(Rectangle& child, Axis axis) const;
    SizeWish Total(Axis axis) const;
    bool IsMain(Axis axis) const { return (axis == Axis::Y) == vertical; }

    bool vertical = true;
    // Children keep the sizes that they have on an axis that isn't controlled, and fill one that is expanded.
    bool controlWidth = true, controlHeight = true;
    bool expandWidth = false, expandHeight = false;
};
DESCRIBE_DERIVED(StackGroup, LayoutGroup, vertical, controlWidth, controlHeight, expandWidth, expandHeight)

// Cells of one size, row by row.
class GridGroup final : public LayoutGroup {
public:
    SizeWish Measure(Axis axis) override;
    void ArrangeChildren(Axis axis) override;

private:
    DESCRIBED_PRIVATELY(GridGroup)
    int Count() const;
    int ColumnsIn(float width) const;

    Vector2 cell{100, 100};
    int columns = 0;  // 0: as many as fit
};
DESCRIBE_DERIVED(GridGroup, LayoutGroup, cell, columns)

// Makes its element as large as what it holds wants to be, within a range.
class SizeFitter final : public Widget {
public:
    void FitSize(Axis axis) override;
    void OnEnable() override { MarkLayout(); }

private:
    DESCRIBED_PRIVATELY(SizeFitter)

    bool fitWidth = false, fitHeight = true;
    Vector2 widthRange{0, 1e6f}, heightRange{0, 1e6f};
};
DESCRIBE(SizeFitter, fitWidth, fitHeight, widthRange, heightRange)

}
