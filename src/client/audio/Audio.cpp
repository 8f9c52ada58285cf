/*
 * Plays effects from a pool of slots that grows on demand, and music from one slot of its own.
 * PlaySound takes a slot and gives it a new id, which ends the handles of the sound before. Music
 * changes run as a routine that fades the old piece out before the next starts; `musicClip` holds
 * what is wanted, which may be ahead of what is heard. LateUpdate carries volumes, fades and the
 * places of followed objects over to the sources.
 */
#include "src/client/audio/Audio.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "src/client/local/LocalData.h"

namespace Brastel {

REGISTER_COMPONENT(Audio)

namespace {

constexpr float FADE_TIME = 0.3f;  // of music

// A level may start a sound in every step. Of so many that are alike, one more isn't heard: it takes the
// place of the oldest.
constexpr int MOST_ALIKE = 64;

// What sounds as long as something goes on is silent while time stands, as in a replay that is paused.
bool IsHeld(const AudioSlot& slot) {
    return slot.group == AudioGroup::SFX && slot.source->loop && !(GetClock().timeScale > 0);
}

// The factors multiply: a volume of 0.8, half faded, in a group at 0.5 under a master volume of 1,
// gives 0.2.
float SlotVolume(const AudioSlot& slot) {
    if (IsHeld(slot)) return 0;
    return slot.volume * slot.fadeVolume * Audio::GetGroupVolume(slot.group) *
           LocalData::Instance().settings.audio.masterVolume;
}

bool IsAudible(AudioGroup group) {
    return LocalData::Instance().settings.audio.masterVolume > 0 && Audio::GetGroupVolume(group) > 0;
}

// The preset must have at least one clip.
const std::string& AnyClip(const AudioPreset& preset) {
    return preset.clips[size_t(Random::Int(0, int32_t(preset.clips.size())))];
}

bool IsPlaying(const AudioSlot& slot) { return slot.source && slot.source->IsPlaying(); }

}

void Audio::OnStart() {
    // The sources among the children are the first slots of the pool; FindFreeSlot adds more when
    // all are busy.
    for (Object* child : object->Children()) {
        if (auto* source = child->Get<SoundSource>()) AddSlot(*source);
    }
    if (slots.empty()) Log::Error("Audio found no audio sources");

    Run(LoadSounds());
}

// One after the other, so that nobody who loads something else has to wait for all of them.
Routine Audio::LoadSounds() {
    for (const auto& preset : AudioCollection::Current().soundAudioPresets) {
        for (const std::string& address : preset->clips) {
            ContentLoadHandle<SoundClip> loading = Content::Current().Load<SoundClip>(address);
            Until loaded([loading] { return loading.IsDone(); });
            co_await loaded;
            // A clip that didn't load is left out, and FindClip then asks the content for it.
            if (loading.Result()) clips[address] = loading.Result();
        }
    }
}

// Each slot is allocated on its own, so references to it, as a running fade holds one, outlast the
// growth of the vector.
AudioSlot& Audio::AddSlot(SoundSource& source) {
    slots.push_back(std::make_unique<AudioSlot>());
    slots.back()->source = &source;
    return *slots.back();
}

// A silent slot is taken at once, so the limit on sounds alike matters only when none is free. The
// slot returned then is the oldest of that preset and may still be playing; PlaySound stops it.
AudioSlot& Audio::FindFreeSlot(const AudioPreset& preset) {
    AudioSlot* oldest = nullptr;
    int alike = 0;
    for (const auto& slot : slots) {
        if (!IsPlaying(*slot) && slot->source) return *slot;
        if (slot->preset.get() != &preset) continue;
        ++alike;
        if (!oldest || slot->start < oldest->start) oldest = slot.get();
    }
    if (alike >= MOST_ALIKE) return *oldest;
    if (slots.empty() || !slots[0]->source)
        return AddSlot(*Object::Make(*object, "Sound")->Add<SoundSource>());
    // A copy of the first slot's object brings along how its source is set up.
    return AddSlot(*slots[0]->source->object->Clone(*object)->Get<SoundSource>());
}

std::shared_ptr<SoundClip> Audio::FindClip(const std::string& address) {
    auto found = clips.find(address);
    return found == clips.end() ? Content::Current().Get<SoundClip>(address) : found->second;
}

AudioInstance Audio::PlaySound(
    const std::shared_ptr<const AudioPreset>& preset, Object* parent, float volumeMultiplier,
    float pitchMultiplier, std::optional<bool> loop) {
    if (!preset || !HasInstance()) return {};
    Audio& audio = Instance();
    AudioSlot& slot = audio.FindFreeSlot(*preset);
    // A fade left over from the slot's last sound would go on changing the volume of the new one
    // and, fading out, stop it.
    slot.fade.Stop();
    slot.id = Random::AnyInt();
    slot.start = ++audio.startCount;
    slot.preset = preset;
    slot.group = preset->group;
    slot.volume = Random::Float(preset->minVolume, preset->maxVolume) * volumeMultiplier;
    slot.fadeVolume = 1;
    // Kept apart from `parent`, which becomes null when that object goes: LateUpdate can then tell
    // a sound that lost its object from one that never had any.
    slot.spatial = parent;
    slot.parent = parent;

    SoundSource& source = *slot.source;
    source.Stop();
    source.loop = loop.value_or(preset->loop);
    source.pitch = Random::Float(preset->minPitch, preset->maxPitch) * pitchMultiplier;
    source.volume = SlotVolume(slot);
    source.spatialBlend = parent ? 1 : 0;
    if (parent) source.object->SetPosition(parent->Position().XY());
    // A silenced sound still gets its slot and a handle but doesn't play, so the slot is free for
    // the next one. Turning the volume up later doesn't start it, not even a loop.
    if (IsAudible(slot.group)) {
        source.clip = audio.FindClip(AnyClip(*preset));
        source.Play();
    }
    return AudioInstance(slot);
}

AudioInstance Audio::GetSoundAudioInstance(int32_t id) {
    if (!HasInstance()) return {};
    for (const auto& slot : Instance().slots) {
        // A slot that has never played has the id 0 and no preset; the check keeps it from being
        // found under 0.
        if (slot->preset && slot->id == id) return AudioInstance(*slot);
    }
    return {};
}

void Audio::LateUpdate() {
    for (const auto& slot : slots) {
        if (!IsPlaying(*slot)) continue;
        slot->source->volume = SlotVolume(*slot);
        if (!slot->spatial) continue;
        if (slot->parent) {
            slot->source->object->SetPosition(slot->parent->Position().XY());
        } else {
            // The object it followed is gone, so the sound ends, and its slot is free again.
            slot->source->Stop();
        }
    }
    // The music slot isn't in `slots`, so the loop above misses it.
    if (music && IsPlaying(*music)) music->source->volume = SlotVolume(*music);
}

AudioSlot& Audio::MusicSlot() {
    if (!music) {
        music = std::make_unique<AudioSlot>();
        // The id is given once and stays through all changes of music, so a handle to the music
        // also holds for the pieces that follow.
        music->id = Random::AnyInt();
        music->source = object->Add<SoundSource>();
    }
    return *music;
}

AudioInstance Audio::MusicAudioInstance() {
    return HasInstance() ? AudioInstance(Instance().MusicSlot()) : AudioInstance();
}

AudioInstance Audio::PlayMusic(
    const std::shared_ptr<const AudioPreset>& preset, std::optional<AudioGroup> overrideGroup) {
    if (!HasInstance()) return {};
    Audio& audio = Instance();
    AudioSlot& slot = audio.MusicSlot();
    // A change under way counts as music that is on, though the slot may be silent while the next
    // clip loads.
    const bool isOn = !audio.musicChange.HasEnded() || IsPlaying(slot);
    if (!preset || !IsAudible(overrideGroup.value_or(preset->group))) {
        StopMusic();
    } else if (!isOn || std::ranges::find(preset->clips, audio.musicClip) == preset->clips.end()) {
        const AudioGroup group = overrideGroup.value_or(preset->group);
        // Otherwise the earlier change would go on and start its own piece after all.
        audio.musicChange.Stop();
        audio.musicClip = AnyClip(*preset);
        if (IsPlaying(slot) && slot.preset == preset) {  // it was only about to go
            slot.group = group;
            FadeIn(MusicAudioInstance(), FADE_TIME);
        } else {
            audio.musicChange = audio.Run(audio.ChangeMusic(preset, group));
        }
    }
    return MusicAudioInstance();
}

// The preset is held by value, as the routine outlives the call that started it. Loading begins
// before the fade, so the two overlap: with a load of 0.2 seconds and a fade of 0.3, the new piece
// starts after about 0.3, not 0.5.
Routine Audio::ChangeMusic(std::shared_ptr<const AudioPreset> preset, AudioGroup group) {
    ContentLoadHandle<SoundClip> loading = Content::Current().Load<SoundClip>(musicClip);
    AudioInstance instance = MusicAudioInstance();
    if (instance.IsPlaying()) {
        RoutineHandle fade = FadeOut(instance, FADE_TIME);
        co_await fade;
    }
    Until loaded([loading] { return loading.IsDone(); });
    co_await loaded;

    AudioSlot& slot = MusicSlot();
    slot.preset = preset;
    slot.group = group;
    slot.volume = Random::Float(preset->minVolume, preset->maxVolume);
    // Starts silent, and FadeIn raises it from there.
    slot.fadeVolume = 0;
    slot.source->clip = loading.Result() ? loading.Result() : SoundClip::Missing();
    slot.source->loop = preset->loop;
    slot.source->pitch = Random::Float(preset->minPitch, preset->maxPitch);
    slot.source->volume = 0;
    slot.source->Play();
    FadeIn(instance, FADE_TIME);
}

void Audio::StopMusic() {
    // An empty address means that the music is off or already fading out; a second call doesn't
    // start that fade over.
    if (!HasInstance() || Instance().musicClip.empty()) return;
    Instance().musicChange.Stop();
    Instance().musicClip.clear();
    // A change stopped while it was still loading has nothing playing yet, so there is nothing to
    // fade.
    if (MusicAudioInstance().IsPlaying()) FadeOut(MusicAudioInstance(), FADE_TIME);
}

RoutineHandle Audio::FadeIn(const AudioInstance& instance, float duration) {
    return HasInstance() ? Instance().StartFade(instance, 1, duration) : RoutineHandle();
}

RoutineHandle Audio::FadeOut(const AudioInstance& instance, float duration) {
    return HasInstance() ? Instance().StartFade(instance, 0, duration) : RoutineHandle();
}

RoutineHandle Audio::StartFade(const AudioInstance& instance, float target, float duration) {
    AudioSlot* slot = instance.Slot();
    if (!slot) return {};
    // A slot has one fade at a time; two would write its fade volume in turns.
    slot->fade.Stop();
    slot->fade = Run(Fade(*slot, target, duration));
    return slot->fade;
}

// Goes in a straight line from the present fade volume: from 0.5 to 1 in 0.3 seconds, it is at
// 0.75 after 0.15. Unscaled time lets it go on while the game is paused. With a duration of 0 the
// target is set at once.
Routine Audio::Fade(AudioSlot& slot, float target, float duration) {
    const float start = slot.fadeVolume;
    for (float time = 0; time < duration;) {
        time += GetClock().unscaledDeltaTime;
        slot.fadeVolume = start + (target - start) * std::min(time / duration, 1.f);
        co_await NextFrame();
    }
    slot.fadeVolume = target;
    if (target == 0) slot.source->Stop();
}

float Audio::GetAudioInstanceVolume(const AudioInstance& instance) {
    return instance.Slot() ? SlotVolume(*instance.Slot()) : 0;
}

float Audio::GetGroupVolume(AudioGroup group) {
    const LocalAudioSettings& settings = LocalData::Instance().settings.audio;
    switch (group) {
        case AudioGroup::SFX:
            return settings.sfxVolume;
        case AudioGroup::GAME_MUSIC:
            return settings.gameMusicVolume;
        case AudioGroup::MENU_MUSIC:
            return settings.menuMusicVolume;
    }
    return 1;
}

}
