/*
 * Builds a player from the number alone: fixed looks, while the user id and the names stay empty.
 */
#include "src/shared/records/match/Player.h"

namespace Brastel {

GenericPlayer::GenericPlayer(int playerId) {
    this->playerId = playerId;
    skin = "generic";
    gliderSkin = "default";
    hookSkin = "default";
    trail = "notrail";
}

}
