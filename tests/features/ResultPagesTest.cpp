// What players see of a match, with records as the server sends them.
#include <gmock/gmock.h>

#include "src/client/backend/ServerTime.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/match/LeaveRace.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/debug/FakeAdUI.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/bots/AutorunListUI.h"
#include "src/features/match/bots/AutorunUI.h"
#include "src/features/match/bots/BotRunInfoUI.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/features/match/results/EmoteBar.h"
#include "src/features/match/results/LeaguePromotionUI.h"
#include "src/features/match/results/RaceEloRewardUI.h"
#include "src/features/match/results/RaceRewardUI.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

using testing::ElementsAre;

// Opens the pages shown during and after a match with hand-made records and checks the labels,
// buttons and order of rows that a player would see. Enter() puts a record into the shared
// context, a test opens a dialog, lets time pass with Wait(), and reads the screen through Read()
// and ReadRows(). Enter() stores a copy, so a test that changes a record while a page is open has
// to do it through the context. Most waits are measured against the animations: a button may have
// to be absent at first and present later.
class ResultPagesTest : public ShellFixture {
protected:
    ResultPagesTest() {
        Screens::Instance().Close([] {});  // the menu, which has buttons of the same names
        context->origin = ContextOrigin::RANKED;
        // The local player is number 1, whom Player() names A.
        context->playerId = 1;
    }
    void TearDown() override {
        ShellFixture::TearDown();
        // The context is static and outlives the fixture, so it is reset once the shell has been
        // taken down.
        Context::ResetContext();
    }

    // The member pointer says which record of the context is filled, so one function serves races,
    // cups and the other modes. The same context is published each time, with new parameters for
    // the mode.
    template <class Record>
    void Enter(GameMode mode, std::shared_ptr<Record> Context::* place, Record record) {
        context->gameParams = std::make_shared<GameParams>(mode);
        (*context).*place = std::make_shared<Record>(std::move(record));
        Context::SetContext(context);
    }

    // Builds a player for whichever record type the mode uses. Names follow the ids, so 1 is A and
    // 3 is C. Positions count from 0, with -1 for someone who hasn't finished, and times are in
    // milliseconds.
    template <class T>
    static T Player(int id, int position, int64_t time = 0) {
        T player;
        player.playerId = id;
        player.id = "user" + std::to_string(id);
        player.displayName = std::string(1, char('A' + id - 1));
        player.skin = "fox";
        player.playerIcon = "star";
        player.gliderSkin = player.hookSkin = player.trail = "default";
        player.position = position;
        player.time = time;
        return player;
    }
    // A race that has just begun and lasts two minutes, so it can't run out during a test.
    static Race MakeRace(std::vector<RacePlayer> players) {
        Race race;
        race.state = RaceState::RUNNING;
        race.startDate = ServerTime::Steady();
        race.durationSeconds = 120;
        race.players = std::move(players);
        return race;
    }

    // A label that can't be seen reads as empty text, so a comparison fails with a message instead
    // of a null pointer.
    std::string Read(std::string_view label) {
        Object* seen = Seen(label);
        return seen ? seen->Get<Label>()->Text() : "";
    }
    // The texts of that label in all rows, from top to bottom.
    std::vector<std::string> ReadRows(std::string_view label) {
        std::vector<RacePlayerItem*> rows;
        Interface::Current().Canvases().front()->object->CollectInTree(rows);
        std::vector<std::string> texts;
        for (RacePlayerItem* row : rows) {
            Object* element = row->object->FindInTree(label);
            // A hidden label gives an empty text rather than being left out, so the entries stay
            // in step with the rows.
            texts.push_back(element->IsActiveInTree() ? element->Get<Label>()->Text() : "");
        }
        return texts;
    }

    std::shared_ptr<Context> context = std::make_shared<Context>();
};

