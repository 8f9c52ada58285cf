/*
 * Keeps the state of one survival race and decides from the players' game events when it ends. An
 * event that counts changes the sender's counters or somebody's entry in fates, goes out as an
 * update, and then Decide looks whether anybody can still play. GoOn asks Decide too, as somebody
 * may have left without an event. The race ends either in End, with nobody at the finish, or in
 * Conclude, which gets the finished race to store.
 */
#include "src/server/match/TeamSurvivalMatch.h"

#include <cmath>

#include "engine/data/JsonBinding.h"
#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/server/match/MatchLevels.h"
#include "src/server/match/MatchResults.h"
#include "src/shared/core/Find.h"

namespace Brastel {

TeamSurvivalMatch::TeamSurvivalMatch(Server& server, const MatchSetup& setup) : Match(server, setup) {
    const auto& params = dynamic_cast<const TeamSurvivalRaceGameParams&>(*setup.params);
    race.id = id;
    race.levelId = params.levelId;
    race.levelVersion = params.levelVersion;
    race.stateChangeDate = Now();
    race.lobbyId = lobbyId;
    for (const MatchMember* member : GetPlayers()) {
        static_cast<Player&>(race.players.emplace_back()) = member->player;
    }
}

Json TeamSurvivalMatch::WriteUpdate(bool spectator) const {
    return Json::Record(
        {{"type", SocketJsonMessageType::TEAM_SURVIVAL_RACE_UPDATE},
         {"spectator", spectator},
         {"race", ToJson(race)}});
}

void TeamSurvivalMatch::Change(TeamSurvivalRaceState state) {
    race.state = state;
    race.stateChangeDate = Now();
}

void TeamSurvivalMatch::Begin() {
    Change(TeamSurvivalRaceState::RUNNING);
    levelDate = Now();
    SendUpdate();
}

void TeamSurvivalMatch::Cancel() {
    Change(TeamSurvivalRaceState::CANCELED);
    race.unreadyPlayerIds = GetMissing();
    SendUpdate();
}

void TeamSurvivalMatch::OnGameEvent(MatchMember& sender, const Json& event) {
    if (race.state != TeamSurvivalRaceState::RUNNING) return;
    GameEventType type;
    if (!TryParseEnum(event["eventType"].ToText(), type)) return;
    TeamSurvivalRacePlayer* player =
        FindBy(race.players, &TeamSurvivalRacePlayer::playerId, sender.player.playerId);
    // A map keeps its references when entries are added, so fate survives the lookup of another
    // player below. ChangeLevel clears the map: fate mustn't be used after it.
    Fate& fate = fates[player->playerId];
    if (type == GameEventType::DEATH) {
        fate.isDead = true;
        ++player->deaths;
    } else if (type == GameEventType::REVIVE) {
        fates[event["targetPlayerId"].ToInt32()].isDead = false;
        ++player->revives;
    } else if (type == GameEventType::REVIVE_ALL) {
        for (auto& [playerId, other] : fates) {
            player->revives += other.isDead;
            other.isDead = false;
        }
    } else if (type == GameEventType::DAMAGE) {
        const float amount = event["amount"].ToFloat();
        // Written as a negation so that NaN is turned away too. Amounts are rounded one by one:
        // 12.6 adds 13, 0.4 nothing.
        if (!(amount > 0 && amount < 1000)) return;
        player->damage += int(std::lround(amount));
    } else if (type == GameEventType::FINISH) {
        const int64_t time = event["time"].ToInt64();
        const TimeSpan passed = Now() - levelDate;
        if (!IsPossibleTime(race.levelId, race.levelVersion, time, passed)) return;
        fate.time = time;
        fate.passed = passed;
    } else if (type == GameEventType::CHANGE_LEVEL) {
        ChangeLevel(event);
    } else {
        return;  // only the others' games need to know
    }
    // Goes out first, so that clients hear of the last death or finish before Decide ends the
    // race.
    SendUpdate();
    Decide();
}

void TeamSurvivalMatch::ChangeLevel(const Json& event) {
    const std::string& levelId = event["levelId"].ToText();
    const int levelVersion = event["levelVersion"].ToInt32();
    // Each of them asks.
    if (isBehindPortal || !LeadsPortalTo(server, race, creationDate, levelId, levelVersion)) return;
    isBehindPortal = true;
    race.levelId = levelId;
    race.levelVersion = levelVersion;
    // Deaths and finishes of the old level don't count here, and times are measured from now on.
    fates.clear();
    levelDate = Now();
}

void TeamSurvivalMatch::Decide() {
    int64_t time = 0;
    TimeSpan passed;
    bool livesSomebody = false;
    for (const MatchMember* member : GetPlayers()) {
        // Whoever has reached the finish may go: the team has that time.
        const Fate& fate = fates[member->player.playerId];
        // The slowest finisher gives the team's time: 61000 and 64500 make 64500, even if a third
        // player is dead.
        time = std::max(time, fate.time);
        passed = std::max(passed, fate.passed);
        livesSomebody |= fate.time == 0 && !fate.isDead && !HasLeft(*member);
    }
    if (livesSomebody) return;
    if (time == 0) return End();
    std::vector<std::string> rewarded;
    for (const MatchMember* member : GetPlayers()) {
        const Fate& fate = fates[member->player.playerId];
        const bool hasFinished = fate.time > 0 && !fate.isBanned;
        // A dead player who has stayed is rewarded with the rest; one who left gets something only
        // with a finish that isn't banned.
        if (hasFinished || !HasLeft(*member)) rewarded.push_back(member->player.id);
    }
    TeamSurvivalRace last = race;
    last.state = TeamSurvivalRaceState::ENDED;
    last.stateChangeDate = Now();
    last.time = time;
    // The lambda has its own copies of rewarded and passed and doesn't lean on this call's locals;
    // isBehindPortal is read through this when it runs. Only the copy in last is marked as ended
    // here.
    Conclude<TeamSurvivalRace>(race, last, [=, this](TeamSurvivalRace& ended) {
        StoreTeamSurvivalRace(server, ended, queueType, rewarded, passed, isBehindPortal);
    });
}

void TeamSurvivalMatch::GoOn() {
    if (race.state == TeamSurvivalRaceState::RUNNING) Decide();
}

void TeamSurvivalMatch::End() {
    Change(TeamSurvivalRaceState::ELIMINATED);
    SendUpdate();
}

}
