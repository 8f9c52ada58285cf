/*
 * Shows what the selected objects have in common and changes it for the whole selection. The table
 * NUMBERS drives the inputs for place, size and angle: a typed number is a step of its own through
 * Edit, while a drag keeps the step in `edit` open from start to end. ObjectProperties does the
 * changing. The panel keeps the lists that UpdateProperties hands it, and needs at least one
 * object in them, as it reads the first without a check. The clipboard holds one object together
 * with its level, for pasting into other selections.
 */
#include "src/features/editor/objects/panels/ObjectPropertyPanel.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/UserTemplates.h"
#include "src/features/editor/objects/panels/RavuPrefabPickerUI.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(ObjectPropertyPanel)

namespace {

// With zoom 1, a drag of 10 moves by 1, scales by 1.1 and turns by 5.
constexpr float POS_DRAG_SPEED = 0.1f, SCALE_DRAG_SPEED = 0.01f,
                ROTATION_DRAG_SPEED = 0.5f;  // for each pixel
const std::string PASTE_KEY = "editor_change_paste_object_properties";

// Applied to the way or factor and not to the result, so a way of 0.0004 becomes 0.
float Rounded(float value) { return RoundHalfEven(value, 3); }

RavuPrefabType TypeOf(const RavuObjectData& object) { return ObjectEditor().tree->TypeOf(object); }

void ShowStep(const std::string& key) { ObjectEditor().ShowStep(Localization::Get(key)); }

}

// --- Numbers ----------------------------------------------------------------------------------------------

const ObjectPropertyPanel::Number ObjectPropertyPanel::NUMBERS[] = {
    {&ObjectPropertyPanel::posXInput, "editor_change_move_objects",
     [](const RavuObjectData& object) { return object.pos.x; },
     [](ObjectProperties& all, float value) { all.ApplyPosX(value, false); },
     [](const ObjectPropertyPanel&, ObjectProperties& all, float way, float zoom) {
         // The last argument tells a way from a place: a drag adds to where each object stands, a
         // typed number puts them all at the same x.
         all.ApplyPosX(Rounded(zoom * way * POS_DRAG_SPEED), true);
     }},
    {&ObjectPropertyPanel::posYInput, "editor_change_move_objects",
     [](const RavuObjectData& object) { return object.pos.y; },
     [](ObjectProperties& all, float value) { all.ApplyPosY(value, false); },
     [](const ObjectPropertyPanel&, ObjectProperties& all, float way, float zoom) {
         all.ApplyPosY(Rounded(zoom * way * POS_DRAG_SPEED), true);
     }},
    {&ObjectPropertyPanel::scaleXInput, "editor_change_scale_objects",
     [](const RavuObjectData& object) { return object.scale.x; },
     [](ObjectProperties& all, float value) { all.ApplyScaleX(value, false, false); },
     [](const ObjectPropertyPanel& panel, ObjectProperties& all, float way, float zoom) {
         // A factor around 1, not a size: with zoom 1, a way of 20 gives 1.2, a way of -20 gives
         // 0.8, and 0 changes nothing.
         const float factor = Rounded(zoom * way * SCALE_DRAG_SPEED + 1);
         // Uniform scaling and the pivot count for drags only. A typed number sets its own axis
         // and passes false for the pivot.
         if (panel.uniformScale) return all.ApplyScale(factor, true, panel.scaleAroundPivot);
         all.ApplyScaleX(factor, true, panel.scaleAroundPivot);
     }},
    {&ObjectPropertyPanel::scaleYInput, "editor_change_scale_objects",
     [](const RavuObjectData& object) { return object.scale.y; },
     [](ObjectProperties& all, float value) { all.ApplyScaleY(value, false, false); },
     [](const ObjectPropertyPanel& panel, ObjectProperties& all, float way, float zoom) {
         const float factor = Rounded(zoom * way * SCALE_DRAG_SPEED + 1);
         // In uniform mode a drag on y does the same as one on x.
         if (panel.uniformScale) return all.ApplyScale(factor, true, panel.scaleAroundPivot);
         all.ApplyScaleY(factor, true, panel.scaleAroundPivot);
     }},
    {&ObjectPropertyPanel::rotationInput, "editor_change_rotate_objects",
     [](const RavuObjectData& object) { return object.rotation; },
     [](ObjectProperties& all, float value) { all.ApplyRotation(value, false, false); },
     [](const ObjectPropertyPanel& panel, ObjectProperties& all, float way, float) {
         // The zoom is left out, since an angle looks the same at each size of the view.
         all.ApplyRotation(Rounded(way * ROTATION_DRAG_SPEED), true, panel.rotateAroundPivot);
     }},
};

