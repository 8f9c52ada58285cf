// The calendar, what events hide in races, and what seasons leave behind.
#include <filesystem>

#include "src/server/events/Events.h"
#include "src/server/events/Rankings.h"
#include "src/server/match/Matches.h"
#include "src/server/matchmaking/Matchmaking.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/GameEvent.h"
#include "tests/server/PlayersFixture.h"
#include "tests/server/RecordingConnection.h"

namespace Brastel {

namespace {

// Checks how the calendar announces, changes and ends events, how items found in races are
// counted, who keeps a place in a queue or race, and what the end of a season leaves. The tests
// move the server's clock and change its numbers, let RunCalendar bring the stored events up to
// date, and then read the store or call routes as a player. Date and numbers have to be set before
// RunCalendar, as it works from both. Race and MakeRace put ann into a match directly, without the
// queue.
class EventCalls : public PlayersFixture {
protected:
    // Starts on a Monday in July, when the pirates are there and the Saturday cup is still to
    // come. Tests of other seasons travel on from here.
    EventCalls() {
        AddPlayer("ann", [](User&, UserInventory& inventory) { inventory.materials = {{"water", 0}}; });
        AddPlayer("bob");
        Travel(DateTime::Of(2027, 7, 12, 12));
    }
    // The offset is measured from the real clock, so the server's time jumps to the date and then
    // goes on by itself. A check made right after Travel therefore sees a time slightly past the
    // date.
    void Travel(DateTime date) { server.clock.offset = date - DateTime::Now(); }
    // Gives the id of the active event of a type, or an empty string if there is none. An event
    // that is announced but has not begun counts as none, which tells it apart from what
    // GetRunningAndComing lists.
    std::string FindEvent(EventType type) {
        std::string id;
        server.store.Commit([&] {
            if (const StoredEvent event = FindActive(server, type)) id = event->id;
        });
        return id;
    }
    // A race of the main queue that hides something, as every second one does, and into which ann comes.
    void Race(const std::string& id) {
        MakeRace(id);
        Match& race = *server.matches->Find(id);
        race.Connect(*race.FindUser("ann"), std::make_shared<RecordingConnection>());
        EXPECT_EQ(Code("ann", "eventPirate/addKey"), "EVENT_INACTIVE") << "nobody runs yet";
        // Four seconds bring the race past its wait for players, so that Advance can let it run.
        // The refusal just above shows that keys don't count before that.
        Skip(TimeSpan::FromSeconds(4));
        race.Advance();
    }
    // Makes a match whose creation date is an even timestamp, since that parity decides whether
    // the race hides anything. The clock goes on between the look at it and the start of the
    // match, so the date that the match really got is checked, and the start is tried again if it
    // is odd.
    void MakeRace(const std::string& id) {
        while (server.clock.Now().ToTimestamp() % 2) Skip(TimeSpan::FromMilliseconds(1));
        auto params = std::make_shared<RaceGameParams>();
        params->levelId = "night_walk";
        MatchSetup setup{.id = id, .params = params, .queueType = QueueType::MAIN};
        // Ann is a member from the start but has no connection yet. Race adds that, and a test
        // that wants a race she never entered calls MakeRace alone.
        setup.members.emplace_back().player.id = "ann";
        // Tries count from this offset and don't add up: try 3 sets it to 3 ms more than here, not
        // to 0 + 1 + 2 + 3. So the clock hardly moves, and the times that the tests skip stay
        // true.
        const TimeSpan offset = server.clock.offset;
        for (int tries = 0; tries < 50; ++tries) {
            server.store.Commit([&] { server.matches->Start(setup); });
            // Find is asked anew after each start, because the match there may be another object
            // than the one of the try before.
            if (server.matches->Find(id)->creationDate.ToTimestamp() % 2 == 0) return;
            server.clock.offset = offset + TimeSpan::FromMilliseconds(tries);
        }
        FAIL();
    }
};

}

TEST_F(EventCalls, CalendarAnnouncesOnce) {
    RunCalendar(server);
    // The second run finds its own events in the store and must not announce them again, which the
    // counts of 1 below show.
    RunCalendar(server);
    std::map<EventType, int> counts;
    server.store.Commit([&] {
        for (const StoredEvent& event : GetRunningAndComing(server)) ++counts[event->type];
    });
    EXPECT_EQ(counts[EventType::PIRATE], 1);
    EXPECT_EQ(counts[EventType::CUP], 1);
    // Reading a missing key of the map puts a 0 there, so a type that was never announced compares
    // as 0.
    EXPECT_EQ(counts[EventType::HALLOWEEN], 0) << "too far away";
    const std::string pirates = FindEvent(EventType::PIRATE);
    // One minute before the cup begins. It is announced already but not active, while the pirates
    // keep the id they had five days before.
    Travel(DateTime::Of(2027, 7, 17, 17, 59));
    RunCalendar(server);
    EXPECT_EQ(FindEvent(EventType::CUP), "");
    EXPECT_EQ(FindEvent(EventType::PIRATE), pirates);
    Travel(DateTime::Of(2027, 7, 17, 18, 1));
    RunCalendar(server);
    const std::string cup = FindEvent(EventType::CUP);
    ASSERT_NE(cup, "") << "every Saturday evening";
    Wait(TimeSpan::FromSeconds(1));
    // The match of a cup has the id of its event, so it can be looked up with that.
    EXPECT_TRUE(server.matches->Find(cup)) << "players come at once";
    const Json event = Ask("ann", "event/getEvent", Json::Record({{"eventId", cup}}))["event"];
    EXPECT_NE(event["levelId"].ToText(), "");
    EXPECT_NE(event["webSocketUrl"].ToText(), "");

    const Json token = Json::Record({{"eventId", cup}});
    // The token needs the EVENTS feature, and the lock is checked although the cup is running.
    EXPECT_EQ(Code("ann", "matchmaking/getEventToken", token), "FEATURE_LOCKED");
    Change<UserInventory>("ann", [](UserInventory& inventory) { inventory.features = {Feature::EVENTS}; });
    const std::string first = Ask("ann", "matchmaking/getEventToken", token)["token"].ToText();
    // Asking twice must give the same token, or a client that repeats a lost call would hold one
    // that differs from the first.
    EXPECT_EQ(Ask("ann", "matchmaking/getEventToken", token)["token"].ToText(), first);
    // The pirates are active, too, but have no match of their own to give a token for.
    EXPECT_EQ(
        Code("ann", "matchmaking/getEventToken", Json::Record({{"eventId", pirates}})), "EVENT_NOT_FOUND");
}

// Each time as if the server had started anew with other numbers.
TEST_F(EventCalls, WhatRunsGoesOnWhenTheCalendarChanges) {
    // The first day of Halloween in the calendar. The days in this test count from here, so 3.5 is
    // noon of the fourth day.
    const DateTime start = DateTime::Of(2027, 10, 18);
    // Goes to a day with a given length of the party and runs the calendar twice, so that a second
    // run with the same numbers is shown to change nothing more.
    const auto at = [&](double day, int days) {
        Travel(start + TimeSpan::FromDays(day));
        // The server hands out its numbers as const. The cast changes them in place, which stands
        // for a start with other numbers while the store stays as it was.
        const_cast<Json&>(server.numbers["events"]["HALLOWEEN"]["days"]) = days;
        RunCalendar(server);
        RunCalendar(server);
        Skip(TimeSpan::FromMilliseconds(1));  // what ends now has ended
    };
    // Writes the stored Halloween races as days from the start, such as " 0-7 7-14" for two of a
    // week each. It reads the whole store and not just the active events, so that races which were
    // dropped or doubled show up.
    const auto races = [&] {
        std::string days;
        server.store.Commit([&] {
            for (const std::string& id : server.store.List("events")) {
                const StoredEvent& race = server.store.Get<StoredEvent>(id);
                if (race->type != EventType::HALLOWEEN_RACE) continue;
                days += " " + std::to_string((race->startDate - start).Days()) + "-" +
                        std::to_string((race->endDate - start).Days());
            }
        });
        return days;
    };
    // A party of 14 days has two races: the first takes 7 days and the second what is left.
    at(3.5, 14);
    const std::string party = FindEvent(EventType::HALLOWEEN), first = FindEvent(EventType::HALLOWEEN_RACE);
    EXPECT_EQ(races(), " 0-7 7-14");
    // With 28 days the first race runs already and keeps its week. The second has not begun, so it
    // is stretched to day 28.
    at(3.6, 28);
    EXPECT_EQ(races(), " 0-7 7-28");
    // Six days end before the second race would begin, so that one goes, and the running one is
    // cut to day 6.
    at(3.7, 6);
    EXPECT_EQ(races(), " 0-6");
    // The cut stays when the party is long again: the first race still ends on day 6, and the
    // second fills the time from there to day 14. The running race keeps its id, so results that
    // belong to it aren't lost.
    at(3.8, 14);
    EXPECT_EQ(races(), " 0-6 6-14");
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN_RACE), first);
    at(8.5, 14);
    const std::string second = FindEvent(EventType::HALLOWEEN_RACE);
    // On day 8.6 the second race is the one that runs. It is stretched under its own id, and the
    // first stays at 0-6.
    at(8.6, 28);
    EXPECT_EQ(races(), " 0-6 6-28") << "the first one has had its turn";
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN_RACE), second);
    // A party of 5 days was over before day 8.7, so both the party and its race stop at once.
    at(8.7, 5);
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN) + FindEvent(EventType::HALLOWEEN_RACE), "");
    at(8.8, 14);
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN), party) << "and what was collected still counts";

    // Those who win after the first end get their badges, too.
    const auto win = [&](const char* userId) {
        // Stores a run on the level of the second race, in the version and with the tag that mark
        // it as one of the event. The user's id is also the id of the run, so a player has one.
        server.store.Commit([&] {
            const auto race = std::dynamic_pointer_cast<RaceEvent>(server.store.Get<StoredEvent>(second));
            TeamSurvivalRun run{.id = userId, .userIds = {userId}, .levelId = race->levelId};
            run.levelVersion = race->levelVersion;
            run.tag = "event";
            run.date = server.clock.Now();
            server.store.Make<TeamSurvivalRun>(userId, run);
        });
    };
    win("ann");
    // The race ends on day 14, and ann gets her badge from the calendar run just after that.
    at(14.1, 14);
    EXPECT_EQ(Get<User>("ann").badges.size(), 1u);
    // Now 21 days open the same race again after it has given its badges. Bob's run comes in that
    // second stretch, and the end on day 21 must give him a badge without giving ann another.
    at(14.2, 21);
    win("bob");
    at(21.1, 21);
    EXPECT_EQ(Get<User>("bob").badges.size(), 1u);
    EXPECT_EQ(Get<User>("ann").badges.size(), 1u) << "one for each event";
}

