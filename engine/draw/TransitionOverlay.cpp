/*
 * While enabled, draws a coloured cover whenever the Painter calls onOverlay: over the camera's
 * view, or over the whole display without a camera. The cover is a box that can be shifted or a
 * surface with a hole.
 */
#include "engine/draw/TransitionOverlay.h"

#include "engine/draw/Display.h"
#include "engine/draw/Painter.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(TransitionOverlay)

namespace {
Rect ViewOf(const Ref<Camera>& camera) {
    if (camera) return camera->ViewportInPixels();
    return {0, 0, float(Display::Size().x), float(Display::Size().y)};
}
}

Vector2 TransitionOverlay::Size() const { return ViewOf(camera).Size(); }

void TransitionOverlay::OnEnable() {
    Runtime::Current().Service<Painter>().onOverlay.Add(this, [this](Painter& painter) { Draw(painter); });
}

// The handler holds a bare `this`, so it must be gone before the component is.
void TransitionOverlay::OnDisable() { Runtime::Current().Service<Painter>().onOverlay.RemoveAll(this); }

void TransitionOverlay::Draw(Painter& painter) {
    if (part == CoverPart::NONE) return;
    Rect view = ViewOf(camera);
    painter.Push();
    // Keeps a box shifted by `offset` from reaching into the views beside this one.
    painter.Clip(view);
    Color faded = color.WithAlpha(color.a * opacity);
    if (part == CoverPart::FULL) {
        painter.DrawBox({view.x + offset.x, view.y + offset.y, view.width, view.height},
                        BoxLook::Plain(faded));
    } else {
        bool round = part == CoverPart::CIRCLE;
        // A hole of 200 × 200 gets corners of radius 100, which makes it a circle; its angle
        // doesn't matter then.
        painter.DrawCover(view, view.Center(), holeSize, round ? std::max(holeSize.x, holeSize.y) * 0.5f : 0,
                          round ? 0 : holeAngle, faded);
    }
    painter.Pop();
}

}
