/*
 * Tells the kinds of events apart: which class a JSON record becomes, which events wait for an
 * unlocked feature and which texts each one shows. The type decides, through the family, through
 * the switch in IsSpecialEvent or as the end of a text key. A notification's title is the event's
 * GetText unless a class overrides it, as NumberedEvent does. A new type needs its entry in the
 * family and texts for the keys that are built from it.
 */
#include "src/shared/records/GameEvent.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

const JsonFamily<GameEvent>& FamilyOf(std::type_identity<GameEvent>) {
    // The value of type picks the class to build, so that the fields of a derived record, such as
    // the winners of a cup, survive behind a GameEvent pointer.
    static const JsonFamily<GameEvent> FAMILY = JsonFamily<GameEvent>("type", &GameEvent::type)
                                                    .With<PirateEvent>(EventType::PIRATE)
                                                    .With<HalloweenEvent>(EventType::HALLOWEEN)
                                                    .With<HalloweenRaceEvent>(EventType::HALLOWEEN_RACE)
                                                    .With<ChristmasEvent>(EventType::CHRISTMAS)
                                                    .With<ChristmasRaceEvent>(EventType::CHRISTMAS_RACE)
                                                    .With<EasterEvent>(EventType::EASTER)
                                                    .With<SpaceRaceEvent>(EventType::SPACE_RACE)
                                                    .With<CupEvent>(EventType::CUP)
                                                    .With<Competitive1v1Event>(EventType::COMPETITIVE_1V1)
                                                    .With<Competitive2v2Event>(EventType::COMPETITIVE_2V2);
    return FAMILY;
}

std::string GetSprite(EventType type) { return UiSprite("events", "event_" + LowerCaseName(type)); }

bool IsSpecialEvent(EventType type) {
    switch (type) {
        case EventType::PIRATE:
        case EventType::HALLOWEEN:
        case EventType::CHRISTMAS:
        case EventType::EASTER:
            return false;
        // A type added to the enum lands here unless it is listed above, and IsUnlocked then opens
        // it to players without Feature::EVENTS.
        default:
            return true;
    }
}

bool GameEvent::IsUnlocked(const UserInventory& inventory) const {
    return !IsSpecialEvent(type) || Contains(inventory.features, Feature::EVENTS);
}

std::string GameEvent::GetDescription() const {
    return Localization::Get("event_description_" + LowerCaseName(type));
}

std::string CollectionEvent::GetText() const { return Localization::Get("event_name_collection"); }
std::string CollectionEvent::GetNotificationText() const {
    return Localization::Get("notification_text_event_" + LowerCaseName(type));
}

std::string RaceEvent::GetText() const { return Localization::Get("event_name_" + LowerCaseName(type)); }
// The races share one description with the team size filled in, where the base class would look up
// a key for each type.
std::string RaceEvent::GetDescription() const {
    return Localization::Get("event_description_event_race", teamSize);
}
std::string RaceEvent::GetNotificationText() const {
    return Localization::Get("notification_text_event_race");
}

std::string NumberedEvent::GetText() const {
    return Localization::Get("event_name_" + LowerCaseName(type), ordinal);
}
// The ordinal goes into the title here, as the text below is the same for each number.
std::string NumberedEvent::GetNotificationTitle() const {
    return Localization::Get("notification_title_event_" + LowerCaseName(type), ordinal);
}
std::string NumberedEvent::GetNotificationText() const {
    return Localization::Get("notification_text_event_started");
}

std::string CupEvent::GetNotificationText() const {
    return Localization::Get("notification_text_event_starts_soon");
}
// A cup that starts at 18:00 is announced at 17:55, while the other events are announced at their
// start.
DateTime CupEvent::GetNotificationTime() const { return startDate - TimeSpan::FromMinutes(5); }

}
