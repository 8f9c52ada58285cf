// Matches as players have them: the game's own client and a rival's, the real server between them, and a bad
// connection. Client and server live on one clock that is turned by hand, so minutes pass in seconds.
#include "src/client/session/DataController.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/features/match/queue/QueueUI.h"
#include "src/server/ServerThread.h"
#include "src/server/match/Matches.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserRoom.h"
#include "tests/features/GameScreenFixture.h"
#include "tests/features/MatchPlayers.h"

namespace Brastel {

// Plays whole matches with the real client, scripted rivals and a server on its own thread, which
// RunFrame moves on together by the same number of seconds. Join and JoinCup start a match named
// "match" on the server, bring the client in as player 1 and then add the rivals. A test then
// hops, waits or cuts the line, and reads the outcome from the context, the dialogs or the server.
// Work on the server goes through server.Run, which has finished its function when it returns. End
// has to come before another match, as they share one name.
class MatchPlayTest : public GameScreenFixture {
protected:
    // The server knows its members as "u1", "u2" and so on, so the session's user takes the id
    // "u1". The user is copied first because the destructor writes the old contents back into the
    // same object.
    MatchPlayTest() {
        level->id = "hopping";
        run = std::make_unique<HoppedRun>(level);
        user = *Session().User;
        Session().User->id = "u1";
    }
    ~MatchPlayTest() override { *Session().User = user; }
    void TearDown() override {
        // Ends the match while the screens and the server still exist. A test may have called End
        // itself, so it has to work a second time too.
        End();
        Session().Lobby = nullptr;
        Session().UserRoom = nullptr;
        ShellFixture::TearDown();
    }

