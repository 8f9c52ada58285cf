// The runs that were recorded while an own level was tried out: to pick one, or several to compare with
// another.
#pragma once

#include <functional>
#include <optional>

#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/RunSorter.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/replays/EditorRunBrowserItem.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

class EditorRunBrowserUI final : public EditorRunBrowserUIBase {
public:
    using Runs = std::vector<std::shared_ptr<RunData>>;

    // `practiceGhost`: the player may also choose to have none.
    void Open(
        const std::string& levelId, bool practiceGhost,
        std::function<void(std::shared_ptr<RunData>)> callback) override;
    void Open(
        const std::string& levelId, Runs selectedRuns, std::shared_ptr<RunData> baseRun,
        std::function<void(const Runs&)> callback);

    void Select(const LocalRun& localRun);
    bool IsSelected(const std::string& runId) const;
    bool AreAllRunsSelected() const;

    void OnClickSelect();
    void OnClickSelectAll();
    void OnClickDisablePracticeGhost();

    void OnCreate() override;

    std::shared_ptr<RunData> BaseRun;  // with which the others are compared; null when one is picked

private:
    DESCRIBED_PRIVATELY(EditorRunBrowserUI)
    using Item = EditorRunBrowserItem;
    using EditorRunBrowserUIBase::Open;

    void Show(const std::string& levelId);
    void UpdateUI();
    bool CanSelect(const LocalRun& localRun) const;
    void Deselect(const std::string& runId);
    void UpdateLocalRunItems(const std::string& runId);

    Ref<Object> localRunContainer, multipleContainerGo, practiceGhostContainerGo;
    Ref<RunSorter> runSorter;

    std::string levelId;
    Runs selectedRuns;
    std::function<void(std::shared_ptr<RunData>)> singleCallback;
    std::function<void(const Runs&)> multipleCallback;
    std::optional<ItemPool<Item, LocalRunItemData>> localRunPool;
};
DESCRIBE_DERIVED(
    EditorRunBrowserUI, BaseUI, localRunContainer, multipleContainerGo, practiceGhostContainerGo, runSorter,
    UpdateUI, OnClickSelect, OnClickSelectAll, OnClickDisablePracticeGhost)

}
