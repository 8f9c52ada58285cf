/*
 * Plays a cup: a qualification, then rounds that eliminate players in each division until every
 * division is over. GoOn has to be called again and again; it compares the clock with
 * stateChangeDate and moves from state to state, while OnMessage takes in times that fit the
 * present one. Entrants hold each player's standing, and the divisions only point to them.
 * EndQualification fills the divisions, then BeginRound and EndRound take turns. Whatever changes
 * reaches the players as a record that GetCup builds for each of them.
 */
#include "src/server/match/CupMatch.h"

#include <cstring>

#include "engine/data/JsonBinding.h"
#include "src/server/Server.h"
#include "src/server/match/MatchLevels.h"
#include "src/server/match/MatchResults.h"
#include "src/server/match/TimedRuns.h"
#include "src/server/players/PlayerLedger.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

// Many runs end at the same time, and everybody gets a record of their own.
constexpr TimeSpan BETWEEN_NEWS = TimeSpan::FromMilliseconds(250);

MatchSetup SetupOf(const CupEvent& event) {
    MatchSetup setup;
    setup.id = event.id;
    return setup;
}

// Everybody else keeps the place that they have come to once.
bool IsBanned(const MatchMember& member) { return member.token.empty(); }

// The first step that is exceeded decides, so the steps have to fall. With steps 30 and 10 and
// amounts 5 and 2, 31 players lose five, 30 lose two, and 10 or fewer lose one.
int AmountOf(const CupEvent& event, int playersLeft) {
    for (size_t n = 0; n < event.eliminationSteps.size() && n < event.eliminationAmounts.size(); ++n) {
        if (playersLeft > event.eliminationSteps[n]) return event.eliminationAmounts[n];
    }
    return 1;
}

}

// The qualification counts from the event's start, not from the moment this object is made.
CupMatch::CupMatch(Server& server, const CupEvent& event)
    : Match(server, SetupOf(event)), event(event), stateChangeDate(event.startDate) {}

MatchMember& CupMatch::Enter(const Player& player, const std::string& token) {
    if (MatchMember* member = FindUser(player.id)) {
        // Only a banned member, whose token was emptied, gets the new one. All others keep the
        // token they have.
        if (IsBanned(*member)) member->token = token;  // no longer
        LetWatch(EntrantOf(*member));
        return *member;
    }
    MatchMember& member = members.emplace_back();
    static_cast<Player&>(member.player) = player;
    // Numbers start at 1 and stay unique only as long as nobody is taken out of members. Hears
    // counts on them too when it forms groups.
    member.player.playerId = int(members.size());
    member.token = token;
    member.connectionDate = Now();
    Entrant& entrant = entrants[member.player.playerId];
    // Entrants point to members, and divisions to entrants, so neither container may move its
    // elements when it grows.
    entrant.member = &member;
    static_cast<Player&>(entrant.player) = member.player;
    entrant.player.position = -1;
    // Who enters after the qualification can only watch.
    entrant.isOut = state != CupState::QUALIFICATION;
    const auto* ledger = server.store.Find<PlayerLedger>(player.id);
    // The ledger may still hold the time of another cup, hence the comparison of ids. A time that
    // OnMessage stored for this one is taken up again, together with its date, which decides ties.
    if (ledger && ledger->qualification.cupId == event.id && !entrant.isOut) {
        entrant.player.time = ledger->qualification.time;
        entrant.player.finishDate = ledger->qualification.finishDate;
    }
    return member;
}

void CupMatch::Connect(MatchMember& member, std::shared_ptr<Connection> connection) {
    std::optional<SocketJsonMessageType> refusal;
    if (state == CupState::QUALIFICATION) {
        if (member.player.id == event.levelAuthorId)
            refusal = SocketJsonMessageType::AUTHOR_CANNOT_PARTICIPATE;
        // Who has left without a time makes room for others.
        const auto hasPlace = [this](const MatchMember& one) {
            return one.hasCome && (EntrantOf(one).player.time > 0 || !HasLeft(one));
        };
        // Who already has a place is let in even when the cup is full, so a player with a time can
        // come back. Outside the qualification nobody is refused.
        if (!hasPlace(member) && std::ranges::count_if(members, hasPlace) >= event.maxPlayers)
            refusal = SocketJsonMessageType::CUP_MAX_PLAYERS_REACHED;
    }
    if (!refusal) {
        // Asked before the connection is handed on, while the flags still tell how the member
        // comes: a first visit, or one after quitting, is on purpose.
        if (!member.hasCome || member.hasQuit) LetWatch(EntrantOf(member));
        Match::Connect(member, std::move(connection));
        if (state == CupState::QUALIFICATION) UpdatePositions(GetQualifying());
        return;
    }
    // Match::Connect never gets to know a refused connection, so the message is sent on it
    // directly.
    connection->SendText(Json::Record({{"type", *refusal}}).ToString());
    connection->Close();
}

