// A tab that orders a list. A tap on the one that is on turns the order round; the arrow tells which way it
// goes.
//
//     <SortTab id="byDate" text="date" onClick="OnClickSortDate"/>
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"

namespace Brastel {

class SortTab final : public Component {
public:
    void Show(bool isOn, bool isDescending);

private:
    DESCRIBED_PRIVATELY(SortTab)

    Ref<Label> label;
    Ref<Object> arrow;
};
DESCRIBE(SortTab, label, arrow)

}
