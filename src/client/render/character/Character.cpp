/*
 * Switches the sprite, particles and sounds of a skin when its character dies, is revived or is
 * boosted. The view calls Initialize and then ResetState on a freshly loaded skin, and later asks
 * the two flags for what is already showing. Whether sounds are heard, and from where, is read
 * from that view.
 */
#include "src/client/render/character/Character.h"

#include "src/client/audio/Audio.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/render/character/SoftBody.h"
#include "src/shared/core/TimeUtils.h"

namespace Brastel {

REGISTER_COMPONENT(Character)

void Character::Initialize(CharacterEntityView& view) {
    characterEntityView = &view;
    SetNightMode(TimeUtils::IsNight());
}

void Character::OnStart() {
    // Without such a parent, the view given to Initialize stays.
    if (auto* view = object->GetInParents<CharacterEntityView>()) characterEntityView = view;
}

void Character::ResetState() {
    // The flag falls together with the particles below; if it stayed set, the view would take the
    // booster for running and not start it again.
    dead = boosterEmitting = false;
    spriteGo->SetActive(true);
    if (auto* soft = Get<SoftBody>()) soft->ResetState();
    deathParticles->StopAndClear();
    boosterParticles->StopAndClear();
}

void Character::Die() {
    dead = true;
    spriteGo->SetActive(false);
    deathParticles->Play();
    // Particles already in the air may run out, unlike in ResetState, which clears them.
    StopBooster();
    PlaySound(deathAudioPreset);
    if (!IsGhost()) StartShake(deathShakePreset);
}

void Character::StartBooster(int32_t direction) {
    boosterEmitting = true;
    boosterParticles->Play();
    // A scale of -1 mirrors the particles, so they point the other way.
    boosterParticles->object->SetLocalScale(Vector3(float(direction), 1, 1));
    PlaySound(boosterAudioPreset);
}

void Character::StopBooster() {
    boosterEmitting = false;
    boosterParticles->StopEmitting();
}

void Character::SetNightMode(bool night) {
    if (nightGo) nightGo->SetActive(night);
}

// A ghost is heard from where it is.
void Character::PlaySound(const std::shared_ptr<const AudioPreset>& preset) const {
    if (characterEntityView && characterEntityView->NoSound()) return;
    Audio::PlaySound(preset, IsGhost() ? object : nullptr);
}

bool Character::IsGhost() const { return characterEntityView && characterEntityView->Ghost(); }

}
