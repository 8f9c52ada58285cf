#include "tools/levels/AuthorReplay.h"

#include "src/shared/game/LoadGame.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

Bytes RecordAuthorReplay(const std::shared_ptr<LevelData>& level, const Inputs& run) {
    Runtime runtime;
    Game& game = LoadGame(runtime, level);
    game.ResetState(true);
    FindCharacter(game);
    GameState base;
    game.SaveState(base, Replay::VERSION);

    game.ResetState(true);
    game.SetRandomSeed(1);
    game.ProcessLevelStartScriptActivations();
    Replay replay(game);
    replay.StartRecord(Replay::VERSION);
    double time = 0;
    replay.RecordFrame(time, base);
    auto step = [&](bool held) {
        game.inputState.jump = held && game.inputEnabled;
        game.Step(Game::FIXED_STEP, false);
        replay.RecordFrame(time += double(Game::FIXED_STEP), base);
        runtime.RunFrame(Game::FIXED_STEP);  // scripts go on
    };
    for (bool held : run) {
        if (game.logicState < GameLogicState::ENDING) step(held);
    }
    if (game.logicState < GameLogicState::ENDING) {
        throw InvalidDataError("The run of " + level->id + " doesn't finish the level");
    }
    while (game.logicState < GameLogicState::ENDED) step(false);
    return replay.EndRecord();
}

}
