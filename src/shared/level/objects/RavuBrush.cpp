/*
 * Makes brushes that are ready to draw with and picks one of a brush's parts by weight. NewBrush
 * adds one default part, since a bare RavuBrush has none to pick.
 */
#include "src/shared/level/objects/RavuBrush.h"

#include "engine/base/Random.h"

namespace Brastel {

static constexpr int32_t DEFAULT_PREFAB_ID = 113491821;  // a square

std::shared_ptr<RavuBrushPart> RavuBrushPart::NewBrushPart() {
    auto part = std::make_shared<RavuBrushPart>();
    part->prefabId = DEFAULT_PREFAB_ID;
    part->weight = 1;
    return part;
}

RavuBrush::RavuBrush() : id(Random::Int(INT32_MIN, INT32_MAX)) {}

std::shared_ptr<RavuBrush> RavuBrush::NewBrush() {
    auto brush = std::make_shared<RavuBrush>();
    brush->spreadX = brush->spreadY = 1;
    brush->frequency = 1;
    brush->parts.push_back(RavuBrushPart::NewBrushPart());
    return brush;
}

float RavuBrush::GetTotalWeight() const {
    float total = 0;
    for (const auto& part : parts) total += part->weight;
    return total;
}

std::shared_ptr<RavuBrushPart> RavuBrush::GetRandomPart() const {
    if (parts.empty()) return nullptr;
    float chance = Random::Float(0, GetTotalWeight());
    for (const auto& part : parts) {
        // Weights 1 and 3, chance 2.5: the first part is passed, 1.5 remains, the second is taken.
        if (chance < part->weight) return part;
        chance -= part->weight;
    }
    // Reached when no weight exceeded the chance, as when all are 0.
    return parts.front();
}

}
