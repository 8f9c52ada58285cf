// The course of a run: looks once a frame at what has changed in the game, from the start to the goal or the
// death, and leads on to what comes next.
#pragma once

#include "src/shared/game/GameState.h"

namespace Brastel {

class GameScreen;

class RunCourse final {
public:
    explicit RunCourse(GameScreen& screen) : screen(screen) {}

    void Begin();  // what a run begins with is nothing new
    void Watch();  // it may lead to another screen
    void Retry();  // as the key for it does: another try, also from the page that ended the last one

private:
    void Enter(GameLogicState state);
    void CharacterHasDied();
    void Finish();
    void End();
    void ShowAttempt();
    bool IsLesson() const;  // a level of the tutorial that isn't just being edited

    GameScreen& screen;

    // As the last frame has seen them.
    GameLogicState gameLogicState{};
    int32_t characterLaps = 0;
};

}
