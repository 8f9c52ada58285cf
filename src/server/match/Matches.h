// All matches that run, and the way into them: by tokens, each good for one player in one match. They keep
// their players' tokens and everything that happens in them in memory; only results are stored.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "src/server/match/CupMatch.h"
#include "src/server/match/Match.h"
#include "src/server/net/Connection.h"
#include "src/server/net/RateLimits.h"
#include "src/server/store/PatientWork.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

// What `webSocketUrl` of a record holds on the server. Whoever gets the record reads the whole address there,
// with the name by which they reach the server.
inline constexpr const char* MATCH_ADDRESS = "/match";

class Matches {
public:
    explicit Matches(Server& server);

    // Somebody has opened a connection with that token, which may be unknown.
    void Connect(std::shared_ptr<Connection> connection, const std::string& token);

    // The calls below run inside the transaction of a call. What they begin in memory counts once that is
    // committed (Store::AfterCommit), and what they change in documents is part of it.

    // Makes the match that the lobby's parameters describe: fills its `gameId` and every member's `playerId`
    // and `token`, spectators too. The lobby is free again once they have seen the end, or are gone.
    void StartGame(Lobby& lobby);
    // Somebody enters or leaves a lobby whose game runs. Whoever leaves loses their token.
    void JoinGame(const Lobby& lobby, LobbyMember& member);
    void LeaveGame(const std::string& gameId, const std::string& userId);
    void StopGame(const std::string& gameId);

    // The player no longer waits in a queue. If they were given a race just then, their place is
    // withdrawn unless they have used its token. Whoever takes duels from others so again and again loses
    // them; a bad line that cuts several searches costs nothing.
    void Withdraw(const std::string& userId) { Withdraw(userId, false); }
    // The same for who joins a queue, even if they have used their tokens: nobody runs in several races at
    // once. A time that they have made stays.
    void WithdrawFromAll(const std::string& userId) { Withdraw(userId, true); }
    // The player is banned, and out of whatever runs, cups too.
    void Disqualify(const std::string& userId);

    // Its members have their numbers and tokens.
    void Start(MatchSetup setup);
    void StartCup(const CupEvent& event);
    // The token of that player for a cup that runs; empty when it doesn't.
    std::string EnterCup(const std::string& eventId, const Player& player);

    // All of them, before whoever carries their connections ends.
    void End() { matches.clear(); }

    Match* Find(const std::string& id);
    bool IsRacing(
        const std::string& userId, const std::string& raceId, const std::pair<std::string, int>& level);
    // The newest match of that player that runs or was over a moment ago.
    Match* FindNewest(const std::string& userId);
    // Whether somebody may have found one more thing that an event hides in races. Friends who leave as soon
    // as they have it need some 16 seconds from one to the next, and less now and then.
    bool TakeFind(const std::string& userId, std::string_view event);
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
    RateLimits withdrawals{3, 1 / 600.0};  // from duels that others wait for
    RateLimits finds{10, 1 / 15.0};
};

}
