// The views of what can be activated: buttons, doors and triggers. They see changes by themselves.
#pragma once

#include "engine/renderers/LineRenderer.h"
#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/Switches.h"

namespace Brastel {

class ButtonEntityView final : public EntityView<ButtonEntity> {
public:
    void ResetState() override;
    void ResetOnReplaySeek() override { ResetState(); }
    void Render() override;
    void ShowEditorInfo() override;  // with a line to each entity that it activates
    void HideEditorInfo() override { linkLineRenderer->object->SetActive(false); }

private:
    DESCRIBED_PRIVATELY(ButtonEntityView)
    void ShowSprite();

    Ref<AnimController> animController;
    Ref<SpriteRenderer> spriteRenderer;
    std::shared_ptr<const Sprite> inactiveSprite, inactiveNoJumpSprite, activeSprite;
    std::shared_ptr<const AudioPreset> activationAudioPreset;
    Ref<LineRenderer> linkLineRenderer;
    bool activated = false;
};
DESCRIBE(
    ButtonEntityView, animController, spriteRenderer, inactiveSprite, inactiveNoJumpSprite, activeSprite,
    activationAudioPreset, linkLineRenderer)

// A closed door has a light for each activation that opens it.
class DoorEntityView final : public EntityView<DoorEntity> {
public:
    void Initialize() override;
    void ResetState() override;
    void ResetOnReplaySeek() override { ResetState(); }
    void Render() override;
    void ShowEditorInfo() override { UpdateLights(); }

private:
    static constexpr float LIGHT_HEIGHT = 0.8f;  // share of the door's length over which they are spread
    static constexpr int32_t MOST_LIGHTS = 50;   // whatever a level asks for

    DESCRIBED_PRIVATELY(DoorEntityView)
    void UpdateLights();

    Ref<AnimController> animController;
    Ref<SpriteRenderer> lightTemplateGo;
    Ref<SpriteRenderer> spriteRendererSortingReference;
    std::shared_ptr<const Sprite> lightInactiveSprite, lightActiveSprite;
    std::shared_ptr<const AudioPreset> activationAudioPreset, deactivationAudioPreset;
    int32_t activationCount = 0;
    SpriteRenderers lightSpriteRenderers;
};
DESCRIBE(
    DoorEntityView, animController, lightTemplateGo, spriteRendererSortingReference, lightInactiveSprite,
    lightActiveSprite, activationAudioPreset, deactivationAudioPreset)

// Seen in editors only.
class TriggerEntityView final : public EntityView<TriggerEntity> {
public:
    void ShowEditorInfo() override;
    void HideEditorInfo() override { areaSpriteRenderer->object->SetActive(false); }

private:
    DESCRIBED_PRIVATELY(TriggerEntityView)
    void UpdateColor() override { areaSpriteRenderer->SetColor(entity->color); }

    Ref<SpriteRenderer> areaSpriteRenderer;
};
DESCRIBE(TriggerEntityView, areaSpriteRenderer)

}
