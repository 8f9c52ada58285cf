// How the kinds of values are evaluated: each is a row with a function, in a table for its category.
#pragma once

#include <array>

#include "src/shared/game/scripts/ValueLookup.h"

namespace Brastel {

// A value at the moment of its evaluation. Its operands are evaluated whenever they are asked for.
struct Evaluation {
    const RavuValue& value;
    const RavuScriptActionContext& context;

    bool Bool(size_t operand) const { return value.Operand(operand).GetBool(context); }
    int32_t Int(size_t operand) const { return value.Operand(operand).GetInt(context); }
    float Float(size_t operand) const { return value.Operand(operand).GetFloat(context); }
    Vector2 Vector(size_t operand) const { return value.Operand(operand).GetVector(context); }
    Brastel::Color Color(size_t operand) const { return value.Operand(operand).GetColor(context); }
    std::optional<std::string> Text(size_t operand) const {
        return value.Operand(operand).GetString(context);
    }
    RavuObjectRef* Object(size_t operand) const { return value.Operand(operand).GetObject(context); }
    void Objects(size_t operand, std::vector<RavuObjectRef*>& objects) const {  // appends
        value.Operand(operand).GetObjectSet(context, objects);
    }

    Game& GetGame() const { return *context.scriptContext->game; }
    const RavuSlot& Slot() const { return ValueLookup::Slot(value, context); }  // of a variable or parameter
    template <class T>
    T DivisionByZero() const {
        ValueLookup::Report(context, "division by 0");
        return {};
    }
};

template <class T>
struct ValueKind {
    RavuValueType type;
    T (*get)(Evaluation e);
};

template <class T>
struct ValueKindsByType {
    using Get = T (*)(Evaluation);

    // None for a kind of another category, and for a number that no version of the game knows.
    constexpr Get Find(RavuValueType type) const {
        return size_t(type) < kinds.size() ? kinds[size_t(type)] : nullptr;
    }
    std::array<Get, size_t(EnumCount<RavuValueType>())> kinds{};
};

template <class T, size_t N>
constexpr ValueKindsByType<T> ByType(const ValueKind<T> (&rows)[N]) {
    ValueKindsByType<T> table;
    for (const ValueKind<T>& row : rows) table.kinds[size_t(row.type)] = row.get;
    return table;
}

}
