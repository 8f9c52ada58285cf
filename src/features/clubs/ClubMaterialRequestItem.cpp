/*
 * Shows one request for a material and lets the player give to it. Initialize draws the request,
 * and for those of others UpdateDonationUI works out how much may be given; the buttons choose an
 * amount within that and Donate sends it. When the server has accepted, the result is booked on
 * the session's records first, and the open club panel and the top bar are then updated.
 */
#include "src/features/clubs/ClubMaterialRequestItem.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ClubMaterialRequestItem)

namespace {

std::string Fraction(int value, int whole) { return std::to_string(value) + "/" + std::to_string(whole); }

// What the server has done, repeated on the session's records.
void Book(const std::string& materialId, int amount, int xp, int coins, int levelUpTokens) {
    DataController& data = Session();
    User& user = *data.User;
    UserInventory& inventory = *data.UserInventory;
    user.club.donatedMaterials += amount;
    // The limit is counted in units that depend on the material, unlike the plain number of pieces
    // above.
    user.club.donationLimitCurrentAmount += Constants::GetMaterialDonationLimitIncrease(amount, materialId);
    user.AddXp(xp);  // the tokens for a new level are in the answer
    inventory.materials[materialId] -= amount;
    inventory.coins += coins;
    if (levelUpTokens > 0) {
        UserPass& pass = inventory.GetUserPass(data.SeasonNumber());
        // The tokens are added before UpdateStep, so that the step is brought up to date with the
        // new sum.
        pass.tokens += levelUpTokens;
        if (const Pass* seasonPass = GetCatalogues().passes.Find(data.SeasonNumber()))
            pass.UpdateStep(*seasonPass);
    }
    if (!data.ClubData) return;
    // The club's member list holds its own record of the player, which would otherwise keep the
    // old sum until the club is loaded again.
    if (User* member = FindBy(data.ClubData->members, &User::id, user.id)) {
        member->club.donatedMaterials += amount;
    }
}

}

void ClubMaterialRequestItem::Initialize(const UserClubMaterialRequest& newRequest) {
    request = newRequest;
    const DataController& data = Session();
    // A material that the catalogue doesn't know hides the icon and the frame, and
    // UpdateDonationUI then allows nothing to be given.
    const Material* material = GetCatalogues().FindMaterial(request.materialId);
    materialIcon->object->SetActive(material != nullptr);
    if (material) materialIcon->SetSprite(Content::Current().Get<Sprite>(material->GetSprite()));
    // Common materials have no frame; of the others, epic has its own style and the rest share the
    // rare one.
    rarityFrame->object->SetActive(material && material->rarity != Rarity::COMMON);
    if (material) rarityFrame->SetStyle(material->rarity == Rarity::EPIC ? "epic edge" : "rare edge");

    // The requester may no longer be among the loaded members, or no club may be loaded; both show
    // "--".
    const User* member = data.ClubData ? FindBy(data.ClubData->members, &User::id, request.userId) : nullptr;
    displayNameLabel->SetText(member ? member->displayName : "--");
    Countdown::Show(*timeLabel, request.EndDate());
    const int total = request.GetTotalDonatedAmount();
    // A request for nothing would divide by zero, so its bar stays empty.
    progressSlider->SetValueWithoutNotify(
        request.requestedAmount > 0 ? float(total) / float(request.requestedAmount) : 0);
    progressLabel->SetText(Fraction(total, request.requestedAmount));
    const bool isOwn = request.userId == data.User->id;
    donationGo->SetActive(!isOwn);
    if (!isOwn) UpdateDonationUI();
}

