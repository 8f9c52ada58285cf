/*
 * Builds constant nodes, creates the operands or properties that a spec describes, and gives
 * checked access to a node's operands. Each factory takes a bare node from Constant and fills the
 * one field that its type uses, leaving the others at their defaults.
 */
#include "src/shared/level/scripts/RavuValue.h"

#include "src/shared/level/scripts/ScriptError.h"

namespace Brastel {

static RavuValuePtr Constant(RavuValueType type) {
    auto value = std::make_shared<RavuValue>();
    value->type = type;
    return value;
}

RavuValuePtr RavuValue::Bool(bool value) {
    RavuValuePtr node = Constant(RavuValueType::BOOL_CONSTANT);
    node->boolValue = value;
    return node;
}

RavuValuePtr RavuValue::Int(int32_t value) {
    RavuValuePtr node = Constant(RavuValueType::INT_CONSTANT);
    node->intValue = value;
    return node;
}

RavuValuePtr RavuValue::Float(float value) {
    RavuValuePtr node = Constant(RavuValueType::FLOAT_CONSTANT);
    node->floatValue = value;
    return node;
}

RavuValuePtr RavuValue::String(std::string value) {
    RavuValuePtr node = Constant(RavuValueType::STRING_CONSTANT);
    node->stringValue = std::move(value);
    return node;
}

RavuValuePtr RavuValue::Color(Brastel::Color value) {
    RavuValuePtr node = Constant(RavuValueType::COLOR_CONSTANT);
    node->colorValue = value;
    return node;
}

RavuValuePtr RavuValue::Vector(Vector2 value) {
    RavuValuePtr node = Constant(RavuValueType::VECTOR_CONSTANT);
    node->vectorValue = value;
    return node;
}

RavuValuePtr RavuValue::ObjectSet(std::vector<int32_t> ids) {
    RavuValuePtr node = Constant(RavuValueType::OBJECT_SET_CONSTANT);
    node->intListValue = std::move(ids);
    return node;
}

RecordList<RavuValue> RavuValueSpec::CreateValues() const {
    RecordList<RavuValue> values;
    // The start values belong to the spec and serve everything created from it. Each place gets
    // its own copy, so that editing one tree changes neither the spec nor another tree.
    for (const RavuValuePropertySpec& property : properties)
        values.push_back(CopyRecord(property.startValue));
    return values;
}

const RavuValue& RavuValue::Operand(size_t index) const {
    // The list is absent in constants and in types without operands, so both its presence and its
    // length are tested.
    if (!subValues || index >= subValues->size()) throw ScriptError("a value lacks an operand");
    return *(*subValues)[index];
}

}
