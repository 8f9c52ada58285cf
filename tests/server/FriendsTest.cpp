// Friends, groups and lobbies: what players do together.
#include "engine/data/JsonBinding.h"
#include "src/server/net/LiveUpdates.h"
#include "tests/server/RecordingConnection.h"
#include "tests/server/ServerFixture.h"

namespace Brastel {
namespace {

using testing::ElementsAre;

// Plays friends, groups and lobbies through the server's routes with three players, of whom cat is
// a moderator. Ask makes a call that should succeed and Refused one that should fail and gives its
// error; the tests then read the stored documents, or what a listening connection was sent. Groups
// and lobbies hang on the room of each user, which holds the ids of both, so GroupOf and LobbyOf
// read it anew after each step. LobbyTest adds bodies for the lobby calls.
class FriendsTest : public ServerFixture {
protected:
    FriendsTest() : ServerFixture({.grants = {{"cat", Right::MODERATOR}}}) {}

    // Two requests that meet make a friendship, so no separate call to accept is needed.
    void Befriend(const std::string& a, const std::string& b) {
        Ask(a, "friendship/addFriend", Json::Record({{"invitedUserId", b}}));
        Ask(b, "friendship/addFriend", Json::Record({{"invitedUserId", a}}));
    }
    std::shared_ptr<RecordingConnection> Connect(const std::string& userId) {
        auto connection = std::make_shared<RecordingConnection>();
        // Set before the line is handed over. The address of a match is built from this host,
        // which the lobby test checks.
        connection->host = "here:1";
        server.live->Connect(connection, userId, "session");
        return connection;
    }
    // Drops what has arrived so far, such as the answer to the listening itself, so that
    // afterwards the messages are just the changes a test causes.
    static void Listen(RecordingConnection& connection, const std::string& path) {
        connection.Say(Json::Record({{"type", "LISTEN"}, {"id", 1}, {"path", path}}));
        connection.messages.clear();
    }
    std::string GroupOf(const std::string& userId) { return Get<UserRoom>(userId).groupId; }
    std::string LobbyOf(const std::string& userId) { return Get<UserRoom>(userId).lobbyId; }

