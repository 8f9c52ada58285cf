// What values of scripts evaluate to: texts, colours, places, objects and sets of them.
//
// Sets are lists in an order that scripts rely on. They are built in pooled lists, and an object carries a
// mark while one asks which objects another set has, so that large sets cost no more than their length.
#include <algorithm>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/base/Unicode.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/RavuLayerRef.h"
#include "src/shared/game/RavuObjectRef.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/scripts/Evaluation.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"
#include "src/shared/game/scripts/ValueLookup.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

using enum RavuValueType;

namespace {

// What doubles in every pass of a loop stops here.
constexpr size_t LONGEST_TEXT = 200'000, LARGEST_SET = 100'000;
// So many bytes of a text, or objects of a set, take as long as the start of an action.
constexpr size_t TEXT_PER_START = 10'000, SET_PER_START = 500;

using Objects = std::vector<RavuObjectRef*>;

// The objects of a set, until the next one is marked.
class Marks {
public:
    explicit Marks(const Objects& objects) : number(++last) {
        for (RavuObjectRef* object : objects) Add(*object);
    }
    void Add(RavuObjectRef& object) const { object.mark = number; }
    bool Has(const RavuObjectRef& object) const { return object.mark == number; }

private:
    static inline uint64_t last = 0;
    uint64_t number;
};

void CheckSize(const Objects& objects) {
    if (objects.size() > LARGEST_SET) throw ScriptError("a set of objects is too large");
}

RavuObjectRef* FirstCharacter(const Game& game) {
    return game.GetRavuObjectWithPrefabType(RavuPrefabType::CHARACTER);
}

Vector2 PositionOf(const RavuObjectRef& object) {
    return object.transform ? object.transform->Position().XY() : Vector2();
}

// The objects of the ids, and maybe what lies below them.
void AppendTree(const Game& game, const std::vector<int32_t>& ids, bool recursive, Objects& objects) {
    size_t first = objects.size();
    game.GetRavuObjects(ids, objects);
    if (recursive) ValueLookup::AppendDescendants(game, first, objects);
}

std::string Substring(const std::string& text, int32_t start, const RavuValue& length,
                      const RavuScriptActionContext& context) {
    int whole = Unicode::Length(text);
    if (start >= whole) return "";
    int32_t count = length.GetInt(context);
    if (count < 0 || count > whole - start) count = whole - start;
    return std::string(Unicode::Part(text, start, count));
}

}

// --- Look-ups ---------------------------------------------------------------------------------------------

const RavuSlot& ValueLookup::Slot(const RavuValue& value, const RavuScriptActionContext& context) {
    static const RavuSlot NONE;
    const RavuScriptContext& script = *context.scriptContext;
    if (IsParameter(value.type)) {
        auto found = std::ranges::find(script.parameterInstances, value.intValue,
                                       [](const auto& slot) { return slot->parameterId; });
        return found == script.parameterInstances.end() ? NONE : **found;
    }
    const RavuSlot* local =
        script.scriptInstance ? script.scriptInstance->FindVariable(value.intValue) : nullptr;
    if (local) return *local;
    auto* global = script.game->scripts->variables.Find(value.intValue);
    return global ? static_cast<const RavuSlot&>(**global) : NONE;
}

const GameInputTouch* ValueLookup::Pointer(const RavuScriptActionContext& context, int32_t number) {
    if (number == 0) number = context.scriptContext->pointerIndex;
    const GameInputState& input = context.scriptContext->game->inputState;
    return number == 1 ? &input.touch : number == 2 ? &input.secondaryTouch : nullptr;
}

void ValueLookup::AppendDescendants(const Game& game, size_t first, std::vector<RavuObjectRef*>& objects) {
    // A broken level may have objects that lie inside each other.
    size_t most = objects.size() + (objects.size() - first) * game.ravuObjects.Count();
    for (size_t n = first; n < objects.size(); ++n) {
        game.GetRavuObjects(objects[n]->objectData->childrenIds, objects);
        if (objects.size() > most) throw ScriptError("objects lie inside each other");
        CheckSize(objects);
    }
}

void ValueLookup::Report(const RavuScriptActionContext& context, std::string_view error) {
    context.scriptContext->game->LogScriptError(context, error);
}

