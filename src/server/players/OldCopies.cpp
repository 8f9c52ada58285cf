#include "src/server/players/OldCopies.h"

#include "src/server/Server.h"
#include "src/server/levels/Runs.h"
#include "src/server/players/Players.h"

namespace Brastel {

namespace {

// Who stands where somebody has deleted their account.
User MakeNobody(const std::string& userId) {
    User nobody;
    nobody.id = userId;
    nobody.displayName = "Player";
    nobody.playerIcon = nobody.skin = nobody.gliderSkin = nobody.hookSkin = nobody.trail = "default";
    return nobody;
}

// Wherever they stand in it, by their id.
void Renew(Json& record, const Json& user) {
    if (record.GetKind() == Json::Kind::LIST) {
        for (Json& element : record.GetElements()) Renew(element, user);
    }
    if (record.GetKind() != Json::Kind::RECORD) return;
    for (Json::Member& member : record.GetMembers()) Renew(member.value, user);
    const Json* id = record.Find("userId") ? record.Find("userId") : record.Find("id");
    if (!id || *id != user["id"]) return;
    for (const char* name :
         {"displayName", "clubName", "country", "playerIcon", "skin", "gliderSkin", "hookSkin", "trail",
          "secondaryTrail"}) {
        if (record.Find(name)) record.Set(name, user[name]);
    }
}

template <class T>
void RenewIn(Server& server, const std::string& id, const std::string& userId) {
    Json record = ToJson(server.store.Get<T>(id));
    const User* user = server.store.Find<User>(userId);
    Renew(record, ToJson(user ? *user : MakeNobody(userId)));
    server.store.Edit<T>(id) = FromJson<T>(record);
}

// What somebody has recorded and said goes with them.
void RemoveRecordedRun(Server& server, const std::string& id, const std::string& userId) {
    if (!server.store.Find<User>(userId) && server.store.Get<BotRun>(id).userId == userId)
        RemoveBotRun(server, id);
}
void RemoveMessage(Server& server, const std::string& id, const std::string& userId) {
    const Json* speaker = server.store.Get<StoredClubEvent>(id).data.Find("userId");
    if (!server.store.Find<User>(userId) && speaker && *speaker == Json(userId))
        server.store.Remove<StoredClubEvent>(id);
}

struct Kind {
    const char* collection;
    void (*renew)(Server& server, const std::string& id, const std::string& userId);
};
template <class T>
constexpr Kind COPIES_IN{Collection<T>::NAME, RenewIn<T>};
constexpr Kind KINDS[] = {
    {Collection<BotRun>::NAME, RemoveRecordedRun},
    {Collection<StoredClubEvent>::NAME, RemoveMessage},
    COPIES_IN<TeamSurvivalRun>,
    COPIES_IN<StoredTeam>,
    COPIES_IN<FinalList>,
    COPIES_IN<ClubLog>,
    COPIES_IN<LevelSubmission>,
    COPIES_IN<DailyLevelSubmission>};

}

void RenewOldCopies(Server& server, const std::string& userId) {
    server.store.Make<OldCopies>(userId, {server.clock.Stamp()});
}

bool OldCopiesJob::GoOn(Server& server) {
    constexpr int AT_ONCE = 1000;
    if (userId.empty()) {
        const auto next = server.store.List("oldCopies", {.limit = 1});
        if (next.empty()) return false;
        userId = next.front();
        date = server.store.Get<OldCopies>(userId).date;
    }
    if (!server.store.Find<User>(userId) && DeleteLevelsAndRuns(server, userId)) return true;
    for (const std::string& id : server.store.Search(KINDS[kind].collection, userId, last, AT_ONCE))
        KINDS[kind].renew(server, id, userId);
    if (!last.empty() || ++kind < std::size(KINDS)) return true;
    // Who has changed once more meanwhile comes again.
    if (server.store.Get<OldCopies>(userId).date == date) server.store.Remove<OldCopies>(userId);
    *this = {};
    return true;
}

}
