// The same run everywhere: on every build, beside other games, again in the same game, and across a snapshot.
#include <gtest/gtest.h>

#include <cstdio>

#include "engine/files/Folders.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/replay/Replay.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

// Plays runs with fixed input and compares the hashes of how they end. The parameter chooses the
// level: true for objects, false for tiles. Games live in scenes of the fixture's runtime, so
// several can run side by side. The fixture's Play only steps on from where a game is, while
// Runs::Play starts it anew first. Further tests do the same with the levels in the content and
// with the headless program.
class RunTest : public testing::TestWithParam<bool> {
protected:
    std::shared_ptr<LevelData> MakeLevel() const {
        return GetParam() ? Runs::MakeObjectLevel() : Runs::MakeTileLevel();
    }
    static uint64_t Play(Game& game, int steps) {
        for (int n = 0; n < steps; ++n) Runs::Step(game);
        return Runs::HashOf(game);
    }
    Runtime runtime;
};

TEST_P(RunTest, EndsAsItAlwaysDid) {
    Game& game = Runs::Load(runtime, MakeLevel());
    Runs::Start(game);
    EXPECT_EQ(Play(game, Runs::STEPS), GetParam() ? Runs::OBJECT_RUN_HASH : Runs::TILE_RUN_HASH)
        << "If the rules have changed on purpose, write the new numbers into Runs.h.";
}

TEST_P(RunTest, IsTheSameAgainAndBesideAnotherGame) {
    constexpr int STEPS = 1500;
    std::shared_ptr<LevelData> level = MakeLevel();
    Game& game = Runs::Load(runtime, level);
    Runs::Start(game);
    uint64_t first = Play(game, STEPS);

    Game& other = Runs::Load(runtime, std::make_shared<LevelData>(*level));
    Runs::Start(other);
    // Puts the other game 100 steps ahead, so the two are at different frames when they take turns
    // below, and anything they shared would change the hash.
    Play(other, 100);
    Runs::Start(game);
    for (int n = 0; n < STEPS; ++n) {
        Runs::Step(game);
        Runs::Step(other);
    }
    EXPECT_EQ(Runs::HashOf(game), first);

    // Left and taken up again with the level still built, as when a player starts anew.
    game.ShutdownPartial();
    game.ResetState(false);
    game.InitializePartial();
    // Levels of objects need this after each initialization, as in Runs::LoadInto.
    if (level->ravuLevel) game.SpawnCharacter();
    Runs::Start(game);
    EXPECT_EQ(Play(game, STEPS), first);
}

static uint64_t PlayAcrossSnapshots(Game& game, int steps, int32_t version) {
    Runs::Start(game);
    GameState state;
    for (int n = 0; n < steps; ++n) {
        // At steps 50, 150, 250 and so on the state is saved and loaded straight back, which makes
        // 12 snapshots in 1200 steps. Whatever a snapshot leaves out or rounds shows in the hash.
        if (n % 100 == 50) {
            game.SaveState(state, version);
            game.LoadState(state, version);
            game.SyncronizeTransforms();
        }
        Runs::Step(game);
    }
    return Runs::HashOf(game);
}

TEST_P(RunTest, SnapshotsInBetweenChangeNothing) {
    Game& game = Runs::Load(runtime, MakeLevel());
    const uint64_t expected = Runs::Play(game, 1200);
    for (int32_t version : {12, 15}) {
        EXPECT_EQ(PlayAcrossSnapshots(game, 1200, version), expected) << "version " << version;
    }
}

TEST(BuiltInLevels, RunTheSameWhateverCameBefore) {
    constexpr int STEPS = 600;
    std::vector<std::string> addresses;
    {
        Runtime runtime;
        addresses = Content::Current().Addresses<Bytes>();
    }
    std::erase_if(addresses, [](const std::string& address) {
        return address.find("/LevelData/") == std::string::npos;
    });
    // With an empty list the loop would check nothing and the test would pass.
    EXPECT_FALSE(addresses.empty());
    for (const std::string& address : addresses) {
        SCOPED_TRACE(address);
        Runtime runtime;
        std::exception_ptr error;
        const auto level =
            LevelDataSerializer::LoadStockLevelData(*Content::Current().Get<Bytes>(address), error);
        ASSERT_TRUE(level);
        Game& game = Runs::Load(runtime, level);
        const uint64_t first = Runs::Play(game, STEPS);
        EXPECT_EQ(Runs::Play(game, STEPS), first) << "again";
        EXPECT_EQ(PlayAcrossSnapshots(game, STEPS, Replay::VERSION), first) << "across snapshots";
    }
}

TEST(HeadlessTest, RunsEndAsInTheGame) {
    std::unique_ptr<FILE, int (*)(FILE*)> program(
        popen((Folders::Content() + "/../play-headless").c_str(), "r"), pclose);
    // This type fits %llu on every platform; uint64_t may be unsigned long instead.
    unsigned long long tiles = 0, objects = 0;
    // A program that can't be started prints no numbers, so the count is not 2 and the test ends
    // here.
    ASSERT_EQ(std::fscanf(program.get(), "%llu %llu", &tiles, &objects), 2);
    EXPECT_EQ(tiles, Runs::TILE_RUN_HASH);
    EXPECT_EQ(objects, Runs::OBJECT_RUN_HASH);
}

INSTANTIATE_TEST_SUITE_P(Levels, RunTest, testing::Bool(), [](const auto& info) {
    return info.param ? "OfObjects" : "OfTiles";
});

}
