/*
 * Shows one property of an action with the control that fits its type, and writes edits back as
 * text. UpdateUI reads the value through the place, chooses the visible controls and leaves ranges
 * to ShowRange and picked things to ShowChoice. Most edits end in Write, which stores the text and
 * has UpdateUI read back what the action holds now. Numbers wait in start, end and automatic in
 * between, so a drag can be shown before it is stored. Picking positions or links closes the
 * script dialog and reopens it on an answer or a cancel.
 */
#include "src/features/editor/tiles/scripts/GameScriptActionPropertyItem.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/data/NumberText.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/StoredNames.h"
#include "src/features/editor/panels/AudioListUI.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/PropertyTexts.h"
#include "src/features/editor/tiles/scripts/GameScriptListUI.h"
#include "src/features/editor/tiles/scripts/GameScriptUI.h"
#include "src/shared/core/Colors.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(GameScriptActionPropertyItem)

namespace {

// Stored in place of a music id: OnClickSpecial writes it, and ShowChoice recognises it and shows
// a text for silence.
constexpr std::string_view NO_MUSIC = "_none";
constexpr float NUMBER_WIDTH = 88, WORD_WIDTH = 150;  // of the first field, which may say "Auto"

// The variant holds pointers, so T is named without one. Null comes back both for another type and
// for a null pointer inside, which lets UpdateUI try one type after another.
template <class T>
const T* Find(const GameScriptPropertyValue& value) {
    T* const* found = std::get_if<T*>(&value);
    return found ? *found : nullptr;
}

}

void GameScriptActionPropertyItem::OnCreate() {
    ListenTo(*startXInput, false, &Vector2::x);
    ListenTo(*startYInput, false, &Vector2::y);
    ListenTo(*endXInput, true, &Vector2::x);
    ListenTo(*endYInput, true, &Vector2::y);
}

// The pointer to member picks x or y, so one method serves all four fields. Typing stores at once.
// A drag only changes and shows the numbers, and stores them when it ends, so it makes one write
// and not one for each movement.
void GameScriptActionPropertyItem::ListenTo(NumberInput& input, bool isEnd, float Vector2::* axis) {
    input.onType.Add(this, [=, this](float typed) {
        SetNumber(isEnd, axis, typed);
        StoreNumbers();
    });
    // The value at the start of the drag is kept, and each movement is added to it and not to the
    // last result, so rounding doesn't pile up. From 2, a way of 15 gives 2 + 15 * 0.1 = 3.5.
    input.onDragStart.Add(this, [=, this] { dragStart = (isEnd ? end : start).*axis; });
    input.onDrag.Add(this, [=, this](float way) {
        SetNumber(isEnd, axis, RoundHalfEven(dragStart + way * DRAG_SPEED, 3));
        ShowNumbers();
    });
    input.onDragEnd.Add(this, [this] { StoreNumbers(); });
}

// Until there is a range, its end goes along.
void GameScriptActionPropertyItem::SetNumber(bool isEnd, float Vector2::* axis, float value) {
    // Asks what is shown and not IsRange(): when the start of 1 to 3 is dragged over 3, both ends
    // meet for a moment, and the end would then stick to the start for the rest of the drag.
    const bool isRange = endGo->IsActive();
    Vector2& edge = isEnd ? end : start;  // by a name: our compiler writes to a copy without it
    // These bounds fit into int32_t, whose largest value is 2147483647, so the casts in
    // StoreNumbers can't overflow.
    edge.*axis = std::clamp(value, -2e9f, 2e9f);
    if (!isRange) end = start;
    // A number that is typed or dragged replaces "Auto".
    automatic = false;
}

void GameScriptActionPropertyItem::Initialize(const GameScriptActionPropertyItemData& newData) {
    data = newData;
    UpdateUI();
}

// --- What it shows ----------------------------------------------------------------------------------------

