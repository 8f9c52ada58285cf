// The levels of the seasons, and those of events. The best works of players come here.
#pragma once

#include "src/client/session/levels/LevelListView.h"
#include "src/client/session/levels/StockLevelItem.h"
#include "src/client/ui/lists/LongList.h"

namespace Brastel {

// Used for the rows of the season list and also singly, for the active season above them. Either
// way it must sit below a SeasonalLevelListView, to which a click hands `season`.
class LevelSeasonItem final : public Component, public IPoolItem<int> {
public:
    void Initialize(const int& newSeason) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(LevelSeasonItem)

    Ref<Label> nameLabel, detailLabel;
    Ref<MedalIcon> medalIcon;
    int season = 0;
};
DESCRIBE(LevelSeasonItem, nameLabel, detailLabel, medalIcon, OnClickSelect)

class SeasonalLevelListView final : public LevelListView {
public:
    static constexpr int MIN_SEASON = 2;  // those before it are only there when they have levels

    // Must run before UpdateUI, which takes any `currentSeason` but 0 for a season's number and
    // would look for the levels of season -1.
    void Initialize() override;
    void UpdateUI() override;
    std::optional<Feature> GetRequiredFeature() const override { return Feature::SEASON_LEVELS; }

    void SelectSeason(int season);  // 0: shows all of them
    void OnClickBackToSeasons() { SelectSeason(0); }

private:
    DESCRIBED_PRIVATELY(SeasonalLevelListView)

    Ref<Object> seasonsGo, levelsGo;
    Ref<LevelSeasonItem> seasonActiveItem;
    Ref<Label> seasonLabel;
    Ref<ScrollView> seasonList, levelList;

    std::optional<LongList<LevelSeasonItem, int>> seasonPool;
    std::optional<LongList<StockLevelItem, StockLevel>> levelPool;
    int currentSeason = -1;  // -1 before it was first opened
    // The highest season listed, set by Initialize. While it is 0 the loop in UpdateUI finds no
    // seasons.
    int maxSeason = 0;
};
DESCRIBE_DERIVED(
    SeasonalLevelListView, LevelListView, seasonsGo, levelsGo, seasonActiveItem, seasonLabel, seasonList,
    levelList, OnClickBackToSeasons)

class EventLevelListView final : public LevelListView {
public:
    // Reads the catalogue at each call and leaves out the levels whose group is "test".
    void UpdateUI() override;

private:
    DESCRIBED_PRIVATELY(EventLevelListView)

    Ref<ScrollView> levelList;
    // Made by the first UpdateUI, as it needs the object of `levelList`, and kept from then on.
    std::optional<LongList<StockLevelItem, StockLevel>> levelPool;
};
DESCRIBE_DERIVED(EventLevelListView, LevelListView, levelList)

}
