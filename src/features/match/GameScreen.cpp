/*
 * Runs one level from opening to leaving. Open prepares the level and either hands over to the
 * match session or builds the level itself; BuildLevel then waits for the camera's flight and the
 * lesson before BeginToPlay or the match goes on. Restart puts game, camera, input, display and
 * recording back to a common beginning, FixedUpdate advances them in fixed steps, and Update draws
 * and watches the course. Running gates restarts, steps and frames, and ShutdownGame clears it
 * with the rest of the state when the screen closes.
 */
#include "src/features/match/GameScreen.h"

#include "engine/base/Random.h"
#include "engine/base/TextHash.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/render/GameCamera.h"
#include "src/client/render/GameInput.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/render/character/Rivals.h"
#include "src/client/render/character/SkinInteractionController.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/ui/UIUtils.h"
#include "src/client/ui/debug/DebugInfo.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/DialogController.h"
#include "src/features/match/PracticeGhost.h"
#include "src/features/match/PracticePlaces.h"
#include "src/features/match/RunRecording.h"
#include "src/features/match/TutorialController.h"
#include "src/features/match/bots/AutorunController.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/items/HiddenItems.h"
#include "src/features/match/online/ConnectionInfo.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(GameScreen)

namespace {

// The very first screen may be the one that can't be opened.
void ShowSomething() {
    if (!Screens::Instance().CurrentScreen()) Screens::Instance().OpenMenu();
}

Analytics::Parameters DescribeLevel(const LevelData& level) {
    // Names are given for catalogue levels alone; other levels send an empty name and are told
    // apart by id.
    return {
        {"level_id", level.id},
        {"stock_level_name", GetCatalogues().levels.Find(level.id) ? level.levelName : ""}};
}

}

GameScreen::GameScreen() = default;
GameScreen::~GameScreen() = default;

GameScreen& GameScreen::Instance() {
    static Ref<GameScreen> found;
    // The found screen is cached for later calls; once the Ref no longer holds, the scenes are
    // searched again and the first one with a game screen wins.
    if (!found) {
        for (const auto& scene : Runtime::Current().Scenes()) {
            if (!found) found = scene->Root().GetInTree<GameScreen>();
        }
    }
    if (!found) throw MissingValueError("no scene has a game screen");
    return *found;
}

void GameScreen::OnStart() {
    DialogController::Instance().onLogin.Add(this, [] { Dialogs::Get<LoginUIBase>().Open(); });
    // Unsent runs are kept as the app pauses, since the system may end it from there without
    // another call.
    Application::Current().onPaused.Add(this, [this](bool paused) {
        if (paused) runs.KeepUnsent();
    });
    if (!skinInteractions) return;
    // Builds the list at each call rather than once, because ghosts come and go and Character is
    // replaced with each level.
    skinInteractions->findCharacters = [this] {
        std::vector<InteractingCharacter> characters;
        if (Character) characters.push_back({Character, CharacterView});
        for (const auto& [playerId, ghost] : match->ghosts->All) {
            characters.push_back({ghost.character, ghost.characterView});
        }
        return characters;
    };
}

// --- The start --------------------------------------------------------------------------------------------

void GameScreen::Play(const StockLevel& stockLevel, ContextOrigin origin) {
    auto open = [=, contextId = Context::Instance()->id](
                    LevelLoaderResult result, std::shared_ptr<Brastel::LevelData> level,
                    std::exception_ptr exception) {
        if (Context::Instance()->id != contextId) return;  // the player has gone elsewhere meanwhile
        if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception, ShowSomething);
        level->UpdateLevelInfo(stockLevel);
        Screens::Instance().OpenGame(
            std::move(level), Context::ForPractice(origin, stockLevel.id, stockLevel.version));
    };
    LevelLoaderController::Instance().LoadLevel(stockLevel.id, stockLevel.version, open);
}

