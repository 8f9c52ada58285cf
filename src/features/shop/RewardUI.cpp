/*
 * Leads the player through a reward: the box, if it came in one, then each thing by itself, then
 * for a box a summary whose materials can be doubled by watching an ad. Open resets the progress
 * and calls Next, which stops what is running and starts the routine of the next step. The flags
 * and itemIndex alone record how far it has come, so a step can be cut short. RewardShown ends it:
 * the reward is forgotten, the dialog closes, and GoOn starts what follows from the reward.
 */
#include "src/features/shop/RewardUI.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/session/platform/AppReviewController.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(RewardUI)

namespace {

// Small things first: the best is kept for the end.
constexpr RewardItemType SORT_ORDER[] = {
    RewardItemType::COINS,
    RewardItemType::DIAMONDS,
    RewardItemType::TOKENS,
    RewardItemType::TOKEN_DOUBLERS,
    RewardItemType::PLATINUM_TROPHIES,
    RewardItemType::STARS,
    RewardItemType::PLAYER_ICON,
    RewardItemType::EMOTE,
    RewardItemType::SKIN,
    RewardItemType::GLIDER_SKIN,
    RewardItemType::HOOK_SKIN,
    RewardItemType::FEATURE,
    RewardItemType::PASS,
    RewardItemType::MATERIAL,
    RewardItemType::BLUEPRINT};

// All coins as one line, whatever they are for.
std::vector<RewardItem> GetSortedItems(const Reward& reward) {
    // Coins of 50 and converted coins of 30 end up as one line of 80. A sum of 0 gives no line.
    RewardItem coins{.type = RewardItemType::COINS};
    std::vector<RewardItem> items;
    for (const RewardItem& item : reward.items) {
        const bool isCoins =
            item.type == RewardItemType::COINS || item.type == RewardItemType::CONVERTED_COINS;
        if (isCoins) coins.amount += item.amount;
        if (!isCoins && item.ShouldShow()) items.push_back(item);
    }
    if (coins.amount > 0) items.push_back(coins);
    // Sorts by the place in SORT_ORDER, then by rarity from low to high. No rarity counts as -1
    // and comes first; a type that is not in the list lands at the very end, and equals keep their
    // order.
    std::ranges::stable_sort(items, {}, [](const RewardItem& item) {
        const std::optional<Rarity> rarity = item.GetRarity();
        return std::pair(std::ranges::find(SORT_ORDER, item.type), rarity ? int(*rarity) : -1);
    });
    return items;
}

// An empty subType matches whatever the item has.
bool Has(const Reward& reward, RewardItemType type, std::string_view subType = "") {
    return std::ranges::any_of(reward.items, [&](const RewardItem& item) {
        return item.type == type && (subType.empty() || item.subType == subType);
    });
}

}

// --- The way through it

void RewardUI::OnCreate() { summaryItemPool.emplace(*summaryItemContainer); }

void RewardUI::Open(const Reward& newReward) {
    reward = newReward;
    sortedItems = GetSortedItems(reward);
    // With nothing to show the dialog is not opened, but the reward still has to be forgotten and
    // what follows from it started.
    if (sortedItems.empty()) return RewardShown();
    BaseUI::Open();
    if (Has(reward, RewardItemType::STARS)) RaiseStarShopAlerts();
    isBox = IsBox(reward.claimableRewardType);
    // The dialog serves one reward after another, and flags left over from the last would skip
    // steps.
    boxShown = boxOpened = summaryShown = closing = false;
    itemIndex = 0;
    HideAll();
    if (isBox) ShowBoxPart(*boxBody, "_body");
    if (isBox) ShowBoxPart(*boxLid, "_lid");
    Next();
}

void RewardUI::HideAll() {
    for (AnimController* part :
         {boxAnimController.Get(), tapHintAnimController.Get(), rewardItemAnimController.Get(),
          remainingItemsAnimController.Get(), summaryAnimController.Get()}) {
        part->object->SetActive(false);
    }
}

