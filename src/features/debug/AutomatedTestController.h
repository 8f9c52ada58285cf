// Plays one of three short scenes by itself, for laboratories that start the program on many devices and
// watch how it ends: `brastel -scenario 1`.
//
//     1  reaches the menu and quits
//     2  reaches it, and meets an error that is caught and shown
//     3  the same with one that nobody catches
//
// All of them wait for the menu. On a new device they accept the terms and skip the lessons, as nobody is
// there.
//
// ProgramTour.h goes on from there, through the whole program.
#pragma once

#include "src/shared/core/Singleton.h"

namespace Brastel {

class AutomatedTestController final : public Component {
public:
    static constexpr float ACTION_DELAY = 0.5f;  // real seconds between two actions

    void StartScenario(int scenario);

    void OnStart() override;

private:
    Routine NormalScenario();
    Routine FailedScenario(bool isCaught);
    void Quit();
};
DESCRIBE(AutomatedTestController)

}
