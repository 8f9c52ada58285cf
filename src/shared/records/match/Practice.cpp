/*
 * Searches the practice's player list anew at each call, so answers follow the latest document and
 * nothing is cached.
 */
#include "src/shared/records/match/Practice.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/records/match/RacePlayers.h"

namespace Brastel {

COMPILE_JSON(Practice)

const PracticePlayer* Practice::GetPlayerWithId(int playerId) const {
    // Takes the number within the game, not the user id.
    return FindBy(players, &PracticePlayer::playerId, playerId);
}

const PracticePlayer* Practice::GetPlayerWithUserId(const std::string& userId) const {
    return FindBy(players, &PracticePlayer::id, userId);
}

// Gives 0 when nobody has a time above 0.
int64_t Practice::GetBestTime() const { return BestTimeOf(players); }

}
