// What comes after a part of a cup: the next round, for which one waits, or the choice to watch it or to
// leave.
#pragma once

#include "engine/widgets/Label.h"

namespace Brastel {

class CupNextStep final : public Component {
public:
    // `isPlaying`: the next round comes by itself.
    void Show(bool isPlaying, bool canSpectate);

    void OnClickSpectate();
    void OnClickMenu();

    void Update() override;

private:
    DESCRIBED_PRIVATELY(CupNextStep)
    void UpdateNextRound();

    Ref<Label> nextRoundLabel;
    Ref<Object> nextRoundGo, buttonsGo, spectateButton;
};
DESCRIBE(CupNextStep, nextRoundLabel, nextRoundGo, buttonsGo, spectateButton, OnClickSpectate, OnClickMenu)

}
