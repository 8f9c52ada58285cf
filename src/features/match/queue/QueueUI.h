// The wait for a race: for the party, for others, for the match server. It covers the change from menu to
// game, introduces the players to each other once there is a race, and goes just before the level is seen.
//
// The backend writes into the player's room which race it is. A server that doesn't answer holds nobody back:
// after a while without progress the way to the menu opens again.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/match/queue/QueuePlayerItem.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

struct Group;
enum class EventType : int32_t;

enum class QueueState {
    WAITING_FOR_TEAMMATES,
    WAITING_FOR_RACE,
    CONNECTING,  // to the race that was assigned
    RACE_FOUND,
    LEAVING_QUEUE,
    QUEUE_ERROR
};

class QueueUI final : public QueueUIBase {
public:
    static constexpr double PATIENCE = 15;  // seconds

    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override {}
    bool KeepOnScreenChange() const override { return true; }

    void GoToGame(const UserRoom& userRoom, std::shared_ptr<LevelData> levelData) override;
    // With the items of collection events that wait in this race.
    void AnimateRaceFound(const std::vector<Player>& players, const std::vector<EventType>& items);
    bool AnimatingRaceFound = false;

    void OnClickCancel();
    void LeaveQueue();
    void GoToHome();

private:
    DESCRIBED_PRIVATELY(QueueUI)

    void OnUserRoomChanged(const UserRoom& userRoom);
    void OnGroupChanged(const Group* group);
    void JoinRace(const UserRoom& userRoom);
    void Fail(const char* textKey);
    bool IsWaiting() const { return queueState <= QueueState::WAITING_FOR_RACE; }
    void UpdateWaitingUI();
    void ShowTime();
    Routine CountTime();
    Routine FailLater();
    Routine OfferWayOut();
    Routine ShowPlayers(std::vector<EventType> items);

    Ref<Label> titleLabel, infoLabel;
    Ref<AnimController> titleAnimController;
    Ref<Object> spinnerGo, cancelButton, playerContainer, stageGo;
    Ref<AnimController> pirateKey, halloweenPumpkin, christmasCandyCane, easterEgg;
    std::shared_ptr<const AudioPreset> raceFoundAudioPreset, raceFoundHalloweenAudioPreset,
        raceFoundChristmasAudioPreset, raceFoundSpaceAudioPreset;

    QueueState queueState = QueueState::WAITING_FOR_RACE;
    QueueType queueType{};
    double joinTime = 0;  // real time at which the search began
    RoutineHandle failing, wayOut;
    std::optional<ItemPool<QueuePlayerItem, Player>> playerPool;
};
DESCRIBE_DERIVED(
    QueueUI, BaseUI, titleLabel, infoLabel, titleAnimController, spinnerGo, cancelButton, playerContainer,
    stageGo, pirateKey, halloweenPumpkin, christmasCandyCane, easterEgg, raceFoundAudioPreset,
    raceFoundHalloweenAudioPreset, raceFoundChristmasAudioPreset, raceFoundSpaceAudioPreset, OnClickCancel)

}