TEST_F(ResultPagesTest, StandingsFollowTheRace) {
    // Times are derived from the places: place 0 has 21.000, place 1 has 21.500, and -1 has no
    // time.
    auto race = [](int a, int b, int c) {
        return MakeRace(
            {Player<RacePlayer>(1, a, a < 0 ? 0 : 21000 + a * 500),
             Player<RacePlayer>(2, b, b < 0 ? 0 : 21000 + b * 500),
             Player<RacePlayer>(3, c, c < 0 ? 0 : 21000 + c * 500)});
    };
    // A is still running, B is second and C first, so the rows stand in the opposite order to the
    // record.
    Enter(GameMode::RACE, &Context::race, race(-1, 1, 0));
    auto& standings = Dialogs::Get<RacePositionsUIBase>();
    standings.Open();
    Wait(0.3);
    EXPECT_THAT(ReadRows("displayNameLabel"), ElementsAre("C", "B", "A"));
    EXPECT_THAT(ReadRows("timeLabel"), ElementsAre("21.000", "21.500", "--:---"));
    EXPECT_THAT(ReadRows("timeDifferenceLabel"), ElementsAre("", "+0.500", ""));

    // While the rows move only the newest of what comes waits.
    standings.UpdateRaceUI(race(0, 1, 2));
    // The first update sets the rows moving, this one waits, and the next takes its place. The end
    // must be the order of the last update.
    standings.UpdateRaceUI(race(1, 0, 2));
    standings.UpdateRaceUI(race(2, 1, 0));
    Wait(1.25);  // for two moves, not three
    EXPECT_THAT(ReadRows("displayNameLabel"), ElementsAre("C", "B", "A"));

    // Whoever leaves is gone at once. Opened anew, the list begins anew.
    standings.UpdateRaceUI(MakeRace({Player<RacePlayer>(2, 0, 1)}));
    // Far too short for a move, so the other rows must have been removed without one.
    Wait(0.1);
    EXPECT_THAT(ReadRows("displayNameLabel"), ElementsAre("B"));
    standings.UpdateRaceUI(race(2, 1, 0));
    // Closed while an update has just come in: after reopening, the list must show that update and
    // not the single row from before.
    standings.Close();
    standings.Open();
    Wait(1);
    EXPECT_THAT(ReadRows("displayNameLabel"), ElementsAre("C", "B", "A"));
}

TEST_F(ResultPagesTest, WinnersStandAlone) {
    struct Case {
        std::vector<int> positions;
        QueueType queue;
        int winner;
        bool isDraw;
    };
    // A winner of 0 means nobody. A shared first place is a draw in the main queue. Two players
    // who both fail to finish draw in a competitive 1v1 but not in the main queue, and one player
    // alone can't draw.
    for (const auto& [positions, queue, winner, isDraw] : std::vector<Case>{
             {{}, QueueType::MAIN, 0, false},
             {{0}, QueueType::MAIN, 1, false},
             {{-1}, QueueType::COMPETITIVE_1V1, 0, false},
             {{0, 1}, QueueType::MAIN, 1, false},
             {{0, 0}, QueueType::MAIN, 0, true},
             {{-1, -1}, QueueType::MAIN, 0, false},
             {{-1, -1}, QueueType::COMPETITIVE_1V1, 0, true},
         }) {
        std::vector<RacePlayer> players;
        // The ids count up from 1 in the order of the positions, so the expected winner is the
        // index plus one.
        for (int position : positions)
            players.push_back(Player<RacePlayer>(int(players.size()) + 1, position));
        const auto result = Standings::GetWinner(players, queue);
        EXPECT_EQ(result.winner ? result.winner->playerId : 0, winner);
        EXPECT_EQ(result.isDraw, isDraw);
        const Race race = MakeRace(players);
        // The leader of a running race must be the same player, or nobody when the first place is
        // shared.
        const auto* leader = FindLeader(race);
        EXPECT_EQ(leader ? leader->playerId : 0, winner) << "while the race goes on";
    }
}

