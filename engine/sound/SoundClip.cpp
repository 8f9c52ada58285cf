#include "engine/sound/SoundClip.h"

#include <cmath>

#include "engine/content/AssetKind.h"
#include "engine/content/ContentIndex.h"
#include "engine/files/Files.h"
#include "engine/sound/SoundStream.h"

namespace Brastel {

namespace {
// Longer ones would fill the memory.
constexpr double LONGEST_DECODED = 8;  // seconds

FinishAsset ReadSound(const ContentEntry& entry) {
    std::shared_ptr<SoundClip> clip = SoundClip::Read(Files::Read(entry.Path()), entry.address);
    return [clip](Content&) { return clip; };
}

const bool IS_CONTENT = AssetKind::Add(
    {"sound", AssetKind::PointersTo<SoundClip>(), ReadSound,
     [](const std::string&) -> std::shared_ptr<void> { return SoundClip::Missing(); }});
}

std::shared_ptr<SoundClip> SoundClip::Read(Bytes file, std::string name) {
    SoundStream stream(file);
    auto clip = std::make_shared<SoundClip>();
    clip->name = std::move(name);
    clip->channels = stream.Channels();
    clip->rate = stream.Rate();
    clip->frames = stream.Frames();
    if (clip->Length() > LONGEST_DECODED) {
        clip->file = std::move(file);
    } else {
        clip->samples.resize(size_t(clip->frames * clip->channels));
        // The stream may give fewer samples than it announced; the rest is cut off and the frame
        // count, and with it Length, follows what was really read.
        clip->samples.resize(stream.Read(clip->samples, false));
        clip->frames = int64_t(clip->samples.size()) / clip->channels;
    }
    return clip;
}

std::shared_ptr<SoundClip> SoundClip::Missing() {
    auto clip = std::make_shared<SoundClip>();
    clip->name = "missing";
    clip->frames = clip->rate / 5;
    // At 44100 frames a second this is 8820 frames, a fifth of a second, of a tone of about 210 Hz
    // that fades evenly to silence.
    for (int i = 0; i < clip->frames; ++i) {
        float fade = 1 - float(i) / float(clip->frames);
        clip->samples.push_back(int16_t(5000 * fade * std::sin(float(i) * 0.03f)));
    }
    return clip;
}

}
