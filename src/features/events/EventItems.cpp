/*
 * Fills the cards and rows of events and decides what a click on them opens. EventItem::Initialize
 * sets the common parts and asks the derived class, through GetTimeText and IsNew, for what
 * differs. Whether the player's inventory unlocks the event decides between its details and the
 * lock text. Active events lead to a shop, a cup or the general dialog by their type, while past
 * ones open only if they are special events.
 */
#include "src/features/events/EventItems.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/EventService.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/FeatureLocks.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/CollectionEvents.h"
#include "src/features/events/CupUI.h"
#include "src/features/events/EventScene.h"
#include "src/features/events/EventUI.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

REGISTER_COMPONENT(ActiveEventItem)
REGISTER_COMPONENT(UpcomingEventItem)
REGISTER_COMPONENT(PastEventItem)

namespace {

bool IsUnlocked(const GameEvent& event) { return event.IsUnlocked(*Session().UserInventory); }

template <class Shop>
void OpenShop(const std::shared_ptr<GameEvent>& event) {
    // The callback holds its own share of the event, so the event lives at least as long as the
    // callback.
    TakePart(event, [event] { Dialogs::Get<Shop>().Open(event); });
}

// Level, server and winners may have come since the program has known it.
void OpenCup(const GameEvent& event) {
    EventService::GetEvent(event.id, WhenAnswered(nullptr, [](std::shared_ptr<GameEvent> event) {
                               // An answer without a cup opens nothing.
                               if (auto cup = std::dynamic_pointer_cast<CupEvent>(event))
                                   Dialogs::Get<CupUI>().Open(std::move(cup));
                           }));
}

}

void EventItem::Initialize(const std::shared_ptr<GameEvent>& newEvent) {
    // Has to come first, because ShowTime and IsNew read this field.
    event = newEvent;
    ShowEventScene(*icon, event->type);
    nameLabel->SetText(event->GetText());
    const bool isUnlocked = IsUnlocked(*event);
    timeGo->SetActive(isUnlocked);
    ShowTime();
    descriptionLabel->object->SetActive(isUnlocked);
    descriptionLabel->SetText(event->GetDescription());
    lockedGo->SetActive(!isUnlocked);
    lockedLabel->SetText(isUnlocked ? "" : GetLockText(Feature::EVENTS));
    // A locked event isn't marked as new, even if an alert for it exists.
    newGo->SetActive(isUnlocked && IsNew());
    if (arrow) arrow->SetActive(isUnlocked);
}

// --- Active ones ------------------------------------------------------------------------------------------

std::string ActiveEventItem::GetTimeText() const {
    return StringUtils::GetDurationString(event->endDate - ServerTime::Now(), DurationFormat::ABBREVIATION);
}
bool ActiveEventItem::IsNew() const {
    // Alerts of active events are keyed by event id, those of upcoming ones by the name of their
    // type. The prefixes must match the ones that EventsPanel clears.
    return BadgeController::Instance().GetAlert("activeEvents_" + event->id) > 0;
}

void ActiveEventItem::OnClickSelect() {
    // A locked card goes to the feature check instead of opening anything; the cast drops its
    // result.
    if (!IsUnlocked(*event)) return void(CheckFeature(Feature::EVENTS));
    switch (event->type) {
        case EventType::PIRATE:
            return OpenShop<PirateShopUIBase>(event);
        case EventType::HALLOWEEN:
            return OpenShop<HalloweenShopUIBase>(event);
        case EventType::CHRISTMAS:
            return OpenShop<ChristmasShopUIBase>(event);
        case EventType::EASTER:
            return OpenShop<EasterShopUIBase>(event);
        case EventType::CUP:
            return OpenCup(*event);
        // Types without a shop or a dialog of their own share the general one, which works with
        // the event at hand.
        default:
            Dialogs::Get<EventUI>().Open(event);
    }
}

// --- Those to come ----------------------------------------------------------------------------------------

std::string UpcomingEventItem::GetTimeText() const {
    // Counts down to the start, where an active event counts down to its end.
    return StringUtils::GetDurationString(event->startDate - ServerTime::Now(), DurationFormat::ABBREVIATION);
}
bool UpcomingEventItem::IsNew() const {
    return BadgeController::Instance().GetAlert("upcomingEvents_" + std::string(EnumName(event->type))) > 0;
}

// --- Past ones --------------------------------------------------------------------------------------------

std::string PastEventItem::GetTimeText() const {
    return StringUtils::GetAgoString(event->endDate, ServerTime::Now());
}

// The shops of collection events close with them.
void PastEventItem::Initialize(const std::shared_ptr<GameEvent>& newEvent) {
    // The base shows the arrow for every unlocked event, so it has to run before the stricter rule
    // below. Unlike there, the arrow isn't optional here.
    EventItem::Initialize(newEvent);
    const bool opens = IsSpecialEvent(event->type) && IsUnlocked(*event);
    arrow->SetActive(opens);
    Get<Button>()->SetInteractable(opens);
}

void PastEventItem::OnClickSelect() {
    if (!IsSpecialEvent(event->type) || !IsUnlocked(*event)) return;
    const auto cup = std::dynamic_pointer_cast<CupEvent>(event);
    if (!cup) return Dialogs::Get<EventUI>().Open(event);
    // A cup without winners may have been stored before its results came, so it is fetched again.
    // One that has them opens at once.
    cup->winners.IsEmpty() ? OpenCup(*cup) : Dialogs::Get<CupUI>().Open(cup);
}

}
