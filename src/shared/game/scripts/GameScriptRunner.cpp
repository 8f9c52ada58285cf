// Runs tile scripts: one routine for each script, which starts its actions in order, and one for each action
// that takes time. All of them belong to the scripted entity and end with it, wherever they act.
//
// Motions and pauses go by the fixed steps of the game. What an action draws by chance it draws when it
// starts, once for all its targets, in the order in which it is written here: replays stand on it.
#include <algorithm>
#include <array>
#include <chrono>
#include <vector>

#include "engine/base/FixedMath.h"
#include "engine/data/Curve.h"
#include "engine/object/Runtime.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/core/Pool.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/game/scripts/ScriptLoad.h"
#include "src/shared/level/scripts/GameScript.h"
#include "src/shared/level/scripts/GameScriptActions.h"

namespace Brastel {

namespace {

// Scripts that start one another without a pause between them go this deep at most.
constexpr int MOST_NESTED_SCRIPTS = 64;
// What scripts may start at a stretch, and what each step forgets of it: enough for all the scripts of a big
// level at its start, and for a quick game in every step after.
constexpr int64_t MOST_STARTED_WORK = 300'000, FORGOTTEN_WORK = 20'000;
// The limit for what runs at the same time: an action counts once for each target, a script counts
// 1. Watch applies it.
constexpr int64_t MOST_RUNNING_WORK = 20'000;
// Looking at so many entities or routines is as much work as starting an action.
constexpr size_t LOOKS_PER_WORK = 100;
// Counted runs that need no time: beyond these there is a pause after each.
constexpr int32_t MANY_INSTANT_RUNS = 10'000;

// The way of a jump from the ground (0) to the peak (1).
const Curve JUMP_CURVE{{{0, 0, 4, 4}, {0.5f, 1, 0, 0}, {1, 0, -4, -4}}};

// A share of 0 gives 0, 0.5 gives 1 and 1 gives 0 again. The clamp keeps the curve from carrying
// anything below its ground or above its peak.
float JumpHeight(float share) { return MathUtils::Clamp(JUMP_CURVE.At(share), 0.0f, 1.0f); }

// What a running action knows.
struct Run {
    Entity& entity;  // the scripted one
    std::shared_ptr<const GameScript> script;
    GameScriptContext context;

