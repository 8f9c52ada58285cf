// What players own: rewards to be claimed, the season pass, crafting, materials and the science lab.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// Describes the inventory calls as compile-time constants that tie a path to its argument types,
// argument names and answer names. Types and names are matched by position, so a change to one
// list needs the same change in the other. The claims answer with a shared pointer to a Reward,
// except the preregistration one, which answers with a vector. Calls without an answer type, such
// as the token refill, leave the caller with nothing but the service's result.
enum class ScienceUpgradeType : int32_t;
struct CraftingMaterial;
struct Reward;

template <template <class...> class Side>
struct InventoryCalls {
    // Puts the service's result type in front, so that the calls below list just what they take
    // and what they answer.
    template <class... Types>
    using Call = Side<InventoryServiceResult, Types...>;

    // Claiming. The material is the one that the player picked where the reward leaves the choice.
    static constexpr Call<Takes<int32_t, int32_t, std::string>, std::shared_ptr<Reward>>
        ClaimTrophyRoadReward{
            "inventory/claimTrophyRoadReward", {"trophies", "version", "chosenMaterialId"}, {"reward"}};
    // Season and step are both int32_t, so swapping them still compiles. Arguments of 3, 10 and
    // true stand for season 3, step 10, paid.
    static constexpr Call<Takes<int32_t, int32_t, bool, std::string>, std::shared_ptr<Reward>>
        ClaimPassReward{
            "inventory/claimPassReward", {"season", "step", "paid", "chosenMaterialId"}, {"reward"}};
    static constexpr Call<Takes<int32_t>, std::shared_ptr<Reward>> ClaimPassEndReward{
        "inventory/claimPassEndReward", {"season"}, {"reward"}};
    // The answer is a list under "rewards", not a single pointer under "reward" as in the claims
    // around it.
    static constexpr Call<Takes<std::string>, std::vector<Reward>> ClaimPreregistrationReward{
        "inventory/claimPreregistrationReward", {"skin"}, {"rewards"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<Reward>> ClaimAdOffer{
        "inventory/claimAdOffer", {"chosenMaterialId"}, {"reward"}};
    // The empty braces hold the place of the argument names. Without them "reward" would be read
    // as an argument, though Takes is empty.
    static constexpr Call<Takes<>, std::shared_ptr<Reward>> ClaimAdsUpdateReward{
        "inventory/claimAdsUpdateReward", {}, {"reward"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<Reward>> ClaimFreeStuff{
        "inventory/claimFreeStuff", {"code"}, {"reward"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<Reward>> ClaimPromoCode{
        "inventory/claimPromoCode", {"code"}, {"reward"}};
    // Null for a notification without a reward.
    static constexpr Call<Takes<std::string, std::string>, std::shared_ptr<Reward>> DismissNotification{
        "inventory/dismissNotification", {"notificationId", "chosenMaterialId"}, {"reward"}};
    // Has the same types and names as DismissNotification, so the compiler can't catch a mix-up of
    // the two; the path alone tells them apart.
    static constexpr Call<Takes<std::string, std::string>, std::shared_ptr<Reward>> DismissGlobalNotification{
        "inventory/dismissGlobalNotification", {"notificationId", "chosenMaterialId"}, {"reward"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<Reward>> DuplicateReward{
        "inventory/duplicateReward", {"rewardId"}, {"reward"}};
    // The player has seen it.
    static constexpr Call<Takes<std::string>> DeletePendingReward{
        "inventory/deletePendingReward", {"rewardId"}};

    // The season pass.
    static constexpr Call<Takes<int32_t, int32_t>> RefillPassReward{
        "inventory/refillPassReward", {"season", "step"}};
    // This and SkipPassStep differ in nothing but their path. Neither takes a step, unlike
    // RefillPassReward, so the caller can't choose which one is skipped.
    static constexpr Call<Takes<int32_t>> SkipPassStepFree{"inventory/skipPassStepFree", {"season"}};
    static constexpr Call<Takes<int32_t>> SkipPassStep{"inventory/skipPassStep", {"season"}};
    static constexpr Call<Takes<>> RefillTokens{"inventory/refillTokens"};

    // Crafting and science. An upgrade may bring nothing but itself.
    static constexpr Call<Takes<std::string, std::vector<CraftingMaterial>>> CraftTrail{
        "inventory/craftTrail", {"trailId", "materials"}};
    static constexpr Call<Takes<std::string, int32_t>> ScrapMaterial{
        "inventory/scrapMaterial", {"materialId", "amount"}};
    // Takes the same pair as ScrapMaterial, but brings a reward back, while scrapping answers with
    // no value of its own.
    static constexpr Call<Takes<std::string, int32_t>, std::shared_ptr<Reward>> BuyMaterialWithScraps{
        "inventory/buyMaterialWithScraps", {"materialId", "amount"}, {"reward"}};
    static constexpr Call<Takes<ScienceUpgradeType>, std::shared_ptr<Reward>> BuyScienceUpgrade{
        "inventory/buyScienceUpgrade", {"type"}, {Sometimes("reward")}};

    static constexpr Call<Takes<>> UseFreePracticeGhost{"inventory/useFreePracticeGhost"};

    // Developers.
    static constexpr Call<Takes<>> FillCosmetics{"inventory/fillCosmetics"};
    static constexpr Call<Takes<>> FillMaterials{"inventory/fillMaterials"};
};

}
