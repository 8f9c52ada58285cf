/*
 * Lets the player choose one common skin and claims it. Open lists the skins and locks the button,
 * a choice unlocks it, and OnClickClaim passes the chosen row's skin to Claim. On success the
 * reward is marked as claimed in the session, which turns ShouldShow false, and CloseWhenSeen
 * keeps the dialog open until the rewards have been shown.
 */
#include "src/features/shop/PreregistrationUI.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(PreregistrationSkinItem)
REGISTER_COMPONENT(PreregistrationUI)

void PreregistrationSkinItem::Initialize(const std::string& skinId) {
    skin = skinId;
    skinView->Initialize(skin);
}

void PreregistrationUI::OnCreate() {
    skinPool.emplace(*skinContainer->object);
    skinContainer->onChoose.Add(this, [this](int) { claimButton->SetInteractable(true); });
}

// Without a connection there would be no way out of it.
bool PreregistrationUI::ShouldShow() {
    const DataController& data = Session();
    return data.UserInventory->preregistrationReward == RewardState::AVAILABLE && !data.FromCache;
}

void PreregistrationUI::Open() {
    PreregistrationUIBase::Open();
    std::vector<std::string> skins;
    for (const Skin& skin : GetCatalogues().skins) {
        if (skin.rarity == Rarity::COMMON && skin.shopEnabled) skins.push_back(skin.id);
    }
    skinPool->Set(skins);
    // Without notice, since onChoose would unlock the button. The dialog can be opened again, and
    // an earlier choice must not stand.
    skinContainer->ChooseWithoutNotify(-1);
    claimButton->SetInteractable(false);  // until a skin is chosen
}

void PreregistrationUI::OnClickClaim() {
    // With nothing chosen this is null and the click has no effect.
    if (const Toggle* chosen = skinContainer->Chosen()) Claim(chosen->Get<PreregistrationSkinItem>()->Skin());
}

void PreregistrationUI::Claim(const std::string& skin) {
    const auto answer = WhenAnswered(
        [=, this] { Claim(skin); },
        [=, this](std::vector<Reward> rewards) {
            Session().UserInventory->preregistrationReward = RewardState::CLAIMED;
            RevealRewards(rewards);
            Run(CloseWhenSeen());
            Analytics::LogEvent(Analytics::EVENT_CLAIM_PREREGISTRATION_REWARD, {{"cosmetic_id", skin}});
        });
    InventoryService::ClaimPreregistrationReward(
        skin, [=, this](InventoryServiceResult result, std::vector<Reward> rewards) {
            // Closes at once, as there is nothing left to claim; the result still goes on to
            // answer.
            if (result == InventoryServiceResult::REWARD_ALREADY_CLAIMED) Close();  // on another device
            answer(result, std::move(rewards));
        });
}

Routine PreregistrationUI::CloseWhenSeen() {
    // Both have to hold: between two rewards no reward dialog may be open while others are still
    // waiting.
    Until seen(
        [] { return Session().UserInventory->pendingRewards.empty() && !Dialogs::FindOpen<RewardUIBase>(); });
    co_await std::move(seen);
    Close();
}

}