    Game& GetGame() const { return *entity.game; }
    SeededRandom& Random() const { return entity.game->random; }
    void Report(const std::string& error) const { entity.game->LogScriptError(*script, error); }
};

// Counts a walk through a long list, which is work too.
template <class List>
void CountWalk(Game& game, const List& list) {
    // A list of 250 costs 3, an empty one still 1, so that many short walks add up as well.
    game.scripts->load.startedWork += int64_t(1 + list.size() / LOOKS_PER_WORK);
}

// Null comes without a report if the entering entity is not there, and with one if an id is
// missing.
Entity* FindEntity(const Run& run, int32_t id) {
    if (id == GameScriptAction::LINK_SCRIPTED_ENTITY) return &run.entity;
    if (id == GameScriptAction::LINK_ENTERING_ENTITY) return run.context.enteringEntity.Get();
    CountWalk(run.GetGame(), run.GetGame().entities);
    Entity* found = run.GetGame().GetEntityWithId(id);
    if (!found) run.Report("missing object " + std::to_string(id));
    return found;
}

using Targets = PooledList<Ref<Entity>>;

Targets FindTargets(const Run& run, const std::vector<int32_t>& ids) {
    Targets targets;
    // An action without targets means the scripted entity itself.
    if (ids.empty()) targets->push_back(&run.entity);
    for (int32_t id : ids) {
        // Each search costs work, so a long list of ids can pass the limit within one action. The
        // rest is left out then, and the next CanStart ends the scripts.
        if (run.GetGame().scripts->load.startedWork > MOST_STARTED_WORK) break;
        // An id that is listed twice gives two entries, and the action is applied twice.
        if (Entity* entity = FindEntity(run, id)) targets->push_back(entity);
    }
    return targets;
}

// Calls `act` for each target that has the interface T.
template <class T, class Act>
void ForTargets(const Run& run, const std::vector<int32_t>& ids, std::string_view otherwise, Act&& act) {
    Targets targets = FindTargets(run, ids);
    for (const Ref<Entity>& target : targets) {
        if (!target) continue;  // an earlier one took it along
        // A target of the wrong kind is reported and passed over; the others still get their turn.
        if (T* able = dynamic_cast<T*>(target.Get())) {
            act(*able);
        } else {
            run.Report(target->GetName().append(otherwise));
        }
    }
}

// A way of 0, such as a move straight up, keeps the direction as it is. Entities without a
// direction are passed over silently.
void Face(Entity& entity, float way) {
    auto* able = way == 0 ? nullptr : dynamic_cast<IDirectionableEntity*>(&entity);
    if (able) able->SetDirection(way > 0 ? 1 : -1);
}

// Entities stay where they are rather than go where nothing can be.
void MoveTo(Entity& entity, Vector2 place) {
    if (place.IsFinite()) entity.pos = place;
}

// With 5 as the current value, 2 as the initial one and 3 given, the result is 8 relative to the
// current, 5 relative to the initial, and otherwise 3.
template <class T>
T Added(T current, T initial, T value, GameScriptValueType type) {
    if (type == GameScriptValueType::RELATIVE_TO_CURRENT) return current + value;
    if (type == GameScriptValueType::RELATIVE_TO_INITIAL) return initial + value;
    return value;
}

template <class T>
T Multiplied(T current, T initial, T value, GameScriptValueType type) {
    if (type == GameScriptValueType::RELATIVE_TO_CURRENT) return current * value;
    if (type == GameScriptValueType::RELATIVE_TO_INITIAL) return initial * value;
    return value;
}

Vector2 Product(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }

// --- Actions that end in the step in which they start -----------------------------------------------------

void Perform(const ActivateGameScriptAction& action, const Run& run) {
    ForTargets<IActivatableEntity>(run, *action.targetEntityIds, " is not activatable", [&](auto& target) {
        target.Activate(&run.entity);
    });
}

void Perform(const DeactivateGameScriptAction& action, const Run& run) {
    ForTargets<IActivatableEntity>(run, *action.targetEntityIds, " is not activatable", [&](auto& target) {
        target.Deactivate(&run.entity);
    });
}

void Perform(const DamageGameScriptAction& action, const Run& run) {
    float amount = action.amount->GetValue(run.Random());
    ForTargets<IDamageableEntity>(
        run, *action.targetEntityIds, " is not damageable", [&](auto& target) { target.Damage(amount); });
}

void Perform(const KillGameScriptAction& action, const Run& run) {
    ForTargets<IDamageableEntity>(
        run, *action.targetEntityIds, " is not damageable", [](auto& target) { target.Kill(); });
}

void Perform(const SetVulnerableGameScriptAction& action, const Run& run) {
    ForTargets<UnitEntity>(run, *action.targetEntityIds, " cannot be vulnerable", [&](auto& target) {
        target.vulnerable = *action.enabled;
    });
}

void Perform(const SetDirectionGameScriptAction& action, const Run& run) {
    int32_t value = action.direction->GetValue(run.Random());
    // A 0 means either side, by one draw for all the targets. This second draw happens for 0
    // alone, so whether it is made shifts everything that is drawn afterwards.
    if (value == 0) value = run.Random().NextInt(2) != 0 ? 1 : -1;
    ForTargets<IDirectionableEntity>(
        run, *action.targetEntityIds, " is not directionable",
        [&](auto& target) { target.SetDirection(value < 0 ? -1 : 1); });
}

void Perform(const SetVelocityGameScriptAction& action, const Run& run) {
    Vector2 value = action.velocity->GetValue(run.Random());
    ForTargets<IVelocityEntity>(run, *action.targetEntityIds, " is not a velocity entity", [&](auto& target) {
        // The value is the same for all, but what it is added to is each target's own velocity. A
        // result that isn't finite leaves that target as it was.
        Vector2 velocity = Added(target.GetVelocity(), target.GetInitialVelocity(), value, *action.valueType);
        if (velocity.IsFinite()) target.SetVelocity(velocity);
    });
}

void Perform(const FinishGameScriptAction&, const Run& run) { run.GetGame().End(); }

// Takes back what the action that pans the camera has set.
void Perform(const CameraFollowPlayerGameScriptAction&, const Run& run) {
    run.GetGame().panCameraToEntityId = 0;
    run.GetGame().panCameraDuration = 0;
}

void Perform(const PlayMusicGameScriptAction& action, const Run& run) {
    run.GetGame().SetMusic(*action.musicId);
}

void Perform(const PlaySoundGameScriptAction& action, const Run& run) {
    run.GetGame().SetSound(*action.soundId);
}

void Perform(const SetCinematicGameScriptAction& action, const Run& run) {
    run.GetGame().cinematic = *action.enabled;
}

void Perform(const SetInputEnabledGameScriptAction& action, const Run& run) {
    run.GetGame().inputEnabled = *action.enabled;
}

void Perform(const SetGravityGameScriptAction& action, const Run& run) {
    Vector2 gravity = action.gravity->GetValue(run.Random());
    if (!gravity.IsFinite()) return;
    CountWalk(run.GetGame(), run.GetGame().entities);
    for (Entity* entity : run.GetGame().entities) {
        // Compares the exact type: classes derived from CharacterEntity keep their gravity. That
        // also makes the static cast valid.
        if (typeid(*entity) == typeid(CharacterEntity))
            static_cast<CharacterEntity*>(entity)->SetGravity(gravity);
    }
}

void Perform(const StopScriptsGameScriptAction& action, const Run& run) {
    Targets targets = FindTargets(run, *action.targetEntityIds);
    for (const Ref<Entity>& target : targets) {
        // Counted for each target, as the cost grows with the number of running routines as well
        // as with the number of targets.
        CountWalk(run.GetGame(), run.GetGame().scripts->load.running);
        target->StopScripts();
    }
}

// --- Actions that take time -------------------------------------------------------------------------------

// What one target goes through.
template <class T>
struct Way {
    Ref<Entity> target;
    T from{}, to{};

