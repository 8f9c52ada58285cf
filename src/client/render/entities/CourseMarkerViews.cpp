/*
 * Checkpoints switch between a lit and an unlit object, and end flags take their colours from the
 * entity and the number of laps. Both answer an activation with particles and a sound, for ghosts
 * as well. In editors the checkpoint stops floating and the flag shows an extra object.
 */
#include "src/client/render/entities/CourseMarkerViews.h"

#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(CheckpointEntityView)
REGISTER_COMPONENT(EndFlagEntityView)
REGISTER_COMPONENT(PointEntityView)

// --- Checkpoint

void CheckpointEntityView::Initialize() {
    EntityView::Initialize();
    SetFloating(true);
}

void CheckpointEntityView::ShowEditorInfo() { SetFloating(false); }
void CheckpointEntityView::HideEditorInfo() { SetFloating(true); }

void CheckpointEntityView::Activate(bool ghost, bool noSound) {
    if (!ghost) SetLit(true);
    // Outside the ghost test, so a ghost sets off the particles without lighting the checkpoint.
    activateParticleSystem->Play();
    PlayActivation(activateAudioPreset, ghost, noSound);
}

void CheckpointEntityView::Deactivate(bool ghost) {
    if (!ghost) SetLit(false);
}

void CheckpointEntityView::SetLit(bool value) {
    offGo->SetActive(!value);
    onGo->SetActive(value);
}

void CheckpointEntityView::SetFloating(bool value) {
    if (floatingAnimatePosition) floatingAnimatePosition->SetEnabled(value);
}

// --- End flag

void EndFlagEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    if (editorObject) editorObject->SetActive(true);
}

void EndFlagEntityView::HideEditorInfo() {
    if (editorObject) editorObject->SetActive(false);
}

void EndFlagEntityView::UpdateColor() {
    // Reads the game through the entity, so the entity needs its game before Initialize, which
    // already sets the colours. With 1 lap the flag has flagColor, with 3 it has lapFlagColor.
    bool isOneLap = entity->game->laps == 1;
    const Color flagColor = isOneLap ? entity->flagColor : entity->lapFlagColor;
    if (flagSpriteRenderer) flagSpriteRenderer->SetColor(flagColor);
    Halo::SetColors(*object, flagColor);
    if (borderSpriteRenderer) borderSpriteRenderer->SetColor(entity->borderColor);
    if (tertiaryColorSpriteRenderer) tertiaryColorSpriteRenderer->SetColor(entity->tertiaryColor);
}

void EndFlagEntityView::Activate(const std::shared_ptr<const AudioPreset>& preset, bool ghost, bool noSound) {
    if (activateParticleSystem) activateParticleSystem->Play();
    PlayActivation(preset, ghost, noSound);
}

}
