// Starts anew when the player comes back after hours: by then seasons, offers and friends are others.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class GameResetController final : public Component {
public:
    static constexpr float GAME_RESET_TIME_SECONDS = 7200;

    void GameReset();

    void OnStart() override;

private:
    void OnPaused(bool paused);

    double pauseTime = 0;  // when the program was last left; 0 when it never was
};

}
