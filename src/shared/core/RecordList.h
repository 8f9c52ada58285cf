// Lists and maps of records that others hold on to by identity: the game and the editors keep the very
// records of the level. Copying such a list copies its records, so that a copied level shares nothing with
// its source.
#pragma once

#include <memory>
#include <vector>

#include "engine/data/OrderedMap.h"

namespace Brastel {

// A copy of one record; kinds with subclasses say how in a method Copy.
template <class T>
std::shared_ptr<T> CopyRecord(const std::shared_ptr<T>& record) {
    if (!record) return nullptr;
    if constexpr (requires { record->Copy(); }) {
        return record->Copy();
    } else {
        return std::make_shared<T>(*record);
    }
}

template <class T>
class RecordList : public std::vector<std::shared_ptr<T>> {
public:
    using std::vector<std::shared_ptr<T>>::vector;

    RecordList() = default;
    RecordList(const RecordList& source) : std::vector<std::shared_ptr<T>>() {
        this->reserve(source.size());
        for (const std::shared_ptr<T>& record : source) this->push_back(CopyRecord(record));
    }
    RecordList(RecordList&&) noexcept = default;
    RecordList& operator=(RecordList source) noexcept {
        this->swap(source);
        return *this;
    }
};

template <class K, class T>
class RecordMap : public OrderedMap<K, std::shared_ptr<T>> {
public:
    RecordMap() = default;
    RecordMap(const RecordMap& source) : OrderedMap<K, std::shared_ptr<T>>() {
        this->Reserve(source.Count());
        for (const auto& [key, record] : source) this->Set(key, CopyRecord(record));
    }
    RecordMap(RecordMap&&) noexcept = default;
    RecordMap& operator=(const RecordMap& source) { return *this = RecordMap(source); }
    RecordMap& operator=(RecordMap&&) noexcept = default;
};

}
