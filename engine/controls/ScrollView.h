// Shows a part of something larger, which is dragged, flicked or wheeled into view.
//
// The view clips its child `content`, which hangs on its upper left corner (place="top wide" for lists). Rows
// added below leave the place that is shown where it is.
#pragma once

#include "engine/widgets/Rectangle.h"

namespace Brastel {

class ScrollView final : public Widget {
public:
    Rectangle* Content() const { return content.Get(); }
    Vector2 ContentSize() const;
    Vector2 ViewSize() const { return Area().Size(); }
    bool IsText() const { return isText; }  // rather than a list

    // How far the content is moved up and to the left, in units.
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 value);

    // 1 is the top, 0 the bottom; 1 when there is nothing to scroll.
    float VerticalPosition() const;
    void SetVerticalPosition(float value);
    // 0 is the left, 1 the right.
    void SetHorizontalPosition(float value);

    // A control that is dragged sideways leaves a drag up or down to the list around it. Null: it is its own.
    static ScrollView* MeantBy(const PointerEvent& drag, const Object& control);

    bool Clips() const override { return true; }
    Vector2 ClipMargin() const override;
    void LateUpdate() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

private:
    DESCRIBED_PRIVATELY(ScrollView)
    static constexpr float OVERHANG = 24;  // where it doesn't scroll

    Vector2 Range() const;  // the largest offset
    void MoveTo(Vector2 value);
    bool PassOn(const PointerEvent& event);

    bool horizontal = false, vertical = true;
    bool isText = false;  // letters may stand out of their lines; where all is seen, nothing cuts them off
    Ref<Rectangle> content;
    Ref<Rectangle> bar;  // its anchors show which part of the height is seen

    Vector2 offset;
    Vector2 speed;   // units a second, after a flick
    Vector2 wheel;   // what the wheel still has to move
    Vector2 pulled;  // where the offset would be if the ends were no ends
    bool isDragged = false;
    Ref<ScrollView> outer;  // has the drag, as this one doesn't scroll that way
};
DESCRIBE(ScrollView, horizontal, vertical, isText, content, bar)

}