void GameScreen::Open(std::shared_ptr<Brastel::LevelData> levelData) {
    Screen::Open();
    // Set before the steps below, since IsTutorial and TellOfLevel read it.
    LevelData = std::move(levelData);
    const Context& context = *Context::Instance();
    Log::Info(
        "play level id=" + LevelData->id + " version=" + std::to_string(LevelData->version) +
        " serializationVersion=" + std::to_string(LevelData->serializationVersion) +
        " origin=" + std::string(EnumName(context.origin)) +
        " gameMode=" + std::string(EnumName(context.gameParams->gameMode)));
    levelStartTime = GetClock().realTime;
    gameRenderer->PrepareLevel(LevelData);
    tutorialController->Enabled = IsTutorial();
    runs.LevelOpened();
    const bool isTest = context.origin == ContextOrigin::EDITOR;
    // Offline the level is built right here; online the match session takes over, and BuildLevel
    // ends in its EnterStage instead of BeginToPlay.
    if (MatchSession::IsOnline()) {
        match->Open();
    } else {
        StartLevel(!isTest);
        if (!isTest) PresenceManager::Instance().SetPresence(PresenceState::PRACTICE);
    }
    TellOfLevel();
}

void GameScreen::TellOfLevel() {
    const Context& context = *Context::Instance();
    Analytics::Parameters parameters = DescribeLevel(*LevelData);
    parameters.emplace_back("origin", Json(context.origin));
    parameters.emplace_back("gameMode", Json(context.gameParams->gameMode));
    parameters.emplace_back("is_ranked_level", Session().IsRankedLevel(LevelData->id, LevelData->version));
    Analytics::LogEvent(Analytics::EVENT_PLAY_LEVEL, parameters);
}

void GameScreen::StartLevel(bool animate) { Run(BuildLevel(animate)); }

// A coroutine: at each co_await the frames go on while the level is already in view, and
// isLevelBuilt stays false until both waits are over. Close stops the routines first, so this
// can't go on with a level that is being taken down.
Routine GameScreen::BuildLevel(bool animate) {
    Dialogs::Get<GameUI>().Open(*this);
    if (overlays) gameRenderer->AddOverlays(*overlays);
    Character = gameRenderer->BuildLevel(LevelData);
    input->Initialize(LevelData->allowDirectionChange);
    runs.LevelBuilt();
    if (Character) {
        // Outlives Character: a spectator's character is removed below, while the tile data stays
        // until ShutdownGame.
        CharacterTileData = Character->tileData;
        Character->SaveState(BaseCharacterState.emplace());
    }
    const bool isSpectator = match->IsSpectator();
    // The camera is set up while the character still stands at the start; RemoveCharacter then
    // detaches it from the camera and hands it on to the watched ghosts.
    if (isSpectator) {
        gameCamera->Initialize(false);  // looks at the start, where everybody stands
        RemoveCharacter();
        match->spectating->UpdateCamera();
        Dialogs::Get<GameUI>().UpdateSpectateUI();
    } else if (Character) {
        CharacterView = Character->Get<CharacterEntityView>();
        CharacterView->Dress(*Session().User);
    }
    match->LevelBuilt();
    PlayLevelMusic();
    if (skinInteractions) skinInteractions->Initialize();
    if (!isSpectator) {
        RoutineHandle flight = gameCamera->Initialize(animate && !LevelData->disableStartAnimation);
        co_await flight;
    }
    if (tutorialController->Enabled) {
        RoutineHandle lesson = tutorialController->LevelStarted();
        co_await lesson;
    }
    isLevelBuilt = true;
    if (MatchSession::IsOnline()) {
        match->EnterStage();
    } else {
        BeginToPlay();
    }
}

void GameScreen::PlayLevelMusic() {
    // A portal's music goes before the level's own.
    const auto portal = match->hiddenItems->PortalMusic();
    Audio::PlayMusic(portal ? portal : Assets::Instance().GetLevelMusic(*LevelData), AudioGroup::GAME_MUSIC);
}

void GameScreen::OpenDisplay() {
    auto& display = Dialogs::Get<GameUI>();
    if (!display.IsOpen()) display.Open(*this);
}

