#include "src/features/match/online/MatchStart.h"

#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/items/HiddenItems.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/features/match/queue/QueueUI.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(MatchStart)

namespace {

// A way into a match. Players from a queue wait behind its overlay and are introduced to each other; those of
// a lobby or cup wait behind a plainer one.
struct WayIn {
    GameMode mode;
    std::optional<ContextOrigin> origin;  // any that has no row before this one
    const char* name;                     // in the log
    PresenceState presence;
    bool isFromQueue = false;
    const char* canceledEvent = nullptr;
};

using enum GameMode;

const WayIn WAYS[] = {
    {RACE, ContextOrigin::RANKED, "race", PresenceState::ONLINE_RACE, true, Analytics::EVENT_RACE_CANCELED},
    {RACE, ContextOrigin::EVENT, "event race", PresenceState::COMPETITIVE_1V1_RACE, true,
     Analytics::EVENT_RACE_CANCELED},
    {TEAM_SURVIVAL_RACE, ContextOrigin::EVENT, "team survival race", PresenceState::TEAM_SURVIVAL_RACE, true,
     Analytics::EVENT_TEAM_SURVIVAL_RACE_CANCELED},
    {ROUNDS_RACE, ContextOrigin::EVENT, "rounds race", PresenceState::COMPETITIVE_2V2_ROUNDS_RACE, true,
     Analytics::EVENT_ROUNDS_RACE_CANCELED},
    {PRACTICE, {}, "lobby practice", PresenceState::LOBBY_PRACTICE},
    {RACE, {}, "lobby race", PresenceState::LOBBY_RACE},
    {TEAM_RACE, {}, "lobby team race", PresenceState::LOBBY_TEAM_RACE},
    {TEAM_SURVIVAL_RACE, {}, "lobby team survival race", PresenceState::LOBBY_TEAM_SURVIVAL_RACE},
    {ROUNDS_RACE, {}, "lobby rounds race", PresenceState::LOBBY_ROUNDS_RACE},
    {CUP, {}, "cup", PresenceState::CUP_RACE}};

const WayIn& FindWay() {
    for (const WayIn& way : WAYS) {
        const bool fits = !way.origin || way.origin == Context::Instance()->origin;
        if (way.mode == MatchSession::Mode() && fits) return way;
    }
    throw ArgumentError("no match has this mode");
}

// What the player has waited behind.
void CloseOverlays() {
    for (std::string_view view : {QueueUIBase::VIEW, JoiningGameUIBase::VIEW}) {
        if (BaseUI* overlay = Dialogs::FindMade(view); overlay && overlay->IsOpen()) overlay->Close();
    }
}

}

Routine MatchStart::Join() {
    const WayIn& way = FindWay();
    while (MatchRecord::GetPhase() == MatchPhase::UNKNOWN) co_await NextFrame();
    const Context& context = *Context::Instance();
    Log::Info(std::string(way.name) + " received " + MatchRecord::GetText(context));
    if (MatchRecord::GetPhase() == MatchPhase::CANCELED) {
        Cancel();
        co_return;
    }
    PresenceManager::Instance().SetPresence(
        way.presence,
        Json::Record({{way.mode == PRACTICE ? "practiceId" : "raceId", MatchRecord::GetId(context)}}));
    QueueUI* queue = way.isFromQueue ? Dialogs::FindOpen<QueueUI>() : nullptr;
    if (queue) queue->AnimateRaceFound(MatchRecord::GetPlayers(context), HiddenItems::Find());
    while (MatchRecord::GetPhase() == MatchPhase::STARTING) co_await NextFrame();
    const bool hasStarted = MatchRecord::GetPhase() != MatchPhase::CANCELED;
    if (hasStarted && way.mode != PRACTICE && way.mode != CUP) {  // a cup tells the time itself
        match->TimerOffset = MatchRecord::FindTimerOffset(context, hasSeenStart);
        Log::Info(std::string(way.name) + " started timerOffset=" + std::to_string(match->TimerOffset));
    }
    while (queue && queue->AnimatingRaceFound) co_await NextFrame();
    if (MatchRecord::GetPhase() == MatchPhase::CANCELED) {
        Cancel();
        co_return;
    }
    CloseOverlays();
    // Who comes to a cup later sees the level at once.
    gameScreen->StartLevel(way.mode != CUP || context.cup->state == CupState::QUALIFICATION);
}

// A lobby learns who kept it waiting.
void MatchStart::Cancel() {
    const WayIn& way = FindWay();
    AlertController::Instance().Open(
        way.isFromQueue ? Localization::Get("race_canceled") : MatchTexts::Canceled(),
        {AlertButton::Ok([] { Leave(); })});
    if (way.canceledEvent) Analytics::LogEvent(way.canceledEvent, {{"league", Session().User->league}});
}

// Nothing more will be heard of the match. So the game stops: its end would close the alert, and then wait
// for a result that never comes.
void MatchStart::Refuse(const char* textKey) {
    isRefused = true;
    gameScreen->Running = false;
    AlertController::Instance().Open(Localization::Get(textKey), {AlertButton::Ok([] { Leave(); })});
}

void MatchStart::Leave() {
    CloseOverlays();
    Screens::Instance().OpenMenu();
}

void MatchStart::RecordHasCome() { hasSeenStart |= MatchRecord::GetPhase() == MatchPhase::STARTING; }

}
