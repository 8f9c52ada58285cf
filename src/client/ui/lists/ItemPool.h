// Shows a list of records through row views: components that can each show one record. Views are reused by
// position, the first one is copied when more are needed, and those left over are hidden, never destroyed.
//
//     class FriendRow : public Component, public IPoolItem<Friend> { ... };
//     rows.emplace(*friendList->object, [this](FriendRow& row) { ... });
//     rows->Set(friends);
//
// A row that has a pool of its own makes it in Initialize, when it first needs it: a copied row then gets one
// over its own views.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/content/Template.h"
#include "engine/object/Object.h"
#include "src/shared/core/ObjectExtensions.h"

namespace Brastel {

template <class P>
class IPoolItem {
public:
    virtual ~IPoolItem() = default;
    virtual void Initialize(const P& data) = 0;
};

// T is a component and an IPoolItem<P>.
template <class T, class P>
class ItemPool {
public:
    using Callback = std::function<void(T&)>;

    // Finds the row views among the container's children, or anywhere in it. The callback gets every row
    // after it was bound to a record.
    explicit ItemPool(Object& container, Callback callback = nullptr, bool directChildren = false)
        : callback(std::move(callback)) {
        std::vector<T*> found;
        if (directChildren) {
            found = GetComponentsInDirectChildren<T>(container);
        } else {
            container.CollectInTree(found, true);
        }
        if (found.empty()) {
            Log::Error("ItemPool found no items of type " + TypeName(typeid(T)) + " in " + container.name);
            return;
        }
        for (T* item : found) {
            items.push_back(item);
            item->object->SetActive(false);
        }
        siblingIndexOffset = found.front()->object->ChildIndex();
        rows = found.front()->object->Parent();
    }
    // Copies every row view from the template: with the first one comes all that it holds.
    ItemPool(Object& container, std::shared_ptr<Template> row)
        : ItemPool((row->Instantiate(container), container), nullptr, true) {
        source = std::move(row);
    }

    // With sortItems the views also take the order of the list among the container's children.
    void Set(const std::vector<P>& list, bool sortItems = false) {
        const size_t count = items.size();
        activeItems.clear();
        for (size_t n = 0; n < list.size(); ++n) {
            if (n >= count) {
                if (!CreateItem(list[n])) break;
            } else if (T* item = items[n].Get()) {
                item->object->SetActive(true);
                if (sortItems) item->object->SetChildIndex(int(n) + siblingIndexOffset);
                Bind(*item, list[n]);
            }
        }
        for (size_t n = list.size(); n < count; ++n) Hide(items[n]);
    }

    // Shows one record more, in a hidden view or a new one, as the container's last child. Null when there is
    // no view to copy.
    T* Add(const P& record) {
        for (const Ref<T>& item : items) {
            if (!item || item->object->IsActive()) continue;
            T& row = *item;
            row.object->SetActive(true);
            row.object->SetChildIndex(int(rows->Children().size()));
            Bind(row, record);
            return &row;
        }
        return CreateItem(record);
    }
    void AddRange(const std::vector<P>& list) {
        for (const P& record : list) Add(record);
    }

    void Reset() {
        for (const Ref<T>& item : items) Hide(item);
        activeItems.clear();
    }

    const std::vector<Ref<T>>& Items() const { return items; }
    const std::vector<Ref<T>>& GetActiveItems() const { return activeItems; }  // in the order of the records

    int siblingIndexOffset = 0;  // where the first row view stands among the children

private:
    T* CreateItem(const P& record) {
        if (items.empty() || !items.front()) {
            Log::Error("an ItemPool without items of type " + TypeName(typeid(T)) + " can't show a record");
            return nullptr;
        }
        const Object& view = source ? source->Source() : *items.front()->object;
        T& item = *view.Clone(*rows)->template Get<T>();
        items.push_back(&item);
        Bind(item, record);
        return &item;
    }
    void Bind(T& item, const P& record) {
        item.Initialize(record);
        activeItems.push_back(&item);
        if (callback) callback(item);
    }
    static void Hide(const Ref<T>& item) {
        if (item) item->object->SetActive(false);
    }

    Ref<Object> rows;                  // holds them: the container, or the content of a list in it
    std::shared_ptr<Template> source;  // null: the first one is copied
    Callback callback;
    std::vector<Ref<T>> items, activeItems;
};

}
