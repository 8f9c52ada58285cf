// A race of two teams as its audience sees it, from the real server, and the pages that present the teams and
// levels.
#include <gmock/gmock.h>

#include "engine/renderers/Camera.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/match/broadcast/BroadcastLevelsUI.h"
#include "src/features/match/broadcast/BroadcastScreen.h"
#include "src/features/match/broadcast/BroadcastTeamsUI.h"
#include "src/features/match/broadcast/BroadcastUI.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/server/ServerThread.h"
#include "src/server/match/Matches.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Lobby.h"
#include "tests/RunUntil.h"
#include "tests/features/GameScreenFixture.h"
#include "tests/features/MatchPlayers.h"

namespace Brastel {

// Runs a race on a real server in another thread, lets scripted racers join it and checks what the
// audience's screen shows from the first picture to the results. Watch starts the match, puts the
// player into a lobby, opens the broadcast and connects the racers. After it, RunFrame moves
// server, racers and game on by the same step, so that waiting in a test moves the whole race. The
// round, bans and scores lie in the shared LocalData, which outlives a test and is therefore put
// back in TearDown.
class BroadcastTest : public GameScreenFixture {
protected:
    // The scores stand as they were before this race. Team 1 is the one that runs, so its win has
    // to turn "2 - 1" into "3 - 1".
    BroadcastTest() {
        level->id = "hopping";
        data.zptTeam1Score = 2;
        data.zptTeam2Score = 1;
    }
    void TearDown() override {
        // The racers go before the screen is left and long before the members are destroyed, as
        // they were made with the run and the address of the server.
        rivals.clear();
        Screens::Instance().OpenMenu();
        Session().Lobby = nullptr;
        // A newly made LocalData knows the default round, so its name need not be repeated here.
        const LocalData fresh;
        data.zptRound = fresh.zptRound;
        data.zptRoundPreview = false;
        data.zptTeam1Ban = data.zptTeam2Ban = "";
        data.zptTeam1Score = data.zptTeam2Score = 0;
        data.GetLocalLevelList().localLevels.clear();
        ShellFixture::TearDown();
    }

    // Racers with odd numbers are team 1 and run; the others wait at the start.
    void Watch(int racers) {
        // The same parameters go to the server's match and to the context of the screen, so both
        // speak of the same level and duration.
        auto params = std::make_shared<TeamRaceGameParams>();
        params->levelId = level->id;
        params->levelVersion = 1;
        params->durationSeconds = 15;
        run = std::make_unique<HoppedRun>(level);
        server.emplace(ServerOptions());
        const std::string address = "ws" + server->Address().substr(4) + "/match";
        server->Run([&](Server& made) {
            MatchSetup setup{.id = "match", .params = params};
            // One member more than there are racers: the last is the audience. Watch(3) makes
            // racers 1 to 3 and spectator 4. The team is 2 - n % 2, which gives 1, 2, 1 for the
            // racers, and the spectator has team 0.
            for (int n = 1; n <= racers + 1; ++n) {
                MatchMember& member = setup.members.emplace_back();
                member.player.playerId = n;
                member.player.id = "u" + std::to_string(n);
                member.player.displayName = "Racer " + std::to_string(n);
                member.player.skin = "fox";
                member.player.playerIcon = "star";
                member.token = "t" + std::to_string(n);
                member.spectator = n > racers;
                member.teamId = member.spectator ? 0 : 2 - n % 2;
            }
            made.store.Commit([&] { made.matches->Start(setup); });
        });
        // The broadcast lives as long as the lobby's game, so without a lobby in the state GAME
        // that has the player as a member there would be nothing to hold it open.
        auto lobby = std::make_shared<Lobby>();
        lobby->state = LobbyState::GAME;
        lobby->members.emplace_back().id = Session().User->id;
        Session().Lobby = lobby;
        auto context = std::make_shared<Context>();
        context->origin = ContextOrigin::LOBBY;
        context->gameParams = params;
        context->webSocketUrl = address;
        // The token of the last member, the spectator. The racers below join with "t1", "t2" and
        // so on.
        context->token = "t" + std::to_string(racers + 1);
        Screens::Instance().OpenBroadcast(level, context);
        for (int n = 1; n <= racers; ++n) {
            rivals.push_back(std::make_unique<Rival>(
                *run, address + "?token=t" + std::to_string(n), GameMode::TEAM_RACE, 9, n));
        }
    }

