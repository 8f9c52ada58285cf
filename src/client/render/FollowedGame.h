// A game in which nobody plays here: it is always where that of the watched runner is, and the runner's ghost sets
// off what it touches.
#pragma once

namespace Brastel {

class GameRenderer;
class OnlineGhost;

// In each step, once the ghost knows how far its own game is.
void FollowGameOf(OnlineGhost& ghost, GameRenderer& renderer);

}
