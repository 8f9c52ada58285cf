// What can be pressed over a game beside the ways to watch: starting again, leaving, lists of runs, ghosts,
// likes, and the tools of authors.
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/bots/AutorunListUI.h"
#include "src/features/match/bots/BotRunInfoUI.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/shared/core/Colors.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

namespace {

// A plain function, so that it can be handed to Ask as the answer to a confirmation.
void OpenMenu() { Screens::Instance().OpenMenu(); }

}

// --- Starting again and leaving ---------------------------------------------------------------------------

void GameUI::OnClickRestart() {
    // In most modes a press goes back to the checkpoint or, without one, starts the run over.
    // Rounds and team survival can't be started over from here: there it goes back to the
    // checkpoint or lets the character die, and just while the game is being played.
    if (!gameScreen || !gameScreen->Running) return;
    CharacterEntity* character = gameScreen->Character.Get();
    // An entity id of 0 means no checkpoint has been reached. The test for null is part of this
    // flag, so wherever it is true the character may be used.
    const bool hasCheckpoint = character && character->checkpointEntityId != 0;
    const GameMode mode = MatchSession::Mode();
    if (mode != GameMode::ROUNDS_RACE && mode != GameMode::TEAM_SURVIVAL_RACE) {
        hasCheckpoint ? character->ReviveAtCheckpoint() : gameScreen->Restart();
    } else if (character && gameScreen->game->logicState == GameLogicState::PLAYING) {
        if (hasCheckpoint) {
            character->ReviveAtCheckpoint();
        } else if (character->logicState == CharacterLogicState::NORMAL) {
            character->Die();
        }
    }
}

void GameUI::OnLongPressRestart() {
    // A long press passes over the checkpoint: it starts the whole run again or, in rounds and
    // team survival, lets the character die even where a short press would have revived it.
    if (!gameScreen || !gameScreen->Running) return;
    const GameMode mode = MatchSession::Mode();
    if (mode != GameMode::ROUNDS_RACE && mode != GameMode::TEAM_SURVIVAL_RACE) return gameScreen->Restart();
    CharacterEntity* character = gameScreen->Character.Get();
    if (character && gameScreen->game->logicState == GameLogicState::PLAYING &&
        character->logicState == CharacterLogicState::NORMAL) {
        character->Die();
    }
}

void GameUI::Back() {
    if (!IsOpen() || !gameScreen) return;
    // Holds a Ref of its own to the screen, because the lobby keeps this until its question is
    // answered and it shouldn't depend on what the member points to by then.
    auto end = [screen = gameScreen] { screen->EndPracticeSession(); };
    switch (Context::Instance()->origin) {
        case ContextOrigin::FIRST_LAUNCH:
            return;  // there is no menu yet to go back to
        // Ranked and event games ask first and go to the menu once confirmed; the ranked question
        // also warns of lost trophies.
        case ContextOrigin::RANKED:
            return Ask("leave_race_confirm_lose_trophies", OpenMenu);
        case ContextOrigin::EVENT:
            return Ask("leave_race_confirm", OpenMenu);
        case ContextOrigin::LOBBY:
            return gameScreen->match->lobbyGame.AskToLeave(end);
        case ContextOrigin::SUBMISSION:
        case ContextOrigin::DAILY_SUBMISSION:
        case ContextOrigin::BROADCAST_LEVELS:
            return OpenMenu();
        case ContextOrigin::EDITOR:
            return ReturnToEditor(*gameScreen);
        // Every other origin ends the session at once, without a question.
        default:
            end();
    }
}

void GameUI::ReturnToEditor(const GameScreen& screen) {
    const std::shared_ptr<LevelData> level = screen.LevelData;
    // Stays null when the player has no local level with this id, and the editor is then opened
    // with null. The loop doesn't stop at a match, so among several with the same id the last one
    // counts.
    std::shared_ptr<LocalLevel> localLevel;
    for (const auto& own : LocalData::Instance().GetLocalLevelList().localLevels) {
        if (own->id == level->id) localLevel = own;
    }
    // Whether the level carries a ravuLevel decides which editor opens; both get the local entry
    // and the level as it was tried.
    if (level->ravuLevel) {
        Screens::Instance().OpenRavuEditor(localLevel, level);
    } else {
        Screens::Instance().OpenEditor(localLevel, level);
    }
}

// --- The others, and runs ---------------------------------------------------------------------------------