TEST_F(ResultPagesTest, ARaceEndsWithEmotesAndWhatItHasBrought) {
    Race race = MakeRace({Player<RacePlayer>(1, 0, 21000), Player<RacePlayer>(2, 1, 22000)});
    race.state = RaceState::ENDED;
    // Just the local player gets a result. It brings a higher league, so the promotion page comes
    // between the finish and the rewards.
    RacePlayerResult& result = race.players[0].result.emplace();
    result.league = "bronze_1";
    result.prevLeague = "bronze_2";
    result.trophyChange = 8;
    // The numbers have to agree, 100 and 8 make 108, because the reward page shows both the change
    // and the sum.
    result.prevTrophies = 100;
    result.trophies = 108;
    result.tokenChange.tokensUsed = 5;
    Enter(GameMode::RACE, &Context::race, race);
    auto& page = Dialogs::Get<RaceFinishedUIBase>();
    // Opened with true the page plays its sequence first and holds the way on back; the next test
    // opens it with false.
    page.Open(true);
    Wait(1);
    EXPECT_EQ(Read("titleLabel"), "A wins!");
    EXPECT_FALSE(Seen("nextButton"));
    Wait(5);
    // Going back must not skip the page.
    PressBack();
    EXPECT_TRUE(page.IsOpen());
    EXPECT_FALSE(Seen("openPanelButton")) << "there is nothing in it yet";

    LocalData::Instance().lastSentEmotes = {"gasp", "cool", "crying", "gg"};
    // The newest emote goes to the front and the list keeps four, so gg drops out. The emote is
    // also written to the player's own record at once.
    Dialogs::Get<RaceFinishedUIBase>().object->GetInTree<EmoteBar>()->SendEmote("love");
    EXPECT_THAT(LocalData::Instance().lastSentEmotes, ElementsAre("love", "gasp", "cool", "crying"));
    EXPECT_EQ(Context::Instance()->race->players[0].emote, "love");
    // Not the name of an emote but a path to another picture. It is ignored, and the record stays
    // empty.
    page.ShowEmote(2, "../skins/fox");
    EXPECT_EQ(Context::Instance()->race->players[1].emote, "");
    Wait(0.5);
    EXPECT_FALSE(Seen("shortcutContainer"));

    // A new league, the rewards, the menu.
    Tap(*Seen("nextButton"));
    Wait(1);
    EXPECT_TRUE(Dialogs::Get<LeaguePromotionUI>().IsOpen());
    EXPECT_FALSE(Seen("nextButton"));
    // The number of the new league appears late in the animation, so it is read only after the
    // wait.
    Wait(4);
    EXPECT_EQ(Read("leagueNumberLabel"), "1");
    Tap(*Seen("nextButton"));
    Wait(12);
    EXPECT_TRUE(Dialogs::Get<RaceRewardUI>().IsOpen());
    EXPECT_TRUE(CanRead("108"));
    EXPECT_EQ(Read("trophyChangeLabel"), "+8");
    // Set by hand to see that leaving the rewards clears it, as the result has then been shown.
    LocalData::Instance().pendingRaceResultVisualisation = true;
    Tap(*Seen("nextButton"));
    Wait(0.5);
    EXPECT_FALSE(Dialogs::Get<RaceRewardUI>().IsOpen());
    EXPECT_FALSE(LocalData::Instance().pendingRaceResultVisualisation);
}

TEST_F(ResultPagesTest, AnEndedRaceIsShownAtOnce) {
    // Nobody has finished, so the title names no winner; with no sequence to wait for, the button
    // is there after 0.3 seconds.
    Enter(GameMode::RACE, &Context::race, MakeRace({Player<RacePlayer>(1, -1), Player<RacePlayer>(2, -1)}));
    Dialogs::Get<RaceFinishedUIBase>().Open(false);
    Wait(0.3);
    EXPECT_EQ(Read("titleLabel"), Localization::Get("no_winner"));
    EXPECT_FALSE(Seen("shortcutContainer"));
    Tap(*Seen("nextButton"));
    EXPECT_FALSE(Dialogs::Get<RaceFinishedUIBase>().IsOpen());
}

TEST_F(ResultPagesTest, NobodyIsLeftWithoutAWayOn) {
    Enter(GameMode::RACE, &Context::race, MakeRace({}));
    auto& page = Dialogs::Get<RaceFinishedUIBase>();
    page.Open(true);
    auto& frame = *page.object->GetInTree<ResultFrame>();
    frame.Begin();
    // Stands for a page whose sequence breaks off with an exception after a tenth of a second.
    auto fail = []() -> Routine {
        co_await RealSeconds(0.1);
        throw MissingValueError("what was to be shown");
    };
    // The way on must open when the routine ends, even by an exception. Otherwise the player would
    // be stuck on the page, since going back doesn't close it.
    frame.LeadOnAfter(frame.Run(fail()));
    EXPECT_FALSE(Seen("nextButton"));
    Wait(0.3);
    EXPECT_TRUE(Seen("nextButton"));
}

