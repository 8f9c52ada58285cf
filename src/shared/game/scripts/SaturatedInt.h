// The whole number that scripts get from a float.
#pragma once

#include <cmath>
#include <cstdint>

namespace Brastel {

// Toward zero; the nearest there is for what is too large, except that infinity gives the lowest and NaN 0.
inline int32_t SaturatedInt(double value) {
    if (std::isnan(value)) return 0;
    if (value == INFINITY || value <= INT32_MIN) return INT32_MIN;
    return value >= INT32_MAX ? INT32_MAX : int32_t(value);
}

}
