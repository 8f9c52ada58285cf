// Whom one watches, and the ways to the next one; in a cup also to other divisions.
#pragma once

#include "engine/widgets/Label.h"

namespace Brastel {

class FreeCameraZone;

class SpectateBar final : public Component {
public:
    void Update();  // hidden while the player doesn't watch

    void OnClickPrevPlayer();
    void OnClickNextPlayer();
    void OnClickPrevDivision();
    void OnClickNextDivision();

private:
    DESCRIBED_PRIVATELY(SpectateBar)

    Ref<FreeCameraZone> freeCamera;
    Ref<Object> spectateDivisionGo;
    Ref<Label> spectateDisplayNameLabel, spectateDivisionLabel;
};
DESCRIBE(
    SpectateBar, freeCamera, spectateDivisionGo, spectateDisplayNameLabel, spectateDivisionLabel,
    OnClickPrevPlayer, OnClickNextPlayer, OnClickPrevDivision, OnClickNextDivision)

}
