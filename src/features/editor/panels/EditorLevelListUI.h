// The player's own levels, from which an editor opens one: those on this device, and those that were
// uploaded.
#pragma once

#include <optional>
#include <string>

#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/EditorDialogs.h"
#include "src/features/editor/panels/EditorUploadedLevelListView.h"

namespace Brastel {

// A declaration is enough here, because shared_ptr may refer to an incomplete type.
struct LocalLevel;

using LocalLevelPtr = std::shared_ptr<LocalLevel>;

// A row for one local level. Its click handlers act on the level that Initialize was last given.
class EditorLocalLevelItem final : public Component, public IPoolItem<LocalLevelPtr> {
public:
    void Initialize(const LocalLevelPtr& level) override;
    void OnClickOpen();
    void OnClickDelete();

private:
    DESCRIBED_PRIVATELY(EditorLocalLevelItem)

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, creationDateLabel, updateDateLabel;
    Ref<Object> warningGo;
    // Shared with the stored list, so the row keeps its level alive even after that list has
    // dropped it.
    LocalLevelPtr localLevel;
};
DESCRIBE(
    EditorLocalLevelItem, thumbnailImage, nameLabel, versionLabel, creationDateLabel, updateDateLabel,
    warningGo, OnClickOpen, OnClickDelete)

DESCRIBED_ENUM(EditorLevelListTab, LOCAL, UPLOADED)

class EditorLevelListUI final : public EditorLevelListUIBase {
public:
    using EditorLevelListUIBase::Open;
    // Shows the tab that was shown last, but the local one after a game.
    void Open(bool ravuEditor) override;
    // Drops the fetched pages without redrawing. The next UpdateUI on the uploaded tab asks for
    // them again.
    void ClearUploadedLevels() override { uploadedLevelListView->ClearCache(); }
    // Becomes visible at the next UpdateUI.
    void ResetState() { currentTab = EditorLevelListTab::LOCAL; }
    // Has to be called after a change to the stored levels or to currentTab.
    void UpdateUI();
    void OnChangeTab(int index);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(EditorLevelListUI)
    void ShowLocalLevels();

    Ref<ToggleGroup> tabs;
    Ref<Object> localLevelsGo, uploadedLevelsGo, localLevelContainer, localLevelsUploadWarning, emptyGo;
    Ref<EditorUploadedLevelListView> uploadedLevelListView;

    // Empty until OnCreate, as it is built on localLevelContainer.
    std::optional<ItemPool<EditorLocalLevelItem, LocalLevelPtr>> localLevelPool;
    // The kind of level to list, from the last Open.
    bool ravuEditor = false;
    // The context at the last opening; another one brings back the local tab.
    std::string lastContextId;
    EditorLevelListTab currentTab{};
};
DESCRIBE_DERIVED(
    EditorLevelListUI, BaseUI, tabs, localLevelsGo, uploadedLevelsGo, localLevelContainer,
    localLevelsUploadWarning, emptyGo, uploadedLevelListView, OnChangeTab)

}
