#include "src/features/editor/objects/panels/RavuPrefabItem.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "src/client/session/Assets.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/UserTemplates.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

REGISTER_COMPONENT(RavuPrefabView)
REGISTER_COMPONENT(RavuPrefabItem)

// --- Pictures ---------------------------------------------------------------------------------------------

void RavuPrefabView::Initialize(const RavuPrefab& prefab, bool subprefab) {
    const auto show = [&](const std::string& object, const std::string& sprite, Color color,
                          const std::string& text) {
        if (!object.empty()) {
            ShowObject(object);
        } else if (!sprite.empty()) {
            Initialize(Content::Current().Get<Sprite>(sprite));
            genericImage->SetColor(color);
            genericText->SetText(text);
        }
        return !object.empty() || !sprite.empty();
    };
    if (subprefab || !show(
                         prefab.editorParentItemPrefab, prefab.editorParentItemSprite,
                         prefab.editorParentItemSpriteColor, prefab.editorParentItemSpriteText)) {
        show(
            prefab.editorItemPrefab, prefab.editorItemSprite, prefab.editorItemSpriteColor,
            prefab.editorItemSpriteText);
    }
    const auto sign = [](float value) { return value < 0 ? -1.f : 1.f; };
    const bool isPlain = prefab.editorItemIgnoreOffsetAndScale;
    const Vector2 scale = isPlain ? Vector2{sign(prefab.scale.x), sign(prefab.scale.y)} : prefab.scale;
    const Vector2 offset = isPlain ? Vector2() : prefab.offset + prefab.scaledOffset * prefab.scale;
    containerTransform->SetPosition(offset * unit);
    containerTransform->object->SetLocalScale(scale);
    containerTransform->object->SetLocalAngle(prefab.rotation);
}

void RavuPrefabView::Initialize(std::shared_ptr<const Sprite> sprite) {
    if (shownObject) shownObject->Destroy();
    genericImage->object->SetActive(true);
    genericImage->SetSprite(std::move(sprite));
    genericImage->SetColor(Color::White());
    genericText->SetText("");
    containerTransform->SetPosition({});
    containerTransform->object->SetLocalScale(Vector2{1, 1});
    containerTransform->object->SetLocalAngle(0);
}

void RavuPrefabView::ShowObject(const std::string& address) {
    if (shownObject) shownObject->Destroy();
    genericImage->object->SetActive(false);
    genericText->SetText("");
    shownObject = Content::Current().Get<Template>(address)->Instantiate(*containerTransform->object);
}

// --- Rows -------------------------------------------------------------------------------------------------

void RavuPrefabItem::Initialize(const RavuPrefabItemData& newData) {
    data = newData;
    selectedGo->SetActive(data.selected);
    if (data.prefab) return prefabView->Initialize(*data.prefab, data.subprefab);
    prefabView->Initialize(ObjectEditor().templates->GetUserPrefabSprite(*data.userPrefab));
}

void RavuPrefabItem::OnClickSelect() {
    object->GetInParents<RavuPrefabChooser>()->Choose(RavuPrefabItemData(data));
}

void RavuPrefabItem::OnLongPressTooltip() {
    if (!data.userPrefab) return;
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "copy", .callback = [this] { Copy(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::TOP);
}

void RavuPrefabItem::Copy() {
    ObjectEditor().clipboard->UserPrefabClipboard = {*data.userPrefab, *ObjectEditor().LevelData};
    object->GetInParents<RavuPrefabChooser>()->UpdateUI();
}

void RavuPrefabItem::Delete() {
    const auto deleteTemplate = [self = Ref(this), userPrefab = data.userPrefab] {
        ObjectEditor().templates->DeleteUserPrefab(*userPrefab);
        if (self) self->object->GetInParents<RavuPrefabChooser>()->UpdateUI();
    };
    Ask("delete_prefab_confirm", deleteTemplate);
}

std::vector<RavuPrefabItemData> SpriteTemplates() {
    std::vector<RavuPrefabItemData> items;
    for (const RavuPrefab* prefab : GetSpritePrefabs()) {
        items.push_back({.prefab = GetLevelCatalogue().ravuPrefabs.At(prefab->id)});
    }
    return items;
}

std::vector<RavuPrefabItemData> OwnTemplates() {
    std::vector<RavuPrefabItemData> items;
    for (const auto& userPrefab : ObjectEditor().LevelData->userPrefabs)
        items.push_back({.userPrefab = userPrefab});
    return items;
}

}
