// What the context menus of players and levels offer to whom, and what choosing an entry does.
#include "src/client/session/social/TooltipBuilder.h"

#include "engine/platform/Clipboard.h"
#include "src/client/session/DataController.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/texts/Localization.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Each test compares two strings built alike: Shown or ForUser reads the menu on the screen, Texts
// makes the expected one from keys. A mismatch therefore also shows a wrong order or one entry too
// many, not just a missing one.
class TooltipBuilderTest : public ShellFixture {
protected:
    TooltipBuilderTest() {
        // The controller that is already there goes first, so that the one added below takes its
        // place and its requests can be answered or refused by the test.
        if (auto* real = RequestController::FindInstance()) real->Destroy();
        requests = Object::Make(scene.Root())->Add<RequestsInTest>();
        data.User = std::make_shared<User>();
        // ForUser("me") asks for the player's own menu; any other id in the tests is somebody
        // else.
        data.User->id = "me";
        data.UserFriendship = nullptr;
        data.ClubData = nullptr;
    }
    // The session data is only referred to here, so whatever a test put into these three fields is
    // taken out again before the next one.
    ~TooltipBuilderTest() override {
        data.User = std::make_shared<User>();
        data.UserFriendship = nullptr;
        data.ClubData = nullptr;
    }

    Object& Anchor() { return *Seen("PAGES"); }
    // Ends each label with "; ", in the order in which the tree is walked. A menu has to be open,
    // since the container is used without a check.
    std::string Shown() {
        std::vector<Label*> labels;
        Seen("optionContainer")->CollectInTree(labels);
        std::string all;
        for (Label* label : labels) all += label->Text() + "; ";
        return all;
    }
    // Uses the separator of Shown and goes through Localization, so the expectations don't depend
    // on the wording or the language of the texts.
    static std::string Texts(std::initializer_list<const char*> keys) {
        std::string all;
        for (const char* key : keys) all += Localization::Get(key) + "; ";
        return all;
    }
    std::string ForUser(const std::string& id, TooltipBuilder::Options options = {}) {
        TooltipBuilder::ShowUserTooltip(id, Anchor(), std::move(options));
        return Shown();
    }

    // These initializers run before the body of the constructor, which already uses both the scene
    // and the data.
    Scene& scene = *runtime.Scenes().front();
    DataController& data = Session();
    RequestsInTest* requests = nullptr;
};

TEST_F(TooltipBuilderTest, PlayersAreOfferedWhatFits) {
    EXPECT_EQ(ForUser("me"), Texts({"view_profile"}));
    EXPECT_EQ(ForUser("x"), Texts({"view_profile", "report"})) << "friends aren't known yet";

    // From here on friendships are known, which is what brings add_friend and block into the menu
    // of a stranger.
    data.UserFriendship = std::make_shared<UserFriendship>();
    data.UserFriendship->invitations.Set("asks", {});
    data.UserFriendship->friends.Set("friend", {});
    // The same player is a friend and blocked, so that one menu shows both replacements:
    // remove_friend for add_friend, and unblock for block.
    data.UserFriendship->blockedUsers.Set("friend", {});
    // The caller's own option comes before the built-in ones, with the text that belongs to its
    // key.
    EXPECT_EQ(
        ForUser("x", {{.key = "kick"}}), Texts({"kick", "view_profile", "add_friend", "report", "block"}));
    EXPECT_EQ(
        ForUser("asks"), Texts({"view_profile", "accept_request", "reject_request", "report", "block"}));
    EXPECT_EQ(ForUser("friend"), Texts({"view_profile", "remove_friend", "report", "unblock"}));

    // Without friendships the menus below differ by the club alone.
    data.UserFriendship = nullptr;
    data.ClubData = std::make_shared<ClubData>();
    data.ClubData->club.memberIds = {"member"};
    data.ClubData->userClubInvitations.push_back({.userId = "invited"});
    EXPECT_EQ(ForUser("x"), Texts({"view_profile", "report"})) << "members of a club invite nobody";
    // Membership alone was not enough above; this role is what adds invite_to_club.
    data.User->club.role = ClubRole::SENIOR;
    EXPECT_EQ(ForUser("x"), Texts({"view_profile", "invite_to_club", "report"}));
    EXPECT_EQ(ForUser("invited"), Texts({"view_profile", "cancel_invitation", "report"}));
    // Whoever is already in the club gets neither an invitation nor a cancellation, though the
    // role would allow both.
    EXPECT_EQ(ForUser("member"), Texts({"view_profile", "report"}));
}

