// Matches of all modes, played by connections without sockets on a clock that is turned by hand.
#include <gtest/gtest.h>

#include "src/server/Server.h"
#include "src/server/match/CupMatch.h"
#include "src/server/match/Matches.h"
#include "src/server/match/PracticeMatch.h"
#include "src/server/match/RaceMatch.h"
#include "src/server/match/RoundsMatch.h"
#include "src/server/match/TeamRaceMatch.h"
#include "src/server/match/TeamSurvivalMatch.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/match/MatchMessages.h"
#include "src/shared/records/players/UserInventory.h"
#include "tests/ResourceLimit.h"
#include "tests/TemporaryFolders.h"
#include "tests/server/PlayersFixture.h"
#include "tests/server/RecordingConnection.h"

namespace Brastel {

namespace {

// One match at a time, with its players' connections and a server of its own for each test.
// Nothing moves by itself: Connect and Say bring events in, Pass turns the clock and lets the
// match look at it.
class MatchTest : public testing::Test {
protected:
    // Players "u1", "u2" … with the tokens "t1", "t2" …
    template <class Params>
    void Make(
        int players, QueueType queue = QueueType::NONE, const std::function<void(Params&)>& change = {}) {
        auto params = std::make_shared<Params>();
        params->levelId = "made_by_somebody";
        params->levelVersion = 1;
        // Comes after the defaults, so a test can replace the level as well as set the durations.
        if (change) change(*params);
        MatchSetup setup{.id = "match", .params = params, .queueType = queue};
        for (int n = 1; n <= players; ++n) {
            MatchMember& member = setup.members.emplace_back();
            member.player.playerId = n;
            member.player.id = "u" + std::to_string(n);
            member.token = "t" + std::to_string(n);
            // Teams take turns: players 1 and 3 are team 1, players 2 and 4 are team 2. Tests with
            // teams count on that.
            member.teamId = 1 + (n - 1) % 2;
        }
        // The match before, if there was one, is destroyed here, and references into its record
        // die with it. The connections stay in their list, so tests that use them by index clear
        // it first.
        match = MakeMatch(server, setup);
    }
    void MakeRace(int players, QueueType queue = QueueType::NONE) {
        Make<RaceGameParams>(players, queue, [](RaceGameParams& params) { params.durationSeconds = 60; });
    }

    RecordingConnection& Connect(int player) {
        auto connection = std::make_shared<RecordingConnection>();
        // The number is that of the token, which isn't always that of the player. The token must
        // be known, as the result of FindToken is used unchecked.
        match->Connect(*match->FindToken("t" + std::to_string(player)), connection);
        // The list keeps the connection alive, so the reference given back holds until the list is
        // cleared or the entry replaced. A second Connect of the same player is added at the end
        // and leaves the old one at its index.
        connections.push_back(connection);
        return *connection;
    }
    void Pass(double seconds) {
        server.clock.offset = server.clock.offset + TimeSpan::FromSeconds(seconds);
        // One look for each call, however many seconds pass. Where a match has to go through
        // several states, tests therefore call Pass several times instead of once with the sum.
        match->Advance();
    }
    static Json Run(int64_t time, const char* id = "run") {
        // Times are in milliseconds, while Pass counts in seconds. The whole time is given as the
        // one lap.
        return Json::Record(
            {{"type", "RUN"}, {"runId", id}, {"time", time}, {"lapTimes", Json::List({time})}});
    }
    static Json GameEvent(
        const std::string& id, const char* type,
        std::initializer_list<std::pair<std::string_view, Json>> members = {}) {
        Json event = Json::Record(members);
        event.Set("type", "GAME_EVENT");
        event.Set("eventId", id);
        event.Set("eventType", type);
        event.Set("eventTime", 1.5);
        return event;
    }

    Server server{OnFirstDay()};
    std::unique_ptr<Match> match;
    std::vector<std::shared_ptr<RecordingConnection>> connections;
};

const Json& RaceOf(const RecordingConnection& connection, const char* type = "RACE_UPDATE") {
    // Finds the newest message at each call, so it has to be called again after something has
    // changed. There must have been such a message, or a null pointer is followed.
    return (*connection.FindLast(type))["race"];
}

}

TEST_F(MatchTest, RaceBeginsWithEverybodyAndEndsWithTheTime) {
    MakeRace(2, QueueType::MAIN);
    RecordingConnection& first = Connect(1);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "STARTING");
    EXPECT_FALSE((*first.FindLast("RACE_UPDATE"))["spectator"].ToBool());
    RecordingConnection& second = Connect(2);
    // Both are there, and the first look begins the start. In races from this queue 4 seconds go
    // by before it runs: after 3 it is still STARTING, after 3 + 1 it is RUNNING.
    Pass(0);
    Pass(3);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "STARTING") << "players are being shown";
    Pass(1);
    EXPECT_EQ(RaceOf(second)["state"].ToText(), "RUNNING");

    Pass(30);
    second.Say(Run(20000));
    // Doesn't better the 20000, so the first player hears of one run and not of two.
    second.Say(Run(25000));  // slower
    first.Say(Run(20000));
    EXPECT_EQ(first.Count("RUN"), 1);
    EXPECT_EQ((*first.FindLast("RUN"))["playerId"].ToInt32(), 2);
    EXPECT_EQ(second.Count("RUN"), 1) << "nobody hears of his own run";
    // Refers to the match's own record, so it shows each later change without being fetched again.
    // The cast throws if MakeMatch has made another kind of match.
    const auto& race = dynamic_cast<RaceMatch&>(*match).GetRace();
    EXPECT_EQ(race.players[0].position, 0);
    EXPECT_EQ(race.players[1].position, 0) << "equal times share the place";

    // 30 + 31.9 seconds are more than the 60 of the race, but less than the 62 after which it
    // ends. The next 0.2 pass that mark.
    Pass(31.9);
    EXPECT_EQ(race.state, RaceState::RUNNING) << "a last run may still be on its way";
    Pass(0.2);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "ENDED");
    // Twice as fast, but after the end: the 20000 must stay, since the results have been settled.
    first.Say(Run(10000));
    EXPECT_EQ(race.players[0].time, 20000);
}

TEST_F(MatchTest, WhoeverIsBannedWinsNoRace) {
    MakeRace(2, QueueType::COMPETITIVE_1V1);
    RecordingConnection& first = Connect(1);
    Connect(2);
    Pass(0);
    Pass(4);
    Pass(30);
    // Taken by index, as the reference to the second connection wasn't kept. The run is the faster
    // one, so the ban has a place to take away.
    connections[1]->Say(Run(10000));
    first.Say(Run(20000));
    const auto& race = dynamic_cast<RaceMatch&>(*match).GetRace();
    ASSERT_EQ(race.players[0].position, 1);
    // The places are worked out anew at once: the first player moves from 1 to 0, and the banned
    // one falls to -1, as if he had no time.
    match->Disqualify(*match->FindUser("u2"));
    EXPECT_EQ(race.players[0].position, 0);
    EXPECT_EQ(race.players[1].position, -1);
    EXPECT_EQ(RaceOf(first)["players"], ToJson(race.players)) << "everybody is told";
}

TEST_F(MatchTest, RaceWithoutSomebodyIsCanceled) {
    MakeRace(3);
    RecordingConnection& first = Connect(1);
    Connect(2);
    Pass(0);
    // The third player is waited for. At 14 seconds the race is still open, at 16 it is given up,
    // and the record says for whom it waited.
    Pass(14);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "STARTING");
    Pass(2);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "CANCELED");
    EXPECT_EQ(RaceOf(first)["unreadyPlayerIds"], Json::List({"u3"}));
}

