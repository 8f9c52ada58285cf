/*
 * Puts the user into a queue and clears what an earlier race left.
 */
#include "src/core/records/UserRoom.h"

namespace Brastel {

void UserRoom::SetInQueue(QueueType queue, DateTime now) {
    queueType = queue;
    joinedDate = now;
    raceId.clear();
    webSocketUrl.clear();
    token.clear();
    playerId = 0;
}

}
