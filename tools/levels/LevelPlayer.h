// Finds a way through a level by trying. It remembers the quickest way to every place that it has reached,
// goes on at random from the most promising ones, and falls back when nothing comes of it. Each attempt is
// played from the start, as the same inputs always give the same run.
//
// It heads for the finish along the free cells. Where it must pass elsewhere first, say at a button, the
// level's source names those points in a remark: "# way 53 25, 12 8".
#pragma once

#include <string>
#include <vector>

#include "engine/object/Runtime.h"
#include "src/shared/game/Game.h"

namespace Brastel {

// Whether the button is held, for each step from the start of the run.
using Inputs = std::vector<bool>;
std::string ToText(const Inputs& inputs);  // lengths of released and held stretches: "75 4 30 12"
Inputs InputsFromText(std::string_view text);

// One step of a game with the button held or not. Gives its seconds, as it has on the game screen: fewer
// where scripts slow the game down.
float PlayStep(Game& game, bool held);

constexpr size_t STEPS_BEFORE_START = 62;  // in which the character can't move yet

class LevelPlayer {
public:
    LevelPlayer(std::shared_ptr<LevelData> level, const std::vector<Vector2>& way);

    struct Result {
        bool finished = false, dead = false;
        int64_t time = 0;  // milliseconds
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
    // What the character has to reach: the points of the way, then the finish.
    struct Goal {
        Vector2 position;
        float beyond = 0;        // from here to the finish
        std::vector<int> steps;  // from each cell; empty in levels of objects
    };

    Inputs Shorten(Inputs run);
    void MeasureCells(Goal& goal) const;
    Vector2Int CellAt(Vector2 position) const;
    size_t IndexOf(Vector2Int cell) const;
    float DistanceLeft(Vector2 position, size_t next) const;  // over all goals from that one on
    bool HasReached(Vector2 position, size_t next) const;

    Runtime runtime;
    std::shared_ptr<LevelData> level;
    Game* game = nullptr;
    std::vector<Goal> goals;
    Vector2Int corner, size;  // of the cells
};

}
