/*
 * Evaluates curves at a time and reads them from text. At first folds a time outside the keys back
 * between them, then blends the two keys around it. It relies on keys with strictly rising times,
 * which ParseField enforces, and on the slopes that ParseField works out for keys without their
 * own.
 */
#include "engine/data/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/data/NumberText.h"

namespace Brastel {

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    float first = keys.front().time, length = keys.back().time - first;
    CurveEnd end = time < first ? before : time > first + length ? after : CurveEnd::HOLD;
    if (end != CurveEnd::HOLD && length > 0) {
        // For keys from 0 to 1, the time -0.25 gives rounds -1 and rest 0.75. REPEAT goes on at
        // 0.75; SWING runs backwards in odd rounds and goes on at 0.25.
        float rounds = std::floor((time - first) / length);
        float rest = (time - first) - rounds * length;
        bool isBackwards = end == CurveEnd::SWING && rounds != 2 * std::floor(rounds / 2);
        time = first + (isBackwards ? length - rest : rest);
    }
    // From here on the time lies behind the first key, so next - 1 exists below.
    if (!(time > first)) return keys.front().value;
    auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.end()) return keys.back().value;
    const CurveKey &a = *(next - 1), &b = *next;
    float span = b.time - a.time, t = (time - a.time) / span, rest = 1 - t;
    // The cubic that has both values and both slopes.
    float start = a.value * (1 + 2 * t) + a.slopeAfter * span * t;
    float finish = b.value * (1 + 2 * rest) - b.slopeBefore * span * rest;
    // For "0 0, 0.5 1, 1 0" at 0.25, t is 0.5, start 0.5 and finish 2, which makes 0.625.
    return start * rest * rest + finish * t * t;
}

bool ParseField(std::string_view text, Curve& curve) {
    Curve read;
    read.keys.clear();
    std::vector<bool> hasSlopes;
    // Takes what stands before the next separator, without blanks around it.
    auto take = [](std::string_view& rest, char separator) {
        std::string_view part = rest.substr(0, rest.find(separator));
        // Moves on before the blanks are cut off, as the length must still count them.
        rest.remove_prefix(std::min(part.size() + 1, rest.size()));
        while (part.starts_with(' ')) part.remove_prefix(1);
        while (part.ends_with(' ')) part.remove_suffix(1);
        return part;
    };
    while (!text.empty()) {
        std::string_view part = take(text, ',');
        // A word before the first key sets `before`, a later one `after`.
        if (TryParseEnum(part, read.keys.empty() ? read.before : read.after)) continue;
        float numbers[4];
        int count = 0;
        while (!part.empty()) {
            std::string_view number = take(part, ' ');
            if (!number.empty() && (count == 4 || !TryParseNumber(number, numbers[count++]))) return false;
        }
        if (count != 2 && count != 4) return false;
        // Equal times would make a span of 0, by which At divides.
        if (!read.keys.empty() && !(numbers[0] > read.keys.back().time)) return false;
        read.keys.push_back({numbers[0], numbers[1]});
        hasSlopes.push_back(count == 4);
        if (count == 4) {
            read.keys.back().slopeBefore = numbers[2];
            read.keys.back().slopeAfter = numbers[3];
        }
    }
    if (read.keys.empty()) return false;
    // Needs all keys, as a slope is that of the line between both neighbours: in "0 0, 0.5 1, 1 0"
    // the middle key gets 0. An end key uses itself and its one neighbour, here 2 and -2. A single
    // key has no such line and keeps 0.
    for (size_t n = 0; n < read.keys.size(); ++n) {
        if (hasSlopes[n] || read.keys.size() == 1) continue;
        const CurveKey &a = read.keys[n > 0 ? n - 1 : 0],
                       &b = read.keys[std::min(n + 1, read.keys.size() - 1)];
        read.keys[n].slopeBefore = read.keys[n].slopeAfter = (b.value - a.value) / (b.time - a.time);
    }
    curve = std::move(read);
    return true;
}

}
