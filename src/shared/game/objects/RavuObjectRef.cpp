/*
 * Answers what value a property of an object has at this moment. The getters differ only in the
 * type they return: each asks FindValue once, converts what it gets, and turns to the prefab, with
 * the level, when there is nothing.
 */
#include "src/shared/game/objects/RavuObjectRef.h"

namespace Brastel {

// Whether an entry is there decides, not what it holds: a 0 or false set in this run still hides a
// stored 5 or true. Null means that neither map has the id. The level's record must be set, while
// the getters touch the prefab only after a null.
const RavuPropertyValue* RavuObjectRef::FindValue(RavuPrefabPropertyId id) const {
    if (const RavuPropertyValue* changed = properties.Find(id)) return changed;
    return objectData->properties.Find(id);
}

bool RavuObjectRef::GetBoolProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->BoolValue() : prefab->GetDefaultBoolValue(id, level);
}

int32_t RavuObjectRef::GetIntProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->IntValue() : prefab->GetDefaultIntValue(id, level);
}

float RavuObjectRef::GetFloatProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->FloatValue() : prefab->GetDefaultFloatValue(id, level);
}

std::string RavuObjectRef::GetStringProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->StringValue() : prefab->GetDefaultStringValue(id, level);
}

Vector2 RavuObjectRef::GetVectorProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->VectorValue() : prefab->GetDefaultVectorValue(id, level);
}

Color RavuObjectRef::GetColorProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->ColorValue() : prefab->GetDefaultColorValue(id, level);
}

IntListPtr RavuObjectRef::GetIntListProperty(RavuPrefabPropertyId id, const LevelData& level) const {
    const RavuPropertyValue* value = FindValue(id);
    return value ? value->IntListValue() : prefab->GetDefaultIntListValue(id, level);
}

}
