// Takes the player from the start of the program to the menu, or to the first lesson: texts and catalogues
// first, then the screens.
#pragma once

#include "src/shared/core/Singleton.h"

namespace Brastel {

class StartController final : public Singleton<StartController> {
public:
    void OnStart() override { Run(StartGame()); }

private:
    Routine StartGame();
};

}
