/*
 * Leads teams through the rounds of a race. GoOn moves the state by the clock from ROUND_STARTING
 * to ROUND to ROUND_END, and from there to the next round or the end. In between, messages bring
 * times and game events bring deaths, which together tell when a round is done. All phases are
 * measured from race.stateChangeDate, which Change sets anew, so whatever needs the old date must
 * come before it.
 */
#include "src/server/match/RoundsMatch.h"

#include "engine/data/JsonBinding.h"
#include "src/server/Server.h"
#include "src/server/match/MatchLevels.h"
#include "src/server/match/MatchResults.h"
#include "src/server/match/TimedRuns.h"

namespace Brastel {

namespace {

// The first round waits until every client has built the level.
constexpr TimeSpan BEFORE_FIRST_ROUND = TimeSpan::FromSeconds(10), BEFORE_ROUND = TimeSpan::FromSeconds(3);

}

RoundsMatch::RoundsMatch(Server& server, const MatchSetup& setup) : Match(server, setup) {
    const auto& params = dynamic_cast<const RoundsRaceGameParams&>(*setup.params);
    race.id = id;
    race.levelId = params.levelId;
    race.levelVersion = params.levelVersion;
    race.roundCount = params.roundCount;
    race.maxRoundDurationSeconds = params.maxRoundDurationSeconds;
    // Lobby games take the length of this pause from the same numbers as the competitive ones.
    race.roundEndDurationSeconds =
        server.numbers["competitive"]["COMPETITIVE_2V2"]["roundEndSeconds"].ToInt32();
    race.stateChangeDate = Now();
    race.queueType = queueType;
    race.lobbyId = lobbyId;
    for (const MatchMember* member : GetPlayers()) {
        RoundsRacePlayer& player = TeamOf(race.teams, member->teamId).players.emplace_back();
        static_cast<Player&>(player) = member->player;
        player.teamId = member->teamId;
        player.position = -1;
    }
    // The teams must be filled by now, as the race is handed over with them.
    if (queueType == QueueType::COMPETITIVE_2V2) ReadTeamRatings(server, race);
}

Json RoundsMatch::WriteUpdate(bool spectator) const {
    return Json::Record(
        {{"type", SocketJsonMessageType::ROUNDS_RACE_UPDATE},
         {"spectator", spectator},
         {"race", ToJson(race)}});
}

// The pointers lead into race.teams, so changes through them change the race itself. They hold
// only as long as no team or player is added or removed.
std::vector<RoundsRacePlayer*> RoundsMatch::GetRacePlayers() {
    std::vector<RoundsRacePlayer*> players;
    for (RoundsRaceTeam& team : race.teams) {
        for (RoundsRacePlayer& player : team.players) players.push_back(&player);
    }
    return players;
}

void RoundsMatch::Change(RoundsRaceState state) {
    race.state = state;
    race.stateChangeDate = Now();
    SendUpdate();
}

void RoundsMatch::Cancel() {
    // Set before Change, which sends the race out.
    race.unreadyPlayerIds = GetMissing();
    Change(RoundsRaceState::CANCELED);
}

void RoundsMatch::OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) {
    if (type != SocketJsonMessageType::RUN || race.state != RoundsRaceState::ROUND || sender.spectator)
        return;
    // A run from the round before may arrive late and must not count for this one.
    if (message["round"].ToInt32() != race.round) return;
    const int64_t time = message["time"].ToInt64();
    // The state changed when the round began, so no run can have taken longer than the time since
    // then.
    if (!IsPossibleTime(race.levelId, race.levelVersion, time, Now() - race.stateChangeDate)) return;
    const std::vector<RoundsRacePlayer*> players = GetRacePlayers();
    RoundsRacePlayer& player =
        **std::ranges::find(players, sender.player.playerId, &RoundsRacePlayer::playerId);
    if (player.time > 0) return;  // one run a round
    player.time = time;
    player.finishDate = Now();
    SetPositions(players);
    SendUpdate();
    SendToOthers(sender, RunMessage(player.playerId, player.time));
}

void RoundsMatch::OnGameEvent(MatchMember& sender, const Json& event) {
    if (race.state == RoundsRaceState::ROUND &&
        event["eventType"].ToText() == EnumName(GameEventType::DEATH)) {
        dead.insert(sender.player.playerId);
    }
}

