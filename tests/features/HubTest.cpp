// What the menu tells a player at a glance: tokens, notices and events, and what of it is new.
#include <gmock/gmock.h>

#include "engine/data/JsonBinding.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/render/previews/PreviewStage.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/collection/CollectionPanel.h"
#include "src/features/events/CupUI.h"
#include "src/features/profile/ChangeDisplayNameUI.h"
#include "src/features/profile/ProfileShowcaseUI.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Each test fills the shared session with its own user, inventory and events, opens a part of the
// menu, and plays the server by answering, refusing or ending the open requests. Times are set
// around the present moment, and Wait lets the menu live through them.
class HubTest : public ShellFixture {
protected:
    HubTest() {
        // The real controller has to go first, so that requests find the one that is added here.
        if (auto* real = RequestController::FindInstance()) real->Destroy();
        requests = Object::Make(runtime.Scenes().front()->Root())->Add<RequestsInTest>();
        data.User = std::make_shared<User>();
        data.User->id = "me";
        data.User->creationDate = DateTime::Now();
        data.UserInventory = std::make_shared<UserInventory>();
        // The current season's number is the one under which the token test looks up its pass.
        data.CurrentSeason =
            std::make_shared<Season>(Season{.season = 3, .endDate = DateTime::Now() + TimeSpan::FromDays(1)});
        // Session and LocalData outlive a test: events and seen ids of an earlier one would change
        // what is new here.
        data.Events.clear();
        data.FromCache = false;
        LocalData::Instance().seenActiveEventIds.clear();
    }
    ~HubTest() override { data.Events.clear(); }

    std::string TextOf(const char* name) {
        // Text that isn't on the screen gives an empty string, the same as an empty label.
        const Object* element = Seen(name);
        return element ? element->Get<Label>()->Text() : "";
    }
    void Open(MenuPanel tab) {
        // Closing first makes this a real opening even when the tab was open already, so that it
        // shows changed data.
        Dialogs::Get<MenuUIBase>().Close();
        Wait(0.6);
        Dialogs::Get<MenuUIBase>().Open(tab);
        Wait(0.6);
    }
    // Hours count from now, and negative ones lie in the past. The returned event is the very one
    // in the session's list, so a change to it changes what the menu knows.
    template <class T = RaceEvent>
    std::shared_ptr<T> AddEvent(const char* id, EventType type, double startHours, double endHours) {
        auto event = std::make_shared<T>();
        event->id = id;
        event->type = type;
        event->startDate = DateTime::Now() + TimeSpan::FromHours(startHours);
        event->endDate = DateTime::Now() + TimeSpan::FromHours(endHours);
        data.Events.push_back(event);
        return event;
    }

    DataController& data = Session();
    RequestsInTest* requests = nullptr;
};

TEST_F(HubTest, TokensComeBackWithTime) {
    UserPass& pass = data.UserInventory->GetUserPass(3);
    pass.tokensAvailable = 150;
    // Five hours add 40 to the stored 150, which the label shows as 190. This is only worked out
    // for display: the pass itself still holds 150 further down.
    pass.tokensUpdateDate = DateTime::Now() - TimeSpan::FromHours(5);
    data.UserInventory->tokenRefillAvailable = true;
    Open(MenuPanel::PLAY);
    EXPECT_THAT(TextOf("tokensAvailableLabel"), testing::StartsWith("190<"));
    EXPECT_THAT(TextOf("tokensRefreshLabel"), testing::HasSubstr("59m"));

    Tap(*Seen("tokenRefillGo"));
    EXPECT_EQ(requests->Asked(), "inventory/refillTokens");
    requests->End(RequestResult::TIMEOUT);
    Wait(0.5);
    EXPECT_EQ(pass.tokensAvailable, 150) << "nothing changes before the servers have said so";
    // The failure brings up an alert, which has to be gone before the button can be tapped again.
    AlertController::Instance().Close();
    Wait(0.5);
    Tap(*Seen("tokenRefillGo"));
    requests->Answer();
    Wait(0.1);
    EXPECT_THAT(TextOf("tokensAvailableLabel"), testing::StartsWith("200<"));
    EXPECT_EQ(TextOf("tokensRefreshLabel"), Localization::Get("tokens_to_win"));
    EXPECT_FALSE(Seen("tokenRefillGo"));
}

