/*
 * Shows one property of a script action and writes back what the user does to it. UpdateUI reads
 * the value afresh from the action, shows the controls that suit the type in the spec and fills
 * them. Edits travel the other way as text, mostly through Write, which ends in UpdateUI so that
 * the controls follow what is stored. Numbers and places pass through `start`, `end` and
 * `automatic`, which display, dragging and storing share. Picking a position, links or a script
 * closes the script dialog and answers later, through a copy of `data` taken at the start.
 */
#include "src/features/editor/tiles/GameScriptActionPropertyItem.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/data/NumberText.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/ToastController.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/MusicListUI.h"
#include "src/features/editor/panels/SoundListUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/GameScriptListUI.h"
#include "src/features/editor/tiles/GameScriptUI.h"
#include "src/features/editor/tiles/PropertyTexts.h"
#include "src/shared/core/Colors.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(GameScriptActionPropertyItem)

namespace {

// Stored in place of a music id when silence is chosen: OnClickSpecial writes it and ShowChoice
// recognises it.
constexpr std::string_view NO_MUSIC = "_none";

// The variant holds pointers, so this strips one level. The result is null if the value is of
// another kind, which lets callers test the kind and fetch the value in one step.
template <class T>
const T* Find(const GameScriptPropertyValue& value) {
    T* const* found = std::get_if<T*>(&value);
    return found ? *found : nullptr;
}

}

// Dragging a handle changes only `start` and `end`. The property itself is written once, when the
// pointer is released.
void GameScriptActionPropertyItem::OnCreate() {
    for (bool isEnd : {false, true}) {
        EventTrigger& handle = isEnd ? *endHandle : *startHandle;
        handle.AddTrigger(PointerKind::DRAG, this, [=, this](PointerEvent& event) { Drag(event, isEnd); });
        handle.AddTrigger(PointerKind::UP, this, [this](PointerEvent&) { StoreNumbers(); });
    }
}

void GameScriptActionPropertyItem::Initialize(const GameScriptActionPropertyItemData& newData) {
    data = newData;
    UpdateUI();
}

// --- What it shows ----------------------------------------------------------------------------------------

void GameScriptActionPropertyItem::UpdateUI() {
    // Looked up on each call instead of being kept. If the action can't be found, the item leaves
    // its controls as they were.
    const GameScriptAction* action = data.place.Find();
    if (!action) return;
    const GameScriptPropertyValue value = action->GetProperty(data.spec.name);
    const Type type = data.spec.type;
    nameLabel->SetText(PropertyTexts::Title(data.spec.name, data.spec.optional));

    const bool hasNumbers = IsNumber() || type == Type::VECTOR2;
    toggle->object->SetActive(type == Type::BOOL);
    textField->object->SetActive(type == Type::STRING);
    dropdown->object->SetActive(type == Type::ENUM);
    numbersGo->SetActive(hasNumbers);
    // The choice button serves the types left over: sprite, colour, sound, music, script and link.
    // ShowChoice fills it.
    choiceButton->SetActive(type != Type::BOOL && type != Type::STRING && type != Type::ENUM && !hasNumbers);
    specialButton->SetActive(type == Type::MUSIC || type == Type::LINK);

    // Only the two numeric branches set this again. Without the reset, an item given new data
    // could carry the flag over from an earlier number and IsRange would deny a place its second
    // end.
    automatic = false;
    if (const auto* on = Find<bool>(value)) {
        toggle->SetOnWithoutNotify(*on);
    } else if (const auto* whole = Find<GameScriptIntValue>(value)) {
        start = {float(whole->min), 0};
        end = {float(whole->max), 0};
        automatic = whole->automatic;
        ShowNumbers();
    } else if (const auto* number = Find<GameScriptFloatValue>(value)) {
        start = {number->min, 0};
        end = {number->max, 0};
        automatic = number->automatic;
        ShowNumbers();
    } else if (const auto* place = Find<GameScriptVector2Value>(value)) {
        start = place->min;
        end = place->max;
        ShowNumbers();
    } else if (type == Type::STRING) {
        // The spec decides here, not the kind of the value, because sprites, sounds, music and
        // scripts are held as std::string too.
        textField->characterLimit = data.spec.maxLength;
        textField->SetTextWithoutNotify(*Find<std::string>(value));
    } else if (type == Type::ENUM) {
        const auto& names = data.spec.enumValues;
        std::vector<Dropdown::Option> options;
        for (std::string_view name : names) options.push_back({StringUtils::NicifySlug(name)});
        // The options keep the order of `enumValues`, so an index in the dropdown is also an index
        // in the spec. OnChangeEnum relies on this.
        dropdown->SetOptions(std::move(options));
        const auto* chosen = Find<GameScriptValueType>(value);
        const auto found = std::ranges::find(names, chosen ? EnumName(*chosen) : "");
        // A value that isn't among the names gives -1 instead of an index past the last option.
        dropdown->SetIndexWithoutNotify(found == names.end() ? -1 : int(found - names.begin()));
    } else {
        ShowChoice(value);
    }
}

