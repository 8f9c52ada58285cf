// A set that keeps the order in which its values came, with a fast look-up.
#pragma once

#include <initializer_list>

#include "engine/data/OrderedMap.h"

namespace Brastel {

// Each value is the key of a map entry with an empty value, so order, duplicates and look-up are
// the map's doing and the set merely forwards to it.
template <class T>
class OrderedSet {
    struct Nothing {
        // Without members two of these are equal, so only the keys can make two maps, and with
        // them two sets, differ.
        bool operator==(const Nothing&) const = default;
    };
    using Map = OrderedMap<T, Nothing>;

public:
    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> values) {
        // A repeated value is no error: what Add returns is dropped.
        for (const T& value : values) Add(value);
    }

    size_t Count() const { return map.Count(); }
    bool IsEmpty() const { return map.IsEmpty(); }
    bool Has(typename Map::Key value) const { return map.Has(value); }
    bool Add(typename Map::Key value) { return map.Add(value, {}); }  // false: it was there
    bool Remove(typename Map::Key value) { return map.Remove(value); }
    void Clear() { map.Clear(); }
    bool operator==(const OrderedSet&) const = default;

    class Iterator {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using iterator_category = std::forward_iterator_tag;
        using reference = const T&;
        using pointer = const T*;

        Iterator() = default;
        explicit Iterator(decltype(std::declval<const Map&>().begin()) at) : at(at) {}
        // Only the key of the entry is handed out, as const, so a loop can't change a value behind
        // the map's back.
        const T& operator*() const { return at->key; }
        const T* operator->() const { return &at->key; }
        Iterator& operator++() {
            ++at;
            return *this;
        }
        // Gives the place before the step, hence the copy.
        Iterator operator++(int) {
            Iterator old = *this;
            ++*this;
            return old;
        }
        bool operator==(const Iterator&) const = default;

    private:
        decltype(std::declval<const Map&>().begin()) at;
    };
    Iterator begin() const { return Iterator(map.begin()); }
    Iterator end() const { return Iterator(map.end()); }

private:
    Map map;
};

}
