/*
 * Reads, writes and draws the numbers of tile-script actions. Int and float values share SetRange
 * and RangeText, which also know the word "auto"; points have their own parsing, since they come
 * as two or four numbers. All of them store a fixed value as a range with equal ends, so GetValue
 * can tell from the ends whether it has to draw. GetValue doesn't look at `automatic`, so whoever
 * uses a value has to check that flag first.
 */
#include "src/shared/level/scripts/GameScriptValues.h"

#include <vector>

#include "src/shared/texts/ValueText.h"

namespace Brastel {

static constexpr std::string_view AUTOMATIC = "auto";

// The numbers of "a" or "a,b".
template <class Value, class Number>
static void SetRange(Value& value, std::string_view text) {
    if (text == AUTOMATIC) {
        // Clears both ends to 0, so that automatic values compare equal whatever they held before.
        value = {};
        value.automatic = true;
        return;
    }
    const std::vector<std::string_view> parts = Split(text, ',');
    if (parts.size() > 2) throw ArgumentError("Invalid value");
    // With one part, front and back are the same: "3" gives 3 to 3, "1,4" gives 1 to 4. Both
    // numbers are parsed before the assignment, so a FormatError leaves the old value as it was.
    // The new value also drops an earlier `automatic`.
    value = Value(Parse<Number>(parts.front()), Parse<Number>(parts.back()));
}

template <class Value>
static std::string RangeText(const Value& value) {
    if (value.automatic) return std::string(AUTOMATIC);
    return value.min == value.max ? ToText(value.min) : ToText(value.min) + "," + ToText(value.max);
}

void GameScriptIntValue::Set(std::string_view text) { SetRange<GameScriptIntValue, int32_t>(*this, text); }
std::string GameScriptIntValue::ToText() const { return RangeText(*this); }

GameScriptFloatValue GameScriptFloatValue::Automatic() {
    GameScriptFloatValue value;
    value.automatic = true;
    return value;
}
void GameScriptFloatValue::Set(std::string_view text) { SetRange<GameScriptFloatValue, float>(*this, text); }
std::string GameScriptFloatValue::ToText() const { return RangeText(*this); }

void GameScriptVector2Value::Set(std::string_view text) {
    const std::vector<std::string_view> parts = Split(text, ',');
    if (parts.size() != 2 && parts.size() != 4) throw ArgumentError("Invalid value");
    // Reads the corner that starts at part n. The second one starts at size - 2: with two parts
    // that is 0, the same point again, and with four it is 2.
    const auto corner = [&](size_t n) { return Vector2(Parse<float>(parts[n]), Parse<float>(parts[n + 1])); };
    *this = {corner(0), corner(parts.size() - 2)};
}

std::string GameScriptVector2Value::ToText() const {
    const auto text = [](Vector2 v) { return Brastel::ToText(v.x) + "," + Brastel::ToText(v.y); };
    return IsFixed() ? text(min) : text(min) + "," + text(max);
}

// Compares the squared distance: corners 0.000005 apart on x give 2.5e-11 and count as one point.
// ToText then writes the first corner alone.
bool GameScriptVector2Value::IsFixed() const { return (max - min).LengthSquared() < 9.9999994e-11f; }

int32_t GameScriptIntValue::GetValue(SeededRandom& random) const {
    if (min == max) return min;
    // Extreme ranges wrap around.
    auto count = int32_t(uint32_t(max) - uint32_t(min) + 1);
    // Both ends can be drawn, hence the + 1 above: 1 to 4 makes a count of 4. The sums are
    // unsigned because signed overflow is undefined; -2 to 1 still gives 4.
    return int32_t(uint32_t(min) + uint32_t(random.NextInt(count)));
}

float GameScriptFloatValue::GetValue(SeededRandom& random) const {
    return min == max ? min : min + random.NextFloat() * (max - min);
}

Vector2 GameScriptVector2Value::GetValue(SeededRandom& random) const {
    if (IsFixed()) return min;
    // x is drawn before y. Another order would give other points for the same seed.
    float x = min.x + random.NextFloat() * (max.x - min.x);
    float y = min.y + random.NextFloat() * (max.y - min.y);
    return {x, y};
}

}
