// The tutorial's hand: it points at a button or at something in the world, with a caption beside it.
#pragma once

#include "engine/renderers/Camera.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/animation/AutoAnim.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

DESCRIBED_ENUM(HandAnim, POINT, HOLD, RELEASE)

class HandController final : public Singleton<HandController> {
public:
    // The hand stays where the target is now. An empty text shows no caption; another one goes to the place
    // of `labelTarget`.
    void Open(const Object& target, const std::string& text, const Object* labelTarget, HandAnim handAnim);
    void Close();
    bool IsOpen() const { return isOpen; }
    static std::string GetAnimName(HandAnim handAnim);

private:
    DESCRIBED_PRIVATELY(HandController)

    Ref<AnimController> animController;
    Ref<Rectangle> handTransform;
    Ref<AutoAnim> autoAnim;  // repeats the gesture
    Ref<Rectangle> labelTransform;
    Ref<Label> label;
    Ref<Camera> cameraRef;  // films the game's world

    bool isOpen = false;
};
DESCRIBE(HandController, animController, handTransform, autoAnim, labelTransform, label, cameraRef)

}
