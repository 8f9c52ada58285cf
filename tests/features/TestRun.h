// What both editors owe to authors: a test run goes as it will for those who load the level from its file.
#pragma once

#include "src/client/session/Screens.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

// Goes to the game and back, twice: the second time nothing was edited in between.
inline void ExpectTestRunOfTheFile(LevelEditorScreen& editor, int steps = 400) {
    Runtime& runtime = Runtime::Current();
    const auto level = editor.LevelData;
    for (int n = 0; n < 2; ++n) {
        editor.PlayLevel();
        if (!GameScreen::Instance().IsOpen()) return;  // it has no start
        const uint64_t tried = Runs::Play(*GameScreen::Instance().game, steps);
        std::exception_ptr error;
        Scene& scene = runtime.AddScene("published");
        Game& published = Runs::LoadInto(scene, LevelDataSerializer::LoadLocalLevelData(level->id, error));
        EXPECT_EQ(Runs::Play(published, steps), tried) << (n == 0 ? "edited" : "as it was");
        runtime.RemoveScene(scene);
        level->ravuLevel ? Screens::Instance().OpenRavuEditor(editor.LocalLevel, level)
                         : Screens::Instance().OpenEditor(editor.LocalLevel, level);
    }
}

}
