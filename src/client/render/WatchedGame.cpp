#include "src/client/render/WatchedGame.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/physics/Body.h"
#include "src/client/render/GameRenderer.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterRecord.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

constexpr float LEAP = 3;           // farther than anybody runs in a step
constexpr int MOST_STEPS = 20;      // at once; what is missing after a pause comes with the next ones
constexpr double LONGEST_WAY = 10;  // seconds that the level may have to make good; more is lost anyway
constexpr double ROUNDING = 1e-6;   // of clocks that have been added up

// Between two snapshots the ghost takes the straight way. Whoever came down on a button there and bounced off
// hasn't gone it: they went on from the first as they were moving, and came to the second as they then moved.
Vector2 FindPlace(const OnlineSnapshot& from, const OnlineSnapshot& to, double time) {
    const CharacterEntityState &first = from.characterEntityState, &second = to.characterEntityState;
    const auto since = float(time - from.time), until = float(to.time - time);
    return since < until ? first.pos + first.velocity * since
                         : second.pos - second.velocity * std::max(until, 0.0f);
}

bool Restarts(const OnlineSnapshot& from, const OnlineSnapshot& to) {
    if (to.gameLogicState != GameLogicState::STARTING) return false;
    const bool hasOtherSeed =
        from.details && to.details && from.details->randomSeed != to.details->randomSeed;
    return from.gameLogicState != GameLogicState::STARTING || hasOtherSeed;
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
    ghost.characterView->SetWatched(true);
    renderer->gameCamera->SetCharacter(ghost.character.Get());
    renderer->gameCamera->StartFollow();
    const int shown = ghost.ShownSnapshotIndex();
    if (followed != &ghost && shown < ghost.snapshots.CurrentSize) Begin(ghost);
    if (!ghost.IsMoving()) return true;  // it waits for the line or has finished, and the level with it

    // The clock of who comes back to a match begins anew.
    if (ghost.snapshots[shown].time < told.time) Begin(ghost);
    time = std::max(time, ghost.interpolationTime - LONGEST_WAY);
    // Whole steps only, as scripts count them: a ghost that slows down needs none now and then.
    for (int n = 0; n < MOST_STEPS; ++n) {
        const float step = StepLength();
        if (time + double(step) > ghost.interpolationTime + ROUNDING) break;
        Step(ghost, step);
    }

    if (!character) return true;
    if (told.details) character->SetGravity(told.details->gravity);
    ghost.character->SetGravity(character->gravity);
    return true;
}

float WatchedGame::StepLength() const {
    const float step = std::min(renderer->ClockScale(), 1.0f) * Game::FIXED_STEP;
    return told.gameLogicState == GameLogicState::ENDING ? step * Constants::ENDING_TIMESCALE : step;
}

void WatchedGame::Step(OnlineGhost& ghost, float step) {
    int next = ghost.ShownSnapshotIndex() + 1;
    while (next > 0 && ghost.snapshots[next - 1].time > told.time) --next;
    const auto isLeft = [&] { return next < ghost.snapshots.CurrentSize; };
    facing = 0;
    for (; isLeft() && ghost.snapshots[next].time <= time + ROUNDING; ++next) Tell(ghost.snapshots[next]);
    SetClock(ghost);
    if (character) Move(isLeft() ? &ghost.snapshots[next] : nullptr, step);

    Game& game = *renderer->game;
    game.Step(step, true);
    time += double(step);
    GoOn(game.inputState.touch);
    GoOn(game.inputState.secondaryTouch);
}

// What the runner did on the way to that snapshot.
void WatchedGame::Tell(const OnlineSnapshot& next) {
    if (next.gameLogicState != told.gameLogicState) stateStart = next.time;
    if (Restarts(told, next)) {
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
    stateStart = std::min(ghost.logicStateStart, time);  // who is chosen may have run for a while
    renderer->game->time = ghost.playDuration;           // of a run that is over, until the server tells it
    SetClock(ghost);
}

void WatchedGame::Restart(const OnlineSnapshot& first) {
    Game& game = *renderer->game;
    game.ResetState(true);
    renderer->ResetState();
    renderer->gameCamera->Restart();
    game.SetRandomSeed(first.details ? first.details->randomSeed : Random::AnyInt());
    game.ProcessLevelStartScriptActivations();
    time = stateStart = first.time;
}

void WatchedGame::SetClock(const OnlineGhost& ghost) {
    Game& game = *renderer->game;
    game.logicState = told.gameLogicState;
    const double passed = time - stateStart;
    switch (game.logicState) {
        case GameLogicState::STARTING:
            game.time = 0;
            game.logicStateDuration = MathUtils::Clamp(Game::STARTING_DURATION - float(passed), 0.0f, 1.0f);
            break;
        case GameLogicState::PLAYING:
            game.time = passed;
            game.logicStateDuration = 0;
            break;
        default:
            if (ghost.lastRunTime > 0) game.time = double(ghost.lastRunTime) / 1000;
            game.logicStateDuration = 0;
            break;
    }
}

// Some games tell no buttons. Then it is known only that a press which the character has used was one.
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
void WatchedGame::Move(const OnlineSnapshot* next, float step) {
    character->LoadState(told.characterEntityState);
    if (next && !Restarts(told, *next)) {
        const auto share = float(MathUtils::InverseLerp(told.time, next->time, time));
        character->Interpolate(next->characterEntityState, MathUtils::Clamp(share, 0.0f, 1.0f));
        const Vector2 place = FindPlace(told, *next, time);
        if ((place - character->pos).LengthSquared() < LEAP * LEAP) character->pos = place;
    }
    if (facing != 0) character->direction = facing;
    if (!character->body) return;
    const Vector2 way = character->pos - character->object->Position().XY();
    const bool leaps = way.LengthSquared() > LEAP * LEAP;
    character->body->SetVelocity(leaps ? Vector2() : way * (1 / step));
}

}
