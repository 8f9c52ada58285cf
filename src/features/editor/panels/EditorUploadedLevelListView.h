// The levels that the player has uploaded, as a part of dialogs: the editors' level list fetches and deletes
// them, the level picker chooses one. They are asked for once, and again after each game.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/backend/CacheValue.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

using LevelPtr = std::shared_ptr<const Level>;

// "Created 3d ago", in two lines.
std::string LevelDateText(const std::string& key, DateTime date);

class EditorUploadedLevelItem final : public Component, public IPoolItem<LevelPtr> {
public:
    void Initialize(const LevelPtr& newLevel) override;
    void OnClickDownload();
    void OnClickDelete();
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(EditorUploadedLevelItem)

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, creationDateLabel, updateDateLabel;
    LevelPtr level;
};
DESCRIBE(
    EditorUploadedLevelItem, thumbnailImage, nameLabel, versionLabel, creationDateLabel, updateDateLabel,
    OnClickDownload, OnClickDelete, OnClickSelect)

class EditorUploadedLevelListView final : public Component {
public:
    void Initialize();  // whenever its dialog opens
    void ClearCache();
    void ResetState() { ClearCache(); }
    void UpdateUI();

    std::optional<bool> ravuLevels;  // of objects or of tiles; both while it isn't set

private:
    DESCRIBED_PRIVATELY(EditorUploadedLevelListView)
    void LoadUploadedLevels();
    void ShowLevels();

    Ref<Object> levelContainer, spinnerGo, emptyGo;

    std::optional<ItemPool<EditorUploadedLevelItem, LevelPtr>> levelPool;
    std::string lastContextId;
    CacheValue<std::vector<LevelPtr>> levels;  // the newest first
    bool isLoading = false;
    int32_t clearings = 0;  // an answer to what was asked before the last one is out of date
};
DESCRIBE(EditorUploadedLevelListView, levelContainer, spinnerGo, emptyGo)

}