void ClubMaterialRequestItem::UpdateDonationUI() {
    const DataController& data = Session();
    const User& user = *data.User;
    const Material* material = GetCatalogues().FindMaterial(request.materialId);
    // What is left of the donation limit is turned into whole pieces, rounded down: 25 units left
    // at 10 a piece allow 2.
    const int owned = data.UserInventory->materials.GetOr(request.materialId, 0),
              given = request.donatedAmount.GetOr(user.id, 0),
              mostGiven =
                  material ? Constants::GetMaterialDonationAmount(user.league, request.materialId) : 0,
              limit =
                  (Constants::GetMaterialDonationLimit(user.league) - user.club.donationLimitCurrentAmount) /
                  Constants::GetMaterialDonationLimitIncrease(1, request.materialId);
    // The smallest of four bounds wins, and the choice starts at it. If the request lacks 10, the
    // player may add 5 to it, the limit leaves 8 and 12 are owned, the result is 5.
    maxDonationAmount = donationAmount = std::min(
        {request.requestedAmount - request.GetTotalDonatedAmount(), mostGiven - given, limit, owned});
    ownedLabel->SetText(Localization::Get(
        "you_have_x_material", owned,
        Constants::MATERIAL_LIMITS[material ? material->rarity : Rarity::COMMON]));
    donatedLabel->SetText(Fraction(given, mostGiven));
    donateButton->SetInteractable(
        request.IsActive(ServerTime::Now()) && !request.IsComplete() && maxDonationAmount > 0);
    UpdateDonationLabel();
}

void ClubMaterialRequestItem::UpdateDonationLabel() {
    // The amount falls below zero when a bound is already passed, such as 3 given where 0 are
    // allowed; the label then shows 0.
    donationAmountLabel->SetText(std::to_string(std::max(donationAmount, 0)));
}

void ClubMaterialRequestItem::OnClickDecreaseAmount() {
    // Stops at 1, as giving nothing is no donation. An amount of 0 or less stays as it is.
    if (donationAmount > 1) --donationAmount;
    UpdateDonationLabel();
}
void ClubMaterialRequestItem::OnClickIncreaseAmount() {
    if (donationAmount < maxDonationAmount) ++donationAmount;
    UpdateDonationLabel();
}
void ClubMaterialRequestItem::OnClickDonate() {
    if (donationAmount > 0) Donate(request, donationAmount);
}

void ClubMaterialRequestItem::Donate(const UserClubMaterialRequest& receiver, int amount) {
    // The request is copied, because this item may show another one, or be gone, by the time the
    // answer comes. The booking concerns the session and is done in either case.
    const auto finish = [self = Ref(this), receiver](
                            const OrderedMap<std::string, int32_t>& donatedAmount, int finalAmount, int xp,
                            int coins, int levelUpTokens) {
        const auto& clubData = Session().ClubData;
        auto* known =
            clubData ? FindBy(clubData->activeMaterialRequests, &UserClubMaterialRequest::id, receiver.id)
                     : nullptr;
        // The server's amounts replace the known ones, so gifts that others have made meanwhile
        // are included.
        if (known) known->donatedAmount = donatedAmount;
        // Books the amount from the answer, not the one that was asked for.
        Book(receiver.materialId, finalAmount, xp, coins, levelUpTokens);
        std::string gain = "+" + std::to_string(xp) + "<sprite name=\"xp\"> +" + std::to_string(coins) +
                           "<sprite name=\"coin\">";
        if (levelUpTokens > 0) gain += " +" + std::to_string(levelUpTokens) + "<sprite name=\"token\">";
        // The gain is shown only on an item that still stands for the request it was given to.
        if (self && self->request.id == receiver.id) self->stepToast->Show(gain);
        // Comes after the booking, since a panel updated earlier would show the old numbers.
        if (auto* panel = MenuTabs::FindOpen<ClubPanelBase>()) panel->UpdateUI();
        if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
        Analytics::LogEvent(
            Analytics::EVENT_DONATE_MATERIAL, {{"materialId", receiver.materialId}, {"amount", finalAmount}});
    };
    ClubService::DonateMaterial(
        receiver.id, amount,
        WhenAnswered(
            [=, self = Ref(this)] {
                // A retry sends the same request and amount again, whatever the item shows or has
                // chosen by then.
                if (self) self->Donate(receiver, amount);
            },
            finish));
}

}
