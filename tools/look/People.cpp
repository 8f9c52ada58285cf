/*
 * Gives one player a circle of six people, and a social life with them: friends, a group, clubs,
 * lobbies, chats, reports and penalties. Most of it goes through Ask, which calls the server's
 * routes in the name of one person, so the server's own rules apply; only what no request here
 * sets is written to the store in a commit. The steps build on each other, and ids that the server
 * gives out are read back from the store. Afterwards FollowIntoQueue and FollowIntoCup let the
 * same people come along when the player queues or a cup is open.
 */
#include "tools/look/People.h"

#include <stdexcept>
#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/social/ClubLeagueSeasons.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

// The id also serves as device hash and search name, and the steps below address people by it in
// plain strings, so a changed id must be changed there too.
struct Person {
    const char *id, *name, *playerIcon, *skin;
    int trophies;
    PresenceState state;
};

// Add goes through them in this order. "nia" has a second use: the two functions at the end take
// her account as the sign that these people were added.
constexpr Person PEOPLE[] = {
    {"nia", "Nia", "cat", "fox", 2310, PresenceState::MENU},
    {"tariq", "Tariq_the_Fast1", "rocket", "penguin", 1870, PresenceState::ONLINE_RACE},
    {"noor", "Noor", "crown", "bee", 960, PresenceState::EDITOR},
    {"bruno", "Bruno", "robot", "frog", 655, PresenceState::OFFLINE},
    {"yuki", "Yuki", "dragon", "panda", 1240, PresenceState::MENU},
    {"ida", "Ida", "skull", "cat", 80, PresenceState::OFFLINE},
};

// Nobody reads it: it is there, so its player is.
class QuietConnection final : public Connection {
    // Messages are accepted and dropped, so nothing piles up for a person whom no program stands
    // behind.
    void SendText(std::shared_ptr<const std::string>) override {}
    void SendBinary(std::shared_ptr<const Bytes>) override {}
    void Close(uint16_t) override {}
};

// Asks as the program of each of them would.
class People {
public:
    // Keeps a reference to the server but its own copy of the player's id. The server must outlive
    // the object, which is used for a single call at the end of the file.
    People(Server& server, const std::string& player) : server(server), player(player) {}

    // The order counts: everybody must have an account before they can be invited, and Report
    // needs the club that MakeClubs founds for tariq.
    void Add() {
        for (const Person& person : PEOPLE) Add(person);
        MakeFriends();
        MakeGroup();
        MakeClubs();
        MakeLobbies();
        Report();
    }

    // Everybody of the player's group, and another pair where recorded runs don't fill the places.
    void JoinQueue(QueueType queue) {
        // Only nia is in the player's group, so for this queue she alone follows.
        if (queue == QueueType::MAIN) return Join("nia", queue);
        // The pair is set up just once: on a later call tariq still has his group and this is
        // skipped. Each asks the other for friendship before the invitation is sent.
        if (GroupOf("tariq").empty()) {
            Ask("tariq", "friendship/addFriend", {{"invitedUserId", "noor"}});
            Ask("noor", "friendship/addFriend", {{"invitedUserId", "tariq"}});
            Ask("tariq", "group/createGroup");
            Ask("tariq", "group/inviteUserToGroup", {{"invitedUserId", "noor"}});
            Ask("noor", "group/joinGroup", {{"groupId", GroupOf("tariq")}});
        }
        // Nia queues with the player's group, tariq and noor with their own, as Join looks up the
        // group of each.
        for (const char* id : {"nia", "tariq", "noor"}) Join(id, queue);
    }
    void EnterCup(const std::string& cupId) {
        // Asks for all six and drops the answers. One refusal throws, and those after it don't ask
        // any more.
        for (const Person& person : PEOPLE) Ask(person.id, "matchmaking/getEventToken", {{"eventId", cupId}});
    }

private:
    void Join(const std::string& id, QueueType queue) {
        // Someone already in this queue isn't sent again, so following twice does no harm.
        if (RoomOf(id).queueType == queue) return;
        Ask(id, "matchmaking/joinQueue",
            {{"queueType", EnumName(queue)},
             {"mediumLevels", true},
             {"hardLevels", true},
             {"seasonLevels", true},
             {"groupId", GroupOf(id)},
             {"skippedResult", false},
             {"forceGeneration1Levels", false}});
    }
    // Copies the room out within the commit, so the caller holds no reference into the store after
    // it.
    UserRoom RoomOf(const std::string& userId) {
        UserRoom room;
        server.store.Commit([&] { room = server.store.Get<UserRoom>(userId); });
        return room;
    }
    std::string GroupOf(const std::string& userId) { return RoomOf(userId).groupId; }

