// Three players and a server: one of them at the real program, tapping, the others by what their own programs
// would ask. They find each other, talk, race in a lobby and share a club, until one of them has to be dealt
// with. What one does, the others see.
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/data/JsonBinding.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/economy/ChooseMaterialUI.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/client/session/social/PlayerItem.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/features/clubs/ClubLeaguePage.h"
#include "src/features/clubs/ClubMaterialRequestItem.h"
#include "src/features/clubs/ClubPanel.h"
#include "src/server/ServerThread.h"
#include "src/server/social/ClubLeagueSeasons.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"
#include "tests/RunUntil.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// The client runs in the test's own thread and moves on only while the helpers let it, whereas the
// server has a thread of its own, on which Run executes what it is given. What As changes there
// reaches the client later, so the tests wait for a condition before they look. The server and its
// store last for the whole suite, which is why each test has to clear up its rooms, groups and
// clubs.
class PeopleTest : public ShellFixture {
protected:
    static void SetUpTestSuite() {
        // The right is granted to "*" and not to a named player. The tests build on it when the
        // player uses the moderators' dialogs, and when ben deletes a lobby that he doesn't host.
        server = std::make_unique<ServerThread>(ServerOptions{.grants = {{"*", Right::ADMIN}}});
        // The address has to be known before the base class sets up its suite. In the other
        // direction the base class goes first, while the server is still there.
        SetServer(server->Address(), true);
        ShellFixture::SetUpTestSuite();
    }
    static void TearDownTestSuite() {
        ShellFixture::TearDownTestSuite();
        server = nullptr;
        SetServer("");
    }
    void SetUp() override {
        Screens::Instance().OpenMenu([] {});
        // The order counts: the account comes first, then the call that initializes the user, and
        // only then Enrich, which edits records that must exist.
        for (const char* id : {"ben", "cat"}) {
            server->Run([&](Server& own) {
                own.store.Commit([&] { own.store.Make<Account>(id, {.deviceHash = id}); });
            });
            As(id, "user/initializeUser",
               {{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}});
            Enrich(id);
        }
        Enrich(data.User->id);
        // Enrich writes straight into the store, so the client's copies of the own user and
        // inventory are brought up to date by hand. Otherwise the client would go on with the old
        // trophies and coins.
        server->Run([&](Server& own) {
            own.store.Commit([&] {
                *data.User = own.store.Get<User>(data.User->id);
                *data.UserInventory = own.store.Get<UserInventory>(data.User->id);
            });
        });
    }
    // Nobody is anywhere any more. Who leads a club can only leave it last.
    void TearDown() override {
        // The client stops listening first, so that it doesn't react to the departures below.
        data.StopListeningOnClubChannel();
        data.ClubData = nullptr;
        const std::string me = data.User->id;
        // The own player comes twice. If they are a plain member, the first round lets them out
        // before the leader goes. If they lead, that attempt may be refused, and the second
        // succeeds after ben and cat have gone.
        for (const std::string& id : {me, std::string("ben"), std::string("cat"), me}) {
            for (const char* route : {"club/leaveClub", "lobby/leaveLobby", "group/leaveGroup"}) {
                // The answer is ignored on purpose: most players aren't in most of these places,
                // and a refusal, which As would count as a failure, is expected here.
                server->Run([&](Server& own) { own.Answer(id, route, "", "here:1"); });
            }
        }
        ShellFixture::TearDown();
    }
    // Puts a player into a known state before each test. The 1000 trophies are above the 250 that
    // the clubs in these tests ask for, and the 50 of each material are the base of the sums in
    // the donation test.
    static void Enrich(const std::string& id) {
        server->Run([&](Server& own) {
            own.store.Commit([&] {
                User& user = own.store.Edit<User>(id);
                user.trophies = 1000;
                user.league = Constants::GetLeagueFromTrophies(1000);
                // Only ben and cat have ids of three letters, and they are named after them. The
                // tests can therefore look for the same word as id and as name on the screen.
                if (id.size() == 3) user.displayName = user.displayNameSearch = id;
                UserInventory& inventory = own.store.Edit<UserInventory>(id);
                inventory.features = {Feature::CLUBS};
                inventory.coins = inventory.diamonds = 1000;
                for (const Material& material : GetCatalogues().materials)
                    inventory.materials.Set(material.id, 50);
            });
        });
    }

    // What another player's program asks for.
    static Json As(
        const std::string& userId, const std::string& route,
        std::initializer_list<std::pair<std::string_view, Json>> body = {}) {
        // The call goes directly to the server's Answer and not over the network, so it works
        // while the client's line is cut. With the own player's id it stands for a second device
        // of theirs.
        CallAnswer answer;
        server->Run([&](Server& own) {
            answer = own.Answer(userId, route, Json::Record(body).ToString(), "here:1");
        });
        // This is an EXPECT because the ASSERT macros return without a value and can't be used in
        // a function that has to return one. A refused call is reported with its route and answer,
        // and the test goes on.
        EXPECT_EQ(answer.status, 200) << route << ": " << answer.body;
        return Json::Parse(answer.body);
    }
    template <class T>
    static T Kept(const std::string& id) {
        // The record is copied on the server's thread, inside a commit, so that the test never
        // holds a reference into the store. The copy doesn't follow later changes. Conditions that
        // wait for the server call this anew each time.
        T copy;
        server->Run([&](Server& own) { own.store.Commit([&] { copy = own.store.Get<T>(id); }); });
        return copy;
    }

