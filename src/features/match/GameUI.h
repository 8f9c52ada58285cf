// What lies over a running game: the time, the best time, laps, and the ways to start again and to leave.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/RunClock.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class GameScreen;

class GameUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/game_ui";

    void Open(GameScreen& screen);
    void Back() override;  // leaves the game
    void ResetState();     // the level starts anew
    void GameLogicStateChanged(GameLogicState previous);
    void CharacterLapsChanged(int32_t laps);
    void UpdateBestRunUI();

    void OnClickRestart();
    void OnLongPressRestart();
    void OnClickMenu() { Back(); }

    void Update() override;

private:
    DESCRIBED_PRIVATELY(GameUI)
    Ref<GameScreen> gameScreen;
    Ref<Object> menuButton, tutorialGo, bestTimeGo, timerContainerGo, restartButton;
    Ref<Label> tutorialStepLabel, bestTimeLabel, levelNameLabel;
    Ref<RunClock> clock;
};
DESCRIBE_DERIVED(GameUI, BaseUI, menuButton, tutorialGo, bestTimeGo, timerContainerGo, restartButton,
                 tutorialStepLabel, bestTimeLabel, levelNameLabel, clock, OnClickRestart, OnLongPressRestart,
                 OnClickMenu)

}
