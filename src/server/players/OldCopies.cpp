#include "src/server/players/OldCopies.h"

#include <functional>
#include <span>

#include "src/server/Server.h"
#include "src/server/events/Events.h"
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

// What their copies get. Of somebody who is there that is the name alone: the rest shows how they were then.
Json MakeCopy(Server& server, const std::string& userId) {
    const User* user = server.store.Find<User>(userId);
    if (!user) return ToJson(MakeNobody(userId));
    return Json::Record({{"id", userId}, {"displayName", user->displayName}});
}

void ForEachRecord(Json& value, const std::function<void(Json& record)>& change) {
    if (value.GetKind() == Json::Kind::LIST) {
        for (Json& element : value.GetElements()) ForEachRecord(element, change);
    }
    if (value.GetKind() != Json::Kind::RECORD) return;
    for (Json::Member& member : value.GetMembers()) ForEachRecord(member.value, change);
    change(value);
}

const Json* FindPlayerId(const Json& record) {
    return record.Find("userId") ? record.Find("userId") : record.Find("id");
}

// Wherever they stand in it, by their id.
void Renew(Json& record, const Json& user) {
    for (const std::string role : {"author", "levelAuthor"}) {
        const Json* authorId = record.Find(role + "Id");
        if (authorId && *authorId == user["id"]) record.Set(role + "DisplayName", user["displayName"]);
    }
    const Json* id = FindPlayerId(record);
    if (!id || *id != user["id"]) return;
    for (const char* name :
         {"displayName", "clubName", "country", "playerIcon", "skin", "gliderSkin", "hookSkin", "trail",
          "secondaryTrail"}) {
        if (record.Find(name) && user.Find(name)) record.Set(name, user[name]);
    }
}

template <class T>
void RenewIn(Server& server, const std::string& id, const std::string& userId) {
    Json record = ToJson(server.store.Get<T>(id));
    const Json user = MakeCopy(server, userId);
    ForEachRecord(record, [&](Json& inner) { Renew(inner, user); });
    server.store.Edit<T>(id) = FromJson<T>(record);
}

// The club by its id. Copies of players have only its name, which another club may have, too: they get that
// of the club in which the player is now.
void RenewClub(Store& store, Json& record, const OldCopies& old) {
    const auto has = [&](const char* name, const std::string& text) {
        const Json* member = record.Find(name);
        return member && *member == Json(text);
    };
    const Club* club = store.Find<Club>(old.clubId);
    const std::string name = club ? club->name : "Club";
    if (has("id", old.clubId)) record.Set("name", name);
    if (has("clubLeagueClubId", old.clubId)) record.Set("clubLeagueClubName", name);
    const Json* playerId = FindPlayerId(record);
    if (!playerId || !has("clubName", old.clubName)) return;
    const User* user = store.Find<User>(playerId->ToText());
    record.Set("clubName", user ? user->clubName : "");
}

template <class T>
void RenewClubIn(Server& server, const std::string& id, const std::string& copiesId) {
    Json record = ToJson(server.store.Get<T>(id));
    const OldCopies& old = server.store.Get<OldCopies>(copiesId);
    ForEachRecord(record, [&](Json& inner) { RenewClub(server.store, inner, old); });
    server.store.Edit<T>(id) = FromJson<T>(record);
}

// What somebody has recorded and said goes with them.
void RemoveRecordedRun(Server& server, const std::string& id, const std::string& userId) {
    if (!server.store.Find<User>(userId) && server.store.Get<BotRun>(id).userId == userId)
        RemoveBotRun(server, id);
}
void RenewMessage(Server& server, const std::string& id, const std::string& userId) {
    if (server.store.Find<User>(userId)) return RenewIn<StoredClubEvent>(server, id, userId);
    const Json* speaker = server.store.Get<StoredClubEvent>(id).data.Find("userId");
    if (speaker && *speaker == Json(userId)) server.store.Remove<StoredClubEvent>(id);
}

