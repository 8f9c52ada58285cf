// Lies over the game while the camera is free: there fingers move the view, not the character.
#pragma once

#include "engine/object/Component.h"

namespace Brastel {

class FreeCameraZone final : public Component {
public:
    void Show(bool value);

    void OnCreate() override;
};
DESCRIBE(FreeCameraZone)

}