// --- Runs -------------------------------------------------------------------------------------------------

void GameScreen::BeginToPlay() {
    // Restart returns at once unless Running is set, so the order matters.
    Running = true;
    Restart();
}

int64_t GameScreen::GetSeed(const Context& context) {
    const bool isShared = context.gameParams &&
                          context.gameParams->gameMode == GameMode::TEAM_SURVIVAL_RACE &&
                          context.teamSurvivalRace;
    // Everybody in a team survival race hashes the same race id and so gets the same seed, again
    // at each restart; otherwise each run draws a new one.
    return isShared ? TextHash(context.teamSurvivalRace->id) : Random::AnyInt();
}

// Puts the level back to its start in a fixed order: the old run is finished first, while the game
// still holds its state, then the parts are reset, and after that the new run begins. Does nothing
// before BeginToPlay or once the screen has closed.
void GameScreen::Restart() {
    if (!Running) return;
    runs.Finalize(RunEnd::FINISHED_OR_RESTARTED);
    if (tutorialController->Enabled) tutorialController->ResetState();
    runs.Prepare();
    Trajectory.clear();
    GetClock().SetTimeScale(1);
    game->ResetState(true);
    gameRenderer->ResetState();
    gameCamera->Restart();
    input->ResetState();
    Dialogs::Get<GameUI>().ResetState();
    // The ghost is rewound against the Bases of the current recording; SetPracticeGhostRun takes
    // no ghost without a recording.
    if (PracticeGhost) MovePracticeGhost([this] { PracticeGhost->Rewind(runs.Recording()->Bases); });
    gameTimeScale = game->timeScale;
    course.Begin();
    // The exchange stands first, so the flag is cleared in either case. A level with default music
    // that no script has changed keeps playing it through restarts.
    if (std::exchange(game->scripts->hasChangedMusic, false) || !LevelData->defaultMusic) PlayLevelMusic();

    // Seeded before the start scripts, so that whatever they draw comes from this seed.
    game->SetRandomSeed(GetSeed(*Context::Instance()));
    game->ProcessLevelStartScriptActivations();
    // The start scripts may have changed the time scale, and the first step must already have its
    // length.
    FollowTimeScale();
    match->RunBegins();
    runs.Begin();
    autoruns->RunBegins();
    if (tutorialController->Enabled) tutorialController->LevelRestarted();
}

// Keeps the current Context, where Play makes a new one for practice. Both arguments are copied
// into the callbacks, so a retry asks for the same level.
void GameScreen::ChangeLevel(std::string levelId, int32_t levelVersion) {
    auto open = [=, this, contextId = Context::Instance()->id](
                    LevelLoaderResult result, std::shared_ptr<Brastel::LevelData> level,
                    std::exception_ptr exception) {
        if (!IsOpen() || Context::Instance()->id != contextId) return;  // the player has gone elsewhere
        if (level) {
            if (const StockLevel* stock = GetCatalogues().levels.Find(levelId))
                level->UpdateLevelInfo(*stock);
            return Screens::Instance().OpenGame(std::move(level), Context::Instance());
        }
        ErrorHandler::HandleLevelLoaderErrorWithRetry(
            result, exception, [=, this] { ChangeLevel(levelId, levelVersion); },
            [] { Screens::Instance().OpenMenu(); });
    };
    LevelLoaderController::Instance().LoadLevel(levelId, levelVersion, open);
}

// --- The end ----------------------------------------------------------------------------------------------

