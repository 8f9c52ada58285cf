#include "src/features/editor/objects/panels/RavuPrefabPropertyItem.h"

#include "engine/content/Content.h"
#include "engine/data/NumberText.h"
#include "src/client/ui/dialogs/GenericPickerUI.h"
#include "src/features/editor/StoredNames.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/panels/RavuPatternPickerUI.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/scripts/SaturatedInt.h"
#include "src/shared/graphics/GameTextures.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/scripts/RavuValueText.h"

namespace Brastel {

REGISTER_COMPONENT(RavuPrefabPropertyItem)

namespace {

const std::string KEY = "editor_change_edit_object_properties";

bool IsWhole(const RavuPrefabProperty& property) {
    return property.type == RavuPrefabPropertyType::INT ||
           property.type == RavuPrefabPropertyType::UNRESTRICTED_INT;
}

float NumberOf(const RavuPrefabProperty& property, const RavuPropertyValue& value) {
    return IsWhole(property) ? float(value.IntValue()) : value.FloatValue();
}

// Down to the grid that starts at the lowest value.
float Snapped(const RavuPrefabProperty& property, float number) {
    if (!IsWhole(property)) return MathUtils::Step(number, property.step, property.min, property.max);
    return std::trunc(MathUtils::Step(
        std::trunc(number), std::trunc(property.step), std::trunc(property.min), std::trunc(property.max)));
}

std::string TextOf(const RavuValue& value) {
    return RavuValueText::ToValueString(value, *ObjectEditor().LevelData, nullptr);
}

}

// In the order of RavuPrefabPropertyType.
const RavuPrefabPropertyItem::Kind RavuPrefabPropertyItem::KINDS[] = {
    /* BOOL */ {&RavuPrefabPropertyItem::boolGo, &RavuPrefabPropertyItem::ShowBool},
    /* INT */ {&RavuPrefabPropertyItem::sliderGo, &RavuPrefabPropertyItem::ShowNumber},
    /* FLOAT */ {&RavuPrefabPropertyItem::sliderGo, &RavuPrefabPropertyItem::ShowNumber},
    /* STRING */ {&RavuPrefabPropertyItem::stringGo, &RavuPrefabPropertyItem::ShowString},
    /* ENUM */ {&RavuPrefabPropertyItem::enumGo, &RavuPrefabPropertyItem::ShowEnum},
    /* SPRITE */
    {&RavuPrefabPropertyItem::pictureGo, &RavuPrefabPropertyItem::ShowSprite,
     &RavuPrefabPropertyItem::SelectSprite},
    /* SCRIPT */ {&RavuPrefabPropertyItem::textGo, &RavuPrefabPropertyItem::ShowScript},
    /* LINK */
    {&RavuPrefabPropertyItem::textGo, &RavuPrefabPropertyItem::ShowLink, &RavuPrefabPropertyItem::SelectLink},
    /* COLOR */
    {&RavuPrefabPropertyItem::colorGo, &RavuPrefabPropertyItem::ShowColor,
     &RavuPrefabPropertyItem::SelectColor},
    /* UNRESTRICTED_INT */ {&RavuPrefabPropertyItem::freeNumberGo, &RavuPrefabPropertyItem::ShowFreeNumber},
    /* UNRESTRICTED_FLOAT */ {&RavuPrefabPropertyItem::freeNumberGo, &RavuPrefabPropertyItem::ShowFreeNumber},
    /* VECTOR */ {&RavuPrefabPropertyItem::vectorGo, &RavuPrefabPropertyItem::ShowVector},
    /* PATTERN */
    {&RavuPrefabPropertyItem::pictureGo, &RavuPrefabPropertyItem::ShowPattern,
     &RavuPrefabPropertyItem::SelectPattern},
    /* PARTICLE_TEXTURE */
    {&RavuPrefabPropertyItem::pictureGo, &RavuPrefabPropertyItem::ShowParticleTexture,
     &RavuPrefabPropertyItem::SelectParticleTexture},
};

void RavuPrefabPropertyItem::OnCreate() {
    numberInput->onType.Add(this, [this](float typed) { SetNumber(typed); });
    freeNumberInput->onType.Add(this, [this](float typed) { SetFreeNumber(typed); });
    ListenToDrags(*freeNumberInput, [this] { return number; }, [this](float moved) { SetFreeNumber(moved); });
    for (auto [input, component] :
         {std::pair(vectorXInput, &Vector2::x), std::pair(vectorYInput, &Vector2::y)}) {
        const auto set = [this, component = component](float typed) { SetVector(component, typed); };
        input->onType.Add(this, set);
        ListenToDrags(*input, [this, component = component] { return vector.*component; }, set);
    }
}

void RavuPrefabPropertyItem::ListenToDrags(
    NumberInput& input, std::function<float()> start, std::function<void(float)> set) {
    input.onDragStart.Add(this, [this, start] {
        dragStart = start();
        edit.Start(ObjectEditor(), KEY);
    });
    input.onDrag.Add(this, [this, set](float way) {
        if (!edit.IsOpen()) return;
        const float zoom = property->dragSpeedBasedOnZoom ? ObjectEditor().canvas->ZoomFactor() : 1;
        set(RoundHalfEven(dragStart + zoom * way * property->dragSpeed, 3));
    });
    input.onDragEnd.Add(this, [this] { edit.Commit(); });
}

void RavuPrefabPropertyItem::Initialize(const RavuPrefabProperty* const& newProperty) {
    property = newProperty;
    UpdateUI();
}

void RavuPrefabPropertyItem::UpdateUI() {
    nameLabel->SetText(StoredNames::Property(EnumName(property->id)));
    const Kind& kind = GetKind();
    for (const auto& editor :
         {boolGo, sliderGo, freeNumberGo, vectorGo, stringGo, enumGo, textGo, colorGo, pictureGo}) {
        editor->SetActive(editor == this->*kind.editor);
    }
    const SharedValue value = ObjectEditor().properties->GetSelectionUniqueValue(*property);
    slider->object->SetActive(kind.editor == &RavuPrefabPropertyItem::sliderGo);
    severalGo->SetActive(false);
    (this->*kind.show)(value);
}

template <class Value>
void RavuPrefabPropertyItem::Apply(const Value& value) {
    // The commit may show another property here.
    const RavuPrefabProperty& changed = *property;
    if (edit.IsOpen()) return ObjectEditor().properties->ApplyProperty(changed, value, true);
    SelectionEdit step;
    if (step.Start(ObjectEditor(), KEY)) ObjectEditor().properties->ApplyProperty(changed, value, true);
}

void RavuPrefabPropertyItem::OnClickReset() { ObjectEditor().properties->ResetProperty(*property); }

void RavuPrefabPropertyItem::OnClickSelect() {
    if (const auto select = GetKind().select) (this->*select)();
}

// --- Switches, texts, choices -----------------------------------------------------------------------------

void RavuPrefabPropertyItem::ShowBool(const SharedValue& value) {
    boolToggle->SetOnWithoutNotify(value && value->BoolValue());
    severalGo->SetActive(!value);
}
void RavuPrefabPropertyItem::OnChangeBool(bool on) { Apply(on); }

void RavuPrefabPropertyItem::ShowString(const SharedValue& value) {
    stringInputField->characterLimit = property->maxLength;
    if (!stringInputField->IsEditing())
        stringInputField->SetTextWithoutNotify(value ? value->StringValue() : "");
}
void RavuPrefabPropertyItem::OnChangeString(const std::string& text) { Apply(text); }

void RavuPrefabPropertyItem::ShowEnum(const SharedValue& value) {
    std::vector<Dropdown::Option> options;
    for (const std::string& name : property->enumValues) options.push_back({StoredNames::Choice(name)});
    enumDropdown->SetOptions(std::move(options));
    enumDropdown->SetIndexWithoutNotify(value ? value->IntValue() : -1);
    if (!value) enumDropdown->SetCaption("-");
}
void RavuPrefabPropertyItem::OnChangeEnum(int index) { Apply(int32_t(index)); }

// --- Numbers ----------------------------------------------------------------------------------------------

void RavuPrefabPropertyItem::ShowNumber(const SharedValue& value) {
    slider->SetWholeNumbers(IsWhole(*property));
    slider->SetRange(Snapped(*property, property->min), Snapped(*property, property->max));
    slider->SetValueWithoutNotify(value ? NumberOf(*property, *value) : property->min);
    if (value) return numberInput->Show(NumberOf(*property, *value));
    numberInput->ShowSeveral();
}

void RavuPrefabPropertyItem::SetNumber(float typed) {
    const float snapped = Snapped(*property, typed);
    slider->SetValueWithoutNotify(snapped);
    numberInput->Show(snapped);
    if (IsWhole(*property)) return Apply(SaturatedInt(snapped));
    Apply(snapped);
}

void RavuPrefabPropertyItem::OnChangeSlider(float value) {
    if (edit.IsOpen() || edit.Start(ObjectEditor(), KEY)) SetNumber(value);
}

void RavuPrefabPropertyItem::ShowFreeNumber(const SharedValue& value) {
    number = value ? NumberOf(*property, *value) : property->min;
    if (!value) return freeNumberInput->ShowSeveral();
    if (IsWhole(*property)) return freeNumberInput->Show(value->IntValue());
    freeNumberInput->Show(number);
}

void RavuPrefabPropertyItem::SetFreeNumber(float typed) {
    number = typed;
    if (!IsWhole(*property)) {
        freeNumberInput->Show(number);
        return Apply(number);
    }
    freeNumberInput->Show(SaturatedInt(number));
    Apply(SaturatedInt(number));
}

void RavuPrefabPropertyItem::ShowVector(const SharedValue& value) {
    vector = value ? value->VectorValue() : Vector2();
    if (value) {
        vectorXInput->Show(vector.x);
        vectorYInput->Show(vector.y);
    } else {
        vectorXInput->ShowSeveral();
        vectorYInput->ShowSeveral();
    }
}

void RavuPrefabPropertyItem::SetVector(float Vector2::* component, float typed) {
    vector.*component = typed;
    vectorXInput->Show(vector.x);
    vectorYInput->Show(vector.y);
    Apply(vector);
}

// --- What is chosen elsewhere -----------------------------------------------------------------------------

void RavuPrefabPropertyItem::ShowScript(const SharedValue& value) {
    RavuValue script{.type = RavuValueType::SCRIPT_CONSTANT};
    if (value) script.intValue = value->IntValue();
    textLabel->SetText(value ? TextOf(script) : "-");
}

void RavuPrefabPropertyItem::ShowLink(const SharedValue& value) {
    objectIds = value && value->IntListValue() ? *value->IntListValue() : std::vector<int32_t>();
    const std::string names =
        objectIds.empty() ? "--" : RavuValueText::ToObjectLines(objectIds, *ObjectEditor().LevelData);
    textLabel->SetText(value ? names : "-");
}

void RavuPrefabPropertyItem::SelectLink() {
    ObjectEditor().picking->StartLinkSelection(
        objectIds, property->maxLinks, [this](const std::vector<int32_t>& ids) { Apply(ids); });
}

void RavuPrefabPropertyItem::ShowColor(const SharedValue& value) {
    color = value ? value->ColorValue() : Color::White();
    colorView->Initialize(value ? color : Color::Clear());
    severalGo->SetActive(!value);
}

void RavuPrefabPropertyItem::SelectColor() {
    Dialogs::Get<ColorPickerUI>().Open(color, true, [this](Color chosen, bool onlyAlpha) {
        if (!onlyAlpha) return Apply(chosen);
        SelectionEdit step;
        if (step.Start(ObjectEditor(), KEY))
            ObjectEditor().properties->ApplyPropertyColorAlpha(*property, chosen.a);
    });
}

void RavuPrefabPropertyItem::ShowSprite(const SharedValue& value) {
    severalGo->SetActive(!value);
    const auto [atlas, sprite] = GameSprite::Split(value ? value->StringValue() : "");
    const std::string address = GameSprite::GetAddress(atlas, sprite);
    pictureImage->SetSprite(address.empty() ? nullptr : Content::Current().Get<Sprite>(address));
}

void RavuPrefabPropertyItem::SelectSprite() {
    Dialogs::Get<SpriteListUI>().Open(
        [this](const std::string& atlas, const std::string& sprite) { Apply(atlas + "#" + sprite); });
}

void RavuPrefabPropertyItem::ShowPattern(const SharedValue& value) {
    severalGo->SetActive(!value);
    pictureImage->SetSprite(nullptr);
    if (value) pictureImage->SetTexture(PatternPicture(value->IntValue()));
}

void RavuPrefabPropertyItem::SelectPattern() {
    Dialogs::Get<RavuPatternPickerUI>().Open([this](int32_t patternId) { Apply(patternId); });
}

void RavuPrefabPropertyItem::ShowParticleTexture(const SharedValue& value) {
    severalGo->SetActive(!value);
    pictureImage->SetSprite(value ? GetParticleSprite(value->StringValue()) : nullptr);
}

void RavuPrefabPropertyItem::SelectParticleTexture() {
    std::vector<GenericItemData> choices;
    for (const auto& [id, address] : GetLevelCatalogue().particleTextures) {
        choices.push_back({.sprite = GetParticleSprite(id), .value = id});
    }
    Dialogs::Get<GenericPickerUI>().Open(
        choices, [this](const std::any& id) { Apply(std::any_cast<std::string>(id)); }, false);
}

}
