/*
 * Runs a speech bubble as one routine: Show stops the one before, then the text is set, the bubble
 * opens, waits and closes, and the end of the closing animation destroys the object.
 */
#include "src/client/render/GameDialog.h"

#include <algorithm>

#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(GameDialog)

void GameDialog::SetReversed(bool value) {
    directionTransform->SetLocalScale(Vector3{value ? -1.0f : 1.0f, 1, 1});
}

void GameDialog::Show(std::string text, float duration) {
    StopRoutines();
    Run(ShowText(std::move(text), duration));
}

// The bubble stands on its tip: what needs more lines grows upwards.
void GameDialog::SetText(const std::string& text) {
    label->SetText(text);
    const Vector2 size = box->Size();
    const float height = std::max(label->LocalBounds().Size().y + MARGIN, LEAST_HEIGHT);
    box->SetSize({size.x, height});
    for (Object* part : {box->object, label->object}) {
        const Vector3 place = part->LocalPosition();
        // Half the growth lifts both centres: from 2.4 to 4.4 they rise by 1, and the lower edge
        // stays. A shorter text brings them down again.
        part->SetLocalPosition(Vector3(place.x, place.y + (height - size.y) / 2, place.z));
    }
}

Routine GameDialog::ShowText(std::string text, float duration) {
    SetText(text);
    animController->PlayAnimation("Open");
    Audio::PlaySound(dialogAudioPreset);
    co_await RealSeconds(duration);
    animController->PlayAnimation("Close", true, [this] { object->Destroy(); });
}

void GameDialog::OnDisable() { object->Destroy(); }

void GameDialog::LateUpdate() {
    object->SetAngle(0);
    Object& text = *label->object;
    // Under a mirrored parent the label is mirrored once more, so it reads normally. std::abs
    // keeps the sign from flipping back in the next frame.
    float side = text.Parent()->WorldMatrix().xAxis.x >= 0 ? 1.0f : -1.0f;
    Vector3 scale = text.LocalScale();
    text.SetLocalScale(Vector3{std::abs(scale.x) * side, scale.y, scale.z});
}

}