void GameScreen::Close(
    const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData, std::function<void()> callback) {
    StopRoutines();
    match->Close();
    ShutdownGame(nextScreenLevelData);
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void GameScreen::ShutdownGame(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData) {
    // The run is finished while ghost, match and character still exist; the resets follow.
    runs.Finalize(RunEnd::LEFT);
    DisablePracticeGhost();
    runs.ResetState();
    if (tutorialController->Enabled) tutorialController->ResetState();
    // Switched off after its reset, which the flag guards.
    tutorialController->Enabled = false;
    match->ResetState();
    autoruns->ResetState();
    if (skinInteractions) skinInteractions->ResetState();
    Running = isLevelBuilt = isLeaving = false;
    BaseCharacterState.reset();
    GetClock().SetTimeScale(1);
    Dialogs::Get<GameUI>().Close();
    CloseMatchPages();
    // Needs Character while it is still set; the three references are cleared afterwards.
    gameRenderer->LeaveLevel(nextScreenLevelData, Character.Get());
    Character = nullptr;
    CharacterView = nullptr;
    CharacterTileData = nullptr;
}

void GameScreen::EndPracticeSession() {
    const ContextOrigin origin = Context::Instance()->origin;
    if (origin == ContextOrigin::NONE) return Log::Info("skipping end practice session with no origin");
    // A second call while leaving does nothing, so the session is counted once; ShutdownGame
    // clears the flag.
    if (std::exchange(isLeaving, true)) return;
    // A tutorial level opened from PRACTICE isn't a practice session: it takes the other branch,
    // which logs and opens the menu.
    if (PracticePlaces::IsPractice(origin) && !(origin == ContextOrigin::PRACTICE && IsTutorial())) {
        const double seconds = GetClock().realTime - levelStartTime;
        Log::Info("end practice session levelId=" + LevelData->id + " timeSpent=" + std::to_string(seconds));
        Analytics::Parameters parameters = DescribeLevel(*LevelData);
        parameters.emplace_back("origin", Json(origin));
        parameters.emplace_back("time_spent", seconds);
        Analytics::LogEvent(Analytics::EVENT_END_PRACTICE_SESSION, parameters);
        AdController::Instance().LeavePractice(seconds);
    } else {
        Log::Error("invalid call to end practice session: origin " + std::string(EnumName(origin)));
        Screens::Instance().OpenMenu();
    }
}

std::shared_ptr<Context> GameScreen::GetReplayContext() const {
    auto context = std::make_shared<Context>();
    context->origin = PracticePlaces::GetReplayOrigin(Context::Instance()->origin);
    return context;
}

void GameScreen::Back() { Dialogs::Get<GameUI>().Back(); }

void GameScreen::RemoveCharacter() {
    if (!Character) return;
    // Must come before Character is cleared, as it takes the character over.
    match->ghosts->Watched.Take(*gameRenderer, *Character);
    Character = nullptr;
    CharacterView = nullptr;
    gameCamera->SetCharacter(nullptr);
}

bool GameScreen::IsTutorial() const {
    // A negative index means the level is no tutorial; without a level the answer is false.
    return LevelData && GetCatalogues().levels.GetTutorialLevelIndex(LevelData->id) >= 0;
}

// --- The fixed step ---------------------------------------------------------------------------------------

// A game that is over stands still. Rounds go on until all are over, and others are watched to their end.
bool GameScreen::ShouldSkipFixedUpdate() const {
    return game->logicState == GameLogicState::ENDED && !match->IsSpectator() &&
           MatchSession::Mode() != GameMode::ROUNDS_RACE;
}

void GameScreen::FixedUpdate() {
    // The conditions are tested anew before each step: with a count of 4 and a plain race ending
    // in the second step, the last two are skipped. A count of 0 leaves the game standing.
    for (int n = 0; n < autoruns->StepCount() && Running && !ShouldSkipFixedUpdate(); ++n) {
        Step(GetClock().fixedDeltaTime);
    }
}

// Scripts set it, and the very next step has another length then: the servers simulate runs by that rule.
void GameScreen::FollowTimeScale() {
    // When a script goes from 1 to 0.5, the clock gets 0.5 right after that step; without a change
    // the clock isn't touched.
    if (gameRenderer->ClockScale() == gameTimeScale) return;
    gameTimeScale = gameRenderer->ClockScale();
    GetClock().SetTimeScale(gameTimeScale);
}

// The order is that in which replays are simulated again.
void GameScreen::Step(float dt) {
    // If the ghosts lead the game, own input and the game's step are left out, while camera, match
    // and recording still move on.
    if (!match->ghosts->LeadGame()) {
        ProcessInput();
        game->Step(dt, false);
    }
    FollowTimeScale();
    gameCamera->DoUpdate(dt);
    if (PracticeGhost) MovePracticeGhost([this] { PracticeGhost->Step(runs.Recording()->Bases); });
    match->Step(dt);
    if (Context::Instance()->origin == ContextOrigin::EDITOR) KeepTrajectory();
    if (runs.Recording()) runs.Recording()->RecordFrame(dt);
    autoruns->RecordStep(dt);
}

void GameScreen::ProcessInput() {
    input->ProcessInput();
    // Disabled input drops the actions, yet a loaded autorun replaces the whole state afterwards
    // and isn't affected.
    if (!game->inputEnabled) input->State.ResetActions();
    game->inputState = input->State;
    if (autoruns->Autorun) game->inputState = autoruns->NextInput();
}

void GameScreen::KeepTrajectory() {
    if (!Character) return;
    // Once full, the oldest position goes for each new one, so the last TRAJECTORY_COUNT steps
    // stay.
    if (Trajectory.size() == TRAJECTORY_COUNT) Trajectory.pop_front();
    Trajectory.push_back(Character->pos);
}

// --- The ghost --------------------------------------------------------------------------------------------

void GameScreen::SetPracticeGhostRun(std::shared_ptr<RunData> runData) {
    if (!runs.Recording() || !runData) return;
    // Choosing the loaded run again leaves the level running instead of restarting it.
    if (PracticeGhost && PracticeGhost->runData->id == runData->id) return;
    Log::Info("loading practice ghost run");
    DisablePracticeGhost();
    try {
        // If the constructor throws, PracticeGhost stays null and the level restarts without a
        // ghost.
        PracticeGhost =
            std::make_unique<Brastel::PracticeGhost>(std::move(runData), *gameRenderer, CharacterTileData);
    } catch (...) {
        ErrorHandler::ShowReplayError(std::current_exception());
    }
    Analytics::LogEvent(Analytics::EVENT_SET_PRACTICE_GHOST, DescribeLevel(*LevelData));
    Restart();
}

void GameScreen::DisablePracticeGhost() { PracticeGhost = nullptr; }

// One that can't be read on is gone, with a word, rather than failing in every step.
void GameScreen::MovePracticeGhost(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        ErrorHandler::ShowReplayError(std::current_exception());
        DisablePracticeGhost();
    }
}

