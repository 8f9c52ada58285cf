// Into which league each place of a group leads, for all leagues.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

// A place, or the league that it leads to.
struct PromotionCellData {
    int position = -1;  // from 0
    int leagueNum = 0;
};

class PromotionCell final : public Component, public IPoolItem<PromotionCellData> {
public:
    void Initialize(const PromotionCellData& data) override;

private:
    DESCRIBED_PRIVATELY(PromotionCell)

    Ref<Label> positionLabel;
    Ref<LeagueIcon> leagueIcon;
};
DESCRIBE(PromotionCell, positionLabel, leagueIcon)

using PromotionRowData = std::vector<PromotionCellData>;

class PromotionRow final : public Component, public IPoolItem<PromotionRowData> {
public:
    void Initialize(const PromotionRowData& cells) override;

private:
    DESCRIBED_PRIVATELY(PromotionRow)

    Ref<Object> cellContainer;

    std::optional<ItemPool<PromotionCell, PromotionCellData>> cellPool;
};
DESCRIBE(PromotionRow, cellContainer)

class ClubLeaguePromotionInfoUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/club_league_promotion";

    // By league: where each place of its groups leads.
    void Open(const OrderedMap<int, std::vector<int>>& promotionTable);

    void OnCreate() override { rowPool.emplace(*rowContainer); }

private:
    DESCRIBED_PRIVATELY(ClubLeaguePromotionInfoUI)
    using BaseUI::Open;

    Ref<Object> rowContainer;

    std::optional<ItemPool<PromotionRow, PromotionRowData>> rowPool;
};
DESCRIBE_DERIVED(ClubLeaguePromotionInfoUI, BaseUI, rowContainer)

}
