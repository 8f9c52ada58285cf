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
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/objects/RavuObjectRef.h"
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
    // Taking a new number makes all older marks stale at once, so nothing has to be cleared. If
    // the third Marks gets 3, objects still carrying 1 or 2 no longer count. An object holds one
    // mark only, so a later Marks over the same objects ends the use of an earlier one.
    explicit Marks(const Objects& objects) : number(++last) {
        for (RavuObjectRef* object : objects) Add(*object);
    }
    void Add(RavuObjectRef& object) const { object.mark = number; }
    bool Has(const RavuObjectRef& object) const { return object.mark == number; }

private:
    // Shared by all Marks and never reset; the first one made gets 1.
    static inline uint64_t last = 0;
    uint64_t number;
};

// Exactly LARGEST_SET objects still pass. A set that a script joins to itself in every pass grows
// from 1 to 65,536 objects in 16 passes, and the 17th, with 131,072, throws.
void CheckSize(const Objects& objects) {
    if (objects.size() > LARGEST_SET) throw ScriptError("a set of objects is too large");
}

RavuObjectRef* FirstCharacter(const Game& game) {
    return game.GetRavuObjectWithPrefabType(RavuPrefabType::CHARACTER);
}

// An object without a transform is not left out: it takes part in searches by distance with a
// default place.
Vector2 PositionOf(const RavuObjectRef& object) {
    return object.transform ? object.transform->Position().XY() : Vector2();
}

// The objects of the ids, and maybe what lies below them.
void AppendTree(const Game& game, const std::vector<int32_t>& ids, bool recursive, Objects& objects) {
    // Remembers where the new entries begin, so that only their descendants are added, not those
    // of objects the caller's list already held.
    size_t first = objects.size();
    game.GetRavuObjects(ids, objects);
    if (recursive) ValueLookup::AppendDescendants(game, first, objects);
}

// The caller has ruled out a negative start. The length comes unevaluated, and if the start lies
// at or past the end it is never evaluated at all.
std::string Substring(
    const std::string& text, int32_t start, const RavuValue& length, const RavuScriptActionContext& context) {
    int whole = Unicode::Length(text);
    if (start >= whole) return "";
    // A negative length means up to the end, and one that is too long is cut: of 5 characters,
    // start 3 with length -1 or 10 gives the last 2. Comparing with whole - start avoids the sum
    // start + count, which could overflow.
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
        // Parameters are looked for only among those of this script; a missing one does not fall
        // back to a variable with the same id.
        auto found = std::ranges::find(
            script.parameterInstances, value.intValue, [](const auto& slot) { return slot->parameterId; });
        return found == script.parameterInstances.end() ? NONE : **found;
    }
    // The script's own variables come first, so one of them hides a global variable with the same
    // id. A context without a script instance goes straight to the global ones.
    const RavuSlot* local =
        script.scriptInstance ? script.scriptInstance->FindVariable(value.intValue) : nullptr;
    if (local) return *local;
    auto* global = script.game->scripts->variables.Find(value.intValue);
    return global ? static_cast<const RavuSlot&>(**global) : NONE;
}

const GameInputTouch* ValueLookup::Pointer(const RavuScriptActionContext& context, int32_t number) {
    // Zero stands for the pointer that the script's context names. After that only 1 and 2 lead to
    // a touch; any other number, even a zero from the context itself, gives null.
    if (number == 0) number = context.scriptContext->pointerIndex;
    const GameInputState& input = context.scriptContext->game->inputState;
    return number == 1 ? &input.touch : number == 2 ? &input.secondaryTouch : nullptr;
}