    // The player is number 1, in a lobby's game or one from a queue.
    void Join(
        std::shared_ptr<LevelGameParams> params, ContextOrigin origin, uint8_t frameType, int players = 2) {
        params->levelId = level->id;
        params->levelVersion = 1;
        // Just a ranked game counts as one from the queue. The queue type also decides below how
        // the client gets in.
        const QueueType queue = origin == ContextOrigin::RANKED ? QueueType::MAIN : QueueType::NONE;
        server.Run([&](Server& made) {
            MatchSetup setup{.id = "match", .params = params, .queueType = queue};
            for (int n = 1; n <= players; ++n) {
                MatchMember& member = setup.members.emplace_back();
                member.player.playerId = n;
                member.player.id = "u" + std::to_string(n);
                member.player.skin = "default";
                member.token = "t" + std::to_string(n);
                // Teams alternate: players 1, 2 and 3 get the teams 1, 2 and 1.
                member.teamId = 1 + (n - 1) % 2;
            }
            // Starting, entering and stopping a match are each wrapped in a Commit on the store.
            made.store.Commit([&] { made.matches->Start(setup); });
        });
        // A ranked game goes through the queue's dialog with its animation, while other origins
        // open the game screen directly.
        if (queue == QueueType::MAIN) {
            JoinFromQueue();
        } else {
            Open(params, origin, "t1");
        }
        // Rivals begin at 2, as the client is player 1. Their tokens are those that the server was
        // given above.
        for (int n = 2; n <= players; ++n) AddRival(params->gameMode, frameType, n, "t" + std::to_string(n));
    }
    // The player is number 1 here too. Everybody qualifies with a run.
    void JoinCup(int players) {
        auto params = std::make_shared<CupGameParams>();
        params->levelId = level->id;
        params->levelVersion = 1;
        // Client and server get the same lengths, one through these parameters and the other
        // through the event below: 8 seconds to run and 6 in between.
        params->qualificationDuration = params->roundDuration = 8;
        params->qualificationEndDuration = params->roundEndDuration = 6;
        std::vector<std::string> tokens;
        server.Run([&](Server& made) {
            CupEvent event;
            event.id = "match";
            event.startDate = made.clock.Now();
            event.levelId = level->id;
            event.levelVersion = 1;
            event.qualificationDuration = event.roundDuration = params->roundDuration;
            event.qualificationEndDuration = event.roundEndDuration = params->roundEndDuration;
            // Room for 20 in a division keeps the one to three players of these tests together.
            event.divisionSize = event.maxPlayers = 20;
            event.eliminationSteps = {0};
            event.eliminationAmounts = {1};
            made.store.Commit([&] { made.matches->StartCup(event); });
            // The tokens are collected in the order of entry, so player n finds theirs at index n
            // - 1 and the client takes the first.
            for (int n = 1; n <= players; ++n) {
                Player player;
                player.id = "u" + std::to_string(n);
                player.displayName = "Racer " + std::to_string(n);
                player.skin = "default";
                made.store.Commit([&] { tokens.push_back(made.matches->EnterCup(event.id, player)); });
            }
        });
        Open(params, ContextOrigin::EVENT, tokens[0]);
        for (int n = 2; n <= players; ++n) AddRival(GameMode::CUP, 2, n, tokens[size_t(n - 1)]);
    }
    // The rivals go first, then the client leaves, and at last the server stops the match. After
    // that the name "match" is free for the next one in the same test.
    void End() {
        rivals.clear();
        Screens::Instance().OpenMenu();
        server.Run([](Server& made) { made.store.Commit([&] { made.matches->StopGame("match"); }); });
    }
    // The queue is opened while the room has no level yet, as during a search. Level, address and
    // token are filled in afterwards, and GoToGame then takes the client from the queue into the
    // match.
    void JoinFromQueue() {
        auto room = std::make_shared<UserRoom>();
        room->queueType = QueueType::MAIN;
        Session().UserRoom = room;
        auto& queue = Dialogs::Get<QueueUI>();
        queue.Open();
        room->levelId = level->id;
        room->playerId = 1;
        room->webSocketUrl = address;
        room->token = "t1";
        queue.GoToGame(*room, level);
    }
    void Open(std::shared_ptr<GameParams> params, ContextOrigin origin, const std::string& token) {
        auto lobby = std::make_shared<Lobby>();
        lobby->state = LobbyState::GAME;
        lobby->members.emplace_back().id = "u1";
        // The lobby is put into the session for lobby games alone. For other origins it is dropped
        // when Open returns.
        if (origin == ContextOrigin::LOBBY) Session().Lobby = lobby;
        auto context = std::make_shared<Context>();
        context->origin = origin;
        // Open has its own copy of the pointer, so moving it on leaves the caller's parameters
        // usable for another match.
        context->gameParams = std::move(params);
        context->playerId = 1;
        context->webSocketUrl = address;
        context->token = token;
        Screens::Instance().OpenGame(level, context);
    }
    void AddRival(GameMode mode, uint8_t frameType, int playerId, const std::string& token) {
        rivals.push_back(
            std::make_unique<Rival>(*run, address + "?token=" + token, mode, frameType, playerId));
    }

    // All three go on by as much, whatever the real time is, and hear each other in the next frame.
    void RunFrame(double seconds) override {
        server.Run([](Server&) {});  // so that it has read what was sent
        server.Run([&](Server& made) {
            // The clock is turned before the due work runs, so that work which falls due in this
            // frame is done in it.
            made.clock.Turn(TimeSpan::FromSeconds(seconds));
            made.schedule.RunDue();
            // There may be no match, before the first Join or after End.
            if (Match* match = made.matches->Find("match")) {
                // Repeated in every frame in which the client is a member, as it may have come
                // back on a new connection since the last one.
                if (MatchMember* own = match->FindUser("u1")) BadConnection::Install(*own, made);
            }
        });
        for (const auto& rival : rivals) rival->Step(seconds);
        runtime.RunFrame(seconds);
    }

