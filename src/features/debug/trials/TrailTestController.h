// Trails in flight: a character flies at one speed, straight or in waves, and the camera goes along.
//
//     brastel -trial trail
//
// What lies in the frame can be saved as a picture under a name that is typed.
#pragma once

#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"
#include "src/client/render/GameCamera.h"
#include "src/client/render/character/CharacterEntityView.h"

namespace Brastel {

class TrailTestController final : public Component {
public:
    static constexpr int CAPTURE_WIDTH = 380, CAPTURE_HEIGHT = 350;  // of a saved picture

    void OnClickPrev() { ShowTrail(trail - 1); }
    void OnClickNext() { ShowTrail(trail + 1); }
    void OnChangeVerticalMovement(bool on) { verticalMovement = on; }
    void OnClickSaveImage();

    void OnStart() override;
    void FixedUpdate() override;

private:
    DESCRIBED_PRIVATELY(TrailTestController)
    void ShowTrail(int number);

    Ref<Game> game;
    Ref<GameCamera> gameCamera;
    Ref<CharacterEntity> characterEntity;
    Ref<CharacterEntityView> characterEntityView;
    float speed = 20;             // units a second
    float orthographicSize = 15;  // half the height of what is seen, in units
    Vector2 offset;               // of the camera: from the character's x, and from the ground
    bool verticalMovement = false;
    float period = 4;        // of the waves: radians a second
    float amplitude = 0.5f;  // and their height, in units

    Ref<Rectangle> maskTransform;  // what a picture shows
    Ref<TextField> nameInputField;
    Ref<Label> trailLabel;
    std::vector<std::string> trailIds;
    int trail = 0;  // the place of its id
};
DESCRIBE(
    TrailTestController, game, gameCamera, characterEntity, characterEntityView, speed, orthographicSize,
    offset, verticalMovement, period, amplitude, maskTransform, nameInputField, trailLabel, OnClickPrev,
    OnClickNext, OnChangeVerticalMovement, OnClickSaveImage)

}