TEST_F(HubTest, WhatBeginsOrEndsMeanwhileShowsIt) {
    // Brings the servers' clock in line with the device's, whatever an earlier test has set.
    ServerTime::Set(DateTime::Now());
    // One second in hours, the unit that AddEvent takes.
    constexpr double SECOND = 1.0 / 3600;
    data.UserInventory->features = {Feature::EVENTS};
    data.UserInventory->adOffer = AdOffer{
        .reward = {.type = ClaimableRewardType::COINS, .amount = 5},
        .endDate = ServerTime::Now() + TimeSpan::FromSeconds(5)};
    Open(MenuPanel::PLAY);
    EXPECT_TRUE(Seen("adOfferTimeLabel"));
    Wait(6);
    EXPECT_FALSE(Seen("adOfferTimeLabel"));

    // The servers are now a minute ahead, while AddEvent counts from the device's clock. By the
    // servers, the race begins in 5 seconds and ends in 15; a menu that went by the device would
    // show it as upcoming for over a minute.
    ServerTime::Set(DateTime::Now() + TimeSpan::FromMinutes(1));
    AddEvent("race", EventType::SPACE_RACE, 65 * SECOND, 75 * SECOND);
    Open(MenuPanel::EVENTS);
    EXPECT_TRUE(Seen("upcomingGo") && !Seen("activeGo"));
    // Opening took 1.2 seconds, so this leads to about 6.2, past the start. The waits further down
    // lead past the end at 15.
    Wait(5);
    ASSERT_TRUE(Seen("activeGo") && !Seen("upcomingGo"));
    Tap(*Seen("firstEventItem"));
    Wait(0.5);
    EXPECT_TRUE(Seen("playButton"));
    Wait(10);
    EXPECT_FALSE(Seen("playButton"));
}

TEST_F(HubTest, ALimitIsRenewedWhileOneLooksAtIt) {
    ServerTime::Set(DateTime::Now());
    UserInventory& inventory = *data.UserInventory;
    inventory.scienceUpgrades = {ScienceUpgradeType::SCRAPS};
    inventory.scrapLimitCurrentAmount = 7;
    inventory.nextScrapLimitRefreshDate = ServerTime::Now() + TimeSpan::FromSeconds(12);
    Open(MenuPanel::COLLECTION);
    static_cast<CollectionPanel&>(MenuTabs::Get<CollectionPanelBase>())
        .OnChooseTab(int(CollectionTab::MATERIALS));
    // With the 1.2 seconds of opening, 9.2 of the 12 are gone and 2.8 are left, hence a 2 or a 3
    // in the label.
    Wait(8);
    EXPECT_THAT(TextOf("scrapLimitLabel"), testing::HasSubstr("7"));
    EXPECT_THAT(TextOf("scrapLimitRefreshLabel"), testing::ContainsRegex(" [23]s"));
    Wait(5);
    // The amount starts again from zero by itself, and the next date is hours away.
    EXPECT_EQ(inventory.scrapLimitCurrentAmount, 0);
    EXPECT_THAT(TextOf("scrapLimitRefreshLabel"), testing::HasSubstr("h"));
}

