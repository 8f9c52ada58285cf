/*
 * Fills the overlay of a running game from state held elsewhere: the screen, the match session,
 * the context and the player's data. Open has to come first, since it stores the screen the other
 * methods read; ResetState then sets up what depends on the mode and the level. Update rewrites
 * what moves with time, while a new lap or a new state of the game comes in through a method of
 * its own. Whether a widget is active also serves as memory: Update looks at it to decide if the
 * speed, the timer and the editor info need refreshing. Close takes back the requests Open made to
 * the shell.
 */
#include "src/features/match/GameUI.h"

#include <cmath>

#include "engine/data/NumberText.h"
#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/social/ShellButtons.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(GameUI)

namespace {

constexpr const char* PAGE = "game";  // as the buttons of the shell know this one

// Under the default rounding mode 12.5 gives "12" and 13.5 gives "14".
std::string Points(double value) { return std::to_string(std::lrint(value)); }  // halves to the even one

}

void GameUI::Open(GameScreen& screen) {
    // Stored before BaseUI::Open, so the screen is already there for whatever opening sets off.
    gameScreen = &screen;
    BaseUI::Open();
    const Context& context = *Context::Instance();
    const bool isTutorial = screen.IsTutorial();
    menuButton->SetActive(!isTutorial);
    tutorialGo->SetActive(isTutorial);
    bestTimeGo->SetActive(!isTutorial);
    if (isTutorial) {
        const StockLevels& levels = GetCatalogues().levels;
        // The index counts from 0, so the first of five tutorial levels reads "1/5".
        int step = levels.GetTutorialLevelIndex(screen.LevelData->id) + 1;
        tutorialStepLabel->SetText(std::to_string(step) + "/" + std::to_string(levels.tutorialLevels.size()));
    }
    positionGo->SetActive(MatchSession::IsOnline());
    positionIconImage->SetSprite(MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE ? membersSprite
                                                                                      : rankingSprite);
    // Has to come before UpdatePositionUI; the other way round the dashes would wipe out a
    // position just written.
    positionLabel->SetText("--");  // until the match is known
    UpdatePositionUI();
    UpdateBestRunUI();

    HideRun();
    // Clears what the last game left on. ResetState shows the ranked, level and ghost parts again
    // where they apply, and Update the one for a lost connection.
    for (const auto& hidden : {lostConnectionGo, rankedGo, levelInfoGo, practiceGhostInfoGo, spectateGo}) {
        hidden->SetActive(false);
    }
    ShowFreeCamera(false);
    // Both the cup and its spectated player may be absent, so each is tested before the player is
    // read.
    if (context.cup && context.cup->spectatedPlayer) {
        SpectatedPlayerChanged(*context.cup->spectatedPlayer);
    } else {
        UpdateSpectateUI();
    }
    statusAnimController->object->SetActive(false);
    freeCameraTutorialAnimController->object->SetActive(false);
    slideToast->Hide();

    const bool isEditor = context.origin == ContextOrigin::EDITOR;
    editorInfoGo->SetActive(isEditor);
    editorInfoLabel->SetText("");
    editorToolsGo->SetActive(isEditor);
    if (isEditor) UpdateEditorToolsUI();
    editorTeleportOverlayGo->SetActive(false);
    UpdateToolsUI();

    const auto& room = DataController::Instance().UserRoom;
    // Group and lobby are tested apart, so a room can ask for both buttons, one or neither.
    if (room && !room->groupId.empty()) ShellButtons::Instance().groupButton->AddRequest(PAGE);
    if (room && !room->lobbyId.empty()) ShellButtons::Instance().lobbyButton->AddRequest(PAGE);
}

void GameUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    // Stops a change of the watched player that is still waiting out its delay, so it can't go
    // through once the overlay is closed.
    cupSpectateChange.Stop();
    spectateInfo.reset();
    // If this stayed set, the next opening from the editor would colour the teleport button as if
    // it were on.
    teleport = false;
    slideToast->Hide();
    // A null screen means the overlay was closed without having been opened, and there is no
    // camera view to put back.
    if (gameScreen) ShowFreeCamera(false);
    ShellButtons::Instance().groupButton->RemoveRequest(PAGE);
    ShellButtons::Instance().lobbyButton->RemoveRequest(PAGE);
}

