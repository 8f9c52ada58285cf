// Keeps its object at the mouse and tells of its clicks. Templates let them play an animation:
// <FollowMouse onDown="PlayAnimation(Down)" onUp="PlayAnimation(Up)"/>
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class FollowMouse final : public Component {
public:
    Event<> onDown, onUp;

    void Update() override;
};
DESCRIBE(FollowMouse, onDown, onUp)

}
