// What comes after a part of a cup: the next round, for which one waits, or the choice to watch it or to
// leave.
#pragma once

#include "engine/widgets/Label.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

class CupNextStep final : public Component {
public:
    // `isPlaying`: the next round comes by itself.
    void Show(std::shared_ptr<const Cup> cup, bool isPlaying, bool canSpectate);

    void OnClickSpectate();
    void OnClickMenu();

    void Update() override;

private:
    DESCRIBED_PRIVATELY(CupNextStep)
    void UpdateNextRound();

    Ref<Label> nextRoundLabel;
    Ref<Object> nextRoundGo, buttonsGo, spectateButton;
    std::shared_ptr<const Cup> cup;
};
DESCRIBE(CupNextStep, nextRoundLabel, nextRoundGo, buttonsGo, spectateButton, OnClickSpectate, OnClickMenu)

}
