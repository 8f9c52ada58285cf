/*
 * Looks up players of a cup, works out how long its current state lasts and tells whether the
 * local player's division is over. The time left depends on the state, which selects a duration
 * from the parameters.
 */
#include "src/shared/records/match/Cup.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/records/match/RacePlayers.h"

namespace Brastel {

COMPILE_JSON(Cup)

const CupPlayer* Cup::GetTopPlayerWithId(int playerId) const {
    return FindBy(topPlayers, &CupPlayer::playerId, playerId);
}

const CupPlayer* Cup::GetWinnerWithId(int playerId, int division) const {
    const std::vector<CupPlayer>* players = winners.Find(division);
    // Null both for a division without an entry and for a player who isn't among its winners.
    return players ? FindBy(*players, &CupPlayer::playerId, playerId) : nullptr;
}

int64_t Cup::GetBestTime() const { return topPlayers.empty() ? 0 : topPlayers.front().time; }

int64_t Cup::GetRemainingTimeMillis(const CupGameParams& params, float offsetSeconds, DateTime now) const {
    int duration = 0;
    switch (state) {
        case CupState::QUALIFICATION:
            duration = params.qualificationDuration;
            break;
        case CupState::QUALIFICATION_END:
            duration = params.qualificationEndDuration;
            break;
        case CupState::ROUND:
            duration = params.roundDuration;
            break;
        case CupState::ROUND_END:
            duration = params.roundEndDuration;
            break;
        case CupState::ENDED:
            // An ended cup has no duration, so it returns before the countdown is computed.
            return 0;
    }
    return RemainingMillis(duration, stateChangeDate, offsetSeconds, now);
}

bool Cup::IsDivisionEnded() const {
    // During the rounds, a division with one player left is over even though the cup's state goes
    // on.
    if (state == CupState::ROUND || state == CupState::ROUND_END) return playerCount < 2;
    return state == CupState::ENDED;
}

}
