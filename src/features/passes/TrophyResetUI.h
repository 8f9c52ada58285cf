// A new season has taken some of the trophies, and gives platinum ones for them.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

class TrophyResetUI final : public TrophyResetUIBase {
public:
    using BaseUI::Open;
    void Open(const Reward& newReward) override;
    void Back() override {}
    void OnClickClaim();

private:
    DESCRIBED_PRIVATELY(TrophyResetUI)

    Ref<Label> trophiesResetLabel, platinumTrophiesLabel;
    Reward reward;
};
DESCRIBE_DERIVED(TrophyResetUI, BaseUI, trophiesResetLabel, platinumTrophiesLabel, OnClickClaim)

}
