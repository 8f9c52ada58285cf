/*
 * Builds an offer group's sprite, checks a notification's dates, and reads the starter offer's id
 * from remote settings; other types log an error.
 */
#include "src/shared/records/economy/Offer.h"

#include "engine/base/Log.h"
#include "src/shared/records/players/PlayerSession.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

std::string Offer::GetGroupSprite() const { return UiSprite("shop", "offer_group_" + group); }

// The start itself is excluded, the end included.
bool GlobalNotification::IsActive(DateTime now) const { return startDate < now && endDate >= now; }

std::string GetOfferId(TimedOfferType type, const PlayerSession& session) {
    if (type == TimedOfferType::STARTER) return session.GetStringRemoteConfig("starter_offer");
    Log::Error("Enum " + std::to_string(int(type)) + " is missing text");
    return "";
}

}
