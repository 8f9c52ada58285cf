// The view of creatures: it shows blows, death, slams and charges.
#pragma once

#include "engine/renderers/TrailRenderer.h"
#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/UnitEntity.h"

namespace Brastel {

// ShowHealth, ShowSlam and ShowCharging each keep one remembered value up to date. A new effect
// that follows a change needs such a value too, set in ResetState.
class UnitEntityView final : public EntityView<UnitEntity> {
public:
    void Initialize() override;
    void ResetState() override;
    // A jump in a replay counts as a full reset, so blows and deaths that were skipped aren't
    // played.
    void ResetOnReplaySeek() override { ResetState(); }
    void Render() override;
    void ShowEditorInfo() override;
    // Follows the entity and isn't simply true, or units that don't float would start to.
    void HideEditorInfo() override { floatingAnimatePosition->SetEnabled(entity->floating); }

private:
    DESCRIBED_PRIVATELY(UnitEntityView)
    void UpdateColor() override;
    void ShowHealth();
    // Takes the value from its caller, because Render also asks for health above 0.
    void ShowVulnerable(bool value);
    void ShowSlam();
    void ShowCharging();
    void ClearEffects();
    void ShowDamage();
    void StopFlashing();

    Ref<Object> directionTransform;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<AnimController> effectAnimController;
    Ref<Object> vulnerableGo;
    Ref<AnimateScale> vulnerableAnimateScale;
    Ref<AnimatePosition> floatingAnimatePosition;
    std::shared_ptr<const AudioPreset> damageAudioPreset, deathAudioPreset, slamAudioPreset,
        chargeAudioPreset;
    Ref<ParticleSystem> deathParticles, slamParticles;
    Ref<TrailRenderer> chargeTrail;

    // As last seen
    float health = 0;
    // A counter and not a flag, so a slam that began and ended between two Renders is still
    // noticed.
    Sequence slamCounter;
    bool charging = false;
    float flashDuration = 0;  // seconds for which it is red from a hit
};
DESCRIBE(
    UnitEntityView, directionTransform, spriteRenderer, effectAnimController, vulnerableGo,
    vulnerableAnimateScale, floatingAnimatePosition, damageAudioPreset, deathAudioPreset, slamAudioPreset,
    chargeAudioPreset, deathParticles, slamParticles, chargeTrail)

}