// Each exchange marks a step as taken while testing it, and isBox is tested first, so a reward
// without a box leaves the box's flags alone. A box of two things takes six calls: the box, its
// opening, the first thing, the second, the summary, the end. After that, closing keeps a seventh
// call from ending the reward twice.
void RewardUI::Next() {
    // Has to come before the next step starts, or the old routine would go on changing the same
    // labels and animations.
    StopRoutines();
    rewardItemProgressAnimator->Stop();
    audioInstance.Stop();
    if (isBox && !std::exchange(boxShown, true)) {
        Run(ShowBox());
    } else if (isBox && !std::exchange(boxOpened, true)) {
        Run(OpenBox());
    } else if (itemIndex < sortedItems.size()) {
        Run(ShowItem(itemIndex++));
    } else if (isBox && !std::exchange(summaryShown, true)) {
        Run(ShowSummary());
    } else if (!std::exchange(closing, true)) {
        RewardShown();
    }
}

void RewardUI::RewardShown() {
    ForgetShownReward(reward.id);
    Close();
    // Last, because it may open another dialog, which should not meet this one still open.
    GoOn();
}

void RewardUI::GoOn() {
    if (isBox && Has(reward, RewardItemType::BLUEPRINT)) return AppReviewController::Instance().Show();
    if (!Has(reward, RewardItemType::FEATURE, EnumName(Feature::RANKED_LEVELS))) return;
    // The introduction needs its view to exist; the session is set up for ranked levels either
    // way.
    if (Dialogs::Exists(RankedInfoUIBase::VIEW)) Dialogs::Get<RankedInfoUIBase>().Open();
    Session().InitializeRanked();
}

// Whoever gets the first stars learns what they buy.
void RewardUI::RaiseStarShopAlerts() const {
    // One star skin seen is enough to raise no alerts at all.
    if (!LocalData::Instance().seenStarSkins.empty()) return;
    for (const Skin& skin : GetCatalogues().skins) {
        if (skin.starShopEnabled && VersionUtils::IsRequiredVersion(skin.requiredAppVersion))
            Session().SetAlert("starSkins_" + skin.id, 1, false);
    }
}

void RewardUI::PlaySound(const std::shared_ptr<const AudioPreset>& preset) {
    audioInstance = Audio::PlaySound(preset);
}

// --- The box

void RewardUI::ShowBoxPart(Image& image, const char* part) const {
    image.SetSprite(
        Content::Current().Get<Sprite>(UiSprite("box", LowerCaseName(reward.claimableRewardType) + part)));
    // The native size is that of the sprite, so the sprite has to be set first.
    image.SetNativeSize();
}

Routine RewardUI::ShowBox() {
    co_await RealSeconds(0.2);
    boxAnimController->SetAnimationInitialState("Open");
    boxAnimController->PlayAnimation("Show");
    PlaySound(boxShowAudioPreset);
    Routine hint = HintAtTap("tap_to_open");
    co_await std::move(hint);
    // Has no end of its own: the box repeats its waiting animation until Next stops the routine.
    for (;;) {
        boxAnimController->PlayAnimation("Wait");
        co_await RealSeconds(1.2);
    }
}

Routine RewardUI::HintAtTap(const char* text) {
    // Waits first, so whoever goes on within two seconds is not shown the hint.
    co_await RealSeconds(2);
    tapHintLabel->SetText(Localization::Get(text));
    tapHintAnimController->PlayAnimation("Open");
}

Routine RewardUI::OpenBox() {
    // The player may go on before the box has fully appeared, so it is put at the end of that
    // animation first.
    boxAnimController->SetAnimationFinalState("Show");
    boxAnimController->PlayAnimation("Open");
    if (tapHintAnimController->object->IsActive()) tapHintAnimController->PlayAnimation("Close", true);
    PlaySound(boxOpenAudioPreset);
    while (boxAnimController->IsPlaying()) co_await NextFrame();
    co_await RealSeconds(0.65);
    boxAnimController->PlayAnimation("Hide", true);
    while (boxAnimController->IsPlaying()) co_await NextFrame();
    // Goes on to the first thing by itself. If Next is called earlier, it stops this routine and
    // the first thing comes at once, since boxOpened is already set.
    Next();
}

// --- One thing after the other

