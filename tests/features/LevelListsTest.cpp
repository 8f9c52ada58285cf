// Levels of players, rankings and runs as a player looks through them, with answers that come late or not at
// all.
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/ScrollView.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Base64.h"
#include "engine/files/Picture.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelView.h"
#include "src/features/events/CupUI.h"
#include "src/features/levels/DailyLevelSubmissionListUI.h"
#include "src/features/levels/LevelPages.h"
#include "src/features/levels/OfficialLevelListView.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/Localization.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

using testing::HasSubstr;

// Opens dialogs of the client and plays the backend by hand: what a dialog asks for waits in
// requests->open until a test answers it, lets it fail or calls its callback. Answer takes the
// oldest open request, so answers are given in the order in which the dialogs asked. The
// constructor prepares the session that the dialogs read, and tests change it through data. Wait
// and Click let time pass before the screen is read.
class LevelListsTest : public ShellFixture {
protected:
    LevelListsTest() {
        // A controller that is already there has to go before RequestsInTest takes its place.
        // FindInstance may also find none.
        if (auto* real = RequestController::FindInstance()) real->Destroy();
        requests = Object::Make(runtime.Scenes().front()->Root())->Add<RequestsInTest>();
        data.User = std::make_shared<User>();
        data.User->id = "me";
        // Season 5 leaves earlier ones to page back to, as the ranking test does down to season 3.
        // It ends a day from now, so it is still running during a test.
        data.CurrentSeason =
            std::make_shared<Season>(Season{.season = 5, .endDate = DateTime::Now() + TimeSpan::FromDays(1)});
        data.UserProgressParts.clear();
        Context::ResetContext();
    }

    // Numbers the levels upwards from the first argument: Levels(20, 20) holds "Level 20" to
    // "Level 39", with the ids "level20" to "level39".
    static Json Levels(int from, int count) {
        Json levels = Json::List();
        for (int n = from; n < from + count; ++n) {
            Level level;
            level.id = "level" + std::to_string(n);
            level.name = "Level " + std::to_string(n);
            level.version = 1;
            levels.Add(ToJson(level));
        }
        return levels;
    }
    // The object must be on screen, as the result of Seen is dereferenced at once. The tenth of a
    // second afterwards lets the dialog act on the tap.
    void Click(const char* name) {
        Tap(*Seen(name));
        Wait(0.1);
    }

    DataController& data = Session();
    RequestsInTest* requests = nullptr;
};

// Three orders are asked for before one is answered: the one shown on opening, then hot, then top.
// An answer belongs to the order it was asked for, so the first two stay unseen while top is on
// view.
TEST_F(LevelListsTest, EachOrderKeepsItsLevels) {
    Dialogs::Get<LevelBrowserUIBase>().Open();
    Wait(0.5);
    EXPECT_THAT(requests->Asked(), HasSubstr(R"("sortOrder":"dailyFeatureDate","sortDirection":"desc")"));
    Click("hot");
    Click("top");
    ASSERT_EQ(requests->open.size(), 3u);
    requests->Answer({{"levels", Levels(0, 1)}});
    requests->Answer({{"levels", Levels(100, 20)}});
    Wait(0.1);
    EXPECT_FALSE(CanRead("Level 0") || CanRead("Level 100")) << "the answers are for other orders";
    requests->Answer({{"levels", Levels(200, 1)}});
    Wait(0.1);
    EXPECT_TRUE(CanRead("Level 200"));

    // This answer came while top was on view. It is readable now without another one, so the list
    // for hot has kept it.
    Click("hot");
    EXPECT_TRUE(CanRead("Level 100"));
    Click("hot");  // the other way round
    EXPECT_THAT(requests->Asked(), HasSubstr(R"("sortOrder":"hotScore","sortDirection":"asc")"));
}