TEST_F(ResultPagesTest, ARatingFillsLeagueAfterLeague) {
    auto& page = Dialogs::Get<RaceEloRewardUI>();
    // From 980 to 1060 the rating passes the step at 1000, so the bar has to fill up once and
    // begin again in the next league.
    page.Open(
        {.eloChange = 80, .elo = 1060, .leagueNum = 3, .prevElo = 980, .leagueSteps = {0, 500, 1000, 1500}});
    Wait(1);
    EXPECT_EQ(Read("eloChangeLabel"), "+80");
    EXPECT_FALSE(Seen("nextButton"));
    Wait(6);
    EXPECT_TRUE(Seen("nextButton"));
    EXPECT_TRUE(CanRead("1060"));
    page.Close();
    // Who has fallen a little below a league keeps it: bronze 1 leads to silver 3, also on the way back.
    for (int elo : {952, 1010}) {
        // The change is worked out from 976: 952 gives -24 and 1010 gives 34. Start and first
        // target lie below the step at 1000, yet the league number is 3 throughout.
        page.Open({elo - 976, elo, 3, 976, 3, {0, 500, 1000, 1500}});
        Object& next = *page.object->FindInTree("nextLeagueIcon");
        EXPECT_EQ(next.FindInTree("numberLabel")->Get<Label>()->Text(), "3") << elo;
        page.Close();
    }
    // Settings may lack the steps.
    page.Open({.eloChange = 5, .elo = 10, .leagueNum = 99, .prevElo = 5});
    // With no steps there is nothing to fill, and the button must still come.
    Wait(5);
    EXPECT_TRUE(Seen("nextButton"));
}

TEST_F(ResultPagesTest, TeamsWinTogether) {
    TeamRace race;
    // Players of the winning team stand in reverse order, so the page has to sort them: first by
    // team, then by place. Their times of 22.000 and 21.000 average 21.500.
    race.teams = {
        {.id = 1, .position = -1, .players = {Player<TeamRacePlayer>(1, -1)}},
        {.id = 7,
         .position = 0,
         .players = {Player<TeamRacePlayer>(2, 1, 22000), Player<TeamRacePlayer>(3, 0, 21000)}}};
    for (TeamRaceTeam& team : race.teams) {
        // The players carry the team's id themselves as well, so it is filled in from the team to
        // keep the two equal.
        for (TeamRacePlayer& player : team.players) player.teamId = team.id;  // 7 has no colour of its own
    }
    Enter(GameMode::TEAM_RACE, &Context::teamRace, race);
    auto& page = Dialogs::Get<TeamRaceFinishedUIBase>();
    page.Open();
    Wait(1);
    EXPECT_EQ(Read("titleLabel"), "Team 7 wins!");
    EXPECT_THAT(ReadRows("displayNameLabel"), ElementsAre("C", "B", "A"));
    EXPECT_TRUE(CanRead("21.500"));  // on average
    // Addressed by the id of the player, not by the row.
    page.ShowEmote(3, "gg");
    Wait(0.1);
    EXPECT_TRUE(Seen("emoteView"));
}

TEST_F(ResultPagesTest, RoundsLeadToTheNextAndToTheEnd) {
    RoundsRace race;
    race.roundCount = 3;
    // Rounds count from 0, so this is the second of three and the page announces round 3.
    race.round = 1;
    race.state = RoundsRaceState::ROUND_END;
    race.stateChangeDate = ServerTime::Steady();
    race.roundEndDurationSeconds = 60;
    // The places oppose each other: A won this round, but team 2 leads overall. The rows follow
    // the round and the title at the end follows the teams, so mixing them up would show.
    race.teams = {
        {.id = 1, .position = 1, .players = {Player<RoundsRacePlayer>(1, 0, 21000)}},
        {.id = 2, .position = 0, .players = {Player<RoundsRacePlayer>(2, 1, 22000)}}};
    // Points per round: the last entry is the gain of 3, and both together make the total of 4. A
    // player without entries must read as zero.
    race.teams[0].players[0].points = {1, 3};  // nobody has won points yet in the other
    Enter(GameMode::ROUNDS_RACE, &Context::roundsRace, race);
    auto& page = Dialogs::Get<RoundsRaceRoundFinishedUIBase>();
    page.Open();
    Wait(2);
    EXPECT_THAT(ReadRows("gainLabel"), ElementsAre("+3", "+0"));
    EXPECT_THAT(ReadRows("totalLabel"), ElementsAre("(4)", "(0)"));
    EXPECT_TRUE(Read("nextPhaseLabel").starts_with("Round 3 starts in"));
    // This test has no connection to a server, and the page says so.
    EXPECT_TRUE(Seen("lostConnectionGo"));
    // The race still goes on, so going back asks first.
    PressBack();
    EXPECT_TRUE(CanRead(Localization::Get("leave_race_confirm")));
    AlertController::Instance().Close();
    // The same page turns into the final result, which has its own wait before the button appears.
    page.ShowEndRace(race);
    Wait(2);
    EXPECT_EQ(Read("titleLabel"), "Team 2 wins!");
    EXPECT_FALSE(Seen("nextButton"));
    Wait(3);
    EXPECT_TRUE(Seen("nextButton"));
}

