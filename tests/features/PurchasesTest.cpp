// Whoever buys, claims or crafts has afterwards what the server says, to the last coin: also when the line is
// cut, a finger taps twice, or the offers change meanwhile.
#include <gmock/gmock.h>

#include <mutex>

#include "engine/platform/Application.h"
#include "src/client/backend/Auth.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/economy/ChooseMaterialUI.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/features/collection/CollectionPanel.h"
#include "src/features/collection/CraftingUI.h"
#include "src/features/collection/LabUI.h"
#include "src/features/collection/MaterialInfoUI.h"
#include "src/features/collection/TransformScrapsUI.h"
#include "src/features/debug/FakeAdUI.h"
#include "src/features/menu/HomePanel.h"
#include "src/features/passes/ClaimPassRewardsUI.h"
#include "src/features/passes/PassUI.h"
#include "src/features/passes/TrophyRoadUI.h"
#include "src/features/shop/EventShopView.h"
#include "src/features/shop/RewardUI.h"
#include "src/features/shop/ShopPanel.h"
#include "src/features/shop/SkinShopUI.h"
#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "tests/RunUntil.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

namespace {

std::string SignInAnswer() {
    return R"({"userId":"ann","accessToken":"T","expiresIn":3600,"refreshToken":"R","email":"","providers":[]})";
}

}

// A tap on a dialog sends a request to door, which answers on its own thread from server under
// serverMutex. The client updates its copy in data from that answer. Tests then hold that copy
// against what the store keeps, read through Kept. A test therefore acts through the screens, lets
// Finish play the dialog to its end, and looks at both sides.
class PurchasesTest : public ShellFixture {
protected:
    // The account is stored before initializeUser is called in its name. The riches are set after
    // it, so nothing written at initialization can replace them. The later sums start from these
    // amounts: 100 of each material, 100000 coins and as many diamonds. Pending rewards are
    // cleared because Finish waits until none are left.
    void SetUp() override {
        WithServer([&] { server.store.Make<Account>("ann", {.deviceHash = "ann"}); });
        server.Answer(
            "ann", "user/initializeUser", R"({"language":"EN","appVersion":"1.8.0","attribution":null})",
            "here:1");
        Change([](UserInventory& inventory) {
            inventory.coins = inventory.diamonds = 100000;
            inventory.stars = inventory.platinumTrophies = 10000;
            inventory.sciencePoints = 200;
            inventory.scraps = inventory.totalScrapCount = 100;
            inventory.features = {Feature::SCIENCE_LAB};
            inventory.pendingRewards.clear();
            for (const Material& material : GetCatalogues().materials)
                inventory.materials.Set(material.id, 100);
        });
        // Signing in is a task that goes on only while the runtime is run, so it is waited for
        // here. Without it a test's first purchase could start before the client has its account.
        const Task<> signIn = Auth::Instance().SignInAnonymously();
        WaitFor([&] { return signIn.HasEnded(); });
    }
    // Auth is a singleton and outlives the fixture. Signing out first keeps the next test from
    // starting with this one's session.
    void TearDown() override {
        Auth::Instance().SignOut();
        ShellFixture::TearDown();
    }

    // Changes what the server keeps, and lets the client know.
    void Change(const std::function<void(UserInventory&)>& change) {
        // The server's record is changed first, and both records are then copied whole to the
        // client. Whatever a test had changed in the client's inventory or user alone is lost by
        // this, so such changes must come after the last Change. With a function that does nothing
        // it simply brings the client up to date.
        WithServer([&] { change(server.store.Edit<UserInventory>("ann")); });
        *data.UserInventory = Kept<UserInventory>();
        *data.User = Kept<User>();
    }
    template <class T>
    T Kept() {
        // The copy is made under the lock, so the caller can compare it at leisure while the door
        // answers further requests.
        T kept;
        WithServer([&] { kept = server.store.Get<T>("ann"); });
        return kept;
    }
    // It answers on a thread of its own.
    void WithServer(const std::function<void()>& work) {
        // The mutex isn't recursive: work must not call WithServer, Kept or Change, or the test
        // would wait for itself for ever. Waiting for an answer inside work would hang as well,
        // because the door needs the same lock.
        std::scoped_lock lock(serverMutex);
        server.store.Commit(work);
    }