// What the icons of place, size and angle offer.
struct ObjectPropertyPanel::Transform {
    const char* key;  // of the step
    // Sets fixed values instead of adding to the present ones: 0 for place and angle, 1 for size.
    void (*reset)(ObjectProperties& properties);
    void (*paste)(ObjectProperties& properties, const RavuObjectData& copied);
};
// The order is bound to the index of OnClickTransformMenu and to NUMBERS, where twice the index
// finds the input: 0 is place at 0, 1 is size at 2, 2 is angle at 4. A new row in either table
// must keep to that.
const ObjectPropertyPanel::Transform ObjectPropertyPanel::TRANSFORMS[] = {
    {"editor_change_move_objects",
     [](ObjectProperties& all) {
         all.ApplyPosX(0, false);
         all.ApplyPosY(0, false);
     },
     [](ObjectProperties& all, const RavuObjectData& copied) {
         all.ApplyPosX(copied.pos.x, false);
         all.ApplyPosY(copied.pos.y, false);
     }},
    {"editor_change_scale_objects", [](ObjectProperties& all) { all.ApplyScale(1, false, false); },
     [](ObjectProperties& all, const RavuObjectData& copied) {
         // Axis by axis, because the copied object may have a different size on each; ApplyScale
         // takes a single number for both.
         all.ApplyScaleX(copied.scale.x, false, false);
         all.ApplyScaleY(copied.scale.y, false, false);
     }},
    {"editor_change_rotate_objects", [](ObjectProperties& all) { all.ApplyRotation(0, false, false); },
     [](ObjectProperties& all, const RavuObjectData& copied) {
         all.ApplyRotation(copied.rotation, false, false);
     }},
};

void ObjectPropertyPanel::OnCreate() {
    propertyPool.emplace(*propertyContainer);
    // The handlers keep references to the rows, which is fine as the table is static and outlives
    // the panel.
    for (const Number& number : NUMBERS) {
        NumberInput& input = *(this->*number.input);
        input.onType.Add(this, [this, &number](float typed) {
            Edit(number.key, [&](ObjectProperties& all) { number.set(all, typed); });
        });
        // The step lies in a member, because a drag spans many events that have to end up as one
        // step.
        input.onDragStart.Add(this, [this, &number] { edit.Start(ObjectEditor(), number.key); });
        input.onDrag.Add(this, [this, &number](float way) {
            // Start may have been refused, and then the whole drag changes nothing.
            if (!edit.IsOpen()) return;
            number.drag(*this, *ObjectEditor().properties, way, ObjectEditor().canvas->ZoomFactor());
            // All the numbers, not just the dragged one: uniform scaling changes the other axis
            // too.
            ShowNumbers();
        });
        input.onDragEnd.Add(this, [this] { edit.Commit(); });
    }
}

void ObjectPropertyPanel::Edit(
    const std::string& key, const std::function<void(ObjectProperties& properties)>& change) {
    // The step lasts as long as this local variable, so `change` has to finish its work before
    // returning. When Start refuses, it isn't called at all.
    SelectionEdit step;
    if (step.Start(ObjectEditor(), key)) change(*ObjectEditor().properties);
}

void ObjectPropertyPanel::ShowNumbers() {
    for (const Number& number : NUMBERS) {
        const float first = number.get(*objectDatas.front());
        // Compared exactly with the first object: angles of 0, 0 and 90 count as several, and so
        // do numbers that differ in the last digit.
        const bool isShared = std::ranges::all_of(
            objectDatas, [&](const auto& object) { return number.get(*object) == first; });
        NumberInput& input = *(this->*number.input);
        if (isShared) {
            input.Show(first);
        } else {
            input.ShowSeveral();
        }
    }
}

void ObjectPropertyPanel::Move(void (ObjectProperties::*apply)(float, bool), float multiplier) {
    // For the arrow buttons. With zoom 1, a multiplier of 1 moves by 0.1 and one of -10 by -1.
    // Each click is a step of its own.
    const float way = Rounded(multiplier * POS_DRAG_SPEED * ObjectEditor().canvas->ZoomFactor());
    Edit("editor_change_move_objects", [&](ObjectProperties& all) { (all.*apply)(way, true); });
}
void ObjectPropertyPanel::OnClickMovePosX(float multiplier) {
    Move(&ObjectProperties::ApplyPosX, multiplier);
}
void ObjectPropertyPanel::OnClickMovePosY(float multiplier) {
    Move(&ObjectProperties::ApplyPosY, multiplier);
}

