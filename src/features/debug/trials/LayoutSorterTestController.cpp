/*
 * Lets rows glide to new places after positions are typed in. `players` holds the data and `shown`
 * the order on the screen; the two are matched by playerId. A click writes the positions into
 * `players`, and Sort moves the rows and only then brings `shown` up to date.
 */
#include "src/features/debug/trials/LayoutSorterTestController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/FieldText.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

REGISTER_COMPONENT(LayoutSorterTestPlayerItem)
REGISTER_COMPONENT(LayoutSorterTestController)

using PlayerData = LayoutSorterTestPlayerItemData;

void LayoutSorterTestPlayerItem::Initialize(const PlayerData& player) {
    // Position 0 reads "1.", and any negative one "--".
    positionLabel->SetText(player.position < 0 ? "--" : std::to_string(player.position + 1) + ".");
    displayNameLabel->SetText(player.displayName);
}

LayoutSorterTestController::Players LayoutSorterTestController::Sorted(Players players) {
    // Stable, so players with equal sort values keep their order in `players`.
    std::ranges::stable_sort(
        players, {}, [](const PlayerData& player) { return SortValueOf(player.position); });
    return players;
}

void LayoutSorterTestController::OnStart() {
    itemPool.emplace(*itemContainer);
    players = {{1, "Ana", 1}, {2, "Ben", 0}, {3, "Cleo", 3}, {4, "Dan", 2}};
    shown = Sorted(players);
    itemPool->Set(shown);
}

void LayoutSorterTestController::OnClickSort() {
    // While rows are moving, `shown` still has the old order, so a click would match positions to
    // the wrong rows.
    if (!sorting.HasEnded()) return;
    std::vector<int32_t> positions;
    if (!ParseField(orderInputField->Text(), positions) || positions.size() != shown.size())
        return Log::Error("type a position for each row: 3, 2, 1, 0");
    // The rows begin as Ben, Ana, Dan, Cleo. Typing "3, 2, 1, 0" gives Ben 3, Ana 2, Dan 1 and
    // Cleo 0, which turns the list upside down.
    for (size_t row = 0; row < shown.size(); ++row) {
        FindBy(players, &PlayerData::playerId, shown[row].playerId)->position = positions[row];
    }
    sorting = Run(Sort(Sorted(players)));
}

Routine LayoutSorterTestController::Sort(Players sorted) {
    std::vector<int32_t> order;
    for (const PlayerData& player : shown) {
        const PlayerData* target = FindBy(sorted, &PlayerData::playerId, player.playerId);
        // The distance from the start of `sorted` is the row to move to, so order[0] is the new
        // place of the row now on top.
        order.push_back(int32_t(target - sorted.data()));
    }
    const RoutineHandle moving = layoutSorter->Sort(order);
    co_await moving;
    // Waits for the movement to end, since the rows must keep their content while they travel.
    shown = sorted;
    itemPool->Set(shown, true);
}

}