void GameUI::OnClickPositions() {
    // The argument carries no value, just the type of the dialog, from which the lambda's template
    // parameter is deduced. FindOpen gives null when no such dialog is open, so a second press
    // closes what the first one opened.
    auto toggle = []<class Page>(std::type_identity<Page>) {
        Page* open = Dialogs::FindOpen<Page>();
        open ? open->Close() : Dialogs::Get<Page>().Open();
    };
    // There is no default, so a mode added to GameMode does nothing here until it gets a case of
    // its own.
    switch (MatchSession::Mode()) {
        case GameMode::PRACTICE:
            return toggle(std::type_identity<PracticePositionsUIBase>());
        case GameMode::RACE:
            return toggle(std::type_identity<RacePositionsUIBase>());
        case GameMode::TEAM_RACE:
            return toggle(std::type_identity<TeamRacePositionsUIBase>());
        case GameMode::TEAM_SURVIVAL_RACE:
            return toggle(std::type_identity<TeamSurvivalRacePositionsUIBase>());
        case GameMode::CUP:
            return toggle(std::type_identity<CupPositionsUIBase>());
        case GameMode::ROUNDS_RACE:
            return;  // its standings come after each round
    }
}

void GameUI::OnClickRunBrowser() {
    // Authors go straight to the replay of a chosen run, without the question that
    // ConfirmViewReplay asks in other places.
    if (Context::Instance()->origin == ContextOrigin::EDITOR) {
        const std::shared_ptr<LevelData> level = gameScreen->LevelData;
        // The callback shares ownership of the level, so it stays alive while the list is open.
        // The replay context is fetched when a run is chosen, not when the list opens.
        Dialogs::Get<EditorRunBrowserUIBase>().Open(
            level->id, false, [this, level](std::shared_ptr<RunData> run) {
                Screens::Instance().OpenReplay(run, level, gameScreen->GetReplayContext());
            });
    } else if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        ShowTeamSurvivalRunBrowser();
    } else {
        ShowRunBrowser();
    }
}

void GameUI::OnLongPressRunBrowser() {
    // The editor has its own list of runs, so there is no choice to offer. Elsewhere both lists
    // are offered whatever the mode, while a short press picks the one that fits it.
    if (Context::Instance()->origin == ContextOrigin::EDITOR) return;
    TooltipController::Instance().Open(
        *bestTimeGo, TooltipSide::BOTTOM, false,
        {{.key = "leaderboard", .callback = [this] { ShowRunBrowser(); }},
         {.key = "coop_leaderboard", .callback = [this] { ShowTeamSurvivalRunBrowser(); }}});
}

void GameUI::ShowRunBrowser() {
    const std::shared_ptr<LevelData> level = gameScreen->LevelData;
    Dialogs::Get<RunBrowserUIBase>().Open(
        RunBrowserData(*level), false, [this, level](std::shared_ptr<RunData> run) {
            // The run and the level are copied into the inner callback, because the question may
            // be answered long after this one has returned.
            ConfirmViewReplay(
                [=, this] { Screens::Instance().OpenReplay(run, level, gameScreen->GetReplayContext()); });
        });
}

void GameUI::ShowTeamSurvivalRunBrowser() {
    const std::shared_ptr<LevelData> level = gameScreen->LevelData;
    const Context& context = *Context::Instance();
    // Picks which list of team runs to show. Outside team survival it stays "team_2", as when the
    // tooltip opens this during another mode; an event has a list of its own, and a race of three
    // players gives "team_3".
    std::string tag = "team_2";
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        if (context.origin == ContextOrigin::EVENT) {
            tag = "event";
        } else if (context.teamSurvivalRace) {
            tag = "team_" + std::to_string(context.teamSurvivalRace->players.size());
        }
    }
    // A team's runs arrive together and go into one replay, where ShowRunBrowser passes a single
    // run.
    Dialogs::Get<TeamSurvivalRunBrowserUIBase>().Open(
        {level->id, level->version, tag}, [this, level](std::vector<std::shared_ptr<RunData>> runs) {
            ConfirmViewReplay(
                [=, this] { Screens::Instance().OpenReplay(runs, level, gameScreen->GetReplayContext()); });
        });
}