void GameUI::ResetState() {
    // Neither the screen nor its level is tested for null here, so Open must have run and the
    // level must be loaded.
    const LevelData& level = *gameScreen->LevelData;
    // A new run records from nothing, and the old size would make the growth negative. With the
    // time at 0 as well, the editor info is due at the next Update.
    lastReplaySize = 0;
    lastEditorInfoTime = 0;
    UpdateBestRunUI();
    const GameMode mode = MatchSession::Mode();
    const bool hasTimer = mode != GameMode::PRACTICE && mode != GameMode::TEAM_SURVIVAL_RACE;
    // The label's parent is switched, not the label itself, and Update asks that same parent
    // whether the time needs writing.
    timerLabel->object->Parent()->SetActive(hasTimer);
    if (hasTimer) timerLabel->SetText(MatchTexts::RemainingTime());
    statusAnimController->object->SetActive(false);
    // Set before Reset so that the clock starts over with the right run. This is ContextBestRun,
    // whereas the label of the best time shows BestRun.
    clock->best = gameScreen->ContextBestRun;
    clock->Reset();
    speedLabel->object->SetActive(LocalData::Instance().settings.game.showSpeedMeter);
    speedLabel->SetText("0 u/s");
    restartButton->SetActive(CanRestart());
    restartHintButton->SetActive(false);
    changeDirectionGo->SetActive(!gameScreen->match->IsSpectator() && level.allowDirectionChange);

    const bool isRanked = DataController::Instance().IsRankedLevel(level.id, level.version);
    rankedGo->SetActive(isRanked);
    if (isRanked) UpdateRankedUI();
    const bool isTutorial = gameScreen->IsTutorial();
    levelInfoGo->SetActive(!isTutorial);
    if (!isTutorial) UpdateLevelInfoUI();
    practiceGhostInfoGo->SetActive(!isTutorial && mode == GameMode::PRACTICE);
    if (!isTutorial) UpdatePracticeGhostInfoUI();
}

void GameUI::Update() {
    // While the game isn't running, the labels keep what was last written.
    if (!IsOpen() || !gameScreen || !gameScreen->Running) return;
    const Game& game = *gameScreen->game;
    timerContainerGo->SetActive(game.timerEnabled);
    clock->ShowFrame(game, game.timerEnabled);
    if (speedLabel->object->IsActive()) ShowSpeed();
    if (timerLabel->object->Parent()->IsActive()) timerLabel->SetText(MatchTexts::RemainingTime());
    if (MatchSession::IsOnline()) lostConnectionGo->SetActive(!gameScreen->match->IsConnected());
    // UpdateEditorInfo stores the time of its look, which spaces the looks: after one at 10.0 the
    // next comes once real time is past 10.5.
    if (editorInfoGo->IsActive() && GetClock().realTime > lastEditorInfoTime + EDITOR_INFO_DELAY) {
        UpdateEditorInfo();
    }
}

void GameUI::ShowSpeed() {
    // Without a character the last text stays. A velocity of (3, 4) has length 5 and reads "5.0
    // u/s".
    if (gameScreen->Character) {
        speedLabel->SetText("{0:0.0} u/s", double(gameScreen->Character->velocity.Length()));
    }
}

void GameUI::GameLogicStateChanged(GameLogicState previous) {
    const Game& game = *gameScreen->game;
    // The clock isn't told of the end from here, and the speed meter stays as it was.
    if (game.logicState == GameLogicState::ENDED) return;
    clock->GameLogicStateChanged(game, previous, 0, game.timerEnabled);
    // Read again at each such change, so a setting switched during a game shows from the next
    // state on.
    speedLabel->object->SetActive(LocalData::Instance().settings.game.showSpeedMeter);
}

void GameUI::CharacterLapsChanged(int32_t laps) {
    clock->ShowLaps(*gameScreen->game, laps, gameScreen->game->GetTimeMillis());
}

void GameUI::ShowHintRestartButton() {
    // The two buttons stand in for each other; ResetState hides the hint again and asks CanRestart
    // about the plain one.
    restartButton->SetActive(false);
    restartHintButton->SetActive(true);
}

// --- What is known of the level ---------------------------------------------------------------------------

void GameUI::UpdateBestRunUI() {
    const std::optional<RunTimeData>& best = gameScreen->BestRun;
    bestTimeLabel->SetText(best ? StringUtils::GetRunTimeString(best->time) : "--:---");
}

