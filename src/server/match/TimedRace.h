// What races have in common, whether everybody runs alone or in a team: one start for all, again and again to
// the finish, and an end when the time is up.
#pragma once

#include "src/server/match/Match.h"
#include "src/server/match/MatchLevels.h"
#include "src/server/match/TimedRuns.h"

namespace Brastel {

// Record holds the race and has to offer the State values used here, the common fields and
// GetPlayerWithId. The derived class fills in the players in its constructor and ranks them in
// UpdatePlaces.
template <class Record>
class TimedRace : public Match {
public:
    using State = decltype(Record::state);

    // Compares by order: every state from ENDED on counts as over.
    bool IsOver() const override { return race.state >= State::ENDED; }
    bool IsCanceled() const override { return race.state == State::CANCELED; }
    std::pair<std::string, int> GetLevel() const override { return {race.levelId, race.levelVersion}; }
    void End() override {
        race.state = State::ENDED;
        race.endDate = Now();
        SendUpdate();
    }
    void Cancel() override {
        race.state = State::CANCELED;
        race.endDate = Now();
        race.unreadyPlayerIds = GetMissing();
        SendUpdate();
    }
    const Record& GetRace() const { return race; }

protected:
    template <class Params>
    TimedRace(Server& server, const MatchSetup& setup, const Params& params) : Match(server, setup) {
        race.id = id;
        race.levelId = params.levelId;
        race.levelVersion = params.levelVersion;
        race.durationSeconds = params.durationSeconds;
        race.creationDate = creationDate;
        race.queueType = queueType;
        race.lobbyId = lobbyId;
    }

    void GoOn() override {
        if (race.state != State::RUNNING) return;
        // With durationSeconds at 120 the deadline is two minutes after startDate; the race ends
        // once HaveLastRunsArrived agrees to it.
        if (HaveLastRunsArrived(race.startDate + TimeSpan::FromSeconds(race.durationSeconds))) End();
    }
    virtual void UpdatePlaces() = 0;
    // Has a new time: everybody hears of it.
    void Finish(const MatchMember& member) {
        // Places first, so that the update already carries them.
        UpdatePlaces();
        SendUpdate();
        const auto& player = *race.GetPlayerWithId(member.player.playerId);
        SendToOthers(member, RunMessage(player.playerId, player.time));
    }

    void OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) override {
        if (type != SocketJsonMessageType::RUN || race.state != State::RUNNING || sender.spectator) return;
        const int64_t time = message["time"].ToInt64();
        // Checked before TakeRun, which writes into the player's record. TakeRun lets through only
        // a better time: with a best of 42000 another 42000 changes nothing, 41990 replaces it.
        if (!IsPossibleTime(race.levelId, race.levelVersion, time, Now() - race.startDate)) return;
        if (TakeRun(*race.GetPlayerWithId(sender.player.playerId), message, Now())) Finish(sender);
    }
    void OnPresence(const MatchMember& member) override {
        // Null for whoever has no entry in the race; the list of the missing is renewed all the
        // same.
        if (auto* player = race.GetPlayerWithId(member.player.playerId))
            player->disconnected = !member.IsConnected();
        race.unreadyPlayerIds = GetMissing();
    }
    bool IsStarting() const override { return race.state == State::STARTING; }
    void Begin() override {
        race.state = State::RUNNING;
        // Both the deadline and the check of a run's time count from here.
        race.startDate = Now();
        SendUpdate();
    }

    Record race;
};

}
