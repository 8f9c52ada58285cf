/*
 * Plays the preset of its object's button sound on each pointer click.
 */
#include "src/ui/audio/ButtonSound.h"

#include "src/ui/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(ButtonSound)

void ButtonSound::OnPointerClick(PointerEvent&) { Audio::PlaySound(audioPreset); }

}
