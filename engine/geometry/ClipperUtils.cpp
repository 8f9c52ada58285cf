/*
 * Carries path sets over to Clipper2 and back, runs boolean operations and offsetting there, and
 * breaks the resulting trees into polygons for later stages. Union and Difference go through Clip;
 * Clip and Inflate run inside Guarded, so a failure ends as an empty result and a warning, not as
 * an exception. A usual route is ToPaths, Union, then Flatten for float coordinates or
 * FlattenToPaths for engine paths. The functions share no state.
 */
#include "engine/geometry/ClipperUtils.h"

#include <clipper2/clipper.h>

#include <string>

#include "engine/base/Log.h"

namespace Brastel::ClipperUtils {

namespace {

// The outer list is made at full size first, so that result[n] exists; an empty path stays in its
// place as an empty path.
Clipper2Lib::PathsD ToLibrary(const PathsD& paths) {
    Clipper2Lib::PathsD result(paths.size());
    for (size_t n = 0; n < paths.size(); ++n) {
        result[n].reserve(paths[n].size());
        for (PointD p : paths[n]) result[n].emplace_back(p.x, p.y);
    }
    return result;
}

PathD FromLibrary(const Clipper2Lib::PathD& path) {
    PathD result;
    result.reserve(path.size());
    for (const auto& p : path) result.push_back({p.x, p.y});
    return result;
}

// Copies the tree depth first into plain values, so nothing of the library's tree is needed once
// this returns.
PolyPathD FromLibrary(const Clipper2Lib::PolyPathD& path) {
    PolyPathD result{FromLibrary(path.Polygon()), {}, path.IsHole()};
    result.children.reserve(path.Count());
    for (const auto& child : path) result.children.push_back(FromLibrary(*child));
    return result;
}

template <class Result, class Call>
Result Guarded(Call&& call) {
    // An exception derived from std::exception ends here. The caller gets a value-initialised
    // Result, which looks the same as a valid empty result, so the log alone tells the two apart.
    try {
        return call();
    } catch (const std::exception& error) {
        Log::Warning(std::string("a shape could not be clipped: ") + error.what());
        return {};
    }
}

// Has to run before the library sees the points: Clipper2 scales and rounds them to 64-bit
// integers, and infinity or NaN has no such integer.
bool IsFinite(const PathsD& paths) {
    for (const PathD& path : paths) {
        for (PointD p : path) {
            if (!std::isfinite(p.x) || !std::isfinite(p.y)) return false;
        }
    }
    return true;
}

PolyTreeD Clip(Clipper2Lib::ClipType type, const PathsD& subject, const PathsD& clip, int precision) {
    return Guarded<PolyTreeD>([&] {
        if (!IsFinite(subject) || !IsFinite(clip)) throw std::range_error("a point is not finite");
        Clipper2Lib::PolyTreeD tree;
        // Coordinates snap to a grid of 10^-precision: at precision 4, 1.23456 comes back as
        // 1.2346, and details smaller than a step can vanish.
        Clipper2Lib::BooleanOp(
            type, Clipper2Lib::FillRule::EvenOdd, ToLibrary(subject), ToLibrary(clip), tree, precision);
        PolyTreeD result = FromLibrary(tree);
        // The root stands for the space around the outer contours, so it is marked as no hole
        // whatever was copied.
        result.isHole = false;
        return result;
    });
}

void Append(const PathD& path, std::vector<float>& coordinates) {
    for (PointD p : path) {
        coordinates.push_back(static_cast<float>(p.x));
        coordinates.push_back(static_cast<float>(p.y));
    }
}

}

PathD ToPath(const Path& points) {
    PathD path;
    path.reserve(points.size());
    for (Vector2 p : points) path.push_back({p.x, p.y});
    return path;
}

PathsD ToPaths(const Paths& paths) {
    PathsD result;
    result.reserve(paths.size());
    for (const Path& path : paths) result.push_back(ToPath(path));
    return result;
}

Path FromPath(const PathD& path) {
    Path points;
    points.reserve(path.size());
    for (PointD p : path) points.emplace_back(static_cast<float>(p.x), static_cast<float>(p.y));
    return points;
}

Paths FromPaths(const PathsD& paths) {
    Paths result;
    result.reserve(paths.size());
    for (const PathD& path : paths) result.push_back(FromPath(path));
    return result;
}

// Even-odd applies within subject and within clip separately. Two overlapping squares in subject
// cancel where they overlap; one in subject and one in clip merge. With an empty clip this just
// resolves subject by itself.
PolyTreeD Union(const PathsD& subject, const PathsD& clip, int precision) {
    return Clip(Clipper2Lib::ClipType::Union, subject, clip, precision);
}

PolyTreeD Difference(const PathsD& subject, const PathsD& clip, int precision) {
    return Clip(Clipper2Lib::ClipType::Difference, subject, clip, precision);
}

PathsD Inflate(const PathsD& paths, double distance) {
    return Guarded<PathsD>([&] {
        if (!IsFinite(paths) || !std::isfinite(distance)) throw std::range_error("a value is not finite");
        PathsD result;
        // The tip of a mitred corner lies distance / sin(angle / 2) away. At 90 degrees that is
        // 1.41 times the distance and stays sharp; below 60 degrees it passes the limit of 2.0 and
        // is cut off.
        for (const auto& path : Clipper2Lib::InflatePaths(
                 ToLibrary(paths), distance, Clipper2Lib::JoinType::Miter, Clipper2Lib::EndType::Polygon, 2.0,
                 PRECISION)) {
            result.push_back(FromLibrary(path));
        }
        return result;
    });
}

FlatPolygon Flatten(const PathsD& paths) {
    FlatPolygon flat;
    for (const PathD& path : paths) {
        // Compared by address, not by content, so a later path equal to the first still counts as
        // a hole. Indices count points, not floats: after an outer contour of 4 points, 8 floats,
        // the first hole starts at 4.
        if (&path != &paths.front()) {
            flat.holeIndices.push_back(static_cast<int32_t>(flat.coordinates.size() / 2));
        }
        Append(path, flat.coordinates);
    }
    return flat;
}

std::vector<FlatPolygon> Flatten(const PolyTreeD& tree) {
    std::vector<FlatPolygon> result;
    for (const PolyPathD& outer : tree.children) FlattenRecursive(outer, result);
    return result;
}

// Each step goes down two levels, from an outer contour past its holes to the islands in them. It
// has to be called with an outer contour; a hole passed here would swap the roles of all levels
// below it.
void FlattenRecursive(const PolyPathD& outer, std::vector<FlatPolygon>& result) {
    FlatPolygon flat;
    Append(outer.polygon, flat.coordinates);
    for (const PolyPathD& hole : outer.children) {
        flat.holeIndices.push_back(static_cast<int32_t>(flat.coordinates.size() / 2));
        Append(hole.polygon, flat.coordinates);
    }
    // Pushed before the recursion, which keeps an island behind the contour that surrounds it.
    result.push_back(std::move(flat));
    for (const PolyPathD& hole : outer.children) {
        for (const PolyPathD& island : hole.children) FlattenRecursive(island, result);
    }
}

std::vector<Paths> FlattenToPaths(const PolyTreeD& tree) {
    std::vector<Paths> result;
    for (const PolyPathD& outer : tree.children) FlattenToPathsRecursive(outer, result);
    return result;
}

// The same walk as FlattenRecursive, with one Paths per outer contour: element 0 is the contour,
// the rest are its holes.
void FlattenToPathsRecursive(const PolyPathD& outer, std::vector<Paths>& result) {
    Paths nested{FromPath(outer.polygon)};
    for (const PolyPathD& hole : outer.children) nested.push_back(FromPath(hole.polygon));
    result.push_back(std::move(nested));
    for (const PolyPathD& hole : outer.children) {
        for (const PolyPathD& island : hole.children) FlattenToPathsRecursive(island, result);
    }
}

void ShowPolyTreeStructure(const PolyTreeD& tree) {
    Log::Info("Polytree Root");
    for (const PolyPathD& outer : tree.children) ShowPolyPathStructure(outer, 1);
}

void ShowPolyPathStructure(const PolyPathD& path, int level) {
    // Two spaces per level; the number in brackets counts direct children and is left out for a
    // leaf.
    std::string line(static_cast<size_t>(level) * 2, ' ');
    line += path.isHole ? "Hole " : "Outer ";
    if (!path.children.empty()) line += "(" + std::to_string(path.children.size()) + ")";
    Log::Info(line);
    for (const PolyPathD& child : path.children) ShowPolyPathStructure(child, level + 1);
}

}