// Whoever watches a replay leaves the game.
void GameUI::ConfirmViewReplay(std::function<void()> callback) {
    // The callback opens the replay. It runs at once where nothing is lost by leaving, and
    // otherwise waits for a yes.
    switch (Context::Instance()->origin) {
        case ContextOrigin::LOBBY:
            // The callback is handed to LeaveLobby instead of being run here, so leaving the lobby
            // comes before the replay.
            return Ask("leave_lobby_confirm",
                       [=, this] { gameScreen->match->lobbyGame.LeaveLobby(callback); });
        case ContextOrigin::EVENT:
            if (MatchSession::Mode() != GameMode::CUP) return Ask("leave_race_confirm", callback);
            // During a cup the callback is dropped: the player gets a message and stays in the
            // game.
            return ShowAlert("cant_watch_replays_now");
        case ContextOrigin::RANKED:
            return Ask("leave_race_confirm_lose_trophies", callback);
        default:
            callback();
    }
}

void GameUI::OnClickPracticeGhost() {
    const LevelData& level = *gameScreen->LevelData;
    // The dialog answers with a run or with null, and null turns the ghost off. The label is
    // written afterwards because it reads the ghost from the screen.
    auto choose = [this](std::shared_ptr<RunData> run) {
        run ? gameScreen->SetPracticeGhostRun(std::move(run)) : gameScreen->DisablePracticeGhost();
        UpdatePracticeGhostInfoUI();
    };
    // Tells the dialog whether a ghost is set at present; lists opened to watch a replay pass
    // false in this place.
    const bool hasGhost = bool(gameScreen->PracticeGhost);
    if (Context::Instance()->origin == ContextOrigin::EDITOR) {
        Dialogs::Get<EditorRunBrowserUIBase>().Open(level.id, hasGhost, choose);
    } else {
        Dialogs::Get<RunBrowserUIBase>().Open(RunBrowserData(level), hasGhost, choose);
    }
}

// --- The level --------------------------------------------------------------------------------------------

void GameUI::OnClickLike() {
    // The id is copied and the wanted value settled before the request, so the answer is applied
    // to the level that was pressed even if another has been loaded since.
    const std::string levelId = gameScreen->LevelData->id;
    const bool like = !DataController::Instance().GetLevelProgress(levelId).like;
    // The spinner takes the button's place, so a second press can't send another request while the
    // first is under way.
    auto wait = [this](bool value) {
        likeButton->SetActive(!value);
        likeSpinnerGo->SetActive(value);
    };
    wait(true);
    LevelService::SetLevelLike(levelId, like, [=, this](LevelServiceResult result) {
        // Comes before the look at the result, so that the button returns after a failure too.
        wait(false);
        if (result != LevelServiceResult::SUCCESS) {
            return ShowProblem(result);
        }
        // Looked up afresh when the answer arrives, and changed just on success, so a failed
        // request leaves the heart as it was. Taking a like back leaves the old likeDate in place.
        LevelProgress& progress = DataController::Instance().GetLevelProgress(levelId);
        progress.like = like;
        if (like) progress.likeDate = DateTime::Now();
        // The overlay may have been closed in the meantime; the progress is stored all the same,
        // and just the drawing is left out.
        if (IsOpen()) UpdateLevelInfoUI();
        Analytics::LogEvent(like ? Analytics::EVENT_LIKE_LEVEL : Analytics::EVENT_UNLIKE_LEVEL);
    });
}

void GameUI::OnClickShare() {
    const LevelData& level = *gameScreen->LevelData;
    LinkController::Instance().ShareLevel(level.id, level.version);
}

// --- The character and the view ---------------------------------------------------------------------------

void GameUI::OnClickChangeDirection() {
    // Without a character the press does nothing, as with OnClickRevive below.
    if (CharacterEntity* character = gameScreen->Character.Get())
        character->SetDirection(-character->direction);
}

void GameUI::OnClickRevive() {
    if (CharacterEntity* character = gameScreen->Character.Get()) character->Revive();
}

void GameUI::OnClickFreeCamera() {
    FreeCamera& free = gameScreen->gameCamera->free;
    free.IsOn() ? free.Stop() : free.Start(false);
    // Reads the state back from the camera, so the button and the overlay follow what the camera
    // really does.
    UpdateEditorToolsUI();
}

void GameUI::OnClickTeleport() {
    // Sets the mode alone; the press on the overlay does the moving. Teleport doesn't clear the
    // flag, so the character can be moved again and again until this button is pressed once more
    // or the overlay closes.
    teleport = !teleport;
    UpdateEditorToolsUI();
}

void GameUI::UpdateEditorToolsUI() {
    // Draws the camera from its own state and the teleport button from the flag, so it can be
    // called at any time after either changes. It needs a screen with a camera.
    const bool isFree = gameScreen->gameCamera->free.IsOn();
    const Color selected = GetColors().selectedColor;
    ShowFreeCamera(isFree);
    editorFreeCameraImage->SetColor(isFree ? selected : Color::White());
    editorTeleportOverlayGo->SetActive(teleport);
    editorTeleportImage->SetColor(teleport ? selected : Color::White());
    if (isFree && !LocalData::Instance().freeCameraTutorialShown) Run(ShowFreeCameraTutorial());
}

