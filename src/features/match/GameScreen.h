// The screen on which a level is played, alone and with others.
//
// It owns the running game, its renderer, camera and input, and leads through a run: the start of the level,
// each attempt, the finish, and what comes after it. Where the game was started from, and in which mode,
// stands in the current Context. Its parts stand beside it:
//
//     course               what happens in a run, and what comes after it  (RunCourse.h)
//     runs                 what a run brings, and what becomes of it       (LevelRuns.h)
//     match                the others of a match                           (MatchSession.h)
//     autoruns             plays runs that were written down               (AutorunController.h)
//     tutorialController   teaches                                         (TutorialController.h)
#pragma once

#include <optional>

#include "src/client/session/Screen.h"
#include "src/features/match/LevelRuns.h"
#include "src/features/match/RunCourse.h"
#include "src/shared/game/entities/CharacterState.h"

namespace Brastel {

class AutorunController;
class CharacterEntity;
class CharacterEntityView;
class Game;
class GameCamera;
class GameInput;
class GameRenderer;
class MatchSession;
class PracticeGhost;
class SkinInteractionController;
class TutorialController;
struct Context;
enum class ContextOrigin;
struct ObjectTileData;
struct StockLevel;

class GameScreen final : public GameScreenBase {
public:
    GameScreen();
    ~GameScreen() override;

    static constexpr size_t TRAJECTORY_COUNT = 1800;  // half a minute

    // The one of the program; throws MissingValueError when there is none.
    static GameScreen& Instance();

    // Loads a level that comes with the game, with an alert when that fails, and opens the game with it.
    static void Play(const StockLevel& level, ContextOrigin origin);
    // Of the next run. All members of a team that survives together have the same.
    static int64_t GetSeed(const Context& context);

    void Open(std::shared_ptr<Brastel::LevelData> levelData) override;
    void Close(
        const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
        std::function<void()> callback = nullptr) override;
    void Back() override;

    // Builds the level, flies in, and begins to play as soon as the mode allows it.
    void StartLevel(bool animate);
    bool IsLevelBuilt() const { return isLevelBuilt; }
    void BeginToPlay();
    void Restart();                                               // a new attempt
    void ChangeLevel(std::string levelId, int32_t levelVersion);  // in the same match
    void EndPracticeSession();                                    // leaves for the menu
    void RemoveCharacter();                                       // whoever only watches has none
    void OpenDisplay();                                           // what lies over the game, if it is closed
    // Lets go of the game; what was built of the level stays when the next screen shows the same.
    void ShutdownGame(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData);
    void PlayLevelMusic();

    // A recorded run that is shown beside the own one.
    void SetPracticeGhostRun(std::shared_ptr<RunData> runData);  // and starts anew
    void DisablePracticeGhost();
    std::unique_ptr<Brastel::PracticeGhost> PracticeGhost;
    std::shared_ptr<Context> GetReplayContext() const;  // for a replay that is opened from this game

    bool IsTutorial() const;

    void OnStart() override;
    void OnDestroy() override { DisablePracticeGhost(); }

    void FixedUpdate() override;
    void Update() override;

    std::shared_ptr<Brastel::LevelData> LevelData;
    bool Running = false;  // a level has been started and is being stepped
    Ref<CharacterEntity> Character;
    Ref<CharacterEntityView> CharacterView;
    // As the level begins, which all players of a match have alike. Null before it is built.
    std::optional<CharacterEntityState> BaseCharacterState;
    std::shared_ptr<const ObjectTileData> CharacterTileData;  // on levels of tiles

    LevelRuns runs{*this};

    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    Ref<GameCamera> gameCamera;
    Ref<GameInput> input;
    Ref<TutorialController> tutorialController;
    Ref<MatchSession> match;
    Ref<AutorunController> autoruns;
    Ref<SkinInteractionController> skinInteractions;

private:
    DESCRIBED_PRIVATELY(GameScreen)

    Routine BuildLevel(bool animate);
    void TellOfLevel();
    bool ShouldSkipFixedUpdate() const;
    void Step(float dt);
    void FollowTimeScale();
    void ProcessInput();
    void KeepTrajectory();

    void MovePracticeGhost(const std::function<void()>& work);
    void ShowDebugInfo() const;

    Ref<Object> overlays;  // holds what the renderer lays over the game

    bool isLevelBuilt = false;
    double levelStartTime = 0;  // real time at which it was opened
    bool isLeaving = false;
    float gameTimeScale = 1;  // as the last step has seen it
    RunCourse course{*this};
};
DESCRIBE(
    GameScreen, game, gameRenderer, gameCamera, input, tutorialController, match, autoruns, skinInteractions,
    overlays)

}
