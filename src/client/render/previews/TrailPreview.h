// One to four characters that fly along, one behind the other, each with the trail that it wears.
#pragma once

#include "src/client/render/previews/PreviewStage.h"

namespace Brastel {

class TrailPreview final : public Component {
public:
    // An empty secondary trail is none.
    void Initialize(
        const std::string& skin, const std::string& trail, const std::string& secondaryTrail = "");
    // One character for each skin; the other lists are as long. Of more than four the rest is left out.
    void Initialize(
        const std::vector<std::string>& skins, const std::vector<std::string>& trails,
        const std::vector<std::string>& secondaryTrails = {});
    void SetGliderSkin(const std::string& gliderSkin);  // the first one hangs on it
    void ResetState();                                  // shows nothing

    void Update() override;
    void OnDisable() override { ResetState(); }

private:
    DESCRIBED_PRIVATELY(TrailPreview)

    std::shared_ptr<Template> stageTemplate;
    Ref<CameraView> cameraView;
    float orthographicSize = 2;  // half the height of what is seen, in units
    float shift = 0;             // of the camera, for narrow views
    Ref<Rectangle> hanging;  // an element that moves with the first character, 100 long for a unit; optional

    Ref<PreviewStage> stage;
    std::vector<Ref<CharacterEntityView>> characters;
    float posX = 0;
    double startTime = 0;
};
DESCRIBE(TrailPreview, stageTemplate, cameraView, orthographicSize, shift, hanging)

}
