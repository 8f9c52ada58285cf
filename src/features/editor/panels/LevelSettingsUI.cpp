/*
 * Shows the settings of the level in the current editor and writes changes back to it. Nearly
 * every change goes through Edit, which takes a snapshot, applies the change, registers it with
 * the editor and redraws the dialog, so the fields show what was stored and not what was typed.
 * UpdateUI fills the controls without notifications, since their handlers would otherwise start
 * further edits. Input that is refused leads to a toast and a redraw that brings the old value
 * back. Two tables of member pointers serve the controls that differ only in the field they
 * change.
 */
#include "src/features/editor/panels/LevelSettingsUI.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Unicode.h"
#include "engine/data/NumberText.h"
#include "engine/data/Text.h"
#include "engine/platform/Clipboard.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/panels/AudioListUI.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/EditorLocalRunListUI.h"
#include "src/shared/core/Colors.h"
#include "src/shared/level/objects/RavuObjectData.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(LevelSettingsUI)

using namespace Constants;

// --- What is edited the same way --------------------------------------------------------------------------

struct LevelSettingsUI::Flag {
    // Pointers to members rather than to objects, so one constant table serves whichever level is
    // open when a toggle changes.
    Ref<Toggle> LevelSettingsUI::* toggle;
    bool LevelData::* value;
};
// A further switch of the level data needs just its line here: OnCreate connects it and UpdateUI
// displays it.
const LevelSettingsUI::Flag LevelSettingsUI::FLAGS[] = {
    {&LevelSettingsUI::allowDirectionChangeToggle, &LevelData::allowDirectionChange},
    {&LevelSettingsUI::disableRevivePadsToggle, &LevelData::disableRevivePads},
    {&LevelSettingsUI::disableStartAnimationToggle, &LevelData::disableStartAnimation},
    {&LevelSettingsUI::disableReplaysToggle, &LevelData::disableReplays},
    {&LevelSettingsUI::centerCameraToggle, &LevelData::centerCamera},
};

struct LevelSettingsUI::CustomColor {
    // Pairs the view that displays a colour with the field that stores it.
    Ref<ColorView> LevelSettingsUI::* view;
    Color LevelData::* value;
};
// The order matters, since OnClickChangeCustomColor receives an index into this table.
const LevelSettingsUI::CustomColor LevelSettingsUI::CUSTOM_COLORS[] = {
    {&LevelSettingsUI::customBackgroundColorView, &LevelData::customBackgroundColor},
    {&LevelSettingsUI::customTerrainColorView, &LevelData::customTerrainColor},
    {&LevelSettingsUI::customTerrainBorderColorView, &LevelData::customTerrainBorderColor},
};

namespace {

// Seconds, "1:05.123" or "1:02:05": the fields show times that way too.
bool TryParseTime(std::string_view text, float& seconds) {
    // Each colon turns what was read so far into the next smaller unit. For "1:02:05" the total is
    // 60, then (60 + 2) * 60 = 3720, and the rest of 5 makes 3725 seconds. Without a colon the
    // loop is skipped and "90" stays 90.
    float total = 0;
    for (size_t colon; (colon = text.find(':')) != text.npos; text.remove_prefix(colon + 1)) {
        float units = 0;
        // A negative part before a colon is refused; the sign of a plain number is left for the
        // caller to judge.
        if (!StringUtils::TryParse(text.substr(0, colon), units) || units < 0) return false;
        total = (total + units) * 60;
    }
    float rest = 0;
    if (!StringUtils::TryParse(text, rest)) return false;
    // Left untouched when a part can't be read, but already written when the check below fails.
    seconds = total + rest;
    // Keeps out infinity and not-a-number; the latter would pass through the limit in
    // ToMilliseconds and has no integer value.
    return std::isfinite(seconds);
}

// In milliseconds; a day is more than any medal asks for.
int64_t ToMilliseconds(float seconds) { return int64_t(RoundHalfEven(std::min(seconds, 86400.f) * 1000)); }

// Serves the labels as well as the input fields, so its format has to remain one that TryParseTime
// can read back.
std::string TimeText(int64_t time) {
    return StringUtils::GetTimerString(time, TimerFormat::SHOW_NON_ZERO, false, true);
}

// What the object says about its look; the rest stays.
void TakeOverLook(LevelData& level, const RavuObjectData& terrain) {
    using enum RavuPrefabPropertyId;
    // The present value is handed over as the fallback, so a property that the object lacks leaves
    // the field as it was. The casts let one helper serve fields of different types, with the
    // value passing through int32_t.
    const auto takeNumber = [&]<class T>(T& field, RavuPrefabPropertyId id) {
        field = T(terrain.GetIntProperty(id, int32_t(field)));
    };
    const auto takeFloat = [&](float& field, RavuPrefabPropertyId id) {
        field = terrain.GetFloatProperty(id, field);
    };
    const auto takeVector = [&](Vector2& field, RavuPrefabPropertyId id) {
        field = terrain.GetVectorProperty(id, field);
    };
    const auto takeColor = [&](Color& field, RavuPrefabPropertyId id) {
        field = terrain.GetColorProperty(id, field);
    };
    const auto takeFlag = [&](bool& field, RavuPrefabPropertyId id) {
        field = terrain.GetBoolProperty(id, field);
    };
    takeNumber(level.customTerrainFillMode, FILL_MODE);
    takeNumber(level.customTerrainPatternId, RavuPrefabPropertyId::PATTERN);
    takeVector(level.customTerrainPatternTiling, PATTERN_TILING);
    takeVector(level.customTerrainPatternOffset, PATTERN_OFFSET);
    takeColor(level.customTerrainColor, COLOR);
    takeColor(level.customTerrainSecondaryColor, SECONDARY_COLOR);
    takeNumber(level.customTerrainBlendMode, BLENDING);
    takeColor(level.customTerrainBorderColor, BORDER_COLOR);
    takeFloat(level.customTerrainBorderThickness, BORDER_THICKNESS);
    takeFloat(level.customTerrainCornerRadius, CORNER_RADIUS);
    takeFlag(level.customTerrainRoundReflexAngles, ROUND_REFLEX_ANGLES);
    takeFlag(level.customTerrainRoundCollider, ROUND_COLLIDER);
    takeFloat(level.customTerrainFriction, FRICTION);
}

}

