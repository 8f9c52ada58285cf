/*
 * Reads and changes the data of all selected objects together. Changes go through ForSelected,
 * which write an object's data first and then have the tree show it. Additive moves, scalings and
 * rotations build on a snapshot, so UpdateTransformStartData has to run before them, and again
 * once other objects are selected. New property values end in Apply, which stores only what
 * differs from the template's default. Tag, reset and template changes run inside Record, which
 * makes a step of the history.
 */
#include "src/features/editor/objects/ObjectProperties.h"

#include <algorithm>
#include <cmath>

#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/EditorVisuals.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

namespace {

// Null when the catalogue has no such template; callers have to check.
const RavuPrefab* PrefabOf(const RavuObjectData& object) {
    return GetLevelCatalogue().FindRavuPrefab(object.prefabId);
}

// The stored value wins, then the template's default for this level, and without a template an
// empty value.
RavuPropertyValue ValueOf(const RavuObjectData& object, RavuPrefabPropertyId id, const LevelData& level) {
    if (const RavuPropertyValue* stored = object.properties.Find(id)) return *stored;
    const RavuPrefab* prefab = PrefabOf(object);
    return prefab ? prefab->GetDefaultValue(id, level) : RavuPropertyValue();
}

}

// Ids without an object are skipped. Changes must not alter the selection itself, as it is being
// walked through.
template <class Change>
void ObjectProperties::ForSelected(Change&& change) const {
    for (int32_t id : editor.selection->Selection) {
        if (const auto object = editor.tree->Find(id)) change(*object);
    }
}

// --- What they have in common -----------------------------------------------------------------------------

std::pair<std::vector<const RavuPrefabProperty*>, ObjectProperties::ObjectDatas>
ObjectProperties::GetSelectionCommonProperties() const {
    // Starts with the properties of the first template and strikes out what a further one lacks or
    // has in an incompatible form. With A, B, C in the first and A, C in the second, A and C
    // remain, as pointers into the first template. Objects without a known template appear in
    // neither result.
    std::vector<const RavuPrefabProperty*> common;
    ObjectDatas objects;
    std::vector<const RavuPrefab*> compared;  // thousands of objects have few templates
    for (int32_t id : editor.selection->Selection) {
        auto object = editor.tree->Find(id);
        const RavuPrefab* prefab = object ? PrefabOf(*object) : nullptr;
        if (!prefab) continue;
        if (objects.empty()) common = prefab->properties;
        objects.push_back(std::move(object));
        // A template that was already compared can't strike out anything more, but its object is
        // still returned.
        if (std::ranges::count(compared, prefab) > 0) continue;
        compared.push_back(prefab);
        std::erase_if(common, [&](const RavuPrefabProperty* property) {
            const RavuPrefabProperty* own = prefab->FindProperty(property->id);
            return !own || !own->IsCompatible(*property);
        });
    }
    return {std::move(common), std::move(objects)};
}

std::optional<RavuPropertyValue> ObjectProperties::GetSelectionUniqueValue(
    const RavuPrefabProperty& property) const {
    // Stays empty for an empty selection too, so an empty result alone doesn't prove that values
    // differ.
    std::optional<RavuPropertyValue> unique;
    int32_t defaultPrefabId = 0;  // its default is that value
    for (int32_t id : editor.selection->Selection) {
        const auto object = editor.tree->Find(id);
        if (!object) continue;
        const RavuPropertyValue* stored = object->properties.Find(property.id);
        // This template's default has already been found equal to the common value, so it needn't
        // be worked out again. Only the latest such template is remembered; objects of others take
        // the full comparison.
        if (!stored && unique && object->prefabId == defaultPrefabId) continue;
        RavuPropertyValue value = stored ? *stored : ValueOf(*object, property.id, *editor.LevelData);
        if (unique && !unique->PropertyEquals(value)) return std::nullopt;
        if (!unique) unique = std::move(value);
        if (!stored) defaultPrefabId = object->prefabId;
    }
    return unique;
}

std::shared_ptr<RavuLayer> ObjectProperties::GetSelectionUniqueLayer() const {
    // The set keeps each layer once: objects in layers 3, 3 and 5 give two entries and so null, as
    // does an empty selection.
    OrderedSet<int32_t> layerIds;
    ForSelected([&](const RavuObjectData& object) { layerIds.Add(object.layerId); });
    return layerIds.Count() == 1 ? editor.LevelData->GetRavuLayer(*layerIds.begin()) : nullptr;
}

// --- Place and size ---------------------------------------------------------------------------------------

void ObjectProperties::UpdateTransformStartData() {
    // The old snapshot is dropped whole. Objects selected later have no entry, and additive
    // changes pass them over until this runs again.
    transformStartDatas.Clear();
    ForSelected([&](const RavuObjectData& object) {
        transformStartDatas.Set(object.id, {object.pos, object.scale, object.rotation});
    });
}

