// The views of the pads, zones and anchors: they show where one may go, and answer when a character uses
// them.
#pragma once

#include "engine/renderers/LineRenderer.h"
#include "src/client/render/entities/ArrowStream.h"
#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/Pads.h"

namespace Brastel {

// Direction is shown by mirroring one child object, and UpdateColor has the arrows and the
// background to paint. It declares no Activate, unlike the views of the bumper, the air pads, the
// switcher and the gravity portal.
class BoosterEntityView final : public EntityView<BoosterEntity> {
public:
    void Initialize() override;
    void ShowEditorInfo() override;
    // Turns the animation on outright and restores no earlier state, so it gives the same result
    // when no ShowEditorInfo came before it.
    void HideEditorInfo() override { animatePosition->SetEnabled(true); }

private:
    DESCRIBED_PRIVATELY(BoosterEntityView)
    void UpdateDirection() { directionTransform->SetLocalScale(Mirrored(entity->direction)); }
    // Private although it overrides: access is checked on the type through which a call is made,
    // so a call through the base still arrives here.
    void UpdateColor() override;

    // UpdateDirection mirrors this object and not the view's own, so whatever hangs outside it
    // keeps its side when the direction changes.
    Ref<Object> directionTransform;
    Ref<AnimatePosition> animatePosition;
    Ref<SpriteRenderer> arrowsSpriteRenderer, backgroundSpriteRenderer;
};
DESCRIBE(
    BoosterEntityView, directionTransform, animatePosition, arrowsSpriteRenderer, backgroundSpriteRenderer)

class BumperEntityView final : public EntityView<BumperEntity> {
public:
    // One step of a character in the air.
    static void SimulateCharacterStep(Vector2& pos, Vector2& velocity, float dt, Vector2 gravity);

    void ShowEditorInfo() override;  // and where it throws a character
    // Switches off the object that carries the line and leaves its points alone. Nothing else of
    // the bumper is touched here.
    void HideEditorInfo() override { impulseLineRenderer->object->SetActive(false); }
    void Activate(bool ghost, bool noSound);

private:
    DESCRIBED_PRIVATELY(BumperEntityView)
    void UpdateColor() override;

    Ref<AnimController> animController;
    // Shared and const: the same preset can serve many views, and none of them can change it
    // through this pointer.
    std::shared_ptr<const AudioPreset> activateAudioPreset;
    ShakeSettings activateShakePreset;
    Ref<LineRenderer> impulseLineRenderer;
    SpriteRenderers padSpriteRenderers, footSpriteRenderers, tertiaryColorSpriteRenderers;
};
DESCRIBE(
    BumperEntityView, animController, activateAudioPreset, activateShakePreset, impulseLineRenderer,
    padSpriteRenderers, footSpriteRenderers, tertiaryColorSpriteRenderers)

// A disc in the air that pulses, and bursts when a character uses it.
template <class T>
class AirPadView : public EntityView<T> {
public:
    // Calls the base by its full name, since the plain name would call this method again without
    // end.
    void ShowEditorInfo() override {
        EntityView<T>::ShowEditorInfo();
        // The disc has to hold still while an editor shows it; HideEditorInfo lets it pulse again.
        animateScale->SetEnabled(false);
    }
    void HideEditorInfo() override { animateScale->SetEnabled(true); }
    // Shows one use. A ghost still gets the animation and the particles, but starts no shake. Both
    // flags go on to PlayActivation, which has the sound preset. So Activate(true, false) bursts
    // without a shake, and Activate(false, true) bursts with one.
    void Activate(bool ghost, bool noSound) {
        animController->PlayAnimation("Activate");
        activateParticleSystem->Play();
        if (!ghost) StartShake(activateShakePreset);
        // The base depends on T, so its members aren't looked up by their plain names in this
        // template. Without "this->" the line wouldn't compile; the same goes for entity and
        // object in UpdateColor.
        this->PlayActivation(activateAudioPreset, ghost, noSound);
    }

protected:
    // Disc, halo and burst take the same colour from the entity, so a new coloured part of the
    // disc has to be added here too.
    void UpdateColor() override {
        spriteRenderer->SetColor(this->entity->color);
        Halo::SetColors(*this->object, this->entity->color);
        SetStartColor(*activateParticleSystem, this->entity->color);
    }

    // Protected and not private, because each concrete view lists these inherited fields in a
    // DESCRIBE of its own.
    Ref<AnimController> animController;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<ParticleSystem> activateParticleSystem;
    ShakeSettings activateShakePreset;
    std::shared_ptr<const AudioPreset> activateAudioPreset;
    Ref<AnimateScale> animateScale;
};

// Adds no behaviour to the disc. It gives the template a concrete type for this entity, which can
// be described under its own name.
class DasherEntityView final : public AirPadView<DasherEntity> {
    DESCRIBED_PRIVATELY(DasherEntityView)
};
// The fields named here are declared in AirPadView. A field added there has to be added to this
// list and to that of DoubleJumperEntityView.
DESCRIBE(
    DasherEntityView, animController, spriteRenderer, activateParticleSystem, activateShakePreset,
    activateAudioPreset, animateScale)

class DoubleJumperEntityView final : public AirPadView<DoubleJumperEntity> {
public:
    // Only forgets the remembered state and plays no animation.
    void ResetState() override { extended = false; }
    void Render() override;

private:
    DESCRIBED_PRIVATELY(DoubleJumperEntityView)
    bool extended = false;
};
// The flag extended is left out: it belongs to the running view and ResetState sets it back, while
// the listed fields are references and presets. The list of SwitcherEntityView leaves its own flag
// out likewise.
DESCRIBE(
    DoubleJumperEntityView, animController, spriteRenderer, activateParticleSystem, activateShakePreset,
    activateAudioPreset, animateScale)

class SwitcherEntityView final : public EntityView<SwitcherEntity> {
public:
    void Initialize() override;
    void ResetState() override { extended = false; }
    void Render() override;
    void ShowEditorInfo() override;
    void HideEditorInfo() override { animatePosition->SetEnabled(true); }
    void Activate(bool ghost, bool noSound);

private:
    DESCRIBED_PRIVATELY(SwitcherEntityView)
    void UpdateDirection() { directionTransform->SetLocalScale(Mirrored(entity->direction)); }
    void UpdateColor() override;

