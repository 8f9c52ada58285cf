// What the views of all kinds of entities share.
//
// A view learns about events by comparing its entity with what it saw in the last frame: ghosts, replays and
// games that skip steps then show the same as live play. It adopts values silently in ResetState. What a
// character sets off comes from the character's view instead, through Activate.
#pragma once

#include "engine/renderers/CameraShake.h"
#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/SpriteRenderer.h"
#include "src/client/animation/AnimController.h"
#include "src/client/animation/FreeMotions.h"
#include "src/client/audio/Audio.h"
#include "src/shared/game/IEntityView.h"
#include "src/shared/game/entities/Entity.h"
#include "src/shared/graphics/Halo.h"

namespace Brastel {

// Overrides call the base first.
template <class T>
class EntityView : public IEntityView {
public:
    Entity* GetEntity() const override { return entity.Get(); }
    void Initialize() override {
        entity = object->Get<T>();
        UpdateColor();
    }
    void InitializeRavuProperties(RavuObjectUpdate update) override {
        // A game without a display never initializes its views.
        if (entity && HasAny(update, RavuObjectUpdate::COLOR)) UpdateColor();
    }
    void ShowEditorInfo() override { UpdateColor(); }

protected:
    virtual void UpdateColor() {}  // takes over the entity's colours

    // Of something that a character sets off. A ghost is heard from where it is.
    void PlayActivation(const std::shared_ptr<const AudioPreset>& preset, bool ghost, bool noSound) const {
        if (!noSound) Audio::PlaySound(preset, ghost ? object : nullptr);
    }
    void PlayHere(const std::shared_ptr<const AudioPreset>& preset) const {
        Audio::PlaySound(preset, object);
    }

    Ref<T> entity;
};

using SpriteRenderers = std::vector<Ref<SpriteRenderer>>;
using ParticleSystems = std::vector<Ref<ParticleSystem>>;

// Makes them look still, or lively again.
template <class T>
void SetAllEnabled(const std::vector<Ref<T>>& components, bool value) {
    for (const Ref<T>& component : components) component->SetEnabled(value);
}
inline void SetColors(const SpriteRenderers& renderers, Color color) {
    for (const Ref<SpriteRenderer>& renderer : renderers) renderer->SetColor(color);
}
// Of the particles to come.
inline void SetStartColor(ParticleSystem& particles, Color color) {
    particles.startColor = particles.startColor2 = color;
}
inline Vector3 Mirrored(int32_t direction) { return {float(direction), 1, 1}; }

}
