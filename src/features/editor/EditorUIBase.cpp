/*
 * Runs the frame in which the player picks the level's thumbnail. Starting it hides the aids of
 * the open editor; saving, cancelling or StopCaptures end it through StopThumbnailSelection, which
 * brings them back. The flag ThumbnailSelection guards both ends, so repeated calls do nothing.
 */
#include "src/features/editor/EditorUIBase.h"

#include "engine/widgets/Rectangle.h"
#include "src/client/ui/dialogs/Opening.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/ViewCapture.h"

namespace Brastel {

void EditorUIBase::HideEditorAids() {
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    editor.ChangeToCameraPan();
    editor.HideEditorInfo();
    editor.canvas->HideGrid(true);
    Object& trajectory = editor.canvas->trajectoryLineRenderer->GetObject();
    // Remembered before it is hidden, so that ShowEditorAids brings back only a trajectory that
    // was seen.
    restoreTrajectory = trajectory.IsActive();
    trajectory.SetActive(false);
}

void EditorUIBase::ShowEditorAids() {
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    editor.ShowEditorInfo();
    editor.canvas->HideGrid(false);
    if (restoreTrajectory) editor.canvas->trajectoryLineRenderer->object->SetActive(true);
    restoreTrajectory = false;
}

void EditorUIBase::StartThumbnailSelection() {
    if (ThumbnailSelection) return;
    ThumbnailSelection = true;
    HideEditorAids();
    if (thumbnailAnimController)
        Opening::Show(*thumbnailAnimController->object, thumbnailAnimController.Get());
}

void EditorUIBase::OnClickSaveThumbnail() {
    if (!ThumbnailSelection) return;
    LevelEditorScreen& editor = LevelEditorScreen::Current();
    // Taken while the aids are still hidden; stopping the selection first would bring them back.
    TakeLevelThumbnail(
        *editor.gameCamera->camera, Rectangle::Of(*thumbnailMaskTransform)->OnScreen(), *editor.LocalLevel);
    editor.SaveLevel(true);
    StopThumbnailSelection(true);
}

void EditorUIBase::StopCaptures() { StopThumbnailSelection(false); }

void EditorUIBase::StopThumbnailSelection(bool reopenSettings) {
    if (!ThumbnailSelection) return;
    // Cleared before UpdateUI, so that the refresh already sees the selection as ended.
    ThumbnailSelection = false;
    ShowEditorAids();
    if (thumbnailAnimController) {
        Opening::Hide(*thumbnailAnimController->object, thumbnailAnimController.Get(), nullptr);
    }
    UpdateUI();
    if (reopenSettings) Dialogs::Get<LevelSettingsUIBase>().Open();
}

}
