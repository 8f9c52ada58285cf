// The switch that opens all the tools of this folder: `./play -developer`. Without it none of them exists for
// players.
//
// P shows numbers over the game, and more of them when pressed again. Alt+C opens the console, where "help"
// lists the commands, and Alt+D a page of trials. On a touch screen three taps into a corner do the same:
// upper left, upper right and lower right. Advertisements are pages on which their end can be chosen.
#pragma once

#include "src/shared/core/Singleton.h"

namespace Brastel {

class DeveloperTools final : public Singleton<DeveloperTools> {
public:
    // Into the program's scene, as far as its command line asks for them.
    static void AddWhenAsked();

    void ToggleDebugInfo();
    void ToggleConsole();
    void OpenDebugUI();

    void OnCreate() override;
    void Update() override;
};
DESCRIBE(DeveloperTools, ToggleDebugInfo, ToggleConsole, OpenDebugUI)

}