TEST_F(ResultPagesTest, ACupCountsItsEmotes) {
    Cup cup;
    cup.state = CupState::ROUND;
    cup.playerId = 1;
    cup.playerCount = 1;
    cup.divisionCount = 1;
    // One player is out and the two winners are listed by place, while the cup itself is still in
    // a round.
    cup.eliminatedPlayers = {Player<CupPlayer>(3, 2, 24000)};
    cup.divisionWinners = {Player<CupPlayer>(2, 0, 22000), Player<CupPlayer>(1, 1, 23000)};
    Enter(GameMode::CUP, &Context::cup, cup);
    auto& page = Dialogs::Get<CupRoundFinishedUIBase>();
    page.Open();
    // The winners are presented one after another, so this page takes longer than the others.
    Wait(11);
    EXPECT_EQ(Read("titleLabel"), "Division 1") << "the others go on";
    EXPECT_EQ(Read("winnerLabel"), "Winner of division 1");
    EXPECT_TRUE(Seen("spectateButton"));
    EXPECT_TRUE(Seen("shortcutContainer"));
    std::vector<std::string> emotes{"angry",    "cool", "crying", "gasp",     "gg",        "happy",
                                    "laughing", "love", "sleepy", "thinking", "thumbs_up", "wow"};
    // Twelve different emotes make twelve tiles. The second wow raises the count on its tile to 2,
    // and the unknown name adds nothing.
    for (const std::string& emote : emotes) page.ShowEmote(5, emote);
    page.ShowEmote(6, "wow");
    page.ShowEmote(6, "no such emote");
    std::vector<Object*> tiles;
    for (Object* tile : Seen("emoteContainer")->Children()) {
        // Hidden children are passed over, so the number is that of the tiles in use.
        if (tile->IsActive()) tiles.push_back(tile);
    }
    ASSERT_EQ(tiles.size(), emotes.size());
    EXPECT_EQ(tiles.back()->FindInTree("countLabel")->Get<Label>()->Text(), "2");

    EXPECT_TRUE(Seen("homeButton"));
    // Changed in the context, not in the local cup, which was copied by Enter(). The open page
    // must notice it within a few frames.
    context->cup->state = CupState::ROUND_END;
    context->cup->lastRound = true;
    Wait(0.1);
    EXPECT_TRUE(Seen("menuButton"));
    EXPECT_FALSE(Seen("homeButton")) << "nothing is left that one could leave";
}

// Nobody has qualified, or the player comes back while the next round goes on.
TEST_F(ResultPagesTest, ACupHasNoWinnerOnlyOnceItIsOver) {
    Cup cup;
    cup.eliminated = true;
    for (const CupState state : {CupState::ENDED, CupState::ROUND}) {
        cup.state = state;
        // Nobody left in the cup that has ended, three still playing in the one that goes on.
        // Having no winner yet is a result in the first case alone.
        cup.playerCount = state == CupState::ROUND ? 3 : 0;
        Enter(GameMode::CUP, &Context::cup, cup);
        Dialogs::Get<CupRoundFinishedUIBase>().Open();
        Wait(4);
        EXPECT_EQ(CanRead("No winner"), state == CupState::ENDED);
        Dialogs::Get<CupRoundFinishedUIBase>().Close();
    }
}

