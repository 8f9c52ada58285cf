// A present for each of the game's channels that the player has a look at.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

class FreeStuffItem final : public Component, public IPoolItem<std::string> {
public:
    void Initialize(const std::string& data) override;
    void OnClickFollow();

private:
    DESCRIBED_PRIVATELY(FreeStuffItem)

    Ref<Label> nameLabel;
    Ref<Object> claimedGo;
    std::string code;
};
DESCRIBE(FreeStuffItem, nameLabel, claimedGo, OnClickFollow)

class FreeStuffUI final : public FreeStuffUIBase {
public:
    void Open() override;
    bool ShouldShow() override;  // once, to who has played for two days

    void Follow(const std::string& newCode);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(FreeStuffUI)
    void UpdateUI();
    void OnReturn();
    void Claim(const std::string& claimed);

    Ref<Object> channelContainer;
    std::optional<ItemPool<FreeStuffItem, std::string>> channelPool;
    std::string code;  // of the channel that the player is looking at
};
DESCRIBE_DERIVED(FreeStuffUI, BaseUI, channelContainer)

}
