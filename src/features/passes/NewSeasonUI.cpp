/*
 * Shows the pass of a new season once, using the season number kept in LocalData. ShouldShow
 * compares that number with the current season, and Open stores the current one after filling the
 * labels, so the next check finds nothing new.
 */
#include "src/features/passes/NewSeasonUI.h"

#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(NewSeasonUI)

namespace {

void Remember(int season) {
    LocalData::Instance().lastShownSeason = season;
    LocalData::Save();
}

}

bool NewSeasonUI::ShouldShow() {
    const int season = Session().SeasonNumber();
    const int last = LocalData::Instance().lastShownSeason;
    // Zero counts as no season stored yet: the current one is recorded and the dialog stays away
    // until a later season.
    if (last == 0) Remember(season);
    return last != 0 && last < season && GetCatalogues().passes.Has(season);
}

void NewSeasonUI::Open() {
    BaseUI::Open();
    const int season = Session().SeasonNumber();
    const Pass& pass = *GetCatalogues().passes.Find(season);
    backgroundView->Initialize("pass_" + std::to_string(pass.backgroundFromSeason));
    seasonLabel->SetText(Localization::Get("season_x", season));
    titleLabel->SetText(Localization::Get(pass.names));
    Remember(season);
}

}
