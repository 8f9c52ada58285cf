/*
 * Starts the server and takes a player's call from request to answer. Refuse checks what the head
 * alone tells, Read turns the body into work that has yet to run, and Answer runs it in a store
 * transaction through AnswerInTransaction. What is thrown on the way becomes a status and a code
 * in Answer, while postponed work goes back to the caller, who does it and calls Answer again with
 * the same work.
 */
#include "src/server/Server.h"

#include "engine/base/Log.h"
#include "engine/content/ContentIndex.h"
#include "engine/data/KnownNumbers.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/server/Call.h"
#include "src/server/Jobs.h"
#include "src/server/Numbers.h"
#include "src/server/TimeKeeping.h"
#include "src/server/levels/LevelJobs.h"
#include "src/server/match/Matches.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/players/Players.h"

namespace Brastel {

namespace {

constexpr size_t LONGEST_KEY = 64;  // of a call; it is kept with the answer

Catalogues ReadCatalogues() {
    Catalogues catalogues;
    const ContentIndex content(Folders::Content());
    for (const std::string& address : Catalogues::Addresses()) {
        const ContentEntry* entry = content.Find("text", address);
        // Both errors leave the constructor, so a server with incomplete or unreadable catalogues
        // doesn't start.
        if (!entry) throw MissingValueError("the content has no " + address);
        try {
            catalogues.Read(address, Files::ReadText(entry->Path()));
        } catch (const InvalidDataError& error) {
            throw NumbersError("content/" + address + ".json: " + error.what());
        }
    }
    return catalogues;
}

std::string StorePath(const std::string& folder) {
    return folder.empty() ? ":memory:" : folder + "/server.db";
}

CallAnswer Refused(int status, std::string_view code, const std::string& text = "") {
    Json answer = Json::Record({{"code", code}});
    if (!text.empty()) answer.Set("error", text);
    return {status, answer.ToString()};
}

// Not every service has a code for a missing right.
std::string_view CodeWithoutRight(const std::string& route) {
    const bool hasCode =
        route.starts_with("club/") || route.starts_with("lobby/") || route.starts_with("group/");
    return hasCode ? "INSUFFICIENT_PERMISSIONS" : "INVALID_DATA";
}

}

void SetDataAside(const std::string& folder) {
    const std::string path = StorePath(folder), aside = Files::SetAside(path);
    // What SQLite keeps beside its file belongs to it.
    for (const char* part : {"-wal", "-shm"}) {
        // The write-ahead log can hold commits that the main file lacks, so the set-aside copy
        // needs it, and a new database must not find it.
        if (Files::Exists(path + part)) Files::Move(path + part, aside + part);
    }
}

// Members are initialised as the class declares them, not as listed here: the folder is locked
// before the store opens its file, and numbers and catalogues are read before that too, so an
// error in them comes while the database is still closed.
Server::Server(const ServerOptions& options)
    : lock(options.folder.empty() ? nullptr : std::make_unique<FolderLock>(options.folder)),
      clock(options.ahead),
      numbers(ReadNumbers()),
      catalogues(ReadCatalogues()),
      store(StorePath(options.folder)),
      live(std::make_unique<LiveUpdates>(*this)),
      options(options),
      cataloguesInUse(catalogues) {
    for (const auto add :
         {AddUserCalls, AddInventoryCalls, AddShopCalls, AddFriendshipCalls, AddGroupCalls, AddLobbyCalls,
          AddClubCalls, AddReportCalls, AddRunCalls, AddLevelCalls, AddLeaderboardCalls, AddMatchmakingCalls,
          AddEventCalls}) {
        add(routes);
    }
    store.Commit([&] {
        StartTime(*this);
        for (const auto& [userId, right] : options.grants) {
            if (userId == "*" || store.Find<Account>(userId)) continue;
            Log::Warning(
                "a right is granted to " + userId +
                ", but nobody has that id: players find theirs at the end of their settings");
        }
    });
    StartJobs(*this);
    matches = std::make_unique<Matches>(*this);
    StartLevelJobs(*this);
}

// The store is declared before live and matches and so outlives them; without the callback, no
// commit calls out while they are destroyed.
Server::~Server() { store.onCommitted = nullptr; }

bool Server::IsGranted(const std::string& userId, Right right) const {
    if (right == Right::NONE) return true;
    for (const auto& [grantedTo, granted] : options.grants) {
        // With the grant "*" MODERATOR, each player passes for MODERATOR but not for
        // LEVEL_REVIEWER; ADMIN passes for both.
        if ((grantedTo == userId || grantedTo == "*") && (granted == right || granted == Right::ADMIN))
            return true;
    }
    return false;
}

bool Server::HasRight(const std::string& userId, Right right) {
    // Comes before the look at bans, so routes that need no right aren't closed to banned players
    // here.
    if (right == Right::NONE) return true;
    const User* user = IsGranted(userId, right) ? store.Find<User>(userId) : nullptr;
    return user && !IsBanned(*user, clock.Now());
}

CallWork Server::Read(const Route& route, std::string_view body) const {
    const CataloguesInUse here(catalogues);
    std::optional<KnownNumbersScope> fromStranger;
    if (!route.isUpload) fromStranger.emplace();  // files are read as they are
    std::exception_ptr problem;
    try {
        const Json data = body.empty() ? Json::Record() : Json::Parse(body);
        data.GetMembers();
        return route.read(*this, data);
    } catch (const JsonError&) {
        problem = std::make_exception_ptr(InvalidData());
    } catch (...) {
        problem = std::current_exception();
    }
    // The problem is thrown only when the work runs, inside Answer, which turns it into a refusal.
    // By then account and right have been checked, so a caller without an account gets 401 and not
    // 400 for a malformed body.
    return [problem](Call&) -> Json { std::rethrow_exception(problem); };
}

std::optional<CallAnswer> Server::Refuse(const CallHead& head) {
    const Route* route = routes.Find(head.route);
    if (!route) return Refused(404, "INVALID_DATA");
    if (!IsGranted(head.userId, route->right)) return Refused(403, CodeWithoutRight(head.route));
    // Unknown routes and missing rights are refused before this and use up nothing of the player's
    // limit; a key that is too long does.
    if (!callLimits.Take(head.userId, clock.Steady())) {
        notices.Tell("too many calls, or too long ones, come from player", head.userId);
        return Refused(429, "INTERNAL_ERROR");
    }
    if (head.idempotencyKey.size() > LONGEST_KEY) return Refused(400, "INVALID_DATA");
    return std::nullopt;
}

CallAnswer Server::Answer(const CallHead& head, const CallWork& work) {
    try {
        std::string answer;
        store.Commit([&] {
            Call call{*this, store, head.userId, clock.Now(), head.idempotencyKey};
            answer = AnswerInTransaction(head, work, call);
        });
        // Filled in after the commit, so a kept answer holds the address without a host, and a
        // repeated call gets the host by which it came.
        return {200, WithAddress(std::move(answer), head.host)};
    } catch (const Postponed& postponed) {
        // The status stays 0: callers must look at postponed first.
        return {.postponed = postponed};
    } catch (const Refusal& refusal) {
        return Refused(refusal.status, refusal.what(), refusal.text);
    } catch (...) {
        // The details go to the log alone; the client learns just the code.
        Log::Error("the server can't answer " + head.route + ": " + Log::CurrentException());
        return Refused(500, "INTERNAL_ERROR");
    }
}

CallAnswer Server::Answer(
    const std::string& userId, const std::string& route, std::string_view body, const std::string& host,
    const std::string& idempotencyKey) {
    const CallHead head{userId, route, host, idempotencyKey};
    if (std::optional<CallAnswer> refusal = Refuse(head)) return std::move(*refusal);
    const CallWork work = Read(*routes.Find(route), body);
    CallAnswer answer = Answer(head, work);
    // Each round begins the call anew, with all checks of the transaction, so the work must bear
    // being called several times.
    for (; answer.postponed; answer = Answer(head, work)) answer.postponed->work();
    return answer;
}

// Who has the server to themselves keeps nobody waiting.
void Server::Charge(const std::string& userId, TimeSpan time) {
    const DateTime now = clock.Steady();
    const std::string last = std::exchange(lastCaller, userId);
    // Moves only when the caller changes. If A and B take turns until second 3 and then B calls
    // alone, B is charged until just before second 13.
    if (!last.empty() && last != userId) otherCallDate = now;
    constexpr TimeSpan ALONE = TimeSpan::FromSeconds(10);
    // In milliseconds: a call of 0.02 seconds costs 20.
    if (now - otherCallDate < ALONE) callLimits.Charge(userId, time.TotalSeconds() * 1000, now);
}

std::string Server::AnswerInTransaction(const CallHead& head, const CallWork& work, Call& call) {
    if (!store.Find<Account>(call.userId)) {
        // The answer to the call that deleted the account may have been lost.
        if (head.route == "user/deleteUser") return "{}";
        throw Refusal("UNAUTHENTICATED", 401);
    }
    if (store.Find<User>(call.userId)) {
        BringUpToDate(*this, call.userId);
    } else {
        // An account without a user can only create one or be deleted; other routes get
        // INVALID_DATA.
        Require(head.route == "user/initializeUser" || head.route == "user/deleteUser");
    }
    const Route& route = *routes.Find(head.route);
    // Refuse went by the grants alone; a ban shows only in the store.
    if (!HasRight(call.userId, route.right)) throw Refusal(CodeWithoutRight(head.route), 403);
    const bool isKept = route.keepsAnswer && !head.idempotencyKey.empty();
    // The user id keeps equal keys of two players apart: "u1" with key "k7" becomes "u1.k7".
    const std::string answerId = call.userId + "." + head.idempotencyKey;
    if (isKept) {
        const KeptAnswer* kept = store.Find<KeptAnswer>(answerId);
        // A key that was used for another route brings no old answer; the work runs.
        if (kept && kept->route == head.route) return kept->body;
    }
    std::string answer = work(call).ToString();
    // Stored in the transaction of the work itself, so that effect and answer are kept together. A
    // refusal is thrown before this line and isn't kept.
    if (isKept) store.Make<KeptAnswer>(answerId, {head.route, answer, call.now});
    return answer;
}

void Server::Checkpoint() {
    worker.Add([this] { store.Checkpoint(); });
}

std::string Server::WithAddress(std::string json, const std::string& host) const {
    // Quotes in texts of players are escaped: this is always a member.
    static const std::string MARK = R"("webSocketUrl":")" + std::string(MATCH_ADDRESS) + '"';
    const std::string address =
        R"("webSocketUrl":")" + std::string(isEncrypted ? "wss://" : "ws://") + host + MATCH_ADDRESS + '"';
    // Goes on behind the inserted address, so the host's text isn't searched again.
    for (size_t place = 0; (place = json.find(MARK, place)) != std::string::npos; place += address.size()) {
        json.replace(place, MARK.size(), address);
    }
    return json;
}

}
