/*
 * Lets sprites be picked by tapping and hands the picked ones to the TransformWidget. A released
 * pointer goes through FindAt to Select, which changes the selected list, and ShowSelection then
 * brings the outlines and the widget into line with it. Code that changes the list has to call
 * ShowSelection afterwards. The mode decides whether the pointer moves the camera, replaces the
 * selection or adds to it.
 */
#include "src/features/debug/trials/TransformWidgetTestController.h"

#include <algorithm>
#include <climits>

#include "engine/renderers/SpriteRenderer.h"
#include "src/client/ui/widgets/InputUtils.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/core/ObjectExtensions.h"

namespace Brastel {

REGISTER_COMPONENT(TransformWidgetTestController)

namespace {

constexpr const char* OUTLINE_TAG = "Outline";
constexpr Vector2 OUTLINE_SCALE{1.2f, 1.2f};

// Outlines are clones inside the target's own tree. Left in, they would catch taps beyond the
// sprite's edge and pull down the lowest order that ShowSelection looks for.
std::vector<SpriteRenderer*> SpritesOf(const Object& target) {
    std::vector<SpriteRenderer*> renderers;
    target.CollectInTree(renderers, true);
    std::erase_if(renderers, [](SpriteRenderer* renderer) { return renderer->object->tag == OUTLINE_TAG; });
    return renderers;
}

// The polygon is in the sprite's own frame, so the point is brought there first, which takes care
// of position, turn and scale. Just the first outline is tested.
bool IsOn(const SpriteRenderer& renderer, Vector2 worldPos) {
    return MathUtils::IsPointInPolygon(
        renderer.object->ToLocal(worldPos), renderer.GetSprite()->Outlines().front());
}

Object* FindOutline(const Object& target) {
    for (Object* child : target.Children()) {
        if (child->tag == OUTLINE_TAG) return child;
    }
    return nullptr;
}

}

void TransformWidgetTestController::OnStart() {
    pointerHandlerZone->onPointerHandlerUp.Add(this, [this](PointerEvent& event) {
        if (mode != TransformWidgetTestMode::CAMERA) Select(cameraRef->ScreenToWorld(event.position));
    });
    // The places are kept by child index, so OnClickReset relies on the container keeping its
    // children and their order.
    for (const Object* target : targetContainer->Children())
        starts.push_back({target->LocalPosition(), target->LocalEuler(), target->LocalScale()});
    transformWidget->object->SetActive(false);
    ChangeMode(mode);
}

void TransformWidgetTestController::ChangeMode(TransformWidgetTestMode newMode) {
    mode = newMode;
    // The camera handler is off in the selecting modes, so that dragging a handle doesn't move the
    // view as well.
    cameraMovementHandler->SetEnabled(mode == TransformWidgetTestMode::CAMERA);
    cameraSelectedGo->SetActive(mode == TransformWidgetTestMode::CAMERA);
    selectSetSelectedGo->SetActive(mode == TransformWidgetTestMode::SELECT_SET);
    selectAddSelectedGo->SetActive(mode == TransformWidgetTestMode::SELECT_ADD);
}

void TransformWidgetTestController::OnClickReset() {
    for (size_t n = 0; n < starts.size(); ++n) {
        Object& target = *targetContainer->Children()[n];
        target.SetLocalPosition(starts[n].position);
        target.SetLocalEuler(starts[n].euler);
        target.SetLocalScale(starts[n].scale);
    }
    selected.clear();
    // Dropping the selection also hides the widget, whose recorded start values no longer fit the
    // targets put back here.
    ShowSelection();
}

// --- Selecting --------------------------------------------------------------------------------------------

// The topmost one whose outline holds the point.
Object* TransformWidgetTestController::FindAt(Vector2 worldPos) const {
    Object* found = nullptr;
    int32_t highest = INT_MIN;
    for (Object* target : targetContainer->Children()) {
        for (const SpriteRenderer* renderer : SpritesOf(*target)) {
            // Only a lower order is passed over, so among equal ones the later child wins: with
            // orders 3, 5 and 5 under the point, the last is found.
            if (renderer->Order() < highest || !IsOn(*renderer, worldPos)) continue;
            found = target;
            highest = renderer->Order();
        }
    }
    return found;
}

void TransformWidgetTestController::Select(Vector2 worldPos) {
    Object* hit = FindAt(worldPos);
    const bool isAdditive = InputUtils::IsControlDown() || mode == TransformWidgetTestMode::SELECT_ADD;
    if (!isAdditive) selected.clear();
    // erase tells how many it removed, which makes this a toggle: a target already selected is
    // taken out, another is added. When not adding, the list was just cleared, so the hit becomes
    // the sole selection. A tap on nothing leaves an additive selection as it was.
    if (hit && std::erase(selected, hit) == 0) selected.push_back(hit);
    ShowSelection();
}

void TransformWidgetTestController::ShowSelection() {
    for (Object* target : targetContainer->Children()) DisableOutline(*target);
    transformWidget->object->SetActive(!selected.empty());
    // Attach reads the first target and so can't take an empty list.
    if (selected.empty()) return;
    int32_t lowest = INT_MAX;
    for (const Object* target : selected) lowest = std::min(lowest, SpritesOf(*target).front()->Order());
    // One order below the lowest of all the selected: with 4 and 7, both outlines get 3, so
    // neither covers the other target.
    for (Object* target : selected) EnableOutline(*target, lowest - 1);
    // Attaching again works out the middle for the changed selection.
    transformWidget->Attach(selected);
}

// A larger copy of what the target shows, behind it.
void TransformWidgetTestController::EnableOutline(Object& target, int32_t order) const {
    Object* outline = FindOutline(target);
    if (!outline) {
        // Made at the first selection from the target's first child, then kept and merely switched
        // on and off.
        outline = target.Children().front()->Clone(target);
        // SpritesOf checks the tag on each renderer's own object, so the whole copied tree needs
        // it.
        SetTagRecursive(*outline, OUTLINE_TAG);
        outline->SetLocalScale(OUTLINE_SCALE);
    }
    outline->SetActive(true);
    std::vector<SpriteRenderer*> renderers;
    outline->CollectInTree(renderers, true);
    for (SpriteRenderer* renderer : renderers) {
        renderer->SetMaterial(outlineMaterial);
        renderer->SetColor(outlineColor);
        // Set each time, also on a kept outline, because the order depends on what else is
        // selected.
        renderer->SetOrder(order);
    }
}

void TransformWidgetTestController::DisableOutline(Object& target) {
    if (Object* outline = FindOutline(target)) outline->SetActive(false);
}

}
