// Targets stand in a table of slots; a Ref is a slot number with the slot's count of uses. Blocks of the
// table never move, and a slot is used again only under a new count.
#include "engine/object/Ref.h"

#include <array>
#include <memory>
#include <vector>

namespace Brastel {

namespace {

struct Slot {
    Tracked* target = nullptr;
    uint32_t generation = 1;
};

constexpr uint32_t BLOCK_BITS = 12, BLOCK_SIZE = 1u << BLOCK_BITS;

struct Table {
    std::vector<std::unique_ptr<std::array<Slot, BLOCK_SIZE>>> blocks;
    std::vector<uint32_t> free;

    Slot& At(uint32_t index) { return (*blocks[index >> BLOCK_BITS])[index & (BLOCK_SIZE - 1)]; }
};

// Never destroyed: objects with static lifetime may still ask for it on the way out.
Table& GetTable() {
    static Table& table = *new Table;
    return table;
}

}

Tracked::Tracked() {
    Table& table = GetTable();
    if (table.free.empty()) {
        uint32_t first = static_cast<uint32_t>(table.blocks.size()) << BLOCK_BITS;
        table.blocks.push_back(std::make_unique<std::array<Slot, BLOCK_SIZE>>());
        table.free.reserve(table.free.size() + BLOCK_SIZE);
        for (uint32_t n = BLOCK_SIZE; n-- > 0;) table.free.push_back(first + n);
    }
    slot = table.free.back();
    table.free.pop_back();
    table.At(slot).target = this;
    generation = table.At(slot).generation;
}

Tracked::~Tracked() {
    Forget();
    GetTable().free.push_back(slot);
}

bool Tracked::IsAlive() const { return GetTable().At(slot).generation == generation; }

void Tracked::Forget() {
    Slot& entry = GetTable().At(slot);
    if (entry.generation != generation) return;
    entry.target = nullptr;
    if (++entry.generation == 0) entry.generation = 1;
}

RefBase::RefBase(const Tracked* target) {
    if (!target) return;
    slot = target->slot;
    generation = target->generation;
}

Tracked* RefBase::Target() const {
    if (generation == 0) return nullptr;
    const Slot& entry = GetTable().At(slot);
    return entry.generation == generation ? entry.target : nullptr;
}

}
