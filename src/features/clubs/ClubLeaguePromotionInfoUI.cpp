/*
 * Builds a table as plain data, a header of places above a row for each league, and hands it to a
 * pool of rows. Each row then fills its own cells through a second pool.
 */
#include "src/features/clubs/ClubLeaguePromotionInfoUI.h"

#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(PromotionCell)
REGISTER_COMPONENT(PromotionRow)
REGISTER_COMPONENT(ClubLeaguePromotionInfoUI)

void PromotionCell::Initialize(const PromotionCellData& data) {
    // Positions count from 0 but are shown from 1; a negative one marks a league cell, which gets
    // no place text.
    positionLabel->SetText(data.position < 0 ? "" : Localization::Get("pos_x", data.position + 1));
    leagueIcon->InitializeClubLeague(data.leagueNum);
}

void PromotionRow::Initialize(const PromotionRowData& cells) {
    if (!cellPool) cellPool.emplace(*cellContainer);
    cellPool->Set(cells);
}

void ClubLeaguePromotionInfoUI::Open(const OrderedMap<int, std::vector<int>>& promotionTable) {
    BaseUI::Open();
    PromotionRowData header{{}};
    // League 1 alone decides how many places the header has; without it just the empty corner cell
    // is left.
    const std::vector<int>* places = promotionTable.Find(1);
    for (int n = 0; places && n < int(places->size()); ++n) header.push_back({n});
    std::vector<PromotionRowData> rows{header};
    for (const auto& [leagueNum, leagues] : promotionTable) {
        PromotionRowData& row = rows.emplace_back(PromotionRowData{{-1, leagueNum}});
        for (int next : leagues) row.push_back({-1, next});
    }
    rowPool->Set(rows);
}

}
