// Plays the long runs of the tests in a program that has neither window nor graphics, fonts or sound, and
// prints how they end.
#include <cstdio>

#include "src/shared/game/LoadGame.h"
#include "tests/shared/game/Runs.h"

int main() {
    using namespace Brastel;
    Content::SkipsUnknownParts = true;
    for (auto makeLevel : {Runs::MakeTileLevel, Runs::MakeObjectLevel}) {
        Runtime runtime;
        Game& game = LoadGame(runtime, makeLevel());
        FindCharacter(game);
        Runs::Start(game);
        for (int n = 0; n < Runs::STEPS; ++n) Runs::Step(game);
        std::printf("%llu\n", static_cast<unsigned long long>(Runs::HashOf(game)));
    }
}