void ValueLookup::ReportWrongType(const RavuValue& value, const RavuScriptActionContext& context,
                                  std::string_view asked) {
    Report(context, "invalid " + std::string(asked) + " value type " + ToText(value.type));
}

// --- Texts and numbers behind names -----------------------------------------------------------------------

std::optional<std::string> RavuValue::GetSound(const Context& context) const {
    if (type == SOUND_CONSTANT) return stringValue;
    if (type == SOUND_VARIABLE || type == SOUND_PARAMETER)
        return ValueLookup::Slot(*this, context).stringValue;
    ValueLookup::ReportWrongType(*this, context, "sound");
    return {};
}

std::optional<std::string> RavuValue::GetMusic(const Context& context) const {
    if (type == MUSIC_CONSTANT) return stringValue;
    if (type == MUSIC_VARIABLE || type == MUSIC_PARAMETER)
        return ValueLookup::Slot(*this, context).stringValue;
    ValueLookup::ReportWrongType(*this, context, "music");
    return {};
}

std::optional<std::string> RavuValue::GetSprite(const Context& context) const {
    if (type == SPRITE_CONSTANT) return stringValue;
    if (type == SPRITE_VARIABLE || type == SPRITE_PARAMETER)
        return ValueLookup::Slot(*this, context).stringValue;
    ValueLookup::ReportWrongType(*this, context, "sprite");
    return {};
}

int32_t RavuValue::GetTransition(const Context& context) const {
    if (type == TRANSITION_CONSTANT) return intValue;
    if (type == TRANSITION_VARIABLE || type == TRANSITION_PARAMETER)
        return ValueLookup::Slot(*this, context).intValue;
    ValueLookup::ReportWrongType(*this, context, "transition");
    return 0;
}

EasingType RavuValue::GetEasing(const Context& context) const {
    if (type == EASING_CONSTANT) return EasingType(intValue);
    if (type == EASING_VARIABLE || type == EASING_PARAMETER) {
        return EasingType(ValueLookup::Slot(*this, context).intValue);
    }
    ValueLookup::ReportWrongType(*this, context, "easing");
    return EasingType::LINEAR;
}

int32_t RavuValue::GetScript(const Context& context) const {
    if (type == SCRIPT_CONSTANT) return intValue;
    if (type == SCRIPT_VARIABLE || type == SCRIPT_PARAMETER)
        return ValueLookup::Slot(*this, context).intValue;
    ValueLookup::ReportWrongType(*this, context, "script");
    return 0;
}

RavuLayerRef* RavuValue::GetLayer(const Context& context) const {
    if (type == LAYER_CONSTANT) return context.scriptContext->game->GetRavuLayer(intValue);
    if (type == LAYER_VARIABLE || type == LAYER_PARAMETER) return ValueLookup::Slot(*this, context).layerRef;
    ValueLookup::ReportWrongType(*this, context, "layer");
    return nullptr;
}

std::optional<std::string> RavuValue::GetString(const Context& context) const {
    switch (type) {
        case STRING_CONSTANT:
            return stringValue;
        case STRING_VARIABLE:
        case STRING_PARAMETER:
            return ValueLookup::Slot(*this, context).stringValue;
        case STRING_FROM_INT:
            return ToText(Operand(0).GetInt(context));
        case STRING_FROM_FLOAT:
            return ToText(Operand(0).GetFloat(context));
        case STRING_CONCAT: {
            std::string text = Operand(0).GetString(context).value_or("");
            text += Operand(1).GetString(context).value_or("");
            if (text.size() > LONGEST_TEXT) throw ScriptError("a text is too long");
            if (text.size() >= TEXT_PER_START) {
                RavuScriptActionInstance::CheckTime(context, int32_t(text.size() / TEXT_PER_START));
            }
            return text;
        }
        case STRING_OBJECT_TAG: {
            const RavuObjectRef* object = Operand(0).GetObject(context);
            // An object without a tag has none, which is another thing than an empty one.
            if (!object || object->objectData->tag.Get().empty()) return {};
            return object->objectData->tag.Get();
        }
        case STRING_SUBSTRING: {
            std::optional<std::string> text = Operand(0).GetString(context);
            int32_t start = Operand(1).GetInt(context);
            if (start < 0) return "";
            if (!text) throw ScriptError("there is no text to take a part of");
            return Substring(*text, start, Operand(2), context);
        }
        default:
            ValueLookup::ReportWrongType(*this, context, "string");
            return {};
    }
}

