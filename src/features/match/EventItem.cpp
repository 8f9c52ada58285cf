/*
 * Marks an item as found and swaps its two looks; exploding does the same with particles and
 * sound.
 */
#include "src/features/match/EventItem.h"

#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(EventItem)

void EventItem::SetFound() {
    Hit = true;
    notFoundGo->SetActive(false);
    if (foundGo) foundGo->SetActive(true);
}

void EventItem::Explode() {
    SetFound();
    explosionParticles->Play();
    Audio::PlaySound(explosionAudioPreset);
}

}
