// The menu of both level editors: everything that concerns the edited level as a whole.
#pragma once

#include "src/features/editor/EditorDialogs.h"

namespace Brastel {

class EditorMenuUI final : public EditorMenuUIBase {
public:
    using EditorMenuUIBase::Open;
    void Open() override { Open(false); }
    void Open(bool admin) override;  // with the entries of administrators instead of the usual ones

    void OnClickLevelSettings();
    void OnClickUploadLevel();
    void OnClickSaveLevelAsNew();
    void OnClickShareLevel();
    void OnClickShareLink();
    void OnClickImportLevel();
    void OnClickNewLevel();
    void OnClickOpenLevel();
    void OnClickHome();
    void OnClickAdmin();
    void OnClickAdminCopyRankedJson();
    void OnClickAdminUploadRankedLevel();

private:
    DESCRIBED_PRIVATELY(EditorMenuUI)

    Ref<Object> normalLayoutGo, adminLayoutGo, adminButton;
};
DESCRIBE_DERIVED(
    EditorMenuUI, BaseUI, normalLayoutGo, adminLayoutGo, adminButton, OnClickLevelSettings,
    OnClickUploadLevel, OnClickSaveLevelAsNew, OnClickShareLevel, OnClickShareLink, OnClickImportLevel,
    OnClickNewLevel, OnClickOpenLevel, OnClickHome, OnClickAdmin, OnClickAdminCopyRankedJson,
    OnClickAdminUploadRankedLevel)

}
