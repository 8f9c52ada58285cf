// The lap times of a run, in milliseconds.
//
// A level, its entry in the player's library and its author's run hold one and the same list: a change
// through one of them is seen by all. Copying makes a list of its own.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace Brastel {

class Json;

class LapTimes {
public:
    using List = std::vector<int64_t>;

    LapTimes(List times = {}) : list(std::make_shared<List>(std::move(times))) {}
    LapTimes(const LapTimes& source) : LapTimes(*source.list) {}
    LapTimes& operator=(const LapTimes& source) {
        list = std::make_shared<List>(*source.list);
        return *this;
    }
    // One list for both from now on.
    void ShareWith(const LapTimes& other) { list = other.list; }

    bool operator==(const LapTimes& other) const { return *list == *other.list; }
    bool operator==(const List& other) const { return *list == other; }

    operator const List&() const { return *list; }
    List& operator*() { return *list; }
    const List& operator*() const { return *list; }
    List* operator->() { return list.get(); }
    const List* operator->() const { return list.get(); }

private:
    std::shared_ptr<List> list;  // never null
};

void FromJson(const Json& json, LapTimes& times);
Json ToJson(const LapTimes& times);

}