void RewardUI::ShowBadge(const RewardItem& item) {
    const std::optional<Rarity> rarity = item.GetRarity();
    rewardItemRarityBadge->object->SetActive(rarity.has_value());
    if (!rarity) return;
    if (item.type == RewardItemType::MATERIAL) return rewardItemRarityBadge->InitializeMaterial(*rarity);
    if (item.type == RewardItemType::BLUEPRINT) return rewardItemRarityBadge->InitializeTrail(*rarity);
    // Whatever has a rarity and is neither material nor blueprint is taken for a skin, and that
    // skin has to be in the catalogue.
    const Skin& skin = *GetCatalogues().FindSkin(item.subType);
    rewardItemRarityBadge->InitializeSkin(skin.rarity, skin.unique, skin.authorDisplayName);
}

void RewardUI::ShowLight(const RewardItem& item) {
    const Color color = item.GetRarity() ? GetColor(*item.GetRarity()) : PaletteColor("goldColor");
    light->SetColor(color.WithAlpha(0.4f));
    // The burst of particles is kept for things without an amount.
    if (item.HasAmount()) return;
    unlockParticles->startColor = color;
    unlockParticles->Play();
}

Routine RewardUI::ShowItem(size_t index) {
    // A copy, which the coroutine keeps through its waits.
    const RewardItem item = sortedItems[index];
    // An opening that was cut short leaves the box, and perhaps its hint, on the screen.
    boxAnimController->object->SetActive(false);
    tapHintAnimController->object->SetActive(false);
    if (isBox) {
        // Opened for the first thing; later ones find it active and just change the number.
        if (!remainingItemsAnimController->object->IsActive())
            remainingItemsAnimController->PlayAnimation("Open");
        // Of five things, the first leaves 4 to come and the last leaves 0.
        remainingItemsLabel->SetText(std::to_string(sortedItems.size() - index - 1));
    }
    PlaySound(rewardItemShowAudioPreset);
    rewardItemAnimController->PlayAnimation("Show");
    rewardItemNameLabel->SetText(item.GetText());
    rewardItemAmountLabel->SetText(item.GetAmountText());
    ShowBadge(item);
    ShowLight(item);
    const bool isTrail = item.type == RewardItemType::BLUEPRINT;
    rewardItemPicture->object->SetActive(!isTrail);
    rewardItemTrailPreview->object->SetActive(isTrail);
    if (isTrail) {
        rewardItemTrailPreview->Initialize("generic", item.subType);
    } else {
        rewardItemPicture->Show(item);
    }
    // The rarity is needed too, as CountMaterial looks up the limit by it.
    const bool isMaterial = item.type == RewardItemType::MATERIAL && item.GetRarity();
    rewardItemProgressAnimController->object->SetActive(isMaterial);
    // An amount of 0 makes CountUp end without touching the text set above.
    Routine counting = isMaterial ? CountMaterial(item) : CountUp(item.HasAmount() ? item.amount : 0);
    co_await std::move(counting);
    Routine hint = HintAtTap("tap_to_continue");
    co_await std::move(hint);
}

Routine RewardUI::CountUp(int amount) {
    constexpr float DURATION = 0.5f;
    // Fast at first, then slower: for 100, half of the time gives 1 - 0.5 * 0.5 = 0.75 and so
    // shows 75. Amounts of 0 and 1 are not counted up. Time is unscaled, so a slowed game does not
    // slow the counting.
    for (float time = 0; amount > 1 && time < DURATION; time += GetClock().unscaledDeltaTime) {
        const float left = 1 - time / DURATION;
        rewardItemAmountLabel->SetText(std::to_string(int(float(amount) * (1 - left * left))));
        co_await NextFrame();
    }
    // The loop stops short of the full amount, so the exact one is set here.
    if (amount > 1) rewardItemAmountLabel->SetText(std::to_string(amount));
}

