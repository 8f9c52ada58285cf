/*
 * Shows the state of the object editor on its buttons, palettes and panels, and passes taps back
 * to the parts of the editor. A change only marks the display as stale; LateUpdate later reads the
 * editor anew and runs ShowModes, ShowTemplates and ShowSelection, so a handler such as
 * OnClickUndo touches no widget. The last part takes patterns: StartPatternSelection sets the
 * pattern and the flag PatternSelection, UpdatePattern captures the view in the frame, and both
 * saving and cancelling end in StopPatternSelection, which clears them.
 */
#include "src/features/editor/objects/panels/RavuEditorUI.h"

#include <algorithm>

#include "engine/widgets/FadeGroup.h"
#include "src/client/animation/AnimController.h"
#include "src/client/session/social/ShellButtons.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/ViewCapture.h"
#include "src/features/editor/objects/EditorVisuals.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/features/editor/objects/panels/RavuPatternPickerUI.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RavuEditorUI)

using enum RavuEditorMode;

namespace {

constexpr float CAMERA_MOVE_SPEED = 0.02f, CAMERA_ZOOM_SPEED = 0.005f;
// The place in this list is also the index in the toggle groups for placing and erasing: index 1
// sets size 3, and size 3 marks index 1.
constexpr std::array PLACE_SIZES{1, 3, 5};

// What the buttons of the modes switch to, from the top.
enum ModeButton { VIEW_BUTTON, SELECT_BUTTON, POSITION_BUTTON, BRUSH_BUTTON, ERASE_BUTTON, NO_BUTTON = -1 };
// Must keep the order of ModeButton, because OnChooseMode looks up the index of the button
// directly: 2, POSITION_BUTTON, gives SELECT_POS.
constexpr std::array BUTTON_MODES{CAMERA_PAN, SELECT, SELECT_POS, BRUSH, ERASE};

// How the interface shows a mode.
struct ModeLook {
    RavuEditorMode mode;
    ModeButton button;
    // Without a value the tool panels are all closed, as for BRUSH, whose options are in
    // brushPanel.
    std::optional<RavuEditorToolPanel> panel;
    bool isBrief = false;  // without its options while it lasts for one touch only
};
// A mode the editor can be in needs a row here, since ShowModes uses the result of its search
// without a test. Several modes may share a button, as MOVE and SELECT do.
constexpr ModeLook MODES[] = {
    {CAMERA_PAN, VIEW_BUTTON, RavuEditorToolPanel::CAMERA, true},
    {CAMERA_ZOOM, VIEW_BUTTON, RavuEditorToolPanel::CAMERA, true},
    {SELECT, SELECT_BUTTON, RavuEditorToolPanel::SELECT},
    {SELECT_LINK, SELECT_BUTTON, RavuEditorToolPanel::SELECT_LINK},
    {SELECT_POS, POSITION_BUTTON, RavuEditorToolPanel::SELECT_POS},
    {ERASE, ERASE_BUTTON, RavuEditorToolPanel::ERASE, true},
    {CREATE, NO_BUTTON, RavuEditorToolPanel::CREATE},
    {BRUSH, BRUSH_BUTTON, std::nullopt},
    {MOVE, SELECT_BUTTON, RavuEditorToolPanel::SELECT},
};

}

// Must run before the first LateUpdate with a level, which uses the three pools. The sizes are
// offered in the order of PATTERN_SIZES, so that UpdatePattern can turn the index back into a
// size.
void RavuEditorUI::OnCreate() {
    prefabPool.emplace(*prefabContainer);
    userPrefabPool.emplace(*userPrefabContainer);
    subprefabPool.emplace(*subprefabContainer);
    std::vector<Dropdown::Option> sizes;
    for (int size : Constants::PATTERN_SIZES) sizes.push_back({std::to_string(size)});
    patternSizeDropdown->SetOptions(std::move(sizes));
    // Starts with the second size, so PATTERN_SIZES needs at least two entries.
    patternSizeDropdown->SetIndexWithoutNotify(1);
}

void RavuEditorUI::Open() {
    RavuEditorUIBase::Open();
    ShellButtons::OfferGroup("editor", &ShellButtons::editorGroupButton);
    // Only leaves a mark, which stays until LateUpdate finds a level, however many frames that
    // takes.
    UpdateUI();
}

