// Every built-in level comes with the replay of its author, who reaches the finish in the time of the medal,
// and whose run can be trusted.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "src/shared/level/MedalType.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/ReplayValidator.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

TEST(AuthorReplays, FinishTheirLevels) {
    std::vector<std::string> addresses;
    Catalogues catalogues;
    {
        // What is needed later is kept outside this block, since each level gets a Runtime of its
        // own and this one has to be gone by then.
        Runtime runtime;
        addresses = Content::Current().Addresses<Bytes>();
        catalogues.Read("data/levels", *Content::Current().Get<std::string>("data/levels"));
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
        // The state right after the reset, against which the frames of the replay are read.
        GameState base;
        game.SaveState(base, Replay::VERSION);

        Replay replay(game);
        std::string name = address;
        // Only the folder differs, so ".../LevelData/x-1" has its replay at ".../Replays/x-1".
        name.replace(at, folder.size(), "/Replays/");
        auto file = Content::Current().Get<Bytes>(name);
        ASSERT_TRUE(file);
        replay.Open(name, file);
        ReplaySnapshot snapshot;
        while (!replay.IsEnded()) replay.ReadFrame(snapshot, base);
        // The state examined below comes from this read, made once the replay has ended, and not
        // from the loop.
        replay.ReadFrame(snapshot, base);
        EXPECT_EQ(snapshot.gameState.logicState, GameLogicState::ENDED);
        game.LoadState(snapshot.gameState, replay.Version);
        EXPECT_EQ(game.GetEntityWithType<CharacterEntity>()->logicState, CharacterLogicState::WON);
        // What stands between the folder and the last hyphen: "/LevelData/my-level-2" gives
        // "my-level", so an id may have hyphens itself.
        const std::string id = address.substr(at + folder.size(), address.rfind('-') - at - folder.size());
        if (address.find("/ranked/") != std::string::npos) continue;  // the servers have their records
        const StockLevel* entry = catalogues.levels.Find(id);
        ASSERT_TRUE(entry);
        EXPECT_EQ(game.GetTimeMillis(), entry->authorTime);
        EXPECT_EQ(entry->ravuLevel, level->ravuLevel);
        for (const auto& [name, script] : level->scripts) {
            EXPECT_EQ(script->creationDate, UNIX_EPOCH);  // not the time of the build
        }
        // Reaching a medal's time exactly is enough to earn it.
        EXPECT_EQ(level->GetMedalType(entry->authorTime), MedalType::AUTHOR);
        EXPECT_EQ(level->GetMedalType(entry->silverMedalTime), MedalType::SILVER);

        // The replay is judged again from the file alone, apart from the game that played it
        // above.
        const auto result = ReplayValidator::Validate(level, name, file, entry->authorTime);
        EXPECT_TRUE(result.Confirms(entry->authorTime)) << ToJson(result).ToString();
    }
    // If the folder were renamed, each address would be skipped and the test would pass without
    // having looked at a level.
    EXPECT_GT(levels, 0);
}

}
