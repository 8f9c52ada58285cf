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
    std::string Text(size_t operand) const {  // a missing one is empty
        return value.Operand(operand).GetString(context).value_or("");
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

// `More`: what the evaluation takes besides, such as the list to which a set is appended.
template <class T, class... More>
struct ValueKind {
    using Get = T (*)(Evaluation e, More... more);

    RavuValueType type;
    Get get;
};

template <class Kind>
struct ValueKindsByType {
    // Null for a kind of another category, and for a number that no version of the game knows.
    constexpr typename Kind::Get Find(RavuValueType type) const {
        return size_t(type) < kinds.size() ? kinds[size_t(type)] : nullptr;
    }
    std::array<typename Kind::Get, size_t(EnumCount<RavuValueType>())> kinds{};
};

template <class Kind, size_t N>
constexpr ValueKindsByType<Kind> ByType(const Kind (&rows)[N]) {
    ValueKindsByType<Kind> table;
    for (const Kind& row : rows) table.kinds[size_t(row.type)] = row.get;
    return table;
}

}