    // A condition that isn't met is noted as a failed expectation and doesn't end the test, so the
    // lines after it still run and may fail in its wake. The first failure is the one to look at.
    void WaitFor(const std::function<bool()>& condition) {
        EXPECT_TRUE(RunUntil(runtime, condition, 0.001));  // so no request runs out of time
    }
    // Confirms the price if it is asked, waits for the answer, and looks at all that came.
    void Finish(const char* what) {
        // Many steps of one test end here, and the trace tells which of them failed.
        SCOPED_TRACE(what);
        if (auto* confirmation = Dialogs::FindOpen<PurchaseConfirmationUI>()) confirmation->OnClickConfirm();
        const size_t asked = door.Heard().size();
        WaitFor([&] { return !SpinnerController::Instance().IsOpen() && door.Heard().size() >= asked; });
        // A refusal or a lost connection would show as an alert, and the comparison below would
        // then only repeat the failure in other words.
        EXPECT_FALSE(AlertController::Instance().IsOpen());
        Wait(1.2);  // some rewards come with a little delay
        // The open dialog is looked up anew each time, since another reward may open after the
        // last one. The bound of 60 keeps a reveal that doesn't close from hanging the test.
        for (int n = 0; n < 60 && Dialogs::FindOpen<RewardUIBase>(); ++n) {
            static_cast<RewardUI*>(Dialogs::FindOpen<RewardUIBase>())->OnClickNext();
            Wait(0.05);
        }
        // The screen may be closed before the server has heard that the reward was seen. Comparing
        // earlier could find it still pending there and gone here.
        WaitFor([&] { return Kept<UserInventory>().pendingRewards.empty(); });
        ExpectSameAsKept();
    }
    void ExpectSameAsKept() {
        // Both sides are compared as JSON, field by field, so a field added to the inventory is
        // covered without a change here, and a failure names the field. Dates are left out by the
        // ending of their name. Passes are left out too, so tests about them have to compare those
        // themselves.
        const Json here = ToJson(*data.UserInventory), there = ToJson(Kept<UserInventory>());
        for (const Json::Member& member : there.GetMembers()) {
            // Screens make an empty pass for who has none.
            if (member.name.ends_with("Date") || member.name == "passes") continue;
            EXPECT_EQ(here[member.name].ToString(), member.value.ToString()) << member.name;
        }
    }

    // UpdateUI is called outright so that the rows fit the present data before Rows collects them,
    // without waiting for a frame.
    ShopPanel& Shop() {
        Dialogs::Get<MenuUIBase>().Open(MenuPanel::SHOP);
        auto& shop = MenuTabs::Get<ShopPanelBase>();
        shop.UpdateUI();
        return static_cast<ShopPanel&>(shop);
    }
    // The rows come in the order of the object tree, and the tests pick them by index from it. The
    // pointers belong to the dialog: where a list may be built anew, collect them again instead of
    // keeping them.
    template <class T>
    static std::vector<T*> Rows(const Component& dialog) {
        std::vector<T*> rows;
        dialog.object->CollectInTree(rows);
        return rows;
    }
    // Counts all requests since the fixture began that contain the route anywhere in their text.
    // It is not limited to purchases, and a route that is part of a longer one would count both.
    int CountPurchases(const std::string& route) {
        return int(std::ranges::count_if(door.Heard(), [&](const std::string& request) {
            return request.find(route) != std::string::npos;
        }));
    }

    DataController& data = Session();
    std::mutex serverMutex;
    Server server{{}};
    bool cutsLine = false;  // after the server has done what it was asked for
    bool hidesReward = false;
    // The door is declared last, so it is made after the server, the mutex and the two switches it
    // uses, and is destroyed before them. Moved further up, its thread could reach members that
    // are no longer there.
    ServerInTest door{[this](const std::string& head, const std::string& body) -> std::string {
        // From "POST /call/shop/buyBox HTTP/1.1" this cuts "/call/shop/buyBox", from the first
        // slash up to " HTTP". Further down substr(6) drops "/call/" and leaves the route
        // "shop/buyBox". Paths outside /call/ get the answer to signing in.
        const std::string path = head.substr(head.find('/'), head.find(" HTTP") - head.find('/'));
        if (!path.starts_with("/call/")) return SignInAnswer();
        std::scoped_lock lock(serverMutex);
        // The key from the header is handed on, as it is what lets the server know a repeated
        // request from a new one. An empty body becomes an empty JSON object.
        const CallAnswer answer = server.Answer(
            "ann", path.substr(6), body.empty() ? "{}" : body, "here:1",
            ServerInTest::Header(head, "Idempotency-Key"));
        if (cutsLine) return "";
        // The purchase has been booked by now; only the client is kept from hearing of the reward.
        // Other routes still get their true answer.
        if (hidesReward && path == "/call/shop/buyBox") return R"({"reward":null})";
        return answer.status == 200 ? answer.body : std::to_string(answer.status) + " " + answer.body;
    }};
};

