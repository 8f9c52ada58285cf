/*
 * Shows a tile in the editor's palette and makes it the active one when clicked. Binding rebuilds
 * the picture only for a different tile, but renews the theme's colour each time, as the theme may
 * have changed in between.
 */
#include "src/features/editor/tiles/EditorTileItem.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "src/features/editor/tiles/EditorScreen.h"

namespace Brastel {

REGISTER_COMPONENT(EditorTileItem)

void EditorTileItem::Initialize(const Tile* const& data) {
    if (tile != data) {  // rows are bound anew after every change of the editor
        tile = data;
        ShowPicture();
    }
    // The ground's own pictures are white: it takes its colour from the theme, here that of its edge.
    if (takesThemeColor) iconImage->SetColor(EditorScreen::Current().LevelData->GetTerrainBorderColor());
}

void EditorTileItem::ShowPicture() {
    for (Object* child : iconContainer->Children()) {
        // The image and the label are reused for each tile; other children come from the prefab of
        // the tile shown before.
        if (child != iconImage->object && child != iconLabel->object) child->Destroy();
    }

    const bool showsFamily = !subtile;
    std::string prefab = showsFamily ? tile->editorParentItemPrefab : "";
    // The family's prefab falls back to the tile's own. Either one takes precedence over a sprite,
    // which is only shown if no prefab is named.
    if (prefab.empty()) prefab = tile->editorItemPrefab;
    const bool hasFamilySprite = showsFamily && !tile->editorParentItemSprite.empty();
    const std::string& sprite = hasFamilySprite ? tile->editorParentItemSprite : tile->editorItemSprite;
    if (!prefab.empty()) Content::Current().Get<Template>(prefab)->Instantiate(*iconContainer);
    const bool showsSprite = prefab.empty() && !sprite.empty();
    iconImage->object->SetActive(showsSprite);
    if (showsSprite) {
        iconImage->SetSprite(Content::Current().Get<Sprite>(sprite));
        iconImage->SetColor(
            hasFamilySprite ? tile->editorParentItemSpriteColor : tile->editorItemSpriteColor);
    }
    // A family's sprite and tiles without a ground tile keep the colour set above.
    takesThemeColor = showsSprite && !hasFamilySprite && !tile->tile.empty();
    iconLabel->SetText(hasFamilySprite ? tile->editorParentItemSpriteText : tile->editorItemSpriteText);
    iconContainer->SetLocalAngle(tile->editorItemRotation);
}

void EditorTileItem::OnClickSelect() {
    EditorScreen& editor = EditorScreen::Current();
    // Before the choice, so that a stroke still running ends with the tile it began with.
    editor.EndGestures();
    editor.placing->SelectTile(*tile, subtile);
}

}
