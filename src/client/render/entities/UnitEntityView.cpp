/*
 * Shows what happens to a creature by comparing the entity, at each Render, with the values last
 * seen, and playing effects where they differ. ResetState takes those values over and clears
 * running effects, so a restart isn't shown as a blow or a slam. In Render, a flash that has run
 * out ends before the colour is refreshed, and a new blow comes after both, so its red isn't
 * painted over in the same frame.
 */
#include "src/client/render/entities/UnitEntityView.h"

#include "engine/object/Runtime.h"
#include "src/shared/graphics/GameMaterials.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/graphics/LayerNames.h"

namespace Brastel {

REGISTER_COMPONENT(UnitEntityView)

void UnitEntityView::Initialize() {
    EntityView::Initialize();
    slamCounter = entity->slamCounter.Fresh();
    slamParticles->object->SetLocalPosition(Vector3(0, entity->feetOffset, 0));
    floatingAnimatePosition->SetEnabled(entity->floating);
    if (HasOwnLayer(*entity)) SetLayer(*spriteRenderer, *entity);
}

void UnitEntityView::ResetState() {
    health = entity->health;
    slamCounter.Value = entity->slamCounter.Value;
    charging = entity->charging;
    spriteRenderer->object->SetActive(true);
    ShowVulnerable(entity->vulnerable);
    // Has to follow the copy of charging, by which ClearEffects sets the trail.
    ClearEffects();
}

void UnitEntityView::ClearEffects() {
    StopFlashing();
    deathParticles->StopAndClear();
    slamParticles->StopAndClear();
    // A unit that is charging goes on drawing its trail; only the part already drawn is dropped.
    chargeTrail->SetEmitting(charging);
    chargeTrail->Clear();
}

void UnitEntityView::Render() {
    directionTransform->SetLocalScale(Mirrored(entity->direction));
    directionTransform->SetLocalAngle(entity->spriteRotation);
    spriteRenderer->object->SetActive(entity->health > 0);
    // With frames of 0.02 seconds, a flash of 0.05 goes to 0.03, 0.01 and -0.01, and ends in the
    // third Render after the blow. The first test keeps StopFlashing from running in every frame.
    if (flashDuration > 0 && (flashDuration -= GetClock().deltaTime) <= 0) StopFlashing();
    if (!entity->isStaticColor && flashDuration <= 0) UpdateColor();
    ShowHealth();
    ShowVulnerable(entity->vulnerable && entity->health > 0);
    ShowSlam();
    ShowCharging();
}

void UnitEntityView::ShowHealth() {
    // Only a loss counts. A gain in health is remembered without any effect, so that the next loss
    // is measured from it.
    bool isHurt = entity->health < health;
    health = entity->health;
    if (!isHurt) return;
    if (health != 0) {
        ShowDamage();
    } else {
        PlayHere(deathAudioPreset);
        deathParticles->Play();
    }
}

void UnitEntityView::ShowDamage() {
    PlayHere(damageAudioPreset);
    flashDuration = 0.05f;
    spriteRenderer->SetColor(Color(1, 0, 0, 1));
}

void UnitEntityView::StopFlashing() {
    flashDuration = 0;
    spriteRenderer->SetColor(entity->color);
}

void UnitEntityView::ShowVulnerable(bool value) {
    vulnerableGo->SetActive(value);
    vulnerableAnimateScale->SetEnabled(value);
}

void UnitEntityView::ShowSlam() {
    if (slamCounter.Value == entity->slamCounter.Value) return;
    // A value that differs but isn't newer is taken over without playing a slam.
    if (entity->slamCounter.Newer(slamCounter.Value)) {
        effectAnimController->PlayAnimation("Slam");
        slamParticles->Play();
        PlayHere(slamAudioPreset);
    }
    slamCounter.Value = entity->slamCounter.Value;
}

void UnitEntityView::ShowCharging() {
    if (charging == entity->charging) return;
    charging = entity->charging;
    chargeTrail->SetEmitting(charging);
    // Sounds at the start of a charge only; its end just stops the trail.
    if (charging) PlayHere(chargeAudioPreset);
}

void UnitEntityView::ShowEditorInfo() {
    entity->UpdateSprite();
    EntityView::ShowEditorInfo();
    if (!entity->ravuObject) SetLayer(*spriteRenderer, *entity);
    directionTransform->SetLocalScale(Mirrored(entity->direction));
    // Stays at its exact place while an editor shows it.
    floatingAnimatePosition->SetEnabled(false);
}

void UnitEntityView::UpdateColor() {
    // The entity's gameSprite and its renderer must exist by now, as neither is checked.
    SpriteRenderer& renderer = *entity->gameSprite->spriteRenderer;
    renderer.SetColor(entity->color);
    renderer.SetMaterial(GetMaterial(entity->blendMode));
}

}
