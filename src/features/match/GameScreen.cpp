#include "src/features/match/GameScreen.h"

#include "engine/base/Random.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/DialogController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameParams.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(GameScreen)

GameScreen& GameScreen::Instance() {
    static Ref<GameScreen> found;
    if (!found) {
        for (const auto& scene : Runtime::Current().Scenes()) {
            if (!found) found = scene->Root().GetInTree<GameScreen>();
        }
    }
    if (!found) throw MissingValueError("no scene has a game screen");
    return *found;
}

void GameScreen::OnStart() {
    DialogController::Instance().onSkipTutorial.Add(this, [this] { SkipTutorial(); });
}

void GameScreen::Open(std::shared_ptr<Brastel::LevelData> levelData) {
    Screen::Open();
    LevelData = std::move(levelData);
    const Context& context = *Context::Instance();
    Log::Info("play level id=" + LevelData->id + " version=" + std::to_string(LevelData->version) +
              " serializationVersion=" + std::to_string(LevelData->serializationVersion) +
              " origin=" + std::string(EnumName(context.origin)) +
              " gameMode=" + std::string(EnumName(context.gameParams->gameMode)));
    if (game->levelData && game->levelData != LevelData) {
        game->Shutdown();
        gameRenderer->Shutdown();
    }
    game->ShowGameBackground(LevelData->theme, LevelData->GetBackgroundColor(), true);
    UpdateBestRun();
    tutorialController->Enabled = IsTutorial();
    Run(StartLevel(context.origin != ContextOrigin::EDITOR));
}

Routine GameScreen::StartLevel(bool animate) {
    Dialogs::Get<GameUI>().Open(*this);
    if (overlays && !gameRenderer->gameTextLabel) gameRenderer->AddOverlays(*overlays);
    if (game->levelData == LevelData) {
        game->InitializePartial();
    } else {
        game->Initialize(LevelData);
        gameRenderer->Initialize();
    }
    input->Initialize(LevelData->allowDirectionChange);
    game->ResetState(true);
    gameRenderer->ResetState();

    if (LevelData->ravuLevel) {
        Character = game->SpawnCharacter();
        if (Character) gameRenderer->AddEntityView(*Character);
    } else {
        Character = game->GetEntityWithType<CharacterEntity>();
    }
    if (Character) Dress();
    PlayLevelMusic();
    RoutineHandle flight = gameCamera->Initialize(animate && !LevelData->disableStartAnimation);
    co_await flight;
    if (tutorialController->Enabled) {
        RoutineHandle lesson = tutorialController->LevelStarted();
        co_await lesson;
    }
    InitializeReplay();
    Running = true;
    Restart();
}

// In what the player has chosen. Without a session, that is what everybody has.
void GameScreen::Dress() {
    CharacterView = dynamic_cast<CharacterEntityView*>(gameRenderer->GetEntityView(*Character));
    if (!CharacterView) return;
    CharacterView->SetSkin("default");
    CharacterView->SetGliderSkin("default");
    CharacterView->SetHookSkin("default");
    CharacterView->SetTrail("default", "");
}

void GameScreen::PlayLevelMusic() {
    Audio::PlayMusic(Assets::Instance().GetLevelMusic(*LevelData), AudioGroup::GAME_MUSIC);
}

void GameScreen::Restart() {
    if (!Running) return;
    FinalizeRun();
    if (tutorialController->Enabled) tutorialController->ResetState();
    LocalRun = nullptr;
    UpdateBestRun();
    GetClock().SetTimeScale(1);
    game->ResetState(true);
    gameRenderer->ResetState();
    gameCamera->Restart();
    input->ResetState();
    Dialogs::Get<GameUI>().ResetState();

    gameLogicState = game->logicState;
    gameTimeScale = game->timeScale;
    characterLaps = Character ? Character->laps : 0;

    game->SetRandomSeed(Random::AnyInt());
    game->ProcessLevelStartScriptActivations();
    StartReplay();
    if (tutorialController->Enabled) tutorialController->LevelRestarted();
    if (!LevelData->defaultMusic) PlayLevelMusic();
}

void GameScreen::Close(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
                       std::function<void()> callback) {
    StopRoutines();
    ShutdownGame(nextScreenLevelData);
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void GameScreen::ShutdownGame(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData) {
    FinalizeRun();
    replay = nullptr;
    if (tutorialController->Enabled) tutorialController->ResetState();
    tutorialController->Enabled = false;
    Running = false;
    LocalRun = nullptr;
    BestRun.reset();
    ContextBestRun.reset();
    GetClock().SetTimeScale(1);
    Dialogs::Get<GameUI>().Close();
    Dialogs::Get<LevelFinishedUI>().BaseUI::Close();
    if (game->levelData && game->levelData == nextScreenLevelData) {
        if (LevelData->ravuLevel && Character) gameRenderer->RemoveEntityView(*Character);
        game->ShutdownPartial();
        game->ResetState(false);
        gameRenderer->ResetState();
    } else {
        gameRenderer->Shutdown();
        game->Shutdown();
    }
    gameCamera->Shutdown();
    Character = nullptr;
    CharacterView = nullptr;
}

void GameScreen::Back() { Dialogs::Get<GameUI>().Back(); }

void GameScreen::RemoveCharacter() {
    if (!Character) return;
    gameRenderer->RemoveEntityView(*Character);
    game->DestroyEntity(*Character);
    Character = nullptr;
    CharacterView = nullptr;
}

int64_t GameScreen::ReplaySize() const { return replay ? replay->Size : 0; }

void GameScreen::EndPracticeSession() { Screens::Instance().OpenMenu(); }

bool GameScreen::IsTutorial() const {
    return LevelData && GetCatalogues().levels.GetTutorialLevelIndex(LevelData->id) >= 0;
}

// --- The fixed step ---------------------------------------------------------------------------------------

void GameScreen::FixedUpdate() {
    if (Running && !ShouldSkipFixedUpdate()) Step(GetClock().fixedDeltaTime);
}

void GameScreen::Step(float dt) {
    ProcessInput();
    game->Step(dt, false);
    gameCamera->DoUpdate(dt);
    RecordReplayFrame(dt);
}

void GameScreen::ProcessInput() {
    input->ProcessInput();
    if (!game->inputEnabled) input->State.ResetActions();
    game->inputState = input->State;
    game->inputState.touch = input->State.touch;
    game->inputState.secondaryTouch = input->State.secondaryTouch;
}

}
