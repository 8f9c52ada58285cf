/*
 * Plays clips through OpenAL on a fixed set of voices, each with one source. Short clips are put
 * into a buffer that all their voices share, while long ones are decoded piece by piece into a
 * queue that the voice owns. Start takes a voice, Set adjusts it, and Stop or Finish lets it run
 * out; Update has to be called regularly, since it alone refills the queues and frees those
 * voices.
 */
#include "engine/sound/SoundDevice.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/base/Error.h"
#include "engine/files/Folders.h"
#include "engine/sound/SoundStream.h"

namespace Brastel {

namespace {

constexpr int MAX_VOICES = 32;

// Long clips are decoded a little in every frame, to almost two seconds ahead: the music plays on while the
// game loads.
constexpr int PIECE_FRAMES = 2048, PIECES_AHEAD = 40, PIECES_IN_A_FRAME = 4;

// The library plays one channel in the middle at 0.6 of its volume, and two as they are. Both come out
// equally.
constexpr float MIDDLE_GAIN = 0.5956f;

// A wave that is cut off clicks. The library fades to a new volume within a few milliseconds, so that comes
// first.
constexpr int FRAMES_TO_SILENCE = 3;

ALenum Format(int channels) { return channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

int Read(ALuint source, ALenum what) {
    ALint value = 0;
    alGetSourcei(source, what, &value);
    return value;
}

}

struct SoundDevice::Voice {
    ALuint source = 0;
    std::shared_ptr<const SoundClip> clip;  // null: free
    bool loop = false, finishing = false;
    int framesToSilence = 0;  // 0: it isn't being stopped

