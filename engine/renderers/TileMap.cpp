/*
 * Keeps sprites in blocks of 16 by 16 cells, made when the first tile is set in them, and draws
 * each block as one piece of the renderer. A block's index in the vector is also its piece number,
 * and blockAt finds that number from the block's coordinates. Emptied blocks stay where they are,
 * so the numbers hold until ClearTiles drops all of them together.
 */
#include "engine/renderers/TileMap.h"

#include "engine/draw/Geometry.h"

namespace Brastel {

REGISTER_COMPONENT(TileMap)

namespace {

// The cell's block, and its place in it. Shifts round down, also below 0.
Vector2Int BlockOf(Vector2Int cell) { return {cell.x >> 4, cell.y >> 4}; }
// The lower four bits also count upwards below 0: cell (-1, 18) is in block (-1, 1) at place 2 *
// 16 + 15 = 47.
size_t PlaceIn(Vector2Int cell) { return size_t((cell.y & 15) * 16 + (cell.x & 15)); }

}

void TileMap::SetTile(Vector2Int cell, std::shared_ptr<const Sprite> sprite) {
    Vector2Int blockCell = BlockOf(cell);
    const int32_t* known = blockAt.Find(blockCell);
    const int32_t number = known ? *known : int32_t(blocks.size());
    if (!known) {
        if (!sprite) return;
        blockAt.Set(blockCell, number);
        blocks.push_back(
            {{blockCell.x * BLOCK_SIDE, blockCell.y * BLOCK_SIDE},
             std::vector<std::shared_ptr<const Sprite>>(BLOCK_SIDE * BLOCK_SIDE),
             0});
        // The first block asks for no piece; each later one adds its own, which keeps piece and
        // block numbers equal.
        if (blocks.size() > 1) AddPieces(1);
    }
    Block& block = blocks[size_t(number)];
    std::shared_ptr<const Sprite>& tile = block.tiles[PlaceIn(cell)];
    if (tile == sprite) return;
    // Up by one when an empty cell is filled, down by one when a tile is cleared, unchanged when
    // one sprite replaces another. PieceBounds takes 0 to mean that there is nothing to show.
    block.count += int(sprite != nullptr) - int(tile != nullptr);
    tile = std::move(sprite);
    MarkPieceChanged(number);
    if (Reach() > 0) MarkAround(cell);
}

void TileMap::MarkAround(Vector2Int cell) {
    const int reach = Reach();
    // With a reach of 1, cell (16, 5) touches columns 15 to 17, so blocks (0, 0) and (1, 0) are
    // both marked.
    const Vector2Int first = BlockOf(cell - Vector2Int{reach, reach}),
                     last = BlockOf(cell + Vector2Int{reach, reach});
    for (int y = first.y; y <= last.y; ++y) {
        for (int x = first.x; x <= last.x; ++x) {
            if (const int32_t* number = blockAt.Find({x, y})) MarkPieceChanged(*number);
        }
    }
}

const Sprite* TileMap::Tile(Vector2Int cell) const {
    const int32_t* number = blockAt.Find(BlockOf(cell));
    return number ? blocks[size_t(*number)].tiles[PlaceIn(cell)].get() : nullptr;
}

void TileMap::ClearTiles() {
    if (blocks.empty()) return;
    blocks.clear();
    blockAt.Clear();
    RemoveMorePieces();
}

Bounds TileMap::PieceBounds(int piece) const {
    // A negative piece becomes a huge number in the cast, so this check turns it away too.
    if (size_t(piece) >= blocks.size() || blocks[size_t(piece)].count == 0) return {};
    Vector2 corner = Vector2(float(blocks[size_t(piece)].corner.x), float(blocks[size_t(piece)].corner.y));
    return {Vector3(corner), Vector3(corner + Vector2(BLOCK_SIDE, BLOCK_SIDE))};
}

Bounds TileMap::LocalBounds() const {
    Bounds bounds;
    for (const Block& block : blocks) {
        for (size_t n = 0; n < block.tiles.size(); ++n) {
            if (!block.tiles[n]) continue;
            Vector2 cell{
                float(block.corner.x + int(n % BLOCK_SIDE)), float(block.corner.y + int(n / BLOCK_SIDE))};
            bounds.Add(Vector3(cell));
            bounds.Add(Vector3(cell + Vector2(1, 1)));
        }
    }
    return bounds;
}

void TileMap::Build(Geometry& geometry) const {
    for (size_t n = 0; n < blocks.size(); ++n) BuildPiece(geometry, int(n));
}

void TileMap::BuildPiece(Geometry& geometry, int piece) const {
    if (size_t(piece) >= blocks.size()) return;
    const Block& block = blocks[size_t(piece)];
    const Sprite* last = nullptr;
    for (size_t n = 0; n < block.tiles.size(); ++n) {
        const Sprite* sprite = block.tiles[n].get();
        if (!sprite) continue;
        // Neighbours with the same sprite share one paint; empty cells between them don't break
        // the run.
        if (sprite != last) {
            Paint paint = MakePaint(sprite->texture.get());
            paint.part = sprite->area;
            geometry.SetPaint(paint);
            last = sprite;
        }
        Rect place = sprite->LocalRect();
        // Moves the sprite's rectangle to the middle of its cell: place 35 in a block with corner
        // (16, 0) gives 19.5 and 2.5.
        place.x += float(block.corner.x + int(n % BLOCK_SIDE)) + 0.5f;
        place.y += float(block.corner.y + int(n / BLOCK_SIDE)) + 0.5f;
        geometry.AddQuad(place);
    }
}

}
