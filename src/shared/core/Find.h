// Look-ups that the records share.
#pragma once

#include <functional>
#include <iterator>
#include <string>
#include <vector>

namespace Brastel {

// The first element whose member (a field or a method without arguments) has that value, or null.
template <class List, class Member, class Value>
auto* FindBy(List& list, Member member, const Value& value) {
    for (auto& element : list) {
        if (std::invoke(member, element) == value) return &element;
    }
    return static_cast<decltype(&*std::begin(list))>(nullptr);
}

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    for (const auto& element : list) {
        if (element == value) return true;
    }
    return false;
}

// Where the record with that id stands in a ranking that may not have been loaded yet.
inline constexpr int POSITION_MISSING = -1, POSITION_NOT_READY = -2;

template <class T>
int PositionOf(const std::string& id, const std::vector<T>* ranking) {
    if (!ranking) return POSITION_NOT_READY;
    for (size_t i = 0; i < ranking->size(); ++i) {
        if ((*ranking)[i].id == id) return static_cast<int>(i);
    }
    return POSITION_MISSING;
}

}