    // The client comes back after three seconds.
    void CutLine() {
        // Closes the line from the server's side. Match, member and connection must exist, as none
        // of them is checked here.
        server.Run([](Server& made) { made.matches->Find("match")->FindUser("u1")->connection->Close(); });
    }
    // Reaches the finish while the connection is cut, and the time is up meanwhile.
    void FinishWithoutALine() {
        const Context& context = *Context::Instance();
        // The seconds that are left by the match's timer, corrected by the client's offset. The
        // record counts in milliseconds.
        auto left = [&] {
            return double(MatchRecord::GetRemainingTimeMillis(context, screen.match->TimerOffset)) / 1000;
        };
        // A failed ASSERT leaves just this function, and the calling test goes on with its next
        // line.
        ASSERT_TRUE(WaitUntil([&] { return screen.Running && Phase() == MatchPhase::RUNNING; }, 30));
        // Holds the start back until the run barely fits: a run of 6000 milliseconds begins with
        // less than 6.5 seconds left, and so ends with less than one.
        ASSERT_TRUE(WaitUntil([&] { return left() < double(run->time) / 1000 + 0.5; }, 30));
        // The line is cut on the way and not at the finish, so the arrival itself happens offline.
        ASSERT_TRUE(HopUntil([&] { return screen.Character->pos.x > 20; }));
        CutLine();
        ASSERT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }));
        ASSERT_FALSE(screen.match->IsConnected());
        // Less than a second is left, but the client needs three to come back. The time is
        // therefore up before the server can hear of the finish.
        EXPECT_LT(left(), 1);
        const auto& teamRace = context.teamSurvivalRace;
        // Once the line is back, the run has to count all the same. A team survival race shows it
        // by its state, the other modes by the player's own time.
        ASSERT_TRUE(WaitUntil(
            [&] {
                return teamRace ? teamRace->state == TeamSurvivalRaceState::ENDED
                                : MatchRecord::GetOwnTime(context) > 0;
            },
            10));
    }

    MatchPhase Phase() const { return MatchRecord::GetPhase(*Context::Instance()); }
    // Runs whenever it counts, and waits for the result.
    bool PlayToTheEnd(double seconds) {
        // The second wait begins if the first has succeeded, and lasts until the game has let go
        // of its level data.
        return HopUntil([&] { return Phase() == MatchPhase::ENDED && !screen.Running; }, seconds) &&
               WaitUntil([&] { return !screen.game->levelData; }, 10);
    }

    ServerThread server{{}};
    const std::string address = "ws" + server.Address().substr(4) + "/match";
    std::unique_ptr<HoppedRun> run;
    // Members are destroyed in reverse order, so the rivals go before the run they were made from
    // and before the server.
    std::vector<std::unique_ptr<Rival>> rivals;
    User user;
};

