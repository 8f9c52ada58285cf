// What a character leaves behind as it flies: ribbons and particles that are switched together.
#pragma once

#include <vector>

#include "engine/draw/ParticleSystem.h"
#include "engine/draw/TrailRenderer.h"

namespace Brastel {

class Trail final : public Component {
public:
    void OnCreate() override;  // takes all that is below it

    void StartTrail();
    void StopTrail();  // what is there fades in its own time
    void Clear();
    bool Emitting() const { return emitting; }
    // Repeats the first burst of what is marked with ParticlePreviewBursts, for previews.
    void SetBurstPreview(bool enabled);
    // Drives another trail's parts as well; their object has to go with this one's.
    void Join(const Trail& other);

private:
    Routine RepeatBursts();

    std::vector<Ref<TrailRenderer>> trailRenderers;
    std::vector<Ref<ParticleSystem>> particleSystems, burstParticleSystems;
    bool emitting = false;
};
DESCRIBE(Trail)

}