Routine GameUI::ShowFreeCameraTutorial() {
    // Set and saved before the animation starts: UpdateEditorToolsUI may be called again during
    // the three seconds and must not start a second one, and leaving midway doesn't bring the
    // tutorial back.
    LocalData::Instance().freeCameraTutorialShown = true;
    LocalData::Save();
    freeCameraTutorialAnimController->PlayAnimation("Open");
    co_await RealSeconds(3);
    freeCameraTutorialAnimController->PlayAnimation("Close", true);
}

// What fingers do on the overlays.
void GameUI::OnCreate() {
    auto& view = *freeCameraOverlayGo->Get<PointerHandlerZone>();
    view.onPointerHandlerDown.Add(this, [this](PointerEvent& event) {
        // While a finger moves the view, the game takes no input, so the same drag doesn't steer
        // the character. The handler for the release turns it on again, so the two must stay
        // paired.
        gameScreen->input->Disabled = true;
        gameScreen->gameCamera->free.OnPointerDown(event);
    });
    view.onPointerHandlerUp.Add(this, [this](PointerEvent& event) {
        gameScreen->input->Disabled = false;
        gameScreen->gameCamera->free.OnPointerUp(event);
    });
    view.onPointerHandlerDrag.Add(
        this, [this](PointerEvent& event) { gameScreen->gameCamera->free.OnDrag(event); });
    view.onPointerHandlerScroll.Add(
        this, [this](PointerEvent& event) { gameScreen->gameCamera->free.OnScroll(event); });
    // This overlay is active just while teleport is set, so the handler needn't test the flag.
    editorTeleportOverlayGo->Get<PointerHandlerZone>()->onPointerHandlerDown.Add(
        this, [this](PointerEvent& event) { Teleport(event.position); });
}

void GameUI::Teleport(Vector2 screenPosition) {
    CharacterEntity* character = gameScreen->Character.Get();
    if (!character) return;
    // Comes before the position is written, so that wherever reviving puts the character, the
    // pressed point wins. The velocity is cleared so that it doesn't fly on with its old speed,
    // and the transform is brought into line last, once the position is final.
    character->Revive();
    character->pos = gameScreen->gameCamera->free.GetWorldPos(screenPosition);
    character->SetVelocity({});
    character->SynchronizeTransform();
}

// --- Written and recorded runs ----------------------------------------------------------------------------

void GameUI::OnClickAutoruns() { Dialogs::Get<AutorunListUI>().Open(); }

void GameUI::OnClickToggleAutorunSpeed() {
    static constexpr int FASTEST = 5;  // steps of the game for one of time
    int& speed = gameScreen->autoruns->AutorunSpeed;
    // Goes 1, 2, 3, 4, 5 and back to 1; a value outside that range, such as 0 or 9, also becomes
    // 1. As speed is a reference, this changes the controller itself.
    speed = speed >= 1 && speed < FASTEST ? speed + 1 : 1;
    UpdateToolsUI();
}

void GameUI::OnClickToggleBotRunDifficulty() {
    BotRunDifficulty& difficulty = gameScreen->autoruns->BotRunDifficulty;
    // Steps through the values and wraps round: with three of them, 2 is followed by 0. This
    // relies on the enum counting from 0 without gaps.
    difficulty = BotRunDifficulty((int(difficulty) + 1) % EnumCount<BotRunDifficulty>());
    UpdateToolsUI();
}

void GameUI::OnClickUploadBotRun() { gameScreen->autoruns->UploadBotRun(); }

void GameUI::OnClickBotRunInfo() {
    SpinnerController::Instance().Open();
    const LevelData& level = *gameScreen->LevelData;
    // The callback captures nothing, so it doesn't matter whether this overlay is still open when
    // the answer comes.
    RunService::GetBotRuns(level.id, level.version, [](RunServiceResult result, std::vector<BotRun> runs) {
        // Closed before the result is looked at, so that the spinner doesn't stay over the message
        // about a failure.
        SpinnerController::Instance().Close();
        if (result != RunServiceResult::SUCCESS) {
            return ShowProblem(result);
        }
        Dialogs::Get<BotRunInfoUI>().Open(std::move(runs));
    });
}

}
