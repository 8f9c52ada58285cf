// One of today's offers. A price of 0 makes it a gift.
#pragma once

#include "engine/data/DateTime.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/shop/OfferTile.h"

namespace Brastel {

using IndexedDailyOffer = std::pair<int, ShopDailyOffer>;  // with its place in the inventory

class ShopDailyOfferItem final : public Component, public IPoolItem<IndexedDailyOffer> {
public:
    void Initialize(const IndexedDailyOffer& data) override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(ShopDailyOfferItem)
    Routine AskForNotifications();  // once the reward was seen

    Ref<OfferTile> tile;
    IndexedDailyOffer entry;
};
DESCRIBE(ShopDailyOfferItem, tile, OnClickBuy)

}
