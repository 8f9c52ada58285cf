/*
 * Shows one skin on a stage of its own and leads through its modes. Initialize builds the stage
 * and the list of modes, then a routine waits for the character's body before it applies the first
 * one. Update moves the character and the camera in each frame. ResetState empties the list, after
 * which Step and Update do nothing.
 */
#include "src/client/render/previews/SkinPreview.h"

#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(SkinPreview)

namespace {

constexpr float BOOSTER_SPEED = 25;  // units a second
constexpr double DEATH_DELAY = 0.5;  // seconds

// How the camera looks at it: half its height, and how far beside the character.
struct ModeView {
    float halfHeight, offset;
};

ModeView ViewOf(SkinPreviewMode mode) {
    switch (mode) {
        case SkinPreviewMode::BOOSTER:
            // The camera looks 2.5 units behind the character, which leaves the room for what
            // trails after it.
            return {3, -2.5f};
        case SkinPreviewMode::DEATH:
            return {3, 0};
        default:
            return {1.5f, 0};
    }
}

std::vector<SkinPreviewMode> ModesOf(const std::string& id) {
    using enum SkinPreviewMode;
    // There is at least this mode, so index 0 is valid after Initialize, even for an unknown skin.
    std::vector<SkinPreviewMode> modes{IDLE};
    const Skin* skin = GetCatalogues().FindSkin(id);
    if (skin && skin->hasNightMode) modes.push_back(NIGHT);
    if (skin && skin->rarity > Rarity::RARE) modes.insert(modes.end(), {BOOSTER, DEATH});
    return modes;
}

}

void SkinPreview::Initialize(const std::string& skin) {
    ResetState();
    stage = &PreviewStage::Make(*stageTemplate, *cameraView);
    character = &stage->Add(skin);
    modes = ModesOf(skin);
    modesGo->SetActive(modes.size() > 1);
    nightGo->SetActive(false);
    Run(ShowWhenLoaded());
}

Routine SkinPreview::ShowWhenLoaded() {
    while (!character->character) co_await NextFrame();
    UpdateMode();
}

void SkinPreview::ResetState() {
    // Ends a ShowWhenLoaded that still waits, which would otherwise go on reading the character of
    // the stage destroyed below.
    StopRoutines();
    if (stage) stage->object->Destroy();
    stage = nullptr;
    modes.clear();
    modeIndex = 0;
    x = 0;
}

void SkinPreview::Step(int way) {
    if (modes.empty()) return;
    const int count = int(modes.size());
    // Adding count keeps the result from being negative: from 0 a step of -1 among 4 modes gives
    // 3, where -1 % 4 would be -1.
    modeIndex = (modeIndex + way + count) % count;
    UpdateMode();
}

void SkinPreview::UpdateMode() {
    const SkinPreviewMode mode = modes[size_t(modeIndex)];
    startTime = GetClock().time;
    character->SetSkinNightMode(mode == SkinPreviewMode::NIGHT);
    nightGo->SetActive(mode == SkinPreviewMode::NIGHT);
    modeLabel->SetText(Localization::Get("skin_preview_" + LowerCaseName(mode)));
    // Label and night look are set even before the body is there; ShowWhenLoaded calls this again
    // for the rest, which also restarts the time.
    if (!character->character) return;
    character->character->ResetState();
    if (mode == SkinPreviewMode::BOOSTER) character->character->StartBooster(1);
}

void SkinPreview::Update() {
    if (!stage || modes.empty()) return;
    const SkinPreviewMode mode = modes[size_t(modeIndex)];
    Character* body = character->character.Get();
    // Waits until the mode has been seen for half a second, and asks Dead so that it dies once and
    // not in every frame.
    if (mode == SkinPreviewMode::DEATH && body && !body->Dead() && GetClock().time - startTime > DEATH_DELAY)
        body->Die();
    auto& entity = *character->Get<CharacterEntity>();
    entity.velocity = {mode == SkinPreviewMode::BOOSTER ? BOOSTER_SPEED : 0, 0};
    // x is kept when the mode changes, so after a boost the character stands where it got to, and
    // the camera with it.
    x += entity.velocity.x * GetClock().deltaTime;
    stage->MoveTo(entity, {x, 0});
    const ModeView view = ViewOf(mode);
    stage->LookAt(x + view.offset, view.halfHeight);
}

}
