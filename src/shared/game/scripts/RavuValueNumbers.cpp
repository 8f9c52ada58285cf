// What values of scripts evaluate to: yes or no, and numbers. Each kind is a row in the table of its
// category.
//
// Operands are evaluated in their order, each once, unless a row says otherwise: where they draw by chance,
// replays stand on that order. So they go into variables first, as the order within an expression is not
// fixed.
#include <algorithm>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/base/Unicode.h"
#include "engine/object/Runtime.h"
#include "engine/physics/Collider.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/game/scripts/Evaluation.h"
#include "src/shared/game/scripts/SaturatedInt.h"
#include "src/shared/game/scripts/ValueLookup.h"

namespace Brastel {

using enum RavuValueType;

namespace {

// A squared distance, so that comparing needs no root: vectors 0.000005 apart give 2.5e-11 and are
// the same, those 0.00002 apart give 4e-10 and are not.
constexpr float SAME_SQUARED = 9.99999944e-11f;  // below it, colours and vectors are the same

float Square(float value) { return value * value; }

bool IsSame(Color a, Color b) {
    return Square(a.r - b.r) + Square(a.g - b.g) + Square(a.b - b.b) + Square(a.a - b.a) < SAME_SQUARED;
}

bool IsSame(Vector2 a, Vector2 b) { return Square(a.x - b.x) + Square(a.y - b.y) < SAME_SQUARED; }

// To the nearest whole number, halves to the even one.
template <class T>
T Rounded(T value) {
    // A half is told by its distance from the floor, which works below zero too: 2.5 gives 2, 3.5
    // gives 4, and -2.5 has the odd floor -3, so it gives -2. Other values move a half away from
    // zero and are cut there: -2.7 becomes -3.2, then -3.
    T whole = std::floor(value);
    if (value - whole == T(0.5)) return std::fmod(whole, T(2)) == 0 ? whole : whole + 1;
    return value >= 0 ? std::floor(value + T(0.5)) : std::ceil(value - T(0.5));
}

float RoundedTo(float value, int32_t decimals) {
    // The limits are those of POWERS, where decimals is the index.
    if (decimals < 0 || decimals > 15) throw ScriptError("a number is rounded to too many decimals");
    // Floats of this size are whole, so there is nothing to round.
    if (std::abs(value) >= 1e16f) return value;
    static constexpr double POWERS[] = {1e0, 1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                        1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    // The product is made in double, which keeps digits that a float would lose. In the default
    // rounding mode halves go to the even number: 0.125 with two decimals becomes 12.5, then 12,
    // then 0.12.
    return float(std::nearbyint(double(value) * POWERS[decimals]) / POWERS[decimals]);
}

// In degrees, with the sign of the cross product: from (1, 0) to (0, 1) it is 1 and the angle
// about 90, to (0, -1) it is -1 and the angle about -90. Vectors of almost no length have no
// direction and give 0.
float AngleBetween(Vector2 from, Vector2 to) {
    float length = std::sqrt((from.x * from.x + from.y * from.y) * (to.x * to.x + to.y * to.y));
    if (length < 1e-15f) return 0;
    float share = (from.x * to.x + from.y * to.y) / length;
    // Rounding can push the share of parallel vectors slightly past 1, where no arc cosine exists,
    // so it is clamped first.
    float angle = FixedMath::Acos(
                      share < -1  ? -1
                      : share > 1 ? 1
                                  : share) *
                  FixedMath::NEAREST_RADIANS_TO_DEGREES;
    return from.x * to.y - from.y * to.x < 0 ? -angle : angle;
}

// The entity of the object, as something that it may be.
template <class T>
T* EntityAs(const RavuObjectRef* object) {
    // No object, no entity and an entity of another type all come out as null, so callers need a
    // single check.
    return object ? dynamic_cast<T*>(object->entity.Get()) : nullptr;
}

// In a time that goes with the length of the lists, not with their product.
bool AreManyColliding(const std::vector<RavuObjectRef*>& some, const std::vector<RavuObjectRef*>& others) {
    // The colliders of the second group go into one list, so that a collider of the first asks
    // once about the whole group and not once per partner.
    PooledList<const Collider*> colliders;
    for (const RavuObjectRef* object : others) {
        for (const Ref<Collider>& collider : object->colliders) {
            if (collider) colliders->push_back(collider.Get());
        }
    }
    // For pointers to unrelated objects std::less promises an order, which a plain < does not.
    std::ranges::sort(*colliders, std::less());
    return std::ranges::any_of(some, [&](const RavuObjectRef* object) {
        return std::ranges::any_of(object->colliders, [&](const Ref<Collider>& collider) {
            return collider && collider->TouchesAny(*colliders);
        });
    });
}

bool AreColliding(const std::vector<RavuObjectRef*>& some, const std::vector<RavuObjectRef*>& others) {
    // Counts pairs of objects, not of colliders: 8 against 8 is 64 and goes pair by pair, 9
    // against 8 is 72 and is worth building and sorting a list. An empty group makes 0 pairs and
    // gives false. The objects must not be null, while their collider references may be.
    constexpr size_t MANY_PAIRS = 64;
    if (some.size() * others.size() > MANY_PAIRS) return AreManyColliding(some, others);
    for (const RavuObjectRef* a : some) {
        for (const RavuObjectRef* b : others) {
            for (const Ref<Collider>& own : a->colliders) {
                for (const Ref<Collider>& other : b->colliders) {
                    if (own && other && own->Touches(*other)) return true;
                }
            }
        }
    }
    return false;
}

bool AreCollidingWith(const std::vector<RavuObjectRef*>& objects, Vector2 point) {
    for (const RavuObjectRef* object : objects) {
        for (const Ref<Collider>& collider : object->colliders) {
            if (collider && collider->Contains(point)) return true;
        }
    }
    return false;
}

// Signed overflow is undefined in C++, so the rows below calculate in unsigned numbers and come
// back through here: 2147483647 + 1 becomes -2147483648.
int32_t Wrapped(uint32_t value) { return int32_t(value); }

// --- Yes or no

template <class Holds>
bool Compare(Evaluation e) {
    // Declarators of one declaration are evaluated from left to right, unlike the arguments of a
    // call, so the first operand draws before the second. Many rows below rely on this.
    float a = e.Float(0), b = e.Float(1);
    return Holds()(a, b);
}

template <bool EQUAL>
bool CompareBools(Evaluation e) {
    bool a = e.Bool(0), b = e.Bool(1);
    // One body serves both rows: with EQUAL false, operands that differ give false == false, which
    // is true.
    return (a == b) == EQUAL;
}

template <bool EQUAL>
bool CompareTexts(Evaluation e) {
    std::string a = e.Text(0), b = e.Text(1);
    return (a == b) == EQUAL;
}

template <bool EQUAL>
bool CompareColors(Evaluation e) {
    Color a = e.Color(0), b = e.Color(1);
    return IsSame(a, b) == EQUAL;
}

template <bool EQUAL>
bool CompareVectors(Evaluation e) {
    Vector2 a = e.Vector(0), b = e.Vector(1);
    return IsSame(a, b) == EQUAL;
}

template <bool EQUAL>
bool CompareObjects(Evaluation e) {
    const RavuObjectRef *a = e.Object(0), *b = e.Object(1);
    return (a == b) == EQUAL;
}

template <auto FIELD>
bool IsCharacter(Evaluation e) {
    // FIELD points to a flag of the character. An object that is no character gives false, as does
    // a missing one.
    const auto* character = EntityAs<CharacterEntity>(e.Object(0));
    return character && character->*FIELD;
}

// The button, anywhere or on one side of the screen.
template <bool Game::* STATE, int32_t SIDE = 0>
bool IsInput(Evaluation e) {
    const Game& game = e.GetGame();
    // A release is judged by heldSide, the other states by the current direction. The left rows
    // ask for -1, the right ones for 1, and a SIDE of 0 takes either.
    const int32_t side = STATE == &Game::inputReleased ? game.heldSide : game.inputState.direction;
    return game.*STATE && (SIDE == 0 || side == SIDE);
}

template <GameInputTouchState STATE>
bool IsPointer(Evaluation e) {
    // An index without a touch gives false for the three states alike, so a pointer that is not
    // held need not have been released.
    const GameInputTouch* touch = ValueLookup::Pointer(e.context, e.Int(0));
    return touch && touch->state == STATE;
}

bool BoolOfSlot(Evaluation e) { return e.Slot().boolValue; }

// The lambdas capture nothing, so the table can be a constant. AND and OR leave out the second
// operand when the first decides, and with it the draws it would make; the comparisons evaluate
// both.
constexpr ValueKind<bool> BOOLS[] = {
    {BOOL_CONSTANT, [](Evaluation e) { return e.value.boolValue; }},
    {BOOL_VARIABLE, BoolOfSlot},
    {BOOL_PARAMETER, BoolOfSlot},
    {BOOL_NOT, [](Evaluation e) { return !e.Bool(0); }},
    {BOOL_AND, [](Evaluation e) { return e.Bool(0) && e.Bool(1); }},
    {BOOL_OR, [](Evaluation e) { return e.Bool(0) || e.Bool(1); }},
    {BOOL_EQUAL_BOOL, CompareBools<true>},
    {BOOL_NOT_EQUAL_BOOL, CompareBools<false>},
    {BOOL_EQUAL_NUMBER, Compare<std::equal_to<>>},
    {BOOL_NOT_EQUAL_NUMBER, Compare<std::not_equal_to<>>},
    {BOOL_LESS, Compare<std::less<>>},
    {BOOL_LESS_OR_EQUAL, Compare<std::less_equal<>>},
    {BOOL_GREATER, Compare<std::greater<>>},
    {BOOL_GREATER_OR_EQUAL, Compare<std::greater_equal<>>},
    {BOOL_EQUAL_STRING, CompareTexts<true>},
    {BOOL_NOT_EQUAL_STRING, CompareTexts<false>},
    {BOOL_EQUAL_COLOR, CompareColors<true>},
    {BOOL_NOT_EQUAL_COLOR, CompareColors<false>},
    {BOOL_EQUAL_VECTOR, CompareVectors<true>},
    {BOOL_NOT_EQUAL_VECTOR, CompareVectors<false>},
    {BOOL_EQUAL_OBJECT, CompareObjects<true>},
    {BOOL_NOT_EQUAL_OBJECT, CompareObjects<false>},
    {BOOL_OBJECT_DEAD,
     [](Evaluation e) {
         auto* entity = EntityAs<IDamageableEntity>(e.Object(0));
         return entity && entity->IsDead();
     }},
    {BOOL_OBJECT_ACTIVATED,
     [](Evaluation e) {
         auto* entity = EntityAs<IActivatableEntity>(e.Object(0));
         return entity && entity->IsActivated();
     }},
    {BOOL_PLAYER_ON_GROUND, IsCharacter<&CharacterEntity::onGround>},
    {BOOL_PLAYER_ON_WALLJUMP, IsCharacter<&CharacterEntity::onGrabber>},
    {BOOL_PLAYER_ON_BOOSTER,
     [](Evaluation e) {
         const auto* character = EntityAs<CharacterEntity>(e.Object(0));
         // A direction within the tolerance of IsSame from zero counts as no booster.
         return character && !IsSame(character->boosterDirection, {});
     }},
    {BOOL_PLAYER_ON_SWING, IsCharacter<&CharacterEntity::hooked>},
    {BOOL_PLAYER_IN_FLOATING_ZONE, IsCharacter<&CharacterEntity::inFloatingZone>},
    {BOOL_PLAYER_USING_GLIDER, IsCharacter<&CharacterEntity::usingFan>},
    {BOOL_PLAYER_JUMP_LOCKED, IsCharacter<&CharacterEntity::jumpLocked>},
    {BOOL_OBJECTS_COLLIDING,
     [](Evaluation e) {
         PooledList<RavuObjectRef*> some, others;
         e.Objects(0, *some);
         // An empty first set settles the answer, so the second is not evaluated and draws
         // nothing. The row for a point differs and evaluates the point even then. Changing either
         // would shift the later draws of a replay.
         if (some->empty()) return false;
         e.Objects(1, *others);
         return AreColliding(*some, *others);
     }},
    {BOOL_OBJECTS_COLLIDING_WITH_POINT,
     [](Evaluation e) {
         PooledList<RavuObjectRef*> objects;
         e.Objects(0, *objects);
         Vector2 point = e.Vector(1);
         return AreCollidingWith(*objects, point);
     }},
    {BOOL_INPUT_DOWN, IsInput<&Game::inputDown>},
    {BOOL_INPUT_DOWN_LEFT, IsInput<&Game::inputDown, -1>},
    {BOOL_INPUT_DOWN_RIGHT, IsInput<&Game::inputDown, 1>},
    {BOOL_INPUT_HELD, IsInput<&Game::inputHeld>},
    {BOOL_INPUT_HELD_LEFT, IsInput<&Game::inputHeld, -1>},
    {BOOL_INPUT_HELD_RIGHT, IsInput<&Game::inputHeld, 1>},
    {BOOL_INPUT_RELEASED, IsInput<&Game::inputReleased>},
    {BOOL_INPUT_RELEASED_LEFT, IsInput<&Game::inputReleased, -1>},
    {BOOL_INPUT_RELEASED_RIGHT, IsInput<&Game::inputReleased, 1>},
    {BOOL_POINTER_DOWN, IsPointer<GameInputTouchState::DOWN>},
    {BOOL_POINTER_HELD, IsPointer<GameInputTouchState::HELD>},
    {BOOL_POINTER_RELEASED, IsPointer<GameInputTouchState::RELEASED>},
};

// --- Whole numbers

int32_t IntOfSlot(Evaluation e) { return e.Slot().intValue; }

// Sums and products wrap round, while floats come in through SaturatedInt, as a plain cast of a
// float beyond the range of int is undefined. INT_SIGN gives 1 for 0, not 0.
constexpr ValueKind<int32_t> INTS[] = {
    {INT_CONSTANT, [](Evaluation e) { return e.value.intValue; }},
    {INT_VARIABLE, IntOfSlot},
    {INT_PARAMETER, IntOfSlot},
    {INT_ADD,
     [](Evaluation e) {
         int32_t a = e.Int(0), b = e.Int(1);
         return Wrapped(uint32_t(a) + uint32_t(b));
     }},
    {INT_SUBTRACT,
     [](Evaluation e) {
         int32_t a = e.Int(0), b = e.Int(1);
         return Wrapped(uint32_t(a) - uint32_t(b));
     }},
    {INT_MULTIPLY,
     [](Evaluation e) {
         int32_t a = e.Int(0), b = e.Int(1);
         return Wrapped(uint32_t(a) * uint32_t(b));
     }},
    {INT_DIVIDE,
     [](Evaluation e) {
         // The divisor comes first here: if it is 0, the dividend is not evaluated at all.
         int32_t b = e.Int(1);
         if (b == 0) return e.DivisionByZero<int32_t>();
         int32_t a = e.Int(0);
         // Divided in 64 bits, as -2147483648 / -1 is 2147483648, which 32 bits cannot hold; it
         // wraps back to -2147483648.
         return Wrapped(uint32_t(int64_t(a) / b));
     }},
    {INT_MODULO,
     [](Evaluation e) {
         int32_t a = e.Int(0), b = e.Int(1);
         // A divisor of 0 gives back the first operand.
         if (b == 0) return a;
         // For -1 the remainder is 0 anyway, but -2147483648 % -1 would be undefined. Otherwise
         // the sign follows the first operand: -7 and 3 give -1.
         return b == -1 ? 0 : a % b;
     }},
    {INT_MINIMUM,
     [](Evaluation e) {
         int32_t a = e.Int(0), b = e.Int(1);
         return a < b ? a : b;
     }},
    {INT_MAXIMUM,
     [](Evaluation e) {
         int32_t a = e.Int(0), b = e.Int(1);
         return a > b ? a : b;
     }},
    {INT_ABS,
     [](Evaluation e) {
         int32_t a = e.Int(0);
         // As an unsigned number -5 is 4294967291, and 0 minus that wraps to 5. -2147483648 has no
         // positive partner and stays as it is.
         return a < 0 ? Wrapped(0 - uint32_t(a)) : a;
     }},
    {INT_SIGN, [](Evaluation e) { return e.Int(0) < 0 ? -1 : 1; }},
    {INT_ROUND, [](Evaluation e) { return SaturatedInt(Rounded(double(e.Float(0)))); }},
    {INT_CEIL, [](Evaluation e) { return SaturatedInt(std::ceil(e.Float(0))); }},
    {INT_FLOOR, [](Evaluation e) { return SaturatedInt(std::floor(e.Float(0))); }},
    {INT_RANDOM,
     [](Evaluation e) {
         int32_t min = e.Int(0), max = e.Int(1);
         // The 1 counts in the upper bound: 3 to 7 makes 5. Over the whole range of int the count
         // wraps to 0. The bounds are evaluated before the draw below, so draws within them come
         // first.
         int32_t count = Wrapped(uint32_t(max) - uint32_t(min) + 1);
         return Wrapped(uint32_t(e.GetGame().random.NextInt(count)) + uint32_t(min));
     }},
    {INT_REPEAT_COUNT, [](Evaluation e) { return e.context.GetRepeatCount(e.Int(0)); }},
    {INT_OBJECT_DIRECTION,
     [](Evaluation e) {
         auto* entity = EntityAs<IDirectionableEntity>(e.Object(0));
         // An object without a direction gives 0, as does a missing one.
         return entity ? entity->GetDirection() : 0;
     }},
    {INT_OBJECT_SET_COUNT,
     [](Evaluation e) {
         PooledList<RavuObjectRef*> objects;
         e.Objects(0, *objects);
         return int32_t(objects->size());
     }},
    {INT_LAST_SOUND_INSTANCE, [](Evaluation e) { return e.context.scriptContext->lastAudioInstanceId; }},
    {INT_STRING_LENGTH, [](Evaluation e) { return int32_t(Unicode::Length(e.Text(0))); }},
};

// --- Numbers

constexpr float RADIANS = FixedMath::DEGREES_TO_RADIANS, DEGREES = FixedMath::NEAREST_RADIANS_TO_DEGREES;

float FloatOfSlot(Evaluation e) { return e.Slot().floatValue; }

// Of the first operand alone.
template <float (*FUNCTION)(float)>
float Apply(Evaluation e) {
    // With FUNCTION as a template argument, each lambda yields a plain function of an Evaluation,
    // which a row can hold.
    return FUNCTION(e.Float(0));
}

Vector2 Difference(Evaluation e) {
    Vector2 a = e.Vector(0), b = e.Vector(1);
    return a - b;
}

// Scripts give and get angles in degrees, while FixedMath works in radians: sine, cosine and
// tangent multiply by RADIANS before the call, the arc functions by DEGREES after it, so 180 goes
// in as about 3.14159. FLOAT_SIGN gives 1 for 0.
constexpr ValueKind<float> FLOATS[] = {
    {FLOAT_CONSTANT, [](Evaluation e) { return e.value.floatValue; }},
    {FLOAT_VARIABLE, FloatOfSlot},
    {FLOAT_PARAMETER, FloatOfSlot},
    {FLOAT_ADD,
     [](Evaluation e) {
         float a = e.Float(0), b = e.Float(1);
         return a + b;
     }},
    {FLOAT_SUBTRACT,
     [](Evaluation e) {
         float a = e.Float(0), b = e.Float(1);
         return a - b;
     }},
    {FLOAT_MULTIPLY,
     [](Evaluation e) {
         float a = e.Float(0), b = e.Float(1);
         return a * b;
     }},
    {FLOAT_DIVIDE,
     [](Evaluation e) {
         float b = e.Float(1);
         // As with whole numbers, a divisor of 0 leaves the dividend unevaluated; -0 counts as 0
         // too.
         return b == 0 ? e.DivisionByZero<float>() : e.Float(0) / b;
     }},
    {FLOAT_MODULO,
     [](Evaluation e) {
         float a = e.Float(0), b = e.Float(1);
         return std::fmod(a, b);
     }},
    {FLOAT_MIN,
     [](Evaluation e) {
         float a = e.Float(0), b = e.Float(1);
         return a < b ? a : b;
     }},
    {FLOAT_MAX,
     [](Evaluation e) {
         float a = e.Float(0), b = e.Float(1);
         return a > b ? a : b;
     }},
    {FLOAT_ABS, Apply<[](float a) { return std::abs(a); }>},
    {FLOAT_SIGN, Apply<[](float a) { return a >= 0 ? 1.0f : -1.0f; }>},
    {FLOAT_ROUND, Apply<[](float a) { return Rounded(a); }>},
    {FLOAT_CEIL, Apply<[](float a) { return std::ceil(a); }>},
    {FLOAT_FLOOR, Apply<[](float a) { return std::floor(a); }>},
    {FLOAT_COS, Apply<[](float a) { return FixedMath::Cos(a * RADIANS); }>},
    {FLOAT_SIN, Apply<[](float a) { return FixedMath::Sin(a * RADIANS); }>},
    {FLOAT_TAN, Apply<[](float a) { return FixedMath::Tan(a * RADIANS); }>},
    {FLOAT_ACOS, Apply<[](float a) { return FixedMath::Acos(a) * DEGREES; }>},
    {FLOAT_ASIN, Apply<[](float a) { return FixedMath::Asin(a) * DEGREES; }>},
    {FLOAT_ATAN, Apply<[](float a) { return FixedMath::Atan(a) * DEGREES; }>},
    {FLOAT_SQRT, Apply<[](float a) { return std::sqrt(a); }>},
    {FLOAT_POW,
     [](Evaluation e) {
         float value = e.Float(0), power = e.Float(1);
         return FixedMath::Pow(value, power);
     }},
    {FLOAT_RANDOM,
     [](Evaluation e) {
         float min = e.Float(0), max = e.Float(1);
         // A draw of 0.25 between 2 and 6 gives 2 + 4 * 0.25 = 3. Bounds in reverse order work as
         // well, as the difference is then negative.
         return min + (max - min) * e.GetGame().random.NextFloat();
     }},
    {FLOAT_TIME, [](Evaluation e) { return float(e.GetGame().elapsed); }},
    {FLOAT_LEVEL_TIME, [](Evaluation e) { return float(e.GetGame().time); }},
    {FLOAT_SEMITONES, [](Evaluation e) { return FixedMath::Pow(1.05946f, float(e.Int(0))); }},
    {FLOAT_VECTOR_X, [](Evaluation e) { return e.Vector(0).x; }},
    {FLOAT_VECTOR_Y, [](Evaluation e) { return e.Vector(0).y; }},
    {FLOAT_VECTOR_LENGTH, [](Evaluation e) { return e.Vector(0).Length(); }},
    {FLOAT_VECTOR_LENGTH_SQR, [](Evaluation e) { return e.Vector(0).LengthSquared(); }},
    {FLOAT_VECTOR_DISTANCE, [](Evaluation e) { return Difference(e).Length(); }},
    {FLOAT_VECTOR_DISTANCE_SQR, [](Evaluation e) { return Difference(e).LengthSquared(); }},
    {FLOAT_VECTOR_DOT,
     [](Evaluation e) {
         Vector2 a = e.Vector(0), b = e.Vector(1);
         return a.x * b.x + a.y * b.y;
     }},
    {FLOAT_VECTOR_ANGLE, [](Evaluation e) { return AngleBetween({1, 0}, e.Vector(0)); }},
    {FLOAT_VECTOR_ANGLE_BETWEEN,
     [](Evaluation e) {
         Vector2 a = e.Vector(0), b = e.Vector(1);
         return AngleBetween(a, b);
     }},
    {FLOAT_OBJECT_ROTATION,
     [](Evaluation e) {
         const RavuObjectRef* object = e.Object(0);
         // A missing object, or one without a transform, counts as not rotated.
         return object && object->transform ? object->transform->LocalAngle() : 0;
     }},
    {FLOAT_OBJECT_GLOBAL_ROTATION,
     [](Evaluation e) {
         const RavuObjectRef* object = e.Object(0);
         return object && object->transform ? object->transform->Angle() : 0;
     }},
    {FLOAT_CAMERA_VIEWPORT_SIZE, [](Evaluation e) { return e.GetGame().view.OrthographicSize(); }},
    {FLOAT_DAMAGE_AMOUNT, [](Evaluation e) { return e.context.scriptContext->damageAmount; }},
    {FLOAT_ROUND_DECIMALS,
     [](Evaluation e) {
         float value = e.Float(0);
         // The value already has its variable, so the decimals are evaluated second; as two
         // arguments of this call their order would be open.
         return RoundedTo(value, e.Int(1));
     }},
    {FLOAT_COLOR_R, [](Evaluation e) { return e.Color(0).r; }},
    {FLOAT_COLOR_G, [](Evaluation e) { return e.Color(0).g; }},
    {FLOAT_COLOR_B, [](Evaluation e) { return e.Color(0).b; }},
    {FLOAT_COLOR_A, [](Evaluation e) { return e.Color(0).a; }},
};

// Made at compile time from the tables above. A type that is not in a table finds nothing there,
// which is how the getters below notice a value of the wrong category.
constexpr auto BOOL_KINDS = ByType(BOOLS);
constexpr auto INT_KINDS = ByType(INTS);
constexpr auto FLOAT_KINDS = ByType(FLOATS);

}

bool RavuValue::GetBool(const Context& context) const {
    if (auto get = BOOL_KINDS.Find(type)) return get({*this, context});
    ValueLookup::ReportWrongType(*this, context, "bool");
    return false;
}

// Float expressions are not converted here but reported; a script has to go through a row such as
// INT_ROUND or INT_FLOOR.
int32_t RavuValue::GetInt(const Context& context) const {
    if (auto get = INT_KINDS.Find(type)) return get({*this, context});
    ValueLookup::ReportWrongType(*this, context, "int");
    return 0;
}

float RavuValue::GetFloat(const Context& context) const {
    if (auto get = FLOAT_KINDS.Find(type)) return get({*this, context});
    // Whole numbers are taken where a float is wanted. Above 16777216 not every one has a float of
    // its own: 16777217 becomes 16777216.
    if (auto get = INT_KINDS.Find(type)) return float(get({*this, context}));
    ValueLookup::ReportWrongType(*this, context, "float");
    return 0;
}

}