TEST_F(PurchasesTest, LeaveWhatTheServerSays) {
    ShopPanel& shop = Shop();
    // The comma makes the tap and its Finish one statement, so each box is bought, revealed and
    // compared before the next is tapped.
    for (ShopBoxItem* box : Rows<ShopBoxItem>(shop)) box->OnClickBuy(), Finish("box");
    Rows<ShopCoinItem>(shop)[1]->OnClickBuy(), Finish("coins");
    Rows<ShopTokenDoublerItem>(shop)[0]->OnClickBuy(), Finish("doublers");
    // Without this an empty list would pass, since the loop below would have nothing to do.
    ASSERT_FALSE(Rows<ShopDailyOfferItem>(shop).empty());
    for (ShopDailyOfferItem* offer : Rows<ShopDailyOfferItem>(shop))
        offer->OnClickBuy(), Finish("daily offer");
    ASSERT_FALSE(Rows<ShopSkinItem>(shop).empty());
    for (ShopSkinItem* offer : Rows<ShopSkinItem>(shop)) offer->OnClickBuy(), Finish("skin offer");

    shop.OnClickStarShop();
    Rows<SkinShopItem>(Dialogs::Get<StarShopUI>())[0]->OnClickBuy(), Finish("skin for stars");
    shop.OnClickPlatinumShop();
    Rows<SkinShopItem>(Dialogs::Get<PlatinumShopUI>())[0]->OnClickBuy(), Finish("skin for trophies");
}

TEST_F(PurchasesTest, AndSoDoLabAndWorkshop) {
    MenuTabs::Get<CollectionPanelBase>().SelectedTrail = "default";
    Dialogs::Get<LabUIBase>().Open();
    Rows<ScienceUpgradeItem>(Dialogs::Get<LabUIBase>())[0]->OnClickBuy(), Finish("upgrade");

    Change([](UserInventory& inventory) { inventory.blueprints = {"blue_ribbon"}; });
    auto& crafting = Dialogs::Get<CraftingUI>();
    crafting.Open(*GetCatalogues().FindBlueprint("blue_ribbon"));
    for (int slot = 0; slot < 2; ++slot) {
        for (CraftingInventoryItem* item : Rows<CraftingInventoryItem>(crafting)) {
            if (item->Content().materialId == "blue_dye") crafting.Pick(*item);
        }
        crafting.SelectSlot(slot);
    }
    // The first slot takes 10 and the second 15, so 100 - 25 = 75 are left to choose from. This is
    // the screen's own count: nothing has been crafted yet, and the server still has 100.
    EXPECT_EQ(crafting.GetAmount({.materialId = "blue_dye"}), 75);
    crafting.OnClickCraft();
    Wait(0.3);
    // This question is answered by its first button and isn't a PurchaseConfirmationUI, so Finish
    // wouldn't confirm it.
    Tap(*Seen("buttonContainer")->Children()[0]);
    Finish("trail");
    EXPECT_EQ(data.UserInventory->trails["blue_ribbon"], 1);

    auto& material = Dialogs::Get<MaterialInfoUI>();
    material.Open(*GetCatalogues().FindMaterial("ruby"));
    Rows<Slider>(material)[0]->SetValue(3);
    // The date has just passed, so the 50 already used must no longer count on either side. Finish
    // compares the new amount, while the date itself is among the fields it skips.
    Change([](UserInventory& inventory) {  // the limit is renewed while one chooses
        inventory.scrapLimitCurrentAmount = 50;
        inventory.nextScrapLimitRefreshDate = DateTime::Now() - TimeSpan::FromSeconds(1);
    });
    material.OnClickScrap();
    Wait(0.3);
    Tap(*Seen("buttonContainer")->Children()[0]);
    Finish("scraps");
    auto& transform = Dialogs::Get<TransformScrapsUI>();
    transform.Open();
    transform.Select("quartz");
    Rows<Slider>(transform)[0]->SetValue(7);
    transform.OnClickTransform(), Finish("material");

    // Only the client is told that the limit is reached. The screen has to say so on opening,
    // without asking the server.
    data.UserInventory->scrapLimitCurrentAmount = Constants::SCRAP_LIMIT;
    material.Open(*GetCatalogues().FindMaterial("ruby"));
    EXPECT_TRUE(CanRead(Localization::Get("result_scrap_limit_reached")));
    material.Close();
}

