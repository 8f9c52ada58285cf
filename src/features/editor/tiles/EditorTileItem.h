// One kind of tile that can be placed, or one variant of the kind that is chosen.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/Tile.h"

namespace Brastel {

class EditorTileItem final : public Component, public IPoolItem<const Tile*> {
public:
    void Initialize(const Tile* const& data) override;
    void SetSelected(bool value) { selectedGo->SetActive(value); }
    const Tile* GetTile() const { return tile; }
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(EditorTileItem)
    void ShowPicture();

    Ref<Object> iconContainer, selectedGo;
    Ref<Image> iconImage;
    Ref<Label> iconLabel;
    bool subtile = false;  // a variant, which shows its own look instead of its family's

    const Tile* tile = nullptr;
    bool takesThemeColor = false;
};
DESCRIBE(EditorTileItem, iconContainer, selectedGo, iconImage, iconLabel, subtile, OnClickSelect)

}
