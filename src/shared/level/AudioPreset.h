// What can be heard: a sound effect or a piece of music, with the ranges that each playing of it is drawn
// from.
//
// Components hold presets as `std::shared_ptr<const AudioPreset> jumpAudioPreset`, which templates fill by
// id: jumpAudioPreset="jump". All of them stand in content/data/audio.json.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Describe.h"

namespace Brastel {

// Each has a volume of its own in the settings.
DESCRIBED_ENUM(AudioGroup, SFX, GAME_MUSIC, MENU_MUSIC)

struct AudioPreset {
    std::string id;
    std::string collection;          // the name under which editors and levels find it; may be empty
    std::vector<std::string> clips;  // addresses of sounds, of which each playing takes one
    AudioGroup group = AudioGroup::SFX;
    bool loop = false;
    float minVolume = 1, maxVolume = 1, minPitch = 1, maxPitch = 1;
};
DESCRIBE(AudioPreset, id, collection, clips, group, loop, minVolume, maxVolume, minPitch, maxPitch)

struct AudioCollection {
    std::vector<std::shared_ptr<const AudioPreset>> soundAudioPresets, musicAudioPresets;

    static const AudioCollection& Current();  // that of the content

    // Null for an id that names no preset.
    std::shared_ptr<const AudioPreset> FindSound(std::string_view id) const;
    std::shared_ptr<const AudioPreset> FindMusic(std::string_view id) const;
};

// Reads the field of a template: the id of a sound or, where there is none, of music.
bool ParseField(std::string_view text, std::shared_ptr<const AudioPreset>& value);

}
