/*
 * Shows the tools, the palette and the selection of the tile editor, and passes the player's
 * clicks on to the open EditorScreen. The handlers write modes, sizes and layers into the screen
 * and its parts, and UpdateUI reads them back into buttons, toggles and panels. It sets the
 * toggles without notifying, so that a refresh doesn't come back as a choice of the player. The
 * handlers here reach the screen through Command, which ends a running press before anything else
 * is done.
 */
#include "src/features/editor/tiles/EditorUI.h"

#include "src/client/session/social/ShellButtons.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/scripts/GameScriptListUI.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

REGISTER_COMPONENT(EditorUI)

namespace {

// By the index of the size buttons. UpdateTools goes the other way by halving: 1, 3 and 5 give 0,
// 1 and 2.
constexpr int32_t PLACE_SIZES[] = {1, 3, 5};

// Null for modes without tools, and while one lasts only for a press.
std::optional<EditorToolPanel> FindTools(const EditorScreen& editor) {
    switch (editor.Mode) {
        case EditorMode::CAMERA_PAN:
        case EditorMode::CAMERA_ZOOM:
            if (editor.ResetPrevModeOnTouchUp) return {};
            return EditorToolPanel::CAMERA;
        case EditorMode::SELECT:
        case EditorMode::MOVE_TILE:
            return EditorToolPanel::SELECT;
        case EditorMode::SELECT_LINK:
            return EditorToolPanel::SELECT_LINK;
        case EditorMode::SELECT_POS:
            return EditorToolPanel::SELECT_POS;
        case EditorMode::PLACE_TILE: {
            const Tile* tile = editor.placing->ActiveTile;
            // A tile without any of these options would open an empty panel.
            const bool hasOptions =
                tile && (tile->usePlaceSize || tile->usePlaceAlign || !tile->decorationTile.empty());
            if (!hasOptions) return {};
            return EditorToolPanel::PLACE;
        }
        case EditorMode::ERASE:
            if (editor.ResetPrevModeOnTouchUp) return {};
            return EditorToolPanel::ERASE;
        default:
            return {};
    }
}

}

// Gives the screen to a handler once the press in progress is completed. A stroke is recorded by
// that, so an undo clicked during it takes back the stroke itself. Throws while the editor isn't
// open.
EditorScreen& EditorUI::Command() {
    EditorScreen& editor = EditorScreen::Current();
    editor.EndGestures();
    return editor;
}

void EditorUI::OnCreate() {
    // The pools must exist before Open fills the first of them.
    tilePool.emplace(*tileContainer);
    subtilePool.emplace(*subtileContainer);
}

void EditorUI::Open() {
    BaseUI::Open();
    ShellButtons::OfferGroup("editor", &ShellButtons::editorGroupButton);
    std::vector<const Tile*> tiles;
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
        // Variants are left out, as UpdateTiles offers them in a row of their own once their
        // family is chosen.
        if (!tile->editorOnly && !tile->deprecated && !tile->subtile) tiles.push_back(tile.get());
    }
    tilePool->Set(tiles);
    UpdateUI();
}

void EditorUI::Close(std::function<void()> callback) {
    StopCaptures();
    toolPanelGroup->CloseAll();
    tilePropertyPanel->Close();
    BaseUI::Close(std::move(callback));
    ShellButtons::WithdrawGroup("editor", &ShellButtons::editorGroupButton);
}

void EditorUI::Back() {
    if (!IsOpen() || UIUtils::IsInputFieldFocused()) return;  // the key ends the text
    // Leaves the innermost thing first: framing the thumbnail, then picking, and the menu opens
    // only when neither is going on.
    if (ThumbnailSelection) return OnClickCancelThumbnail();
    if (Command().picking->IsOn()) return OnClickCancelPicks();
    Dialogs::Get<EditorMenuUIBase>().Open(false);
}

// --- What it shows ----------------------------------------------------------------------------------------

