/*
 * Shows script values as rows and edits one of them in a dialog, with operands nested to any
 * depth. Open pushes a copy on a stack whose last entry is shown; an operand's row pushes another,
 * and going back or saving pops it. UpdateUI picks the editor through KindOf, and the controls
 * write into the last entry through Value(). Saving calls that entry's callback, which for an
 * operand puts the value into the one around it. ShowTypes has to run before UpdateUI when the
 * last entry changes, since the selected type is looked up in its list.
 */
#include "src/features/editor/objects/scripts/RavuValueUI.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/client/ui/dialogs/GenericPickerUI.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/features/editor/objects/scripts/RavuScriptEditorUI.h"
#include "src/features/editor/objects/scripts/RavuVariableUI.h"
#include "src/features/editor/objects/scripts/ScriptChoices.h"
#include "src/features/editor/panels/AudioListUI.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/shared/game/scripts/SaturatedInt.h"
#include "src/shared/level/scripts/RavuValueText.h"
#include "src/shared/level/scripts/TransitionType.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(RavuValueItem)
REGISTER_COMPONENT(RavuValueUI)

using enum RavuValueType;

namespace {

constexpr float DRAG_SPEED = 0.1f;  // for each pixel

// The script in whose words values are told; null among the variables of the level.
const RavuScript* CurrentScript() { return Dialogs::Get<RavuScriptEditorUI>().Script.get(); }

// Needs the level and the current script to put a value into words. A value without words shows as
// "--", so the row never looks blank.
std::string TextOf(const RavuValue& value) {
    const std::string text = RavuValueText::ToValueString(value, *ObjectEditor().LevelData, CurrentScript());
    return text.empty() ? "--" : text;
}

// The position in this list is what OnChangeEnum stores as intValue, so the order of the entries
// has to agree with the values of the enum.
template <class Enum>
std::vector<Dropdown::Option> NamesOf() {
    std::vector<Dropdown::Option> options;
    for (auto [name, value] : ENUM_ENTRIES<Enum>) options.push_back({StringUtils::NicifySlug(name)});
    return options;
}

}

// The name is escaped because an author may have typed tags into it. The kind goes in as it is, so
// callers must pass plain text.
std::string NameWithKind(const std::string& name, const std::string& kind) {
    return EscapeTags(name) + "<br><size=75%><color=#B194FF>" + kind + "</color></size>";
}

std::string CategoryNames(const std::vector<RavuValueCategory>& categories) {
    std::string names;
    for (RavuValueCategory category : categories) {
        names += (names.empty() ? "" : ", ") + StringUtils::NicifySlug(EnumName(category));
    }
    return names;
}

// --- Rows of values ---------------------------------------------------------------------------------------

void RavuValueItem::Initialize(const RavuValueItemData& newData) {
    data = newData;
    // An operand also tells which categories it accepts, as its name alone doesn't say what may be
    // put there.
    nameLabel->SetText(data.isOperand ? NameWithKind(data.name, CategoryNames(data.categories)) : data.name);
    valueLabel->SetText(data.value ? TextOf(*data.value) : data.text);
    // OnClickReset calls the function without a check, so the button must be off when there is
    // none.
    resetButton->SetActive(bool(data.reset));
}

void RavuValueItem::OnClickEdit() {
    const RavuValueItemData shown = data;  // the row may show something else by then
    // A way to choose wins over a value. A row with neither does nothing on a click.
    if (shown.choose) return shown.choose();
    if (!shown.value) return;
    // An operand is pushed on top of the value that holds it; any other row starts a new stack.
    Dialogs::Get<RavuValueUI>().Open(*shown.value, shown.name, shown.categories, !shown.isOperand, shown.set);
}

void RavuValueItem::OnClickReset() {
    // Copied first, because resetting may fill this row anew and replace the function in data
    // while it still runs.
    const auto reset = data.reset;
    reset();
}

// --- Kinds ------------------------------------------------------------------------------------------------

