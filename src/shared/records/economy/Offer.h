// Special offers, promotion codes and the notifications that everybody gets.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/economy/Shop.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

class PlayerSession;

struct Offer {
    std::string id;
    LocalizedTexts names, descriptions;
    DateTime startDate, endDate;
    int price = 0;                            // below 1: free
    int oldPrice = 0;                         // shown from 1 on
    bool priceInDiamonds = false;             // else in coins
    int value = 0;                            // a badge, shown from 1 on
    std::string backgroundColor, frameColor;  // as in web pages
    std::string group;                        // offers of one group are shown together
    std::vector<ClaimableReward> rewards;
    std::string requiredAppVersion;

    VirtualCurrency GetCurrency() const {
        return priceInDiamonds ? VirtualCurrency::DIAMONDS : VirtualCurrency::COINS;
    }
    std::string GetGroupSprite() const;
};
DESCRIBE(
    Offer, id, names, descriptions, startDate, endDate, price, oldPrice, priceInDiamonds, value,
    backgroundColor, frameColor, group, rewards, requiredAppVersion)

struct PromoCode {
    std::string id;  // the code
    ClaimableReward reward;
    bool claimed = false;
    std::string requiredAppVersion;
};
DESCRIBE(PromoCode, id, reward, claimed, requiredAppVersion)

struct GlobalNotification {
    std::string id;
    std::string imageUrl;
    LocalizedTexts texts;
    std::string linkUrl;
    LocalizedTexts linkTexts;
    std::string linkIcon;
    DateTime startDate, endDate;
    std::optional<ClaimableReward> reward;
    std::string requiredAppVersion;

    bool IsActive(DateTime now) const;
};
DESCRIBE(
    GlobalNotification, id, imageUrl, texts, linkUrl, linkTexts, linkIcon, startDate, endDate, reward,
    requiredAppVersion)

DESCRIBED_ENUM(TimedOfferType, STARTER)

// The id of the offer to show, which a remote setting names.
std::string GetOfferId(TimedOfferType type, const PlayerSession& session);

}