TEST_F(ResultPagesTest, OwnPlacesStandBelowTheWinnersOfTheSameDivision) {
    Cup cup;
    cup.state = CupState::ROUND;
    // Not among the winners, so an own row can come only from the position in the cup.
    cup.playerId = 9;
    cup.playerCount = 1;
    cup.divisionCount = 2;
    cup.spectating = true;
    cup.divisionWinners = {Player<CupPlayer>(2, 0, 22000), Player<CupPlayer>(1, 1, 23000)};
    for (const int position : {6, -1}) {
        cup.position = position;
        Enter(GameMode::CUP, &Context::cup, cup);
        Dialogs::Get<CupRoundFinishedUIBase>().Open();
        Wait(11);
        // A place of 6 gives the player a row of their own; -1 means no place, and so no row.
        EXPECT_EQ(bool(Seen("localPlayerItem")), position >= 0);
        Dialogs::Get<CupRoundFinishedUIBase>().Close();
    }
}

TEST_F(ResultPagesTest, WhoeverWatchesACupWaitsForTheRoundThatComes) {
    Cup cup;
    cup.state = CupState::QUALIFICATION_END;
    cup.round = -1;
    cup.eliminated = true;
    Enter(GameMode::CUP, &Context::cup, cup);
    Dialogs::Get<CupQualificationFinishedUIBase>().Open();
    Wait(4);
    // The cup moves on while the page of the qualification is still open.
    context->cup->state = CupState::ROUND_END;
    context->cup->round = 1;  // two have passed
    Tap(*Seen("spectateButton"));
    Wait(0.1);
    // Tapping just sends the wish. The button goes once the record says that the player is
    // watching.
    EXPECT_TRUE(Seen("spectateButton")) << "the server hasn't heard it";
    context->cup->spectating = true;
    Wait(0.1);
    EXPECT_FALSE(Seen("spectateButton"));
    // Round 1 counted from 0 is the second, so the next is the third.
    EXPECT_THAT(Read("nextRoundLabel"), testing::StartsWith("Round 3 "));
    context->cup->round = 2;
    // With round 2 in the record the label would move on to round 4. A page that is closing must
    // keep its text, so it is read after 0.05 seconds.
    Dialogs::Get<CupQualificationFinishedUIBase>().Close();
    Wait(0.05);
    EXPECT_THAT(Read("nextRoundLabel"), testing::StartsWith("Round 3 ")) << "while it fades";
    Dialogs::Get<CupQualificationFinishedUIBase>().Open();
    Wait(4);
    Tap(*Seen("menuButton"));
    EXPECT_FALSE(Dialogs::Get<CupQualificationFinishedUIBase>().IsOpen());
}

TEST_F(ResultPagesTest, WhoWatchesChoosesWhom) {
    context->spectator = true;
    Enter(
        GameMode::RACE, &Context::race,
        MakeRace({Player<RacePlayer>(1, 0), Player<RacePlayer>(2, 1), Player<RacePlayer>(3, 2)}));
    GameScreen& screen = GameScreen::Instance();
    // The game screen is used without being opened through the menus, so it gets an empty level to
    // work with.
    screen.LevelData = std::make_shared<LevelData>();
    auto& hud = Dialogs::Get<GameUI>();
    hud.Open(screen);
    Wait(0.1);
    std::string order;
    // Five steps forwards give 1, 2, 3, 0, 1, and four back give 0, 3, 2, 1. The 0 between the
    // last and the first player stands for following nobody.
    for (int n = 0; n < 5; ++n) {
        Tap(*Seen("nextPlayerButton"));
        order += std::to_string(screen.match->spectating->FollowedPlayerId);
    }
    for (int n = 0; n < 4; ++n) {
        Tap(*Seen("prevPlayerButton"));
        order += std::to_string(screen.match->spectating->FollowedPlayerId);
    }
    EXPECT_EQ(order, "123010321");
    Wait(0.1);
    EXPECT_EQ(Read("spectateDisplayNameLabel"), "A");
    EXPECT_EQ(Read("positionLabel"), "1<size=60%>/3</size>");
    // Whoever was followed has left.
    context->race->players.erase(context->race->players.begin());
    // The followed player is no longer in the race, so the step falls back to nobody.
    Tap(*Seen("prevPlayerButton"));
    EXPECT_EQ(screen.match->spectating->FollowedPlayerId, 0);

    // Whoever was removed from the lobby stays in the record of its game.
    context->origin = ContextOrigin::LOBBY;
    Session().Lobby = std::make_shared<Lobby>();
    Session().Lobby->state = LobbyState::GAME;
    Session().Lobby->members.resize(1);
    Session().Lobby->members[0].playerId = 3;
    Spectating& spectating = *screen.match->spectating;
    // Player 3 is a member of the lobby and stays followed. Player 2 is still in the race record
    // but not in the lobby, and is let go.
    for (int playerId : {3, 2}) {
        spectating.Follow(playerId);
        spectating.LetGoOfWhoLeft();
        EXPECT_EQ(spectating.FollowedPlayerId, playerId == 3 ? 3 : 0);
    }
    // From nobody the first player in the race would be 2, who is passed over for the same reason.
    Tap(*Seen("nextPlayerButton"));
    EXPECT_EQ(spectating.FollowedPlayerId, 3);
    // The session isn't part of the fixture, so the lobby is taken out again.
    Session().Lobby = nullptr;
}