TEST_F(EventCalls, ARaceGoesOnWhenItsEventWasAwayForAWhile) {
    auto& events = const_cast<Json&>(server.numbers["events"]);
    // A copy of the numbers, while events refers to the server's own. Assigning the copy back
    // undoes the removal.
    const Json all = events;
    Travel(DateTime::Of(2027, 10, 21));
    RunCalendar(server);
    const std::string race = FindEvent(EventType::HALLOWEEN_RACE);
    events.Remove("HALLOWEEN");
    RunCalendar(server);
    // The race stays away for an hour, so its return can't come from the calendar having missed
    // the change.
    Skip(TimeSpan::FromHours(1));
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN_RACE), "");
    events = all;
    RunCalendar(server);
    // It comes back under its old id and with its old end, 7 days after 18 October, as if it had
    // never been away.
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN_RACE), race);
    EXPECT_EQ(Get<StoredEvent>(race)->endDate, DateTime::Of(2027, 10, 25));
    // Earlier versions have announced a race twice when its event was lengthened.
    const std::string twin = "A";
    server.store.Commit([&] {
        // The cast to HalloweenRaceEvent copies the event with what that type adds. It would throw
        // if the stored event were of another kind.
        auto event = std::make_shared<HalloweenRaceEvent>(
            dynamic_cast<const HalloweenRaceEvent&>(*server.store.Get<StoredEvent>(race)));
        event->id = twin;
        // The twin has just ended while the real race still runs. The calendar has to go on with
        // the one that runs, though both belong to the same party.
        event->endDate = server.clock.Now() - TimeSpan::FromMinutes(1);
        server.store.Make<StoredEvent>(twin, event);
    });
    RunCalendar(server);
    EXPECT_EQ(FindEvent(EventType::HALLOWEEN_RACE), race) << "the one that still runs goes on";
}

