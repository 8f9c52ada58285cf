// Goes through the whole program by itself and presses whatever can be pressed, as a very curious player
// does: `brastel -tour 60` does so for a minute, and quits. Whoever started it looks for a crash, and in the
// log for "unhandled exception". `-seed 7` takes another way; each seed goes much the same way again.
//
// The time is shared between the screens and the menu's tabs. In each, what was pressed least comes next.
#pragma once

#include <map>
#include <string>

#include "engine/controls/Selectable.h"
#include "src/shared/core/SeededRandom.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class ProgramTour final : public Component {
public:
    void OnStart() override;

private:
    Routine Go(double seconds);
    Routine Look(double end);  // until that moment
    Routine Tap(Vector2 position, double seconds);
    Selectable* FindNext();
    // Where it can be touched; false while something lies over it.
    static bool CanBeTouched(const Selectable& control, Vector2& place);

    SeededRandom random{0};
    std::map<std::string, int> presses;  // of each control, by its name and those around it
    int pressCount = 0;
};
DESCRIBE(ProgramTour)

}