    using Body = std::initializer_list<std::pair<std::string_view, Json>>;
    // Goes straight to the server's answering, with no network between. Any status but 200 throws
    // with person, route and answer, so a step that fails stops all that follow instead of leaving
    // a gap unnoticed.
    Json Ask(const std::string& userId, const char* route, Body body = {}) {
        const CallAnswer answer = server.Answer(userId, route, Json::Record(body).ToString(), "here:1");
        if (answer.status != 200)
            throw std::runtime_error(userId + " asks for " + route + ": " + answer.body);
        return Json::Parse(answer.body);
    }

    // Account, connection and first request come in this order. User and UserInventory are only
    // edited here, not made, so initializeUser has to run before the second commit.
    void Add(const Person& person) {
        const std::string id = person.id;
        Store& store = server.store;
        store.Commit([&] { store.Make<Account>(id, {.deviceHash = id}); });
        server.live->Connect(std::make_shared<QuietConnection>(), id, "");
        Ask(id, "user/initializeUser",
            {{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}});
        store.Commit([&] {
            User& user = store.Edit<User>(id);
            user.displayName = person.name;
            // The id stands in for the lower-case name, so Tariq_the_Fast1 is found as "tariq".
            user.displayNameSearch = id;
            user.playerIcon = person.playerIcon;
            user.skin = person.skin;
            user.trophies = user.maxTrophies = person.trophies;
            // Derived from the trophies, so that league and trophies agree; the highest values
            // equal the current ones.
            user.league = user.maxLeague = Constants::GetLeagueFromTrophies(person.trophies);
            UserInventory& inventory = store.Edit<UserInventory>(id);
            // Replaces the whole set, and happens before the steps that ask for clubs.
            inventory.features = {Feature::CLUBS, Feature::EVENTS};
            inventory.coins = 1000;
            for (const Material& material : GetCatalogues().materials)
                inventory.materials.Set(material.id, 50);
            // Written last, after the connection and the first request, so the state from the
            // table is the one that stays. It also applies to those listed as OFFLINE, whose
            // connection is open all the same.
            store.Make<UserPresence>(id, {person.state, server.clock.Now() - TimeSpan::FromMinutes(130)});
        });
    }

    // Leaves one of each case: nia, tariq and bruno ask and are asked back, noor's request to the
    // player and the player's to yuki stay one-sided, and ida is blocked.
    void MakeFriends() {
        for (const char* id : {"nia", "tariq", "bruno"}) {
            Ask(id, "friendship/addFriend", {{"invitedUserId", player}});
            Ask(player, "friendship/addFriend", {{"invitedUserId", id}});
        }
        Ask("noor", "friendship/addFriend", {{"invitedUserId", player}});
        Ask(player, "friendship/addFriend", {{"invitedUserId", "yuki"}});
        Ask(player, "friendship/blockUser", {{"blockedUserId", "ida"}});
    }

    void MakeGroup() {
        Ask(player, "group/createGroup");
        Ask(player, "group/inviteUserToGroup", {{"invitedUserId", "nia"}});
        // The group's id is read from the player's room, where it is found once createGroup has
        // been answered.
        Ask("nia", "group/joinGroup", {{"groupId", GroupOf(player)}});
        Talk("group/sendGroupChatMessage", {"nia", player.c_str()});
    }

    // The speakers take turns until the four lines are used up: two speak twice each, and of three
    // the first speaks again at the end. The list must not be empty, as its first entry is used at
    // once.
    void Talk(const char* route, std::initializer_list<const char*> speakers) {
        // Plain text, markup tags, Arabic with digits and Japanese, so a chat has to show each of
        // them.
        const char* lines[] = {
            "Anyone up for Night Walk? I need a better time there.",
            "<size=300>I'm the king</size> <sprite name=\"crown\">", "مرحبا! هل نلعب الآن؟ 3 سباقات",
            "こんばんは、あと5分で始めます。"};
        auto speaker = speakers.begin();
        for (const char* line : lines) {
            Ask(*speaker, route, {{"text", line}});
            if (++speaker == speakers.end()) speaker = speakers.begin();
        }
    }

