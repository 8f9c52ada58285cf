/*
 * Turns the content text "data/audio" into two lists of presets, one of sounds and one of music,
 * and finds presets in them by id. ContentAudio parses the text when it is constructed, Share
 * filters and wraps the entries, and AudioCollection::Current returns what the Runtime's service
 * holds. ParseField searches both lists for the id in a template.
 */
#include "src/shared/level/AudioPreset.h"

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

struct AudioDocument {
    std::vector<AudioPreset> soundAudioPresets, musicAudioPresets;
};
DESCRIBE(AudioDocument, soundAudioPresets, musicAudioPresets)

using PresetList = std::vector<std::shared_ptr<const AudioPreset>>;

PresetList Share(std::vector<AudioPreset> presets) {
    PresetList shared;
    for (AudioPreset& preset : presets) {
        // Left out, so a listed preset has at least one clip to pick from; its id then finds
        // nothing.
        if (preset.clips.empty()) {
            Log::Error("the sound preset \"" + preset.id + "\" has no clips");
            continue;
        }
        shared.push_back(std::make_shared<AudioPreset>(std::move(preset)));
    }
    return shared;
}

struct ContentAudio {
    AudioCollection collection;

    ContentAudio() {
        auto text = Content::Current().Get<std::string>("data/audio");
        // Without the text both lists stay empty, and lookups give null.
        if (!text) return;
        auto document = FromJson<AudioDocument>(Json::Parse(*text));
        collection.soundAudioPresets = Share(std::move(document.soundAudioPresets));
        collection.musicAudioPresets = Share(std::move(document.musicAudioPresets));
    }
};

std::shared_ptr<const AudioPreset> Find(const PresetList& presets, std::string_view id) {
    // Of two presets with the same id, the earlier one is found.
    for (const auto& preset : presets) {
        if (preset->id == id) return preset;
    }
    return nullptr;
}

}

const AudioCollection& AudioCollection::Current() {
    return Runtime::Current().Service<ContentAudio>().collection;
}

std::shared_ptr<const AudioPreset> AudioCollection::FindSound(std::string_view id) const {
    return Find(soundAudioPresets, id);
}

std::shared_ptr<const AudioPreset> AudioCollection::FindMusic(std::string_view id) const {
    return Find(musicAudioPresets, id);
}

bool ParseField(std::string_view text, std::shared_ptr<const AudioPreset>& value) {
    if (text.empty()) {
        value = nullptr;
        return true;
    }
    const AudioCollection& all = AudioCollection::Current();
    std::shared_ptr<const AudioPreset> found = all.FindSound(text);
    // A sound hides a piece of music that has the same id.
    if (!found) found = all.FindMusic(text);
    // An unknown id leaves the field as it was.
    if (found) value = found;
    return bool(found);
}

}
