/*
 * Position and size are kept in fields; without an engine camera in the tree the size is only
 * remembered.
 */
#include "src/render/GameCamera.h"

namespace Brastel {

REGISTER_COMPONENT(GameCamera)

void GameCamera::SetPosition(Vector2 value) {
    currentPosition = value;
    object->SetPosition(Vector3(value, 0));
}

void GameCamera::SetOrthographicSize(float value) {
    currentOrthographicSize = value;
    if (Camera* camera = GetCamera()) camera->SetHalfHeight(value);
}

}