    void WaitFor(const char* what, const std::function<bool()>& condition) {
        // A failed ASSERT leaves only this helper. The test itself goes on with its next line, so
        // a timeout here can bring further failures after it, and the first one is the one to look
        // at.
        ASSERT_TRUE(RunUntil(runtime, condition)) << what;
    }
    void WaitToRead(const std::string& text) {
        WaitFor(text.c_str(), [&] { return CanRead(text); });
    }
    void TapSeen(const char* id) {
        // An element may be visible and still lie under the spinner, so both are checked. After
        // the pause it is looked up again, because the dialog may have changed or closed
        // meanwhile.
        WaitFor(id, [&] { return Seen(id) && !SpinnerController::Instance().IsOpen(); });
        Wait(0.3);
        ASSERT_TRUE(Seen(id)) << id;
        Tap(*Seen(id));
        Wait(0.3);
    }
    // Into the field of that name that lies on top.
    void Type(const char* name, const std::string& text) {
        WaitFor(name, [&] { return Seen(name); });
        std::vector<TextField*> fields;
        // The fields are collected in the order of the tree, so of several with the same name the
        // last one is taken. The wait above makes sure that there is at least one.
        Interface::Current().Canvases().front()->object->CollectInTree(fields);
        std::erase_if(fields, [&](TextField* field) { return field->object->name != name; });
        fields.back()->SetText(text);
    }
    // The row of a player that can be seen.
    PlayerItem* Row(const std::string& userId) {
        std::vector<PlayerItem*> rows;
        Interface::Current().Canvases().front()->object->CollectInTree(rows);
        for (PlayerItem* row : rows) {
            if (row->Data().user.id == userId) return row;
        }
        // Null is a normal result while a list is loading, so callers wait for the row before they
        // use it.
        return nullptr;
    }
    // Long press, then that option.
    void Choose(const std::string& userId, const char* option) {
        WaitFor(userId.c_str(), [&] { return Row(userId); });
        Row(userId)->OnLongPressTooltip();
        // The tooltip needs a moment to open before its options can be tapped.
        Wait(0.5);
        TapText(Localization::Get(option));
    }
    void Confirm() {
        WaitFor("a question", [] { return AlertController::Instance().IsOpen(); });
        TapText(Localization::Get("yes"));
    }

    void MakeFriends(const char* id) {
        // Two requests in opposite directions make a friendship: the second call answers the
        // first.
        As(id, "friendship/addFriend", {{"invitedUserId", data.User->id}});
        As(data.User->id, "friendship/addFriend", {{"invitedUserId", id}});
    }
    static void MakeLobby(const std::string& host) {
        const StockLevel& level = GetCatalogues().levels.officialLevels.begin()->value.easyLevels[0];
        As(host, "lobby/createLobby",
           {{"name", "Lobby " + host.substr(0, 3)},
            {"privateLobby", false},
            {"maxMemberCount", 4},
            {"gameParams", Json::Record(
                               {{"gameMode", "TEAM_RACE"},
                                {"levelId", level.id},
                                {"levelVersion", level.version},
                                {"durationSeconds", 120}})}});
    }
    void AcceptInvitation() {
        WaitFor("an invitation", [] { return InvitationPopupController::Instance().IsOpen(); });
        InvitationPopupController::Instance().OnClickAccept();
    }

    inline static std::unique_ptr<ServerThread> server;
    // This is the client's own live state. The tests set it against Kept, which shows the
    // server's, to see that both agree.
    DataController& data = Session();
};

