/*
 * Drives the layer over a running game. Open ties it to one game screen, ResetState readies it
 * whenever the level starts anew, and Update refreshes clock, speed and remaining time while the
 * game runs. ResetState needs an earlier Open, since it uses the stored screen unchecked. When a
 * race or round ends, the elements of the run make way for a status text, which stays until
 * ResetState or the start of the next round hides it.
 */
#include "src/features/match/hud/GameUI.h"

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/match/LeaveRace.h"
#include "src/client/session/social/ShellButtons.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/bots/AutorunTools.h"
#include "src/features/match/hud/AuthorTools.h"
#include "src/features/match/hud/FreeCameraZone.h"
#include "src/features/match/hud/SpectateBar.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(GameUI)

namespace {

constexpr const char* PAGE = "game";  // as the buttons of the shell know this one

void OpenMenu() { Screens::Instance().OpenMenu(); }

}

void GameUI::Open(GameScreen& screen) {
    gameScreen = &screen;
    BaseUI::Open();
    const bool isTutorial = screen.IsTutorial();
    menuButton->SetActive(!isTutorial);
    tutorialGo->SetActive(isTutorial);
    if (isTutorial) {
        const StockLevels& levels = GetCatalogues().levels;
        // The index counts from zero: with eight lessons, index 2 reads "3/8".
        int step = levels.GetTutorialLevelIndex(screen.LevelData->id) + 1;
        tutorialStepLabel->SetText(std::to_string(step) + "/" + std::to_string(levels.tutorialLevels.size()));
    }
    // Nothing of the run shows until ResetState turns on what the mode, the settings and the level
    // call for.
    HideRun();
    lostConnectionGo->SetActive(false);
    statusAnimController->object->SetActive(false);
    matchPlace->Open();
    levelInfo->Open();
    screen.match->spectating->TakeCupPlayer();
    authorTools->Open();
    autorunTools->Show();

    const auto& room = Session().UserRoom;
    if (room && !room->groupId.empty()) ShellButtons::Instance().groupButton->AddRequest(PAGE);
    if (room && !room->lobbyId.empty()) ShellButtons::Instance().lobbyButton->AddRequest(PAGE);
}

void GameUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    matchPlace->Hide();
    // Show(false) also gives the character its input back, for which it needs the game screen;
    // before the first Open there is none.
    if (gameScreen) freeCamera->Show(false);
    // Both requests are withdrawn whether or not Open made them, because the player may have left
    // the group or the lobby in the meantime.
    ShellButtons::Instance().groupButton->RemoveRequest(PAGE);
    ShellButtons::Instance().lobbyButton->RemoveRequest(PAGE);
}

void GameUI::ResetState() {
    levelInfo->ResetState();
    authorTools->ResetState();
    autorunTools->Show();
    const GameMode mode = MatchSession::Mode();
    // The parent's active state is the only memory of this choice: Update looks at it to decide
    // whether to write the remaining time.
    const bool hasTimer = mode != GameMode::PRACTICE && mode != GameMode::TEAM_SURVIVAL_RACE;
    timerLabel->object->Parent()->SetActive(hasTimer);
    if (hasTimer) timerLabel->SetText(MatchTexts::RemainingTime());
    statusAnimController->object->SetActive(false);
    // The clock compares with ContextBestRun while LevelInfo shows BestRun, so the two can differ.
    clock->best = gameScreen->runs.ContextBestRun;
    clock->Reset();
    speedLabel->object->SetActive(LocalData::Instance().settings.game.showSpeedMeter);
    speedLabel->SetText("0 u/s");
    restartButton->SetActive(CanRestart());
    restartHintButton->SetActive(false);
    changeDirectionGo->SetActive(
        !gameScreen->match->IsSpectator() && gameScreen->LevelData->allowDirectionChange);
}