void EditorUI::UpdateUI() {
    const EditorScreen& editor = EditorScreen::Current();
    if (!IsOpen() || !editor.LevelData) return;  // the screen opens it before its level
    toolsGo->SetActive(!ThumbnailSelection);
    // Nothing below is refreshed while the thumbnail is framed, so the tools need another update
    // when that ends.
    if (ThumbnailSelection) return;
    const bool isPicking = editor.picking->IsOn();
    undoButton->SetInteractable(!isPicking && editor.CanUndo());
    redoButton->SetInteractable(!isPicking && editor.CanRedo());
    UpdateTools(editor);
    UpdateTiles(editor);
    UpdateSelection(editor);
}

void EditorUI::UpdateTools(const EditorScreen& editor) {
    const std::optional<EditorToolPanel> tools = FindTools(editor);
    if (tools) {
        toolPanelGroup->OpenPanel(int(*tools));
    } else {
        toolPanelGroup->CloseAll();
    }
    const bool picksLink = editor.picking->SelectLink, picksPos = editor.picking->SelectPos;
    // Picking a link still uses the select button, so only picking a position replaces it.
    selectToggle->SetActive(!picksPos);
    selectPosToggle->SetActive(picksPos);
    eraseToggle->SetActive(!picksLink && !picksPos);
    editButtonsGo->SetActive(!picksLink && !picksPos);
    const bool isPasting = editor.Mode == EditorMode::PASTE_TILE,
               isSelected = !editor.selection->Cells.IsEmpty();
    cutSelectionButton->SetInteractable(isSelected);
    copySelectionButton->SetInteractable(isSelected);
    pasteSelectionButton->SetInteractable(editor.clipboard->HasCopy());
    pasteSelectionButton->Get<StyledBox>()->SetStyle(isPasting ? "tool on" : "tool");
    deleteSelectionButton->SetInteractable(isSelected || isPasting);  // it ends pasting, too
    paletteGo->SetActive(!picksLink && !picksPos);
    pickButtonsGo->SetActive(picksLink || picksPos);
    scriptsButton->SetActive(!picksLink && !picksPos);
    playButton->SetActive(!picksLink && !picksPos);

    // By the place of its button.
    static constexpr int NONE = -1, VIEW_TOOL = 0, SELECT_TOOL = 1, POSITION_TOOL = 2, ERASE_TOOL = 3;
    // Indexed by EditorMode and in its order, so a new mode needs an entry at the same place.
    // MOVE_TILE, at index 7, gives SELECT_TOOL: the select button stays lit while tiles are
    // dragged. NONE leaves no button chosen.
    static constexpr int TOOLS[] = {VIEW_TOOL,  VIEW_TOOL, SELECT_TOOL, SELECT_TOOL, POSITION_TOOL,
                                    ERASE_TOOL, NONE,      SELECT_TOOL, NONE};
    modeGroup->ChooseWithoutNotify(TOOLS[int(editor.Mode)]);

    // False and true become the indices 0 and 1, which OnChooseSelectMode turns back.
    selectModeGroup->ChooseWithoutNotify(editor.selection->SelectAdditive);
    linkModeGroup->ChooseWithoutNotify(editor.picking->SelectLinkAdditive);
    // Placing and erasing share one size, so both groups show the same index.
    const int size = editor.placing->PlaceSize / 2;
    placeSizeGroup->ChooseWithoutNotify(size);
    eraseSizeGroup->ChooseWithoutNotify(size);
    decorationLayerGroup->ChooseWithoutNotify(int(editor.placing->DecorationLayer));
    // An alignment counts through a grid of three columns, row by row: 5 is column 2 in row 1. The
    // two handlers for alignment rely on the same layout.
    horizontalAlignmentGroup->ChooseWithoutNotify(int(editor.placing->TileAlignment) % 3);
    verticalAlignmentGroup->ChooseWithoutNotify(int(editor.placing->TileAlignment) / 3);

    // An empty `tools` equals neither, so the layers also stay hidden while the right button
    // erases for the length of a press.
    layersGo->SetActive(tools == EditorToolPanel::SELECT || tools == EditorToolPanel::ERASE);
    underDecorationLayerToggle->SetOnWithoutNotify(editor.UnderDecorationLayerActive);
    backgroundDecorationLayerToggle->SetOnWithoutNotify(editor.BackgroundDecorationLayerActive);
    terrainLayerToggle->SetOnWithoutNotify(editor.TerrainLayerActive);
    floatingZoneLayerToggle->SetOnWithoutNotify(editor.FloatingZoneLayerActive);
    objectLayerToggle->SetOnWithoutNotify(editor.ObjectLayerActive);
    foregroundDecorationLayerToggle->SetOnWithoutNotify(editor.ForegroundDecorationLayerActive);
}

