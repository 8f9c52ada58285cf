/*
 * Shows the level's layers in two lists and turns clicks into changes of them. Order, creation,
 * deletion and the switches for all layers are left to the editor's ObjectLayers. Hiding, locking,
 * naming and parallax of a single layer pass through EditLayer, which records the layer before and
 * after, brings the running game up to date and clears the selection where needed. Rows and
 * settings hand over ids, and the layer is looked up in the level.
 */
#include "src/features/editor/objects/panels/LayerPanel.h"

#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/objects/ObjectLayers.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/shared/core/Colors.h"
#include "src/shared/game/scripts/RavuScriptContext.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(RavuLayerItem)
REGISTER_COMPONENT(LayerPanel)
REGISTER_COMPONENT(RavuLayerSettingsUI)

namespace {

void ShowIcon(Image& image, bool on, std::string_view onName, std::string_view offName) {
    image.SetSprite(Content::Current().Get<Sprite>(UiSprite("main", on ? onName : offName)));
    // What is hidden or locked stands out in the danger colour.
    image.SetColor(on ? GetColors().dangerButtonColor : GetColors().secondaryTextColor);
}
void ShowHidden(Image& image, bool on) { ShowIcon(image, on, "hidden_icon", "eye_icon"); }
void ShowLocked(Image& image, bool on) { ShowIcon(image, on, "lock_icon", "unlocked_icon"); }

// Changes one layer as a step of the history. One that can no longer be touched leaves the selection.
void EditLayer(int32_t layerId, const std::function<void(RavuLayer& layer)>& change) {
    RavuEditorScreen& editor = ObjectEditor();
    const LayerPtr layer = editor.LevelData->GetRavuLayer(layerId);
    // An unknown id, or an editor that may not be edited now, leaves everything as it is, without
    // a step.
    if (!layer || !editor.MayEdit()) return;
    // Copied before the change, because `change` writes into the level's own record.
    const LayerPtr before = CopyRecord(layer);
    change(*layer);
    // The history gets a second copy; with the level's record itself, later edits would alter this
    // step too.
    editor.AddChange(EditLayerEditorHistoryChange{layerId, before, CopyRecord(layer)});
    // The game may have no such layer running. If it has, it must be set up again to take over the
    // new values.
    if (RavuLayerRef* running = editor.game->GetRavuLayer(layerId))
        editor.game->InitializeRavuLayer(*running);
    editor.UpdateParallax();
    // Counts only the turn to hidden or locked. Renaming a layer that was hidden before leaves the
    // selection alone, and so does showing it again.
    const bool isOut = (layer->hidden && !before->hidden) || (layer->locked && !before->locked);
    // The selection gets its own change only if something was deselected, and before
    // RegisterChange is called for the step.
    if (isOut && editor.layers->DeselectFromLayer(layerId)) editor.AddSelectionChange();
    editor.RegisterChange("editor_change_edit_layers", true);
    editor.selection->UpdateSelection();
}

// Null when no layer is active, so callers have to check.
LayerPtr ActiveLayer() { return ObjectEditor().LevelData->GetActiveRavuLayer(); }

}

// --- A layer ----------------------------------------------------------------------------------------------

void RavuLayerItem::Initialize(const LayerPtr& newLayer) {
    Layer = newLayer;
    background->SetStyle(Layer->active ? "active layer" : "layer");
    const std::string number = Localization::Get("layer_x", Layer->id);
    // Without a name the number takes its place, and the small second label is switched off below.
    // A layer 3 named "Sky" shows both.
    nameLabel->SetText(Layer->name.empty() ? number : Layer->name);
    numberLabel->SetText("<size=75%><color=#B194FF>" + number + "</color></size>");
    numberLabel->object->SetActive(!Layer->name.empty());
    ShowHidden(*hiddenIcon, Layer->hidden);
    ShowLocked(*lockedIcon, Layer->locked);
}

void RavuLayerItem::OnClickSelect() { ObjectEditor().layers->SetActiveLayer(Layer->id); }
void RavuLayerItem::OnClickEdit() { Dialogs::Get<RavuLayerSettingsUI>().Open(Layer->id); }
void RavuLayerItem::OnClickHide() {
    // Flips what the level's record holds, which EditLayer fetches by id.
    EditLayer(Layer->id, [](RavuLayer& layer) { layer.hidden = !layer.hidden; });
}
void RavuLayerItem::OnClickLock() {
    EditLayer(Layer->id, [](RavuLayer& layer) { layer.locked = !layer.locked; });
}

// --- The panel --------------------------------------------------------------------------------------------

void LayerPanel::OnCreate() {
    foregroundPool.emplace(*foregroundContainer);
    backgroundPool.emplace(*backgroundContainer);
}

void LayerPanel::Open() {
    Panel::Open();
    UpdateUI();
}

void LayerPanel::UpdateUI() {
    const LevelData& level = *ObjectEditor().LevelData;
    ShowHidden(*hiddenIcon, level.AllLayersHidden());
    ShowLocked(*lockedIcon, level.AllLayersLocked());
    parallaxButton->SetStyle(ObjectEditor().ParallaxEnabled ? "tool on" : "tool");
    for (auto [pool, sortingLayer] :
         {std::pair(&foregroundPool, ObjectSortingLayer::FOREGROUND),
          std::pair(&backgroundPool, ObjectSortingLayer::BACKGROUND)}) {
        // Each layer is put in at the front, which turns the order round: 1, 2, 3 in the level are
        // listed as 3, 2, 1.
        std::vector<LayerPtr> layers;
        for (const LayerPtr& layer : level.layers) {
            if (layer->sortingLayer == sortingLayer) layers.insert(layers.begin(), layer);
        }
        (*pool)->Set(layers);
    }
}