bool GameScriptActionPropertyItem::IsRange() const {
    return !automatic && (end - start).LengthSquared() >= 1e-10f;
}

void GameScriptActionPropertyItem::ShowNumbers() {
    const bool isPlace = data.spec.type == Type::VECTOR2;
    const bool isWhole = data.spec.type == Type::INT;
    endGo->SetActive(IsRange());
    // Plain numbers are dragged by handles; places have a second coordinate and are picked on the
    // canvas instead.
    startHandle->object->SetActive(!isPlace);
    endHandle->object->SetActive(!isPlace);
    startYField->object->SetActive(isPlace);
    endYField->object->SetActive(isPlace);
    pick1Button->SetActive(isPlace);
    pick2Button->SetActive(isPlace);
    const bool usesDefaultKeyboard =
        LocalData::Instance().settings.editor.defaultKeyboardForNumericPropertiesV2;
    UIUtils::InitializeNumericFields(usesDefaultKeyboard, {startXField.Get(), startYField.Get(), endXField.Get(),
                                                           endYField.Get()});
    // A whole number may hold a fraction while it is dragged. Cutting it off here matches the cast
    // in StoreNumbers: 2.7 shows as 2 and is stored as 2, and -2.7 becomes -2 in both.
    auto show = [&](TextField& field, float value) {
        field.SetTextWithoutNotify(PropertyTexts::Number(isWhole ? std::trunc(value) : value));
    };
    show(*startXField, start.x);
    show(*startYField, start.y);
    show(*endXField, end.x);
    show(*endYField, end.y);
    // Has to follow the calls above, which have just put the number into this field.
    if (automatic) startXField->SetTextWithoutNotify("auto");
}

void GameScriptActionPropertyItem::ShowChoice(const GameScriptPropertyValue& value) {
    const Type type = data.spec.type;
    choiceLabel->object->SetActive(type != Type::SPRITE && type != Type::COLOR);
    choiceImage->object->SetActive(type == Type::SPRITE);
    choiceColor->object->SetActive(type == Type::COLOR);
    // Undoes the colour that links or silent music may have left on the label, as the sound and
    // music branch sets a colour only for silence.
    choiceLabel->SetColor(Color::White());
    if (type == Type::SPRITE) {
        PropertyTexts::ShowSprite(*choiceImage, *Find<std::string>(value));
    } else if (type == Type::COLOR) {
        choiceColor->SetColor(*Find<Color>(value));
    } else if (type == Type::SCRIPT) {
        PropertyTexts::ShowScript(*choiceLabel, *Find<std::string>(value));
    } else if (type == Type::LINK) {
        specialIcon->SetSprite(Content::Current().Get<Sprite>("ui/main[player_icon]"));
        const auto* list = Find<std::vector<int32_t>>(value);
        // A link property holds either a list or one id. The single id is wrapped in a list so
        // that both are shown the same way.
        std::vector<int32_t> ids = list ? *list : std::vector{*Find<int32_t>(value)};
        if (ids.empty()) ids.push_back(GameScriptAction::LINK_SCRIPTED_ENTITY);  // the same
        PropertyTexts::ShowLinks(*choiceLabel, ids);
    } else {
        // Only sounds and music are left here, and both are held as an id.
        const std::string& id = *Find<std::string>(value);
        if (type == Type::MUSIC) specialIcon->SetSprite(Content::Current().Get<Sprite>("ui/main[music_off_icon]"));
        const bool isSilent = type == Type::MUSIC && id == NO_MUSIC;
        choiceLabel->SetText(isSilent ? Localization::Get("no_music") : StringUtils::NicifySlug(id));
        if (isSilent) choiceLabel->SetColor(GetColors().secondaryTextColor);
    }
}

// --- Changes ----------------------------------------------------------------------------------------------

