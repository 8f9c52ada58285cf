// The science lab: lasting upgrades for the science points that crafting brings.
#pragma once

#include <optional>

#include "engine/renderers/ParticleSystem.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/client/ui/rewards/RewardPicture.h"
#include "src/shared/records/economy/ScienceUpgrade.h"

namespace Brastel {

// One upgrade in the lab's list, which also carries out its own purchase. It finds the LabUI
// through its parents to have it redrawn, so it has to sit below one.
class ScienceUpgradeItem final : public Component, public IPoolItem<ScienceUpgrade> {
public:
    void Initialize(const ScienceUpgrade& data) override;
    void OnClickBuy();

private:
    DESCRIBED_PRIVATELY(ScienceUpgradeItem)
    void Buy();
    void DoBuy();
    void Celebrate();
    // Takes the reward by value, since a routine outlives the call that started it.
    Routine RevealLater(Reward reward);

    Ref<Label> nameLabel, descriptionLabel, paidDescriptionLabel, priceLabel;
    Ref<RewardPicture> icon;
    Ref<StyledBox> priceBox;
    Ref<Object> ownedGo;
    Ref<ParticleSystem> scienceUpgradeParticles;
    std::shared_ptr<const AudioPreset> scienceUpgradeAudioPreset;

    // The item's own copy, replaced each time the pool fills it; a purchase under way must not
    // rely on it staying the same.
    ScienceUpgrade scienceUpgrade;
};
DESCRIBE(
    ScienceUpgradeItem, nameLabel, descriptionLabel, paidDescriptionLabel, priceLabel, icon, priceBox,
    ownedGo, scienceUpgradeParticles, scienceUpgradeAudioPreset, OnClickBuy)

class LabUI final : public LabUIBase {
public:
    void Open() override;
    // Public because an item calls it after a purchase, when points, prices and owned marks have
    // all changed.
    void UpdateUI();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LabUI)

    Ref<LevelBar> scienceLevelBar;
    Ref<Label> sciencePointLabel;
    Ref<Rectangle> flask, liquid;  // which stands as high as there are points
    Ref<Object> scienceUpgradeContainer;
    // Empty until OnCreate, which has to run before the first UpdateUI.
    std::optional<ItemPool<ScienceUpgradeItem, ScienceUpgrade>> scienceUpgradePool;
};
DESCRIBE_DERIVED(LabUI, BaseUI, scienceLevelBar, sciencePointLabel, flask, liquid, scienceUpgradeContainer)

}
