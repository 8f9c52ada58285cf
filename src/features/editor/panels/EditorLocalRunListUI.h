// The runs that the author made while testing a level: to choose the level's own one, to watch and to delete
// them.
#pragma once

#include <optional>
#include <string>

#include "engine/widgets/Label.h"
#include "src/client/session/levels/RunSorter.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

// Opens the replay of a test run on the edited level. Says so when there is none.
void ViewEditorRun(const LocalRun* run);

class EditorLocalRunItem final : public Component, public IPoolItem<LocalRunItemData> {
public:
    void Initialize(const LocalRunItemData& data) override;
    void OnClickSelect();
    void OnLongPressTooltip();
    void View() { ViewEditorRun(localRun.get()); }
    void Delete();

private:
    DESCRIBED_PRIVATELY(EditorLocalRunItem)

    Ref<Label> dateLabel, timeLabel;
    Ref<Object> selectedGo;  // it is the level's own run
    std::shared_ptr<LocalRun> localRun;
};
DESCRIBE(EditorLocalRunItem, dateLabel, timeLabel, selectedGo, OnClickSelect, OnLongPressTooltip)

class EditorLocalRunListUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/editor_local_run_list";

    using BaseUI::Open;
    void Open(const std::string& newLevelId);
    void UpdateUI();
    void DeleteRun(const LocalRun& run);
    void OnClickDeleteAll();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(EditorLocalRunListUI)

    Ref<Object> localRunContainer, emptyGo;
    Ref<RunSorter> runSorter;

    std::string levelId;
    std::optional<ItemPool<EditorLocalRunItem, LocalRunItemData>> localRunPool;
};
DESCRIBE_DERIVED(
    EditorLocalRunListUI, BaseUI, localRunContainer, emptyGo, runSorter, UpdateUI, OnClickDeleteAll)

}
