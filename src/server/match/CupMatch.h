// A cup: everybody qualifies with their best time, then divisions lose their slowest players round by round
// until one is left. Who is out may watch.
#pragma once

#include <map>

#include "src/server/match/Match.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

class CupMatch : public Match {
public:
    CupMatch(Server& server, const CupEvent& event);

    // Within a transaction: the member of that user, made when they have none. Its number is the next one.
    MatchMember& Enter(const Player& player, const std::string& token);
    // Turns away the level's author while they could qualify, and whoever comes to a full cup.
    void Connect(MatchMember& member, std::shared_ptr<Connection> connection) override;
    bool IsOver() const override { return state == CupState::ENDED; }
    std::pair<std::string, int> GetLevel() const override { return {event.levelId, event.levelVersion}; }
    void End() override;

    Cup GetCup(const MatchMember& member) const;  // as that one sees it

protected:
    void GoOn() override;
    Json WriteUpdate(bool) const override { return {}; }  // everybody gets their own
    void SendUpdate() override { isNews = true; }
    void OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) override;
    uint8_t GetFrameType() const override { return 2; }
    bool Hears(const MatchMember& listener, const MatchMember& sender) const override;
    bool IsWatching(const MatchMember& member) const override { return EntrantOf(member).watches; }
    bool IsRunning(const MatchMember& member) const override { return !EntrantOf(member).isOut; }
    void WriteSender(Bytes& frame, int playerId) const override;
    void ForgetTime(const MatchMember& member) override;
    bool GoesOnAlone() const override { return true; }

private:
    struct Entrant {
        const MatchMember* member;
        CupPlayer player;
        int division = -1;  // -1: hasn't qualified
        bool isOut = false, watches = false;
        int watchedDivision = 0, watchedPlayer = 0;
    };
    using Entrants = std::vector<Entrant*>;
    struct Division {
        Entrants left, lastOut, out;     // out: in the order in which they went
        std::vector<CupPlayer> winners;  // once it is over
        bool IsOver() const { return left.size() < 2; }
    };

    Entrant& EntrantOf(const MatchMember& member) { return entrants.at(member.player.playerId); }
    const Entrant& EntrantOf(const MatchMember& member) const { return entrants.at(member.player.playerId); }
    void Order(Entrants& players) const;
    Entrants GetQualifying() const;
    void Change(CupState next);
    void EndQualification();
    void BeginRound();
    void EndRound();
    void EndDivision(Division& division);
    void StoreWinners(const std::vector<int>& ended);
    void UpdatePositions(Entrants players);
    void SendNews();
    static void LetWatch(Entrant& entrant);
    void Watch(const Entrant& watcher, Cup& cup) const;
    int PassEnded(const Entrant& watcher, int division) const;

    const CupEvent event;
    std::map<int, Entrant> entrants;  // by number
    std::vector<Division> divisions;
    CupState state{};
    DateTime stateChangeDate, newsDate;
    int round = -1;
    bool isNews = false;
};

}
