/*
 * Cuts a centred square out of each picture as it comes, so that only the squares are held until
 * Save lays them out on one sheet and empties the list.
 */
#include "tools/look/Strip.h"

#include <algorithm>

#include "engine/files/Files.h"

namespace Brastel {

namespace {

constexpr int COLUMNS = 6, GAP = 4;

void Copy(const Picture& from, int fromX, int fromY, Picture& to, int toX, int toY, int side) {
    for (int y = 0; y < side; ++y) {
        const uint8_t* row = from.pixels.data() + size_t((fromY + y) * from.width + fromX) * 4;
        std::copy_n(row, side * 4, to.pixels.data() + size_t((toY + y) * to.width + toX) * 4);
    }
}

}

void Strip::Add(const Picture& moment) {
    // At 1280x720 the square is 360 wide and starts at 460,180.
    const int side = moment.height / 2;
    Picture middle{side, side, Bytes(size_t(side * side) * 4)};
    Copy(moment, (moment.width - side) / 2, (moment.height - side) / 2, middle, 0, 0, side);
    moments.push_back(std::move(middle));
}

void Strip::Save(const std::string& file) {
    if (moments.empty()) return;
    // The first square sets the size for the rest, so the moments of one strip need the same
    // height.
    const int side = moments.front().width, count = int(moments.size());
    Picture all;
    all.width = std::min(count, COLUMNS) * (side + GAP) - GAP;
    // Rows are rounded up: 8 moments make (8 + 5) / 6 = 2, which is 724 high with squares of 360.
    all.height = (count + COLUMNS - 1) / COLUMNS * (side + GAP) - GAP;
    all.pixels.assign(size_t(all.width * all.height) * 4, 255);
    for (int n = 0; n < count; ++n) {
        Copy(moments[size_t(n)], 0, 0, all, n % COLUMNS * (side + GAP), n / COLUMNS * (side + GAP), side);
    }
    Files::Write(file, EncodePng(all));
    moments.clear();
}

}
