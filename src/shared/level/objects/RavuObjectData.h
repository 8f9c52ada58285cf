// One object of an object level, as the level stores it. The running game and the editors keep the very same
// record.
#pragma once

#include <vector>

#include "src/shared/level/objects/RavuPropertyMap.h"

namespace Brastel {

struct RavuObjectData {
    int32_t id = 0;  // unique in the level, never 0
    int32_t prefabId = 0;
    int32_t userPrefabId = 0;        // the user template from which it was placed; 0: none
    int32_t userPrefabObjectId = 0;  // its pattern inside that template
    Vector2 pos;                     // relative to the parent, as are scale and rotation
    Vector2 scale;
    float rotation = 0;          // degrees
    SharedText tag;              // what scripts call it; empty: none
    RavuPropertyMap properties;  // what differs from the template
    int32_t layerId = 0;
    int32_t parentId = 0;              // 0: it stands in its layer
    std::vector<int32_t> childrenIds;  // in drawing and loading order

    // The stored value, or the given one. Defaults of the template are the caller's business.
    bool GetBoolProperty(RavuPrefabPropertyId id, bool otherwise) const;
    int32_t GetIntProperty(RavuPrefabPropertyId id, int32_t otherwise) const;
    float GetFloatProperty(RavuPrefabPropertyId id, float otherwise) const;
    std::string GetStringProperty(RavuPrefabPropertyId id, std::string otherwise) const;
    Vector2 GetVectorProperty(RavuPrefabPropertyId id, Vector2 otherwise) const;
    Color GetColorProperty(RavuPrefabPropertyId id, Color otherwise) const;
    // The stored lists themselves, no copies.
    IntListPtr GetIntListProperty(RavuPrefabPropertyId id, IntListPtr otherwise) const;
    VectorListsPtr GetVectorListsProperty(RavuPrefabPropertyId id, VectorListsPtr otherwise) const;
};

}