TEST_F(MatchPlayTest, ARaceIsRunSideBySide) {
    auto params = std::make_shared<RaceGameParams>();
    params->durationSeconds = 20;
    Join(params, ContextOrigin::RANKED, 0);
    // The queue shows its animation for a found race before the game runs, and must be closed by
    // then.
    ASSERT_TRUE(WaitUntil([&] { return Dialogs::Get<QueueUI>().AnimatingRaceFound; }, 20));
    ASSERT_TRUE(WaitUntil([&] { return screen.Running; }, 20));
    EXPECT_FALSE(Dialogs::Get<QueueUI>().IsOpen());

    // The rival's ghost goes the way that they went, and never leaps.
    float longestWay = 0;  // between two of their snapshots
    // The longest way between two neighbouring snapshots is the limit for the ghost: a longer step
    // within one frame would be a leap.
    for (size_t n = 1; n < run->snapshots.size(); ++n) {
        const Vector2 way =
            run->snapshots[n].characterEntityState.pos - run->snapshots[n - 1].characterEntityState.pos;
        longestWay = std::max(longestWay, way.Length());
    }
    PathPicture picture(*run);
    Vector2 last;
    float longestStep = 0, farthest = 0;
    ASSERT_TRUE(HopUntil([&] {
        // Looked up anew in each frame, as the ghost may not be there yet. Before it is
        // interpolated, its place isn't measured.
        auto ghost = screen.match->ghosts->All.find(2);
        if (ghost == screen.match->ghosts->All.end() || !ghost->second.interpolationEnabled) return false;
        const Vector2 place = ghost->second.character->pos;
        picture.Show(place);
        // A zero vector means that there is no earlier place to compare with, as in the first
        // measured frame.
        if (last != Vector2()) longestStep = std::max(longestStep, (place - last).Length());
        last = place;
        farthest = std::max(farthest, place.x);
        // Goes on until both have arrived, so the ghost's way is measured right up to the finish.
        return ghost->second.character->logicState == CharacterLogicState::WON && bool(screen.runs.LocalRun);
    }));
    EXPECT_GT(farthest, 24);
    EXPECT_LE(longestStep, longestWay);

    // A death is the end of a run, unless there is a checkpoint to return to.
    CharacterEntity& rival = *screen.match->ghosts->All.at(2).character;
    rival.logicState = CharacterLogicState::DEAD;
    // Any checkpoint will do here: an id other than 0 means that the rival can return, and 0 that
    // there is none.
    rival.checkpointEntityId = 1;
    EXPECT_FALSE(screen.match->ghosts->IsPlayerDead(2));
    rival.checkpointEntityId = 0;
    EXPECT_TRUE(screen.match->ghosts->IsPlayerDead(2));
    picture.Save("rival");

    ASSERT_TRUE(PlayToTheEnd(40));
    const Race& race = *Context::Instance()->race;
    EXPECT_GT(race.GetPlayerWithId(1)->time, 0);
    // The rival replays a recorded run, so its time in the race must be exactly that of the
    // recording.
    EXPECT_EQ(race.GetPlayerWithId(2)->time, run->time);
    EXPECT_TRUE(rivals[0]->hasSeenFinish) << "the last steps of a run are told too";
    // Messages still have to get through after the race has ended.
    screen.match->SendEmoteMessage("gg");
    EXPECT_TRUE(WaitUntil([&] { return rivals[0]->emotes.size() == 1; }, 2));
}

TEST_F(MatchPlayTest, LobbiesPlayEveryMode) {
    auto race = std::make_shared<RaceGameParams>();
    auto teamRace = std::make_shared<TeamRaceGameParams>();
    race->durationSeconds = teamRace->durationSeconds = 15;
    auto rounds = std::make_shared<RoundsRaceGameParams>();
    rounds->roundCount = 2;
    rounds->maxRoundDurationSeconds = 20;
    // Pairs the parameters of each mode with the frame type that its rival is created with. The
    // two have to match.
    const std::tuple<std::shared_ptr<LevelGameParams>, uint8_t> games[] = {
        {race, 0}, {teamRace, 9}, {std::make_shared<TeamSurvivalRaceGameParams>(), 3}, {rounds, 8}};
    for (const auto& [params, frameType] : games) {
        SCOPED_TRACE(std::string(EnumName(params->gameMode)));
        Join(params, ContextOrigin::LOBBY, frameType);
        ASSERT_TRUE(HopUntil([&] { return Phase() == MatchPhase::ENDED; }, 90));
        EXPECT_TRUE(WaitUntil([&] { return !screen.Running; }, 5));
        EXPECT_TRUE(screen.IsOpen());
        // Without this the next mode would start while "match" is still in use.
        End();
    }

    // Practice has no end of its own: the lobby stops it.
    Join(std::make_shared<PracticeGameParams>(), ContextOrigin::LOBBY, 7);
    // A reference to the context's pointer and not a copy. It may be empty at first, so the
    // condition below checks it in each frame.
    const auto& practice = Context::Instance()->practice;
    ASSERT_TRUE(HopUntil([&] {
        return practice && practice->GetPlayerWithId(1)->time > 0 && practice->GetPlayerWithId(2)->time > 0;
    }));
    ASSERT_TRUE(WaitUntil([&] { return Dialogs::FindOpen<LevelFinishedUI>() != nullptr; }));
    PressBack();
    EXPECT_TRUE(CanRead(Localization::Get("leave_lobby_confirm"))) << "nobody is thrown out by one key";
    EXPECT_TRUE(screen.IsOpen());
    // The lobby's state is what ends the practice: once it is back in the menu, the game screen
    // closes without a question.
    Session().Lobby->state = LobbyState::MENU;
    EXPECT_TRUE(WaitUntil([&] { return !screen.IsOpen(); }, 5));
}