TEST_F(EventCalls, AnEventForAllOfTheYearIsAnotherOneEachYear) {
    // The way from one July to the next is 365 days, or 366 across 29 February 2028. So an event
    // of 366 days lasts at least until the next one begins, and the two must not be taken for one.
    const_cast<Json&>(server.numbers["events"]["PIRATE"]["days"]) = 366;
    std::vector<std::string> ids;
    for (const int year : {2027, 2028, 2029}) {
        // On 9 July the event of the year before is still the active one, and by 11 July the new
        // one has taken its place. The ids kept here are thus those of the events that began a
        // year earlier.
        Travel(DateTime::Of(year, 7, 9));
        RunCalendar(server);
        ids.push_back(FindEvent(EventType::PIRATE));
        Travel(DateTime::Of(year, 7, 11));
        RunCalendar(server);
        EXPECT_NE(FindEvent(EventType::PIRATE), ids.back());
    }
    EXPECT_NE(ids[0], ids[1]);
    EXPECT_NE(ids[1], ids[2]);
}

TEST_F(EventCalls, TheNextCupFollowsTheNumbersUntilItBegins) {
    // Sets the date and the division size, runs the calendar, and gives the sizes of the cups that
    // run or are to come. A list of one also shows that no second cup was made for the new size.
    const auto divisionSizeAt = [&](DateTime date, int size) {
        Travel(date);
        const_cast<Json&>(server.numbers["cup"]["divisionSize"]) = size;
        RunCalendar(server);
        std::vector<int> sizes;
        server.store.Commit([&] {
            for (const StoredEvent& event : GetRunningAndComing(server)) {
                // The pointer is null for events of other kinds, which are passed over.
                const auto* cup = dynamic_cast<const CupEvent*>(event.get());
                if (!cup) continue;
                sizes.push_back(cup->divisionSize);
                EXPECT_EQ(cup->eliminationSteps.size(), 3u);
            }
        });
        return sizes;
    };
    using testing::ElementsAre;
    // On the 16th the cup is announced with 20. On the 17th it has not begun yet and takes over
    // the 10. At 18:05 it runs, so the 4 comes too late, and players stay in divisions of the size
    // they started with.
    EXPECT_THAT(divisionSizeAt(DateTime::Of(2027, 7, 16), 20), ElementsAre(20));
    EXPECT_THAT(divisionSizeAt(DateTime::Of(2027, 7, 17), 10), ElementsAre(10));
    EXPECT_THAT(divisionSizeAt(DateTime::Of(2027, 7, 17, 18, 5), 4), ElementsAre(10));
}

