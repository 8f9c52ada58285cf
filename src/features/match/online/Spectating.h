// Whom the player watches: after the own run, or without one, any of the others. The camera follows them, or
// is free.
#pragma once

#include <optional>

#include "engine/object/Object.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

class GameScreen;
class MatchSession;

class Spectating final : public Component {
public:
    int FollowedPlayerId = 0;                        // by whoever only watches; 0: nobody, the camera is free
    std::optional<CupPlayerSpectateInfo> CupChoice;  // in a cup, where the server's word follows the choice

    bool IsOn() const;        // the player watches
    int GetPlayerId() const;  // whom, in a cup by the server's word; 0: nobody
    void UpdateCamera();      // after the followed one was changed
    void WatchOthers();       // the own run is over, theirs aren't
    void FollowOwnCharacter();

    void LetGoOfWhoLeft();  // once a frame, in a lobby's game

    void Follow(int playerId);          // 0: nobody
    void FollowNext(int step);          // 1 or -1, round and round
    void FollowNextDivision(int step);  // of a cup
    void TakeCupPlayer();               // whom the server lets the player watch
    void KeepCupPlayer();               // the choice has led to no other one
    void ResetState();

private:
    DESCRIBED_PRIVATELY(Spectating)
    static constexpr double CUP_CHOICE_DELAY = 1;  // seconds, until one has made up one's mind

    void Choose(int division, const CupPlayerSpectateInfo* player);
    Routine SendChoice(int division, int playerId);

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;
    RoutineHandle choice;
};
DESCRIBE(Spectating, gameScreen, match)

}