void GameScriptActionPropertyItem::UpdateUI() {
    const GameScriptAction* action = data.place.Find();
    if (!action) return;
    const GameScriptPropertyValue value = action->GetProperty(data.spec.name);
    const Type type = data.spec.type;
    nameLabel->SetText(PropertyTexts::Title(data.spec.name, data.spec.optional));

    // Places use the same fields as numbers, with y added.
    const bool hasNumbers = IsNumber() || type == Type::VECTOR2;
    toggle->object->SetActive(type == Type::BOOL);
    textField->object->SetActive(type == Type::STRING);
    dropdown->object->SetActive(type == Type::ENUM);
    numbersGo->SetActive(hasNumbers);
    choiceButton->SetActive(
        type == Type::SOUND || type == Type::MUSIC || type == Type::SCRIPT || type == Type::LINK);
    pictureButton->SetActive(type == Type::SPRITE);
    colorView->object->SetActive(type == Type::COLOR);
    specialButton->SetActive(type == Type::MUSIC || type == Type::LINK);

    // The first branches go by the type that the value holds. The later ones need the type in the
    // spec, because text, sprites, scripts, sounds and music are all held as strings.
    if (const auto* on = Find<bool>(value)) {
        // Here and below, controls are set without notifying, or showing a value would store it
        // again.
        toggle->SetOnWithoutNotify(*on);
    } else if (const auto* whole = Find<GameScriptIntValue>(value)) {
        ShowRange({float(whole->min), 0}, {float(whole->max), 0}, whole->automatic);
    } else if (const auto* number = Find<GameScriptFloatValue>(value)) {
        ShowRange({number->min, 0}, {number->max, 0}, number->automatic);
    } else if (const auto* place = Find<GameScriptVector2Value>(value)) {
        ShowRange(place->min, place->max, false);
    } else if (type == Type::STRING) {
        textField->characterLimit = data.spec.maxLength;
        textField->SetTextWithoutNotify(*Find<std::string>(value));
    } else if (type == Type::ENUM) {
        const auto& names = data.spec.enumValues;
        std::vector<Dropdown::Option> options;
        for (std::string_view name : names) options.push_back({StoredNames::Choice(name)});
        dropdown->SetOptions(std::move(options));
        const auto* chosen = Find<GameScriptValueType>(value);
        const auto found = std::ranges::find(names, chosen ? EnumName(*chosen) : "");
        // The options stand in the order of the spec's names, so the position serves as the index,
        // and OnChangeEnum goes the same way back. A value that isn't among the names gives -1.
        dropdown->SetIndexWithoutNotify(found == names.end() ? -1 : int(found - names.begin()));
    } else {
        ShowChoice(value);
    }
}

// Ends less than 0.00001 apart count as one value, so float noise makes no range. The smallest
// step of a drag, 0.001, gives 0.000001 when squared and is well above the limit. An automatic
// value is never a range, whatever its ends are.
bool GameScriptActionPropertyItem::IsRange() const {
    return !automatic && (end - start).LengthSquared() >= 1e-10f;
}

// The three fields must be set before IsRange() reads them. Whether endGo is visible is also what
// SetNumber later takes as the sign of a range.
void GameScriptActionPropertyItem::ShowRange(Vector2 newStart, Vector2 newEnd, bool isAutomatic) {
    start = newStart;
    end = newEnd;
    automatic = isAutomatic;
    endGo->SetActive(IsRange());
    const bool isPlace = data.spec.type == Type::VECTOR2;
    for (const Ref<NumberInput>& input : {startYInput, endYInput}) input->object->SetActive(isPlace);
    for (const Ref<Object>& button : {pick1Button, pick2Button}) button->SetActive(isPlace);
    ShowNumbers();
}

void GameScriptActionPropertyItem::ShowNumbers() {
    auto show = [whole = data.spec.type == Type::INT](NumberInput& input, float value) {
        // Cuts off the fraction just as the cast in StoreNumbers does: in a drag, 2.7 is shown as
        // 2 and would be stored as 2, while the field keeps 2.7.
        input.Show(whole ? std::trunc(value) : value);
    };
    Rectangle::Of(*startXInput->object)->SetWidth(automatic ? WORD_WIDTH : NUMBER_WIDTH);
    automatic ? startXInput->ShowInstead(Localization::Get("auto")) : show(*startXInput, start.x);
    show(*startYInput, start.y);
    show(*endXInput, end.x);
    show(*endYInput, end.y);
}

void GameScriptActionPropertyItem::ShowChoice(const GameScriptPropertyValue& value) {
    const Type type = data.spec.type;
    // The label may still have the dimmed colour of "no music" from an earlier value.
    choiceLabel->SetColor(Color::White());
    if (type == Type::SPRITE) {
        PropertyTexts::ShowSprite(*pictureImage, *Find<std::string>(value));
    } else if (type == Type::COLOR) {
        colorView->Initialize(*Find<Color>(value));
    } else if (type == Type::SCRIPT) {
        PropertyTexts::ShowScript(*choiceLabel, *Find<std::string>(value));
    } else if (type == Type::LINK) {
        specialIcon->SetSprite(Content::Current().Get<Sprite>("ui/main[player_icon]"));
        // A link property holds either a list of ids or a single id. Both are shown as a list.
        const auto* list = Find<std::vector<int32_t>>(value);
        std::vector<int32_t> ids = list ? *list : std::vector{*Find<int32_t>(value)};
        if (ids.empty()) ids.push_back(GameScriptAction::LINK_SCRIPTED_ENTITY);  // the same
        PropertyTexts::ShowLinks(*choiceLabel, ids);
    } else {
        const std::string& id = *Find<std::string>(value);
        if (type == Type::MUSIC)
            specialIcon->SetSprite(Content::Current().Get<Sprite>("ui/main[music_off_icon]"));
        const bool isSilent = type == Type::MUSIC && id == NO_MUSIC;
        choiceLabel->SetText(isSilent ? Localization::Get("no_music") : StringUtils::NicifySlug(id));
        if (isSilent) choiceLabel->SetColor(GetColors().secondaryTextColor);
    }
}

// --- Changes ----------------------------------------------------------------------------------------------

void GameScriptActionPropertyItem::Write(const std::string& text) {
    // The place may refuse the text. UpdateUI runs in either case, so after a refusal the control
    // goes back to the value that is stored.
    if (!data.place.SetProperty(data.spec.name, text)) {
        ShowToast("invalid_property");
    }
    UpdateUI();
}

