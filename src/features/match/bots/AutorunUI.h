// Writes an autorun: for how many steps of the game the button is held, and for how many it isn't. The game
// rests meanwhile, and then starts anew with what was written.
#pragma once

#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/replay/Autorun.h"

namespace Brastel {

struct AutorunStepItemData {
    int index = 0;
    int64_t framePosition = 0;  // the step of the game at which it begins
    AutorunStep step;
};

class AutorunStepItem final : public Component, public IPoolItem<AutorunStepItemData> {
public:
    void Initialize(const AutorunStepItemData& data) override;
    void OnClickAddBefore();
    void OnClickAddAfter();
    void OnClickDelete();
    void OnChangeFrames(const std::string& value);
    void OnChangeJump(bool on);

private:
    DESCRIBED_PRIVATELY(AutorunStepItem)
    void Add(int index);

    Ref<Object> addAfterButton;
    Ref<Label> framePositionLabel;
    Ref<TextField> framesInputField;
    Ref<Toggle> jumpToggle;
    AutorunStepItemData data;
};
DESCRIBE(
    AutorunStepItem, addAfterButton, framePositionLabel, framesInputField, jumpToggle, OnClickAddBefore,
    OnClickAddAfter, OnClickDelete, OnChangeFrames, OnChangeJump)

class AutorunUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/autorun";

    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void UpdateUI();
    void ScrollToLast();

    void OnClickUnload();
    void OnChangeName(const std::string& value);

    void OnCreate() override { stepPool.emplace(*autorunStepContainer->object); }

    static Autorun& Edited();  // the loaded one
    static void Save();

private:
    DESCRIBED_PRIVATELY(AutorunUI)
    Routine Scroll();

    Ref<TextField> nameInputField;
    Ref<ScrollView> autorunStepContainer;

    std::optional<ItemPool<AutorunStepItem, AutorunStepItemData>> stepPool;
    std::string lastAutorunId;
};
DESCRIBE_DERIVED(AutorunUI, BaseUI, nameInputField, autorunStepContainer, OnClickUnload, OnChangeName)

}
