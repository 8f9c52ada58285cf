/*
 * Decodes a sound that lies in memory, through callbacks by which libsndfile reads the bytes like
 * a file. The constructor opens and checks it; from then on Read continues wherever the last Read
 * or Seek left off, first into `decoded` as floats and then into 16-bit samples.
 */
#include "engine/sound/SoundStream.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string>

#include "engine/base/Error.h"

namespace Brastel {

struct SoundStream::Parts {
    const Bytes& file;
    int64_t position = 0;
    SF_INFO info{};
    SNDFILE* sound = nullptr;

    explicit Parts(const Bytes& file) : file(file) {}
    ~Parts() { sf_close(sound); }

    static Parts& Of(void* user) { return *static_cast<Parts*>(user); }
    static sf_count_t Length(void* user) { return sf_count_t(Of(user).file.size()); }
    static sf_count_t Tell(void* user) { return Of(user).position; }

    // Clamping keeps `position` between 0 and the size, which Read relies on for its pointer and
    // for what is left.
    static sf_count_t Seek(sf_count_t offset, int from, void* user) {
        Parts& parts = Of(user);
        int64_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? parts.position : Length(user);
        parts.position = std::clamp<int64_t>(start + offset, 0, Length(user));
        return parts.position;
    }

    static sf_count_t Read(void* target, sf_count_t count, void* user) {
        Parts& parts = Of(user);
        count = std::min(count, Length(user) - parts.position);
        if (count <= 0) return 0;
        std::memcpy(target, parts.file.data() + parts.position, size_t(count));
        parts.position += count;
        return count;
    }
};

SoundStream::SoundStream(const Bytes& file) : parts(std::make_unique<Parts>(file)) {
    SF_VIRTUAL_IO access{Parts::Length, Parts::Seek, Parts::Read, nullptr, Parts::Tell};
    // libsndfile keeps `parts.get()` and hands it to the callbacks, so Parts lives on the heap,
    // where its address stays. It closes the sound also when the check below throws.
    parts->sound = sf_open_virtual(&access, SFM_READ, &parts->info, parts.get());
    if (!parts->sound) throw InvalidDataError(std::string("not a sound file: ") + sf_strerror(nullptr));
    const SF_INFO& info = parts->info;
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1000 || info.frames < 1) {
        throw InvalidDataError("a sound has one or two channels and is not empty");
    }
}

SoundStream::~SoundStream() = default;

int SoundStream::Channels() const { return parts->info.channels; }
int SoundStream::Rate() const { return parts->info.samplerate; }
int64_t SoundStream::Frames() const { return parts->info.frames; }

void SoundStream::Seek(int64_t frame) {
    // A frame behind the end becomes the last one; the constructor made sure that there is one.
    sf_seek(parts->sound, std::clamp<int64_t>(frame, 0, parts->info.frames - 1), SEEK_SET);
}

size_t SoundStream::Read(std::span<int16_t> samples, bool loop) {
    decoded.resize(samples.size());
    size_t count = 0;
    bool restarted = false;
    // Two empty reads in a row end this: a looping file that gives nothing even from its start
    // would otherwise keep it here forever.
    while (count < samples.size()) {
        auto read = sf_read_float(parts->sound, decoded.data() + count, sf_count_t(samples.size() - count));
        if (read > 0) {
            count += size_t(read);
            restarted = false;
        } else if (loop && !restarted) {
            restarted = true;
            Seek(0);
        } else {
            break;
        }
    }
    for (size_t i = 0; i < count; ++i) {
        // Clamped before the cast, so that a loud sample of 1.2 becomes 32767 and doesn't wrap to
        // a negative.
        samples[i] = int16_t(std::lrint(std::clamp(decoded[i], -1.f, 1.f) * 32767));
    }
    return count;
}

}
