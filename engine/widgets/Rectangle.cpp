/*
 * Computes where the elements of a tree are and how large, one axis at a time. Changes of place,
 * size or wish go through MarkLayout, which flags the element and its ancestors; UpdateLayout then
 * starts at the root and Lay walks down the stale branches, placing children by their anchors
 * unless a widget has arranged them. Wish gathers what an element wants and caches it until it is
 * marked again. Widths are settled before heights, and widgets that listen for a new size hear of
 * it at the end of the round.
 */
#include "engine/widgets/Rectangle.h"

#include <array>

namespace Brastel {

REGISTER_COMPONENT(Rectangle)

namespace {

float& On(Axis axis, Vector2& v) { return axis == Axis::X ? v.x : v.y; }
float On(Axis axis, const Vector2& v) { return axis == Axis::X ? v.x : v.y; }

// Those whose size changed in the layout that is under way.
std::vector<Ref<Rectangle>>& Resized() {
    // One list for all trees: SetLength can add to it outside a layout, and the next UpdateLayout
    // of whichever tree empties it.
    static std::vector<Ref<Rectangle>> list;
    return list;
}

// As many numbers as the text holds, at most `most`; 0 when there is anything else in it.
int ParseNumbers(std::string_view text, float* numbers, int most) {
    // Runs of spaces count as empty words and are skipped. One number too many fails just as a
    // word does: five numbers for Insets give 0.
    int count = 0;
    while (!text.empty()) {
        size_t end = std::min(text.find(' '), text.size());
        if (end > 0 && (count == most || !ParseField(text.substr(0, end), numbers[count++]))) return 0;
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return count;
}

}

// Text that isn't four or six numbers is read as words, on top of a centred default, so empty text
// means the centre. "top wide" puts min, max and pivot at 1 upright and spreads from 0 to 1
// sideways, where the pivot stays at 0.5. On failure `anchors` is left as it was.
bool ParseField(std::string_view text, Anchors& anchors) {
    std::array<float, 6> n{0, 0, 0, 0, 0.5f, 0.5f};
    if (int count = ParseNumbers(text, n.data(), 6); count == 4 || count == 6) {
        anchors = {{n[0], n[1]}, {n[2], n[3]}, {n[4], n[5]}};
        return true;
    }
    Anchors read;
    auto stick = [&](Axis axis, float side) {
        On(axis, read.min) = On(axis, read.max) = On(axis, read.pivot) = side;
    };
    auto stretch = [&](Axis axis) {
        On(axis, read.min) = 0;
        On(axis, read.max) = 1;
    };
    while (!text.empty()) {
        size_t end = std::min(text.find(' '), text.size());
        std::string_view word = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (word == "left") {
            stick(Axis::X, 0);
        } else if (word == "right") {
            stick(Axis::X, 1);
        } else if (word == "bottom") {
            stick(Axis::Y, 0);
        } else if (word == "top") {
            stick(Axis::Y, 1);
        } else if (word == "wide" || word == "fill") {
            stretch(Axis::X);
        } else if (word != "tall" && word != "center") {
            return false;
        }
        // Outside the chain, because "fill" has already taken the branch for X and needs both
        // axes.
        if (word == "tall" || word == "fill") stretch(Axis::Y);
    }
    anchors = read;
    return true;
}

bool ParseField(std::string_view text, Insets& insets) {
    std::array<float, 4> n{};
    switch (ParseNumbers(text, n.data(), 4)) {
        case 1:
            insets = {n[0], n[0], n[0], n[0]};
            return true;
        case 2:
            insets = {n[0], n[1], n[0], n[1]};
            return true;
        case 4:
            insets = {n[0], n[1], n[2], n[3]};
            return true;
        default:
            return false;
    }
}

Rectangle* Rectangle::Of(const Object& object) {
    for (const auto& component : object.Components()) {
        if (component->Type().traits == (Widget::FAMILY | Widget::IS_RECTANGLE) && component->IsAlive()) {
            return static_cast<Rectangle*>(component.get());
        }
    }
    return nullptr;
}

Rectangle* Rectangle::Parent() const { return object->Parent() ? Of(*object->Parent()) : nullptr; }

Rect Rectangle::OnScreen() const {
    const Matrix& world = object->WorldMatrix();
    Rect local = Local();
    Bounds bounds;
    for (Vector2 corner :
         {local.Min(), local.Max(), Vector2{local.x, local.y + local.height},
          Vector2{local.x + local.width, local.y}}) {
        bounds.Add(Vector3(world.Point(corner)));
    }
    return {bounds.min.x, bounds.min.y, bounds.max.x - bounds.min.x, bounds.max.y - bounds.min.y};
}

// Inverts the two axes of the world matrix by Cramer's rule. With axes (2, 0) and (0, 2) the area
// is 4, and a distance of (10, 6) becomes (5, 3). The negated comparison also turns away a NaN;
// `local` isn't written then.
bool Rectangle::FromScreen(Vector2 screen, Vector2& local) const {
    const Matrix& world = object->WorldMatrix();
    float area = world.xAxis.x * world.yAxis.y - world.xAxis.y * world.yAxis.x;
    if (!(std::abs(area) > 1e-12f)) return false;
    Vector2 distance = screen - world.origin.XY();
    local = {Cross(distance, world.yAxis.XY()) / area, Cross(world.xAxis.XY(), distance) / area};
    return true;
}

// --- Changes ----------------------------------------------------------------------------------------------

void Rectangle::SetPlace(const Anchors& value) {
    if (place == value) return;
    place = value;
    MarkLayout();
}

void Rectangle::SetPivot(Vector2 value) {
    Anchors changed = place;
    changed.pivot = value;
    SetPlace(changed);
}

void Rectangle::SetSize(Vector2 value) {
    SetLength(Axis::X, value.x);
    SetLength(Axis::Y, value.y);
}

void Rectangle::SetLength(Axis axis, float value) {
    Vector2 oldSize = size, oldCurrent = current;
    FitTo(axis, value);
    if (size != oldSize || current != oldCurrent) MarkLayout();
}

// Stores the length as what exceeds the span of the anchors, so that PlaceByAnchors arrives at it
// again: 600 in a parent 800 wide, with anchors 0 and 1, is kept as -200.
void Rectangle::FitTo(Axis axis, float length) {
    const Rectangle* parent = Parent();
    float span = On(axis, place.max) - On(axis, place.min);
    On(axis, size) = length - (parent ? On(axis, parent->current) * span : 0);
    SetCurrent(axis, length);
}

// Only notes the distances; ApplyInsets turns them into position and size at the next layout. Both
// are cleared here because it adds to them.
void Rectangle::SetInsets(const Insets& value) {
    place.min = {0, 0};
    place.max = {1, 1};
    size = {0, 0};
    SetPosition({});
    insets = value;
    MarkLayout();
}

void Rectangle::ApplyInsets() {
    // What hangs on one side moves away from it; what spans the parent also shrinks.
    Vector2 position = Position();
    // Insets of 10 left and 30 right with the pivot at 0.5 shift a spanning element by -10 and
    // shrink it by 40. In a parent 800 wide it then reaches from 10 to 770.
    position +=
        {insets.left * (1 - place.pivot.x) - insets.right * place.pivot.x,
         insets.bottom * (1 - place.pivot.y) - insets.top * place.pivot.y};
    auto shrink = [](float& extra, float by) { extra = (extra == UNSET ? 0 : extra) - by; };
    if (place.min.x != place.max.x) shrink(size.x, insets.left + insets.right);
    if (place.min.y != place.max.y) shrink(size.y, insets.bottom + insets.top);
    // Cleared, so that the next layout doesn't apply them a second time.
    insets = {};
    SetPosition(position);
}

// --- Layout -----------------------------------------------------------------------------------------------

void Rectangle::MarkLayout() {
    for (Rectangle* r = this; r; r = r->Parent()) {
        // An ancestor that is fully marked has marked ancestors too, so the climb can end there.
        // The element itself is no such sign: it starts out stale while its parents may be
        // settled.
        if (r->stale[0] && r->stale[1] && !r->wishKnown[0] && !r->wishKnown[1] && r != this) break;
        r->stale[0] = r->stale[1] = true;
        r->wishKnown[0] = r->wishKnown[1] = false;
    }
}

// Takes the largest of what the widgets ask for, then lets the element's own settings replace it
// where they are 0 or more. The preferred length never ends below the minimum: a width of 200 with
// a minimum of 250 gives 250 for both. The reference is to the cache, whose content changes when
// the wish is measured again.
const SizeWish& Rectangle::Wish(Axis axis) const {
    SizeWish& wish = wishes[int(axis)];
    if (wishKnown[int(axis)]) return wish;
    wish = {};
    ForEachWidget(*object, Widget::MEASURES, [&](Widget& widget) {
        SizeWish one = widget.Measure(axis);
        wish = {
            std::max(wish.minimum, one.minimum), std::max(wish.preferred, one.preferred),
            std::max(wish.flexible, one.flexible)};
    });
    float wanted = axis == Axis::X ? width : height;
    if (wanted >= 0) wish.minimum = wish.preferred = wanted;
    if (On(axis, minimum) >= 0) wish.minimum = On(axis, minimum);
    if (On(axis, flex) >= 0) wish.flexible = On(axis, flex);
    wish.preferred = std::max(wish.preferred, wish.minimum);
    wishKnown[int(axis)] = true;
    return wish;
}

void Rectangle::SetCurrent(Axis axis, float length) {
    if (On(axis, current) == length) return;
    On(axis, current) = length;
    stale[int(axis)] = true;
    if (axis == Axis::X) {
        // Texts may take more or fewer lines now.
        for (Rectangle* r = this; r && (r == this || r->wishKnown[1] || !r->stale[1]); r = r->Parent()) {
            r->wishKnown[1] = false;
            r->stale[1] = true;
        }
    }
    // The flag keeps an element from being listed twice; UpdateLayout takes it back.
    if (resized) return;
    ForEachWidget(*object, Widget::HEARS_SIZE, [&](Widget&) { resized = true; });
    if (resized) Resized().push_back(this);
}

void Rectangle::PlaceByAnchors(Axis axis, const Rectangle& parent) {
    // Comes first, since it changes the size that is read below.
    if (insets != Insets{}) ApplyInsets();
    inGroup = false;
    float low = On(axis, place.min), high = On(axis, place.max), pivot = On(axis, place.pivot);
    float room = On(axis, parent.current);
    float extra = On(axis, size);
    if (extra == UNSET) extra = low == high ? Wish(axis).preferred : 0;
    SetCurrent(axis, room * (high - low) + extra);

    // Read before the reference moves, as Position is counted from it. For anchors at 1 in a
    // parent 800 wide with its pivot at 0.5 the reference becomes 400, and a position of -20 puts
    // the object at 380.
    Vector2 position = Position();
    On(axis, reference) = room * (low + (high - low) * pivot - On(axis, parent.place.pivot));
    SetPosition(position);
}

// Needs a parent with a Rectangle. `start` runs right from the left edge, or down from the upper
// one.
void Rectangle::PutInGroup(Axis axis, float start, float length) {
    const Rectangle* parent = Parent();
    float room = On(axis, parent->current), pivot = On(axis, place.pivot);
    // Hung on the parent's upper left corner, it stays where it is when the group is switched off.
    float side = axis == Axis::X ? 0 : 1;
    On(axis, place.min) = On(axis, place.max) = side;
    On(axis, size) = length;
    SetCurrent(axis, length);
    inGroup = true;
    On(axis, reference) = room * (side - On(axis, parent->place.pivot));
    Vector2 local = object->LocalPosition().XY();
    // In a parent 300 high, both pivots at 0.5, a start of 10 and a length of 40 give 150 - 10 -
    // 20 = 120; the upper edge is then at 140, 10 below the parent's.
    On(axis, local) =
        On(axis, reference) + (axis == Axis::X ? start + length * pivot : -start - length * (1 - pivot));
    object->SetLocalPosition(local);
}

void Rectangle::FitSizes(Axis axis) {
    ForEachWidget(*object, Widget::FITS, [&](Widget& widget) { widget.FitSize(axis); });
}

void Rectangle::Lay(Axis axis) {
    if (!stale[int(axis)]) return;
    // Before the flag is cleared: a fitted length goes through SetCurrent, which sets the flag
    // again, and the children below are placed with that length anyway.
    FitSizes(axis);
    stale[int(axis)] = false;
    bool arranged = false;
    ForEachWidget(*object, Widget::ARRANGES, [&](Widget& widget) {
        widget.ArrangeChildren(axis);
        arranged = true;
    });
    for (Object* child : object->Children()) {
        Rectangle* inner = Of(*child);
        if (!inner) {
            // What shows something needs a place; an object that only holds others covers its parent.
            bool hasWidget = false;
            ForEachWidget(*child, Widget::IS_WIDGET, [&](Widget&) { hasWidget = true; });
            if (!hasWidget && child->Children().empty()) continue;
            inner = child->Add<Rectangle>();
            if (!hasWidget) inner->place = {{0, 0}, {1, 1}, {0.5f, 0.5f}};
        }
        if (!arranged || inner->isFree) inner->PlaceByAnchors(axis, *this);
        if (child->IsActive()) inner->Lay(axis);
    }
}

void Rectangle::UpdateLayout() {
    Rectangle* root = this;
    while (Rectangle* outer = root->Parent()) root = outer;
    // Who hears of a new size may change others; a few rounds settle that.
    for (int round = 0; round < 3 && (root->stale[0] || root->stale[1]); ++round) {
        root->Lay(Axis::X);
        root->Lay(Axis::Y);
        std::vector<Ref<Rectangle>>& list = Resized();
        // By index, because OnResize may resize elements and so append to the list while it is
        // walked. `resized` is cleared before the call, so that the same element can be listed
        // again.
        for (size_t n = 0; n < list.size(); ++n) {
            Rectangle* rectangle = list[n].Get();
            if (!rectangle) continue;
            rectangle->resized = false;
            ForEachWidget(*rectangle->object, Widget::HEARS_SIZE, [](Widget& widget) { widget.OnResize(); });
        }
        list.clear();
    }
}

}