// However the player came to miss the end of the race: the servers let go of them, and know what it brought.
TEST_F(HubTest, WhatARaceBroughtMeanwhileIsThere) {
    // Plays the servers' word on which race the player is in; an empty id means none.
    const auto beIn = [&](const char* raceId) {
        auto room = std::make_shared<UserRoom>();
        room->raceId = raceId;
        data.OnUserRoomChanged.Raise(room);
        Wait(0.5);
    };
    data.User->trophies = 100;
    Screens::Instance().OpenMenu([] { Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY); });
    Wait(0.5);
    // Drops what opening the menu has asked for, so that the next check sees only what the room
    // brings about.
    requests->open.clear();
    beIn("race");
    EXPECT_EQ(requests->Asked(), "");
    beIn("");
    ASSERT_TRUE(requests->Asked().starts_with("user/initializeUser")) << requests->Asked();
    InitialData now;
    // A copy, so that the user on the screen keeps 100 trophies until the answer brings 130. The
    // difference is the +30 in the notice.
    now.user = std::make_shared<User>(*data.User);
    now.user->trophies = 130;
    now.userInventory = data.UserInventory;
    requests->Answer({{"initialData", ToJson(now)}});
    Wait(0.1);
    EXPECT_EQ(TextOf("trophyLabel"), "130");
    EXPECT_TRUE(CanRead(Localization::Get("race_ended_without_you", "+30")));

    // Leaves one, and sees the next one to its end: what both brought has been counted, but for the first.
    auto context = std::make_shared<Context>();
    context->race = std::make_shared<Race>();
    context->race->id = "next race";
    context->race->state = RaceState::ENDED;
    Dialogs::Get<MenuUIBase>().Close();
    // The player goes from one race straight into the next, and then out of that one.
    for (const char* raceId : {"left race", "next race", ""}) beIn(raceId);
    // The context holds only the second race, ended and seen. What the first one brought is still
    // unknown, so the menu has to ask.
    Context::SetContext(context);
    data.UserInventory->adsUpdateRewardClaimed = true;  // no notice is in the way
    requests->open.clear();
    Screens::Instance().OpenMenu();
    Wait(15);
    EXPECT_THAT(requests->Asked(), testing::HasSubstr("user/initializeUser"));
}

// The banner has told it in the level already.
TEST_F(HubTest, AMedalIsToldOnce) {
    requests->open.clear();
    const auto run = std::make_shared<LocalRun>();
    run->levelId = "level";
    RunUploadController::Instance().UploadRun(Context(), run, true);
    const Reward reward{.id = "medal", .items = {{.type = RewardItemType::COINS, .amount = 25}}};
    // The name of the run's type is qualified because testing::Test has a member called Run, which
    // would be found first inside a test.
    requests->Answer(
        {{"run", ToJson(Brastel::Run{.global = true})},
         {"rewards", Json::List({ToJson(reward)})},
         {"rewardedMedalType", "GOLD"},
         {"userRankedLevel", nullptr},
         {"speedPoints", 0},
         {"rankedPosition", 0}});
    EXPECT_EQ(data.UserInventory->coins, 25);
    EXPECT_TRUE(data.UserInventory->pendingRewards.empty());
    // The coins are counted at once and the reward is taken off the servers' list, so no menu can
    // hand it out or tell of it again.
    EXPECT_EQ(requests->Asked(), R"(inventory/deletePendingReward {"rewardId":"medal"})");
}

// As the club league sends it.
TEST_F(HubTest, NewsWithoutAVersionAreForEverybody) {
    data.UserInventory->notifications.push_back({.id = "news", .texts = {{"EN", "Your club won"}}});
    Screens::Instance().OpenMenu();
    Wait(1);
    EXPECT_TRUE(CanRead("Your club won"));
}

TEST_F(HubTest, HolidaysBeginAndEndWhileTheGameIsOpen) {
    GameSettings& settings = *GetGameSettings();
    // The days count from now. The three calls below lie before, within and after the holidays.
    const auto isDressed = [&](int firstDay, int endDay) {
        settings.christmasMenuStartDate = ServerTime::Now() + TimeSpan::FromDays(firstDay);
        settings.christmasMenuEndDate = ServerTime::Now() + TimeSpan::FromDays(endDay);
        Open(MenuPanel::PLAY);
        // Two decorations in different places must agree, whichever way the dates fall.
        EXPECT_EQ(bool(Seen("christmas")), bool(Seen("snowCap")));
        return bool(Seen("christmas"));
    };
    EXPECT_FALSE(isDressed(1, 2));
    EXPECT_TRUE(isDressed(-1, 1));
    EXPECT_FALSE(isDressed(-2, -1));
}

TEST_F(HubTest, WhoWaitedForTheGameIsThanked) {
    data.User->startAppVersion = "1.8.0";  // the advertisements are no news
    // This alone makes the notice come up with the menu.
    data.UserInventory->preregistrationReward = RewardState::AVAILABLE;
    Screens::Instance().OpenMenu();
    Wait(1);
    EXPECT_TRUE(CanRead(Localization::Get("preregistration")));
    requests->open.clear();
    // A skin has to be chosen before the claim.
    Tap(*Seen("skinContainer")->Children().front());
    Tap(*Seen("claimButton"));
    ASSERT_TRUE(requests->Asked().starts_with("inventory/claimPreregistrationReward")) << requests->Asked();
    // A refusal for this reason means that there is nothing left to claim, so the notice must go
    // as it would after a success.
    requests->Refuse("REWARD_ALREADY_CLAIMED");
    Wait(1);
    EXPECT_FALSE(CanRead(Localization::Get("preregistration"))) << "on another device";
}