void ObjectPropertyPanel::OnClickTransformMenu(int index) {
    // The index comes from the view and isn't checked; it has to be 0, 1 or 2.
    const Transform& transform = TRANSFORMS[index];
    TooltipBuilder::Options options{
        {.key = "reset", .callback = [this, &transform] { Edit(transform.key, transform.reset); }}};
    // Paste is offered only once something was copied.
    if (clipboard) {
        options.push_back({.key = "paste", .callback = [this, &transform] {
                               // Fetched at the click and for the level that is open then, which
                               // needn't be the one it was copied from.
                               const RavuObjectData copied = clipboard.For(*ObjectEditor().LevelData);
                               Edit(PASTE_KEY, [&](ObjectProperties& all) { transform.paste(all, copied); });
                               ShowStep("properties_pasted");
                           }});
    }
    // The menu opens beside the first input of its kind: x for place and size, the angle itself
    // for the third.
    TooltipBuilder::ShowGenericTooltip(
        *(this->*NUMBERS[index * 2].input)->object, options, TooltipSide::LEFT);
}

// --- What is shown ----------------------------------------------------------------------------------------

void ObjectPropertyPanel::Open(const Properties& newProperties, const ObjectDatas& newObjectDatas) {
    Panel::Open();
    UpdateProperties(newProperties, newObjectDatas);
}

void ObjectPropertyPanel::UpdateProperties(Properties newProperties, ObjectDatas newObjectDatas) {
    // Both lists are stored before RemoveConditional shortens the properties, and that has to
    // happen before UpdateUI fills the pool with them.
    properties = std::move(newProperties);
    objectDatas = std::move(newObjectDatas);
    RemoveConditional();
    UpdateUI();
}

// In the order of the list: one that is gone already fails those that ask for it.
void ObjectPropertyPanel::RemoveConditional() {
    // The index moves on only past a property that stays, since erasing brings the next one to the
    // same place. A condition on a property further down still finds it, even if that one drops
    // out later.
    for (size_t n = 0; n < properties.size();) {
        const auto& conditions = properties[n]->conditions;
        // A property without conditions stays, as all_of is true for an empty list.
        if (std::ranges::all_of(conditions, [this](const auto& condition) { return Holds(condition); })) {
            ++n;
        } else {
            properties.erase(properties.begin() + std::ptrdiff_t(n));
        }
    }
}

