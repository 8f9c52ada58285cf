// The play tab: the levels that come with the game, each a tap away.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/levels/StockLevelItem.h"
#include "src/client/ui/lists/LongList.h"

namespace Brastel {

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

    std::optional<LongList<StockLevelItem, StockLevel>> levelPool;
};
DESCRIBE_DERIVED(HomePanel, Panel, skinView, tabs, levelList, OnClickPlay, OnClickSettings, OnChooseTab)

}