const RavuValueUI::Kind RavuValueUI::KINDS[] = {
    {BOOL_CONSTANT, &RavuValueUI::boolGo, &RavuValueUI::ShowBool},
    {INT_CONSTANT, &RavuValueUI::numberGo, &RavuValueUI::ShowInt},
    {FLOAT_CONSTANT, &RavuValueUI::numberGo, &RavuValueUI::ShowFloat},
    {STRING_CONSTANT, &RavuValueUI::stringGo, &RavuValueUI::ShowString},
    {COLOR_CONSTANT, &RavuValueUI::colorGo, &RavuValueUI::ShowColor},
    {VECTOR_CONSTANT, &RavuValueUI::vectorGo, &RavuValueUI::ShowVector},
    {TRANSITION_CONSTANT, &RavuValueUI::enumGo, &RavuValueUI::ShowTransition},
    {EASING_CONSTANT, &RavuValueUI::enumGo, &RavuValueUI::ShowEasing},
    {SPRITE_CONSTANT, &RavuValueUI::spriteGo, &RavuValueUI::ShowSprite, &RavuValueUI::SelectSprite},
    {SOUND_CONSTANT, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectSound},
    {MUSIC_CONSTANT, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectMusic},
    {OBJECT_CONSTANT, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectObjects},
    {OBJECT_SET_CONSTANT, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectObjects},
    {SCRIPT_CONSTANT, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectScript},
    {LAYER_CONSTANT, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectLayer},
};
// The type stays empty in these three, as KindOf returns them by group and doesn't compare it.
const RavuValueUI::Kind RavuValueUI::VARIABLE{
    {}, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectVariable};
const RavuValueUI::Kind RavuValueUI::PARAMETER{
    {}, &RavuValueUI::textGo, &RavuValueUI::ShowText, &RavuValueUI::SelectParameter};
// Has no select function: operands are edited through their own rows.
const RavuValueUI::Kind RavuValueUI::OPERATOR{{}, &RavuValueUI::valueContainer, &RavuValueUI::ShowOperands};

// Looks for the exact type first, then for the group. SOUND_CONSTANT finds its own entry, while a
// type that is neither listed, a parameter nor a variable counts as an operator and shows its
// operands.
const RavuValueUI::Kind& RavuValueUI::KindOf(RavuValueType type) {
    for (const Kind& kind : KINDS) {
        if (kind.type == type) return kind;
    }
    if (IsParameter(type)) return PARAMETER;
    return IsVariable(type) ? VARIABLE : OPERATOR;
}

// --- The dialog -------------------------------------------------------------------------------------------

void RavuValueUI::OnCreate() {
    // Must exist before the first ShowOperands, which fills it without a check.
    valuePool.emplace(*valueContainer);
    numberInput->onType.Add(this, [this](float number) { SetNumber(number); });
    // The number at the start is remembered because onDrag adds the whole way to it. The three
    // number inputs share dragStart, so each sets it when its own drag begins.
    numberInput->onDragStart.Add(this, [this] {
        dragStart = Value().type == INT_CONSTANT ? float(Value().intValue) : Value().floatValue;
    });
    // Starting at 2, a way of 15 gives 2 + 15 * 0.1 = 3.5. Counting from the start keeps rounding
    // errors from adding up over the drag.
    numberInput->onDrag.Add(
        this, [this](float way) { SetNumber(RoundHalfEven(dragStart + way * DRAG_SPEED, 3)); });
    // One loop serves both axes: the member pointer says which part of the vector an input reads
    // and writes.
    for (auto [input, component] :
         {std::pair(vectorXInput, &Vector2::x), std::pair(vectorYInput, &Vector2::y)}) {
        input->onType.Add(
            this, [this, component = component](float number) { SetVector(component, number); });
        input->onDragStart.Add(
            this, [this, component = component] { dragStart = Value().vectorValue.*component; });
        input->onDrag.Add(this, [this, component = component](float way) {
            SetVector(component, RoundHalfEven(dragStart + way * DRAG_SPEED, 3));
        });
    }
}

void RavuValueUI::Open(
    const RavuValue& value, std::string name, Categories categories, bool resetStack, Callback callback) {
    // Back leaves the outermost entry on the stack when it closes the dialog, so a new outermost
    // value has to clear it.
    if (resetStack) stack.clear();
    stack.push_back(
        {std::move(name), std::make_shared<RavuValue>(value), std::move(categories), std::move(callback)});
    // For an operand the dialog is already open and just changes what it shows.
    if (!IsOpen()) BaseUI::Open();
    ShowTypes();
    UpdateUI();
}

