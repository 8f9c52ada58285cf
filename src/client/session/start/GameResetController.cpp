/*
 * Measures by the real-time clock how long the program was paused and restarts it through
 * StartController when the absence was too long.
 */
#include "src/client/session/start/GameResetController.h"

#include "engine/base/Log.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"
#include "src/client/session/start/StartController.h"

namespace Brastel {

REGISTER_COMPONENT(GameResetController)

void GameResetController::OnStart() {
    Application::Current().onPaused.Add(this, [this](bool paused) { OnPaused(paused); });
}

void GameResetController::OnPaused(bool paused) {
    Log::Info(std::string("game reset on application pause: ") + (paused ? "True" : "False"));
    const double now = GetClock().realTime;
    if (paused) {
        pauseTime = now;
    } else if (pauseTime > 0 && now - pauseTime > GAME_RESET_TIME_SECONDS) {
        // Left at 1000 and resumed at 8200 is exactly 7200 and changes nothing; resumed at 8201,
        // it restarts.
        GameReset();
    }
}

void GameResetController::GameReset() { StartController::Instance().Restart(); }

}
