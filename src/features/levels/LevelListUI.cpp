/*
 * Opens the level pages, either to browse or to pick one level for a callback, which is called
 * after the picker has closed.
 */
#include "src/features/levels/LevelListUI.h"

namespace Brastel {

REGISTER_COMPONENT(LevelListUI)
REGISTER_COMPONENT(LevelPickerUI)

void LevelListUI::Open() {
    LevelListUIBase::Open();
    pages->Initialize();
}

void LevelListUI::Back() {
    LevelListUIBase::Back();
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
}

void LevelPickerUI::Open(Callback newCallback) {
    LevelPickerUIBase::Open();
    callback = std::move(newCallback);
    pages->Initialize();
}

void LevelPickerUI::SelectLevel(const std::string& levelId, int32_t levelVersion) {
    const std::string id = levelId;  // may belong to a row that changes now
    Close();
    // Called through a copy, since it may open the picker again and replace callback.
    if (const Callback chosen = callback) chosen(id, levelVersion);
}

}