// --- Colours and places -----------------------------------------------------------------------------------

Color RavuValue::GetColor(const Context& context) const {
    switch (type) {
        case COLOR_CONSTANT:
            return colorValue;
        case COLOR_VARIABLE:
        case COLOR_PARAMETER:
            return ValueLookup::Slot(*this, context).colorValue;
        case COLOR_VALUES: {
            float r = Operand(0).GetFloat(context), g = Operand(1).GetFloat(context);
            float b = Operand(2).GetFloat(context), a = Operand(3).GetFloat(context);
            return {r, g, b, a};
        }
        case COLOR_OBJECT_COLOR: {
            const RavuObjectRef* object = Operand(0).GetObject(context);
            if (!object) return Color::Clear();
            return object->GetColorProperty(RavuPrefabPropertyId::COLOR,
                                            *context.scriptContext->game->levelData);
        }
        default:
            ValueLookup::ReportWrongType(*this, context, "color");
            return Color::Clear();
    }
}

namespace {

Vector2 VectorOfSlot(Evaluation e) { return e.Slot().vectorValue; }

template <Vector3 (Object::*GET)() const>
Vector2 OfObject(Evaluation e) {
    const RavuObjectRef* object = e.Object(0);
    return object && object->transform ? (object->transform.Get()->*GET)().XY() : Vector2();
}

template <Vector2 GameInputTouch::*PLACE>
Vector2 OfPointer(Evaluation e, int32_t number) {
    const GameInputTouch* touch = ValueLookup::Pointer(e.context, number);
    return touch ? touch->*PLACE : Vector2();
}

constexpr ValueKind<Vector2> VECTORS[] = {
    {VECTOR_CONSTANT, [](Evaluation e) { return e.value.vectorValue; }},
    {VECTOR_VARIABLE, VectorOfSlot},
    {VECTOR_PARAMETER, VectorOfSlot},
    {VECTOR_VALUES,
     [](Evaluation e) {
         float x = e.Float(0), y = e.Float(1);
         return Vector2(x, y);
     }},
    {VECTOR_ADD,
     [](Evaluation e) {
         Vector2 a = e.Vector(0), b = e.Vector(1);
         return a + b;
     }},
    {VECTOR_SUBTRACT,
     [](Evaluation e) {
         Vector2 a = e.Vector(0), b = e.Vector(1);
         return a - b;
     }},
    {VECTOR_MULTIPLY,
     [](Evaluation e) {
         Vector2 a = e.Vector(0), b = e.Vector(1);
         return Vector2(a.x * b.x, a.y * b.y);
     }},
    {VECTOR_DIVIDE,
     [](Evaluation e) {
         Vector2 b = e.Vector(1);
         if (b.x == 0 || b.y == 0) return e.DivisionByZero<Vector2>();
         Vector2 a = e.Vector(0);
         return Vector2(a.x / b.x, a.y / b.y);
     }},
    {VECTOR_NORMALIZE,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0);
         float length = vector.Length();
         return length > 9.99999975e-06f ? Vector2(vector.x / length, vector.y / length) : Vector2();
     }},
    {VECTOR_PERPENDICULAR,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0);
         return Vector2(-vector.y, vector.x);
     }},
    {VECTOR_REFLECT,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0), normal = e.Vector(1);
         return vector - normal * (2 * (vector.x * normal.x + vector.y * normal.y));
     }},
    {VECTOR_ROTATE,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0);
         float sine, cosine;
         FixedMath::SinCos(e.Float(1) * 0.0174532924f, sine, cosine);
         return Vector2(vector.x * cosine - vector.y * sine, vector.x * sine + vector.y * cosine);
     }},
    {VECTOR_OBJECT_POS, OfObject<&Object::LocalPosition>},
    {VECTOR_OBJECT_GLOBAL_POS, OfObject<&Object::Position>},
    {VECTOR_OBJECT_SCALE, OfObject<&Object::LocalScale>},
    {VECTOR_OBJECT_GLOBAL_SCALE, OfObject<&Object::Scale>},
    {VECTOR_OBJECT_VELOCITY,
     [](Evaluation e) {
         const RavuObjectRef* object = e.Object(0);
         auto* entity = object ? dynamic_cast<IVelocityEntity*>(object->entity.Get()) : nullptr;
         return entity ? entity->GetVelocity() : Vector2();
     }},
    {VECTOR_CAMERA_POS, [](Evaluation e) { return e.GetGame().view.Position(); }},
    {VECTOR_COLLISION_POINT, [](Evaluation e) { return e.context.scriptContext->collisionPoint; }},
    {VECTOR_COLLISION_NORMAL, [](Evaluation e) { return e.context.scriptContext->collisionNormal; }},
    {VECTOR_POINTER_POSITION, [](Evaluation e) { return OfPointer<&GameInputTouch::position>(e, e.Int(0)); }},
    {VECTOR_POINTER_WORLD_POSITION,
     [](Evaluation e) { return OfPointer<&GameInputTouch::worldPosition>(e, e.Int(0)); }},
    {VECTOR_POINTER_POSITION_DEPRECATED,
     [](Evaluation e) { return OfPointer<&GameInputTouch::position>(e, 0); }},
    {VECTOR_POINTER_WORLD_POSITION_DEPRECATED,
     [](Evaluation e) { return OfPointer<&GameInputTouch::worldPosition>(e, 0); }},
};
constexpr auto VECTOR_KINDS = ByType(VECTORS);

}