TEST_F(LevelListsTest, AfterAGameTheListIsAtTheSamePlace) {
    auto& browser = Dialogs::Get<LevelBrowserUIBase>();
    browser.Open();
    Wait(0.5);
    requests->Answer({{"levels", Levels(0, 20)}});
    Wait(0.1);
    // Position 0 is the end of the list, where the button for more levels is.
    Seen("levelList")->GetInTree<ScrollView>()->SetVerticalPosition(0);
    Wait(0.1);
    Click("loadMoreButton");
    requests->Answer({{"levels", Levels(20, 20)}});
    Wait(0.1);
    Seen("levelList")->GetInTree<ScrollView>()->SetVerticalPosition(0);
    Wait(0.1);
    EXPECT_TRUE(CanRead("Level 39"));
    browser.Close();
    Wait(0.5);
    // Closing, a new context and opening again are what a game in between does to the browser.
    Context::ResetContext();

    browser.Open();
    Wait(0.5);
    // Both pages are asked for again, so two answers are needed. The first page alone ends at
    // Level 19 and could not bring back the old place.
    requests->Answer({{"levels", Levels(0, 20)}});
    requests->Answer({{"levels", Levels(20, 20)}});
    Wait(0.1);
    // The test has not scrolled since the browser was opened again: the place near Level 39 comes
    // from before.
    EXPECT_TRUE(CanRead("Level 39"));
    EXPECT_FALSE(CanRead("Level 0"));
}

// On a young server most days have none. The next one is chosen soon after midnight.
TEST_F(LevelListsTest, ADayWithoutALevelIsQuiet) {
    const DateTime today = DateTime::Now().Date();
    // The date of the level decides what the daily list does next, so it is what changes from one
    // answer to the next.
    const auto answer = [&](DateTime day) {
        Json levels = Levels(0, 1);
        levels.GetElements()[0].Set("dailyFeatureDate", ToJson(day));
        requests->Answer({{"levels", levels}});
        Wait(0.1);
    };
    // Noon keeps midnight twelve hours away, so the 30 seconds of waiting below don't run into the
    // next day.
    ServerTime::Set(today + TimeSpan::FromHours(12));
    Dialogs::Get<LevelBrowserUIBase>().Open();
    Wait(0.5);
    Click("hot");
    Context::ResetContext();  // as after a game: all lists are asked for anew
    Dialogs::Get<LevelBrowserUIBase>().Open();
    // Drops what opening has asked for. Otherwise the next answer would go to an older request
    // than the one that daily sends.
    requests->open.clear();
    Click("daily");
    // A level from three days ago is a complete answer and not a failure: no further request
    // follows in 30 seconds, and the header stands there without a timer.
    answer(today - TimeSpan::FromDays(3));
    Wait(30);
    EXPECT_TRUE(requests->open.empty());
    EXPECT_TRUE(Seen("dailyHeaderGo"));
    EXPECT_FALSE(Seen("dailyTimer"));

    const DateTime midnight = today + TimeSpan::FromDays(1);
    ServerTime::Set(midnight);
    // The request doesn't come right at midnight: there is none in the first 10 seconds, and
    // exactly one after 17.
    Wait(10);
    EXPECT_TRUE(requests->open.empty());
    Wait(7);
    ASSERT_EQ(requests->open.size(), 1u);
    EXPECT_TRUE(Seen("dailyHeaderGo")) << "what is known stays until the answer comes";
    // The old level again means that the new one isn't chosen yet, so the list asks once more
    // within 45 seconds. A level dated midnight then ends the asking.
    answer(today - TimeSpan::FromDays(3));
    Wait(45);
    ASSERT_EQ(requests->open.size(), 1u) << "it may come late";
    answer(midnight);
    EXPECT_TRUE(Seen("dailyTimer"));
    Wait(30);
    EXPECT_TRUE(requests->open.empty());
    // The time is set by a static call and would stay shifted for the tests that follow.
    ServerTime::Set(DateTime::Now());
}

TEST_F(LevelListsTest, ReviewersSeeTheNewVersionBeforeTheyAcceptIt) {
    // The dialog sends two requests, for the counts and for the list, and they are answered in
    // that order. The thumbnail is as many pixels wide as the version number, at four bytes a
    // pixel: version 3 gives 3 by 1 pixels from 12 bytes. So the picture tells which version it
    // belongs to.
    const auto answer = [&](int version) {
        const DailyLevelSubmission submission{
            .id = "hills",
            .levelId = "hills",
            .levelVersion = version,
            .levelThumbnail = ToBase64(EncodePng({version, 1, Bytes(size_t(version) * 4)}))};
        requests->Answer({{"pendingTotalCount", 1}, {"queuedTotalCount", 0}});
        requests->Answer({{"dailyLevelSubmissions", ToJson(std::vector{submission})}});
        Wait(0.5);
    };
    requests->open.clear();
    Dialogs::Get<DailyLevelSubmissionListUIBase>().Open();
    answer(2);
    std::vector<DailyLevelSubmissionItem*> cards;
    Interface::Current().Canvases().front()->object->CollectInTree(cards);
    ASSERT_EQ(cards.size(), 1u);
    // The long press brings up the choices for the card, among them the one that is tapped next.
    cards[0]->OnLongPressTooltip();
    TapText(Localization::Get("accept") + " (race)");
    EXPECT_THAT(requests->Asked(), HasSubstr(R"("levelVersion":2)"));
    // After this refusal the dialog loads counts and list again, which is why answer(3) finds two
    // requests to answer.
    requests->Refuse("INVALID_VERSION");
    answer(3);
    EXPECT_TRUE(CanRead("v3"));
    // The id is "hills" both times. A picture kept under the id alone would still be 2 pixels
    // wide.
    EXPECT_EQ(Seen("thumbnailImage")->Get<Image>()->GetSprite()->texture->Size().x, 3);
}

