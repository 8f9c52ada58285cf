/*
 * Swaps the two looks of an item and marks it as hit; Explode adds the particles and the sound.
 */
#include "src/features/match/items/EventCollectible.h"

#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(EventCollectible)

void EventCollectible::SetFound() {
    Hit = true;
    notFoundGo->SetActive(false);
    if (foundGo) foundGo->SetActive(true);
}

void EventCollectible::Explode() {
    SetFound();
    explosionParticles->Play();
    Audio::PlaySound(explosionAudioPreset);
}

}
