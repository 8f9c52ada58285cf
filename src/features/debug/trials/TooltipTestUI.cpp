/*
 * Opens tooltips with a list of test buttons, at the clicked point or on a given element. The
 * click handlers change the side and the options, and the next tooltip opened is given their
 * current values.
 */
#include "src/features/debug/trials/TooltipTestUI.h"

#include "engine/base/Log.h"

namespace Brastel {

REGISTER_COMPONENT(TooltipTestUI)

void TooltipTestUI::OnStart() {
    for (int n = 0; n < 3; ++n) OnClickAddButton();
    UpdateUI();
}

void TooltipTestUI::UpdateUI() { tooltipSideLabel->SetText(EnumName(tooltipSide)); }

void TooltipTestUI::OnPointerClick(PointerEvent& event) {
    TooltipController::Instance().Open(event.position, tooltipSide, options);
}

void TooltipTestUI::OnClickTooltipOnTransform(Ref<Object> element) {
    TooltipController::Instance().Open(*element, tooltipSide, fromCenter, options);
}

void TooltipTestUI::OnClickChangeTooltipSide() {
    // The remainder leads from the last side back to the first.
    tooltipSide = TooltipSide((size_t(tooltipSide) + 1) % ENUM_ENTRIES<TooltipSide>.size());
    UpdateUI();
}

void TooltipTestUI::OnClickAddButton() {
    const std::string text = "Button " + std::to_string(options.size() + 1);
    // The callback holds its own copy of the text, since it runs long after this method has
    // returned.
    options.push_back({.text = text, .callback = [text] { Log::Info(text + " pressed"); }});
}

void TooltipTestUI::OnClickRemoveButton() {
    if (options.size() > 1) options.pop_back();
}

}