// --- The dialog -------------------------------------------------------------------------------------------

void LevelSettingsUI::OnCreate() {
    // Connected once for the life of the dialog. The handlers look up the level at the time of a
    // change, so they need no renewal when another level is opened.
    for (const Flag& flag : FLAGS) {
        (this->*flag.toggle)->onChange.Add(this, [this, value = flag.value](bool on) {
            Edit([&](LocalLevel&, LevelData& data) { data.*value = on; });
        });
    }
    // Not in FLAGS, because this switch belongs to LocalLevel and not to LevelData.
    privateToggle->onChange.Add(
        this, [this](bool on) { Edit([&](LocalLevel& level, LevelData&) { level.privateLevel = on; }); });
}

void LevelSettingsUI::Open() {
    BaseUI::Open();
    std::vector<Dropdown::Option> themes;  // in the language of this moment
    for (const std::string theme : LEVEL_THEMES) themes.push_back({Localization::Get("theme_" + theme)});
    // The options follow the order of LEVEL_THEMES, by which UpdateUI and OnChangeTheme translate
    // between index and name. They have to be there before UpdateUI selects one.
    themeDropdown->SetOptions(std::move(themes));
    UpdateUI();
}

void LevelSettingsUI::Edit(const Change& change) {
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    // Taken before the change and covering both objects, because a change may touch either and the
    // editor needs the earlier state to register it.
    const LevelSettings before(*editor.LocalLevel, *editor.LevelData);
    change(*editor.LocalLevel, *editor.LevelData);
    editor.RegisterSettingsChange(before);
    // The editor's properties and theme are brought up to date after the change, as both depend on
    // the new values.
    editor.UpdateLevelProperties();
    editor.UpdateTheme();
    // Shows the values as stored, for example a name without the spaces typed around it.
    UpdateUI();
}

void LevelSettingsUI::UpdateUI() {
    const LevelEditorScreen& editor = LevelEditorScreen::Current();
    const LocalLevel& level = *editor.LocalLevel;
    const LevelData& data = *editor.LevelData;
    nameInputField->SetTextWithoutNotify(level.name);
    // While the level still has the name of a new one, the whole text is selected, so that typing
    // replaces it.
    nameInputField->selectsAll = level.name == Localization::Get("new_level");
    themeDropdown->SetIndexWithoutNotify(
        int(std::ranges::find(LEVEL_THEMES, data.theme) - LEVEL_THEMES.begin()));
    UpdateTheme();
    UpdateMusic();
    UpdateThumbnail();
    UpdateTimes();
    lapsSlider->SetValueWithoutNotify(float(level.laps));
    // Refreshed by hand, since the slider was set without a notification.
    lapsSliderLabel->UpdateLabel();
    // Up to three decimals, without trailing zeros: 9.8 and not 9.800.
    gravityXInputField->SetTextWithoutNotify(FormatNumber(data.gravity.x, "0.###"));
    gravityYInputField->SetTextWithoutNotify(FormatNumber(data.gravity.y, "0.###"));
    for (const Flag& flag : FLAGS) (this->*flag.toggle)->SetOnWithoutNotify(data.*flag.value);
    privateToggle->SetOnWithoutNotify(level.privateLevel);
    infoLabel->SetText(
        Localization::Get("object_count", data.GetObjectCount()) + "<br>" +
        Localization::Get("script_count", data.GetScriptCount()));
    levelIdLabel->SetText(level.id);
}

