// All matches that run, and the way into them: by tokens, each good for one player in one match.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "src/server/match/CupMatch.h"
#include "src/server/match/Match.h"
#include "src/server/match/MatchGateway.h"
#include "src/server/store/PatientWork.h"

namespace Brastel {

class Matches : public MatchGateway {
public:
    explicit Matches(Server& server);
    ~Matches() override;

    void Connect(std::shared_ptr<Connection> connection, const std::string& token) override;
    void StartGame(Lobby& lobby) override;
    void JoinGame(const Lobby& lobby, LobbyMember& member) override;
    void LeaveGame(const std::string& gameId, const std::string& userId) override;
    void StopGame(const std::string& gameId) override;
    void Withdraw(const std::string& userId) override { Withdraw(userId, false); }
    // The same for who joins a queue, even if they have used their tokens: nobody runs in several races at
    // once. A time that they have made stays.
    void WithdrawFromAll(const std::string& userId) { Withdraw(userId, true); }
    void End() override { matches.clear(); }

    // Begins a match once the transaction has lasted. Its members have their numbers and tokens.
    void Start(MatchSetup setup);
    void StartCup(const CupEvent& event);
    // The token of that player for a cup that runs; empty when it doesn't.
    std::string EnterCup(const std::string& eventId, const Player& player);

    Match* Find(const std::string& id);
    bool IsRacing(
        const std::string& userId, const std::string& raceId, const std::pair<std::string, int>& level);
    // The newest match of that player that runs or was over a moment ago.
    Match* FindNewest(const std::string& userId);
    void Advance();

private:
    struct Running {
        std::unique_ptr<Match> match;
        bool hasReminded = false, hasFailed = false, isReleased = false;
        PatientWork releasing;
    };

    void Withdraw(const std::string& userId, bool evenIfCome);
    void Advance(Running& running);
    void Remind(Running& running);
    // Lets go of the rooms or the lobby that lead to it.
    void Release(Running& running);

    Server& server;
    std::map<std::string, Running> matches;
};

Matches& GetMatches(Server& server);

}