    // Server, racers and audience go on by as much, whatever the real time is.
    void RunFrame(double seconds) override {
        // The server's clock is turned before its due work runs, so what falls due within this
        // step happens in it. This needs the server that Watch makes: a test without Watch must
        // not come through here.
        server->Run([&](Server& made) {
            made.clock.Turn(TimeSpan::FromSeconds(seconds));
            made.schedule.RunDue();
        });
        // Racer n stands at index n - 1, so steps of two from 0 reach the racers 1, 3 and so on,
        // which are team 1.
        for (size_t n = 0; n < rivals.size(); n += 2) rivals[n]->Step(seconds);
        runtime.RunFrame(seconds);
    }

    std::vector<std::string> ReadAll(std::string_view name) {
        return ReadAll(name, *Interface::Current().Canvases().front()->object);
    }
    // Hidden labels are left out, so texts that remain in unused rows do not count. The texts keep
    // the order in which the tree gives its labels, and tests compare them in that order.
    static std::vector<std::string> ReadAll(std::string_view name, Object& page) {
        std::vector<Label*> labels;
        page.CollectInTree(labels);
        std::vector<std::string> texts;
        for (const Label* label : labels) {
            if (label->object->name == name && label->object->IsActiveInTree())
                texts.push_back(label->Text());
        }
        return texts;
    }

