// The offers of the shop that come and go.
#pragma once

#include <vector>

#include "engine/object/Routine.h"

namespace Brastel {

struct Offer;

class SpecialOffers {
public:
    std::vector<Offer> Offers;  // all that the servers have sent; what can still be had:
    std::vector<Offer> GetActiveSpecialOffers() const;
    std::vector<Offer> GetAllActiveSingleOffers() const;
    std::vector<std::vector<Offer>> GetActiveOfferGroups() const;

protected:
    SpecialOffers();
    ~SpecialOffers();
    // Gets the new daily offers and skins as soon as their time has come.
    Routine CheckShopOffers();
};

}
