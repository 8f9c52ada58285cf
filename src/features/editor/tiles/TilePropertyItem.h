// One property of the selected objects, with what changes it: a box to tick, a slider, a field, a list, or a
// button that opens a picker.
#pragma once

#include <functional>

#include "engine/controls/Dropdown.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/panels/ColorView.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/shared/level/Tile.h"

namespace Brastel {

class TilePropertyItem final : public Component, public IPoolItem<const TileProperty*> {
public:
    void OnCreate() override;
    void Initialize(const TileProperty* const& data) override;
    void UpdateUI();

    void OnClickReset();
    void OnChangeBool(bool on);
    void OnChangeNumber(float value);  // the slider moves
    void OnPointerUpNumber(float value);
    void OnChangeText(const std::string& text);
    void OnChangeEnum(int index);
    void OnClickChoose();  // opens the picker of a sprite, a script, links or a colour

private:
    DESCRIBED_PRIVATELY(TilePropertyItem)
    using Type = TilePropertyType;

    bool IsWhole() const;
    bool IsUnrestricted() const;
    float ReadNumber(const std::string& text) const;
    void ShowEnum(const std::string* value);
    void ShowNumber(const std::string* value);
    void ShowChoice(const std::string* value);
    void ApplyNumber(float value, bool registerChange);
    void Apply(const std::string& value, bool registerChange = true);

    std::function<void(const std::string&)> Answer() const;  // applies what was chosen
    void ChooseSprite();
    void ChooseScript();
    void ChooseLinks();
    void ChooseColor();

    Ref<Label> nameLabel, textPlaceholder;
    Ref<Toggle> toggle;
    Ref<Slider> slider;
    Ref<NumberInput> numberInput, freeNumberInput;
    Ref<TextField> textField;
    Ref<Dropdown> dropdown;
    Ref<Object> choiceButton, pictureButton, severalGo;
    Ref<Label> choiceLabel;
    Ref<Image> pictureImage;
    Ref<ColorView> colorView;

    const TileProperty* property = nullptr;
    float number = 0, dragStart = 0;  // with the fraction that a dragged whole number has
};
DESCRIBE(
    TilePropertyItem, nameLabel, textPlaceholder, toggle, slider, numberInput, freeNumberInput, textField,
    dropdown, choiceButton, pictureButton, severalGo, choiceLabel, pictureImage, colorView, OnClickReset,
    OnChangeBool, OnChangeNumber, OnPointerUpNumber, OnChangeText, OnChangeEnum, OnClickChoose)

}
