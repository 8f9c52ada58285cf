// A long list that shares what it can with an earlier one: the history keeps a hundred states of a level that
// hardly differ.
//
// The list is cut into pieces behind certain cells, wherever these stand. So a change, insertion or removal
// touches the piece around it, and all others are found again in the list before.
#pragma once

#include <algorithm>
#include <memory>
#include <ranges>
#include <vector>

#include "engine/base/Vector.h"

namespace Brastel {

inline Vector2Int CellOf(Vector2Int cell) { return cell; }

// Records have a cell, which CellOf gives, and can be compared.
template <class T>
class SharedPieces {
public:
    using Piece = std::shared_ptr<const std::vector<T>>;

    class Builder {
    public:
        explicit Builder(const SharedPieces& earlier) : earlier(earlier) {}

        void Add(const T& record) {
            piece.push_back(record);
            if (EndsPiece(CellOf(record))) EndPiece();
        }
        SharedPieces Finish() {
            if (!piece.empty()) EndPiece();
            return std::move(result);
        }

    private:
        void EndPiece() {
            auto isThis = [&](const Piece& known) { return *known == piece; };
            const std::vector<Piece>& known = earlier.pieces;
            auto found =
                next < known.size() && isThis(known[next])
                    ? known.begin() + std::ptrdiff_t(next)
                    : std::find_if(
                          known.begin() + std::ptrdiff_t(std::min(next, known.size())), known.end(), isThis);
            if (found != known.end()) {
                result.pieces.push_back(*found);
                next = size_t(found - known.begin()) + 1;
            } else {
                result.pieces.push_back(std::make_shared<const std::vector<T>>(piece));
            }
            piece.clear();
        }

        const SharedPieces& earlier;
        size_t next = 0;  // where the list before most likely goes on
        std::vector<T> piece;
        SharedPieces result;
    };

    template <class Call>
    void ForEach(Call&& call) const {
        for (const Piece& piece : pieces) {
            for (const T& record : *piece) call(record);
        }
    }
    // What stands in pieces that the other list lacks: all that differs is among it.
    template <class Call>
    void ForEachBeyond(const SharedPieces& other, Call&& call) const {
        std::vector<const void*> known;
        for (const Piece& piece : other.pieces) known.push_back(piece.get());
        std::ranges::sort(known);
        for (const Piece& piece : pieces) {
            if (std::ranges::binary_search(known, static_cast<const void*>(piece.get()))) continue;
            for (const T& record : *piece) call(record);
        }
    }
    size_t Count() const {
        size_t count = 0;
        for (const Piece& piece : pieces) count += piece->size();
        return count;
    }
    bool operator==(const SharedPieces&) const = default;  // the very same pieces

    std::vector<Piece> pieces;

private:
    static constexpr uint32_t MEAN_LENGTH = 256;
    static bool EndsPiece(Vector2Int cell) {
        const uint32_t mixed = (uint32_t(cell.x) * 0x9E3779B1u) ^ (uint32_t(cell.y) * 0x85EBCA77u);
        return (mixed ^ mixed >> 15) * 0x2C1B3C6Du >> 16 < 0x10000 / MEAN_LENGTH;
    }
};

}
