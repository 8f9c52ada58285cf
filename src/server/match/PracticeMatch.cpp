/*
 * Keeps a practice going for the players of a lobby. Whoever enters gets an entry in
 * practice.players, and a run that passes the checks sorts that list anew and is sent on.
 * Spectators stand in members but get no entry. OnMessage relies on an entry for whoever runs,
 * which the constructor and Add see to.
 */
#include "src/server/match/PracticeMatch.h"

#include "src/server/Server.h"
#include "src/server/match/MatchLevels.h"
#include "src/server/match/TimedRuns.h"

namespace Brastel {

PracticeMatch::PracticeMatch(Server& server, const MatchSetup& setup) : Match(server, setup) {
    const auto& params = dynamic_cast<const PracticeGameParams&>(*setup.params);
    practice.id = id;
    practice.levelId = params.levelId;
    practice.levelVersion = params.levelVersion;
    practice.creationDate = creationDate;
    practice.lobbyId = lobbyId;
    for (const MatchMember* member : GetPlayers()) List(*member);
}

void PracticeMatch::List(const MatchMember& member) {
    PracticePlayer& player = practice.players.emplace_back();
    // Only the Player part is assigned here, so trophies and league have to be copied on their
    // own.
    static_cast<Player&>(player) = member.player;
    player.trophies = member.player.trophies;
    player.league = member.player.league;
    player.position = -1;
}

MatchMember& PracticeMatch::Add(const MatchMember& member) {
    // A known user keeps the old entry and playerId; only token, role and connection date are
    // renewed. A spectator who now runs is listed then, and nobody is listed twice.
    MatchMember* known = FindUser(member.player.id);
    MatchMember& added = known ? *known : members.emplace_back(member);
    added.token = member.token;
    added.spectator = member.spectator;
    added.connectionDate = Now();
    if (!added.spectator && !practice.GetPlayerWithId(added.player.playerId)) List(added);
    SendUpdate();
    return added;
}

Json PracticeMatch::WriteUpdate(bool spectator) const {
    return Json::Record(
        {{"type", SocketJsonMessageType::PRACTICE_UPDATE},
         {"spectator", spectator},
         {"practice", ToJson(practice)}});
}

void PracticeMatch::OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) {
    if (type != SocketJsonMessageType::RUN || sender.spectator) return;
    PracticePlayer& player = *FindBy(practice.players, &PracticePlayer::playerId, sender.player.playerId);
    const int64_t time = message["time"].ToInt64();
    // With no start to count from, the time is checked against the age of the whole practice.
    if (!IsPossibleTime(practice.levelId, practice.levelVersion, time, Now() - creationDate)) return;
    if (!TakeRun(player, message, Now())) return;
    std::vector<PracticePlayer*> players;
    for (PracticePlayer& other : practice.players) players.push_back(&other);
    SetPositions(players);
    SendUpdate();
    SendToOthers(sender, RunMessage(player.playerId, player.time));
}

}