void RavuValueUI::Back() {
    // Inside another value, going back drops the copy and shows the value around it, whose types
    // have to be listed again.
    if (stack.size() > 1) {
        stack.pop_back();
        ShowTypes();
        return UpdateUI();
    }
    // A finger may still be on a control: what it does reaches nobody.
    if (!stack.empty()) stack.back().value = std::make_shared<RavuValue>(Value());
    Close();
}

void RavuValueUI::OnClickSave() {
    // Without an open dialog or an entry there is nothing to save, as when a second click arrives
    // after closing.
    if (!IsOpen() || stack.empty()) return;
    // Copied out first, since Back removes the entry or swaps its value for another.
    const RavuValueData saved = stack.back();
    // Goes back before the callback, so that the value around is on top again when an operand is
    // put into it, and so that a dialog the callback opens isn't closed right away.
    Back();
    saved.callback(saved.value);
    // Still open means that an operand was saved: its row has to show the new value.
    if (IsOpen()) UpdateUI();
}

void RavuValueUI::ShowTypes() {
    // The types and the options of the dropdown run in parallel, so each push to one needs a push
    // to the other.
    types.clear();
    typeDropdownController->indexesToDisable.clear();
    std::vector<Dropdown::Option> options;
    for (RavuValueCategory category : stack.back().categories) {
        // The heading takes the next index and can't be chosen. With one category of three types,
        // the headings are at 0 and 4.
        typeDropdownController->indexesToDisable.push_back(int(options.size()));
        types.push_back(std::nullopt);
        options.push_back(
            {"<size=75%><color=#B194FF>" + StringUtils::NicifySlug(EnumName(category)) + "</color></size>"});
        for (RavuValueType type : GetSortedValueTypes(category)) {
            // Only functions have parameters.
            if (IsParameter(type) && !(CurrentScript() && CurrentScript()->function)) continue;
            types.push_back(type);
            options.push_back({RavuValueText::Type(type)});
        }
    }
    typeDropdown->SetOptions(std::move(options));
}

RavuValuePtr RavuValueUI::Copied() const {
    if (!valueClipboard) return nullptr;
    // Makes a new value on each call, so two pastes never share one that a later edit would change
    // in both places.
    return std::make_shared<RavuValue>(valueClipboard.For(*ObjectEditor().LevelData));
}

void RavuValueUI::UpdateUI() {
    const RavuValueData& data = stack.back();
    title->SetText(NameWithKind(data.name, CategoryNames(data.categories)));
    const auto copied = Copied();
    // Pasting is possible when the copied value's category is among those accepted here;
    // OnClickPaste relies on this.
    pasteButton->SetInteractable(
        copied && std::ranges::count(data.categories, GetCategory(copied->type)) > 0);
    // A type outside the list gives -1, so nothing is selected. This happens with a parameter
    // value outside a function, since ShowTypes leaves those types out.
    const auto shown = std::ranges::find(types, std::optional(Value().type));
    typeDropdown->SetIndexWithoutNotify(shown == types.end() ? -1 : int(shown - types.begin()));

    const Kind& kind = KindOf(Value().type);
    // Turns on the one editor of this kind and turns off the rest, as several kinds share an
    // editor.
    for (const auto& editor :
         {boolGo, numberGo, stringGo, colorGo, vectorGo, enumGo, spriteGo, textGo, valueContainer}) {
        editor->SetActive(editor == this->*kind.editor);
    }
    (this->*kind.show)();
}

void RavuValueUI::OnChangeType(int index) {
    // A heading has no type and leaves the value as it is; UpdateUI then puts the selection back.
    // A real type replaces the value, and what was entered before is gone.
    if (const auto type = types.at(size_t(index))) stack.back().value = Create(*type);
    UpdateUI();
}

void RavuValueUI::OnClickCopy() {
    valueClipboard = {Value(), *ObjectEditor().LevelData};
    // The paste button may become usable with this copy.
    UpdateUI();
}

void RavuValueUI::OnClickPaste() {
    if (const auto copied = Copied()) stack.back().value = copied;
    UpdateUI();
}

// --- Numbers, texts, choices ------------------------------------------------------------------------------

void RavuValueUI::ShowBool() { boolToggle->SetOnWithoutNotify(Value().boolValue); }
// No refresh is needed, as the toggle already shows the new state.
void RavuValueUI::OnChangeBool(bool on) { Value().boolValue = on; }