TEST_F(MatchPlayTest, ACutLineCostsNothing) {
    auto race = std::make_shared<RaceGameParams>();
    auto teamRace = std::make_shared<TeamRaceGameParams>();
    race->durationSeconds = teamRace->durationSeconds = 15;
    auto rounds = std::make_shared<RoundsRaceGameParams>();
    rounds->roundCount = 1;
    rounds->maxRoundDurationSeconds = 15;
    const std::tuple<std::shared_ptr<LevelGameParams>, uint8_t> games[] = {
        {std::make_shared<PracticeGameParams>(), 7},
        {race, 0},
        {teamRace, 9},
        {std::make_shared<TeamSurvivalRaceGameParams>(), 3},
        {rounds, 8}};
    for (const auto& [params, frameType] : games) {
        SCOPED_TRACE(std::string(EnumName(params->gameMode)));
        Join(params, ContextOrigin::LOBBY, frameType);
        FinishWithoutALine();
        End();
    }

    // A cup gets the cut twice: once in the qualification, where IsPlaying shows that the run has
    // counted, and once in the round after it.
    JoinCup(3);
    FinishWithoutALine();
    ASSERT_TRUE(WaitUntil([&] { return Phase() == MatchPhase::BETWEEN; }));
    EXPECT_TRUE(Context::Instance()->cup->IsPlaying());
    FinishWithoutALine();
}

// Whoever is out stays with the result until they choose, whatever their connection does.
TEST_F(MatchPlayTest, WhoeverIsOutOfACupWatchesWhenTheyAskTo) {
    JoinCup(3);
    // The player doesn't move in the qualification and is therefore out.
    ASSERT_TRUE(WaitUntil([&] { return Seen("spectateButton") != nullptr; }, 40));
    CutLine();
    ASSERT_TRUE(WaitUntil([&] { return !screen.match->IsConnected(); }, 10));
    Tap(*Seen("spectateButton"));
    ASSERT_TRUE(WaitUntil([&] { return screen.match->IsConnected(); }, 10));
    // The condition can't come true, so this simply lets a second pass. Its result is of no
    // interest.
    WaitUntil([] { return false; }, 1);
    // The tap fell into the time without a line and isn't made up for later. The button has to be
    // there for another try.
    EXPECT_FALSE(Context::Instance()->cup->spectating);
    ASSERT_TRUE(Seen("spectateButton"));
    Tap(*Seen("spectateButton"));
    EXPECT_TRUE(WaitUntil([&] { return Context::Instance()->cup->spectating; }, 5));
}

// Nobody knows whether the next round will come.
TEST_F(MatchPlayTest, BetweenTwoRoundsThereIsAWayOut) {
    auto rounds = std::make_shared<RoundsRaceGameParams>();
    rounds->roundCount = 3;
    rounds->maxRoundDurationSeconds = 12;
    // Joins a new match with the same parameters on each call, so the earlier one must have been
    // ended before the second.
    const auto waitForBreak = [&] {
        Join(rounds, ContextOrigin::LOBBY, 8);
        return HopUntil([] { return Dialogs::FindOpen<RoundsRaceRoundFinishedUIBase>() != nullptr; }, 60);
    };
    ASSERT_TRUE(waitForBreak());
    EXPECT_FALSE(Seen("lostConnectionGo"));
    CutLine();
    // One second is less than the three that the client takes to come back, so the notice has to
    // appear while the line is still cut.
    EXPECT_TRUE(WaitUntil([&] { return Seen("lostConnectionGo") != nullptr; }, 1));
    Tap(*Seen("homeButton"));
    EXPECT_TRUE(CanRead(Localization::Get("leave_lobby_confirm")));
    End();

    // The host needs none: all others are taken along.
    ASSERT_TRUE(waitForBreak());
    // Back to the menu as the host would send the lobby. The game closes without the question that
    // the home button brings up above.
    Session().Lobby->state = LobbyState::MENU;
    EXPECT_TRUE(WaitUntil([&] { return !screen.IsOpen(); }, 1));
    EXPECT_TRUE(WaitUntil([&] { return CanRead(Localization::Get("lobby_game_ended")); }, 4));
}