TEST_F(MatchTest, StrangersRaceWithoutWhoNeverComes) {
    MakeRace(3, QueueType::MAIN);
    RecordingConnection& first = Connect(1);
    Pass(14);
    Connect(2);
    // 16 seconds after the start the wait for the third is over, but the second came at 14 and has
    // his 4 seconds until 18. So the race starts with the next step.
    Pass(2);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "STARTING")
        << "the second one is still being shown the others";
    Pass(2);
    EXPECT_EQ(RaceOf(first)["state"].ToText(), "RUNNING");
    EXPECT_EQ(RaceOf(first)["unreadyPlayerIds"], Json::List({"u3"}));
    Pass(30);
    // He is in the record from the beginning, so a late connection only takes him off the unready
    // list. His run counts like those of the others.
    Connect(3).Say(Run(20000));
    EXPECT_EQ(RaceOf(first)["unreadyPlayerIds"], Json::List());
    EXPECT_EQ(RaceOf(first)["players"].GetElements()[2]["time"].ToInt64(), 20000) << "but may come later";

    const auto stateWithout = [&](QueueType queue) {
        MakeRace(2, queue);
        // Happens before anybody connects, so one player is left of two. A race from the main
        // queue starts all the same, a duel has nobody to be played against.
        match->Expel(*match->FindUser("u2"));  // has left the queue just then
        RecordingConnection& alone = Connect(1);
        Pass(0);
        Pass(4);
        return RaceOf(alone)["state"].ToText();
    };
    EXPECT_EQ(stateWithout(QueueType::MAIN), "RUNNING") << "nobody waits for them";
    EXPECT_EQ(stateWithout(QueueType::COMPETITIVE_1V1), "CANCELED");
}

TEST_F(MatchTest, RunsThatCannotBeAreNotTaken) {
    MakeRace(1);
    RecordingConnection& connection = Connect(1);
    Pass(0);
    // A race from no queue runs from the first look on, so 10 seconds have gone by. A run of 20000
    // can't fit into them, one of 9000 can.
    Pass(10);
    const auto& race = dynamic_cast<RaceMatch&>(*match).GetRace();
    for (int64_t time : {0, -5, 20000})
        connection.Say(Run(time));  // the last would have begun before the race
    // Raw text straight into the handler, past Say, which takes Json: a run without its time,
    // something that isn't JSON, and JSON that isn't a record. Each is dropped, and the connection
    // still works for the good run below.
    connection.onText("{\"type\":\"RUN\"}");
    connection.onText("no JSON at all");
    connection.onText("[1]");
    EXPECT_EQ(race.players[0].time, 0);
    connection.Say(Run(9000));
    EXPECT_EQ(race.players[0].time, 9000);
}

TEST_F(MatchTest, LinesAreReplacedAndComeBack) {
    MakeRace(2);
    RecordingConnection& old = Connect(1);
    RecordingConnection& other = Connect(2);
    Pass(0);
    // The same token a second time: the new connection takes over and the old one is closed by the
    // server. The others aren't told that the player was away.
    RecordingConnection& connection = Connect(1);
    EXPECT_TRUE(old.isClosed);
    EXPECT_EQ(RaceOf(connection)["state"].ToText(), "RUNNING") << "everybody who comes gets the whole record";
    auto isAway = [&] { return RaceOf(other)["players"].GetElements()[0]["disconnected"].ToBool(); };
    EXPECT_FALSE(isAway()) << "the end of the old connection is no news";
    // Leaving marks the player as away but keeps his token, so he can come back. It is Expel that
    // takes the token from him, at the end of this test.
    connection.Say(Json::Record({{"type", "LEAVE"}}));
    EXPECT_TRUE(isAway());
    RecordingConnection& again = Connect(1);
    EXPECT_FALSE(isAway()) << "leaving doesn't void the token";
    // 1006 is the code for a connection that ended without a goodbye. The player counts as
    // disconnected at once, even though he may be back in a moment.
    again.Close(1006);
    EXPECT_TRUE(isAway());
    match->Expel(*match->FindUser("u1"));
    EXPECT_FALSE(match->FindToken("t1"));
}

TEST_F(MatchTest, ACutConnectionCostsNoRun) {
    MakeRace(2);
    RecordingConnection& first = Connect(1);
    Connect(2);
    Pass(0);
    Pass(59);
    first.Close(1006);
    const auto& race = dynamic_cast<RaceMatch&>(*match).GetRace();
    // 59 + 6 seconds are past the 62 at which the race would have ended. It goes on because
    // somebody was cut off before its end and has been away for 6 seconds only.
    Pass(6);
    EXPECT_FALSE(match->HasLeft(*match->FindUser("u1")));
    EXPECT_EQ(race.state, RaceState::RUNNING) << "the last run of whoever is cut off is still to come";
    Connect(1).Say(Run(58000));
    EXPECT_EQ(race.players[0].time, 58000);
    // He is back and has sent his run, so nothing is left to wait for, and the next look ends the
    // race.
    Pass(4);
    EXPECT_EQ(race.state, RaceState::ENDED);

    MakeRace(2);
    RecordingConnection& lost = Connect(1);
    Connect(2);
    Pass(0);
    Pass(59);
    lost.Close(1006);
    // The wait has a limit: cut off at 59, the player still holds the race at 73, 14 seconds
    // later. One second more makes 15, and it ends without him.
    Pass(14);
    // A new reference, because the match that the first one pointed into was destroyed by
    // MakeRace.
    const auto& second = dynamic_cast<RaceMatch&>(*match).GetRace();
    EXPECT_EQ(second.state, RaceState::RUNNING);
    Pass(1);
    EXPECT_EQ(second.state, RaceState::ENDED) << "nobody waits for ever";
    EXPECT_TRUE(second.players[0].disconnected);
}

TEST_F(MatchTest, WhoeverStaysToTheEndNeedntWaitForTheResult) {
    const Json leave = Json::Record({{"type", "LEAVE"}});
    MakeRace(2, QueueType::COMPETITIVE_1V1);
    RecordingConnection& lost = Connect(1);
    RecordingConnection& other = Connect(2);
    Pass(0);
    Pass(4);
    Pass(59);
    lost.Close(1006);
    // 64 seconds: the time is over, and the match lasts only because the other one may come back.
    // Who leaves now has run to the end and isn't marked as disconnected. After 10 more seconds
    // the 15 for the lost one are over.
    Pass(5);
    other.Say(leave);
    Pass(10);
    const auto& race = dynamic_cast<RaceMatch&>(*match).GetRace();
    ASSERT_EQ(race.state, RaceState::ENDED);
    EXPECT_TRUE(race.players[0].disconnected);
    EXPECT_FALSE(race.players[1].disconnected);

    // Needed because the players of the next match are found by their index, and the four new
    // connections must have 0 to 3.
    connections.clear();
    Make<RoundsRaceGameParams>(4, QueueType::COMPETITIVE_2V2, [](RoundsRaceGameParams& params) {
        params.roundCount = 1;
        params.maxRoundDurationSeconds = 30;
    });
    for (int n = 1; n <= 4; ++n) Connect(n);
    // Several steps and not one of 40 seconds, as each Pass lets the match look at the clock once
    // and the start has more than one state.
    Pass(5);
    Pass(5);
    Pass(10);
    Pass(20);
    for (size_t n : {0, 2}) {  // a team
        // Both finish the round and go before it is over. The other team has no time, so leaving
        // must not cost them the first place.
        connections[n]->Say(Json::Record({{"type", "RUN"}, {"round", 0}, {"time", 15000}}));
        connections[n]->Say(leave);
    }
    // 20 + 12 seconds are the 30 of the round and the 2 that late runs are given.
    Pass(12);
    const RoundsRace& rounds = dynamic_cast<RoundsMatch&>(*match).GetRace();
    ASSERT_EQ(rounds.state, RoundsRaceState::ROUND_END);
    EXPECT_EQ(rounds.GetTeamWithId(1)->position, 0);
    EXPECT_EQ(rounds.GetTeamWithId(2)->position, 1);
}

