// Shows a list of any length through row views, as ItemPool does with a short one. Only rows in view exist:
// a thousand runs cost no more than a dozen.
//
//     <LongList id="runList" row="rows/run"/>
//
//     runs.emplace(*runList->object);   // LongList<RunItem, RunItemData>
//     runs->Set(records);
//
// A row is bound to its record in the frame in which it comes into view.
#pragma once

#include <vector>

#include "engine/base/Error.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/lists/RowWindow.h"

namespace Brastel {

// T is a component and an IPoolItem<P>.
template <class T, class P>
class LongList {
public:
    explicit LongList(Object& container) : window(container.GetInTree<RowWindow>(true)) {
        if (!window) throw MissingValueError(container.name + " has no RowWindow");
        window->SetBind([this](Object& view, int row) { view.Get<T>()->Initialize(records[size_t(row)]); });
    }
    LongList(const LongList&) = delete;

    void Set(std::vector<P> list) {
        records = std::move(list);
        window->SetCount(int(records.size()));
    }
    void AddRange(const std::vector<P>& list) {
        records.insert(records.end(), list.begin(), list.end());
        window->Extend(int(records.size()));
    }
    void Reset() { Set({}); }

    const std::vector<P>& Records() const { return records; }
    // The views of those in view, from the top.
    std::vector<T*> GetActiveItems() const {
        std::vector<T*> items;
        for (const RowWindow::View& view : window->Views()) {
            if (view.row >= 0) items.push_back(view.object->template Get<T>());
        }
        return items;
    }

private:
    Ref<RowWindow> window;
    std::vector<P> records;
};

}
