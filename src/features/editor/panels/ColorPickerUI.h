// Lets the player choose a colour: by hue, saturation, value and alpha, by its digits, or from the level's
// own palette, which is changed here too.
//
//     Dialogs::Get<ColorPickerUI>().Open(color, false, [](Color color, bool) { ... });
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/base/Hsv.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "engine/draw/Texture.h"
#include "engine/widgets/Image.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/widgets/RectSlider.h"
#include "src/features/editor/panels/ColorView.h"

namespace Brastel {

class ColorPickerUI;

struct ColorPickerItemData {
    int32_t index = 0;  // in the palette
    Color color;
};

// A colour of the palette: a tap takes it, a long press changes the palette.
class ColorPickerItem final : public Component, public IPoolItem<ColorPickerItemData> {
public:
    void Initialize(const ColorPickerItemData& newData) override;
    void OnClickSelect();
    void OnLongPressTooltip();
    void MoveToFirst();
    void Replace();
    void Delete();

private:
    DESCRIBED_PRIVATELY(ColorPickerItem)
    ColorPickerUI& Picker() const;

    Ref<ColorView> colorView;
    ColorPickerItemData data;
};
DESCRIBE(ColorPickerItem, colorView, OnClickSelect, OnLongPressTooltip)

class ColorPickerUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/color_picker";
    // `onlyAlpha`: the colour itself is to stay what it is.
    using Callback = std::function<void(Color color, bool onlyAlpha)>;

    using BaseUI::Open;
    void Open(Color currentColor, bool showSetAlphaButton, Callback newCallback);
    void UpdateUI();
    Color GetColor() const { return ToColor(hsv, alpha); }
    void SetColor(Color color);

    // Changes the palette of the edited level and saves it. The history doesn't know of it.
    void EditPalette(const std::function<void(std::vector<Color>& palette)>& change);

    void OnChangeSv(Vector2 value);
    void OnChangeHue(float value);
    void OnChangeAlpha(float value);
    void OnChangeHex(const std::string& text);
    void OnClickCopy();
    void OnClickPaste();
    void OnClickSelect() { Answer(false); }
    void OnClickSetAlpha() { Answer(true); }
    void OnClickAddColor();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ColorPickerUI)
    void Answer(bool onlyAlpha);
    void ShowPalette();
    void PaintSquare();

    Ref<Button> pasteButton;
    Ref<ColorView> colorView;
    Ref<TextField> hexInputField;
    Ref<RectSlider> svSlider;
    Ref<Slider> hueSlider, alphaSlider;
    Ref<Image> svImage, hueImage, alphaImage;
    Ref<Object> colorContainer, addColorButton, setAlphaButton;

    Hsv hsv;  // what is edited: from red, green and blue alone the hue of greys is lost
    float alpha = 1;
    Callback callback;
    std::optional<Color> colorClipboard;
    std::optional<ItemPool<ColorPickerItem, ColorPickerItemData>> colorPool;
};
DESCRIBE_DERIVED(
    ColorPickerUI, BaseUI, pasteButton, colorView, hexInputField, svSlider, hueSlider, alphaSlider, svImage,
    hueImage, alphaImage, colorContainer, addColorButton, setAlphaButton, OnChangeSv, OnChangeHue,
    OnChangeAlpha, OnChangeHex, OnClickCopy, OnClickPaste, OnClickSelect, OnClickSetAlpha, OnClickAddColor)

}
