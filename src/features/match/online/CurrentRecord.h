// The record of the match in a context, whichever type its mode has.
#pragma once

#include "src/client/session/Context.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

// Calls `use` with it, once the server has sent it.
void WithCurrentRecord(const Context& context, auto use) {
    auto tell = [&](const auto& record) {
        if (record) use(*record);
    };
    if (!context.gameParams) return;
    switch (context.gameParams->gameMode) {
        case GameMode::PRACTICE:
            return tell(context.practice);
        case GameMode::RACE:
            return tell(context.race);
        case GameMode::TEAM_RACE:
            return tell(context.teamRace);
        case GameMode::TEAM_SURVIVAL_RACE:
            return tell(context.teamSurvivalRace);
        case GameMode::ROUNDS_RACE:
            return tell(context.roundsRace);
        case GameMode::CUP:
            return tell(context.cup);
    }
}

}
