#include "src/server/net/LiveUpdates.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/server/Server.h"
#include "src/server/TestDocument.h"
#include "src/server/match/Matches.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"

namespace Brastel {

namespace {

constexpr size_t MOST_PATHS = 300, LONGEST_PATH = 200;
// A client with many friends asks for all of them at once, whenever its connection opens.
constexpr double MESSAGES_AT_ONCE = MOST_PATHS + 50, MESSAGES_A_SECOND = 50;
constexpr size_t LARGEST_PRESENCE = 1024;  // bytes of its data
constexpr uint16_t SESSION_ENDED = 4001, TOO_MUCH = 1008;
constexpr const char* TEST_ID = "test";  // of the one TestDocument

// "groups/G" becomes "groups" and "G".
std::pair<std::string, std::string> Split(const std::string& path) {
    const size_t slash = path.find('/');
    if (slash == std::string::npos) return {path, ""};
    return {path.substr(0, slash), path.substr(slash + 1)};
}

// "C" for "clubs/C/events", else empty.
std::string ClubOf(const std::string& path) {
    if (!path.starts_with("clubs/") || !path.ends_with("/events") || path.size() < 14) return "";
    return path.substr(6, path.size() - 13);
}

// What a client says of its player. Refused now, while somebody hears it.
UserPresence ReadPresence(const Json& value) {
    auto presence = FromJson<UserPresence>(value);
    if (presence.data.ToString().size() > LARGEST_PRESENCE)
        throw InvalidDataError("too much data in a presence");
    return presence;
}

// Without what only the server knows, and without the others' keys to the match.
std::string LobbyFor(const std::string& userId, const std::string& text) {
    auto lobby = FromJson<Lobby>(Json::Parse(text));
    for (LobbyMember& member : lobby.members) {
        if (member.id != userId) member.token.clear();
    }
    return ToJson(lobby).ToString();
}

std::string WithoutClub(const StoredClubEvent& event) {
    return ToJson(static_cast<const ClubChannelEvent&>(event)).ToString();
}

}

struct LiveUpdates::Client {
    std::shared_ptr<Connection> connection;
    std::string userId, sessionId;
    RateLimit limit{MESSAGES_AT_ONCE, MESSAGES_A_SECOND};
    // By path: whether they could read what they got last.
    std::unordered_map<std::string, bool> paths;
    std::optional<UserPresence> farewell;  // to be written once the player's last connection has ended
};

LiveUpdates::LiveUpdates(Server& server) : server(server), startDate(server.clock.Steady()) {
    server.store.Commit([&] {
        if (!server.store.Find<TestDocument>(TEST_ID)) server.store.Make<TestDocument>(TEST_ID);
        // Who waits since before the start may have closed the program meanwhile.
        for (const std::string& userId : ListWaiting(server.store)) lastSeen[userId] = startDate;
    });
    server.store.onCommitted = [this](const std::vector<Written>& written) { Publish(written); };
    // Sockets answer pings without a word to the game, so it hears from us in this way.
    server.schedule.Every(TimeSpan::FromSeconds(10), [this] {
        const auto sign = std::make_shared<const std::string>(TellTime());
        for (const auto& client : clients) client->connection->SendText(sign);
    });
}

std::string LiveUpdates::TellTime() const {
    return Json::Record({{"type", "DONE"}, {"id", 0}, {"time", server.clock.Now().ToTimestamp()}}).ToString();
}

LiveUpdates::~LiveUpdates() { Release(); }

void LiveUpdates::Release() {
    for (const auto& client : clients)
        client->connection->onText = nullptr, client->connection->onClosed = nullptr;
    clients.clear();
}

void LiveUpdates::Connect(
    std::shared_ptr<Connection> connection, const std::string& userId, const std::string& sessionId) {
    auto client = std::make_shared<Client>(Client{std::move(connection), userId, sessionId});
    clients.push_back(client);
    client->connection->onText = [this, client = client.get()](std::string_view text) {
        Handle(*client, text);
    };
    client->connection->onClosed = [this, client = client.get()] { Lose(*client); };
    client->connection->SendText(TellTime());  // before any value, which may have dates
}

void LiveUpdates::EndSession(const std::string& sessionId) {
    EndIf([&](const Client& client) { return client.sessionId == sessionId; });
}
void LiveUpdates::EndUser(const std::string& userId) {
    EndIf([&](const Client& client) { return client.userId == userId; });
}
void LiveUpdates::EndIf(const std::function<bool(const Client&)>& condition) {
    const auto all = clients;  // without those that are lost at once
    for (const auto& client : all) {
        if (condition(*client)) client->connection->Close(SESSION_ENDED);
    }
}

TimeSpan LiveUpdates::GetAbsence(const std::string& userId) const {
    if (FindBy(clients, &Client::userId, userId)) return {};
    const auto seen = lastSeen.find(userId);
    return server.clock.Steady() - (seen == lastSeen.end() ? startDate : seen->second);
}

void LiveUpdates::Handle(Client& client, std::string_view text) {
    if (!client.limit.Take(server.clock.Steady())) {
        server.notices.Tell("too many messages on /live come from player", client.userId);
        return client.connection->Close(TOO_MUCH);
    }
    Json id;
    std::string code;
    try {
        const Json message = Json::Parse(text);
        id = message["id"].ToInt64();
        const std::string& type = message["type"].ToText();
        const std::string& path = message["path"].ToText();
        if (path.size() > LONGEST_PATH) throw InvalidDataError("no such path");
        if (type == "LISTEN") {
            Listen(client, path, message.Find("after"));
        } else if (type == "STOP") {
            client.paths.erase(path);
            std::erase(listeners[path], &client);
            if (listeners[path].empty()) listeners.erase(path);
        } else if (type == "WRITE" && path == "test/test") {
            const auto document = FromJson<TestDocument>(message["value"]);
            server.store.Commit([&] { server.store.Make<TestDocument>(TEST_ID, document); });
        } else if (path != "userPresences/" + client.userId) {
            code = "DENIED";
        } else if (type == "WRITE") {
            WritePresence(client.userId, ReadPresence(message["value"]));
        } else if (type == "ON_DISCONNECT") {
            client.farewell = ReadPresence(message["value"]);
        } else {
            code = "INVALID_DATA";
        }
    } catch (const Error&) {
        code = "INVALID_DATA";
    }
    Json answer = Json::Record({{"type", "DONE"}, {"id", id}});
    if (!code.empty()) answer.Set("code", code);
    client.connection->SendText(answer.ToString());
}

void LiveUpdates::Listen(Client& client, const std::string& path, const Json* after) {
    if (!client.paths.contains(path)) {
        if (client.paths.size() >= MOST_PATHS) throw InvalidDataError("too many paths");
        client.paths[path] = false;  // first: whatever fails below, Lose finds the listener
        listeners[path].push_back(&client);
    }
    const int64_t held = after && !after->IsNone() ? after->ToInt64() : -1;
    server.store.Commit([&] {
        if (path == "userRooms/" + client.userId) Welcome(client, held < 0);
        const bool mayRead = client.paths[path] = MayRead(client.userId, path);
        if (const std::string clubId = ClubOf(path); !clubId.empty()) {
            if (mayRead) SendClubEvents(client, clubId, held);
            return;
        }
        const auto [collection, id] = Split(path);
        const auto [text, version] =
            mayRead ? server.store.FindText(collection, id) : std::pair<std::string, int64_t>();
        if (version != held) SendValue(client, path, version, text);
    });
}

// The player is back. A program that has been started anew knows of no search from before it, nor of a race
// that was found meanwhile: it would begin without the player.
void LiveUpdates::Welcome(const Client& client, bool isNewProgram) {
    lastSeen.erase(client.userId);
    const UserRoom* room = server.store.Find<UserRoom>(client.userId);
    if (!isNewProgram || !room || room->queueType == QueueType::NONE) return;
    // It has renewed its session first: what the player has entered since then is its own.
    const AuthSession* session = server.store.Find<AuthSession>(client.sessionId);
    if (!session || session->lastUse <= room->joinedDate) return;
    const bool hasOtherDevice = std::ranges::any_of(clients, [&](const auto& other) {
        return other->userId == client.userId && other->sessionId != client.sessionId;
    });
    if (hasOtherDevice) return;  // it may be the one that searches
    Match* race = server.matches->Find(room->raceId);
    const MatchMember* own = race ? race->FindUser(client.userId) : nullptr;
    if (!own || !own->hasCome) LeaveQueue(server, client.userId);
}

// In the order in which they were written: after a cut the client asks for what follows the last one that it
// got, and a line of yesterday may have changed since.
void LiveUpdates::SendClubEvents(Client& client, const std::string& clubId, int64_t after) {
    std::vector<std::pair<int64_t, std::string>> events;
    for (const std::string& id : server.store.List("clubEvents", {.scope = clubId})) {
        auto [text, version] = server.store.FindText(Collection<StoredClubEvent>::NAME, id);
        if (version > after) events.emplace_back(version, std::move(text));
    }
    std::ranges::sort(events);
    for (const auto& [version, text] : events)
        SendValue(
            client, "clubs/" + clubId + "/events", version,
            WithoutClub(FromJson<StoredClubEvent>(Json::Parse(text))));
}

bool LiveUpdates::MayRead(const std::string& userId, const std::string& path) {
    Store& store = server.store;
    if (const std::string clubId = ClubOf(path); !clubId.empty()) {
        const User* user = store.Find<User>(userId);
        return user && user->club.clubId == clubId;
    }
    const auto [collection, id] = Split(path);
    if (collection == Collection<TestDocument>::NAME) return true;
    if (collection == "userFriendships" || collection == "userRooms") return id == userId;
    if (collection == "groups") {
        const Group* group = store.Find<Group>(id);
        return group && FindBy(group->members, &GroupMember::id, userId);
    }
    if (collection == "lobbies") {
        const StoredLobby* lobby = store.Find<StoredLobby>(id);
        return lobby && FindBy(lobby->members, &LobbyMember::id, userId);
    }
    if (collection != "userPresences") return false;
    if (id == userId) return true;
    const UserFriendship* friendship = store.Find<UserFriendship>(userId);
    if (friendship && friendship->friends.Has(id)) return true;
    const User *user = store.Find<User>(userId), *other = store.Find<User>(id);
    return user && other && !user->club.clubId.empty() && user->club.clubId == other->club.clubId;
}

void LiveUpdates::SendValue(
    Client& client, const std::string& path, int64_t version, const std::string& text) {
    const std::string value = text.empty()                   ? "null"
                              : path.starts_with("lobbies/") ? LobbyFor(client.userId, text)
                                                             : text;
    client.connection->SendText(server.WithAddress(
        R"({"type":"VALUE","path":)" + Json(path).ToString() + R"(,"version":)" + std::to_string(version) +
            R"(,"value":)" + value + "}",
        client.connection->host));
}

void LiveUpdates::Publish(const std::vector<Written>& written) {
    server.store.Commit([&] {
        for (const Written& record : written) {
            try {
                Publish(record);
            } catch (const Error&) {  // the next ones are still told
                Log::Error(
                    "nobody hears of " + record.collection + "/" + record.id + ": " +
                    Log::CurrentException());
            }
        }
    });
}

void LiveUpdates::Publish(const Written& record) {
    if (record.collection == Collection<StoredClubEvent>::NAME) return PublishClubEvent(record);
    const std::string path = record.collection + "/" + record.id;
    const auto found = listeners.find(path);
    if (found == listeners.end()) return;
    // Who is taken out of a group or lobby still reads that.
    const bool tellsLeavers = record.collection == "groups" || record.collection == "lobbies";
    for (Client* client : found->second) {
        bool& couldRead = client->paths[path];
        const bool mayRead = MayRead(client->userId, path);
        if (mayRead || (couldRead && tellsLeavers)) {
            SendValue(*client, path, record.text.empty() ? 0 : record.version, record.text);
        }
        couldRead = mayRead;
    }
}

void LiveUpdates::PublishClubEvent(const Written& record) {
    if (record.text.empty()) return;
    const auto event = FromJson<StoredClubEvent>(Json::Parse(record.text));
    const std::string path = "clubs/" + event._clubId + "/events";
    const auto found = listeners.find(path);
    if (found == listeners.end()) return;
    const std::string text = WithoutClub(event);
    for (Client* client : found->second) {
        if (MayRead(client->userId, path)) SendValue(*client, path, record.version, text);
    }
}

void LiveUpdates::WritePresence(const std::string& userId, UserPresence presence) {
    presence.date = server.clock.Now();
    server.store.Commit([&] {
        // The last connection of an account that was deleted ends after it.
        if (server.store.Find<User>(userId)) server.store.Make<UserPresence>(userId, presence);
    });
}

void LiveUpdates::Lose(Client& lost) {
    const std::string userId = lost.userId;
    for (const auto& [path, couldRead] : lost.paths) {
        std::erase(listeners[path], &lost);
        if (listeners[path].empty()) listeners.erase(path);
    }
    const std::optional<UserPresence> farewell = std::move(lost.farewell);
    std::erase_if(clients, [&](const auto& client) { return client.get() == &lost; });
    // After a cut the new connection is often there before the old one is found dead.
    if (FindBy(clients, &Client::userId, userId)) return;
    lastSeen[userId] = server.clock.Steady();
    if (farewell) WritePresence(userId, *farewell);
}

}
