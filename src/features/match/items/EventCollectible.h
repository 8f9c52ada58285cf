// Something of a collection event that hides in a race: a key, a pumpkin, a candy cane, a biscuit or an egg.
#pragma once

#include <memory>

#include "engine/object/Object.h"
#include "engine/renderers/ParticleSystem.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class EventCollectible final : public Component {
public:
    void Explode();   // it is collected
    void SetFound();  // it was, in an earlier race

    bool Hit = false;  // it can't be collected any more

private:
    DESCRIBED_PRIVATELY(EventCollectible)

    Ref<Object> notFoundGo, foundGo;
    Ref<ParticleSystem> explosionParticles;
    std::shared_ptr<const AudioPreset> explosionAudioPreset;
};
DESCRIBE(EventCollectible, notFoundGo, foundGo, explosionParticles, explosionAudioPreset)

}
