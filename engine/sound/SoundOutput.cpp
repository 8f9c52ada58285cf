/*
 * Decides in each frame which sources are heard, and how. Time is kept for every playing source
 * whether it has a voice or not, so one that becomes audible later starts at the right place.
 * Update first advances the times, then replaces a lost device, works out volume and side in
 * Listen, and hands out voices in Play. A source's voice is its number in the present device, or
 * -1.
 */
#include "engine/sound/SoundOutput.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"

namespace Brastel {

namespace {

// Levels choose loudness and pitch freely: what no device could play becomes something near.
float Bounded(float value, float lowest, float highest) {
    // Anything that isn't finite, even positive infinity, becomes the lowest value.
    return std::isfinite(value) ? std::clamp(value, lowest, highest) : lowest;
}
float Pitch(const SoundSource& source) { return Bounded(source.pitch, 0.05f, 8); }

// A voice is taken over only by something clearly louder.
constexpr float BONUS_OF_THE_HEARD = 1.25f;
constexpr float INAUDIBLE = 0.0005f;

}

SoundOutput::SoundOutput() {
    // The last thing before a frame is shown, when everything has moved.
    Runtime::Current().AddPhaseWork(FramePhase::END_OF_FRAME, [this] { Update(); });
}

SoundOutput::~SoundOutput() = default;

// Only enters the source in the list; the next Update gives it a voice if it is loud enough. The
// clip is held separately, so a later change of source.clip doesn't touch what is playing.
void SoundOutput::Start(SoundSource& source) {
    source.playedClip = source.clip;
    source.time = 0;
    source.playing = source.isNew = true;
    playing.push_back(&source);
}

void SoundOutput::Stop(SoundSource& source) {
    if (source.voice >= 0) device->Stop(source.voice);
    source.voice = -1;
    source.playing = false;
    source.playedClip = nullptr;
    std::erase(playing, &source);
}

void SoundOutput::Update() {
    KeepTime(GetClock().unscaledDeltaTime);
    if (device && device->IsGone()) {
        Log::Warning("the sound device was disconnected");
        // The numbers mean nothing to the next device. With -1 the sources get new voices there
        // and go on from their present time.
        for (SoundSource* source : playing) source->voice = -1;
        device = nullptr;
    }
    if (!device && !playing.empty()) OpenDevice();
    if (!device) return;
    Listen();
    Play();
    device->Update();
}

void SoundOutput::KeepTime(float seconds) {
    std::erase_if(playing, [&](SoundSource* source) {
        // The first update leaves the time at 0, as the frame that just passed was before the
        // sound began.
        if (source->isNew) {
            source->isNew = false;
            return false;
        }
        const double length = source->playedClip->Length();
        source->time += double(seconds) * Pitch(*source);
        if (source->time < length) return false;
        if (source->loop) {
            // The surplus is kept: 2.3 seconds into a clip of 2 becomes 0.3.
            source->time = std::fmod(source->time, length);
            return false;
        }
        // The voice may be slightly behind the time kept here, so it plays out instead of being
        // cut off.
        if (source->voice >= 0) device->Finish(source->voice);
        source->voice = -1;
        source->playing = false;
        source->playedClip = nullptr;
        return true;
    });
}

void SoundOutput::OpenDevice() {
    if (GetClock().realTime < nextAttempt) return;
    try {
        device = std::make_unique<SoundDevice>();
        attemptDelay = FIRST_DELAY;
    } catch (...) {
        // The delay doubles after each failure, so only the first one in a row is logged.
        if (attemptDelay == FIRST_DELAY) Log::Warning("no sound: " + Log::CurrentException());
        nextAttempt = GetClock().realTime + attemptDelay;
        attemptDelay *= 2;
    }
}

// Finds out how loud and from where each source is heard: not at all while the program is minimised.
void SoundOutput::Listen() {
    Vector2 ears = listeners.empty() ? Vector2() : listeners.back()->object->Position().XY();
    heard.clear();
    const float loudness = Application::Current().IsPaused() ? 0 : 1;
    for (SoundSource* source : playing) {
        float volume = Bounded(source->volume, 0, 1), side = 0;
        float blend = listeners.empty() ? 0 : Bounded(source->spatialBlend, 0, 1);
        if (blend > 0) {
            Vector2 way = source->object->Position().XY() - ears;
            float distance = way.Length(), near = source->fullDistance;
            // With a full distance of 2 and a silent one of 10, a source 6 away has part 0.5 and,
            // at a blend of 1, half its volume.
            float part = Bounded((distance - near) / std::max(source->silentDistance - near, 0.001f), 0, 1);
            volume *= 1 - blend * part;
            // Within the full distance the divisor stays at near, so a source passing through the
            // ears changes sides gradually instead of jumping. The side never goes beyond 0.8.
            side = blend * 0.8f * Bounded(way.x / std::max({distance, near, 0.001f}), -1, 1);
        }
        heard.push_back({source, {loudness * volume, Pitch(*source), side, source->loop}});
    }
}

// The loudest sources get the voices; ties go to the newest.
void SoundOutput::Play() {
    // A source heard at 0.5 counts as 0.625, so a new one has to be louder than that to displace
    // it. This keeps voices from changing hands at small differences.
    auto weight = [](const Heard& one) {
        return one.source->voice >= 0 ? one.settings.volume * BONUS_OF_THE_HEARD : one.settings.volume;
    };
    // New sources are at the end of the list, so turning it round puts them first, and the stable
    // sort keeps that order among equals.
    std::ranges::reverse(heard);
    size_t room = size_t(device->VoiceCount());
    if (heard.size() > room) {
        std::ranges::stable_sort(
            heard, [&](const Heard& a, const Heard& b) { return weight(a) > weight(b); });
    }
    // Voices are given up before any are started below, so that Start finds one to take.
    for (size_t i = 0; i < heard.size(); ++i) {
        int& voice = heard[i].source->voice;
        if (voice < 0 || (i < room && heard[i].settings.volume > INAUDIBLE)) continue;
        device->Stop(voice);
        voice = -1;
    }
    heard.resize(std::min(heard.size(), room));
    for (const Heard& one : heard) {
        SoundSource& source = *one.source;
        // Inaudible sources stay in the playing list without a voice, and KeepTime carries them
        // on.
        if (one.settings.volume <= INAUDIBLE) continue;
        if (source.voice < 0) {
            source.voice = device->Start(source.playedClip, source.time, one.settings);
        } else {
            device->Set(source.voice, one.settings);
        }
    }
}

}
