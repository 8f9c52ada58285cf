// A runner at one moment, as races send it from player to player, and as bots' runs are stored.
//
// Streams hold snapshots back to back, one for every third step. The stream of a bot's run begins with a head
// that names its version; in a race both sides have the current one.
//
// Whoever watches a runner needs more for the level around them. That comes as frames of their own, which
// other versions pass over, and only to those who watch: the details of the snapshots in the frame before.
#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "src/shared/game/GameInputState.h"
#include "src/shared/game/GameState.h"
#include "src/shared/game/entities/CharacterState.h"
#include "src/shared/replay/GameStateReader.h"
#include "src/shared/replay/GameStateWriter.h"

namespace Brastel {

struct OnlineSnapshot {
    static constexpr std::string_view CHARACTER_REPLAY_MAGIC_NUMBER = "VEK#";
    static constexpr size_t HEAD_SIZE = CHARACTER_REPLAY_MAGIC_NUMBER.size() + 4;
    // What is left of a stream that ends with a full word.
    static constexpr size_t PADDING = 4;

    double time = 0;  // seconds on the sender's clock
    GameLogicState gameLogicState{};
    CharacterEntityState characterEntityState;

    static void WriteHead(GameStateWriter& writer);
    static int32_t ReadHead(GameStateReader& reader);  // the version, which may be of any time

    // The base is the character's state at the start of the level, which both sides have.
    void Write(GameStateWriter& writer, const CharacterEntityState& baseCharacterEntityState) const;
    void Read(GameStateReader& reader, const CharacterEntityState& baseCharacterEntityState, int32_t version);

    struct Details {
        double time = 0;  // that of the snapshot
        GameInputState input;
        Vector2 gravity;
        int64_t randomSeed = 0;  // of the run
    };
    std::optional<Details> details;  // once they have come

    static void WriteDetails(GameStateWriter& writer, std::span<const Details> details);
    static std::vector<Details> ReadDetails(GameStateReader& reader);
};

}