TEST_F(HubTest, OneNoticeAtMost) {
    const auto notices = [&] {
        // Refreshes the open panel in place, since only the choice of the notice is under test.
        MenuTabs::Get<HomePanelBase>().UpdateUI(false);
        std::string seen;
        for (const char* name : {"cacheWarningGo", "linkWarningGo", "eventMessageGo"}) {
            // Gathers all that are seen, so that two at once make a longer string and fail the
            // comparison.
            if (Seen(name)) seen += std::string(name) + " ";
        }
        return seen;
    };
    Open(MenuPanel::PLAY);
    EXPECT_EQ(notices(), "");
    // An account made just now isn't warned, but one of four days is.
    data.User->creationDate = DateTime::Now() - TimeSpan::FromDays(4);
    EXPECT_EQ(notices(), "linkWarningGo ");
    // Both reasons hold now, and the one about the cache must win.
    data.FromCache = true;
    EXPECT_EQ(notices(), "cacheWarningGo ");
    data.FromCache = false;
}

// The program knows it from before its end.
TEST_F(HubTest, ACupThatEndedMeanwhileShowsItsWinners) {
    data.UserInventory->features = {Feature::EVENTS};
    // A copy, to be changed as the servers would change it. The event in the session stays without
    // winners until the answer arrives.
    CupEvent ended = *AddEvent<CupEvent>("cup", EventType::CUP, -48, -47);
    Open(MenuPanel::EVENTS);
    Tap(*Seen("pastRows")->Children().front());
    ASSERT_EQ(requests->Asked(), R"(event/getEvent {"eventId":"cup"})");
    CupPlayer winner;
    winner.displayName = "Ann";
    ended.winners.Set(0, {winner});
    requests->Answer({{"event", ToJson(ended)}});
    Wait(0.5);
    EXPECT_TRUE(CanRead("Ann"));
}

TEST_F(HubTest, ACupThatNobodyPlayedIsOver) {
    data.UserInventory->features = {Feature::EVENTS};
    // Running for six minutes, with 54 to go, so it is listed as active and can be opened.
    CupEvent ended = *AddEvent<CupEvent>("cup", EventType::CUP, -0.1, 0.9);
    Open(MenuPanel::EVENTS);
    Tap(*Seen("firstEventItem"));
    // The answer says that it ended a second ago, and names no winner. The menu has to move it to
    // the past ones all the same.
    ended.endDate = DateTime::Now() - TimeSpan::FromSeconds(1);
    requests->Answer({{"event", ToJson(ended)}});
    Wait(1.5);
    Dialogs::Get<CupUI>().Close();
    EXPECT_FALSE(Seen("activeGo"));
    EXPECT_TRUE(Seen("pastRows"));
}

TEST_F(HubTest, AnEventIsNewOnce) {
    // One that runs, one to come and one that is over: only the first may be marked as new.
    // Without the feature, all of them are locked.
    AddEvent("race", EventType::SPACE_RACE, -1, 24);
    AddEvent("soon", EventType::HALLOWEEN_RACE, 1, 24);
    AddEvent("over", EventType::CHRISTMAS_RACE, -48, -24);
    Open(MenuPanel::EVENTS);
    EXPECT_TRUE(CanRead(Localization::Get("reach_x_trophies_for_event", 400)) || Seen("lockedGo"));
    EXPECT_TRUE(LocalData::Instance().seenActiveEventIds.empty()) << "locked events stay unseen";
    Tap(*Seen("firstEventItem"));
    Wait(0.5);
    EXPECT_FALSE(Seen("playButton")) << "nor do they open";

    data.UserInventory->features.push_back(Feature::EVENTS);
    // The badge is set by hand, to see that a visit to the tab takes it back to 0.
    BadgeController::Instance().SetAlert("activeEvents_race", 1, false);
    Open(MenuPanel::PLAY);
    Open(MenuPanel::EVENTS);
    EXPECT_TRUE(Seen("newGo"));
    EXPECT_EQ(BadgeController::Instance().GetAlert("activeEvents_race"), 0);
    EXPECT_EQ(LocalData::Instance().seenActiveEventIds, std::vector<std::string>{"race"});
    // Leaves the tab and comes back: the event was seen on the first visit, so the mark is gone on
    // the second.
    Open(MenuPanel::PLAY);
    Open(MenuPanel::EVENTS);
    EXPECT_FALSE(Seen("newGo"));

    // Older ones come behind those that are known.
    requests->open.clear();
    Tap(*Seen("loadMoreButton"));
    EXPECT_THAT(requests->Asked(), testing::HasSubstr("event/getPastEvents"));
    // An empty page means that there is nothing older, so the button goes.
    requests->Answer({{"events", Json::List()}});
    Wait(0.1);
    EXPECT_FALSE(Seen("loadMoreButton"));
}

