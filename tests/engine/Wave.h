// Sound files for tests.
#pragma once

#include <string>

namespace Brastel {

// A hum in the form of a WAV file, with 8000 samples a second.
inline std::string MakeWave(double seconds) {
    const auto count = uint32_t(seconds * 8000);
    std::string wave = "RIFF";
    auto add = [&](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) wave += char(value >> 8 * i);
    };
    add(36 + count, 4);
    wave += "WAVEfmt ";
    add(16, 4);
    add(1, 2);  // plain samples
    add(1, 2);  // one channel
    add(8000, 4);
    add(8000, 4);
    add(1, 2);
    add(8, 2);
    wave += "data";
    add(count, 4);
    for (uint32_t i = 0; i < count; ++i) wave += char(i % 40 < 20 ? 100 : 156);
    return wave;
}

}
