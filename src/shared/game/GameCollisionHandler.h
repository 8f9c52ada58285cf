// Reports what touches an object of the level to the game, for the scripts that wait for it.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class Game;
struct RavuObjectRef;

class GameCollisionHandler final : public Component {
public:
    void Initialize(Game& owner, RavuObjectRef& object);
    void OnContact(const Contact& contact) override;

private:
    Game* game = nullptr;
    RavuObjectRef* objectRef = nullptr;
};

}
