// A place in a list of results: "1." on gold, "--" for none.
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"

namespace Brastel {

class PlaceTile final : public Component {
public:
    void Initialize(int32_t position);  // 0 is the first place; below 0: none

private:
    DESCRIBED_PRIVATELY(PlaceTile)

    Ref<Label> label;
};
DESCRIBE(PlaceTile, label)

}
