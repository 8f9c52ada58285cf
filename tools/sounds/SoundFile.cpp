/*
 * Carries samples to disk and back through libsndfile. Both ways go through Open, which turns a
 * failed opening into a FileError, and through one list in which the channels of each moment lie
 * side by side. An effect is mixed down to the mean of its two sides, and reading a single channel
 * gives two equal sides.
 */
#include "tools/sounds/SoundFile.h"

#include <sndfile.h>

#include <algorithm>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

SNDFILE* Open(const std::string& path, int mode, SF_INFO& info) {
    SNDFILE* file = sf_open(path.c_str(), mode, &info);
    if (!file) throw FileError(path + ": " + sf_strerror(nullptr));
    return file;
}

}

void WriteSound(const std::string& path, const Samples& samples, bool isMusic) {
    constexpr sf_count_t PART = 4096;  // the encoder has trouble with long ones
    SF_INFO info{};
    info.samplerate = SAMPLE_RATE;
    info.channels = isMusic ? 2 : 1;
    info.format = isMusic ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
    SNDFILE* file = Open(path, SFM_WRITE, info);
    double quality = 0.35;
    if (isMusic) sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof(quality));

    std::vector<float> mixed;
    for (size_t i = 0; i < samples.Count(); ++i) {
        if (!isMusic) {
            mixed.push_back((samples.left[i] + samples.right[i]) / 2);
            continue;
        }
        mixed.push_back(samples.left[i]);
        mixed.push_back(samples.right[i]);
    }
    const auto count = sf_count_t(samples.Count());
    bool written = true;
    // Positions count moments, not values, so the offset is multiplied by the channels: 10000 go
    // as 4096, 4096 and 1808. After a failed part the rest are skipped.
    for (sf_count_t at = 0; at < count; at += PART) {
        sf_count_t part = std::min(PART, count - at);
        written = written && sf_writef_float(file, mixed.data() + at * info.channels, part) == part;
    }
    // Closing stands first in the condition, so the file is released even when a part has failed.
    if (sf_close(file) != 0 || !written) throw FileError("can't write " + path);
}

Samples ReadSound(const std::string& path) {
    SF_INFO info{};
    SNDFILE* file = Open(path, SFM_READ, info);
    std::vector<float> mixed(size_t(info.frames * info.channels));
    mixed.resize(size_t(sf_read_float(file, mixed.data(), sf_count_t(mixed.size()))));
    sf_close(file);
    Samples samples;
    for (size_t i = 0; i + size_t(info.channels) <= mixed.size(); i += size_t(info.channels)) {
        samples.left.push_back(mixed[i]);
        // With one channel this is the same value as the left.
        samples.right.push_back(mixed[i + size_t(info.channels) - 1]);
    }
    return samples;
}

}
