#include "src/features/events/EventItems.h"

#include "src/client/backend/calls/EventChristmasService.h"
#include "src/client/backend/calls/EventEasterService.h"
#include "src/client/backend/calls/EventHalloweenService.h"
#include "src/client/backend/calls/EventPirateService.h"
#include "src/client/backend/calls/EventService.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/FeatureLocks.h"
#include "src/client/session/WhenAnswered.h"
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

bool IsUnlocked(const GameEvent& event) {
    return event.IsUnlocked(*DataController::Instance().UserInventory);
}

// The shop of a collection event. The player takes part from the first visit on.
template <class Service, class Shop, class Part>
void OpenShop(std::shared_ptr<GameEvent> event, std::optional<Part> UserInventory::*own) {
    const std::optional<Part>& part = *DataController::Instance().UserInventory.*own;
    if (part && part->id == event->id) return Dialogs::Get<Shop>().Open(event);
    Service::InitializeEvent(event->id, WhenAnswered(nullptr, [=](std::shared_ptr<Part> begun) {
                                 if (!begun) return ShowProblem(EventServiceResult::UNKNOWN_ERROR);
                                 (*DataController::Instance().UserInventory).*own = *begun;
                                 Dialogs::Get<Shop>().Open(event);
                             }));
}

void OpenCup(std::shared_ptr<GameEvent> event) {
    if (auto cup = std::dynamic_pointer_cast<CupEvent>(event)) Dialogs::Get<CupUI>().Open(std::move(cup));
}

}

void EventItem::Initialize(const std::shared_ptr<GameEvent>& newEvent) {
    event = newEvent;
    ShowEventScene(*icon, event->type);
    nameLabel->SetText(event->GetText());
    const bool isUnlocked = IsUnlocked(*event);
    timeGo->SetActive(isUnlocked);
    timeLabel->SetText(GetTimeText());
    descriptionLabel->object->SetActive(isUnlocked);
    descriptionLabel->SetText(event->GetDescription());
    lockedGo->SetActive(!isUnlocked);
    lockedLabel->SetText(isUnlocked ? "" : GetLockText(Feature::EVENTS));
    newGo->SetActive(isUnlocked && IsNew());
    if (arrow) arrow->SetActive(isUnlocked);
}

// --- Active ones ------------------------------------------------------------------------------------------

std::string ActiveEventItem::GetTimeText() const {
    return StringUtils::GetDurationString(event->endDate - DateTime::Now(), DurationFormat::ABBREVIATION);
}
bool ActiveEventItem::IsNew() const {
    return BadgeController::Instance().GetAlert("activeEvents_" + event->id) > 0;
}

void ActiveEventItem::OnClickSelect() {
    if (!IsUnlocked(*event)) return void(CheckFeature(Feature::EVENTS));
    switch (event->type) {
        case EventType::PIRATE:
            return OpenShop<EventPirateService, PirateShopUIBase>(event, &UserInventory::pirateEvent);
        case EventType::HALLOWEEN:
            return OpenShop<EventHalloweenService, HalloweenShopUIBase>(event,
                                                                        &UserInventory::halloweenEvent);
        case EventType::CHRISTMAS:
            return OpenShop<EventChristmasService, ChristmasShopUIBase>(event,
                                                                        &UserInventory::christmasEvent);
        case EventType::EASTER:
            return OpenShop<EventEasterService, EasterShopUIBase>(event, &UserInventory::easterEvent);
        case EventType::CUP:
            // Its server and winners may have come meanwhile.
            return EventService::GetEvent(event->id, WhenAnswered(nullptr, OpenCup));
        default:
            Dialogs::Get<EventUI>().Open(event);
    }
}

// --- Those to come ----------------------------------------------------------------------------------------

std::string UpcomingEventItem::GetTimeText() const {
    return StringUtils::GetDurationString(event->startDate - DateTime::Now(), DurationFormat::ABBREVIATION);
}
bool UpcomingEventItem::IsNew() const {
    return BadgeController::Instance().GetAlert("upcomingEvents_" + std::string(EnumName(event->type))) > 0;
}

// --- Past ones --------------------------------------------------------------------------------------------

std::string PastEventItem::GetTimeText() const { return StringUtils::GetAgoString(event->endDate); }

// The shops of collection events close with them.
void PastEventItem::Initialize(const std::shared_ptr<GameEvent>& newEvent) {
    EventItem::Initialize(newEvent);
    const bool opens = IsSpecialEvent(event->type) && IsUnlocked(*event);
    arrow->SetActive(opens);
    Get<Button>()->SetInteractable(opens);
}

void PastEventItem::OnClickSelect() {
    if (!IsSpecialEvent(event->type) || !IsUnlocked(*event)) return;
    event->type == EventType::CUP ? OpenCup(event) : Dialogs::Get<EventUI>().Open(event);
}

}
