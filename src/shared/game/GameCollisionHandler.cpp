/*
 * Passes contacts on to the game under the object given to Initialize; before that, and for
 * disabled contacts that aren't triggers, nothing is reported.
 */
#include "src/shared/game/GameCollisionHandler.h"

#include "engine/physics/Contact.h"
#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(GameCollisionHandler)

void GameCollisionHandler::Initialize(Game& owner, RavuObjectRef& object) {
    game = &owner;
    objectRef = &object;
}

void GameCollisionHandler::OnContact(const Contact& contact) {
    if (objectRef && (contact.isTrigger || contact.isEnabled)) {
        game->AddCollision(contact.phase, *objectRef, contact);
    }
}

}
