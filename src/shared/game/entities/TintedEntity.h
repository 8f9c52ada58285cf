// An entity with one colour that scripts may change.
#pragma once

#include "engine/base/Color.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/EntityKind.h"

namespace Brastel {

struct TintState : EntityState {
    Color color = Color::White();
    bool isStaticColor = false;
};

// Record must derive from TintState, and each state passed in must really be a Record, because the
// casts are unchecked.
template <class Record>
class TintedEntity : public EntityKind<Record>, public IColorableEntity {
public:
    void Initialize(Game& game) override {
        Entity::Initialize(game);
        // Whatever colour is set by now becomes the one that ResetState returns to, so tile data
        // must be loaded before.
        initialColor = color;
    }
    void ResetState() override {
        Entity::ResetState();
        color = initialColor;
    }
    void SaveState(EntityState& state) const override {
        Entity::SaveState(state);
        TintState& tint = static_cast<Record&>(state);
        // With a static colour the record keeps the colour it already had.
        if (!isStaticColor) tint.color = color;
        tint.isStaticColor = isStaticColor;
    }
    void LoadState(const EntityState& state) override {
        Entity::LoadState(state);
        if (!isStaticColor) color = static_cast<const Record&>(state).color;
    }
    void Interpolate(const EntityState& state, float t) override {
        Entity::Interpolate(state, t);
        if (isStaticColor) return;
        Color target = static_cast<const Record&>(state).color;
        // Starts from the present colour, so repeated calls move on from the last result. A
        // channel going from 0.2 to 0.6 becomes 0.4 at t 0.5, and stops at 0.6 for t 1.5.
        color = Lerp(color, target, MathUtils::Clamp(t, 0.0f, 1.0f));
    }

    Color GetColor() const override { return color; }
    Color GetInitialColor() const override { return initialColor; }
    void SetColor(Color value) override { color = value; }

    Color color = Color::White(), initialColor;
    bool isStaticColor = false;  // never changes in a run, and is left out of snapshots
};

}
