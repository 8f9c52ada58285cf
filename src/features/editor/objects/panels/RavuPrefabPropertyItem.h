// One property of the selected objects as a row of the property panel. How it is shown and edited follows
// from the kind of the property; each change reaches all selected objects and is one step of the history.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/features/editor/panels/ColorView.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/shared/level/objects/RavuPrefab.h"

namespace Brastel {

class RavuPrefabPropertyItem final : public Component, public IPoolItem<const RavuPrefabProperty*> {
public:
    void Initialize(const RavuPrefabProperty* const& newProperty) override;
    void UpdateUI();

    void OnClickReset();
    void OnChangeBool(bool on);
    void OnChangeSlider(float value);
    void OnReleaseSlider(float) { edit.Commit(); }
    void OnChangeString(const std::string& text);
    void OnChangeEnum(int index);
    void OnClickSelect();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RavuPrefabPropertyItem)
    // The value that all selected objects share, or null.
    using SharedValue = std::optional<RavuPropertyValue>;
    struct Kind {
        Ref<Object> RavuPrefabPropertyItem::* editor;
        void (RavuPrefabPropertyItem::*show)(const SharedValue& value);
        void (RavuPrefabPropertyItem::*select)() = nullptr;  // what a tap opens
    };
    static const Kind KINDS[];
    const Kind& GetKind() const { return KINDS[size_t(property->type)]; }

    void ShowBool(const SharedValue& value);
    void ShowNumber(const SharedValue& value);
    void ShowFreeNumber(const SharedValue& value);
    void ShowString(const SharedValue& value);
    void ShowEnum(const SharedValue& value);
    void ShowSprite(const SharedValue& value);
    void ShowScript(const SharedValue& value);
    void ShowLink(const SharedValue& value);
    void ShowColor(const SharedValue& value);
    void ShowVector(const SharedValue& value);
    void ShowPattern(const SharedValue& value);
    void ShowParticleTexture(const SharedValue& value);

    void SelectSprite();
    void SelectLink();
    void SelectColor();
    void SelectPattern();
    void SelectParticleTexture();

    void SetNumber(float number);
    void SetFreeNumber(float number);
    void SetVector(float Vector2::* component, float number);
    void ListenToDrags(NumberInput& input, std::function<float()> start, std::function<void(float)> set);

    // In the edit that is under way, or as a step of its own.
    template <class Value>
    void Apply(const Value& value);

    Ref<Label> nameLabel, textLabel;
    Ref<Object> boolGo, sliderGo, freeNumberGo, vectorGo, stringGo, enumGo, textGo, colorGo, pictureGo,
        severalGo;
    Ref<Toggle> boolToggle;
    Ref<Slider> slider;
    Ref<NumberInput> numberInput, freeNumberInput, vectorXInput, vectorYInput;
    Ref<TextField> stringInputField;
    Ref<Dropdown> enumDropdown;
    Ref<ColorView> colorView;
    Ref<Image> pictureImage;

    const RavuPrefabProperty* property = nullptr;
    // What a drag or a picker starts from.
    float number = 0, dragStart = 0;
    Vector2 vector;
    Color color;
    std::vector<int32_t> objectIds;
    SelectionEdit edit;
};
DESCRIBE(
    RavuPrefabPropertyItem, nameLabel, textLabel, boolGo, sliderGo, freeNumberGo, vectorGo, stringGo, enumGo,
    textGo, colorGo, pictureGo, severalGo, boolToggle, slider, numberInput, freeNumberInput, vectorXInput,
    vectorYInput, stringInputField, enumDropdown, colorView, pictureImage, OnClickReset, OnChangeBool,
    OnChangeSlider, OnReleaseSlider, OnChangeString, OnChangeEnum, OnClickSelect)

}
