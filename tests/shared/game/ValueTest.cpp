// What each kind of value gives, above all where it is easy to get wrong.
#include <cmath>
#include <set>

#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/level/scripts/ScriptError.h"
#include "src/shared/texts/ValueText.h"
#include "tests/shared/game/ScriptFixture.h"

namespace Brastel {

using namespace Scripts;

namespace {

// Evaluates values of scripts against a prepared world and compares the results as text, so that
// one table can hold numbers, colours, objects and errors side by side. The fixture builds a
// level, runs it for two steps and then sets entities, input and script contexts by hand to values
// that can't be confused. Check turns each value into text through Evaluate and notes the types it
// has met, nested operands included. The first test uses these notes at its end to prove that no
// type was left out. The others look at random draws, at filters and at broken values.
constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN(), ENDLESS = INFINITY;

RavuValuePtr Colored(float r, float g, float b, float a) { return RavuValue::Color({r, g, b, a}); }
// A text that was never set, which differs from an empty one: it is written as none here, while
// Text("") gives two quotes.
RavuValuePtr NoText() { return GetDefaultValue(RavuValueCategory::STRING); }
// For the kinds that keep their content as a name, such as sounds, music and sprites.
RavuValuePtr Named(RavuValueType type, std::string name) {
    RavuValuePtr value = Create(type);
    value->stringValue = std::move(name);
    return value;
}

// The quotes tell an empty text from a missing one, and the text none from no text.
std::string TextOf(const std::optional<std::string>& text) { return text ? "'" + *text + "'" : "none"; }
std::string TextOf(Vector2 vector) { return ToText(vector.x) + "," + ToText(vector.y); }
std::string TextOf(Color color) {
    return TextOf(Vector2(color.r, color.g)) + "," + TextOf(Vector2(color.b, color.a));
}
// For whatever has an id, such as objects and layers. A null pointer becomes none.
template <class T>
std::string TextOf(const T* record) {
    return record ? std::to_string(record->id) : "none";
}

// Picks the getter by the category of the value's type and writes the result as text. A
// ScriptError isn't caught here, so callers that expect one must do that themselves.
std::string Evaluate(const RavuValue& value, const RavuScriptActionContext& context) {
    switch (GetCategory(value.type)) {
        using enum RavuValueCategory;
        case BOOL:
            return value.GetBool(context) ? "true" : "false";
        case INT:
            return ToText(value.GetInt(context));
        case FLOAT:
            return ToText(value.GetFloat(context));
        case STRING:
            return TextOf(value.GetString(context));
        case COLOR:
            return TextOf(value.GetColor(context));
        case VECTOR:
            return TextOf(value.GetVector(context));
        case SOUND:
            return TextOf(value.GetSound(context));
        case MUSIC:
            return TextOf(value.GetMusic(context));
        case SPRITE:
            return TextOf(value.GetSprite(context));
        case OBJECT:
            return TextOf(value.GetObject(context));
        // Keeps the order of the set and its repetitions, as scripts can see both. An empty set
        // gives an empty text.
        case OBJECT_SET: {
            std::vector<RavuObjectRef*> objects;
            value.GetObjectSet(context, objects);
            std::string text;
            for (const RavuObjectRef* object : objects) text += (text.empty() ? "" : ",") + TextOf(object);
            return text;
        }
        case TRANSITION:
            return ToText(value.GetTransition(context));
        case EASING:
            return ToText(value.GetEasing(context));
        case SCRIPT:
            return ToText(value.GetScript(context));
        case LAYER:
            return TextOf(value.GetLayer(context));
    }
    // Reached when the type has a category that the switch doesn't list. There is no default on
    // purpose of the language's warnings alone: a new category shows up here as a wrong text.
    return "unknown";
}

}

// Prepares the world that the tables refer to. The expected texts contain the numbers that are set
// here, so a change to one of them has to be made in the tables too.
class ValueTest : public ScriptFixture {
protected:
    struct Case {
        RavuValuePtr value;
        std::string expected;
    };