TEST_F(LevelListsTest, LikedLevelsGoOnAfterThoseThatWereDeleted) {
    data.UserProgressParts = {std::make_shared<UserProgressPart>()};
    for (int n = 0; n < 25; ++n) {
        LevelProgress progress;
        progress.like = true;
        // The likes are a day apart, so level24 is the newest and comes first in the request.
        progress.likeDate = UNIX_EPOCH + TimeSpan::FromDays(n);
        data.UserProgressParts[0]->levelProgresses.Set("level" + std::to_string(n), progress);
    }
    auto& browser = Dialogs::Get<LevelBrowserUIBase>();
    browser.Open();
    Wait(0.5);
    requests->Answer({{"levels", Levels(0, 1)}});
    Click("liked");
    EXPECT_THAT(requests->Asked(), HasSubstr(R"(["level24","level23")"));
    // One level of the first page comes back. The others that were asked for count as deleted.
    requests->Answer({{"levels", Levels(6, 1)}});
    Wait(0.1);
    // The first page asked for 20 ids, level24 down to level5, so the next one begins at level4.
    // Going by the single level received would begin again at level23.
    Click("loadMoreButton");
    EXPECT_THAT(requests->Asked(), HasSubstr(R"(["level4","level3","level2","level1","level0"])"));
}

TEST_F(LevelListsTest, TheNextPlayerStandsBeforeOpenLevels) {
    data.UserInventory->features = {Feature::SEASON_LEVELS, Feature::HARD_LEVELS};
    auto& list = Dialogs::Get<LevelListUIBase>();
    list.Open();
    Wait(0.5);
    // The first player leaves the dialog at another difficulty and on another page. The next
    // player opens the same dialog object without these features, so neither choice may carry
    // over.
    Seen("official")->Get<OfficialLevelListView>()->OnChooseDifficulty(2);
    Seen("pages")->Get<LevelPages>()->OnChoose(1);
    Wait(0.3);
    EXPECT_TRUE(Seen("seasonsGo")) << "this season has no levels: earlier ones do";
    list.Close();
    Wait(0.5);

    data.UserInventory->features.clear();
    list.Open();
    Wait(0.5);
    EXPECT_FALSE(Seen("seasonal"));
    const std::vector<StockLevel>& easy =
        GetCatalogues().levels.officialLevels.At(1).OfDifficulty(OfficialLevelDifficulty::EASY);
    EXPECT_TRUE(CanRead(easy.front().name));
}

TEST_F(LevelListsTest, AGenerationToComeSaysSo) {
    data.UserInventory->features = {Feature::SEASON_LEVELS};
    // The settings are overwritten in place and the old ones handed back, to be restored at the
    // end: data refers to the session itself and is no copy. Generation 1 is current here, and a
    // second one follows in 30 days.
    const GameSettings before = std::exchange(
        *data.GameSettings, {.currentGeneration = 1,
                             .generationCount = 2,
                             .generationChangeDate = DateTime::Now() + TimeSpan::FromDays(30)});
    auto& list = Dialogs::Get<LevelListUIBase>();
    list.Open();
    Wait(0.5);
    Seen("official")->Get<OfficialLevelListView>()->OnClickBackToGenerations();
    Wait(0.1);
    EXPECT_FALSE(CanRead(Localization::Get("past_generation")));
    std::vector<GenerationItem*> rows;
    Seen("generationList")->CollectInTree(rows);
    // The last row stands for generation 2, which hasn't begun yet.
    rows.back()->OnClickSelect();
    EXPECT_TRUE(Seen("generationGo"));
    list.Close();
    Wait(0.5);
    *data.GameSettings = before;
}

