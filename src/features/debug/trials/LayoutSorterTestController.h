// Rows of standings that change their places: `brastel -trial layout_sorter`.
#pragma once

#include <optional>

#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/lists/LayoutSorter.h"

namespace Brastel {

struct LayoutSorterTestPlayerItemData {
    int playerId;
    std::string displayName;
    int position;  // 0 is the first; below, there is none
};

class LayoutSorterTestPlayerItem final : public Component, public IPoolItem<LayoutSorterTestPlayerItemData> {
public:
    void Initialize(const LayoutSorterTestPlayerItemData& player) override;

private:
    DESCRIBED_PRIVATELY(LayoutSorterTestPlayerItem)

    Ref<Label> positionLabel, displayNameLabel;
};
DESCRIBE(LayoutSorterTestPlayerItem, positionLabel, displayNameLabel)

class LayoutSorterTestController final : public Component {
public:
    // Gives the players the typed positions, "3, 2, 1, 0" for the rows from the top.
    void OnClickSort();

    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(LayoutSorterTestController)
    using Players = std::vector<LayoutSorterTestPlayerItemData>;
    static Players Sorted(Players players);
    Routine Sort(Players sorted);

    Ref<TextField> orderInputField;
    Ref<Object> itemContainer;
    Ref<LayoutSorter> layoutSorter;

    std::optional<ItemPool<LayoutSorterTestPlayerItem, LayoutSorterTestPlayerItemData>> itemPool;
    Players players;  // by their ids
    Players shown;    // in the order of the rows
    RoutineHandle sorting;
};
DESCRIBE(LayoutSorterTestController, orderInputField, itemContainer, layoutSorter, OnClickSort)

}