void RavuEditorUI::Close(std::function<void()> callback) {
    // Ending a pattern marks the display as stale again. Nothing is drawn while this is closed, so
    // the mark waits for the next opening.
    StopCaptures();
    RavuEditorUIBase::Close(std::move(callback));
    ShellButtons::WithdrawGroup("editor", &ShellButtons::editorGroupButton);
    toolPanelGroup->CloseAll();
    // The list type is written out because the three pointers have different types, from which
    // none could be deduced.
    for (Panel* panel :
         std::initializer_list<Panel*>{objectPropertyPanel.Get(), brushPanel.Get(), layerPanel.Get()}) {
        panel->Close();
    }
}

// Each call ends one thing at most, in this order: thumbnail, pattern, picking. Only when none of
// them is under way does it open the menu.
void RavuEditorUI::Back() {
    if (!IsOpen() || UIUtils::IsInputFieldFocused()) return;  // the key ends the text
    if (ThumbnailSelection) return OnClickCancelThumbnail();
    if (PatternSelection) return OnClickCancelPattern();
    if (ObjectEditor().picking->IsOn()) return OnClickCancelPicks();
    layerPanel->Close();
    Dialogs::Get<EditorMenuUIBase>().Open(false);
}

// --- What is shown ----------------------------------------------------------------------------------------

void RavuEditorUI::LateUpdate() {
    if (!IsOpen() || !ObjectEditor().LevelData) return;  // the screen opens it before its level
    // What was tapped may be tapped again where the panel has opened over it.
    objectPropertyPanel->Get<FadeGroup>()->blocksTouches = !ObjectEditor().MayTapAgain();
    // The touch blocking above is set in each frame, before this test, because it can change
    // without a call of UpdateUI.
    if (!isStale) return;
    // Cleared before anything is shown, so that an UpdateUI called by one of the steps below
    // counts for the next frame and is not lost.
    isStale = false;
    const RavuEditorScreen& editor = ObjectEditor();
    const bool mayEdit = !editor.picking->IsOn();
    undoButton->SetInteractable(mayEdit && editor.CanUndo());
    redoButton->SetInteractable(mayEdit && editor.CanRedo());
    locationLabel->SetText(LocationText());
    toolsGo->SetActive(!ThumbnailSelection && !PatternSelection);
    ShowModes();
    ShowTemplates();
    ShowSelection();
    UpdateLayerPanel();
}

void RavuEditorUI::UpdateLayerPanel() {
    if (layerPanel->IsOpen()) layerPanel->UpdateUI();
}

// The layer, and the groups that are entered in it.
std::string RavuEditorUI::LocationText() const {
    // Builds the path from the inside out. For object 7 in group 3 on layer "Ground" it gives
    // "Ground > 3 > 7", with the localized group text in place of each number.
    const RavuEditorScreen& editor = ObjectEditor();
    const LevelData& level = *editor.LevelData;
    // Picking links keeps an active object of its own, apart from that of the selection.
    auto object = level.GetRavuObject(
        editor.picking->SelectLink ? editor.picking->SelectLinkActiveObjectId
                                   : editor.selection->ActiveObjectId);
    if (!object) {
        const auto layer = level.GetActiveRavuLayer();
        return layer ? EscapeTags(layer->GetName()) : "";
    }
    std::string path;
    // Read before the loop, which moves `object` up to its parents until none is found. It is the
    // layer of the object, which need not be the active one.
    const auto layer = level.GetRavuLayer(object->layerId);
    // In a level from a stranger a group may lie in itself.
    for (int depth = 0; object && depth < 100; ++depth) {
        path = " > " + Localization::Get("object_group_x", object->id) + path;
        object = level.GetRavuObject(object->parentId);
    }
    return (layer ? EscapeTags(layer->GetName()) : "") + path;
}

