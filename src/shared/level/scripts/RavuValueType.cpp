// What each kind of value expression is made of: its operands, what they accept and what they start as.
#include "src/shared/level/scripts/RavuValueType.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/base/Error.h"
#include "src/shared/level/scripts/RavuValue.h"

namespace Brastel {

using enum RavuValueType;
using Category = RavuValueCategory;

static constexpr int TYPE_COUNT = EnumCount<RavuValueType>();

// Guards the tables below, which are indexed by type: a number outside the enumeration ends in an
// ArgumentError, not in a read beyond the array.
static int IndexOf(RavuValueType type) {
    const int index = static_cast<int>(type);
    if (index < 0 || index >= TYPE_COUNT) {
        throw ArgumentError("Unknown value type " + std::to_string(index));
    }
    return index;
}

// Derives the category of each type from its name, at compile time. A name that fits no category
// keeps the value-initialized one, number 0, so a new type has to begin with the name of its
// category.
static constexpr auto CATEGORIES = [] {
    std::array<Category, TYPE_COUNT> categories{};
    for (const auto& [typeName, type] : ENUM_ENTRIES<RavuValueType>) {
        size_t longest = 0;
        for (const auto& [name, category] : ENUM_ENTRIES<RavuValueCategory>) {
            // The underscore makes sure that a category matches whole words, not just the first
            // letters of a longer one.
            const bool fits = typeName.starts_with(name) && typeName[name.size()] == '_';
            if (!fits || name.size() < longest) continue;  // OBJECT_SET_CHILDREN is not an OBJECT
            // The longest match wins in whatever order the categories come: OBJECT_SET_CHILDREN
            // fits OBJECT with 6 characters and OBJECT_SET with 10, and ends as OBJECT_SET.
            longest = name.size();
            categories[static_cast<int>(type)] = category;
        }
    }
    return categories;
}();

RavuValueCategory GetCategory(RavuValueType type) { return CATEGORIES[IndexOf(type)]; }

// A bare node, without operands or text. The slots below need it in place of Create, which would
// look into OPERANDS while that table is still being built from them.
static RavuValuePtr Leaf(RavuValueType type) {
    auto value = std::make_shared<RavuValue>();
    value->type = type;
    return value;
}

namespace {

using Slot = RavuValuePropertySpec;

Slot Bool(std::string_view name) { return {name, {Category::BOOL}, RavuValue::Bool(false)}; }
Slot Int(std::string_view name, int32_t value = 0) { return {name, {Category::INT}, RavuValue::Int(value)}; }
// Takes whole numbers too, as GetFloat can evaluate them. Int is stricter and takes no FLOAT.
Slot Float(std::string_view name, float value = 0) {
    return {name, {Category::INT, Category::FLOAT}, RavuValue::Float(value)};
}
Slot String(std::string_view name) { return {name, {Category::STRING}, RavuValue::String("")}; }
Slot Color(std::string_view name) {
    return {name, {Category::COLOR}, RavuValue::Color(Brastel::Color::White())};
}
Slot Vector(std::string_view name) { return {name, {Category::VECTOR}, RavuValue::Vector({0, 0})}; }
// Starts with id 0, which means that no object is chosen.
Slot Object(std::string_view name) { return {name, {Category::OBJECT}, Leaf(OBJECT_CONSTANT)}; }
Slot Player(std::string_view name) { return {name, {Category::OBJECT}, Leaf(OBJECT_PLAYER)}; }
// Takes a single object too, which GetObjectSet treats as a set of one.
Slot ObjectSet(std::string_view name) {
    return {name, {Category::OBJECT, Category::OBJECT_SET}, RavuValue::ObjectSet({})};
}
// For operators that pick from a set or count it: a single object isn't accepted.
Slot ObjectSetOnly(std::string_view name) { return {name, {Category::OBJECT_SET}, RavuValue::ObjectSet({})}; }
Slot Layer(std::string_view name) { return {name, {Category::LAYER}, Leaf(LAYER_CONSTANT)}; }

// One row of the table: all its types share the same spec.
struct Operands {
    std::vector<RavuValueType> types;
    RavuValueSpec spec;
};

// The order of the operands in a row is their order in subValues and the index given to Operand,
// so changing it would change the meaning of existing trees. Types in the last row have a spec
// with no properties, which differs from having no row: constants, variables and parameters are in
// none, and GetSpec throws for them. If a type stood in two rows, the later one would count.
const Operands OPERANDS[] = {
    {{BOOL_NOT}, {{Bool("value")}}},
    {{BOOL_AND, BOOL_OR, BOOL_EQUAL_BOOL, BOOL_NOT_EQUAL_BOOL}, {{Bool("a"), Bool("b")}}},
    {{BOOL_EQUAL_NUMBER, BOOL_NOT_EQUAL_NUMBER, BOOL_LESS, BOOL_LESS_OR_EQUAL, BOOL_GREATER,
      BOOL_GREATER_OR_EQUAL, FLOAT_ADD, FLOAT_SUBTRACT, FLOAT_MULTIPLY, FLOAT_DIVIDE, FLOAT_MODULO, FLOAT_MIN,
      FLOAT_MAX},
     {{Float("a"), Float("b")}}},
    {{BOOL_EQUAL_STRING, BOOL_NOT_EQUAL_STRING, STRING_CONCAT}, {{String("a"), String("b")}}},
    {{BOOL_EQUAL_COLOR, BOOL_NOT_EQUAL_COLOR}, {{Color("a"), Color("b")}}},
    {{BOOL_EQUAL_VECTOR, BOOL_NOT_EQUAL_VECTOR, FLOAT_VECTOR_DISTANCE, FLOAT_VECTOR_DISTANCE_SQR,
      FLOAT_VECTOR_DOT, FLOAT_VECTOR_ANGLE_BETWEEN, VECTOR_ADD, VECTOR_SUBTRACT, VECTOR_MULTIPLY,
      VECTOR_DIVIDE},
     {{Vector("a"), Vector("b")}}},
    {{BOOL_EQUAL_OBJECT, BOOL_NOT_EQUAL_OBJECT}, {{Object("a"), Object("b")}}},
    {{BOOL_OBJECT_DEAD, BOOL_OBJECT_ACTIVATED, INT_OBJECT_DIRECTION, FLOAT_OBJECT_ROTATION,
      FLOAT_OBJECT_GLOBAL_ROTATION, COLOR_OBJECT_COLOR, VECTOR_OBJECT_POS, VECTOR_OBJECT_GLOBAL_POS,
      VECTOR_OBJECT_SCALE, VECTOR_OBJECT_GLOBAL_SCALE, VECTOR_OBJECT_VELOCITY, OBJECT_PARENT,
      STRING_OBJECT_TAG},
     {{Object("object")}}},
    {{BOOL_PLAYER_ON_GROUND, BOOL_PLAYER_ON_WALLJUMP, BOOL_PLAYER_ON_BOOSTER, BOOL_PLAYER_ON_SWING,
      BOOL_PLAYER_IN_FLOATING_ZONE, BOOL_PLAYER_USING_GLIDER, BOOL_PLAYER_JUMP_LOCKED},
     {{Player("object")}}},
    {{BOOL_OBJECTS_COLLIDING, OBJECT_SET_CONCAT_DEPRECATED, OBJECT_SET_INTERSECTION, OBJECT_SET_DIFFERENCE},
     {{ObjectSet("a"), ObjectSet("b")}}},
    {{OBJECT_SET_UNION}, {{ObjectSet("a"), ObjectSet("b"), Bool("duplicates")}}},
    {{BOOL_OBJECTS_COLLIDING_WITH_POINT, OBJECT_CLOSEST_FROM_POINT},
     {{ObjectSet("objects"), Vector("point")}}},
    {{OBJECT_SET_OBJECTS_IN_CIRCLE}, {{ObjectSet("objects"), Vector("center"), Float("radius", 1)}}},
    {{BOOL_POINTER_DOWN, BOOL_POINTER_HELD, BOOL_POINTER_RELEASED, VECTOR_POINTER_POSITION,
      VECTOR_POINTER_WORLD_POSITION},
     {{Int("pointer", 1)}}},
    {{INT_ADD, INT_SUBTRACT, INT_MULTIPLY, INT_DIVIDE, INT_MODULO, INT_MINIMUM, INT_MAXIMUM},
     {{Int("a"), Int("b")}}},
    {{INT_RANDOM}, {{Int("minInclusive"), Int("maxInclusive")}}},
    {{INT_ABS, INT_SIGN, FLOAT_SEMITONES, STRING_FROM_INT}, {{Int("value")}}},
    {{INT_ROUND, INT_CEIL, INT_FLOOR, FLOAT_ABS, FLOAT_SIGN, FLOAT_ROUND, FLOAT_CEIL, FLOAT_FLOOR, FLOAT_ACOS,
      FLOAT_ASIN, FLOAT_ATAN, FLOAT_SQRT, STRING_FROM_FLOAT},
     {{Float("value")}}},
    {{FLOAT_COS, FLOAT_SIN, FLOAT_TAN}, {{Float("angle")}}},
    {{FLOAT_POW}, {{Float("value"), Float("power")}}},
    {{FLOAT_RANDOM}, {{Float("minInclusive"), Float("maxExclusive")}}},
    {{FLOAT_ROUND_DECIMALS}, {{Float("value"), Int("decimals")}}},
    {{INT_REPEAT_COUNT, OBJECT_REPEAT_OBJECT}, {{Int("level", 1)}}},
    {{INT_OBJECT_SET_COUNT, OBJECT_FIRST_FROM_SET, OBJECT_RANDOM_FROM_SET}, {{ObjectSetOnly("objectSet")}}},
    {{OBJECT_ELEMENT_FROM_SET, OBJECT_SET_REMOVE_AT_INDEX}, {{ObjectSetOnly("objectSet"), Int("index")}}},
    {{INT_STRING_LENGTH}, {{String("string")}}},
    {{STRING_SUBSTRING}, {{String("string"), Int("startIndex"), Int("length", -1)}}},
    {{FLOAT_VECTOR_X, FLOAT_VECTOR_Y, FLOAT_VECTOR_LENGTH, FLOAT_VECTOR_LENGTH_SQR, FLOAT_VECTOR_ANGLE,
      VECTOR_NORMALIZE, VECTOR_PERPENDICULAR},
     {{Vector("vector")}}},
    {{VECTOR_REFLECT}, {{Vector("vector"), Vector("normal")}}},
    {{VECTOR_ROTATE}, {{Vector("vector"), Float("angle")}}},
    {{FLOAT_COLOR_R, FLOAT_COLOR_G, FLOAT_COLOR_B, FLOAT_COLOR_A}, {{Color("color")}}},
    {{COLOR_VALUES}, {{Float("r"), Float("g"), Float("b"), Float("a")}}},
    {{VECTOR_VALUES}, {{Float("x"), Float("y")}}},
    {{OBJECT_SET_OBJECTS_WITH_TAG}, {{String("tag")}}},
    {{OBJECT_SET_CHILDREN}, {{Object("object"), Bool("recursive")}}},
    {{OBJECT_SET_OBJECTS_IN_LAYER}, {{Layer("layer"), Bool("recursive")}}},
    {{OBJECT_SET_ALL_OBJECTS}, {{Bool("recursive")}}},
    {{BOOL_INPUT_DOWN,
      BOOL_INPUT_DOWN_LEFT,
      BOOL_INPUT_DOWN_RIGHT,
      BOOL_INPUT_HELD,
      BOOL_INPUT_HELD_LEFT,
      BOOL_INPUT_HELD_RIGHT,
      BOOL_INPUT_RELEASED,
      BOOL_INPUT_RELEASED_LEFT,
      BOOL_INPUT_RELEASED_RIGHT,
      FLOAT_TIME,
      FLOAT_CAMERA_VIEWPORT_SIZE,
      FLOAT_DAMAGE_AMOUNT,
      FLOAT_LEVEL_TIME,
      VECTOR_CAMERA_POS,
      VECTOR_POINTER_POSITION_DEPRECATED,
      VECTOR_POINTER_WORLD_POSITION_DEPRECATED,
      VECTOR_COLLISION_POINT,
      VECTOR_COLLISION_NORMAL,
      OBJECT_ANY_OBJECT,
      OBJECT_SOURCE_OBJECT,
      OBJECT_COLLIDED_OBJECT,
      OBJECT_TARGET_OBJECT,
      OBJECT_PLAYER,
      OBJECT_SET_PLAYERS,
      INT_LAST_SOUND_INSTANCE},
     {{}}},
};

// Null for the types that hold their content themselves.
const RavuValueSpec* SpecOf(RavuValueType type) {
    // Turns the rows into a lookup by type, once, on the first call. That call must come after
    // OPERANDS is constructed, as the table is never filled again. The pointers stay valid because
    // the rows are constant and never move.
    static const auto SPECS = [] {
        std::array<const RavuValueSpec*, TYPE_COUNT> specs{};
        for (const Operands& row : OPERANDS) {
            for (RavuValueType rowType : row.types) specs[IndexOf(rowType)] = &row.spec;
        }
        return specs;
    }();
    return SPECS[IndexOf(type)];
}

}

const RavuValueSpec& RavuValue::GetSpec() const {
    const RavuValueSpec* spec = SpecOf(type);
    if (!spec) throw ArgumentError(std::string(EnumName(type)) + " has no operands");
    return *spec;
}

// Makes a node ready for use: operands as copies of their start values, and the optional fields
// that its type reads present. An unknown type throws in SpecOf before anything is made.
RavuValuePtr Create(RavuValueType type) {
    const RavuValueSpec* spec = SpecOf(type);
    RavuValuePtr value = Leaf(type);
    if (type == STRING_CONSTANT || type == SOUND_CONSTANT || type == MUSIC_CONSTANT) value->stringValue = "";
    // The two parts around the # are what SpriteText shows as separate names.
    if (type == SPRITE_CONSTANT) value->stringValue = "shapes_decoration#square";
    if (type == OBJECT_SET_CONSTANT) value->intListValue.emplace();
    // Types with an empty spec, such as FLOAT_TIME, keep the list absent, as constants do.
    if (spec && !spec->properties.empty()) value->subValues = spec->CreateValues();
    return value;
}

// Gives the constant that a place of this category starts with. Most go through Create; text and
// colour differ from what it would make.
RavuValuePtr GetDefaultValue(RavuValueCategory category) {
    switch (category) {
        case Category::BOOL:
            return Create(BOOL_CONSTANT);
        case Category::INT:
            return Create(INT_CONSTANT);
        case Category::FLOAT:
            return Create(FLOAT_CONSTANT);
        case Category::STRING:
            return Leaf(STRING_CONSTANT);  // absent, not empty
        case Category::COLOR:
            // Create would leave the colour at the default of its class.
            return RavuValue::Color(Brastel::Color::White());
        case Category::VECTOR:
            return Create(VECTOR_CONSTANT);
        case Category::SOUND:
            return Create(SOUND_CONSTANT);
        case Category::MUSIC:
            return Create(MUSIC_CONSTANT);
        case Category::OBJECT:
            return Create(OBJECT_CONSTANT);
        case Category::OBJECT_SET:
            return Create(OBJECT_SET_CONSTANT);
        case Category::TRANSITION:
            return Create(TRANSITION_CONSTANT);
        case Category::EASING:
            return Create(EASING_CONSTANT);
        case Category::SPRITE:
            return Create(SPRITE_CONSTANT);
        case Category::SCRIPT:
            return Create(SCRIPT_CONSTANT);
        case Category::LAYER:
            return Create(LAYER_CONSTANT);
    }
    // Reached only by a number outside the cases above. Without a default in the switch, compilers
    // can warn about a category that was forgotten.
    throw ArgumentError("Unknown value category " + std::to_string(static_cast<int>(category)));
}

bool IsVariable(RavuValueType type) { return EnumName(type).ends_with("_VARIABLE"); }

// Relies on the order of the enumeration: everything numbered from BOOL_PARAMETER to
// SCRIPT_PARAMETER counts as a parameter, so no other kind may be put between them.
// LAYER_PARAMETER is named apart from that range.
bool IsParameter(RavuValueType type) {
    return (type >= BOOL_PARAMETER && type <= SCRIPT_PARAMETER) || type == LAYER_PARAMETER;
}

// The categories that a place for this one takes, in agreement with the Float and ObjectSet slots
// above. It works in one direction: a place for FLOAT takes an INT, but a place for INT takes no
// FLOAT.
std::vector<RavuValueCategory> GetCompatibleCategories(RavuValueCategory category) {
    if (category == Category::FLOAT) return {Category::INT, Category::FLOAT};
    if (category == Category::OBJECT_SET) return {Category::OBJECT, Category::OBJECT_SET};
    return {category};
}

// Lists the types of a category in the order of their numbers, then moves some of them: each
// parameter to just behind the variable, and those in MOVED behind their named predecessor.
std::vector<RavuValueType> GetSortedValueTypes(RavuValueCategory category) {
    // Numbers tell when a kind was added. These stand with their relatives instead.
    struct Place {
        RavuValueType type, previous;
    };
    // Rows are applied from top to bottom, so a type that others follow has to be moved first.
    // FLOAT_COLOR_R goes behind FLOAT_VECTOR_ANGLE_BETWEEN, then G behind R, B behind G and A
    // behind B, which leaves them together in that order.
    static constexpr Place MOVED[] = {
        {BOOL_OBJECT_ACTIVATED, BOOL_OBJECT_DEAD},
        {BOOL_PLAYER_JUMP_LOCKED, BOOL_PLAYER_USING_GLIDER},
        {BOOL_OBJECTS_COLLIDING_WITH_POINT, BOOL_OBJECTS_COLLIDING},
        {INT_STRING_LENGTH, INT_RANDOM},
        {FLOAT_ROUND_DECIMALS, FLOAT_ROUND},
        {FLOAT_LEVEL_TIME, FLOAT_TIME},
        {FLOAT_COLOR_R, FLOAT_VECTOR_ANGLE_BETWEEN},
        {FLOAT_COLOR_G, FLOAT_COLOR_R},
        {FLOAT_COLOR_B, FLOAT_COLOR_G},
        {FLOAT_COLOR_A, FLOAT_COLOR_B},
        {STRING_SUBSTRING, STRING_CONCAT},
        {VECTOR_ROTATE, VECTOR_PERPENDICULAR},
        {VECTOR_POINTER_POSITION, VECTOR_CAMERA_POS},
        {VECTOR_POINTER_WORLD_POSITION, VECTOR_POINTER_POSITION},
        {OBJECT_SET_UNION, OBJECT_SET_PARAMETER},
        {OBJECT_SET_INTERSECTION, OBJECT_SET_UNION},
        {OBJECT_SET_DIFFERENCE, OBJECT_SET_INTERSECTION},
        {OBJECT_SET_REMOVE_AT_INDEX, OBJECT_SET_DIFFERENCE},
        {OBJECT_SET_ALL_OBJECTS, OBJECT_SET_REMOVE_AT_INDEX},
        {OBJECT_SET_CHILDREN, OBJECT_SET_PLAYERS},
    };
    // Without this an unknown category would match no type and give an empty list.
    if (EnumName(category).empty()) throw ArgumentError("Unknown value category");
    std::vector<RavuValueType> types;
    auto put = [&](RavuValueType type, RavuValueType previous) {
        // Removed first, so that the type is in the list only once after the insertion.
        std::erase(types, type);
        // The predecessor must be in the list already: for an absent one, find gives the end, and
        // one beyond that is no valid position. So it has to be of the same category and not
        // deprecated.
        types.insert(std::ranges::find(types, previous) + 1, type);
    };
    RavuValueType variable{};
    for (const auto& [name, type] : ENUM_ENTRIES<RavuValueType>) {
        // Deprecated types keep their category and their operands, but aren't listed.
        if (GetCategory(type) != category || name.ends_with("_DEPRECATED")) continue;
        types.push_back(type);
        if (IsVariable(type)) variable = type;
        // Needs the variable of the category to have a lower number than its parameter, so that it
        // is in the list by now.
        if (IsParameter(type)) put(type, variable);
    }
    for (const Place& place : MOVED) {
        // Rows of other categories are skipped, since put would insert their types even though the
        // loop above left them out.
        if (GetCategory(place.type) == category) put(place.type, place.previous);
    }
    return types;
}

}
