/*
 * Reads an object's stored properties, one getter for each kind of value. Each looks the id up in
 * the property map and unwraps what it finds, or hands back the caller's fallback. Only a missing
 * entry counts as missing: a stored 0, false or empty text wins over the fallback. No getter
 * compares GetKind(id) with its own kind first, so the caller must choose the one that fits the
 * id.
 */
#include "src/shared/level/objects/RavuObjectData.h"

namespace Brastel {

bool RavuObjectData::GetBoolProperty(RavuPrefabPropertyId id, bool otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->BoolValue() : otherwise;
}
int32_t RavuObjectData::GetIntProperty(RavuPrefabPropertyId id, int32_t otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->IntValue() : otherwise;
}
float RavuObjectData::GetFloatProperty(RavuPrefabPropertyId id, float otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->FloatValue() : otherwise;
}
std::string RavuObjectData::GetStringProperty(RavuPrefabPropertyId id, std::string otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->StringValue() : otherwise;
}
Vector2 RavuObjectData::GetVectorProperty(RavuPrefabPropertyId id, Vector2 otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->VectorValue() : otherwise;
}
Color RavuObjectData::GetColorProperty(RavuPrefabPropertyId id, Color otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->ColorValue() : otherwise;
}
// The result is a shared pointer, so whoever changes the list through it changes the object too.
IntListPtr RavuObjectData::GetIntListProperty(RavuPrefabPropertyId id, IntListPtr otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->IntListValue() : otherwise;
}
VectorListsPtr RavuObjectData::GetVectorListsProperty(
    RavuPrefabPropertyId id, VectorListsPtr otherwise) const {
    const RavuPropertyValue* value = properties.Find(id);
    return value ? value->VectorListsValue() : otherwise;
}

}
