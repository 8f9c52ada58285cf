// What is played in a lobby: the mode, how long it takes, and the level.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/session/levels/LevelView.h"

namespace Brastel {

struct GameParams;

class GameParamsView final : public Component {
public:
    void Initialize(const GameParams* params);  // null: nothing is known yet

private:
    DESCRIBED_PRIVATELY(GameParamsView)

    Ref<Label> modeLabel, roundCountLabel, durationLabel;
    Ref<Object> roundsGo, durationGo;
    Ref<LevelView> levelView;
};
DESCRIBE(GameParamsView, modeLabel, roundCountLabel, durationLabel, roundsGo, durationGo, levelView)

}
