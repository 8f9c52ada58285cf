/*
 * Shows the levels of seasons and those of events. The season view switches between a list of
 * seasons and the levels of one by `currentSeason`: cards call SelectSeason on the view above
 * them, and 0 leads back to the list. Its Initialize has to run before UpdateUI, as it settles the
 * first page and the highest season listed. The event view has no such state and fills its list
 * from the catalogue at each update.
 */
#include "src/features/levels/SeasonalLevelListView.h"

#include "src/client/session/DataController.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LevelSeasonItem)
REGISTER_COMPONENT(SeasonalLevelListView)
REGISTER_COMPONENT(EventLevelListView)

void LevelSeasonItem::Initialize(const int& newSeason) {
    season = newSeason;
    const int now = Session().SeasonNumber();
    nameLabel->SetText(Localization::Get("season_x", season));
    detailLabel->SetText(Localization::Get(
        season == now  ? "active_season"
        : season < now ? "past_season"
                       : "upcoming_season"));
    medalIcon->Initialize(Session().GetSeasonMedal(season));
}

void LevelSeasonItem::OnClickSelect() { object->GetInParents<SeasonalLevelListView>()->SelectSeason(season); }

void SeasonalLevelListView::Initialize() {
    const int now = Session().SeasonNumber();
    // A season without levels of its own leads to those of earlier ones.
    if (currentSeason == -1) currentSeason = GetCatalogues().levels.seasonLevels.Has(now) ? now : 0;
    // Worked out at each call, unlike `currentSeason`, which is kept once set. In season 7
    // administrators get a list up to 8, others up to 7.
    maxSeason = now + (Session().User->admin ? 1 : 0);
}

void SeasonalLevelListView::UpdateUI() {
    const bool showsLevels = currentSeason != 0;
    levelsGo->SetActive(showsLevels);
    seasonsGo->SetActive(!showsLevels);
    if (showsLevels) {
        const std::vector<StockLevel>* levels = GetCatalogues().levels.seasonLevels.Find(currentSeason);
        seasonLabel->SetText(Localization::Get("season_x", currentSeason));
        if (!levelPool) levelPool.emplace(*levelList->object);
        levelPool->Set(levels ? *levels : std::vector<StockLevel>());
        return;
    }
    std::vector<int> seasons;
    // With `maxSeason` 5 the list holds 2 to 5, and 1 only if the catalogue has levels for it.
    for (int season = 1; season <= maxSeason; ++season) {
        if (season >= MIN_SEASON || GetCatalogues().levels.seasonLevels.Has(season))
            seasons.push_back(season);
    }
    seasonActiveItem->Initialize(Session().SeasonNumber());
    if (!seasonPool) seasonPool.emplace(*seasonList->object);
    seasonPool->Set(std::move(seasons));
}

void SeasonalLevelListView::SelectSeason(int season) {
    currentSeason = season;
    UpdateUI();
    if (season != 0) ScrollViewExtensions::ScrollToTop(*levelList);
}

void EventLevelListView::UpdateUI() {
    if (!levelPool) levelPool.emplace(*levelList->object);
    // A copy, as the next line would otherwise remove levels from the shared catalogue.
    std::vector<StockLevel> levels = GetCatalogues().levels.eventLevels;
    std::erase_if(levels, [](const StockLevel& level) { return level.group == "test"; });  // for developers
    levelPool->Set(std::move(levels));
}

}