TEST_F(PeopleTest, PlayersMeetRaceAndFoundAClub) {
    const std::string ada = data.User->id;

    // They find each other.
    Dialogs::Get<FriendsUIBase>().Open();
    TapSeen("addFriendButton");
    // A space in front and only the beginning of the name: the search has to find ben all the
    // same.
    Type("displayNameInputField", " be");
    WaitFor("ben among the players", [&] { return Row("ben"); });
    Row("ben")->OnClickSelect();
    WaitFor("the request", [&] { return data.UserFriendship && data.UserFriendship->requests.Has("ben"); });
    // The same request is seen from the other side: what is a request for the one who asks is an
    // invitation for the one who is asked.
    EXPECT_TRUE(Kept<UserFriendship>("ben").invitations.Has(ada));
    // Ben answers a request, so he becomes a friend at once. Nobody has asked cat, so her call
    // only makes an invitation, which is accepted by hand below.
    As("ben", "friendship/addFriend", {{"invitedUserId", ada}});
    As("cat", "friendship/addFriend", {{"invitedUserId", ada}});
    WaitFor("friendship", [&] { return data.UserFriendship->friends.Has("ben"); });
    WaitFor("cat's request", [&] { return data.UserFriendship->invitations.Has("cat"); });
    Wait(0.5);
    auto& friends = Dialogs::Get<FriendsUIBase>();
    // Setting the tab doesn't draw it, so UpdateUI has to follow.
    friends.CurrentTab = FriendsTab::REQUESTS;
    friends.UpdateUI();
    Choose("cat", "accept_request");
    WaitFor("cat too", [&] { return data.UserFriendship->friends.Has("cat"); });

    // A group, which the first invitation makes.
    friends.CurrentTab = FriendsTab::FRIENDS;
    friends.UpdateUI();
    Choose("ben", "invite_to_group");
    WaitFor("a group", [&] { return data.Group != nullptr; });
    WaitFor("the invitation", [&] { return Kept<UserRoom>("ben").groupInvitations.Has(data.Group->id); });
    As("ben", "group/joinGroup", {{"groupId", data.Group->id}});
    // The text contains a size tag, and the chat has to show it just as ben wrote it.
    As("ben", "group/sendGroupChatMessage", {{"text", "Hello <size=500>!"}});
    WaitFor("ben in it", [&] { return data.Group && data.Group->members.size() == 2; });
    friends.Open();
    WaitToRead("Hello <size=500>!");
    friends.Close();

    // A lobby, in which they race.
    Dialogs::Get<LobbyListUIBase>().Open();
    TapSeen("createButton");
    Type("nameInputField", "Friday Races");
    TapSeen("selectLevelButton");
    // This is the first easy level of the first official collection. The picker is told directly
    // which one to take, as its list isn't what is tested here.
    const StockLevel& level = GetCatalogues().levels.officialLevels.begin()->value.easyLevels[0];
    Dialogs::Get<LevelPickerUIBase>().SelectLevel(level.id, level.version);
    Wait(0.5);
    TapSeen("submitButton");
    WaitFor("the lobby", [&] { return data.Lobby && Dialogs::FindOpen<LobbyUIBase>(); });
    for (const char* id : {"ben", "cat"}) As(id, "lobby/joinLobby", {{"lobbyId", data.Lobby->id}});
    // The three are the own player, ben and cat.
    WaitToRead(Localization::Get("player_count", 3, data.Lobby->maxMemberCount));
    Type("chatInputField", "Ready?");
    TapSeen("sendButton");
    WaitToRead("Ready?");
    TapSeen("startButton");
    WaitFor("the game", [&] { return Context::Instance()->origin == ContextOrigin::LOBBY; });
    EXPECT_FALSE(Context::Instance()->token.empty());
    EXPECT_FALSE(Dialogs::FindOpen<LobbyUIBase>());
    // The lobby is left before the menu opens, because the menu leads a player who is still a
    // member back to the room.
    data.LeaveLobby();
    Screens::Instance().OpenMenu([] {});
    WaitFor("no lobby", [&] { return !data.Lobby && !SpinnerController::Instance().IsOpen(); });

    // A club.
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::CLUB);
    TapSeen("createClubButton");
    Type("nameInputField", "Comets");
    TapSeen("submitButton");
    WaitFor("the club", [&] { return data.ClubData && data.ClubData->club.name == "Comets"; });
    const std::string clubId = data.User->club.clubId;
    As("ben", "club/joinClub", {{"clubId", clubId}});
    As("ben", "club/createClubMaterialRequest", {{"materialId", GetCatalogues().materials[0].id}});
    As("ben", "club/sendClubChatMessage", {{"text", "We need more members"}});
    // Going to another panel and back brings in what ben has done in the club meanwhile.
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::PLAY);
    Wait(0.5);
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::CLUB);
    WaitFor("ben in the club", [&] { return data.ClubData && data.ClubData->members.size() == 2; });
    TapSeen("chatPage");
    WaitToRead("We need more members");
    EXPECT_TRUE(CanRead("ben"));
    TooltipBuilder::ResetUserDisplayName("ben");
    Confirm();
    // Both halves are needed: while the chat loads again neither text can be read, and the missing
    // name alone would then prove nothing.
    WaitFor("the new name", [&] { return CanRead("We need more members") && !CanRead("ben"); });
    TapSeen("donationsToggle");
    TapSeen("donateButton");
    WaitFor("a gift", [&] { return data.User->club.donatedMaterials > 0; });
    // The client counts its gift itself, so its numbers are compared with those the server has
    // stored, for the gift as well as for the coins.
    EXPECT_EQ(Kept<User>(ada).club.donatedMaterials, data.User->club.donatedMaterials);
    EXPECT_EQ(Kept<UserInventory>(ada).coins, data.UserInventory->coins);

    // What others give can be used as soon as it is seen.
    const std::string wanted = GetCatalogues().materials[1].id;
    TapSeen("newRequestButton");
    static_cast<ChooseMaterialUI&>(Dialogs::Get<ChooseMaterialUIBase>()).Select(wanted);
    // The two are ben's request from above and the own one, which is the last in the list.
    WaitFor("the own request", [&] { return data.ClubData->activeMaterialRequests.size() == 2; });
    const std::string request = data.ClubData->activeMaterialRequests.back().id;
    data.ClubData->activeMaterialRequests.pop_back();  // as if it was made on another device
    // The player owns 50, so ben first gives 55 - 50 = 5 and then 58 - 55 = 3. The first gift
    // belongs to a request that the client doesn't know yet, the second to one it has seen with 5.
    // In both cases only what is new may be added.
    for (const int owned : {55, 58}) {
        const int gift = owned - data.UserInventory->materials.At(wanted);
        As("ben", "club/donateMaterial", {{"requestId", request}, {"amount", gift}});
        static_cast<ClubPanel&>(MenuTabs::Get<ClubPanelBase>()).LoadUserClub();
        WaitFor("what ben gives", [&] { return data.UserInventory->materials.At(wanted) == owned; });
    }
    // Another device has taken the player to another club and back meanwhile.
    ClubData& elsewhere = *data.ClubData;
    elsewhere.club.id = "elsewhere";
    elsewhere.activeMaterialRequests.clear();
    static_cast<ClubPanel&>(MenuTabs::Get<ClubPanelBase>()).LoadUserClub();
    WaitFor("the own club", [&] { return data.ClubData->club.id != "elsewhere"; });
    EXPECT_EQ(data.UserInventory->materials.At(wanted), 58) << "nothing is counted twice";
    TapSeen("clubLeagueToggle");
    EXPECT_TRUE(Seen("seasonLabel"));

    // One of them goes too far.
    Dialogs::Get<UserReportUIBase>().Open("cat", "", "", "", "rude");
    TapSeen("reportButton");
    WaitToRead(Localization::Get("report_success"));
    AlertController::Instance().Close();
    Wait(0.5);
    Dialogs::Get<ReportsUIBase>().Open();
    WaitFor("the report", [&] { return Row("cat"); });
    TooltipBuilder::ResetUserDisplayName("cat");
    Confirm();
    // The row is missing while the list loads again, so its presence is checked before its name.
    WaitFor("the new name", [&] { return Row("cat") && Row("cat")->Data().user.displayName != "cat"; });
    // The level is put straight into the store with one pending report, so that the moderators'
    // list has something to show without anybody having to publish and report it.
    StoredLevel badLevel;
    badLevel.id = badLevel.name = "rude";
    badLevel.pendingReports = 1;
    server->Run(
        [&](Server& own) { own.store.Commit([&] { own.store.Make<StoredLevel>("rude", badLevel); }); });
    TapText(Localization::Get("levels"));
    WaitFor("the level", [&] { return Seen("pendingReportsLabel"); });
    // The menu is opened as the list of reports would open it, since its options depend on where a
    // level is listed.
    LevelMenu::Show({badLevel, ListedLevel::REPORTS}, *Seen("levelList"));
    TapText("<sprite name=\"moderator\"> " + Localization::Get("delete"));
    Confirm();
    WaitFor("its end", [&] { return !Seen("pendingReportsLabel"); });
    Dialogs::Get<ReportsUIBase>().Close();
    User cat = Kept<User>("cat");
    // The ban is set on a local copy only and the server doesn't know it. It gives the dialog a
    // penalty without an end to show.
    cat.penalties = {{.type = PenaltyType::PERMANENT_BAN}};
    Dialogs::Get<ManagePenaltiesUIBase>().Open(cat);
    Wait(0.5);
    EXPECT_TRUE(Seen("creationDateLabel"));
    EXPECT_FALSE(Seen("endDateLabel")) << "it has none";
    TapSeen("addPenaltyButton");
    Confirm();
    // The one penalty is the one just added. The ban from the copy must not have reached the
    // server.
    WaitFor("the penalty", [&] { return Kept<User>("cat").penalties.size() == 1; });
}