// Those who have come at least once.
CupMatch::Entrants CupMatch::GetQualifying() const {
    Entrants players;
    for (const auto& [playerId, entrant] : entrants) {
        if (entrant.member->hasCome) players.push_back(const_cast<Entrant*>(&entrant));
    }
    return players;
}

// By time, then who had it first. Who has none stays where they were, but before those who have left, and
// those who are banned.
void CupMatch::Order(Entrants& players) const {
    // Compares group, time and date in this order, and a time counts even for somebody who has
    // left. Those without one tie within their group, so only a stable sort keeps them as they
    // were.
    std::ranges::stable_sort(players, {}, [this](const Entrant* entrant) {
        const CupPlayer& player = entrant->player;
        if (player.time > 0) return std::tuple(0, player.time, player.finishDate.ticks);
        const int rank = IsBanned(*entrant->member) ? 3 : HasLeft(*entrant->member) ? 2 : 1;
        return std::tuple(rank, int64_t(0), int64_t(0));
    });
}

// Takes the list by value, so that sorting it doesn't reorder a division's own list. Places start
// at 0; who has no time gets -1.
void CupMatch::UpdatePositions(Entrants players) {
    Order(players);
    for (size_t n = 0; n < players.size(); ++n) {
        players[n]->player.position = players[n]->player.time > 0 ? int(n) : -1;
    }
}

// Whoever is out and comes on purpose, or asks to. A cut connection that is back tells nothing.
void CupMatch::LetWatch(Entrant& entrant) {
    if (!entrant.isOut || entrant.watches) return;
    entrant.watches = true;
    // Who was never put into a division starts with the first.
    entrant.watchedDivision = std::max(entrant.division, 0);
}

void CupMatch::OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) {
    Entrant& entrant = EntrantOf(sender);
    if (type == SocketJsonMessageType::CUP_SPECTATE) {
        const int division = message["division"].ToInt32();
        LetWatch(entrant);
        // Before there are divisions every number is out of range. LetWatch has done its part by
        // then, so the member watches all the same.
        if (!entrant.watches || division < 0 || division >= int(divisions.size())) return;
        // PassEnded still needs the old watchedDivision to tell which way the watcher is going; it
        // is overwritten only afterwards.
        entrant.watchedDivision = PassEnded(entrant, division);
        entrant.watchedPlayer = message["playerId"].ToInt32();
        SendUpdate();
        return;
    }
    const bool isQualification =
        type == SocketJsonMessageType::CUP_QUALIFICATION_RUN && state == CupState::QUALIFICATION;
    // The number of the round keeps a late run of the round before from counting in this one.
    const bool isRound = type == SocketJsonMessageType::CUP_ROUND_RUN && state == CupState::ROUND &&
                         message["round"].ToInt32() == round;
    if (entrant.isOut || (!isQualification && !isRound)) return;
    const int64_t time = message["time"].ToInt64();
    if (!IsPossibleTime(event.levelId, event.levelVersion, time, Now() - stateChangeDate)) return;
    // An equal time changes nothing, so the earlier date stays, and with it the better place in a
    // tie.
    if (entrant.player.time > 0 && entrant.player.time <= time) return;
    entrant.player.time = time;
    entrant.player.finishDate = Now();
    UpdatePositions(isRound ? divisions[entrant.division].left : GetQualifying());
    SendUpdate();
    if (isQualification) {
        // A time of the qualification has to outlast this object, so it goes into the ledger. The
        // others learn of it through the cup's record, not by a message of its own.
        return server.store.Commit([&] {
            EditLedger(server.store, sender.player.id).qualification = {
                event.id, time, entrant.player.finishDate};
        });
    }
    // Built once and shared by all connections that get it.
    const auto text = std::make_shared<const std::string>(
        Json::Record({{"type", type}, {"playerId", sender.player.playerId}, {"time", time}}).ToString());
    for (const MatchMember& member : members) {
        if (&member != &sender && member.connection && Hears(member, sender))
            member.connection->SendText(text);
    }
}