Vector2 RavuValue::GetVector(const Context& context) const {
    if (auto get = VECTOR_KINDS.Find(type)) return get({*this, context});
    ValueLookup::ReportWrongType(*this, context, "vector");
    return {};
}

// --- Objects ----------------------------------------------------------------------------------------------

static RavuObjectRef* PickFromSet(const RavuValue& value, const RavuScriptActionContext& context) {
    PooledList<RavuObjectRef*> objects;
    value.Operand(0).GetObjectSet(context, *objects);
    auto at = [&](int32_t index) {
        return index >= 0 && size_t(index) < objects->size() ? objects[size_t(index)] : nullptr;
    };
    switch (value.type) {
        case OBJECT_RANDOM_FROM_SET:
            return objects->empty()
                       ? nullptr
                       : at(context.scriptContext->game->random.NextInt(int32_t(objects->size())));
        case OBJECT_ELEMENT_FROM_SET:
            return at(value.Operand(1).GetInt(context));
        case OBJECT_CLOSEST_FROM_POINT: {
            Vector2 point = value.Operand(1).GetVector(context);
            auto closest = std::ranges::min_element(*objects, std::less(), [&](const RavuObjectRef* object) {
                return (PositionOf(*object) - point).LengthSquared();
            });
            return closest == objects.end() ? nullptr : *closest;
        }
        default:
            return at(0);
    }
}

RavuObjectRef* RavuValue::GetObject(const Context& context) const {
    Game& game = *context.scriptContext->game;
    switch (type) {
        case OBJECT_CONSTANT:
            return game.GetRavuObject(intValue);
        case OBJECT_VARIABLE:
        case OBJECT_PARAMETER:
            return ValueLookup::Slot(*this, context).objectRef;
        case OBJECT_ANY_OBJECT:
            return nullptr;
        case OBJECT_FIRST_FROM_SET:
        case OBJECT_RANDOM_FROM_SET:
        case OBJECT_ELEMENT_FROM_SET:
        case OBJECT_CLOSEST_FROM_POINT:
            return PickFromSet(*this, context);
        case OBJECT_SOURCE_OBJECT:
            return context.scriptContext->sourceObjectRef;
        case OBJECT_COLLIDED_OBJECT:
            return context.scriptContext->collidedObjectRef;
        case OBJECT_TARGET_OBJECT:
            return context.targetObjectRef;
        case OBJECT_PLAYER:
            return FirstCharacter(game);
        case OBJECT_PARENT: {
            const RavuObjectRef* object = Operand(0).GetObject(context);
            return object ? game.GetRavuObject(object->objectData->parentId) : nullptr;
        }
        case OBJECT_REPEAT_OBJECT:
            return context.GetRepeatObject(Operand(0).GetInt(context));
        default:
            ValueLookup::ReportWrongType(*this, context, "object");
            return nullptr;
    }
}

