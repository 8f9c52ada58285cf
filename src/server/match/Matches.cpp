/*
 * Holds the running matches by id and moves them on from the schedule, every 50 ms, with
 * matchmaking every 500 ms. What changes the set of matches on behalf of a transaction waits in
 * AfterCommit, so a match never starts for a lobby that wasn't stored. Advance steps a match,
 * reminds its players once and has Release free them or their lobby; the entry is erased when that
 * is done and the match is gone or has failed.
 */
#include "src/server/match/Matches.h"

#include "engine/base/Log.h"
#include "src/server/Server.h"
#include "src/server/match/PracticeMatch.h"
#include "src/server/matchmaking/Matchmaking.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/records/players/Looks.h"

namespace Brastel {

namespace {

constexpr TimeSpan STEP = TimeSpan::FromMilliseconds(50), BETWEEN_QUEUES = TimeSpan::FromMilliseconds(500);
constexpr TimeSpan BEFORE_REMINDER = TimeSpan::FromSeconds(5);

// Copies the number and the token too, so the lobby's member must have been given both before.
MatchMember MemberOf(const LobbyMember& lobbyMember) {
    MatchMember member;
    RacePlayer& player = member.player;
    player.playerId = lobbyMember.playerId;
    player.id = lobbyMember.id;
    CopyLooks(player, lobbyMember);
    member.teamId = lobbyMember.teamId;
    member.spectator = lobbyMember.spectator;
    member.token = lobbyMember.token;
    return member;
}

}

Matches::Matches(Server& server) : server(server) {
    server.schedule.Every(STEP, [this] { Advance(); });
    server.schedule.Every(BETWEEN_QUEUES, [this] { RunMatchmaking(this->server, *this); });
}

Match* Matches::Find(const std::string& id) {
    const auto found = matches.find(id);
    return found == matches.end() ? nullptr : found->second.match.get();
}

// A user can be in several matches at once; the one created last counts. Null if there is none.
Match* Matches::FindNewest(const std::string& userId) {
    Match* newest = nullptr;
    for (const auto& [id, running] : matches) {
        Match& match = *running.match;
        if (match.FindUser(userId) && (!newest || match.creationDate > newest->creationDate)) newest = &match;
    }
    return newest;
}

// Each pair of user and event has an allowance of its own, measured by the steady clock.
bool Matches::TakeFind(const std::string& userId, std::string_view event) {
    return finds.Take(userId + "." + std::string(event), server.clock.Steady());
}

bool Matches::IsRacing(
    const std::string& userId, const std::string& raceId, const std::pair<std::string, int>& level) {
    Match* match = Find(raceId);
    return match && match->FindUser(userId) && match->GetLevel() == level;
}

void Matches::Connect(std::shared_ptr<Connection> connection, const std::string& token) {
    for (const auto& [id, running] : matches) {
        MatchMember* member = running.match->FindToken(token);
        if (member) return running.match->Connect(*member, std::move(connection));
    }
    // A client that is refused would try for ever; this leads it to the menu.
    connection->SendText(MatchNotFound().ToString());
    connection->Close();
}

void Matches::Start(MatchSetup setup) {
    server.store.AfterCommit(
        [this, setup = std::move(setup)] { matches[setup.id].match = MakeMatch(server, setup); });
}

// Numbers the members from 1 in the lobby's order. Ids and tokens are written into the lobby at
// once, as part of the transaction, while the match itself appears after the commit.
void Matches::StartGame(Lobby& lobby) {
    MatchSetup setup;
    setup.id = lobby.gameId = MakeId();
    setup.params = lobby.gameParams;
    setup.lobbyId = lobby.id;
    int playerId = 0;
    for (LobbyMember& member : lobby.members) {
        member.playerId = ++playerId;
        member.token = MakeToken();
        setup.members.push_back(MemberOf(member));
    }
    Start(std::move(setup));
}

void Matches::JoinGame(const Lobby& lobby, LobbyMember& member) {
    // Only a practice match takes people while it runs. For any other, or one that is gone, the
    // member is left as it was, without a new token.
    auto* practice = dynamic_cast<PracticeMatch*>(Find(lobby.gameId));
    if (!practice) return;
    const MatchMember* known = practice->FindUser(member.id);
    // Who was there before gets their old number back; with three members listed, a newcomer
    // becomes 4.
    member.playerId = known ? known->player.playerId : int(practice->GetMembers().size()) + 1;
    member.token = MakeToken();
    server.store.AfterCommit([this, gameId = lobby.gameId, added = MemberOf(member)] {
        // Looked up again by id, as the match may have ended before the commit and the pointer
        // from above would dangle.
        if (auto* match = dynamic_cast<PracticeMatch*>(Find(gameId))) match->Add(added);
    });
}

void Matches::LeaveGame(const std::string& gameId, const std::string& userId) {
    server.store.AfterCommit([=, this] {
        Match* match = Find(gameId);
        if (MatchMember* member = match ? match->FindUser(userId) : nullptr) match->Expel(*member);
    });
}

void Matches::StopGame(const std::string& gameId) {
    // Erased directly, without Release, so EndLobbyGame isn't called for it.
    server.store.AfterCommit([=, this] { matches.erase(gameId); });
}

void Matches::StartCup(const CupEvent& event) {
    server.store.AfterCommit(
        [=, this] { matches[event.id].match = std::make_unique<CupMatch>(server, event); });
}

// Acts at once rather than after a commit, since the caller needs the token. It is empty if no
// such cup runs.
std::string Matches::EnterCup(const std::string& eventId, const Player& player) {
    auto* cup = dynamic_cast<CupMatch*>(Find(eventId));
    return cup ? cup->Enter(player, MakeToken()).token : "";
}

void Matches::Withdraw(const std::string& userId, bool evenIfCome) {
    server.store.AfterCommit([=, this] {
        for (const auto& [id, running] : matches) {
            Match& match = *running.match;
            // Games of lobbies and races already over are not affected.
            if (match.queueType == QueueType::NONE || match.IsOver()) continue;
            MatchMember* member = match.FindUser(userId);
            if (!member || (member->hasCome && !evenIfCome)) continue;
            // Only leaving while the match still waits for the player uses up the allowance. Once
            // Take refuses, they are marked as staying away.
            if (match.IsAwaited(*member))
                member->staysAway = !withdrawals.Take(userId, server.clock.Steady());
            match.Expel(*member);
        }
    });
}

void Matches::Disqualify(const std::string& userId) {
    server.store.AfterCommit([=, this] {
        for (const auto& [id, running] : matches) {
            MatchMember* member = running.match->IsOver() ? nullptr : running.match->FindUser(userId);
            if (member) running.match->Disqualify(*member);
        }
    });
}

void Matches::Advance() {
    for (auto& [id, running] : matches) Advance(running);
    // One that has failed, too, stays until it holds nobody any more.
    std::erase_if(matches, [](const auto& entry) {
        const Running& running = entry.second;
        return running.isReleased && (running.hasFailed || running.match->IsGone());
    });
}

void Matches::Advance(Running& running) {
    Match& match = *running.match;
    try {
        // A match that has thrown is never stepped again, and the others go on undisturbed. It
        // still reaches Release below, so its players don't remain bound to it.
        if (!running.hasFailed) match.Advance();
    } catch (const std::exception&) {
        Log::Error("match " + match.id + " has failed: " + Log::CurrentException());
        running.hasFailed = true;
    }
    const bool isFromQueue = match.queueType != QueueType::NONE;
    if (isFromQueue && !running.hasReminded && match.Now() - match.creationDate >= BEFORE_REMINDER)
        Remind(running);
    // A lobby waits until the players have seen the end.
    const bool isFree = isFromQueue ? match.IsOver() : match.IsLeft();
    if (running.hasFailed || match.IsGone() || match.IsCanceled() || isFree) Release(running);
}

void Matches::Remind(Running& running) {
    // Set before the attempt, so a failure isn't repeated at every step.
    running.hasReminded = true;
    try {
        RemindPlayers(server, *running.match);
    } catch (const std::exception&) {  // the race goes on without it
        Log::Error("nobody is reminded of match " + running.match->id + ": " + Log::CurrentException());
    }
}

void Matches::Release(Running& running) {
    if (running.isReleased) return;
    const Match& match = *running.match;
    running.isReleased = true;  // also when it fails for a reason that stays
    // If Try returns false, the flag is taken back and the next step, 50 ms later, tries again. An
    // exception would leave it set, and the match would not be released a second time.
    running.isReleased = running.releasing.Try(server, "the end of a match", [&] {
        server.store.Commit([&] {
            if (match.lobbyId.empty()) {
                ReleasePlayers(server, match);
            } else {
                EndLobbyGame(server, match.lobbyId, match.id);
            }
        });
    });
}

}