    // The objects are put into the level before Start, because the game is made from it. The
    // states of entities and input come after the two steps, since the game sets such things
    // itself while it steps, and nothing steps it afterwards.
    ValueTest() {
        box = Put("Square", {10, 0}, PhysicsType::STATIC);
        level->GetRavuObject(box)->rotation = 30;
        level->GetRavuObject(box)->scale = {2, 1};
        level->GetRavuObject(box)->tag = "red";
        neighbour = Put("Square", {10.5f, 0}, PhysicsType::STATIC);
        // The group is moved, scaled by 2 and turned by 90 degrees, so that own and global values
        // of its children differ. The child at (1, 0) comes to lie at (20, 5) + (0, 2) = (20, 7).
        group = Put("Group", {20, 5});
        level->GetRavuObject(group)->scale = {2, 2};
        level->GetRavuObject(group)->rotation = 90;
        child = Put("Square", {1, 0}, PhysicsType::NONE, group);
        innerGroup = Put("Group", {0, 0}, PhysicsType::NONE, group);
        grandchild = Put("Circle", {0, 0}, PhysicsType::NONE, innerGroup);
        button = Put("Button", {40, 0});
        unit = Put("Unit facing left", {50, 0});
        Start();
        // Two steps give the run a time of 2 / 60, which FLOAT_TIME is compared with.
        Run(2);

        dynamic_cast<IActivatableEntity&>(*game->GetRavuObject(button)->entity).Activate(nullptr);
        dynamic_cast<IDamageableEntity&>(*game->GetRavuObject(unit)->entity).Kill();
        player = game->GetRavuObjectWithPrefabType(RavuPrefabType::CHARACTER);
        auto& character = static_cast<CharacterEntity&>(*player->entity);
        character.onGround = character.onGrabber = character.hooked = character.inFloatingZone = true;
        character.usingFan = character.jumpLocked = true;
        character.boosterDirection = {1, 0};
        character.velocity = {3, 4};

        game->inputDown = game->inputHeld = game->inputReleased = true;
        // Both stand for the left side, so the checks for left expect true and those for right
        // false.
        game->inputState.direction = game->heldSide = -1;
        // The two touches differ in state and place, so it can be seen which one is read. The
        // tables get this one for the script's own pointer index, 2, and the secondary one for
        // index 0. An index of -1 finds no place and gives 0,0.
        game->inputState.touch.state = GameInputTouchState::DOWN;
        game->inputState.touch.position = {5, 6};
        game->inputState.secondaryTouch.state = GameInputTouchState::RELEASED;
        game->inputState.secondaryTouch.position = {7, 8};
        game->inputState.secondaryTouch.worldPosition = {70, 80};

        script.game = game;
        script.sourceObjectRef = game->GetRavuObject(box);
        script.collidedObjectRef = game->GetRavuObject(neighbour);
        script.collisionPoint = {1, 2};
        script.collisionNormal = {0, 1};
        script.damageAmount = 12.5f;
        script.pointerIndex = 2;
        script.lastAudioInstanceId = 77;
        // Two contexts share one script and form a chain, like an action within the actions of
        // another.
        outer.scriptContext = context.scriptContext = &script;
        context.parentContext = &outer;
        // The level on which the inner context stands. Values may name a level: without one they
        // read the count 4 and the child set below, while level 0 leads to the outer context,
        // whose count is 0 and which has no object.
        context.actionLevel = 1;
        context.targetObjectRef = game->GetRavuObject(group);
        context.repeatCount = 4;
        context.repeatObjectRef = game->GetRavuObject(child);
    }
    ~ValueTest() override { script.Reset(); }

    // Evaluates each case by itself and turns a ScriptError into the text error, so one that fails
    // doesn't keep the rest of the table from being checked. The name of the type is added to a
    // failure, as the texts alone wouldn't tell which case it was.
    void Check(std::initializer_list<Case> cases) {
        for (const Case& c : cases) {
            Note(*c.value);
            std::string found;
            try {
                found = Evaluate(*c.value, context);
            } catch (const ScriptError&) {
                found = "error";
            }
            EXPECT_EQ(found, c.expected) << EnumName(c.value->type);
        }
    }
    // Goes down through the operands, so a type counts as met when it appears just inside another
    // value. Values without operands have a null list.
    void Note(const RavuValue& value) {
        seen.insert(value.type);
        if (!value.subValues) return;
        for (const RavuValuePtr& operand : *value.subValues) Note(*operand);
    }
    // A variable and a parameter of the category that hold the value.
    RavuValuePtr Held(RavuValueType reader, RavuValuePtr value) {
        // Counted up from 1000, so that the ids stay clear of the few that the fixture's level may
        // use, and each place has its own.
        int32_t id = nextSlot++;
        if (IsParameter(reader)) {
            auto slot = std::make_unique<RavuScriptParameterInstance>();
            slot->parameterId = id;
            slot->Set(GetCategory(reader), context, *value);
            script.parameterInstances.push_back(std::move(slot));
        } else {
            auto variable = std::make_shared<RavuVariable>();
            variable->id = id;
            variable->type = GetCategory(reader);
            variable->initialValue = value;
            // The variable has no value from the run's start, as it is loaded after it. Reset
            // gives it one.
            game->LoadVariable(variable)->Reset(context);
        }
        return Id(reader, id);
    }

