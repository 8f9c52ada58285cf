// Rows that follow a ranking while it changes.
//
// When only the order is another, the rows move to their new places before everybody's eyes. What comes
// meanwhile waits, and of that only the newest counts.
//
//     ranking.emplace(*this, *rows, *layoutSorter, [](const TeamData& team) { return team.id; });
//     ranking->Set(teams);        // at once, whatever was moving
//     ranking->Update(newTeams);
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/lists/LayoutSorter.h"

namespace Brastel {

// T is a component and an IPoolItem<P>.
template <class T, class P>
class RankedRows {
public:
    // `idOf` tells who a record is about.
    RankedRows(
        Component& owner, Object& container, LayoutSorter& layoutSorter, std::function<int(const P&)> idOf,
        std::function<void(T&)> callback = nullptr)
        : owner(owner),
          layoutSorter(&layoutSorter),
          idOf(std::move(idOf)),
          pool(container, std::move(callback)) {}
    RankedRows(const RankedRows&) = delete;

    void Set(const std::vector<P>& records) {
        next.reset();
        updating.Stop();
        layoutSorter->Finish();
        Bind(records);
    }
    void Update(std::vector<P> records) {
        next = std::move(records);
        if (updating.HasEnded()) updating = owner.Run(ShowUpdates());
    }

    const std::vector<Ref<T>>& GetActiveItems() const { return pool.GetActiveItems(); }

    std::function<void()> onBound;  // the rows show other records

private:
    Routine ShowUpdates() {
        while (next) {
            const std::vector<P> records = *std::exchange(next, std::nullopt);
            const std::vector<int32_t> order = PlacesIn(records);
            if (LayoutSorter::IsValid(order)) {  // nobody has come or left
                RoutineHandle sort = layoutSorter->Sort(order, pool.siblingIndexOffset);
                co_await sort;
            }
            Bind(records);
            co_await NextFrame();
        }
    }
    // Where those who are shown now will stand; -1: nowhere.
    std::vector<int32_t> PlacesIn(const std::vector<P>& records) const {
        std::vector<int32_t> places;
        for (int id : shown) {
            auto found = std::ranges::find(records, id, idOf);
            places.push_back(found == records.end() ? -1 : int32_t(found - records.begin()));
        }
        return places;
    }
    void Bind(const std::vector<P>& records) {
        shown.clear();
        std::ranges::transform(records, std::back_inserter(shown), idOf);
        pool.Set(records, true);
        if (onBound) onBound();
    }

    Component& owner;
    Ref<LayoutSorter> layoutSorter;
    std::function<int(const P&)> idOf;
    ItemPool<T, P> pool;
    std::vector<int> shown;
    std::optional<std::vector<P>> next;
    RoutineHandle updating;
};

}