void RavuEditorUI::ShowModes() {
    const RavuEditorScreen& editor = ObjectEditor();
    // The controls below are set without notifying. Otherwise showing a state would come back
    // through handlers such as OnChooseMode and change the editor.
    const ModeLook& look = *std::ranges::find(MODES, editor.Mode, &ModeLook::mode);
    modeGroup->ChooseWithoutNotify(look.button);
    const auto& active = editor.creation->ActivePrefab;
    // The options for creating offer something only if the active prefab uses the place size. With
    // no active prefab they stay closed too.
    const bool isEmpty = editor.Mode == CREATE && !(active && active->usePlaceSize);
    // A camera mode that lasts for one touch leaves the options closed, so they don't flash up;
    // the same mode chosen by its button opens them.
    if (look.panel && !isEmpty && !(look.isBrief && editor.ResetPrevModeOnTouchUp)) {
        // The value of the enumerator is the index of the panel, so RavuEditorToolPanel must keep
        // the order of the panels in the group.
        toolPanelGroup->OpenPanel(int(*look.panel));
    } else {
        toolPanelGroup->CloseAll();
    }
    // False and true become index 0 and 1, which OnChooseSelectMode and OnChooseLinkMode turn back
    // with `index == 1`.
    selectModeGroup->ChooseWithoutNotify(editor.selection->SelectAdditive);
    linkModeGroup->ChooseWithoutNotify(editor.picking->SelectLinkAdditive);
    // Size 5 gives 2. A size that is not in the list gives 3, one past the last button.
    const int size = int(std::ranges::find(PLACE_SIZES, editor.PlaceSize) - PLACE_SIZES.begin());
    placeSizeGroup->ChooseWithoutNotify(size);
    eraseSizeGroup->ChooseWithoutNotify(size);
    // Asks which panel belongs to the mode, not whether it is open: CREATE shows snapping even
    // when its options are empty, while BRUSH, which has no panel, hides it.
    snapGo->SetActive(
        look.panel && look.panel != RavuEditorToolPanel::CAMERA &&
        look.panel != RavuEditorToolPanel::SELECT_LINK);
    snapToggle->SetOnWithoutNotify(editor.GridSnapping);

    const bool isPicking = editor.picking->IsOn();
    for (const Ref<Object>& button : {scriptsButton, layersButton, playButton}) button->SetActive(!isPicking);
    if (isPicking) layerPanel->Close();
    // Just one of these two is visible: the position toggle takes the place of the select toggle
    // while a position is picked.
    selectToggle->SetActive(!editor.picking->SelectPos);
    selectPosToggle->SetActive(editor.picking->SelectPos);
    brushToggle->SetActive(!isPicking);
    eraseToggle->SetActive(!isPicking);
    editButtonsGo->SetActive(!isPicking);
    paletteGo->SetActive(!isPicking);
    pickButtonsGo->SetActive(isPicking);

    if (editor.Mode != BRUSH) {
        brushPanel->Close();
    } else if (brushPanel->IsOpen()) {
        brushPanel->UpdateUI();
    } else {
        brushPanel->Open();
    }
}

void RavuEditorUI::ShowTemplates() {
    const RavuEditorScreen& editor = ObjectEditor();
    const bool isCreating = editor.Mode == CREATE;
    const auto& active = editor.creation->ActivePrefab;

    // A family stays marked whichever of its variants is chosen.
    std::vector<RavuPrefabItemData> families;
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        // Variants are left out here and appear in the third list, once their family is chosen.
        if (prefab->hidden || prefab->subprefab) continue;
        // A family that is active itself is marked only if its parentPrefab points to itself. The
        // parent is used without a null test further down, so an active prefab must have one.
        const bool isMarked = isCreating && active && active->parentPrefab == prefab.get();
        families.push_back({.prefab = prefab, .selected = isMarked});
    }
    prefabPool->Set(families);

    std::vector<RavuPrefabItemData> own = OwnTemplates();
    for (RavuPrefabItemData& item : own) {
        item.selected = isCreating && item.userPrefab == editor.creation->ActiveUserPrefab;
    }
    userPrefabPool->Set(own);

    std::vector<RavuPrefabItemData> variants;
    // A family without variants leaves nothing to choose, so the list stays empty and its row is
    // hidden.
    if (isCreating && active && !active->parentPrefab->subprefabs.empty()) {
        const auto add = [&](std::shared_ptr<const RavuPrefab> prefab) {
            variants.push_back({.prefab = prefab, .subprefab = true, .selected = prefab == active});
        };
        // The items need a shared pointer, so the family is fetched from the catalogue by its id.
        // It comes first: two subprefabs make three entries.
        add(GetLevelCatalogue().ravuPrefabs.At(active->parentPrefab->id));
        for (const auto& prefab : active->parentPrefab->subprefabs) add(prefab);
    }
    subprefabGo->SetActive(!variants.empty());
    subprefabPool->Set(variants);
}

void RavuEditorUI::ShowSelection() {
    const RavuEditorScreen& editor = ObjectEditor();
    const bool isAny = !editor.selection->Selection.IsEmpty();
    for (const Ref<Button>& button : {cutSelectionButton, copySelectionButton, deleteSelectionButton})
        button->SetInteractable(isAny);
    // Depends on the clipboard and not on the selection: pasting works with nothing selected.
    pasteSelectionButton->SetInteractable(bool(editor.clipboard->Clipboard));
    countGo->SetActive(isAny);
    countLabel->SetText(std::to_string(editor.selection->Selection.Count()));
    particleSystemGo->SetActive(
        isAny && editor.selection->SelectionContainsRecursive(RavuPrefabType::PARTICLE_SYSTEM));
    // The panel of the brush stands in the same place, and nothing can be changed while something is picked.
    const auto [properties, objects] = editor.properties->GetSelectionCommonProperties();
    if (objects.empty() || editor.Mode == BRUSH || editor.picking->IsOn()) {
        return objectPropertyPanel->Close();
    }
    const OrderedSet<int32_t>& ids = editor.selection->Selection;
    const Bounds frame = editor.selectionFrame->WorldBounds();
    editor.canvas->Uncover(*objectPropertyPanel, {ids.begin(), ids.end()}, frame.min.XY(), frame.max.XY());
    // An open panel is updated in place; only a closed one is opened.
    if (objectPropertyPanel->IsOpen()) return objectPropertyPanel->UpdateProperties(properties, objects);
    objectPropertyPanel->Open(properties, objects);
}

