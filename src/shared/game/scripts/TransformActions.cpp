// Where objects are, how large, and how they are turned.
#include <cmath>

#include "engine/base/FixedMath.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"

namespace Brastel {

namespace {

using Running = RavuScriptActionInstance;

// Calls `start` for each target, with the values of the action as that target sees them.
template <class Start>
void StartTargets(Running& running, Start&& start) {
    for (RavuActionTarget& target : running.targets) {
        // This comes before the check for a transform, so a target without one is marked too,
        // though `start` is not called for it.
        running.GetGame().MarkRavuObjectUpdated(*target.object, RavuObjectUpdate::TRANSFORM);
        // Values that `start` evaluates see this target, so one action can give each target its
        // own end. Duration, easing and flags are read earlier, once for the whole action.
        running.context.targetObjectRef = target.object;
        if (target.object->transform) start(target, *target.object->transform);
    }
    // Left set, it would make values evaluated later in this context still see the last target.
    running.context.targetObjectRef = nullptr;
}

// Progress is taken once, so all targets are equally far along in a step. FinishAfterDuration
// comes last, so that this step's values are applied before the action can end.
template <class Update>
void UpdateTargets(Running& running, Update&& update) {
    float progress = running.Progress();
    for (RavuActionTarget& target : running.targets) {
        if (target.object->transform) update(target, *target.object->transform, progress);
    }
    running.FinishAfterDuration();
}

// A straight way, for places and scales alike: from (2, 4) to (10, 8), a progress of 0.25 gives
// (4, 5).
Vector2 VectorAt(const RavuActionTarget& target, float progress) {
    return target.startVector + (target.endVector - target.startVector) * progress;
}

// Objects stay where they are rather than go where nothing can be.
void SetPosition(Object& object, Vector2 place, bool global) {
    if (!place.IsFinite()) return;
    if (global) {
        object.SetPosition(place);
    } else {
        object.SetLocalPosition(place);
    }
}

void SetAngle(Object& object, float angle, bool global) {
    if (!std::isfinite(angle)) return;
    if (global) {
        object.SetAngle(angle);
    } else {
        object.SetLocalAngle(angle);
    }
}

void StartMove(Running& running, const MoveRavuScriptAction& action) {
    running.duration = action.duration->GetFloat(running.context);
    running.FindTargets(*action.targetObjects);
    running.global = action.global->GetBool(running.context);
    running.easingType = action.easing->GetEasing(running.context);
    StartTargets(running, [&](RavuActionTarget& target, Object& object) {
        // Read in the same space in which UpdateMove writes; otherwise the object would jump in
        // the first step.
        target.startVector = (running.global ? object.Position() : object.LocalPosition()).XY();
        // Evaluated once, at the start: if the value changes while the action runs, the way stays
        // the same.
        target.endVector = action.position->GetVector(running.context);
    });
}

void UpdateMove(Running& running, const MoveRavuScriptAction&) {
    UpdateTargets(running, [&](RavuActionTarget& target, Object& object, float progress) {
        SetPosition(object, VectorAt(target, progress), running.global);
        // The character goes on from there.
        if (auto* character = dynamic_cast<CharacterEntity*>(target.object->entity.Get())) {
            // Read back instead of taken from VectorAt: this is the global place even after a
            // local move, and the old one if SetPosition refused.
            character->pos = object.Position().XY();
        }
    });
}

void StartScale(Running& running, const ScaleRavuScriptAction& action) {
    running.duration = action.duration->GetFloat(running.context);
    running.FindTargets(*action.targetObjects);
    running.easingType = action.easing->GetEasing(running.context);
    StartTargets(running, [&](RavuActionTarget& target, Object& object) {
        target.startVector = object.LocalScale().XY();
        target.endVector = action.scale->GetVector(running.context);
    });
}

void UpdateScale(Running& running, const ScaleRavuScriptAction&) {
    UpdateTargets(running, [](RavuActionTarget& target, Object& object, float progress) {
        Vector2 scale = VectorAt(target, progress);
        if (scale.IsFinite()) object.SetLocalScale(scale);
    });
}

void StartRotate(Running& running, const RotateRavuScriptAction& action) {
    running.duration = action.duration->GetFloat(running.context);
    running.FindTargets(*action.targetObjects);
    running.shortestPath = action.shortestPath->GetBool(running.context);
    running.global = action.global->GetBool(running.context);
    running.easingType = action.easing->GetEasing(running.context);
    StartTargets(running, [&](RavuActionTarget& target, Object& object) {
        target.startRotation = running.global ? object.Angle() : object.LocalAngle();
        target.endRotation = action.rotation->GetFloat(running.context);
    });
}

void UpdateRotate(Running& running, const RotateRavuScriptAction&) {
    UpdateTargets(running, [&](RavuActionTarget& target, Object& object, float progress) {
        // Without `shortestPath` the full difference is turned, so 0 to 720 makes two rounds.
        float way = target.endRotation - target.startRotation;
        if (running.shortestPath) {
            // Brings the way into 0 to 360, then takes the shorter side: from 350 to 10 it is
            // -340, which becomes 20; from 10 to 350 it is 340, which becomes -20. The clamp
            // catches what rounding puts outside the range.
            way = MathUtils::Clamp(way - std::floor(way / 360) * 360, 0.0f, 360.0f);
            if (way > 180) way -= 360;
        }
        SetAngle(object, target.startRotation + way * progress, running.global);
    });
}

void StartRotateAround(Running& running, const RotateAroundRavuScriptAction& action) {
    running.duration = action.duration->GetFloat(running.context);
    running.FindTargets(*action.targetObjects);
    running.pivot = action.pivot->GetVector(running.context);
    running.global = action.global->GetBool(running.context);
    running.rotateTarget = action.rotateTarget->GetBool(running.context);
    running.easingType = action.easing->GetEasing(running.context);
    StartTargets(running, [&](RavuActionTarget& target, Object& object) {
        // Measured globally whatever `global` says, since UpdateRotateAround places it globally
        // too; the flag concerns just the object's own angle.
        Vector2 way = object.Position().XY() - running.pivot;
        target.distance = way.Length();
        target.startRotation = AngleOf(way);
        target.startObjectRotation = running.global ? object.Angle() : object.LocalAngle();
        target.endRotation = action.rotation->GetFloat(running.context);
        // `endRotation` is the angle around the pivot to arrive at, not an amount to turn by. The
        // object's own angle changes by the same difference: going from 0 to 90 around the pivot,
        // an object turned by 30 ends at 120.
        target.endObjectRotation = target.startObjectRotation + (target.endRotation - target.startRotation);
    });
}

void UpdateRotateAround(Running& running, const RotateAroundRavuScriptAction&) {
    UpdateTargets(running, [&](RavuActionTarget& target, Object& object, float progress) {
        float angle = target.startRotation + progress * (target.endRotation - target.startRotation);
        float sine, cosine;
        FixedMath::SinCos(angle * FixedMath::DEGREES_TO_RADIANS, sine, cosine);
        // Worked out anew from angle and distance in every step, so that rounding errors don't add
        // up and the object keeps to its circle.
        SetPosition(object, running.pivot + Vector2(cosine, sine) * target.distance, true);
        if (!running.rotateTarget) return;
        float way = target.endObjectRotation - target.startObjectRotation;
        SetAngle(object, target.startObjectRotation + progress * way, running.global);
    });
}

}

std::span<const RavuActionKind> TransformActions() {
    using enum RavuScriptActionType;
    // Static because the returned span merely points to this array. Each entry pairs a start with
    // the update that reads what it stored in the targets.
    static constexpr RavuActionKind KINDS[] = {
        Kind<StartMove, UpdateMove>(MOVE),
        Kind<StartScale, UpdateScale>(SCALE),
        Kind<StartRotate, UpdateRotate>(ROTATE),
        Kind<StartRotateAround, UpdateRotateAround>(ROTATE_AROUND),
    };
    return KINDS;
}

}
