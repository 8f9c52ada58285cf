// The body that a character wears: its skin, with what happens to it when it dies or is boosted.
#pragma once

#include "engine/renderers/CameraShake.h"
#include "engine/renderers/ParticleSystem.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class CharacterEntityView;

class Character final : public Component {
public:
    void Initialize(CharacterEntityView& view);
    void OnStart() override;

    void ResetState();
    void Die();
    void ReadyToRevive() { spriteGo->SetActive(true); }
    void StartBooster(int32_t direction);  // where it is pushed: 1 is where it faces, else -1
    void StopBooster();
    void SetNightMode(bool night);  // nothing without a night variant

    bool Dead() const { return dead; }
    bool BoosterEmitting() const { return boosterEmitting; }

private:
    DESCRIBED_PRIVATELY(Character)
    void PlaySound(const std::shared_ptr<const AudioPreset>& preset) const;
    bool IsGhost() const;

    Ref<Object> spriteGo, nightGo;  // the night variant is optional
    Ref<ParticleSystem> deathParticles, boosterParticles;
    std::shared_ptr<const AudioPreset> deathAudioPreset, boosterAudioPreset;
    ShakeSettings deathShakePreset;

    Ref<CharacterEntityView> characterEntityView;
    bool dead = false, boosterEmitting = false;
};
DESCRIBE(
    Character, spriteGo, nightGo, deathParticles, boosterParticles, deathAudioPreset, boosterAudioPreset,
    deathShakePreset)

}
