// A skin on the game's own character. Arrows lead through what it can do: its night look, and, of epic ones,
// how they are boosted and how they die.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/render/previews/PreviewStage.h"

namespace Brastel {

DESCRIBED_ENUM(SkinPreviewMode, IDLE, NIGHT, BOOSTER, DEATH)

class SkinPreview final : public Component {
public:
    void Initialize(const std::string& skin);
    void ResetState();  // shows nothing

    void OnClickPrevMode() { Step(-1); }
    void OnClickNextMode() { Step(1); }

    void Update() override;
    void OnDisable() override { ResetState(); }

private:
    DESCRIBED_PRIVATELY(SkinPreview)
    void Step(int way);
    void UpdateMode();
    Routine ShowWhenLoaded();

    std::shared_ptr<Template> stageTemplate;
    Ref<CameraView> cameraView;
    Ref<Object> modesGo;  // the arrows and the label between them
    Ref<Label> modeLabel;
    Ref<Object> nightGo;  // darkens what lies behind

    Ref<PreviewStage> stage;
    Ref<CharacterEntityView> character;
    std::vector<SkinPreviewMode> modes;
    int modeIndex = 0;
    double startTime = 0;  // of the mode
    float x = 0;
};
DESCRIBE(
    SkinPreview, stageTemplate, cameraView, modesGo, modeLabel, nightGo, OnClickPrevMode, OnClickNextMode)

}
