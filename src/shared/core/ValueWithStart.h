// A value under edit, with the one that it had when editing began.
#pragma once

#include <utility>

namespace Brastel {

template <class T>
struct ValueWithStart {
    T value{}, startValue{};
    bool hasValue = false;

    void Initialize(const T& newValue) {
        value = startValue = newValue;
        hasValue = true;
    }
    void Clear() { *this = {}; }
};

}
