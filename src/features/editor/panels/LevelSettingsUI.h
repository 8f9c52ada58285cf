// The settings of the edited level, in both editors. Each accepted change is a step of the history.
#pragma once

#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/widgets/SliderLabel.h"
#include "src/features/editor/EditorDialogs.h"
#include "src/features/editor/panels/ColorView.h"

namespace Brastel {

// The class uses these types only by reference, pointer or pointer to member, so naming them is
// enough here.
struct LevelData;
struct LocalLevel;
struct LocalRun;

class LevelSettingsUI final : public LevelSettingsUIBase {
public:
    void Open() override;
    // The author's run from now on; none: the level has none.
    void ChangeLocalRun(const LocalRun* localRun);

    void OnChangeName(const std::string& text);
    void OnChangeTheme(int index);
    void OnClickChangeCustomColor(int index);  // background, terrain, border of the terrain
    void OnClickPasteFromTerrain();
    void OnClickChangeMusic();
    void OnClickResetMusic();
    void OnClickChangeThumbnail();
    void OnClickDeleteThumbnail();
    void OnClickChangeLocalRun();
    void OnClickViewReplay();
    void OnChangeSilverMedalTime(const std::string& text);
    void OnChangeGoldMedalTime(const std::string& text);
    void OnClickAutoMedalTimes();
    void OnChangeLaps(float value);
    void OnChangeGravityX(const std::string& text);
    void OnChangeGravityY(const std::string& text);
    void OnClickResetGravity();
    void OnClickCopyLevelId();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LevelSettingsUI)
    struct Flag;
    struct CustomColor;
    // The element types of both tables are only named in this class and no size is stated, so only
    // code that comes after their definitions can loop over them.
    static const Flag FLAGS[];
    static const CustomColor CUSTOM_COLORS[];

    using Change = std::function<void(LocalLevel& level, LevelData& data)>;
    // The change is a function that gets the local record and the level data together, so one call
    // can write to both and still be a single edit.
    void Edit(const Change& change);  // and shows what came of it
    // The pointer to member picks the field to write, a 64-bit time that belongs to LocalLevel and
    // not to LevelData.
    void EditMedalTime(const std::string& text, int64_t LocalLevel::* time);
    // Takes one component of the vector as a pointer to member, so one body can serve both gravity
    // fields.
    void EditGravity(const std::string& text, float Vector2::* component);

    void UpdateUI();
    void UpdateTheme();
    void UpdateMusic();
    void UpdateThumbnail();
    void UpdateTimes();

    Ref<TextField> nameInputField, silverMedalInputField, goldMedalInputField, gravityXInputField,
        gravityYInputField;
    Ref<Dropdown> themeDropdown;
    Ref<Object> customThemeGo, customThemeRavuGo;
    Ref<ColorView> customBackgroundColorView, customTerrainColorView, customTerrainBorderColorView;
    Ref<Button> pasteFromTerrainButton, viewReplayButton;
    Ref<Label> musicLabel, authorTimeLabel, infoLabel, levelIdLabel;
    Ref<Image> thumbnailImage;
    Ref<Slider> lapsSlider;
    Ref<SliderLabel> lapsSliderLabel;
    // None of the handlers above takes the state of a toggle. Unlike the text fields, the dropdown
    // and the slider, these six have no method of their own in the description below.
    Ref<Toggle> allowDirectionChangeToggle, disableRevivePadsToggle, disableStartAnimationToggle,
        disableReplaysToggle, centerCameraToggle, privateToggle;
};
// Lists the widgets and the handlers, but not Open, ChangeLocalRun, OnCreate or the private
// helpers. Each name stands here a second time, so whoever renames or removes a member has to
// change this list as well.
DESCRIBE_DERIVED(
    LevelSettingsUI, BaseUI, nameInputField, silverMedalInputField, goldMedalInputField, gravityXInputField,
    gravityYInputField, themeDropdown, customThemeGo, customThemeRavuGo, customBackgroundColorView,
    customTerrainColorView, customTerrainBorderColorView, pasteFromTerrainButton, viewReplayButton,
    musicLabel, authorTimeLabel, infoLabel, levelIdLabel, thumbnailImage, lapsSlider, lapsSliderLabel,
    allowDirectionChangeToggle, disableRevivePadsToggle, disableStartAnimationToggle, disableReplaysToggle,
    centerCameraToggle, privateToggle, OnChangeName, OnChangeTheme, OnClickChangeCustomColor,
    OnClickPasteFromTerrain, OnClickChangeMusic, OnClickResetMusic, OnClickChangeThumbnail,
    OnClickDeleteThumbnail, OnClickChangeLocalRun, OnClickViewReplay, OnChangeSilverMedalTime,
    OnChangeGoldMedalTime, OnClickAutoMedalTimes, OnChangeLaps, OnChangeGravityX, OnChangeGravityY,
    OnClickResetGravity, OnClickCopyLevelId)

}
