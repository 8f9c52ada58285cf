// The ranked levels: packs of them, whose times earn speed points.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelListView.h"
#include "src/client/session/levels/RankedLevelItem.h"
#include "src/client/ui/lists/LongList.h"

namespace Brastel {

// Keeps only the id of its pack. A click hands this to the RankedLevelListView among its parents,
// so the card has to sit inside one.
class RankedLevelPackItem final : public Component, public IPoolItem<RankedLevelPack> {
public:
    void Initialize(const RankedLevelPack& pack) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(RankedLevelPackItem)

    Ref<RemoteImageLoader> icon;
    Ref<Label> nameLabel;
    Ref<MedalIcon> medalIcon;
    std::string packId;
};
DESCRIBE(RankedLevelPackItem, icon, nameLabel, medalIcon, OnClickSelect)

// How ranked play works.
class RankedInfoUI final : public RankedInfoUIBase {};
DESCRIBE_DERIVED(RankedInfoUI, BaseUI)

class RankedLevelListView final : public LevelListView {
public:
    void UpdateUI() override;
    // LevelPages asks for this: without the feature the tab shows a lock and can't be chosen.
    std::optional<Feature> GetRequiredFeature() const override { return Feature::RANKED_LEVELS; }

    void SelectPack(const std::string& packId);  // empty: shows all of them
    void OnClickInfo() { Dialogs::Get<RankedInfoUIBase>().Open(); }
    void OnClickBackToPacks() { SelectPack(""); }

private:
    DESCRIBED_PRIVATELY(RankedLevelListView)

    Ref<Object> packsGo, levelsGo;
    Ref<Label> headerLabel, packLabel;
    Ref<ScrollView> packList, levelList;

    // Both pools stay empty until UpdateUI first shows their page, and are then kept.
    std::optional<LongList<RankedLevelPackItem, RankedLevelPack>> packPool;
    std::optional<LongList<RankedLevelItem, RankedLevel>> levelPool;
    // Empty while the packs are shown. Only the id is kept, so each UpdateUI looks the pack up
    // again and follows changes to the ranked levels.
    std::string currentPackId;
};
DESCRIBE_DERIVED(
    RankedLevelListView, LevelListView, packsGo, levelsGo, headerLabel, packLabel, packList, levelList,
    OnClickInfo, OnClickBackToPacks)

}