TEST_F(ResultPagesTest, ARaceIsNotLeftUnasked) {
    int left = 0;
    // Counts how often leaving went through, which tells asking first from leaving at once.
    const auto leave = [&] { AskToLeaveRace([&] { ++left; }); };
    Session().UserRoom = std::make_shared<UserRoom>();
    Session().UserRoom->raceId = "race";
    // The room names a race, but no game is open, so there is nothing to ask about.
    leave();
    EXPECT_EQ(left, 1) << "the player has left it already";

    context->webSocketUrl = "ws://127.0.0.1:1";
    context->race = std::make_shared<Race>(MakeRace({Player<RacePlayer>(1, -1)}));
    context->gameParams = std::make_shared<RaceGameParams>();
    Screens::Instance().OpenGame(std::make_shared<LevelData>(), context);
    // Now an unfinished race is open and the room still names it, so the counter stays at 1 until
    // the player confirms.
    leave();
    EXPECT_EQ(left, 1);
    EXPECT_TRUE(CanRead(Localization::Get("leave_race_confirm_lose_trophies")));
    AlertController::Instance().Close();
    // An empty race id means that the race has ended for the player, who can go without being
    // asked.
    Session().UserRoom->raceId.clear();
    leave();
    EXPECT_EQ(left, 2) << "it is over";
    Screens::Instance().OpenMenu([] {});
    Session().UserRoom = nullptr;
}

TEST_F(ResultPagesTest, AnAdvertisementMayComeBeforeTheMenu) {
    AdService::Set(std::make_unique<FakeAdService>());
    AdController& ads = AdController::Instance();
    ads.Initialize(true);
    Wait(0.1);
    // Closes an advertisement if one is open and tells whether there was one. The waits give it
    // time to appear and the page behind it time to react.
    const auto endAd = [&] {
        Wait(0.1);
        auto* ad = Dialogs::FindOpen<FakeAdUI>();
        if (ad) ad->OnClickAdCanceled();
        Wait(0.1);
        return ad != nullptr;
    };
    Race race = MakeRace({Player<RacePlayer>(1, 0)});
    race.players[0].result.emplace().showAd = true;
    Enter(GameMode::RACE, &Context::race, race);
    auto& page = Dialogs::Get<RaceRewardUI>();
    page.Open();
    // The page stays open behind the advertisement and closes when that has ended.
    page.OnClickNext();
    EXPECT_TRUE(page.IsOpen());
    EXPECT_TRUE(endAd());
    EXPECT_FALSE(page.IsOpen());

    // After long practice, which may come in pieces. Who only looks into a level isn't interrupted.
    Session().User->startAppVersion = "1.8.0";
    Session().ServerConstants->minPracticeTimeSeconds = 10;
    Session().ServerConstants->maxPracticeTimeSeconds = 300;
    std::string shown;
    // Times below 10 don't count, the others add up to 300: 200 and 90 make 290, the 9 is ignored,
    // and 20 makes 310, which brings the advertisement. If the short ones counted, it would come
    // one step earlier. Afterwards the sum begins anew, so the last 20 brings nothing.
    for (double seconds : {9.0, 200.0, 90.0, 9.0, 20.0, 20.0}) {
        ads.LeavePractice(seconds);
        shown += endAd() ? "+" : "-";
    }
    EXPECT_EQ(shown, "----+-");
    // The service is shared, so the plain one is put back and started for whatever runs next.
    AdService::Set(std::make_unique<AdService>());
    ads.Initialize(true);
    Wait(0.1);
}

