// A cup as the local player sees it: divisions that lose their slowest players round by round.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/records/match/RaceResult.h"

namespace Brastel {

// All states but ENDED have a duration of their own in CupGameParams.
DESCRIBED_ENUM(CupState, QUALIFICATION, QUALIFICATION_END, ROUND, ROUND_END, ENDED)

struct CupPlayer : Player {
    int position = 0;
    int64_t time = 0;
    DateTime finishDate;
    std::optional<CupPlayerResult> result;
};
DESCRIBE_DERIVED(CupPlayer, Player, position, time, finishDate, result)

struct CupPlayerSpectateInfo {
    int playerId = 0;
    std::string displayName;
    int position = 0;
};
DESCRIBE(CupPlayerSpectateInfo, playerId, displayName, position)

struct Cup {
    std::string id;
    CupState state{};
    // GetRemainingTimeMillis measures the state's duration from this date, so it has to change
    // together with state.
    DateTime stateChangeDate;
    int round = 0;
    bool lastRound = false;
    // The local player's.
    int playerId = 0;
    int division = 0;
    bool eliminated = false;
    int position = 0;
    int64_t time = 0;
    bool spectating = false;
    std::optional<CupPlayer> spectatedPlayer;
    std::vector<CupPlayerSpectateInfo> spectateList;
    // Below 2 during a round or its end, the division counts as ended.
    int playerCount = 0;  // still competing in the player's division
    int divisionCount = 0;
    // GetBestTime reads the first entry without comparing, so the order matters.
    std::vector<CupPlayer> topPlayers;  // of the player's division, best first
    std::vector<CupPlayer> eliminatedPlayers, divisionWinners;
    // The key is the division number.
    OrderedMap<int, std::vector<CupPlayer>> winners;  // of the finished divisions

    // Null when the player isn't in topPlayers. The pointer leads into that vector and is lost
    // when it changes.
    const CupPlayer* GetTopPlayerWithId(int playerId) const;
    const CupPlayer* GetWinnerWithId(int playerId, int division) const;
    // 0 while there are no top players, so 0 means no time rather than a fast one.
    int64_t GetBestTime() const;
    // In milliseconds, although the durations in the parameters are in seconds.
    int64_t GetRemainingTimeMillis(const CupGameParams& params, float offsetSeconds, DateTime now) const;
    bool IsDivisionEnded() const;
    // Ids of players start at 1, so the default 0 means that the local player doesn't take part.
    bool IsPlaying() const { return playerId >= 1 && !eliminated && !spectating; }
    // Being eliminated rules out playing but not spectating: an eliminated player who spectates
    // still gets true.
    bool IsPlayingOrSpectating() const { return IsPlaying() || spectating; }
};
DESCRIBE(
    Cup, id, state, stateChangeDate, round, lastRound, playerId, division, eliminated, position, time,
    spectating, spectatedPlayer, spectateList, playerCount, divisionCount, topPlayers, eliminatedPlayers,
    divisionWinners, winners)
JSON_COMPILED_ONCE(Cup)

}