// Whoever has won both rounds has won, also when the connection is cut while the last one is counted.
TEST_F(MatchPlayTest, TheWinnerOfTheRoundsIsTheWinner) {
    auto rounds = std::make_shared<RoundsRaceGameParams>();
    rounds->roundCount = 1;
    rounds->maxRoundDurationSeconds = 12;
    Join(rounds, ContextOrigin::LOBBY, 8);
    ASSERT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }, 30));
    rivals.clear();  // goes before the end
    CutLine();
    ASSERT_TRUE(WaitUntil([&] { return Phase() == MatchPhase::ENDED; }, 60));
    const RoundsRace& race = *Context::Instance()->roundsRace;
    // Positions count from 0, so this is the first place. Player 1 is in team 1, as Join gives out
    // the teams.
    EXPECT_EQ(race.GetTeamWithId(1)->position, 0);
}

// A team mate may take long, or never arrive.
TEST_F(MatchPlayTest, WhoWaitsForTheTeamIsToldAndCanLeave) {
    Join(std::make_shared<TeamSurvivalRaceGameParams>(), ContextOrigin::LOBBY, 3);
    ASSERT_TRUE(WaitUntil([&] { return screen.Running; }));
    // With the rival gone nobody else will arrive, and the client has to say what it is waiting
    // for.
    rivals.clear();
    ASSERT_TRUE(HopUntil([&] { return CanRead(Localization::Get("waiting_for_teammates")); }));
    // The wait doesn't end the match at once. It comes to its end within the 30 seconds allowed
    // below.
    EXPECT_EQ(Phase(), MatchPhase::RUNNING);
    EXPECT_TRUE(Seen("menuButton"));
    ASSERT_TRUE(WaitUntil([&] { return Phase() == MatchPhase::ENDED; }, 30));
    EXPECT_TRUE(
        WaitUntil([&] { return Dialogs::FindOpen<TeamSurvivalRaceFinishedUIBase>() != nullptr; }, 10));
}

// The servers ask for replays of teams that have arrived. Others mustn't wait on the device for ever.
TEST_F(MatchPlayTest, WhoLeavesTheTeamHasNothingToSend) {
    Join(std::make_shared<TeamSurvivalRaceGameParams>(), ContextOrigin::LOBBY, 3);
    ASSERT_TRUE(WaitUntil([&] { return screen.Running; }));
    rivals.clear();
    ASSERT_TRUE(HopUntil([&] { return CanRead(Localization::Get("waiting_for_teammates")); }));
    // A pointer of its own keeps the run readable after the game has been left. The name hides the
    // fixture's recorded run within this test.
    const std::shared_ptr<LocalRun> run = screen.runs.LocalRun;
    Screens::Instance().OpenMenu();
    EXPECT_EQ(run->uploadState, LocalRunUploadState::SKIPPED);
}