// Clients go on before the date of the last one.
TEST_F(EventCalls, ThoseThatEndTogetherComeTogether) {
    const DateTime now = server.clock.Now();
    server.store.Commit([&] {
        for (int n = 0; n < 8; ++n) {
            auto event = std::make_shared<RaceEvent>();
            event->id = "event " + std::to_string(n);
            event->type = EventType::SPACE_RACE;
            // The ends lie 1, 2, 3 and 4 hours back for n from 0 to 3, and 5 hours back for n from
            // 4 to 7. If the list broke off amid those four, the next request would begin before
            // their date and leave out the rest.
            event->endDate = now - TimeSpan::FromHours(std::min(n, 4) + 1);  // the last four at the same time
            server.store.Make<StoredEvent>(event->id, event);
        }
    });
    const Json start = Json::Record({{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}});
    const Json data = Ask("ann", "user/initializeUser", start)["initialData"];
    EXPECT_EQ(
        std::ranges::count_if(
            data["events"].GetElements(),
            [](const Json& event) { return event["id"].ToText().starts_with("event "); }),
        8);
}

TEST_F(EventCalls, ACupThatNobodyPlaysComesOnce) {
    Travel(DateTime::Of(2027, 7, 17, 18, 10));
    const auto count = [&] {
        size_t cups = 0;
        server.store.Commit([&] {
            // Goes through the stored events, also those that are over, because a cup that had
            // ended and come again would not show among the active ones.
            for (const std::string& id : server.store.List("events"))
                cups += server.store.Get<StoredEvent>(id)->startDate == DateTime::Of(2027, 7, 17, 18);
        });
        return cups;
    };
    // Four runs, 10 seconds apart, give the match of the cup time to find that nobody is there.
    // The cup must not be made anew after that.
    for (int n = 0; n < 4; ++n, Skip(TimeSpan::FromSeconds(10))) RunCalendar(server);
    EXPECT_EQ(count(), 1u);
    // By now the calendar must have moved on to the cup of the next Saturday, and must have
    // announced it once.
    Travel(DateTime::Of(2027, 7, 17, 19, 1));
    RunCalendar(server);
    server.store.Commit([&] {
        const auto isNext = [](const StoredEvent& event) {
            return event->startDate == DateTime::Of(2027, 7, 24, 18);
        };
        EXPECT_EQ(std::ranges::count_if(GetRunningAndComing(server), isNext), 1);
    });
}

