/*
 * Hands a source to the sound output to start it, once Stop has ended a sound that is still
 * playing.
 */
#include "engine/sound/SoundSource.h"

#include "engine/object/Runtime.h"
#include "engine/sound/SoundOutput.h"

namespace Brastel {

REGISTER_COMPONENT(SoundSource)

void SoundSource::Play() {
    Stop();
    if (!clip || !IsActiveAndEnabled()) return;
    Runtime::Current().Service<SoundOutput>().Start(*this);
}

void SoundSource::Stop() {
    if (playing) Runtime::Current().Service<SoundOutput>().Stop(*this);
}

}