void RavuValue::GetObjectSet(const Context& context, Objects& objects) const {
    const Game& game = *context.scriptContext->game;
    auto append = [&](const auto& more) { objects.insert(objects.end(), more.begin(), more.end()); };

    switch (type) {
        case OBJECT_SET_CONSTANT:
            if (intListValue) game.GetRavuObjects(*intListValue, objects);
            break;
        case OBJECT_SET_VARIABLE:
        case OBJECT_SET_PARAMETER:
            append(ValueLookup::Slot(*this, context).objectRefs);
            break;
        case OBJECT_SET_CONCAT_DEPRECATED:
            Operand(0).GetObjectSet(context, objects);
            Operand(1).GetObjectSet(context, objects);
            break;
        case OBJECT_SET_PLAYERS:
            append(game.GetRavuObjectsWithPrefabType(RavuPrefabType::CHARACTER));
            break;
        case OBJECT_SET_OBJECTS_WITH_TAG: {
            std::optional<std::string> tag = Operand(0).GetString(context);
            if (!tag) throw ScriptError("objects are looked for without a tag");
            append(game.GetRavuObjectsWithTag(*tag));
            break;
        }
        case OBJECT_SET_CHILDREN:
            if (const RavuObjectRef* object = Operand(0).GetObject(context)) {
                AppendTree(game, object->objectData->childrenIds, Operand(1).GetBool(context), objects);
            }
            break;
        case OBJECT_SET_OBJECTS_IN_LAYER: {
            const RavuLayerRef* layer = Operand(0).GetLayer(context);
            if (!layer) throw ScriptError("objects are looked for in no layer");
            AppendTree(game, layer->layer->objectIds, Operand(1).GetBool(context), objects);
            break;
        }
        case OBJECT_SET_ALL_OBJECTS: {
            bool recursive = Operand(0).GetBool(context);
            for (const auto& [id, object] : game.ravuObjects) {
                if (recursive || object->objectData->parentId == 0) objects.push_back(object);
            }
            break;
        }
        case OBJECT_SET_OBJECTS_IN_CIRCLE: {
            PooledList<RavuObjectRef*> some;
            Operand(0).GetObjectSet(context, *some);
            Vector2 center = Operand(1).GetVector(context);
            float radius = Operand(2).GetFloat(context);
            for (RavuObjectRef* object : some) {
                if ((PositionOf(*object) - center).LengthSquared() <= radius * radius)
                    objects.push_back(object);
            }
            break;
        }
        case OBJECT_SET_UNION: {
            bool duplicates = Operand(2).GetBool(context);
            Operand(0).GetObjectSet(context, objects);
            if (duplicates) {
                Operand(1).GetObjectSet(context, objects);
                break;
            }
            PooledList<RavuObjectRef*> some;
            Operand(1).GetObjectSet(context, *some);
            Marks known(objects);
            for (RavuObjectRef* object : some) {
                if (known.Has(*object)) continue;
                known.Add(*object);
                objects.push_back(object);
            }
            break;
        }
        case OBJECT_SET_INTERSECTION:
        case OBJECT_SET_DIFFERENCE: {
            PooledList<RavuObjectRef*> some, others;
            Operand(0).GetObjectSet(context, *some);
            Operand(1).GetObjectSet(context, *others);
            Marks marks(*others);
            for (RavuObjectRef* object : some) {
                if (marks.Has(*object) == (type == OBJECT_SET_INTERSECTION)) objects.push_back(object);
            }
            break;
        }
        case OBJECT_SET_REMOVE_AT_INDEX: {
            Operand(0).GetObjectSet(context, objects);
            int32_t index = Operand(1).GetInt(context);
            if (index >= 0 && size_t(index) < objects.size()) objects.erase(objects.begin() + index);
            break;
        }
        default: {
            bool isKnown = type >= BOOL_CONSTANT && type <= INT_STRING_LENGTH;
            if (!isKnown || GetCategory(type) != RavuValueCategory::OBJECT) {
                ValueLookup::ReportWrongType(*this, context, "object set");
            } else if (RavuObjectRef* object = GetObject(context)) {
                objects.push_back(object);
            }
        }
    }
    CheckSize(objects);
    if (objects.size() >= SET_PER_START) {
        RavuScriptActionInstance::CheckTime(context, int32_t(objects.size() / SET_PER_START));
    }
}

bool RavuValue::IsValidObject(const Context& context, const RavuObjectRef* object) const {
    if (type == OBJECT_ANY_OBJECT) return true;
    PooledList<RavuObjectRef*> objects;
    GetObjectSet(context, *objects);
    return std::ranges::find(*objects, object) != objects.end();
}

}