TEST_F(EventCalls, ItemsCountOnceARace) {
    // Without a calendar run there is no pirate event at all, which is another answer than for one
    // that is there but can't be added to now.
    EXPECT_EQ(Code("ann", "eventPirate/addKey"), "EVENT_NOT_FOUND");
    RunCalendar(server);
    const Json event = Json::Record({{"eventId", FindEvent(EventType::PIRATE)}});
    EXPECT_EQ(Code("ann", "eventHalloween/initializeEvent", event), "EVENT_NOT_FOUND") << "another kind";
    EXPECT_EQ(Code("ann", "eventPirate/initializeEvent", event), "");
    EXPECT_EQ(Code("ann", "eventPirate/addKey"), "EVENT_INACTIVE") << "in no race";
    auto keys = [&] { return Get<UserInventory>("ann").pirateEvent->keys; };
    Race("one");
    // Repeats within a race are answered like the first, so a client can send the call again
    // without harm, but the count stays at 1.
    for (int n = 0; n < 3; ++n) EXPECT_EQ(Code("ann", "eventPirate/addKey"), "");
    EXPECT_EQ(keys(), 1);
    Skip(TimeSpan::FromSeconds(1));
    // Ann is a member of this newer race but has never connected to it, so nothing can be found
    // there.
    MakeRace("never seen");
    EXPECT_EQ(Code("ann", "eventPirate/addKey"), "EVENT_INACTIVE");
    Skip(TimeSpan::FromSeconds(1));
    Race("two");
    EXPECT_EQ(Code("ann", "eventPirate/addKey"), "") << "ann has left the one before, which still runs";
    while (server.matches->TakeFind("ann", "PIRATE")) continue;
    Race("three");
    EXPECT_EQ(Code("ann", "eventPirate/addKey"), "EVENT_INACTIVE") << "nobody goes on so quickly for long";
    server.matches->Find("three")->End();
    server.matches->Find("three")->Advance();
    // The race is over, but a key is still taken 50 seconds later, for calls that arrive late. The
    // time also gives ann finds again after they were used up.
    Skip(TimeSpan::FromSeconds(50));
    Ask("ann", "eventPirate/addKey");
    EXPECT_EQ(keys(), 3) << "found in the last second";
    Skip(TimeSpan::FromSeconds(20));
    // Now 70 seconds have passed since the end. A repeat in time would be answered without an
    // error, as in the first race, so it is the time that refuses this one.
    EXPECT_EQ(Code("ann", "eventPirate/addKey"), "EVENT_INACTIVE");
    // Initializing again must keep the keys, since clients may do it each time they open the
    // event.
    EXPECT_EQ(Code("ann", "eventPirate/initializeEvent", event), "");
    EXPECT_EQ(keys(), 3) << "it goes on";

    const std::vector<UserEventShopOffer> offers = Get<UserInventory>("ann").pirateEvent->shop.offers;
    // The index of the first offer with an emote. The test needs one that can be claimed just
    // once, and the shop decides where it stands.
    const int emote =
        int(std::ranges::find(
                offers, ClaimableRewardType::EMOTE, [](const auto& offer) { return offer.reward.type; }) -
            offers.begin());
    auto buy = [](int index, const char* chosen = "") {
        return Json::Record({{"index", index}, {"chosenMaterialId", chosen}});
    };
    // Ann's 3 keys don't reach for the emote. With 50 she can pay, and exactly the price is taken.
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(emote)), "NOT_ENOUGH_PIRATE_KEYS");
    Change<UserInventory>("ann", [](UserInventory& inventory) { inventory.pirateEvent->keys = 50; });
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(emote)), "");
    EXPECT_EQ(keys(), 50 - offers[emote].price);
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(emote)), "OFFER_ALREADY_CLAIMED");
    // An index past the end of the offers is refused as bad data and never used to read the list.
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(99)), "INVALID_DATA");
    Change<UserInventory>("ann", [](UserInventory& inventory) {
        // Price and stars both become 5, so that a purchase in the right currency leaves exactly
        // 0.
        inventory.stars = inventory.pirateEvent->shop.offers.back().price = 5;
        inventory.pirateEvent->shop.offers.back().currency = VirtualCurrency::STARS;
    });
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(int(offers.size()) - 1)), "");
    EXPECT_EQ(Get<UserInventory>("ann").stars, 0) << "what the offer names, as the client takes it";
    Change<UserInventory>("ann", [](UserInventory& inventory) {
        inventory.pirateEvent->keys = 5;
        // An offer with no currency is paid in the event's own keys: 5 keys less a price of 5
        // leave 0. The same offer was bought just above, so unlike the emote it can be had again.
        inventory.pirateEvent->shop.offers.back().currency = VirtualCurrency::NONE;
    });
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(int(offers.size()) - 1)), "");
    EXPECT_EQ(keys(), 0) << "an offer that names nothing";
    Travel(DateTime::Of(2027, 8, 1));
    // The emote is claimed already, yet the answer speaks of the event, so its end is checked
    // first.
    EXPECT_EQ(Code("ann", "eventPirate/buyOffer", buy(emote)), "EVENT_INACTIVE");
}