    T At(float share) const { return from + (to - from) * share; }
};

// Until the end of the game's next step: a run must be the same at any frame rate and when it is checked.
auto NextStep(Game& game) { return game.scripts->sleepers.NextTurn(); }

// A pause of 0 or less awaits nothing, so what follows goes on within the same step.
Routine Pause(Game& game, float seconds) {
    for (float timer = 0; timer < seconds; timer += game.currentDeltaTime) co_await NextStep(game);
}

// Calls `set(share, isEnd)` in every step until the duration is over, at last with 1. One second takes 61
// steps, as 60 add up to a little less.
template <class Set>
Routine Change(Game& game, float duration, Set set) {
    // A duration of 0 or less skips the loop, so nothing is divided by 0 and the end is set at
    // once.
    for (float timer = 0; timer < duration; timer += game.currentDeltaTime) {
        set(MathUtils::Clamp(timer / duration, 0.0f, 1.0f), false);
        co_await NextStep(game);
    }
    set(1, true);
}

// The same for a list of ways and one field of the entities.
template <class T, class Write>
Routine ChangeAll(Game& game, float duration, PooledList<Way<T>> ways, Write write) {
    // The list moves into the function and with it into the routine, which needs it long after the
    // caller has returned.
    return Change(game, duration, [ways = std::move(ways), write](float share, bool isEnd) {
        for (Way<T>& way : ways) {
            // The end is written as it is rather than computed, since from + (to - from) can miss
            // it by a rounding error. Targets that are gone by now are left out.
            if (way.target) write(*way.target, isEnd ? way.to : way.At(share));
        }
    });
}

template <class T, class GetWay>
PooledList<Way<T>> FindWays(const Run& run, const std::vector<int32_t>& ids, GetWay&& getWay) {
    // Start and end are fixed for all targets before the first step, so relative values refer to
    // where each target was at that moment.
    PooledList<Way<T>> ways;
    Targets targets = FindTargets(run, ids);
    for (const Ref<Entity>& target : targets) ways->push_back(getWay(*target));
    return ways;
}

Routine Take(const MoveGameScriptAction& action, const Run& run) {
    // The position is drawn before the duration. Exchanging the two would give replays other
    // numbers.
    Vector2 value = action.pos->GetValue(run.Random());
    auto ways = FindWays<Vector2>(run, *action.targetEntityIds, [&](Entity& target) {
        Vector2 end = Added(target.pos, target.initialPos, value, *action.valueType);
        if (*action.setDirection) Face(target, end.x - target.pos.x);
        return Way<Vector2>{&target, target.pos, end};
    });
    return ChangeAll(run.GetGame(), action.duration->GetValue(run.Random()), std::move(ways), MoveTo);
}

Routine Take(const RotateGameScriptAction& action, const Run& run) {
    float value = action.rotation->GetValue(run.Random());
    auto ways = FindWays<float>(run, *action.targetEntityIds, [&](Entity& target) {
        // Angles are not wrapped: a target at 350 that is sent to 10 turns back by 340, not
        // forward by 20.
        float end = Added(target.rotation, target.initialRotation, value, *action.valueType);
        return Way<float>{&target, target.rotation, end};
    });
    return ChangeAll(
        run.GetGame(), action.duration->GetValue(run.Random()), std::move(ways),
        [](Entity& target, float rotation) { target.rotation = rotation; });
}

Routine Take(const ScaleGameScriptAction& action, const Run& run) {
    Vector2 value = action.scale->GetValue(run.Random());
    auto ways = FindWays<Vector2>(run, *action.targetEntityIds, [&](Entity& target) {
        // Relative scales multiply instead of adding: a current scale of (2, 1) and a value of
        // (1.5, 3) make (3, 3).
        Vector2 end = value;
        if (*action.valueType == GameScriptValueType::RELATIVE_TO_CURRENT) end = Product(target.scale, value);
        if (*action.valueType == GameScriptValueType::RELATIVE_TO_INITIAL)
            end = Product(target.initialScale, value);
        return Way<Vector2>{&target, target.scale, end};
    });
    return ChangeAll(
        run.GetGame(), action.duration->GetValue(run.Random()), std::move(ways),
        [](Entity& target, Vector2 scale) { target.scale = scale; });
}

Routine Take(const ColorGameScriptAction& action, const Run& run) {
    PooledList<Way<Color>> ways;
    Targets targets = FindTargets(run, *action.targetEntityIds);
    for (const Ref<Entity>& target : targets) {
        auto* able = dynamic_cast<IColorableEntity*>(target.Get());
        // Targets that have no colour are left out without a report, unlike in ForTargets.
        if (!able) continue;
        Color end = Multiplied(able->GetColor(), able->GetInitialColor(), *action.color, *action.valueType);
        ways->push_back({target, able->GetColor(), end});
    }
    // The cast to a reference can't fail here, as only colourable targets got into the list.
    return ChangeAll(
        run.GetGame(), action.duration->GetValue(run.Random()), std::move(ways),
        [](Entity& target, Color color) { dynamic_cast<IColorableEntity&>(target).SetColor(color); });
}

// From the centre to a target: how far, in which direction, and how the target itself is turned.
struct Orbit {
    // Way needs just these three operators, so distance, angle and rotation change together like a
    // single number.
    float distance = 0, angle = 0, rotation = 0;

