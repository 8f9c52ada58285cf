/*
 * Copies the logic state and the clock of a watched ghost into the local game, then simulates the
 * collisions of the ghost's character there and lets the camera follow it.
 */
#include "src/client/render/FollowedGame.h"

#include "src/client/render/GameRenderer.h"
#include "src/client/render/OnlineGhost.h"
#include "src/shared/core/MathUtils.h"

namespace Brastel {

void FollowGameOf(OnlineGhost& ghost, GameRenderer& renderer) {
    Game& game = *renderer.game;
    // Compared before the state is overwritten below, so the reset comes once at a start and not
    // in each step of it.
    if (game.logicState != *ghost.gameLogicState && *ghost.gameLogicState == GameLogicState::STARTING) {
        game.ResetState(true);
        renderer.ResetState();
    }
    game.logicState = *ghost.gameLogicState;
    game.logicStateDuration = 0;
    const double passed = ghost.gameLogicStateTime - ghost.gameLogicStateStartTime;
    switch (game.logicState) {
        case GameLogicState::STARTING:
            game.time = 0;
            game.logicStateDuration = MathUtils::Clamp(Game::STARTING_DURATION - float(passed), 0.0f, 1.0f);
            break;
        case GameLogicState::PLAYING:
            game.time = passed;
            break;
        case GameLogicState::ENDING:
            // A run time counts in milliseconds: 12340 becomes 12.34 seconds. ENDED then leaves
            // the time as it was set here.
            game.time =
                ghost.lastRunTime > 0 ? double(ghost.lastRunTime) / 1000 : ghost.gameLogicStateLastDuration;
            break;
        case GameLogicState::ENDED:
            break;
    }
    game.SimulateCollisions(*ghost.character);
    renderer.gameCamera->SetCharacter(ghost.character.Get());
    renderer.gameCamera->StartFollow();
}

}