void EditorUI::UpdateTiles(const EditorScreen& editor) {
    const Tile* active = editor.Mode == EditorMode::PLACE_TILE ? editor.placing->ActiveTile : nullptr;
    // The palette lists families, so a chosen variant marks its family there. Without an active
    // tile this is null, which matches no entry and clears the marks.
    const Tile* family = active ? active->parentTile : nullptr;
    for (const Ref<EditorTileItem>& item : tilePool->GetActiveItems())
        item->SetSelected(item->GetTile() == family);

    std::vector<const Tile*> variants;
    if (family && !family->subtiles.empty()) {
        // The family itself comes first, as it can be placed like its variants: with two subtiles
        // the row has three entries.
        variants.push_back(family);
        for (const auto& variant : family->subtiles) variants.push_back(variant.get());
    }
    subtileGo->SetActive(!variants.empty());
    // Before the marks are set, since it decides which tile each item shows.
    subtilePool->Set(variants);
    for (const Ref<EditorTileItem>& item : subtilePool->GetActiveItems()) {
        item->SetSelected(item->GetTile() == active);
    }
    // The panel with these options is closed then, so they can stay as they are.
    if (!active) return;
    placeSizeGroup->object->SetActive(active->usePlaceSize);
    decorationLayerGroup->object->SetActive(!active->decorationTile.empty());
    alignmentGo->SetActive(active->usePlaceAlign);
}

void EditorUI::UpdateSelection(const EditorScreen& editor) {
    const CellSet& cells = editor.selection->Cells;
    infoGo->SetActive(!cells.IsEmpty());
    if (!cells.IsEmpty()) {
        const Vector2Int center = TileSelection::GetSelectionCenter(cells);
        countLabel->SetText(std::to_string(cells.Count()));
        centerLabel->SetText(std::to_string(center.x) + ", " + std::to_string(center.y));
    }
    SelectedTileProperties::Common common = editor.properties->GetSelectionCommonProperties();
    // Also closed while picking, when the selected objects can't be edited.
    if (common.tiles.empty() || editor.picking->IsOn()) {
        return tilePropertyPanel->Close();
    }
    const CellBox box = TileSelection::GetSelectionBox(cells);
    // The far corner is that of the next cell, because `max` is itself part of the box: cells 2 to
    // 4 reach up to the corner of cell 5.
    editor.canvas->Uncover(
        *tilePropertyPanel, editor.properties->GetSelectedIds(), EditorCanvas::GetCellCorner(box.min),
        EditorCanvas::GetCellCorner({box.max.x + 1, box.max.y + 1}));
    // An open panel is updated in place and not opened anew. Only one of the two calls runs, so
    // `common` is moved just once.
    if (tilePropertyPanel->IsOpen()) return tilePropertyPanel->UpdateProperties(std::move(common));
    tilePropertyPanel->Open(std::move(common));
}

// --- What the player does ---------------------------------------------------------------------------------