    int32_t box, neighbour, group, child, innerGroup, grandchild, button, unit;
    int32_t nextSlot = 1000;
    RavuObjectRef* player = nullptr;
    RavuScriptContext script;
    RavuScriptActionContext context, outer;
    // The types met so far by this test. The first test compares it with the whole enumeration.
    std::set<RavuValueType> seen;
};

// Goes through the categories one after another: truth values, whole numbers, fractions, texts
// with colours and vectors, then objects and the remaining constants. After that come the
// variables and parameters, and last what depends on the run. Each row is a value and the text
// that Evaluate must give for it.
TEST_F(ValueTest, EveryKindGivesWhatScriptsRelyOn) {
    // Numbers are compared exactly: 1.0000001 differs from 1, and what is not a number differs
    // even from itself. Colours allow a small difference, so 1.000001 passes and 0.99 doesn't. A
    // missing text equals an empty one, and two missing objects equal each other. For collisions
    // the long lists put one box twenty times against four objects: the neighbour half a unit away
    // is found, while the box itself doesn't collide with itself.
    Check({
        {Bool(true), "true"},
        {Of(BOOL_NOT, {Bool(false)}), "true"},
        {Of(BOOL_AND, {Bool(true), Bool(false)}), "false"},
        {Of(BOOL_OR, {Bool(false), Bool(true)}), "true"},
        {Of(BOOL_EQUAL_BOOL, {Bool(true), Bool(false)}), "false"},
        {Of(BOOL_NOT_EQUAL_BOOL, {Bool(true), Bool(false)}), "true"},
        {Of(BOOL_EQUAL_NUMBER, {Int(1), Float(1.0000001f)}), "false"},
        {Of(BOOL_EQUAL_NUMBER, {Float(NOT_A_NUMBER), Float(NOT_A_NUMBER)}), "false"},
        {Of(BOOL_NOT_EQUAL_NUMBER, {Float(NOT_A_NUMBER), Float(NOT_A_NUMBER)}), "true"},
        {Of(BOOL_EQUAL_STRING, {NoText(), Text("")}), "true"},
        {Of(BOOL_EQUAL_STRING, {NoText(), NoText()}), "true"},
        {Of(BOOL_NOT_EQUAL_STRING, {Text("a"), Text("A")}), "true"},
        {Of(BOOL_EQUAL_COLOR, {Colored(1, 1, 1, 1), Colored(1, 1, 1, 1.000001f)}), "true"},
        {Of(BOOL_NOT_EQUAL_COLOR, {Colored(1, 1, 1, 1), Colored(1, 1, 1, 0.99f)}), "true"},
        {Of(BOOL_EQUAL_VECTOR, {Vector(1, 2), Vector(1, 2.00002f)}), "false"},
        {Of(BOOL_NOT_EQUAL_VECTOR, {Vector(NOT_A_NUMBER, 0), Vector(0, 0)}), "true"},
        {Of(BOOL_EQUAL_OBJECT, {AnObject(999), AnObject(0)}), "true"},
        {Of(BOOL_NOT_EQUAL_OBJECT, {AnObject(box), AnObject(neighbour)}), "true"},
        {Of(BOOL_LESS, {Int(1), Float(NOT_A_NUMBER)}), "false"},
        {Of(BOOL_LESS_OR_EQUAL, {Int(2), Float(2)}), "true"},
        {Of(BOOL_GREATER, {Int(2), Int(2)}), "false"},
        {Of(BOOL_GREATER_OR_EQUAL, {Int(2), Int(2)}), "true"},
        {Of(BOOL_OBJECT_DEAD, {AnObject(unit)}), "true"},
        {Of(BOOL_OBJECT_DEAD, {AnObject(box)}), "false"},
        {Of(BOOL_OBJECT_ACTIVATED, {AnObject(button)}), "true"},
        {Of(BOOL_OBJECT_ACTIVATED, {AnObject(0)}), "false"},
        {Of(BOOL_PLAYER_ON_GROUND), "true"},
        {Of(BOOL_PLAYER_ON_GROUND, {AnObject(unit)}), "false"},
        {Of(BOOL_PLAYER_ON_WALLJUMP), "true"},
        {Of(BOOL_PLAYER_ON_BOOSTER), "true"},
        {Of(BOOL_PLAYER_ON_SWING), "true"},
        {Of(BOOL_PLAYER_IN_FLOATING_ZONE), "true"},
        {Of(BOOL_PLAYER_USING_GLIDER), "true"},
        {Of(BOOL_PLAYER_JUMP_LOCKED), "true"},
        {Of(BOOL_OBJECTS_COLLIDING, {Objects({box}), AnObject(neighbour)}), "true"},
        {Of(BOOL_OBJECTS_COLLIDING, {AnObject(box), Objects({button, child})}), "false"},
        {Of(BOOL_OBJECTS_COLLIDING, {Objects({}), AnObject(neighbour)}), "false"},
        {Of(BOOL_OBJECTS_COLLIDING,
            {Objects(std::vector(20, box)), Objects({child, button, unit, neighbour})}),
         "true"},
        {Of(BOOL_OBJECTS_COLLIDING, {Objects(std::vector(20, box)), Objects({child, button, unit, box})}),
         "false"},
        {Of(BOOL_OBJECTS_COLLIDING_WITH_POINT, {AnObject(box), Vector(10, 0)}), "true"},
        {Of(BOOL_OBJECTS_COLLIDING_WITH_POINT, {AnObject(box), Vector(NOT_A_NUMBER, 0)}), "false"},
        {Of(BOOL_INPUT_DOWN), "true"},
        {Of(BOOL_INPUT_DOWN_LEFT), "true"},
        {Of(BOOL_INPUT_DOWN_RIGHT), "false"},
        {Of(BOOL_INPUT_HELD), "true"},
        {Of(BOOL_INPUT_HELD_LEFT), "true"},
        {Of(BOOL_INPUT_HELD_RIGHT), "false"},
        {Of(BOOL_INPUT_RELEASED), "true"},
        {Of(BOOL_INPUT_RELEASED_LEFT), "true"},
        {Of(BOOL_INPUT_RELEASED_RIGHT), "false"},
        {Of(BOOL_POINTER_DOWN), "true"},
        {Of(BOOL_POINTER_DOWN, {Int(3)}), "false"},
        {Of(BOOL_POINTER_HELD), "false"},
        {Of(BOOL_POINTER_RELEASED, {Int(0)}), "true"},
    });
    // Overflow wraps round, so the greatest number plus 1 is the least. Division cuts off towards
    // zero, and by zero it gives 0, while the remainder by zero is the dividend. Halves are
    // rounded to the even neighbour: 0.5 to 0 and 1.5 to 2. Too great a fraction stops at the
    // greatest number, but infinity gives the least. The sign of 0 is 1. A set counts repetitions
    // but not missing objects. The length of a text is 4 for three characters, because the last
    // takes two units in UTF-16.
    Check({
        {Int(-7), "-7"},
        {Of(INT_ADD, {Int(INT32_MAX), Int(1)}), "-2147483648"},
        {Of(INT_SUBTRACT, {Int(INT32_MIN), Int(1)}), "2147483647"},
        {Of(INT_MULTIPLY, {Int(65536), Int(65536)}), "0"},
        {Of(INT_DIVIDE, {Int(7), Int(-2)}), "-3"},
        {Of(INT_DIVIDE, {Int(INT32_MIN), Int(-1)}), "-2147483648"},
        {Of(INT_DIVIDE, {Int(5), Int(0)}), "0"},
        {Of(INT_MODULO, {Int(-7), Int(2)}), "-1"},
        {Of(INT_MODULO, {Int(5), Int(0)}), "5"},
        {Of(INT_MODULO, {Int(INT32_MIN), Int(-1)}), "0"},
        {Of(INT_MINIMUM, {Int(2), Int(-3)}), "-3"},
        {Of(INT_MAXIMUM, {Int(2), Int(-3)}), "2"},
        {Of(INT_ABS, {Int(INT32_MIN)}), "-2147483648"},
        {Of(INT_SIGN, {Int(0)}), "1"},
        {Of(INT_ROUND, {Float(0.5f)}), "0"},
        {Of(INT_ROUND, {Float(1.5f)}), "2"},
        {Of(INT_ROUND, {Float(-2.5f)}), "-2"},
        {Of(INT_ROUND, {Float(-2.6f)}), "-3"},
        {Of(INT_ROUND, {Float(NOT_A_NUMBER)}), "0"},
        {Of(INT_CEIL, {Float(3e9f)}), "2147483647"},
        {Of(INT_CEIL, {Float(-1.5f)}), "-1"},
        {Of(INT_FLOOR, {Float(ENDLESS)}), "-2147483648"},
        {Of(INT_FLOOR, {Float(-1.5f)}), "-2"},
        {Of(INT_RANDOM, {Int(3), Int(3)}), "3"},
        {Of(INT_REPEAT_COUNT), "4"},
        {Of(INT_REPEAT_COUNT, {Int(0)}), "0"},
        {Of(INT_OBJECT_DIRECTION, {AnObject(unit)}), "-1"},
        {Of(INT_OBJECT_DIRECTION, {AnObject(box)}), "0"},
        {Of(INT_OBJECT_SET_COUNT, {Objects({box, box, 999})}), "2"},
        {Of(INT_LAST_SOUND_INSTANCE), "77"},
        {Of(INT_STRING_LENGTH, {Text("añ😀")}), "4"},
        {Of(INT_STRING_LENGTH, {NoText()}), "0"},
        {Of(INT_ABS, {Float(2)}), "0"},  // no conversion
    });
    // Dividing by zero gives 0, also for a negative zero, but the remainder by zero is not a
    // number. FLOAT_MIN and FLOAT_MAX treat such a number differently. Angles are in degrees.
    // Twelve semitones give slightly less than 2, which must stay so, as scripts hear the result.
    // Rounding 1.125 to two decimals goes to the even 1.12, and 16 or -1 decimals are errors. The
    // child's own rotation is 0 and its global one the 90 of the group.
    Check({
        {Float(0.25f), "0.25"},
        {Of(FLOAT_ADD, {Int(1), Float(0.5f)}), "1.5"},
        {Of(FLOAT_SUBTRACT, {Int(1), Float(0.5f)}), "0.5"},
        {Of(FLOAT_MULTIPLY, {Float(3e38f), Int(2)}), "Infinity"},
        {Of(FLOAT_DIVIDE, {Int(1), Int(4)}), "0.25"},
        {Of(FLOAT_DIVIDE, {Int(1), Float(-0.0f)}), "0"},
        {Of(FLOAT_MODULO, {Float(-5.5f), Int(2)}), "-1.5"},
        {Of(FLOAT_MODULO, {Int(5), Int(0)}), "NaN"},
        {Of(FLOAT_MIN, {Float(NOT_A_NUMBER), Int(1)}), "1"},
        {Of(FLOAT_MAX, {Int(1), Float(NOT_A_NUMBER)}), "NaN"},
        {Of(FLOAT_ABS, {Float(-2)}), "2"},
        {Of(FLOAT_SIGN, {Int(0)}), "1"},
        {Of(FLOAT_SIGN, {Float(NOT_A_NUMBER)}), "-1"},
        {Of(FLOAT_ROUND, {Float(2.5f)}), "2"},
        {Of(FLOAT_ROUND, {Float(-3.5f)}), "-4"},
        {Of(FLOAT_CEIL, {Float(0.1f)}), "1"},
        {Of(FLOAT_FLOOR, {Float(-0.1f)}), "-1"},
        {Of(FLOAT_COS, {Int(60)}), "0.5"},
        {Of(FLOAT_SIN, {Int(30)}), "0.5"},
        {Of(FLOAT_TAN, {Int(45)}), "1"},
        {Of(FLOAT_ACOS, {Int(0)}), "90"},
        {Of(FLOAT_ACOS, {Int(2)}), "NaN"},
        {Of(FLOAT_ASIN, {Int(-1)}), "-90"},
        {Of(FLOAT_ATAN, {Int(1)}), "45"},
        {Of(FLOAT_SQRT, {Int(-1)}), "NaN"},
        {Of(FLOAT_POW, {Int(2), Float(0.5f)}), "1.414214"},
        {Of(FLOAT_RANDOM, {Int(2), Int(2)}), "2"},
        {Of(FLOAT_TIME), "0.03333334"},
        {Of(FLOAT_LEVEL_TIME), "0"},
        {Of(FLOAT_SEMITONES, {Int(12)}), "1.999931"},
        {Of(FLOAT_VECTOR_X, {Vector(3, 4)}), "3"},
        {Of(FLOAT_VECTOR_Y, {Vector(3, 4)}), "4"},
        {Of(FLOAT_VECTOR_LENGTH, {Vector(3, 4)}), "5"},
        {Of(FLOAT_VECTOR_LENGTH_SQR, {Vector(3, 4)}), "25"},
        {Of(FLOAT_VECTOR_DISTANCE, {Vector(3, 4), Vector(0, 0)}), "5"},
        {Of(FLOAT_VECTOR_DISTANCE_SQR, {Vector(3, 4), Vector(3, 2)}), "4"},
        {Of(FLOAT_VECTOR_DOT, {Vector(1, 2), Vector(3, 4)}), "11"},
        {Of(FLOAT_VECTOR_ANGLE, {Vector(0, -1)}), "-90"},
        {Of(FLOAT_VECTOR_ANGLE, {Vector(0, 0)}), "0"},
        {Of(FLOAT_VECTOR_ANGLE_BETWEEN, {Vector(1, 0), Vector(-1, 0)}), "180"},
        {Of(FLOAT_OBJECT_ROTATION, {AnObject(box)}), "30"},
        {Of(FLOAT_OBJECT_ROTATION, {AnObject(child)}), "0"},
        {Of(FLOAT_OBJECT_GLOBAL_ROTATION, {AnObject(child)}), "90"},
        {Of(FLOAT_DAMAGE_AMOUNT), "12.5"},
        {Of(FLOAT_ROUND_DECIMALS, {Float(1.125f), Int(2)}), "1.12"},
        {Of(FLOAT_ROUND_DECIMALS, {Float(1e20f), Int(2)}), "1E+20"},
        {Of(FLOAT_ROUND_DECIMALS, {Float(1), Int(16)}), "error"},
        {Of(FLOAT_ROUND_DECIMALS, {Float(1), Int(-1)}), "error"},
        {Of(FLOAT_COLOR_R, {Colored(1, 2, 3, 4)}), "1"},
        {Of(FLOAT_COLOR_G, {Colored(1, 2, 3, 4)}), "2"},
        {Of(FLOAT_COLOR_B, {Colored(1, 2, 3, 4)}), "3"},
        {Of(FLOAT_COLOR_A, {Colored(1, 2, 3, 4)}), "4"},
    });
    // Joining two missing texts gives an empty one, not a missing one. Numbers are written with up
    // to seven digits and then with an exponent. A substring of length -1 reaches to the end, and
    // one that is too long is cut there. A vector that is divided by one with a zero in it becomes
    // zero as a whole, so (1, 2) / (2, 0) isn't (0.5, 0). A very short vector is normalized to
    // zero. Turning by 180 degrees leaves the tiny rest that float arithmetic gives.
    Check({
        {NoText(), "none"},
        {Of(STRING_FROM_INT, {Int(-12)}), "'-12'"},
        {Of(STRING_FROM_FLOAT, {Float(2.5f)}), "'2.5'"},
        {Of(STRING_FROM_FLOAT, {Float(12345678)}), "'1.234568E+07'"},
        {Of(STRING_FROM_FLOAT, {Float(0.00001f)}), "'1E-05'"},
        {Of(STRING_FROM_FLOAT, {Float(-ENDLESS)}), "'-Infinity'"},
        {Of(STRING_CONCAT, {NoText(), NoText()}), "''"},
        {Of(STRING_CONCAT, {Text("a"), Text("b")}), "'ab'"},
        {Of(STRING_OBJECT_TAG, {AnObject(box)}), "'red'"},
        {Of(STRING_OBJECT_TAG, {AnObject(0)}), "none"},
        {Of(STRING_OBJECT_TAG, {AnObject(neighbour)}), "''"},
        {Of(STRING_SUBSTRING, {Text("abcde"), Int(1), Int(-1)}), "'bcde'"},
        {Of(STRING_SUBSTRING, {Text("abcde"), Int(1), Int(10)}), "'bcde'"},
        {Of(STRING_SUBSTRING, {Text("abcde"), Int(1), Int(2)}), "'bc'"},
        {Of(STRING_SUBSTRING, {Text("abcde"), Int(5), Int(1)}), "''"},
        {Of(STRING_SUBSTRING, {NoText(), Int(-1), Int(1)}), "''"},
        {Of(STRING_SUBSTRING, {NoText(), Int(0), Int(1)}), "''"},
        {Colored(1, 2, 3, 4), "1,2,3,4"},
        {Of(COLOR_VALUES, {Int(2), Int(0), Int(-1), Int(1)}), "2,0,-1,1"},
        {Of(COLOR_OBJECT_COLOR, {AnObject(0)}), "0,0,0,0"},
        {Vector(1, 2), "1,2"},
        {Of(VECTOR_VALUES, {Int(3), Int(4)}), "3,4"},
        {Of(VECTOR_ADD, {Vector(1, 2), Vector(3, 4)}), "4,6"},
        {Of(VECTOR_SUBTRACT, {Vector(1, 2), Vector(3, 5)}), "-2,-3"},
        {Of(VECTOR_MULTIPLY, {Vector(1, 2), Vector(3, 4)}), "3,8"},
        {Of(VECTOR_DIVIDE, {Vector(1, 2), Vector(2, 4)}), "0.5,0.5"},
        {Of(VECTOR_DIVIDE, {Vector(1, 2), Vector(2, 0)}), "0,0"},
        {Of(VECTOR_NORMALIZE, {Vector(0.000001f, 0)}), "0,0"},
        {Of(VECTOR_NORMALIZE, {Vector(0, -9)}), "0,-1"},
        {Of(VECTOR_PERPENDICULAR, {Vector(1, 2)}), "-2,1"},
        {Of(VECTOR_REFLECT, {Vector(1, -1), Vector(0, 1)}), "1,1"},
        {Of(VECTOR_ROTATE, {Vector(1, 0), Int(180)}), "-1,-8.742278E-08"},
        {Of(VECTOR_OBJECT_POS, {AnObject(child)}), "1,0"},
        {Of(VECTOR_OBJECT_GLOBAL_POS, {AnObject(child)}), "20,7"},
        {Of(VECTOR_OBJECT_SCALE, {AnObject(child)}), "1,1"},
        {Of(VECTOR_OBJECT_GLOBAL_SCALE, {AnObject(child)}), "2,2"},
        {Of(VECTOR_OBJECT_VELOCITY, {Of(OBJECT_PLAYER)}), "3,4"},
        {Of(VECTOR_OBJECT_VELOCITY, {AnObject(unit)}), "0,0"},
        {Of(VECTOR_COLLISION_POINT), "1,2"},
        {Of(VECTOR_COLLISION_NORMAL), "0,1"},
        {Of(VECTOR_POINTER_POSITION), "5,6"},
        {Of(VECTOR_POINTER_POSITION, {Int(-1)}), "0,0"},
        {Of(VECTOR_POINTER_WORLD_POSITION, {Int(0)}), "70,80"},
        {Of(VECTOR_POINTER_POSITION_DEPRECATED), "7,8"},
        {Of(VECTOR_POINTER_WORLD_POSITION_DEPRECATED), "70,80"},
    });
    auto text = [](int32_t id) { return std::to_string(id); };
    // Written by the same ToText as lists elsewhere, which has to join the ids with commas just as
    // Evaluate does.
    auto list = [](std::initializer_list<int32_t> ids) { return ToText(std::vector<int32_t>(ids)); };
    int32_t layerId = level->layers.front()->id;
    // The two sets share the child and nothing else, so union, intersection and difference each
    // give another result.
    RavuValuePtr some = Objects({box, child}), other = Objects({child, button});
    // Missing objects drop out of a constant set, repetitions stay. At 10.25 the neighbour and the
    // box are equally far away, and the first in the set wins. The circle has a radius of -0.5,
    // which counts like 0.5, and includes the neighbour exactly on its rim. The flag of the union
    // decides whether the shared child appears twice. An intersection keeps the repetitions of its
    // first set. An index past the end gives no object and removes none. An easing without a name
    // is written as its number.
    Check({
        {AnObject(999), "none"},
        {Of(OBJECT_ANY_OBJECT), "none"},
        {Of(OBJECT_FIRST_FROM_SET, {some}), text(box)},
        {Of(OBJECT_FIRST_FROM_SET), "none"},
        {Of(OBJECT_RANDOM_FROM_SET), "none"},
        {Of(OBJECT_RANDOM_FROM_SET, {Objects({box})}), text(box)},
        {Of(OBJECT_ELEMENT_FROM_SET, {some, Int(1)}), text(child)},
        {Of(OBJECT_ELEMENT_FROM_SET, {some, Int(-1)}), "none"},
        {Of(OBJECT_ELEMENT_FROM_SET, {some, Int(2)}), "none"},
        {Of(OBJECT_SOURCE_OBJECT), text(box)},
        {Of(OBJECT_COLLIDED_OBJECT), text(neighbour)},
        {Of(OBJECT_TARGET_OBJECT), text(group)},
        {Of(OBJECT_PLAYER), text(player->id)},
        {Of(OBJECT_PARENT, {AnObject(grandchild)}), text(innerGroup)},
        {Of(OBJECT_PARENT, {AnObject(group)}), "none"},
        {Of(OBJECT_REPEAT_OBJECT), text(child)},
        {Of(OBJECT_REPEAT_OBJECT, {Int(0)}), "none"},
        {Of(OBJECT_CLOSEST_FROM_POINT, {Objects({unit, neighbour, box}), Vector(10.25f, 0)}),
         text(neighbour)},
        {Objects({box, 999, box}), list({box, box})},
        {Of(OBJECT_SET_CONCAT_DEPRECATED, {some, other}), list({box, child, child, button})},
        {Of(OBJECT_SET_PLAYERS), text(player->id)},
        {Of(OBJECT_SET_OBJECTS_WITH_TAG, {Text("red")}), text(box)},
        {Of(OBJECT_SET_OBJECTS_WITH_TAG, {Text("blue")}), ""},
        {Of(OBJECT_SET_OBJECTS_WITH_TAG, {NoText()}), ""},
        {Of(OBJECT_SET_CHILDREN, {AnObject(group), Bool(false)}), list({child, innerGroup})},
        {Of(OBJECT_SET_CHILDREN, {AnObject(group), Bool(true)}), list({child, innerGroup, grandchild})},
        {Of(OBJECT_SET_OBJECTS_IN_LAYER, {Id(LAYER_CONSTANT, layerId), Bool(false)}),
         list({1, 2, box, neighbour, group, button, unit})},
        {Of(OBJECT_SET_OBJECTS_IN_LAYER), "error"},
        {Of(OBJECT_SET_OBJECTS_IN_CIRCLE, {Objects({box, neighbour, unit}), Vector(10, 0), Float(-0.5f)}),
         list({box, neighbour})},
        {Of(OBJECT_SET_OBJECTS_IN_CIRCLE, {Objects({box, neighbour}), Vector(10, 0), Int(0)}), text(box)},
        {Of(OBJECT_SET_UNION, {some, other, Bool(false)}), list({box, child, button})},
        {Of(OBJECT_SET_UNION, {some, other, Bool(true)}), list({box, child, child, button})},
        {Of(OBJECT_SET_INTERSECTION, {Objects({box, box, child}), Objects({box})}), list({box, box})},
        {Of(OBJECT_SET_DIFFERENCE, {some, other}), text(box)},
        {Of(OBJECT_SET_REMOVE_AT_INDEX, {some, Int(0)}), text(child)},
        {Of(OBJECT_SET_REMOVE_AT_INDEX, {some, Int(2)}), list({box, child})},
        {Named(SOUND_CONSTANT, "boom"), "'boom'"},
        {Named(MUSIC_CONSTANT, "_none"), "'_none'"},
        {Of(SPRITE_CONSTANT), "'shapes_decoration#square'"},
        {Id(TRANSITION_CONSTANT, 3), "3"},
        {Id(EASING_CONSTANT, 2), "EASE_IN"},
        {Id(EASING_CONSTANT, 25), "25"},
        {Id(SCRIPT_CONSTANT, 9), "9"},
        {Id(LAYER_CONSTANT, layerId), text(layerId)},
        {Id(LAYER_CONSTANT, 999), "none"},
    });
    // Runs the same table twice, once with variables and once with parameters, since both must
    // give back what they hold. The two types in the list just stand for the two kinds.
    for (RavuValueType readers : {BOOL_VARIABLE, BOOL_PARAMETER}) {
        bool isVariable = readers == BOOL_VARIABLE;
        auto reader = [&](RavuValueType variable, RavuValueType parameter) {
            return isVariable ? variable : parameter;
        };
        // The float reader gets a whole number and has to convert it. The last three rows read an
        // id that nobody has made, and get the empty value of their category instead of an error.
        Check({
            {Held(reader(BOOL_VARIABLE, BOOL_PARAMETER), Bool(true)), "true"},
            {Held(reader(INT_VARIABLE, INT_PARAMETER), Int(5)), "5"},
            {Held(reader(FLOAT_VARIABLE, FLOAT_PARAMETER), Int(5)), "5"},
            {Held(reader(STRING_VARIABLE, STRING_PARAMETER), Text("hi")), "'hi'"},
            {Held(reader(COLOR_VARIABLE, COLOR_PARAMETER), Colored(1, 0, 0, 1)), "1,0,0,1"},
            {Held(reader(VECTOR_VARIABLE, VECTOR_PARAMETER), Vector(1, 2)), "1,2"},
            {Held(reader(SOUND_VARIABLE, SOUND_PARAMETER), Named(SOUND_CONSTANT, "boom")), "'boom'"},
            {Held(reader(MUSIC_VARIABLE, MUSIC_PARAMETER), Named(MUSIC_CONSTANT, "song")), "'song'"},
            {Held(reader(OBJECT_VARIABLE, OBJECT_PARAMETER), AnObject(box)), text(box)},
            {Held(reader(OBJECT_SET_VARIABLE, OBJECT_SET_PARAMETER), some), list({box, child})},
            {Held(reader(TRANSITION_VARIABLE, TRANSITION_PARAMETER), Id(TRANSITION_CONSTANT, 2)), "2"},
            {Held(reader(EASING_VARIABLE, EASING_PARAMETER), Id(EASING_CONSTANT, 1)), "EASE_IN_OUT"},
            {Held(reader(SPRITE_VARIABLE, SPRITE_PARAMETER), Named(SPRITE_CONSTANT, "a#b")), "'a#b'"},
            {Held(reader(SCRIPT_VARIABLE, SCRIPT_PARAMETER), Id(SCRIPT_CONSTANT, 3)), "3"},
            {Held(reader(LAYER_VARIABLE, LAYER_PARAMETER), Id(LAYER_CONSTANT, layerId)), text(layerId)},
            {Id(reader(COLOR_VARIABLE, COLOR_PARAMETER), 12345), "0,0,0,0"},
            {Id(reader(STRING_VARIABLE, STRING_PARAMETER), 12345), "none"},
            {Id(reader(OBJECT_SET_VARIABLE, OBJECT_SET_PARAMETER), 12345), ""},
        });
    }
    // What the run decides.
    EXPECT_EQ(
        Evaluate(*Of(OBJECT_SET_ALL_OBJECTS, {Bool(false)}), context).find(text(child)), std::string::npos);
    // With its flag set the set of all objects must count as many as the game has, children
    // included. Size and place of the camera are what this level gives after two steps, so they
    // change when the objects above or the camera do.
    Check(
        {{Of(INT_OBJECT_SET_COUNT, {Of(OBJECT_SET_ALL_OBJECTS, {Bool(true)})}),
          text(int32_t(game->ravuObjects.Count()))},
         {Of(FLOAT_CAMERA_VIEWPORT_SIZE), "18"},
         {Of(VECTOR_CAMERA_POS), "24.875,2.51"}});

    // A type that is added to the enumeration fails here until one of the tables has a case for
    // it. It has to come last, as the checks above collect the types.
    for (const auto& [name, type] : ENUM_ENTRIES<RavuValueType>) EXPECT_TRUE(seen.contains(type)) << name;
}

// Replays stand on the numbers that a run draws.
TEST_F(ValueTest, ChanceIsAskedOnceAndInOrder) {
    RavuValuePtr chance = Of(INT_RANDOM, {Int(1), Int(6)});
    // Wraps a draw in a truth value, so that the seed shows whether BOOL_AND and BOOL_OR looked at
    // their second operand.
    RavuValuePtr isLucky = Of(BOOL_EQUAL_NUMBER, {chance, Int(1)});
    // Each value with the number of draws it must make. Equal bounds and a set with one object
    // still cost a draw, an empty set none. AND and OR stop at the first operand when it decides.
    // A divisor of zero spares the dividend, a substring that starts at the end of the text spares
    // its length, and an empty first set spares the second.
    const std::pair<RavuValuePtr, int> draws[] = {
        {Of(INT_RANDOM, {Int(3), Int(3)}), 1},
        {Of(FLOAT_RANDOM, {Int(3), Int(3)}), 1},
        {Of(BOOL_AND, {Bool(false), isLucky}), 0},
        {Of(BOOL_OR, {Bool(true), isLucky}), 0},
        {Of(INT_DIVIDE, {chance, Int(0)}), 0},
        {Of(FLOAT_DIVIDE, {chance, chance}), 2},
        {Of(OBJECT_RANDOM_FROM_SET), 0},
        {Of(OBJECT_RANDOM_FROM_SET, {Objects({box})}), 1},
        {Of(STRING_SUBSTRING, {Text("a"), Int(1), chance}), 0},
        {Of(BOOL_OBJECTS_COLLIDING, {Objects({}), Of(OBJECT_RANDOM_FROM_SET, {Objects({box})})}), 0},
    };
    for (const auto& [value, count] : draws) {
        // A copy is advanced by the expected number of draws and must arrive at the same seed as
        // the game's own generator. This shows a draw too many as well as one too few, whatever
        // the value itself came to.
        SeededRandom expected = game->random;
        for (int n = 0; n < count; ++n) expected.Next(31);
        Evaluate(*value, context);
        EXPECT_EQ(game->random.seed, expected.seed) << EnumName(value->type);
    }
    // The divisor comes first.
    SeededRandom dice = game->random;
    // The declarations are carried out from left to right, so the first draw goes to the divisor.
    // NextInt(6) + 1 gives 1 to 6 like the bounds of chance.
    float divisor = float(dice.NextInt(6) + 1), dividend = float(dice.NextInt(6) + 1);
    EXPECT_EQ(Of(FLOAT_DIVIDE, {chance, chance})->GetFloat(context), dividend / divisor);
}

TEST_F(ValueTest, FiltersMatchWhatIsInTheirSet) {
    // IsValidObject asks whether an object passes a value that is used as a filter, as in the
    // triggers of scripts. OBJECT_ANY_OBJECT lets the box pass although it evaluates to no object.
    // An empty set and a missing object let nothing pass. The last value picks the child from a
    // set that also holds the box, so the box must not pass: the result counts, not the operand.
    const RavuObjectRef* object = game->GetRavuObject(box);
    EXPECT_TRUE(Of(OBJECT_ANY_OBJECT)->IsValidObject(context, object));
    EXPECT_TRUE(AnObject(box)->IsValidObject(context, object));
    EXPECT_TRUE(Objects({child, box})->IsValidObject(context, object));
    EXPECT_FALSE(Objects({})->IsValidObject(context, object));
    EXPECT_FALSE(AnObject(0)->IsValidObject(context, object));
    EXPECT_FALSE(Of(OBJECT_FIRST_FROM_SET, {Objects({child, box})})->IsValidObject(context, object));
}

TEST_F(ValueTest, BrokenTreesAreErrorsOfTheScript) {
    // An addition without operands must end as an error of the script, which can be caught and
    // reported, and not as a read through a null list.
    RavuValue lonely{.type = INT_ADD};
    EXPECT_THROW(lonely.GetInt(context), ScriptError);
    // A set without its ids is no error but simply empty.
    RavuValue withoutIds{.type = OBJECT_SET_CONSTANT};
    EXPECT_EQ(Evaluate(withoutIds, context), "");
    // A number outside the enumeration gives the empty value of whatever is asked for: 0 or no
    // object.
    RavuValue unknown{.type = RavuValueType(4711)};
    EXPECT_EQ(unknown.GetFloat(context), 0);
    EXPECT_EQ(unknown.GetObject(context), nullptr);
    // Conversion goes one way. A whole number can be read as a fraction, but a fraction asked for
    // as a whole number gives 0 and isn't cut to 5.
    EXPECT_EQ(Float(5)->GetInt(context), 0);
    EXPECT_EQ(Int(5)->GetFloat(context), 5);
}

}