    std::string MakeClub(
        const std::string& founder, const char* name, const char* icon, const char* joinType) {
        Ask(founder, "club/createClub",
            {{"name", name},
             {"description", "We race every evening and help each other with the hard levels. Be kind."},
             {"clubIcon", icon},
             {"joinType", joinType},
             {"requiredTrophies", 250},
             {"country", "SE"}});
        std::string clubId;
        // Read from the founder's own record once the request was accepted, so the answer's format
        // doesn't matter here.
        server.store.Commit([&] { clubId = server.store.Get<User>(founder).club.clubId; });
        return clubId;
    }

    void MakeClubs() {
        const std::string own = MakeClub(player, "Night Owls", "moon", "OPEN");
        // They join while the club is still OPEN. The update below makes it INVITE_ONLY, so noor's
        // later request meets the stricter kind; moving it would change what she ends up with.
        for (const char* id : {"nia", "bruno"}) Ask(id, "club/joinClub", {{"clubId", own}});
        Ask(player, "club/setUserClubRole", {{"memberUserId", "nia"}, {"role", "SENIOR"}});
        // Sends all the fields again, though only the join type differs from what MakeClub sent.
        Ask(player, "club/updateClub",
            {{"name", "Night Owls"},
             {"description", "We race every evening and help each other with the hard levels. Be kind."},
             {"clubIcon", "moon"},
             {"joinType", "INVITE_ONLY"},
             {"requiredTrophies", 250},
             {"country", "SE"}});
        Ask("noor", "club/joinClub", {{"clubId", own}});
        Ask(player, "club/inviteUserToClub", {{"invitedUserId", "ida"}});
        Talk("club/sendClubChatMessage", {"nia", "bruno", player.c_str()});

        const std::vector<Material>& materials = GetCatalogues().materials;
        // One asks for the first material of the catalogue and the other for the last, so the
        // catalogue must not be empty.
        for (const auto& [id, material] :
             {std::pair("nia", materials.front()), {"bruno", materials.back()}}) {
            Ask(id, "club/createClubMaterialRequest", {{"materialId", material.id}});
        }
        MakeClub("yuki", "Comets", "rocket", "OPEN");
        MakeClub("tariq", "Fox Den 99", "wolf", "CLOSED");
        // These are the founders of the three clubs, each asking for their own.
        for (const std::string& id : {player, std::string("yuki"), std::string("tariq")}) {
            Ask(id, "club/joinClubLeague");
        }
        server.store.Commit([&] {
            // The start is set to now after the clubs have joined and before the loop, in the same
            // commit.
            server.store.Edit<ClubLeagueSeason>("1").startDate = server.clock.Now();
            // The work is in the condition: GoOn is called on one and the same object until it
            // returns false, so the body stays empty.
            for (ClubLeagueCourse league; league.GoOn(server);) {
            }
        });
    }

    void MakeLobbies() {
        // Takes the first entry of the official levels, which must have at least one hard and one
        // easy level.
        const auto& levels = GetCatalogues().levels.officialLevels.begin()->value;
        const auto make = [&](const std::string& host, const char* name, const char* mode,
                              const StockLevel& level) {
            const Json params = Json::Record(
                {{"gameMode", mode},
                 {"levelId", level.id},
                 {"levelVersion", level.version},
                 {"durationSeconds", 120},
                 {"roundCount", 5},
                 {"maxRoundDurationSeconds", 30}});
            Ask(host, "lobby/createLobby",
                {{"name", name}, {"privateLobby", false}, {"maxMemberCount", 8}, {"gameParams", params}});
        };
        // Yuki hosts a lobby of her own and so isn't among those who join the player's. Ida, whom
        // the player blocked, is in neither.
        make("yuki", "Only hard ones", "ROUNDS_RACE", levels.hardLevels.front());
        make(player, "Friday Races", "TEAM_RACE", levels.easyLevels.front());
        std::string lobbyId;
        server.store.Commit([&] { lobbyId = server.store.Get<UserRoom>(player).lobbyId; });
        for (const char* id : {"nia", "tariq", "noor", "bruno"})
            Ask(id, "lobby/joinLobby", {{"lobbyId", lobbyId}});
        // Noor has to be a member before she can be made a spectator, so this follows the joining.
        Ask(player, "lobby/updateLobbyMember",
            {{"memberUserId", "noor"}, {"spectator", true}, {"teamId", 0}});
        Talk("lobby/sendLobbyChatMessage", {"tariq", "noor"});
    }

