// Where all objects of a course are, in a short text that forgives the last bits.
//
// Whoever puts objects into groups, or takes them out, moves each by a hair: places in a group are rounded
// anew. A digest would tell them apart, and so would places that are rounded first, as some lie on the edge.
// So they are summed up, each with a weight of its own, and sums may differ by what such rounding adds up to.
// Objects share a few sums by their ids, so that one that was really moved shows in a large level, too.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Brastel {

class CoursePlaces {
public:
    void Add(int32_t objectId, std::span<const double> numbers);  // the same ones for the same object
    std::string ToText() const;
    static bool AreSame(std::string_view text, std::string_view other);

private:
    // Two for each object: a way that one weighs as nothing weighs something in the other.
    static constexpr size_t SHARES = 8;
    std::array<double, 2 * SHARES> sums{};
    double squares = 0;
};

}
