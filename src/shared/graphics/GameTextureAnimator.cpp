/*
 * Adds up the clock's time and moves the frame on once more than a frame's worth has gathered,
 * then hands the new picture to the renderer.
 */
#include "src/shared/graphics/GameTextureAnimator.h"

#include <cmath>

#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(GameTextureAnimator)

void GameTextureAnimator::Initialize(
    Ref<Renderer> shown, std::vector<std::shared_ptr<Texture>> pictures, float animationSpeed) {
    rendererRef = shown;
    textures = std::move(pictures);
    timePerFrame = std::isfinite(animationSpeed) && animationSpeed > 0 ? 1 / animationSpeed : 0;
    // A tiny speed such as 1e-39 makes the division overflow to infinity.
    if (!std::isfinite(timePerFrame)) timePerFrame = 0;
    Wrap(0);
}

const std::shared_ptr<Texture>& GameTextureAnimator::CurrentTexture() const {
    return textures.at(size_t(Frame));
}

void GameTextureAnimator::Update() {
    if (timePerFrame <= 0 || textures.empty() || !rendererRef) return;
    time += GetClock().deltaTime;
    if (time <= timePerFrame) return;
    // Counted before the time is cut down: 0.35 at 0.1 per frame moves three frames and keeps
    // 0.05.
    double passed = std::floor(double(time) / timePerFrame);
    time = std::fmod(time, timePerFrame);
    Wrap(passed);
    rendererRef->SetColorTexture(CurrentTexture());
}

void GameTextureAnimator::Wrap(double frames) {
    auto count = int32_t(textures.size());
    if (count == 0) return;
    // The remainder keeps its sign, so a negative frame is lifted below.
    Frame = int32_t(std::fmod(Frame + frames, count));
    if (Frame < 0) Frame += count;
}

}
