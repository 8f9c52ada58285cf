/*
 * Edits one colour as hue, saturation, value and alpha, and also shows and changes the palette of
 * the level. Input handlers change that state and then call UpdateUI, which repaints all controls
 * from it, so they cannot disagree. Palette items reach the picker through their parents and make
 * their changes through EditPalette. The answer goes to the callback once the dialog has closed.
 */
#include "src/features/editor/panels/ColorPickerUI.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/data/ColorText.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/features/editor/LevelEditorScreen.h"

namespace Brastel {

REGISTER_COMPONENT(ColorPickerItem)
REGISTER_COMPONENT(ColorPickerUI)

namespace {

constexpr int SQUARE_SIDE = 16, BAR_LENGTH = 64;

// A texture of colours that `colorAt` gives for each column and row, rows from the bottom.
template <class ColorAt>
std::shared_ptr<Texture> MakeTexture(Vector2Int size, ColorAt&& colorAt) {
    Bytes pixels;
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            const Color color = colorAt(x, y);
            for (float channel : {color.r, color.g, color.b, color.a}) {
                // Four bytes for each pixel, in the order red, green, blue, alpha. Channels are
                // clamped first, since a value outside 0 to 1 would not fit a byte; 0.5 becomes
                // 127.5 and is rounded to 128.
                pixels.push_back(uint8_t(std::nearbyint(std::clamp(channel, 0.f, 1.f) * 255)));
            }
        }
    }
    return std::make_shared<Texture>(size, std::move(pixels));
}

}

// --- Colours of the palette -------------------------------------------------------------------------------

ColorPickerUI& ColorPickerItem::Picker() const { return *object->GetInParents<ColorPickerUI>(); }

void ColorPickerItem::Initialize(const ColorPickerItemData& newData) {
    data = newData;
    colorView->Initialize(data.color);
}

void ColorPickerItem::OnClickSelect() { Picker().SetColor(data.color); }

void ColorPickerItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "move_to_first", .callback = [this] { MoveToFirst(); }},
         {.key = "replace", .callback = [this] { Replace(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

void ColorPickerItem::MoveToFirst() {
    Picker().EditPalette([this](std::vector<Color>& palette) {
        // Moves one colour to the front and shifts those before it back by one: with index 2, A B
        // C D becomes C A B D.
        std::rotate(palette.begin(), palette.begin() + data.index, palette.begin() + data.index + 1);
    });
}

void ColorPickerItem::Replace() {
    const Color color = Picker().GetColor();
    // The index holds only as long as the palette is unchanged. EditPalette ends by filling the
    // items anew, which gives them their new places.
    Picker().EditPalette([&](std::vector<Color>& palette) { palette[size_t(data.index)] = color; });
}

void ColorPickerItem::Delete() {
    Picker().EditPalette(
        [this](std::vector<Color>& palette) { palette.erase(palette.begin() + data.index); });
}

// --- The picker -------------------------------------------------------------------------------------------

void ColorPickerUI::OnCreate() {
    colorPool.emplace(*colorContainer);
    // One pixel high, as only the column matters. The hue runs from 0 in the first column to 63/64
    // in the last.
    hueImage->SetTexture(
        MakeTexture({BAR_LENGTH, 1}, [](int x, int) { return ToColor({float(x) / BAR_LENGTH, 1, 1}); }));
    alphaImage->SetTexture(MakeTexture({BAR_LENGTH, 1}, [](int x, int) {
        // Whole-number division: column 32 gives 127 and the last column, 63, gives 251.
        return Color::FromBytes(255, 255, 255, uint8_t(x * 255 / BAR_LENGTH));
    }));
}

void ColorPickerUI::Open(Color currentColor, bool showSetAlphaButton, Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    setAlphaButton->SetActive(showSetAlphaButton);
    // Comes last because it also paints the dialog.
    SetColor(currentColor);
}

void ColorPickerUI::SetColor(Color color) {
    hsv = ToHsv(color);
    alpha = color.a;
    UpdateUI();
}

void ColorPickerUI::UpdateUI() {
    pasteButton->SetInteractable(colorClipboard.has_value());
    colorView->Initialize(GetColor());
    // Drops the leading "#", which OnChangeHex puts back before parsing.
    hexInputField->SetTextWithoutNotify(ColorText(GetColor()).substr(1));
    // The sliders are set without notifying, as their handlers call UpdateUI and would lead
    // straight back here.
    svSlider->SetValueWithoutNotify({hsv.saturation, hsv.value});
    hueSlider->SetValueWithoutNotify(hsv.hue);
    alphaSlider->SetValueWithoutNotify(alpha);
    ShowPalette();
    PaintSquare();
}

void ColorPickerUI::ShowPalette() {
    std::vector<ColorPickerItemData> items;
    for (Color color : LevelEditorScreen::Current().LevelData->colorPalette) {
        // The size before the push is the colour's place in the palette, so the first one gets 0.
        items.push_back({int32_t(items.size()), color});
    }
    colorPool->Set(items);
    // Moved behind the colours each time, after the pool has placed its items.
    addColorButton->SetChildIndex(INT_MAX);
}

void ColorPickerUI::PaintSquare() {
    svImage->SetTexture(MakeTexture({SQUARE_SIDE, SQUARE_SIDE}, [this](int x, int y) {
        // Saturation grows to the right and value upwards, both from 0 to 15/16. The hue is the
        // same all over, so the square has to be painted again when it changes.
        return ToColor({hsv.hue, float(x) / SQUARE_SIDE, float(y) / SQUARE_SIDE});
    }));
}

void ColorPickerUI::EditPalette(const std::function<void(std::vector<Color>& palette)>& change) {
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    change(editor.LevelData->colorPalette);
    editor.SaveLevel(true);
    UpdateUI();
}

void ColorPickerUI::Answer(bool onlyAlpha) {
    // Only an open dialog answers, so a second click doesn't call the callback again.
    if (!IsOpen()) return;
    Close();
    callback(GetColor(), onlyAlpha);
}

void ColorPickerUI::OnChangeSv(Vector2 value) {
    // Written straight into `hsv`, not through SetColor: at saturation 0 the colour is a grey, and
    // converting it back would lose the chosen hue.
    hsv.saturation = value.x;
    hsv.value = value.y;
    UpdateUI();
}

void ColorPickerUI::OnChangeHue(float value) {
    hsv.hue = value;
    UpdateUI();
}

void ColorPickerUI::OnChangeAlpha(float value) {
    alpha = value;
    UpdateUI();
}

void ColorPickerUI::OnChangeHex(const std::string& text) {
    Color color;
    // Digits are taken with or without "#". Text that is no colour changes nothing, and UpdateUI
    // restores the field.
    if (TryParseColor(text.starts_with("#") ? text : "#" + text, color)) return SetColor(color);
    UpdateUI();
}

void ColorPickerUI::OnClickCopy() {
    colorClipboard = GetColor();
    // Needed so that the paste button becomes usable now that there is something to paste.
    UpdateUI();
}

void ColorPickerUI::OnClickPaste() {
    if (colorClipboard) SetColor(*colorClipboard);
}

void ColorPickerUI::OnClickAddColor() {
    // Added at the end, even if the palette has the same colour already.
    EditPalette([this](std::vector<Color>& palette) { palette.push_back(GetColor()); });
}

}