void GameUI::Update() {
    if (!IsOpen() || !gameScreen) return;
    // Also while a result or the next round is awaited.
    if (MatchSession::IsOnline()) lostConnectionGo->SetActive(!gameScreen->match->IsConnected());
    // What follows reads the game itself, so it waits for a running one; the sign for a lost
    // connection above doesn't.
    if (!gameScreen->Running) return;
    const Game& game = *gameScreen->game;
    timerContainerGo->SetActive(game.timerEnabled);
    clock->ShowFrame(game, game.timerEnabled);
    const OnlineGhost* watched = gameScreen->match->ghosts->FindWatched();
    // ShowFrame has just written the game's time. For a watched ghost whose time isn't known that
    // must be replaced, so this has to come second.
    if (watched && !watched->IsTimeKnown()) clock->ShowUnknownTime();
    if (speedLabel->object->IsActive()) ShowSpeed();
    if (timerLabel->object->Parent()->IsActive()) timerLabel->SetText(MatchTexts::RemainingTime());
}

// Takes the length of the whole velocity, so falling counts as much as running. Without a
// character the label keeps its last text.
void GameUI::ShowSpeed() {
    if (gameScreen->Character) {
        speedLabel->SetText("{0:0.0} u/s", double(gameScreen->Character->velocity.Length()));
    }
}

// An ended game changes nothing here, so the clock and the speed stay as the ends of races and
// rounds have left them.
void GameUI::GameLogicStateChanged(GameLogicState previous) {
    const Game& game = *gameScreen->game;
    if (game.logicState == GameLogicState::ENDED) return;
    clock->GameLogicStateChanged(game, previous, 0, game.timerEnabled);
    speedLabel->object->SetActive(LocalData::Instance().settings.game.showSpeedMeter);
}

void GameUI::CharacterLapsChanged(int32_t laps) {
    clock->ShowLaps(*gameScreen->game, laps, gameScreen->game->GetTimeMillis());
}

// The two buttons stand in for each other; the next ResetState hides the hint and brings the plain
// one back if CanRestart allows it.
void GameUI::ShowHintRestartButton() {
    restartButton->SetActive(false);
    restartHintButton->SetActive(true);
}

// One that comes from another device while the run goes on counts at once.
void GameUI::UpdateBestRunUI() {
    levelInfo->ShowBestRun();
    clock->best = gameScreen->runs.ContextBestRun;
}

// Called when the one who is watched may have changed: a spectator can't restart, and the place
// shown is that of the player followed.
void GameUI::UpdateSpectateUI() {
    restartButton->SetActive(CanRestart());
    spectateBar->Update();
    matchPlace->Update();
}

// --- Starting again and leaving ---------------------------------------------------------------------------

bool GameUI::CanRestart() const {
    const MatchSession& match = *gameScreen->match;
    if (!gameScreen->Running || match.IsSpectator()) return false;
    const CharacterEntity* character = gameScreen->Character.Get();
    // Where death is final, a character in its normal state can still give up or go back. One that
    // has fallen needs a checkpoint: with id 0 the button goes, with id 7 it stays. One that has
    // won has no use for it.
    if (!match.IsDeathFinal() || !character) return true;
    return character->logicState == CharacterLogicState::NORMAL ||
           (character->logicState != CharacterLogicState::WON && character->checkpointEntityId != 0);
}

// Behind the finish there is nothing to return to.
void GameUI::OnClickRestart() {
    if (!gameScreen || !gameScreen->Running) return;
    CharacterEntity* character = gameScreen->Character.Get();
    const bool isUnderWay = character && gameScreen->game->logicState == GameLogicState::PLAYING;
    // A checkpoint comes before a full restart, in whatever mode; id 0 means that none has been
    // reached.
    if (isUnderWay && character->checkpointEntityId != 0) return character->ReviveAtCheckpoint();
    // Where death is final the level can't be started over. A character in its normal state gives
    // up instead, and otherwise the click does nothing.
    if (!gameScreen->match->IsDeathFinal()) return gameScreen->Restart();
    if (isUnderWay && character->logicState == CharacterLogicState::NORMAL) character->Die();
}

// Passes over the checkpoint to which a click would return. In the two modes named here it gives
// up the present try; in the others it starts the whole level again.
void GameUI::OnLongPressRestart() {
    if (!gameScreen || !gameScreen->Running) return;
    const GameMode mode = MatchSession::Mode();
    if (mode != GameMode::ROUNDS_RACE && mode != GameMode::TEAM_SURVIVAL_RACE) return gameScreen->Restart();
    CharacterEntity* character = gameScreen->Character.Get();
    if (character && gameScreen->game->logicState == GameLogicState::PLAYING &&
        character->logicState == CharacterLogicState::NORMAL) {
        character->Die();
    }
}