TEST_F(PeopleTest, ALobbyMayBeGoneAtAnyMoment) {
    const std::string ada = data.User->id;
    for (const char* id : {"ben", "cat"}) MakeFriends(id);

    // Before the invitation to it is answered.
    MakeLobby("ben");
    As("ben", "lobby/inviteUserToLobby", {{"invitedUserId", ada}});
    WaitFor("an invitation", [] { return InvitationPopupController::Instance().IsOpen(); });
    // Ben was alone in his lobby, so it ends when he leaves. The popup is still open, and
    // accepting it has to lead to a clear answer.
    As("ben", "lobby/leaveLobby");
    AcceptInvitation();
    WaitToRead(GetText(LobbyServiceResult::LOBBY_NOT_FOUND));
    AlertController::Instance().Close();

    // While the player writes something.
    MakeLobby("ben");
    Dialogs::Get<LobbyListUIBase>().Open();
    WaitToRead("Lobby ben");
    TapText("Lobby ben");
    WaitFor("the lobby", [&] { return data.Lobby && Dialogs::FindOpen<LobbyUIBase>(); });
    TapSeen("membersTab");
    WaitToRead(Localization::Get("team_x", 2));
    TapSeen("chatTab");
    // The field is being edited when the room closes, so the editing has to end with it. Below,
    // the room and its field must be gone while the list beneath stays open.
    Seen("chatInputField")->Get<TextField>()->StartEditing();
    As("ben", "lobby/removeUserFromLobby", {{"memberUserId", ada}});
    WaitToRead(Localization::Get("removed_from_lobby"));
    Wait(0.5);
    EXPECT_FALSE(Dialogs::FindOpen<LobbyUIBase>());
    EXPECT_TRUE(Dialogs::FindOpen<LobbyListUIBase>());
    EXPECT_FALSE(Seen("chatInputField"));
    TapText(Localization::Get("ok"));

    // While its host changes the settings.
    MakeLobby(ada);
    // The lobby was made by a direct call, so the client first has to hear that it hosts one.
    WaitFor("the own lobby", [&] { return data.IsLobbyHost(); });
    Dialogs::Get<LobbyUIBase>().Open();
    TapSeen("settingsButton");
    TapSeen("selectLevelButton");
    // The settings and the level picker lie over the room at this moment. All of them have to
    // close with the lobby, which the missing name field shows.
    As("ben", "lobby/deleteLobby", {{"lobbyId", data.Lobby->id}});
    WaitToRead(Localization::Get("lobby_closed"));
    Wait(0.5);
    EXPECT_FALSE(Seen("nameInputField"));
    TapText(Localization::Get("ok"));

    // For another one: the player has left it, and isn't told that it has closed.
    MakeLobby("cat");
    As(ada, "lobby/joinLobby", {{"lobbyId", Kept<UserRoom>("cat").lobbyId}});
    WaitFor("cat's lobby", [&] { return data.Lobby != nullptr; });
    Dialogs::Get<LobbyUIBase>().Open();
    // Ben is still in the lobby he made earlier in this test and has to leave it before he opens a
    // new one.
    As("ben", "lobby/leaveLobby");
    MakeLobby("ben");
    data.JoinLobby(Kept<UserRoom>("ben").lobbyId);
    // The player is still in cat's lobby, so joining another asks first.
    Confirm();
    WaitFor("ben's lobby", [&] { return data.Lobby && data.Lobby->name == "Lobby ben"; });
    WaitFor("its room", [] { return Dialogs::FindOpen<LobbyUIBase>() != nullptr; });
    // A late message about the lobby they left gets time to arrive. It must neither clear the new
    // lobby nor open an alert.
    Wait(2);
    EXPECT_TRUE(data.Lobby);
    EXPECT_FALSE(AlertController::Instance().IsOpen());
}

