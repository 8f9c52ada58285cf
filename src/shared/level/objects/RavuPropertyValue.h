// The value of one property of an object: stored in the level, set by a script, read from a text or given by
// the template. Which kind it holds follows from the id of the property.
#pragma once

#include <memory>
#include <variant>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "src/shared/level/SharedText.h"
#include "src/shared/level/objects/RavuPrefabPropertyId.h"

namespace Brastel {

// Lists are shared by identity: a button of the game holds the very list that the editor changes.
using IntListPtr = std::shared_ptr<std::vector<int32_t>>;
using VectorListsPtr = std::shared_ptr<std::vector<std::vector<Vector2>>>;  // outlines

class RavuPropertyValue {
public:
    RavuPropertyValue() = default;
    // Copies have lists of their own.
    RavuPropertyValue(const RavuPropertyValue& source);
    RavuPropertyValue(RavuPropertyValue&&) noexcept = default;
    RavuPropertyValue& operator=(RavuPropertyValue source) noexcept;

    static RavuPropertyValue Bool(bool value) { return RavuPropertyValue(value); }
    static RavuPropertyValue Int(int32_t value) { return RavuPropertyValue(value); }
    static RavuPropertyValue Float(float value) { return RavuPropertyValue(value); }
    static RavuPropertyValue String(SharedText value) { return RavuPropertyValue(std::move(value)); }
    static RavuPropertyValue Vector(Vector2 value) { return RavuPropertyValue(value); }
    static RavuPropertyValue Color(Brastel::Color value) { return RavuPropertyValue(value); }
    static RavuPropertyValue IntList(IntListPtr list) { return RavuPropertyValue(std::move(list)); }
    static RavuPropertyValue VectorLists(VectorListsPtr lists) { return RavuPropertyValue(std::move(lists)); }

    // Of that kind: `read` gets an empty content of its type, and gives what it is to hold.
    template <class Read>
    static RavuPropertyValue OfKind(RavuPropertyKind kind, Read&& read);

    // Zero, empty or null when the value is of another kind.
    bool BoolValue() const { return Get<bool>(); }
    int32_t IntValue() const { return Get<int32_t>(); }
    float FloatValue() const { return Get<float>(); }
    const std::string& StringValue() const;
    Vector2 VectorValue() const { return Get<Vector2>(); }
    Brastel::Color ColorValue() const { return Get<Brastel::Color>(); }
    IntListPtr IntListValue() const { return Get<IntListPtr>(); }
    VectorListsPtr VectorListsValue() const { return Get<VectorListsPtr>(); }

    // Whether the editor shows both as the same value. Vectors and colours may differ by a hair; outlines are
    // not compared.
    bool PropertyEquals(const RavuPropertyValue& other) const;

private:
    using Content = std::variant<
        std::monostate, bool, int32_t, float, Vector2, Brastel::Color, SharedText, IntListPtr,
        VectorListsPtr>;

    explicit RavuPropertyValue(Content content) : content(std::move(content)) {}
    template <class T>
    T Get() const {
        const T* value = std::get_if<T>(&content);
        return value ? *value : T{};
    }

    [[no_unique_address]] Content content;  // see RavuPropertyMap::Entry
};

template <class Read>
RavuPropertyValue RavuPropertyValue::OfKind(RavuPropertyKind kind, Read&& read) {
    switch (kind) {
        using enum RavuPropertyKind;
        case BOOL:
            return Bool(read(false));
        case INT:
            return Int(read(int32_t()));
        case FLOAT:
            return Float(read(float()));
        case STRING:
            return String(read(std::string()));
        case VECTOR:
            return Vector(read(Vector2()));
        case COLOR:
            return Color(read(Brastel::Color()));
        case INT_LIST:
            return IntList(read(std::make_shared<std::vector<int32_t>>()));
        case VECTOR_LISTS:
            return VectorLists(read(std::make_shared<std::vector<std::vector<Vector2>>>()));
    }
    return {};
}

}
