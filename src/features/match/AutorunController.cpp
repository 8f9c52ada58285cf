/*
 * Exchanges the autorun that feeds the game screen and restarts the level each time, so that a run
 * has one source of input from its first step on.
 */
#include "src/features/match/AutorunController.h"

#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/User.h"

namespace Brastel {

REGISTER_COMPONENT(AutorunController)

void AutorunController::LoadAutorun(std::shared_ptr<Brastel::Autorun> autorun) {
    Autorun = std::move(autorun);
    gameScreen->Restart();
}

void AutorunController::UnloadAutorun() {
    Autorun = nullptr;
    gameScreen->Restart();
}

std::shared_ptr<Brastel::Autorun> AutorunController::CreateAutorunFromRun(const RunData&) { return nullptr; }

bool AutorunController::BotRunner() const {
    // Runs in the editor don't count, whatever the account says.
    return DataController::Instance().User->botRunner && Context::Instance()->origin != ContextOrigin::EDITOR;
}

void AutorunController::UploadBotRun() {}

}
