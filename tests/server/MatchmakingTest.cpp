// Who races with whom.
#include <gtest/gtest.h>

#include "src/server/matchmaking/Matchmaking.h"

namespace Brastel {

namespace {

const DateTime NOW = DateTime::Of(2030, 5, 1);

// Every member bears the party's name, so Plan can name a party by its first member. The size must
// be at least 1, because Plan takes the front one.
Party MakeParty(const std::string& name, size_t size, double secondsAgo, int rating = 1000) {
    Party party{.joinedDate = NOW - TimeSpan::FromSeconds(secondsAgo), .rating = rating};
    for (size_t n = 0; n < size; ++n) party.members.emplace_back().id = name;
    return party;
}

// "a+b c": the parties of each race.
std::string Plan(QueueType queue, const std::vector<Party>& parties) {
    const size_t playerCount = queue == QueueType::HALLOWEEN         ? 3
                               : queue == QueueType::COMPETITIVE_1V1 ? 2
                                                                     : 4;
    std::string text;
    for (const std::vector<Party>& race : PlanRaces(queue, playerCount, parties, NOW)) {
        if (!text.empty()) text += ' ';
        // The first party is told by its address, not by its name, so two parties of one name
        // would still get a "+" between them.
        for (const Party& party : race)
            text += (&party == &race.front() ? "" : "+") + party.members.front().id;
    }
    return text;
}

}

TEST(Matchmaking, RacesAreFullOrPatienceEnds) {
    using enum QueueType;
    const Party a = MakeParty("a", 1, 2), b = MakeParty("b", 1, 2), c = MakeParty("c", 1, 2),
                d = MakeParty("d", 1, 2);
    EXPECT_EQ(Plan(MAIN, {a, b, c}), "");
    EXPECT_EQ(Plan(MAIN, {a, b, c, d}), "a+b+c+d");
    EXPECT_EQ(Plan(MAIN, {MakeParty("old", 1, 7), b}), "old+b") << "recorded runs fill up";
    // Three and two would be five in a race for four, so d fills it, and two goes on waiting
    // though it joined when d did.
    EXPECT_EQ(Plan(MAIN, {MakeParty("three", 3, 3), MakeParty("two", 2, 2), d}), "three+d");
    EXPECT_EQ(Plan(HALLOWEEN, {a, b}), "");
    EXPECT_EQ(Plan(HALLOWEEN, {MakeParty("old", 2, 16)}), "old");
    EXPECT_EQ(Plan(COMPETITIVE_2V2, {MakeParty("one", 2, 9999)}), "") << "teams wait for a team";
    EXPECT_EQ(Plan(COMPETITIVE_2V2, {MakeParty("one", 2, 1), MakeParty("two", 2, 1)}), "one+two");
}

TEST(Matchmaking, DuelsAreAgainstTheNearestRating) {
    // Old has waited longest and gets near, 50 points away, not weak at 300 or strong at 800. The
    // two left over race each other although 1100 points lie between them.
    EXPECT_EQ(
        Plan(
            QueueType::COMPETITIVE_1V1, {MakeParty("old", 1, 9, 1000), MakeParty("strong", 1, 5, 1800),
                                         MakeParty("near", 1, 2, 1050), MakeParty("weak", 1, 1, 700)}),
        "old+near strong+weak");
}

}
