// Draws a run as a player sees it: whole levels to look at while making them, and the pictures of lists.
#pragma once

#include <memory>
#include <optional>

#include "engine/files/Picture.h"
#include "src/shared/level/LevelData.h"
#include "tools/levels/LevelPlayer.h"

namespace Brastel {

struct PictureView {
    std::optional<Vector2> center;  // null: where the character is after the inputs
    float halfHeight = 0;           // 0: as in a run
    Vector2Int size{1280, 720};
};

Picture DrawLevel(const std::shared_ptr<LevelData>& level, const Inputs& inputs, const PictureView& view);

}
