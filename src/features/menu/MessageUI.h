// A message that has to be read: a text, perhaps a reward, and one button that takes it. The classes below
// are for one player and for all.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/economy/ClaimableRewardItem.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

enum class InventoryServiceResult : int32_t;

class MessageUI : public BaseUI {
public:
    void Back() override {}
    void OnClickDismiss();

protected:
    using Answer = std::function<void(InventoryServiceResult result, std::shared_ptr<Reward> reward)>;

    void Show(const LocalizedTexts& texts, const std::optional<ClaimableReward>& newReward);
    virtual void TellServers(const std::string& chosenMaterialId, Answer answer) = 0;
    virtual void RememberAsSeen() = 0;  // here; the servers bring it again unless they know

private:
    DESCRIBED_PRIVATELY(MessageUI)
    void Dismiss(const std::string& chosenMaterialId);  // empty: none
    void End();
    Routine CloseWhenRewardIsSeen();

    Ref<Label> textLabel, dismissButtonLabel;
    Ref<Object> rewardContainerGo;
    Ref<ClaimableRewardItem> claimableRewardItem;

    std::optional<ClaimableReward> reward;
};
DESCRIBE_DERIVED(
    MessageUI, BaseUI, textLabel, dismissButtonLabel, rewardContainerGo, claimableRewardItem, OnClickDismiss)

}
