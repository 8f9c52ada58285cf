// Objects to be used again, so that code that needs many short-lived ones allocates nothing after a while.
//
//     std::unique_ptr<SetValueAction> action = Pool::Get<SetValueAction>();
//     Pool::Free(std::move(action));
//
// What comes back is handed out as it is: prepare what you take. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

namespace Brastel {

class Pool {
public:
    // The last one that came back, or a new one.
    template <class T>
    static std::unique_ptr<T> Get() {
        Shelf<T>& shelf = ShelfOf<T>();
        if (shelf.available.empty()) {
            ++shelf.total;
            return std::make_unique<T>();
        }
        std::unique_ptr<T> object = std::move(shelf.available.back());
        shelf.available.pop_back();
        return object;
    }

    // An empty list with room from earlier uses.
    template <class T>
    static std::unique_ptr<std::vector<T>> GetList() {
        std::unique_ptr<std::vector<T>> list = Get<std::vector<T>>();
        list->clear();
        return list;
    }

    // Kept only where somebody has asked for a T.
    template <class T>
    static void Free(std::unique_ptr<T> object) {
        Shelf<T>& shelf = ShelfOf<T>();
        if (object && shelf.total > 0) shelf.available.push_back(std::move(object));
    }

    static void DumpInfo();  // to the log

private:
    struct ShelfBase {
        explicit ShelfBase(const std::type_info& type);
        virtual ~ShelfBase() = default;
        virtual size_t Available() const = 0;

        const std::type_info& type;
        int total = 0;  // ever made
    };
    template <class T>
    struct Shelf : ShelfBase {
        Shelf() : ShelfBase(typeid(T)) {}
        size_t Available() const override { return available.size(); }

        std::vector<std::unique_ptr<T>> available;
    };
    template <class T>
    static Shelf<T>& ShelfOf() {
        static Shelf<T> shelf;
        return shelf;
    }
    static std::vector<ShelfBase*>& Shelves();
};

// A list that came from the pool and goes back there.
template <class T>
class PooledList {
public:
    PooledList() = default;
    PooledList(PooledList&&) noexcept = default;
    ~PooledList() { Pool::Free(std::move(items)); }

    std::vector<T>& operator*() const { return *items; }
    std::vector<T>* operator->() const { return items.get(); }
    T& operator[](size_t index) const { return (*items)[index]; }
    auto begin() const { return items->begin(); }
    auto end() const { return items->end(); }

private:
    std::unique_ptr<std::vector<T>> items = Pool::GetList<T>();
};

}
