// The others of a match, as this game shows them: their snapshots come in frames and move their ghosts. What
// they do to this game waits at each ghost until it is seen doing it (TeamEvents).
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/object/Object.h"
#include "src/client/render/WatchedGame.h"

namespace Brastel {

class GameScreen;
class MatchConnection;
class MatchSession;
struct Player;

class MatchGhosts final : public Component {
public:
    std::map<int, OnlineGhost> All;  // by the number of the player
    WatchedGame Watched;             // where the player only watches

    void Receive(const std::shared_ptr<const Bytes>& frame);
    void CatchUp();  // the own game has stood still, and theirs have gone on
    void Step(float dt);
    void ShowFrame();
    void DestroyAll();

    const OnlineGhost* FindWatched() const;  // null while the player watches nobody else
    bool LeadGame() const;                   // the one who is watched sets the pace of the game
    // How far a player is, the own one too.
    bool IsPlayerEnded(int playerId) const;
    bool IsPlayerDead(int playerId) const;

private:
    DESCRIBED_PRIVATELY(MatchGhosts)

    OnlineGhost& GetOrCreate(const Player& player);

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;
    Ref<MatchConnection> connection;

    std::vector<CharacterEntityView*> shown;  // in this frame
};
DESCRIBE(MatchGhosts, gameScreen, match, connection)

}