// Its games begin when all are there.
TEST_F(PeopleTest, NobodyKeepsTheirLobbyWaiting) {
    const std::string ada = data.User->id;
    MakeFriends("ben");
    MakeLobby("ben");
    const std::string lobbyId = Kept<UserRoom>("ben").lobbyId;
    const auto enter = [&] {
        data.JoinLobby(lobbyId);
        WaitFor("the room", [&] { return data.Lobby && Dialogs::FindOpen<LobbyUIBase>(); });
    };
    const auto practise = [] {
        LevelActions::Play(
            GetCatalogues().levels.officialLevels.begin()->value.easyLevels[0], ContextOrigin::PRACTICE);
    };
    // Makes a condition that can be handed to WaitFor. It keeps its own copy of the origin, since
    // it is called after this function has returned.
    const auto isIn = [](ContextOrigin origin) {
        return [origin] { return Context::Instance()->origin == origin; };
    };
    enter();

    // Whoever practises meanwhile comes back to the room, or is taken along.
    practise();
    WaitFor("practice", isIn(ContextOrigin::PRACTICE));
    // Practice doesn't end the membership, so the menu opens the room by itself.
    Screens::Instance().OpenMenu();
    WaitFor("the room again", [] { return Dialogs::FindOpen<LobbyUIBase>() != nullptr; });
    EXPECT_EQ(Kept<UserRoom>(ada).lobbyId, lobbyId);
    practise();
    WaitFor("practice again", isIn(ContextOrigin::PRACTICE));
    As("ben", "lobby/startGame");
    WaitFor("the game", isIn(ContextOrigin::LOBBY));

    // So is whoever hasn't come back from the last game.
    const std::string firstToken = Context::Instance()->token;
    As("ben", "lobby/stopGame");
    As("ben", "lobby/startGame");
    // The origin is LOBBY already because of the first game, so only a different token proves that
    // the client has moved on to the second.
    WaitFor("the next game", [&] {
        return isIn(ContextOrigin::LOBBY)() && Context::Instance()->token != firstToken;
    });
    As("ben", "lobby/stopGame");
    Screens::Instance().OpenMenu();

    // Whoever goes to a queue with their group has left. The question goes when the group has.
    As("ben", "group/createGroup");
    As("ben", "group/inviteUserToGroup", {{"invitedUserId", ada}});
    const std::string groupId = Kept<UserRoom>("ben").groupId;
    As(ada, "group/joinGroup", {{"groupId", groupId}});
    WaitFor("the group", [&] { return data.Group && data.Group->members.size() == 2; });
    // Changes the group's queue in the store, without a search by ben. The client learns of it as
    // of any other change to its group.
    const auto wait = [&](QueueType queue) {
        server->Run([&](Server& own) {
            own.store.Commit([&] { own.store.Edit<Group>(groupId).queueType = queue; });
        });
    };
    auto& question = InvitationPopupController::Instance();
    const std::string text = Localization::Get("game_invite", "ben", GetName(QueueType::MAIN));
    wait(QueueType::MAIN);
    WaitFor("the question", [&] { return question.IsOpen() && CanRead(text); });
    const double asked = GetClock().realTime;
    wait(QueueType::NONE);
    WaitFor("its end", [&] { return !question.IsOpen(); });
    // The popup also closes by itself after its duration. Closing in less than 80 percent of that
    // shows that the group's leaving the queue was the reason.
    EXPECT_LT(GetClock().realTime - asked, 0.8 * InvitationPopupController::DURATION);
    wait(QueueType::MAIN);
    AcceptInvitation();
    WaitFor("the queue", [] { return Dialogs::FindOpen<QueueUIBase>() != nullptr; });
    EXPECT_TRUE(Kept<UserRoom>(ada).lobbyId.empty());
    // The one who remains is ben: accepting the question has taken the player out of the lobby.
    EXPECT_EQ(Kept<StoredLobby>(lobbyId).members.size(), 1u);

    // Whoever has left it, or missed the question, comes later.
    TapSeen("cancelButton");
    WaitFor("the menu", [] { return !Dialogs::FindOpen<QueueUIBase>(); });
    wait(QueueType::MAIN);
    WaitFor("the question again", [&] { return question.IsOpen(); });
    // Saying no to the question isn't final. The player can still follow from the menu, but only
    // into the queue in which the group waits.
    question.OnClickReject();
    auto& menu = Dialogs::Get<MenuUIBase>();
    EXPECT_FALSE(menu.JoinQueue(QueueType::COMPETITIVE_2V2, true)) << "nobody waits there";
    EXPECT_TRUE(menu.JoinQueue(QueueType::MAIN, true));
    WaitFor("the queue again", [] { return Dialogs::FindOpen<QueueUIBase>() != nullptr; });
}

