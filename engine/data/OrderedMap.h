// A map that keeps the order in which its keys came, with a look-up as fast as a hash table's.
//
//     for (auto& [cell, tile] : tiles) ...
//
// Setting a key again keeps its place; removing one keeps the order of the rest and is allowed during a walk.
// Adding may move the values: hold no pointers to them across it, and don't add during a walk.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Error.h"

namespace Brastel {

namespace Detail {

// Spreads the keys over the tables. Keys may come from strangers, who must not know which of them start at
// the same place: it is drawn once in each process, before the first table.
extern uint64_t keyFactor;
void DrawKeyFactor();

}

template <class K, class V>
class OrderedMap {
public:
    struct Entry {
        K key;  // never change it in place
        V value;
        bool operator==(const Entry&) const = default;
    };
    using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) Set(entry.key, entry.value);
    }

    size_t Count() const { return count; }
    bool IsEmpty() const { return count == 0; }
    bool Has(Key key) const { return FindSlot(key) >= 0; }

    // Null when the key is missing.
    V* Find(Key key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(Key key) const {
        int slot = FindSlot(key);
        return slot < 0 ? nullptr : &slots[slot].value;
    }
    const V& At(Key key) const {
        if (const V* value = Find(key)) return *value;
        throw MissingValueError("a map lacks the key that was asked for");
    }
    V& At(Key key) { return const_cast<V&>(std::as_const(*this).At(key)); }
    V GetOr(Key key, V otherwise) const {
        const V* value = Find(key);
        return value ? *value : std::move(otherwise);
    }

    // Made with its default value when it is missing.
    V& operator[](Key key) {
        int slot = FindSlot(key);
        return slot < 0 ? Append(key, V{}) : slots[slot].value;
    }
    void Set(Key key, V value) {
        if (V* old = Find(key)) {
            *old = std::move(value);
        } else {
            Append(key, std::move(value));
        }
    }
    // Leaves a value that is there already, and says so with false.
    bool Add(Key key, V value) {
        if (Has(key)) return false;
        Append(key, std::move(value));
        return true;
    }
    bool Remove(Key key) {
        int slot = FindSlot(key);
        if (slot < 0) return false;
        slots[slot].value = V{};
        slots[slot].alive = false;
        --count;
        return true;
    }
    void Clear() {
        slots.clear();
        std::ranges::fill(table, 0);
        count = 0;
    }
    void Reserve(size_t size) {
        slots.reserve(size);
        if (size * 2 > table.size()) Rebuild(size);
    }

    bool operator==(const OrderedMap& other) const {
        return count == other.count && std::equal(begin(), end(), other.begin());
    }

private:
    struct Slot : Entry {
        bool alive = true;
    };

public:
    template <class Element, class Stored>
    class Iterator {
    public:
        using value_type = Entry;
        using difference_type = std::ptrdiff_t;
        using iterator_category = std::forward_iterator_tag;
        using reference = Element&;
        using pointer = Element*;

        Iterator() = default;
        Iterator(Stored* at, Stored* last) : at(at), last(last) { SkipRemoved(); }
        Element& operator*() const { return *at; }
        Element* operator->() const { return at; }
        Iterator& operator++() {
            ++at;
            SkipRemoved();
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++*this;
            return old;
        }
        bool operator==(const Iterator& other) const { return at == other.at; }

    private:
        void SkipRemoved() {
            while (at != last && !at->alive) ++at;
        }
        Stored *at = nullptr, *last = nullptr;
    };
    auto begin() { return Iterator<Entry, Slot>(slots.data(), slots.data() + slots.size()); }
    auto end() { return Iterator<Entry, Slot>(slots.data() + slots.size(), slots.data() + slots.size()); }
    auto begin() const {
        return Iterator<const Entry, const Slot>(slots.data(), slots.data() + slots.size());
    }
    auto end() const {
        return Iterator<const Entry, const Slot>(slots.data() + slots.size(), slots.data() + slots.size());
    }

private:
    // Where the search for a key starts: the upper bits of the product, as many as the table has.
    size_t Start(Key key) const {
        const uint64_t product = std::hash<std::remove_cvref_t<Key>>()(key) * Detail::keyFactor;
        return size_t(product >> std::countl_zero(uint64_t(table.size() - 1)));
    }
    int FindSlot(Key key) const {
        if (table.empty()) return -1;
        for (size_t n = Start(key); table[n] != 0; n = (n + 1) & (table.size() - 1)) {
            const Slot& slot = slots[table[n] - 1];
            if (slot.alive && slot.key == key) return table[n] - 1;
        }
        return -1;
    }
    V& Append(Key key, V value) {
        if ((slots.size() + 1) * 2 > table.size()) Rebuild(count + 1);
        slots.push_back({{K(key), std::move(value)}});
        ++count;
        Enter(slots.size() - 1);
        return slots.back().value;
    }
    void Enter(size_t slot) {
        size_t n = Start(slots[slot].key);
        while (table[n] != 0) n = (n + 1) & (table.size() - 1);
        table[n] = int32_t(slot) + 1;
    }
    // Drops what was removed, and makes the table large enough.
    void Rebuild(size_t size) {
        if (table.empty()) Detail::DrawKeyFactor();
        std::erase_if(slots, [](const Slot& slot) { return !slot.alive; });
        size_t length = std::max<size_t>(table.size(), 8);
        while (length < size * 3) length *= 2;
        table.assign(length, 0);
        for (size_t n = 0; n < slots.size(); ++n) Enter(n);
    }

    std::vector<Slot> slots;     // in order of arrival, removed ones among them
    std::vector<int32_t> table;  // by hash: a slot's index + 1, or 0; at least half of it is 0
    size_t count = 0;
};

}
