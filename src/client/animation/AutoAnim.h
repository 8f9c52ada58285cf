// Plays one named animation over and over while it is enabled.
#pragma once

#include "src/client/animation/AnimController.h"

namespace Brastel {

class AutoAnim final : public Component {
public:
    void SetAnimation(const std::string& name);  // starts anew with it

    void OnEnable() override;
    void OnDisable() override { StopRoutines(); }

private:
    DESCRIBED_PRIVATELY(AutoAnim)
    Routine Loop();

    std::string animationName;
    Ref<AnimController> animController;  // by default that of its own object
};
DESCRIBE(AutoAnim, animationName, animController)

}