// Nobody waits for them, or races against them without their knowledge.
TEST_F(PeopleTest, WhoeverLeavesWhileTheLineIsCutHasLeft) {
    const std::string ada = data.User->id;
    // The client is pointed to a local port at which no server of this test listens, so its calls
    // fail. The server itself runs on and still counts the player as present.
    const auto cutLine = [] { SetServer("http://127.0.0.1:1", true); };
    const auto mendLine = [] { SetServer(server->Address(), true); };
    const auto isAsked = [] { return AlertController::Instance().IsOpen(); };
    MakeFriends("ben");
    MakeLobby("ben");
    const std::string lobbyId = Kept<UserRoom>("ben").lobbyId;
    const auto countMembers = [&] { return Kept<StoredLobby>(lobbyId).members.size(); };
    // Both sides have to agree: only ben is left on the server, and the client's own record names
    // no lobby any more.
    const auto hasLeft = [&] { return countMembers() == 1 && data.UserRoom->lobbyId.empty(); };
    const auto enterAndLeave = [&] {
        data.JoinLobby(lobbyId);
        WaitFor("the room", [&] { return data.Lobby && Dialogs::FindOpen<LobbyUIBase>(); });
        cutLine();
        PressBack();
        Confirm();
        WaitFor("the list", [] { return Dialogs::FindOpen<LobbyListUIBase>() != nullptr; });
        // The client shows the list at once, although the server couldn't be told and still counts
        // two. Closing that gap after the line is mended is up to the client.
        EXPECT_EQ(countMembers(), 2u);
        mendLine();
    };
    enterAndLeave();
    // Nothing is tapped here, so the client has to repeat the leaving on its own.
    WaitFor("a place in the lobby", hasLeft);
    cutLine();
    data.JoinLobby(lobbyId);
    WaitFor("no answer", isAsked);
    mendLine();
    // The server now has the player as a member while the client has only seen a failure, as if
    // the call had arrived and its answer had been lost. Cancelling must then take the place back.
    As(ada, "lobby/joinLobby", {{"lobbyId", lobbyId}});  // it was heard all the same
    EXPECT_EQ(countMembers(), 2u);
    TapText(Localization::Get("cancel"));
    WaitFor("the place again", hasLeft);
    enterAndLeave();
    // The leaving from just before may still be waiting to be repeated. Entering again has to call
    // it off, and the long wait gives a late repetition the time to show itself.
    data.JoinLobby(lobbyId);
    Wait(8);
    EXPECT_EQ(countMembers(), 2u) << "whoever is back stays";

    auto& menu = Dialogs::Get<MenuUIBase>();
    const auto isSearchedFor = [&] { return Kept<UserRoom>(ada).queueType != QueueType::NONE; };
    const auto search = [&] {
        EXPECT_TRUE(menu.JoinQueue(QueueType::MAIN, true));
        WaitFor("the queue", [] { return Dialogs::FindOpen<QueueUIBase>() != nullptr; });
    };
    const auto cancel = [&] {
        cutLine();
        TapSeen("cancelButton");
        WaitFor("the problem", isAsked);
        // The server hasn't heard of the cancelling yet, so the search goes on there until the
        // client gets through.
        EXPECT_TRUE(isSearchedFor());
        mendLine();
    };
    search();
    cancel();
    WaitFor("the end of the search", [&] { return !isSearchedFor(); });
    TapText(Localization::Get("ok"));
    search();
    // With the delay, the repeated cancelling stays on its way for a while. The delay is then set
    // back to 0, so that the new search overtakes it. The wait of 5 below is longer than the delay
    // of 3, so the old call has arrived by the time of the check.
    float& delay = LocalData::Instance().settings.net.requestDelay;
    delay = 3;
    cancel();
    Wait(0.5);  // the servers are being told
    delay = 0;
    TapText(Localization::Get("ok"));
    search();
    Wait(5);
    EXPECT_TRUE(isSearchedFor()) << "whoever searches again at once stays";
    TapSeen("cancelButton");
    WaitFor("the menu", [] { return !Dialogs::FindOpen<QueueUIBase>(); });

    cutLine();
    // True means here that the attempt was made, not that it reached the server.
    EXPECT_TRUE(menu.JoinQueue(QueueType::MAIN, true));
    WaitFor("a problem again", isAsked);
    mendLine();
    // The call that seemed lost arrives after all, so the server searches for a player who
    // believes that it failed. The client has to end this search before the alert is even
    // answered.
    As(ada, "matchmaking/joinQueue",
       {{"queueType", "MAIN"},
        {"mediumLevels", false},
        {"hardLevels", false},
        {"seasonLevels", false},
        {"groupId", nullptr},
        {"skippedResult", false},
        {"forceGeneration1Levels", false}});  // the call comes late
    WaitFor("the end of that search", [&] { return !isSearchedFor(); });
    TapText(Localization::Get("ok"));

    // An invitation can still be accepted.
    As("ben", "group/createGroup");
    As("ben", "group/inviteUserToGroup", {{"invitedUserId", ada}});
    WaitFor("an invitation", [] { return InvitationPopupController::Instance().IsOpen(); });
    cutLine();
    AcceptInvitation();
    WaitFor("the last problem", isAsked);
    mendLine();
    // The invitation isn't used up by the failed attempt: the alert offers to try again, and with
    // the line mended the same acceptance goes through.
    TapText(Localization::Get("retry"));
    WaitFor("the group", [&] { return data.Group && data.Group->members.size() == 2; });
}

