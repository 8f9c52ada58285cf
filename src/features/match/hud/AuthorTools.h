// For authors who try their level: how long its recording may go on, a free camera, and ways to put the
// character elsewhere and back on its feet.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"

namespace Brastel {

class FreeCameraZone;

class AuthorTools final : public Component {
public:
    void Open();  // hidden unless the game comes from an editor
    void ResetState();

    void OnClickFreeCamera();
    void OnClickTeleport();
    void OnClickRevive();

    void OnCreate() override;
    void Update() override;
    void OnDisable() override { isTeleporting = false; }

private:
    DESCRIBED_PRIVATELY(AuthorTools)
    static constexpr float INFO_DELAY = 0.5f;  // seconds of real time

    void ShowTools();
    void ShowInfo();
    Routine ShowFreeCameraTutorial();
    void Teleport(Vector2 screenPosition);

    Ref<Object> editorInfoGo, editorToolsGo, editorTeleportOverlayGo;
    Ref<Label> editorInfoLabel;
    Ref<Image> editorFreeCameraImage, editorTeleportImage;
    Ref<FreeCameraZone> freeCamera;
    Ref<AnimController> freeCameraTutorialAnimController;

    int64_t lastReplaySize = 0;  // at the last look at it,
    double lastInfoTime = 0;     // which was then, in real time
    bool isTeleporting = false;  // the next press puts the character there
};
DESCRIBE(
    AuthorTools, editorInfoGo, editorToolsGo, editorTeleportOverlayGo, editorInfoLabel, editorFreeCameraImage,
    editorTeleportImage, freeCamera, freeCameraTutorialAnimController, OnClickFreeCamera, OnClickTeleport,
    OnClickRevive)

}