TEST_F(PurchasesTest, TheWorkshopSaysWhyItCannotCraft) {
    const auto tapCraft = [&] {
        Wait(0.3);
        Tap(*Dialogs::Get<CraftingUI>().object->FindInTree("craftButton"));
        Wait(0.3);
    };
    // With 12 dyes the first slot could take its 10, but the 2 left over are too few for the
    // second. With 25 there are just enough for both, 10 + 15, so the message must then be about
    // the slots, which are still empty.
    Change([](UserInventory& inventory) { inventory.materials = {{"blue_dye", 12}}; });
    Dialogs::Get<CraftingUI>().Open(*GetCatalogues().FindBlueprint("blue_ribbon"));
    tapCraft();
    EXPECT_TRUE(CanRead(Localization::Get("result_not_enough_materials"))) << "the second slot takes 15";
    Change([](UserInventory& inventory) { inventory.materials = {{"blue_dye", 25}}; });
    Wait(4);
    tapCraft();
    EXPECT_TRUE(CanRead(Localization::Get("fill_slots_to_craft")));
    Dialogs::Get<CraftingUI>().Close();
}

TEST_F(PurchasesTest, AndSoDoPassAndTrophyRoad) {
    // Client and server have to mean the same season, or the screen would show another pass than
    // the one changed below.
    data.CurrentSeason->season = server.SeasonNumber();
    Change([&](UserInventory& inventory) {
        UserPass& pass = inventory.GetUserPass(server.SeasonNumber());
        pass.step = 1;
        pass.freeSkips = 1;
        inventory.trophyRoad.Set("50_1", "UNLOCKED");
    });
    Dialogs::Get<PassUIBase>().Open();
    // Rows are collected on each call, as a claim or a skip may have rebuilt the list.
    const auto row = [&](size_t n) { return Rows<PassRewardItem>(Dialogs::Get<PassUIBase>())[n]; };
    row(0)->OnClickClaim(false), Finish("free reward");
    row(1)->OnClickClaim(true), Finish("reward of the second track");
    // The pass stands at step 1, so rows 0 and 1 can be claimed and row 2 can't yet. The free skip
    // then leads on to it.
    row(2)->OnClickClaim(true);
    EXPECT_TRUE(CanRead(Localization::Get("more_tokens_required")));
    row(2)->OnClickSkip(), Finish("free skip");
    row(1)->OnClickClaim(false), Finish("box");
    row(1)->OnClickRefill(), Finish("refill");
    row(1)->OnClickClaim(false), Finish("box once more");
    // Finish leaves passes out of its comparison, so what the claims, the skip and the refill
    // changed is compared here.
    const UserPass here = data.UserInventory->GetUserPass(server.SeasonNumber()),
                   there = Kept<UserInventory>().GetUserPass(server.SeasonNumber());
    EXPECT_EQ(here.step, there.step);
    EXPECT_EQ(here.freeSkips, there.freeSkips);
    EXPECT_EQ(here.freeStepsClaimed, there.freeStepsClaimed);
    EXPECT_EQ(here.paidStepsClaimed, there.paidStepsClaimed);

    Dialogs::Get<TrophyRoadUIBase>().Open();
    Rows<TrophyRoadRewardItem>(Dialogs::Get<TrophyRoadUIBase>()).back()->OnClickClaim(),
        Finish("trophy road");
}

