// Where characters stand that the interface shows: a game that is never stepped, with a camera of its own.
// Whoever shows them moves them.
//
// All stages lie in one world, in which cameras see whatever is near. So each has a height of its own, and
// places on it count from there.
#pragma once

#include "engine/renderers/Camera.h"
#include "engine/widgets/CameraView.h"
#include "src/client/render/character/CharacterEntityView.h"

namespace Brastel {

class PreviewStage final : public Component {
public:
    // A new one, beside the interface, which the view shows.
    static PreviewStage& Make(const Template& source, CameraView& view);

    CharacterEntityView& Add(const std::string& skin);
    void MoveTo(CharacterEntity& character, Vector2 place) const;
    void LookAt(float x, float halfHeight);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(PreviewStage)

    Ref<Camera> camera;
    Ref<Object> entityContainer;
    float height = 0;
};
DESCRIBE(PreviewStage, camera, entityContainer)

}