TEST_F(MatchTest, WhoSleepsThroughTheEndIsToldLater) {
    MakeRace(2, QueueType::MAIN);
    const std::array lines{&Connect(1), &Connect(2)};
    Pass(0);
    Pass(10);
    // Both are gone at 10 seconds, long before the end, so nobody is there to be told when the
    // race is over.
    for (RecordingConnection* line : lines) line->Close(1006);
    Pass(59);
    // Short steps again, so that the match can see that the time is over, then that the waiting is
    // over, and then that it is left.
    for (int n = 0; n < 4; ++n) Pass(10);
    // Two different things: IsLeft frees the players, while IsGone would let the match be removed.
    // In between it stays, so that who comes back still learns how it ended.
    EXPECT_TRUE(match->IsLeft()) << "nobody is kept from anything else";
    ASSERT_FALSE(match->IsGone());
    EXPECT_EQ(RaceOf(Connect(1))["state"].ToText(), "ENDED");
    Pass(600);
    EXPECT_TRUE(match->IsGone());
}

TEST_F(MatchTest, FramesAreSignedAndPassedOn) {
    MakeRace(3);
    RecordingConnection &first = Connect(1), &second = Connect(2), &third = Connect(3);
    Pass(0);
    // The second byte is the sender's number. The server writes in the number of the connection,
    // so the 77 arrives as 1 and the rest is left as it is.
    first.Say(Bytes{0, 77, 5, 6});
    ASSERT_EQ(second.frames.size(), 1u);
    EXPECT_EQ(second.frames[0], (Bytes{0, 1, 5, 6})) << "whoever it says to be";
    EXPECT_EQ(third.frames, second.frames);
    EXPECT_TRUE(first.frames.empty());
    // Too short or of the wrong kind, they are dropped without closing the connection. The last
    // one has a length that divides by four and begins with 0, so it is refused for its size
    // alone.
    for (const Bytes& bad : {Bytes{}, Bytes{0, 1, 2}, Bytes{3, 1, 5, 6}, Bytes{1, 1, 5, 6}, Bytes(8196)})
        first.Say(bad);
    EXPECT_EQ(second.frames.size(), 1u);
    // From the third player, who has sent nothing so far. One frame was there already, and at most
    // 20 of these 30 may be added, hence the 21.
    for (int n = 0; n < 30; ++n) third.Say(Bytes{0, 0, 0, 0});
    EXPECT_LE(second.frames.size(), 21u) << "more than twenty a second are dropped";
}

TEST_F(MatchTest, MessagesReachTheOthers) {
    MakeRace(2);
    RecordingConnection &first = Connect(1), &second = Connect(2);
    // Too large for 32 bits, so the time must be carried as a 64-bit number to come back
    // unchanged.
    first.Say(Json::Record({{"type", "PING"}, {"time", 123456789012}}));
    EXPECT_EQ((*first.FindLast("PONG"))["time"].ToInt64(), 123456789012);
    first.Say(Json::Record({{"type", "EMOTE"}, {"emote", "wow"}}));
    EXPECT_EQ(
        *second.FindLast("EMOTE"), Json::Record({{"type", "EMOTE"}, {"playerId", 1}, {"emote", "wow"}}));
    EXPECT_FALSE(first.FindLast("EMOTE"));
    // 63 letters and one that takes two bytes in UTF-8 are 64 characters but 65 bytes. The "!" is
    // character 65 and is cut, which shows that the limit counts characters and doesn't split the
    // last one.
    const std::string longest = std::string(63, 'a') + "\u00E9";
    first.Say(Json::Record({{"type", "EMOTE"}, {"emote", longest + "!"}}));
    EXPECT_EQ((*second.FindLast("EMOTE"))["emote"].ToText(), longest) << "no half of a character";

    first.Say(GameEvent("e1", "ACTIVATE_RAVU_SCRIPT", {{"scriptId", 7}}));
    // An acknowledgement means that the server has taken the event, not that it was passed on.
    // Without it the sender would have to go on repeating it.
    EXPECT_EQ(first.Count("GAME_EVENT_ACK"), 1);
    EXPECT_EQ(second.Count("GAME_EVENT"), 0) << "nobody plays with a rival's level";
}

TEST_F(MatchTest, TeamMatesChangeEachOthersGames) {
    Make<TeamSurvivalRaceGameParams>(2);
    RecordingConnection &first = Connect(1), &second = Connect(2);
    // Far too long to be passed on, yet acknowledged: of the three ACKs counted below the first is
    // for this one, the other two for the event that is sent twice.
    first.Say(GameEvent("e0", "ACTIVATE", {{"entityId", 7}, {"more", std::string(500, 'x')}}));
    EXPECT_EQ(second.Count("GAME_EVENT"), 0);
    first.Say(GameEvent("e1", "ACTIVATE", {{"entityId", 7}}));
    // The same id again, as from a client that has missed the ACK. It is acknowledged once more
    // but must not reach the team mate a second time.
    first.Say(GameEvent("e1", "ACTIVATE", {{"entityId", 7}}));
    EXPECT_EQ(first.Count("GAME_EVENT_ACK"), 3);
    ASSERT_EQ(second.Count("GAME_EVENT"), 1);
    EXPECT_EQ((*second.FindLast("GAME_EVENT"))["entityId"].ToInt32(), 7);
    EXPECT_EQ((*second.FindLast("GAME_EVENT"))["playerId"].ToInt32(), 1);
    Pass(3.1);
    EXPECT_EQ(second.Count("GAME_EVENT"), 2) << "said again until it is acknowledged";
    // Connecting alone doesn't bring the event, the next look at the clock does. It is kept for
    // the player and not for the connection that is gone.
    RecordingConnection& later = Connect(2);
    Pass(0);
    EXPECT_EQ(later.Count("GAME_EVENT"), 1) << "also over the next connection";
    later.Say(Json::Record({{"type", "GAME_EVENT_ACK"}, {"eventId", "e1"}}));
    // Long enough for several repeats at the pace seen above. None comes, since the ACK has ended
    // them.
    Pass(10);
    EXPECT_EQ(later.Count("GAME_EVENT"), 1);
}

