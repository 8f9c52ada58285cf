// All that lies over the canvas of the tile editor: modes and their tools, the tiles to place, the properties
// of what is selected, and what undoes and copies.
//
// It keeps nothing: it shows the state of the screen, which calls UpdateUI after every change.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/EditorUIBase.h"
#include "src/features/editor/tiles/EditorTileItem.h"
#include "src/features/editor/tiles/TilePropertyPanel.h"

namespace Brastel {

class EditorScreen;

// The tools of a mode, in the order of the panels in `toolPanelGroup`.
enum class EditorToolPanel { CAMERA, SELECT, SELECT_LINK, SELECT_POS, PLACE, ERASE };

class EditorUI final : public EditorUIBase {
public:
    static constexpr std::string_view VIEW = "views/editor";

    void OnCreate() override;
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override;  // opens the menu
    void UpdateUI() override;

    void OnClickMenu() { Back(); }
    void OnClickScripts();
    void OnClickPlay();
    void OnClickUndo();
    void OnClickRedo();
    void OnClickCut();
    void OnClickCopy();
    void OnClickPaste();
    void OnClickDelete();

    void OnChooseMode(int index);  // view, select, position, erase
    void OnClickResetCamera();
    void OnClickClearTrajectory();
    void OnChooseSelectMode(int index);  // replace, add
    void OnClickSelectAll();
    void OnClickClearSelection();
    void OnChooseLinkMode(int index);
    void OnClickSavePicks();
    void OnClickCancelPicks();
    void OnChoosePlaceSize(int index);  // 1, 3, 5
    void OnChooseDecorationLayer(int index);
    void OnChooseHorizontalAlignment(int index);  // centre, left, right
    void OnChooseVerticalAlignment(int index);    // middle, top, bottom
    void OnChangeLayers();

    Ref<Object> viewportCenterTransform;  // in the middle of what the panels leave free

private:
    DESCRIBED_PRIVATELY(EditorUI)

    // The editor, ready for something else than the press that is under way.
    static EditorScreen& Command();
    void UpdateTools(const EditorScreen& editor);
    void UpdateTiles(const EditorScreen& editor);
    void UpdateSelection(const EditorScreen& editor);

    Ref<Object> toolsGo;  // all but the frame of the thumbnail
    Ref<PanelGroup> toolPanelGroup;
    Ref<TilePropertyPanel> tilePropertyPanel;
    Ref<Button> undoButton, redoButton, cutSelectionButton, copySelectionButton, pasteSelectionButton,
        deleteSelectionButton;
    Ref<ToggleGroup> modeGroup, selectModeGroup, linkModeGroup, placeSizeGroup, eraseSizeGroup,
        decorationLayerGroup, horizontalAlignmentGroup, verticalAlignmentGroup;
    Ref<Object> selectToggle, selectPosToggle, eraseToggle, pickButtonsGo, editButtonsGo, paletteGo,
        alignmentGo, scriptsButton, playButton;
    // Those that are off stay visible, but nothing touches them.
    Ref<Object> layersGo;
    Ref<Toggle> underDecorationLayerToggle, backgroundDecorationLayerToggle, terrainLayerToggle,
        floatingZoneLayerToggle, objectLayerToggle, foregroundDecorationLayerToggle;
    Ref<Object> infoGo;
    Ref<Label> countLabel, centerLabel;

    Ref<Object> tileContainer, subtileContainer, subtileGo;
    std::optional<ItemPool<EditorTileItem, const Tile*>> tilePool, subtilePool;
};
DESCRIBE_DERIVED(
    EditorUI, EditorUIBase, viewportCenterTransform, toolsGo, toolPanelGroup, tilePropertyPanel, undoButton,
    redoButton, cutSelectionButton, copySelectionButton, pasteSelectionButton, deleteSelectionButton,
    modeGroup, selectModeGroup, linkModeGroup, placeSizeGroup, eraseSizeGroup, decorationLayerGroup,
    horizontalAlignmentGroup, verticalAlignmentGroup, selectToggle, selectPosToggle, eraseToggle,
    pickButtonsGo, editButtonsGo, paletteGo, alignmentGo, scriptsButton, playButton, layersGo,
    underDecorationLayerToggle, backgroundDecorationLayerToggle, terrainLayerToggle, floatingZoneLayerToggle,
    objectLayerToggle, foregroundDecorationLayerToggle, infoGo, countLabel, centerLabel, tileContainer,
    subtileContainer, subtileGo, OnClickMenu, OnClickScripts, OnClickPlay, OnClickUndo, OnClickRedo,
    OnClickCut, OnClickCopy, OnClickPaste, OnClickDelete, OnChooseMode, OnClickResetCamera,
    OnClickClearTrajectory, OnChooseSelectMode, OnClickSelectAll, OnClickClearSelection, OnChooseLinkMode,
    OnClickSavePicks, OnClickCancelPicks, OnChoosePlaceSize, OnChooseDecorationLayer,
    OnChooseHorizontalAlignment, OnChooseVerticalAlignment, OnChangeLayers)

}