TEST_F(PurchasesTest, AndSoDoEventShops) {
    const int nextYear = DateTime::Now().GetParts().year + 1;
    // Only the server's clock is moved, to 20 December of next year, which lies ahead whatever day
    // the test runs. RunCalendar then finds Christmas due. The event has to be initialized for the
    // player before Change reaches into christmasEvent.
    server.clock.offset = DateTime::Of(nextYear, 12, 20) - DateTime::Now();
    RunCalendar(server);
    std::string id;
    WithServer([&] { id = FindActive(server, EventType::CHRISTMAS)->id; });
    server.Answer("ann", "eventChristmas/initializeEvent", R"({"eventId":")" + id + "\"}", "here:1");
    Change([](UserInventory& inventory) {
        inventory.christmasEvent->candyCanes = 500;
        inventory.christmasEvent->biscuits = 50;
    });
    auto event = std::make_shared<ChristmasEvent>();
    event->type = EventType::CHRISTMAS;
    event->endDate = DateTime::Of(nextYear + 1, 1, 1);
    auto& dialog = Dialogs::Get<ChristmasShopUIBase>();
    dialog.Open(event);
    const size_t count = Rows<EventShopOfferItem>(dialog).size();
    ASSERT_GT(count, 5u);
    for (size_t n = 0; n < count; ++n) {
        Rows<EventShopOfferItem>(dialog)[n]->OnClickBuy();
        // Some offers let the player choose a material first. The choice has to be made before
        // Finish, which only knows how to confirm a price.
        if (auto* choice = Dialogs::FindOpen<ChooseMaterialUI>()) choice->Select("ruby");
        Finish("offer of an event");
    }
}

TEST_F(PurchasesTest, AndSoDoDoubledBoxes) {
    using enum RewardItemType;
    const Reward box{.id = "box", .items = {{COINS, "", 20}, {MATERIAL, "ruby", 30}}};
    Change([&](UserInventory& inventory) { inventory.pendingRewards = {box}; });
    auto& reveal = static_cast<RewardUI&>(Dialogs::Get<RewardUIBase>());
    reveal.Open(box);
    // How many taps lead to the summary depends on the contents, so tapping goes on until its
    // button shows, ten times at most.
    for (int taps = 0; taps < 10 && !Seen("summaryDuplicateRewardButton"); ++taps)
        reveal.OnClickNext(), Wait(0.05);
    reveal.OnClickDuplicateReward();
    WaitFor([&] { return !SpinnerController::Instance().IsOpen(); });
    // Doubling adds the box's 30 rubies once more to the 100: 130. The button must be gone
    // afterwards, so that the same box can't be doubled again.
    EXPECT_EQ(data.UserInventory->materials["ruby"], 130);
    EXPECT_FALSE(Seen("summaryDuplicateRewardButton"));
    Finish("doubled box");
}

