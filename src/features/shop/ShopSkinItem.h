// A cosmetic that is on offer for some days.
#pragma once

#include "src/client/ui/lists/ItemPool.h"
#include "src/features/shop/OfferTile.h"

namespace Brastel {

using IndexedSkinOffer = std::pair<int, ShopSkinOffer>;  // with its place in the inventory

class ShopSkinItem final : public Component, public IPoolItem<IndexedSkinOffer> {
public:
    void Initialize(const IndexedSkinOffer& data) override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(ShopSkinItem)

    Ref<OfferTile> tile;
    IndexedSkinOffer entry;
};
DESCRIBE(ShopSkinItem, tile, OnClickBuy)

}
