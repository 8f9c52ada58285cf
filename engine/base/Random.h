// Random numbers that need not be reproducible: sounds, shuffles, ids, secrets. The simulation draws from the
// game's own seeded generator instead.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Brastel::Random {

float Float(float lowest, float highest);  // both ends included
int32_t Int(int32_t lowest, int32_t end);  // end excluded; an empty range gives `lowest`
int32_t AnyInt();                          // the whole range of 32 bits

// A shuffled copy.
template <class T>
std::vector<T> Shuffled(std::vector<T> list) {
    for (size_t n = list.size(); n > 1; --n) std::swap(list[Int(0, int32_t(n))], list[n - 1]);
    return list;
}

// From the system's generator for secrets.
std::vector<uint8_t> SecureBytes(size_t count);
// 36 characters, lower case, with hyphens.
std::string Guid();

}
