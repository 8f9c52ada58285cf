#include "src/features/editor/tiles/TilePropertyItem.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/ToastController.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/GameScriptListUI.h"
#include "src/features/editor/tiles/PropertyTexts.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(TilePropertyItem)

namespace {

using Type = TilePropertyType;

// Texts of levels may hold anything: what can't be read counts as the default, as it does in the game.
template <class T>
T Read(const std::string& text, const TileProperty& property, T otherwise) {
    T value = std::move(otherwise);
    if (!TryParse(text, value)) TryParse(property.defaultValue, value);
    return value;
}

}

void TilePropertyItem::OnCreate() {
    dragHandle->AddTrigger(PointerKind::DRAG, this, [this](PointerEvent& event) { Drag(event); });
    dragHandle->AddTrigger(PointerKind::UP, this,
                           [this](PointerEvent&) { ApplyNumber(unrestrictedValue, true); });
}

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
    const std::optional<std::string> unique =
        EditorScreen::Current().properties->GetSelectionUniqueValue(*property);
    const std::string* value = unique ? &*unique : nullptr;
    nameLabel->SetText(PropertyTexts::Title(property->name, property->optional));

    const Type type = property->type;
    const bool isNumber = type == Type::INT || type == Type::FLOAT || IsUnrestricted();
    const bool isChoice =
        type == Type::SPRITE || type == Type::SCRIPT || type == Type::LINK || type == Type::COLOR;
    toggle->object->SetActive(type == Type::BOOL);
    slider->object->SetActive(isNumber && !IsUnrestricted());
    field->object->SetActive(isNumber || type == Type::STRING);
    dragHandle->object->SetActive(IsUnrestricted());
    dropdown->object->SetActive(type == Type::ENUM);
    choiceButton->SetActive(isChoice);

    if (type == Type::BOOL) {
        toggle->SetOnWithoutNotify(value && Read(*value, *property, false));
        toggle->object->FindInTree("mixedGo")->SetActive(!value);
    } else if (isNumber) {
        ShowNumber(value);
    } else if (type == Type::STRING) {
        field->characterLimit = property->maxLength;
        field->SetTextWithoutNotify(value ? *value : PropertyTexts::MIXED);
    } else if (type == Type::ENUM) {
        std::vector<Dropdown::Option> options;
        for (const std::string& name : property->enumValues) options.push_back({StringUtils::NicifySlug(name)});
        dropdown->SetOptions(std::move(options));
        const auto& names = property->enumValues;
        auto found = value ? std::ranges::find(names, *value) : names.end();
        if (value && found == names.end()) found = std::ranges::find(names, property->defaultValue);
        dropdown->SetIndexWithoutNotify(found == names.end() ? -1 : int(found - names.begin()));
        if (!value) dropdown->SetCaption(PropertyTexts::MIXED);
    } else {
        ShowChoice(value);
    }
}

float TilePropertyItem::ReadNumber(const std::string& text) const {
    return IsWhole() ? float(Read(text, *property, int32_t(property->min))) : Read(text, *property, property->min);
}

void TilePropertyItem::ShowNumber(const std::string* value) {
    const bool usesDefaultKeyboard =
        LocalData::Instance().settings.editor.defaultKeyboardForNumericPropertiesV2;
    UIUtils::InitializeNumericFields(usesDefaultKeyboard, {field.Get()});
    field->characterLimit = 0;
    const float number = value ? ReadNumber(*value) : property->min;
    unrestrictedValue = number;
    if (!IsUnrestricted()) {
        slider->SetRange(property->min, property->max);
        slider->SetValueWithoutNotify(number);
    }
    field->SetTextWithoutNotify(value ? PropertyTexts::Number(number) : PropertyTexts::MIXED);
}

void TilePropertyItem::ShowChoice(const std::string* value) {
    const Type type = property->type;
    const bool isText = !value || type == Type::SCRIPT || type == Type::LINK;
    choiceLabel->object->SetActive(isText);
    choiceImage->object->SetActive(value && type == Type::SPRITE);
    choiceColor->object->SetActive(value && type == Type::COLOR);
    if (!value) {
        choiceLabel->SetText(PropertyTexts::MIXED);
        choiceLabel->SetColor(Color::White());
    } else if (type == Type::SCRIPT) {
        PropertyTexts::ShowScript(*choiceLabel, *value);
    } else if (type == Type::LINK) {
        PropertyTexts::ShowLinks(*choiceLabel, Read(*value, *property, std::vector<int32_t>()));
    } else if (type == Type::SPRITE) {
        PropertyTexts::ShowSprite(*choiceImage, *value);
    } else {
        choiceColor->SetColor(Read(*value, *property, Color::White()));
    }
}

