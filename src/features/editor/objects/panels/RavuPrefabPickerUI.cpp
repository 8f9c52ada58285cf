#include "src/features/editor/objects/panels/RavuPrefabPickerUI.h"

#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"

namespace Brastel {

REGISTER_COMPONENT(RavuPrefabPickerUI)

void RavuPrefabPickerUI::OnCreate() { prefabPool.emplace(*prefabContainer); }

void RavuPrefabPickerUI::Open(bool newShowSprites, bool newShowOwn, Callback newCallback) {
    BaseUI::Open();
    showSprites = newShowSprites;
    showOwn = newShowOwn;
    callback = std::move(newCallback);
    UpdateUI();
}

void RavuPrefabPickerUI::UpdateUI() {
    std::vector<RavuPrefabItemData> items;
    if (showOwn) items = OwnTemplates();
    if (showSprites) {
        const std::vector<RavuPrefabItemData> sprites = SpriteTemplates();
        items.insert(items.end(), sprites.begin(), sprites.end());
    }
    prefabPool->Set(items);
    pasteGo->SetActive(showOwn);
    pasteButton->SetInteractable(bool(ObjectEditor().clipboard->UserPrefabClipboard));
}

void RavuPrefabPickerUI::Choose(const RavuPrefabItemData& item) {
    if (!IsOpen()) return;
    Close();
    callback(item);
}

void RavuPrefabPickerUI::OnClickPasteUserPrefab() {
    RavuEditorScreen& editor = ObjectEditor();
    const auto& copied = editor.clipboard->UserPrefabClipboard;
    if (!copied) return;
    ScriptEdits::Paste(editor.LevelData->userPrefabs, copied.For(*editor.LevelData));
    editor.SaveLevel(true);
    UpdateUI();
}

}