bool ObjectPropertyPanel::Holds(const RavuPrefabPropertyValue& condition) const {
    const auto found = std::ranges::find(properties, condition.id, &RavuPrefabProperty::id);
    // A property that isn't shown can't fulfil a condition.
    if (found == properties.end()) return false;
    const auto shared = ObjectEditor().properties->GetSelectionUniqueValue(**found);
    // The selected objects have different values, so there is none to compare.
    if (!shared) return false;
    // The condition lists the values that fulfil it, split by commas, and one match is enough. For
    // "1,3" the first round tests "1" and removes it with its comma, the second tests "3" and ends
    // the loop. An empty text fulfils nothing.
    for (std::string_view rest = condition.value; !rest.empty();) {
        const size_t end = std::min(rest.find(','), rest.size());
        if (Parse(condition.id, rest.substr(0, end)).PropertyEquals(*shared)) return true;
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return false;
}

void ObjectPropertyPanel::UpdateUI() {
    const bool isOne = objectDatas.size() == 1;
    const RavuObjectData& first = *objectDatas.front();
    // Marks an object that is linked to a template. The sign appears only when a single one is
    // selected.
    const std::string link = first.userPrefabId != 0 ? "<sprite name=\"link\" tint=1> " : "";
    nameLabel->SetText(
        isOne ? link + StringUtils::NicifySlug(EnumName(TypeOf(first))) + " " + std::to_string(first.id)
              : Localization::Get("x_objects_selected", int(objectDatas.size())));
    // Copying starts from one object; pasting works for several.
    copyButton->SetInteractable(isOne);
    pasteButton->SetInteractable(bool(clipboard));

    dragPositionGo->SetActive(positionMode == PositionMode::DRAG);
    arrowPositionGo->SetActive(positionMode == PositionMode::ARROW);
    const auto showSwitch = [](StyledBox& button, bool on) {
        button.SetStyle(on ? "small tool on" : "small tool");
    };
    showSwitch(*positionModeButton, positionMode == PositionMode::ARROW);
    showSwitch(*scaleAroundPivotButton, scaleAroundPivot);
    showSwitch(*uniformScaleButton, uniformScale);
    showSwitch(*rotateAroundPivotButton, rotateAroundPivot);
    ShowNumbers();
    ShowOrder();

    const auto all = [this](auto&& holds) {
        return std::ranges::all_of(objectDatas, [&](const auto& object) { return holds(*object); });
    };
    const bool isTagShared =
        all([&](const RavuObjectData& object) { return object.tag.Get() == first.tag.Get(); });
    // A dash stands for different tags, so that they can be told from an empty one.
    tagPlaceholder->SetText(isTagShared ? "" : "-");
    // A field that is being typed in is left alone, or an update in between would wipe out the
    // text.
    if (!tagInputField->IsEditing()) tagInputField->SetTextWithoutNotify(isTagShared ? first.tag.Get() : "");

    // Only when each selected object is a group or a shape; a single other one hides the row.
    pivotGo->SetActive(all([](const RavuObjectData& object) {
        return TypeOf(object) == RavuPrefabType::GROUP || IsShape(TypeOf(object));
    }));
    shapeGo->SetActive(all([](const RavuObjectData& object) { return IsMergeable(TypeOf(object)); }));
    createUserPrefabButton->SetInteractable(isOne);
    createAndReplaceUserPrefabButton->SetInteractable(isOne);
    // One linked object is enough: with template ids 0, 0 and 7 the button works.
    unlinkUserPrefabButton->SetInteractable(
        !all([](const RavuObjectData& object) { return object.userPrefabId == 0; }));
    propertyPool->Set(properties);
}

void ObjectPropertyPanel::ShowOrder() {
    const RavuEditorScreen& editor = ObjectEditor();
    // Empty when the objects share no layer; the place then stays "-/-".
    const auto layer = editor.properties->GetSelectionUniqueLayer();
    // Inside an opened group the order among its children counts, not the one in the layer.
    const auto group = editor.LevelData->GetRavuObject(editor.selection->ActiveObjectId);
    std::string place = "-/-";
    if (layer) {
        const std::vector<int32_t>& ids = group ? group->childrenIds : layer->objectIds;
        const auto found = std::ranges::find(ids, objectDatas.front()->id);
        // Counted from the end of the list: among 4, 7, 9 the object 9 shows "1/3" and 4 shows
        // "3/3". Several objects show "-/3". An id that isn't in the list would give 0.
        place = (objectDatas.size() == 1 ? std::to_string(ids.end() - found) : "-") + "/" +
                std::to_string(ids.size());
    }
    orderLabel->SetText(
        Localization::Get(layer && group ? "order_in_group" : "order_in_layer") + "<br><color=#B194FF>" +
        place + "</color>");
}

void ObjectPropertyPanel::OnClickTogglePositionMode() {
    // The modes of the panel belong to its view: switching one adds no step to the history.
    positionMode = positionMode == PositionMode::DRAG ? PositionMode::ARROW : PositionMode::DRAG;
    UpdateUI();
}
void ObjectPropertyPanel::OnClickScaleAroundPivot() {
    // Affects the drags that follow; the objects stay as they are.
    scaleAroundPivot = !scaleAroundPivot;
    UpdateUI();
}
void ObjectPropertyPanel::OnClickUniformScale() {
    uniformScale = !uniformScale;
    UpdateUI();
}
void ObjectPropertyPanel::OnClickRotateAroundPivot() {
    rotateAroundPivot = !rotateAroundPivot;
    UpdateUI();
}

// --- What the editor does ---------------------------------------------------------------------------------

void ObjectPropertyPanel::OnClickCenterPivot() { ObjectEditor().groups->CenterPivot(); }
void ObjectPropertyPanel::OnClickOrderBottom() { ObjectEditor().groups->OrderBottom(); }
void ObjectPropertyPanel::OnClickOrderDown() { ObjectEditor().groups->OrderDown(); }
void ObjectPropertyPanel::OnClickOrderUp() { ObjectEditor().groups->OrderUp(); }
void ObjectPropertyPanel::OnClickOrderTop() { ObjectEditor().groups->OrderTop(); }
void ObjectPropertyPanel::OnChangeTag(const std::string& text) { ObjectEditor().properties->ApplyTag(text); }

void ObjectPropertyPanel::OnClickSelectShape() {
    // The first flag offers prefabs of the catalogue, the second the templates. The choice is read
    // accordingly, here from `prefab`.
    Dialogs::Get<RavuPrefabPickerUI>().Open(true, false, [](const RavuPrefabItemData& chosen) {
        ObjectEditor().properties->ApplyPrefab(chosen.prefab);
    });
}

void ObjectPropertyPanel::OnClickCreateUserPrefab() { ObjectEditor().templates->CreateUserPrefab(); }
void ObjectPropertyPanel::OnClickUnlinkUserPrefab() { ObjectEditor().templates->UnlinkUserPrefab(); }

void ObjectPropertyPanel::OnClickSelectUserPrefab() {
    Dialogs::Get<RavuPrefabPickerUI>().Open(false, true, [](const RavuPrefabItemData& chosen) {
        // Relies on the picker to return a template, as it was asked for nothing else; the pointer
        // isn't checked.
        ObjectEditor().templates->ApplyUserPrefab(*chosen.userPrefab);
    });
}

void ObjectPropertyPanel::OnClickCreateAndReplaceUserPrefab() {
    Dialogs::Get<RavuPrefabPickerUI>().Open(false, true, [](const RavuPrefabItemData& chosen) {
        // Takes its own hold on the template, because `chosen` is only lent for this call and the
        // question may be answered later.
        const auto replace = [userPrefab = chosen.userPrefab] {
            ObjectEditor().templates->CreateAndReplaceUserPrefab(userPrefab);
        };
        Ask("replace_prefab_confirm", replace);
    });
}

// --- Copy and paste ---------------------------------------------------------------------------------------

void ObjectPropertyPanel::OnClickCopyProperties() {
    // The whole object is copied, since the menus for place, size and angle paste from it as well.
    RavuObjectData copied = *objectDatas.front();
    // Emptied so that only properties shown in the panel get in, not those that RemoveConditional
    // took out.
    copied.properties.Clear();
    for (const RavuPrefabProperty* property : properties) {
        // A value that the selected objects don't share is left out.
        if (const auto value = ObjectEditor().properties->GetSelectionUniqueValue(*property))
            copied.properties.Set(property->id, *value);
    }
    clipboard = {copied, *ObjectEditor().LevelData};
    ShowStep("properties_copied");
    // Makes the paste button usable now that the clipboard is filled.
    UpdateUI();
}

// Null for `onlyIds` means all. Otherwise only the listed ones are pasted, and of these only what
// the selection shows and the copy contains.
void ObjectPropertyPanel::PasteProperties(const std::vector<RavuPrefabPropertyId>* onlyIds) {
    if (!clipboard) return;
    const RavuObjectData copied = clipboard.For(*ObjectEditor().LevelData);
    // Collected before the step starts, because the loop below has to know which one is the last.
    Properties pasted;
    for (const RavuPrefabProperty* property : properties) {
        const bool isWanted = !onlyIds || std::ranges::count(*onlyIds, property->id) > 0;
        if (isWanted && copied.properties.Has(property->id)) pasted.push_back(property);
    }
    // The objects are shown anew once, after the last one.
    Edit(PASTE_KEY, [&](ObjectProperties& all) {
        for (const RavuPrefabProperty* property : pasted) {
            // Find can be dereferenced here, as Has was checked when collecting. With an empty
            // list the loop doesn't run, so back() isn't reached.
            all.ApplyProperty(*property, *copied.properties.Find(property->id), property == pasted.back());
        }
    });
    ShowStep("properties_pasted");
}

void ObjectPropertyPanel::OnClickPasteProperties() { PasteProperties(nullptr); }

void ObjectPropertyPanel::OnClickPasteMenu() {
    // Checked here too, so that no menu opens with nothing to paste.
    if (!clipboard) return;
    using enum RavuPrefabPropertyId;
    // Static because the callback passes its address on when the menu is clicked, after this
    // function has returned.
    static const std::vector<RavuPrefabPropertyId> COLORS{COLOR,
                                                          FILL_MODE,
                                                          SECONDARY_COLOR,
                                                          BORDER_COLOR,
                                                          RavuPrefabPropertyId::PATTERN,
                                                          PATTERN_TILING,
                                                          PATTERN_OFFSET,
                                                          PATTERN_ANIMATION_SPEED,
                                                          EDITOR_COLOR,
                                                          COLOR_2,
                                                          COLOR_3,
                                                          COLOR_4,
                                                          START_COLOR_MULTIPLIER,
                                                          END_COLOR_MULTIPLIER};
    TooltipBuilder::ShowGenericTooltip(
        *pasteButton->object,
        {{.key = "paste_all", .callback = [this] { PasteProperties(nullptr); }},
         {.key = "paste_colors", .callback = [this] { PasteProperties(&COLORS); }}},
        TooltipSide::LEFT);
}

}
