// What lies over a recorded run, in the viewer as in the validator: its clock, the best time, and the ways to
// other runs of the level and back.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "src/client/ui/RunClock.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class RecordedRunScreen;
enum class ContextOrigin;

class RecordedRunUI : public BaseUI {
public:
    void Open(RecordedRunScreen& screen);
    void Back() override;  // to where the run was opened from

    virtual void ResetState();  // the run starts anew, or can't be shown
    void UpdateBestRunUI();
    virtual void GameLogicStateChanged(GameLogicState previous);
    virtual void CharacterLapsChanged(int32_t laps);

    void OnClickTogglePlay();
    void OnClickMenu() { Back(); }
    void OnClickRunBrowser();
    void OnLongPressRunBrowser();

    static bool IsFromEditor();  // the run is one of the author's

protected:
    using Runs = std::vector<std::shared_ptr<RunData>>;

    Ref<RecordedRunScreen> recordedRunScreen;
    Ref<RunClock> clock;
    Ref<Object> bestTimeGo;
    Ref<Label> bestTimeLabel;

private:
    DESCRIBED_PRIVATELY(RecordedRunUI)
    using BaseUI::Open;

    void BrowseRuns();
    void BrowseTeamRuns();
    void Watch(Runs runs);
};
DESCRIBE_DERIVED(
    RecordedRunUI, BaseUI, clock, bestTimeGo, bestTimeLabel, OnClickTogglePlay, OnClickMenu,
    OnClickRunBrowser, OnLongPressRunBrowser)

}
