// From the first record of a match to its level: who is announced, what is waited for, and what happens when
// the match doesn't come about.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class GameScreen;
class MatchSession;

class MatchStart final : public Component {
public:
    Routine Join();
    void RecordHasCome();
    void Cancel();                     // the match didn't begin, and the player learns why
    void Refuse(const char* textKey);  // the server lets the player in no more
    bool IsRefused() const { return isRefused; }
    void ResetState() { isRefused = hasSeenStart = false; }

private:
    DESCRIBED_PRIVATELY(MatchStart)

    static void Leave();  // for the menu

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;

    bool isRefused = false;
    bool hasSeenStart = false;  // was there before the match began
};
DESCRIBE(MatchStart, gameScreen, match)

}
