// A match: players on one level at the same time, and those who watch. It passes on what they send each
// other, keeps the record of their session, and sends that whole at every change.
//
//     std::unique_ptr<Match> match = MakeMatch(server, setup);
//     match->Connect(*match->FindToken(token), connection);
//     match->Advance();  // many times a second
//
// Each mode is a class of its own, which says what happens when.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>

#include "engine/data/Json.h"
#include "src/server/match/MatchMember.h"
#include "src/server/store/PatientWork.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/MatchMessages.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

class Server;

struct MatchSetup {
    std::string id;
    std::shared_ptr<const GameParams> params;
    QueueType queueType{};  // NONE: from a lobby
    std::string lobbyId;
    std::deque<MatchMember> members;
};

class Match {
public:
    virtual ~Match();
    Match(const Match&) = delete;

    const std::string id;
    const std::string lobbyId;
    const QueueType queueType;
    const DateTime creationDate;
    // Its own clock, which nobody sets: else a race would end at once, or never.
    DateTime Now() const;

    MatchMember* FindToken(std::string_view token);
    MatchMember* FindUser(std::string_view userId);
    const std::deque<MatchMember>& GetMembers() const { return members; }
    // Has said so, or been without a connection for longer than it takes to come back. Whatever counts
    // results asks here: a connection that is cut for some seconds costs nothing.
    bool HasLeft(const MatchMember& member) const;
    // Not who has stayed until the time was up, and only doesn't wait for the result.
    bool HasLeftBefore(const MatchMember& member, DateTime end) const {
        return HasLeft(member) && member.connectionDate < end;
    }
    // Has come, and it runs or was over a moment ago.
    bool IsPlayedBy(const MatchMember& member) const;
    // Somebody else has no duel if this one doesn't come.
    bool IsAwaited(const MatchMember& member) const;

    // The client's connection, again and again: a new one replaces the old one.
    virtual void Connect(MatchMember& member, std::shared_ptr<Connection> connection);
    // Takes the member's place: it can't come back.
    void Expel(MatchMember& member);
    // The same for who is banned, and can't win any more.
    void Disqualify(MatchMember& member);
    void Advance();
    // It is over, and everybody has gone on.
    bool IsLeft() const;
    // The match can be forgotten: it has been over for long, or was given up.
    bool IsGone() const;
    virtual bool IsOver() const = 0;
    virtual bool IsCanceled() const { return false; }
    virtual std::pair<std::string, int> GetLevel() const = 0;  // id and version

    // Ends it now: as if its time were up, or without a result because somebody was missing.
    virtual void End() = 0;
    virtual void Cancel() {}

protected:
    Match(Server& server, const MatchSetup& setup);

    virtual void GoOn() {}  // what time brings in this mode

    // Stores a result in one transaction, and tells of it afterwards. While the disk is full the match stands
    // still.
    void Store(std::function<void()> store, std::function<void()> tell);
    // The same for the mode's record: `store` completes the one with which the match ends.
    template <class Record>
    void Conclude(Record& record, Record last, std::function<void(Record&)> store) {
        const auto completed = std::make_shared<Record>();
        Store(
            [=, last = std::move(last)] {
                *completed = last;  // without what an earlier try has left
                store(*completed);
            },
            [=, this, &record] {
                record = std::move(*completed);
                SendUpdate();
            });
    }

    // Those whom the record lists.
    std::vector<const MatchMember*> GetPlayers() const;
    std::vector<std::string> GetMissing() const;  // the users of those who never came
    // Whether all runs that were finished by `end` have arrived. Clients tell them a moment later, and who
    // has lost the connection just then has to come back first.
    bool HaveLastRunsArrived(DateTime end) const;

    // The message that holds the record.
    virtual Json WriteUpdate(bool spectator) const = 0;
    virtual void SendUpdate();
    void Send(const MatchMember& member, const Json& message);
    void SendToOthers(const MatchMember& sender, const Json& message);

    virtual void OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) = 0;
    virtual void OnGameEvent(MatchMember&, const Json&) {}
    // What happens in the game of one happens in everybody's.
    virtual bool IsPlayedTogether() const { return false; }
    virtual void OnPresence(const MatchMember&) {}  // the connection has come or gone
    // Where everybody runs alone, the member's time no longer counts.
    virtual void ForgetTime(const MatchMember&) {}
    virtual void OnFrame(MatchMember&, const std::shared_ptr<const Bytes>&) {}
    virtual uint8_t GetFrameType() const = 0;
    virtual bool Hears(const MatchMember&, const MatchMember&) const { return true; }
    virtual bool IsWatching(const MatchMember& member) const { return member.spectator; }
    virtual bool IsRunning(const MatchMember& member) const { return !member.spectator; }
    // Whoever says that they leave is gone at once, unless that is part of the game.
    virtual bool IsQuittingFinal() const { return true; }
    virtual void WriteSender(Bytes& frame, int playerId) const { frame[1] = uint8_t(playerId); }

    // Runs to its end, whoever has left: it pays.
    virtual bool GoesOnAlone() const { return queueType != QueueType::NONE; }
    // Modes that begin together. Games of a lobby do so with everybody, or not at all.
    virtual bool IsStarting() const { return false; }
    virtual void Begin() {}

    Server& server;
    std::deque<MatchMember> members;

private:
    void Disconnect(MatchMember& member);
    void Miss(MatchMember& member);
    void ReceiveText(MatchMember& sender, std::string_view text);
    void ReceiveFrame(MatchMember& sender, ByteSpan frame);
    void ReceiveGameEvent(MatchMember& sender, const Json& message);
    void PassOn(const MatchMember& sender, const std::string& eventId, Json event);
    bool IsTooMany(MatchMember& sender, int MatchMember::* counter, int limit) const;
    void RepeatGameEvents(MatchMember& member);
    void AdvanceStart();
    bool StoreResult();  // true once it has lasted

    struct Result {
        std::function<void()> store, tell;
    };

    const DateTime steadyStart;
    std::optional<Result> result;  // that isn't stored yet
    PatientWork storing;
    std::unordered_set<std::string> gameEvents;  // that have come, by sender and id
    DateTime lastPresenceDate;                   // somebody was there
    std::optional<DateTime> overDate;
};

std::unique_ptr<Match> MakeMatch(Server& server, const MatchSetup& setup);

// What a client is told that comes with a token nobody knows.
Json MatchNotFound();

}
