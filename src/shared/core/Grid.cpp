/*
 * Writes a grid as text, row by row, and lays two grids over each other in a new one that is large
 * enough for both.
 */
#include "src/shared/core/Grid.h"

#include <algorithm>

namespace Brastel {

std::string Grid::ToString(std::string_view delimiter) const {
    std::string text;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            text += std::to_string(At(row, column));
            // The delimiter also follows the last number of a row.
            text += delimiter;
        }
        text += '\n';
    }
    return text;
}

Grid MergeGrids(const Grid& source, const Grid& dest, int destCol, int destRow) {
    // A negative position moves the origin: a 2x2 source at row -1, column 1 of a 2x2 dest gives 3
    // rows and 3 columns, with dest starting at row 1.
    const int firstRow = std::min(destRow, 0), firstColumn = std::min(destCol, 0);
    Grid merged(
        std::max(destRow + source.Rows(), dest.Rows()) - firstRow,
        std::max(destCol + source.Columns(), dest.Columns()) - firstColumn);
    auto lay = [&](const Grid& grid, int atRow, int atColumn) {
        for (int row = 0; row < grid.Rows(); ++row) {
            for (int column = 0; column < grid.Columns(); ++column) {
                merged.At(row + atRow - firstRow, column + atColumn - firstColumn) = grid.At(row, column);
            }
        }
    };
    lay(dest, 0, 0);
    // Laid last, so source wins where both overlap.
    lay(source, destRow, destCol);
    return merged;
}

}
