/*
 * Moves the object to the mouse before it raises the button events, so listeners find it in place.
 */
#include "src/client/ui/widgets/FollowMouse.h"

#include "engine/input/Input.h"

namespace Brastel {

REGISTER_COMPONENT(FollowMouse)

void FollowMouse::Update() {
    const Input& input = Input::Current();
    object->SetPosition(input.MousePosition());
    if (input.WentDown(MouseButton::LEFT)) onDown.Raise();
    if (input.WentUp(MouseButton::LEFT)) onUp.Raise();
}

}
