/*
 * Chooses whether leaving needs a question, and which one. AskToLeaveRace looks at the player's
 * room and the online game, while the wording depends on the current Context, which has to exist
 * by then.
 */
#include "src/client/session/match/LeaveRace.h"

#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

namespace {

template <class Record>
bool HasTime(const std::shared_ptr<Record>& race, int playerId) {
    // No record, a player who isn't in it and a time of 0 all count as having no time, so the
    // three kinds of race can be tried in turn.
    const auto* player = race ? race->GetPlayerWithId(playerId) : nullptr;
    return player && player->time > 0;
}

}

// The servers let go of the player when it is over.
void AskToLeaveRace(std::function<void()> leave) {
    const auto& room = Session().UserRoom;
    if (!room || room->raceId.empty() || !LinkController::IsInOnlineGame()) return leave();
    Ask(GetLeaveRaceQuestion(), std::move(leave));
}

const char* GetLeaveRaceQuestion() {
    const Context& context = *Context::Instance();
    const int id = context.playerId;
    const bool hasTime =
        HasTime(context.race, id) || HasTime(context.teamRace, id) || HasTime(context.roundsRace, id);
    // Ranked with a time of 0 warns of lost trophies; ranked with a time of 42, or another origin,
    // gets the plain question.
    const bool hasToLose = context.origin == ContextOrigin::RANKED && !hasTime;
    return hasToLose ? "leave_race_confirm_lose_trophies" : "leave_race_confirm";
}

}
