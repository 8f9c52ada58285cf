// The canvas of an editor: the pointers on it, and the camera that they move above the level.
//
// It tells which pointers count and where they are, pans and zooms, and scrolls while a press is held at the
// edge of the screen. What a press does besides is the business of the editor that is open.
//
//     canvas->Press(event, mode == CAMERA_PAN)     in OnPointerDown: a second finger may make it a pinch
//     canvas->Drag(event)                          in OnDrag, then Pan or Pinch as the mode says
//     canvas->ProcessCameraBorderDrag()            in every frame of a press that may scroll
//     canvas->Release(event)                       at the end of OnPointerUp
#pragma once

#include "engine/controls/PointerEvent.h"
#include "engine/renderers/LineRenderer.h"
#include "engine/renderers/SpriteRenderer.h"
#include "src/client/render/GameCamera.h"
#include "src/client/ui/widgets/PointerHandlerZone.h"
#include "src/features/editor/EditorGrid.h"

namespace Brastel {

class Panel;

class EditorCanvas final : public Component {
public:
    static constexpr float MIN_ORTHOGRAPHIC_SIZE = 1, MAX_ORTHOGRAPHIC_SIZE = 400;
    static constexpr float MAX_ORTHOGRAPHIC_SIZE_FOR_GRID = 80;
    static constexpr float CAMERA_BORDER_DRAG_RATIO = 0.1f;      // of the canvas, at each of its sides
    static constexpr float CAMERA_BORDER_DRAG_MAX_SPEED = 0.6f;  // half heights of the view a second

    void Open();   // listens to the pointers and shows the grid
    void Close();  // hides all that it shows

    // --- Places: pixels of the screen, units of the world, cells of the grid
    Vector2 GetWorldPos(Vector2 screenPos) const;
    Vector2 GetScreenPos(Vector2 worldPos) const;
    static Vector2Int GetGridPos(Vector2 pos);
    static Vector2 GetCellCorner(Vector2Int cell);  // the lower left one
    // Those on the straight way, without the first: a fast finger leaves no gaps.
    static std::vector<Vector2Int> GetCellsBetween(Vector2Int from, Vector2Int to);

    // --- The camera
    Vector2 CameraPosition() const;
    float OrthographicSize() const;
    float ZoomFactor() const;                                   // 1 at the usual zoom, more from farther away
    void PlaceCamera(Vector2 position);                         // at the usual zoom
    void MoveCamera(Vector2 position);                          // at the present one
    void ApplyZoom(float orthographicSize);                     // around the middle of the screen
    void ApplyZoom(Vector2 screenPos, float orthographicSize);  // what lies under that place stays there
    void ResetZoom();
    void Scroll(const PointerEvent& event);  // the wheel zooms
    void HideGrid(bool value);               // during a capture
    // Before a panel shows what is selected, maybe over it: the view moves aside by as much as is covered,
    // once the finger is up; not again while the same things stay selected.
    void Uncover(const Panel& panel, std::vector<int32_t> selectedIds, Vector2 worldStart, Vector2 worldEnd);

    // --- The press
    enum class PressKind { IGNORED, PRIMARY, PINCH };
    PressKind Press(const PointerEvent& event, bool mayPinch);
    bool IsValidPointer(const PointerEvent& event) const;  // one of those that are down
    void Drag(const PointerEvent& event);
    void Release(const PointerEvent& event);
    void ForgetPointers();

    bool IsPressed() const { return primary.isDown; }
    bool IsPinched() const { return primary.isDown && secondary.isDown; }
    bool IsPrimary(const PointerEvent& event) const { return primary.isDown && event.pointer == primary.id; }
    bool IsDragged() const { return isDragged; }  // no tap any more
    // Of the first pointer, in pixels. The start moves along when the view scrolls.
    Vector2 PointerPos() const { return primary.now; }
    Vector2 PointerStartPos() const { return pointerStartPos; }

    void Pan(const PointerEvent& event);  // the world under the finger stays there
    void Pinch();
    void ProcessCameraBorderDrag();

    // --- What lies over the level
    void ShowSelectionBox(Vector2 worldStart, Vector2 worldEnd);
    // Lays a box between two corners; its border is as wide on the screen at any zoom.
    void Stretch(SpriteRenderer& box, Vector2 worldStart, Vector2 worldEnd) const;
    void HideSelectionBox();
    // Where the character was in the last test play.
    void ShowTrajectory(const std::vector<Vector2>& points);
    void HideTrajectory();

    Ref<GameCamera> gameCamera;
    Ref<PointerHandlerZone> pointerHandlerZone;
    Ref<EditorGrid> grid;
    Ref<SpriteRenderer> selectionBoxSpriteRenderer;
    Ref<LineRenderer> trajectoryLineRenderer;

private:
    struct Finger {
        bool isDown = false;
        int id = 0;
        Vector2 now;
    };

    Routine MoveAside(Ref<const Object> panel, Vector2 worldStart, Vector2 worldEnd);
    void StartPinch();
    Vector2 GetBorderCameraOffset() const;
    void ShowGridAtZoom();

    RoutineHandle movingAside;
    std::vector<int32_t> uncoveredIds;
    bool hidesGrid = false;
    Finger primary, secondary;
    bool isDragged = false;
    Vector2 pointerStartPos;
    float startDistanceBetweenPointers = 1, startCameraOrthographicSize = 0;
    Vector2 startCameraPos;
    // Only once the pointer has been away from that edge.
    bool cameraBorderDragEnabledX = false, cameraBorderDragEnabledY = false;
};
DESCRIBE(
    EditorCanvas, gameCamera, pointerHandlerZone, grid, selectionBoxSpriteRenderer, trajectoryLineRenderer)

}
