/*
 * Copies, assigns and compares property values. The copy constructor is where lists are cloned:
 * assignment takes its source by value, so a named source is cloned on the way in while a
 * temporary hands its list over.
 */
#include "src/shared/level/objects/RavuPropertyValue.h"

namespace Brastel {

RavuPropertyValue::RavuPropertyValue(const RavuPropertyValue& source) : content(source.content) {
    // Copying the variant has only shared the pointer. Without this clone, a change to the list of
    // one value would show in the other. A null pointer stays null.
    if (auto* list = std::get_if<IntListPtr>(&content); list && *list) {
        *list = std::make_shared<std::vector<int32_t>>(**list);
    } else if (auto* lists = std::get_if<VectorListsPtr>(&content); lists && *lists) {
        *lists = std::make_shared<std::vector<std::vector<Vector2>>>(**lists);
    }
}

RavuPropertyValue& RavuPropertyValue::operator=(RavuPropertyValue source) noexcept {
    content = std::move(source.content);
    return *this;
}

const std::string& RavuPropertyValue::StringValue() const {
    // Static, because the caller gets a reference that has to outlive this call.
    static const std::string NONE;
    const SharedText* text = std::get_if<SharedText>(&content);
    return text ? text->Get() : NONE;
}

bool RavuPropertyValue::PropertyEquals(const RavuPropertyValue& other) const {
    // Stands for a distance of about 0.00001.
    constexpr float NEAR = 9.9999994e-11f;  // squared
    const Vector2 way = VectorValue() - other.VectorValue();
    const Brastel::Color a = ColorValue(), b = other.ColorValue();
    const float red = a.r - b.r, green = a.g - b.g, blue = a.b - b.b, alpha = a.a - b.a;
    const IntListPtr list = IntListValue(), otherList = other.IntListValue();

    // A getter gives the default for a kind that isn't held, so Int(0) equals Bool(false).
    return BoolValue() == other.BoolValue() && IntValue() == other.IntValue() &&
           FloatValue() == other.FloatValue() && StringValue() == other.StringValue() &&
           way.LengthSquared() < NEAR && red * red + green * green + blue * blue + alpha * alpha < NEAR &&
           (list && otherList ? *list == *otherList : !list == !otherList);
}

}