TEST_F(EventCalls, NobodyRunsInSeveralRacesAtOnce) {
    for (const char* id : {"over", "running"}) {
        MakeRace(id);
        Match& race = *server.matches->Find(id);
        // The token has to be set before the next line looks the member up by it. Using the race's
        // id as token lets hasPlace ask for both with one word.
        race.FindUser("ann")->token = id;
        race.Connect(*race.FindToken(id), std::make_shared<RecordingConnection>());
    }
    server.matches->Find("over")->End();
    const auto hasPlace = [&](const char* id) { return server.matches->Find(id)->FindToken(id) != nullptr; };
    // Leaving the queue takes no place from somebody who is in a running race.
    Ask("ann", "matchmaking/leaveQueue", Json::Record({{"groupId", nullptr}}));
    EXPECT_TRUE(hasPlace("running"));
    // The last argument is the key that marks a call, so that a repeat can be told from a new
    // search.
    const auto join = [&](const char* key) {
        EXPECT_EQ(
            server.Answer("ann", "matchmaking/joinQueue", SearchForRace().ToString(), "", key).status, 200);
    };
    // Makes it look as if a search with the key "first" had already led ann to the running race.
    server.store.Commit([&] {
        EditLedger(server.store, "ann").queueKey = "first";
        server.store.Edit<UserRoom>("ann").raceId = "running";
    });
    join("first");
    EXPECT_TRUE(hasPlace("running")) << "it has led there, and was stuck on the line";
    // Another key means a new search, so ann gives up her place in the race that runs. The one
    // that has ended keeps her.
    join("second");
    EXPECT_FALSE(hasPlace("running"));
    EXPECT_TRUE(hasPlace("over")) << "its result can still be seen";
}

