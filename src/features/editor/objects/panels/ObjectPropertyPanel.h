// What the selected objects have in common: place, size, angle, order, tag, templates, and all properties of
// their kind. Each change reaches all of them.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/features/editor/LevelCopy.h"
#include "src/features/editor/objects/panels/RavuPrefabPropertyItem.h"

namespace Brastel {

// Declared only. This header uses it in references and in a pointer to member, neither of which
// needs the full type.
class ObjectProperties;

DESCRIBED_ENUM(PositionMode, DRAG, ARROW)

class ObjectPropertyPanel final : public Panel {
public:
    using Properties = std::vector<const RavuPrefabProperty*>;
    using ObjectDatas = std::vector<std::shared_ptr<RavuObjectData>>;

    using Panel::Open;
    // Declaring Open here would hide the overloads of the base, so they are brought back by the
    // using line. RavuEditorUI calls this one when the panel is still closed.
    void Open(const Properties& newProperties, const ObjectDatas& newObjectDatas);
    // RavuEditorUI calls this at each refresh while the panel is open. With no common objects it
    // closes the panel instead of passing an empty list.
    void UpdateProperties(Properties newProperties, ObjectDatas newObjectDatas);

    // With the icons of place, size and angle: 0, 1 and 2.
    void OnClickTransformMenu(int index);
    void OnClickTogglePositionMode();
    void OnClickMovePosX(float multiplier);
    void OnClickMovePosY(float multiplier);
    void OnClickScaleAroundPivot();
    void OnClickUniformScale();
    void OnClickRotateAroundPivot();
    void OnClickCenterPivot();
    void OnClickOrderBottom();
    void OnClickOrderDown();
    void OnClickOrderUp();
    void OnClickOrderTop();
    void OnChangeTag(const std::string& text);
    void OnClickSelectShape();
    void OnClickCreateUserPrefab();
    void OnClickCreateAndReplaceUserPrefab();
    void OnClickSelectUserPrefab();
    void OnClickUnlinkUserPrefab();
    void OnClickCopyProperties();
    void OnClickPasteProperties();
    void OnClickPasteMenu();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ObjectPropertyPanel)
    // A number of an object's transform, and how it changes.
    struct Number {
        // A pointer to member, so that one static table can name the input of whichever panel it
        // is used with.
        Ref<NumberInput> ObjectPropertyPanel::* input;
        const char* key;  // of the step
        float (*get)(const RavuObjectData& object);
        // Writes go through ObjectProperties, while `get` reads straight from an object, which it
        // takes as const.
        void (*set)(ObjectProperties& properties, float value);
        // `way` in pixels to the right, `zoom` as a share of the usual one.
        void (*drag)(const ObjectPropertyPanel& panel, ObjectProperties& properties, float way, float zoom);
    };
    // The array has no size here, so code that loops over it must come after its definition.
    static const Number NUMBERS[];
    struct Transform;
    static const Transform TRANSFORMS[];

    void UpdateUI();
    void ShowNumbers();
    void ShowOrder();
    void RemoveConditional();
    bool Holds(const RavuPrefabPropertyValue& condition) const;
    // The caller chooses the method of ObjectProperties by pointer to member, so different moves
    // can share this code.
    void Move(void (ObjectProperties::*apply)(float, bool), float multiplier);
    void Edit(const std::string& key, const std::function<void(ObjectProperties& properties)>& change);
    void PasteProperties(const std::vector<RavuPrefabPropertyId>* onlyIds);

    Ref<Label> nameLabel, orderLabel, tagPlaceholder;
    Ref<Button> copyButton, pasteButton, createUserPrefabButton, createAndReplaceUserPrefabButton,
        unlinkUserPrefabButton;
    Ref<Object> dragPositionGo, arrowPositionGo, pivotGo, shapeGo, propertyContainer;
    Ref<NumberInput> posXInput, posYInput, scaleXInput, scaleYInput, rotationInput;
    Ref<StyledBox> positionModeButton, scaleAroundPivotButton, uniformScaleButton, rotateAroundPivotButton;
    Ref<TextField> tagInputField;

    // Bare pointers that own nothing: the properties must outlive their stay in this list.
    Properties properties;
    // Shared pointers, so an object stays in memory while it is listed here, even if the level
    // lets go of it.
    ObjectDatas objectDatas;
    LevelCopy<RavuObjectData> clipboard;  // what was copied from one object, to give it to others
    // The braces make it zero; without them it would start with an undefined value.
    PositionMode positionMode{};
    bool scaleAroundPivot = true, uniformScale = true, rotateAroundPivot = true;
    SelectionEdit edit;
    // Holds no pool at first. It must be given one before its first use, since reading an empty
    // optional this way is undefined.
    std::optional<ItemPool<RavuPrefabPropertyItem, const RavuPrefabProperty*>> propertyPool;
};
// Names the Ref fields and the click and change handlers, but not plain state such as positionMode
// or clipboard. Renaming a listed member means renaming it here too.
DESCRIBE_DERIVED(
    ObjectPropertyPanel, Panel, nameLabel, orderLabel, tagPlaceholder, copyButton, pasteButton,
    createUserPrefabButton, createAndReplaceUserPrefabButton, unlinkUserPrefabButton, dragPositionGo,
    arrowPositionGo, pivotGo, shapeGo, propertyContainer, posXInput, posYInput, scaleXInput, scaleYInput,
    rotationInput, positionModeButton, scaleAroundPivotButton, uniformScaleButton, rotateAroundPivotButton,
    tagInputField, OnClickTransformMenu, OnClickTogglePositionMode, OnClickMovePosX, OnClickMovePosY,
    OnClickScaleAroundPivot, OnClickUniformScale, OnClickRotateAroundPivot, OnClickCenterPivot,
    OnClickOrderBottom, OnClickOrderDown, OnClickOrderUp, OnClickOrderTop, OnChangeTag, OnClickSelectShape,
    OnClickCreateUserPrefab, OnClickCreateAndReplaceUserPrefab, OnClickSelectUserPrefab,
    OnClickUnlinkUserPrefab, OnClickCopyProperties, OnClickPasteProperties, OnClickPasteMenu)

}
