// People who have never played: some only tap, some only hold, some press without thought. Where many of them
// die a level is too hard for its place; where one can neither go on nor die, it has a trap.
#pragma once

#include <memory>
#include <vector>

#include "src/shared/level/LevelData.h"
#include "tools/levels/LevelPlayer.h"

namespace Brastel {

struct BeginnersTrial {
    struct Place {
        Vector2 position;
        int count = 0;  // of people
    };
    int finished = 0;           // within two minutes, as long as a race lasts
    double medianTime = 0;      // of them, in seconds
    std::vector<Place> deaths;  // the worst places first
    std::vector<Place> ends;    // where somebody was when their time was up
    std::vector<Place> traps;   // where somebody stood for good, whatever they tried
};

// Few get far by themselves. So as many others take over the author's run somewhere on its way, for one life
// each, and only tell of traps.
BeginnersTrial TryWithBeginners(const std::shared_ptr<LevelData>& level, const Inputs& run, int beginners);

}
