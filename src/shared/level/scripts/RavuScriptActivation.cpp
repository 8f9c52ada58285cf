/*
 * Decides which values each kind of trigger carries, what those values accept and what they start
 * as. Create sets the type, looks up its spec through GetSpec and fills the trigger with copies of
 * the start values; the specs come from PropertiesOf and are built once for all types. Values have
 * no names of their own: a value belongs to the property at the same index of the spec, so the
 * order in PropertiesOf is also the meaning of the index given to Value.
 */
#include "src/shared/level/scripts/RavuScriptActivation.h"

#include "src/shared/level/scripts/ScriptError.h"

namespace Brastel {

using enum RavuScriptActivationType;
using Category = RavuValueCategory;

namespace {

using Property = RavuScriptActivationPropertySpec;

// An empty set matches nothing until its author chooses objects.
Property ObjectFilter(std::string_view name) {
    return {name, {Category::OBJECT, Category::OBJECT_SET}, RavuValue::ObjectSet({})};
}
// Unlike ObjectFilter it starts as a query for the player, not as an empty set.
Property PlayerFilter() {
    return {"sourceObject", {Category::OBJECT, Category::OBJECT_SET}, Create(RavuValueType::OBJECT_PLAYER)};
}

std::vector<Property> PropertiesOf(RavuScriptActivationType type) {
    switch (type) {
        case EVERY_INTERVAL:
            return {{"seconds", {Category::FLOAT}, RavuValue::Float(1)}};
        case COLLISION_ENTER:
        case COLLISION_STAY:
        case COLLISION_EXIT:
            return {ObjectFilter("sourceObject"), ObjectFilter("collidedObject")};
        case COOP_GROUP_UP:
            return {ObjectFilter("collidedObject")};
        case OBJECT_ACTIVATE:
        case OBJECT_DEACTIVATE:
        case OBJECT_DAMAGED:
        case OBJECT_DEATH:
        case OBJECT_REVIVE:
            return {ObjectFilter("sourceObject")};
        case PLAYER_JUMP:
        case PLAYER_FLAG_HIT:
        case PLAYER_BUMPER_JUMP:
        case PLAYER_BOOST_START:
        case PLAYER_SWING_START:
        case PLAYER_SWING_END:
        case PLAYER_SWING_JUMP:
        case PLAYER_DOUBLE_JUMP:
        case PLAYER_DASH:
        case PLAYER_GLIDER_START:
        case PLAYER_FLOATING_ZONE_ENTER:
        case PLAYER_FLOATING_ZONE_EXIT:
        case PLAYER_FLOATING_ZONE_JUMP:
        case PLAYER_GRAVITY_PORTAL_HIT:
        case PLAYER_SLINGSHOT_START:
        case PLAYER_SLINGSHOT_END:
            return {PlayerFilter()};
        case PLAYER_INPUT_ON_OBJECT:
            return {PlayerFilter(), ObjectFilter("collidedObject")};
        case POINTER_DOWN:
        case POINTER_HELD:
        case POINTER_RELEASED:
            return {{"pointer", {Category::INT}, RavuValue::Int(1)}};
        // Kinds without properties, such as LEVEL_START, end here, and so does a new kind that has
        // no case yet.
        default:
            return {};
    }
}

}

const RavuScriptActivationSpec& RavuScriptActivation::GetSpec() const {
    // Built on the first call. A spec's position serves as the number of its type, which relies on
    // ENUM_ENTRIES listing the types in order from 0 without gaps.
    static const std::vector<RavuScriptActivationSpec> SPECS = [] {
        std::vector<RavuScriptActivationSpec> specs;
        for (const auto& [name, entry] : ENUM_ENTRIES<RavuScriptActivationType>) {
            specs.push_back({PropertiesOf(entry)});
        }
        return specs;
    }();
    const size_t index = static_cast<size_t>(type);
    // A negative number turns into a huge size_t, so this one comparison covers both ends.
    if (index >= SPECS.size()) throw ArgumentError("Unknown trigger type " + std::to_string(int(type)));
    return SPECS[index];
}

const RavuValue& RavuScriptActivation::Value(size_t index) const {
    if (index >= values.size()) throw ScriptError("a trigger lacks a value");
    return *values[index];
}

std::shared_ptr<RavuScriptActivation> Create(RavuScriptActivationType type) {
    auto activation = std::make_shared<RavuScriptActivation>();
    activation->type = type;
    // The type has to be set before this, as GetSpec reads it; otherwise the values would be those
    // of LEVEL_START.
    activation->values = activation->GetSpec().CreateValues();
    return activation;
}

}
