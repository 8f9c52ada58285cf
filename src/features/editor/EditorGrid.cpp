/*
 * Builds the grid once from a line template and then just recolors, thickens or hides its lines;
 * each setter calls MakeLines first, so it works before OnCreate too.
 */
#include "src/features/editor/EditorGrid.h"

#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(EditorGrid)

namespace {

constexpr float DEPTH = 10;  // behind the level

}

void EditorGrid::SetColor(Color color) {
    MakeLines();
    for (const Ref<SpriteRenderer>& line : spriteRenderers) line->SetColor(color);
}

void EditorGrid::SetLineWidth(float width) {
    MakeLines();
    for (const Ref<SpriteRenderer>& line : spriteRenderers) {
        // x holds the length that AddLine has set, so only the thickness changes.
        line->object->SetLocalScale(Vector2(line->object->LocalScale().x, width));
    }
}

void EditorGrid::MakeLines() {
    if (!spriteRenderers.empty() || !gridLinePrefab) return;
    // Both ends are included: columns run from -180 to 180, which makes 361 lines.
    for (int n = -GRID_COL_COUNT / 2; n <= GRID_COL_COUNT / 2; ++n) {
        AddLine({float(n) * Game::TILE_SIZE.x, 0}, GRID_ROW_COUNT * Game::TILE_SIZE.y, 90);
    }
    for (int n = -GRID_ROW_COUNT / 2; n <= GRID_ROW_COUNT / 2; ++n) {
        AddLine({0, float(n) * Game::TILE_SIZE.y}, GRID_COL_COUNT * Game::TILE_SIZE.x, 0);
    }
}

// The line lies along x inside its parent, so the parent's angle of 90 makes it upright.
void EditorGrid::AddLine(Vector2 position, float length, float angle) {
    Object* made = gridLinePrefab->Instantiate(*object);
    made->SetLocalPosition(Vector3(position, DEPTH));
    made->SetLocalAngle(angle);
    Object* line = made->Children().front();
    line->SetLocalScale(Vector2(length, line->LocalScale().y));
    spriteRenderers.push_back(line->Get<SpriteRenderer>());
}

}