// --- Buttons ----------------------------------------------------------------------------------------------

void RavuEditorUI::Choose(const RavuPrefabItemData& item) {
    // An item with a prefab goes by that, and any other by its user template. The flag tells a
    // family tapped among its variants from the same family tapped in the palette.
    if (item.prefab) return ObjectEditor().creation->SelectPrefab(item.prefab, item.subprefab);
    ObjectEditor().creation->SelectUserPrefab(item.userPrefab);
}

void RavuEditorUI::OnClickScripts() { Dialogs::Get<RavuScriptEditorUIBase>().Open(); }
void RavuEditorUI::OnClickLayers() {
    if (layerPanel->IsOpen()) return layerPanel->Close();
    layerPanel->Open();
}
void RavuEditorUI::OnClickPlay() { ObjectEditor().PlayLevel(); }
void RavuEditorUI::OnClickUndo() { ObjectEditor().Undo(); }
void RavuEditorUI::OnClickRedo() { ObjectEditor().Redo(); }
void RavuEditorUI::OnClickCut() { ObjectEditor().clipboard->Cut(); }
void RavuEditorUI::OnClickCopy() { ObjectEditor().clipboard->Copy(); }
void RavuEditorUI::OnMultiTapCopy() { ObjectEditor().clipboard->Duplicate(); }
void RavuEditorUI::OnClickPaste() { ObjectEditor().clipboard->Paste(); }
void RavuEditorUI::OnClickDelete() { ObjectEditor().groups->DeleteSelection(); }

void RavuEditorUI::OnClickSavePicks() {
    ObjectPicking& picking = *ObjectEditor().picking;
    // Whatever is not a link pick is saved as a position pick.
    if (picking.SelectLink) return picking.SaveLinkSelection();
    picking.SavePosSelection();
}
void RavuEditorUI::OnClickCancelPicks() { ObjectEditor().picking->Cancel(); }

void RavuEditorUI::OnChooseMode(int index) {
    RavuEditorMode mode = BUTTON_MODES.at(size_t(index));
    // The two modes share a button, so during a link pick it must lead back to choosing links and
    // not to the ordinary selection.
    if (mode == SELECT && ObjectEditor().picking->SelectLink) mode = SELECT_LINK;
    ObjectEditor().ChangeMode(mode, false);
}
void RavuEditorUI::OnChooseSelectMode(int index) { ObjectEditor().selection->SelectAdditive = index == 1; }
void RavuEditorUI::OnChooseLinkMode(int index) { ObjectEditor().picking->SelectLinkAdditive = index == 1; }
void RavuEditorUI::OnChoosePlaceSize(int index) { ObjectEditor().PlaceSize = PLACE_SIZES.at(size_t(index)); }
void RavuEditorUI::OnChangeGridSnapping(bool on) { ObjectEditor().GridSnapping = on; }
void RavuEditorUI::OnClickSelectAll() { ObjectEditor().selection->SelectAll(); }
void RavuEditorUI::OnClickClearSelection() { ObjectEditor().selection->ClearSelection(); }
void RavuEditorUI::OnClickGroup() { ObjectEditor().groups->GroupSelection(); }
void RavuEditorUI::OnClickUngroup() { ObjectEditor().groups->UngroupSelection(); }
void RavuEditorUI::OnClickPlayParticleSystem() { ObjectEditor().visuals->PlayParticleSystem(); }
void RavuEditorUI::OnClickStopParticleSystem() { ObjectEditor().visuals->StopParticleSystem(); }
void RavuEditorUI::OnClickLinkClearSelection() { ObjectEditor().picking->ClearLinkSelection(); }
void RavuEditorUI::OnClickResetCamera() { ObjectEditor().ResetZoom(); }
void RavuEditorUI::OnClickClearTrajectory() { ObjectEditor().ClearTrajectory(); }

// --- Patterns ---------------------------------------------------------------------------------------------

