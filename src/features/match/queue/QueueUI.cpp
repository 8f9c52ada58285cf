/*
 * Waits for a race and leads into it. Changes of the user's room and group drive a state machine:
 * while the state is one of waiting, a race in the room starts JoinRace, which loads the level and
 * hands it to GoToGame with the connection data. AnimateRaceFound is called from outside later and
 * introduces the players. The queue state decides which events still count, so every step sets it
 * before it starts anything that takes time. Routines and listeners last from Open to Close.
 */
#include "src/features/match/queue/QueueUI.h"

#include "engine/draw/RichText.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/CacheManager.h"
#include "src/client/backend/calls/MatchmakingService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/match/Farewells.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/session/social/ShellButtons.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(QueueUI)

namespace {

// Reads the user at each call, so leaving reports the league of that moment.
Analytics::Parameters League() { return {{"league", Session().User->league}}; }

}

// --- Open and closed --------------------------------------------------------------------------------------

void QueueUI::Open() {
    BaseUI::Open();
    DataController& data = Session();
    // Without a room record an empty one takes its place, so the code below needs no null case.
    const std::shared_ptr<UserRoom> room = data.UserRoom ? data.UserRoom : std::make_shared<UserRoom>();
    const bool isInGroup = !room->groupId.empty();
    // The pool is made at the first opening and only reset at later ones.
    if (!playerPool) playerPool.emplace(*playerContainer);
    queueState = isInGroup ? QueueState::WAITING_FOR_TEAMMATES : QueueState::WAITING_FOR_RACE;
    queueType = room->queueType;
    joinTime = GetClock().realTime;
    AnimatingRaceFound = false;
    // An earlier race may have hidden these three: JoinRace hides the text and the button,
    // AnimateRaceFound the spinner as well.
    for (Object* shown : {infoLabel->object, spinnerGo.Get(), cancelButton.Get()}) shown->SetActive(true);
    playerPool->Reset();
    ShellButtons::OfferGroup("queue");
    for (const auto& item : {pirateKey, halloweenPumpkin, christmasCandyCane, easterEgg}) {
        item->object->SetActive(false);
    }
    stageGo->SetActive(false);
    titleAnimController->SetAnimationFinalState("Show");
    UpdateWaitingUI();
    Run(CountTime());

    data.OnUserRoomChanged.Add(this, [this](const std::shared_ptr<UserRoom>& changed) {
        if (changed) OnUserRoomChanged(*changed);
    });
    // A race may already be in the room before the listener exists, so the present record is
    // handled like a change. This comes after the waiting texts, which JoinRace replaces.
    OnUserRoomChanged(*room);
    if (isInGroup) {
        data.OnGroupChanged.Add(
            this, [this](const std::shared_ptr<Group>& changed, const std::vector<GroupEvent>&) {
                OnGroupChanged(changed.get());
            });
        // If a race was found just above, the state is no longer one of waiting and this call
        // changes nothing.
        OnGroupChanged(data.Group.get());
    }
    PresenceManager::Instance().SetPresence(
        PresenceState::QUEUE, Json::Record({{"queueType", Json(queueType)}}));
    Analytics::LogEvent(Analytics::EVENT_JOIN_QUEUE, League());
}

void QueueUI::Close(std::function<void()> callback) {
    // Ends the clock, both timeouts and the introduction. The introduction would have cleared
    // AnimatingRaceFound itself, so the flag is cleared by hand.
    StopRoutines();
    AnimatingRaceFound = false;
    ShellButtons::WithdrawGroup("queue");
    Session().OnUserRoomChanged.Remove(this);
    Session().OnGroupChanged.Remove(this);
    BaseUI::Close(std::move(callback));
}

void QueueUI::GoToHome() {
    // The dialog survives a change of screens, so it has to be closed explicitly before the menu
    // opens.
    Close();
    Screens::Instance().OpenMenu();
    PresenceManager::Instance().SetPresence(PresenceState::MENU);
}

// --- Waiting ----------------------------------------------------------------------------------------------