TEST_F(TooltipBuilderTest, StaffSeeMoreOfLevels) {
    Level level{.id = "L", .version = 2, .name = "Ridge"};
    level.author = {.id = "A", .displayName = "Lumi"};
    // Opens the menu anew at each call, so a change to the user's flags shows in the next result.
    auto show = [&] {
        LevelMenu::Show({level, ListedLevel::REPORTS}, Anchor());
        return Shown();
    };
    EXPECT_EQ(show(), Texts({"report"}));
    // The moderator flag is not touched, yet entries with the moderator badge are expected below:
    // these two flags together are enough for them.
    data.User->dailyLevelReviewer = data.User->admin = true;
    const std::string daily = "<sprite name=\"level_reviewer\"> " + Localization::Get("daily_level");
    auto badge = [](const char* key) {
        return "<sprite name=\"moderator\"> " + Localization::Get(key) + "; ";
    };
    EXPECT_EQ(
        show(), Texts({"report"}) + daily + " (race); " + daily + " (untagged); " + badge("copy_level_id") +
                    badge("copy_player_id") + "<sprite name=\"admin\"> Copy info; " +
                    badge("open_in_editor") + badge("delete") + badge("penalties"));
    Wait(0.5);
    // Counted from 0: report, two daily entries, the level's id, the player's id, and then Copy
    // info at 5. A new entry before it moves this index.
    Tap(*Seen("optionContainer")->Children()[5]);
    // The order is level id, author id, level name and author name.
    EXPECT_EQ(Clipboard::Get(), "L - A - Ridge - Lumi");
}

TEST_F(TooltipBuilderTest, EachListOffersWhatFitsItsLevels) {
    const StockLevels& stock = GetCatalogues().levels;
    // The samples are the first ones of the catalogues, so these lists must not be empty. Both are
    // copies, and giving the season level an author leaves the catalogue as it is.
    const StockLevel official = stock.officialLevels.begin()->value.easyLevels.front();
    StockLevel season = stock.seasonLevels.begin()->value.front();
    // The two differ only in the author, which nobodys lacks; that is why copy_player_id is
    // missing from its row.
    RankedLevel ranked, nobodys;
    Level uploaded{.id = "L"};
    LevelSubmission submission{.userId = "A", .levelId = "L"};
    ranked.id = nobodys.id = "L";
    season.authorId = ranked.authorId = uploaded.author.id = "A";

    using Keys = std::initializer_list<const char*>;
    // The second column is the whole menu of an ordinary player, the third only what moderators
    // get in addition. An entry that everybody has, such as open_in_editor for an official level,
    // is not repeated there.
    const struct {
        ListedLevel level;
        Keys everybody, moderators;
    } CASES[] = {
        {official, {"open_in_editor", "kick"}, {"copy_level_id"}},
        {season, {"kick"}, {"copy_level_id", "copy_player_id", "open_in_editor"}},
        {ranked, {"kick", "share"}, {"copy_level_id", "copy_player_id", "open_in_editor"}},
        {nobodys, {"kick", "share"}, {"copy_level_id", "open_in_editor"}},
        {uploaded,
         {"kick", "share", "report"},
         {"copy_level_id", "copy_player_id", "open_in_editor", "delete", "penalties"}},
        {submission, {"open_in_editor", "kick", "share"}, {"copy_level_id", "copy_player_id"}},
    };
    for (const auto& [level, everybody, moderators] : CASES) {
        // Tells in the message of a failure which list the case belongs to.
        SCOPED_TRACE(level.list);
        const auto show = [&] {
            LevelMenu::Show(level, Anchor(), {{.key = "kick"}});  // the list's own option
            return Shown();
        };
        // Set in each round, because the round before left it true.
        data.User->moderator = false;
        EXPECT_EQ(show(), Texts(everybody));
        data.User->moderator = true;
        std::string all = Texts(everybody);
        // The additions follow the common entries, each with a badge in front; Texts already
        // appends the separator.
        for (const char* key : moderators) all += "<sprite name=\"moderator\"> " + Texts({key});
        EXPECT_EQ(show(), all);
    }
}

TEST_F(TooltipBuilderTest, AFailedRequestIsTriedAgain) {
    data.UserFriendship = std::make_shared<UserFriendship>();
    TooltipBuilder::AddFriend("x");
    // Kept to prove that the second attempt sends the very same request.
    const std::string question = requests->Asked();
    EXPECT_TRUE(question.starts_with("friendship/addFriend"));
    requests->Refuse("INTERNAL_ERROR");
    Wait(0.5);
    // A refused request must leave no trace among the sent ones.
    EXPECT_TRUE(data.UserFriendship->requests.IsEmpty());
    // After the refusal the first button repeats the request, as the next line checks.
    Tap(*Seen("buttonContainer")->Children()[0]);
    EXPECT_EQ(requests->Asked(), question);
    requests->Answer({{"request", Json::Record({{"displayName", "Mira"}})}});
    // The name comes from the answer; the entry is stored under the id that AddFriend was given.
    EXPECT_EQ(data.UserFriendship->requests.At("x").displayName, "Mira");
    EXPECT_TRUE(CanRead(Localization::Get("request_sent")));
}

TEST_F(TooltipBuilderTest, WhoeverCutsATieIsToldWhich) {
    data.UserFriendship = std::make_shared<UserFriendship>();
    // With x among the sent requests, removing the tie means cancelling a request, and the message
    // has to say so.
    data.UserFriendship->requests.Set("x", {});
    TooltipBuilder::RemoveFriend("x", false);
    // By the time of the answer the entry is gone, so the message can only be right if the kind of
    // tie was determined when RemoveFriend was called.
    data.UserFriendship = std::make_shared<UserFriendship>();  // the live database is faster than the answer
    requests->Answer();
    Wait(0.3);
    EXPECT_TRUE(CanRead(Localization::Get("cancel_request_success")));
}

}
