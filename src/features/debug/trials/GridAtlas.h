// Packs pictures of one size into the cells of a few large textures, by name.
//
//     GridAtlas atlas(201, 134, true, 512, 512);
//     image->SetSprite(atlas.SetSprite(levelId, *thumbnail, 0, 0));
//
// Cells are filled row by row. When all are full, another page is opened, or the only one is begun anew.
// Copying is done by the graphics side.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"

namespace Brastel {

struct GridAtlasSprite {
    std::string name;
    Vector2Int gridIndex;  // its cell
    std::shared_ptr<const Sprite> sprite;
};

struct GridAtlasPage {
    std::shared_ptr<Texture> texture;
    std::vector<GridAtlasSprite> sprites;  // in the order in which they were made
    Vector2Int gridIndex;                  // the next cell to fill: column and row
};

class GridAtlas {
public:
    static constexpr int PADDING = 2;        // between two cells
    static constexpr int SPRITE_OFFSET = 1;  // that a sprite leaves out on each side

    // A page must have room for a cell, else an ArgumentError.
    GridAtlas(int cellWidth, int cellHeight, bool multipage, int textureWidth, int textureHeight);

    // Null for an unknown name.
    std::shared_ptr<const Sprite> TryGetSprite(std::string_view name) const;
    // Copies a cell's size from there. A known name keeps its sprite, which shows the new picture.
    std::shared_ptr<const Sprite> SetSprite(
        const std::string& name, const Texture& texture, int sourceX, int sourceY);
    void RemoveSprite(std::string_view name);  // its cell stays as it is

    const std::vector<GridAtlasPage>& Pages() const { return pages; }

private:
    void AddNewPage();
    GridAtlasPage& PageWithRoom();
    Vector2Int CornerOf(Vector2Int cell) const;

    const Vector2Int cellSize, textureSize;
    const bool multipage;
    const int columns, rows;
    std::vector<GridAtlasPage> pages;  // never empty; new pictures go to the last one
};

}
