// One property of a script's action, with what changes it. Numbers and places may be ranges, from which every
// run draws.
#pragma once

#include <functional>

#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/panels/ColorView.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/features/editor/tiles/scripts/ScriptActionPlace.h"

namespace Brastel {

struct GameScriptActionPropertyItemData {
    ScriptActionPlace place;
    GameScriptActionPropertySpec spec;
};

class GameScriptActionPropertyItem final : public Component,
                                           public IPoolItem<GameScriptActionPropertyItemData> {
public:
    static constexpr float DRAG_SPEED = 0.1f;

    void OnCreate() override;
    void Initialize(const GameScriptActionPropertyItemData& newData) override;
    void UpdateUI();

    void OnClickReset();
    void OnChangeBool(bool on);
    void OnChangeText(const std::string& text);
    void OnChangeEnum(int index);
    void OnClickRandom();  // a fixed value becomes a range, and a range its start
    void OnClickPick1();
    void OnClickPick2();
    void OnClickChoose();   // opens the picker of a sprite, sound, music, script, links or a colour
    void OnClickSpecial();  // no music, or the object that entered

private:
    DESCRIBED_PRIVATELY(GameScriptActionPropertyItem)
    using Type = GameScriptActionPropertyType;

    bool IsNumber() const { return data.spec.type == Type::INT || data.spec.type == Type::FLOAT; }
    bool IsRange() const;
    void ShowRange(Vector2 newStart, Vector2 newEnd, bool isAutomatic);
    void ShowNumbers();
    void ShowChoice(const GameScriptPropertyValue& value);
    void ListenTo(NumberInput& input, bool isEnd, float Vector2::* axis);
    void SetNumber(bool isEnd, float Vector2::* axis, float value);
    void StoreNumbers();
    void Write(const std::string& text);
    void PickPosition(bool isEnd);
    void ChooseScript();
    void ChooseLinks();

    Ref<Label> nameLabel;
    Ref<Toggle> toggle;
    Ref<TextField> textField;
    Ref<Dropdown> dropdown;
    Ref<Object> numbersGo, endGo;  // endGo: the other end of a range
    Ref<NumberInput> startXInput, startYInput, endXInput, endYInput;
    Ref<Object> pick1Button, pick2Button;
    Ref<Object> choiceButton, pictureButton, specialButton;
    Ref<Label> choiceLabel;
    Ref<Image> pictureImage, specialIcon;
    Ref<ColorView> colorView;

    GameScriptActionPropertyItemData data;
    Vector2 start, end;  // of the range; numbers have x alone
    bool automatic = false;
    float dragStart = 0;
};
DESCRIBE(
    GameScriptActionPropertyItem, nameLabel, toggle, textField, dropdown, numbersGo, endGo, startXInput,
    startYInput, endXInput, endYInput, pick1Button, pick2Button, choiceButton, pictureButton, specialButton,
    choiceLabel, pictureImage, specialIcon, colorView, OnClickReset, OnChangeBool, OnChangeText, OnChangeEnum,
    OnClickRandom, OnClickPick1, OnClickPick2, OnClickChoose, OnClickSpecial)

}
