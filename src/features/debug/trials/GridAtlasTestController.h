// Fills an atlas (GridAtlas.h) with pictures that are cut out of the screen, and shows its pages.
//
//     brastel -trial grid_atlas
#pragma once

#include <optional>

#include "engine/controls/TextField.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/debug/trials/GridAtlas.h"

namespace Brastel {

// One row for a sprite of the atlas: its picture, its name, and its cell as column and row.
class GridAtlasSpriteItem final : public Component, public IPoolItem<GridAtlasSprite> {
public:
    void Initialize(const GridAtlasSprite& sprite) override;

private:
    DESCRIBED_PRIVATELY(GridAtlasSpriteItem)

    Ref<Image> image;
    Ref<Label> nameLabel, gridIndexLabel;
};
DESCRIBE(GridAtlasSpriteItem, image, nameLabel, gridIndexLabel)

struct GridAtlasPageEntry {
    // Counted from 0 in the order of the atlas's pages.
    int index;
    // Borrowed from the atlas, and good only until its list of pages changes.
    const GridAtlasPage* page;
};

// An item of one pool that runs another: the page is an item of the controller's pool, and its
// sprites are items of the pool in here.
class GridAtlasPageItem final : public Component, public IPoolItem<GridAtlasPageEntry> {
public:
    void Initialize(const GridAtlasPageEntry& entry) override;

private:
    DESCRIBED_PRIVATELY(GridAtlasPageItem)

    Ref<Image> rawImage;
    Ref<Label> pageIndexLabel, gridIndexLabel, spriteCountLabel;
    Ref<Object> spriteContainer;
    // Empty until the first Initialize, because it needs the container.
    std::optional<ItemPool<GridAtlasSpriteItem, GridAtlasSprite>> spritePool;
};
DESCRIBE(GridAtlasPageItem, rawImage, pageIndexLabel, gridIndexLabel, spriteCountLabel, spriteContainer)

class GridAtlasTestController final : public Component {
public:
    // Has to follow each change to the atlas, which doesn't report changes by itself. Needs the
    // atlas and the pool that OnStart makes.
    void UpdateUI();
    void OnClickCapture();

    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(GridAtlasTestController)
    Routine Capture(std::string name);

    Ref<Rectangle> maskTransform;  // what is cut out
    Ref<TextField> nameInputField;
    Ref<Object> pageContainer;
    Ref<Image> testRawImage;
    // The size of a page in pixels. It is read once, in OnStart, so a later change has no effect
    // on the atlas.
    int32_t textureWidth = 512, textureHeight = 512;
    // When all cells are full, true opens another page, while false starts over on the only one.
    bool multipage = false;

    std::optional<GridAtlas> gridAtlas;
    std::optional<ItemPool<GridAtlasPageItem, GridAtlasPageEntry>> pagePool;
};
DESCRIBE(
    GridAtlasTestController, maskTransform, nameInputField, pageContainer, testRawImage, textureWidth,
    textureHeight, multipage, OnClickCapture)

}
