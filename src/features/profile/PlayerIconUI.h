// The player's icons, to choose the one that others see.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/features/profile/ChoiceItem.h"

namespace Brastel {

class PlayerIconUI final : public PlayerIconUIBase {
public:
    void Open() override;

    void OnCreate() override { playerIconPool.emplace(*playerIconContainer); }

private:
    DESCRIBED_PRIVATELY(PlayerIconUI)
    void Select(const std::string& playerIcon);

    Ref<Object> playerIconContainer;

    // Empty until OnCreate, as the pool needs the container. Open uses it without a check, so
    // OnCreate has to run first.
    std::optional<ChoiceItemPool> playerIconPool;
};
DESCRIBE_DERIVED(PlayerIconUI, BaseUI, playerIconContainer)

}
