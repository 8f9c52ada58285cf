// What the editors' screens open and refresh, each as far as the screens call it. The panels derive their
// dialogs from the classes here and write the views that are named here, as FeatureDialogs.h explains.
#pragma once

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/StepToast.h"

namespace Brastel {

// A list of scripts with its script: it has undo and redo buttons and short notes of its own.
class ScriptEditorUIBase : public BaseUI {
public:
    virtual void UpdateUI() = 0;
    virtual void UpdateUndoRedoButtons() = 0;

    Ref<StepToast> stepToast;
};

// Scripts of object levels, and of tile levels.
class RavuScriptEditorUIBase : public ScriptEditorUIBase {
public:
    static constexpr std::string_view VIEW = "views/ravu_script_editor";
};
class GameScriptUIBase : public ScriptEditorUIBase {
public:
    static constexpr std::string_view VIEW = "views/game_script";
};

// The player's own levels of one kind, and the uploaded ones.
class EditorLevelListUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/editor_level_list";
    using BaseUI::Open;
    virtual void Open(bool ravuEditor) = 0;
    virtual void ClearUploadedLevels() = 0;  // what is known of them is out of date
};

class EditorMenuUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/editor_menu";
    using BaseUI::Open;
    virtual void Open(bool admin) = 0;
};

// The settings of the level in the editor that is open.
class LevelSettingsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_settings";
};

}
