/*
 * Shows what the selected objects share, and changes it for all of them at once. Open and
 * UpdateProperties take the common data, work out for each axis whether the offsets agree, and let
 * UpdateUI fill the fields and the two lists of property rows. Changes of offset, whether typed,
 * dragged or reset, go through ApplyOffsetValue, which updates the fields here and then the
 * objects. Copying keeps the shared property values in a clipboard, from which pasting applies
 * those that the new selection has too.
 */
#include "src/features/editor/tiles/TilePropertyPanel.h"

#include "engine/data/NumberText.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(TilePropertyPanel)

void TilePropertyPanel::OnCreate() {
    // The pools need their containers, which is why they are optional and made only here. UpdateUI
    // uses them unchecked, so it must not run earlier.
    propertyPool.emplace(*propertyContainer);
    advancedPool.emplace(*advancedContainer);
    ListenTo(*offsetXInput, true);
    ListenTo(*offsetYInput, false);
}

void TilePropertyPanel::ListenTo(NumberInput& input, bool isX) {
    input.onType.Add(this, [=, this](float offset) {
        // The typed axis is set outright, while the other gets 0 added and so stays as it is.
        // Typing 2 for x passes 2, false, 0, true.
        ApplyOffsetValue(isX ? offset : 0, !isX, isX ? 0 : offset, isX, true);
    });
    input.onDragStart.Add(this, [this] { dragged = 0; });
    input.onDrag.Add(this, [=, this](float way) {
        // Farther away, the same drag reaches farther.
        const float zoom = EditorScreen::Current().canvas->ZoomFactor();
        // `way` counts from the start of the drag, but offsets are added, so only the part not yet
        // applied may go out. At a zoom of 1, a way of 10 gives 1; a way of 14 then gives 1.4 - 1
        // = 0.4.
        const float step = RoundHalfEven(zoom * way * OFFSET_DRAG_SPEED, 3) - dragged;
        dragged += step;
        ApplyOffsetValue(isX ? step : 0, true, isX ? 0 : step, true, false);
    });
    // Adds nothing, but registers the drag, whose steps were applied unregistered, as one change.
    input.onDragEnd.Add(this, [this] { ApplyOffsetValue(0, true, 0, true, true); });
}

void TilePropertyPanel::Open(SelectedTileProperties::Common newCommon) {
    Panel::Open();
    UpdateProperties(std::move(newCommon));
}

void TilePropertyPanel::UpdateProperties(SelectedTileProperties::Common newCommon) {
    common = std::move(newCommon);
    // Needs at least one tile. An axis keeps its value only if every tile has exactly the same:
    // (1, 0) and (1, 2) leave x at 1 and y empty.
    const Vector2 first = common.tiles.front()->offset;
    uniqueOffsetX = first.x;
    uniqueOffsetY = first.y;
    for (const auto& tile : common.tiles) {
        if (tile->offset.x != first.x) uniqueOffsetX.reset();
        if (tile->offset.y != first.y) uniqueOffsetY.reset();
    }
    UpdateUI();
}

void TilePropertyPanel::UpdateUI() {
    const bool isSingle = common.tiles.size() == 1;
    if (isSingle) {
        nameLabel->SetText(common.firstEntity ? common.firstEntity->GetName() : "");
    } else {
        nameLabel->SetText(Localization::Get("x_objects_selected", common.tiles.size()));
    }
    copyButton->SetInteractable(isSingle);
    auto show = [](NumberInput& input, std::optional<float> offset) {
        offset ? input.Show(*offset) : input.ShowSeveral();
    };
    show(*offsetXInput, uniqueOffsetX);
    show(*offsetYInput, uniqueOffsetY);

    // Both lists keep the order of the common properties. A group without entries is hidden, the
    // advanced one together with its header.
    std::vector<const TileProperty*> normal, advanced;
    for (const TileProperty* property : common.properties) {
        (property->advanced ? advanced : normal).push_back(property);
    }
    propertyContainer->SetActive(!normal.empty());
    advancedContainer->SetActive(!advanced.empty());
    advancedHeader->SetActive(!advanced.empty());
    propertyPool->Set(normal);
    advancedPool->Set(advanced);
}

// --- Copying ----------------------------------------------------------------------------------------------

void TilePropertyPanel::OnClickCopyProperties() {
    EditorScreen& editor = EditorScreen::Current();
    ObjectTileData copied = *common.tiles.front();
    // The copy starts from the first object, but takes only values that the selection shares. A
    // property without a shared value is left out, and pasting then doesn't touch it.
    copied.properties.Clear();
    for (const TileProperty* property : common.properties) {
        if (auto value = editor.properties->GetSelectionUniqueValue(*property)) {
            copied.properties.Set(property->name, *value);
        }
    }
    // The level is stored along with the copy, as pasting asks for it in terms of the level that
    // is open by then.
    propertyClipboard = {copied, *editor.LevelData};
    editor.ShowStep(Localization::Get("properties_copied"));
}

void TilePropertyPanel::OnClickPasteProperties() {
    if (!propertyClipboard) return;
    EditorScreen& editor = EditorScreen::Current();
    const ObjectTileData copied = propertyClipboard.For(*editor.LevelData);
    // The panel is filled anew meanwhile.
    const std::vector<const TileProperty*> properties = common.properties;
    for (const TileProperty* property : properties) {
        const std::string* value = copied.properties.Find(property->name);
        // Applied unregistered one by one, so that the single registration after the loop covers
        // the whole paste.
        if (value) editor.properties->ApplyProperty(*property, *value, false);
    }
    editor.RegisterChange("editor_change_paste_object_properties", true);
    editor.ShowStep(Localization::Get("properties_pasted"));
}

// --- Offsets ----------------------------------------------------------------------------------------------

void TilePropertyPanel::OnClickResetOffset() { ApplyOffsetValue(0, false, 0, false, true); }

void TilePropertyPanel::ApplyOffsetValue(
    float offsetX, bool additiveX, float offsetY, bool additiveY, bool registerChange) {
    auto change = [](std::optional<float>& unique, NumberInput& input, float value, bool additive) {
        // Without a common offset there is no one number to show, so the field goes on showing
        // several. The objects are still moved by the call at the end, each from its own offset.
        // An absolute value makes them agree, and the field shows it from then on.
        if (additive && !unique) return;  // each keeps its own
        unique = additive ? *unique + value : value;
        input.Show(*unique);
    };
    change(uniqueOffsetX, *offsetXInput, offsetX, additiveX);
    change(uniqueOffsetY, *offsetYInput, offsetY, additiveY);
    EditorScreen::Current().properties->ApplyOffset(offsetX, additiveX, offsetY, additiveY, registerChange);
}

}