// Players see their division, watchers only the one they watch. Before there are divisions, twenty at a time
// see each other.
bool CupMatch::Hears(const MatchMember& listener, const MatchMember& sender) const {
    const Entrant &to = EntrantOf(listener), &from = EntrantOf(sender);
    if (from.isOut) return false;
    if (divisions.empty()) {
        // Numbers start at 1, hence the subtraction: with a division size of 20, players 1 to 20
        // form one group and 21 begins the next.
        return (listener.player.playerId - 1) / event.divisionSize ==
               (sender.player.playerId - 1) / event.divisionSize;
    }
    if (!to.watches) return to.division == from.division;
    // Asks Watch whom the listener really sees, as the chosen player may be out and another shown
    // instead.
    Cup cup;
    Watch(to, cup);
    return cup.spectatedPlayer && cup.spectatedPlayer->playerId == from.player.playerId;
}

void CupMatch::ForgetTime(const MatchMember& member) {
    Entrant& entrant = EntrantOf(member);
    if (entrant.isOut) return;  // what was decided stays
    entrant.player.time = 0;
    // In the pauses between runs the time goes, but the places already given stay.
    if (state == CupState::QUALIFICATION) UpdatePositions(GetQualifying());
    if (state == CupState::ROUND) UpdatePositions(divisions[entrant.division].left);
}

void CupMatch::WriteSender(Bytes& frame, int playerId) const {
    // Low byte first, behind the frame's first byte, which stays as it is: player 300 is written
    // as 44 and 1. The frame needs at least three bytes.
    frame[1] = uint8_t(playerId);
    frame[2] = uint8_t(playerId >> 8);
}

void CupMatch::Change(CupState next) {
    state = next;
    // GoOn measures the length of every state from here. The news goes out at once, without
    // waiting for the usual interval.
    stateChangeDate = Now();
    SendNews();
}

void CupMatch::EndQualification() {
    Entrants players = GetQualifying();
    Order(players);
    std::erase_if(players, [](Entrant* entrant) {
        entrant->isOut = entrant->player.time < 1;
        return entrant->isOut;
    });
    // Members who never connected aren't among the qualifying players, so they are put out here.
    for (auto& [playerId, entrant] : entrants) entrant.isOut |= !entrant.member->hasCome;
    for (size_t n = 0; n < players.size(); ++n) {
        // Nobody plays alone.
        const bool isLeftOver = n + 1 == players.size() && n > 0 && n % event.divisionSize == 0;
        // A last player who would open a division alone joins the one before: with a size of 20,
        // 41 players make divisions of 20 and 21, while 42 make a third one of two. As the players
        // are sorted, the fastest share the first division.
        if (n % event.divisionSize == 0 && !isLeftOver) divisions.emplace_back();
        players[n]->division = int(divisions.size()) - 1;
        players[n]->player.position = int(divisions.back().left.size());
        divisions.back().left.push_back(players[n]);
    }
    if (players.size() >= 2) return Change(CupState::QUALIFICATION_END);
    // There is nobody to race against.
    if (players.size() == 1) EndDivision(divisions[0]);
    // No division is named as just ended, so only the cup itself is left to store. Without any
    // player all_of holds for the empty list, and a cup without winners is stored.
    Store([this] { StoreWinners({}); }, [this] { Change(CupState::ENDED); });
}

void CupMatch::BeginRound() {
    if (std::ranges::all_of(divisions, &Division::IsOver)) return Change(CupState::ENDED);
    ++round;
    for (Division& division : divisions) {
        // Cleared even where the division is over, or its last eliminated players would be shown
        // again in each later round.
        division.lastOut.clear();
        if (division.IsOver()) continue;
        for (Entrant* entrant : division.left) {
            // Everybody needs a new time in each round; Order puts those without one behind those
            // who have one.
            entrant->player.time = 0;
            entrant->player.position = -1;
        }
    }
    Change(CupState::ROUND);
}