// Who is out may watch the others, and sees who wins.
TEST_F(MatchPlayTest, ACupIsPlayedToItsWinner) {
    JoinCup(3);
    const Context& context = *Context::Instance();
    ASSERT_TRUE(HopUntil([&] { return Dialogs::FindOpen<CupLevelFinishedUIBase>() != nullptr; }));
    ASSERT_TRUE(WaitUntil([&] { return Dialogs::FindOpen<CupQualificationFinishedUIBase>() != nullptr; }));
    EXPECT_TRUE(context.cup->IsPlaying());
    // The three have run in the qualification, so nobody has been lost before the round begins.
    EXPECT_EQ(context.cup->playerCount, 3);

    // From here on the player doesn't hop any more, and so is out after this round.
    ASSERT_TRUE(WaitUntil([&] { return screen.Running; }));
    ASSERT_TRUE(WaitUntil([&] { return Seen("spectateButton") != nullptr; })) << "without a run";
    EXPECT_TRUE(context.cup->eliminated);
    Tap(*Seen("spectateButton"));
    // Watching has begun when the game runs, the client is a spectator and a ghost moves. The
    // check for an empty map must stand before begin() is read.
    ASSERT_TRUE(WaitUntil([&] {
        return screen.Running && screen.match->IsSpectator() && !screen.match->ghosts->All.empty() &&
               screen.match->ghosts->All.begin()->second.interpolationEnabled;
    }));
    EXPECT_FALSE(screen.Character);
    EXPECT_TRUE(Seen("spectateBar"));
    EXPECT_FALSE(Seen("restartButton"));
    ASSERT_TRUE(WaitUntil([&] { return context.cup->state == CupState::ENDED; }, 30));
    EXPECT_FALSE(Dialogs::FindOpen<GameUI>()) << "nothing shines through a result";
    ASSERT_EQ(context.cup->divisionWinners.size(), 3u);
    // The winners are listed from the first place on, so index 2 is the third.
    EXPECT_EQ(context.cup->divisionWinners[2].id, "u1");
    EXPECT_TRUE(Dialogs::FindOpen<CupRoundFinishedUIBase>());
    ASSERT_TRUE(WaitUntil([&] { return Seen("winnerPlayerItem") != nullptr; }));
    EXPECT_FALSE(Seen("localPlayerItem")) << "they are among the winners";
}

// Nothing is left to watch then.
TEST_F(MatchPlayTest, WhoeverIsOutOfACupLearnsWhoHasWon) {
    JoinCup(3);
    ASSERT_TRUE(HopUntil([&] { return Dialogs::FindOpen<CupLevelFinishedUIBase>() != nullptr; }));
    ASSERT_TRUE(WaitUntil([&] { return Seen("spectateButton") != nullptr; }, 60)) << "without a run";
    // The button to watch is there but isn't tapped. The result has to arrive without it.
    ASSERT_TRUE(WaitUntil([&] { return Context::Instance()->cup->state == CupState::ENDED; }, 60));
    ASSERT_TRUE(WaitUntil([&] { return Seen("winnerPlayerItem") && Seen("menuButton"); }, 10));
    EXPECT_FALSE(Seen("spectateButton"));
}

// Its clock has gone on meanwhile.
TEST_F(MatchPlayTest, WhoComesBackToARoundOfACupRunsAtOnce) {
    JoinCup(3);
    // Keeps the context beyond the way to the menu, as its parameters, origin and token are needed
    // to come back as the same player.
    const std::shared_ptr<Context> left = Context::Instance();
    ASSERT_TRUE(HopUntil([&] { return left->cup && left->cup->time > 0; }));
    ASSERT_TRUE(WaitUntil([&] { return left->cup->state == CupState::ROUND && screen.Running; }, 30));
    // Leaves through the menu and not through End, so the match goes on running on the server.
    Screens::Instance().OpenMenu();
    Open(left->gameParams, left->origin, left->token);
    ASSERT_TRUE(WaitUntil([&] { return Phase() == MatchPhase::RUNNING; }, 5));
    // Half a second leaves no time for another countdown: the round is already under way.
    EXPECT_TRUE(WaitUntil([&] { return screen.Running; }, 0.5));
}

TEST_F(MatchPlayTest, WhoeverIsAloneInACupCanLeaveIt) {
    JoinCup(1);
    // The cup's record may not be there yet in the first frames, so it is checked before its time
    // is read.
    ASSERT_TRUE(HopUntil([&] { return Context::Instance()->cup && Context::Instance()->cup->time > 0; }));
    ASSERT_TRUE(WaitUntil([&] { return Dialogs::FindOpen<CupRoundFinishedUIBase>() != nullptr; }));
    EXPECT_TRUE(CanRead(Localization::Get("cup_ended")));
    ASSERT_TRUE(WaitUntil([&] { return Seen("menuButton") != nullptr; }));
    Wait(1);
    Tap(*Seen("menuButton"));
    // The screen is closed right after the tap: no question is asked once the cup has ended.
    EXPECT_FALSE(screen.IsOpen());
}