void QueueUI::UpdateWaitingUI() {
    // The info label serves two purposes: the elapsed time while searching for a race, the list of
    // teammates while waiting for them.
    if (queueState == QueueState::WAITING_FOR_RACE) {
        titleLabel->SetText(Localization::Get("searching_for_players"));
        infoLabel->object->SetActive(true);
        return ShowTime();
    }
    if (queueState != QueueState::WAITING_FOR_TEAMMATES) return;
    titleLabel->SetText(Localization::Get("waiting_for_teammates"));
    const DataController& data = Session();
    infoLabel->object->SetActive(bool(data.Group));
    if (!data.Group) return;
    std::string lines;
    for (const GroupMember& member : data.Group->members) {
        if (member.id == data.User->id) continue;
        if (!lines.empty()) lines += "<br>";
        lines += std::string("<color=") + (member.inQueue ? "#00FF66" : "#8E7CC3") + "><sprite name=\"" +
                 (member.inQueue ? "check" : "clock") + "\" tint=1></color> ";
        // Names are escaped, since the label reads markup and a name with tags in it would change
        // the list's look.
        lines += EscapeTags(member.displayName);
    }
    infoLabel->SetText(lines);
}

void QueueUI::ShowTime() {
    // Milliseconds for the timer text: a search that began 75.5 seconds ago gives 75500.
    const auto elapsed = int64_t((GetClock().realTime - joinTime) * 1000);
    infoLabel->SetText(
        StringUtils::GetTimerStringNoAlloc(elapsed, TimerFormat::ALWAYS_SHOW_MINUTES, false, false));
}

Routine QueueUI::CountTime() {
    while (true) {
        // Checked at every tick, because the state can go back to waiting for teammates, whose
        // list the time would overwrite.
        if (queueState == QueueState::WAITING_FOR_RACE) ShowTime();
        co_await RealSeconds(1);
    }
}

void QueueUI::OnGroupChanged(const Group* group) {
    if (!IsWaiting()) return;
    // A group that is gone counts as not ready.
    const bool isReady = group && group->AreTeammatesReady(Session().User->id);
    const QueueState next = isReady ? QueueState::WAITING_FOR_RACE : QueueState::WAITING_FOR_TEAMMATES;
    // The time starts at zero when the team becomes ready, so a wait of 40 seconds for teammates
    // isn't counted as search. Further changes of a ready group leave it running.
    if (isReady && queueState != next) joinTime = GetClock().realTime;
    queueState = next;
    UpdateWaitingUI();
}

void QueueUI::OnUserRoomChanged(const UserRoom& userRoom) {
    // Once the player is connecting, leaving or has seen an error, changes of the room are
    // ignored; a race that arrives while the queue is being left isn't joined.
    if (!IsWaiting()) return;
    const bool isQueued = userRoom.queueType != QueueType::NONE;
    // A race or a queue in the room shows that the wait goes on, so a pending failure is called
    // off.
    if (!userRoom.raceId.empty() || isQueued) failing.Stop();
    if (!userRoom.raceId.empty()) return JoinRace(userRoom);
    if (isQueued) return;
    if (userRoom.removedFromQueue) return Fail("matchmaking_unavailable");
    // Several changes without queue or race share one countdown; restarting it each time could put
    // off the error again and again.
    if (failing.HasEnded())
        failing = Run(FailLater());  // the race may come a moment after the queue has gone
}

Routine QueueUI::FailLater() {
    co_await RealSeconds(PATIENCE);
    Fail("join_race_error");
}

void QueueUI::Fail(const char* textKey) {
    // Ends the waiting, so that later room changes don't start a race behind the message.
    // LeaveQueue accepts this state, which lets the button still take the player out of the queue.
    queueState = QueueState::QUEUE_ERROR;
    AlertController::Instance().Open(Localization::Get(textKey), {AlertButton::Ok([this] { LeaveQueue(); })});
}

// --- Leaving ----------------------------------------------------------------------------------------------

void QueueUI::OnClickCancel() {
    // With a race assigned there is no queue left to leave, and LeaveQueue would ignore these
    // states. The player just goes to the menu.
    if (queueState == QueueState::CONNECTING || queueState == QueueState::RACE_FOUND) return GoToHome();
    LeaveQueue();
}

