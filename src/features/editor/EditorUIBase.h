// What lies over the canvas of an editor while it is open: tools, lists and panels. Both editors have one of
// their own; here is what their screens need of it, and the frame in which the player takes the level's
// thumbnail.
#pragma once

#include <optional>

#include "engine/base/Rect.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/popups/StepToast.h"

namespace Brastel {

class EditorUIBase : public BaseUI {
public:
    virtual void UpdateUI() = 0;  // after every change of what it shows

    // The level settings call it once they are closed, and are open again at its end.
    void StartThumbnailSelection();
    void OnClickSaveThumbnail();
    void OnClickCancelThumbnail() { StopThumbnailSelection(true); }
    // Also when the level or the editor is left meanwhile: nothing opens again then.
    virtual void StopCaptures();

    bool ThumbnailSelection = false;
    Ref<StepToast> stepToast;

protected:
    DESCRIBED_PRIVATELY(EditorUIBase)

    void StopThumbnailSelection(bool reopenSettings);
    // Nothing but the level is seen during a capture.
    void HideEditorAids();
    void ShowEditorAids();

    Ref<AnimController> thumbnailAnimController;
    Ref<Object> thumbnailMaskTransform;

private:
    bool restoreTrajectory = false;
};
DESCRIBE_DERIVED(
    EditorUIBase, BaseUI, stepToast, thumbnailAnimController, thumbnailMaskTransform, OnClickSaveThumbnail,
    OnClickCancelThumbnail)

}