TEST_F(EventCalls, NobodyIsGivenARaceWhileTheyHaveNoLine) {
    // A program that starts renews its session. One that goes on knows the player's room.
    const auto renewAt = [](Server& at) {
        // The second moves the renewal clearly past whatever ann did before, since the order of
        // renewal and search decides below whether the search still belongs to a program that is
        // there.
        at.clock.offset = at.clock.offset + TimeSpan::FromSeconds(1);
        at.store.Commit(
            [&] { at.store.Make<AuthSession>("session", {.userId = "ann", .lastUse = at.clock.Now()}); });
    };
    // Opens a line and listens to ann's room. A null version is that of a program that has just
    // started, and a number that of one which knows the room from before.
    const auto listenTo = [](Server& to, const Json& knownVersion) {
        const auto line = std::make_shared<RecordingConnection>();
        to.live->Connect(line, "ann", "session");
        line->Say(Json::Record(
            {{"type", "LISTEN"}, {"id", 1}, {"path", "userRooms/ann"}, {"after", knownVersion}}));
        return line;
    };
    const auto start = [&] { return renewAt(server), listenTo(server, {}); };
    const auto line = start();
    Ask("ann", "matchmaking/joinQueue", SearchForRace());
    // 1006 is the WebSocket code for a line that broke without a farewell. The search stays in the
    // room, but no race is given while the line is gone.
    line->Close(1006);
    Wait(TimeSpan::FromSeconds(8));
    EXPECT_EQ(Get<UserRoom>("ann").raceId, "") << "a duel would be lost by that";
    start();
    EXPECT_EQ(Get<UserRoom>("ann").queueType, QueueType::NONE) << "nor with a new program";

    // The line of the last program seems to be open, as lines do that die without a word.
    renewAt(server);
    Ask("ann", "matchmaking/joinQueue", SearchForRace());
    listenTo(server, {});
    EXPECT_EQ(Get<UserRoom>("ann").queueType, QueueType::MAIN) << "the call was there before the line";
    // Here the renewal comes after the search, so the search was that of an earlier program and is
    // dropped.
    start();
    EXPECT_EQ(Get<UserRoom>("ann").queueType, QueueType::NONE);

    Ask("ann", "matchmaking/joinQueue", SearchForRace());
    server.live->EndUser("ann");
    Wait(TimeSpan::FromSeconds(8));
    // This line knows version 1 of the room, so it is the old program coming back. Its search has
    // outlived the gap, and the race comes once the line is there.
    listenTo(server, 1);
    Wait(TimeSpan::FromSeconds(1));
    EXPECT_NE(Get<UserRoom>("ann").raceId, "");
    start();
    EXPECT_EQ(Get<UserRoom>("ann").raceId, "") << "found for the program from before";

    // Another device may be the one that searches.
    Ask("ann", "matchmaking/joinQueue", SearchForRace());
    // A line of another session is open, so the search may be from there, and a new program on the
    // first device leaves it alone.
    server.live->Connect(std::make_shared<RecordingConnection>(), "ann", "other");
    start();
    EXPECT_EQ(Get<UserRoom>("ann").queueType, QueueType::MAIN);

    // Whoever waits while the server starts anew may not come back.
    const std::string folder = testing::TempDir() + "/queue";
    // Clears what an earlier run of the test has left, or the first server would not start empty.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    // Both servers use the same folder, one after the other. The first stores ann waiting in the
    // queue and is gone at the end of its turn, and the second reads her from disk and must count
    // her line as lost although it has never seen one.
    for (const bool isAgain : {false, true}) {
        Server other({.folder = folder});
        EXPECT_EQ(other.live->HasLostLine("ann"), isAgain);
        other.store.Commit([&] {
            if (!isAgain) MakePlayer(other, "ann", "EN");
            other.store.Edit<UserRoom>("ann").SetInQueue(QueueType::MAIN, other.clock.Now());
        });
        if (!isAgain) continue;
        RunMatchmaking(other, *other.matches);
        renewAt(other);
        listenTo(other, {});
        other.store.Commit([&] {
            EXPECT_EQ(other.store.Get<UserRoom>("ann").queueType, QueueType::NONE) << "a new program";
        });
    }
}

