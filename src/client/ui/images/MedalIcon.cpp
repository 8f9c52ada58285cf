/*
 * Shows the sprite of a medal and its particles, or hides the image for NONE before any sprite is
 * looked up.
 */
#include "src/client/ui/images/MedalIcon.h"

#include "engine/content/Content.h"

namespace Brastel {

REGISTER_COMPONENT(MedalIcon)

void MedalIcon::Initialize(MedalType medalType) {
    medalImage->object->SetActive(medalType != MedalType::NONE);
    if (medalType == MedalType::NONE) return;
    medalImage->SetSprite(Content::Current().Get<Sprite>(GetSprite(medalType)));
    // Both are set each time, so that a reused icon loses its former glitter.
    authorMedalParticlesGo->SetActive(medalType == MedalType::AUTHOR);
    championMedalParticlesGo->SetActive(medalType == MedalType::CHAMPION);
}

}