    Orbit operator+(Orbit o) const { return {distance + o.distance, angle + o.angle, rotation + o.rotation}; }
    Orbit operator-(Orbit o) const { return {distance - o.distance, angle - o.angle, rotation - o.rotation}; }
    Orbit operator*(float f) const { return {distance * f, angle * f, rotation * f}; }
};

// For a Take that finds nothing to do but has to return a routine.
Routine Nothing() { co_return; }

Routine Take(const RotateAroundGameScriptAction& action, const Run& run) {
    Ref<Entity> center = FindEntity(run, *action.entityId);
    if (!center) return Nothing();
    Targets targets = FindTargets(run, *action.targetEntityIds);
    const GameScriptFloatValue &startDistance = *action.startDistance, &endDistance = *action.endDistance;
    // An automatic distance is the one that the target has at the start, so nothing is drawn for
    // it.
    float start = startDistance.automatic ? 0 : startDistance.GetValue(run.Random());
    float end = endDistance.automatic ? 0 : endDistance.GetValue(run.Random());
    float value = action.rotation->GetValue(run.Random());

    PooledList<Way<Orbit>> ways;
    for (const Ref<Entity>& target : targets) {
        Vector2 way = target->pos - center->pos;
        Orbit from{startDistance.automatic ? way.Length() : start, AngleOf(way), target->rotation};
        // From angle 30, a value of 90 relative to the current ends at 120 and turns by 90;
        // otherwise it ends at 90 and turns by 60. The target's own rotation grows by the same
        // amount, which is why it is filled in after the angle.
        Orbit to{endDistance.automatic ? way.Length() : end, value, 0};
        if (*action.valueType == GameScriptValueType::RELATIVE_TO_CURRENT) to.angle = from.angle + value;
        to.rotation = from.rotation + (to.angle - from.angle);
        ways->push_back({target, from, to});
    }
    return ChangeAll(
        run.GetGame(), action.duration->GetValue(run.Random()), std::move(ways),
        [center, turns = *action.rotateTarget](Entity& target, Orbit orbit) {
            // Without its centre a target stays where it is, though the routine runs on to the end
            // of its duration.
            if (!center) return;
            float sine, cosine;
            FixedMath::SinCos(orbit.angle * FixedMath::DEGREES_TO_RADIANS, sine, cosine);
            // The centre's position is read anew in each step, so the targets go along with a
            // centre that moves.
            MoveTo(target, center->pos + Vector2(cosine, sine) * orbit.distance);
            if (turns) target.rotation = orbit.rotation;
        });
}

Routine Take(const ChargeGameScriptAction& action, const Run& run) {
    Vector2 value = action.pos->GetValue(run.Random());
    auto ways = FindWays<Vector2>(run, *action.targetEntityIds, [&](Entity& target) {
        Vector2 end = Added(target.pos, target.initialPos, value, *action.valueType);
        Face(target, end.x - target.pos.x);
        if (auto* unit = dynamic_cast<UnitEntity*>(&target)) {
            // The sprite leans by -15 on a way to the right and by 15 on all others, one straight
            // up included.
            unit->spriteRotation = end.x > target.pos.x ? -15 : 15;
            unit->charging = true;
        }
        return Way<Vector2>{&target, target.pos, end};
    });
    const float duration = action.duration->GetValue(run.Random());
    // Not done by ChangeAll, because the last step has more to do than to write the position: it
    // also straightens the units and ends their charge.
    return Change(run.GetGame(), duration, [ways = std::move(ways)](float share, bool isEnd) {
        for (Way<Vector2>& way : ways) {
            if (!way.target) continue;
            MoveTo(*way.target, isEnd ? way.to : way.At(share));
            auto* unit = isEnd ? dynamic_cast<UnitEntity*>(way.target.Get()) : nullptr;
            if (!unit) continue;
            unit->spriteRotation = 0;
            unit->charging = false;
        }
    });
}

// An arc: up from the start to the peak, down to the end.
struct Arc {
    Ref<Entity> target;
    Vector2 from, to;
    float peak = 0;

