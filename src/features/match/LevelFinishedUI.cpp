/*
 * Shows the result of a finished run and leads on from there: to another try, to the replay or out
 * of the level. Open must come first, as it stores the screen that the buttons work on. What is
 * offered and where Back leads depend on the origin of the context.
 */
#include "src/features/match/LevelFinishedUI.h"

#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(LevelFinishedUI)

void LevelFinishedUI::Open(GameScreen& screen) {
    gameScreen = &screen;
    BaseUI::Open();
    result->Show(screen);
    const bool isAlone = Context::Instance()->origin != ContextOrigin::LOBBY;
    replayButton->SetActive(isAlone && !screen.runs.IsHelped && screen.runs.HasReplay());
    menuButton->SetActive(isAlone);
}

void LevelFinishedUI::OnClickRestart() {
    if (!IsOpen() || !gameScreen || !gameScreen->Running) return;
    Close();
    Dialogs::Get<GameUI>().Open(*gameScreen);
    gameScreen->Restart();
}

void LevelFinishedUI::OnClickReplay() {
    // LevelRuns fills in the path once the replay is written, so a click before that does nothing.
    if (!IsOpen() || !gameScreen->runs.LocalRun || gameScreen->runs.LocalRun->replayPath.empty()) return;
    Screens::Instance().OpenReplay(
        std::make_shared<RunData>(*gameScreen->runs.LocalRun, *Session().User), gameScreen->LevelData,
        gameScreen->GetReplayContext());
}

void LevelFinishedUI::Back() {
    if (!IsOpen()) return;
    switch (Context::Instance()->origin) {
        case ContextOrigin::LOBBY:
            // Doesn't close yet, because the player may still say no.
            return gameScreen->match->lobbyGame.AskToLeave(
                [screen = gameScreen] { screen->EndPracticeSession(); });
        case ContextOrigin::EDITOR:
            Close();
            return GameUI::ReturnToEditor(*gameScreen);
        default:
            // Closed before the session ends.
            Close();
            gameScreen->EndPracticeSession();
    }
}

}
