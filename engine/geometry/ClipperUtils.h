// Polygon clipping: union, difference and inflation of path sets, and the way there and back.
//
// Clipping works in doubles at four decimals and reads path sets by the even-odd rule. Results are trees:
// outer contours at the top, their holes below them, islands below those. Outer contours run
// counter-clockwise, holes clockwise.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/geometry/Path.h"

namespace Brastel {

struct PointD {
    double x = 0, y = 0;
    bool operator==(const PointD&) const = default;
};
using PathD = std::vector<PointD>;
using PathsD = std::vector<PathD>;

struct PolyPathD {
    PathD polygon;
    std::vector<PolyPathD> children;
    bool isHole = false;
};
// The root holds no polygon of its own.
using PolyTreeD = PolyPathD;

// The form that Triangulator takes: the outer contour first, then its holes.
struct FlatPolygon {
    std::vector<float> coordinates;
    std::vector<int32_t> holeIndices;
};

namespace ClipperUtils {

inline constexpr int PRECISION = 4;

PathD ToPath(const Path& points);
PathsD ToPaths(const Paths& paths);
Path FromPath(const PathD& path);
Paths FromPaths(const PathsD& paths);

// What can't be clipped (a value that is not finite or out of range) gives nothing, and a line in the log.
PolyTreeD Union(const PathsD& subject, const PathsD& clip = {}, int precision = PRECISION);
PolyTreeD Difference(const PathsD& subject, const PathsD& clip, int precision = PRECISION);
// Moves outlines outwards, or inwards for a negative distance; corners stay sharp up to twice the distance.
PathsD Inflate(const PathsD& paths, double distance);

// All paths as one polygon: the first is the outer contour, the others are its holes.
FlatPolygon Flatten(const PathsD& paths);
// One polygon for each outer contour at any depth, with its own holes only; islands come after the contour
// around them.
std::vector<FlatPolygon> Flatten(const PolyTreeD& tree);
void FlattenRecursive(const PolyPathD& outer, std::vector<FlatPolygon>& result);
std::vector<Paths> FlattenToPaths(const PolyTreeD& tree);
void FlattenToPathsRecursive(const PolyPathD& outer, std::vector<Paths>& result);

// Write a tree to the log.
void ShowPolyTreeStructure(const PolyTreeD& tree);
void ShowPolyPathStructure(const PolyPathD& path, int level);

}
}