void GameScriptActionPropertyItem::Write(const std::string& text) {
    if (!data.place.SetProperty(data.spec.name, text)) {
        ToastController::Instance().Show(Localization::Get("invalid_property"));
    }
    // Runs after a refusal as well, so that the rejected input gives way to the value that the
    // property holds.
    UpdateUI();
}

void GameScriptActionPropertyItem::OnClickReset() {
    data.place.ResetProperty(data.spec.name);
    UpdateUI();
}
void GameScriptActionPropertyItem::OnChangeBool(bool on) { Write(ToText(on)); }
void GameScriptActionPropertyItem::OnChangeText(const std::string& text) { Write(text); }
void GameScriptActionPropertyItem::OnChangeEnum(int index) {
    // The index has to lie within `enumValues`; it isn't checked here.
    Write(std::string(data.spec.enumValues[size_t(index)]));
}

void GameScriptActionPropertyItem::OnChangeNumbers() {
    // Taken before `start` and `end` change, since it tells whether the fields of the second end
    // are in use.
    const bool isPlace = data.spec.type == Type::VECTOR2, wasRange = IsRange();
    Vector2 newStart, newEnd;
    // Only what is seen is read: an automatic value has no second number.
    bool fits = StringUtils::TryParse(startXField->Text(), newStart.x) &&
                (!isPlace || StringUtils::TryParse(startYField->Text(), newStart.y));
    if (wasRange) {
        fits = fits && StringUtils::TryParse(endXField->Text(), newEnd.x) &&
               (!isPlace || StringUtils::TryParse(endYField->Text(), newEnd.y));
    }
    // Everything was parsed into locals, so input that fails halfway leaves `start` and `end`
    // untouched.
    if (!fits) {
        ToastController::Instance().Show(Localization::Get("invalid_property"));
        return UpdateUI();
    }
    start = newStart;
    // A single value keeps both ends equal: typing 5 over 3 gives 5 to 5, not a range from 5 to 3.
    end = wasRange ? newEnd : newStart;
    StoreNumbers();
}

void GameScriptActionPropertyItem::Drag(const PointerEvent& event, bool isEnd) {
    const float step = event.movement.x * DRAG_SPEED;
    // Must be read before `automatic` is cleared below. Otherwise an automatic value with two
    // different numbers would pass for a range.
    const bool wasRange = IsRange();
    float& dragged = isEnd ? end.x : start.x;
    // At a speed of 0.1, a movement of 15 takes 2 to 3.5. Rounding to three decimals keeps float
    // errors from piling up over many small movements.
    dragged = RoundHalfEven(dragged + step, 3);
    // A single value moves as a whole, or the first movement would turn it into a range.
    if (!wasRange) end = start;
    automatic = false;
    // ShowNumbers hides `endGo` as soon as the ends meet, so its state is saved here and put back
    // afterwards.
    const bool showsEnd = endGo->IsActive();
    ShowNumbers();
    endGo->SetActive(showsEnd);  // until it is let go
}

// Turns the shared numbers into the text of their type. The casts cut towards zero, so whole
// numbers dragged to 2.3 and 2.9 are both stored as 2. Places whose ends nearly coincide are
// stored with two equal ends.
void GameScriptActionPropertyItem::StoreNumbers() {
    automatic = false;
    switch (data.spec.type) {
        case Type::INT:
            return Write(GameScriptIntValue(int32_t(start.x), int32_t(end.x)).ToText());
        case Type::FLOAT:
            return Write(GameScriptFloatValue(start.x, end.x).ToText());
        default:
            return Write(GameScriptVector2Value(start, IsRange() ? end : start).ToText());
    }
}

void GameScriptActionPropertyItem::OnClickRandom() {
    const Vector2 step = data.spec.type == Type::VECTOR2 ? Vector2(1, 1) : Vector2(1, 0);
    // A single 4 becomes 4 to 5, and a range from 4 to 9 becomes 4. A place grows along both axes:
    // (2, 3) becomes (2, 3) to (3, 4).
    end = IsRange() ? start : start + step;
    StoreNumbers();
}

// --- Pickers ----------------------------------------------------------------------------------------------

void GameScriptActionPropertyItem::OnClickPick1() { PickPosition(false); }
void GameScriptActionPropertyItem::OnClickPick2() { PickPosition(true); }