// Behind the finish nothing moves that would renew the display.
TEST_F(MatchPlayTest, WhoeverWatchesSeesHowEachOfTheOthersWas) {
    Join(std::make_shared<PracticeGameParams>(), ContextOrigin::LOBBY, 7, 3);
    // Makes the client a spectator directly on the server, in a practice where the other two go on
    // running.
    server.Run([](Server& made) { made.matches->Find("match")->FindToken("t1")->spectator = true; });
    // Open puts just the player into the lobby, so the two who are watched have to be added by
    // their numbers.
    for (int playerId : {2, 3}) Session().Lobby->members.emplace_back().playerId = playerId;
    const auto& ghosts = screen.match->ghosts->All;
    // Waits until both have a finished run behind them. From then on nothing but the change of
    // player can renew what is shown.
    ASSERT_TRUE(WaitUntil([&] {
        return ghosts.size() == 2 && std::ranges::all_of(ghosts, [](const auto& ghost) {
                   return ghost.second.lastRunTime > 0 &&
                          ghost.second.gameLogicState > GameLogicState::PLAYING;
               });
    }));
    // The best run to compare with is 5 seconds. It is set by hand, so the display has to be told.
    screen.runs.ContextBestRun.emplace().time = 5000;
    Dialogs::Get<GameUI>().UpdateBestRunUI();
    // Comes back to 2 at the end, so that a player who was watched before is renewed too. Their
    // run of 5002 milliseconds reads "5.002", which is "+0.002" against the best.
    for (int playerId : {2, 3, 2}) {
        screen.match->ghosts->All.at(playerId).lastRunTime = 5000 + playerId;
        screen.match->spectating->Follow(playerId);
        Wait(0.1);
        EXPECT_TRUE(CanRead("5.00" + std::to_string(playerId)));
        EXPECT_TRUE(CanRead("+0.00" + std::to_string(playerId)));
    }
}

// What the real server never says is put on its connection.
TEST_F(MatchPlayTest, NonsenseAndACutLineEndNoRace) {
    auto params = std::make_shared<RaceGameParams>();
    params->durationSeconds = 30;
    Join(params, ContextOrigin::LOBBY, 0);
    ASSERT_TRUE(WaitUntil([&] { return screen.Running; }, 20));
    server.Run([](Server& made) {
        Connection& connection = *made.matches->Find("match")->FindToken("t1")->connection;
        // From broken JSON through a type in the wrong case to a known message with missing,
        // unknown or empty values. The race has to go on after each of them.
        for (const char* text :
             {"", "{", "[]", R"({"type":"race_update"})", R"({"type":"RACE_UPDATE"})",
              R"({"type":"RACE_UPDATE","race":{}})",
              R"({"type":"RACE_UPDATE","spectator":false,"race":{"state":"NEVER"}})",
              R"({"type":"GAME_EVENT","eventId":null})"}) {
            connection.SendText(std::string(text));
        }
        Bytes noSnapshots(40, 0xFF);
        noSnapshots[0] = 0;
        noSnapshots[1] = 2;
        for (const Bytes& frame :
             {Bytes{}, Bytes{0}, Bytes{0, 2, 1, 2}, noSnapshots, Bytes{0, 99, 1, 2}, Bytes{1, 2, 'V', 'E'}}) {
            connection.SendBinary(frame);
        }
    });
    // Gives the client a second to read the messages before the line is cut.
    WaitUntil([] { return false; }, 1);
    CutLine();
    ASSERT_TRUE(HopUntil([&] { return !screen.Running; }, 90));
    // The second cut falls into the time after the run, when the client waits for the end. It must
    // say that the line is lost, and still learn the result.
    CutLine();
    EXPECT_TRUE(WaitUntil([&] { return Seen("lostConnectionGo") != nullptr; }, 1)) << "nothing says why";
    EXPECT_TRUE(WaitUntil([&] { return Phase() == MatchPhase::ENDED; }, 30));
    // The player's run has counted in spite of the nonsense and both cuts.
    EXPECT_GT(Context::Instance()->race->GetPlayerWithId(1)->time, 0);
}

}
