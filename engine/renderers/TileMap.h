// A sparse grid of sprites, one unit a cell. Cell (x, y) covers x..x+1 and y..y+1 of the object's space.
//
// It is drawn in square blocks, so that a change costs little. Kinds that draw the tiles in another way get
// the blocks around a changed cell anew as well.
#pragma once

#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/draw/Sprite.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

class TileMap : public Renderer {
public:
    // Null clears the cell. The sprite's pivot lies in the middle of the cell.
    void SetTile(Vector2Int cell, std::shared_ptr<const Sprite> sprite);
    const Sprite* Tile(Vector2Int cell) const;
    void ClearTiles();

    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;
    Bounds PieceBounds(int piece) const override;
    void BuildPiece(Geometry& geometry, int piece) const override;

protected:
    static constexpr int BLOCK_SIDE = 16;
    Vector2Int PieceCorner(int piece) const { return blocks[size_t(piece)].corner; }  // in cells
    bool HasPiece(int piece) const { return size_t(piece) < blocks.size(); }
    // How far a tile reaches into the look of others.
    virtual int Reach() const { return 0; }

private:
    DESCRIBED_PRIVATELY(TileMap)
    void MarkAround(Vector2Int cell);

    struct Block {
        Vector2Int corner;                                 // in cells
        std::vector<std::shared_ptr<const Sprite>> tiles;  // BLOCK_SIDE², row by row
        int count = 0;
    };

    std::vector<Block> blocks;  // in the order in which they came into use
    OrderedMap<Vector2Int, int32_t> blockAt;
};
DESCRIBE_DERIVED(TileMap, Renderer)

}
