// Finds a way through a level by trying: many short continuations of the best runs so far, each played from the
// start, as the same inputs always give the same run.
//
// Where the way doesn't lead by the shortest path to the finish, the level's source says so with `way` points.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/object/Runtime.h"
#include "src/game/Game.h"

namespace Brastel {

// Whether the button is held, for each step from the start of the run.
using Inputs = std::vector<bool>;
std::string ToText(const Inputs& inputs);  // lengths of released and held stretches: "75 4 30 12"
Inputs InputsFromText(std::string_view text);

class LevelPlayer {
public:
    LevelPlayer(std::shared_ptr<LevelData> level, std::vector<Vector2> way);

    struct Result {
        bool finished = false, dead = false;
        int64_t time = 0;  // milliseconds, when it finished
        float left = 0;    // of the way to the finish
        Vector2 position;
    };
    Result Play(const Inputs& inputs);
    std::optional<Inputs> FindRun(double seconds);  // none when the time was too short

private:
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
