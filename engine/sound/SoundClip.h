// A recorded sound, ready to be played by any number of sources.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/files/Bytes.h"

namespace Brastel {

class SoundClip {
public:
    // From a sound file of any usual kind; an InvalidDataError when it is none. On any thread.
    static std::shared_ptr<SoundClip> Read(Bytes file, std::string name);
    // What is heard in place of a sound that the content lacks.
    static std::shared_ptr<SoundClip> Missing();

    const std::string& Name() const { return name; }
    double Length() const { return double(frames) / rate; }  // seconds
    int Channels() const { return channels; }                // one: can be placed in space

private:
    friend class SoundDevice;

    std::string name;
    int channels = 1, rate = 44100;
    int64_t frames = 0;
    std::vector<int16_t> samples;  // all of a short one
    Bytes file;                    // of a long one, which is decoded while it plays
};

}