// The way is the total since the snapshot, not since the last call: from x = 2, ways of 1 and then
// 3 lead to 3 and then 5. Repeated calls therefore don't add up rounding errors.
void ObjectProperties::MoveFromStart(Vector2 way) {
    if (!way.IsFinite()) return;
    ForSelected([&](RavuObjectData& object) {
        const TransformData* start = transformStartDatas.Find(object.id);
        if (!start) return;
        object.pos = start->pos + way;
        ShowMoved(object);
    });
    // Once after the loop, since the pivot depends on the places of all objects.
    editor.selection->UpdateSelectionPivot();
}

void ObjectProperties::ShowMoved(const RavuObjectData& object) {
    editor.tree->ShowPlace(object);
    editor.visuals->ShowEditorInfoRecursive(object.id, false);
}

void ObjectProperties::ApplyPosX(float value, bool additive) { ApplyPosition(&Vector2::x, value, additive); }
void ObjectProperties::ApplyPosY(float value, bool additive) { ApplyPosition(&Vector2::y, value, additive); }

// The member pointer names the one axis to write; the other keeps its present value. With y at 1
// in the snapshot, a value of 2 gives 3 when additive and 2 otherwise. Only the additive form
// needs the snapshot.
void ObjectProperties::ApplyPosition(float Vector2::* axis, float value, bool additive) {
    if (!std::isfinite(value)) return;
    ForSelected([&](RavuObjectData& object) {
        const TransformData* start = transformStartDatas.Find(object.id);
        if (additive && !start) return;
        object.pos.*axis = additive ? start->pos.*axis + value : value;
        ShowMoved(object);
    });
    editor.selection->UpdateSelectionPivot();
}

// The 1 leaves the other axis unscaled in the additive case, where both are multiplied; the flags
// do the same for absolute values.
void ObjectProperties::ApplyScaleX(float value, bool additive, bool aroundPivot) {
    ApplyScale({value, 1}, {true, false}, additive, aroundPivot);
}
void ObjectProperties::ApplyScaleY(float value, bool additive, bool aroundPivot) {
    ApplyScale({1, value}, {false, true}, additive, aroundPivot);
}
void ObjectProperties::ApplyScale(float value, bool additive, bool aroundPivot) {
    ApplyScale({value, value}, {true, true}, additive, aroundPivot);
}

// Additive values are factors on the snapshot for both axes, so a factor for x alone also puts the
// y scale back to its start. Around a pivot at x = 5, an object that began at 7 moves to 5 + 2 * 2
// = 9 with a factor of 2. Absolute values replace only the flagged axes and ignore aroundPivot.
void ObjectProperties::ApplyScale(Vector2 value, Axes axes, bool additive, bool aroundPivot) {
    if (!value.IsFinite()) return;
    const Vector2 pivot = editor.selection->selectionPivot;
    ForSelected([&](RavuObjectData& object) {
        if (additive) {
            const TransformData* start = transformStartDatas.Find(object.id);
            if (!start) return;
            object.scale = start->scale * value;
            if (aroundPivot) object.pos = pivot + (start->pos - pivot) * value;
        } else {
            if (axes.x) object.scale.x = value.x;
            if (axes.y) object.scale.y = value.y;
        }
        ShowTransformed(object);
    });
}

// Around the pivot, the offset at the start is turned by the added angle, not by the resulting
// one: a start of 10 and a rotation of 5 give 15, with the place turned by 5. An absolute rotation
// leaves the place as it is.
void ObjectProperties::ApplyRotation(float rotation, bool additive, bool aroundPivot) {
    if (!std::isfinite(rotation)) return;
    const Vector2 pivot = editor.selection->selectionPivot;
    ForSelected([&](RavuObjectData& object) {
        if (additive) {
            const TransformData* start = transformStartDatas.Find(object.id);
            if (!start) return;
            object.rotation = start->rotation + rotation;
            if (aroundPivot) object.pos = pivot + Rotated(start->pos - pivot, rotation);
        } else {
            object.rotation = rotation;
        }
        ShowTransformed(object);
    });
}

void ObjectProperties::ShowTransformed(const RavuObjectData& object) {
    editor.tree->ShowPlace(object);
    // Unlike a mere move, a new scale or rotation also has this check run, starting from the
    // object.
    editor.tree->CheckInitOnTransformChangeRecursive(object.id);
    editor.selection->Reshaped();
}

// --- Properties -------------------------------------------------------------------------------------------

