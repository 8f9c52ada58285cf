// Finds a way through a level by trying. It remembers the quickest way to every place that it has reached, goes on at
// random from the most promising ones, and falls back when nothing comes of it. Each attempt is played from the
// start, as the same inputs always give the same run.
//
// Where the way doesn't lead by the shortest path to the finish, the level's source says so with `way` points.
#pragma once

#include <string>
#include <vector>

#include "engine/object/Runtime.h"
#include "src/game/Game.h"

namespace Brastel {

// Whether the button is held, for each step from the start of the run.
using Inputs = std::vector<bool>;
std::string ToText(const Inputs& inputs);  // lengths of released and held stretches: "75 4 30 12"
Inputs InputsFromText(std::string_view text);

constexpr size_t STEPS_BEFORE_START = 62;  // in which the character can't move yet

class LevelPlayer {
public:
    LevelPlayer(std::shared_ptr<LevelData> level, std::vector<Vector2> way);

    struct Result {
        bool finished = false, dead = false;
        int64_t time = 0;  // milliseconds, when it finished
        int steps = 0;     // that were played
        float left = 0;    // of the way to the finish
        Vector2 position;
    };
    struct Moment {
        Vector2 position, velocity;
        float left = 0;
        int reached = 0;  // of the way points
        bool onGround = false;
    };
    // `track` gets every step in which the character lives.
    Result Play(const Inputs& inputs, std::vector<Moment>* track = nullptr);
    // Goes on from a beginning. When there is no way or the time was too short, as far as it got.
    Inputs FindRun(double seconds, Inputs beginning);

private:
    Inputs Shorten(Inputs run);
    float DistanceLeft(Vector2 position) const;
    void MeasureCells();

    Runtime runtime;
    std::shared_ptr<LevelData> level;
    std::vector<Vector2> way;
    Game* game = nullptr;
    int reached = 0;  // of the way, in this run

    // Steps from each free cell to the finish, for levels of tiles.
    Vector2Int corner, size;
    std::vector<int> steps;
};

}