TEST_F(MatchTest, SpectatorsOnlyWatch) {
    MakeRace(3);
    MatchSetup setup;
    // Set before anybody connects, so that the very first message can tell this player that he
    // only watches.
    match->FindUser("u2")->spectator = true;
    RecordingConnection &player = Connect(1), &watcher = Connect(2), &rival = Connect(3);
    Pass(0);
    Pass(20);
    EXPECT_TRUE((*watcher.FindLast("RACE_UPDATE"))["spectator"].ToBool());
    // One of each kind that a player may send: a frame, a run and a game event. None of them may
    // reach the others.
    watcher.Say(Bytes{0, 2, 0, 0});
    watcher.Say(Run(5000));
    watcher.Say(GameEvent("e", "DEATH"));
    EXPECT_TRUE(player.frames.empty());
    EXPECT_EQ(player.Count("RUN") + player.Count("GAME_EVENT"), 0);

    const Bytes details{uint8_t(SocketBinaryMessageType::SNAPSHOT_DETAILS), 1, 5, 6};
    // Goes to the watcher and not to the rival. Ordinary frames go to both, as
    // FramesAreSignedAndPassedOn shows for players.
    player.Say(details);
    EXPECT_EQ(watcher.frames, std::vector<Bytes>{details});
    EXPECT_TRUE(rival.frames.empty()) << "who runs has no use for them";
}

TEST_F(MatchTest, TeamsAreRankedByWhoFinishesAndHowFast) {
    Make<TeamRaceGameParams>(
        4, QueueType::NONE, [](TeamRaceGameParams& params) { params.durationSeconds = 60; });
    for (int n = 1; n <= 4; ++n) Connect(n);
    Pass(0);
    Pass(50);
    const TeamRace& race = dynamic_cast<TeamRaceMatch&>(*match).GetRace();
    auto positions = [&] { return std::pair(race.teams[0].position, race.teams[1].position); };
    // With no time at all neither team has a place. From the first run on both have one.
    EXPECT_EQ(positions(), std::pair(-1, -1));
    connections[0]->Say(Run(30000));  // players 1 and 3 are team 1
    EXPECT_EQ(positions(), std::pair(0, 1));
    // Team 2 is now complete, with an average of 40000. Team 1 has the faster single run of 30000,
    // but one member without a time, and that weighs more.
    connections[1]->Say(Run(40000));
    connections[3]->Say(Run(40000));
    EXPECT_EQ(positions(), std::pair(1, 0)) << "fewest without a time come first";
    // Both are complete: 30000 and 49000 make an average of 39500, which is below 40000. The run
    // also has to be shorter than the 50 seconds that have passed.
    connections[2]->Say(Run(49000));
    EXPECT_EQ(positions(), std::pair(0, 1)) << "then the lowest average";
}

TEST_F(MatchTest, TeamSurvivesWhileSomebodyLives) {
    auto begin = [&] {
        connections.clear();
        Make<TeamSurvivalRaceGameParams>(2);
        Connect(1);
        Connect(2);
        Pass(0);
        Pass(60);
    };
    // Casts anew at each call, as begin() replaces the match.
    auto state = [&] { return dynamic_cast<TeamSurvivalMatch&>(*match).GetRace().state; };
    begin();
    // Player 1 dies and is brought back, then player 2 dies. One is alive at each moment, so the
    // team goes on until player 1 dies again.
    connections[0]->Say(GameEvent("1", "DEATH"));
    connections[1]->Say(GameEvent("2", "REVIVE", {{"targetPlayerId", 1}}));
    connections[1]->Say(GameEvent("3", "DEATH"));
    EXPECT_EQ(state(), TeamSurvivalRaceState::RUNNING);
    connections[0]->Say(GameEvent("4", "DAMAGE", {{"entityId", 3}, {"amount", 2.0f}}));
    connections[0]->Say(GameEvent("5", "DEATH"));
    EXPECT_EQ(state(), TeamSurvivalRaceState::ELIMINATED);
    // Has to be read before the next begin(), which destroys the record that it refers to.
    const auto& players = dynamic_cast<TeamSurvivalMatch&>(*match).GetRace().players;
    EXPECT_EQ(players[0].deaths, 2);
    EXPECT_EQ(players[0].damage, 2);
    EXPECT_EQ(players[1].revives, 1);

    begin();
    connections[0]->Say(GameEvent("1", "FINISH", {{"time", 40000}}));
    EXPECT_EQ(state(), TeamSurvivalRaceState::RUNNING);
    // The team ends when the last one is in, and its time is the greater of the two, 50000 and not
    // 40000.
    connections[1]->Say(GameEvent("2", "FINISH", {{"time", 50000}}));
    EXPECT_EQ(state(), TeamSurvivalRaceState::ENDED);
    EXPECT_EQ(dynamic_cast<TeamSurvivalMatch&>(*match).GetRace().time, 50000) << "that of the last one";

    begin();
    connections[0]->Say(GameEvent("1", "FINISH", {{"time", 40000}}));
    connections[1]->Close(1006);
    Pass(1);
    EXPECT_EQ(state(), TeamSurvivalRaceState::RUNNING) << "a cut connection may come back";
    // The cut was no reason to end, but leaving on purpose is. It takes a new connection, because
    // nothing can be said over the closed one.
    Connect(2).Say(Json::Record({{"type", "LEAVE"}}));
    Pass(0);
    EXPECT_EQ(state(), TeamSurvivalRaceState::ENDED) << "nobody waits for those who have left";

    begin();
    // Faster than the 50000 and 40000 of the matches above, which were run on the same level with
    // the same server. Otherwise it could be no best time.
    connections[0]->Say(GameEvent("1", "FINISH", {{"time", 39000}}));
    connections[0]->Say(Json::Record({{"type", "LEAVE"}}));
    // The death comes at 150 seconds, long after the finish at 60. The team's time stays that of
    // the finish, and so does what it is measured against.
    Pass(90);
    connections[1]->Say(GameEvent("2", "DEATH"));
    EXPECT_EQ(state(), TeamSurvivalRaceState::ENDED) << "whoever finishes wins for the team, and may go";
    EXPECT_EQ(dynamic_cast<TeamSurvivalMatch&>(*match).GetRace().time, 39000);
    EXPECT_TRUE(dynamic_cast<TeamSurvivalMatch&>(*match).GetRace().bestTime)
        << "however long others held out";
}

TEST_F(MatchTest, WhoeverFinishesAnEventRaceIsRewardedAndMayGo) {
    server.store.Commit([&] {
        // Rewards go into these records, so they must exist before the match ends.
        for (const char* id : {"u1", "u2", "u3", "u4", "u5"}) server.store.Make<UserInventory>(id);
    });
    Make<TeamSurvivalRaceGameParams>(5, QueueType::SPACE);
    for (int n = 1; n <= 5; ++n) Connect(n);
    Pass(5);  // players are being shown
    Pass(60);
    // Both use the id "finish", and player 5 does so later. Repeats are told apart by sender, so
    // one player's event doesn't hide that of another.
    for (size_t n : {0, 1}) connections[n]->Say(GameEvent("finish", "FINISH", {{"time", 40000}}));
    match->Disqualify(*match->FindUser("u2"));
    // Player 1 has finished and loses nothing by going. Player 3 has not, and gets nothing. Player
    // 4 dies but stays, which is enough to be rewarded.
    for (size_t n : {0, 2}) connections[n]->Say(Json::Record({{"type", "LEAVE"}}));
    // Takes away the member with his token, but not the player in the race's record, where the
    // result is written when the last one is in.
    match->Expel(*match->FindUser("u1"));  // has joined another race
    connections[3]->Say(GameEvent("death", "DEATH"));
    connections[4]->Say(GameEvent("finish", "FINISH", {{"time", 50000}}));
    std::string rewarded;
    for (const TeamSurvivalRacePlayer& player : dynamic_cast<TeamSurvivalMatch&>(*match).GetRace().players) {
        if (player.result && !player.result->rewards.empty()) rewarded += player.id + " ";
    }
    EXPECT_EQ(rewarded, "u1 u4 u5 ") << "u2 is banned, u3 has left the others alone";
}

