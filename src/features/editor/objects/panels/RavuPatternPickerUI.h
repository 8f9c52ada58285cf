// Lets the author choose what fills terrain: a pattern that came with the game, or a picture cut out of the
// level.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/controls/Button.h"
#include "engine/widgets/Image.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/objects/RavuPattern.h"

namespace Brastel {

// The first picture of a pattern, as the running game has it.
std::shared_ptr<Texture> PatternPicture(int32_t patternId);

struct RavuPatternItemData {
    int32_t id = 0;
    std::shared_ptr<RavuPattern> pattern;  // null: built in
};

class RavuPatternPickerItem final : public Component, public IPoolItem<RavuPatternItemData> {
public:
    void Initialize(const RavuPatternItemData& newData) override;
    void OnClickSelect();
    void OnLongPressTooltip();  // of the level's own patterns
    void Copy();
    void Replace();
    void Delete();

private:
    DESCRIBED_PRIVATELY(RavuPatternPickerItem)

    Ref<Image> image;
    RavuPatternItemData data;
};
DESCRIBE(RavuPatternPickerItem, image, OnClickSelect, OnLongPressTooltip)

class RavuPatternPickerUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/ravu_pattern_picker";
    using Callback = std::function<void(int32_t patternId)>;

    using BaseUI::Open;
    void Open(Callback newCallback);
    void OpenWithSameCallback();  // after a pattern was cut out
    void UpdateUI();
    void Select(int32_t patternId);
    // Cuts out a new picture, for a new pattern or in place of the old one.
    void Capture(std::shared_ptr<RavuPattern> pattern);
    void OnClickCreate() { Capture(std::make_shared<RavuPattern>()); }
    void OnClickPastePattern();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RavuPatternPickerUI)

    Ref<Object> patternContainer;
    Ref<Button> pasteButton;

    Callback callback;
    std::optional<ItemPool<RavuPatternPickerItem, RavuPatternItemData>> patternPool;
};
DESCRIBE_DERIVED(
    RavuPatternPickerUI, BaseUI, patternContainer, pasteButton, OnClickCreate, OnClickPastePattern)

}
