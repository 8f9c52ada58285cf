// What values of scripts evaluate to: yes or no, and numbers.
//
// Operands are evaluated in their order, each once, unless the code below says otherwise: where they draw by
// chance, replays stand on that order.
#include <algorithm>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/base/Unicode.h"
#include "engine/object/Runtime.h"
#include "engine/physics/Collider.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/RavuObjectRef.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/scripts/SaturatedInt.h"
#include "src/shared/game/scripts/ValueLookup.h"

namespace Brastel {

using enum RavuValueType;

namespace {

constexpr float SAME_SQUARED = 9.99999944e-11f;  // below it, colours and vectors are the same

float Square(float value) { return value * value; }

bool IsSame(Color a, Color b) {
    return Square(a.r - b.r) + Square(a.g - b.g) + Square(a.b - b.b) + Square(a.a - b.a) < SAME_SQUARED;
}

bool IsSame(Vector2 a, Vector2 b) { return Square(a.x - b.x) + Square(a.y - b.y) < SAME_SQUARED; }

// To the nearest whole number, halves to the even one.
template <class T>
T Rounded(T value) {
    T whole = std::floor(value);
    if (value - whole == T(0.5)) return std::fmod(whole, T(2)) == 0 ? whole : whole + 1;
    return value >= 0 ? std::floor(value + T(0.5)) : std::ceil(value - T(0.5));
}

float RoundedTo(float value, int32_t decimals) {
    if (decimals < 0 || decimals > 15) throw ScriptError("a number is rounded to too many decimals");
    if (std::abs(value) >= 1e16f) return value;
    static constexpr double POWERS[] = {1e0, 1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                        1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    return float(std::nearbyint(double(value) * POWERS[decimals]) / POWERS[decimals]);
}

float AngleBetween(Vector2 from, Vector2 to) {
    float length = std::sqrt((from.x * from.x + from.y * from.y) * (to.x * to.x + to.y * to.y));
    if (length < 1e-15f) return 0;
    float share = (from.x * to.x + from.y * to.y) / length;
    float angle = FixedMath::Acos(share < -1 ? -1 : share > 1 ? 1 : share) * 57.2957802f;
    return from.x * to.y - from.y * to.x < 0 ? -angle : angle;
}

// The entity of the object, as something that it may be.
template <class T>
T* EntityAs(const RavuObjectRef* object) {
    return object ? dynamic_cast<T*>(object->entity.Get()) : nullptr;
}

// In a time that goes with the length of the lists, not with their product.
bool AreManyColliding(const std::vector<RavuObjectRef*>& some, const std::vector<RavuObjectRef*>& others) {
    PooledList<const Collider*> colliders;
    for (const RavuObjectRef* object : others) {
        for (const Ref<Collider>& collider : object->colliders) {
            if (collider) colliders->push_back(collider.Get());
        }
    }
    std::ranges::sort(*colliders, std::less());
    return std::ranges::any_of(some, [&](const RavuObjectRef* object) {
        return std::ranges::any_of(object->colliders, [&](const Ref<Collider>& collider) {
            return collider && collider->TouchesAny(*colliders);
        });
    });
}

bool AreColliding(const std::vector<RavuObjectRef*>& some, const std::vector<RavuObjectRef*>& others) {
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

const CharacterEntity* CharacterOf(const RavuValue& value, const RavuScriptActionContext& context) {
    return EntityAs<CharacterEntity>(value.Operand(0).GetObject(context));
}

int32_t Wrapped(uint32_t value) { return int32_t(value); }

}

bool RavuValue::GetBool(const Context& context) const {
    auto a = [&]() -> const RavuValue& { return Operand(0); };
    auto b = [&]() -> const RavuValue& { return Operand(1); };
    auto compare = [&](auto&& holds) {
        float first = a().GetFloat(context), second = b().GetFloat(context);
        return holds(first, second);
    };
    auto areSameTexts = [&] {
        std::optional<std::string> first = a().GetString(context), second = b().GetString(context);
        return first == second;
    };
    auto areSameColors = [&] {
        Brastel::Color first = a().GetColor(context), second = b().GetColor(context);
        return IsSame(first, second);
    };
    auto areSameVectors = [&] {
        Vector2 first = a().GetVector(context), second = b().GetVector(context);
        return IsSame(first, second);
    };
    auto areSameObjects = [&] {
        const RavuObjectRef *first = a().GetObject(context), *second = b().GetObject(context);
        return first == second;
    };
    auto ofCharacter = [&](auto&& test) {
        const CharacterEntity* character = CharacterOf(*this, context);
        return character && test(*character);
    };
    auto isPointer = [&](GameInputTouchState state) {
        const GameInputTouch* touch = ValueLookup::Pointer(context, a().GetInt(context));
        return touch && touch->state == state;
    };
    const Game& game = *context.scriptContext->game;
    int32_t side = game.inputState.direction;

    switch (type) {
        case BOOL_CONSTANT:
            return boolValue;
        case BOOL_VARIABLE:
        case BOOL_PARAMETER:
            return ValueLookup::Slot(*this, context).boolValue;
        case BOOL_NOT:
            return !a().GetBool(context);
        case BOOL_AND:
            return a().GetBool(context) && b().GetBool(context);
        case BOOL_OR:
            return a().GetBool(context) || b().GetBool(context);
        case BOOL_EQUAL_BOOL:
        case BOOL_NOT_EQUAL_BOOL: {
            bool first = a().GetBool(context), second = b().GetBool(context);
            return (first == second) == (type == BOOL_EQUAL_BOOL);
        }
        case BOOL_EQUAL_NUMBER:
            return compare([](float x, float y) { return x == y; });
        case BOOL_NOT_EQUAL_NUMBER:
            return compare([](float x, float y) { return x != y; });
        case BOOL_LESS:
            return compare([](float x, float y) { return x < y; });
        case BOOL_LESS_OR_EQUAL:
            return compare([](float x, float y) { return x <= y; });
        case BOOL_GREATER:
            return compare([](float x, float y) { return x > y; });
        case BOOL_GREATER_OR_EQUAL:
            return compare([](float x, float y) { return x >= y; });
        case BOOL_EQUAL_STRING:
            return areSameTexts();
        case BOOL_NOT_EQUAL_STRING:
            return !areSameTexts();
        case BOOL_EQUAL_COLOR:
            return areSameColors();
        case BOOL_NOT_EQUAL_COLOR:
            return !areSameColors();
        case BOOL_EQUAL_VECTOR:
            return areSameVectors();
        case BOOL_NOT_EQUAL_VECTOR:
            return !areSameVectors();
        case BOOL_EQUAL_OBJECT:
            return areSameObjects();
        case BOOL_NOT_EQUAL_OBJECT:
            return !areSameObjects();
        case BOOL_OBJECT_DEAD: {
            auto* entity = EntityAs<IDamageableEntity>(a().GetObject(context));
            return entity && entity->IsDead();
        }
        case BOOL_OBJECT_ACTIVATED: {
            auto* entity = EntityAs<IActivatableEntity>(a().GetObject(context));
            return entity && entity->IsActivated();
        }
        case BOOL_PLAYER_ON_GROUND:
            return ofCharacter([](auto& c) { return c.onGround; });
        case BOOL_PLAYER_ON_WALLJUMP:
            return ofCharacter([](auto& c) { return c.onGrabber; });
        case BOOL_PLAYER_ON_BOOSTER:
            return ofCharacter([](auto& c) { return !IsSame(c.boosterDirection, {}); });
        case BOOL_PLAYER_ON_SWING:
            return ofCharacter([](auto& c) { return c.hooked; });
        case BOOL_PLAYER_IN_FLOATING_ZONE:
            return ofCharacter([](auto& c) { return c.inFloatingZone; });
        case BOOL_PLAYER_USING_GLIDER:
            return ofCharacter([](auto& c) { return c.usingFan; });
        case BOOL_PLAYER_JUMP_LOCKED:
            return ofCharacter([](auto& c) { return c.jumpLocked; });
        case BOOL_OBJECTS_COLLIDING: {
            PooledList<RavuObjectRef*> some, others;
            a().GetObjectSet(context, *some);
            if (some->empty()) return false;
            b().GetObjectSet(context, *others);
            return AreColliding(*some, *others);
        }
        case BOOL_OBJECTS_COLLIDING_WITH_POINT: {
            PooledList<RavuObjectRef*> objects;
            a().GetObjectSet(context, *objects);
            Vector2 point = b().GetVector(context);
            return AreCollidingWith(*objects, point);
        }
        case BOOL_INPUT_DOWN:
            return game.inputDown;
        case BOOL_INPUT_DOWN_LEFT:
            return game.inputDown && side == -1;
        case BOOL_INPUT_DOWN_RIGHT:
            return game.inputDown && side == 1;
        case BOOL_INPUT_HELD:
            return game.inputHeld;
        case BOOL_INPUT_HELD_LEFT:
            return game.inputHeld && side == -1;
        case BOOL_INPUT_HELD_RIGHT:
            return game.inputHeld && side == 1;
        case BOOL_INPUT_RELEASED:
            return game.inputReleased;
        case BOOL_INPUT_RELEASED_LEFT:
            return game.inputReleased && side == -1;
        case BOOL_INPUT_RELEASED_RIGHT:
            return game.inputReleased && side == 1;
        case BOOL_POINTER_DOWN:
            return isPointer(GameInputTouchState::DOWN);
        case BOOL_POINTER_HELD:
            return isPointer(GameInputTouchState::HELD);
        case BOOL_POINTER_RELEASED:
            return isPointer(GameInputTouchState::RELEASED);
        default:
            ValueLookup::ReportWrongType(*this, context, "bool");
            return false;
    }
}

int32_t RavuValue::GetInt(const Context& context) const {
    auto first = [&] { return Operand(0).GetInt(context); };
    auto second = [&] { return Operand(1).GetInt(context); };
    auto number = [&] { return Operand(0).GetFloat(context); };

    switch (type) {
        case INT_CONSTANT:
            return intValue;
        case INT_VARIABLE:
        case INT_PARAMETER:
            return ValueLookup::Slot(*this, context).intValue;
        case INT_ADD: {
            int32_t a = first(), b = second();
            return Wrapped(uint32_t(a) + uint32_t(b));
        }
        case INT_SUBTRACT: {
            int32_t a = first(), b = second();
            return Wrapped(uint32_t(a) - uint32_t(b));
        }
        case INT_MULTIPLY: {
            int32_t a = first(), b = second();
            return Wrapped(uint32_t(a) * uint32_t(b));
        }
        case INT_DIVIDE: {
            int32_t b = second();
            if (b == 0) {
                ValueLookup::Report(context, "division by 0");
                return 0;
            }
            int32_t a = first();
            return Wrapped(uint32_t(int64_t(a) / b));
        }
        case INT_MODULO: {
            int32_t a = first(), b = second();
            if (b == 0) return a;
            return b == -1 ? 0 : a % b;
        }
        case INT_MINIMUM: {
            int32_t a = first(), b = second();
            return a < b ? a : b;
        }
        case INT_MAXIMUM: {
            int32_t a = first(), b = second();
            return a > b ? a : b;
        }
        case INT_ABS: {
            int32_t a = first();
            return a < 0 ? Wrapped(0 - uint32_t(a)) : a;
        }
        case INT_SIGN:
            return first() < 0 ? -1 : 1;
        case INT_ROUND:
            return SaturatedInt(Rounded(double(number())));
        case INT_CEIL:
            return SaturatedInt(std::ceil(number()));
        case INT_FLOOR:
            return SaturatedInt(std::floor(number()));
        case INT_RANDOM: {
            int32_t min = first(), max = second();
            int32_t count = Wrapped(uint32_t(max) - uint32_t(min) + 1);
            return Wrapped(uint32_t(context.scriptContext->game->random.NextInt(count)) + uint32_t(min));
        }
        case INT_REPEAT_COUNT:
            return context.GetRepeatCount(first());
        case INT_OBJECT_DIRECTION: {
            auto* entity = EntityAs<IDirectionableEntity>(Operand(0).GetObject(context));
            return entity ? entity->GetDirection() : 0;
        }
        case INT_OBJECT_SET_COUNT: {
            PooledList<RavuObjectRef*> objects;
            Operand(0).GetObjectSet(context, *objects);
            return int32_t(objects->size());
        }
        case INT_LAST_SOUND_INSTANCE:
            return context.scriptContext->lastAudioInstanceId;
        case INT_STRING_LENGTH: {
            std::optional<std::string> text = Operand(0).GetString(context);
            if (!text) throw ScriptError("there is no text whose length could be told");
            return Unicode::Length(*text);
        }
        default:
            ValueLookup::ReportWrongType(*this, context, "int");
            return 0;
    }
}

float RavuValue::GetFloat(const Context& context) const {
    auto first = [&] { return Operand(0).GetFloat(context); };
    auto second = [&] { return Operand(1).GetFloat(context); };
    auto vector = [&] { return Operand(0).GetVector(context); };
    auto difference = [&] {
        Vector2 a = Operand(0).GetVector(context), b = Operand(1).GetVector(context);
        return a - b;
    };
    const Game& game = *context.scriptContext->game;

    switch (type) {
        case FLOAT_CONSTANT:
            return floatValue;
        case FLOAT_VARIABLE:
        case FLOAT_PARAMETER:
            return ValueLookup::Slot(*this, context).floatValue;
        case FLOAT_ADD: {
            float a = first(), b = second();
            return a + b;
        }
        case FLOAT_SUBTRACT: {
            float a = first(), b = second();
            return a - b;
        }
        case FLOAT_MULTIPLY: {
            float a = first(), b = second();
            return a * b;
        }
        case FLOAT_DIVIDE: {
            float b = second();
            if (b == 0) {
                ValueLookup::Report(context, "division by 0");
                return 0;
            }
            return first() / b;
        }
        case FLOAT_MODULO: {
            float a = first(), b = second();
            return std::fmod(a, b);
        }
        case FLOAT_MIN: {
            float a = first(), b = second();
            return a < b ? a : b;
        }
        case FLOAT_MAX: {
            float a = first(), b = second();
            return a > b ? a : b;
        }
        case FLOAT_ABS:
            return std::abs(first());
        case FLOAT_SIGN:
            return first() >= 0 ? 1 : -1;
        case FLOAT_ROUND:
            return Rounded(first());
        case FLOAT_CEIL:
            return std::ceil(first());
        case FLOAT_FLOOR:
            return std::floor(first());
        case FLOAT_COS:
            return FixedMath::Cos(first() * 0.0174532924f);
        case FLOAT_SIN:
            return FixedMath::Sin(first() * 0.0174532924f);
        case FLOAT_TAN:
            return FixedMath::Tan(first() * 0.0174532924f);
        case FLOAT_ACOS:
            return FixedMath::Acos(first()) * 57.2957802f;
        case FLOAT_ASIN:
            return FixedMath::Asin(first()) * 57.2957802f;
        case FLOAT_ATAN:
            return FixedMath::Atan(first()) * 57.2957802f;
        case FLOAT_SQRT:
            return std::sqrt(first());
        case FLOAT_POW: {
            float value = first(), power = second();
            return FixedMath::Pow(value, power);
        }
        case FLOAT_RANDOM: {
            float min = first(), max = second();
            return min + (max - min) * context.scriptContext->game->random.NextFloat();
        }
        case FLOAT_TIME:
            return float(GetClock().time);
        case FLOAT_LEVEL_TIME:
            return float(game.time);
        case FLOAT_SEMITONES:
            return FixedMath::Pow(1.05946f, float(Operand(0).GetInt(context)));
        case FLOAT_VECTOR_X:
            return vector().x;
        case FLOAT_VECTOR_Y:
            return vector().y;
        case FLOAT_VECTOR_LENGTH:
            return vector().Length();
        case FLOAT_VECTOR_LENGTH_SQR:
            return vector().LengthSquared();
        case FLOAT_VECTOR_DISTANCE:
            return difference().Length();
        case FLOAT_VECTOR_DISTANCE_SQR:
            return difference().LengthSquared();
        case FLOAT_VECTOR_DOT: {
            Vector2 a = Operand(0).GetVector(context), b = Operand(1).GetVector(context);
            return a.x * b.x + a.y * b.y;
        }
        case FLOAT_VECTOR_ANGLE:
            return AngleBetween({1, 0}, vector());
        case FLOAT_VECTOR_ANGLE_BETWEEN: {
            Vector2 a = Operand(0).GetVector(context), b = Operand(1).GetVector(context);
            return AngleBetween(a, b);
        }
        case FLOAT_OBJECT_ROTATION:
        case FLOAT_OBJECT_GLOBAL_ROTATION: {
            const RavuObjectRef* object = Operand(0).GetObject(context);
            if (!object || !object->transform) return 0;
            return type == FLOAT_OBJECT_ROTATION ? object->transform->LocalAngle()
                                                 : object->transform->Angle();
        }
        case FLOAT_CAMERA_VIEWPORT_SIZE:
            return game.view.OrthographicSize();
        case FLOAT_DAMAGE_AMOUNT:
            return context.scriptContext->damageAmount;
        case FLOAT_ROUND_DECIMALS: {
            float value = first();
            return RoundedTo(value, Operand(1).GetInt(context));
        }
        case FLOAT_COLOR_R:
            return Operand(0).GetColor(context).r;
        case FLOAT_COLOR_G:
            return Operand(0).GetColor(context).g;
        case FLOAT_COLOR_B:
            return Operand(0).GetColor(context).b;
        case FLOAT_COLOR_A:
            return Operand(0).GetColor(context).a;
        default:
            break;
    }
    bool isKnown = type >= BOOL_CONSTANT && type <= INT_STRING_LENGTH;
    if (isKnown && GetCategory(type) == RavuValueCategory::INT) return float(GetInt(context));
    ValueLookup::ReportWrongType(*this, context, "float");
    return 0;
}

}
