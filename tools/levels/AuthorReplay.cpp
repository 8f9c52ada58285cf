/*
 * Plays the author's inputs through the game once and records that one run in two forms. After
 * each step the same time goes to Replay, which takes every frame, and to RunRecorder, which takes
 * every third. Both write against a state saved after a first reset; the game is then reset again,
 * seeded and started before recording begins.
 */
#include "tools/levels/AuthorReplay.h"

#include "src/shared/game/LoadGame.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

namespace {

// Takes a snapshot of the character at every third step.
class RunRecorder {
public:
    // The character must be freshly reset here, as its state becomes the base that each later
    // snapshot is written against. The head has to come first in the stream.
    explicit RunRecorder(CharacterEntity& character) : character(character) {
        character.SaveState(base);
        OnlineSnapshot::WriteHead(writer);
    }
    void AddStep(double time, GameLogicState logicState) {
        // Counts before it decides, so steps 0, 3, 6 and so on are kept, beginning with the first.
        if (steps++ % 3 != 0) return;
        snapshot.time = time;
        snapshot.gameLogicState = logicState;
        character.SaveState(snapshot.characterEntityState);
        snapshot.Write(writer, base);
    }
    // Cuts the buffer to the length written and gives it away, so it can be called only once,
    // after the last step.
    Bytes End() {
        writer.Flush();
        buffer.resize(writer.GetLength());
        return std::move(buffer);
    }

private:
    CharacterEntity& character;
    CharacterEntityState base;
    OnlineSnapshot snapshot;
    Bytes buffer = Bytes(1 << 20);  // has room for minutes
    // Declared after the buffer because members are initialised in that order, and the writer is
    // made from it.
    GameStateWriter writer{buffer};
    int steps = 0;
};

}

AuthorRun RecordAuthorRun(const std::shared_ptr<LevelData>& level, const Inputs& run) {
    Runtime runtime;
    Game& game = LoadGame(runtime, level);
    game.ResetState(true);
    CharacterEntity& character = FindCharacter(game);
    RunRecorder recorder(character);
    GameState base;
    game.SaveState(base, Replay::VERSION);

    game.ResetState(true);
    game.SetRandomSeed(1);
    game.ProcessLevelStartScriptActivations();
    Replay replay(game);
    replay.StartRecord(Replay::VERSION);
    double time = 0;
    // The frame at time zero, before any step was played.
    replay.RecordFrame(time, base);
    auto step = [&](bool held) {
        time += double(PlayStep(game, held));
        replay.RecordFrame(time, base);
        recorder.AddStep(time, game.logicState);
    };
    // Inputs left over once the game is ending are ignored.
    for (bool held : run) {
        if (game.logicState < GameLogicState::ENDING) step(held);
    }
    // Has to come before the wait for ENDED, which might go on without end for a run that never
    // reaches the goal.
    if (game.logicState < GameLogicState::ENDING) {
        throw InvalidDataError("The run of " + level->id + " doesn't finish the level");
    }
    while (game.logicState < GameLogicState::ENDED) step(false);
    AuthorRun result{replay.EndRecord(), recorder.End(), game.GetTimeMillis(), character.lapTimes};
    if (result.lapTimes.empty()) result.lapTimes = {result.time};  // a single lap isn't counted
    return result;
}

}
