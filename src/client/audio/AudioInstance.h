// One playing of a preset, as its starter holds it.
//
//     AudioInstance humming = Audio::PlaySound(floatingZoneLoopAudioPreset);
//     humming.SetPitch(1.5f);
//     Audio::FadeOut(humming, 0.3f);
//
// Keep it as long as you like: when the sound is over, its slot serves other sounds, and this does nothing.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/object/Routine.h"
#include "engine/sound/SoundSource.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

// What plays one sound after the other. Only the audio player and the handles below reach into it.
struct AudioSlot : Tracked {
    int32_t id = 0;
    int64_t start = 0;  // counts the sounds of the player
    std::shared_ptr<const AudioPreset> preset;
    Ref<SoundSource> source;
    AudioGroup group = AudioGroup::SFX;
    float volume = 1, fadeVolume = 1;
    bool spatial = false;  // follows the parent
    Ref<Object> parent;
    RoutineHandle fade;
};

class AudioInstance {
public:
    AudioInstance() = default;  // null
    explicit AudioInstance(AudioSlot& slot) : slot(&slot), id(slot.id) {}

    explicit operator bool() const { return Slot(); }  // whether its slot is still its own
    bool IsPlaying() const;
    void Stop() const;

    int32_t Id() const { return id; }  // any number; 0 for none
    std::shared_ptr<const AudioPreset> Preset() const;

    float FadeVolume() const;
    void SetFadeVolume(float value) const;
    void SetVolume(float value) const;  // before the fade and the player's settings
    void SetPitch(float value) const;

private:
    friend class Audio;
    AudioSlot* Slot() const { return slot && slot->id == id ? slot.Get() : nullptr; }

    Ref<AudioSlot> slot;
    int32_t id = 0;
};

}