// Friends have each other's names anew each time; whoever is blocked doesn't know by whom.
void RenewBlocked(Server& server, const std::string& id, const std::string& userId) {
    const User* user = server.store.Find<User>(userId);
    OrderedMap<std::string, BlockedUser>& blocked = server.store.Edit<UserFriendship>(id).blockedUsers;
    if (!user) {
        blocked.Remove(userId);
    } else if (BlockedUser* copy = blocked.Find(userId)) {
        copy->displayName = user->displayName;
    }
}

struct Kind {
    const char* collection;
    void (*renew)(Server& server, const std::string& id, const std::string& copiesId);
};
template <class T>
constexpr Kind COPIES_IN{Collection<T>::NAME, RenewIn<T>};
constexpr Kind WITH_PLAYERS[] = {
    {Collection<BotRun>::NAME, RemoveRecordedRun},
    {Collection<StoredClubEvent>::NAME, RenewMessage},
    {Collection<UserFriendship>::NAME, RenewBlocked},
    COPIES_IN<Group>,
    COPIES_IN<StoredLobby>,
    COPIES_IN<StoredEvent>,
    COPIES_IN<ClubLeagueSeason>,
    COPIES_IN<StoredRankedPack>,
    COPIES_IN<TeamSurvivalRun>,
    COPIES_IN<StoredTeam>,
    COPIES_IN<FinalList>,
    COPIES_IN<ClubLog>,
    COPIES_IN<LevelSubmission>,
    COPIES_IN<DailyLevelSubmission>};
template <class T>
constexpr Kind CLUBS_IN{Collection<T>::NAME, RenewClubIn<T>};
constexpr Kind WITH_CLUBS[] = {
    CLUBS_IN<StoredEvent>, CLUBS_IN<FinalList>, CLUBS_IN<StoredRun>, CLUBS_IN<TeamSurvivalRun>,
    CLUBS_IN<StoredTeam>};

}

void RenewOldCopies(Server& server, const std::string& userId) {
    server.store.Make<OldCopies>(userId, {server.clock.Stamp()});
}

void KeepClubName(Server& server, const Club& club) {
    const std::string id = club.id + "/" + club.name;
    // One that is just being taken away goes from the copies that were made since, too.
    const OldCopies* known = server.store.Find<OldCopies>(id);
    const bool isUnwanted = known && known->date != DateTime();
    server.store.Make<OldCopies>(id, {isUnwanted ? server.clock.Stamp() : DateTime(), club.id, club.name});
}

bool TakeClubNamesAway(Server& server, const std::string& clubId) {
    const std::vector<std::string> names = server.store.List("oldCopies.club", {.scope = clubId});
    for (const std::string& id : names) server.store.Edit<OldCopies>(id).date = server.clock.Stamp();
    return !names.empty();
}

bool OldCopiesJob::GoOn(Server& server) {
    constexpr size_t RENEWED_AT_ONCE = 5;  // the list of a past season takes a millisecond
    Store& store = server.store;
    if (copiesId.empty()) {
        const auto next = store.List("oldCopies", {.limit = 1});
        if (next.empty()) return false;
        copiesId = next.front();
        date = store.Get<OldCopies>(copiesId).date;
    }
    const OldCopies copies = store.Get<OldCopies>(copiesId);
    const bool isClub = !copies.clubId.empty();
    if (!isClub && !store.Find<User>(copiesId) && DeleteLevelsAndRuns(server, copiesId)) return true;
    const std::span<const Kind> kinds = isClub ? std::span<const Kind>(WITH_CLUBS) : WITH_PLAYERS;
    const Kind& kind = kinds[step % kinds.size()];
    // A club by its id, as it may stand there under a still older name, then its players by its name.
    const std::string text = !isClub               ? copiesId
                             : step < kinds.size() ? copies.clubId
                                                   : Json(copies.clubName).ToString();
    for (const std::string& id : store.Search(kind.collection, text, last, RENEWED_AT_ONCE))
        kind.renew(server, id, copiesId);
    if (!last.empty() || ++step < kinds.size() * (isClub ? 2 : 1)) return true;
    // Who has changed once more meanwhile comes again.
    if (copies.date == date) store.Remove<OldCopies>(copiesId);
    *this = {};
    return true;
}

}
