// Shows one entity. Views read the simulation once a displayed frame and never write it. They stand on the
// same object as their entity, so a game without a display has them too and never calls Render.
#pragma once

#include "engine/object/Object.h"
#include "src/shared/game/objects/RavuObjectUpdate.h"

namespace Brastel {

class Entity;

class IEntityView : public Component {
public:
    virtual Entity* GetEntity() const = 0;
    virtual void Initialize() = 0;  // binds the entity and takes over its look; plays nothing
    virtual void InitializeRavuProperties(RavuObjectUpdate) {}
    virtual void ResetState() {}        // after a reset of the game; plays nothing
    virtual void ResetOnGameEnded() {}  // a run has ended
    virtual void ResetOnReplaySeek() {}
    virtual void Render() {}
    virtual void ShowEditorInfo() {}  // a still look with areas, ranges and links
    virtual void HideEditorInfo() {}
};

}
