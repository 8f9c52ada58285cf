/*
 * Runs a timed race in which recorded runs compete beside people. The first frame of a runner
 * starts the recorded runs, and GoOn then lets them finish and begin again by the clock. Frames
 * that people send are collected in cutter, from which End has the race stored. The order matters:
 * cutter may be emptied only after End has used it.
 */
#include "src/server/match/RaceMatch.h"

#include "src/server/match/MatchResults.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

namespace {

constexpr TimeSpan BETWEEN_RECORDED_RUNS = TimeSpan::FromSeconds(3);

}

RaceMatch::RaceMatch(Server& server, const MatchSetup& setup)
    : TimedRace(server, setup, dynamic_cast<const RaceGameParams&>(*setup.params)) {
    for (const MatchMember* member : GetPlayers()) {
        RacePlayer& player = race.players.emplace_back(member->player);
        player.position = -1;
        player.bot = member->run != nullptr;
        // People count as disconnected at first; a recorded run has no connection that could be
        // missing.
        player.disconnected = !player.bot;
    }
}

Json RaceMatch::WriteUpdate(bool spectator) const {
    return Json::Record(
        {{"type", SocketJsonMessageType::RACE_UPDATE}, {"spectator", spectator}, {"race", ToJson(race)}});
}

void RaceMatch::UpdatePlaces() {
    std::vector<RacePlayer*> players;
    for (RacePlayer& player : race.players) players.push_back(&player);
    SetPositions(players);
}

void RaceMatch::ForgetTime(const MatchMember& member) {
    RacePlayer* player = race.GetPlayerWithId(member.player.playerId);
    if (!player) return;  // only watches
    player->time = 0;
    player->lapTimes.clear();
    player->runId.clear();
    // The places of the others depend on this time too, so all are counted again.
    UpdatePlaces();
}

void RaceMatch::OnFrame(MatchMember& sender, const std::shared_ptr<const Bytes>& frame) {
    cutter.Add(sender.player.playerId, frame);
    // Only the first frame of a sender in a running race goes on from here. It makes them a
    // runner, and the first runner of all sets the clock of the recorded runs.
    if (Contains(runners, &sender) || race.state != RaceState::RUNNING) return;
    runners.push_back(&sender);
    if (repetitions.empty()) {
        for (MatchMember& member : members) {
            if (!member.run) continue;
            auto run = std::make_shared<const Bytes>(member.run->ToFrame(member.player.playerId));
            repetitions.push_back({&member, std::move(run), Now()});
        }
    }
    // Whoever comes later gets the whole run at once, while its startDate stays as it was.
    for (const Repetition& repetition : repetitions) sender.connection->SendBinary(repetition.frame);
}

void RaceMatch::AdvanceRecordedRuns() {
    for (Repetition& repetition : repetitions) {
        const RecordedRun& run = *repetition.member->run;
        const TimeSpan passed = Now() - repetition.startDate;
        // With a finish after 40 seconds and a last snapshot at 42, the time counts at 40 and the
        // run is sent again at 45.
        if (!repetition.hasFinished && passed.TotalSeconds() >= run.GetFinishSeconds()) {
            repetition.hasFinished = true;
            RacePlayer& player = *race.GetPlayerWithId(repetition.member->player.playerId);
            // Later repetitions bring the same time, so only the first one finishes for the
            // player.
            if (player.time > 0) continue;
            player.time = run.time;
            player.lapTimes = run.lapTimes;
            player.runId = run.id;
            player.finishDate = Now();
            Finish(*repetition.member);
        } else if (passed >= TimeSpan::FromSeconds(run.GetSeconds()) + BETWEEN_RECORDED_RUNS) {
            repetition.startDate = Now();
            repetition.hasFinished = false;
            for (const MatchMember* runner : runners) {
                if (runner->connection) runner->connection->SendBinary(repetition.frame);
            }
        }
    }
}

void RaceMatch::GoOn() {
    // Recorded runs go first, so that a finish that is due still counts if the race ends in this
    // same call.
    if (race.state == RaceState::RUNNING) AdvanceRecordedRuns();
    TimedRace::GoOn();
    if (IsOver()) cutter = {};  // the result waits for late ones, without all that was sent
}

void RaceMatch::End() {
    // The result is built in a copy, and race itself stays untouched until Conclude gets both.
    Race last = race;
    const DateTime timeIsUp = race.startDate + TimeSpan::FromSeconds(race.durationSeconds);
    for (const MatchMember* member : GetPlayers())
        last.GetPlayerWithId(member->player.playerId)->disconnected = HasLeftBefore(*member, timeIsUp);
    last.state = RaceState::ENDED;
    last.endDate = Now();
    Conclude<Race>(race, last, [this](Race& ended) { StoreRace(server, ended, cutter); });
}

}
