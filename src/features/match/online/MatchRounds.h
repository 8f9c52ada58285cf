// Rounds races and cups play one level again and again. What is on follows the stage that the server names;
// the own clock only ends a stage a moment earlier.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class GameScreen;
class MatchSession;

class MatchRounds final : public Component {
public:
    void EnterRound();
    bool HaveAllEnded() const;  // in this round
    void EndRoundsRaceRound();

    void EnterCupStage();
    void EndCupStage();
    void ShowSpectatedPlayer();
    void ApplyCupResult();
    void RememberCup();

    void ResetState() { cupResultProcessed = isCupOver = isMusicOver = false; }

private:
    DESCRIBED_PRIVATELY(MatchRounds)

    void StartRound();
    void PlayMusicAgain();
    void PrepareRoundsRaceRound();

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;

    bool cupResultProcessed = false;
    bool isCupOver = false;    // for the division that is seen
    bool isMusicOver = false;  // that of the level; a result has its own
};
DESCRIBE(MatchRounds, gameScreen, match)

}