void LayerPanel::OnClickHideAll() {
    // Asks for the opposite of what the icon shows. While AllLayersHidden() is false, a click
    // therefore hides the layers.
    ObjectEditor().layers->SetAllLayersHidden(!ObjectEditor().LevelData->AllLayersHidden());
}
void LayerPanel::OnClickLockAll() {
    ObjectEditor().layers->SetAllLayersLocked(!ObjectEditor().LevelData->AllLayersLocked());
}

void LayerPanel::OnClickToggleParallax() {
    // A switch of the editor and not of the level, so there is no step and no save here.
    ObjectEditor().ParallaxEnabled = !ObjectEditor().ParallaxEnabled;
    ObjectEditor().UpdateParallax();
    UpdateUI();
}

void LayerPanel::OnClickOrderDown() {
    const LayerPtr layer = ActiveLayer();
    if (!layer) return;
    ObjectEditor().layers->LayerOrderDown(layer->id);
    // The row may have moved out of sight.
    ScrollTo(layer->id);
}

void LayerPanel::OnClickOrderUp() {
    const LayerPtr layer = ActiveLayer();
    if (!layer) return;
    ObjectEditor().layers->LayerOrderUp(layer->id);
    ScrollTo(layer->id);
}

void LayerPanel::OnClickDelete() {
    if (const LayerPtr layer = ActiveLayer()) ObjectEditor().layers->DeleteLayer(layer->id);
}

void LayerPanel::Add(ObjectSortingLayer sortingLayer) {
    // No layer may come back, and then there is nothing to scroll to.
    if (const LayerPtr layer = ObjectEditor().layers->CreateLayer(sortingLayer)) ScrollTo(layer->id);
}

void LayerPanel::ScrollTo(int32_t layerId) {
    // Rows are searched by id inside the callback, as a row may stand for another layer by then.
    // If the layer is gone, nothing scrolls.
    CallNextFrame([this, layerId] {
        for (const auto& pool : {&foregroundPool, &backgroundPool}) {
            for (const Ref<RavuLayerItem>& item : (*pool)->GetActiveItems()) {
                if (item->Layer->id == layerId)
                    ScrollViewExtensions::ScrollToTransform(*scrollRect, *item->object, true);
            }
        }
    });
}

// --- Settings of a layer ----------------------------------------------------------------------------------

void RavuLayerSettingsUI::OnCreate() {
    // One handler serves both axes: the pointer to x or y tells SetFactor which one to write.
    for (auto [input, component] :
         {std::pair(parallaxFactorXInput, &Vector2::x), std::pair(parallaxFactorYInput, &Vector2::y)}) {
        input->onType.Add(
            this, [this, component = component](float number) { SetFactor(component, number); });
    }
}

void RavuLayerSettingsUI::Open(int32_t newLayerId) {
    BaseUI::Open();
    // Has to be set before UpdateUI, which looks the layer up by it.
    layerId = newLayerId;
    UpdateUI();
}

void RavuLayerSettingsUI::UpdateUI() {
    // Undo may have taken it away.
    const LayerPtr layer = ObjectEditor().LevelData->GetRavuLayer(layerId);
    if (!layer) return Close();
    nameInputField->SetTextWithoutNotify(layer->name);
    parallaxFactorXInput->Show(layer->parallaxFactor.x);
    parallaxFactorYInput->Show(layer->parallaxFactor.y);
    parallaxFixedSizeToggle->SetOnWithoutNotify(layer->parallaxFixedSize);
    // Only layers that move with the camera can keep their size.
    const bool isMoving = layer->parallaxFactor != Vector2{};
    // With both factors at 0 the row is locked; 0.5 on one axis is enough to free it. The stored
    // flag isn't touched.
    parallaxFixedSizeRow->SetInteractable(isMoving);
    parallaxFixedSizeRow->alpha = isMoving ? 1 : 0.5f;
}

void RavuLayerSettingsUI::OnChangeName(const std::string& text) {
    const std::string name(Trim(text));
    // Measured after trimming, and by Unicode::Length instead of the bytes of the string. An empty
    // name passes, and the list then shows the number.
    if (Unicode::Length(name) <= Constants::MAX_LAYER_NAME_LENGTH) {
        EditLayer(layerId, [&](RavuLayer& layer) { layer.name = name; });
    } else {
        ShowToast("invalid_name_length", 0, Constants::MAX_LAYER_NAME_LENGTH);
    }
    // Brings the stored name back into the field: the trimmed one, or the former one after a
    // refusal.
    UpdateUI();
}

void RavuLayerSettingsUI::SetFactor(float Vector2::* component, float number) {
    EditLayer(layerId, [&](RavuLayer& layer) { layer.parallaxFactor.*component = number; });
    // The row for the fixed size depends on the factors, so it has to be shown anew.
    UpdateUI();
}

void RavuLayerSettingsUI::OnChangeParallaxFixedSize(bool on) {
    EditLayer(layerId, [&](RavuLayer& layer) { layer.parallaxFixedSize = on; });
}

}