    // Members are set up after the base class, so the server is there when the players are added.
    const std::string ann = AddPlayer("ann"), ben = AddPlayer("ben"), cat = AddPlayer("cat");
};

TEST_F(FriendsTest, WhoAskEachOtherAreFriends) {
    const Json asked = Json::Record({{"invitedUserId", ben}});
    EXPECT_TRUE(Ask(ann, "friendship/addFriend", asked).Find("request"));
    EXPECT_TRUE(Get<UserFriendship>(ben).invitations.Has(ann));
    EXPECT_TRUE(Ask(ann, "friendship/addFriend", asked).Find("request"));  // twice is once
    EXPECT_TRUE(Ask(ben, "friendship/addFriend", Json::Record({{"invitedUserId", ann}})).Find("friendship"));
    EXPECT_TRUE(Get<UserFriendship>(ann).friends.Has(ben));
    EXPECT_TRUE(Get<UserFriendship>(ann).requests.IsEmpty());
    // Friends keep a copy of the name, so a new name has to be carried over to ben's list.
    Ask(ann, "user/setDisplayName", Json::Record({{"displayName", "Anna"}, {"free", false}}));
    EXPECT_EQ(Get<UserFriendship>(ben).friends.At(ann).displayName, "Anna");

    Ask(ann, "group/createGroup");
    Ask(ann, "group/inviteUserToGroup", asked);
    // Blocking takes back more than the friendship: the invitation to the group that was still
    // open is gone, too.
    Ask(ann, "friendship/blockUser", Json::Record({{"blockedUserId", ben}}));
    EXPECT_TRUE(Get<UserFriendship>(ben).friends.IsEmpty());
    EXPECT_EQ(
        Refused(ben, "group/joinGroup", Json::Record({{"groupId", GroupOf(ann)}})), "INVITATION_NOT_FOUND");
    Ask(ben, "friendship/blockUser", Json::Record({{"blockedUserId", ann}}));
    EXPECT_EQ(Refused(ann, "friendship/addFriend", asked), "BLOCKED_BY_USER");
    EXPECT_EQ(
        Refused(ann, "friendship/addFriend", Json::Record({{"invitedUserId", "nobody"}})), "USER_NOT_FOUND");
    EXPECT_EQ(Refused(ann, "friendship/addFriend", Json::Record({{"invitedUserId", ann}})), "INVALID_DATA");
}

TEST_F(FriendsTest, AGroupHasOneLeader) {
    Befriend(ann, ben);
    Befriend(ann, cat);
    Ask(ann, "group/createGroup");
    const std::string group = GroupOf(ann);
    const Json join = Json::Record({{"groupId", group}});
    EXPECT_EQ(Refused(ben, "group/joinGroup", join), "INVITATION_NOT_FOUND");
    Ask(ben, "group/createGroup");  // alone in one counts as in none
    // Ben waits in the queue from a group of his own. Joining ann's has to take him out of both,
    // or he could be given a race without his group.
    Change<UserRoom>(ben, [&](UserRoom& room) { room.SetInQueue(QueueType::MAIN, server.clock.Now()); });
    for (const std::string& other : {ben, cat}) {
        Ask(ann, "group/inviteUserToGroup", Json::Record({{"invitedUserId", other}}));
        Ask(other, "group/joinGroup", join);
        EXPECT_EQ(GroupOf(other), group);
    }
    EXPECT_EQ(Get<UserRoom>(ben).queueType, QueueType::NONE) << "the group waits for them now";
    // Each route comes with the name its body uses for the other player. Ben is a member but not
    // the leader, so all three are refused.
    for (const auto& [route, member] :
         {std::pair("group/inviteUserToGroup", "invitedUserId"),
          std::pair("group/removeUserFromGroup", "memberUserId"),
          std::pair("group/setGroupLeader", "memberUserId")}) {
        EXPECT_EQ(Refused(ben, route, Json::Record({{member, cat}})), "INSUFFICIENT_PERMISSIONS") << route;
    }
    Ask(ann, "group/leaveGroup");
    // When the leader goes, ben follows, who joined before cat.
    EXPECT_EQ(Get<Group>(group).GetLeader()->id, ben);

    // Members who are removed read that before they read that they are in none.
    const auto connection = Connect(cat);
    Listen(*connection, "groups/" + group);
    Listen(*connection, "userRooms/" + cat);
    Ask(ben, "group/removeUserFromGroup", Json::Record({{"memberUserId", cat}}));
    // Two messages and no more, and the group's comes first. Cat could not tell why she is in no
    // group if her room came before it.
    ASSERT_EQ(connection->messages.size(), 2u);
    EXPECT_EQ(
        connection->messages[0]["value"]["lastEvents"].GetElements().back()["type"].ToText(), "USER_REMOVED");
    EXPECT_EQ(connection->messages[1]["path"].ToText(), "userRooms/" + cat);
    connection->messages.clear();
    // Cat's listening to the group was never ended by her, but she must not read what is said
    // there after her removal.
    Ask(ben, "group/sendGroupChatMessage", Json::Record({{"text", "alone"}}));
    EXPECT_TRUE(connection->messages.empty());
    // A zero-width space, a space, a Hangul filler and a variation selector: no sign of it shows,
    // so taking away plain spaces would not be enough to find the text blank.
    const Json blank = Json::Record({{"text", "\u200B \u3164\uFE0F"}});
    EXPECT_NE(Refused(ben, "group/sendGroupChatMessage", blank), "") << "nobody sees it";
}

TEST_F(FriendsTest, WhoeverIsDeletedSaysNoFarewell) {
    const auto connection = Connect(ann);
    // The line asks for a write to ann's presence when it closes. Deleting ann closes the line,
    // and that write must not bring the presence back after it was deleted.
    connection->Say(Json::Record(
        {{"type", "ON_DISCONNECT"},
         {"id", 1},
         {"path", "userPresences/" + ann},
         {"value", Json::Record({{"state", "OFFLINE"}})}}));
    Ask(ann, "user/deleteUser");
    EXPECT_TRUE(connection->isClosed);
    server.store.Commit([&] { EXPECT_FALSE(server.store.Find<UserPresence>(ann)); });
}

TEST_F(FriendsTest, WhoeverHasLostHisLineLeaves) {
    Befriend(ann, ben);
    Ask(ann, "group/createGroup");
    Ask(ann, "group/inviteUserToGroup", Json::Record({{"invitedUserId", ben}}));
    Ask(ben, "group/joinGroup", Json::Record({{"groupId", GroupOf(ann)}}));
    const auto annsLine = Connect(ann), bensLine = Connect(ben);
    bensLine->Close(1000);
    // After 9 minutes ben may still come back, and after 11 he is out of the group. Ann's line
    // stays open, so she keeps her place.
    Wait(TimeSpan::FromMinutes(9));
    EXPECT_FALSE(GroupOf(ben).empty());
    Wait(TimeSpan::FromMinutes(2));
    EXPECT_TRUE(GroupOf(ben).empty());
    EXPECT_FALSE(GroupOf(ann).empty());
}

// Adds the bodies of lobby calls. The lobbies hold two players, so with ann and ben in one, cat
// finds it full.
class LobbyTest : public FriendsTest {
protected:
    static Json Settings(const std::string& name, const char* mode = "RACE") {
        // Takes an official level from the catalogue, because the server refuses levels it doesn't
        // know.
        const StockLevel& level = GetCatalogues().levels.officialLevels.begin()->value.easyLevels[0];
        Json params =
            Json::Record({{"gameMode", mode}, {"levelId", level.id}, {"levelVersion", level.version}});
        // Practice has no time limit, so the duration is given for the other modes alone.
        if (std::string_view(mode) != "PRACTICE") params.Set("durationSeconds", 60);
        return Json::Record(
            {{"name", name}, {"privateLobby", false}, {"maxMemberCount", 2}, {"gameParams", params}});
    }
    // The body that names the lobby a user is in at this moment. It has to be built before that
    // user leaves.
    Json Own(const std::string& userId) { return Json::Record({{"lobbyId", LobbyOf(userId)}}); }
};

TEST_F(LobbyTest, TheHostSetsUpTheGame) {
    EXPECT_EQ(Refused(ann, "lobby/createLobby", Settings("an idiot")), "BAD_NAME");
    EXPECT_EQ(Refused(ann, "lobby/createLobby", Settings("x")), "INVALID_DATA");
    Json deleted = Settings("Hello");
    // Replaces the game of otherwise good settings, so the missing level is the one thing wrong
    // with them.
    deleted.Set(
        "gameParams", Json::Record({{"gameMode", "PRACTICE"}, {"levelId", "gone"}, {"levelVersion", 1}}));
    EXPECT_EQ(Refused(ann, "lobby/createLobby", deleted), "LEVEL_NOT_FOUND");
    Ask(ann, "lobby/createLobby", Settings("Hello"));
    const Json version = Json::Record({{"appVersion", "1.8.0"}});
    EXPECT_EQ(Ask(ben, "lobby/getLobbies", version)["lobbies"].GetElements()[0]["name"].ToText(), "Hello");
    Ask(ben, "lobby/joinLobby", Own(ann));
    EXPECT_EQ(Refused(cat, "lobby/joinLobby", Own(ann)), "LOBBY_FULL");

    // One body serves two routes: the removal needs just the member, and the update also the role
    // and team.
    const Json member = Json::Record({{"memberUserId", ann}, {"spectator", true}, {"teamId", 0}});
    for (const auto& [route, body] :
         {std::pair("lobby/updateLobby", Settings("Mine")), std::pair("lobby/startGame", Json::Record()),
          std::pair("lobby/removeUserFromLobby", member),
          std::pair("lobby/setLobbyHost", Json::Record({{"memberUserId", cat}})),
          std::pair("lobby/updateLobbyMember", member), std::pair("lobby/hostPing", Json::Record())}) {
        EXPECT_EQ(Refused(ben, route, body), "INSUFFICIENT_PERMISSIONS") << route;
    }

    // A change to a team mode sorts those already there into teams, here ann into 1 and ben into
    // 2.
    Ask(ann, "lobby/updateLobby", Settings("Teams", "TEAM_RACE"));
    EXPECT_THAT(
        Get<StoredLobby>(LobbyOf(ann)).members,
        ElementsAre(testing::Field(&LobbyMember::teamId, 1), testing::Field(&LobbyMember::teamId, 2)));

    // Each reads only their own key to the match.
    const auto connection = Connect(ben);
    Listen(*connection, "lobbies/" + LobbyOf(ann));
    Ask(ann, "lobby/startGame");
    ASSERT_EQ(connection->messages.size(), 1u);
    const auto lobby = FromJson<Lobby>(connection->messages[0]["value"]);
    EXPECT_EQ(lobby.state, LobbyState::GAME);
    EXPECT_EQ(lobby.webSocketUrl, "ws://here:1/match");
    // Ben gets the lobby with ann's token emptied and his own filled. Whoever read another's token
    // could take that player's place in the match.
    EXPECT_TRUE(lobby.members[0].token.empty());
    EXPECT_FALSE(lobby.members[1].token.empty());
    // What the server keeps for itself in the stored lobby is not sent to clients.
    EXPECT_FALSE(connection->messages[0]["value"].Find("_appVersion"));
    EXPECT_EQ(Refused(ann, "lobby/updateLobby", Settings("Late")), "LOBBY_ALREADY_IN_GAME");
    Ask(ann, "lobby/stopGame");
    EXPECT_EQ(Get<StoredLobby>(LobbyOf(ann)).state, LobbyState::MENU);
}

TEST_F(LobbyTest, AHostWhoGivesNoSignHandsOver) {
    Ask(ann, "lobby/createLobby", Settings("Hello"));
    Ask(ben, "lobby/joinLobby", Own(ann));
    const auto annsLine = Connect(ann), bensLine = Connect(ben);
    // The ping after 100 seconds starts the time anew. After 200 in all, 100 have passed since the
    // ping, and ann is still host; after 300 it is 200, and ben takes over. Her line is open all
    // the while, so that alone is no sign.
    Wait(TimeSpan::FromSeconds(100));
    Ask(ann, "lobby/hostPing");
    Wait(TimeSpan::FromSeconds(100));
    EXPECT_EQ(Get<StoredLobby>(LobbyOf(ann)).GetHost()->id, ann);
    Wait(TimeSpan::FromSeconds(100));
    EXPECT_EQ(Get<StoredLobby>(LobbyOf(ann)).GetHost()->id, ben);

    Ask(ben, "lobby/removeUserFromLobby", Json::Record({{"memberUserId", ann}}));
    // Whoever was removed can't come back to that lobby.
    EXPECT_EQ(Refused(ann, "lobby/joinLobby", Own(ben)), "INSUFFICIENT_PERMISSIONS");
    // Kept now, because ben's room names no lobby once he has left. With him gone the lobby is
    // empty and ends.
    const std::string lobby = LobbyOf(ben);
    Ask(ben, "lobby/leaveLobby");
    EXPECT_EQ(Refused(ann, "lobby/joinLobby", Json::Record({{"lobbyId", lobby}})), "LOBBY_NOT_FOUND");
}

TEST_F(LobbyTest, ANameThatIsTakenAwayAlsoGoesWhenItsPlayerHasLeft) {
    for (const std::string& host : {cat, ann}) {
        Ask(host, "lobby/createLobby", Settings("Hello"));
        Ask(ben, "lobby/joinLobby", Own(host));
        Ask(ben, "lobby/sendLobbyChatMessage", Json::Record({{"text", "Bye"}}));
        Ask(ben, "lobby/leaveLobby");
        // Read before the reset. In the second round it is the name that the first reset gave, so
        // that one has to be replaced by yet another.
        const std::string name = Get<User>(ben).displayName;
        Ask(cat, "user/resetUserDisplayName", Json::Record({{"targetUserId", ben}}));
        // At once where the moderator is.
        for (int n = 0; host != cat && n < 30; ++n) Wait(TimeSpan::FromSeconds(1));
        const std::vector<LobbyEvent> events = Get<StoredLobby>(LobbyOf(host)).lastEvents;
        // Ben's joining, message and leaving are all still there. The events stay, and just the
        // name in them changes.
        EXPECT_EQ(events.size(), 3u);
        for (const LobbyEvent& event : events) EXPECT_NE(event.data["displayName"].ToText(), name);
    }
}

TEST_F(LobbyTest, WhoeverIsBannedHoldsNobodyUp) {
    Befriend(ann, ben);
    Ask(ann, "group/createGroup");
    Ask(ann, "group/inviteUserToGroup", Json::Record({{"invitedUserId", ben}}));
    Ask(ben, "group/joinGroup", Json::Record({{"groupId", GroupOf(ann)}}));
    Ask(ann, "lobby/createLobby", Settings("Hello"));
    Ask(ben, "lobby/joinLobby", Own(ann));
    const auto punish = [&](const char* type) {
        Ask(cat, "user/addPenalty",
            Json::Record(
                {{"targetUserId", ann},
                 {"penaltyType", type},
                 {"text", "Rude"},
                 {"endDate", ToJson(server.clock.Now() + TimeSpan::FromDays(1))}}));
    };
    // A ban from ranked games leaves lobbies alone. A full ban takes ann out of group and lobby,
    // and since she led both, ben has to follow her in both or nobody could go on.
    punish("TEMPORARY_RANKED_BAN");
    EXPECT_EQ(LobbyOf(ann), LobbyOf(ben)) << "who may play stays";
    punish("TEMPORARY_BAN");
    // Both ids have to be empty for the joined text to be so.
    EXPECT_EQ(GroupOf(ann) + LobbyOf(ann), "");
    EXPECT_EQ(Get<Group>(GroupOf(ben)).GetLeader()->id, ben);
    EXPECT_EQ(Get<StoredLobby>(LobbyOf(ben)).GetHost()->id, ben);
}

}
}
