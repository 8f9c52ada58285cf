// Edits one value of a script, which may hold others at any depth: each is edited in the same dialog and then
// leads back to the one around it.
//
//     Dialogs::Get<RavuValueUI>().Open(*value, name, {RavuValueCategory::BOOL}, true,
//                                      [](RavuValuePtr value) { ... });
//
// It works on copies. The caller hears of the new value only when the outermost one is saved.
#pragma once

#include <functional>
#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/images/GameSpriteView.h"
#include "src/client/ui/widgets/DropdownController.h"
#include "src/features/editor/LevelCopy.h"
#include "src/features/editor/objects/scripts/RavuValueItem.h"
#include "src/features/editor/panels/ColorView.h"
#include "src/features/editor/panels/NumberInput.h"

namespace Brastel {

struct GenericItemData;

class RavuValueUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/ravu_value";
    using Callback = std::function<void(RavuValuePtr value)>;
    using Categories = std::vector<RavuValueCategory>;

    using BaseUI::Open;
    // With `resetStack` it is the outermost value; else it lies in the one that is shown.
    void Open(
        const RavuValue& value, std::string name, Categories categories, bool resetStack, Callback callback);
    void UpdateUI();
    void Back() override;  // to the value around it; the changes are lost

    void OnClickSave();
    void OnClickCopy();
    void OnClickPaste();
    void OnChangeType(int index);
    void OnChangeBool(bool on);
    void OnChangeString(const std::string& text);
    void OnChangeEnum(int index);
    void OnClickSelectColor();
    void OnClickSelectPos();
    void OnClickSelect();  // what stands in the text
    void OnClickNoMusic();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RavuValueUI)
    struct RavuValueData {
        std::string name;
        RavuValuePtr value;
        Categories categories;
        Callback callback;
    };
    // How a kind of value is edited.
    struct Kind {
        RavuValueType type;
        Ref<Object> RavuValueUI::* editor;
        void (RavuValueUI::*show)();
        void (RavuValueUI::*select)() = nullptr;  // lets the author choose what stands in the text
    };
    static const Kind KINDS[];
    static const Kind VARIABLE, PARAMETER, OPERATOR;
    static const Kind& KindOf(RavuValueType type);

    RavuValue& Value() const { return *stack.back().value; }
    RavuValuePtr Copied() const;  // null before the first copy
    void ShowTypes();

    void ShowBool();
    void ShowInt();
    void ShowFloat();
    void ShowString();
    void ShowColor();
    void ShowVector();
    void ShowTransition();
    void ShowEasing();
    void ShowSprite();
    void ShowText();
    void ShowOperands();

    void SelectSound();
    void SelectMusic();
    void SelectSprite();
    void SelectObjects();
    void SelectScript();
    void SelectVariable();
    void SelectParameter();
    void SelectLayer();
    void SelectId(const std::vector<GenericItemData>& choices);
    // Takes the dialogs off the canvas. The result opens them again.
    std::function<void()> ClearCanvas();

    void SetNumber(float number);
    void SetVector(float Vector2::* component, float number);

    Ref<Label> title, textLabel;
    Ref<Button> pasteButton;
    Ref<Dropdown> typeDropdown, enumDropdown;
    Ref<DropdownController> typeDropdownController;
    Ref<Object> boolGo, numberGo, stringGo, colorGo, vectorGo, enumGo, spriteGo, textGo, noMusicButton,
        valueContainer;
    Ref<Toggle> boolToggle;
    Ref<NumberInput> numberInput, vectorXInput, vectorYInput;
    Ref<TextField> stringInputField;
    Ref<ColorView> colorView;
    Ref<GameSpriteView> gameSpriteView;

    std::vector<RavuValueData> stack;                 // the outermost first; the last one is shown
    std::vector<std::optional<RavuValueType>> types;  // of the entries in the list; null: a heading
    float dragStart = 0;
    LevelCopy<RavuValue> valueClipboard;  // for other levels, too
    std::optional<ItemPool<RavuValueItem, RavuValueItemData>> valuePool;
};
DESCRIBE_DERIVED(
    RavuValueUI, BaseUI, title, textLabel, pasteButton, typeDropdown, enumDropdown, typeDropdownController,
    boolGo, numberGo, stringGo, colorGo, vectorGo, enumGo, spriteGo, textGo, noMusicButton, valueContainer,
    boolToggle, numberInput, vectorXInput, vectorYInput, stringInputField, colorView, gameSpriteView,
    OnClickSave, OnClickCopy, OnClickPaste, OnChangeType, OnChangeBool, OnChangeString, OnChangeEnum,
    OnClickSelectColor, OnClickSelectPos, OnClickSelect, OnClickNoMusic)

}
