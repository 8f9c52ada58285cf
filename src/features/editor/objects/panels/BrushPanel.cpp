/*
 * Lets the author shape the brush in hand and keep brushes with the level. Inputs and toggles
 * write straight into CurrentBrush() or one of its parts, with no save; changes to the level's
 * list go through SaveLevel. UpdateUI fills the controls and both pools from these two sources,
 * and the items reach the panel through their parents. OnCreate has to run before UpdateUI, since
 * it makes the pools.
 */
#include "src/features/editor/objects/panels/BrushPanel.h"

#include <algorithm>

#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/UserTemplates.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/features/editor/objects/panels/RavuPrefabPickerUI.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

REGISTER_COMPONENT(SliderInput)
REGISTER_COMPONENT(RavuBrushItem)
REGISTER_COMPONENT(RavuBrushPartItem)
REGISTER_COMPONENT(BrushPanel)

namespace {

// Gives a reference, so an assignment changes the brush in hand itself. The creation must hold a
// brush: the pointer isn't checked.
RavuBrush& CurrentBrush() { return *ObjectEditor().creation->CurrentBrush; }

// Nothing for what the catalogue or the level no longer has.
void ShowPart(RavuPrefabView& view, const RavuBrushPart& part) {
    // Emptied first: when neither lookup below finds something, the picture of the previous part
    // would stay.
    view.Initialize(nullptr);
    // The catalogue goes first; the level's templates are searched only when it has no such
    // prefab.
    if (const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(part.prefabId))
        return view.Initialize(*prefab, false);
    for (const auto& userPrefab : ObjectEditor().LevelData->userPrefabs) {
        if (userPrefab->id == part.userPrefabId)
            view.Initialize(ObjectEditor().templates->GetUserPrefabSprite(*userPrefab));
    }
}

}

// --- Numbers ----------------------------------------------------------------------------------------------

void SliderInput::OnCreate() {
    // Serves both controls, so that typing 7 moves the slider to 7 as well, and listeners hear of
    // it once. The slider is set without notice, or it would call this again.
    const auto change = [this](float number) {
        Show(number);
        onChange.Raise(number);
    };
    slider->onChange.Add(this, change);
    numberInput->onType.Add(this, change);
}

// Doesn't raise onChange, so a panel can fill in its values without writing them back.
void SliderInput::Show(float number) {
    slider->SetValueWithoutNotify(number);
    numberInput->Show(number);
}

// --- The level's brushes ----------------------------------------------------------------------------------

void RavuBrushItem::Initialize(const std::shared_ptr<RavuBrush>& newBrush) {
    // The pointer itself is kept, because EditBrushes finds the brush in the list by it.
    brush = newBrush;
    // The first part stands for the whole brush; one without parts shows what a default part
    // gives.
    ShowPart(*prefabView, brush->parts.empty() ? RavuBrushPart() : *brush->parts.front());
}

void RavuBrushItem::OnClickSelect() { object->GetInParents<BrushPanel>()->SelectBrush(*brush); }

