/*
 * Moves a player into a queue, stamping the time and clearing the earlier race's id and connection
 * data.
 */
#include "src/shared/records/social/UserRoom.h"

#include "engine/data/JsonBinding.h"

namespace Brastel {

COMPILE_JSON(UserRoom)

void UserRoom::SetInQueue(QueueType queue, DateTime now) {
    queueType = queue;
    joinedDate = now;
    raceId.clear();
    webSocketUrl.clear();
    token.clear();
    playerId = 0;
}

}
