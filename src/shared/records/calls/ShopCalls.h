// The shop: what coins, diamonds, platinum trophies and stars buy. Each answers with what the player got.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

struct Reward;

template <template <class...> class Side>
struct ShopCalls {
    template <class... Types>
    using Call = Side<ShopServiceResult, Types...>;

    static constexpr Call<Takes<std::string>, std::vector<Reward>> BuyOffer{
        "shop/buyOffer", {"offerId"}, {"rewards"}};
    // The place in the inventory's list, and when that list will be renewed: nobody buys from one that they
    // haven't seen.
    static constexpr Call<Takes<int32_t, DateTime>, std::shared_ptr<Reward>> BuyDailyOffer{
        "shop/buyDailyOffer", {"index", "refreshDate"}, {"reward"}};
    static constexpr Call<Takes<int32_t, DateTime>, std::shared_ptr<Reward>> BuySkinOffer{
        "shop/buySkinOffer", {"index", "refreshDate"}, {"reward"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<Reward>> BuyPlatinumSkin{
        "shop/buyPlatinumSkin", {"skin"}, {"reward"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<Reward>> BuyStarSkin{
        "shop/buyStarSkin", {"skin"}, {"reward"}};
    static constexpr Call<Takes<int32_t>, std::shared_ptr<Reward>> BuyBox{
        "shop/buyBox", {"index"}, {"reward"}};
    static constexpr Call<Takes<>, std::shared_ptr<Reward>> BuyTokenDoublers{
        "shop/buyTokenDoublers", {}, {"reward"}};
    static constexpr Call<Takes<int32_t>, std::shared_ptr<Reward>> BuyCoins{
        "shop/buyCoins", {"index"}, {"reward"}};

    // "interstitial" or "rewarded", and what one showing brought.
    static constexpr Call<Takes<std::string, double>> TrackAdRevenue{
        "shop/trackAdRevenue", {"adFormat", "revenue"}};

    // Developers.
    static constexpr Call<Takes<>> ForceOfferRefresh{"shop/forceOfferRefresh"};
    static constexpr Call<Takes<>> ForceAdOffer{"shop/forceAdOffer"};
};

}