void QueueUI::LeaveQueue() {
    // A second click while the first request is under way stops here, as the state is then
    // LEAVING_QUEUE.
    if (!IsWaiting() && queueState != QueueState::QUEUE_ERROR) return;
    queueState = QueueState::LEAVING_QUEUE;
    SpinnerController::Instance().Open();
    const auto& room = Session().UserRoom;
    MatchmakingService::LeaveQueue(room ? room->groupId : "", [this](MatchmakingServiceResult result) {
        SpinnerController::Instance().Close();
        // A failed request doesn't keep the player here: the menu follows once the message is
        // confirmed, but no leave event is logged.
        if (result != MatchmakingServiceResult::SUCCESS) {
            Farewells::Instance().LeaveQueue();
            return AlertController::Instance().Open(
                GetText(result), {AlertButton::Ok([this] { GoToHome(); })});
        }
        GoToHome();
        Analytics::LogEvent(Analytics::EVENT_LEAVE_QUEUE, League());
    });
}

// A match server that can't be reached, or never begins, would hold the player here for ever.
Routine QueueUI::OfferWayOut() {
    co_await RealSeconds(PATIENCE);
    cancelButton->SetActive(true);
}

// --- To the race ------------------------------------------------------------------------------------------

void QueueUI::JoinRace(const UserRoom& userRoom) {
    Log::Info("joining race " + userRoom.raceId);
    // From here on IsWaiting is false, so another change of the room can't start a second join.
    queueState = QueueState::CONNECTING;
    titleLabel->SetText(Localization::Get("connecting"));
    infoLabel->object->SetActive(false);
    cancelButton->SetActive(false);
    wayOut = Run(OfferWayOut());
    // Loading may outlast this wait. The join time tells one opening from the next: after
    // cancelling and queueing again the state may be CONNECTING once more, but the time differs.
    // It can't change while connecting, since OnGroupChanged sets it only during a wait.
    auto isStillWanted = [self = Ref(this), joined = joinTime] {
        return self && self->IsOpen() && self->joinTime == joined &&
               self->queueState == QueueState::CONNECTING;
    };
    // The callbacks keep their own copy of the room, because the reference may no longer be valid
    // when they run.
    LevelLoaderController::Instance().LoadLevel(
        userRoom.levelId, userRoom.levelVersion,
        [=, this, room = userRoom](
            LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr exception) {
            if (!isStillWanted()) return;
            if (!level)
                return ErrorHandler::HandleLevelLoaderError(result, exception, [this] { GoToHome(); });
            // Stock levels get their info from the catalogue without another request. For others
            // the level record is fetched, and the state has to be checked again after that second
            // wait.
            if (const StockLevel* stock = GetCatalogues().levels.Find(room.levelId)) {
                level->UpdateLevelInfo(*stock);
                return GoToGame(room, level);
            }
            CacheManager::Instance().GetLevel(
                room.levelId, room.levelVersion, [=, this](auto, std::shared_ptr<Level> known) {
                    if (!isStillWanted()) return;
                    // The record only adds info; without it the race starts all the same.
                    if (known) level->UpdateLevelInfo(*known);
                    GoToGame(room, level);
                });
        });
}

namespace {

// Ties a queue to the kind of game that comes from it. A new queue needs a row in RACES, or
// GoToGame refuses its races.
struct QueueRace {
    QueueType queue;
    ContextOrigin origin;
    std::shared_ptr<LevelGameParams> (*makeParams)();
};

// Gives the table plain function pointers; each call makes fresh parameters, so GoToGame can fill
// them without touching those of an earlier race.
template <class Params>
std::shared_ptr<LevelGameParams> Make() {
    return std::make_shared<Params>();
}

const QueueRace RACES[] = {
    {QueueType::MAIN, ContextOrigin::RANKED, Make<RaceGameParams>},
    {QueueType::COMPETITIVE_1V1, ContextOrigin::EVENT, Make<RaceGameParams>},
    {QueueType::COMPETITIVE_2V2, ContextOrigin::EVENT, Make<RoundsRaceGameParams>},
    {QueueType::HALLOWEEN, ContextOrigin::EVENT, Make<TeamSurvivalRaceGameParams>},
    {QueueType::CHRISTMAS, ContextOrigin::EVENT, Make<TeamSurvivalRaceGameParams>},
    {QueueType::SPACE, ContextOrigin::EVENT, Make<TeamSurvivalRaceGameParams>}};

}