void RavuValueUI::ShowInt() { numberInput->Show(Value().intValue); }
void RavuValueUI::ShowFloat() { numberInput->Show(Value().floatValue); }
// Ints and floats share one input, so the type decides which field is written.
void RavuValueUI::SetNumber(float number) {
    if (Value().type == INT_CONSTANT) {
        Value().intValue = SaturatedInt(number);
    } else {
        Value().floatValue = number;
    }
    // Shows the number as it was stored, which for an int can differ from what was typed or
    // dragged.
    UpdateUI();
}

void RavuValueUI::ShowVector() {
    vectorXInput->Show(Value().vectorValue.x);
    vectorYInput->Show(Value().vectorValue.y);
}
void RavuValueUI::SetVector(float Vector2::* component, float number) {
    Value().vectorValue.*component = number;
    UpdateUI();
}

// A value may have no text yet; the field then starts empty.
void RavuValueUI::ShowString() { stringInputField->SetTextWithoutNotify(Value().stringValue.value_or("")); }
void RavuValueUI::OnChangeString(const std::string& text) { Value().stringValue = text; }

void RavuValueUI::ShowTransition() {
    // Transitions and easings share this dropdown, so the options have to be replaced before the
    // index is set.
    enumDropdown->SetOptions(NamesOf<TransitionType>());
    enumDropdown->SetIndexWithoutNotify(Value().intValue);
}
void RavuValueUI::ShowEasing() {
    enumDropdown->SetOptions(NamesOf<EasingType>());
    enumDropdown->SetIndexWithoutNotify(Value().intValue);
}
void RavuValueUI::OnChangeEnum(int index) { Value().intValue = index; }

void RavuValueUI::ShowColor() { colorView->Initialize(Value().colorValue); }
void RavuValueUI::OnClickSelectColor() {
    // Value() is looked up when the color arrives, so the color goes into the entry that is on top
    // at that moment.
    Dialogs::Get<ColorPickerUI>().Open(Value().colorValue, false, [this](Color color, bool) {
        Value().colorValue = color;
        UpdateUI();
    });
}

void RavuValueUI::ShowOperands() {
    std::vector<RavuValueItemData> items;
    const std::vector<RavuValuePropertySpec>& operands = Value().GetSpec().properties;
    // Levels from strangers may lack operands.
    RecordList<RavuValue> missing;
    // A value without a list of operands uses the empty one, which leads to no rows.
    RecordList<RavuValue>& values = Value().subValues ? *Value().subValues : missing;
    // Stops at the shorter list: two operands in the spec but one stored value give one row. The
    // setter holds the value around by shared pointer, so it still reaches it after the stack has
    // changed.
    for (size_t n = 0; n < std::min(operands.size(), values.size()); ++n) {
        items.push_back(
            {.name = StringUtils::NicifyCamel(operands[n].name),
             .categories = operands[n].categories,
             .value = values[n],
             .set = [around = stack.back().value,
                     n](RavuValuePtr value) { (*around->subValues)[n] = std::move(value); },
             .isOperand = true});
    }
    valuePool->Set(items);
}

// --- What is chosen elsewhere -----------------------------------------------------------------------------

void RavuValueUI::ShowText() {
    const auto& objects = Value().intListValue;
    // Several objects get a line each; a single object or an empty set is told like any other
    // value.
    const bool hasSeveral = Value().type == OBJECT_SET_CONSTANT && objects && objects->size() > 1;
    textLabel->SetText(
        hasSeveral ? RavuValueText::ToObjectLines(*objects, *ObjectEditor().LevelData) : TextOf(Value()));
    noMusicButton->SetActive(Value().type == MUSIC_CONSTANT);
}

void RavuValueUI::OnClickSelect() {
    // Kinds without a select function ignore the click.
    if (const auto select = KindOf(Value().type).select) (this->*select)();
}

void RavuValueUI::ShowSprite() {
    // A missing text is split as an empty one.
    const auto [atlas, sprite] = GameSprite::Split(Value().stringValue.value_or(""));
    gameSpriteView->Initialize(atlas, sprite);
}

void RavuValueUI::SelectSprite() {
    Dialogs::Get<SpriteListUI>().Open([this](const std::string& atlas, const std::string& sprite) {
        // Joins both names with "#", the form that ShowSprite splits again: "a" and "b" become
        // "a#b".
        Value().stringValue = atlas + "#" + sprite;
        UpdateUI();
    });
}