void LevelSettingsUI::OnChangeName(const std::string& text) {
    // Trimmed before the checks, so that outer spaces neither count towards the length nor get
    // stored.
    const std::string name(Trim(text));
    // Not the size of the string, which in UTF-8 would count an "é" as two.
    const int length = Unicode::Length(name);
    if (length < MIN_LEVEL_NAME_LENGTH || length > MAX_LEVEL_NAME_LENGTH) {
        ShowToast("invalid_name_length", MIN_LEVEL_NAME_LENGTH, MAX_LEVEL_NAME_LENGTH);
    } else if (!CheckLevelNameCharacters(name)) {
        ShowToast("invalid_name_characters");
    } else {
        return Edit([&](LocalLevel& level, LevelData&) { level.name = name; });
    }
    // Reached only after a refusal; it puts the stored name back into the field.
    UpdateUI();
}

void LevelSettingsUI::OnChangeLaps(float value) {
    // A move that stays within the same whole number, such as from 3.0 to 3.2, ends here.
    // Otherwise it would register a change that changes nothing.
    if (LevelEditorScreen::Current().LocalLevel->laps == int(value)) return;
    Edit([&](LocalLevel& level, LevelData&) { level.laps = int(value); });
}

void LevelSettingsUI::OnClickCopyLevelId() {
    Clipboard::Set(LevelEditorScreen::Current().LocalLevel->id);
    ShowToast("copied");
}

// --- Looks ------------------------------------------------------------------------------------------------

void LevelSettingsUI::UpdateTheme() {
    const LevelData& data = *LevelEditorScreen::Current().LevelData;
    const bool isCustom = data.theme == "custom";
    customThemeGo->SetActive(isCustom);
    // These settings need both the custom theme and a level of that kind.
    customThemeRavuGo->SetActive(isCustom && data.ravuLevel);
    for (const CustomColor& color : CUSTOM_COLORS) (this->*color.view)->Initialize(data.*color.value);
    // The button is usable only while the editor holds a copied terrain.
    pasteFromTerrainButton->SetInteractable(bool(LevelEditorScreen::Current().CopiedTerrain()));
}

void LevelSettingsUI::OnChangeTheme(int index) {
    // An index outside the list throws instead of reading past it. A negative one becomes a huge
    // size_t and is caught the same way.
    Edit([&](LocalLevel&, LevelData& data) { data.theme = LEVEL_THEMES.at(size_t(index)); });
}

void LevelSettingsUI::OnClickChangeCustomColor(int index) {
    // Copied into the callback as a member pointer, so that each colour the picker reports is
    // written to the level that is open then.
    const auto value = CUSTOM_COLORS[index].value;
    Dialogs::Get<ColorPickerUI>().Open(
        (*LevelEditorScreen::Current().LevelData).*value, false, [this, value](Color color, bool) {
            Edit([&](LocalLevel&, LevelData& data) { data.*value = color; });
        });
}

void LevelSettingsUI::OnClickPasteFromTerrain() {
    const auto terrain = LevelEditorScreen::Current().CopiedTerrain();
    // Without a copied terrain nothing is registered. Otherwise all the properties taken over form
    // a single edit.
    if (terrain) Edit([&](LocalLevel&, LevelData& data) { TakeOverLook(data, *terrain); });
}

void LevelSettingsUI::UpdateThumbnail() {
    const LocalLevel& level = *LevelEditorScreen::Current().LocalLevel;
    // The same key as in the list of local levels, apart from that of the uploaded copy.
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(level.id + "_editor", level.thumbnail));
}

void LevelSettingsUI::OnClickChangeThumbnail() {
    if (!IsOpen()) return;
    Close();
    LevelEditorScreen::Current().StartThumbnailSelection();
}

void LevelSettingsUI::OnClickDeleteThumbnail() {
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    // Doesn't go through Edit: the removal is saved at once and not registered as a settings
    // change, so just the picture has to be redrawn.
    editor.LocalLevel->thumbnail.clear();
    editor.SaveLevel(true);
    UpdateThumbnail();
}

// --- Music ------------------------------------------------------------------------------------------------

