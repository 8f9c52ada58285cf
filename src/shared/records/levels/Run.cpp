/*
 * Compares and refreshes the runner's details stored in a run, and derives replay ids and time
 * groups.
 */
#include "src/shared/records/levels/Run.h"

#include <tuple>

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

COMPILE_JSON(Run)

namespace {

// What the run keeps of its runner.
auto Looks(auto& user) {
    // A tuple of references: comparing two checks every listed field, and assigning one writes
    // through to the run. The id isn't listed, so an update leaves it alone.
    return std::tie(
        user.displayName, user.clubName, user.country, user.playerIcon, user.skin, user.gliderSkin,
        user.hookSkin, user.trail, user.secondaryTrail);
}

}

bool Run::IsUserInfoOutdated(const User& current) const { return Looks(user) != Looks(current); }
void Run::UpdateUserInfo(const User& current) { Looks(user) = Looks(current); }

std::string TeamSurvivalRun::GetReplayId(const std::string& runId, int playerId) {
    return runId + "_" + std::to_string(playerId);
}

int TeamSurvivalRun::GetPosition(const std::vector<TeamSurvivalRun>* leaderboard) const {
    return PositionOf(id, leaderboard);
}

std::string GetText(BotRunDifficulty difficulty) { return Localization::Get(LowerCaseName(difficulty)); }

// The cast drops the fraction: 1234 / 500 is 2.468, which becomes 2 and gives 1000.
int64_t BotRun::GetTimeCategory() const { return int64_t(float(time) / GROUP_SIZE) * GROUP_SIZE; }

}
