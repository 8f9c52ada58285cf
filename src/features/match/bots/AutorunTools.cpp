/*
 * Drives the tools over the game: opening autoruns, cycling speed and difficulty, and uploading or
 * inspecting bot runs. The settings live in the AutorunController of the GameScreen, so Show reads
 * them afresh, and both toggles call it after writing.
 */
#include "src/features/match/bots/AutorunTools.h"

#include "src/client/backend/calls/RunService.h"
#include "src/client/session/Context.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/bots/AutorunController.h"
#include "src/features/match/bots/AutorunListUI.h"
#include "src/features/match/bots/AutorunUI.h"
#include "src/features/match/bots/BotRunInfoUI.h"
#include "src/shared/core/Colors.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

REGISTER_COMPONENT(AutorunTools)

namespace {

AutorunController& Autoruns() { return *GameScreen::Instance().autoruns; }

}

void AutorunTools::Show() {
    // Bot runners see the tools anywhere, others just when they came from the editor. The part for
    // bot runs depends on isRunner alone.
    const bool isRunner = Autoruns().BotRunner();
    object->SetActive(isRunner || Context::Instance()->origin == ContextOrigin::EDITOR);
    autorunImage->SetColor(Autoruns().Autorun ? GetColors().selectedColor : Color::White());
    autorunSpeedLabel->SetText("x" + std::to_string(Autoruns().AutorunSpeed));
    botRunGo->SetActive(isRunner);
    botRunDifficultyLabel->SetText(GetText(Autoruns().BotRunDifficulty));
}

void AutorunTools::OnClickAutoruns() {
    if (Autoruns().Autorun) return Dialogs::Get<AutorunUI>().Open();
    Dialogs::Get<AutorunListUI>().Open();
}

void AutorunTools::OnClickToggleAutorunSpeed() {
    static constexpr int FASTEST = 5;  // steps of the game for one of time
    int& speed = Autoruns().AutorunSpeed;
    // Goes 1, 2, 3, 4, 5 and back to 1. A value outside that range, such as 0 or 7, also becomes
    // 1.
    speed = speed >= 1 && speed < FASTEST ? speed + 1 : 1;
    Show();
}

void AutorunTools::OnClickToggleBotRunDifficulty() {
    BotRunDifficulty& difficulty = Autoruns().BotRunDifficulty;
    // Wraps from the last difficulty to the first, which needs enum values that count up from 0
    // without gaps.
    difficulty = BotRunDifficulty((int(difficulty) + 1) % EnumCount<BotRunDifficulty>());
    Show();
}

void AutorunTools::OnClickUploadBotRun() { Autoruns().UploadBotRun(); }

void AutorunTools::OnClickBotRunInfo() {
    SpinnerController::Instance().Open();
    const LevelData& level = *GameScreen::Instance().LevelData;
    RunService::GetBotRuns(level.id, level.version, [](RunServiceResult result, std::vector<BotRun> runs) {
        // Closed before the result is looked at, so that the spinner goes away on failure too.
        SpinnerController::Instance().Close();
        if (result != RunServiceResult::SUCCESS) return ShowProblem(result);
        Dialogs::Get<BotRunInfoUI>().Open(std::move(runs));
    });
}

}