    LocalData& data = LocalData::Instance();
    BroadcastScreen& broadcast = *runtime.Scenes().front()->Root().GetInTree<BroadcastScreen>();
    std::optional<ServerThread> server;
    // Declared before the racers that are made with it, so that it is destroyed after them.
    std::unique_ptr<HoppedRun> run;
    std::vector<std::unique_ptr<Rival>> rivals;
};

TEST_F(BroadcastTest, TwoTeamsRaceBeforeAnAudience) {
    Watch(3);
    ASSERT_TRUE(WaitUntil([&] { return broadcast.Running; }, 30));
    ASSERT_EQ(broadcast.PlayerDatas.size(), 3u);
    EXPECT_EQ(Seen("scoreLabel")->Get<Label>()->Text(), "2 - 1");
    EXPECT_THAT(ReadAll("displayNameLabel"), testing::Contains("Racer 3"));

    // Each picture is a part of the screen for itself, and only shows its own game.
    std::vector<const Camera*> cameras;
    for (const auto& [id, racer] : broadcast.PlayerDatas) cameras.push_back(racer.gameCamera->camera.Get());
    // Neighbours are compared: with three racers, the first with the second and the second with
    // the third. Layers without a common bit keep one camera from drawing what belongs to the
    // other.
    for (size_t n = 1; n < cameras.size(); ++n) {
        const Rect &one = cameras[n - 1]->viewport, &other = cameras[n]->viewport;
        EXPECT_GT(other.width * other.height, 0.02f);
        EXPECT_FALSE(one.Contains(other.Center()));
        EXPECT_EQ(cameras[n - 1]->layers.bits & cameras[n]->layers.bits, 0u);
    }

    // Who runs is followed to the finish, and keeps standing there.
    RacerView &runner = broadcast.PlayerDatas.at(1), &waiting = broadcast.PlayerDatas.at(2);
    float farthest = 0;
    ASSERT_TRUE(WaitUntil([&] {
        // The condition is also the probe: whenever it is checked it keeps the largest x so far.
        // While the camera has no target, 0 is counted instead.
        farthest = std::max(farthest, runner.gameCamera->Target ? runner.gameCamera->Target->pos.x : 0);
        return runner.ghost->character->logicState == CharacterLogicState::WON;
    }));
    EXPECT_GT(farthest, 24);
    // Racer 2 is at index 1 and is never stepped, so there is no movement to interpolate. The
    // references to both racers lead into PlayerDatas and are not used after the race, when it is
    // emptied.
    EXPECT_FALSE(waiting.ghost->interpolationEnabled);

    ASSERT_TRUE(WaitUntil([&] { return !broadcast.Running; }, 30));
    EXPECT_TRUE(CanRead("Race complete!") || Seen("statusLabel"));
    ASSERT_TRUE(WaitUntil([&] { return Seen("scoreLabel")->Get<Label>()->Text() == "3 - 1"; }, 20));
    Wait(2.5);
    EXPECT_TRUE(Seen("scoreLabel")) << "one can read it before the results come";
    ASSERT_TRUE(WaitUntil([&] { return Dialogs::FindOpen<TeamRaceFinishedUIBase>() != nullptr; }, 20));
    EXPECT_TRUE(broadcast.PlayerDatas.empty());
    // The new score is also kept in the local data, not just written on the label, so the next
    // race starts from it.
    EXPECT_EQ(data.zptTeam1Score, 3);
    EXPECT_EQ(data.zptTeam2Score, 1);
}

TEST_F(BroadcastTest, ItEndsWithTheLobbysGameAtAnyMoment) {
    Watch(2);
    ASSERT_TRUE(
        WaitUntil([&] { return !broadcast.PlayerDatas.empty(); }, 30));  // while the pictures are made
    // Leaving has to clear the pictures and close the page at once: no frame runs before the
    // checks.
    Screens::Instance().OpenMenu();
    EXPECT_TRUE(broadcast.PlayerDatas.empty());
    EXPECT_FALSE(Dialogs::FindOpen<BroadcastUI>());
    // Watch adds to the racers and replaces run and server, so those of the first match have to go
    // first.
    rivals.clear();

    Watch(2);
    ASSERT_TRUE(WaitUntil([&] { return broadcast.Running; }, 30));
    // Going back just asks. The broadcast stays open behind the question until the lobby's state
    // ends it.
    PressBack();
    EXPECT_TRUE(AlertController::Instance().IsOpen());
    EXPECT_TRUE(broadcast.IsOpen());
    Session().Lobby->state = LobbyState::MENU;
    RunFrame(0.02);
    RunFrame(0.02);
    EXPECT_FALSE(broadcast.IsOpen());
    // The ordinary game camera gets its default layers back, or the next game would be drawn in
    // part.
    EXPECT_EQ(screen.gameCamera->camera->layers, RenderLayers());
}

TEST_F(BroadcastTest, TheTeamsAndLevelsOfARoundArePresented) {
    auto own = std::make_shared<LocalLevel>();
    own->id = "night_walk";
    own->name = "Walk";
    data.GetLocalLevelList().localLevels.push_back(own);
    data.zptRound = "round-of-16";
    // Both teams ban the same level, which is known by its entry in the list alone.
    data.zptTeam1Ban = data.zptTeam2Ban = "night_walk";

    auto& teams = Dialogs::Get<BroadcastTeamsUI>();
    teams.Open();
    EXPECT_EQ(Seen("title")->Get<Label>()->Text(), "ZPT 2023 - Round of 16");
    EXPECT_THAT(ReadAll("countryLabel", *teams.object), testing::ElementsAre("France", "Switzerland"));
    EXPECT_EQ(ReadAll("displayNameLabel", *teams.object).size(), 8u);
    teams.Close();

    // The page is registered under its base class. The cast to a reference throws if something
    // else is registered there.
    auto& levels = dynamic_cast<BroadcastLevelsUI&>(Dialogs::Get<BroadcastLevelsUIBase>());
    levels.Open();
    EXPECT_TRUE(Seen("banGo") && Seen("teamsGo"));
    EXPECT_FALSE(Seen("playGo")) << "its file is missing";
    // Those that come with the game come into the list by themselves.
    EXPECT_TRUE(RunUntil(runtime, [&] {
        // Five names with the own level in front, so four more have joined it, and none may still
        // be empty. The runtime is run directly here because this test has no server for RunFrame.
        const std::vector<std::string> names = ReadAll("nameLabel", *levels.object);
        return names.front() == "Walk" && names.size() == 5 && std::ranges::count(names, "") == 0;
    }));
    EXPECT_TRUE(Seen("playGo"));
    data.zptRoundPreview = true;
    data.zptRound = "unknown";
    // The page is already open and has to be told that the data changed under it.
    levels.UpdateUI();
    EXPECT_FALSE(Seen("teamsGo") || Seen("banGo"));
}

}