TEST_F(LevelListsTest, ALevelViewShowsWhatItWasAskedForLast) {
    // The view is made from its template with no dialog around it, so the test destroys it itself
    // at the end.
    Object& root = *Content::Current().Get<Template>("widgets/level_view")->Instantiate(*Seen("PAGES"));
    auto& view = *root.Get<LevelView>();
    view.Initialize("level1", 1);
    view.Initialize("level2", 1);
    // The oldest request is the one for level1, which the view no longer wants by now.
    requests->Answer({{"levels", Levels(1, 1)}});
    EXPECT_FALSE(CanRead("Level 1"));
    requests->Answer({{"levels", Levels(2, 1)}});
    Wait(0.1);
    EXPECT_TRUE(CanRead("Level 2"));

    view.Initialize("level2", 2);
    EXPECT_TRUE(CanRead("Level 2")) << "until the new one is there";
    view.Initialize("level2", 2);  // something else has changed meanwhile
    // A timeout must not wipe a level that is already shown. With level3 below there is no earlier
    // version to keep, and the error appears.
    for (int n = 0; n < 2; ++n) requests->End(RequestResult::TIMEOUT);
    EXPECT_TRUE(CanRead("Level 2"));
    // The timeouts aren't held against the level: the same call as before leads to a request that
    // can be answered.
    view.Initialize("level2", 2);
    requests->Answer(
        {{"levels", Json::List({ToJson(Level{.id = "level2", .version = 2, .name = "Rebuilt"})})}});
    Wait(0.1);
    EXPECT_TRUE(CanRead("Rebuilt"));
    // Version 1 has been loaded before, so going back to it sends nothing.
    view.Initialize("level2", 1);
    EXPECT_TRUE(requests->open.empty());

    view.Initialize("level3", 1);
    requests->End(RequestResult::TIMEOUT);
    EXPECT_TRUE(Seen("errorGo"));
    view.InitializeEmpty();
    EXPECT_TRUE(Seen("noLevelGo"));

    view.Initialize("night_walk", 1);
    EXPECT_FALSE(Seen("medalImage"));
    // The level and version passed next are the same as before, and just the progress differs. A
    // view that skipped repeated calls would miss the medal.
    data.GetLevelVersionProgress("night_walk", 1).medalType = MedalType::GOLD;
    view.Initialize("night_walk", 1);
    EXPECT_TRUE(Seen("medalImage")) << "the player has been there meanwhile";
    root.Destroy();
}

TEST_F(LevelListsTest, ALateRankingStaysInItsSeason) {
    const auto ranking = [](const char* name) {
        Leaderboard leaderboard;
        leaderboard.users.push_back({.id = name, .displayName = name});
        return ToJson(leaderboard);
    };
    auto& dialog = Dialogs::Get<LeaderboardUIBase>();
    dialog.Open(LeaderboardTab::USERS, UserLeaderboardMode::TROPHIES);
    Wait(0.5);
    // Goes from season 5 back to 3 without waiting, which leaves three requests open in the order
    // 5, 4, 3.
    Click("prevButton");
    Click("prevButton");
    EXPECT_EQ(requests->open.size(), 3u);
    requests->Answer({{"leaderboard", ranking("fifth")}, {"prevWinners", Json::List()}});
    requests->Answer({{"leaderboard", ranking("fourth")}});
    Wait(0.1);
    EXPECT_FALSE(CanRead("fifth") || CanRead("fourth"));
    requests->Answer({{"leaderboard", ranking("third")}});
    Wait(0.1);
    EXPECT_TRUE(CanRead("third"));
    Click("nextButton");
    EXPECT_TRUE(CanRead("fourth")) << "kept";

    // Without the cache, UpdateUI finds no ranking for season 4 and has to send a request again.
    dialog.ClearCache();
    dialog.UpdateUI();
    Wait(0.1);
    EXPECT_FALSE(CanRead("fourth"));
    EXPECT_EQ(requests->open.size(), 1u) << "asks anew";
}