void RavuValueUI::SelectSound() {
    Dialogs::Get<SoundListUI>().Open([this](const AudioPreset& preset) {
        Value().stringValue = preset.id;
        UpdateUI();
    });
}

void RavuValueUI::SelectMusic() {
    Dialogs::Get<MusicListUI>().Open([this](const AudioPreset& preset) {
        Value().stringValue = preset.id;
        UpdateUI();
    });
}

void RavuValueUI::OnClickNoMusic() {
    // Takes the place of a preset id, so it differs from a value where no music has been chosen
    // yet.
    Value().stringValue = "_none";
    UpdateUI();
}

// Shared by scripts, variables, parameters and layers. Each choice must carry its id as int32_t,
// because any_cast throws on another type.
void RavuValueUI::SelectId(const std::vector<GenericItemData>& choices) {
    const auto take = [this](const std::any& id) {
        Value().intValue = std::any_cast<int32_t>(id);
        UpdateUI();
    };
    Dialogs::Get<GenericPickerUI>().Open(choices, take, true);
}

void RavuValueUI::SelectScript() { SelectId(ScriptChoices(false)); }

// Offers the variables of the same category as the value, so the choice can't change what kind of
// value it is.
void RavuValueUI::SelectVariable() { SelectId(VariableChoices(CurrentScript(), GetCategory(Value().type))); }

void RavuValueUI::SelectParameter() {
    std::vector<GenericItemData> choices;
    if (const RavuScript* script = CurrentScript()) {
        for (const auto& parameter : script->parameters) {
            // Parameters of another category are left out. Without a current script the picker
            // opens with an empty list.
            if (parameter->type == GetCategory(Value().type))
                choices.push_back({.text = parameter->name, .value = parameter->id});
        }
    }
    SelectId(choices);
}

void RavuValueUI::SelectLayer() {
    std::vector<GenericItemData> choices;
    for (const auto& layer : ObjectEditor().LevelData->layers) {
        choices.push_back({.text = layer->GetName(), .value = layer->id});
    }
    SelectId(choices);
}

// --- What is picked on the canvas -------------------------------------------------------------------------

std::function<void()> RavuValueUI::ClearCanvas() {
    std::vector<BaseUI*> closed;
    // The order counts: the dialogs open again in the same order, with this one last.
    for (BaseUI* dialog : std::initializer_list<BaseUI*>{
             Dialogs::FindOpen<RavuScriptEditorUI>(), Dialogs::FindOpen<RavuVariableUI>(),
             Dialogs::FindOpen<RavuScriptParameterUI>(), this}) {
        if (!dialog) continue;
        // Remembers just the dialogs that were open, so the others stay closed afterwards.
        closed.push_back(dialog);
        dialog->Close();
    }
    return [this, closed] {
        // Opens without arguments, which leaves the stack as it was, so the edit goes on where it
        // stopped.
        for (BaseUI* dialog : closed) dialog->Open();
        UpdateUI();
    };
}

void RavuValueUI::OnClickSelectPos() {
    const auto reopen = ClearCanvas();
    const auto take = [this, reopen](Vector2 position) {
        // Has to be written before reopening, since that refreshes the dialog from the value.
        Value().vectorValue = position;
        reopen();
    };
    // Passing reopen on its own as well gives a way back that leaves the position unchanged.
    ObjectEditor().picking->StartPosSelection(Value().vectorValue, take, reopen);
}

void RavuValueUI::SelectObjects() {
    const auto reopen = ClearCanvas();
    const bool isOne = Value().type == OBJECT_CONSTANT;
    // A single object is kept in intValue and a set in intListValue; both become a list for
    // picking.
    const std::vector<int32_t> picked =
        isOne ? std::vector{Value().intValue} : Value().intListValue.value_or(std::vector<int32_t>());
    const auto take = [this, reopen, isOne](const std::vector<int32_t>& ids) {
        if (isOne) {
            // An empty selection is stored as id 0; otherwise the first id counts.
            Value().intValue = ids.empty() ? 0 : ids.front();
        } else {
            Value().intListValue = ids;
        }
        reopen();
    };
    ObjectEditor().picking->StartLinkSelection(picked, isOne ? 1 : 0, take, reopen);
}

}
