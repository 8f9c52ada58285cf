#include "src/client/render/GameDialog.h"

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

Routine GameDialog::ShowText(std::string text, float duration) {
    label->SetText(text);
    animController->PlayAnimation("Open");
    Audio::PlaySound(dialogAudioPreset);
    co_await RealSeconds(duration);
    animController->PlayAnimation("Close", true, [this] { object->Destroy(); });
}

void GameDialog::OnDisable() { object->Destroy(); }

void GameDialog::LateUpdate() {
    object->SetAngle(0);
    Object& text = *label->object;
    float side = text.Parent()->WorldMatrix().xAxis.x >= 0 ? 1.0f : -1.0f;
    Vector3 scale = text.LocalScale();
    text.SetLocalScale(Vector3{std::abs(scale.x) * side, scale.y, scale.z});
}

}
