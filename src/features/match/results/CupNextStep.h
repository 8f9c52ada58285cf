// What comes after a part of a cup: the next round, for which one waits, or the choice to watch it. Whoever
// doesn't play may leave at any time.
//
// It follows the record: who has asked to watch can ask again until the server has heard it.
#pragma once

#include "engine/widgets/Label.h"

namespace Brastel {

struct Cup;

class CupNextStep final : public Component {
public:
    static bool IsOver(const Cup& cup);  // no round comes in any division

    void OnClickSpectate();
    void OnClickMenu();

    void OnEnable() override { Update(); }
    void Update() override;

private:
    DESCRIBED_PRIVATELY(CupNextStep)

    Ref<Label> nextRoundLabel;
    Ref<Object> nextRoundGo, spectateButton, menuButton;
};
DESCRIBE(CupNextStep, nextRoundLabel, nextRoundGo, spectateButton, menuButton, OnClickSpectate, OnClickMenu)

}