void QueueUI::GoToGame(const UserRoom& userRoom, std::shared_ptr<LevelData> levelData) {
    // Looks up the queue type noted in Open, because the room's own may be NONE by the time the
    // race is there. For a queue without a row only an error is logged, and the dialog stays until
    // the player cancels.
    const QueueRace* race = FindBy(RACES, &QueueRace::queue, queueType);
    if (!race) return Log::Error("no race comes from the queue " + std::string(EnumName(queueType)));
    auto context = std::make_shared<Context>();
    context->origin = race->origin;
    const std::shared_ptr<LevelGameParams> params = race->makeParams();
    params->levelId = userRoom.levelId;
    params->levelVersion = userRoom.levelVersion;
    context->gameParams = params;
    context->playerId = userRoom.playerId;
    context->webSocketUrl = userRoom.webSocketUrl;
    context->token = userRoom.token;
    // The dialog isn't closed here: it stays over the change to the game, where the players are
    // introduced.
    Screens::Instance().OpenGame(std::move(levelData), std::move(context));
}

// --- The players ------------------------------------------------------------------------------------------

void QueueUI::AnimateRaceFound(const std::vector<Player>& players, const std::vector<EventType>& items) {
    AnimatingRaceFound = true;
    queueState = QueueState::RACE_FOUND;
    // The connection has made progress, so its timeout ends. ShowPlayers starts a new one after
    // the introduction.
    wayOut.Stop();
    cancelButton->SetActive(false);
    titleAnimController->PlayAnimation("Show");
    titleLabel->SetText(Localization::Get("race_found"));
    spinnerGo->SetActive(false);
    infoLabel->object->SetActive(false);
    stageGo->SetActive(true);
    playerPool->Set(players);
    // Filling a card leaves it in its final state, so all are hidden before ShowPlayers brings
    // them in one by one.
    for (const Ref<QueuePlayerItem>& item : playerPool->GetActiveItems()) item->Hide();

    const auto sound = queueType == QueueType::HALLOWEEN   ? raceFoundHalloweenAudioPreset
                       : queueType == QueueType::CHRISTMAS ? raceFoundChristmasAudioPreset
                       : queueType == QueueType::SPACE     ? raceFoundSpaceAudioPreset
                                                           : nullptr;
    // Only the event sounds silence the music. An event without a preset of its own falls back to
    // the common sound and leaves the music on.
    if (sound) Audio::StopMusic();
    Audio::PlaySound(sound ? sound : raceFoundAudioPreset);
    Run(ShowPlayers(items));
}

// With four players the cards take 0.5 + 4 * 0.3 = 1.7 seconds. The flag is cleared at 3.7, the
// title changes at 5.7, and the cancel button returns at 18.7 if the dialog is still open. The
// items are taken by value, as the routine outlives the caller's list.
Routine QueueUI::ShowPlayers(std::vector<EventType> items) {
    co_await RealSeconds(0.5);
    for (const Ref<QueuePlayerItem>& item : playerPool->GetActiveItems()) {
        item->Show();
        co_await RealSeconds(0.3);
    }
    for (EventType item : items) {
        if (item == EventType::PIRATE) pirateKey->PlayAnimation("Open");
        if (item == EventType::HALLOWEEN) halloweenPumpkin->PlayAnimation("Open");
        if (item == EventType::CHRISTMAS) christmasCandyCane->PlayAnimation("Open");
        if (item == EventType::EASTER) easterEgg->PlayAnimation("Open");
    }
    co_await RealSeconds(2);
    AnimatingRaceFound = false;
    wayOut = Run(OfferWayOut());
    co_await RealSeconds(2);
    titleLabel->SetText(Localization::Get("waiting_for_players_ready"));
}

}
