// A brush that scatters objects along a stroke.
#pragma once

#include "engine/data/Describe.h"
#include "src/shared/core/RecordList.h"

namespace Brastel {

DESCRIBED_ENUM(HorizontalAlign, NONE, LEFT, CENTER, RIGHT)
DESCRIBED_ENUM(VerticalAlign, NONE, TOP, MIDDLE, BOTTOM)

struct RavuBrushPart {
    static std::shared_ptr<RavuBrushPart> NewBrushPart();

    int32_t prefabId = 0;               // 0: none
    int32_t userPrefabId = 0;           // used when there is no prefabId
    float weight = 0;                   // its share of the chance
    float scale = 0;                    // sizes vary from 1 - scale to 1 + scale
    float rotation = 0;                 // angles vary from -180 to 180 degrees times this
    bool flipX = false, flipY = false;  // mirrors every other one
};

struct RavuBrush {
    RavuBrush();  // with a random id
    static std::shared_ptr<RavuBrush> NewBrush();

    float GetTotalWeight() const;
    // By weight. Null for a brush without parts, which a stranger's level may hold.
    std::shared_ptr<RavuBrushPart> GetRandomPart() const;

    int32_t id;
    float spreadX = 0, spreadY = 0;  // objects land anywhere in the ellipse with these radii
    float frequency = 0;             // objects for each unit of the stroke; draws nothing unless above 0
    HorizontalAlign gridX = HorizontalAlign::NONE;  // where in its cell an object snaps
    VerticalAlign gridY = VerticalAlign::NONE;
    RecordList<RavuBrushPart> parts;
};

}