// Only for those who run: a spectator has no entry in the race to look at.
bool RoundsMatch::HasEnded(const MatchMember& member) const {
    const int playerId = member.player.playerId;
    return dead.contains(playerId) || race.GetPlayerWithId(playerId)->time > 0;
}

// Whoever has left is not waited for, so a round that everybody has left is done at once.
bool RoundsMatch::HaveAllEnded() const {
    return std::ranges::all_of(
        GetPlayers(), [&](const MatchMember* member) { return HasLeft(*member) || HasEnded(*member); });
}

// In a lobby there are as many points as players that one can beat.
int RoundsMatch::GetPoints(int position) const {
    if (position < 0) return 0;
    // Of four players the first gets 3 points and the last 0. Two who share the first place get 3
    // each, and the next, at position 2, gets 1.
    if (queueType == QueueType::NONE) return int(GetPlayers().size()) - 1 - position;
    const Json::Elements& points =
        server.numbers["competitive"]["COMPETITIVE_2V2"]["pointsByPlace"].GetElements();
    // Places beyond the end of the list bring nothing.
    return position < int(points.size()) ? points[position].ToInt32() : 0;
}

void RoundsMatch::CountRound() {
    // Players without a time get 0 points, so everybody's list grows by one entry a round. The
    // ranking below goes by team.GetPoints(), so this comes first.
    for (RoundsRacePlayer* player : GetRacePlayers()) player->points.push_back(GetPoints(player->position));
    const DateTime timeIsUp = race.stateChangeDate + TimeSpan::FromSeconds(race.maxRoundDurationSeconds);
    // A team that has left altogether is last, unless it has run to the end and only didn't wait for it.
    auto rankOf = [&](const RoundsRaceTeam& team) {
        const bool isGone = std::ranges::all_of(GetPlayers(), [&](const MatchMember* member) {
            // Members of other teams count as true, so only those of this team decide.
            return member->teamId != team.id || (HasLeftBefore(*member, timeIsUp) && !HasEnded(*member));
        });
        // Smaller is better: teams that are still there come before those that are gone, then more
        // points come before fewer. A team that is gone with 9 points is behind one with 4 that
        // stayed.
        return std::pair(isGone, -team.GetPoints());
    };
    for (RoundsRaceTeam& team : race.teams) {
        // Counts the teams that are better, so equal ones share a position: 12, 12 and 7 points
        // give 0, 0 and 2.
        team.position = int(std::ranges::count_if(
            race.teams, [&](const RoundsRaceTeam& other) { return rankOf(other) < rankOf(team); }));
    }
}

void RoundsMatch::PrepareRound() {
    ++race.round;
    dead.clear();
    for (RoundsRacePlayer* player : GetRacePlayers()) {
        player->time = 0;
        player->position = -1;
        player->finishDate = {};
    }
    // Last, so that clients get the new round with its times already cleared.
    Change(RoundsRaceState::ROUND_STARTING);
}

void RoundsMatch::GoOn() {
    const TimeSpan passed = Now() - race.stateChangeDate;
    switch (race.state) {
        case RoundsRaceState::ROUND_STARTING:
            if (passed >= (race.round == 0 ? BEFORE_FIRST_ROUND : BEFORE_ROUND))
                Change(RoundsRaceState::ROUND);
            break;
        case RoundsRaceState::ROUND:
            if (HaveAllEnded() ||
                HaveLastRunsArrived(
                    race.stateChangeDate + TimeSpan::FromSeconds(race.maxRoundDurationSeconds))) {
                // Must come before Change, since it works out the end of the round from the date
                // that Change overwrites.
                CountRound();
                Change(RoundsRaceState::ROUND_END);
            }
            break;
        case RoundsRaceState::ROUND_END:
            if (passed < TimeSpan::FromSeconds(race.roundEndDurationSeconds)) break;
            if (race.LastRound()) {
                End();
            } else {
                PrepareRound();
            }
            break;
        default:
            break;
    }
}

// Works on a copy, which Conclude gets along with the race. Only competitive duels are stored; a
// lobby game leaves no result here.
void RoundsMatch::End() {
    RoundsRace last = race;
    last.state = RoundsRaceState::ENDED;
    last.stateChangeDate = Now();
    Conclude<RoundsRace>(race, last, [this](RoundsRace& ended) {
        if (queueType == QueueType::COMPETITIVE_2V2) StoreTeamDuel(server, ended);
    });
}

}