void EditorUI::OnClickScripts() {
    // Called only to end a running press before the list covers the level.
    Command();
    Dialogs::Get<GameScriptListUI>().Open();
}
void EditorUI::OnClickPlay() { Command().PlayLevel(); }
void EditorUI::OnClickUndo() { Command().Undo(); }
void EditorUI::OnClickRedo() { Command().Redo(); }
void EditorUI::OnClickCut() { Command().clipboard->Cut(); }
void EditorUI::OnClickCopy() { Command().clipboard->Copy(); }
void EditorUI::OnClickPaste() { Command().clipboard->Paste(); }
void EditorUI::OnClickDelete() { Command().selection->DeleteSelection(); }

void EditorUI::OnChooseMode(int index) {
    // In the order of the buttons, which the tool constants in UpdateTools follow too.
    static constexpr EditorMode MODES[] = {
        EditorMode::CAMERA_PAN, EditorMode::SELECT, EditorMode::SELECT_POS, EditorMode::ERASE};
    EditorScreen& editor = Command();
    const EditorMode mode = MODES[index];
    // While a link is picked, the select button leads to SELECT_LINK, so that taps change the
    // link's targets and not the editor's selection.
    const bool picksLink = mode == EditorMode::SELECT && editor.picking->SelectLink;
    editor.ChangeMode(picksLink ? EditorMode::SELECT_LINK : mode, false);
}

void EditorUI::OnClickResetCamera() { Command().ResetZoom(); }
void EditorUI::OnClickClearTrajectory() { Command().ClearTrajectory(); }
void EditorUI::OnClickSelectAll() { Command().selection->SelectAll(); }
void EditorUI::OnClickClearSelection() { Command().selection->ClearSelection(); }

void EditorUI::OnChooseSelectMode(int index) { Command().selection->SelectAdditive = index == 1; }
void EditorUI::OnChooseLinkMode(int index) { Command().picking->SelectLinkAdditive = index == 1; }

void EditorUI::OnClickSavePicks() {
    TilePicking& picking = *Command().picking;
    // Picking a link and picking a position share the save button, so the running one decides what
    // is saved.
    picking.SelectLink ? picking.SaveLinkSelection() : picking.SavePosSelection();
}
void EditorUI::OnClickCancelPicks() { Command().picking->Cancel(); }

void EditorUI::OnChoosePlaceSize(int index) { Command().placing->PlaceSize = PLACE_SIZES[index]; }
void EditorUI::OnChooseDecorationLayer(int index) {
    Command().placing->DecorationLayer = DecorationLayer(index);
}
void EditorUI::OnChooseHorizontalAlignment(int index) {
    TileAlignment& alignment = Command().placing->TileAlignment;
    // Keeps the row and replaces the column: from 5, index 0 gives 5 / 3 * 3 + 0 = 3.
    alignment = TileAlignment(int(alignment) / 3 * 3 + index);
}
void EditorUI::OnChooseVerticalAlignment(int index) {
    TileAlignment& alignment = Command().placing->TileAlignment;
    // Keeps the column and replaces the row: from 5, index 2 gives 2 * 3 + 5 % 3 = 8.
    alignment = TileAlignment(index * 3 + int(alignment) % 3);
}

void EditorUI::OnChangeLayers() {
    EditorScreen& editor = Command();
    // The handler isn't told which toggle changed, so it reads all six.
    editor.UnderDecorationLayerActive = underDecorationLayerToggle->IsOn();
    editor.BackgroundDecorationLayerActive = backgroundDecorationLayerToggle->IsOn();
    editor.TerrainLayerActive = terrainLayerToggle->IsOn();
    editor.FloatingZoneLayerActive = floatingZoneLayerToggle->IsOn();
    editor.ObjectLayerActive = objectLayerToggle->IsOn();
    editor.ForegroundDecorationLayerActive = foregroundDecorationLayerToggle->IsOn();
}

}
