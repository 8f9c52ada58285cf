// What the selected objects have in common, and changes of all of them at once.
//
// Where nothing else is said, changes aren't recorded: a SelectionEdit is, or StartEditSelection and what
// follows it (RavuEditorScreen.h).
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/shared/level/objects/RavuPrefab.h"

namespace Brastel {

class ObjectProperties {
public:
    explicit ObjectProperties(RavuEditorScreen& editor) : editor(editor) {}

    // --- What they have in common
    using ObjectDatas = std::vector<std::shared_ptr<RavuObjectData>>;
    // The properties that all of them have, as the template of the first has them, and the objects.
    std::pair<std::vector<const RavuPrefabProperty*>, ObjectDatas> GetSelectionCommonProperties() const;
    // Null when two of them differ.
    std::optional<RavuPropertyValue> GetSelectionUniqueValue(const RavuPrefabProperty& property) const;
    std::shared_ptr<RavuLayer> GetSelectionUniqueLayer() const;

    // --- Place and size. Additive values build on this snapshot; of scales they are factors.
    void UpdateTransformStartData();
    void ApplyPosX(float value, bool additive);
    void ApplyPosY(float value, bool additive);
    void ApplyScaleX(float value, bool additive, bool aroundPivot);
    void ApplyScaleY(float value, bool additive, bool aroundPivot);
    void ApplyScale(float value, bool additive, bool aroundPivot);
    void ApplyRotation(float rotation, bool additive, bool aroundPivot);
    void MoveFromStart(Vector2 way);

    // --- Properties. With `initialize` the objects are shown anew; the last of a batch is enough.
    void ApplyProperty(const RavuPrefabProperty& property, const RavuPropertyValue& value, bool initialize);
    void ApplyProperty(const RavuPrefabProperty& property, bool value, bool initialize);
    void ApplyProperty(const RavuPrefabProperty& property, int32_t value, bool initialize);
    void ApplyProperty(const RavuPrefabProperty& property, float value, bool initialize);
    void ApplyProperty(const RavuPrefabProperty& property, const std::string& value, bool initialize);
    void ApplyProperty(const RavuPrefabProperty& property, Vector2 value, bool initialize);
    void ApplyProperty(const RavuPrefabProperty& property, Color value, bool initialize);
    void ApplyProperty(
        const RavuPrefabProperty& property, const std::vector<int32_t>& value, bool initialize);
    void ApplyPropertyColorAlpha(const RavuPrefabProperty& property, float alpha);

    // --- These record themselves
    void ApplyTag(const std::string& tag);  // empty: none
    void ResetProperty(const RavuPrefabProperty& property);
    void ApplyPrefab(const std::shared_ptr<const RavuPrefab>& prefab);  // to objects of its kind

private:
    struct Axes {
        bool x, y;
    };

    template <class Change>
    void ForSelected(Change&& change) const;
    template <class Change>
    void Record(const std::string& key, Change&& change);
    template <class Value>
    void Apply(const RavuPrefabProperty& property, bool initialize, Value&& valueOf);
    void ApplyPosition(float Vector2::* axis, float value, bool additive);
    void ApplyScale(Vector2 value, Axes axes, bool additive, bool aroundPivot);
    void ShowMoved(const RavuObjectData& object);
    void ShowTransformed(const RavuObjectData& object);

    RavuEditorScreen& editor;
    OrderedMap<int32_t, TransformData> transformStartDatas;
};

}
