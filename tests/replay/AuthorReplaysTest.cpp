// Every built-in level comes with the replay of a run that finishes it, and its inputs still do.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "src/level/LevelDataSerializer.h"
#include "src/replay/Replay.h"
#include "tests/game/Runs.h"

namespace Brastel {

TEST(AuthorReplays, FinishTheirLevels) {
    std::vector<std::string> addresses;
    {
        // This runtime is there to list the addresses and is gone before the loop, where each
        // level gets its own.
        Runtime runtime;
        addresses = Content::Current().Addresses<Bytes>();
    }
    const std::string folder = "/LevelData/";
    int levels = 0;
    for (const std::string& address : addresses) {
        const size_t at = address.find(folder);
        if (at == std::string::npos) continue;
        SCOPED_TRACE(address);
        ++levels;
        Runtime runtime;
        std::exception_ptr error;
        auto level = LevelDataSerializer::LoadStockLevelData(*Content::Current().Get<Bytes>(address), error);
        ASSERT_TRUE(level);
        Game& game = Runs::Load(runtime, level);
        game.ResetState(true);
        // The state right after the reset is the base that ReadFrame needs for the frames, so it
        // has to be saved before anything moves.
        GameState base;
        game.SaveState(base, Replay::VERSION);

        Replay replay(game);
        std::string name = address;
        // A replay has the address of its level except for the folder: "/LevelData/" becomes
        // "/Replays/".
        name.replace(at, folder.size(), "/Replays/");
        auto file = Content::Current().Get<Bytes>(name);
        ASSERT_TRUE(file);
        replay.Open(name, file);
        game.SetRandomSeed(replay.RandomSeed);
        game.ProcessLevelStartScriptActivations();
        ReplaySnapshot snapshot;
        // Read ahead of the loop, whose condition needs a time; the inputs of this frame aren't
        // played.
        replay.ReadFrame(snapshot, base);
        while (replay.Position > snapshot.time) {
            replay.ReadFrame(snapshot, base);
            game.inputState = snapshot.inputState;
            if (game.frame > 0) runtime.RunFrame(Game::FIXED_STEP);  // scripts go on
            game.Step(Game::FIXED_STEP, false);
        }
        // Both the game that was played here and the recorded state must have ended.
        EXPECT_EQ(game.logicState, GameLogicState::ENDED);
        EXPECT_EQ(snapshot.gameState.logicState, GameLogicState::ENDED);
    }
    // Without this the test would pass if no address had the folder in it.
    EXPECT_GT(levels, 0);
}

}
