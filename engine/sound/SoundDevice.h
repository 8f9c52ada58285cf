// The device of the system, with a fixed number of voices. Only the sound room includes this.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/sound/SoundClip.h"

namespace Brastel {

class SoundStream;

class SoundDevice {
public:
    struct Settings {
        float volume = 1, pitch = 1;
        float side = 0;  // -1: from the left, 1: from the right
        bool loop = false;
    };

    SoundDevice();  // throws MissingValueError when there is none
    ~SoundDevice();

    bool IsGone() const;  // unplugged: nothing of it works any more
    int VoiceCount() const { return int(voices.size()); }

    // Starts the clip on a free voice, which there has to be; answers its number.
    int Start(std::shared_ptr<const SoundClip> clip, double time, const Settings& settings);
    void Set(int voice, const Settings& settings);
    void Stop(int voice);  // silent at once; the voice is free a few frames later
    // The voice plays on to the end of its clip, which is near, and is then free.
    void Finish(int voice);
    void Update();  // once a frame: gives the long clips more to play

private:
    struct Voice;

    bool Feed(Voice& voice);  // false: nothing is left
    void Free(Voice& voice);
    uint32_t BufferOf(const std::shared_ptr<const SoundClip>& clip);

    struct ClipBuffer {
        std::weak_ptr<const SoundClip> clip;
        uint32_t buffer;
    };

    void* device = nullptr;
    void* context = nullptr;
    std::vector<std::unique_ptr<Voice>> voices;
    std::unordered_map<const SoundClip*, ClipBuffer> buffers;
    std::vector<int16_t> decoded;
};

}
