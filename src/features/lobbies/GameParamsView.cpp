/*
 * Fills the labels of a view from one set of match parameters and hides the parts that the mode
 * does not use. Initialize sets the visibility afresh on each call, so the same view can go from
 * one mode to another, or to null, without showing the old values.
 */
#include "src/features/lobbies/GameParamsView.h"

#include "src/shared/records/match/GameParams.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(GameParamsView)

namespace {

// Zero means that the type has no duration; Initialize then hides that part.
int GetDuration(const GameParams& params) {
    if (const auto* race = dynamic_cast<const RaceGameParams*>(&params)) return race->durationSeconds;
    if (const auto* race = dynamic_cast<const TeamRaceGameParams*>(&params)) return race->durationSeconds;
    if (const auto* race = dynamic_cast<const RoundsRaceGameParams*>(&params)) {
        return race->maxRoundDurationSeconds;
    }
    return 0;
}

}

void GameParamsView::Initialize(const GameParams* params) {
    modeLabel->SetText(params ? GetText(params->gameMode) : "");
    const auto* rounds = dynamic_cast<const RoundsRaceGameParams*>(params);
    roundsGo->SetActive(rounds != nullptr);
    if (rounds) roundCountLabel->SetText(std::to_string(rounds->roundCount));
    const int duration = params ? GetDuration(*params) : 0;
    durationGo->SetActive(duration > 0);
    // The timer text is given milliseconds: 120 seconds go in as 120000.
    durationLabel->SetText(
        StringUtils::GetTimerString(duration * 1000, TimerFormat::ALWAYS_SHOW_MINUTES, false, false));
    const auto [levelId, levelVersion] =
        params ? params->GetLevelIdAndVersion() : std::pair<std::string, int>();
    levelId.empty() ? levelView->InitializeEmpty() : levelView->Initialize(levelId, levelVersion);
}

}