TEST_F(MatchTest, TheSecretPortalLeadsToASkin) {
    auto begin = [&](int players, const char* levelId) {
        connections.clear();
        Make<TeamSurvivalRaceGameParams>(
            players, QueueType::NONE, [=](TeamSurvivalRaceGameParams& params) { params.levelId = levelId; });
        for (int n = 1; n <= players; ++n) Connect(n);
        Pass(0);
        Pass(60);
    };
    auto levelAfter = [&](const char* levelId) {
        // Said by player 1 for everybody. The match answers by its level: the new one if the
        // portal is there, else the one that it had.
        connections[0]->Say(GameEvent(levelId, "CHANGE_LEVEL", {{"levelId", levelId}, {"levelVersion", 1}}));
        return match->GetLevel().first;
    };
    // Nobody takes the others along to where no portal leads.
    server.clock.offset = DateTime::Of(2040, 2, 10) - DateTime::Now();
    // Each of these tries breaks one condition and keeps the others: two players where three are
    // enough, a level without the portal, and then the right level with the wrong target.
    begin(2, "moon_shot");
    EXPECT_EQ(levelAfter("double_orbit"), "moon_shot") << "they are too few";
    begin(3, "made_by_somebody");
    EXPECT_EQ(levelAfter("double_orbit"), "made_by_somebody") << "there is no portal";
    begin(3, "moon_shot");
    EXPECT_EQ(levelAfter("first_jump"), "moon_shot");
    EXPECT_EQ(levelAfter("double_orbit"), "double_orbit");
    // Clients drop their line while they load the next level. Everybody has left at this moment,
    // and still the match has to wait for them.
    for (const auto& connection : connections) connection->Say(Json::Record({{"type", "LEAVE"}}));
    Pass(1);
    EXPECT_FALSE(match->IsOver()) << "they go through the portal";
    for (size_t n : {0, 1, 2}) {
        Connect(int(n) + 1);
        // Puts the new connection at the player's own index, because the loop below speaks through
        // connections[n]. The closed ones would say nothing.
        connections[n] = connections.back();
    }

    server.store.Commit([&] {
        for (const char* id : {"u1", "u2", "u3"}) server.store.Make<UserInventory>(id);
        // The third already owns the skin, so he is the one who gets no result, while the others
        // find it among their rewards.
        server.store.Edit<UserInventory>("u3").skins = {"vortex"};
    });
    Pass(60);
    for (size_t n : {0, 1, 2}) connections[n]->Say(GameEvent("finish", "FINISH", {{"time", 50000}}));
    const Json& players = RaceOf(*connections[0], "TEAM_SURVIVAL_RACE_UPDATE")["players"];
    EXPECT_EQ(
        players.GetElements()[1]["result"]["rewards"].GetElements()[0]["items"].GetElements()[0]["subType"],
        Json("vortex"));
    EXPECT_EQ(players.GetElements()[2]["result"], Json(nullptr)) << "who has it gets nothing for it";

    // begin() lets 60 seconds pass, so the first match starts on the 14th and the portal is used
    // at 0:00:30 on the 15th. What counts is when the match began: the second begins on the 15th
    // and finds it closed.
    server.clock.offset = DateTime::Of(2040, 2, 14, 23, 59, 30) - DateTime::Now();
    begin(3, "moon_shot");
    EXPECT_EQ(levelAfter("double_orbit"), "double_orbit") << "the week has ended while they ran";
    begin(3, "moon_shot");
    EXPECT_EQ(levelAfter("double_orbit"), "moon_shot") << "the week is over";
}

TEST_F(MatchTest, RoundsGivePointsByPlace) {
    Make<RoundsRaceGameParams>(3, QueueType::NONE, [](RoundsRaceGameParams& params) {
        params.roundCount = 2;
        params.maxRoundDurationSeconds = 30;
    });
    for (int n = 1; n <= 3; ++n) Connect(n);
    const RoundsRace& race = dynamic_cast<RoundsMatch&>(*match).GetRace();
    Pass(0);
    // From no queue, so the start begins with the first look. The round itself runs from 10
    // seconds later.
    EXPECT_EQ(race.state, RoundsRaceState::ROUND_STARTING);
    Pass(10);
    ASSERT_EQ(race.state, RoundsRaceState::ROUND);
    Pass(20);
    auto run = [](int round, int64_t time) {
        return Json::Record({{"type", "RUN"}, {"round", round}, {"time", time}});
    };
    connections[1]->Say(run(0, 15000));
    connections[0]->Say(run(0, 18000));
    // Names round 1 while round 0 runs. It must neither give this player a time nor be kept for
    // later.
    connections[2]->Say(run(1, 9000));  // of no round that runs
    EXPECT_EQ(race.state, RoundsRaceState::ROUND);
    // His run is over without a time. With the two others finished, nobody is left who could still
    // better anything, so the round ends after 20 of its 30 seconds.
    connections[2]->Say(GameEvent("1", "DEATH"));
    // He has a time for this round, so unlike somebody who is still running he isn't waited for.
    connections[1]->Close(1006);  // the winner, for a moment
    Pass(0);
    ASSERT_EQ(race.state, RoundsRaceState::ROUND_END) << "everybody has ended";
    auto points = [&](int player) { return race.GetPlayerWithId(player)->points; };
    // Three players: the first gets 2 points, the second 1, and who has no time gets 0. The list
    // holds one number for each round that is over.
    EXPECT_EQ(points(1), std::vector{1});
    EXPECT_EQ(points(2), std::vector{2});
    EXPECT_EQ(points(3), std::vector{0});
    EXPECT_EQ(race.GetTeamWithId(2)->position, 0);
    Pass(race.roundEndDurationSeconds);
    EXPECT_EQ(race.round, 1);
    // Places belong to one round and are cleared when the next one begins. The points stay.
    EXPECT_EQ(race.GetPlayerWithId(1)->position, -1);
    Pass(3);
    // The 30 seconds of the round and the 2 for late runs. Nobody has a time, so player 2 gets 0
    // as his second entry.
    Pass(32);
    EXPECT_EQ(race.state, RoundsRaceState::ROUND_END) << "nobody finished in time";
    EXPECT_EQ(points(2), (std::vector{2, 0}));
    Pass(race.roundEndDurationSeconds);
    EXPECT_EQ(race.state, RoundsRaceState::ENDED);
}

