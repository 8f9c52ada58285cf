// Let the author choose a sound or a piece of music, and hear it first. Both list what the content has, by
// collection.
//
//     Dialogs::Get<SoundListUI>().Open([](const AudioPreset& preset) { ... });
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "src/client/audio/Audio.h"
#include "src/client/session/Assets.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

class Label;

using AudioPresetPtr = std::shared_ptr<const AudioPreset>;
using AudioGroupEntry = std::pair<std::string, AudioPresets>;  // a collection by its name

class AudioItem final : public Component, public IPoolItem<AudioPresetPtr> {
public:
    void Initialize(const AudioPresetPtr& preset) override;
    void OnClickSelect();
    void OnClickPlay();

private:
    DESCRIBED_PRIVATELY(AudioItem)

    Ref<Label> nameLabel;
    AudioPresetPtr audioPreset;
};
DESCRIBE(AudioItem, nameLabel, OnClickSelect, OnClickPlay)

class AudioCollectionItem final : public Component, public IPoolItem<AudioGroupEntry> {
public:
    void Initialize(const AudioGroupEntry& collection) override;

private:
    DESCRIBED_PRIVATELY(AudioCollectionItem)

    Ref<Label> nameLabel;
    Ref<Object> audioContainer;
    std::optional<ItemPool<AudioItem, AudioPresetPtr>> audioPool;
};
DESCRIBE(AudioCollectionItem, nameLabel, audioContainer)

class AudioListUI : public BaseUI {
public:
    using Callback = std::function<void(const AudioPreset& preset)>;

    using BaseUI::Open;
    virtual void Open(Callback newCallback);
    void Select(const AudioPresetPtr& preset);
    virtual void Play(const AudioPresetPtr& preset) = 0;

    void OnCreate() override;

protected:
    DESCRIBED_PRIVATELY(AudioListUI)
    virtual const AudioCollections& Collections() const = 0;

private:
    Ref<Object> collectionContainer;
    std::optional<ItemPool<AudioCollectionItem, AudioGroupEntry>> collectionPool;
    Callback callback;
};
DESCRIBE_DERIVED(AudioListUI, BaseUI, collectionContainer)

class SoundListUI final : public AudioListUI {
public:
    static constexpr std::string_view VIEW = "views/sound_list";

    void Play(const AudioPresetPtr& preset) override;
    void Close(std::function<void()> callback = nullptr) override;

private:
    const AudioCollections& Collections() const override;

    AudioInstance audioInstance;  // what is being heard
};
DESCRIBE_DERIVED(SoundListUI, AudioListUI)

class MusicListUI final : public AudioListUI {
public:
    static constexpr std::string_view VIEW = "views/music_list";

    using AudioListUI::Open;
    void Open(Callback newCallback) override;
    void Play(const AudioPresetPtr& preset) override;
    void Close(std::function<void()> callback = nullptr) override;  // the music is what it was before

private:
    const AudioCollections& Collections() const override;

    AudioPresetPtr prevMusicAudioPreset;  // null: it was silent
    // Music changes by fading, so what plays at the moment doesn't tell what was asked for last.
    bool hasPlayed = false;
};
DESCRIBE_DERIVED(MusicListUI, AudioListUI)

}
