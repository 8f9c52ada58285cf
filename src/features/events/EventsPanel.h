// The tab with the events: those that are on, those to come, and past ones with their results.
#pragma once

#include "engine/widgets/BusyDots.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/lists/Pages.h"
#include "src/features/events/EventItems.h"

namespace Brastel {

class EventsPanel final : public EventsPanelBase {
public:
    void Open() override;
    void UpdateUI() override;
    void LoadMorePastEvents();
    void OnClickPastEventsLoadMore() { LoadMorePastEvents(); }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(EventsPanel)
    using Events = std::vector<std::shared_ptr<GameEvent>>;

    Routine FollowTime();
    Events GetPastEvents() const;  // the latest first
    void ShowActive();
    void ShowPast();
    void MarkAsSeen();

    // The first active one leads; the others stand below it.
    Ref<Object> activeGo, upcomingGo, pastGo, noEventsGo, activeContainer, upcomingContainer, pastContainer;
    Ref<ActiveEventItem> firstEventItem;
    Ref<BusyButton> loadMoreButton;

    Events active, upcoming;  // as they are shown
    RoutineHandle following;
    std::optional<ItemPool<ActiveEventItem, std::shared_ptr<GameEvent>>> activeEventPool;
    std::optional<ItemPool<UpcomingEventItem, std::shared_ptr<GameEvent>>> upcomingEventPool;
    std::optional<ItemPool<PastEventItem, std::shared_ptr<GameEvent>>> pastEventPool;
    std::optional<Pages<std::shared_ptr<GameEvent>>> olderEvents;  // than those that the session began with
};
DESCRIBE_DERIVED(
    EventsPanel, Panel, activeGo, upcomingGo, pastGo, noEventsGo, activeContainer, upcomingContainer,
    pastContainer, firstEventItem, loadMoreButton, OnClickPastEventsLoadMore)

}