TEST_F(MatchTest, PracticeTakesInWhoComesLater) {
    Make<PracticeGameParams>(1);
    RecordingConnection& first = Connect(1);
    auto& practice = dynamic_cast<PracticeMatch&>(*match);
    MatchMember member;
    member.player.playerId = 2;
    member.player.id = "u2";
    member.token = "t2";
    // Joins a match that is already running and isn't part of the setup. The player who is there
    // gets the longer list without asking.
    practice.Add(member);
    RecordingConnection& second = Connect(2);
    const Json& record = (*first.FindLast("PRACTICE_UPDATE"))["practice"];
    EXPECT_EQ(record["players"].GetElements().size(), 2u);
    Pass(60);
    second.Say(Run(20000));
    EXPECT_EQ(practice.GetPractice().players[1].position, 0);
    EXPECT_EQ(practice.GetPractice().players[0].position, -1);

    match->Expel(*match->FindUser("u2"));  // leaves the lobby, and comes back
    // A new token for the same user. Add finds him in the record and doesn't list him twice, and
    // the old token is dead.
    member.token = "t3";
    practice.Add(member);
    EXPECT_FALSE(match->FindToken("t2"));
    // The 3 is the number of the token "t3". It is still the user "u2", at index 1 of the players.
    RecordingConnection& again = Connect(3);
    again.Say(Run(19000));
    ASSERT_EQ(practice.GetPractice().players.size(), 2u);
    EXPECT_EQ(practice.GetPractice().players[1].time, 19000);
    first.Close(1000);
    again.Close(1000);
    // Without anybody connected a practice is kept for a minute: at 59 seconds it is there, at 61
    // it is gone.
    Pass(59);
    EXPECT_FALSE(match->IsGone());
    Pass(2);
    EXPECT_TRUE(match->IsGone());
}

// --- Cups -------------------------------------------------------------------------------------------------

class CupTest : public MatchTest {
protected:
    // The durations are in seconds, and the tests are built on them: Pass(102) ends the
    // qualification, as 200 + 102 is 300 and 2 for late runs. Pass(20) ends a pause, and Pass(60)
    // with Pass(32) a round of 90.
    void Begin(int players, int divisionSize = 20) {
        CupEvent event;
        event.id = "cup";
        event.type = EventType::CUP;
        event.startDate = server.clock.Now();
        event.endDate = event.startDate + TimeSpan::FromHours(1);
        event.levelId = "made_by_somebody";
        event.levelAuthorId = "author";
        event.qualificationDuration = 300;
        event.qualificationEndDuration = event.roundEndDuration = 20;
        event.roundDuration = 90;
        event.divisionSize = divisionSize;
        event.maxPlayers = 22;
        // How many go depends on how many are left in a division: 21 lose three in a round, 3 lose
        // one. The two lists belong together by index.
        event.eliminationSteps = {10, 5, 0};
        event.eliminationAmounts = {3, 2, 1};
        auto made = std::make_unique<CupMatch>(server, event);
        // match owns the cup. This pointer saves the casts and is good until the next match is
        // made.
        cup = made.get();
        match = std::move(made);
        for (int n = 1; n <= players; ++n) Enter("u" + std::to_string(n));
        Pass(200);
    }
    RecordingConnection& Enter(const std::string& userId) {
        Player player;
        player.id = userId;
        // The token is numbered before Enter adds the member, so afterwards the number of members
        // is the number of the newest token, and Connect finds it.
        server.store.Commit(
            [&] { cup->Enter(player, "t" + std::to_string(match->GetMembers().size() + 1)); });
        return Connect(int(match->GetMembers().size()));
    }
    // The cup as this player is shown it: his own time, place and division stand in it. It is a
    // copy, so later changes need another call.
    Cup See(int player) { return cup->GetCup(*match->FindToken("t" + std::to_string(player))); }
    // Chooses the message by the state that the player sees, so tests call it for the
    // qualification and for rounds alike. It speaks through connections[player - 1], which must be
    // that player's living connection.
    void Race(int player, int64_t time) {
        const Cup own = See(player);
        Json run = Json::Record({{"type", "CUP_QUALIFICATION_RUN"}, {"time", time}});
        if (own.state == CupState::ROUND)
            run = Json::Record({{"type", "CUP_ROUND_RUN"}, {"round", own.round}, {"time", time}});
        connections[size_t(player - 1)]->Say(run);
    }

    CupMatch* cup = nullptr;
};

TEST_F(CupTest, TwoPlayersNeedOneRound) {
    Begin(3);
    Race(1, 30000);
    Race(2, 25000);
    // 30000 against 25000: second, and places begin with 0.
    EXPECT_EQ(See(1).position, 1);
    Pass(102);
    ASSERT_EQ(See(1).state, CupState::QUALIFICATION_END);
    EXPECT_EQ(See(1).round, -1);
    EXPECT_TRUE(See(1).IsPlaying());
    EXPECT_TRUE(See(3).eliminated) << "without a time";
    EXPECT_EQ(See(1).playerCount, 2);
    Pass(20);
    ASSERT_EQ(See(1).state, CupState::ROUND);
    // Times of the qualification don't count in the round, everybody starts it without one.
    EXPECT_EQ(See(1).time, 0);
    EXPECT_EQ(See(1).topPlayers.size(), 2u) << "a few are known before they have a time";
    Pass(60);
    Race(1, 20000);
    // Player 2 has no time and goes. One of two is left, so this round was the last, and the
    // winners are listed from the first place to the last.
    Pass(32);
    const Cup end = See(1);
    EXPECT_EQ(end.state, CupState::ROUND_END);
    EXPECT_EQ(end.playerCount, 1);
    EXPECT_TRUE(end.lastRound);
    ASSERT_EQ(end.divisionWinners.size(), 2u);
    EXPECT_EQ(end.divisionWinners[0].id, "u1");
    ASSERT_TRUE(end.winners.Find(0));
    EXPECT_EQ(end.GetWinnerWithId(1, 0)->position, 0);
    Pass(20);
    EXPECT_EQ(See(1).state, CupState::ENDED);
}

TEST_F(CupTest, AServerThatIsKilledForgetsNoQualification) {
    Begin(3);
    Race(1, 30000);
    Race(2, 25000);
    connections.clear();
    // The same server and event id, but a new CupMatch that has only the store to go by. It
    // destroys the first one in the middle of the qualification. Clearing the connections makes
    // index 0 player 1 again.
    Begin(2);
    EXPECT_EQ(See(1).time, 30000);
    EXPECT_EQ(See(1).position, 1);
    Pass(102);
    EXPECT_EQ(See(2).playerCount, 2) << "both have qualified";
}

TEST_F(CupTest, ACutConnectionPutsNobodyOut) {
    Begin(3);
    for (int n : {1, 2, 3}) Race(n, 30000 + n);
    Pass(102);
    Pass(20);
    Pass(60);
    for (int n : {1, 2, 3}) Race(n, 20000 + n);
    Pass(29);
    connections[1]->Close(1006);
    // 92 seconds would end the round. Player 2 was cut off 3 seconds ago, so it is held open, and
    // ends with the first look after he is back.
    Pass(3);
    EXPECT_EQ(See(1).state, CupState::ROUND) << "another run may be on its way";
    Connect(2);
    Pass(4);
    EXPECT_EQ(See(1).state, CupState::ROUND_END);
    // The slowest of the three has 20003. Player 2 keeps his place with 20002, though he was away
    // for a moment.
    EXPECT_TRUE(See(3).eliminated);
    EXPECT_FALSE(See(2).eliminated);
}

TEST_F(CupTest, WhoeverQualifiesAloneHasWon) {
    Begin(2);
    Race(1, 30000);
    for (const auto& connection : connections) connection->Close(1006);
    // Nobody is connected, but the qualification is still open. A cup must not be cleared away
    // like an empty practice.
    Pass(65);
    EXPECT_FALSE(match->IsGone()) << "the others may still come";
    Connect(1);
    // 65 + 37 are the 102 that end the qualification. Only one has a time, so the cup goes
    // straight to ENDED, without a pause and a round.
    Pass(37);
    EXPECT_EQ(See(1).state, CupState::ENDED) << "no round is to come";
    ASSERT_EQ(See(1).divisionWinners.size(), 1u);
    EXPECT_EQ(See(1).divisionWinners[0].id, "u1");
}