    void Report() {
        // Put straight into the store with ida as its author. It is a record only, without level
        // data or a picture.
        server.store.Commit([&] {
            StoredLevel level;
            level.id = "reported";
            level.name = "Free diamonds";
            level.version = 2;
            level.author.id = "ida";
            level.author.displayName = "Ida";
            level.creationDate = server.clock.Now() - TimeSpan::FromDays(3);
            server.store.Make<StoredLevel>(level.id, level);
        });
        // The three routes get the same body except for the field that names the target, which is
        // passed in as a key.
        const auto report = [&](const char* by, const char* route, const char* target, const std::string& id,
                                const char* type) {
            Ask(by, route,
                {{target, id},
                 {"type", type},
                 {"runId", ""},
                 {"raceId", ""},
                 {"eventId", ""},
                 {"messageText", "You are all <b>so</b> slow"},
                 {"text",
                  "He writes that to everybody, again and again, and doesn't stop when one asks him to."}});
        };
        std::string clubId;
        server.store.Commit([&] { clubId = server.store.Get<User>("tariq").club.clubId; });
        // Two people report the same three targets, so each of those has more than one report.
        for (const char* by : {"nia", "noor"}) {
            report(by, "report/reportUser", "reportedUserId", "ida", "INAPPROPRIATE_CHAT_MESSAGE");
            report(by, "report/reportLevel", "levelId", "reported", "INAPPROPRIATE_INFO");
            report(by, "report/reportClub", "clubId", clubId, "INAPPROPRIATE_INFO");
        }
        // The ids are those that AddOtherPlayers gives out. It makes 24 players, 44 levels and ten
        // clubs, so 22, 22 and 8 stay within them.
        for (int number = 1; number <= 22; ++number) {
            const std::string place = std::to_string(number);
            report("nia", "report/reportUser", "reportedUserId", "player_" + place, "CHEATING");
            report("nia", "report/reportLevel", "levelId", "level_" + place, "INAPPROPRIATE_CONTENT");
            if (number < 9)
                report("nia", "report/reportClub", "clubId", "club_" + place, "INAPPROPRIATE_INFO");
        }
        server.store.Commit([&] {
            const DateTime now = server.clock.Now();
            // The id is built from the age in days, so two penalties of the same age would share
            // one.
            const auto punish = [&](PenaltyType type, int daysAgo, int days, const char* text) {
                const DateTime date = now - TimeSpan::FromDays(daysAgo);
                server.store.Edit<User>("ida").penalties.push_back(
                    {"penalty_" + std::to_string(daysAgo), type, date, date + TimeSpan::FromDays(days), text,
                     daysAgo > 5});
            };
            punish(PenaltyType::WARNING, 60, 0, "Please be friendly in the chat.");
            // From 20 days ago for 7 days, so it ended 13 days ago. The warning above ends the
            // moment it starts, and the upload ban below has 28 days to go.
            punish(PenaltyType::TEMPORARY_BAN, 20, 7, "One of your runs was not played by the rules.");
            punish(PenaltyType::TEMPORARY_LEVEL_UPLOAD_BAN, 2, 30, "");
        });
    }

    Server& server;
    const std::string player;
};

}

void AddPeople(Server& server, const std::string& userId) { People(server, userId).Add(); }

// The queue is read within a commit, but the joining waits until after it, as its requests and
// lookups go through the store themselves. Without a room or without nia's account the queue keeps
// its initial value.
void FollowIntoQueue(Server& server, const std::string& userId) {
    QueueType queue{};
    server.store.Commit([&] {
        const UserRoom* room = server.store.Find<UserRoom>(userId);
        if (room && server.store.Find<Account>("nia")) queue = room->queueType;
    });
    if (queue != QueueType::NONE) People(server, userId).JoinQueue(queue);
}

// Does nothing for an unknown id, an event of another type, a cup that has winners or isn't
// active, or a server without these people. Of the cups from AddOtherPlayers, cup_12 has winners
// and is passed over.
void FollowIntoCup(Server& server, const std::string& userId, const std::string& cupId) {
    bool isOpen = false;
    server.store.Commit([&] {
        const StoredEvent* event = server.store.Find<StoredEvent>(cupId);
        const auto* cup = event ? dynamic_cast<const CupEvent*>(event->get()) : nullptr;
        isOpen = cup && cup->winners.IsEmpty() && cup->IsActive(server.clock.Now()) &&
                 server.store.Find<Account>("nia");
    });
    if (isOpen) People(server, userId).EnterCup(cupId);
}

}
