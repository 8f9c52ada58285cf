// The game of whoever watches an online runner: it goes through what the runner's own game has gone through.
//
// The level's own character, the only one that its scripts know, stays in it unseen. It goes where the ghost
// goes, touches what the runner has touched there and tells the level what they did, as in a replay. The
// game takes as many steps as the runner's has taken until then, so that lifts are where the runner met them.
// When the ghost has leapt ahead, the level comes after it.
//
//     watched.Take(gameRenderer, *character);  // nobody plays here, or no longer
//     ...
//     ghost.Step(dt, isConnected);
//     if (!watched.Follow(ghost)) game->Step(dt, false);
#pragma once

#include "src/client/render/OnlineGhost.h"

namespace Brastel {

class GameRenderer;

class WatchedGame {
public:
    void Take(GameRenderer& renderer, CharacterEntity& character);
    // Steps the game as far as the ghost has come, and has the camera follow it. False, and nothing has
    // happened, while there is nothing to be seen of the ghost.
    bool Follow(OnlineGhost& ghost);
    static bool CanFollow(const OnlineGhost& ghost);
    void Leave();  // nobody is watched

private:
    void Begin(OnlineGhost& ghost);
    void Restart(const OnlineSnapshot& first);
    void Step(OnlineGhost& ghost, float step);
    void Tell(const OnlineSnapshot& next);
    void SetClock(const OnlineGhost& ghost);
    void TakeInput(const OnlineSnapshot& next);
    void Move(const OnlineSnapshot* next, float step);
    float StepLength() const;

    Ref<GameRenderer> renderer;
    Ref<CharacterEntity> character;
    const OnlineGhost* followed = nullptr;  // only compared
    double time = 0;                        // on the runner's clock: how far the level has come
    OnlineSnapshot told;                    // the last one of which the level knows
    double stateStart = 0;                  // when the runner's game came into the state that it has there
    int32_t facing = 0;  // as the scripts of this step have found the runner, if one of them turns it
};

}
