// Decodes a sound file piece by piece. Only the sound room includes this.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/files/Bytes.h"

namespace Brastel {

class SoundStream {
public:
    explicit SoundStream(const Bytes& file);  // which has to outlive this
    ~SoundStream();

    int Channels() const;
    int Rate() const;
    int64_t Frames() const;

    void Seek(int64_t frame);
    // Fills whole frames and answers how many samples there were. A looping one goes on from the start
    // without a gap, so it always fills everything.
    size_t Read(std::span<int16_t> samples, bool loop);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    std::vector<float> decoded;
};

}