// --- Changes ----------------------------------------------------------------------------------------------

void TilePropertyItem::Apply(const std::string& value, bool registerChange) {
    EditorScreen::Current().properties->ApplyProperty(*property, value, registerChange);
}

void TilePropertyItem::OnClickReset() { EditorScreen::Current().properties->ResetProperty(*property); }

void TilePropertyItem::OnChangeBool(bool on) { Apply(ToText(on)); }

void TilePropertyItem::OnChangeEnum(int index) { Apply(property->enumValues[size_t(index)]); }

void TilePropertyItem::OnChangeText(const std::string& text) {
    if (property->type == Type::STRING) return Apply(text);
    float value = 0;
    if (StringUtils::TryParse(text, value)) return ApplyNumber(value, true);
    ToastController::Instance().Show(Localization::Get("invalid_property"));
    UpdateUI();
}

void TilePropertyItem::OnChangeNumber(float value) { ApplyNumber(value, false); }
void TilePropertyItem::OnPointerUpNumber(float value) { ApplyNumber(value, true); }

void TilePropertyItem::Drag(const PointerEvent& event) {
    const float zoom =
        property->dragSpeedBasedOnZoom ? EditorScreen::Current().canvas->OrthographicSize() / 18 : 1;
    unrestrictedValue =
        RoundHalfEven(unrestrictedValue + zoom * event.movement.x * property->dragSpeed, 3);
    ApplyNumber(unrestrictedValue, false);
}

void TilePropertyItem::ApplyNumber(float value, bool registerChange) {
    if (IsUnrestricted()) {
        unrestrictedValue = value;
    } else if (IsWhole()) {
        value = MathUtils::Step(std::trunc(value), std::trunc(property->step), std::trunc(property->min),
                                std::trunc(property->max));
    } else {
        value = MathUtils::Step(value, property->step, property->min, property->max);
    }
    if (IsWhole()) value = std::trunc(std::clamp(value, -2e9f, 2e9f));
    slider->SetValueWithoutNotify(value);
    field->SetTextWithoutNotify(PropertyTexts::Number(value));
    Apply(IsWhole() ? ToText(int32_t(value)) : ToText(value), registerChange);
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
            return ChooseColor();
    }
}

// The row may show another property by the time the player has chosen.
std::function<void(const std::string&)> TilePropertyItem::Answer() const {
    return [property = property](const std::string& value) {
        EditorScreen::Current().properties->ApplyProperty(*property, value, true);
    };
}

void TilePropertyItem::ChooseSprite() {
    Dialogs::Get<SpriteListUI>().Open(
        [answer = Answer()](const std::string& atlas, const std::string& sprite) { answer(atlas + "#" + sprite); });
}

void TilePropertyItem::ChooseScript() {
    Dialogs::Get<GameScriptListUI>().Open(
        [answer = Answer()](const std::string& scriptId, bool) { answer(scriptId); });
}

void TilePropertyItem::ChooseLinks() {
    EditorScreen& editor = EditorScreen::Current();
    const auto value = editor.properties->GetSelectionUniqueValue(*property);
    editor.picking->StartLinkSelection(
        value ? Read(*value, *property, std::vector<int32_t>()) : std::vector<int32_t>(), property->maxLinks,
        [answer = Answer()](const std::vector<int32_t>& ids) { answer(ToText(ids)); });
}

void TilePropertyItem::ChooseColor() {
    const auto value = EditorScreen::Current().properties->GetSelectionUniqueValue(*property);
    const Color color = value ? Read(*value, *property, Color::White()) : Color::White();
    Dialogs::Get<ColorPickerUI>().Open(
        color, true, [property = property, answer = Answer()](Color chosen, bool onlyAlpha) {
            if (!onlyAlpha) return answer(ToText(chosen));
            EditorScreen::Current().properties->ApplyPropertyColorAlpha(*property, chosen.a, true);
        });
}

}
