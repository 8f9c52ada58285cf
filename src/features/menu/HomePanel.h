// The play tab: the levels that come with the game, each a tap away.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/ItemPool.h"
#include "src/client/ui/MedalIcon.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/shared/records/StockLevels.h"

namespace Brastel {

// A level in its list.
class StockLevelItem final : public Component, public IPoolItem<StockLevel> {
public:
    void Initialize(const StockLevel& data) override;
    void OnClickPlay();

private:
    DESCRIBED_PRIVATELY(StockLevelItem)

    StockLevel level;
    Ref<Label> nameLabel, timeLabel;
    Ref<ThumbnailView> thumbnailView;
    Ref<MedalIcon> medalIcon;
};
DESCRIBE(StockLevelItem, nameLabel, timeLabel, thumbnailView, medalIcon, OnClickPlay)

class HomePanel final : public HomePanelBase {
public:
    void Open() override;
    void UpdateUI(bool firstUpdate) override;

    void OnClickPlay();  // the first level without a medal
    void OnClickSettings();
    void OnChooseTab() { UpdateUI(true); }

private:
    DESCRIBED_PRIVATELY(HomePanel)
    std::vector<StockLevel> Levels(int tab) const;

    Ref<SkinView> skinView;
    std::vector<Ref<Toggle>> tabs;  // tutorial, easy, medium, hard
    Ref<ScrollView> levelList;

    std::optional<ItemPool<StockLevelItem, StockLevel>> levelPool;
};
DESCRIBE_DERIVED(HomePanel, Panel, skinView, tabs, levelList, OnClickPlay, OnClickSettings, OnChooseTab)

}
