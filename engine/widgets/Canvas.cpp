/*
 * Fits an interface tree to the screen, draws it and finds what lies under a point. Drawing takes
 * an element before its children and these in their order, so a later one lies on top; the search
 * goes through them backwards and so meets first what was drawn last. Both leave out inactive
 * children and rows far from the area in question. The scale and size set by the layout are what
 * both work with.
 */
#include "engine/widgets/Canvas.h"

#include <algorithm>

#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/renderers/Renderer.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(Canvas)

namespace {

constexpr float TABLET_ASPECT_RATIO = 1.6f;
constexpr float TABLET_SCALE_FACTOR = 1.5f;

// What hangs over the edge of a list's row, say a badge, is drawn as long as the row is this near.
constexpr float OVERHANG = 60;

Vector2 ScreenSize() { return {float(Display::Size().x), float(Display::Size().y)}; }

// Rows far outside of their list take no time.
bool IsFarOutside(const Rectangle& area, const Rect& visible) {
    if (!area.IsInGroup()) return false;
    Rect place = area.OnScreen();
    // With a list from x = 100 to 400, a row that starts at 460 is still near and one at 461 is
    // not. A touch passes an area without size, so rows within 60 pixels of the point are
    // searched.
    return place.x > visible.x + visible.width + OVERHANG || place.x + place.width < visible.x - OVERHANG ||
           place.y > visible.y + visible.height + OVERHANG || place.y + place.height < visible.y - OVERHANG;
}

bool Clips(const Object& object) {
    bool clips = false;
    ForEachWidget(object, Widget::CLIPS, [&](Widget& widget) { clips |= widget.Clips(); });
    return clips;
}

// Particles and other things of the world that stand in the interface.
void DrawRenderers(const Object& object, Painter& painter) {
    for (const auto& component : object.Components()) {
        // Widgets had their turn in Draw(); their family bits sort them out before the
        // dynamic_cast.
        if ((component->Type().traits & Widget::FAMILY_MASK) == Widget::FAMILY) continue;
        auto* renderer = dynamic_cast<const Renderer*>(component.get());
        if (renderer && renderer->IsActiveAndEnabled()) painter.DrawRenderer(*renderer);
    }
}

void DrawTree(Object& object, Painter& painter, Rect visible) {
    const Rectangle* area = Rectangle::Of(object);
    // Without a rectangle only the object's own renderers are drawn: its children aren't visited.
    if (!area) return DrawRenderers(object, painter);
    if (IsFarOutside(*area, visible)) return;
    float alpha = 1;
    ForEachWidget(object, Widget::FADES, [&](Widget& widget) { alpha *= widget.Alpha(); });
    // Written this way round, the test also stops at NaN. It has to come before Push(), or the
    // Pop() at the end would be missed.
    if (!(alpha > 0)) return;
    painter.Push();
    painter.Transform(object.LocalMatrix());
    if (alpha != 1) painter.Fade(alpha);
    // The element's own widgets are drawn before its clip is set, so a clipping element doesn't
    // cut its own background.
    ForEachWidget(object, Widget::DRAWS, [&](Widget& widget) { widget.Draw(painter); });
    DrawRenderers(object, painter);
    ForEachWidget(object, Widget::CLIPS, [&](Widget& widget) {
        if (!widget.Clips()) return;
        Rect place = area->Local();
        Vector2 margin = widget.ClipMargin();
        painter.Clip(
            {place.x - margin.x, place.y - margin.y, place.width + 2 * margin.x,
             place.height + 2 * margin.y});
        // `visible` is this call's own copy: the change reaches the children but not the element's
        // siblings. The margin is left out, as OVERHANG already gives some room.
        visible = area->OnScreen();
    });
    for (Object* child : object.Children()) {
        if (child->IsActive()) DrawTree(*child, painter, visible);
    }
    painter.Pop();
}

bool IsTouchable(const Object& object) {
    bool touchable = false;
    ForEachWidget(object, Widget::IS_SOLID | Widget::POINTER_KINDS, [&](Widget& widget) {
        touchable |= widget.IsSolid();
        for (int kind = 0; kind < EnumCount<PointerKind>() && !touchable; ++kind) {
            touchable = widget.Takes(PointerKind(kind));
        }
    });
    return touchable;
}

Object* FindElement(Object& object, Vector2 screen) {
    const Rectangle* area = Rectangle::Of(object);
    Vector2 local;
    if (!area || IsFarOutside(*area, {screen.x, screen.y, 0, 0}) || !area->FromScreen(screen, local)) {
        return nullptr;
    }
    bool letsThrough = false, swallows = false, isInside = area->Local().Contains(local);
    ForEachWidget(object, Widget::LETS_THROUGH, [&](Widget& widget) {
        letsThrough |= widget.LetsTouchesThrough();
        swallows |= widget.SwallowsTouches();
    });
    // A child may stand out of its parent and still be touched, so a point outside ends the search
    // only where the element clips.
    if (letsThrough || (!isInside && Clips(object))) return nullptr;
    // The element itself is the answer here, even if nothing in it takes touches, so that the
    // search doesn't go on to what lies behind.
    if (swallows) return isInside ? &object : nullptr;
    std::span<Object* const> children = object.Children();
    for (size_t n = children.size(); n-- > 0;) {
        if (!children[n]->IsActive()) continue;
        if (Object* found = FindElement(*children[n], screen)) return found;
    }
    return isInside && IsTouchable(object) ? &object : nullptr;
}

}

