/*
 * Lets simulated beginners play a level and gathers where they die, get stuck or run out of time.
 * Each number seeds both the game and a Beginner, who decides step by step whether to press. The
 * first half play from the start and supply times, deaths and ends; the second half begin partway
 * through the given run, and add only traps. All share one game, which is reset before each of
 * them.
 */
#include "tools/levels/Beginners.h"

#include <algorithm>
#include <random>

#include "src/shared/game/LoadGame.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

namespace {

// The longest game is 120 * 60 = 7200 steps, counted over all lives of a beginner.
constexpr int STEPS_A_SECOND = 60, LONGEST_GAME = 120 * STEPS_A_SECOND;
// Who doesn't get away from a place for so long tries something else, and after three of them it is a trap.
constexpr int PATIENCE = 10 * STEPS_A_SECOND, HABITS = 3;
constexpr float NEAR = 3;                // what counts as the same place
constexpr float FALLING_FOR_GOOD = -55;  // nothing below has stopped it

// Adds to the first place within reach, else opens a new one. A place stays where its first
// position was: of 0, 2 and 4 on a line, 2 joins 0, but 4 is too far from 0 and gets its own.
void Count(std::vector<BeginnersTrial::Place>& places, Vector2 position) {
    for (BeginnersTrial::Place& place : places) {
        if ((place.position - position).Length() > NEAR) continue;
        ++place.count;
        return;
    }
    places.push_back({position, 1});
}

class Beginner {
public:
    // The same number always gives the same presses, so a trial can be repeated. Numbers 3, 6 and
    // 9 begin with taps, 1, 4 and 7 with holds.
    Beginner(uint32_t number) : chance(number), habit(int(number % HABITS)) {}

    bool IsPressing() {
        if (left-- <= 0) {
            // Turned over before the draw, because Draw picks the range for the state that now
            // begins. As `left` starts at zero, the first call already presses.
            pressing = !pressing;
            left = Draw();
        }
        return pressing;
    }
    void TrySomethingElse() { habit = (habit + 1) % HABITS; }

private:
    int Draw() {
        // Both ends are included: between(2, 8) adds a remainder of 0 to 6 to 2. Unlike the
        // standard distributions, this gives the same numbers with every standard library.
        const auto between = [&](int least, int most) {
            return least + int(chance() % uint32_t(most - least + 1));
        };
        switch (habit) {
            case 0:
                return pressing ? between(2, 8) : between(10, 70);  // taps
            case 1:
                return pressing ? between(30, 90) : between(3, 30);  // holds
            default:
                return between(2, 80);
        }
    }

    std::mt19937 chance;
    int habit, left = 0;
    bool pressing = false;
};

}

BeginnersTrial TryWithBeginners(const std::shared_ptr<LevelData>& level, const Inputs& run, int beginners) {
    BeginnersTrial trial;
    std::vector<int> times;
    Runtime runtime;
    Game& game = LoadGame(runtime, level);
    game.ResetState(true);
    CharacterEntity& character = FindCharacter(game);
    const auto start = [&](int number) {
        runtime.RunFrame(0);  // frees what the run before has left
        game.ResetState(true);
        game.SetRandomSeed(number);
        game.ProcessLevelStartScriptActivations();
    };
    for (int number = 1; number <= 2 * beginners; ++number) {
        const bool takesOver = number > beginners;
        Beginner beginner{uint32_t(number)};
        start(number);
        const size_t share = takesOver ? size_t(number - beginners) : 0;
        // Spreads the places of taking over evenly along the run. With 20 beginners and a run of
        // 2100 steps, number 21 takes over after 100 steps and number 40 after 2000, so never at
        // the very end. For the first half the share is zero and nothing is played.
        for (size_t n = 0; n < run.size() * share / size_t(beginners + 1); ++n) PlayStep(game, run[n]);
        Vector2 place = character.pos;
        int stepsHere = 0, triedHere = 0;
        for (int steps = 0;; ++steps) {
            if (steps == LONGEST_GAME) {
                if (!takesOver) Count(trial.ends, character.pos);
                break;
            }
            PlayStep(game, beginner.IsPressing());
            if (game.logicState >= GameLogicState::ENDING) {
                if (!takesOver) times.push_back(steps);
                break;
            }
            const bool isLost = level->ravuLevel && character.velocity.y < FALLING_FOR_GOOD;
            if (isLost || character.logicState == CharacterLogicState::DEAD) {
                if (takesOver) break;
                Count(trial.deaths, character.pos);
                // A restart uses the same seed, but the beginner goes on with their own chance and
                // habit, so the next life is pressed differently. `steps` isn't reset either: lost
                // lives cost time.
                character.checkpointEntityId == 0 ? start(number) : character.ReviveAtCheckpoint();
                place = character.pos;
                stepsHere = triedHere = 0;
            }
            // Getting away clears the habits tried as well, so only three failures in a row at one
            // place make a trap. That takes 3 * 601 steps, about half a minute.
            if ((character.pos - place).Length() > NEAR) {
                place = character.pos;
                stepsHere = triedHere = 0;
            } else if (++stepsHere > PATIENCE) {
                stepsHere = 0;
                beginner.TrySomethingElse();
                if (++triedHere < HABITS) continue;
                Count(trial.traps, character.pos);
                break;
            }
        }
    }
    trial.finished = int(times.size());
    if (!times.empty()) {
        std::ranges::sort(times);
        // Of an even number the upper middle one: of 1200, 1800, 2400 and 3000 steps it takes
        // 2400, which is 40 seconds.
        trial.medianTime = double(times[times.size() / 2]) / STEPS_A_SECOND;
    }
    for (std::vector<BeginnersTrial::Place>* places : {&trial.deaths, &trial.ends, &trial.traps})
        std::ranges::sort(*places, std::greater(), &BeginnersTrial::Place::count);
    return trial;
}

}
