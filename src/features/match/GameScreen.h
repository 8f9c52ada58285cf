// The screen on which a level is played.
//
// It owns the running game, its renderer, camera and input, and leads through a run: the start of the level,
// each attempt, the finish, and what comes after it. Where the game was started from, and in which mode,
// stands in the current Context.
//
// GameScreen.cpp has the life of the game and its fixed step, GameScreenFrame.cpp what is looked at once a
// frame, GameScreenRuns.cpp the end of a run and the records of it, GameScreenReplay.cpp its recording.
#pragma once

#include <deque>
#include <optional>

#include "src/client/render/GameInput.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/ReplayGhost.h"
#include "src/client/session/Screen.h"
#include "src/features/match/AutorunController.h"
#include "src/features/match/MatchSession.h"
#include "src/features/match/TutorialController.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/level/MedalType.h"
#include "src/shared/records/LocalRun.h"
#include "src/shared/records/RunData.h"

namespace Brastel {

class Replay;
class CharacterEntityView;
struct Context;
enum class ContextOrigin;
struct StockLevel;

class GameScreen final : public LevelScreen {
public:
    // The one of the program; throws MissingValueError when there is none.
    static GameScreen& Instance();

    // Loads a level that comes with the game, with an alert when that fails, and opens the game with it.
    static void Play(const StockLevel& level, ContextOrigin origin);

    void Open(std::shared_ptr<Brastel::LevelData> levelData) override;
    void Close(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
               std::function<void()> callback = nullptr) override;
    void Back() override;

    void Restart();             // a new attempt
    void EndPracticeSession();  // leaves for the menu
    void RemoveCharacter();     // whoever only watches has none
    // Lets go of the game; what was built of the level stays when the next screen shows the same.
    void ShutdownGame(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData);

    // A recorded run that is shown beside the own one.
    void SetPracticeGhostRun(std::shared_ptr<RunData> runData);  // and starts anew
    void DisablePracticeGhost();
    std::unique_ptr<ReplayGhost> PracticeGhost;
    std::shared_ptr<Context> GetReplayContext() const;  // for a replay that is opened from this game

    void SkipTutorial();
    bool IsTutorial() const;

    void OnStart() override;

    void FixedUpdate() override;
    void Update() override;

    std::shared_ptr<Brastel::LevelData> LevelData;
    bool Running = false;  // a level has been started and is being stepped
    Ref<CharacterEntity> Character;
    Ref<CharacterEntityView> CharacterView;

    std::shared_ptr<Brastel::LocalRun>
        LocalRun;  // of the run that has just ended; none while one is under way
    // Of this level, and of the session: alone that is the same.
    std::optional<RunTimeData> BestRun, ContextBestRun;
    MedalType PrevMedalType{}, NewMedalType{};  // before the run and after it
    int64_t ReplaySize() const;                 // of the recording, in bytes
    std::deque<Vector2> Trajectory;             // where the character was last, when an author tries a level

    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    Ref<GameCamera> gameCamera;
    Ref<GameInput> input;
    Ref<TutorialController> tutorialController;
    Ref<MatchSession> match;
    Ref<AutorunController> autoruns;

private:
    DESCRIBED_PRIVATELY(GameScreen)

    Routine StartLevel(bool animate);
    void Dress();
    void PlayLevelMusic();
    bool ShouldSkipFixedUpdate() const { return game->logicState == GameLogicState::ENDED; }
    void Step(float dt);
    void ProcessInput();

    void InitializeReplay();
    bool ShouldRecordReplay() const;
    void StartReplay();
    void RecordReplayFrame(float dt);
    void TryToRecord(const std::function<void()>& work);
    void FinalizeRun();

    void ProcessShortcuts();
    void GameLogicStateChanged(GameLogicState state, GameLogicState previous);
    void CharacterHasDied();

    void OnGameEnding();
    void OnGameEnded();
    void UpdateBestRun();
    void FileRun();
    Routine OpenNextTutorial();

    Ref<Object> overlays;  // holds what the renderer lays over the game

    // As the last frame has seen them.
    GameLogicState gameLogicState{};
    float gameTimeScale = 1;
    int32_t characterLaps = 0;

    std::unique_ptr<Replay> replay;  // of the run; none when the level forbids it
    GameState baseGameState;         // at the start of the level
    double replayTime = 0;           // of the last frame
};
DESCRIBE(GameScreen, game, gameRenderer, gameCamera, input, tutorialController, match, autoruns, overlays)

}
