/*
 * Answers the same questions for the record of whichever mode is current. Each function passes a
 * generic lambda through Ask to WithCurrentRecord, and `if constexpr` picks by the members that
 * the record's type has, so a new mode is served by its field names. Without a record the answer
 * is the default that the function names.
 */
#include "src/features/match/online/MatchRecord.h"

#include "engine/data/JsonBinding.h"
#include "src/client/backend/ServerTime.h"
#include "src/features/match/online/CurrentRecord.h"

namespace Brastel::MatchRecord {

namespace {

// What `use` says of the record; `otherwise` without one.
template <class Answer>
Answer Ask(const Context& context, Answer otherwise, auto use) {
    // `otherwise` holds the default and is overwritten only if there is a record. The cast lets a
    // lambda return a plain 0 where int64_t is asked for.
    WithCurrentRecord(context, [&](const auto& record) { otherwise = Answer(use(record)); });
    return otherwise;
}

using enum MatchPhase;

MatchPhase PhaseOf(const Practice&) { return RUNNING; }
MatchPhase PhaseOf(const Cup& cup) {
    if (cup.state == CupState::ENDED) return ENDED;
    // A cup in ROUND whose division has ended is BETWEEN for this player, though others may still
    // play.
    const bool isRound = cup.state == CupState::ROUND && !cup.IsDivisionEnded();
    return cup.state == CupState::QUALIFICATION || isRound ? RUNNING : BETWEEN;
}
// The others have states with these names.
template <class Record>
MatchPhase PhaseOf(const Record& record) {
    using State = decltype(record.state);
    if (record.state == State::STARTING) return STARTING;
    if (record.state == State::CANCELED) return CANCELED;
    // Records with rounds have states between them, so ROUND_STARTING and ROUND_END become
    // BETWEEN. In the others, what is not STARTING, CANCELED or RUNNING can only be the end.
    if constexpr (requires { State::ROUND; }) {
        return record.state == State::ENDED ? ENDED : record.state == State::ROUND ? RUNNING : BETWEEN;
    } else {
        return record.state == State::RUNNING ? RUNNING : ENDED;
    }
}

}

MatchPhase GetPhase(const Context& context) {
    return Ask(context, UNKNOWN, [](const auto& record) { return PhaseOf(record); });
}

std::string GetId(const Context& context) {
    return Ask(context, std::string(), [](const auto& record) { return record.id; });
}

std::string GetText(const Context& context) {
    return Ask(context, std::string("null"), [](const auto& record) { return ToJson(record).ToString(); });
}

MatchPhase GetPhase() { return GetPhase(*Context::Instance()); }

DateTime GetPhaseDate(const Context& context) {
    return Ask(context, DateTime(), [](const auto& record) {
        // The most exact date that the record has: the last change of state, else the start, else
        // the creation.
        if constexpr (requires { record.stateChangeDate; }) {
            return record.stateChangeDate;
        } else if constexpr (requires { record.startDate; }) {
            return record.startDate;
        } else {
            return record.creationDate;
        }
    });
}

int64_t GetRemainingTimeMillis(const Context& context, float timerOffset) {
    const DateTime now = ServerTime::Steady();
    return Ask(context, int64_t(0), [&](const auto& record) {
        if constexpr (std::is_same_v<const Cup&, decltype(record)>) {
            // The limits of a cup are in its game parameters. If those of another mode are set, or
            // none, the cast gives null and the time is 0.
            const auto* params = dynamic_cast<const CupGameParams*>(context.gameParams.get());
            return params ? record.GetRemainingTimeMillis(*params, timerOffset, now) : 0;
        } else if constexpr (requires { record.GetRemainingTimeMillis(timerOffset, now); }) {
            return record.GetRemainingTimeMillis(timerOffset, now);
        } else {
            return 0;
        }
    });
}

// The server tells only when the match began: whoever was there then knows what time it was. Who comes later
// goes by the server's clock, unless by that one the match can't be running.
float FindTimerOffset(const Context& context, bool hasSeenStart) {
    const DateTime start = GetPhaseDate(context), now = ServerTime::Now(), steady = ServerTime::Steady();
    const float known = float((now - steady).TotalSeconds());
    const bool isRunning = start <= now && GetRemainingTimeMillis(context, known) > 0;
    // Say the steady clock shows 100, the server's 102 and the start is 101. Who comes later gets
    // 2 and is one second into the match; who has seen the start gets 1, which puts the match's
    // clock at the start now. That also happens when the start lies ahead or the remaining time is
    // 0.
    return isRunning && !hasSeenStart ? known : float((start - steady).TotalSeconds());
}

int64_t GetOwnTime(const Context& context) {
    return Ask(context, int64_t(0), [&](const auto& record) {
        // A record with a spectateList holds the own time itself; in the others it is with the
        // player's entry.
        if constexpr (requires { record.spectateList; }) {
            return record.time;
        } else {
            const auto* player = record.GetPlayerWithId(context.playerId);
            // Only the type is looked at here, so a null player does no harm before the check
            // below.
            if constexpr (requires { player->time; }) {
                return player ? player->time : int64_t(0);
            } else {
                return int64_t(0);
            }
        }
    });
}

std::vector<Player> GetPlayers(const Context& context) {
    return Ask(context, std::vector<Player>(), [](const auto& record) {
        std::vector<Player> players;
        // Copies just the Player part of each entry, so the list outlives a change of the record.
        // It is empty for a cup.
        ForEachPlayer(record, [&](const Player& player) { players.push_back(player); });
        return players;
    });
}

int GetTeamId(const Context& context, int playerId) {
    return Ask(context, 0, [&](const auto& record) {
        // Without teams in the record the answer is 0, as for a player who isn't found.
        if constexpr (requires { record.teams; }) {
            const auto* player = record.GetPlayerWithId(playerId);
            return player ? player->teamId : 0;
        } else {
            return 0;
        }
    });
}

std::vector<std::string> GetUnreadyNames(const Context& context) {
    return Ask(context, std::vector<std::string>(), [](const auto& record) {
        std::vector<std::string> names;
        if constexpr (requires { record.GetUnreadyPlayers(); }) {
            for (const auto* player : record.GetUnreadyPlayers()) names.push_back(player->displayName);
        }
        return names;
    });
}

}