// Where the program has them.
TEST_F(PurchasesTest, OfGiftsComeAfterAnAdvertisement) {
    AdService::Set(std::make_unique<FakeAdService>());
    AdController::Instance().Initialize(true);
    Wait(0.1);
    const int season = server.SeasonNumber();
    data.CurrentSeason->season = season;
    const Reward box{.id = "box", .items = {{RewardItemType::MATERIAL, "ruby", 30}}};
    // Everything the gifts below need is set up at once: a spent pass that may be refilled, a free
    // skip, the two offers, a pending box and the upgrade for scraps.
    Change([&](UserInventory& inventory) {
        UserPass& pass = inventory.GetUserPass(season);
        pass.step = 1;
        pass.freeSkips = 1;
        pass.tokensAvailable = 0;
        pass.tokensUpdateDate = server.clock.Now();
        inventory.tokenRefillAvailable = true;
        inventory.adOffer = {
            {"offer", ClaimableRewardType::COINS, "", 5}, false, server.clock.Now() + TimeSpan::FromHours(1)};
        inventory.dailyOffers = {{{"daily", ClaimableRewardType::COINS, "", 5}, 0}};
        inventory.pendingRewards = {box};
        inventory.scienceUpgrades = {ScienceUpgradeType::SCRAPS};
    });
    // Plays one gift through three endings. A cancelled and a failed advertisement must send
    // nothing, and a finished one exactly one request. The count covers the whole test, so each
    // route can go through here only once.
    const auto get = [&](const char* route, const std::function<void()>& tap) {
        SCOPED_TRACE(route);
        // ASSERT_TRUE returns from this lambda alone, so after a failure the endings that follow
        // are still tried.
        const auto end = [&](void (FakeAdUI::*how)()) {
            tap();
            tap();  // twice is once
            ASSERT_TRUE(Dialogs::FindOpen<FakeAdUI>());
            (Dialogs::Get<FakeAdUI>().*how)();
            Wait(0.2);
            EXPECT_FALSE(Dialogs::FindOpen<FakeAdUI>());
        };
        end(&FakeAdUI::OnClickAdCanceled);
        end(&FakeAdUI::OnClickAdError);
        // The failed advertisement leaves an alert open, which would stand in the way of the next
        // tap.
        AlertController::Instance().Close();
        Wait(0.5);
        EXPECT_EQ(CountPurchases(route), 0);
        end(&FakeAdUI::OnClickAdSuccess);
        WaitFor([&] { return CountPurchases(route) == 1 && !SpinnerController::Instance().IsOpen(); });
        EXPECT_TRUE(LocalData::Instance().pendingAdRewards.empty());
    };

    auto& reveal = static_cast<RewardUI&>(Dialogs::Get<RewardUIBase>());
    reveal.Open(box);
    get("inventory/duplicateReward", [&] { reveal.OnClickDuplicateReward(); });
    Change([](UserInventory&) {});  // the summary, which counts the same here, isn't open yet
    Finish("doubled box");

    get("shop/buyDailyOffer", [&] { Rows<ShopDailyOfferItem>(Shop())[0]->OnClickBuy(); });
    Finish("daily offer");
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
    auto& home = static_cast<HomePanel&>(MenuTabs::Get<HomePanelBase>());
    get("inventory/claimAdOffer", [&] { home.OnClickClaimAdOffer(); });
    Finish("offer of the hour");
    get("inventory/refillTokens", [&] { home.OnClickRefillTokens(); });

    Dialogs::Get<PassUIBase>().Open();
    const auto row = [&](size_t n) { return Rows<PassRewardItem>(Dialogs::Get<PassUIBase>())[n]; };
    get("inventory/skipPassStepFree", [&] { row(2)->OnClickSkip(); });
    row(1)->OnClickClaim(false), Finish("box");
    get("inventory/refillPassReward", [&] { row(1)->OnClickRefill(); });

    auto& transform = Dialogs::Get<TransformScrapsUI>();
    transform.Open();
    transform.Select("quartz");
    Rows<Slider>(transform)[0]->SetValue(7);
    get("inventory/buyMaterialWithScraps", [&] { transform.OnClickTransform(); });
    Finish("material");

    // The service is set for the whole program, so the ordinary one is put back for the tests that
    // follow.
    AdService::Set(std::make_unique<AdService>());
    AdController::Instance().Initialize(true);
    Wait(0.1);
}

TEST_F(PurchasesTest, OldPassesAreDoneWithWhatWasClaimedUnnoticed) {
    data.CurrentSeason->season = 3;
    Change([](UserInventory& inventory) {
        inventory.GetUserPass(1).paidStepsClaimed = inventory.GetUserPass(1).freeStepsClaimed = {0};
    });
    // This has to follow Change, which would overwrite it. The server now has step 0 claimed on
    // both tracks, while the client believes the free one is still open. So one reward is offered,
    // and claiming it must settle the difference without an alert.
    data.UserInventory->GetUserPass(1).freeStepsClaimed.clear();  // the answer never came
    auto& dialog = Dialogs::Get<ClaimPassRewardsUI>();
    ASSERT_TRUE(dialog.ShouldShow());
    dialog.Open();
    // Going back doesn't close the dialog while a reward is left, and does once it has been
    // claimed.
    dialog.Back();
    EXPECT_TRUE(dialog.IsOpen());
    Rows<ClaimPassRewardItem>(dialog)[0]->OnClickClaim(), Finish("old reward");
    EXPECT_FALSE(dialog.ShouldShow());
    dialog.Back();
    EXPECT_FALSE(dialog.IsOpen());
}

TEST_F(PurchasesTest, ClothesAreWornOnceTheTabCloses) {
    Change([](UserInventory& inventory) { inventory.gliderSkins = {"leaf"}; });
    // Picking a glider only tries it on. Opening the shop closes the collection, and that is when
    // the choice is sent.
    const auto choose = [&](std::initializer_list<const char*> gliders) {
        auto& menu = Dialogs::Get<MenuUIBase>();
        menu.Open(MenuPanel::COLLECTION);
        auto& collection = static_cast<CollectionPanel&>(MenuTabs::Get<CollectionPanelBase>());
        for (const char* glider : gliders) collection.Select(ClaimableRewardType::GLIDER_SKIN, glider);
        menu.OpenPanel(MenuPanel::SHOP);
        Wait(0.5);
    };
    // The last pick is what was worn before, so there is nothing to send, though leaf was tried in
    // between.
    choose({"leaf", "default"});
    EXPECT_EQ(CountPurchases("user/setCosmetics"), 0);
    choose({"leaf"});
    WaitFor([&] { return Kept<User>().gliderSkin == "leaf"; });

    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::COLLECTION);
    Wait(0.5);
    static_cast<CollectionPanel&>(MenuTabs::Get<CollectionPanelBase>())
        .Select(ClaimableRewardType::GLIDER_SKIN, "default");
    // A paused program may not come back, so the choice is sent at once even though the tab is
    // still open.
    Application::Current().onPaused.Raise(true);
    WaitFor([&] { return Kept<User>().gliderSkin == "default"; });
}