    void Rise(float share, float height) const {
        if (!target) return;
        // The sideways way is even, the height follows the curve: from 2 with the peak at 6, a
        // height of 0.75 gives 5.
        MoveTo(*target, {from.x + (to.x - from.x) * share, from.y + (peak - from.y) * height});
    }
};
using Arcs = PooledList<Arc>;

// Draws where to and how high.
template <class Action>
Arcs FindArcs(const Action& action, const Run& run) {
    Arcs arcs;
    Targets targets = FindTargets(run, *action.targetEntityIds);
    Vector2 value = action.pos->GetValue(run.Random());
    float height = action.height->GetValue(run.Random());
    for (const Ref<Entity>& target : targets) {
        Vector2 end = Added(target->pos, target->initialPos, value, *action.valueType);
        // The peak is a place, not a distance. For a target at 2, a height of 4 relative to the
        // current puts it at 6; a height that isn't relative puts it at 4 wherever the target
        // stands.
        float peak = Added(target->pos.y, target->initialPos.y, height, *action.valueType);
        if (*action.setDirection) Face(*target, end.x - target->pos.x);
        arcs->push_back({target, target->pos, end, peak});
    }
    return arcs;
}

Routine Jump(Game& game, Arcs arcs, float duration) {
    float timer = 0;
    // The rise is measured from the start, the fall from the end, as the two may lie at different
    // heights. They meet without a leap since at half the time the height is 1 and both give the
    // peak. From 0 over 4 to 2, a height of 0.5 is 2 on the way up and 3 on the way down.
    for (; timer < 0.5f * duration; timer += game.currentDeltaTime) {
        float share = MathUtils::Clamp(timer / duration, 0.0f, 1.0f), height = JumpHeight(timer / duration);
        for (Arc& arc : arcs) arc.Rise(share, height);
        co_await NextStep(game);
    }
    for (; timer < duration; timer += game.currentDeltaTime) {
        float share = MathUtils::Clamp(timer / duration, 0.0f, 1.0f), height = JumpHeight(timer / duration);
        for (Arc& arc : arcs) {
            if (!arc.target) continue;
            MoveTo(
                *arc.target,
                {arc.from.x + (arc.to.x - arc.from.x) * share, arc.to.y + (arc.peak - arc.to.y) * height});
        }
        co_await NextStep(game);
    }
    // The loop stops before a share of 1, so the exact end is set here. With a duration of 0 this
    // is all that happens.
    for (Arc& arc : arcs) {
        if (arc.target) MoveTo(*arc.target, arc.to);
    }
}

Routine Take(const JumpGameScriptAction& action, const Run& run) {
    // A statement of its own: C++ doesn't fix the order in which arguments are evaluated, and the
    // place and height must be drawn before the duration.
    Arcs arcs = FindArcs(action, run);
    return Jump(run.GetGame(), std::move(arcs), action.duration->GetValue(run.Random()));
}

// The pause is drawn when the rise is over.
Routine Slam(Game& game, Arcs arcs, float duration, GameScriptFloatValue pause) {
    float timer = 0;
    for (; timer < 0.5f * duration; timer += game.currentDeltaTime) {
        // The whole sideways way is covered during the rise, hence the factor of 2: with a
        // duration of 2, half of it is done after 0.5.
        float share = MathUtils::Clamp(2 * timer / duration, 0.0f, 1.0f),
              height = JumpHeight(timer / duration);
        for (Arc& arc : arcs) arc.Rise(share, height);
        co_await NextStep(game);
    }
    // The last step of the rise falls short of the full share, so the targets are put exactly
    // above their end before they rest.
    for (Arc& arc : arcs) {
        if (arc.target) MoveTo(*arc.target, {arc.to.x, arc.target->pos.y});
    }
    // Drawn from the game directly, because the Run of the action is long gone. The pause itself
    // was handed over as a copy for the same reason.
    const float rest = pause.GetValue(game.random);
    // Has a timer of its own. The one for the flight stands still meanwhile, and the fall begins
    // where the rise left off.
    for (float rested = 0; rested < rest; rested += game.currentDeltaTime) co_await NextStep(game);
    for (; timer < duration; timer += game.currentDeltaTime) {
        float height = JumpHeight(timer / duration);
        for (Arc& arc : arcs) {
            // During the fall only the height is set; sideways the target keeps whatever position
            // it has until the landing below.
            if (arc.target)
                MoveTo(*arc.target, {arc.target->pos.x, arc.to.y + (arc.peak - arc.to.y) * height});
        }
        co_await NextStep(game);
    }
    for (Arc& arc : arcs) {
        if (!arc.target) continue;
        MoveTo(*arc.target, arc.to);
        // Counted after the unit has been put in its final place.
        if (auto* unit = dynamic_cast<UnitEntity*>(arc.target.Get())) unit->slamCounter.Next();
    }
}

Routine Take(const SlamGameScriptAction& action, const Run& run) {
    Arcs arcs = FindArcs(action, run);
    float duration = action.flyDuration->GetValue(run.Random());
    return Slam(run.GetGame(), std::move(arcs), duration, *action.pauseDuration);
}

Routine Take(const WaitGameScriptAction& action, const Run& run) {
    return Pause(run.GetGame(), action.duration->GetValue(run.Random()));
}

Routine Take(const PanCameraToObjectGameScriptAction& action, const Run& run) {
    // The two special links name entities like the others do.
    Entity* target = *action.entityId <= 0 ? FindEntity(run, *action.entityId) : nullptr;
    // Ids above 0 go to the game unchecked. A special link is replaced by the id of its entity, or
    // stays as it is if there is none.
    run.GetGame().panCameraToEntityId = target ? target->id : *action.entityId;
    float duration = action.duration->GetValue(run.Random());
    // The same duration serves the camera and the pause, so a script that waits for this action
    // goes on when the time for the pan is over.
    run.GetGame().panCameraDuration = duration;
    return Pause(run.GetGame(), duration);
}

Routine Take(const ShowGameTextGameScriptAction& action, const Run& run) {
    float duration = action.duration->GetValue(run.Random());
    run.GetGame().SetGameText(*action.text, duration);
    return Pause(run.GetGame(), duration);
}

Routine WaitSteps(Game& game, int32_t count) {
    for (int32_t step = 0; step < count; ++step) co_await NextStep(game);
}

Routine Take(const WaitFramesGameScriptAction& action, const Run& run) {
    return WaitSteps(run.GetGame(), action.frames->GetValue(run.Random()));
}

Routine Repeat(
    Game& game, std::shared_ptr<const GameScript> script, GameScriptContext context, Targets targets,
    bool forever, int32_t count) {
    PooledList<RoutineHandle> runs;
    int32_t instantRuns = 0;
    // Without a count the pass stays at 0, so that the number can't overflow however long the game
    // lasts.
    for (int32_t pass = 0; forever || pass < count; pass = forever ? 0 : pass + 1) {
        runs->clear();
        for (const Ref<Entity>& target : targets) {
            if (target) runs->push_back(target->RunScript(script, context));
        }
        // Looked at before the waiting, since afterwards every run has ended. It is also true when
        // no target is left, so an endless repeat then pauses in each pass too.
        bool isInstant = std::ranges::all_of(runs, [](const RoutineHandle& run) { return run.HasEnded(); });
        // The next pass starts only when the script has ended on all the targets, so the slowest
        // one sets the pace.
        for (const RoutineHandle& run : runs) co_await game.scripts->sleepers.EndOf(run);
        // An endless repeat of a script that takes no time would never give the game its turn. A
        // counted one may do its first 10,000 such passes in one go, then each further one costs a
        // step.
        if (isInstant && (forever || ++instantRuns > MANY_INSTANT_RUNS)) co_await NextStep(game);
    }
}

Routine Take(const RunScriptGameScriptAction& action, const Run& run) {
    // Catches only a script that names itself. Scripts that start each other in a circle are held
    // by the limit on nesting in GameScript::Run.
    if (*action.scriptId == run.script->id) {
        run.Report("you can't call a script from itself");
        return Nothing();
    }
    const std::shared_ptr<GameScript>* script = run.GetGame().levelData->scripts.Find(*action.scriptId);
    if (!script) {
        run.Report("missing script " + *action.scriptId);
        return Nothing();
    }
    Targets targets = FindTargets(run, *action.targetEntityIds);
    // Comes before the draw of the count, which is therefore not made without targets.
    if (targets->empty()) return Nothing();
    int32_t count = action.runCount->GetValue(run.Random());
    return Repeat(run.GetGame(), *script, run.context, std::move(targets), *action.runIndefinitely, count);
}

// --- The runner -------------------------------------------------------------------------------------------

// Empty when the action has ended already.
template <class Action>
RoutineHandle Start(const GameScriptAction& action, const Run& run) {
    // Valid because the table below picks this function by the action's type.
    const auto& own = static_cast<const Action&>(action);
    // Decided when compiling: an action with a Take becomes a routine of the scripted entity, any
    // other is done on the spot.
    if constexpr (requires { Take(own, run); }) {
        return run.entity.Run(Take(own, run));
    } else {
        static_assert(
            requires { Perform(own, run); },
            "each action in AllGameScriptActions needs a Perform or a Take above");
        Perform(own, run);
        return {};
    }
}

template <class... Kinds>
constexpr auto StartsOf(GameScriptActionKinds<Kinds...>) {
    // The type serves as the index, so the list of kinds must stand in the order of the type's
    // numbers.
    return std::array{&Start<Kinds>...};
}

RoutineHandle Start(const GameScriptAction& action, const Run& run) {
    static constexpr auto STARTS = StartsOf(AllGameScriptActions());
    return STARTS[size_t(action.type)](action, run);
}

// Who asks for too much may have set off any of them, so all scripts of the game end.
void StopAllScripts(Game& game, const GameScript& script) {
    game.LogScriptError(script, "too many actions at once");
    // Set before anything is stopped: from here on CanStart refuses, and Watch stops a routine
    // that was still being started and is not in the list yet.
    game.scripts->load.exhausted = true;
    game.scripts->load.runningWork = 0;
    // The list is taken out first, so that nothing that happens during a stop can change it under
    // the loop.
    std::vector<ScriptLoad::Running> running = std::exchange(game.scripts->load.running, {});
    for (const ScriptLoad::Running& one : running) one.routine.Stop();
    for (Entity* entity : game.entities) {
        entity->runningScriptCount = 0;
        // Tells a RunActions that is just in the middle of its work that its count has already
        // been cleared, so it doesn't subtract itself once more.
        ++entity->scriptStops;
    }
}

// Some actions set off more than can be counted, so the clock decides in the end.
bool IsFrameTooLong(ScriptLoad& load) {
    constexpr int32_t STARTS_BETWEEN_LOOKS = 16;
    // The first start in a frame takes the time as the frame's beginning, and the clock is read
    // again at the 17th, the 33rd and so on, as reading it each time would cost too much.
    if (std::exchange(load.frame, GetClock().frame) != GetClock().frame) load.frameStarts = 0;
    if (load.frameStarts++ % STARTS_BETWEEN_LOOKS != 0) return false;
    double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    if (load.frameStarts == 1) load.frameStart = now;
    return now - load.frameStart > load.mostSeconds;
}

// Whether the game can bear one more script or action.
bool CanStart(Game& game, const GameScript& script) {
    ScriptLoad& load = game.scripts->load;
    if (load.exhausted) return false;
    // The start is counted even if it is then refused. Stopping sets the flag that the last line
    // reads, so the script that went too far gets its refusal right here.
    if (++load.startedWork > MOST_STARTED_WORK || IsFrameTooLong(load)) StopAllScripts(game, script);
    return !load.exhausted;
}

// Counts what runs on after its start.
void Watch(const RoutineHandle& routine, int64_t work, Game& game, const GameScript& script) {
    ScriptLoad& load = game.scripts->load;
    if (load.exhausted) routine.Stop();  // one that was still being started
    if (routine.HasEnded()) return;
    load.running.push_back({routine, work});
    load.runningWork += work;
    // Ended routines stay in the list and the sum until that reaches 40,000; only then are they
    // swept out, so not every start walks the list. If 15,000 are left after that, all goes on,
    // and if 25,000 are left, the scripts are stopped.
    if (load.runningWork < 2 * MOST_RUNNING_WORK) return;
    std::erase_if(load.running, [](const ScriptLoad::Running& one) { return one.routine.HasEnded(); });
    load.runningWork = 0;
    for (const ScriptLoad::Running& one : load.running) load.runningWork += one.work;
    if (load.runningWork > MOST_RUNNING_WORK) StopAllScripts(game, script);
}

int64_t CountTargets(const GameScriptAction& action) {
    auto* targeted = dynamic_cast<const TargetedGameScriptAction*>(&action);
    // Three ids count 3. An empty list counts 1, as it stands for the scripted entity.
    return targeted ? std::max<int64_t>(int64_t(targeted->targetEntityIds->size()), 1) : 1;
}

Routine RunActions(std::shared_ptr<const GameScript> script, Entity& entity, GameScriptContext context) {
    // Remembered to find out later whether the entity's scripts were stopped in the meantime. If
    // the number has changed, this script is no longer part of the running count and must not
    // lower it.
    int32_t stops = entity.scriptStops;
    ++entity.runningScriptCount;
    for (size_t n = 0; n < script->actions.size(); ++n) {
        // Both the script and the current action are held by shares of the routine's own, so they
        // last through the waits.
        std::shared_ptr<const GameScriptAction> action = script->actions[n];
        if (!CanStart(*entity.game, *script)) break;
        // The Run exists only for this line. A Take must therefore be a plain function that hands
        // copies to its routine, not a routine that refers to the Run.
        RoutineHandle running = Start(*action, Run{entity, script, context});
        Watch(running, CountTargets(*action), *entity.game, *script);
        // Goes straight on to the next action; the one just started runs beside it.
        if (!action->wait) continue;
        if (stops != entity.scriptStops) co_return;  // by this very action
        co_await entity.game->scripts->sleepers.EndOf(running);
    }
    // A script that has stopped itself runs on to here, but no longer counts.
    if (stops == entity.scriptStops) --entity.runningScriptCount;
}

}

RoutineHandle GameScript::Run(
    std::shared_ptr<const GameScript> script, Entity& entity, const GameScriptContext& context) {
    Game& game = *entity.game;
    if (!CanStart(game, *script)) return {};
    // The number is that of scripts in the middle of their start, not of all that run. Two scripts
    // that start each other without a wait get to 64 and are refused; with a wait in between, the
    // start returns and the number goes down again.
    if (game.scripts->load.nestedScripts >= MOST_NESTED_SCRIPTS) {
        game.LogScriptError(*script, "scripts start one another without end");
        return {};
    }
    ++game.scripts->load.nestedScripts;
    RoutineHandle running = entity.Run(RunActions(script, entity, context));
    --game.scripts->load.nestedScripts;
    // The script counts 1 for itself, besides what its actions count while they run.
    Watch(running, 1, game, *script);
    return running;
}

void GameScript::ForgetWork(ScriptLoad& load) {
    // After 50,000 started in one step, 30,000 are left for the next. Scripts that start up to
    // 20,000 in each step can go on forever.
    load.startedWork = std::max<int64_t>(load.startedWork - FORGOTTEN_WORK, 0);
    // Scripts may start again after a stop, but those that were stopped don't come back by
    // themselves.
    load.exhausted = false;
    // Makes the next start take the time anew, so each step is measured by itself even if several
    // fall into one frame.
    load.frameStarts = 0;
}

}
