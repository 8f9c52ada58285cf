// Death and revival of the character, and what it sets off on its way to the finish.
#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/EntityEvents.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"

namespace Brastel {

// --- Death

bool CharacterEntity::IsDead() const {
    // REVIVE counts as dead, too: who waits for a team-mate can't die again, and Revive accepts it
    // from either state.
    return logicState == CharacterLogicState::DEAD || logicState == CharacterLogicState::REVIVE;
}

void CharacterEntity::Damage(float amount) {
    // Told before Die, so damage comes ahead of death, and told even where Die then does nothing
    // because the character is dead already.
    ReportIncident(*this, GameIncidentType::OBJECT_DAMAGED, amount);
    Die();
}

void CharacterEntity::Die() {
    // Several things may kill within one step. Without this check the second would start the timer
    // anew and tell of another death.
    if (partialSimulation || IsDead()) return;
    logicState = CharacterLogicState::DEAD;
    logicStateDuration = DIE_DURATION;
    velocity = {};
    // The hook goes without PLAYER_SWING_END; Retell counts on that when it reads a record. A
    // slingshot stays in use until StandAgain ends it.
    hooked = false;
    ReportIncident(*this, GameIncidentType::OBJECT_DEATH);
}

// The kill zone lies below the level, but gravity may point anywhere.
bool CharacterEntity::IsFallingAway() const {
    const Vector2 reach{FARTHEST_OUTSIDE, FARTHEST_OUTSIDE};
    const Vector2 min = game->cameraBounds.min.XY() - reach, max = game->cameraBounds.max.XY() + reach;
    // Zero on each axis where the character is within the widened bounds. With max.x at 100 the
    // limit is 150, so a character at x = 160 gives (10, 0).
    const Vector2 outside{
        pos.x - MathUtils::Clamp(pos.x, min.x, max.x), pos.y - MathUtils::Clamp(pos.y, min.y, max.y)};
    // Both must hold. Who is thrown out against gravity will fall back, and who already moves
    // inwards isn't lost. With gravity along (0, -1), an `outside` of (10, 0) gives 0: beside the
    // level is not below it.
    return Dot(outside, gravity) > 0 && Dot(outside, velocity) > 0;
}

// Drawn ground is hollow: a cave for who starts in it or is put there. For who meets it later it is a trap
// without a way out, whether it has come around them, presses them in or lies where they return to.
bool CharacterEntity::IsCaught() {
    const std::shared_ptr<const Caves> before = caves;
    caves = FindCaves();
    const auto isNew = [&](const Ref<Object>& cave) { return std::ranges::count(*before, cave) == 0; };
    // Only additions count: from {A} to {A, B} it is caught, from {A} to {} it has merely got out.
    // With no earlier list there is nothing to compare, and what lies around is accepted as it is.
    const bool isCaught = (body && body->IsPressed()) || (before && std::ranges::any_of(*caves, isNew));
    if (isCaught) caves = before;  // for who is revived here
    return isCaught;
}

std::shared_ptr<const CharacterEntity::Caves> CharacterEntity::FindCaves() {
    game->physics->FindAround(object->Position().XY(), object->PhysicsLayer(), foundCaves);
    // An unchanged list keeps its pointer, so standing still allocates nothing and footings can
    // share it. The same caves in another order make a new copy, which is harmless, as IsCaught
    // looks them up one by one.
    return caves && *caves == foundCaves ? caves : std::make_shared<Caves>(foundCaves);
}

// --- Revival

void CharacterEntity::StandAgain(Vector2 place, const Footing& footing, CharacterLogicState state) {
    // Changes the state only; callers follow with SynchronizeTransform once they have made their
    // own changes to place, velocity or gravity.
    pos = place;
    direction = footing.direction;
    velocity = {};
    onGround = footing.onGround;
    groundNormal = footing.groundNormal;
    groundFriction = footing.groundFriction;
    logicState = state;
    logicStateDuration = 0;
    dashDuration = 0;
    // A finger that is still down would drag it back to the old anchor.
    if (std::exchange(hooked, false)) ReportIncident(*this, GameIncidentType::PLAYER_SWING_END);
    // The flag is cleared before the report, so whoever listens finds the slingshot already let
    // go, and a second call stays silent.
    if (std::exchange(usingSlingshot, false)) {
        ReportIncident(*this, GameIncidentType::PLAYER_SLINGSHOT_END);
    }
    clearTrailCounter.Next();
    caves = footing.caves;
    cavesPos = place;
    SetGravity(footing.gravity);
}

void CharacterEntity::ReadyToRevive() {
    // Setting the flag here also opens the way for Revive, which refuses to work without a last
    // ground. The fresh footing has onGround false and no caves, so it starts in the air and takes
    // its surroundings as they are.
    if (!std::exchange(lastGroundSet, true)) {  // it has never stood anywhere
        lastGroundPos = initialPos;
        lastGround = {};
        lastGround.direction = initialDirection;
        lastGround.gravity = game->levelData->gravity;
    }
    StandAgain(lastGroundPos, lastGround, CharacterLogicState::REVIVE);
    SynchronizeTransform();
}

void CharacterEntity::Revive() {
    if (!lastGroundSet || !IsDead()) return;
    StandAgain(lastGroundPos, lastGround, CharacterLogicState::NORMAL);
    SynchronizeTransform();
    ReportIncident(*this, GameIncidentType::OBJECT_REVIVE);
}

void CharacterEntity::ReviveAtRevivePad(const RevivePadEntity* pad) {
    if (!pad || !lastGroundSet || !IsDead()) return;
    // Comes first because it resets place and gravity to those of the last ground. The pad then
    // replaces the place and turns gravity against its own up, keeping the strength: length 10 and
    // up (1, 0) give (-10, 0). The checks above repeat those of Revive, as a refusal there would
    // not stop the lines below.
    Revive();
    pos = pad->object->Position().XY();
    SetGravity(-pad->object->Up() * gravity.Length());
    SynchronizeTransform();
    ReportIncident(*this, GameIncidentType::OBJECT_REVIVE);
}

void CharacterEntity::ReviveAtCheckpoint() {
    if (checkpointEntityId == 0) return;
    const auto* place = game->GetEntityWithId<Entity>(checkpointEntityId);
    const auto* checkpoint = dynamic_cast<const CheckpointEntity*>(place);
    // FinishLap makes the line a checkpoint, so one may be revived right on it. The flag keeps
    // CollideWithEndFlag from counting that touch as another lap.
    isPutOnLine = dynamic_cast<const EndFlagEntity*>(place) != nullptr;
    if (!checkpoint && !isPutOnLine) return;
    StandAgain(place->object->Position().XY(), lastCheckpoint, CharacterLogicState::NORMAL);
    // Has to follow StandAgain, which stops the character. The finish line never gives speed back.
    if (checkpoint && checkpoint->restoreVelocity) velocity = lastCheckpointVelocity;
    SynchronizeTransform();
    ReportIncident(*this, GameIncidentType::OBJECT_REVIVE);
}

void CharacterEntity::CollideWithCheckpoint(const Object& touched) {
    const auto* checkpoint = touched.GetInParents<CheckpointEntity>();
    // Touching the current checkpoint again keeps the footing and velocity of the first touch;
    // coming back to it after another one records them anew.
    if (checkpoint && checkpoint->id != checkpointEntityId) ReachCheckpoint(*checkpoint);
}

void CharacterEntity::ReachCheckpoint(const Entity& checkpoint) {
    // A footing stored without caves would leave IsCaught nothing to compare with after a revival
    // here.
    if (!caves) caves = FindCaves();  // it has just been put here
    checkpointEntityId = checkpoint.id;
    lastCheckpoint = CurrentFooting();
    lastCheckpointVelocity = velocity;
}

// --- Units, buttons, triggers

void CharacterEntity::CollideWithUnit(const Object& touched) {
    auto* unit = touched.GetInParents<UnitEntity>();
    if (!unit || logicState != CharacterLogicState::NORMAL) return;
    bool isDashing = dashDuration > 0;
    bool isFalling = Dot(velocity, gravityDir) > 0;
    // A dash hits from any side; without one the character must be moving along gravity. With
    // gravityDir (0, -1) a velocity of (3, -2) gives 2, which is falling. A vulnerable unit takes
    // either kind of hit.
    bool hits = isDashing ? unit->damageFromDash || unit->vulnerable
                          : isFalling && (unit->damageFromJump || unit->vulnerable);
    if (!hits) {
        if (unit->killer && invulnerableToUnitsTimer == 0) Die();
        return;
    }
    unit->Damage(BASE_DAMAGE);
    if (unit->reverseDirectionOnDamage) direction = -direction;
    Bounce();
    // The character may still overlap the unit while it bounces off and no longer falls. Without
    // this time a killer unit would kill it right after being hit.
    invulnerableToUnitsTimer = INVULNERABLE_TO_UNITS_TIMER;
    OnDamage.Raise(*unit, BASE_DAMAGE);
}

void CharacterEntity::CollideWithButton(const Object& touched) {
    auto* button = touched.GetInParents<ButtonEntity>();
    if (!button || button->activated) return;
    button->Activate(this);
    // A partial simulation still activates the button and raises the event, but leaves the
    // movement alone.
    if (button->bounce && !partialSimulation) Bounce();
    OnActivate.Raise(*button);
}

void CharacterEntity::CollideWithTriggerEnter(const Object& touched) {
    auto* trigger = touched.GetInParents<TriggerEntity>();
    if (!trigger) return;
    OnGameTriggerEnter.Raise(*trigger);
    // Those that need all players are left to CollideWithTriggerStay, since the others may arrive
    // long after this one has entered.
    if (!trigger->CanActivate() || trigger->allPlayers) return;
    trigger->Activate(this);
    OnActivate.Raise(*trigger);
}

void CharacterEntity::CollideWithTriggerStay(const Object& touched) {
    auto* trigger = touched.GetInParents<TriggerEntity>();
    if (!trigger) return;
    OnGameTriggerStay.Raise(*trigger);
    if (!trigger->CanActivate() || !trigger->allPlayers) return;
    // This character is inside, as it touches the trigger; one active other outside is enough to
    // put it off until a later contact. Others whose object is inactive don't hold it up.
    for (const Ref<CharacterEntity>& other : game->otherCharacters) {
        if (!other || !other->object->IsActiveInTree()) continue;
        if (!trigger->colliderRef || !trigger->colliderRef->Contains(other->pos)) return;
    }
    trigger->Activate(this);
    OnActivate.Raise(*trigger);
}

void CharacterEntity::CollideWithTriggerExit(const Object& touched) {
    if (auto* trigger = touched.GetInParents<TriggerEntity>()) OnGameTriggerExit.Raise(*trigger);
}

// --- The finish

void CharacterEntity::CollideWithEndFlag(const Object& touched) {
    const auto* flag = touched.GetInParents<EndFlagEntity>();
    if (!flag || partialSimulation || logicState != CharacterLogicState::NORMAL || isPutOnLine) return;
    // `laps` counts finished laps. With three to run, touches at 0 and 1 end a lap and the one at
    // 2 ends the level, which leaves `laps` at 2.
    if (laps < game->laps - 1) {
        FinishLap(*flag);
    } else {
        FinishLevel(*flag);
    }
    ReportIncident(*this, GameIncidentType::PLAYER_FLAG_HIT);
}

// The line is a checkpoint, too: the last one of the lap before may lie far ahead in the next lap.
void CharacterEntity::FinishLap(const EndFlagEntity& line) {
    ++laps;
    // The game time at the line, not the length of the lap. The last lap adds no entry.
    lapTimes.push_back(game->GetTimeMillis());
    ReachCheckpoint(line);
}

// Steps are coarse for a race: the last one counts by how far before the flag the character was.
void CharacterEntity::FinishLevel(const EndFlagEntity& flag) {
    logicState = CharacterLogicState::WON;
    float ahead = flag.object->Position().x - pos.x;
    // Makes the distance positive for who still has the flag ahead when running left. Running
    // right at x = 9.6 towards a flag at 10 adds 0.4 of a step; who is already past it adds
    // nothing, so time never goes back.
    if (velocity.x <= 0) ahead = -ahead;
    game->time += MathUtils::Clamp(ahead, 0.0f, 1.0f) * game->currentDeltaTime;
    game->End();
}

// --- For the views

Entity* CharacterEntity::FindClosestEntity(const std::type_info& type) const {
    Entity* closest = nullptr;
    float closestDistance = 0;
    for (Entity* entity : game->entities) {
        // Derived kinds don't match, either. This exact test is what makes the static_cast in
        // GetClosestEntity valid.
        if (typeid(*entity) != type) continue;
        Vector3 way = entity->object->Position() - object->Position();
        float distance = way.x * way.x + way.y * way.y + way.z * way.z;
        if (closest && distance >= closestDistance) continue;
        closest = entity;
        closestDistance = distance;
    }
    return closest;
}

}
