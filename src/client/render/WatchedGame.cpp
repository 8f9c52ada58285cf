#include "src/client/render/WatchedGame.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/physics/Body.h"
#include "src/client/render/GameRenderer.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterRecord.h"

namespace Brastel {

namespace {

constexpr float LEAP = 3;       // farther than anybody runs in a step
constexpr int MOST_STEPS = 20;  // at once; what is missing after a pause comes with the next ones

// Between two snapshots the ghost takes the straight way. Whoever came down on a button there and bounced off
// hasn't gone it: they went on from the first as they were moving, and came to the second as they then moved.
Vector2 FindPlace(const OnlineSnapshot& from, const OnlineSnapshot& to, double time) {
    const CharacterEntityState &first = from.characterEntityState, &second = to.characterEntityState;
    const auto since = float(time - from.time), until = float(to.time - time);
    return since < until ? first.pos + first.velocity * since
                         : second.pos - second.velocity * std::max(until, 0.0f);
}

// What was new in the last step isn't any more.
void GoOn(GameInputTouch& touch) {
    if (touch.state == GameInputTouchState::DOWN) touch.state = GameInputTouchState::HELD;
    if (touch.state == GameInputTouchState::RELEASED) touch.Reset();
}

}

void WatchedGame::Take(GameRenderer& shownBy, CharacterEntity& own) {
    renderer = &shownBy;
    character = &own;
    renderer->RemoveEntityView(own);
    own.Get<CharacterEntityView>()->Hide(true);
    own.partialSimulation = true;
    Leave();
}

void WatchedGame::Leave() {
    followed = nullptr;
    if (character) character->object->SetActive(false);  // else it would set off what lies at the start
}

bool WatchedGame::CanFollow(const OnlineGhost& ghost) {
    return ghost.gameLogicState && ghost.character->object->IsActive();
}

bool WatchedGame::Follow(OnlineGhost& ghost) {
    if (!renderer || !CanFollow(ghost)) {
        Leave();
        return false;
    }
    Game& game = *renderer->game;
    ghost.characterView->SetWatched(true);
    renderer->gameCamera->SetCharacter(ghost.character.Get());
    renderer->gameCamera->StartFollow();
    if (ghost.LastStep() == 0) return true;  // it waits for the line, and the level with it

    const int last = ghost.ShownSnapshotIndex();
    // The clock of who comes back to a match begins anew.
    if (followed != &ghost || ghost.snapshots[last].time < told.time) Begin(ghost);
    // Whole steps only, as scripts count them: a ghost that slows down needs none now and then.
    const auto isDue = [&] { return time + double(ghost.LastStep()) <= ghost.interpolationTime; };
    if (!isDue()) return true;

    int first = last + 1;
    while (first > 0 && ghost.snapshots[first - 1].time > told.time) --first;

    int32_t facing = 0;  // as the scripts of this step have found the runner, if one of them turns it
    for (int n = first; n <= last; ++n) {
        const OnlineSnapshot& next = ghost.snapshots[n];
        const bool restarts = next.gameLogicState == GameLogicState::STARTING &&
                              told.gameLogicState != GameLogicState::STARTING;
        if (restarts) {
            Restart(next);
        } else if (character) {
            const CharacterEntityState &from = told.characterEntityState, &to = next.characterEntityState;
            Retell(*character, from, to);
            HitUnit(*character, from, to);
            if (IsTurnedByScript(from, to)) facing = from.direction;
        }
        TakeInput(next);
        told = next;
    }
    SetClock(ghost);
    int steps = 0;
    do {
        if (character) Move(ghost);
        if (facing != 0 && character) character->direction = facing;
        game.Step(ghost.LastStep(), true);
        time += double(ghost.LastStep());
        GoOn(game.inputState.touch);
        GoOn(game.inputState.secondaryTouch);
    } while (++steps < MOST_STEPS && isDue());

    if (!character) return true;
    if (told.details) character->SetGravity(told.details->gravity);
    ghost.character->SetGravity(character->gravity);
    return true;
}

void WatchedGame::Begin(OnlineGhost& ghost) {
    followed = &ghost;
    const OnlineSnapshot& first = ghost.snapshots[ghost.ShownSnapshotIndex()];
    if (character) {
        character->object->SetActive(true);
        character->LoadState(first.characterEntityState);
        character->SynchronizeTransform();
        if (first.details) character->SetGravity(first.details->gravity);
    }
    if (first.gameLogicState == GameLogicState::STARTING) Restart(first);
    told = first;
    time = first.time;
}

void WatchedGame::Restart(const OnlineSnapshot& first) {
    Game& game = *renderer->game;
    game.ResetState(true);
    renderer->ResetState();
    renderer->gameCamera->Restart();
    game.SetRandomSeed(first.details ? first.details->randomSeed : Random::AnyInt());
    game.ProcessLevelStartScriptActivations();
    time = first.time;
}

void WatchedGame::SetClock(const OnlineGhost& ghost) {
    Game& game = *renderer->game;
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
            game.time =
                ghost.lastRunTime > 0 ? double(ghost.lastRunTime) / 1000 : ghost.gameLogicStateLastDuration;
            break;
        case GameLogicState::ENDED:
            break;
    }
}

// Who doesn't tell what they press has used the button at least for what they did.
void WatchedGame::TakeInput(const OnlineSnapshot& next) {
    GameInputState& input = renderer->game->inputState;
    if (next.details) {
        input = next.details->input;
    } else {
        input.Reset();
        input.jump = next.characterEntityState.jumpLocked;
    }
}

// The body stands where the last step has left it. It goes from there by itself and so meets what lies on
// its way; then the game puts it where it belongs.
void WatchedGame::Move(OnlineGhost& ghost) {
    ghost.character->SaveState(shown);
    character->LoadState(shown);
    const int index = ghost.ShownSnapshotIndex();
    if (index + 1 < ghost.snapshots.CurrentSize) {
        const Vector2 place = FindPlace(ghost.snapshots[index], ghost.snapshots[index + 1], time);
        if ((place - character->pos).LengthSquared() < LEAP * LEAP) character->pos = place;
    }
    if (!character->body) return;
    const Vector2 way = character->pos - character->object->Position().XY();
    const bool leaps = way.LengthSquared() > LEAP * LEAP;
    character->body->SetVelocity(leaps ? Vector2() : way * (1 / ghost.LastStep()));
}

}