TEST_F(CupTest, DivisionsLoseTheirSlowest) {
    // One more than a division holds. A second one would consist of a single player, so all 21
    // stay together.
    Begin(21);
    for (int n = 1; n <= 21; ++n) Race(n, 30000 + n);
    Pass(102);
    EXPECT_EQ(See(1).divisionCount, 1) << "nobody plays alone";
    EXPECT_EQ(See(1).playerCount, 21);
    Pass(20);
    Pass(60);
    // The other way round than before: now 20 is the fastest with 29980 and 1 the slowest with
    // 29999, and 21 doesn't run. The three who go are 21, 1 and 2, which leaves 18.
    for (int n = 1; n <= 20; ++n) Race(n, 30000 - n);
    connections[19]->Close(1006);  // the fastest has no connection any more
    connections[0]->Close(1006);
    // Longer than the wait for cut connections, so the two who are gone don't hold up the round.
    Pass(32);
    EXPECT_FALSE(See(20).eliminated) << "the best one never goes";
    EXPECT_TRUE(See(21).eliminated) << "he had no time";
    EXPECT_TRUE(See(2).eliminated);
    EXPECT_FALSE(See(3).eliminated);
    EXPECT_EQ(See(3).playerCount, 18);

    connections[20]->Close(1006);
    RecordingConnection& watcher = Connect(21);
    Pass(20);
    EXPECT_FALSE(See(21).spectating) << "a cut connection that is back is no wish to watch";
    // Player 0 is nobody in particular: the answer is the list of the 18 who can be watched.
    // Asking for one of them by number comes next.
    watcher.Say(Json::Record({{"type", "CUP_SPECTATE"}, {"division", 0}, {"playerId", 0}}));
    EXPECT_TRUE(See(21).spectating);
    EXPECT_EQ(See(21).spectateList.size(), 18u);
    watcher.Say(Json::Record({{"type", "CUP_SPECTATE"}, {"division", 0}, {"playerId", 5}}));
    EXPECT_EQ(See(21).spectatedPlayer->playerId, 5);
    // Forgets what came before, so that the count below is about these two frames alone.
    watcher.frames.clear();
    connections[4]->Say(Bytes{2, 0, 0, 9});
    connections[5]->Say(Bytes{2, 0, 0, 9});
    ASSERT_EQ(watcher.frames.size(), 1u) << "only the one that he watches";
    // The second byte is again filled in by the server, here with the number of the player who is
    // watched.
    EXPECT_EQ(watcher.frames[0], (Bytes{2, 5, 0, 9}));
}

TEST_F(CupTest, WhoeverIsBannedWinsNeitherRoundNorCup) {
    Begin(4);
    for (int n = 1; n <= 4; ++n) Race(n, 30000 + n);
    match->Disqualify(*match->FindUser("u1"));
    EXPECT_EQ(See(2).position, 0);
    Player pardoned;
    pardoned.id = "u1";
    // Entering again with the same token lifts the ban. He has a new connection then, and it is
    // put at index 0, where Race looks for him.
    cup->Enter(pardoned, "t1");
    Connect(1);
    connections[0] = connections.back();
    EXPECT_FALSE(See(1).eliminated) << "the ban was lifted";
    Race(1, 30001);
    Pass(102);
    Pass(20);
    Pass(60);
    Race(1, 20000);
    // This time the ban falls into a round in which one has to go. It takes that place, so of four
    // players three are left and nobody else is put out.
    match->Disqualify(*match->FindUser("u1"));
    Pass(32);
    EXPECT_EQ(See(2).playerCount, 3) << "nobody else has to go";
    EXPECT_EQ(See(2).position, 0) << "though nobody had a time";
    // Two more rounds, each a pause and 92 seconds. Nobody runs, so one of the three goes each
    // time, and the order is that of the qualification: 30002, 30003, 30004.
    for (int n = 0; n < 2; ++n) {
        Pass(20);
        Pass(92);
    }
    std::vector<std::string> winners;
    for (const CupPlayer& winner : See(2).divisionWinners) winners.push_back(winner.id);
    EXPECT_EQ(winners, (std::vector<std::string>{"u2", "u3", "u4"}));
}

// Else the one who stays would have to go, and the cup would be won by somebody who isn't there.
TEST_F(CupTest, WhoHasLeftWithoutATimeIsBehindThoseWhoStay) {
    Begin(3);
    for (int n : {1, 2, 3}) Race(n, 30000 + n);
    Pass(102);
    Pass(20);
    Pass(60);
    // By the qualification he is the first of the three. If that decided alone, player 3 would go
    // although he is still here.
    connections[0]->Say(Json::Record({{"type", "LEAVE"}}));
    connections[0]->Close(1000);
    Pass(32);
    ASSERT_EQ(See(2).state, CupState::ROUND_END);
    EXPECT_TRUE(See(1).eliminated);
    EXPECT_FALSE(See(2).eliminated);
    EXPECT_FALSE(See(3).eliminated) << "one goes in this round, and has gone";
    Pass(20);
    Pass(60);
    Race(3, 20000);
    Pass(32);
    std::vector<std::string> winners;
    for (const CupPlayer& winner : See(2).divisionWinners) winners.push_back(winner.id);
    // Player 1 went first and comes last, in spite of the best qualification. Between the other
    // two the run of the second round decides.
    EXPECT_EQ(winners, (std::vector<std::string>{"u3", "u2", "u1"}));
}

TEST_F(CupTest, WhoHasLeftWithoutATimeMakesRoom) {
    // As many as maxPlayers allows, so the next one gets in only if a place is given up.
    Begin(22);
    Race(1, 30000);
    const auto isFull = [&](const char* userId) {
        return Enter(userId).FindLast("CUP_MAX_PLAYERS_REACHED") != nullptr;
    };
    // Leaving gives up a place only without a time. The first player has one, so his stays taken,
    // and he can come back at the end of the test.
    connections[0]->Say(Json::Record({{"type", "LEAVE"}}));
    EXPECT_TRUE(isFull("late")) << "the first one has a time";
    connections[1]->Say(Json::Record({{"type", "LEAVE"}}));
    EXPECT_FALSE(isFull("later"));
    // His place has gone to "later", so now he is the one who is refused, though his token is
    // still known.
    EXPECT_TRUE(Connect(2).FindLast("CUP_MAX_PLAYERS_REACHED"));
    EXPECT_FALSE(Connect(1).FindLast("CUP_MAX_PLAYERS_REACHED"));
}

TEST_F(CupTest, WhoeverHasWonWatchesTheOthers) {
    // Nine players in divisions of three, filled in the order of the qualification: players 4, 5
    // and 6 are the second one, with index 1.
    Begin(9, 3);
    for (int n = 1; n <= 9; ++n) Race(n, 30000 + n);
    Pass(102);
    Pass(20);
    Pass(60);
    for (int n = 1; n <= 9; ++n) Race(n, 30000 + n);
    connections[4]->Close(1006);  // so that the second division ends before the others
    // Player 5 has been away too long and player 6 was the slowest, so of the second division only
    // player 4 is left. The others have two each and go on.
    Pass(50);
    ASSERT_EQ(See(4).divisionWinners.size(), 3u);
    EXPECT_EQ(See(4).position, 0);
    auto watch = [&](int division) {
        connections[3]->Say(
            Json::Record({{"type", "CUP_SPECTATE"}, {"division", division}, {"playerId", 0}}));
        return See(4).division;
    };
    // The same request gives 0, 2 and 0 in turn. Division 1 has ended and can't be watched, so the
    // answer depends on where the watcher is at the moment.
    EXPECT_EQ(watch(1), 0);
    EXPECT_TRUE(See(4).spectating);
    EXPECT_EQ(See(4).position, -1) << "theirs is a place in the other division";
    EXPECT_EQ(watch(1), 2) << "on, past the division that is over";
    EXPECT_EQ(watch(1), 0) << "and back";
}

