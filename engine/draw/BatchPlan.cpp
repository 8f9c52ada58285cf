/*
 * Assigns each item to a batch as it is added, then writes the indices batch by batch. While one
 * batch is enough no grid is kept; with the second, each cell remembers the last batch drawn
 * there, and an item may join any fitting batch from that one on. Begin, the Adds and Finish must
 * follow each other in this order.
 */
#include "engine/draw/BatchPlan.h"

#include <algorithm>

namespace Brastel {

void BatchPlan::Begin(Rect newArea) {
    area = newArea;
    items.clear();
    batches.clear();
    cells.clear();
}

BatchPlan::Cells BatchPlan::CellsUnder(const Item& item) const {
    // Clamped, so what lies outside the area counts for the cells at its edge. From 0 over a
    // length of 1280 with 128 columns, 25 falls into cell 2.
    auto cell = [](float place, float from, float length, int count) {
        return int(std::clamp((place - from) / length * float(count), 0.0f, float(count - 1)));
    };
    return {
        cell(item.min.x, area.x, area.width, COLUMNS), cell(item.max.x, area.x, area.width, COLUMNS),
        cell(item.min.y, area.y, area.height, ROWS), cell(item.max.y, area.y, area.height, ROWS)};
}

void BatchPlan::Mark(const Item& item) {
    Cells under = CellsUnder(item);
    // Overwriting never lowers a mark, because Add picks no batch before the highest one marked
    // under the item.
    for (int row = under.bottom; row <= under.top; ++row) {
        std::fill_n(cells.begin() + row * COLUMNS + under.left, under.right - under.left + 1, item.batch + 1);
    }
}

void BatchPlan::Add(BatchState state, Vector2 min, Vector2 max, uint32_t firstIndex, uint32_t indexCount) {
    if (indexCount == 0) return;
    // Changes the batch when it says yes: a batch without a page takes the item's, and the higher
    // program wins. Programs may differ only once there are MANY batches.
    auto fits = [&](Batch& batch) {
        BatchState& has = batch.state;
        if (has.blending != state.blending) return false;
        if (has.program != state.program && batches.size() < MANY) return false;
        if (has.page != state.page && has.page != 0 && state.page != 0) return false;
        has.page = std::max(has.page, state.page);
        has.program = std::max(has.program, state.program);
        return true;
    };
    Item item{min, max, firstIndex, indexCount, 0};
    if (batches.empty()) {
        batches.push_back({state});
    } else if (!cells.empty() || !fits(batches[0])) {
        // Until now all items went into batch 0, so the grid can be made up for from them.
        if (cells.empty()) {
            cells.assign(COLUMNS * ROWS, 0);
            for (const Item& earlier : items) Mark(earlier);
        }
        // Not before the last batch that draws under it.
        uint32_t lowest = 1;
        // Marks are batch + 1, and 0 means nothing is drawn there. Marks 2 and 3 under the item
        // make the search start at batches[2].
        Cells under = CellsUnder(item);
        for (int row = under.bottom; row <= under.top && lowest < batches.size(); ++row) {
            for (int column = under.left; column <= under.right; ++column) {
                lowest = std::max(lowest, cells[size_t(row * COLUMNS + column)]);
            }
        }
        // The last batch under the item may itself take it, since the item is drawn behind that
        // batch's earlier ones.
        auto found = std::find_if(batches.begin() + lowest - 1, batches.end(), fits);
        item.batch = uint32_t(found - batches.begin());
        if (found == batches.end()) batches.push_back({state});
        Mark(item);
    }
    batches[item.batch].indexCount += indexCount;
    items.push_back(item);
}

void BatchPlan::Finish(std::span<const uint32_t> source, std::vector<uint32_t>& indices) {
    uint32_t total = 0;
    for (Batch& batch : batches) {
        batch.firstIndex = total;
        total += batch.indexCount;
        // Starts again as the fill position of the batch and is back at its full count after the
        // copying.
        batch.indexCount = 0;
    }
    indices.resize(total);
    // Going through the items as they were added keeps their order within each batch.
    for (const Item& item : items) {
        Batch& batch = batches[item.batch];
        std::copy_n(
            source.begin() + item.firstIndex, item.indexCount,
            indices.begin() + batch.firstIndex + batch.indexCount);
        batch.indexCount += item.indexCount;
    }
}

}
