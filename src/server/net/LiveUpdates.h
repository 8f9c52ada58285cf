// The connections on which clients hear of changes: each listens to the records that concern it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/Json.h"
#include "src/server/net/Connection.h"
#include "src/server/net/RateLimits.h"
#include "src/server/store/Store.h"

namespace Brastel {

class Server;
struct UserPresence;

class LiveUpdates {
public:
    explicit LiveUpdates(Server& server);
    ~LiveUpdates();
    void Release();  // the connections, before whoever carries them ends

    // Serves the connection until it ends. The session is that of the token with which it was opened.
    void Connect(
        std::shared_ptr<Connection> connection, const std::string& userId, const std::string& sessionId);
    // The session or the player is gone: so are the connections.
    void EndSession(const std::string& sessionId);
    void EndUser(const std::string& userId);

    DateTime StartDate() const { return startDate; }  // of the server, by the steady clock
    // Nothing while the player has a connection, else since it was lost or the server began.
    TimeSpan GetAbsence(const std::string& userId) const;
    // Until the player's program listens to their room again.
    bool HasLostLine(const std::string& userId) const { return lastSeen.contains(userId); }

private:
    struct Client;

    std::string TellTime() const;
    void Handle(Client& client, std::string_view text);
    void Listen(Client& client, const std::string& path, const Json* after);
    void Welcome(const Client& client, bool isNewProgram);
    void WritePresence(const std::string& userId, UserPresence presence);
    void Lose(Client& client);
    void Publish(const std::vector<Written>& written);
    void Publish(const Written& record);
    void PublishClubEvent(const Written& record);
    bool MayRead(const std::string& userId, const std::string& path);
    void SendValue(Client& client, const std::string& path, int64_t version, const std::string& text);
    void SendClubEvents(Client& client, const std::string& clubId, int64_t after);
    void EndIf(const std::function<bool(const Client&)>& condition);

    Server& server;
    std::vector<std::shared_ptr<Client>> clients;
    std::unordered_map<std::string, std::vector<Client*>> listeners;  // by path
    std::unordered_map<std::string, DateTime> lastSeen;  // of those who have lost their connection
    DateTime startDate;
};

}
