// What the viewer of replays and the validator have in common: they build the level of a recorded run with a
// character in the runner's clothes, and show what happens to it.
//
// The game is that of the screen on which levels are played. While one and the same level is shown, it stays
// built from screen to screen.
#pragma once

#include <optional>

#include "src/client/render/GameRenderer.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/session/Screen.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

class RecordedRunUI;

enum class ReplayScreenState {
    DISABLED,  // closed, or the replay can't be read
    READY,
    PLAYING,
    PAUSED,
    ENDED
};

class RecordedRunScreen : public ReplayScreenBase {
public:
    using Screen::Open;
    void Close(
        const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
        std::function<void()> callback = nullptr) override;
    void Back() override;
    void OnDestroy() override { ShutdownReplays(); }

    virtual void Restart(ReplayScreenState state) = 0;  // from the first frame
    void Play() { SetState(ReplayScreenState::PLAYING); }
    void Pause() { SetState(ReplayScreenState::PAUSED); }
    void TogglePlay();
    void UpdateBestRun();

    std::shared_ptr<Brastel::RunData> RunData;
    std::shared_ptr<Brastel::LevelData> LevelData;
    ReplayScreenState State{};
    std::optional<RunTimeData> BestRun;  // what the run is compared with
    Ref<CharacterEntity> Character;
    Ref<CharacterEntityView> CharacterView;

    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    Ref<GameCamera> gameCamera;
    Ref<Object> overlays;  // holds what the renderer lays over the game

protected:
    virtual RecordedRunUI& UI() = 0;
    virtual void UpdateTimeScale() = 0;
    virtual void ShutdownReplays() = 0;

    // The parts of a start, in their order.
    void ShowRun(std::shared_ptr<Brastel::RunData> run, std::shared_ptr<Brastel::LevelData> level);
    Routine BuildLevel();
    void ResetGame();     // to the start of the level
    void GameHasReset();  // what it looks like now is nothing new
    void PlayOwnMusic();  // of a level that has some, from its beginning
    void ShowFrame();     // notices what has changed in the game
    void ShowLogicState();
    bool TakesShortcuts();
    void Fail(std::exception_ptr error);  // tells the player, and stands still from now on

private:
    void SetState(ReplayScreenState state);
    void PlayLevelMusic();
    void FetchUserGlobalRun();
    void FollowLogicState(GameLogicState previous);

    // As the last frame has seen them.
    GameLogicState gameLogicState{};
    int32_t characterLaps = 0;
};
DESCRIBE(RecordedRunScreen, game, gameRenderer, gameCamera, overlays)

}