// What the player holds now was counted when the reward was taken over.
Routine RewardUI::CountMaterial(RewardItem item) {
    rewardItemProgressAnimController->SetAnimationInitialState("Show");
    const int* owned = Session().UserInventory->materials.Find(item.subType);
    // Holding 30 after a reward of 10, the bar runs from 20 to 30. A material that is not found
    // counts as 0, and the start is kept from falling below 0.
    const int now = owned ? *owned : 0, before = std::max(now - item.amount, 0),
              limit = Constants::MATERIAL_LIMITS[*item.GetRarity()];
    rewardItemProgressAnimator->SetValue(before, 0, limit);
    co_await RealSeconds(0.25);
    rewardItemProgressAnimController->PlayAnimation("Show");
    co_await RealSeconds(0.45);
    rewardItemProgressAnimator->Animate(before, now, 0, limit, valueChangeAudioPreset, 0.5f);
}

// --- All of it

bool RewardUI::CanDuplicate() const {
    // Needs a material to double, and is allowed once for a reward and once a day. The day is the
    // server's, so changing the device's clock gains nothing.
    return !reward.duplicated && Has(reward, RewardItemType::MATERIAL) &&
           lastDuplicationDate.Date() != ServerTime::Now().Date();
}

Routine RewardUI::ShowSummary() {
    rewardItemAnimController->object->SetActive(false);
    remainingItemsAnimController->object->SetActive(false);
    tapHintAnimController->object->SetActive(false);
    summaryAnimController->PlayAnimation("Open");
    summaryItemPool->Set(sortedItems);
    // Hidden before the first wait, so that the rows can then appear one by one, 0.07 seconds
    // apart.
    for (const Ref<RewardSummaryItem>& item : summaryItemPool->GetActiveItems()) item->Hide();
    summaryDuplicateRewardButton->SetActive(CanDuplicate());
    co_await RealSeconds(0.5);
    for (size_t n = 0; n < summaryItemPool->GetActiveItems().size(); ++n) {
        summaryItemPool->GetActiveItems()[n]->Show();
        co_await RealSeconds(0.07);
    }
    Routine hint = HintAtTap("tap_to_continue");
    co_await std::move(hint);
}

void RewardUI::OnClickDuplicateReward() {
    AdController::Instance().WatchFor(
        RewardedAdContext::DUPLICATE_REWARD, [self = Ref(this), id = reward.id] {
            // The ad takes a while, and by its end the dialog may be gone or show another reward,
            // whose materials must not be doubled instead.
            if (self && self->reward.id == id) self->DuplicateReward();
        });
}

void RewardUI::DuplicateReward() {
    const auto retry = [self = Ref(this)] {
        if (self) self->DuplicateReward();
    };
    const auto answered = [=, self = Ref(this), id = reward.id](
                              InventoryServiceResult result, std::shared_ptr<Reward>) {
        using enum InventoryServiceResult;
        // The same check again, as the answer also takes time.
        if (!self || self->reward.id != id) return;
        // An unavailable offer is no problem to retry: the day's duplication is used up, so the
        // button goes as after a success and a toast says why.
        if (result != SUCCESS && result != OFFER_UNAVAILABLE) return ShowProblem(result, retry);
        // Today's was taken: now, or before the game was last started.
        self->lastDuplicationDate = ServerTime::Now();
        self->summaryDuplicateRewardButton->SetActive(false);
        if (result == SUCCESS) return self->Duplicate();
        ToastController::Instance().Show(GetText(result));
    };
    InventoryService::DuplicateReward(reward.id, WhileCovered(answered));
}

void RewardUI::Duplicate() {
    // Keeps CanDuplicate false for this reward from now on.
    reward.duplicated = true;
    DataController& data = Session();
    for (const Ref<RewardSummaryItem>& row : summaryItemPool->GetActiveItems()) {
        if (row->Item().type != RewardItemType::MATERIAL) continue;
        // Has to come before DoubleAmount, which changes the amount read here. Of 15 materials, 15
        // more are added and the row then runs to 30; the other way round 30 would be added.
        data.UserInventory->AddMaterial(row->Item().subType, row->Item().amount, data);
        row->DoubleAmount();
    }
    RefreshMenu();
    AdController::Instance().ConfirmAdReward(RewardedAdContext::DUPLICATE_REWARD);
    Analytics::LogEvent(Analytics::EVENT_DUPLICATE_REWARD, {{"type", reward.claimableRewardType}});
}

}
