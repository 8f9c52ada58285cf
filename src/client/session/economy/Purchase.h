// What all purchases share.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "src/shared/records/economy/Shop.h"

namespace Brastel {

// Takes the price from the player's purse here, as the servers have done there.
void Spend(int price, VirtualCurrency currency);

// The shop's rows may show another offer by now, in the tab or in a dialog of it.
void RefreshShop();

// Lists of offers are renewed while a player thinks about one. Remembers which list it was.
class ListedOffer {
public:
    ListedOffer(int index, DateTime refreshDate) : index(index), refreshDate(refreshDate) {}

    int Index() const { return index; }
    DateTime RefreshDate() const { return refreshDate; }
    // The offer itself, or null in the list that came after.
    template <class Offer>
    Offer* Find(std::vector<Offer>& offers, DateTime currentRefreshDate) const {
        const bool isThere = currentRefreshDate == refreshDate && index < int(offers.size());
        return isThere ? &offers[size_t(index)] : nullptr;
    }

private:
    int index;
    DateTime refreshDate;
};

}
