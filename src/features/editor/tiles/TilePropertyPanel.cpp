#include "src/features/editor/tiles/TilePropertyPanel.h"

#include "engine/data/NumberText.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/ToastController.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/PropertyTexts.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(TilePropertyPanel)

void TilePropertyPanel::OnCreate() {
    propertyPool.emplace(*propertyContainer);
    advancedPool.emplace(*advancedContainer);
    for (bool isX : {true, false}) {
        EventTrigger& handle = isX ? *offsetXHandle : *offsetYHandle;
        handle.AddTrigger(PointerKind::DRAG, this, [=, this](PointerEvent& event) { DragOffset(event, isX); });
        handle.AddTrigger(PointerKind::UP, this,
                          [this](PointerEvent&) { ApplyOffsetValue(0, true, 0, true, true); });
    }
}

void TilePropertyPanel::Open(TileProperties::Common newCommon) {
    Panel::Open();
    UpdateProperties(std::move(newCommon));
}

void TilePropertyPanel::UpdateProperties(TileProperties::Common newCommon) {
    common = std::move(newCommon);
    const bool usesDefaultKeyboard =
        LocalData::Instance().settings.editor.defaultKeyboardForNumericPropertiesV2;
    UIUtils::InitializeNumericFields(usesDefaultKeyboard, {offsetXField.Get(), offsetYField.Get()});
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
    auto show = [](TextField& field, std::optional<float> offset) {
        field.SetTextWithoutNotify(offset ? PropertyTexts::Number(*offset) : std::string(PropertyTexts::MIXED));
    };
    show(*offsetXField, uniqueOffsetX);
    show(*offsetYField, uniqueOffsetY);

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
    const EditorScreen& editor = EditorScreen::Current();
    propertyClipboard.Clear();
    for (const TileProperty* property : common.properties) {
        if (auto value = editor.properties->GetSelectionUniqueValue(*property)) {
            propertyClipboard.Set(property->name, *value);
        }
    }
    Dialogs::Get<EditorUI>().stepToast->Show(Localization::Get("properties_copied"));
}

void TilePropertyPanel::OnClickPasteProperties() {
    EditorScreen& editor = EditorScreen::Current();
    // The panel is filled anew meanwhile.
    const std::vector<const TileProperty*> properties = common.properties;
    for (const TileProperty* property : properties) {
        const std::string* value = propertyClipboard.Find(property->name);
        if (value) editor.properties->ApplyProperty(*property, *value, false);
    }
    editor.RegisterChange("editor_change_paste_object_properties", true);
    editor.ShowStep(Localization::Get("properties_pasted"));
}

// --- Offsets ----------------------------------------------------------------------------------------------

void TilePropertyPanel::ChangeOffset(const std::string& text, bool isX) {
    float offset = 0;
    if (StringUtils::TryParse(text, offset)) {
        return isX ? ApplyOffsetValue(offset, false, 0, true, true) : ApplyOffsetValue(0, true, offset, false, true);
    }
    ToastController::Instance().Show(Localization::Get("invalid_property"));
    UpdateUI();
}

// Farther away, the same drag reaches farther.
void TilePropertyPanel::DragOffset(const PointerEvent& event, bool isX) {
    const float zoom = EditorScreen::Current().canvas->OrthographicSize() / 18;
    const float step = RoundHalfEven(zoom * event.movement.x * OFFSET_DRAG_SPEED, 3);
    ApplyOffsetValue(isX ? step : 0, true, isX ? 0 : step, true, false);
}

void TilePropertyPanel::OnClickResetOffset() { ApplyOffsetValue(0, false, 0, false, true); }

void TilePropertyPanel::ApplyOffsetValue(float offsetX, bool additiveX, float offsetY, bool additiveY,
                                         bool registerChange) {
    auto change = [](std::optional<float>& unique, TextField& field, float value, bool additive) {
        if (additive && !unique) return;  // each keeps its own
        unique = additive ? *unique + value : value;
        field.SetTextWithoutNotify(PropertyTexts::Number(*unique));
    };
    change(uniqueOffsetX, *offsetXField, offsetX, additiveX);
    change(uniqueOffsetY, *offsetYField, offsetY, additiveY);
    EditorScreen::Current().properties->ApplyOffset(offsetX, additiveX, offsetY, additiveY, registerChange);
}

}
