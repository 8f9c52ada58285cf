/*
 * Lists the active, upcoming and past events of the session and keeps the lists right while the
 * panel is open. UpdateUI selects events by server time and refills the three pools, and
 * FollowTime repeats that when a selection has changed, otherwise only refreshing the times. Past
 * events join those of the session with older pages loaded on request. Showing the events also
 * marks them as seen, in the badges and in the local data.
 */
#include "src/features/events/EventsPanel.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/EventService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(EventsPanel)

namespace {

// Takes the test as a pointer to a member function, so one loop serves all three phases. The
// session's order is kept.
std::vector<std::shared_ptr<GameEvent>> Select(bool (GameEvent::*isNow)(DateTime now) const) {
    std::vector<std::shared_ptr<GameEvent>> selected;
    for (const auto& event : Session().Events) {
        if ((event.get()->*isNow)(ServerTime::Now())) selected.push_back(event);
    }
    return selected;
}

}

void EventsPanel::OnCreate() {
    activeEventPool.emplace(*activeContainer);
    upcomingEventPool.emplace(*upcomingContainer);
    pastEventPool.emplace(*pastContainer);
    olderEvents.emplace([this](const auto&, auto answer) {
        const Events known = GetPastEvents();
        // The next page is asked for from the end date of the oldest event known. That is the last
        // one, since GetPastEvents sorts the newest first; with none known, the present time is
        // used.
        EventService::GetPastEvents(
            std::string(APP_VERSION), known.empty() ? ServerTime::Now() : known.back()->endDate,
            [answer](EventServiceResult result, Events events) {
                // A page shorter than the full count is taken as the last one.
                const bool isLast = int(events.size()) < Constants::PAST_EVENTS_LOAD_MORE_COUNT;
                answer(result, std::move(events), isLast);
            });
    });
    olderEvents->onAnswer = [this](const std::string& problem) {
        // Done after a problem too, so that the button's busy state follows the pages. The alert
        // appears only while the panel is open.
        ShowPast();
        if (!problem.empty() && IsOpen()) AlertController::Instance().Open(problem, {AlertButton::Ok()});
    };
    // Another player's session begins with others, and an answer that is still awaited never comes.
    Session().OnDataShutdown.Add(this, [this] { olderEvents->Clear(); });
}

void EventsPanel::Open() {
    Panel::Open();
    UpdateUI();
    // Opening the panel again would otherwise leave two loops running.
    following.Stop();
    following = Run(FollowTime());
}

// Events begin and end while the player waits for them.
Routine EventsPanel::FollowTime() {
    for (;;) {
        co_await RealSeconds(0.5);
        // The lists compare pointers, not contents, so an event that was replaced in the session
        // by a newer object also causes a refresh.
        if (active != Select(&GameEvent::IsActive) || upcoming != Select(&GameEvent::IsUpcoming)) UpdateUI();
        // The first active event has a card outside the pool. With no active events that card may
        // never have been filled, so its time is left alone.
        if (!active.empty()) firstEventItem->ShowTime();
        for (const auto& item : activeEventPool->GetActiveItems()) item->ShowTime();
        for (const auto& item : upcomingEventPool->GetActiveItems()) item->ShowTime();
    }
}

void EventsPanel::UpdateUI() {
    active = Select(&GameEvent::IsActive);
    upcoming = Select(&GameEvent::IsUpcoming);
    ShowActive();
    upcomingGo->SetActive(!upcoming.empty());
    upcomingEventPool->Set(upcoming);
    ShowPast();
    // Reads the visibility that ShowPast has just set, so it can't move above that call.
    noEventsGo->SetActive(active.empty() && upcoming.empty() && !pastGo->IsActive());
    // Comes after the cards are filled, since they look up their alerts then; cleared earlier,
    // nothing would show as new.
    MarkAsSeen();
}

void EventsPanel::ShowActive() {
    activeGo->SetActive(!active.empty());
    // The code below takes the first element and the range after it, which an empty list doesn't
    // have.
    if (active.empty()) return activeEventPool->Reset();
    firstEventItem->Initialize(active.front());
    // With three active events, the first fills the large card's place outside the pool and the
    // other two go into the pool.
    activeEventPool->Set(Events(active.begin() + 1, active.end()));
}

// --- Past ones --------------------------------------------------------------------------------------------

EventsPanel::Events EventsPanel::GetPastEvents() const {
    Events past = Select(&GameEvent::IsPast);
    for (const auto& event : olderEvents->Rows()) {
        // An event can be both in the session and in a loaded page. The session's object wins, and
        // the id decides.
        if (!FindBy(past, [](const auto& each) { return each->id; }, event->id)) past.push_back(event);
    }
    // Newest first, which the request for older pages relies on. Being stable, the sort keeps
    // session events ahead of loaded ones with the same end date.
    std::ranges::stable_sort(past, std::greater(), [](const auto& event) { return event->endDate; });
    return past;
}

void EventsPanel::ShowPast() {
    const Events past = GetPastEvents();
    pastGo->SetActive(!past.empty());
    pastEventPool->Set(past);
    loadMoreButton->object->SetActive(olderEvents->HasMore());
    loadMoreButton->SetBusy(olderEvents->State() == PagesState::LOADING);
}

void EventsPanel::LoadMorePastEvents() {
    olderEvents->Load();
    // The answer redraws the button only later, so the busy state is shown here at once.
    loadMoreButton->SetBusy(olderEvents->State() == PagesState::LOADING);
}

// --- What is new ------------------------------------------------------------------------------------------

// The cards have shown it by now.
void EventsPanel::MarkAsSeen() {
    BadgeController::Instance().ClearAlerts("activeEvents_");
    BadgeController::Instance().ClearAlerts("upcomingEvents_");
    LocalData& local = LocalData::Instance();
    const UserInventory& inventory = *Session().UserInventory;
    // Both lists only grow below, so comparing their total size is enough to tell whether anything
    // has to be saved.
    const size_t before = local.seenActiveEventIds.size() + local.seenUpcomingEventTypes.size();
    for (const auto& event : active) {
        // Locked events aren't recorded, so they still count as unseen once the player unlocks
        // them.
        if (event->IsUnlocked(inventory) && !Contains(local.seenActiveEventIds, event->id)) {
            local.seenActiveEventIds.push_back(event->id);
        }
    }
    for (const auto& event : upcoming) {
        // Upcoming events are remembered by type, not by id, so a later one of the same type
        // counts as seen already.
        if (event->IsUnlocked(inventory) && !Contains(local.seenUpcomingEventTypes, event->type)) {
            local.seenUpcomingEventTypes.push_back(event->type);
        }
    }
    if (local.seenActiveEventIds.size() + local.seenUpcomingEventTypes.size() != before) LocalData::Save();
}

}