TEST_F(PeopleTest, WhatTheServerRefusesIsNotOffered) {
    Canvas& canvas = *Interface::Current().Canvases().front();
    // The row is made on its own, without the page around it, because only its number and its
    // button are tested.
    auto* row =
        Content::Current().Get<Template>("rows/material_request")->Instantiate(canvas.GetBand(Band::DIALOGS));
    const Material& epic = *FindBy(GetCatalogues().materials, &Material::rarity, Rarity::EPIC);
    UserClubMaterialRequest request{"1", "ben", "club", epic.id, ServerTime::Now()};
    request.requestedAmount = 5;
    // Sets the donations so far to a value that leaves just this much of the league's limit, fills
    // the row again and returns the amount it offers.
    const auto offer = [&](int left) {
        data.User->club.donationLimitCurrentAmount =
            Constants::GetMaterialDonationLimit(data.User->league) - left;
        row->Get<ClubMaterialRequestItem>()->Initialize(request);
        return row->FindInTree("donationAmountLabel")->Get<Label>()->Text();
    };
    // Ben asks for 5 and the player owns 50, so only the limit can hold the offer down to 2: an
    // epic piece uses up several points of it. The 3 points below don't pay for a single one.
    EXPECT_EQ(offer(29), "2");
    EXPECT_EQ(offer(3), "0");
    EXPECT_FALSE(row->FindInTree("donateButton")->Get<Button>()->IsInteractable());
    // The row hangs on the canvas that later tests use as well.
    row->Destroy();
}

TEST_F(PeopleTest, WhoeverIsLetIntoAClubFindsIt) {
    As("ben", "club/createClub",
       {{"name", "Owls"},
        {"description", ""},
        {"clubIcon", "wolf"},
        {"joinType", "INVITE_ONLY"},
        {"requiredTrophies", 250},
        {"country", "FR"}});
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::CLUB);
    WaitToRead("Owls");
    TapText("Owls");
    TapSeen("requestButton");
    WaitFor("the request", [&] { return data.UserClubRequests.size() == 1; });
    As("ben", "club/acceptClubRequest", {{"requestingUserId", data.User->id}});
    // The dialog still offers to cancel the request that ben has just accepted. Tapping it must
    // lead into the club and not to an error.
    TapSeen("cancelRequestButton");
    WaitFor("the club", [&] { return data.ClubData && data.ClubData->club.name == "Owls"; });
    Wait(0.5);
    EXPECT_FALSE(Dialogs::FindOpen<ClubInfoUIBase>());
    EXPECT_FALSE(AlertController::Instance().IsOpen());
}

