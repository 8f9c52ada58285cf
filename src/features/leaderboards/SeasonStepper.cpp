#include "src/features/leaderboards/SeasonStepper.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SeasonStepper)

void SeasonStepper::Show(int season) {
    shown = season;
    const Season& now = *Session().CurrentSeason;
    const TimeSpan left = now.endDate - ServerTime::Now();
    label->SetText(
        season == now.season
            ? Localization::Get(
                  "season_ends_in_x", StringUtils::GetDurationString(left, DurationFormat::ABBREVIATION))
            : Localization::Get("season_x", season));
    prevButton->SetInteractable(season > 1);
    nextButton->SetInteractable(season < now.season);
}

void SeasonStepper::Choose(int season) {
    if (season >= 1 && season <= Session().SeasonNumber()) onChoose.Raise(season);
}

}
