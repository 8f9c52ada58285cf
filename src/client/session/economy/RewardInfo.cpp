/*
 * Decides whether there is more to tell about a reward, and opens the dialog that tells it. Boxes
 * are known by their type, skins and trails by being found in the catalogue. Both public functions
 * make the same tests, so they have to change together.
 */
#include "src/client/session/economy/RewardInfo.h"

#include "src/client/session/economy/BoxInfoUI.h"
#include "src/client/session/economy/SkinInfoUI.h"
#include "src/client/session/economy/TrailInfoUI.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

namespace {

// The type is tested first, because only it says what kind of id the subType is.
const Skin* FindSkin(const ClaimableReward& reward) {
    return reward.type == ClaimableRewardType::SKIN ? GetCatalogues().FindSkin(reward.subType) : nullptr;
}

const Blueprint* FindBlueprint(const ClaimableReward& reward) {
    return reward.type == ClaimableRewardType::BLUEPRINT ? GetCatalogues().FindBlueprint(reward.subType)
                                                         : nullptr;
}

}

bool HasRewardInfo(const ClaimableReward& reward) {
    return IsBox(reward.type) || FindSkin(reward) || FindBlueprint(reward);
}

void OpenRewardInfo(const ClaimableReward& reward) {
    if (IsBox(reward.type)) return Dialogs::Get<BoxInfoUI>().Open(reward.type);
    // Without the button to use the skin, as this is only a look at a reward.
    if (const Skin* skin = FindSkin(reward)) return Dialogs::Get<SkinInfoUI>().Open(*skin, false);
    if (const Blueprint* trail = FindBlueprint(reward)) Dialogs::Get<TrailInfoUI>().Open(*trail);
}

}
