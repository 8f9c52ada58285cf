// A recorded run that is shown beside the own one. All calls throw what is wrong with its replay.
#pragma once

#include "src/client/render/ReplayGhost.h"
#include "src/shared/replay/BaseGameStates.h"

namespace Brastel {

class PracticeGhost final : public ReplayGhost {
public:
    PracticeGhost(
        std::shared_ptr<RunData> runData, GameRenderer& gameRenderer,
        const std::shared_ptr<const ObjectTileData>& tileData);

    void Rewind(const BaseGameStates& bases);
    void Step(const BaseGameStates& bases);  // at its finish it stays
};

}