    // Only for long clips
    std::unique_ptr<SoundStream> stream;
    // All buffers the voice owns, and those of them that aren't queued at present. They are made
    // for its first long clip and kept for later ones.
    std::vector<ALuint> pieces, freePieces;
};

SoundDevice::SoundDevice() {
    // The library reads it when it is first used.
    setenv("ALSOFT_CONF", (Folders::Content() + "/sound_library.txt").c_str(), 0);
    // The last argument above is 0, so a value that the environment already has is kept.
    ALCdevice* opened = alcOpenDevice(nullptr);
    if (!opened) throw MissingValueError("there is no sound device");
    device = opened;
    // Sides are given by loudness alone, which is right for speakers and headphones.
    // Many sounds at once get quieter together instead of being clipped.
    const ALCint options[] = {ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    context = alcCreateContext(opened, options);
    if (!context || !alcMakeContextCurrent(static_cast<ALCcontext*>(context))) {
        if (context) alcDestroyContext(static_cast<ALCcontext*>(context));
        alcCloseDevice(opened);
        throw MissingValueError("the sound device can't be used");
    }
    // OpenAL does not weaken sounds by distance here; the volume in Settings is expected to
    // contain that already.
    alDistanceModel(AL_NONE);
    // One channel in the middle comes out at 0.5956 / 0.5956 = 1. Set multiplies the volume of two
    // channels by MIDDLE_GAIN, which this cancels as well.
    alListenerf(AL_GAIN, 1 / MIDDLE_GAIN);
    // The device may offer fewer sources than wanted. The first failure ends the loop, and
    // VoiceCount tells how many there are.
    for (int i = 0; i < MAX_VOICES; ++i) {
        ALuint source = 0;
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) break;
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        voices.push_back(std::make_unique<Voice>());
        voices.back()->source = source;
    }
}

// The order matters: a buffer can't be deleted while a source uses it, so the voices let go first,
// and the context has to live until all sources and buffers are gone.
SoundDevice::~SoundDevice() {
    for (int i = 0; i < VoiceCount(); ++i) {
        Free(*voices[i]);
        alDeleteSources(1, &voices[i]->source);
        alDeleteBuffers(ALsizei(voices[i]->pieces.size()), voices[i]->pieces.data());
    }
    for (const auto& [clip, entry] : buffers) alDeleteBuffers(1, &entry.buffer);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(static_cast<ALCcontext*>(context));
    alcCloseDevice(static_cast<ALCdevice*>(device));
}

bool SoundDevice::IsGone() const {
    ALCint connected = 1;
    alcGetIntegerv(static_cast<ALCdevice*>(device), ALC_CONNECTED, 1, &connected);
    return !connected;
}

int SoundDevice::Start(std::shared_ptr<const SoundClip> clip, double time, const Settings& settings) {
    // A free voice is taken first, then one that is fading out, then one that is finishing.
    // Without any of these there is nothing to take, so the caller must not keep more voices busy
    // than there are.
    auto free = std::ranges::find_if(voices, [](const auto& voice) { return !voice->clip; });
    // Ends make way.
    if (free == voices.end()) {
        free = std::ranges::find_if(voices, [](const auto& voice) { return voice->framesToSilence > 0; });
        if (free == voices.end()) {
            free = std::ranges::find_if(voices, [](const auto& voice) { return voice->finishing; });
        }
        Free(**free);
    }
    Voice& voice = **free;
    voice.clip = std::move(clip);
    const int number = int(free - voices.begin());
    if (voice.clip->file.empty()) {
        alSourcei(voice.source, AL_BUFFER, ALint(BufferOf(voice.clip)));
        Set(number, settings);
        alSourcef(voice.source, AL_SEC_OFFSET, float(time));
        alSourcePlay(voice.source);
    } else {
        if (voice.pieces.empty()) {
            voice.pieces.resize(PIECES_AHEAD);
            alGenBuffers(PIECES_AHEAD, voice.pieces.data());
        }
        // Free has detached everything from the source, so all pieces can be filled again.
        voice.freePieces = voice.pieces;
        voice.stream = std::make_unique<SoundStream>(voice.clip->file);
        if (time > 0) voice.stream->Seek(int64_t(time * voice.clip->rate));
        // Set comes after the stream is made, because it lets OpenAL loop only where there is no
        // stream, and before Feed, which needs the loop flag and starts the playing.
        Set(number, settings);
        Feed(voice);
    }
    return number;
}

void SoundDevice::Set(int number, const Settings& settings) {
    Voice& voice = *voices[number];
    voice.loop = settings.loop;
    alSourcef(
        voice.source, AL_GAIN, voice.clip->channels == 1 ? settings.volume : settings.volume * MIDDLE_GAIN);
    alSourcef(voice.source, AL_PITCH, settings.pitch);
    // Places the sound on a half circle of radius 1 in front of the listener: a side of 0.6 gives
    // a depth of -0.8. The side has to lie within -1 and 1, or the root is not a number.
    alSource3f(voice.source, AL_POSITION, settings.side, 0, -std::sqrt(1 - settings.side * settings.side));
    // Streams repeat by themselves.
    alSourcei(voice.source, AL_LOOPING, settings.loop && !voice.stream);
}

void SoundDevice::Stop(int number) {
    Voice& voice = *voices[number];
    // A second call must not start the count anew, or the voice would stay taken for longer.
    if (!voice.clip || voice.framesToSilence > 0) return;
    alSourcef(voice.source, AL_GAIN, 0);
    voice.framesToSilence = FRAMES_TO_SILENCE;
}

void SoundDevice::Free(Voice& voice) {
    alSourceStop(voice.source);
    // This has to happen before the clip is released, since BufferOf deletes the buffers of clips
    // that nobody holds any more.
    alSourcei(voice.source, AL_BUFFER, 0);  // lets go of pieces, too
    voice.stream = nullptr;
    voice.clip = nullptr;
    voice.finishing = false;
    voice.framesToSilence = 0;
}

// Without the loop flag, Feed reads a stream only to its end, and a short clip stops after its
// present round. Update frees the voice once the source has stopped.
void SoundDevice::Finish(int number) {
    Voice& voice = *voices[number];
    voice.finishing = true;
    voice.loop = false;
    if (!voice.stream) alSourcei(voice.source, AL_LOOPING, AL_FALSE);
}

void SoundDevice::Update() {
    for (int i = 0; i < VoiceCount(); ++i) {
        Voice& voice = *voices[i];
        if (!voice.clip) continue;
        bool hasMore = voice.stream && Feed(voice);
        if (voice.framesToSilence > 0) {
            // A voice stopped with a count of 3 is freed in the third update. Until then a long
            // clip is still fed, so that its fade has something to play.
            if (--voice.framesToSilence == 0) Free(voice);
        } else if (voice.finishing && !hasMore && Read(voice.source, AL_SOURCE_STATE) == AL_STOPPED) {
            Free(voice);
        }
    }
}

bool SoundDevice::Feed(Voice& voice) {
    // Pieces that were played go back to the free ones before new ones are filled.
    for (int done = Read(voice.source, AL_BUFFERS_PROCESSED); done > 0; --done) {
        ALuint piece = 0;
        alSourceUnqueueBuffers(voice.source, 1, &piece);
        voice.freePieces.push_back(piece);
    }
    const int channels = voice.clip->channels;
    size_t count = 1;
    // One call decodes at most 4 * 2048 = 8192 frames, about 0.19 seconds at 44100 a second. That
    // is more than a frame usually takes, so the queue grows towards its 40 pieces.
    for (int i = 0; i < PIECES_IN_A_FRAME && count > 0 && !voice.freePieces.empty(); ++i) {
        decoded.resize(size_t(PIECE_FRAMES * channels));
        count = voice.stream->Read(decoded, voice.loop);
        if (count == 0) break;
        ALuint piece = voice.freePieces.back();
        voice.freePieces.pop_back();
        alBufferData(
            piece, Format(channels), decoded.data(), ALsizei(count * sizeof(int16_t)), voice.clip->rate);
        alSourceQueueBuffers(voice.source, 1, &piece);
    }
    // Also after a frame so long that everything was played meanwhile.
    if (Read(voice.source, AL_BUFFERS_QUEUED) > 0 && Read(voice.source, AL_SOURCE_STATE) != AL_PLAYING) {
        alSourcePlay(voice.source);
    }
    // Only a read that gave nothing counts as the end. With no free piece nothing is read, count
    // stays 1, and the answer is true.
    return count > 0;
}

uint32_t SoundDevice::BufferOf(const std::shared_ptr<const SoundClip>& clip) {
    auto found = buffers.find(clip.get());
    // The key is a bare address, which a new clip may get after an old one is gone. The weak
    // pointer shows whether the buffer really belongs to this clip.
    if (found != buffers.end() && found->second.clip.lock() == clip) return found->second.buffer;

    // Before a new buffer is made, those of vanished clips are deleted. A playing voice holds its
    // clip, so its buffer is never among them.
    std::erase_if(buffers, [](const auto& entry) {
        if (!entry.second.clip.expired()) return false;
        alDeleteBuffers(1, &entry.second.buffer);
        return true;
    });
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(
        buffer, Format(clip->channels), clip->samples.data(), ALsizei(clip->samples.size() * sizeof(int16_t)),
        clip->rate);
    buffers[clip.get()] = {clip, buffer};
    return buffer;
}

}
