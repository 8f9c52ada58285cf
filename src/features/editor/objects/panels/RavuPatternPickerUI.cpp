#include "src/features/editor/objects/panels/RavuPatternPickerUI.h"

#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/panels/RavuEditorUI.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"
#include "src/shared/graphics/GameTextures.h"

namespace Brastel {

REGISTER_COMPONENT(RavuPatternPickerItem)
REGISTER_COMPONENT(RavuPatternPickerUI)

std::shared_ptr<Texture> PatternPicture(int32_t patternId) {
    return ObjectEditor().game->GetRavuPatternTextures(patternId).front();
}

// --- A pattern --------------------------------------------------------------------------------------------

void RavuPatternPickerItem::Initialize(const RavuPatternItemData& newData) {
    data = newData;
    image->SetTexture(PatternPicture(data.id));
}

void RavuPatternPickerItem::OnClickSelect() { object->GetInParents<RavuPatternPickerUI>()->Select(data.id); }

void RavuPatternPickerItem::OnLongPressTooltip() {
    if (!data.pattern) return;
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "copy", .callback = [this] { Copy(); }},
         {.key = "replace", .callback = [this] { Replace(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

void RavuPatternPickerItem::Copy() {
    ObjectEditor().clipboard->PatternClipboard = CopyRecord(data.pattern);
    object->GetInParents<RavuPatternPickerUI>()->UpdateUI();
}

void RavuPatternPickerItem::Replace() {
    const auto replace = [pattern = data.pattern] { Dialogs::Get<RavuPatternPickerUI>().Capture(pattern); };
    Ask("replace_pattern_confirm", replace);
}

void RavuPatternPickerItem::Delete() {
    const auto deletePattern = [id = data.id] {
        RavuEditorScreen& editor = ObjectEditor();
        std::erase_if(editor.LevelData->patterns, [&](const auto& pattern) { return pattern->id == id; });
        editor.SaveLevel(true);
        editor.game->DeleteRavuPatternTextures(id);
        editor.tree->ShowPatternAnew(id);
        Dialogs::Get<RavuPatternPickerUI>().UpdateUI();
    };
    Ask("delete_pattern_confirm", deletePattern);
}

// --- The picker -------------------------------------------------------------------------------------------

void RavuPatternPickerUI::OnCreate() { patternPool.emplace(*patternContainer); }

void RavuPatternPickerUI::Open(Callback newCallback) {
    callback = std::move(newCallback);
    OpenWithSameCallback();
}

void RavuPatternPickerUI::OpenWithSameCallback() {
    BaseUI::Open();
    UpdateUI();
}

void RavuPatternPickerUI::UpdateUI() {
    std::vector<RavuPatternItemData> items;
    for (const auto& pattern : ObjectEditor().LevelData->patterns) items.push_back({pattern->id, pattern});
    for (int32_t id = 0; id < GetDefaultPatternCount(); ++id) items.push_back({id, nullptr});
    patternPool->Set(items);
    pasteButton->SetInteractable(bool(ObjectEditor().clipboard->PatternClipboard));
}

void RavuPatternPickerUI::Select(int32_t patternId) {
    if (!IsOpen()) return;
    Close();
    callback(patternId);
}

void RavuPatternPickerUI::Capture(std::shared_ptr<RavuPattern> pattern) {
    Close();
    Dialogs::Get<RavuEditorUI>().StartPatternSelection(std::move(pattern));
}

void RavuPatternPickerUI::OnClickPastePattern() {
    RavuEditorScreen& editor = ObjectEditor();
    if (!editor.clipboard->PatternClipboard) return;
    ScriptEdits::Paste(editor.LevelData->patterns, *editor.clipboard->PatternClipboard);
    editor.SaveLevel(true);
    UpdateUI();
}

}
