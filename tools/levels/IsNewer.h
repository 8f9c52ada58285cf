// What the build has made is kept until its sources change.
#pragma once

#include <algorithm>
#include <filesystem>
#include <vector>

namespace Brastel {

inline bool IsNewer(const std::filesystem::path& file, const std::vector<std::filesystem::path>& sources) {
    if (!std::filesystem::exists(file)) return false;
    auto time = std::filesystem::last_write_time(file);
    return std::ranges::all_of(
        sources, [&](const auto& source) { return std::filesystem::last_write_time(source) < time; });
}

}
