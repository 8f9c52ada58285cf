// Groups things that are drawn in order into few draw calls.
//
// Things of the same page and blending go together. One may be drawn earlier than its turn when nothing that
// comes before it lies under it: a coarse grid over the picture tells. So a mix of blendings costs a few
// calls where things overlap, not one for each change.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Rect.h"

namespace Brastel {

// What can't change within a draw call.
struct BatchState {
    uint32_t page = 0;  // 0: any
    uint32_t blending = 0;
    uint32_t program = 0;  // how much of it is needed (Shaders.h); a higher one draws the same
    bool operator==(const BatchState&) const = default;
};

// From so many pixels of a texture for each pixel on the screen on, it takes program 2.
inline constexpr float SMALL_PICTURE = 1.4f;

struct Batch {
    BatchState state;
    uint32_t firstIndex = 0, indexCount = 0;
};

class BatchPlan {
public:
    // Boxes lie mostly inside `area`.
    void Begin(Rect area);
    void Add(BatchState state, Vector2 min, Vector2 max, uint32_t firstIndex, uint32_t indexCount);
    // Writes the indices in the order of the batches.
    void Finish(std::span<const uint32_t> source, std::vector<uint32_t>& indices);

    std::span<const Batch> Batches() const { return batches; }
    bool HasOneState() const { return batches.size() < 2; }

private:
    // With so many batches things share a slower program rather than make more.
    static constexpr size_t MANY = 16;
    static constexpr int COLUMNS = 128, ROWS = 72;
    struct Item {
        Vector2 min, max;
        uint32_t firstIndex, indexCount, batch;
    };
    struct Cells {
        int left, right, bottom, top;
    };

    Cells CellsUnder(const Item& item) const;
    void Mark(const Item& item);

    Rect area;
    std::vector<Item> items;
    std::vector<Batch> batches;
    std::vector<uint32_t>
        cells;  // for each, the last batch that draws there + 1; empty while there is one state
};

}
