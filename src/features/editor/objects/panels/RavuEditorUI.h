// Everything over the canvas of the object editor: modes and their options, the palette of templates, undo
// and the clipboard, and the panels for layers, brushes and properties. It shows the state of the screen,
// which calls UpdateUI after every change, and keeps nothing itself.
//
// It also takes patterns: pictures cut out of the level, with which terrain can be filled.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/features/editor/objects/RavuEditorUIBase.h"
#include "src/features/editor/objects/panels/BrushPanel.h"
#include "src/features/editor/objects/panels/LayerPanel.h"
#include "src/features/editor/objects/panels/ObjectPropertyPanel.h"
#include "src/features/editor/objects/panels/RavuPrefabItem.h"
#include "src/shared/level/objects/RavuPattern.h"

namespace Brastel {

// The options of a mode.
DESCRIBED_ENUM(RavuEditorToolPanel, CAMERA, SELECT, SELECT_LINK, SELECT_POS, CREATE, ERASE)

class RavuEditorUI final : public RavuEditorUIBase, public RavuPrefabChooser {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override;  // ends what is under way, else opens the menu
    // One change may ask for it several times, also from inside a control: all is shown anew once, before the
    // next frame is drawn.
    void UpdateUI() override { isStale = true; }
    void UpdateLayerPanel() override;
    void Choose(const RavuPrefabItemData& item) override;

    void OnClickMenu() { Back(); }
    void OnClickScripts();
    void OnClickLayers();
    void OnClickPlay();
    void OnClickUndo();
    void OnClickRedo();
    void OnClickCut();
    void OnClickCopy();
    void OnMultiTapCopy();
    void OnClickPaste();
    void OnClickDelete();
    void OnClickSavePicks();
    void OnClickCancelPicks();

    void OnChooseMode(int index);
    void OnChooseSelectMode(int index);
    void OnChooseLinkMode(int index);
    void OnChoosePlaceSize(int index);
    void OnChangeGridSnapping(bool on);
    void OnClickSelectAll();
    void OnClickClearSelection();
    void OnClickGroup();
    void OnClickUngroup();
    void OnClickPlayParticleSystem();
    void OnClickStopParticleSystem();
    void OnClickLinkClearSelection();
    void OnClickResetCamera();
    void OnClickClearTrajectory();

    // A new pattern, or one of the level's whose picture is to be replaced.
    void StartPatternSelection(std::shared_ptr<RavuPattern> newPattern);
    void UpdatePattern() override;
    void StopCaptures() override;
    void OnClickSavePattern();
    void OnClickCancelPattern() { StopPatternSelection(true); }
    void OnClickMoveCameraX(float multiplier);
    void OnClickMoveCameraY(float multiplier);
    void OnClickZoomCamera(float multiplier);
    void OnChangePatternSize(int) { UpdatePattern(); }

    void OnCreate() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(RavuEditorUI)
    void ShowModes();
    void ShowTemplates();
    void ShowSelection();
    std::string LocationText() const;
    void StopPatternSelection(bool reopenPicker);

    Ref<Object> toolsGo, countGo, editButtonsGo, pickButtonsGo, paletteGo, particleSystemGo, subprefabGo,
        snapGo, selectPosToggle, eraseToggle, brushToggle, selectToggle, prefabContainer, userPrefabContainer,
        subprefabContainer, scriptsButton, layersButton, playButton;
    Ref<Button> undoButton, redoButton, cutSelectionButton, copySelectionButton, pasteSelectionButton,
        deleteSelectionButton;
    Ref<Label> locationLabel, countLabel;
    Ref<PanelGroup> toolPanelGroup;
    Ref<ToggleGroup> modeGroup, selectModeGroup, linkModeGroup, placeSizeGroup, eraseSizeGroup;
    Ref<Toggle> snapToggle;
    Ref<ObjectPropertyPanel> objectPropertyPanel;
    Ref<BrushPanel> brushPanel;
    Ref<LayerPanel> layerPanel;
    Ref<AnimController> patternAnimController;
    Ref<Rectangle> patternMaskTransform;
    Ref<Image> patternImage;
    Ref<Dropdown> patternSizeDropdown;

    using TemplatePool = ItemPool<RavuPrefabItem, RavuPrefabItemData>;
    std::optional<TemplatePool> prefabPool, userPrefabPool, subprefabPool;

    bool isStale = true;
    std::shared_ptr<RavuPattern> pattern;  // that is being taken
    Picture patternPicture;
};
DESCRIBE_DERIVED(
    RavuEditorUI, RavuEditorUIBase, toolsGo, countGo, editButtonsGo, pickButtonsGo, paletteGo,
    particleSystemGo, subprefabGo, snapGo, selectPosToggle, eraseToggle, brushToggle, selectToggle,
    prefabContainer, userPrefabContainer, subprefabContainer, scriptsButton, layersButton, playButton,
    undoButton, redoButton, cutSelectionButton, copySelectionButton, pasteSelectionButton,
    deleteSelectionButton, locationLabel, countLabel, toolPanelGroup, modeGroup, selectModeGroup,
    linkModeGroup, placeSizeGroup, eraseSizeGroup, snapToggle, objectPropertyPanel, brushPanel, layerPanel,
    patternAnimController, patternMaskTransform, patternImage, patternSizeDropdown, OnClickMenu,
    OnClickScripts, OnClickLayers, OnClickPlay, OnClickUndo, OnClickRedo, OnClickCut, OnClickCopy,
    OnMultiTapCopy, OnClickPaste, OnClickDelete, OnClickSavePicks, OnClickCancelPicks, OnChooseMode,
    OnChooseSelectMode, OnChooseLinkMode, OnChoosePlaceSize, OnChangeGridSnapping, OnClickSelectAll,
    OnClickClearSelection, OnClickGroup, OnClickUngroup, OnClickPlayParticleSystem, OnClickStopParticleSystem,
    OnClickLinkClearSelection, OnClickResetCamera, OnClickClearTrajectory, OnClickSavePattern,
    OnClickCancelPattern, OnClickMoveCameraX, OnClickMoveCameraY, OnClickZoomCamera, OnChangePatternSize)

}