void LevelSettingsUI::UpdateMusic() {
    const LevelData& data = *LevelEditorScreen::Current().LevelData;
    std::string names;
    for (const std::string& id : data.musicIds) {
        names += (names.empty() ? "" : ", ") + StringUtils::NicifySlug(id);
    }
    // The default music wins even if ids are present. Without it the names are shown, and an empty
    // list reads as no music.
    const bool isChosen = !data.defaultMusic && !names.empty();
    musicLabel->SetText(isChosen ? names : Localization::Get(data.defaultMusic ? "default" : "no_music"));
    musicLabel->SetColor(isChosen ? Color::White() : GetColors().secondaryTextColor);
}

void LevelSettingsUI::OnClickChangeMusic() {
    Dialogs::Get<MusicListUI>().Open([this](const AudioPreset& preset) {
        Edit([&](LocalLevel&, LevelData& data) {
            // Switched off together with the choice, because the default would otherwise hide the
            // chosen piece. The new id replaces the whole list.
            data.defaultMusic = false;
            data.musicIds = {preset.id};
        });
    });
}

void LevelSettingsUI::OnClickResetMusic() {
    Edit([](LocalLevel&, LevelData& data) {
        data.defaultMusic = true;
        data.musicIds.clear();
    });
}

// --- Times ------------------------------------------------------------------------------------------------

void LevelSettingsUI::UpdateTimes() {
    const LocalLevel& level = *LevelEditorScreen::Current().LocalLevel;
    // A time of 0 stands for a level without an author run, which then shows dashes and offers no
    // replay.
    const bool hasRun = level.authorTime > 0;
    authorTimeLabel->SetText(hasRun ? TimeText(level.authorTime) : "--");
    viewReplayButton->SetInteractable(hasRun);
    silverMedalInputField->SetTextWithoutNotify(TimeText(level.silverMedalTime));
    goldMedalInputField->SetTextWithoutNotify(TimeText(level.goldMedalTime));
}

// Null takes the level's own run away, which the run list uses after deleting it.
void LevelSettingsUI::ChangeLocalRun(const LocalRun* localRun) {
    Edit([&](LocalLevel& level, LevelData&) { AuthorRuns::Set(level, localRun); });
}

void LevelSettingsUI::OnClickChangeLocalRun() {
    Dialogs::Get<EditorLocalRunListUI>().Open(LevelEditorScreen::Current().LocalLevel->id);
}

void LevelSettingsUI::OnClickViewReplay() {
    // The search may find nothing, which ViewEditorRun answers with a message.
    ViewEditorRun(AuthorRuns::Find(*LevelEditorScreen::Current().LocalLevel).get());
}

// The member pointer selects the silver or the gold time, so that both obey the same rules.
void LevelSettingsUI::EditMedalTime(const std::string& text, int64_t LocalLevel::* time) {
    float seconds = 0;
    // The sign is checked here because the parser lets a plain negative number through. "1:30" is
    // stored as 90000, while "30:00:00" would be 108000 seconds and is cut to one day, 86400000.
    if (TryParseTime(text, seconds) && seconds >= 0)
        return Edit([&](LocalLevel& level, LevelData&) { level.*time = ToMilliseconds(seconds); });
    ShowToast("invalid_property");
    // Puts the stored times back in place of the refused text.
    UpdateTimes();
}

void LevelSettingsUI::OnChangeSilverMedalTime(const std::string& text) {
    EditMedalTime(text, &LocalLevel::silverMedalTime);
}

void LevelSettingsUI::OnChangeGoldMedalTime(const std::string& text) {
    EditMedalTime(text, &LocalLevel::goldMedalTime);
}

void LevelSettingsUI::OnClickAutoMedalTimes() {
    // Goes through Edit like a typed time, so both medals change in one registered step.
    Edit([](LocalLevel& level, LevelData&) { AuthorRuns::SetMedalTimes(level); });
}

// --- Gravity ----------------------------------------------------------------------------------------------

void LevelSettingsUI::EditGravity(const std::string& text, float Vector2::* component) {
    // Changes one axis and leaves the other alone. Unlike the times, gravity may be zero or
    // negative, so there is no check of the range.
    float value = 0;
    if (StringUtils::TryParse(text, value))
        return Edit([&](LocalLevel&, LevelData& data) { data.gravity.*component = value; });
    ShowToast("invalid_property");
    // Brings back the stored number after text that can't be read.
    UpdateUI();
}

void LevelSettingsUI::OnChangeGravityX(const std::string& text) { EditGravity(text, &Vector2::x); }
void LevelSettingsUI::OnChangeGravityY(const std::string& text) { EditGravity(text, &Vector2::y); }

void LevelSettingsUI::OnClickResetGravity() {
    // Sets both axes in one edit, so the editor registers a single change.
    Edit([](LocalLevel&, LevelData& data) { data.gravity = Game::DEFAULT_GRAVITY; });
}

}