    Ref<AnimController> animController;
    // Mirrored alone, as in BoosterEntityView: parts outside this object don't turn with the
    // direction.
    Ref<Object> directionTransform;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<ParticleSystem> activateParticleSystem;
    std::shared_ptr<const AudioPreset> activateAudioPreset;
    Ref<AnimatePosition> animatePosition;
    bool extended = false;
};
DESCRIBE(
    SwitcherEntityView, animController, directionTransform, spriteRenderer, activateParticleSystem,
    activateAudioPreset, animatePosition)

class FanEntityView final : public EntityView<FanEntity> {
public:
    void Initialize() override;
    void ShowEditorInfo() override;
    void HideEditorInfo() override;

private:
    static constexpr float DEFAULT_PARTICLE_RATE = 10;  // a second, for each unit of the beam

    DESCRIBED_PRIVATELY(FanEntityView)
    void UpdateColor() override;
    void UpdateParticles();

    Ref<AnimateSpriteAlpha> animateSpriteAlpha;
    Ref<SpriteRenderer> lightSpriteRenderer, footSpriteRenderer, tertiaryColorSpriteRenderer;
    Ref<ParticleSystem> dustParticleSystem;
    Ref<ArrowStream> arrows;
    Ref<SpriteRenderer> areaSpriteRenderer;
};
DESCRIBE(
    FanEntityView, animateSpriteAlpha, lightSpriteRenderer, footSpriteRenderer, tertiaryColorSpriteRenderer,
    dustParticleSystem, arrows, areaSpriteRenderer)

class GravityPortalEntityView final : public EntityView<GravityPortalEntity> {
public:
    void Initialize() override;
    void ShowEditorInfo() override;
    void HideEditorInfo() override;
    void Activate(bool ghost, bool noSound);

private:
    static constexpr float DEFAULT_PARTICLE_RATE = 25;  // a second, for each unit of the field

    DESCRIBED_PRIVATELY(GravityPortalEntityView)
    void UpdateColor() override;
    void UpdateParticles();

    // This type sets no fixed number of parts, where FanEntityView has a single one of each kind.
    // Code that uses these lists has to loop over them and must cope with an empty one.
    std::vector<Ref<AnimateSpriteAlpha>> animateSpriteAlphas;
    SpriteRenderers lightSpriteRenderers, footSpriteRenderers, tertiaryColorSpriteRenderers;
    ParticleSystems dustParticleSystems, activateParticleSystems;
    Ref<SpriteRenderer> areaSpriteRenderer;
    ShakeSettings activateShakePreset;
    std::shared_ptr<const AudioPreset> activateAudioPreset;
};
DESCRIBE(
    GravityPortalEntityView, animateSpriteAlphas, lightSpriteRenderers, footSpriteRenderers,
    tertiaryColorSpriteRenderers, dustParticleSystems, activateParticleSystems, areaSpriteRenderer,
    activateShakePreset, activateAudioPreset)

class GrabberEntityView final : public EntityView<GrabberEntity> {
private:
    // The colour of one sprite is all that this view adds; showing and hiding editor info are left
    // to the base.
    DESCRIBED_PRIVATELY(GrabberEntityView)
    void UpdateColor() override { spriteRenderer->SetColor(entity->color); }

    Ref<SpriteRenderer> spriteRenderer;
};
DESCRIBE(GrabberEntityView, spriteRenderer)

class HookAnchorEntityView final : public EntityView<HookAnchorEntity> {
public:
    void Initialize() override;
    void ShowEditorInfo() override;

private:
    static constexpr int32_t BASE_RESOLUTION = 10;  // points of the circle for each unit of its radius
    // At 10 points for each unit, this is reached at a radius of 51.2. Being a float, it can bound
    // a product with the radius before that is turned into a whole number.
    static constexpr float MOST_POINTS = 512;       // whatever radius a level asks for

    DESCRIBED_PRIVATELY(HookAnchorEntityView)
    void UpdateColor() override;
    void UpdateRange();

    Ref<SpriteRenderer> centerSpriteRenderer, center2SpriteRenderer;
    Ref<LineRenderer> rangeLineRenderer;
};
DESCRIBE(HookAnchorEntityView, centerSpriteRenderer, center2SpriteRenderer, rangeLineRenderer)

// All of its look is its template.
class RevivePadEntityView final : public EntityView<RevivePadEntity> {};
// The class has no fields to list, yet it is described like the other views.
DESCRIBE(RevivePadEntityView)

}
