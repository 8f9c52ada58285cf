// Takes the player from the start of the program to the menu, or to the next lesson: texts, terms, sign-in,
// content, the player's data, then the screens. It does so again after a restart and a logout.
#pragma once

#include "src/shared/core/Singleton.h"

namespace Brastel {

struct StockLevel;

class StartController final : public Singleton<StartController> {
public:
    void OnStart() override;

    // Loads all anew for the same player, also the texts, whose language may have changed.
    void Restart();
    // Forgets the player on this device. `signOut`: of the backend too; without it, another account has
    // signed in already, and its data come next.
    void Logout(bool signOut);

private:
    Routine StartGame();
    void OpenLesson(const StockLevel& lesson);
};

}
