/*
 * Styles a sort tab as on or off, and turns its arrow by the order's direction.
 */
#include "src/client/ui/lists/SortTab.h"

namespace Brastel {

REGISTER_COMPONENT(SortTab)

void SortTab::Show(bool isOn, bool isDescending) {
    Get<StyledBox>()->SetStyle(isOn ? "tab on" : "tab");
    label->SetStyle(isOn ? "tab on" : "tab");
    arrow->SetActive(isOn);
    arrow->SetLocalAngle(isDescending ? -90 : 90);
}

}
