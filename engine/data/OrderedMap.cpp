#include "engine/data/OrderedMap.h"

#include <random>

namespace Brastel::Detail {

uint64_t keyFactor = 0;

void DrawKeyFactor() {
    static const uint64_t DRAWN = [] {
        std::random_device source;
        const uint64_t drawn = uint64_t(source()) << 32 | source();
        return keyFactor = drawn | 1;  // an odd one loses no bit of a key
    }();
    (void)DRAWN;
}

}
