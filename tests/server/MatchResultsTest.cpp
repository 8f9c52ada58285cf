// What races bring: the server and the client, which repeats it, must come to the same.
#include <array>

#include "src/server/economy/Rewards.h"
#include "src/server/events/Events.h"
#include "src/server/events/Rankings.h"
#include "src/server/match/MatchResults.h"
#include "src/server/match/RecordedRun.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/replay/CharacterEntitySerializer.h"
#include "src/shared/replay/GameStateWriter.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "src/shared/replay/Replay.h"
#include "tests/server/PlayersFixture.h"

namespace Brastel {

namespace {

// Run builds a race, hands it to StoreRace and gives it back with the results that StoreRace has
// written into it. Users stay in the store between calls, so a later race in a test starts from
// what the earlier ones left.
class MatchResults : public PlayersFixture {
protected:
    // Places from the first to the last; -1 for who has no time.
    Race Run(
        QueueType queue, const std::vector<std::pair<std::string, int>>& places, int bots = 0,
        const std::vector<std::string>& missing = {}, const std::vector<std::string>& left = {}) {
        // Counts on through the whole process, so no two races share an id, not even those of
        // different tests.
        static int number = 0;
        Race race{
            .id = "race" + std::to_string(++number),
            .levelId = "night_walk",
            .levelVersion = 1,
            .queueType = queue,
            .unreadyPlayerIds = missing};
        for (const auto& [id, position] : places) {
            RacePlayer& player = race.players.emplace_back();
            player.id = id;
            // Read after emplace_back, so the ids begin with 1, while the index in players begins
            // with 0.
            player.playerId = int(race.players.size());
            player.position = position;
            player.disconnected = Contains(left, id);
            // Taken from the store at the time of the call: a second race of the same user begins
            // with the trophies that the first one left.
            player.trophies = Get<User>(id).trophies;
        }
        // Bots follow the people in the list and go on with their numbers. They have no user id
        // and no time, so they show what is done with a player who has no account.
        for (int n = 0; n < bots; ++n) {
            RacePlayer& player = race.players.emplace_back();
            player.playerId = int(race.players.size());
            player.bot = true;
            player.position = -1;
        }
        StoreRace(server, race, {});
        return race;
    }
};

}

TEST_F(MatchResults, TrophiesTokensAndExperience) {
    // The numbers lie just below two steps: 190 trophies and 30 more pass 200, which brings the
    // reward "200_1", and 45 experience and 12 more make 57, enough for level 2.
    AddPlayer("ann", [](User& user, UserInventory& inventory) {
        user.trophies = user.maxTrophies = 190;
        user.xp = 45;
        inventory.tokenDoublers = 30;
    });
    AddPlayer("bob");
    // Copies from before the race. Run changes the stored records only, so the client's calls can
    // be repeated on these further down.
    User user = Get<User>("ann");
    UserInventory inventory = Get<UserInventory>("ann");
    const Race race = Run(QueueType::MAIN, {{"ann", 0}, {"bob", -1}}, 2);
    const RacePlayerResult& result = *race.players[0].result;
    EXPECT_EQ(result.trophyChange, 30);
    EXPECT_EQ(result.xpChange, 12);
    EXPECT_EQ(result.level, 2);
    EXPECT_EQ(result.tokenChange.tokensUsed, 22);
    EXPECT_EQ(result.tokenChange.levelUpBonus, 20);
    EXPECT_EQ(result.tokenChange.tokenDoublersUsed, 30);
    // 22 tokens for the race, 20 for the new level and 30 from the doublers make 72. The step may
    // already have taken some of them as its price, so the two are added up.
    EXPECT_EQ(result.userPass.tokens + result.userPass.step, 72) << "no step is that cheap";
    EXPECT_EQ(result.trophyRoadRewardsClaimed, std::vector<std::string>{"200_1"})
        << "a part of the game opens at once";
    ASSERT_EQ(result.rewards.size(), 1u);
    // Bob has no trophies to lose, so he gets a result with a change of 0. The bot at index 2 gets
    // no result at all.
    EXPECT_EQ(race.players[1].result->trophyChange, 0);
    EXPECT_FALSE(race.players[2].result);

    // The client gets the same by its own calls.
    ServerSession session(server);
    // Sent through text and back, as over a connection: a field that ToJson or FromJson forgets
    // would make the records below differ.
    const auto sent = FromJson<RacePlayerResult>(Json::Parse(ToJson(result).ToString()));
    user.ProcessRaceResult(0, sent);
    inventory.ProcessRaceResult(sent, session);
    // Whole records are compared, so a field that just one side changes is found, even if no line
    // above names it.
    EXPECT_EQ(ToJson(Get<User>("ann")), ToJson(user));
    EXPECT_EQ(ToJson(Get<UserInventory>("ann")), ToJson(inventory));
}

TEST_F(MatchResults, LossesHaveLimits) {
    AddPlayer("weak", [](User& user, UserInventory&) {
        user.trophies = 5;
        user.league = "gold_3";
    });
    AddPlayer("new", [](User& user, UserInventory&) {
        user.trophies = 2000;
        user.league = "gold_3";
    });
    AddPlayer("strong", [](User& user, UserInventory&) {
        user.trophies = 9000;
        user.league = "master_1";
    });
    // The change that is told is the one that was really made: from 5 trophies down to 0 it is -5,
    // and the total doesn't fall below zero.
    Race race = Run(QueueType::MAIN, {{"strong", 0}, {"weak", -1}});
    EXPECT_EQ(race.players[1].result->trophies, 0);
    EXPECT_EQ(race.players[1].result->trophyChange, -5);
    // 2000 trophies in gold_3 against 9000 in master_1 count as unfair, and then half the loss is
    // forgiven.
    race = Run(QueueType::MAIN, {{"strong", 0}, {"new", -1}});
    EXPECT_TRUE(race.players[1].result->unfairRace);
    EXPECT_EQ(race.players[1].result->trophyChange, -5) << "half of 10";
    // "new" is still among the players, but also among the unready ones. That is enough to leave
    // him without a result, while the winner keeps his.
    race = Run(QueueType::MAIN, {{"strong", 0}, {"new", -1}}, 0, {"new"});
    EXPECT_FALSE(race.players[1].result) << "who never came";
    EXPECT_TRUE(race.players[0].result);
    EXPECT_FALSE(Run(QueueType::MAIN, {{"new", 0}}).players[0].result) << "nobody else ran";
    EXPECT_FALSE(Run(QueueType::NONE, {{"new", 0}, {"weak", 1}}).players[0].result)
        << "races from lobbies pay nothing";
}

TEST_F(MatchResults, DuelsMoveRatingFromOneToTheOther) {
    AddPlayer("ann");
    AddPlayer("bob", [](User& user, UserInventory&) { user.competitive1v1Event.elo = 1200; });
    // Bob enters with -1 and comes out with 1, since StoreRace writes the place of the loser into
    // the race. The 31 points that one wins are those that the other loses: 1000 becomes 1031.
    const Race race = Run(QueueType::COMPETITIVE_1V1, {{"ann", 0}, {"bob", -1}});
    const auto& won = *race.players[0].competitive1v1EventResult;
    const auto& lost = *race.players[1].competitive1v1EventResult;
    EXPECT_EQ(won.eloChange, 31);
    EXPECT_EQ(lost.eloChange, -31);
    EXPECT_EQ(race.players[1].position, 1) << "the client would take -1 for a draw";
    EXPECT_EQ(Get<User>("ann").competitive1v1Event.elo, 1031);
    EXPECT_EQ(Get<User>("ann").competitive1v1Event.stats.positions[0], 1);
    EXPECT_EQ(Get<User>("bob").competitive1v1Event.stats.positions[1], 1);
    // Neither has a time here, so only who has left can decide. Each call is another stored duel
    // and moves the ratings, but Bob stays the higher one, which the draw below needs.
    const auto changeOfBob = [&](const std::vector<std::string>& left) {
        return Run(QueueType::COMPETITIVE_1V1, {{"ann", -1}, {"bob", -1}}, 0, {}, left)
            .players[1]
            .competitive1v1EventResult->eloChange;
    };
    EXPECT_GT(changeOfBob({"ann"}), 0) << "whoever leaves has lost, though neither has a time";
    EXPECT_LT(changeOfBob({"ann", "bob"}), 0) << "a draw with a weaker one";
    // Bob is listed first this time, so index 1 is Ann. She wins, yet her change is 0, because Bob
    // has no points to give.
    Change<User>("bob", [](User& user) { user.competitive1v1Event.elo = 0; });
    EXPECT_EQ(
        Run(QueueType::COMPETITIVE_1V1, {{"bob", 1}, {"ann", 0}})
            .players[1]
            .competitive1v1EventResult->eloChange,
        0)
        << "nobody wins what the other can't lose";
    // The other one is a bot, so there is no rating to move, and the result stays empty.
    EXPECT_FALSE(Run(QueueType::COMPETITIVE_1V1, {{"ann", 0}}, 1).players[0].competitive1v1EventResult);
}

TEST_F(MatchResults, TeamsKeepTheirOwnRating) {
    for (const char* id : {"a", "b", "c", "d"}) AddPlayer(id);
    RoundsRace race{.id = "rounds", .queueType = QueueType::COMPETITIVE_2V2};
    race.teams = {{.id = 1, .position = 0}, {.id = 2, .position = 1}};
    // Puts b before a into the first team on purpose. The rating is still found under "a.b", so
    // two players make the same team in whatever order they come.
    for (const auto& [team, id] :
         {std::pair(0, "b"), std::pair(0, "a"), std::pair(1, "c"), std::pair(1, "d")}) {
        race.teams[team].players.emplace_back().id = id;
    }
    StoreTeamDuel(server, race);
    // Both teams begin with 1000, so the winners go to 1024 and the losers to 976.
    EXPECT_EQ(race.teams[0].competitive2v2EventResult->eloChange, 24);
    EXPECT_EQ(race.teams[1].competitive2v2Elo, 976);
    EXPECT_EQ(Get<StoredTeam>("a.b").elo, 1024) << "whoever comes first";

    const auto getBest = [&] {
        std::string id;
        // The list is read inside Commit and just the id of its first team is carried out. With no
        // team left, at(0) would throw and the test would fail there.
        server.store.Commit([&] { id = ListTeams(server, server.SeasonNumber()).teams.at(0).id; });
        return id;
    };
    const auto ban = [&](const char* id) {
        Change<User>(id, [](User& user) { user.penalties = {{.type = PenaltyType::PERMANENT_BAN}}; });
    };
    ban("a");
    EXPECT_EQ(getBest(), "a.b") << "b has done nothing";
    ban("b");
    EXPECT_EQ(getBest(), "c.d");
}

TEST_F(MatchResults, TeamsImproveTheirBestTime) {
    for (const char* id : {"a", "b"}) AddPlayer(id);
    // Times of races are in milliseconds, the server's own measure is in seconds. Both players are
    // in the race, but "a" alone is named as still present, so "a" alone is rewarded.
    auto run = [&](const char* id, int64_t time, double serverSeconds = 60) {
        TeamSurvivalRace race{.id = id, .levelId = "fir", .levelVersion = 1, .time = time};
        for (const char* user : {"a", "b"}) race.players.emplace_back().id = user;
        StoreTeamSurvivalRace(
            server, race, QueueType::CHRISTMAS, {"a"}, TimeSpan::FromSeconds(serverSeconds));
        return race;
    };
    const TeamSurvivalRace first = run("one", 50000);
    EXPECT_TRUE(first.bestTime);
    EXPECT_EQ(first.players[0].result->rewards.size(), 1u);
    EXPECT_TRUE(first.players[1].result->rewards.empty()) << "who has gone gets nothing";
    // Traced in order: 50000 is the first and so the best, 51000 is slower, 40000 is better, and
    // 20000 is refused because the server has measured 60 seconds.
    EXPECT_FALSE(run("two", 51000).bestTime);
    EXPECT_TRUE(run("three", 40000).bestTime);
    EXPECT_FALSE(run("four", 20000).bestTime) << "the server's clock says otherwise";
    EXPECT_EQ(Get<UserInventory>("a").stars, 30) << "three races a day";
    server.store.Commit([&] {
        // The list keeps the best run of a team and not its history: "one" went when "three" beat
        // it, and "two" and "four" never came in.
        EXPECT_EQ(
            server.store.List("teamSurvivalRuns", {.scope = "fir-1.event"}),
            std::vector<std::string>{"three"});
    });

    // Each event has winners of its own: what was faster a year ago is in nobody's way.
    server.clock.offset = DateTime::Of(2040, 12, 24) - DateTime::Now();
    // Runs after the clock has been moved, so that the calendar works with the new date. Only then
    // can 45000 be a best time although 40000 was stored before.
    RunCalendar(server);
    EXPECT_TRUE(run("five", 45000).bestTime);
    EXPECT_FALSE(run("six", 46000).bestTime);

    Ask("b", "user/deleteUser");  // while the race goes on
    run("seven", 40000);
    WaitForOldCopies();
    // The team had two when it ran, so the deleted user keeps his place in the stored run, under a
    // name that tells nothing of him.
    EXPECT_EQ(Get<TeamSurvivalRun>("seven").users[1].displayName, "Player");
    // 3 seconds against 7 on the server's clock are accepted, as 40 against 60 were, while 20
    // against 60 were not. Some seconds between the two are normal.
    EXPECT_TRUE(run("short", 3000, 7).bestTime) << "a short level, and the way into it";
}

// --- Recorded runs ----------------------------------------------------------------------------------------

namespace {

struct Sample {
    double time;
    GameLogicState state;
};

// As clients send them.
Bytes ToFrame(const std::vector<Sample>& samples, int playerId) {
    Bytes buffer(8192);
    GameStateWriter writer(buffer);
    // The kind of message and the sender come first, one byte each, and the snapshots follow.
    // RecordedRun::ToFrame keeps the same order, which is why its byte 1 is checked below.
    writer.Write(uint8_t(0));
    writer.Write(uint8_t(playerId));
    OnlineSnapshot snapshot;
    for (const Sample& sample : samples) {
        snapshot.time = sample.time;
        snapshot.gameLogicState = sample.state;
        // The position follows the time, so no two samples of a run are at the same place.
        snapshot.characterEntityState.pos = {float(sample.time), 2};
        snapshot.Write(writer, {});
    }
    // Flush has to come before GetLength: whatever the writer still holds would otherwise be
    // missing from the bytes.
    writer.Flush();
    buffer.resize(writer.GetLength());
    return buffer;
}

}

TEST(RecordedRuns, AreCutOutOfARace) {
    using enum GameLogicState;
    RunCutter cutter;
    auto add = [&](const std::vector<Sample>& samples) {
        // Each call is a frame of its own, so the run that counts begins in the second frame and
        // ends in the third. The cutter has to join them.
        cutter.Add(1, std::make_shared<const Bytes>(ToFrame(samples, 1)));
    };
    add({{0.05, STARTING}, {0.1, PLAYING}, {0.6, PLAYING}});          // given up
    add({{0.7, STARTING}, {1.7, PLAYING}, {2.7, PLAYING}});           // this one counts
    add({{3.7, ENDING}, {3.8, ENDED}, {4, STARTING}, {5, PLAYING}});  // and the next one begins
    // No run took 9000 milliseconds, and nobody with the number 2 has sent anything. Such
    // questions give nothing and leave the frames in place for the next one.
    EXPECT_FALSE(cutter.Cut(1, 9000));
    EXPECT_FALSE(cutter.Cut(2, 2000));
    const std::optional<RecordedRun> run = cutter.Cut(1, 2000);
    ASSERT_TRUE(run);
    // Seconds count from STARTING at 0.7: ENDING at 3.7 gives 3, ENDED at 3.8 gives 3.1. The 2000
    // milliseconds asked for are those from PLAYING at 1.7 to ENDING.
    EXPECT_DOUBLE_EQ(run->GetFinishSeconds(), 3);
    EXPECT_DOUBLE_EQ(run->GetSeconds(), 3.1);
    const RecordedRun read(run->ToStream());
    EXPECT_DOUBLE_EQ(read.GetSeconds(), run->GetSeconds());
    // The 2 seconds of play become 3, the 1 second before them stays, so the finish moves from 3
    // to 4.
    const RecordedRun slowed = run->Slowed(1.5);
    EXPECT_EQ(slowed.time, 3000);
    EXPECT_DOUBLE_EQ(slowed.GetFinishSeconds(), 4) << "the countdown stays as it was";
    EXPECT_DOUBLE_EQ(RecordedRun(slowed.ToStream()).GetFinishSeconds(), 4);
    const Bytes frame = slowed.ToFrame(9);
    EXPECT_EQ(frame.size() % 4, 0u);
    EXPECT_EQ(frame[1], 9);
    EXPECT_THROW(RecordedRun(Bytes{1, 2, 3}), InvalidDataError);
    const Bytes stream = run->ToStream();
    // Four letters, then the version as four bytes with the lowest first. A change here would make
    // the files already stored unreadable.
    const std::string head{'V', 'E', 'K', '#', char(Replay::VERSION), 0, 0, 0};
    EXPECT_TRUE(AsText(stream).starts_with(head)) << "files hold it so";
    // Cut off in the middle, the stream still has a good head. It must throw and not give a
    // shorter run.
    EXPECT_THROW(RecordedRun(ByteSpan(stream).first(60)), Error);
}

// Servers keep them for years. Who finds nobody else races against one.
TEST(RecordedRuns, OfOlderVersionsAreRead) {
    constexpr int32_t VERSION = 14;
    Bytes stream(8192);
    GameStateWriter writer(stream);
    OnlineSnapshot::WriteHead(writer);
    // One snapshot for each state, with the number of the state as its time. So a finish at 2
    // seconds shows that the states were read back in their right order.
    for (int n = 0; n < EnumCount<GameLogicState>(); ++n) {
        writer.Write(double(n));
        // Written field by field, because each has to take the form that it had in the older
        // version. The order and the check at the end must match what RecordedRun reads.
        FieldWriter{writer, VERSION}.Plain(GameLogicState(n));
        CharacterEntitySerializer::Serialize(writer, {}, {}, VERSION);
        writer.WriteCheck();
    }
    writer.Flush();
    stream.resize(writer.GetLength());
    // WriteHead has put in today's version. Byte 4 follows the four letters, and is set to the
    // version in which the snapshots were really written.
    stream[4] = VERSION;
    const RecordedRun run(stream);
    EXPECT_DOUBLE_EQ(run.GetFinishSeconds(), 2);
    // A frame has two bytes before the head, the kind and the player, so the version is found at 2
    // + 4.
    EXPECT_EQ(run.ToFrame(1)[2 + 4], VERSION) << "clients go by it";
}

}
