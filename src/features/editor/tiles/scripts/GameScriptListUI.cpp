/*
 * Lists the scripts of the level by name, and makes, copies, pastes and deletes them. The same
 * dialog opens a script for editing or, when it was opened with a callback, hands the chosen id to
 * the caller. Changes go into the level's scripts first, are registered next, and then the list or
 * the script's own dialog is shown anew. Scripts are told apart by id, so names may repeat.
 */
#include "src/features/editor/tiles/scripts/GameScriptListUI.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/Text.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/scripts/GameScriptUI.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

REGISTER_COMPONENT(GameScriptListUI)
REGISTER_COMPONENT(GameScriptItem)

// --- A script ---------------------------------------------------------------------------------------------

void GameScriptItem::Initialize(const std::shared_ptr<GameScript>& data) {
    script = data;
    nameLabel->SetText(script->name);
    dateLabel->SetText(StringUtils::GetAgoString(script->creationDate, DateTime::Now()));
}

void GameScriptItem::OnClickSelect() { Dialogs::Get<GameScriptListUI>().Select(script->id); }

void GameScriptItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "copy", .callback = [this] { Copy(); }},
         {.key = "duplicate", .callback = [this] { Duplicate(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

void GameScriptItem::Copy() {
    EditorScreen& editor = EditorScreen::Current();
    // The level goes along with the script, and pasting passes the level of that moment to For.
    editor.ScriptClipboard = {*script, *editor.LevelData};
    // The paste button depends on the clipboard, so the list must be updated although no script
    // has changed.
    Dialogs::Get<GameScriptListUI>().UpdateUI();
}

void GameScriptItem::Duplicate() {
    Dialogs::Get<GameScriptListUI>().AddCopy(*script, "editor_change_duplicate_script");
}

void GameScriptItem::Delete() {
    // Keeps the id and not the item, which may show another script by the time the question is
    // answered. If the deleted script is the one open in GameScriptUI, the update there closes
    // that dialog.
    Ask("delete_script_confirm", [id = script->id] {
        EditorScreen& editor = EditorScreen::Current();
        editor.LevelData->scripts.Remove(id);
        editor.RegisterChange("editor_change_delete_script", true);
        Dialogs::Get<GameScriptListUI>().UpdateUI();
        // The list may lie over the script that it chooses one for.
        if (auto* scripts = Dialogs::FindOpen<GameScriptUI>()) scripts->UpdateUI();
    });
}

// --- The list ---------------------------------------------------------------------------------------------

void GameScriptListUI::Open(Callback newCallback) {
    // Set at every opening: a plain Open() passes null and so clears the callback of an earlier
    // choice.
    callback = std::move(newCallback);
    BaseUI::Open();
    UpdateUI();
}

void GameScriptListUI::UpdateUI() {
    const EditorScreen& editor = EditorScreen::Current();
    std::vector<std::shared_ptr<GameScript>> scripts;
    for (const auto& [id, script] : editor.LevelData->scripts) scripts.push_back(script);
    // Stable, so that scripts whose names compare as equal keep the order in which the level gives
    // them.
    std::ranges::stable_sort(
        scripts, [](const auto& a, const auto& b) { return IsBefore(a->name, b->name); });
    scriptPool->Set(scripts);
    noScriptsGo->SetActive(scripts.empty());
    pasteButton->SetInteractable(bool(editor.ScriptClipboard));
}

void GameScriptListUI::Select(const std::string& scriptId) {
    Close();
    // With a callback the choice belongs to the caller, and the script isn't opened.
    if (callback) return callback(scriptId, false);
    Dialogs::Get<GameScriptUI>().Open(scriptId);
}

void GameScriptListUI::OnClickNew() {
    EditorScreen& editor = EditorScreen::Current();
    auto script = std::make_shared<GameScript>();
    // With 2 scripts in the level this gives "Script 3". GameScriptUI looks for the same prefix to
    // decide whether the name field selects all.
    script->name = "Script " + std::to_string(editor.LevelData->scripts.Count() + 1);
    // Copied before the pointer is moved into the level, after which `script` is empty.
    const std::string id = script->id;
    editor.LevelData->scripts.Set(id, std::move(script));
    editor.RegisterChange("editor_change_create_script", true);
    Close();
    // Opened before the callback runs, because `true` tells the caller that the editor shows the
    // new script by now.
    Dialogs::Get<GameScriptUI>().Open(id);
    if (callback) callback(id, true);
}

void GameScriptListUI::OnClickPasteScript() {
    const EditorScreen& editor = EditorScreen::Current();
    if (!editor.ScriptClipboard) return;
    AddCopy(editor.ScriptClipboard.For(*editor.LevelData), "editor_change_paste_script");
}

void GameScriptListUI::AddCopy(const GameScript& script, const std::string& key) {
    EditorScreen& editor = EditorScreen::Current();
    auto copy = std::make_shared<GameScript>(script);
    // Without a new id the copy would go under the key of its original when both are in the same
    // level.
    copy->id = Random::Guid();
    copy->name += " (copy)";
    copy->creationDate = DateTime::Now();
    const std::string id = copy->id;
    editor.LevelData->scripts.Set(id, std::move(copy));
    editor.RegisterChange(key, true);
    UpdateUI();
}

}
