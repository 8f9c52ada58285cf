// The menu. It opens where the player came from, and shows what waits for them: rewards, news, offers.
#pragma once

#include <string>
#include <vector>

#include "src/client/session/Screen.h"

namespace Brastel {

class BaseUI;
class Game;
class PromptUI;
struct Context;
struct UserRoom;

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
    void FollowRoom(const UserRoom* room);
    bool IsAtRest() const;
    Routine FetchMissedResults();
    void ReturnTo(const Context& from);
    Routine ShowWhatWaits();
    Routine ShowRewards();
    Routine ShowPrompts(bool& shownPopup);

    Ref<Game> game;              // shows what lies behind the page
    double nextSeasonStart = 0;  // in real time

    // Races from queues: the one that holds the player, those that went on without them, and the last one
    // whose result they have.
    struct MissedRace {
        std::string id;
        double end;  // in real time, at the latest
    };
    std::string raceId, knownRaceId;
    std::vector<MissedRace> missedRaces;
    double nextFetch = 0;  // in real time
};
DESCRIBE(MenuScreen, game)

}
