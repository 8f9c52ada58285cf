/*
 * Offers a present for each channel and claims it when the player comes back from looking at that
 * channel. A click on a row goes to Follow, which remembers the channel's code and opens its web
 * address; the next return to the game finds that code in OnReturn and claims it. A granted claim
 * is added to freeStuffClaimed in the session's inventory, from which the rows tell whether they
 * are done.
 */
#include "src/features/shop/FreeStuffUI.h"

#include "engine/base/Log.h"
#include "engine/platform/Application.h"
#include "engine/platform/Desktop.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(FreeStuffItem)
REGISTER_COMPONENT(FreeStuffUI)

namespace {

bool IsClaimed(const std::string& code) { return Contains(Session().UserInventory->freeStuffClaimed, code); }

}

void FreeStuffItem::Initialize(const std::string& data) {
    code = data;
    nameLabel->SetText(StringUtils::Capitalize(code));
    claimedGo->SetActive(IsClaimed(code));
}

void FreeStuffItem::OnClickFollow() { object->GetInParents<FreeStuffUI>()->Follow(code); }

void FreeStuffUI::OnCreate() {
    channelPool.emplace(*channelContainer);
    Application::Current().onPaused.Add(this, [this](bool paused) {
        if (!paused) OnReturn();
    });
    // One return can set off both events. The first to arrive empties the code in OnReturn, so the
    // second finds nothing to claim.
    Application::Current().onFocus.Add(this, [this](bool focused) {
        if (focused) OnReturn();
    });
}

bool FreeStuffUI::ShouldShow() {
    const DataController& data = Session();
    return !LocalData::Instance().shownFreeStuff && !GetDeployment().channelUrls.IsEmpty() &&
           data.UserInventory->freeStuffClaimed.size() < Constants::FREE_STUFF_CODES.size() &&
           ServerTime::Now() - data.User->creationDate >= TimeSpan::FromDays(2);
}

void FreeStuffUI::Open() {
    FreeStuffUIBase::Open();
    code.clear();
    // Saved on opening, so ShouldShow stays false from here on even if nothing is claimed.
    LocalData::Instance().shownFreeStuff = true;
    LocalData::Save();
    UpdateUI();
}

void FreeStuffUI::UpdateUI() {
    std::vector<std::string> channels;
    for (const char* channel : Constants::FREE_STUFF_CODES) {
        // A channel without an address in this deployment gets no row, as there would be nothing
        // to open.
        if (GetDeployment().channelUrls.Has(channel)) channels.emplace_back(channel);
    }
    channelPool->Set(channels);
}

void FreeStuffUI::Follow(const std::string& newCode) {
    code = newCode;
    Desktop::OpenWebAddress(GetDeployment().channelUrls.GetOr(code, ""));
}

void FreeStuffUI::OnReturn() {
    if (!IsOpen() || code.empty() || IsClaimed(code)) return;
    Log::Info("claiming free stuff for " + code);
    // Taken out before the call, so another return while the answer is pending does not claim
    // twice.
    Claim(std::exchange(code, ""));
}

void FreeStuffUI::Claim(const std::string& claimed) {
    InventoryService::ClaimFreeStuff(
        claimed, WhenAnswered(
                     [=, this] { Claim(claimed); },
                     [=, this](std::shared_ptr<Reward> reward) {
                         Session().UserInventory->freeStuffClaimed.push_back(claimed);
                         RevealReward(reward);
                         UpdateUI();
                     }));
}

}
