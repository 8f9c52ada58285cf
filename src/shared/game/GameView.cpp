/*
 * Steers a viewpoint that trails an entity. DoUpdate eases the look ahead, moves the position
 * towards the target and hands the result to SetPosition, from which ShowView lets a subclass
 * react. SetCharacter has to come before Restart, because StartFollow takes its target from the
 * stored character and leaves Target alone when there is none.
 */
#include "src/shared/game/GameView.h"

#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

namespace {

// Into the range, or to its middle when it is the wrong way round.
float Into(float value, float min, float max) {
    if (min > max) min = max = (min + max) / 2;
    return MathUtils::Clamp(value, min, max);
}

}

void GameView::SetPosition(Vector2 value) {
    if (!value.IsFinite()) return;
    currentPosition = value;
    ShowView();
}

void GameView::SetOrthographicSize(float value) {
    currentOrthographicSize = value;
    ShowView();
}

void GameView::SetOrthographicSizeFactor(float value) {
    currentOrthographicSizeFactor = value;
    ShowView();
}

void GameView::Restart() {
    StartFollow();
    SetOrthographicSize(DEFAULT_ORTHOGRAPHIC_SIZE);
    Offset = GetDefaultCameraOffset();
    // Starts at the offset just chosen, so that the first DoUpdate doesn't drift in from an old
    // one.
    cameraOffset = GetCameraOffset();
}

void GameView::DoUpdate(float dt) {
    // At 1/60 s this covers a sixth of what is left; from 0.1 s on the clamp stops it at the goal.
    cameraOffset = cameraOffset + (GetCameraOffset() - cameraOffset) * MathUtils::Clamp(dt * 10, 0.0f, 1.0f);
    Vector2 position = currentPosition;
    if (Target) {
        Vector2 goal = Target->pos + cameraOffset, way = goal - position;
        if (way.LengthSquared() > MAX_DISTANCE * MAX_DISTANCE) {
            // Too far behind to ease: from 40 units away it lands 19.9 from the goal, just inside
            // the limit.
            position = goal - way * ((MAX_DISTANCE - 0.1f) / way.Length());
        } else {
            position = position + Vector2(way.x * (Smooth.x * 60) * dt, way.y * (Smooth.y * 60) * dt);
        }
    }
    SetPosition(Clamp ? ClampToBounds(position) : position);
}

Vector2 GameView::GetDefaultCameraOffset() const {
    return game && game->centerCamera ? Vector2() : DEFAULT_OFFSET;
}

Vector2 GameView::GetCameraOffset() const {
    if (!character) return Offset;
    if (character->logicState == CharacterLogicState::REVIVE) return {};
    Vector2 offset = character->gravityTransform.Direction(Offset);
    return {offset.x * float(character->direction), offset.y};
}

Vector2 GameView::ClampToBounds(Vector2 position) const {
    if (!game) return position;
    const Bounds& bounds = game->cameraBounds;
    // Half sizes: 18 high gives 32 wide at 16:9, so bounds from x 0 to 20 yield the limits 32 and
    // -12, and Into picks 10.
    float height = currentOrthographicSize * currentOrthographicSizeFactor;
    float width = height * Aspect();
    return {
        Into(position.x, bounds.min.x + width, bounds.max.x - width),
        Into(position.y, bounds.min.y + height, bounds.max.y - height)};
}

void GameView::SetCharacter(CharacterEntity* value) { character = value; }

void GameView::StartFollow() {
    if (character) Target = character.Get();
}

void GameView::SnapToTarget() {
    if (!Target) return;
    Vector2 position = Target->pos + GetCameraOffset();
    SetPosition(Clamp ? ClampToBounds(position) : position);
}

}