TEST_F(PeopleTest, PlayersJoinAClubAndItsLeague) {
    for (const auto& [founder, name] : {std::pair("cat", "Wolves"), std::pair("ben", "Foxes")}) {
        As(founder, "club/createClub",
           {{"name", name},
            {"description", "<size=900>We race"},
            {"clubIcon", "wolf"},
            {"joinType", "OPEN"},
            {"requiredTrophies", 250},
            {"country", "FR"}});
        As(founder, "club/joinClubLeague");
        // The server's clock is moved on by a second after each founding, so that Wolves is
        // clearly older than Foxes. The ranking of equal clubs below depends on this.
        server->Run([](Server& own) { own.clock.offset = own.clock.offset + TimeSpan::FromSeconds(1); });
    }
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::CLUB);
    WaitToRead("Foxes");
    TapText("Foxes");
    TapSeen("joinButton");
    WaitFor("the club", [&] { return data.ClubData && data.ClubData->members.size() == 2; });
    EXPECT_FALSE(Dialogs::FindOpen<ClubInfoUIBase>());
    EXPECT_EQ(data.User->clubName, "Foxes");
    WaitToRead("<size=900>We race");

    server->Run([](Server& own) {
        own.store.Commit([&] {
            // The season is made to start now, and the league is then taken step by step as far as
            // it will go. GoOn does the work in the loop's condition, so the body is empty.
            own.store.Edit<ClubLeagueSeason>("1").startDate = own.clock.Now();
            for (ClubLeagueCourse league; league.GoOn(own);) {
            }
        });
    });
    // The club panel is told to open on the league, and leaving it and coming back makes it do so.
    MenuTabs::Get<ClubPanelBase>().ForceTab = ClubTab::CLUB_LEAGUE;
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::PLAY);
    Wait(0.5);
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::CLUB);
    WaitToRead(Localization::Get("group_x", 1));
    EXPECT_EQ(data.CurrentClubLeagueSeason->state, ClubLeagueSeasonState::RUNNING)
        << "it began while the program ran";
    const auto read = [](Object& place, const char* label) {
        return place.FindInTree(label)->Get<Label>()->Text();
    };
    EXPECT_EQ(read(*Seen("clubContainer"), "nameLabel"), "Wolves")
        << "the older one of equals, not the own one";
    EXPECT_THAT(read(*Seen("levelContainer"), "bestClubsLabel"), testing::StartsWith("1. Wolves"));
    // The player gives up their special rights in the client, because the check is about what an
    // ordinary player is offered.
    data.User->admin = data.User->moderator = false;
    auto* level = Seen("levelContainer")->FindInTree("bestClubsLabel")->GetInParents<ClubLeagueLevelItem>();
    level->OnLongPressTooltip();
    EXPECT_FALSE(TooltipController::Instance().IsOpen()) << "nobody can report what comes with the game";
    TapSeen("promotionInfoButton");
    WaitToRead(Localization::Get("pos_x", 6));
    PressBack();
    Wait(0.5);

    // It ends, too, and players learn when the next one begins.
    server->Run([](Server& own) {
        own.store.Commit([&] {
            // The same way as at the start: the end is moved to the present, and the league takes
            // all steps that are due.
            own.store.Edit<ClubLeagueSeason>("1").endDate = own.clock.Now();
            for (ClubLeagueCourse league; league.GoOn(own);) {
            }
        });
    });
    static_cast<ClubPanel&>(MenuTabs::Get<ClubPanelBase>()).LoadUserClub();
    WaitFor("the end of the season", [&] {
        const Object* label = Seen("seasonInfoLabel");
        return label &&
               label->Get<Label>()->Text().starts_with("The season is over. The next one starts in ") &&
               label->Get<Label>()->Text().find("d") != std::string::npos;
    });

    // The leader goes, once somebody else leads.
    As("ben", "club/setUserClubRole", {{"memberUserId", data.User->id}, {"role", "ADMIN"}});
    As("ben", "club/leaveClub");
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::PLAY);
    Wait(0.5);
    Dialogs::Get<MenuUIBase>().OpenPanel(MenuPanel::CLUB);
    // The player is the only member now.
    WaitFor("nobody else", [&] { return data.ClubData && data.ClubData->members.size() == 1; });
    TapSeen("clubMenuButton");
    TapText(Localization::Get("update_club"));  // which only admins can
    EXPECT_TRUE(Seen("nameInputField"));
    PressBack();
    Wait(0.5);
    TapSeen("clubMenuButton");
    TapText(Localization::Get("leave_club"));
    Confirm();
    // The button is there only for a player without a club, so being able to tap it shows that
    // leaving has worked.
    TapSeen("createClubButton");
}

}
