// Values in rows and columns.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

class Grid {
public:
    Grid(int rows, int columns) : rows(rows), columns(columns), cells(size_t(rows) * size_t(columns)) {}

    int Rows() const { return rows; }
    int Columns() const { return columns; }
    int& At(int row, int column) { return cells[size_t(row) * size_t(columns) + size_t(column)]; }
    int At(int row, int column) const { return const_cast<Grid&>(*this).At(row, column); }

    // A line for each row; the delimiter follows every value.
    std::string ToString(std::string_view delimiter) const;

private:
    int rows, columns;
    std::vector<int> cells;
};

// Large enough for both: `dest` begins at (0, 0), `source` at the given place, which may be negative, and
// covers what lies beneath it. Cells of neither are 0.
Grid MergeGrids(const Grid& source, const Grid& dest, int destCol, int destRow);

}
