/*
 * Turns a position counted from 0 into the text and styles of a tile.
 */
#include "src/client/ui/images/PlaceTile.h"

#include <array>

#include "src/shared/core/Find.h"

namespace Brastel {

REGISTER_COMPONENT(PlaceTile)

void PlaceTile::Initialize(int32_t position) {
    static constexpr std::array MEDALS = {"first place", "second place", "third place"};
    // Position 1 gives "second place" with "2."; position 3 gives the plain "place" with "4.".
    const bool isMedal = position >= 0 && position < int32_t(MEDALS.size());
    Get<StyledBox>()->SetStyle(position < 0 ? "no place" : isMedal ? MEDALS[size_t(position)] : "place");
    label->SetStyle(position < 0 || isMedal ? "dark number" : "number");
    label->SetText(position < 0 ? "--" : std::to_string(position + 1) + ".");
}

void PlaceTile::InitializeOwn(int32_t position, int32_t listed) {
    Get<StyledBox>()->SetStyle("own place");
    label->SetStyle("number");
    // Comes before the test of the sign; any other position below 0 shows the count, "100+" for
    // 100 listed.
    if (position == POSITION_NOT_READY) return label->SetText("--");
    label->SetText(position >= 0 ? std::to_string(position + 1) + "." : std::to_string(listed) + "+");
}

}
