#include "src/server/match/TeamRaceMatch.h"

#include "src/server/Server.h"
#include "src/server/match/MatchLevels.h"
#include "src/server/match/TimedRuns.h"

namespace Brastel {

TeamRaceMatch::TeamRaceMatch(Server& server, const MatchSetup& setup) : Match(server, setup) {
    const auto& params = dynamic_cast<const TeamRaceGameParams&>(*setup.params);
    race.id = id;
    race.levelId = params.levelId;
    race.levelVersion = params.levelVersion;
    race.durationSeconds = params.durationSeconds;
    race.creationDate = creationDate;
    race.queueType = queueType;
    race.lobbyId = lobbyId;
    for (const MatchMember* member : GetPlayers()) {
        TeamRacePlayer& player = TeamOf(race.teams, member->teamId).players.emplace_back();
        static_cast<Player&>(player) = member->player;
        player.teamId = member->teamId;
        player.position = -1;
        player.disconnected = true;
    }
}

Json TeamRaceMatch::WriteUpdate(bool spectator) const {
    return Json::Record({{"type", "TEAM_RACE_UPDATE"}, {"spectator", spectator}, {"race", ToJson(race)}});
}

void TeamRaceMatch::OnPresence(const MatchMember& member) {
    if (TeamRacePlayer* player = race.GetPlayerWithId(member.player.playerId)) {
        player->disconnected = !member.IsThere();
    }
}

void TeamRaceMatch::Begin() {
    race.state = TeamRaceState::RUNNING;
    race.startDate = Now();
    SendUpdate();
}

void TeamRaceMatch::Cancel() {
    race.state = TeamRaceState::CANCELED;
    race.endDate = Now();
    race.unreadyPlayerIds = GetMissing();
    SendUpdate();
}

void TeamRaceMatch::OnMessage(MatchMember& sender, const std::string& type, const Json& message) {
    if (type != "RUN" || race.state != TeamRaceState::RUNNING || sender.spectator) return;
    TeamRacePlayer& player = *race.GetPlayerWithId(sender.player.playerId);
    const int64_t time = message["time"].ToInt64();
    if (!IsPossibleTime(race.levelId, race.levelVersion, time, Now() - race.startDate)) return;
    if (!TakeRun(player, message, Now())) return;
    UpdatePlaces();
    SendUpdate();
    SendToOthers(sender, RunMessage(player.playerId, player.time));
}

void TeamRaceMatch::UpdatePlaces() {
    std::vector<TeamRacePlayer*> players;
    for (TeamRaceTeam& team : race.teams) {
        for (TeamRacePlayer& player : team.players) players.push_back(&player);
    }
    SetPlaces(players);
    // Those without any time come last, and have a place as soon as another team has one.
    auto rankOf = [](const TeamRaceTeam& team) {
        const double time = team.GetAverageTimeMillis();
        return std::tuple(time <= 0, team.GetDnfCount(), time);
    };
    const bool hasTime = race.GetBestTime() > 0;
    for (TeamRaceTeam& team : race.teams) {
        team.position =
            hasTime
                ? int(std::ranges::count_if(
                      race.teams, [&](const TeamRaceTeam& other) { return rankOf(other) < rankOf(team); }))
                : -1;
    }
}

void TeamRaceMatch::Advance() {
    Match::Advance();
    if (race.state != TeamRaceState::RUNNING) return;
    if (Now() >= race.startDate + TimeSpan::FromSeconds(race.durationSeconds) + FOR_LAST_RUNS) End();
}

void TeamRaceMatch::End() {
    race.state = TeamRaceState::ENDED;
    race.endDate = Now();
    SendUpdate();
}

}
