// A place in a list of results: "1." on gold, "--" for none.
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"

namespace Brastel {

class PlaceTile final : public Component {
public:
    void Initialize(int32_t position);  // 0 is the first place; below 0: none
    // The player's own place in a list that tells so many: "100+" is somewhere below, "--" not known yet.
    void InitializeOwn(int32_t position, int32_t listed);

private:
    DESCRIBED_PRIVATELY(PlaceTile)

    Ref<Label> label;
};
DESCRIBE(PlaceTile, label)

}
