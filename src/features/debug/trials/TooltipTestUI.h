// Context menus at a tapped point and beside an element: `brastel -trial tooltip`.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/popups/TooltipController.h"

namespace Brastel {

// Keeps the settings with which the next tooltip is opened. OnStart fills the options with three
// buttons, and removing stops at one, so a tooltip opened after that has something to show.
class TooltipTestUI final : public Widget {
public:
    void OnClickChangeTooltipSide();
    void OnChangeFromCenter(bool on) { fromCenter = on; }
    void OnClickAddButton();
    void OnClickRemoveButton();
    void OnClickTooltipOnTransform(Ref<Object> element);

    void OnStart() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    DESCRIBED_PRIVATELY(TooltipTestUI)
    void UpdateUI();

    Ref<Label> tooltipSideLabel;
    std::vector<TooltipOption> options;  // never empty
    TooltipSide tooltipSide{};
    // Goes along only when a tooltip is opened on an element; one at a clicked point doesn't use
    // it.
    bool fromCenter = false;
};
DESCRIBE(
    TooltipTestUI, tooltipSideLabel, OnClickChangeTooltipSide, OnChangeFromCenter, OnClickAddButton,
    OnClickRemoveButton, OnClickTooltipOnTransform)

}
