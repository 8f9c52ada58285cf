// The brush that scatters objects along a stroke: what it paints, how far and how often, and the brushes that
// the level keeps. Only those are saved.
#pragma once

#include <optional>

#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/features/editor/objects/panels/RavuPrefabItem.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/shared/level/objects/RavuBrush.h"

namespace Brastel {

// A number with a slider for its usual range. Others can be typed.
class SliderInput final : public Component {
public:
    Event<float> onChange;

    void Show(float number);
    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(SliderInput)

    Ref<Slider> slider;
    Ref<NumberInput> numberInput;
};
DESCRIBE(SliderInput, slider, numberInput, onChange)

// One of the level's brushes. A long press moves, replaces or deletes it.
class RavuBrushItem final : public Component, public IPoolItem<std::shared_ptr<RavuBrush>> {
public:
    void Initialize(const std::shared_ptr<RavuBrush>& newBrush) override;
    void OnClickSelect();
    void OnLongPressTooltip();
    void MoveToFirst();
    void Replace();
    void Delete();

private:
    DESCRIBED_PRIVATELY(RavuBrushItem)

    Ref<RavuPrefabView> prefabView;
    std::shared_ptr<RavuBrush> brush;
};
DESCRIBE(RavuBrushItem, prefabView, OnClickSelect, OnLongPressTooltip)

// What a brush paints, with its chance and its variety.
class RavuBrushPartItem final : public Component, public IPoolItem<std::shared_ptr<RavuBrushPart>> {
public:
    void Initialize(const std::shared_ptr<RavuBrushPart>& newBrushPart) override;
    void UpdateUI();
    void OnClickSelectPrefab();
    void OnClickDelete();
    void OnChangeFlipX(bool on) { brushPart->flipX = on; }
    void OnChangeFlipY(bool on) { brushPart->flipY = on; }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RavuBrushPartItem)

    Ref<RavuPrefabView> prefabView;
    Ref<SliderInput> weightInput, scaleInput, rotationInput;
    Ref<Toggle> flipXToggle, flipYToggle;
    std::shared_ptr<RavuBrushPart> brushPart;
};
DESCRIBE(
    RavuBrushPartItem, prefabView, weightInput, scaleInput, rotationInput, flipXToggle, flipYToggle,
    OnClickSelectPrefab, OnClickDelete, OnChangeFlipX, OnChangeFlipY)

class BrushPanel final : public Panel {
public:
    void Open() override;
    void UpdateUI();
    void SelectBrush(const RavuBrush& brush);

    void OnClickResetBrush();
    void OnClickSaveBrush();
    void OnClickAddPart();
    void OnChangeGridX(int index);
    void OnChangeGridY(int index);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(BrushPanel)

    Ref<Object> brushContainer, partContainer;
    Ref<SliderInput> spreadXInput, spreadYInput, frequencyInput;
    Ref<ToggleGroup> gridXToggles, gridYToggles;

    std::optional<ItemPool<RavuBrushItem, std::shared_ptr<RavuBrush>>> brushPool;
    std::optional<ItemPool<RavuBrushPartItem, std::shared_ptr<RavuBrushPart>>> partPool;
};
DESCRIBE_DERIVED(
    BrushPanel, Panel, brushContainer, partContainer, spreadXInput, spreadYInput, frequencyInput,
    gridXToggles, gridYToggles, OnClickResetBrush, OnClickSaveBrush, OnClickAddPart, OnChangeGridX,
    OnChangeGridY)

}