void RavuEditorUI::StartPatternSelection(std::shared_ptr<RavuPattern> newPattern) {
    pattern = std::move(newPattern);
    // Must be set before the delayed call below, because UpdatePattern does nothing without it.
    // For the same reason, cancelling within the half second makes that call harmless.
    PatternSelection = true;
    HideEditorAids();
    ObjectEditor().ChangeToCameraPan();
    patternAnimController->PlayAnimation("Open");
    CallAfterDelay(0.5f, [this] { UpdatePattern(); });  // once the frame is in its place
}

void RavuEditorUI::UpdatePattern() {
    if (!PatternSelection) return;
    // The index counts in PATTERN_SIZES, from which OnCreate filled the dropdown in the same
    // order.
    const int side = Constants::PATTERN_SIZES.at(size_t(patternSizeDropdown->Index()));
    Rect frame = patternMaskTransform->OnScreen();
    // Takes one pixel off each side: a frame at x 10 with width 202 becomes one at x 11 with width
    // 200.
    frame = {frame.x + 1, frame.y + 1, frame.width - 2, frame.height - 2};  // without its line
    // The picture is `side` by `side` pixels, whatever size the frame has on the screen.
    patternPicture = CaptureView(*ObjectEditor().gameCamera->camera, frame, {side, side});
    patternImage->SetTexture(std::make_shared<Texture>(patternPicture, TextureEdge::REPEAT));
}

void RavuEditorUI::OnClickSavePattern() {
    if (!PatternSelection) return;
    // Captures once more, so that what is saved is the view as it is now, even if the camera moved
    // without the buttons below.
    UpdatePattern();
    RavuEditorScreen& editor = ObjectEditor();
    const Bytes png = EncodePng(patternPicture);
    // Only the first picture is replaced; further entries of an existing pattern stay as they are.
    if (pattern->textureDatas.empty()) {
        pattern->textureDatas.push_back(png);
    } else {
        pattern->textureDatas.front() = png;
    }
    auto& patterns = editor.LevelData->patterns;
    // Compares pointers, so a pattern that is already in the level is not added a second time when
    // its picture is replaced.
    if (std::ranges::count(patterns, pattern) == 0) patterns.push_back(pattern);
    editor.SaveLevel(true);
    editor.game->UpdateRavuPatternTextures(
        pattern->id, {std::make_shared<Texture>(patternPicture, TextureEdge::REPEAT)});
    editor.tree->ShowPatternAnew(pattern->id);
    // Has to come last: it clears `pattern`, whose id the calls above still read.
    StopPatternSelection(true);
}

void RavuEditorUI::StopPatternSelection(bool reopenPicker) {
    // Reads and clears the flag in one step, so a call with no pattern under way changes nothing.
    // StopCaptures relies on this, as it calls here in either case.
    if (!std::exchange(PatternSelection, false)) return;
    pattern = nullptr;
    patternImage->SetTexture(nullptr);
    patternAnimController->PlayAnimation("Close", true);
    ShowEditorAids();
    UpdateUI();
    // Saving and cancelling lead back to the picker; closing the editor does not, since
    // StopCaptures passes false.
    if (reopenPicker) Dialogs::Get<RavuPatternPickerUI>().OpenWithSameCallback();
}

void RavuEditorUI::StopCaptures() {
    RavuEditorUIBase::StopCaptures();
    StopPatternSelection(false);
}

void RavuEditorUI::OnClickMoveCameraX(float multiplier) {
    EditorCanvas& canvas = *ObjectEditor().canvas;
    // Grows with the zoom factor: a multiplier of 10 moves by 0.2 at factor 1 and by 0.4 at factor
    // 2.
    const float way = multiplier * CAMERA_MOVE_SPEED * canvas.ZoomFactor();
    canvas.MoveCamera(canvas.CameraPosition() + Vector2{way, 0});
    UpdatePattern();
}
void RavuEditorUI::OnClickMoveCameraY(float multiplier) {
    EditorCanvas& canvas = *ObjectEditor().canvas;
    const float way = multiplier * CAMERA_MOVE_SPEED * canvas.ZoomFactor();
    canvas.MoveCamera(canvas.CameraPosition() + Vector2{0, way});
    UpdatePattern();
}
void RavuEditorUI::OnClickZoomCamera(float multiplier) {
    EditorCanvas& canvas = *ObjectEditor().canvas;
    // Scales the present size, so steps in and out don't quite cancel: from 10, a multiplier of 10
    // gives 10.5, and -10 then gives 9.975.
    canvas.ApplyZoom(canvas.OrthographicSize() * (1 + multiplier * CAMERA_ZOOM_SPEED));
    UpdatePattern();
}

}
