// The lines between the cells of the level, behind what is edited. They fill the widest screen at the
// farthest zoom at which they are shown.
#pragma once

#include <memory>
#include <vector>

#include "engine/content/Template.h"
#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

class EditorGrid final : public Component {
public:
    static constexpr int GRID_COL_COUNT = 360, GRID_ROW_COUNT = 160;

    void OnCreate() override { MakeLines(); }
    void SetColor(Color color);
    void SetLineWidth(float width);  // as a multiple of the usual one
    void Show(bool value) { object->SetActive(value); }

private:
    DESCRIBED_PRIVATELY(EditorGrid)
    void MakeLines();
    void AddLine(Vector2 position, float length, float angle);

    std::shared_ptr<Template> gridLinePrefab;  // its first child is the line, one unit long along x
    std::vector<Ref<SpriteRenderer>> spriteRenderers;
};
DESCRIBE(EditorGrid, gridLinePrefab)

}
