/*
 * Clicks sound alike everywhere, as no parent is passed.
 */
#include "src/client/audio/ButtonSound.h"

#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(ButtonSound)

void ButtonSound::OnPointerClick(PointerEvent&) { Audio::PlaySound(audioPreset); }

}
