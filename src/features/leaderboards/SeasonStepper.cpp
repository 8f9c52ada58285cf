/*
 * Labels one season and turns arrow clicks into onChoose; a click alone changes nothing shown
 * until Show is called with the new season.
 */
#include "src/features/leaderboards/SeasonStepper.h"

#include "src/client/session/DataController.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SeasonStepper)

void SeasonStepper::Show(int season) {
    shown = season;
    const Season& now = *Session().CurrentSeason;
    if (season == now.season) {
        Countdown::Show(*label, now.endDate, "season_ends_in_x");
    } else {
        label->SetText(Localization::Get("season_x", season));
    }
    // With 4 running, season 1 allows only next and season 4 only previous.
    prevButton->SetInteractable(season > 1);
    nextButton->SetInteractable(season < now.season);
}

void SeasonStepper::Choose(int season) {
    if (season >= 1 && season <= Session().SeasonNumber()) onChoose.Raise(season);
}

}
