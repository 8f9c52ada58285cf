// Lets the player choose one of any list of things.
//
//     Dialogs::Get<GenericPickerUI>().Open(choices, [](const std::any& value) { ... }, true);
#pragma once

#include <any>
#include <optional>

#include "engine/controls/ScrollView.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

struct GenericItemData {
    std::string text, detail;              // the detail is a second line; each may be empty
    std::shared_ptr<const Sprite> sprite;  // may be null
    std::any value;                        // what the callback gets
};

class GenericItem final : public Component, public IPoolItem<GenericItemData> {
public:
    void Initialize(const GenericItemData& newData) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(GenericItem)

    Ref<Label> label, detailLabel;
    Ref<Image> image;
    GenericItemData data;
};
DESCRIBE(GenericItem, label, detailLabel, image, OnClickSelect)

class GenericPickerUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/generic_picker";
    using Callback = std::function<void(const std::any& value)>;

    using BaseUI::Open;
    // As rows below each other, else as a grid. Closing it without a choice runs no callback.
    void Open(const std::vector<GenericItemData>& datas, Callback newCallback, bool list);
    void Select(const std::any& value);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(GenericPickerUI)

    Ref<ScrollView> listContainer, gridContainer;

    std::optional<ItemPool<GenericItem, GenericItemData>> listItemPool, gridItemPool;
    Callback callback;
};
DESCRIBE_DERIVED(GenericPickerUI, BaseUI, listContainer, gridContainer)

}
