// Where an element of the interface is, and how large.
//
//     <Object component="Rectangle" place="top right" position="-20 -20" width="200" height="60">
//
// It hangs on two anchors, fractions of the parent's rectangle, and grows with their distance. `place` names
// the usual ones: "center", "top left", "right", "fill", "top wide", "left tall". The position is the
// object's own, counted from the anchors to the element's pivot. `insets` are distances from the parent's
// edges instead. Without a width or height it is as large as what it shows. In a layout group the group
// decides, and width, height and flex are what the element wants.
//
// Changes take effect with the next layout, once a frame, or at once with UpdateLayout.
#pragma once

#include "engine/base/Rect.h"
#include "engine/widgets/Widget.h"

namespace Brastel {

struct Anchors {
    Vector2 min{0.5f, 0.5f}, max{0.5f, 0.5f};  // fractions of the parent, from its lower left corner
    Vector2 pivot{0.5f, 0.5f};                 // fraction of the element itself

    bool operator==(const Anchors&) const = default;
};
// Names as above, or four numbers for min and max, or six with the pivot.
bool ParseField(std::string_view text, Anchors& anchors);

// Distances from the edges. Templates write one number, two (sideways, upright) or all four in this order.
struct Insets {
    float left = 0, bottom = 0, right = 0, top = 0;

    bool operator==(const Insets&) const = default;
};
bool ParseField(std::string_view text, Insets& insets);

class Rectangle final : public Component {
public:
    // The one of an object, or null.
    static Rectangle* Of(const Object& object);
    Rectangle* Parent() const;  // null at the root of a canvas

    // --- As it is laid out
    Vector2 Size() const { return current; }
    Rect Local() const {
        return {-place.pivot.x * current.x, -place.pivot.y * current.y, current.x, current.y};
    }
    // In pixels of the screen; of the box around it when it is turned.
    Rect OnScreen() const;
    // A point of the screen in the rectangle's own space. False: it is folded away to nothing.
    bool FromScreen(Vector2 screen, Vector2& local) const;

    // --- Free elements
    const Anchors& Place() const { return place; }
    void SetPlace(const Anchors& value);  // keeps position and size
    Vector2 Position() const { return object->LocalPosition().XY() - reference; }
    void SetPosition(Vector2 value) { object->SetLocalPosition(reference + value); }
    void SetSize(Vector2 value);  // the whole size, whatever the anchors are
    void SetLength(Axis axis, float value);
    // Distances of its edges from the parent's; hangs it on the parent's corners.
    void SetInsets(const Insets& value);
    void SetPivot(Vector2 value);

    // --- What it wants in a group; below 0: what its widgets want
    float Width() const { return width; }
    float Height() const { return height; }
    Vector2 Flex() const { return flex; }
    void SetWidth(float value) { Change(width, value); }
    void SetHeight(float value) { Change(height, value); }
    void SetFlex(Vector2 value) { Change(flex, value); }
    bool IsFree() const { return isFree; }  // inside a group it is placed by its anchors all the same
    void SetFree(bool value) { Change(isFree, value); }
    const SizeWish& Wish(Axis axis) const;

    // --- Layout
    void MarkLayout();    // what it wants or holds has changed
    void UpdateLayout();  // settles the whole tree around it, so that sizes can be read in the same call

    // For groups: puts it at a distance from the parent's left or upper edge.
    void PutInGroup(Axis axis, float start, float length);
    bool IsInGroup() const { return inGroup; }
    // For widgets that fit the element to what it holds, during a layout.
    void FitTo(Axis axis, float length);
    void FitSizes(Axis axis);

    void OnEnable() override { MarkLayout(); }
    void OnChildrenChanged() override { MarkLayout(); }

    template <class T>
    static constexpr uint32_t TraitsOf() {
        return Widget::FAMILY | Widget::IS_RECTANGLE;
    }

private:
    DESCRIBED_PRIVATELY(Rectangle)
    friend class Canvas;

    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = value;
        MarkLayout();
    }
    void Lay(Axis axis);
    void PlaceByAnchors(Axis axis, const Rectangle& parent);
    void SetCurrent(Axis axis, float length);
    void ApplyInsets();

    static constexpr float UNSET = -1e30f;  // as large as what it shows

    Anchors place;
    Vector2 size{UNSET, UNSET};  // beyond the distance of the anchors
    Insets insets;  // as a template writes them; the first layout turns them into position and size
    float width = -1, height = -1;
    Vector2 minimum{-1, -1}, flex{-1, -1};
    bool isFree = false;
    Vector2 reference;  // the point of the parent that the position counts from

    Vector2 current;
    mutable SizeWish wishes[2];
    mutable bool wishKnown[2] = {};
    bool stale[2] = {true, true};  // something in it must be placed again; then so must it in its parents
    bool resized = false, inGroup = false;
};
DESCRIBE(Rectangle, place, size, insets, width, height, minimum, flex, isFree, reference)

}
