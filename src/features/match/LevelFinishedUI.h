// After a run of one's own: its time and medal, and another try.
#pragma once

#include "src/client/ui/dialogs/BaseUI.h"
#include "src/features/match/RunResult.h"

namespace Brastel {

class LevelFinishedUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_finished";

    using BaseUI::Open;
    void Open(GameScreen& screen);
    void Back() override;  // to the menu, the editor or out of the lobby
    void OnClickRestart();
    void OnClickReplay();
    void OnClickMenu() { Back(); }

private:
    DESCRIBED_PRIVATELY(LevelFinishedUI)

    Ref<GameScreen> gameScreen;
    Ref<RunResult> result;
    Ref<Object> replayButton, menuButton;
};
DESCRIBE_DERIVED(
    LevelFinishedUI, BaseUI, result, replayButton, menuButton, OnClickRestart, OnClickReplay, OnClickMenu)

}
