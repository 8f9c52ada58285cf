/*
 * Keeps named pictures of equal size in a grid on shared textures. SetSprite first looks for the
 * name on every page and overwrites its cell; only a new name takes the next cell, from
 * PageWithRoom. Each page remembers its sprites and the cell to fill next.
 */
#include "src/features/debug/trials/GridAtlas.h"

#include "engine/base/Error.h"
#include "src/shared/core/Find.h"

namespace Brastel {

// The gap is counted after every cell, the last one included. Cells of 201 by 134 on a page of 512
// by 512 give 512 / 203 = 2 columns and 512 / 136 = 3 rows, so six pictures.
GridAtlas::GridAtlas(int cellWidth, int cellHeight, bool multipage, int textureWidth, int textureHeight)
    : cellSize(cellWidth, cellHeight),
      textureSize(textureWidth, textureHeight),
      multipage(multipage),
      columns(textureWidth / (cellWidth + PADDING)),
      rows(textureHeight / (cellHeight + PADDING)) {
    if (columns < 1 || rows < 1) throw ArgumentError("a page of the atlas has no room for a cell");
    AddNewPage();
}

void GridAtlas::AddNewPage() {
    pages.push_back({std::make_shared<Texture>(textureSize.x, textureSize.y), {}, {}});
}

// With cells of 201 by 134, column 1 of row 2 begins at (203, 272).
Vector2Int GridAtlas::CornerOf(Vector2Int cell) const {
    return {cell.x * (cellSize.x + PADDING), cell.y * (cellSize.y + PADDING)};
}

std::shared_ptr<const Sprite> GridAtlas::TryGetSprite(std::string_view name) const {
    for (const GridAtlasPage& page : pages) {
        if (const auto* found = FindBy(page.sprites, &GridAtlasSprite::name, name)) return found->sprite;
    }
    return nullptr;
}

GridAtlasPage& GridAtlas::PageWithRoom() {
    // The row passes the end only after the last cell is filled, and it is checked only when a new
    // name needs room. A full page thus stays whole until then.
    if (pages.back().gridIndex.y >= rows) {
        if (multipage) {
            AddNewPage();
        } else {
            // Only the position goes back to the first cell. The sprites stay listed, so that
            // SetSprite can find and reuse them cell by cell.
            pages.back().gridIndex = {};
        }
    }
    return pages.back();
}

std::shared_ptr<const Sprite> GridAtlas::SetSprite(
    const std::string& name, const Texture& texture, int sourceX, int sourceY) {
    const auto copy = [&](GridAtlasPage& page, Vector2Int cell) {
        page.texture->CopyFrom(texture, {sourceX, sourceY}, cellSize, CornerOf(cell));
    };
    for (GridAtlasPage& page : pages) {
        const auto* known = FindBy(page.sprites, &GridAtlasSprite::name, name);
        if (!known) continue;
        copy(page, known->gridIndex);
        return known->sprite;
    }

    GridAtlasPage& page = PageWithRoom();
    const Vector2Int cell = page.gridIndex;
    copy(page, cell);
    // Two columns are filled as (0, 0), (1, 0), (0, 1). After (1, 2), the last of three rows,
    // comes (0, 3), which PageWithRoom takes as full.
    page.gridIndex = cell.x + 1 < columns ? Vector2Int(cell.x + 1, cell.y) : Vector2Int(0, cell.y + 1);

    // In a page that was begun anew the cell has its sprite, which now shows the new picture.
    if (auto* old = FindBy(page.sprites, &GridAtlasSprite::gridIndex, cell)) {
        // From here on the former name is unknown to the atlas, and whoever still holds its sprite
        // sees the new picture.
        old->name = name;
        return old->sprite;
    }
    const Vector2Int corner = CornerOf(cell);
    auto sprite = std::make_shared<Sprite>();
    sprite->name = name;
    sprite->texture = page.texture;
    // Leaves out the outermost pixels of the picture: a cell of 201 by 134 at (0, 0) gives an area
    // of 199 by 132 at (1, 1).
    sprite->area = {
        float(corner.x + SPRITE_OFFSET), float(corner.y + SPRITE_OFFSET),
        float(cellSize.x - 2 * SPRITE_OFFSET), float(cellSize.y - 2 * SPRITE_OFFSET)};
    page.sprites.push_back({name, cell, sprite});
    return sprite;
}

// Only the entry goes. The next cell to fill isn't moved back, so the freed one is used again only
// when its page is begun anew.
void GridAtlas::RemoveSprite(std::string_view name) {
    for (GridAtlasPage& page : pages) {
        std::erase_if(page.sprites, [&](const GridAtlasSprite& sprite) { return sprite.name == name; });
    }
}

}