// A value that is the template's own isn't stored: it may follow the theme.
template <class Value>
void ObjectProperties::Apply(const RavuPrefabProperty& property, bool initialize, Value&& valueOf) {
    ForSelected([&](RavuObjectData& object) {
        const RavuPrefab* prefab = PrefabOf(object);
        // In a mixed selection, objects whose template lacks the property stay untouched.
        if (!prefab || !prefab->FindProperty(property.id)) return;
        RavuPropertyValue value = valueOf(object);
        // With a default of 5, applying 5 removes the stored entry and applying 7 stores it. The
        // default is asked for with the level at hand, since it can depend on it.
        if (value.PropertyEquals(prefab->GetDefaultValue(property.id, *editor.LevelData))) {
            object.properties.Remove(property.id);
        } else {
            object.properties.Set(property.id, std::move(value));
        }
        if (initialize) editor.tree->ShowAnew(object);
    });
    editor.selection->Reshaped();
}

void ObjectProperties::ApplyProperty(
    const RavuPrefabProperty& property, const RavuPropertyValue& value, bool initialize) {
    Apply(property, initialize, [&](const RavuObjectData&) { return value; });
}

void ObjectProperties::ApplyProperty(const RavuPrefabProperty& property, bool value, bool initialize) {
    ApplyProperty(property, RavuPropertyValue::Bool(value), initialize);
}
void ObjectProperties::ApplyProperty(const RavuPrefabProperty& property, int32_t value, bool initialize) {
    ApplyProperty(property, RavuPropertyValue::Int(value), initialize);
}
void ObjectProperties::ApplyProperty(const RavuPrefabProperty& property, float value, bool initialize) {
    // A value that isn't finite is dropped and the objects keep what they have; the overload for
    // vectors does the same.
    if (std::isfinite(value)) ApplyProperty(property, RavuPropertyValue::Float(value), initialize);
}
void ObjectProperties::ApplyProperty(
    const RavuPrefabProperty& property, const std::string& value, bool initialize) {
    ApplyProperty(property, RavuPropertyValue::String(value), initialize);
}
void ObjectProperties::ApplyProperty(const RavuPrefabProperty& property, Vector2 value, bool initialize) {
    if (value.IsFinite()) ApplyProperty(property, RavuPropertyValue::Vector(value), initialize);
}
void ObjectProperties::ApplyProperty(const RavuPrefabProperty& property, Color value, bool initialize) {
    ApplyProperty(property, RavuPropertyValue::Color(value), initialize);
}
// The list is copied into one of its own, so later changes to the caller's vector don't reach the
// objects.
void ObjectProperties::ApplyProperty(
    const RavuPrefabProperty& property, const std::vector<int32_t>& value, bool initialize) {
    ApplyProperty(
        property, RavuPropertyValue::IntList(std::make_shared<std::vector<int32_t>>(value)), initialize);
}

// Each object keeps its own red, green and blue, taken from the template's default where nothing
// is stored. A red and a blue object given an alpha of 0.2 stay red and blue.
void ObjectProperties::ApplyPropertyColorAlpha(const RavuPrefabProperty& property, float alpha) {
    Apply(property, true, [&](const RavuObjectData& object) {
        Color color = ValueOf(object, property.id, *editor.LevelData).ColorValue();
        color.a = alpha;
        return RavuPropertyValue::Color(color);
    });
}

// --- What records itself ----------------------------------------------------------------------------------

template <class Change>
void ObjectProperties::Record(const std::string& key, Change&& change) {
    // Without a selection or the right to edit, nothing changes and no step is made. The order
    // below matters: the edit opens before the first change and closes after the last, and only
    // then is the step registered under its key.
    if (editor.selection->Selection.IsEmpty() || !editor.MayEdit()) return;
    editor.StartEditSelection();
    ForSelected(change);
    editor.selection->Reshaped();
    editor.EndEditSelection();
    editor.RegisterChange(key, true);
}

void ObjectProperties::ApplyTag(const std::string& tag) {
    Record("editor_change_edit_tag", [&](RavuObjectData& object) {
        // The old tag has to be kept while the new one is stored, because the running game is told
        // both. An object that isn't running gets only its data changed.
        const SharedText previous = std::exchange(object.tag, tag);
        if (RavuObjectRef* running = editor.tree->FindRunning(object.id)) {
            editor.game->UpdateObjectTag(*running, tag, previous.Get());
        }
    });
}

void ObjectProperties::ResetProperty(const RavuPrefabProperty& property) {
    Record("editor_change_edit_object_properties", [&](RavuObjectData& object) {
        // Without a stored entry, ValueOf falls back to the template's default.
        object.properties.Remove(property.id);
        editor.tree->ShowAnew(object);
    });
}

void ObjectProperties::ApplyPrefab(const std::shared_ptr<const RavuPrefab>& prefab) {
    Record("editor_change_edit_object_properties", [&](RavuObjectData& object) {
        // Objects of another type keep their template, so a mixed selection changes only in part.
        // Stored properties aren't touched. The template must not be null once something is
        // selected.
        if (editor.tree->TypeOf(object) != prefab->info->type) return;
        object.prefabId = prefab->id;
        editor.tree->ShowWithPrefab(object);
    });
}

}