void CupMatch::EndRound() {
    std::vector<int> ended;
    for (int number = 0; number < int(divisions.size()); ++number) {
        Division& division = divisions[number];
        if (division.IsOver()) continue;
        Order(division.left);
        // At least one stays, however large the amount: four players with an amount of five leave
        // one, not minus one.
        const int stay = std::max(int(division.left.size()) - AmountOf(event, int(division.left.size())), 1);
        Entrants left;
        for (int n = 0; n < int(division.left.size()); ++n) {
            Entrant* entrant = division.left[n];
            entrant->player.position = n;
            // The first is never put out, even after leaving, so a division can't end up empty.
            // Anybody else who has left goes out, whatever their place.
            entrant->isOut = n > 0 && (n >= stay || HasLeft(*entrant->member));
            (entrant->isOut ? division.lastOut : left).push_back(entrant);
        }
        // Added from worst to best, so that out runs from the first eliminated to the last.
        // EndDivision reads it backwards: with places 4 and 3 going out, then 2, it holds 4, 3, 2
        // and gives 2, 3, 4.
        division.out.insert(division.out.end(), division.lastOut.rbegin(), division.lastOut.rend());
        division.left = std::move(left);
        if (!division.IsOver()) continue;
        EndDivision(division);
        ended.push_back(number);
    }
    // The numbers are captured by value, so the stored function doesn't depend on this call's
    // local list.
    Store([=, this] { StoreWinners(ended); }, [this] { Change(CupState::ROUND_END); });
}

void CupMatch::EndDivision(Division& division) {
    for (Entrant* winner : division.left) winner->isOut = true;  // and may watch the others
    Entrants ranking = division.left;
    ranking.insert(ranking.end(), division.out.rbegin(), division.out.rend());
    // Banned players go before places are given, so those behind them move up: if the first is
    // banned, the second gets place 0.
    std::erase_if(ranking, [](const Entrant* entrant) { return IsBanned(*entrant->member); });
    const size_t count = server.numbers["cup"]["winners"].ToInt32();
    for (size_t n = 0; n < std::min(ranking.size(), count); ++n) {
        ranking[n]->player.position = int(n);
        division.winners.push_back(ranking[n]->player);
    }
}

// Those of the divisions that have just ended, and with the last one those of the cup.
void CupMatch::StoreWinners(const std::vector<int>& ended) {
    // One commit for both, so the last division's winners and those of the cup are stored
    // together.
    server.store.Commit([&] {
        for (int number : ended) StoreCupDivision(server, event, number, divisions[number].winners);
        if (!std::ranges::all_of(divisions, &Division::IsOver)) return;
        OrderedMap<int, std::vector<CupPlayer>> winners;
        for (int number = 0; number < int(divisions.size()); ++number)
            winners.Set(number, divisions[number].winners);
        StoreCup(server, event, winners);
    });
}

void CupMatch::Watch(const Entrant& watcher, Cup& cup) const {
    cup.division = watcher.watchedDivision;
    // When that division is over, the next one that isn't.
    for (size_t n = 0; n < divisions.size() && divisions[cup.division].IsOver(); ++n) {
        // Goes round once at most. When all divisions are over, it comes back to the one it
        // started from.
        cup.division = (cup.division + 1) % int(divisions.size());
    }
    if (cup.division >= int(divisions.size())) return;
    if (cup.division != watcher.division) cup.position = -1;  // theirs is a place among others
    const Entrants& left = divisions[cup.division].left;
    if (left.empty()) return;
    const auto chosen = std::ranges::find(
        left, watcher.watchedPlayer, [](const Entrant* entrant) { return entrant->player.playerId; });
    // The first in the list stands in when the chosen player is no longer in this division.
    cup.spectatedPlayer = (chosen == left.end() ? left.front() : *chosen)->player;
    for (const Entrant* entrant : left) {
        cup.spectateList.push_back(
            {entrant->player.playerId, entrant->player.displayName, entrant->player.position});
    }
}

