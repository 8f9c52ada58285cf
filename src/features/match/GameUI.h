// What lies over a running game: the time, the best time, laps, and the ways to start again and to leave.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/shared/game/GameState.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class GameScreen;

class GameUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/game_ui";

    void Open(GameScreen& screen);
    void Back() override;  // leaves the game
    void ResetState();     // the level starts anew
    void GameLogicStateChanged(GameLogicState state, GameLogicState previous);
    void CharacterLapsChanged(int32_t laps);
    void UpdateBestRunUI();

    void OnClickRestart();
    void OnLongPressRestart();
    void OnClickMenu() { Back(); }

    void Update() override;

private:
    DESCRIBED_PRIVATELY(GameUI)
    static constexpr int COUNTDOWN_STEPS = 3;
    static constexpr float SHOW_LAP_DURATION = 3;

    void ShowTime(int64_t time);
    void ShowCountdown();
    void ShowLaps(int32_t laps);

    Ref<GameScreen> gameScreen;
    Ref<Object> menuButton, tutorialGo, bestTimeGo, timerContainerGo, countdownGo, restartButton;
    Ref<Label> tutorialStepLabel, bestTimeLabel, countdownLabel, timeLabel, lapsLabel, levelNameLabel;
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
    std::shared_ptr<const AudioPreset> countdownStepAudioPreset, countdownStartAudioPreset;

    int countdown = -1;  // the digit that is shown
    float showLapDuration = 0;
};
DESCRIBE_DERIVED(GameUI, BaseUI, menuButton, tutorialGo, bestTimeGo, timerContainerGo, countdownGo,
                 restartButton, tutorialStepLabel, bestTimeLabel, countdownLabel, timeLabel, lapsLabel,
                 levelNameLabel, timeDifferenceLabel, countdownStepAudioPreset, countdownStartAudioPreset,
                 OnClickRestart, OnLongPressRestart, OnClickMenu)

}