float Canvas::ScaleFor(Vector2 screen, Vector2 referenceResolution) {
    // 1920 x 1080 gives min(1080 / 720, 1920 / 1280) = 1.5 for a reference of 1280 x 720. At 2048
    // x 1536 the ratio is 1.33, so the height counts as 1080 units and the scale is 1.42.
    const bool isTablet = screen.x / screen.y <= TABLET_ASPECT_RATIO;
    const float height = referenceResolution.y * (isTablet ? TABLET_SCALE_FACTOR : 1);
    return std::min(screen.y / height, screen.x / referenceResolution.x);
}

Object& Canvas::GetBand(Band band) {
    Object* wanted = nullptr;
    // The loop goes on after the wanted band is found: all missing bands are made in one go and in
    // the enum's order, whichever is asked for first.
    for (auto [name, entry] : ENUM_ENTRIES<Band>) {
        Object* found = object->FindChild(name);
        if (!found) {
            found = Object::Make(*object, std::string(name));
            found->Add<Rectangle>()->SetInsets({});
        }
        if (entry == band) wanted = found;
    }
    return *wanted;
}

Object& Canvas::FloorOf(const Object& element) {
    // The search starts above the element, which therefore needs a parent; for a band it gives the
    // canvas. Bands are known by their names alone, and the parsed value isn't used.
    Object* floor = element.Parent();
    Band band;
    while (floor->Parent() && !floor->Get<Canvas>() && !TryParseEnum(floor->name, band))
        floor = floor->Parent();
    return *floor;
}

void Canvas::UpdateLayout() {
    Vector2 screen = ScreenSize();
    float scale = ScaleFor(screen, referenceResolution);
    Rectangle& area = Area();
    area.SetPlace({{0, 0}, {0, 0}, {0, 0}});
    object->SetLocalPosition(Vector2());
    object->SetLocalScale(Vector2{scale, scale});
    // In units: 1920 x 1080 pixels at a scale of 1.5 are 1280 x 720. The size must be set before
    // the children are laid out in it.
    area.SetSize(screen / scale);
    area.UpdateLayout();
}

void Canvas::DrawAll(Painter& painter) const {
    DrawTree(*object, painter, {0, 0, ScreenSize().x, ScreenSize().y});
}

Object* Canvas::ElementAt(Vector2 screen) const { return FindElement(*object, screen); }

void Canvas::OnEnable() {
    Interface::Current().Add(*this);
    Runtime::Current().Service<Painter>().SetPartOfInterface(*object, true);
}

void Canvas::OnDisable() { Interface::Current().Remove(*this); }

}
