/*
 * Keeps the sprites, animations, sounds and lights of buttons and doors in step with their
 * entities, and shows triggers and links in editors. Render of a button or door compares a
 * remembered value with the entity's and acts only on a difference, so nobody has to report a
 * change. ResetState takes the entity's value over silently; without it, a jump in time would be
 * played as if it had just happened.
 */
#include "src/client/render/entities/SwitchViews.h"

#include <algorithm>

#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(ButtonEntityView)
REGISTER_COMPONENT(DoorEntityView)
REGISTER_COMPONENT(TriggerEntityView)

// --- Button

void ButtonEntityView::ShowSprite() {
    // Only the inactive look tells whether the button bounces; once activated, both kinds share
    // one sprite.
    const auto& inactive = entity->bounce ? inactiveSprite : inactiveNoJumpSprite;
    spriteRenderer->SetSprite(entity->activated ? activeSprite : inactive);
}

void ButtonEntityView::ResetState() {
    activated = entity->activated;
    ShowSprite();
}

void ButtonEntityView::Render() {
    if (activated == entity->activated) return;
    activated = entity->activated;
    ShowSprite();
    // Going back to inactive changes the sprite only, without animation or sound.
    if (!activated) return;
    animController->PlayAnimation("Activate");
    PlayHere(activationAudioPreset);
}

void ButtonEntityView::ShowEditorInfo() {
    ShowSprite();
    Vector2 own = entity->object->Position().XY();
    std::vector<Vector2> points;
    for (int32_t id : *entity->linkedObjectIds) {
        const Entity* linked = entity->game->GetEntityWithId(id);
        // The line goes out to each entity and comes back, so one line can draw a star: links A
        // and B give own, A, own, own, B, own. Ids without an entity are skipped.
        if (linked) points.insert(points.end(), {own, linked->object->Position().XY(), own});
    }
    linkLineRenderer->object->SetActive(true);
    linkLineRenderer->SetPoints(points);
}

// --- Door

void DoorEntityView::Initialize() {
    EntityView::Initialize();
    UpdateLights();
}

void DoorEntityView::ResetState() {
    activationCount = entity->activationCount;
    // Without the first test, a door with a total of 0 would be set open at 0 activations.
    const bool isOpen = activationCount > 0 && activationCount == entity->totalActivationCount;
    animController->SetAnimationFinalState(isOpen ? "Activate" : "Deactivate");
    UpdateLights();
}

void DoorEntityView::Render() {
    if (activationCount == entity->activationCount) return;
    activationCount = entity->activationCount;
    UpdateLights();
    bool isOpen = activationCount == entity->totalActivationCount;
    if (isOpen) {
        animController->PlayAnimation("Activate");
        PlayHere(activationAudioPreset);
    } else if (animController->LastAnimation() == "Activate") {
        // Closes only after an opening. Going from 1 to 2 activations of 3 changes the lights and
        // nothing else.
        animController->PlayAnimation("Deactivate");
        PlayHere(deactivationAudioPreset);
    }
}

void DoorEntityView::UpdateLights() {
    int32_t total = entity->totalActivationCount;
    // The clamp also turns a negative total into 0, which would become a huge number as size_t.
    auto count = size_t(std::clamp(total, 0, MOST_LIGHTS));
    if (lightSpriteRenderers.size() != count) {
        for (const auto& light : lightSpriteRenderers) light->object->Destroy();
        lightSpriteRenderers.clear();
        while (lightSpriteRenderers.size() < count) {
            // Clones hang under the template's own parent, so their local positions count from the
            // same origin.
            Object* light = lightTemplateGo->object->Clone(*lightTemplateGo->object->Parent());
            lightSpriteRenderers.push_back(light->Get<SpriteRenderer>());
            lightSpriteRenderers.back()->SetSortingLayer(spriteRendererSortingReference->GetSortingLayer());
        }
    }
    // With more activations than lights, each light stands for several.
    float step = entity->size * LIGHT_HEIGHT / float(std::max(count, size_t(1)));
    for (size_t n = 0; n < count; ++n) {
        SpriteRenderer& light = *lightSpriteRenderers[n];
        bool isClosed = entity->activationCount < total;
        light.object->SetActive(isClosed);
        if (!isClosed) continue;
        // Centred on the door: with size 10 and 3 lights the step is about 2.67, and they lie at
        // -2.67, 0 and 2.67.
        light.object->SetLocalPosition(Vector2(0, step * (float(n) - float(count - 1) * 0.5f)));
        // With a total of 100, 50 lights and 3 activations, n * 100 < 150 holds for n = 0 and 1,
        // so two are on. The products are made in 64 bits, as a large total would overflow 32.
        bool isOn = int64_t(n) * total < int64_t(entity->activationCount) * int64_t(count);
        light.SetSprite(isOn ? lightActiveSprite : lightInactiveSprite);
    }
}

// --- Trigger

void TriggerEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    areaSpriteRenderer->object->SetActive(true);
}

}
