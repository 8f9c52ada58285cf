/*
 * Reads both versions into arrays of four numbers and compares them from the left, so 1.10 is
 * above 1.9. If either can't be read, the answer is false.
 */
#include "src/shared/core/VersionUtils.h"

#include <algorithm>
#include <array>
#include <optional>

#include "engine/data/NumberText.h"

namespace Brastel::VersionUtils {

namespace {

using Version = std::array<int32_t, 4>;

std::optional<Version> Parse(std::string_view text) {
    // Missing places stay -1, below any number that can be read: 1.2 becomes 1, 2, -1, -1.
    Version version{-1, -1, -1, -1};
    size_t count = 0;
    while (true) {
        size_t end = std::min(text.find('.'), text.size());
        // The count is tested first, so that a fifth number never reaches past the array.
        if (count == version.size() || !TryParseNumber(text.substr(0, end), version[count]) ||
            version[count] < 0) {
            return {};
        }
        ++count;
        if (end == text.size()) break;
        text.remove_prefix(end + 1);
    }
    return count >= 2 ? std::optional(version) : std::nullopt;
}

}

bool IsRequiredVersion(std::string_view version, std::string_view requiredVersion) {
    std::optional<Version> have = Parse(version), need = Parse(requiredVersion);
    return have && need && *have >= *need;
}

}
