// The layers of an object level: which is worked on, which are seen and can be touched, and their order. The
// front is at the top, as on the screen.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/shared/level/objects/RavuLayer.h"

namespace Brastel {

using LayerPtr = std::shared_ptr<RavuLayer>;

// One row of the lists, filled by the pool through Initialize. Clicks pass on the id of its layer,
// not the layer itself.
class RavuLayerItem final : public Component, public IPoolItem<LayerPtr> {
public:
    void Initialize(const LayerPtr& newLayer) override;
    void OnClickSelect();
    void OnClickEdit();
    // This and OnClickLock flip the value as a step of the history.
    void OnClickHide();
    void OnClickLock();

    // Public because LayerPanel::ScrollTo finds the row by it. Null until Initialize.
    LayerPtr Layer;

private:
    DESCRIBED_PRIVATELY(RavuLayerItem)

    Ref<StyledBox> background;
    Ref<Label> nameLabel, numberLabel;  // the number also stands in place of a name
    Ref<Image> hiddenIcon, lockedIcon;
};
DESCRIBE(
    RavuLayerItem, background, nameLabel, numberLabel, hiddenIcon, lockedIcon, OnClickSelect, OnClickEdit,
    OnClickHide, OnClickLock)

class LayerPanel final : public Panel {
public:
    void Open() override;
    // Reads everything anew from the level. Needs the pools that OnCreate makes.
    void UpdateUI();

    void OnClickClose() { Close(); }
    void OnClickHideAll();
    void OnClickLockAll();
    void OnClickToggleParallax();
    // Down, up and delete work on the active layer and do nothing without one.
    void OnClickOrderDown();
    void OnClickOrderUp();
    void OnClickDelete();
    void OnClickAddBackgroundLayer() { Add(ObjectSortingLayer::BACKGROUND); }
    void OnClickAddForegroundLayer() { Add(ObjectSortingLayer::FOREGROUND); }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LayerPanel)
    using Pool = ItemPool<RavuLayerItem, LayerPtr>;

    // Scrolls to the new layer, unless none was created.
    void Add(ObjectSortingLayer sortingLayer);
    void ScrollTo(int32_t layerId);  // once the list is laid out

    Ref<Image> hiddenIcon, lockedIcon;
    Ref<StyledBox> parallaxButton;
    Ref<ScrollView> scrollRect;
    Ref<Object> foregroundContainer, backgroundContainer;
    // Empty until OnCreate, since a pool is built on its container; they are used without a check
    // afterwards.
    std::optional<Pool> foregroundPool, backgroundPool;
};
DESCRIBE_DERIVED(
    LayerPanel, Panel, hiddenIcon, lockedIcon, parallaxButton, scrollRect, foregroundContainer,
    backgroundContainer, OnClickClose, OnClickHideAll, OnClickLockAll, OnClickToggleParallax,
    OnClickOrderDown, OnClickOrderUp, OnClickDelete, OnClickAddBackgroundLayer, OnClickAddForegroundLayer)

// The name of a layer, and how it follows the camera.
class RavuLayerSettingsUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/ravu_layer_settings";

    using BaseUI::Open;
    // Sets the layer and fills the fields. It would hide the Open of the base without the using
    // above; that one leaves the layer as it was.
    void Open(int32_t newLayerId);
    // Closes the dialog if the layer no longer exists.
    void UpdateUI();
    // Trims the text. One that is too long is refused with a toast, and the old name returns.
    void OnChangeName(const std::string& text);
    void OnChangeParallaxFixedSize(bool on);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RavuLayerSettingsUI)
    void SetFactor(float Vector2::* component, float number);

    Ref<TextField> nameInputField;
    Ref<NumberInput> parallaxFactorXInput, parallaxFactorYInput;
    Ref<Toggle> parallaxFixedSizeToggle;
    // Faded and locked while both factors are 0.
    Ref<FadeGroup> parallaxFixedSizeRow;

    // An id and not a pointer: looked up at each use, it shows when the layer is gone.
    int32_t layerId = 0;
};
DESCRIBE_DERIVED(
    RavuLayerSettingsUI, BaseUI, nameInputField, parallaxFactorXInput, parallaxFactorYInput,
    parallaxFixedSizeToggle, parallaxFixedSizeRow, OnChangeName, OnChangeParallaxFixedSize)

}
