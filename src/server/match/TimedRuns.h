// What the modes share that count the times of runs.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/JsonBinding.h"
#include "src/server/match/Positions.h"
#include "src/shared/core/Find.h"

namespace Brastel {

// Takes in a RUN message. False when the player has been as fast before.
template <class Player>
bool TakeRun(Player& player, const Json& message, DateTime now) {
    const int64_t time = message["time"].ToInt64();
    if (time < 1 || (player.time > 0 && player.time <= time)) return false;
    std::string runId = message["runId"].ToText();
    auto lapTimes = FromJson<std::vector<int64_t>>(message["lapTimes"]);
    if (runId.size() > 64 || lapTimes.size() > 64) return false;
    player.time = time;
    player.runId = std::move(runId);
    player.lapTimes = std::move(lapTimes);
    player.finishDate = now;
    return true;
}

inline Json RunMessage(int playerId, int64_t time) {
    return Json::Record({{"type", SocketJsonMessageType::RUN}, {"playerId", playerId}, {"time", time}});
}

// The team with that number, made when it is asked for first. Teams stay in the order of their numbers.
template <class Team>
Team& TeamOf(std::vector<Team>& teams, int id) {
    if (Team* team = FindBy(teams, &Team::id, id)) return *team;
    Team team;
    team.id = id;
    team.position = -1;
    return *teams.insert(std::ranges::upper_bound(teams, id, {}, &Team::id), std::move(team));
}

}
