// The practice ghost: a recorded run beside the own one.
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"

namespace Brastel {

void GameScreen::SetPracticeGhostRun(std::shared_ptr<RunData> runData) {
    PracticeGhost = std::make_unique<ReplayGhost>();
    PracticeGhost->runData = std::move(runData);
    Restart();
}

void GameScreen::DisablePracticeGhost() { PracticeGhost = nullptr; }

std::shared_ptr<Context> GameScreen::GetReplayContext() const {
    auto context = std::make_shared<Context>();
    context->origin = ContextOrigin::PRACTICE_GAME;
    return context;
}

}
