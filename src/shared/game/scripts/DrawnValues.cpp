/*
 * Walks the first values of all variables depth first and marks those that draw by chance,
 * directly or through a variable they name. A variable joins the lists when its visit ends, after
 * those it went through, which gives the lists their order.
 */
#include "src/shared/game/scripts/DrawnValues.h"

namespace Brastel {

DrawnValues::DrawnValues(const OrderedMap<int32_t, std::unique_ptr<RavuVariableInstance>>& variables) {
    known.Reserve(variables.Count());
    // All are entered before the first visit, since a value may name one further down and the
    // visits keep pointers to the entries.
    for (const auto& [id, variable] : variables) known.Set(id, {variable.get(), known.Count()});
    for (auto& [id, variable] : known) {
        if (!variable.isKnown) Visit(variable, 0);
    }
}

void DrawnValues::Visit(Variable& variable, int depth) {
    variable.open = depth;
    Read(variable, *variable.instance->variable->initialValue, depth);
    variable.open = -1;
    variable.isKnown = true;
    if (variable.back) return;
    if (variable.isDrawn) all.push_back(variable.instance);
    if (variable.isLate) late.push_back(variable.instance);
}

void DrawnValues::Read(Variable& variable, const RavuValue& value, int depth) {
    using enum RavuValueType;
    constexpr int DEEPEST = 2000;  // a level from a stranger must not fill the stack
    if (depth > DEEPEST) return;
    variable.isDrawn |=
        value.type == INT_RANDOM || value.type == FLOAT_RANDOM || value.type == OBJECT_RANDOM_FROM_SET;
    Variable* named = known.Find(value.intValue);
    if (named && IsVariable(value.type)) ReadNamed(variable, *named, depth);
    if (!value.subValues) return;
    for (const auto& operand : *value.subValues) Read(variable, *operand, depth + 1);
}

void DrawnValues::ReadNamed(Variable& variable, Variable& named, int depth) {
    // An open one is being visited further up the stack, so naming it closes a loop, and visiting
    // it again would never end.
    if (!named.isKnown && named.open < 0) Visit(named, depth + 1);
    // What that one leads back to may lead further back itself.
    Variable* back = &named;
    while (back && back->open < 0) back = back->back == back ? nullptr : back->back;
    if (back && (!variable.back || back->open < variable.back->open)) variable.back = back;
    variable.isDrawn |= named.isDrawn;
    // Place 2 naming a drawn one at place 5 is late, and so is whatever names place 2.
    variable.isLate |= named.isLate || (named.isDrawn && named.place > variable.place);
}

}