TEST_F(HubTest, AShowcaseIsAsItWasSaved) {
    data.User->showcases.assign(2, {true, "default", "default", ""});
    data.UserInventory->skins = {"fox"};
    // Looks straight into the user's own list, so each check sees what has been stored and not
    // what the editor shows.
    const std::vector<CosmeticShowcase>& showcases = data.User->showcases;
    auto& editor = Dialogs::Get<ProfileShowcaseUI>();
    const auto chooseFox = [&] {
        // The editor counts showcases from 1, so 2 is the entry at index 1.
        editor.Open(2);
        Wait(0.3);
        std::vector<ChoiceItem*> items;
        editor.object->CollectInTree(items);
        for (ChoiceItem* item : items) {
            const Object* name = item->object->FindInTree("nameLabel");
            // The items are told apart by the name they show, in the language that is set.
            if (name->Get<Label>()->Text() == Localization::Get(GetCatalogues().FindSkin("fox")->names))
                return item->OnClickSelect();
        }
        FAIL() << "there is no fox";
    };
    chooseFox();
    // Closing without saving must drop the choice.
    editor.Close();
    EXPECT_EQ(showcases[1].skin, "default");
    chooseFox();
    // Switches the showcase off and nothing else: the fox chosen just before is not stored.
    Tap(*Seen("disableButton"));
    requests->Answer();
    EXPECT_EQ(showcases[1].skin, "default");
    EXPECT_FALSE(showcases[1].enabled);
    chooseFox();
    // Saving stores the skin and switches the showcase on again.
    Tap(*Seen("saveButton"));
    requests->Answer();
    EXPECT_EQ(showcases[1].skin, "fox");
    EXPECT_TRUE(showcases[1].enabled);
}

TEST_F(HubTest, AProfileShowsAllShowcases) {
    auto profile = std::make_shared<UserProfile>();
    profile->showcases.assign(3, {true, "default", "default", ""});
    auto& dialog = Dialogs::Get<ProfileUIBase>();
    dialog.Open(profile, false);
    Wait(0.3);
    std::vector<PreviewStage*> stages;
    // Searches the whole scene, as the stage need not lie below the dialog.
    dialog.object->GetScene().Root().CollectInTree(stages);
    ASSERT_EQ(stages.size(), 1u);
    std::vector<CharacterEntityView*> characters;
    stages[0]->object->CollectInTree(characters);
    // The main character and one for each of the three showcases, all on a single stage.
    EXPECT_EQ(characters.size(), 4u);  // the main one first
    dialog.Close();
}

TEST_F(HubTest, OnlyAMadeUpNameGivesWayAsAWhole) {
    data.User->displayName = "Player12345";
    data.UserInventory->hasFreeNameChange = true;
    auto& dialog = Dialogs::Get<ChangeDisplayNameUI>();
    dialog.Open();
    Wait(0.3);
    const Object& field = *Seen("displayNameInputField");
    // The field starts with the made-up name, which the first typing replaces as a whole. The
    // second must add to "M", although the saved name is still the made-up one.
    TapAndType(field, "M");
    TapAndType(field, "?");  // both are refused
    EXPECT_EQ(field.Get<TextField>()->Text(), "M?");
    dialog.Close();
}

}
