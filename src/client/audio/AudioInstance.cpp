/*
 * Each call goes through Slot(), which is null once the slot has another id, so a handle kept too
 * long reads false, null or 0 and can't disturb the next sound.
 */
#include "src/client/audio/AudioInstance.h"

namespace Brastel {

bool AudioInstance::IsPlaying() const { return Slot() && slot->source && slot->source->IsPlaying(); }

void AudioInstance::Stop() const {
    if (Slot() && slot->source) slot->source->Stop();
}

std::shared_ptr<const AudioPreset> AudioInstance::Preset() const { return Slot() ? slot->preset : nullptr; }

float AudioInstance::FadeVolume() const { return Slot() ? slot->fadeVolume : 0; }

void AudioInstance::SetFadeVolume(float value) const {
    if (Slot()) slot->fadeVolume = value;
}

void AudioInstance::SetVolume(float value) const {
    // Heard from the player's next LateUpdate on, unlike the pitch, which goes straight to the
    // source.
    if (Slot()) slot->volume = value;
}

void AudioInstance::SetPitch(float value) const {
    if (Slot() && slot->source) slot->source->pitch = value;
}

}
