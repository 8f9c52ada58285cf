// Whom the camera follows: the own character; after it, or without one, any of the others.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class GameScreen;
class MatchSession;

class Spectating final : public Component {
public:
    int FollowedPlayerId = 0;  // by whoever only watches; 0: nobody, the camera is free

    int GetPlayerId() const;  // whom one watches, in a cup by the server's word; 0: nobody
    void UpdateCamera();      // after the followed one was changed
    void WatchOthers();       // the own run is over, theirs aren't
    void FollowOwnCharacter();

private:
    DESCRIBED_PRIVATELY(Spectating)

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;
};
DESCRIBE(Spectating, gameScreen, match)

}
