// The views of the marks of the course: checkpoints, the finish and named places.
#pragma once

#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/CourseMarkers.h"

namespace Brastel {

// Lit while it is the one at which the player revives.
class CheckpointEntityView final : public EntityView<CheckpointEntity> {
public:
    void Initialize() override;
    // Also puts out a checkpoint that was lit before the reset.
    void ResetState() override { SetLit(false); }
    void ShowEditorInfo() override;
    void HideEditorInfo() override;
    // Ghosts leave its look to the player.
    void Activate(bool ghost, bool noSound);
    // Does nothing for a ghost, since its activation lit nothing either.
    void Deactivate(bool ghost);

private:
    DESCRIBED_PRIVATELY(CheckpointEntityView)
    void SetLit(bool value);
    // Off while editor info is shown, so that it stays where it is placed, and on otherwise.
    void SetFloating(bool value);

    // SetLit shows one and hides the other. It tests neither, so both have to be set.
    Ref<Object> offGo, onGo;
    // Used without a test as well, unlike the particles of the end flag.
    Ref<ParticleSystem> activateParticleSystem;
    std::shared_ptr<const AudioPreset> activateAudioPreset;
    Ref<AnimatePosition> floatingAnimatePosition;  // optional
};
DESCRIBE(
    CheckpointEntityView, offGo, onGo, activateParticleSystem, activateAudioPreset, floatingAnimatePosition)

// All of its parts are optional.
class EndFlagEntityView final : public EntityView<EndFlagEntity> {
public:
    void ShowEditorInfo() override;
    void HideEditorInfo() override;
    // Finish and lap differ in the sound alone; the particles are the same.
    void ActivateFinish(bool ghost, bool noSound) { Activate(finishAudioPreset, ghost, noSound); }
    void ActivateLap(bool ghost, bool noSound) { Activate(lapAudioPreset, ghost, noSound); }

private:
    DESCRIBED_PRIVATELY(EndFlagEntityView)
    void UpdateColor() override;
    void Activate(const std::shared_ptr<const AudioPreset>& preset, bool ghost, bool noSound);

    // The number of laps decides the colour of the flag and its halo; the border and the tertiary
    // part keep the entity's own colours.
    Ref<SpriteRenderer> flagSpriteRenderer, borderSpriteRenderer, tertiaryColorSpriteRenderer;
    Ref<ParticleSystem> activateParticleSystem;
    std::shared_ptr<const AudioPreset> finishAudioPreset, lapAudioPreset;
    // Active from ShowEditorInfo until HideEditorInfo.
    Ref<Object> editorObject;
};
DESCRIBE(
    EndFlagEntityView, flagSpriteRenderer, borderSpriteRenderer, tertiaryColorSpriteRenderer,
    activateParticleSystem, finishAudioPreset, lapAudioPreset, editorObject)

// Seen in editors only.
class PointEntityView final : public EntityView<PointEntity> {
public:
    // Leaves out the base, which would just call UpdateColor, and that is empty for points.
    void ShowEditorInfo() override { originSprite->object->SetActive(true); }
    void HideEditorInfo() override { originSprite->object->SetActive(false); }

private:
    // Needed by both editor calls, which don't test it.
    DESCRIBED_PRIVATELY(PointEntityView)
    Ref<SpriteRenderer> originSprite;
};
DESCRIBE(PointEntityView, originSprite)

}
