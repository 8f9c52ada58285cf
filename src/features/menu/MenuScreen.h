// The menu. It opens where the player came from, and shows what waits for them: rewards, news, offers.
#pragma once

#include "src/client/session/Screen.h"
#include "src/client/session/match/MissedRaces.h"

namespace Brastel {

class BaseUI;
class Game;
class PromptUI;
struct Context;

class MenuScreen final : public MenuScreenBase {
public:
    void Open() override;
    void Open(std::function<void()> callback) override;
    void Close(
        const std::shared_ptr<LevelData>& nextScreenLevelData,
        std::function<void()> callback = nullptr) override;

    void StartFlow();
    void ShowPendingRewards() override;

    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(MenuScreen)
    void ShowScenery();
    bool IsSeasonOver() const;
    Routine StartNewSeason(bool isDue);
    bool IsAtRest() const;
    Routine FetchMissedResults();
    void ReturnTo(const Context& from);
    Routine ShowWhatWaits();
    Routine ShowRewards();
    Routine ShowPrompts(bool& shownPopup);

    Ref<Game> game;              // shows what lies behind the page
    double nextSeasonStart = 0;  // in real time
    MissedRaces missedRaces;
};
DESCRIBE(MenuScreen, game)

}