// The script gives the view free meanwhile, and comes back with the answer.
void GameScriptActionPropertyItem::PickPosition(bool isEnd) {
    Dialogs::Get<GameScriptUI>().Close();
    // The other end stays where it is, unless both are one.
    auto valueAt = [start = start, end = end, isEnd, isRange = IsRange()](Vector2 pos) {
        if (isEnd) return GameScriptVector2Value(start, pos);
        // For a single place both ends take the new position; for a range only the start moves.
        return GameScriptVector2Value(pos, isRange ? end : pos);
    };
    // The callback works on copies of the ends and of `data`, so the answer goes to the property
    // that was asked about even if the item has been given another since. It still calls UpdateUI
    // on this item, which has to outlive the pick.
    EditorScreen::Current().picking->StartPosSelection(isEnd ? end : start, [=, this, picked = data](Vector2 pos) {
        Dialogs::Get<GameScriptUI>().Reopen();
        picked.place.SetProperty(picked.spec.name, valueAt(pos).ToText());
        UpdateUI();
    });
}

void GameScriptActionPropertyItem::ChooseLinks() {
    const GameScriptAction* action = data.place.Find();
    if (!action) return;
    const GameScriptPropertyValue value = action->GetProperty(data.spec.name);
    const auto* list = Find<std::vector<int32_t>>(value);
    const std::vector<int32_t> ids = list ? *list : std::vector{*Find<int32_t>(value)};
    Dialogs::Get<GameScriptUI>().Close();
    EditorScreen::Current().picking->StartLinkSelection(
        ids, data.spec.maxLinks, [this, picked = data, isList = list != nullptr](const std::vector<int32_t>& chosen) {
            Dialogs::Get<GameScriptUI>().Reopen();
            // A property with one link takes the first object chosen, so 7 and 9 give 7. Choosing
            // none stands for the scripted object, as in ShowChoice. A list is stored whole, even
            // when empty.
            const int32_t single = chosen.empty() ? GameScriptAction::LINK_SCRIPTED_ENTITY : chosen.front();
            picked.place.SetProperty(picked.spec.name, isList ? ToText(chosen) : ToText(single));
            UpdateUI();
        });
}

void GameScriptActionPropertyItem::ChooseScript() {
    Dialogs::Get<GameScriptUI>().Close();
    Dialogs::Get<GameScriptListUI>().Open([this, picked = data](const std::string& scriptId, bool isNew) {
        if (scriptId == picked.place.scriptId) {
            ToastController::Instance().Show(Localization::Get("cant_call_script_from_itself"));
            return;
        }
        // With a new script the property is written all the same, but this callback neither
        // reopens the script dialog nor refreshes the item.
        if (!isNew) Dialogs::Get<GameScriptUI>().Reopen();
        picked.place.SetProperty(picked.spec.name, scriptId);
        if (!isNew) UpdateUI();
    });
}

void GameScriptActionPropertyItem::OnClickChoose() {
    auto writeId = [this](const AudioPreset& preset) { Write(preset.id); };
    switch (data.spec.type) {
        case Type::SPRITE:
            // Atlas and sprite are joined by "#", the form that PropertyTexts::ShowSprite takes
            // apart again.
            return Dialogs::Get<SpriteListUI>().Open(
                [this](const std::string& atlas, const std::string& sprite) { Write(atlas + "#" + sprite); });
        case Type::SOUND:
            return Dialogs::Get<SoundListUI>().Open(writeId);
        case Type::MUSIC:
            return Dialogs::Get<MusicListUI>().Open(writeId);
        case Type::SCRIPT:
            return ChooseScript();
        case Type::LINK:
            return ChooseLinks();
        // Colours end up here, the one type with a choice button that has no case above. The
        // picker starts from white if no colour is found.
        default: {
            const GameScriptAction* action = data.place.Find();
            const GameScriptPropertyValue value = action ? action->GetProperty(data.spec.name) : GameScriptPropertyValue();
            const Color* color = Find<Color>(value);
            return Dialogs::Get<ColorPickerUI>().Open(color ? *color : Color::White(), false,
                                                      [this](Color chosen, bool) { Write(ToText(chosen)); });
        }
    }
}

void GameScriptActionPropertyItem::OnClickSpecial() {
    // UpdateUI shows this button for music and links alone, so whatever isn't music is treated as
    // a link.
    Write(data.spec.type == Type::MUSIC ? std::string(NO_MUSIC) : ToText(GameScriptAction::LINK_ENTERING_ENTITY));
}

}
