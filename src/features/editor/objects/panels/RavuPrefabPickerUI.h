// Lets the author choose a template: of the catalogue, or one of the level's own, which can be copied from
// level to level here.
//
//     Dialogs::Get<RavuPrefabPickerUI>().Open(true, true, [](const RavuPrefabItemData& chosen) { ... });
#pragma once

#include <functional>
#include <optional>

#include "src/client/ui/dialogs/BaseUI.h"
#include "src/features/editor/objects/panels/RavuPrefabItem.h"

namespace Brastel {

class RavuPrefabPickerUI final : public BaseUI, public RavuPrefabChooser {
public:
    static constexpr std::string_view VIEW = "views/ravu_prefab_picker";
    using Callback = std::function<void(const RavuPrefabItemData& chosen)>;

    using BaseUI::Open;
    void Open(bool newShowSprites, bool newShowOwn, Callback newCallback);
    void UpdateUI() override;
    void Choose(const RavuPrefabItemData& item) override;
    void OnClickPasteUserPrefab();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RavuPrefabPickerUI)

    Ref<Object> prefabContainer, pasteGo;
    Ref<Button> pasteButton;

    bool showSprites = false, showOwn = false;
    Callback callback;
    std::optional<ItemPool<RavuPrefabItem, RavuPrefabItemData>> prefabPool;
};
DESCRIBE_DERIVED(RavuPrefabPickerUI, BaseUI, prefabContainer, pasteGo, pasteButton, OnClickPasteUserPrefab)

}