TEST_F(PurchasesTest, AreChargedOnceWhenTheAnswerIsLost) {
    cutsLine = true;
    Rows<ShopBoxItem>(Shop())[0]->OnClickBuy();
    Dialogs::Get<PurchaseConfirmationUI>().OnClickConfirm();
    WaitFor([&] { return AlertController::Instance().IsOpen(); });
    // The server has already taken the price, but the client must not guess at that: without an
    // answer its purse stays as it was.
    EXPECT_EQ(data.UserInventory->diamonds, 100000);
    cutsLine = false;
    Wait(0.3);
    Tap(*Seen("buttonContainer")->Children()[0]);  // again
    Finish("box");
    // The server heard the purchase twice, and the price is gone once. Finish has compared both
    // sides before this.
    EXPECT_EQ(data.UserInventory->diamonds, 100000 - Constants::SHOP_BOX_PRICES[0]);
}

TEST_F(PurchasesTest, AreChargedWhenTheAnswerLacksTheReward) {
    hidesReward = true;
    Rows<ShopBoxItem>(Shop())[0]->OnClickBuy();
    Dialogs::Get<PurchaseConfirmationUI>().OnClickConfirm();
    // The price must come off although no reward could be read from the answer. Finish isn't used,
    // as there is no reveal to tap through.
    WaitFor([&] { return data.UserInventory->diamonds == 100000 - Constants::SHOP_BOX_PRICES[0]; });
    EXPECT_FALSE(Dialogs::FindOpen<RewardUIBase>());
}

TEST_F(PurchasesTest, AreMadeOnceByTwoTaps) {
    Rows<ShopBoxItem>(Shop())[0]->OnClickBuy();
    Wait(0.3);
    Tap(*Seen("confirmButton"));
    // The button is looked up again because the first tap may have removed it already. If it is
    // still there while the dialog closes, the second tap must not buy again.
    if (Object* closing = Seen("confirmButton")) Tap(*closing);
    Finish("box");
    EXPECT_EQ(CountPurchases("shop/buyBox"), 1);
}

TEST_F(PurchasesTest, AreNotMadeOfOffersThatHaveChanged) {
    ShopPanel& shop = Shop();
    ShopDailyOfferItem* second = Rows<ShopDailyOfferItem>(shop)[1];
    second->OnClickBuy();
    // New offers come while the player thinks about the old one.
    data.UserInventory->nextDailyOfferRefreshDate = DateTime::Now() + TimeSpan::FromDays(1);
    // The confirmation still open belongs to an offer that is now replaced. Confirming it must
    // send nothing, rather than buy whatever stands in its place.
    shop.UpdateUI();
    Dialogs::Get<PurchaseConfirmationUI>().OnClickConfirm();
    Wait(0.5);
    EXPECT_EQ(CountPurchases("shop/buyDailyOffer"), 0);
    Dialogs::Get<PurchaseConfirmationUI>().Close();

    Offer& special = data.Offers.emplace_back();
    special = {.id = "special", .endDate = DateTime::Now() + TimeSpan::FromDays(1), .price = 10};
    special.rewards = {{.type = ClaimableRewardType::COINS, .amount = 5}};
    shop.UpdateUI();
    ASSERT_EQ(Rows<ShopSpecialOfferItem>(shop).size(), 1u);
    // The offer ends without the shop being updated, so its row is still there to tap. The tap
    // itself has to notice, ask for no price and take the row away.
    special.endDate = DateTime::Now();
    Rows<ShopSpecialOfferItem>(shop)[0]->OnClickBuy();
    EXPECT_FALSE(Dialogs::FindOpen<PurchaseConfirmationUI>());
    EXPECT_TRUE(Rows<ShopSpecialOfferItem>(shop).empty());
    data.Offers.clear();
}

