// The one player of sounds and music.
//
//     Audio::PlaySound(jumpAudioPreset);                       everywhere alike
//     Audio::PlaySound(bumperAudioPreset, &view.GetObject());  from where the view is, and follows it
//     Audio::PlayMusic(menuMusicAudioPreset);
//
// How loud something is follows from its preset, its fade and the volumes in the settings, anew in every
// frame. Without a player in the scene, or without a preset, nothing is heard and nothing fails.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "src/client/audio/AudioInstance.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class Audio : public Singleton<Audio> {
public:
    // `loop` holds instead of the preset's own. What the settings have silenced isn't started.
    static AudioInstance PlaySound(
        const std::shared_ptr<const AudioPreset>& preset, Object* parent = nullptr,
        float volumeMultiplier = 1, float pitchMultiplier = 1, std::optional<bool> loop = {});
    // Null when it is over and its slot plays something else.
    static AudioInstance GetSoundAudioInstance(int32_t id);

    // Changes to the preset by fading. Nothing happens when one of its clips already plays. Its volume is
    // that of `overrideGroup`, else of the preset's group; where that is 0, and without a preset, the music
    // stops.
    static AudioInstance PlayMusic(
        const std::shared_ptr<const AudioPreset>& preset, std::optional<AudioGroup> overrideGroup = {});
    static void StopMusic();
    static AudioInstance MusicAudioInstance();

    // In seconds of real time, from the fade volume as it is. Faded out, it stops.
    static RoutineHandle FadeIn(const AudioInstance& instance, float duration);
    static RoutineHandle FadeOut(const AudioInstance& instance, float duration);

    static float GetAudioInstanceVolume(const AudioInstance& instance);
    static float GetGroupVolume(AudioGroup group);

    void OnStart() override;
    void LateUpdate() override;

private:
    AudioSlot& AddSlot(SoundSource& source);
    AudioSlot& FindFreeSlot(const AudioPreset& preset);
    AudioSlot& MusicSlot();
    std::shared_ptr<SoundClip> FindClip(const std::string& address);
    Routine LoadSounds();
    Routine ChangeMusic(std::shared_ptr<const AudioPreset> preset, AudioGroup group);
    RoutineHandle StartFade(const AudioInstance& instance, float target, float duration);
    Routine Fade(AudioSlot& slot, float target, float duration);

    std::vector<std::unique_ptr<AudioSlot>> slots;
    std::unique_ptr<AudioSlot> music;
    std::string musicClip;  // the address of what plays or is about to; empty when it is to be silent
    RoutineHandle musicChange;
    int64_t startCount = 0;
    // All effects stay loaded, so that none is late.
    std::map<std::string, std::shared_ptr<SoundClip>> clips;
};
DESCRIBE(Audio)

}