void RavuBrushItem::OnLongPressTooltip() {
    TooltipBuilder::ShowGenericTooltip(
        *object,
        {{.key = "move_to_first", .callback = [this] { MoveToFirst(); }},
         {.key = "replace", .callback = [this] { Replace(); }},
         {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

namespace {

// Changes the level's list at the place of one brush.
void EditBrushes(
    const std::shared_ptr<RavuBrush>& brush,
    const std::function<void(RecordList<RavuBrush>&, RecordList<RavuBrush>::iterator)>& change) {
    RecordList<RavuBrush>& brushes = ObjectEditor().LevelData->brushes;
    // Compares pointers, so two brushes with equal content stay apart. A brush that has left the
    // list meanwhile is skipped.
    const auto found = std::ranges::find(brushes, brush);
    if (found != brushes.end()) change(brushes, found);
    ObjectEditor().SaveLevel(true);
    ObjectEditor().UpdateUI();
}

}

void RavuBrushItem::MoveToFirst() {
    // With A, B, C, D and C chosen, the list becomes C, A, B, D: the others keep their order.
    EditBrushes(brush, [](auto& brushes, auto place) { std::rotate(brushes.begin(), place, place + 1); });
}

void RavuBrushItem::Replace() {
    // Holds the brush and not this item, which may show another one when the answer comes. The
    // brush in hand is read at that moment too, and takes the same place in the list.
    const auto replace = [brush = brush] {
        EditBrushes(brush, [](auto&, auto place) { *place = std::make_shared<RavuBrush>(CurrentBrush()); });
    };
    Ask("replace_brush_confirm", replace);
}

void RavuBrushItem::Delete() {
    const auto deleteBrush = [brush = brush] {
        EditBrushes(brush, [](auto& brushes, auto place) { brushes.erase(place); });
    };
    Ask("delete_brush_confirm", deleteBrush);
}

// --- Its parts --------------------------------------------------------------------------------------------

void RavuBrushPartItem::OnCreate() {
    // The part is looked up when the number changes, so these handlers, added once, also serve a
    // part given later.
    weightInput->onChange.Add(this, [this](float number) { brushPart->weight = number; });
    scaleInput->onChange.Add(this, [this](float number) { brushPart->scale = number; });
    rotationInput->onChange.Add(this, [this](float number) { brushPart->rotation = number; });
}

void RavuBrushPartItem::Initialize(const std::shared_ptr<RavuBrushPart>& newBrushPart) {
    brushPart = newBrushPart;
    UpdateUI();
}

void RavuBrushPartItem::UpdateUI() {
    ShowPart(*prefabView, *brushPart);
    weightInput->Show(brushPart->weight);
    scaleInput->Show(brushPart->scale);
    rotationInput->Show(brushPart->rotation);
    flipXToggle->SetOnWithoutNotify(brushPart->flipX);
    flipYToggle->SetOnWithoutNotify(brushPart->flipY);
}

void RavuBrushPartItem::OnClickSelectPrefab() {
    Dialogs::Get<RavuPrefabPickerUI>().Open(
        true, true, [self = Ref(this), part = brushPart](const RavuPrefabItemData& chosen) {
            // Both ids are written, so that nothing stays of an earlier choice: a catalogue prefab
            // with id 12 and no template gives 12 and 0.
            part->prefabId = chosen.prefab ? chosen.prefab->id : 0;
            part->userPrefabId = chosen.userPrefab ? chosen.userPrefab->id : 0;
            // The item may be gone once something is picked; the part is held by the callback and
            // takes the choice anyway.
            if (self) self->UpdateUI();
        });
}

void RavuBrushPartItem::OnClickDelete() {
    RecordList<RavuBrushPart>& parts = CurrentBrush().parts;
    // The last part can't be deleted, so a brush keeps something to paint.
    if (parts.size() > 1) std::erase(parts, brushPart);
    object->GetInParents<BrushPanel>()->UpdateUI();
}

// --- The panel --------------------------------------------------------------------------------------------

void BrushPanel::OnCreate() {
    brushPool.emplace(*brushContainer);
    partPool.emplace(*partContainer);
    // These look the brush up at each change, and so follow SelectBrush to another one.
    spreadXInput->onChange.Add(this, [](float number) { CurrentBrush().spreadX = number; });
    spreadYInput->onChange.Add(this, [](float number) { CurrentBrush().spreadY = number; });
    frequencyInput->onChange.Add(this, [](float number) { CurrentBrush().frequency = number; });
}

void BrushPanel::Open() {
    Panel::Open();
    UpdateUI();
}

void BrushPanel::UpdateUI() {
    const RavuBrush& brush = CurrentBrush();
    brushPool->Set(ObjectEditor().LevelData->brushes);
    spreadXInput->Show(brush.spreadX);
    spreadYInput->Show(brush.spreadY);
    frequencyInput->Show(brush.frequency);
    // The toggles must stand in the order of the enum: its number picks the toggle here, and
    // OnChangeGridX turns the index back.
    gridXToggles->ChooseWithoutNotify(int(brush.gridX));
    gridYToggles->ChooseWithoutNotify(int(brush.gridY));
    partPool->Set(brush.parts);
}

void BrushPanel::SelectBrush(const RavuBrush& brush) {
    ObjectEditor().creation->SetCurrentBrush(brush);
    UpdateUI();
}
void BrushPanel::OnClickResetBrush() { SelectBrush(*RavuBrush::NewBrush()); }

void BrushPanel::OnClickSaveBrush() {
    ObjectEditor().LevelData->brushes.push_back(std::make_shared<RavuBrush>(CurrentBrush()));
    ObjectEditor().SaveLevel(true);
    UpdateUI();
}

void BrushPanel::OnClickAddPart() {
    CurrentBrush().parts.push_back(RavuBrushPart::NewBrushPart());
    UpdateUI();
}

void BrushPanel::OnChangeGridX(int index) { CurrentBrush().gridX = HorizontalAlign(index); }
void BrushPanel::OnChangeGridY(int index) { CurrentBrush().gridY = VerticalAlign(index); }

}
