// What a screen has fetched from the backend for one of its lists, and whether there is more to fetch.
#pragma once

#include <utility>

namespace Brastel {

template <class T>
class CacheValue {
public:
    const T& Value() const { return value; }
    T& Value() { return value; }
    void SetValue(T newValue) {
        value = std::move(newValue);
        fetched = hasValue = true;
    }
    // A fetch found nothing.
    void SetNoValue() {
        fetched = allFetched = true;
        hasValue = false;
    }
    void Clear() { *this = {}; }
    bool HasValue() const { return hasValue; }

    bool fetched = false;     // a fetch has completed, with or without a value
    bool allFetched = false;  // there is nothing more

private:
    T value{};
    bool hasValue = false;
};

}