TEST_F(CupTest, AuthorWatchesAfterTheQualification) {
    Begin(2);
    RecordingConnection& author = Enter("author");
    // He is told why and then cut off, but his token stays good. After the qualification it lets
    // him in, as a watcher who isn't counted among the players.
    EXPECT_TRUE(author.FindLast("AUTHOR_CANNOT_PARTICIPATE"));
    EXPECT_TRUE(author.isClosed);
    Race(1, 30000);
    Race(2, 30000);
    Pass(102);
    Connect(3);
    EXPECT_TRUE(See(3).spectating);
    EXPECT_EQ(See(3).playerCount, 2);
}

// --- On a full disk ---------------------------------------------------------------------------------------

class FullDiskTest : TemporaryFolders, public PlayersFixture {
protected:
    // TemporaryFolders is the first base and so is built first. Folders::Data() therefore already
    // lies in the temporary place when the server gets its folder.
    FullDiskTest() : PlayersFixture({.folder = Folders::Data()}) {}

    void Pass(int seconds) {
        // One second at a time, so that the server can try again and again while the disk is full,
        // as it would in real time.
        for (int n = 0; n < seconds; ++n) Wait(TimeSpan::FromSeconds(1));
    }
    RecordingConnection& Connect(const std::string& token) {
        const auto connection = std::make_shared<RecordingConnection>();
        // Goes through the server and not to a match directly: the token alone has to lead to the
        // right one.
        server.matches->Connect(connection, token);
        return *connections.emplace_back(connection);
    }

    std::vector<std::shared_ptr<RecordingConnection>> connections;
};

TEST_F(FullDiskTest, AResultWaitsForRoomAndIsStoredOnce) {
    auto params = std::make_shared<RaceGameParams>();
    params->levelId = "night_walk";
    params->levelVersion = 1;
    params->durationSeconds = 60;
    MatchSetup setup{.id = "race", .params = params, .queueType = QueueType::MAIN};
    for (const char* id : {"ann", "bob"}) {
        AddPlayer(id);
        MatchMember& member = setup.members.emplace_back();
        member.player.playerId = int(setup.members.size());
        member.player.id = member.token = id;
    }
    // The rooms name the race in the same commit that starts it. The test watches that entry
    // later: it may go only together with the stored result.
    server.store.Commit([&] {
        for (const char* id : {"ann", "bob"}) server.store.Edit<UserRoom>(id).raceId = "race";
        server.matches->Start(setup);
    });
    RecordingConnection& ann = Connect("ann");
    Connect("bob");
    Pass(50);
    ann.Say(Json::Record({{"type", "RUN"}, {"runId", "run"}, {"time", 40000}, {"lapTimes", Json::List()}}));
    {
        int errors = 0;
        // The listener refers to a variable of this block, so it is taken away again before the
        // block ends.
        Log::SetListener([&](LogLevel level, std::string_view) {
            if (level == LogLevel::ERROR) ++errors;
        });
        // No file may be written beyond 4096 bytes, which makes the store fail as on a full disk.
        // The limit is lifted at the end of the block, when this object is destroyed.
        const ResourceLimit full(RLIMIT_FSIZE, 4096);
        // Far past the end of a race of 60 seconds. The match has to keep its result and its state
        // until both can be stored.
        Pass(90);
        Log::SetListener({});
        EXPECT_EQ(RaceOf(ann)["state"].ToText(), "RUNNING") << "nobody is told what may be lost";
        EXPECT_EQ(Get<UserRoom>("ann").raceId, "race");
        EXPECT_LE(errors, 4) << "the log may lie on the same disk";
    }
    // The first pass sees the result stored, the second that it isn't stored again. Ann began
    // without trophies, so her total must equal the change both times.
    for (int n = 0; n < 2; ++n) {
        Pass(10);
        const Json& race = RaceOf(ann);
        ASSERT_EQ(race["state"].ToText(), "ENDED");
        const Json& result = race["players"].GetElements()[0]["result"];
        EXPECT_GT(result["trophyChange"].ToInt32(), 0);
        EXPECT_EQ(Get<User>("ann").trophies, result["trophyChange"].ToInt32());
        EXPECT_EQ(Get<UserRoom>("ann").raceId, "");
    }
}

TEST_F(FullDiskTest, ACupThrowsNobodyOutTwice) {
    CupEvent event;
    event.id = "cup";
    event.startDate = server.clock.Now();
    event.levelId = "night_walk";
    event.levelVersion = 1;
    event.qualificationDuration = event.roundDuration = 60;
    event.qualificationEndDuration = event.roundEndDuration = 20;
    // Five players in divisions of two make one of two and one of three, as nobody plays alone. So
    // in the same round one division ends and the other goes on.
    event.divisionSize = 2;
    event.maxPlayers = 5;
    event.eliminationSteps = {0};
    event.eliminationAmounts = {1};
    server.store.Commit([&] { server.matches->StartCup(event); });
    for (const char* id : {"a", "b", "c", "d", "e"}) {
        AddPlayer(id);
        Player player;
        player.id = id;
        std::string token;
        server.store.Commit([&] { token = server.matches->EnterCup("cup", player); });
        Connect(token);
    }
    const auto race = [&](const char* type) {
        // Each connection gets one millisecond more than the one before, so the order of entering
        // is the order of the places, and "a" is the fastest.
        int64_t time = 30000;
        for (const auto& connection : connections)
            connection->Say(Json::Record({{"type", type}, {"round", 0}, {"time", ++time}}));
    };
    const auto cupOf = [&](size_t player) { return (*connections[player]->FindLast("CUP_UPDATE"))["cup"]; };
    Pass(50);
    race("CUP_QUALIFICATION_RUN");
    Pass(14);
    ASSERT_EQ(cupOf(0)["state"].ToText(), "QUALIFICATION_END");
    // The pause of 20 seconds and most of the round, with enough time passed for runs of 30
    // seconds.
    Pass(70);
    race("CUP_ROUND_RUN");
    {
        const ResourceLimit full(RLIMIT_FSIZE, 4096);
        // The round is over by the clock, but its outcome can't be stored, and the players still
        // see ROUND. Each try must begin from the same players and not from what the last one
        // left.
        Pass(60);
        EXPECT_EQ(cupOf(0)["state"].ToText(), "ROUND");
    }
    Pass(6);
    EXPECT_EQ(cupOf(0)["divisionWinners"].GetElements().size(), 2u);
    // Three less one. If each failed try had put somebody out, fewer would be left. The single
    // badge of "a" shows the same for what winners get.
    EXPECT_EQ(cupOf(2)["playerCount"].ToInt32(), 2) << "of the three in the other division";
    EXPECT_EQ(Get<User>("a").badges.size(), 1u);
}

}
