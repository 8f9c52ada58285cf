// The server without its sockets: its data, its calls and its jobs, all on one thread. HttpServer.h lets
// clients in.
#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/Json.h"
#include "engine/files/FolderLock.h"
#include "engine/files/ThreadPool.h"
#include "src/server/Postponed.h"
#include "src/server/Routes.h"
#include "src/server/Schedule.h"
#include "src/server/ServerClock.h"
#include "src/server/net/Notices.h"
#include "src/server/net/RateLimits.h"
#include "src/server/store/Collections.h"
#include "src/server/store/Ids.h"
#include "src/server/store/Store.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

class LiveUpdates;
class Matches;

struct ServerOptions {
    std::string folder;                                      // of its data; empty: in memory only
    std::vector<std::pair<std::string, Right>> grants = {};  // by user id; "*" is everybody
    TimeSpan ahead = {};                                     // of the machine's clock; only for tests
};

// Who calls what, as the head of a request tells.
struct CallHead {
    std::string userId, route;
    std::string host = "";            // by which the caller reaches the server
    std::string idempotencyKey = "";  // the same one when the call is made again, as its answer got lost
};

struct CallAnswer {
    int status = 0;
    std::string body;
    std::optional<Postponed> postponed = std::nullopt;  // in place of an answer
};

// Keeps what the folder held under another name, for a server that begins anew in it.
void SetDataAside(const std::string& folder);

class Server {
    const std::unique_ptr<FolderLock> lock;  // first, before the data is opened

public:
    explicit Server(const ServerOptions& options);
    ~Server();
    Server(const Server&) = delete;

    // Answers a call of the player: their right, then the route in one transaction.
    CallAnswer Answer(
        const std::string& userId, const std::string& route, std::string_view body,
        const std::string& host = "", const std::string& idempotencyKey = "");

    // The same in steps, so that nobody waits for what takes long. First why the call is refused, whatever it
    // says;
    std::optional<CallAnswer> Refuse(const CallHead& head);
    // then what it says, read on any thread: what is wrong with it is told by the answer;
    CallWork Read(const Route& route, std::string_view body) const;
    // then that, unless something must be done first;
    CallAnswer Answer(const CallHead& head, const CallWork& work);
    // and how long the others have waited for it.
    void Charge(const std::string& userId, TimeSpan time);

    // What the options grant;
    bool IsGranted(const std::string& userId, Right right) const;
    // and, within a transaction, what holds now: nothing of it while somebody is banned from playing.
    bool HasRight(const std::string& userId, Right right);
    int SeasonNumber() const { return season.season; }
    // Puts the whole address of the matches into what is sent to somebody who reaches the server by that
    // name.
    std::string WithAddress(std::string json, const std::string& host) const;
    // Moves what was written into the main file, on another thread.
    void Checkpoint();

    ServerClock clock;
    Schedule schedule{clock};
    const Json numbers;  // prices, rewards, dates: content/server/numbers.json
    const Catalogues catalogues;
    Store store;
    Routes routes;
    const std::unique_ptr<LiveUpdates> live;  // those who are connected, and what they listen to
    std::unique_ptr<Matches> matches;
    Season season;             // the running one
    bool isEncrypted = false;  // for clients on other machines
    bool checksRuns = false;   // a validation service looks at them before they count
    // By the steady clock: when the host of a lobby gave the last sign, and when a player joined a queue.
    std::unordered_map<std::string, DateTime> hostSigns, queueDates;
    std::set<std::pair<int, int>> clubLeagueGroupsToScore;  // by league and group
    Notices notices;
    RateLimits chatLimits{5, 1}, refusedNames{10, 10 / 86400.0}, wrongCodes{10, 10 / 3600.0};

private:
    std::string AnswerInTransaction(const CallHead& head, const CallWork& work, Call& call);

    const ServerOptions options;
    CataloguesInUse cataloguesInUse;
    RateLimits callLimits{300, 50};  // calls, and the milliseconds that they take
    std::string lastCaller;
    DateTime otherCallDate;  // when somebody else called than the time before
    ThreadPool worker{1};
};

}
