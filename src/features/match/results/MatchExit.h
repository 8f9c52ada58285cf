// The way out of a match that goes on, for pages that cover the display of its game: as there, Home, and a
// sign while the line to the server is cut.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class MatchExit final : public Component {
public:
    void OnClickHome();  // asks first, as over the game

    void OnEnable() override { Update(); }
    void Update() override;

private:
    DESCRIBED_PRIVATELY(MatchExit)

    Ref<Object> homeButton, lostConnectionGo;
};
DESCRIBE(MatchExit, homeButton, lostConnectionGo, OnClickHome)

}