// --- The frame --------------------------------------------------------------------------------------------

void GameScreen::Update() {
    if (!Running) return;
    gameRenderer->Render(true);
    // The key is ignored while a text field has the focus or the screen isn't open, so typing
    // doesn't restart a run.
    if (IsOpen() && !UIUtils::IsInputFieldFocused() && Input::Current().WentDown(Key::RETURN)) course.Retry();
    course.Watch();
    if (!Running) return;  // it led to another screen
    if (PracticeGhost) {
        CharacterEntityView* ghost = PracticeGhost->characterView.Get();
        ghost->Render();
        // The single ghost goes in as a list of length 1.
        KeepRivalsClear(Character.Get(), {&ghost, 1});
    }
    match->ShowFrame();
    ShowDebugInfo();
}

void GameScreen::ShowDebugInfo() const {
    if (MatchSession::IsOnline()) {
        ShowConnection(
            *match->connection, match->ghosts->All, [](const OnlineGhost& ghost) { return &ghost; });
    }
    DebugInfo* info = DebugInfo::Shown(DebugInfoMode::ALL);
    if (!info) return;
    // Divided down to whole KiB: 20480 gives 20, 1000 gives 0.
    info->AddDetailedInfo("ReplaySize: " + std::to_string(runs.ReplaySize() / 1024));
    if (Character) info->AddDetailedInfo(*Character);
}

}
