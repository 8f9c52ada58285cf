// The scripts of a tile level: to open one, or to choose one for a property.
#pragma once

#include <functional>
#include <optional>

#include "engine/controls/Button.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

class GameScriptItem final : public Component, public IPoolItem<std::shared_ptr<GameScript>> {
public:
    void Initialize(const std::shared_ptr<GameScript>& data) override;
    void OnClickSelect();
    void OnLongPressTooltip();  // copy, duplicate, delete

private:
    DESCRIBED_PRIVATELY(GameScriptItem)
    void Copy();
    void Duplicate();
    void Delete();

    Ref<Label> nameLabel, dateLabel;
    std::shared_ptr<const GameScript> script;
};
DESCRIBE(GameScriptItem, nameLabel, dateLabel, OnClickSelect, OnLongPressTooltip)

class GameScriptListUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/game_script_list";
    // `isNew`: the script was made for this, and is open in the editor by now.
    using Callback = std::function<void(const std::string& scriptId, bool isNew)>;

    void OnCreate() override { scriptPool.emplace(*scriptContainer); }
    void Open() override { Open(nullptr); }
    void Open(Callback callback);  // to choose one
    void UpdateUI();
    void Select(const std::string& scriptId);
    // A copy as a script of its own, under the key of the text that names the change.
    void AddCopy(const GameScript& script, const std::string& key);

    void OnClickNew();
    void OnClickPasteScript();

private:
    DESCRIBED_PRIVATELY(GameScriptListUI)

    Ref<Object> scriptContainer, noScriptsGo;
    Ref<Button> pasteButton;
    std::optional<ItemPool<GameScriptItem, std::shared_ptr<GameScript>>> scriptPool;
    Callback callback;
};
DESCRIBE_DERIVED(
    GameScriptListUI, BaseUI, scriptContainer, noScriptsGo, pasteButton, OnClickNew, OnClickPasteScript)

}
