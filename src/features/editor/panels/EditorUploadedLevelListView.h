// The levels that the player has uploaded, as a part of dialogs: the editors' level list fetches and deletes
// them, the level picker chooses one. They are asked for page by page, and anew after each game.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

using LevelPtr = std::shared_ptr<const Level>;

// "Created 3d ago", in two lines.
std::string LevelDateText(const std::string& key, DateTime date, DateTime now);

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
    void ClearCache() { levels = nullptr; }
    void ResetState() { ClearCache(); }
    void UpdateUI();

private:
    DESCRIBED_PRIVATELY(EditorUploadedLevelListView)

    Ref<PagedListView> levelList;

    std::optional<PagedList<EditorUploadedLevelItem, LevelPtr>> list;
    std::string lastContextId;
    std::shared_ptr<Pages<LevelPtr>> levels;  // the newest first; null until they are asked for
};
DESCRIBE(EditorUploadedLevelListView, levelList)

}
