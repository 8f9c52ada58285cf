// Players of a lobby who practise on one level. It has neither start nor end: who comes later joins in, and
// the host ends it.
#pragma once

#include "src/server/match/Match.h"
#include "src/shared/records/match/Practice.h"

namespace Brastel {

class PracticeMatch : public Match {
public:
    PracticeMatch(Server& server, const MatchSetup& setup);

    // Somebody has entered the lobby. Who was there before goes on under the old number.
    MatchMember& Add(const MatchMember& member);
    bool IsOver() const override { return isOver; }
    std::pair<std::string, int> GetLevel() const override {
        return {practice.levelId, practice.levelVersion};
    }
    void End() override { isOver = true; }
    const Practice& GetPractice() const { return practice; }

protected:
    Json WriteUpdate(bool spectator) const override;
    void OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) override;
    uint8_t GetFrameType() const override { return 7; }

private:
    void List(const MatchMember& member);

    Practice practice;
    bool isOver = false;
};

}