void ValueLookup::AppendDescendants(const Game& game, size_t first, std::vector<RavuObjectRef*>& objects) {
    // A broken level may have objects that lie inside each other.
    size_t most = objects.size() + (objects.size() - first) * game.ravuObjects.Count();
    // The list is its own queue: children go to the end and are visited later in the same loop, so
    // each level comes before the one below it. The size is read anew in each pass, and an index
    // is used because appending may move the list's memory.
    for (size_t n = first; n < objects.size(); ++n) {
        game.GetRavuObjects(objects[n]->objectData->childrenIds, objects);
        // In a sound tree each starting object has fewer descendants than the game has objects.
        // With 5 older entries, 2 new ones and 10 objects in the game, the bound is 7 + 2 * 10 =
        // 27. Only a ring, which would keep this loop going for ever, gets past it.
        if (objects.size() > most) throw ScriptError("objects lie inside each other");
        CheckSize(objects);
    }
}

// Logs and lets the script go on, unlike a ScriptError, which is thrown. That is why the getters
// below still return some value after reporting.
void ValueLookup::Report(const RavuScriptActionContext& context, std::string_view error) {
    context.scriptContext->game->LogScriptError(context, error);
}

void ValueLookup::ReportWrongType(
    const RavuValue& value, const RavuScriptActionContext& context, std::string_view asked) {
    Report(context, "invalid " + std::string(asked) + " value type " + ToText(value.type));
}

// --- Texts and numbers behind names -----------------------------------------------------------------------

std::optional<std::string> RavuValue::GetSound(const Context& context) const {
    if (type == SOUND_CONSTANT) return stringValue;
    // A variable or parameter that cannot be found is not a wrong type: its empty slot is read
    // without a report.
    if (type == SOUND_VARIABLE || type == SOUND_PARAMETER)
        return ValueLookup::Slot(*this, context).stringValue;
    ValueLookup::ReportWrongType(*this, context, "sound");
    // Empty rather than an empty text, so that the caller chooses what to do without a sound;
    // PlaySound looks up "" then.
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

// The number is passed on unchecked. Whoever turns it into a TransitionType must cope with values
// that the type does not list, as PartOf does by giving CoverPart::NONE.
int32_t RavuValue::GetTransition(const Context& context) const {
    if (type == TRANSITION_CONSTANT) return intValue;
    if (type == TRANSITION_VARIABLE || type == TRANSITION_PARAMETER)
        return ValueLookup::Slot(*this, context).intValue;
    ValueLookup::ReportWrongType(*this, context, "transition");
    return 0;
}

EasingType RavuValue::GetEasing(const Context& context) const {
    // The cast does not check the range, neither here nor for the slot below; only a wrong kind of
    // value falls back to LINEAR.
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
    // A constant holds an id and is looked up at each evaluation, while a slot holds the layer
    // reference itself. Callers must expect null from this getter.
    if (type == LAYER_CONSTANT) return context.scriptContext->game->GetRavuLayer(intValue);
    if (type == LAYER_VARIABLE || type == LAYER_PARAMETER) return ValueLookup::Slot(*this, context).layerRef;
    ValueLookup::ReportWrongType(*this, context, "layer");
    return nullptr;
}

namespace {

using MaybeText = std::optional<std::string>;

MaybeText TextOfSlot(Evaluation e) { return e.Slot().stringValue; }

// Each row ties a type to the function that evaluates it, and GetString picks the row by type. A
// return type is spelled out where the body alone would give a plain string instead of MaybeText.
constexpr ValueKind<MaybeText> TEXTS[] = {
    {STRING_CONSTANT, [](Evaluation e) { return e.value.stringValue; }},
    {STRING_VARIABLE, TextOfSlot},
    {STRING_PARAMETER, TextOfSlot},
    {STRING_FROM_INT, [](Evaluation e) -> MaybeText { return ToText(e.Int(0)); }},
    {STRING_FROM_FLOAT, [](Evaluation e) -> MaybeText { return ToText(e.Float(0)); }},
    {STRING_CONCAT,
     [](Evaluation e) -> MaybeText {
         std::string text = e.Text(0);
         text += e.Text(1);
         // Checked on the joined text, in bytes. A text of 10 bytes joined to itself in each pass
         // has 163,840 after 14 passes, which is allowed, and 327,680 after the next, which
         // throws.
         if (text.size() > LONGEST_TEXT) throw ScriptError("a text is too long");
         if (text.size() >= TEXT_PER_START) {
             // Long texts are charged to the script's time: 25,000 bytes count as 2 starts of an
             // action. The condition above keeps shorter texts from being charged with 0.
             RavuScriptActionInstance::CheckTime(e.context, int32_t(text.size() / TEXT_PER_START));
         }
         return text;
     }},
    {STRING_OBJECT_TAG,
     [](Evaluation e) -> MaybeText {
         const RavuObjectRef* object = e.Object(0);
         // No object gives no text, without a report, since a missing object is an ordinary result
         // of a search.
         return object ? object->objectData->tag.Get() : MaybeText();
     }},
    {STRING_SUBSTRING,
     [](Evaluation e) -> MaybeText {
         std::string text = e.Text(0);
         int32_t start = e.Int(1);
         // A negative start gives an empty text and leaves the length unevaluated. Otherwise the
         // operand itself is handed on, so that Substring evaluates it only when it needs it.
         return start < 0 ? "" : Substring(text, start, e.value.Operand(2), e.context);
     }},
};
constexpr auto TEXT_KINDS = ByType(TEXTS);

}

std::optional<std::string> RavuValue::GetString(const Context& context) const {
    if (auto get = TEXT_KINDS.Find(type)) return get({*this, context});
    ValueLookup::ReportWrongType(*this, context, "string");
    return {};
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
            // A missing object counts as fully transparent and is not reported; only a value of
            // the wrong kind is.
            if (!object) return Color::Clear();
            return object->GetColorProperty(
                RavuPrefabPropertyId::COLOR, *context.scriptContext->game->levelData);
        }
        default:
            ValueLookup::ReportWrongType(*this, context, "color");
            return Color::Clear();
    }
}

