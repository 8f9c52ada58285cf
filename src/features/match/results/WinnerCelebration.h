// Lets the winner of a race jump for joy before the camera. The jump belongs to no game: nothing simulates
// it.
#pragma once

#include "src/client/render/character/CharacterEntityView.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

class WinnerCelebration final : public Component {
public:
    Routine Celebrate(Player winner);
    void Stop();  // the camera sees the game again

private:
    static constexpr float ORTHOGRAPHIC_SIZE = 5;
    static constexpr float SHIFT =
        0.5f;  // the rows stand on the right: how far from the middle it is, in half widths
    static constexpr double DELAY = 1.5;  // seconds until it jumps
    static constexpr float JUMP_DURATION = 0.8f;

    void Appear(const Player& winner);

    Ref<CharacterEntity> character;
    Ref<CharacterEntityView> view;
};
DESCRIBE(WinnerCelebration)

}
