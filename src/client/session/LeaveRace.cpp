/*
 * Puts a question before leaving a race, but only where there is an online race to leave;
 * otherwise the given action runs at once. The wording depends on whether the player still has
 * trophies at stake.
 */
#include "src/client/session/LeaveRace.h"

#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

// The servers let go of the player when it is over.
void AskToLeaveRace(std::function<void()> leave) {
    const auto& room = Session().UserRoom;
    if (!room || room->raceId.empty() || !LinkController::IsInOnlineGame()) return leave();
    Ask(GetLeaveRaceQuestion(), std::move(leave));
}

const char* GetLeaveRaceQuestion() {
    const Context& context = *Context::Instance();
    const RacePlayer* player = context.race ? context.race->GetPlayerWithId(context.playerId) : nullptr;
    // In a ranked race, a time of 0 or a player who can't be found counts as still at stake; a
    // time of 5 gets the plain question.
    const bool hasToLose = context.origin == ContextOrigin::RANKED && (!player || player->time <= 0);
    return hasToLose ? "leave_race_confirm_lose_trophies" : "leave_race_confirm";
}

}