TEST_F(ResultPagesTest, AnAutorunIsWrittenStepByStep) {
    Enter(GameMode::PRACTICE, &Context::practice, Practice());
    GameScreen::Instance().LevelData = std::make_shared<LevelData>();
    auto& list = Dialogs::Get<AutorunListUI>();
    list.Open();
    list.OnClickNew();
    auto& editor = Dialogs::Get<AutorunUI>();
    ASSERT_TRUE(editor.IsOpen());
    // Collected anew for each use, because adding and deleting steps changes the rows.
    auto steps = [&] {
        std::vector<AutorunStepItem*> rows;
        editor.object->CollectInTree(rows);
        return rows;
    };
    // Shows the frame at which each step begins, which is the sum of the lengths before it.
    auto positions = [&] {
        std::vector<std::string> texts;
        for (AutorunStepItem* step : steps()) {
            texts.push_back(step->object->FindInTree("framePositionLabel")->Get<Label>()->Text());
        }
        return texts;
    };
    steps()[0]->OnClickDelete();  // one is left
    // The new step has jump set in its input, so it isn't an empty one.
    steps()[0]->OnClickAddAfter();
    EXPECT_TRUE(AutorunUI::Edited().steps[1].inputState.jump);
    // Less than one frame, no number, or one too large: all are refused, and the first step keeps
    // its length of 1, as the positions 0 and 1 show.
    for (const char* refused : {"0.7", "x", "1e30", "nan"}) steps()[0]->OnChangeFrames(refused);
    EXPECT_THAT(positions(), ElementsAre("0", "1"));
    // A fraction above one frame is accepted and cut to 2.
    steps()[0]->OnChangeFrames("2.5");
    // Starting at frame 2 this leads to 2147483010, and one more step to 2147483011, close below
    // the largest 32-bit number. Rounding to a float on the way would show in the last digits.
    steps()[1]->OnChangeFrames("2147483008");
    steps()[1]->OnClickAddAfter();
    steps()[2]->OnClickAddAfter();
    EXPECT_THAT(positions(), ElementsAre("0", "2", "2147483010", "2147483011"));
    // A name can't be empty, so the default takes its place.
    editor.OnChangeName("");
    EXPECT_EQ(AutorunUI::Edited().name, "Autorun");
    editor.Close();
}

TEST_F(ResultPagesTest, BotRunsSpreadOverTheirTimes) {
    std::vector<BotRun> runs;
    // The time of 0 belongs to a run that didn't finish. It must stay out of the scale, which
    // would otherwise reach down to zero.
    for (int64_t time : {10200, 10400, 11900, 12000, 0}) {
        BotRun& run = runs.emplace_back();
        run.id = std::to_string(time);
        run.time = time;
    }
    auto& dialog = Dialogs::Get<BotRunInfoUI>();
    dialog.Open(runs);
    Wait(0.3);
    auto countBars = [&] {
        std::vector<FinishedBotRunGroupItem*> bars;
        dialog.object->CollectInTree(bars);
        return bars.size();
    };
    EXPECT_EQ(countBars(), 5u);
    // The slowest time is on the left and the fastest on the right. The scale runs to rounded
    // values, so it ends at 10.000 though the best run has 10.200.
    EXPECT_EQ(Read("finishedRunsXScaleMinLabel"), "12.000");
    EXPECT_EQ(Read("finishedRunsXScaleMaxLabel"), "10.000");
    EXPECT_EQ(Read("finishedRunsYScaleMaxLabel"), "2");
    // A time this large would ask for an immense number of bars. The dialog has to stop at its
    // limit, and opening it again must replace the old bars rather than add to them.
    runs.front().time = int64_t(1) << 60;
    dialog.Open(runs);
    EXPECT_EQ(countBars(), size_t(BotRunInfoUI::MAX_BARS));
}

}
