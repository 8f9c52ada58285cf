// What a character leaves behind as it flies: ribbons and particles that are switched together.
#pragma once

#include <vector>

#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/TrailRenderer.h"

namespace Brastel {

class Trail final : public Component {
public:
    void OnCreate() override { TakeParts(); }
    void TakeParts();  // all that is below it; to be called again when there is more

    void StartTrail();
    void StopTrail();  // what is there fades in its own time
    void Clear();
    bool Emitting() const { return emitting; }
    // Repeats the first burst of what is marked with ParticlePreviewBursts, for previews.
    void SetBurstPreview(bool enabled);

private:
    Routine RepeatBursts();

    std::vector<Ref<TrailRenderer>> trailRenderers;
    std::vector<Ref<ParticleSystem>> particleSystems, burstParticleSystems;
    bool emitting = false;
};
DESCRIBE(Trail)

}
