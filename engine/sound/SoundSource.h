// Plays one sound at a time, everywhere alike or from a place in the world.
//
// Any number may play. The device plays the loudest of them; the others go on unheard and are taken up again
// when it has room, so `IsPlaying` means the same with a full device, a missing one and none at all.
#pragma once

#include <memory>

#include "engine/object/Object.h"
#include "engine/sound/SoundClip.h"

namespace Brastel {

class SoundSource : public Component {
public:
    // All but the clip may change while it plays; they are heard from this frame on.
    std::shared_ptr<const SoundClip> clip;
    bool loop = false;
    float volume = 1;
    float pitch = 1;  // also the speed
    // 0: everywhere alike. 1: as far and as much to one side as the object lies from the listener.
    float spatialBlend = 0;
    float fullDistance = 20, silentDistance = 70;  // falls off between them, in units of the world

    void Play();  // from the start
    void Stop();
    bool IsPlaying() const { return playing; }

    void OnDisable() override { Stop(); }

private:
    friend class SoundOutput;
    std::shared_ptr<const SoundClip> playedClip;
    double time = 0;  // seconds of the clip that are over
    bool playing = false, isNew = false;
    int voice = -1;  // of the device; -1 while it is unheard
};
DESCRIBE(SoundSource, clip, loop, volume, pitch, spatialBlend, fullDistance, silentDistance)

}
