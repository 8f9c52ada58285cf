/*
 * Maps each game mode to its parameter record for JSON, and to its text and team rule.
 */
#include "src/shared/records/match/GameParams.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

const JsonFamily<GameParams>& FamilyOf(std::type_identity<GameParams>) {
    // Built once, on the first call, so the returned reference stays valid. A new mode needs its
    // own entry here.
    static const JsonFamily<GameParams> FAMILY =
        JsonFamily<GameParams>("gameMode", &GameParams::gameMode)
            .With<PracticeGameParams>(GameMode::PRACTICE)
            .With<RaceGameParams>(GameMode::RACE)
            .With<TeamRaceGameParams>(GameMode::TEAM_RACE)
            .With<TeamSurvivalRaceGameParams>(GameMode::TEAM_SURVIVAL_RACE)
            .With<RoundsRaceGameParams>(GameMode::ROUNDS_RACE)
            .With<CupGameParams>(GameMode::CUP);
    return FAMILY;
}

std::string GetText(GameMode mode) { return Localization::Get("game_mode_" + LowerCaseName(mode)); }

// TEAM_SURVIVAL_RACE gives false despite its name.
bool HasTeams(GameMode mode) { return mode == GameMode::TEAM_RACE || mode == GameMode::ROUNDS_RACE; }

}
