/*
 * Shows one property of the selected objects in the control that suits its type, and writes the
 * player's changes back to them. Values travel as text both ways: UpdateUI asks the screen's
 * properties for the value that the selection shares, parses it and shows it, while the handlers
 * turn a new value into text and hand it to ApplyProperty. When there is no shared value, the
 * controls show that the objects differ. Initialize has to come first, as the other methods read
 * `property`. `number` and `dragStart` carry a numeric value from one step of a drag to the next.
 */
#include "src/features/editor/tiles/TilePropertyItem.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/features/editor/StoredNames.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/PropertyTexts.h"
#include "src/features/editor/tiles/scripts/GameScriptListUI.h"
#include "src/shared/core/MathUtils.h"

namespace Brastel {

REGISTER_COMPONENT(TilePropertyItem)

namespace {

// Texts of levels may hold anything: what can't be read counts as the default, as it does in the game.
template <class T>
T Read(const std::string& text, const TileProperty& property, T otherwise) {
    // `otherwise` remains only where neither the text nor the default can be read. With the text
    // "abc" and the default "5", a number comes out as 5.
    T value = std::move(otherwise);
    if (!TryParse(text, value)) TryParse(property.defaultValue, value);
    return value;
}

}

void TilePropertyItem::OnCreate() {
    for (const Ref<NumberInput>& input : {numberInput, freeNumberInput}) {
        input->onType.Add(this, [this](float typed) { ApplyNumber(typed, true); });
    }
    // The steps of a drag count from this value and not from the last one applied, so what a whole
    // number loses by truncation doesn't add up on the way.
    freeNumberInput->onDragStart.Add(this, [this] { dragStart = number; });
    freeNumberInput->onDrag.Add(this, [this](float way) {
        const float zoom = property->dragSpeedBasedOnZoom ? EditorScreen::Current().canvas->ZoomFactor() : 1;
        // `way` is the whole distance since the drag began. From 2, with a zoom of 1, a way of 10
        // and a speed of 0.1, the value becomes 3. The steps are applied without being registered.
        ApplyNumber(RoundHalfEven(dragStart + zoom * way * property->dragSpeed, 3), false);
    });
    // Applies the last value once more, this time registered, so that a whole drag counts as one
    // change.
    freeNumberInput->onDragEnd.Add(this, [this] { ApplyNumber(number, true); });
}

// Keeps the pointer and not a copy, so the property must outlive its use here. It must not be
// null, as UpdateUI reads it at once.
void TilePropertyItem::Initialize(const TileProperty* const& data) {
    property = data;
    UpdateUI();
}

bool TilePropertyItem::IsWhole() const {
    return property->type == Type::INT || property->type == Type::UNRESTRICTED_INT;
}
bool TilePropertyItem::IsUnrestricted() const {
    return property->type == Type::UNRESTRICTED_INT || property->type == Type::UNRESTRICTED_FLOAT;
}

// --- What it shows ----------------------------------------------------------------------------------------

void TilePropertyItem::UpdateUI() {
    // Empty when the selected objects don't share one value. `value` is null from then on, which
    // the Show methods take as "mixed".
    const std::optional<std::string> unique =
        EditorScreen::Current().properties->GetSelectionUniqueValue(*property);
    const std::string* value = unique ? &*unique : nullptr;
    nameLabel->SetText(PropertyTexts::Title(property->name, property->optional));

    const Type type = property->type;
    // INT and FLOAT have a range and get the slider with its number field. The unrestricted types
    // get the field that can be dragged instead.
    const bool isBound = type == Type::INT || type == Type::FLOAT;
    toggle->object->SetActive(type == Type::BOOL);
    slider->object->SetActive(isBound);
    numberInput->object->SetActive(isBound);
    freeNumberInput->object->SetActive(IsUnrestricted());
    textField->object->SetActive(type == Type::STRING);
    dropdown->object->SetActive(type == Type::ENUM);
    choiceButton->SetActive(type == Type::SCRIPT || type == Type::LINK);
    pictureButton->SetActive(type == Type::SPRITE);
    colorView->object->SetActive(type == Type::COLOR);
    // These three have no text of their own that could say "mixed", so a separate object says it.
    // The others say it in their field, caption or label.
    severalGo->SetActive(!value && (type == Type::BOOL || type == Type::SPRITE || type == Type::COLOR));

    if (type == Type::BOOL) {
        // Set without notifying, as OnChangeBool would otherwise write the shown state back to the
        // objects. A mixed selection shows as off.
        toggle->SetOnWithoutNotify(value && Read(*value, *property, false));
    } else if (isBound || IsUnrestricted()) {
        ShowNumber(value);
    } else if (type == Type::STRING) {
        textField->characterLimit = property->maxLength;
        textPlaceholder->SetText(value ? "" : PropertyTexts::MIXED);
        // A refresh can arrive while the player types, and must not replace the unfinished text.
        if (!textField->IsEditing()) textField->SetTextWithoutNotify(value ? *value : "");
    } else if (type == Type::ENUM) {
        ShowEnum(value);
    } else {
        ShowChoice(value);
    }
}

void TilePropertyItem::ShowEnum(const std::string* value) {
    const std::vector<std::string>& names = property->enumValues;
    std::vector<Dropdown::Option> options;
    // Options stand in the order of `enumValues`, because OnChangeEnum turns the index straight
    // back into a name.
    for (const std::string& name : names) options.push_back({StoredNames::Choice(name)});
    dropdown->SetOptions(std::move(options));
    auto found = value ? std::ranges::find(names, *value) : names.end();
    // A stored name that is not in the list shows as the default. With the names a, b, c, the
    // default b and the stored text x, the index is 1. It is -1 for a mixed selection, or when the
    // default isn't in the list either.
    if (value && found == names.end()) found = std::ranges::find(names, property->defaultValue);
    dropdown->SetIndexWithoutNotify(found == names.end() ? -1 : int(found - names.begin()));
    if (!value) dropdown->SetCaption(PropertyTexts::MIXED);
}

// A whole number is parsed as an integer and only then turned into a float, the form that `number`
// and the controls share.
float TilePropertyItem::ReadNumber(const std::string& text) const {
    return IsWhole() ? float(Read(text, *property, int32_t(property->min)))
                     : Read(text, *property, property->min);
}

void TilePropertyItem::ShowNumber(const std::string* value) {
    // A mixed selection has no number to start from, so a drag begins at the minimum.
    number = value ? ReadNumber(*value) : property->min;
    if (!IsUnrestricted()) {
        // The row may have shown another property before, so the kind of steps and the range are
        // set anew ahead of the value.
        slider->SetWholeNumbers(IsWhole());
        slider->SetRange(property->min, property->max);
        slider->SetValueWithoutNotify(number);
    }
    NumberInput& input = IsUnrestricted() ? *freeNumberInput : *numberInput;
    value ? input.Show(number) : input.ShowSeveral();
}

void TilePropertyItem::ShowChoice(const std::string* value) {
    switch (property->type) {
        case Type::SPRITE:
            pictureImage->object->SetActive(value);
            if (value) PropertyTexts::ShowSprite(*pictureImage, *value);
            break;
        case Type::COLOR:
            // Read falls back to white for a colour that can't be parsed, while a mixed selection
            // shows as fully transparent.
            colorView->Initialize(value ? Read(*value, *property, Color::White()) : Color::Clear());
            break;
        case Type::SCRIPT:
        case Type::LINK:
            if (!value) {
                choiceLabel->SetText(PropertyTexts::MIXED);
                choiceLabel->SetColor(Color::White());
            } else if (property->type == Type::SCRIPT) {
                PropertyTexts::ShowScript(*choiceLabel, *value);
            } else {
                PropertyTexts::ShowLinks(*choiceLabel, Read(*value, *property, std::vector<int32_t>()));
            }
            break;
        default:
            break;
    }
}

// --- Changes ----------------------------------------------------------------------------------------------

void TilePropertyItem::Apply(const std::string& value, bool registerChange) {
    EditorScreen::Current().properties->ApplyProperty(*property, value, registerChange);
}

void TilePropertyItem::OnClickReset() { EditorScreen::Current().properties->ResetProperty(*property); }

void TilePropertyItem::OnChangeBool(bool on) { Apply(ToText(on)); }

// The index is not checked. The -1 that ShowEnum uses for "no entry" must not arrive here.
void TilePropertyItem::OnChangeEnum(int index) { Apply(property->enumValues[size_t(index)]); }

void TilePropertyItem::OnChangeText(const std::string& text) { Apply(text); }
// The slider applies its value while it moves and registers it only when it is let go, so that one
// movement is one change.
void TilePropertyItem::OnChangeNumber(float value) { ApplyNumber(value, false); }
void TilePropertyItem::OnPointerUpNumber(float value) { ApplyNumber(value, true); }

// Every numeric input ends here: the value is limited, made to fit the type, shown, and applied as
// text. For an UNRESTRICTED_INT, 7.8 leaves 7.8 in `number` but shows and stores 7; -7.8 gives -7,
// as truncation goes towards zero.
void TilePropertyItem::ApplyNumber(float value, bool registerChange) {
    // The limit lies within the range of int32_t, which ends near 2.147e9, so the conversion at
    // the end can't overflow.
    number = std::clamp(value, -2e9f, 2e9f);
    float applied = IsWhole() ? std::trunc(number) : number;
    if (!IsUnrestricted()) {
        // For a whole number, step and bounds lose their fractions too: a minimum of 0.5 counts as
        // 0.
        auto whole = [this](float bound) { return IsWhole() ? std::trunc(bound) : bound; };
        applied = MathUtils::Step(applied, whole(property->step), whole(property->min), whole(property->max));
        // Without notifying, or the slider would call OnChangeNumber and come back here.
        slider->SetValueWithoutNotify(applied);
    }
    (IsUnrestricted() ? freeNumberInput : numberInput)->Show(applied);
    Apply(IsWhole() ? ToText(int32_t(applied)) : ToText(applied), registerChange);
}

// --- Pickers ----------------------------------------------------------------------------------------------

void TilePropertyItem::OnClickChoose() {
    switch (property->type) {
        case Type::SPRITE:
            return ChooseSprite();
        case Type::SCRIPT:
            return ChooseScript();
        case Type::LINK:
            return ChooseLinks();
        default:
            // What remains is COLOR, as the buttons are shown only for the types handled above and
            // this one.
            return ChooseColor();
    }
}

// The row may show another property by the time the player has chosen.
std::function<void(const std::string&)> TilePropertyItem::Answer() const {
    // Copies the pointer instead of capturing `this`, so the answer goes to the property for which
    // the picker was opened. It applies to whatever is selected when the answer comes, unlike
    // ChooseLinks.
    return [property = property](const std::string& value) {
        EditorScreen::Current().properties->ApplyProperty(*property, value, true);
    };
}

void TilePropertyItem::ChooseSprite() {
    Dialogs::Get<SpriteListUI>().Open(
        [answer = Answer()](const std::string& atlas, const std::string& sprite) {
            // Atlas and sprite are stored as one text: "a" and "b" become "a#b".
            answer(atlas + "#" + sprite);
        });
}

void TilePropertyItem::ChooseScript() {
    Dialogs::Get<GameScriptListUI>().Open(
        [answer = Answer()](const std::string& scriptId, bool) { answer(scriptId); });
}

void TilePropertyItem::ChooseLinks() {
    EditorScreen& editor = EditorScreen::Current();
    // A mixed selection starts with no links, and the finished list then goes to all targets as
    // one value.
    const auto value = editor.properties->GetSelectionUniqueValue(*property);
    editor.picking->StartLinkSelection(
        value ? Read(*value, *property, std::vector<int32_t>()) : std::vector<int32_t>(), property->maxLinks,
        // Other objects can be selected meanwhile.
        [property = property,
         targets = editor.properties->GetSelectedIds()](const std::vector<int32_t>& ids) {
            EditorScreen::Current().properties->ApplyProperty(*property, ToText(ids), targets);
        });
}

void TilePropertyItem::ChooseColor() {
    const auto value = EditorScreen::Current().properties->GetSelectionUniqueValue(*property);
    const Color color = value ? Read(*value, *property, Color::White()) : Color::White();
    Dialogs::Get<ColorPickerUI>().Open(
        color, true, [property = property, answer = Answer()](Color chosen, bool onlyAlpha) {
            // When only the alpha was changed, only the alpha is passed on. Otherwise objects of
            // different colours would all receive the white with which the picker opened for them.
            if (!onlyAlpha) return answer(ToText(chosen));
            EditorScreen::Current().properties->ApplyPropertyColorAlpha(*property, chosen.a, true);
        });
}

}
