/*
 * Lists sounds or music by collection, plays a preview on request and hands the chosen preset to
 * the callback given to Open. An item finds its list through its parents and passes its preset on
 * to Select or Play. The two lists differ in where their collections come from and in how a
 * preview ends: a sound is stopped, while music gives way to what was playing before.
 */
#include "src/features/editor/panels/AudioListUI.h"

#include <algorithm>

#include "engine/widgets/Label.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(AudioItem)
REGISTER_COMPONENT(AudioCollectionItem)
REGISTER_COMPONENT(SoundListUI)
REGISTER_COMPONENT(MusicListUI)

void AudioItem::Initialize(const AudioPresetPtr& preset) {
    audioPreset = preset;
    nameLabel->SetText(StringUtils::NicifySlug(preset->id));
}
void AudioItem::OnClickSelect() { object->GetInParents<AudioListUI>()->Select(audioPreset); }
void AudioItem::OnClickPlay() { object->GetInParents<AudioListUI>()->Play(audioPreset); }

void AudioCollectionItem::Initialize(const AudioGroupEntry& collection) {
    // Made on the first call; later calls keep the pool and only give it other presets.
    if (!audioPool) audioPool.emplace(*audioContainer);
    nameLabel->SetText(StringUtils::NicifySlug(collection.first));
    AudioPresets presets = collection.second;
    // Sorts a copy, as the collection itself is const. The order is that of the raw ids, not of
    // the labels shown.
    std::ranges::stable_sort(presets, {}, [](const AudioPresetPtr& preset) { return preset->id; });
    audioPool->Set(presets);
}

void AudioListUI::OnCreate() { collectionPool.emplace(*collectionContainer); }

void AudioListUI::Open(Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    std::vector<AudioGroupEntry> collections;
    for (const auto& [name, presets] : Collections()) collections.emplace_back(name, presets);
    std::ranges::stable_sort(collections, {}, &AudioGroupEntry::first);
    collectionPool->Set(collections);
}

void AudioListUI::Select(const AudioPresetPtr& preset) {
    if (!IsOpen()) return;
    // `preset` may refer to a member of the clicked item, so a pointer is held here that doesn't
    // depend on what closing does to the items.
    const AudioPresetPtr chosen = preset;
    // Closing first ends the preview before the callback runs.
    Close();
    callback(*chosen);
}

const AudioCollections& SoundListUI::Collections() const { return Assets::Instance().soundCollections; }

void SoundListUI::Play(const AudioPresetPtr& preset) {
    // Stops the last preview so that two sounds don't overlap.
    audioInstance.Stop();
    audioInstance = Audio::PlaySound(preset);
}

void SoundListUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    audioInstance.Stop();
}

const AudioCollections& MusicListUI::Collections() const { return Assets::Instance().musicCollections; }

void MusicListUI::Open(Callback newCallback) {
    AudioListUI::Open(std::move(newCallback));
    // Must be read before any preview, which would otherwise be taken for the former music.
    const AudioInstance music = Audio::MusicAudioInstance();
    prevMusicAudioPreset = music.IsPlaying() ? music.Preset() : nullptr;
    hasPlayed = false;
}

void MusicListUI::Play(const AudioPresetPtr& preset) {
    Audio::PlayMusic(preset, AudioGroup::GAME_MUSIC);
    hasPlayed = true;
}

void MusicListUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    // Without a preview the music is left alone. The flag is cleared as it is read, so closing
    // again doesn't restart anything.
    if (!std::exchange(hasPlayed, false)) return;
    if (prevMusicAudioPreset) {
        Audio::PlayMusic(prevMusicAudioPreset);
    } else {
        Audio::StopMusic();
    }
}

}