void GameScriptActionPropertyItem::OnClickReset() {
    data.place.ResetProperty(data.spec.name);
    UpdateUI();
}
void GameScriptActionPropertyItem::OnChangeBool(bool on) { Write(ToText(on)); }
void GameScriptActionPropertyItem::OnChangeText(const std::string& text) { Write(text); }
void GameScriptActionPropertyItem::OnChangeEnum(int index) {
    // The index must be one of the options that UpdateUI made from these names; -1 would read
    // outside the list.
    Write(std::string(data.spec.enumValues[size_t(index)]));
}

void GameScriptActionPropertyItem::StoreNumbers() {
    switch (data.spec.type) {
        case Type::INT:
            return Write(GameScriptIntValue(int32_t(start.x), int32_t(end.x)).ToText());
        case Type::FLOAT:
            return Write(GameScriptFloatValue(start.x, end.x).ToText());
        default:
            // Ends that are too close to be a range are stored as exactly the same place.
            return Write(GameScriptVector2Value(start, IsRange() ? end : start).ToText());
    }
}

void GameScriptActionPropertyItem::OnClickRandom() {
    // A number lives in x alone, so its y must stay equal at both ends.
    const Vector2 step = data.spec.type == Type::VECTOR2 ? Vector2(1, 1) : Vector2(1, 0);
    // A fixed 5 becomes 5 to 6, and a range of 5 to 8 becomes 5. This comes before `automatic` is
    // cleared: an automatic value doesn't count as a range, so it becomes one that begins at its
    // start.
    end = IsRange() ? start : start + step;
    automatic = false;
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
        return GameScriptVector2Value(pos, isRange ? end : pos);
    };
    EditorScreen::Current().picking->StartPosSelection(
        isEnd ? end : start,
        [=, this, picked = data](Vector2 pos) {
            // Reopening may refill the rows and give this item another property, so the write goes
            // through the copy in `picked`. Were the write first and the level then held a new
            // script object, Reopen would refill the list and fold every row.
            Dialogs::Get<GameScriptUI>().Reopen();
            picked.place.SetProperty(picked.spec.name, valueAt(pos).ToText());
            UpdateUI();
        },
        [] { Dialogs::Get<GameScriptUI>().Reopen(); });
}

void GameScriptActionPropertyItem::ChooseLinks() {
    const GameScriptAction* action = data.place.Find();
    if (!action) return;
    const GameScriptPropertyValue value = action->GetProperty(data.spec.name);
    const auto* list = Find<std::vector<int32_t>>(value);
    const std::vector<int32_t> ids = list ? *list : std::vector{*Find<int32_t>(value)};
    Dialogs::Get<GameScriptUI>().Close();
    EditorScreen::Current().picking->StartLinkSelection(
        ids, data.spec.maxLinks,
        [this, picked = data, isList = list != nullptr](const std::vector<int32_t>& chosen) {
            Dialogs::Get<GameScriptUI>().Reopen();
            // A single link can't be empty, so choosing nothing stands for the scripted entity. A
            // list is stored empty as it is.
            const int32_t single = chosen.empty() ? GameScriptAction::LINK_SCRIPTED_ENTITY : chosen.front();
            picked.place.SetProperty(picked.spec.name, isList ? ToText(chosen) : ToText(single));
            UpdateUI();
        },
        [] { Dialogs::Get<GameScriptUI>().Reopen(); });
}

void GameScriptActionPropertyItem::ChooseScript() {
    Dialogs::Get<GameScriptListUI>().Open([this, picked = data](const std::string& scriptId, bool isNew) {
        // The id is compared with the script that holds the property, and a match leaves the
        // property as it was.
        if (scriptId == picked.place.scriptId) {
            ShowToast("cant_call_script_from_itself");
            return;
        }
        picked.place.SetProperty(picked.spec.name, scriptId);
        // For a new script the list has already opened it in GameScriptUI, whose rows now belong
        // to that script, so this item may stand for something else.
        if (!isNew) UpdateUI();
    });
}

void GameScriptActionPropertyItem::OnClickChoose() {
    auto writeId = [this](const AudioPreset& preset) { Write(preset.id); };
    switch (data.spec.type) {
        case Type::SPRITE:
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
        // What is left is a colour. If the action is gone, the value is empty, Find gives null and
        // the picker starts at white.
        default: {
            const GameScriptAction* action = data.place.Find();
            const GameScriptPropertyValue value =
                action ? action->GetProperty(data.spec.name) : GameScriptPropertyValue();
            const Color* color = Find<Color>(value);
            return Dialogs::Get<ColorPickerUI>().Open(
                color ? *color : Color::White(), false,
                [this](Color chosen, bool) { Write(ToText(chosen)); });
        }
    }
}

void GameScriptActionPropertyItem::OnClickSpecial() {
    // UpdateUI shows this button for music and links alone, so what isn't music is a link.
    Write(
        data.spec.type == Type::MUSIC ? std::string(NO_MUSIC)
                                      : ToText(GameScriptAction::LINK_ENTERING_ENTITY));
}

}