void GameUI::UpdateRankedUI() {
    const DataController& data = DataController::Instance();
    const LevelData& level = *gameScreen->LevelData;
    const RankedLevelParams* params = data.TryGetRankedLevelParams(level.id, level.version);
    const UserRankedLevel* own = data.TryGetUserRankedLevel(level.id, level.version);
    // Needs the level's parameters as well as the player's own result; if either is missing,
    // dashes are shown.
    rankedSpeedPointLabel->SetText(params && own ? Points(own->speedPoints) : "--");
    rankedMaxSpeedPointLabel->SetText(params ? Points(params->maxSpeedPoints) : "--");
}

void GameUI::UpdateLevelInfoUI() {
    const LevelData& level = *gameScreen->LevelData;
    const ContextOrigin origin = Context::Instance()->origin;
    DataController& data = DataController::Instance();
    // Likes and shares are for levels made by players, so levels still being edited or submitted,
    // stock, ranked and secret skin levels are ruled out. The ranked test goes by id alone,
    // whatever the version, unlike the one in ResetState.
    const bool isOfPlayers = origin != ContextOrigin::EDITOR && origin != ContextOrigin::SUBMISSION &&
                             origin != ContextOrigin::DAILY_SUBMISSION &&
                             !GetCatalogues().levels.Find(level.id) && !data.IsRankedLevel(level.id) &&
                             !Contains(data.ServerConstants->secretSkinLevelIds, level.id);
    likeGo->SetActive(isOfPlayers);
    shareGo->SetActive(isOfPlayers && origin != ContextOrigin::EVENT);
    if (isOfPlayers) {
        const bool isLiked = data.GetLevelProgress(level.id).like;
        likeIcon->SetColor(isLiked ? GetColors().likedColor : Color::White());
    }
    levelNameLabel->SetText(level.levelName);
    // Version 1 goes unmarked and version 3 reads "v3"; a level without a name shows no version
    // either.
    const bool hasVersion = !level.levelName.empty() && level.version >= 2;
    levelVersionLabel->SetText(hasVersion ? "v" + std::to_string(level.version) : "");
}

void GameUI::UpdatePracticeGhostInfoUI() {
    const auto& ghost = gameScreen->PracticeGhost;
    practiceGhostLabel->SetText(ghost ? std::string(StringUtils::GetRunTimeString(ghost->runData->time))
                                      : Localization::Get("no_ghost"));
}

// --- For authors ------------------------------------------------------------------------------------------

void GameUI::UpdateEditorInfo() {
    const int64_t size = gameScreen->ReplaySize(),
                  limit = DataController::Instance().ServerConstants->maxReplaySize;
    // The factor is one second divided by EDITOR_INFO_DELAY, so the two must change together.
    const int64_t growth = (size - lastReplaySize) * 2;  // bytes a second, as it looks twice a second
    std::string left = "--";
    if (growth >= 1) {
        // With 300,000 bytes now, 250,000 at the last look and a limit of 1,000,000, growth is
        // 100,000 a second and 7 seconds are left. The division is in whole numbers and drops
        // fractions. A replay that hasn't grown keeps the dashes, which also avoids dividing by
        // zero.
        left = StringUtils::GetDurationString(TimeSpan::FromSeconds(double((limit - size) / growth)),
                                              DurationFormat::ABBREVIATION);
    }
    const double percent = limit > 0 ? double(size) * 100 / double(limit) : 0;
    editorInfoLabel->SetText(StringUtils::FormatByteSize(size) + " / " + StringUtils::FormatByteSize(limit) +
                             "\n" + StringUtils::FormatByteSize(growth) + "/s\n" + left + " (" +
                             FormatNumber(percent, "0.0") +
                             "%)\nScripts: " + std::to_string(gameScreen->game->GetRunningScriptCount()));
    // Stored last, since the growth above is measured against the previous size.
    lastReplaySize = size;
    lastEditorInfoTime = GetClock().realTime;
}

// Autoruns help to test a level, and to make the runs of bots.
void GameUI::UpdateToolsUI() {
    const AutorunController& autoruns = *gameScreen->autoruns;
    const bool isRunner = autoruns.BotRunner();
    // Bot runners get the autoruns in any context, others just in the editor; the tools for bot
    // runs below are for runners alone.
    autorunGo->SetActive(isRunner || Context::Instance()->origin == ContextOrigin::EDITOR);
    autorunSpeedLabel->SetText("x" + std::to_string(autoruns.AutorunSpeed));
    botRunGo->SetActive(isRunner);
    botRunDifficultyLabel->SetText(GetText(autoruns.BotRunDifficulty));
}

}
