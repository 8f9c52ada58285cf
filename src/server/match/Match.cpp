/*
 * Runs what all matches share: it ties connections to members, passes on their messages, and
 * starts, stores and ends the match for the modes. Texts and frames come in through the handlers
 * that Connect sets and are dropped beyond the limits; the rest goes to the other members and to
 * the mode's virtual methods. Advance drives all that depends on time: repeated events, a result
 * that is still to be stored, the start, then the mode's GoOn. While a result waits in `result`,
 * the mode gets neither messages nor time, so its record stands still. Presence hangs on
 * `connectionDate`, which is set anew whenever a connection comes or goes.
 */
#include "src/server/match/Match.h"

#include "engine/base/Unicode.h"
#include "engine/data/JsonBinding.h"
#include "src/server/Server.h"
#include "src/server/match/CupMatch.h"
#include "src/server/match/PracticeMatch.h"
#include "src/server/match/RaceMatch.h"
#include "src/server/match/RoundsMatch.h"
#include "src/server/match/TeamRaceMatch.h"
#include "src/server/match/TeamSurvivalMatch.h"
#include "src/shared/core/Find.h"

namespace Brastel {

namespace {

constexpr size_t LARGEST_FRAME = 8192, LARGEST_TEXT = 16384;
constexpr int FRAMES_A_SECOND = 20, TEXTS_A_SECOND = 30;
// The limit of an event is that of its text once the sender's number has been added. The number of
// events is counted for each receiver, over what they haven't acknowledged yet.
constexpr size_t MOST_SENT_EVENTS = 200, LONGEST_EVENT_ID = 64, LARGEST_EVENT = 500;
constexpr int LONGEST_EMOTE = 64;

// The first wait counts from the creation of the match, the second from the first arrival.
constexpr TimeSpan FOR_THE_FIRST = TimeSpan::FromSeconds(30), FOR_ALL_OTHERS = TimeSpan::FromSeconds(15);
constexpr TimeSpan BEFORE_EVENT_IS_REPEATED = TimeSpan::FromSeconds(3);

// A client notices within 3 seconds that its connection is dead, and tries again every 3 seconds.
constexpr TimeSpan TO_COME_BACK = TimeSpan::FromSeconds(15);
// The last runs arrive a moment after the time is up. Clients repeat what the record doesn't show after 3
// seconds.
constexpr TimeSpan FOR_LAST_RUNS = TimeSpan::FromSeconds(2), ONCE_BACK = TimeSpan::FromSeconds(4);
// What was found in the last second is told later.
constexpr TimeSpan FOR_LAST_FINDS = TimeSpan::FromMinutes(1);

// Clients that come from a queue show who runs before they start: no time of the race is lost on that.
TimeSpan GetIntroduction(size_t players) { return TimeSpan::FromSeconds(3 + 0.3 * double(players)); }

}

Match::Match(Server& server, const MatchSetup& setup)
    : id(setup.id),
      lobbyId(setup.lobbyId),
      queueType(setup.queueType),
      creationDate(server.clock.Now()),
      server(server),
      members(setup.members),
      steadyStart(server.clock.Steady()),
      lastPresenceDate(creationDate) {
    // Counts as if the connection had been lost at creation: whoever never comes has left 15
    // seconds later.
    for (MatchMember& member : members) member.connectionDate = creationDate;
}

// The handlers hold `this` and a member, so they must be taken off connections that may outlive
// the match.
Match::~Match() {
    for (MatchMember& member : members) Disconnect(member);
}

// The date of creation plus what the steady clock has counted since: created at 12:00:00, 90
// seconds later it is 12:01:30, even if the server's clock was set back meanwhile.
DateTime Match::Now() const { return creationDate + (server.clock.Steady() - steadyStart); }

MatchMember* Match::FindToken(std::string_view token) {
    // Expelled members have an empty token. Without this test an empty one would find them.
    return token.empty() ? nullptr : FindBy(members, &MatchMember::token, token);
}

MatchMember* Match::FindUser(std::string_view userId) {
    for (MatchMember& member : members) {
        if (member.player.id == userId && !member.run) return &member;
    }
    return nullptr;
}

std::vector<const MatchMember*> Match::GetPlayers() const {
    std::vector<const MatchMember*> players;
    for (const MatchMember& member : members) {
        if (!member.spectator) players.push_back(&member);
    }
    return players;
}

std::vector<std::string> Match::GetMissing() const {
    std::vector<std::string> missing;
    for (const MatchMember* player : GetPlayers()) {
        if (!player->run && !player->hasCome) missing.push_back(player->player.id);
    }
    return missing;
}

// `connectionDate` is here the moment of the loss: lost for 14 seconds is still there, for 15 has
// left. A member with a `run` never leaves.
bool Match::HasLeft(const MatchMember& member) const {
    if (member.run || member.IsConnected()) return false;
    return (member.hasQuit && IsQuittingFinal()) || Now() - member.connectionDate >= TO_COME_BACK;
}

bool Match::IsPlayedBy(const MatchMember& member) const {
    const bool hasBegun = !IsStarting() && !IsCanceled();
    return member.hasCome && hasBegun && (!overDate || Now() - *overDate < FOR_LAST_FINDS);
}

bool Match::IsAwaited(const MatchMember& member) const {
    if (!IsDuel(queueType) || !IsStarting() || member.hasCome || member.token.empty()) return false;
    // Another member whose token is empty can't come any more, so nobody would be waiting.
    return std::ranges::any_of(
        members, [&](const MatchMember& other) { return &other != &member && !other.token.empty(); });
}

// Nothing is sure in the first 2 seconds, and after 15 + 4 = 19 nobody is waited for. In between,
// it waits for runners who may still come back, or came back less than 4 seconds ago. Back 10
// seconds after the end: true from second 14 on.
bool Match::HaveLastRunsArrived(DateTime end) const {
    const TimeSpan passed = Now() - end;
    if (passed < FOR_LAST_RUNS) return false;
    if (passed >= TO_COME_BACK + ONCE_BACK) return true;
    return std::ranges::none_of(members, [&](const MatchMember& member) {
        if (!member.hasCome || !IsRunning(member) || HasLeft(member)) return false;
        return !member.IsConnected() || Now() - member.connectionDate < ONCE_BACK;
    });
}

void Match::Connect(MatchMember& member, std::shared_ptr<Connection> connection) {
    Disconnect(member);
    member.connection = std::move(connection);
    // The reference stays valid because a deque doesn't move its elements when others are added at
    // its ends. Removing members from the middle would break it.
    member.connection->onText = [this, &member](std::string_view text) { ReceiveText(member, text); };
    member.connection->onBinary = [this, &member](ByteSpan frame) { ReceiveFrame(member, frame); };
    member.connection->onClosed = [this, &member] {
        member.connection = nullptr;
        Miss(member);
    };
    // Only the first arrival is dated, since the start is reckoned from it. Coming back doesn't
    // delay it.
    if (!std::exchange(member.hasCome, true)) member.arrivalDate = Now();
    // Coming back takes back an earlier LEAVE.
    member.hasQuit = false;
    member.connectionDate = Now();
    for (MatchMember::SentEvent& event : member.sentEvents) event.date = UNIX_EPOCH;  // once more, at once
    OnPresence(member);
    SendUpdate();
}

// Without a word to the match: the connection has been replaced or has no right to be here any more.
void Match::Disconnect(MatchMember& member) {
    if (!member.connection) return;
    // The local pointer keeps the connection alive until Close has returned, while the member
    // already counts as without one.
    const std::shared_ptr<Connection> connection = std::move(member.connection);
    member.connection = nullptr;
    // Cleared before Close, so that closing can't call Miss and restart the time to come back for
    // a member who has just been given a new connection.
    connection->onText = nullptr;
    connection->onBinary = nullptr;
    connection->onClosed = nullptr;
    connection->Close();
}

void Match::Expel(MatchMember& member) {
    // Without a token FindToken no longer finds them, and AdvanceStart doesn't wait for them if
    // they never came.
    member.token.clear();
    member.hasQuit = true;
    Disconnect(member);
    // Disconnect is silent, so the mode and the others are told here.
    Miss(member);
}

void Match::Disqualify(MatchMember& member) {
    // Comes first, so that the update Expel sends is written after the time was forgotten.
    ForgetTime(member);
    Expel(member);
}

void Match::Miss(MatchMember& member) {
    member.connectionDate = Now();
    OnPresence(member);
    SendUpdate();
}

void Match::Send(const MatchMember& member, const Json& message) {
    if (member.connection) member.connection->SendText(message.ToString());
}

void Match::SendToOthers(const MatchMember& sender, const Json& message) {
    const auto text = std::make_shared<const std::string>(message.ToString());
    for (MatchMember& member : members) {
        if (&member != &sender && member.connection) member.connection->SendText(text);
    }
}

void Match::SendUpdate() {
    std::shared_ptr<const std::string> texts[2];
    for (MatchMember& member : members) {
        if (!member.connection) continue;
        // Index 0 is the players' text, 1 the spectators'. Each is written once at most, and only
        // if somebody is there to get it.
        std::shared_ptr<const std::string>& text = texts[member.spectator];
        if (!text) text = std::make_shared<const std::string>(WriteUpdate(member.spectator).ToString());
        member.connection->SendText(text);
    }
}

// Counts within whole seconds of the match's clock, not over a sliding one: the 31st text of a
// second is dropped, but 30 at its end and 30 at the start of the next all pass. Both counters
// must be reset together, as they share `second`.
bool Match::IsTooMany(MatchMember& sender, int MatchMember::* counter, int limit) const {
    const int64_t second = Now().ticks / TimeSpan::TICKS_PER_SECOND;
    if (second != sender.second) sender.textsInSecond = sender.framesInSecond = 0;
    sender.second = second;
    return ++(sender.*counter) > limit;
}

// What doesn't fit is dropped: clients say again what matters.
void Match::ReceiveText(MatchMember& sender, std::string_view text) {
    if (text.size() > LARGEST_TEXT || IsTooMany(sender, &MatchMember::textsInSecond, TEXTS_A_SECOND)) return;
    try {
        const Json message = Json::Parse(text);
        SocketJsonMessageType type;
        if (!TryParseEnum(message["type"].ToText(), type)) return;
        if (type == SocketJsonMessageType::PING) {
            Send(
                sender,
                Json::Record({{"type", SocketJsonMessageType::PONG}, {"time", message["time"].ToInt64()}}));
        } else if (type == SocketJsonMessageType::LEAVE) {
            // The connection stays open. HasLeft says yes only once it is gone, but then without
            // the 15 seconds if quitting is final.
            sender.hasQuit = true;
            Miss(sender);
        } else if (type == SocketJsonMessageType::EMOTE) {
            const std::string& emote = message["emote"].ToText();
            SendToOthers(
                sender, Json::Record(
                            {{"type", SocketJsonMessageType::EMOTE},
                             {"playerId", sender.player.playerId},
                             {"emote", Unicode::Part(emote, 0, LONGEST_EMOTE)}}));
        } else if (type == SocketJsonMessageType::GAME_EVENT) {
            ReceiveGameEvent(sender, message);
        } else if (type == SocketJsonMessageType::GAME_EVENT_ACK) {
            const std::string& eventId = message["eventId"].ToText();
            std::erase_if(sender.sentEvents, [&](const auto& event) { return event.id == eventId; });
        } else {
            // The record that is being stored replaces the mode's own afterwards, so a change made
            // meanwhile would be lost.
            if (!result) OnMessage(sender, type, message);
        }
    } catch (const Error&) {
    }
}

// The sender repeats an event until it is acknowledged, and so do we.
void Match::ReceiveGameEvent(MatchMember& sender, const Json& message) {
    const std::string& eventId = message["eventId"].ToText();
    if (eventId.size() > LONGEST_EVENT_ID) return;  // all ids are remembered
    // Comes before the test for repeats: if the acknowledgement was lost, the repeated event must
    // get another, or the sender would never stop.
    Send(sender, Json::Record({{"type", SocketJsonMessageType::GAME_EVENT_ACK}, {"eventId", eventId}}));
    if (sender.spectator) return;
    // The number keeps equal ids of different senders apart: "a7" from player 3 is remembered as
    // "3.a7".
    if (!gameEvents.insert(std::to_string(sender.player.playerId) + "." + eventId).second) return;
    if (IsPlayedTogether()) PassOn(sender, eventId, message);
    if (!result) OnGameEvent(sender, message);
}

void Match::PassOn(const MatchMember& sender, const std::string& eventId, Json event) {
    // `event` is a copy, so the mode still gets the message as it came. The number is the
    // server's, whatever the sender has written.
    event.Set("playerId", sender.player.playerId);
    const auto text = std::make_shared<const std::string>(event.ToString());
    if (text->size() > LARGEST_EVENT) return;
    for (MatchMember& member : members) {
        if (&member == &sender || !member.hasCome || member.hasQuit) continue;
        // Also kept for members whose connection is cut just now, who get it when they are back.
        // With 200 waiting, a further event is sent once at most and not repeated.
        if (member.sentEvents.size() < MOST_SENT_EVENTS) member.sentEvents.push_back({eventId, text, Now()});
        if (member.connection) member.connection->SendText(text);
    }
}

void Match::RepeatGameEvents(MatchMember& member) {
    if (!member.connection) return;
    for (MatchMember::SentEvent& event : member.sentEvents) {
        if (Now() - event.date < BEFORE_EVENT_IS_REPEATED) continue;
        event.date = Now();
        member.connection->SendText(event.text);
    }
}

void Match::ReceiveFrame(MatchMember& sender, ByteSpan data) {
    // Must be tested before the first byte is read, as the frame may be empty.
    const bool fits = data.size() >= 4 && data.size() <= LARGEST_FRAME && data.size() % 4 == 0;
    const bool isForWatchers = fits && data[0] == uint8_t(SocketBinaryMessageType::SNAPSHOT_DETAILS);
    if (!fits || sender.spectator || !(isForWatchers || data[0] == GetFrameType())) return;
    if (IsTooMany(sender, &MatchMember::framesInSecond, FRAMES_A_SECOND)) return;
    // Copied because WriteSender changes it. All receivers then share this one copy.
    auto frame = std::make_shared<Bytes>(data.begin(), data.end());
    WriteSender(*frame, sender.player.playerId);
    for (MatchMember& member : members) {
        if (&member == &sender || !member.connection || !Hears(member, sender)) continue;
        if (!isForWatchers || IsWatching(member)) member.connection->SendBinary(frame);
    }
    if (!isForWatchers) OnFrame(sender, frame);
}

void Match::Advance() {
    for (MatchMember& member : members) {
        if (member.IsConnected()) lastPresenceDate = Now();
        RepeatGameEvents(member);
    }
    // As long as storing fails, neither the start, the mode nor `overDate` moves on. The next
    // Advance tries again.
    if (result && !StoreResult()) return;
    if (IsStarting()) AdvanceStart();
    GoOn();
    if (IsOver() && !overDate) overDate = Now();
}

// Tries at once, so `tell` may already have run when this returns.
void Match::Store(std::function<void()> store, std::function<void()> tell) {
    result = {std::move(store), std::move(tell)};
    StoreResult();
}

bool Match::StoreResult() {
    if (!storing.Try(server, "the result of a match", result->store)) return false;
    // Taken out before `tell` runs, which thus finds no result waiting and can store another one.
    const Result stored = *std::exchange(result, std::nullopt);
    stored.tell();
    return true;
}

void Match::AdvanceStart() {
    const bool isFromQueue = queueType != QueueType::NONE;
    std::vector<DateTime> arrivals;
    bool isComplete = true;
    for (const MatchMember& member : members) {
        if (member.spectator) continue;
        // Has left the queue just as the race was found: nobody waits for them. A duel is called off then, as
        // their mate would be alone against two; whoever leaves so again and again loses it.
        const bool isGone = isFromQueue && !member.run && !member.hasCome && member.token.empty();
        // `staysAway` keeps the duel from being called off: it then goes on without them.
        if (isGone && IsDuel(queueType) && !member.staysAway) return Cancel();
        if (isGone || member.run) continue;
        isComplete &= member.hasCome;
        if (member.hasCome) arrivals.push_back(member.arrivalDate);
    }
    // Nobody there: 30 seconds since creation. Otherwise 15 seconds since the first came.
    const bool hasWaited = arrivals.empty() ? Now() - creationDate >= FOR_THE_FIRST
                                            : Now() - std::ranges::min(arrivals) >= FOR_ALL_OTHERS;
    // Strangers don't lose their race to somebody who has closed the game, and who may still come in.
    if (!arrivals.empty() && (isComplete || (isFromQueue && hasWaited))) {
        // Counts from the last arrival. Three from a queue who come at seconds 5, 12 and 14 begin
        // at 14 + 3 + 0.3 * 3 = 17.9. If the third never comes, the others begin at 20, 15 seconds
        // after the first.
        const TimeSpan shown = Now() - std::ranges::max(arrivals);
        if (!isFromQueue || shown >= GetIntroduction(GetPlayers().size())) Begin();
    } else if (hasWaited) {
        // Nobody has come at all, or a lobby's match isn't complete 15 seconds after the first
        // arrival.
        Cancel();
    }
}

// Spectators count as presence too, since Advance renews the date for any connected member.
bool Match::IsLeft() const { return overDate && Now() - lastPresenceDate >= TimeSpan::FromSeconds(30); }

// Whose phone was asleep at the end still learns how it was.
bool Match::IsGone() const {
    constexpr TimeSpan LONG = TimeSpan::FromMinutes(10);
    // A result that isn't stored yet would be lost with the match.
    if (result) return false;
    if (overDate) return Now() - *overDate >= LONG;
    return Now() - lastPresenceDate >= (GoesOnAlone() ? LONG : TimeSpan::FromSeconds(60));
}

Json MatchNotFound() { return Json::Record({{"type", SocketJsonMessageType::PRACTICE_NOT_FOUND}}); }

std::unique_ptr<Match> MakeMatch(Server& server, const MatchSetup& setup) {
    switch (setup.params->gameMode) {
        case GameMode::PRACTICE:
            return std::make_unique<PracticeMatch>(server, setup);
        case GameMode::RACE:
            return std::make_unique<RaceMatch>(server, setup);
        case GameMode::TEAM_RACE:
            return std::make_unique<TeamRaceMatch>(server, setup);
        case GameMode::TEAM_SURVIVAL_RACE:
            return std::make_unique<TeamSurvivalMatch>(server, setup);
        case GameMode::ROUNDS_RACE:
            return std::make_unique<RoundsMatch>(server, setup);
        case GameMode::CUP:
            break;
    }
    // Also reached by a mode that the switch doesn't list.
    throw ArgumentError("Cups are made from their events");
}

}