// Instead of a division that is over, the next one that isn't; for whoever steps back, the one before.
int CupMatch::PassEnded(const Entrant& watcher, int division) const {
    const int count = int(divisions.size());
    Cup seen;
    Watch(watcher, seen);
    // Adding count - 1 and taking the remainder goes one back. Of four divisions, with the third
    // (2) in view, asking for 1 sets the step to 3, and if 1 is over, 0 comes next. The caller
    // makes sure that there is at least one division.
    const int step = division == (seen.division + count - 1) % count ? count - 1 : 1;
    for (int n = 0; n < count && divisions[division].IsOver(); ++n) division = (division + step) % count;
    return division;
}

Cup CupMatch::GetCup(const MatchMember& member) const {
    const Entrant& entrant = EntrantOf(member);
    Cup cup;
    cup.id = id;
    cup.state = state;
    cup.stateChangeDate = stateChangeDate;
    cup.round = round;
    cup.lastRound = !divisions.empty() && std::ranges::all_of(divisions, &Division::IsOver);
    cup.playerId = entrant.player.playerId;
    cup.division = std::max(entrant.division, 0);
    cup.eliminated = entrant.isOut;
    cup.position = entrant.player.position;
    cup.time = entrant.player.time;
    cup.spectating = entrant.watches;
    cup.divisionCount = int(divisions.size());
    // Has to come after the entrant's own division and position, as it replaces them with what is
    // watched. The lists below follow the replaced division.
    if (entrant.watches) Watch(entrant, cup);

    Entrants players;
    if (divisions.empty()) {
        players = GetQualifying();
    } else if (cup.division < int(divisions.size())) {
        const Division& division = divisions[cup.division];
        players = division.left;
        for (const Entrant* out : division.lastOut) cup.eliminatedPlayers.push_back(out->player);
        cup.divisionWinners = division.winners;
    }
    cup.playerCount = int(players.size());
    Order(players);
    // A few are known by name and looks even before they have a time.
    const bool areFew = !divisions.empty() && players.size() <= Constants::CUP_TOP_PLAYERS;
    for (const Entrant* player : players) {
        if (cup.topPlayers.size() == Constants::CUP_TOP_PLAYERS) break;
        if (player->player.time > 0 || areFew) cup.topPlayers.push_back(player->player);
    }
    // The client looks for its own result in the first record that names winners.
    const bool isOver = entrant.division >= 0 ? divisions[entrant.division].IsOver() : cup.lastRound;
    // Winners are held back until the member's own division is over, or the whole cup for somebody
    // without one. Then those of every finished division are named.
    for (int number = 0; isOver && number < int(divisions.size()); ++number) {
        if (divisions[number].IsOver()) cup.winners.Set(number, divisions[number].winners);
    }
    return cup;
}

void CupMatch::SendNews() {
    // Reset along with the date, so that GoOn waits a full interval before it sends the next
    // record.
    isNews = false;
    newsDate = Now();
    for (const MatchMember& member : members) {
        if (!member.connection) continue;
        Send(
            member, Json::Record(
                        {{"type", SocketJsonMessageType::CUP_UPDATE},
                         {"cup", ToJson(GetCup(member))},
                         {"time", Now().ToTimestamp()}}));
    }
}

void CupMatch::GoOn() {
    auto endOf = [&](int seconds) { return stateChangeDate + TimeSpan::FromSeconds(seconds); };
    switch (state) {
        case CupState::QUALIFICATION:
            if (HaveLastRunsArrived(endOf(event.qualificationDuration))) EndQualification();
            break;
        case CupState::QUALIFICATION_END:
            if (Now() >= endOf(event.qualificationEndDuration)) BeginRound();
            break;
        case CupState::ROUND:
            if (HaveLastRunsArrived(endOf(event.roundDuration))) EndRound();
            break;
        case CupState::ROUND_END:
            if (Now() >= endOf(event.roundEndDuration)) BeginRound();
            break;
        case CupState::ENDED:
            break;
    }
    // Runs that come in close together share one record: what is marked as news waits until 250
    // milliseconds have passed since the last one was sent.
    if (isNews && Now() - newsDate >= BETWEEN_NEWS) SendNews();
}

void CupMatch::End() { Change(CupState::ENDED); }

}