void GameUI::OnClickMenu() {
    if (IsOpen() && gameScreen) Leave(*gameScreen);
}

void GameUI::Leave(GameScreen& screen) {
    // Holds the screen by reference, and the lobby's question may run it later, so the screen has
    // to outlive that question.
    auto end = [&screen] { screen.EndPracticeSession(); };
    switch (Context::Instance()->origin) {
        case ContextOrigin::FIRST_LAUNCH:
            return;  // there is no menu yet to go back to
        case ContextOrigin::RANKED:
        case ContextOrigin::EVENT:
            return Ask(GetLeaveRaceQuestion(), OpenMenu);
        case ContextOrigin::LOBBY:
            return screen.match->lobbyGame.AskToLeave(end);
        case ContextOrigin::SUBMISSION:
        case ContextOrigin::DAILY_SUBMISSION:
        case ContextOrigin::BROADCAST_LEVELS:
            return OpenMenu();
        case ContextOrigin::EDITOR:
            return ReturnToEditor(screen);
        default:
            end();
    }
}

void GameUI::ReturnToEditor(const GameScreen& screen) {
    const std::shared_ptr<LevelData> level = screen.LevelData;
    // Stays null if none of the player's own levels has this id; the editor is then opened with
    // the level data alone.
    std::shared_ptr<LocalLevel> localLevel;
    for (const auto& own : LocalData::Instance().GetLocalLevelList().localLevels) {
        if (own->id == level->id) localLevel = own;
    }
    if (level->ravuLevel) {
        Screens::Instance().OpenRavuEditor(localLevel, level);
    } else {
        Screens::Instance().OpenEditor(localLevel, level);
    }
}

void GameUI::OnClickChangeDirection() {
    if (CharacterEntity* character = gameScreen->Character.Get())
        character->SetDirection(-character->direction);
}

// --- The ends of races and rounds -------------------------------------------------------------------------

void GameUI::HideRun() {
    clock->Hide();
    timerLabel->object->Parent()->SetActive(false);
    // A braced list needs one type throughout, hence the plain pointers taken out of the
    // references.
    for (const auto& element :
         {speedLabel->object, restartButton.Get(), restartHintButton.Get(), changeDirectionGo.Get()}) {
        element->SetActive(false);
    }
}

void GameUI::ShowStatus(const std::string& text) {
    HideRun();
    statusLabel->SetText(text);
    statusAnimController->PlayAnimation("Show");
}

void GameUI::ShowRaceFinished() { ShowStatus(Localization::Get("race_complete")); }

void GameUI::ShowTeamRaceFinished() { ShowStatus(Localization::Get("race_complete")); }

void GameUI::ShowTeamSurvivalRaceFinished() {
    // Only ENDED counts as won; every other state at this moment reads as eliminated. The context
    // must hold such a race.
    const bool isWon = Context::Instance()->teamSurvivalRace->state == TeamSurvivalRaceState::ENDED;
    ShowStatus(Localization::Get(isWon ? "race_complete" : "eliminated"));
}

void GameUI::ShowRoundsRaceRoundStarting() {
    HideRun();
    statusAnimController->object->SetActive(false);
}

void GameUI::ShowRoundsRaceRoundFinished() {
    // Rounds count from zero: round 0 is announced as 1.
    ShowStatus(Localization::Get("round_x_complete", Context::Instance()->roundsRace->round + 1));
}

void GameUI::ShowCupQualificationFinished() { ShowStatus(Localization::Get("qualification_complete")); }

void GameUI::ShowCupRoundFinished() {
    // A negative round stands for a cup that is over; otherwise round 2 is announced as 3.
    const int round = Context::Instance()->cup->round;
    ShowStatus(round < 0 ? Localization::Get("cup_ended") : Localization::Get("round_x_complete", round + 1));
}

void GameUI::ShowWaitingForTeam() { ShowStatus(Localization::Get("waiting_for_teammates")); }

// Only changes the words: unlike the others it neither hides the run nor plays the animation, so
// it builds on a status that is already shown.
void GameUI::ShowWaitingForResult() { statusLabel->SetText(Localization::Get("waiting_for_result")); }

}
