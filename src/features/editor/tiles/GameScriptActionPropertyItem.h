// One property of a script's action, with what changes it. Numbers and places may be ranges, from which every
// run draws.
#pragma once

#include <functional>

#include "engine/widgets/Dropdown.h"
#include "engine/widgets/EventTrigger.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/Toggle.h"
#include "src/client/ui/ItemPool.h"
#include "src/features/editor/tiles/ScriptActionPlace.h"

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
    void OnChangeNumbers();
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
    void ShowNumbers();
    void ShowChoice(const GameScriptPropertyValue& value);
    void Drag(const PointerEvent& event, bool isEnd);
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
    Ref<TextField> startXField, startYField, endXField, endYField;
    Ref<EventTrigger> startHandle, endHandle;
    Ref<Object> pick1Button, pick2Button;
    Ref<Object> choiceButton, specialButton;
    Ref<Image> specialIcon;
    Ref<Label> choiceLabel;
    Ref<Image> choiceImage;
    Ref<StyledBox> choiceColor;

    GameScriptActionPropertyItemData data;
    Vector2 start, end;  // of the range; numbers have x alone
    bool automatic = false;
};
DESCRIBE(GameScriptActionPropertyItem, nameLabel, toggle, textField, dropdown, numbersGo, endGo, startXField,
         startYField, endXField, endYField, startHandle, endHandle, pick1Button, pick2Button, choiceButton,
         specialButton, specialIcon, choiceLabel, choiceImage, choiceColor, OnClickReset, OnChangeBool,
         OnChangeText, OnChangeEnum, OnChangeNumbers, OnClickRandom, OnClickPick1, OnClickPick2, OnClickChoose,
         OnClickSpecial)

}
