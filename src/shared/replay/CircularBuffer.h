// A queue of fixed size whose items are made once and filled again and again.
//
//     Snapshot& next = snapshots.Next();  // the place behind the newest
//     next.Read(...);                     // may fail: nothing has been added yet
//     snapshots.Push();
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "src/shared/replay/ReplayErrors.h"

namespace Brastel {

template <class T>
class CircularBuffer {
public:
    explicit CircularBuffer(int size) : TotalSize(size), values(size_t(size)) {}

    const int TotalSize;
    int CurrentSize = 0;  // to be read only

    bool IsEmpty() const { return CurrentSize == 0; }
    bool IsFull() const { return CurrentSize == TotalSize; }
    void Clear() { CurrentSize = startIndex = 0; }

    T& Next() {
        if (IsFull()) throw StateError("CircularBuffer is full");
        return At(CurrentSize);
    }
    void Push() {
        Next();
        ++CurrentSize;
    }
    void Push(T value) {
        Next() = std::move(value);
        ++CurrentSize;
    }
    // Removes the oldest. It stays as it is until its place is used again.
    T& Pop() {
        if (IsEmpty()) throw StateError("CircularBuffer is empty");
        T& oldest = At(0);
        startIndex = (startIndex + 1) % TotalSize;
        --CurrentSize;
        return oldest;
    }
    // 0 is the oldest.
    T& operator[](int index) {
        if (index < 0 || index >= CurrentSize) {
            throw IndexError("Index out of range " + std::to_string(index));
        }
        return At(index);
    }

private:
    T& At(int index) { return values[size_t((startIndex + index) % TotalSize)]; }

    std::vector<T> values;
    int startIndex = 0;
};

}
