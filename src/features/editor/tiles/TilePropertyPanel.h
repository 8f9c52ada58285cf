// What the selected objects have in common: their offsets in their cells, and the properties that all of them
// have. The values of one can be copied to others.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/LevelCopy.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/features/editor/tiles/SelectedTileProperties.h"
#include "src/features/editor/tiles/TilePropertyItem.h"

namespace Brastel {

class TilePropertyPanel final : public Panel {
public:
    static constexpr float OFFSET_DRAG_SPEED = 0.1f;

    void OnCreate() override;
    using Panel::Open;
    void Open(SelectedTileProperties::Common common);
    void UpdateProperties(SelectedTileProperties::Common common);
    void UpdateUI();

    void OnClickCopyProperties();
    void OnClickPasteProperties();
    void OnClickResetOffset();

private:
    DESCRIBED_PRIVATELY(TilePropertyPanel)
    void ListenTo(NumberInput& input, bool isX);
    void ApplyOffsetValue(float offsetX, bool additiveX, float offsetY, bool additiveY, bool registerChange);

    Ref<Label> nameLabel;
    Ref<Button> copyButton;
    Ref<NumberInput> offsetXInput, offsetYInput;
    Ref<Object> propertyContainer, advancedContainer, advancedHeader;

    std::optional<ItemPool<TilePropertyItem, const TileProperty*>> propertyPool, advancedPool;
    SelectedTileProperties::Common common;
    std::optional<float> uniqueOffsetX, uniqueOffsetY;  // null while the objects' offsets differ
    float dragged = 0;                                  // how far the drag has moved them
    LevelCopy<ObjectTileData> propertyClipboard;
};
DESCRIBE_DERIVED(
    TilePropertyPanel, Panel, nameLabel, copyButton, offsetXInput, offsetYInput, propertyContainer,
    advancedContainer, advancedHeader, OnClickCopyProperties, OnClickPasteProperties, OnClickResetOffset)

}
