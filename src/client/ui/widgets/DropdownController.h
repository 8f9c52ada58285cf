// Greys out options of the dropdown on the same object: they are seen but can't be chosen.
#pragma once

#include <vector>

#include "engine/widgets/Widget.h"

namespace Brastel {

class DropdownController final : public Widget {
public:
    std::vector<int> indexesToDisable;

    void OnPointerClick(PointerEvent& event) override;
};
DESCRIBE(DropdownController, indexesToDisable)

}