TEST_F(EventCalls, OnlyWhoLeavesDuelsAgainAndAgainLosesThem) {
    int duels = 0;
    // Who leaves the queue just as it has found a duel.
    std::vector<std::string> users{"ann", "bob"};
    // Starts a duel, lets some players leave and the others connect, and tells whether it was run
    // (true) or canceled (false). With more than two users it becomes a match of two teams.
    const auto isRunWithout = [&](const std::vector<std::string>& leaving) {
        const bool isForTeams = users.size() > 2;
        std::shared_ptr<LevelGameParams> params = std::make_shared<RaceGameParams>();
        if (isForTeams) params = std::make_shared<RoundsRaceGameParams>();
        params->levelId = "night_walk";
        MatchSetup setup{
            .id = std::to_string(++duels),
            .params = params,
            .queueType = isForTeams ? QueueType::COMPETITIVE_2V2 : QueueType::COMPETITIVE_1V1};
        for (const std::string& user : users) {
            MatchMember& member = setup.members.emplace_back();
            member.player.id = member.token = user;
            member.player.playerId = int(setup.members.size());
            // Players 1 and 2 become team 1, and 3 and 4 team 2, as (1 + 1) / 2 and (2 + 1) / 2
            // both give 1. In a duel each player is a team.
            member.teamId = isForTeams ? (member.player.playerId + 1) / 2 : member.player.playerId;
        }
        server.store.Commit([&] { server.matches->Start(setup); });
        Match& duel = *server.matches->Find(setup.id);
        for (const std::string& user : leaving) {
            // The second call must not count as leaving once more, or bob would have nothing to
            // spare for his three duels below.
            for (int n = 0; n < 2; ++n)  // the answer got lost
                Ask(user, "matchmaking/leaveQueue", Json::Record({{"groupId", nullptr}}));
        }
        for (const std::string& user : users) {
            if (std::ranges::count(leaving, user) == 0)
                duel.Connect(*duel.FindUser(user), std::make_shared<RecordingConnection>());
        }
        Skip(TimeSpan::FromSeconds(4));
        duel.Advance();
        if (duel.IsCanceled()) return false;
        // Ending the duel settles the ratings, which the test compares later.
        duel.End();
        return true;
    };
    // The order in the list matters. Ann leaves while bob still has his place, so these three
    // count against her. When bob leaves, ann is gone already, so they don't count against him.
    for (int n = 0; n < 3; ++n) EXPECT_FALSE(isRunWithout({"ann", "bob"}));
    for (int n = 0; n < 3; ++n) EXPECT_FALSE(isRunWithout({"bob"})) << "nobody waited for bob before";
    const auto ratingOf = [&](const char* user) { return Get<User>(user).competitive1v1Event.elo; };
    const int before = ratingOf("bob");
    // Ann has used up her three, and this fourth one is run without her and lost. Bob's three were
    // canceled just before, as they were his first that counted.
    EXPECT_TRUE(isRunWithout({"ann"}));
    EXPECT_GT(ratingOf("bob"), before);
    // The one number serves for both players, so this counts on their having had the same rating
    // before the duel.
    EXPECT_LT(ratingOf("ann"), before);
    // After ten minutes what ann has left before no longer counts, and the duel is canceled again.
    Skip(TimeSpan::FromMinutes(10));
    EXPECT_FALSE(isRunWithout({"ann"}));

    for (const char* id : {"cid", "dee"}) {
        AddPlayer(id);
        users.push_back(id);
    }
    // The teams are ann with bob and cid with dee. Without dee it would be one against two, so the
    // match is canceled.
    EXPECT_FALSE(isRunWithout({"dee"})) << "cid would be alone against two";
}

TEST_F(EventCalls, SeasonsLeaveListsAndBadges) {
    for (const auto& [id, trophies] : {std::pair("ann", 700), std::pair("bob", 900)}) {
        Change<User>(id, [&](User& user) {
            user.trophies = trophies;
            // The date marks the trophies as those of the running season.
            user.trophiesUpdateDate = server.clock.Now();
        });
    }
    const int season = server.SeasonNumber();
    const Json running = Ask("ann", "leaderboard/getWorldLeaderboard");
    EXPECT_EQ(running["leaderboard"]["users"].GetElements()[0]["id"].ToText(), "bob");
    EXPECT_EQ(running["prevWinners"], Json::List());
    // The season that runs has no past list until EndRankings has closed it.
    EXPECT_EQ(
        Code("ann", "leaderboard/getPastLeaderboard", Json::Record({{"season", season}})),
        "LEADERBOARD_NOT_FOUND");
    server.store.Commit([&] { EndRankings(server, season); });
    const std::vector<UserBadge> badges = Get<User>("ann").badges;
    ASSERT_EQ(badges.size(), 1u);
    EXPECT_EQ(badges[0].type, BadgeType::SEASON_WINNER);
    // Positions count from 0: bob with 900 trophies has 0, and ann with 700 has 1.
    EXPECT_EQ(badges[0].data["position"].ToInt32(), 1);
}

}
