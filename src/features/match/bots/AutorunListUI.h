// The autoruns of a level: runs whose input was written down in advance. The game rests while one chooses.
#pragma once

#include "engine/controls/Button.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/replay/Autorun.h"

namespace Brastel {

struct RunData;

class AutorunItem final : public Component, public IPoolItem<std::shared_ptr<Autorun>> {
public:
    void Initialize(const std::shared_ptr<Autorun>& autorun) override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(AutorunItem)
    void Copy();
    void Delete();

    Ref<Label> nameLabel, dateLabel;
    std::shared_ptr<Autorun> autorun;
};
DESCRIBE(AutorunItem, nameLabel, dateLabel, OnClickSelect, OnLongPressTooltip)

class AutorunListUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/autorun_list";

    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void UpdateUI();
    void Select(std::shared_ptr<Autorun> autorun);  // plays it, and opens it to be edited

    void OnClickNew();
    void OnClickLoadFromRun();
    void OnClickPasteAutorun();

    void OnCreate() override { autorunPool.emplace(*autorunContainer); }

private:
    DESCRIBED_PRIVATELY(AutorunListUI)
    void LoadFromRun(const std::shared_ptr<RunData>& run);
    static void Add(std::shared_ptr<Autorun> autorun);  // to those of this level

    Ref<Object> autorunContainer;
    Ref<Button> pasteButton;

    std::optional<ItemPool<AutorunItem, std::shared_ptr<Autorun>>> autorunPool;
};
DESCRIBE_DERIVED(
    AutorunListUI, BaseUI, autorunContainer, pasteButton, OnClickNew, OnClickLoadFromRun, OnClickPasteAutorun)

}