TEST_F(PurchasesTest, OffersCanBeReadSideBySide) {
    for (const char* id : {"first", "second"}) {
        Offer& offer = data.Offers.emplace_back();
        offer = {.id = id, .endDate = DateTime::Now() + TimeSpan::FromDays(1), .price = 10};
        offer.rewards = {{.type = ClaimableRewardType::MEGA_BOX_EPIC, .amount = 1}};
    }
    const auto offers = Rows<ShopSpecialOfferItem>(Shop());
    ASSERT_EQ(offers.size(), 2u);
    Wait(0.1);
    const auto area = [&](const char* label) {
        return Rectangle::Of(*offers[0]->object->FindInTree(label))->OnScreen();
    };
    const Rect description = area("descriptionLabel");
    // On the screen y grows downwards. A description at 100 with a height of 40 ends at 140, so
    // the things must begin at 140 or lower to leave the text readable.
    EXPECT_GE(area("things").y, description.y + description.height);
    data.Offers.clear();
}

TEST_F(PurchasesTest, RewardsThatAreNotReachedSaySo) {
    Dialogs::Get<TrophyRoadUIBase>().Open();
    Wait(0.5);
    const auto rows = Rows<TrophyRoadRewardItem>(Dialogs::Get<TrophyRoadUIBase>());
    // A real tap on the picture is used, so this also shows that the touch reaches the row.
    Tap(*rows.back()->object->FindInTree("picture"));
    Wait(0.3);
    EXPECT_TRUE(CanRead(Localization::Get("reach_x_trophies_for_reward", rows.back()->Data.reward.trophies)));
}

TEST_F(PurchasesTest, NeedEnoughInThePurse) {
    int bought = 0;
    auto& confirmation = Dialogs::Get<PurchaseConfirmationUI>();
    const auto buy = [&](int price, VirtualCurrency currency) {
        confirmation.ConfirmBoxPurchase(ClaimableRewardType::BOX, price, currency, [&] { ++bought; });
        confirmation.OnClickConfirm();
    };
    data.UserInventory->diamonds = 30;
    // The purse holds 30: a price of 31 is refused and one of exactly 30 is accepted. Keys of an
    // event without an entry in the inventory count as none. A refusal leaves the dialog open and
    // doesn't call back.
    buy(31, VirtualCurrency::DIAMONDS);
    buy(1, VirtualCurrency::PIRATE_KEYS);  // of an event that they have no part in
    EXPECT_TRUE(confirmation.IsOpen());
    EXPECT_EQ(bought, 0);
    buy(30, VirtualCurrency::DIAMONDS);
    EXPECT_EQ(bought, 1);
}

TEST_F(PurchasesTest, RewardsAreShownInTheirOrder) {
    data.UserInventory->materials.Set("ruby", 20);
    Reward reward{.id = "r", .claimableRewardType = ClaimableRewardType::COINS};
    using enum RewardItemType;
    reward.items = {
        {MATERIAL, "quantum_core", 1},
        {CONVERTED_COINS, "", 200},
        {SUPPORTER_POINTS, "", 5},
        {MATERIAL, "ruby", 30},
        {COINS, "", 60},
        {DIAMONDS, "", 7}};
    auto& reveal = static_cast<RewardUI&>(Dialogs::Get<RewardUIBase>());
    reveal.Open(reward);
    // The items are given out of order on purpose. Converted coins join the others, 200 + 60 =
    // 260, and come first, then diamonds, then the rubies and the quantum core. Supporter points
    // get no page, so the fourth tap closes the reveal.
    for (const char* shown : {"260", "7", "30", "1"}) {
        Wait(0.6);  // the amounts count up
        EXPECT_TRUE(CanRead(shown)) << shown;
        reveal.OnClickNext();
    }
    EXPECT_FALSE(reveal.IsOpen());

    // Nothing to be seen: over at once.
    reward.items = {{SUPPORTER_POINTS, "", 5}};
    data.UserInventory->pendingRewards = {reward};
    // With no page to show, Open must also take the reward off the pending ones, since no tap will
    // come to do it.
    reveal.Open(reward);
    EXPECT_FALSE(reveal.IsOpen());
    EXPECT_TRUE(data.UserInventory->pendingRewards.empty());
}

}