TEST_F(LevelListsTest, EachTabHasItsOwnWinners) {
    Dialogs::Get<LeaderboardUIBase>().Open(LeaderboardTab::USERS, UserLeaderboardMode::TROPHIES);
    Wait(0.5);
    Seen("tabs")->Get<ToggleGroup>()->Choose(int(LeaderboardTab::CLUBS));
    ASSERT_EQ(requests->open.size(), 2u);
    // Takes the users' request aside so that the clubs' request is answered first. It is put back
    // below and becomes the late one.
    const auto ofUsers = requests->open.front();
    requests->open.erase(requests->open.begin());
    const ClubLeaderboardClub wolves{.id = "wolves", .name = "Wolves"};
    requests->Answer(
        {{"leaderboard", ToJson(ClubLeaderboard())}, {"prevWinners", Json::List({ToJson(wolves)})}});
    Wait(0.1);
    EXPECT_TRUE(CanRead("Wolves"));
    const LeaderboardUser ann{.id = "ann", .displayName = "Ann"};
    requests->open = {ofUsers};
    requests->Answer({{"leaderboard", ToJson(Leaderboard())}, {"prevWinners", Json::List({ToJson(ann)})}});
    Wait(0.1);
    EXPECT_TRUE(CanRead("Wolves") && !CanRead("Ann"));
    // The late answer was kept for the tab that had asked, so Ann appears without a new request
    // being answered.
    Seen("tabs")->Get<ToggleGroup>()->Choose(int(LeaderboardTab::USERS));
    Wait(0.1);
    EXPECT_TRUE(CanRead("Ann") && !CanRead("Wolves"));
}

TEST_F(LevelListsTest, RunsOfOneLevelNeverShowOnAnother) {
    const auto runs = [](const char* name) {
        // The namespace is needed: testing::Test has a member function named Run, which hides the
        // record inside a test.
        Brastel::Run run;
        run.id = run.user.displayName = name;
        run.time = 1000;
        Json list = Json::List();
        list.Add(ToJson(run));
        return list;
    };
    auto& dialog = Dialogs::Get<TeamSurvivalRunBrowserUIBase>();
    // Closed before an answer comes. The request after the second opening must carry the new
    // level, version and tag, with nothing left from this one.
    dialog.Open({"halloween", 1, "team_3"}, nullptr);
    Wait(0.5);
    dialog.Close();
    Wait(0.5);
    dialog.Open({"space", 1, "team_1"}, nullptr);
    EXPECT_THAT(
        requests->open.back().body->ToString(),
        HasSubstr(R"("levelId":"space","levelVersion":1,"tag":"team_1")"));
    dialog.Close();
    requests->open.clear();

    auto& browser = Dialogs::Get<RunBrowserUIBase>();
    RunBrowserData level;
    level.levelId = "first";
    level.levelVersion = 1;
    level.authorTime = 3000;
    browser.Open(level, false, nullptr);
    Wait(0.5);
    // A copy, as open is cleared next. Its callbacks are called once the dialog has moved on to
    // "second", like answers that were long on their way.
    const auto old = requests->open;
    requests->open.clear();
    level.levelId = "second";
    browser.Open(level, false, nullptr);
    Wait(0.1);
    for (const auto& request : old) {
        request.callback(
            RequestResult::SUCCESS, Json::Record({{"runs", runs("Old")}, {"position", 0}}).ToString());
    }
    Wait(0.1);
    EXPECT_FALSE(CanRead("Old"));
    Brastel::Run own;
    // 2000 milliseconds read "2.000" and the author's 3000 read "3.000". The runs in the list have
    // 1000, so they can't be mistaken for either.
    own.time = 2000;
    // Empties open before the loop starts, so a callback that sends a new request doesn't change
    // the list that is being walked.
    for (const auto& request : std::exchange(requests->open, {})) {
        const Json answer = Json::Record({{"runs", runs("New")}, {"position", 0}, {"run", ToJson(own)}});
        request.callback(RequestResult::SUCCESS, answer.ToString());
    }
    Wait(0.1);
    EXPECT_TRUE(CanRead("New"));
    EXPECT_TRUE(CanRead("2.000") && CanRead("3.000")) << "the player's own time, and the author's";
}

// A division that still races has no winners yet.
TEST_F(LevelListsTest, ACupShowsTheWinnersThatThereAre) {
    auto cup = std::make_shared<CupEvent>();
    cup->startDate = DateTime::Now() - TimeSpan::FromHours(1);
    cup->endDate = DateTime::Now() + TimeSpan::FromHours(1);
    CupPlayer winner;
    winner.displayName = "Winner";
    // There are winners under the key 1 alone. The dialog opens on a division without any, and one
    // step further they can be read.
    cup->winners.Set(1, {winner});
    auto& dialog = Dialogs::Get<CupUI>();
    dialog.Open(cup);
    Wait(0.5);
    EXPECT_FALSE(CanRead("Winner"));
    Click("nextDivisionButton");
    EXPECT_TRUE(CanRead("Winner"));
    EXPECT_FALSE(Seen("bottomGo"));
}

}
