/*
 * Turns pointer events into camera movement over a level and converts between screen, world and
 * grid. Press, Drag and Release keep up to two fingers, and Pan, Pinch and ProcessCameraBorderDrag
 * read that state to move or zoom the camera. The start of the press is kept in pixels, so
 * whatever zooms or scrolls during a press has to correct it. Changes of zoom end in
 * ShowGridAtZoom, which decides whether the grid is seen and how thick its lines are.
 */
#include "src/features/editor/EditorCanvas.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/ui/debug/TouchDebugController.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"

namespace Brastel {

REGISTER_COMPONENT(EditorCanvas)

namespace {

constexpr float TRAJECTORY_TOLERANCE = 0.01f;
constexpr float ZOOM_IN = 0.9f, ZOOM_OUT = 1.1f;  // for each notch of the wheel

Vector2 ScreenCenter() {
    const Vector2Int size = Display::Size();
    return {float(size.x) * 0.5f, float(size.y) * 0.5f};
}

// While what it covers may be tapped again.
bool LetsTouchesThrough(const Object& panel) {
    // A panel without a FadeGroup counts as one that holds touches back.
    const auto* group = panel.Get<FadeGroup>();
    return group && group->LetsTouchesThrough();
}

// How far a pointer is inside the margins of an axis: -1 and 1 at the edges, 0 between the margins.
float GetBorderShare(float pointer, float start, float length) {
    constexpr float MARGIN = EditorCanvas::CAMERA_BORDER_DRAG_RATIO;
    // The length is at least 1, so an empty zone doesn't divide by zero. In a zone from 0 to 1000,
    // a pointer at 50 has place 0.05 and gives -(0.1 - 0.05) / 0.1 = -0.5.
    const float place = MathUtils::Clamp((pointer - start) / std::max(length, 1.0f), 0.0f, 1.0f);
    if (place < MARGIN) return -(MARGIN - place) / MARGIN;
    if (place > 1 - MARGIN) return (place - (1 - MARGIN)) / MARGIN;
    return 0;
}

}

void EditorCanvas::Open() {
    pointerHandlerZone->object->SetActive(true);
    ShowGridAtZoom();
}

// The pointers are forgotten first: a finger that is still down now would otherwise count as
// pressed when the canvas opens again.
void EditorCanvas::Close() {
    ForgetPointers();
    pointerHandlerZone->object->SetActive(false);
    grid->Show(false);
    HideSelectionBox();
    HideTrajectory();
    if (TouchDebugController::HasInstance()) TouchDebugController::Instance().Clear();
}

// --- Places -----------------------------------------------------------------------------------------------

Vector2 EditorCanvas::GetWorldPos(Vector2 screenPos) const {
    return gameCamera->camera->ScreenToWorld(screenPos);
}

Vector2 EditorCanvas::GetScreenPos(Vector2 worldPos) const {
    return gameCamera->camera->WorldToScreen(worldPos);
}

Vector2Int EditorCanvas::GetGridPos(Vector2 pos) {
    // Farther out than any cell that can be reached, a number no longer fits.
    auto cell = [](float value, float size) {
        constexpr float FARTHEST = 1e9f;
        // Rounds down and not towards zero, so half a cell left of the origin is cell -1 and not
        // 0. The clamp comes before the cast because a float beyond the range of int32_t has no
        // defined result.
        return int32_t(MathUtils::Clamp(std::floor(value / size), -FARTHEST, FARTHEST));
    };
    return {cell(pos.x, Game::TILE_SIZE.x), cell(pos.y, Game::TILE_SIZE.y)};
}

Vector2 EditorCanvas::GetCellCorner(Vector2Int cell) {
    return {float(cell.x) * Game::TILE_SIZE.x, float(cell.y) * Game::TILE_SIZE.y};
}

// Takes one step per cell along the longer axis and rounds the other: from (0, 0) to (4, 2) it
// gives (1, 1), (2, 1), (3, 2), (4, 2). Equal cells give an empty list, and a way that is too long
// gives just its end.
std::vector<Vector2Int> EditorCanvas::GetCellsBetween(Vector2Int from, Vector2Int to) {
    const int steps = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
    // In a group that is squeezed to nearly nothing, a finger's breadth is billions of them.
    constexpr int MOST_CELLS = 4096;
    if (steps > MOST_CELLS) return {to};
    std::vector<Vector2Int> cells;
    for (int n = 1; n <= steps; ++n) {
        const double share = double(n) / steps;
        cells.push_back(
            {from.x + int32_t(std::lround((to.x - from.x) * share)),
             from.y + int32_t(std::lround((to.y - from.y) * share))});
    }
    return cells;
}

// --- The camera -------------------------------------------------------------------------------------------

Vector2 EditorCanvas::CameraPosition() const { return gameCamera->Position(); }

float EditorCanvas::OrthographicSize() const { return gameCamera->OrthographicSize(); }

float EditorCanvas::ZoomFactor() const { return OrthographicSize() / GameView::DEFAULT_ORTHOGRAPHIC_SIZE; }

void EditorCanvas::MoveCamera(Vector2 position) {
    gameCamera->SetPosition(position);
    // Not interpolated: no simulation moves it.
    if (auto* motion = gameCamera->camera->Get<SmoothMotion>()) motion->Snap();
}

void EditorCanvas::PlaceCamera(Vector2 position) {
    gameCamera->SetOrthographicSize(GameView::DEFAULT_ORTHOGRAPHIC_SIZE);
    MoveCamera(position);
    ShowGridAtZoom();
}

void EditorCanvas::ApplyZoom(float orthographicSize) { ApplyZoom(ScreenCenter(), orthographicSize); }

// Both places are read before the size changes, since the same pixels mean other places in the
// world afterwards.
void EditorCanvas::ApplyZoom(Vector2 screenPos, float orthographicSize) {
    const Vector2 before = GetWorldPos(screenPos), pressed = GetWorldPos(pointerStartPos);
    gameCamera->SetOrthographicSize(
        MathUtils::Clamp(orthographicSize, MIN_ORTHOGRAPHIC_SIZE, MAX_ORTHOGRAPHIC_SIZE));
    // The new size has moved the world under screenPos; the difference moves the camera back over
    // it. A point 3 units right of the middle is 1.5 units away once the size is halved, so the
    // camera goes 1.5 to the right.
    MoveCamera(CameraPosition() + before - GetWorldPos(screenPos));
    ShowGridAtZoom();
    // A wheel that turns during a drag: what was pressed in the world stays that.
    pointerStartPos = GetScreenPos(pressed);
    // Chosen so that Pan, given the present finger position, returns just the present camera
    // position: the view doesn't jump at the next drag event.
    startCameraPos = CameraPosition() + GetWorldPos(primary.now) - pressed;
}

void EditorCanvas::ResetZoom() { ApplyZoom(GameView::DEFAULT_ORTHOGRAPHIC_SIZE); }

// Touchpads send a notch in many small parts.
void EditorCanvas::Scroll(const PointerEvent& event) {
    const float notches = event.scroll.y;
    if (notches == 0) return;  // to the side
    // As a power, parts of a notch multiply to the same zoom as a whole one: two halves give
    // 0.9^0.5 * 0.9^0.5 = 0.9. Two notches in give 0.81.
    ApplyZoom(
        event.position, OrthographicSize() * std::pow(notches > 0 ? ZOOM_IN : ZOOM_OUT, std::abs(notches)));
}

void EditorCanvas::HideGrid(bool value) {
    hidesGrid = value;
    ShowGridAtZoom();
}

void EditorCanvas::ShowGridAtZoom() {
    grid->Show(!hidesGrid && OrthographicSize() <= MAX_ORTHOGRAPHIC_SIZE_FOR_GRID);
    // Lines grow with the view: at twice the usual size they are twice as thick in the world and
    // look the same on the screen.
    grid->SetLineWidth(ZoomFactor());
}

void EditorCanvas::Uncover(
    const Panel& panel, std::vector<int32_t> selectedIds, Vector2 worldStart, Vector2 worldEnd) {
    // The ids are compared in their order. A closed panel gets a new move even for the same ids.
    if (panel.IsOpen() && selectedIds == uncoveredIds) return;
    uncoveredIds = std::move(selectedIds);
    movingAside.Stop();
    movingAside = Run(MoveAside(Ref<const Object>(panel.object), worldStart, worldEnd));
}

// Runs over several frames: waits until no finger is down and the panel takes touches, measures
// how much it covers, then slides the camera. The panel may disappear during the wait, so it is
// held by a Ref and tested again. worldStart is taken as the left end and worldEnd as the right
// one.
Routine EditorCanvas::MoveAside(Ref<const Object> panel, Vector2 worldStart, Vector2 worldEnd) {
    constexpr float DURATION = 0.15f, GAP = 0.05f;  // of the panel's width
    do {
        co_await NextFrame();  // also for the panel to be laid out
    } while (IsPressed() || (panel && LetsTouchesThrough(*panel)));
    if (!panel || !panel->IsActiveInTree()) co_return;
    const Rect cover = Rectangle::Of(*panel)->OnScreen();
    const Rect zone = Rectangle::Of(*pointerHandlerZone->object)->OnScreen();
    const Vector2 start = GetScreenPos(worldStart), end = GetScreenPos(worldEnd);
    // Compared in pixels: the selection ends left of the panel, or lies wholly below or above it.
    const bool isBeside = end.x <= cover.x || std::max(start.y, end.y) <= cover.y ||
                          std::min(start.y, end.y) >= cover.y + cover.height;
    // What is wider than the view keeps its left end in sight.
    const float gap = GAP * cover.width, covered = std::min(end.x + gap - cover.x, start.x - zone.x);
    if (isBeside || covered <= 0) co_return;
    // From pixels to world units: if 120 pixels are covered and the selection is 200 pixels or 10
    // units wide, the way is 6 units.
    const float way = covered * (worldEnd.x - worldStart.x) / (end.x - start.x);
    // A new press ends the slide where it is, so that it doesn't work against the finger. The last
    // step is cut to what is left: with a way of 6 and frames of 0.05 s, three steps of 2.
    for (float moved = 0; moved < way && !IsPressed();) {
        const float step = std::min(way * GetClock().deltaTime / DURATION, way - moved);
        MoveCamera(CameraPosition() + Vector2(step, 0));
        moved += step;
        co_await NextFrame();
    }
}

// --- The press --------------------------------------------------------------------------------------------

EditorCanvas::PressKind EditorCanvas::Press(const PointerEvent& event, bool mayPinch) {
    // The first finger down is the primary one and sets the start values that Pan works from. A
    // second one counts only if the caller allows a pinch and nothing has been dragged yet;
    // further ones are ignored.
    if (!primary.isDown) {
        primary = {true, event.pointer, event.position};
        pointerStartPos = event.position;
        isDragged = false;
        startCameraPos = CameraPosition();
        StartPinch();  // when it comes back to a second finger that has stayed
        return PressKind::PRIMARY;
    }
    if (!mayPinch || secondary.isDown || isDragged) return PressKind::IGNORED;
    secondary = {true, event.pointer, event.position};
    StartPinch();
    return PressKind::PINCH;
}

void EditorCanvas::StartPinch() {
    // At least one pixel, as in Pinch, so that fingers on the same spot give neither a zero size
    // nor a division by zero.
    startDistanceBetweenPointers = std::max((primary.now - secondary.now).Length(), 1.0f);
    startCameraOrthographicSize = OrthographicSize();
}

bool EditorCanvas::IsValidPointer(const PointerEvent& event) const {
    return IsPrimary(event) || (secondary.isDown && event.pointer == secondary.id);
}

void EditorCanvas::Drag(const PointerEvent& event) {
    if (!IsValidPointer(event)) return;
    // The second finger just moves its place: it neither makes the press a drag nor takes part in
    // scrolling at the edge.
    if (!IsPrimary(event)) {
        secondary.now = event.position;
        return;
    }
    isDragged = true;
    primary.now = event.position;
    const Vector2 offset = GetBorderCameraOffset();
    // A zero offset means that the pointer is between the margins of that axis. Only then may the
    // axis scroll, so a press that begins close to an edge doesn't move the view at once.
    if (offset.x == 0) cameraBorderDragEnabledX = true;
    if (offset.y == 0) cameraBorderDragEnabledY = true;
}

void EditorCanvas::Release(const PointerEvent& event) {
    // The second finger stays down when the first one lifts. The next press then becomes the
    // primary one and pinches with it.
    if (IsPrimary(event)) {
        primary.isDown = isDragged = false;
    } else if (IsValidPointer(event)) {
        secondary.isDown = false;
    }
    cameraBorderDragEnabledX = cameraBorderDragEnabledY = false;
}

void EditorCanvas::ForgetPointers() {
    primary = secondary = {};
    isDragged = cameraBorderDragEnabledX = cameraBorderDragEnabledY = false;
}

void EditorCanvas::Pan(const PointerEvent& event) {
    // Both places are converted with the same camera, so its position cancels out and only the way
    // of the finger counts. Working from the start of the press keeps rounding errors from adding
    // up.
    MoveCamera(startCameraPos + GetWorldPos(pointerStartPos) - GetWorldPos(event.position));
}

void EditorCanvas::Pinch() {
    if (!IsPinched()) return;
    const float distance = std::max((primary.now - secondary.now).Length(), 1.0f);
    // Fingers that were 100 pixels apart and are now 200 halve the size they started with. The
    // middle between them stays on its place in the world.
    ApplyZoom(
        (primary.now + secondary.now) * 0.5f,
        startCameraOrthographicSize * startDistanceBetweenPointers / distance);
}

Vector2 EditorCanvas::GetBorderCameraOffset() const {
    const Rect zone = Rectangle::Of(*pointerHandlerZone->object)->OnScreen();
    // The farthest way in this frame, reached at the very edge: with a size of 10 it is 6 units a
    // second.
    const float way = OrthographicSize() * CAMERA_BORDER_DRAG_MAX_SPEED * GetClock().deltaTime;
    return {
        GetBorderShare(primary.now.x, zone.x, zone.width) * way,
        GetBorderShare(primary.now.y, zone.y, zone.height) * way};
}

void EditorCanvas::ProcessCameraBorderDrag() {
    const Vector2 offset = GetBorderCameraOffset();
    const Vector2 position =
        CameraPosition() +
        Vector2(cameraBorderDragEnabledX ? offset.x : 0, cameraBorderDragEnabledY ? offset.y : 0);
    if (position == CameraPosition()) return;
    // Must be measured before the camera moves: where the new middle lies on the screen now is how
    // far the world will shift, in pixels.
    const Vector2 moved = GetScreenPos(position) - ScreenCenter();
    MoveCamera(position);
    pointerStartPos = pointerStartPos - moved;  // it stays on its place in the world
}

// --- What lies over the level -----------------------------------------------------------------------------

void EditorCanvas::ShowSelectionBox(Vector2 worldStart, Vector2 worldEnd) {
    selectionBoxSpriteRenderer->object->SetActive(true);
    Stretch(*selectionBoxSpriteRenderer, worldStart, worldEnd);
}

void EditorCanvas::Stretch(SpriteRenderer& box, Vector2 worldStart, Vector2 worldEnd) const {
    const float scale = ZoomFactor();
    const Vector2 size(std::abs(worldEnd.x - worldStart.x), std::abs(worldEnd.y - worldStart.y));
    box.object->SetPosition((worldStart + worldEnd) * 0.5f);
    // The scale widens the border with the view, and the size is divided by it to keep the
    // corners: at zoom factor 2, a box 6 units wide gets scale 2 and size 3.
    box.object->SetLocalScale(Vector2(scale, scale));
    box.SetSize({std::max(size.x / scale, 0.01f), std::max(size.y / scale, 0.01f)});  // 0 is the sprite's own
}

void EditorCanvas::HideSelectionBox() { selectionBoxSpriteRenderer->object->SetActive(false); }

void EditorCanvas::ShowTrajectory(const std::vector<Vector2>& points) {
    trajectoryLineRenderer->object->SetActive(true);
    trajectoryLineRenderer->SetPoints(points);
    trajectoryLineRenderer->Simplify(TRAJECTORY_TOLERANCE);
}

void EditorCanvas::HideTrajectory() { trajectoryLineRenderer->object->SetActive(false); }

}