namespace {

Vector2 VectorOfSlot(Evaluation e) { return e.Slot().vectorValue; }

// The getter is a template argument, so each row of the table gets a plain function of its own. No
// object and an object without a transform both give the default vector.
template <Vector3 (Object::*GET)() const>
Vector2 OfObject(Evaluation e) {
    const RavuObjectRef* object = e.Object(0);
    return object && object->transform ? (object->transform.Get()->*GET)().XY() : Vector2();
}

// Like OfObject, but with a data member as the template argument. A number that leads to no touch
// gives the default vector. The deprecated kinds pass 0, which means the pointer of the script's
// context.
template <Vector2 GameInputTouch::* PLACE>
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
         // Evaluated into locals because C++ leaves the order of function arguments open. The
         // order matters: operands may draw from the game's random numbers, and the same script
         // has to draw them in the same sequence.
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
         // The divisor is evaluated first: if either part of it is zero, the dividend is not
         // evaluated at all. (8, 6) divided by (2, 0) therefore does not give half a result but
         // what DivisionByZero returns.
         Vector2 b = e.Vector(1);
         if (b.x == 0 || b.y == 0) return e.DivisionByZero<Vector2>();
         Vector2 a = e.Vector(0);
         return Vector2(a.x / b.x, a.y / b.y);
     }},
    {VECTOR_NORMALIZE,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0);
         float length = vector.Length();
         // (3, 4) has length 5 and becomes (0.6, 0.8). A vector that is almost zero has no usable
         // direction, and dividing by its length would give huge or undefined parts.
         return length > 9.99999975e-06f ? Vector2(vector.x / length, vector.y / length) : Vector2();
     }},
    {VECTOR_PERPENDICULAR,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0);
         // A quarter turn that keeps the length: (1, 0) becomes (0, 1), and (0, 1) becomes (-1,
         // 0).
         return Vector2(-vector.y, vector.x);
     }},
    {VECTOR_REFLECT,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0), normal = e.Vector(1);
         // Takes away twice the part that runs along the normal: (1, -1) on the normal (0, 1) has
         // the product -1 and becomes (1, 1). The normal is used as given, so the result is a true
         // mirror image only if its length is 1.
         return vector - normal * (2 * (vector.x * normal.x + vector.y * normal.y));
     }},
    {VECTOR_ROTATE,
     [](Evaluation e) {
         Vector2 vector = e.Vector(0);
         float sine, cosine;
         // The script gives degrees. With 90, the sine is 1 and the cosine 0, so (1, 0) turns to
         // (0, 1), the same way round as VECTOR_PERPENDICULAR.
         FixedMath::SinCos(e.Float(1) * FixedMath::DEGREES_TO_RADIANS, sine, cosine);
         return Vector2(vector.x * cosine - vector.y * sine, vector.x * sine + vector.y * cosine);
     }},
    {VECTOR_OBJECT_POS, OfObject<&Object::LocalPosition>},
    {VECTOR_OBJECT_GLOBAL_POS, OfObject<&Object::Position>},
    {VECTOR_OBJECT_SCALE, OfObject<&Object::LocalScale>},
    {VECTOR_OBJECT_GLOBAL_SCALE, OfObject<&Object::Scale>},
    {VECTOR_OBJECT_VELOCITY,
     [](Evaluation e) {
         const RavuObjectRef* object = e.Object(0);
         // The cast gives null both for an object without an entity and for an entity that has no
         // velocity, so one check below covers both.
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
    // The table is the full list of what counts as a vector: a type without a row is reported and
    // gives the default vector.
    if (auto get = VECTOR_KINDS.Find(type)) return get({*this, context});
    ValueLookup::ReportWrongType(*this, context, "vector");
    return {};
}

// --- Objects ----------------------------------------------------------------------------------------------

namespace {

// Any index outside the set gives null, also 0 in an empty set; the kinds that pick from a set
// rely on this instead of checking for themselves.
RavuObjectRef* ElementAt(const Objects& objects, int32_t index) {
    return index >= 0 && size_t(index) < objects.size() ? objects[size_t(index)] : nullptr;
}

RavuObjectRef* ObjectOfSlot(Evaluation e) { return e.Slot().objectRef; }

// All of these may give null, and callers have to check. OBJECT_ANY_OBJECT has a row only so that
// evaluating it is no error; its meaning lies in IsValidObject.
constexpr ValueKind<RavuObjectRef*> OBJECTS[] = {
    {OBJECT_CONSTANT, [](Evaluation e) { return e.GetGame().GetRavuObject(e.value.intValue); }},
    {OBJECT_VARIABLE, ObjectOfSlot},
    {OBJECT_PARAMETER, ObjectOfSlot},
    {OBJECT_ANY_OBJECT, [](Evaluation) -> RavuObjectRef* { return nullptr; }},
    {OBJECT_FIRST_FROM_SET,
     [](Evaluation e) {
         // Only the list goes back to the pool at the end of the function. The pointer returned
         // leads to the object itself, not into the list.
         PooledList<RavuObjectRef*> objects;
         e.Objects(0, *objects);
         return ElementAt(*objects, 0);
     }},
    {OBJECT_RANDOM_FROM_SET,
     [](Evaluation e) {
         PooledList<RavuObjectRef*> objects;
         e.Objects(0, *objects);
         // An empty set must not draw a random number, as there is no range to draw from.
         // ElementAt gives the null here, since a bare nullptr would clash with the return type
         // deduced from the line below.
         if (objects->empty()) return ElementAt(*objects, 0);
         return ElementAt(*objects, e.GetGame().random.NextInt(int32_t(objects->size())));
     }},
    {OBJECT_ELEMENT_FROM_SET,
     [](Evaluation e) {
         PooledList<RavuObjectRef*> objects;
         e.Objects(0, *objects);
         return ElementAt(*objects, e.Int(1));
     }},
    {OBJECT_CLOSEST_FROM_POINT,
     [](Evaluation e) {
         PooledList<RavuObjectRef*> objects;
         e.Objects(0, *objects);
         Vector2 point = e.Vector(1);
         // Squared lengths give the same order without a root. Of several objects at the same
         // distance the first in the set wins, so the order of the set decides.
         auto closest = std::ranges::min_element(*objects, std::less(), [&](const RavuObjectRef* object) {
             return (PositionOf(*object) - point).LengthSquared();
         });
         // In an empty set the search ends at end(), which must not be read.
         return closest == objects.end() ? nullptr : *closest;
     }},
    {OBJECT_SOURCE_OBJECT, [](Evaluation e) { return e.context.scriptContext->sourceObjectRef; }},
    {OBJECT_COLLIDED_OBJECT, [](Evaluation e) { return e.context.scriptContext->collidedObjectRef; }},
    {OBJECT_TARGET_OBJECT, [](Evaluation e) { return e.context.targetObjectRef; }},
    {OBJECT_PLAYER, [](Evaluation e) { return FirstCharacter(e.GetGame()); }},
    {OBJECT_PARENT,
     [](Evaluation e) {
         const RavuObjectRef* object = e.Object(0);
         return object ? e.GetGame().GetRavuObject(object->objectData->parentId) : nullptr;
     }},
    {OBJECT_REPEAT_OBJECT, [](Evaluation e) { return e.context.GetRepeatObject(e.Int(0)); }},
};
constexpr auto OBJECT_KINDS = ByType(OBJECTS);

// --- Sets: each kind appends to the list

void Append(Objects& objects, const auto& more) { objects.insert(objects.end(), more.begin(), more.end()); }

// The references are copied into the caller's list, so what is done to that list does not change
// the variable.
void AppendSlot(Evaluation e, Objects& objects) { Append(objects, e.Slot().objectRefs); }

void AppendUnion(Evaluation e, Objects& objects) {
    // The third operand is evaluated before both sets, since it decides how the second one is
    // gathered: straight into the result, or into a list of its own to be filtered.
    bool duplicates = e.Bool(2);
    e.Objects(0, objects);
    if (duplicates) return e.Objects(1, objects);
    PooledList<RavuObjectRef*> some;
    e.Objects(1, *some);
    // Made only after both operands are evaluated: a union or an intersection inside the second
    // one makes Marks of its own and would overwrite these.
    Marks known(objects);
    for (RavuObjectRef* object : some) {
        if (known.Has(*object)) continue;
        // Marks what is added as well, so that repeats within the second set are dropped too.
        // Repeats within the first set stay: A, A, B with B, C, C gives A, A, B, C.
        known.Add(*object);
        objects.push_back(object);
    }
}

// Those of the first set that are in the second one, or that are not.
template <bool INSIDE>
void AppendCommon(Evaluation e, Objects& objects) {
    // Two lists of their own, because members of the second set must not reach the result.
    PooledList<RavuObjectRef*> some, others;
    e.Objects(0, *some);
    e.Objects(1, *others);
    // As in AppendUnion, marking has to wait until both sets are evaluated. After that each object
    // needs one look, so the cost is the sum of both lengths and not their product.
    Marks marks(*others);
    for (RavuObjectRef* object : some) {
        // Order and repeats come from the first set. For A, B, B, C and a second set of B, the
        // intersection is B, B and the difference A, C.
        if (marks.Has(*object) == INSIDE) objects.push_back(object);
    }
}

constexpr ValueKind<void, Objects&> SETS[] = {
    {OBJECT_SET_CONSTANT,
     [](Evaluation e, Objects& objects) {
         // A constant without a list of ids adds nothing.
         if (e.value.intListValue) e.GetGame().GetRavuObjects(*e.value.intListValue, objects);
     }},
    {OBJECT_SET_VARIABLE, AppendSlot},
    {OBJECT_SET_PARAMETER, AppendSlot},
    {OBJECT_SET_CONCAT_DEPRECATED,
     [](Evaluation e, Objects& objects) {
         e.Objects(0, objects);
         e.Objects(1, objects);
     }},
    {OBJECT_SET_PLAYERS,
     [](Evaluation e, Objects& objects) {
         Append(objects, e.GetGame().GetRavuObjectsWithPrefabType(RavuPrefabType::CHARACTER));
     }},
    {OBJECT_SET_OBJECTS_WITH_TAG,
     [](Evaluation e, Objects& objects) { Append(objects, e.GetGame().GetRavuObjectsWithTag(e.Text(0))); }},
    {OBJECT_SET_CHILDREN,
     [](Evaluation e, Objects& objects) {
         const RavuObjectRef* object = e.Object(0);
         // No object has no children, so nothing is added and the second operand is not evaluated.
         if (object) AppendTree(e.GetGame(), object->objectData->childrenIds, e.Bool(1), objects);
     }},
    {OBJECT_SET_OBJECTS_IN_LAYER,
     [](Evaluation e, Objects& objects) {
         const RavuLayerRef* layer = e.value.Operand(0).GetLayer(e.context);
         // Unlike a missing object in OBJECT_SET_CHILDREN, a missing layer stops the evaluation
         // with an error.
         if (!layer) throw ScriptError("objects are looked for in no layer");
         AppendTree(e.GetGame(), layer->layer->objectIds, e.Bool(1), objects);
     }},
    {OBJECT_SET_ALL_OBJECTS,
     [](Evaluation e, Objects& objects) {
         bool recursive = e.Bool(0);
         for (const auto& [id, object] : e.GetGame().ravuObjects) {
             // The map already holds nested objects as well, so taking everything needs no walk
             // through the tree. Otherwise a parent id of 0 tells the objects at the top.
             if (recursive || object->objectData->parentId == 0) objects.push_back(object);
         }
     }},
    {OBJECT_SET_OBJECTS_IN_CIRCLE,
     [](Evaluation e, Objects& objects) {
         PooledList<RavuObjectRef*> some;
         e.Objects(0, *some);
         Vector2 center = e.Vector(1);
         float radius = e.Float(2);
         for (RavuObjectRef* object : some) {
             // The border belongs to the circle: with the center (0, 0) and radius 5, an object at
             // (3, 4) has 25 <= 25 and is taken. What counts is the object's position, not its
             // extent.
             if ((PositionOf(*object) - center).LengthSquared() <= radius * radius) objects.push_back(object);
         }
     }},
    {OBJECT_SET_UNION, AppendUnion},
    {OBJECT_SET_INTERSECTION, AppendCommon<true>},
    {OBJECT_SET_DIFFERENCE, AppendCommon<false>},
    {OBJECT_SET_REMOVE_AT_INDEX,
     [](Evaluation e, Objects& objects) {
         e.Objects(0, objects);
         int32_t index = e.Int(1);
         if (index >= 0 && size_t(index) < objects.size()) objects.erase(objects.begin() + index);
     }},
};
constexpr auto SET_KINDS = ByType(SETS);

}

RavuObjectRef* RavuValue::GetObject(const Context& context) const {
    if (auto get = OBJECT_KINDS.Find(type)) return get({*this, context});
    ValueLookup::ReportWrongType(*this, context, "object");
    return nullptr;
}

void RavuValue::GetObjectSet(const Context& context, Objects& objects) const {
    if (auto append = SET_KINDS.Find(type)) {
        append({*this, context}, objects);
    } else if (auto get = OBJECT_KINDS.Find(type)) {
        // A single object serves as a set of one. Null is dropped here, so no object becomes an
        // empty set rather than a set with a hole in it.
        if (RavuObjectRef* object = get({*this, context})) objects.push_back(object);
    } else {
        ValueLookup::ReportWrongType(*this, context, "object set");
    }
    // Looks at the whole list, including what it held before this call.
    CheckSize(objects);
    if (objects.size() >= SET_PER_START) {
        // Large sets are charged like long texts: 1,200 objects count as 2 starts of an action,
        // fewer than 500 as none.
        RavuScriptActionInstance::CheckTime(context, int32_t(objects.size() / SET_PER_START));
    }
}

bool RavuValue::IsValidObject(const Context& context, const RavuObjectRef* object) const {
    // True for whatever is asked, even null, and without evaluating a set.
    if (type == OBJECT_ANY_OBJECT) return true;
    PooledList<RavuObjectRef*> objects;
    GetObjectSet(context, *objects);
    // Since GetObjectSet also takes single objects, this one search answers both "is it this
    // object" and "is it one of these".
    return std::ranges::find(*objects, object) != objects.end();
}

}
