/*
 * Works out what a recorded character did by comparing its states before and after a step. Retell
 * turns flags that flip and counters that advance into the incidents that a live run reports,
 * while HitUnit finds the unit behind a fresh invulnerability timer and damages it. Both look at
 * what the character overlaps, so they need it where it stood before the new state is applied.
 * IsTurnedByScript needs the two states alone and works by ruling out other causes of a turn.
 */
#include "src/shared/game/entities/CharacterRecord.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/EntityEvents.h"
#include "src/shared/game/entities/UnitEntity.h"

namespace Brastel {

namespace {

int StepsBetween(const Sequence& from, const Sequence& to) {
    // Counters wrap around. With values from 1 to 3, going from 3 to 1 gives (1 - 3 + 3) % 3 = 1;
    // adding `values` keeps the remainder from being negative. A whole round within one step would
    // look like no change.
    const int values = to.MaxValue - to.MinValue + 1;
    return (to.Value - from.Value + values) % values;
}

// Calls `visit` for what the character overlaps where it stands, until that gives true.
template <class Visit>
void VisitTouched(CharacterEntity& character, Visit&& visit) {
    // Has room for ten colliders, so that is the most a visit gets to see. Without a body there
    // are none.
    std::array<Collider*, 10> touched;
    const int count = character.body ? character.body->FindOverlaps(touched) : 0;
    for (int n = 0; n < count; ++n) {
        if (visit(*touched[size_t(n)]->object)) return;
    }
}

// A run tells of each pad or zone that it enters, also of several at once.
int CountTouched(CharacterEntity& character, std::string_view tag) {
    int count = 0;
    VisitTouched(character, [&](const Object& other) {
        count += other.tag == tag;
        return false;
    });
    // The states already prove that it has entered one, even if the overlap finds none at this
    // place.
    return std::max(count, 1);
}

UnitEntity* FindClosestUnit(const CharacterEntity& character) {
    UnitEntity* closest = nullptr;
    for (Entity* entity : character.game->entities) {
        auto* unit = dynamic_cast<UnitEntity*>(entity);
        if (!unit || unit->IsDead()) continue;
        const auto distance = [&](const UnitEntity& other) {
            return (other.object->Position().XY() - character.pos).LengthSquared();
        };
        if (!closest || distance(*unit) < distance(*closest)) closest = unit;
    }
    return closest;
}

bool IsDown(const CharacterState& state) {
    return state.logicState == CharacterLogicState::DEAD || state.logicState == CharacterLogicState::REVIVE;
}

}

// In the order in which a step tells of them.
void Retell(CharacterEntity& character, const CharacterEntityState& from, const CharacterEntityState& to) {
    using enum GameIncidentType;
    auto tell = [&](GameIncidentType type, int times = 1) {
        // A count of zero or below tells nothing, so the differences below need no check.
        for (; times > 0; --times) ReportIncident(character, type);
    };
    auto count = [&](Sequence CharacterState::* counter) { return StepsBetween(from.*counter, to.*counter); };

    // It meets what lies on its way as hard as it did then.
    if (character.body) character.body->SetVelocity(from.velocity + character.gravity * Game::FIXED_STEP);

    const bool isAlive = !IsDown(to);
    // The counter also advances when ReadyToRevive puts the character down to wait. That leaves it
    // in REVIVE, so `isAlive` tells the two apart.
    const bool isRevived = count(&CharacterState::clearTrailCounter) > 0 && isAlive;
    const bool letsGo = from.hooked && !to.hooked && isAlive;  // death lets go without a word
    if (letsGo) tell(PLAYER_SWING_END);
    if (isRevived) tell(OBJECT_REVIVE);

    int jumps = count(&CharacterState::jumpCounter);
    const int doubleJumps = count(&CharacterState::doubleJumperCounter);
    // A revival drops the hook as well, and a jump in the same step must not be taken for one off
    // the hook.
    const bool isSwingJump = jumps > 0 && letsGo && !isRevived;
    const bool isZoneJump =
        jumps > 0 && doubleJumps == 0 && from.canJumpOutFloatingZone && (from.onGround || !from.onGrabber);
    if (isSwingJump) tell(PLAYER_SWING_JUMP);
    tell(PLAYER_DOUBLE_JUMP, doubleJumps);
    if (isZoneJump) tell(PLAYER_FLOATING_ZONE_JUMP);
    // jumpCounter includes the special jumps, so those already told are taken off: one jump that
    // was a double jump leaves 0, two jumps with one double jump leave 1.
    tell(PLAYER_JUMP, jumps - std::max(doubleJumps, int(isSwingJump || isZoneJump)));

    if (to.dashLocked && !from.dashLocked) tell(PLAYER_DASH);
    if (to.hooked && !from.hooked) tell(PLAYER_SWING_START);
    if (to.usingFan && !from.usingFan) tell(PLAYER_GLIDER_START);
    if (to.usingSlingshot != from.usingSlingshot) {
        tell(to.usingSlingshot ? PLAYER_SLINGSHOT_START : PLAYER_SLINGSHOT_END);
    }

    tell(PLAYER_BUMPER_JUMP, count(&CharacterState::bumperCounter));
    if (to.boosterDirection != Vector2() && from.boosterDirection == Vector2()) {
        tell(PLAYER_BOOST_START, CountTouched(character, "Booster"));
    }
    if (to.inFloatingZone && !from.inFloatingZone) {
        tell(PLAYER_FLOATING_ZONE_ENTER, CountTouched(character, "FloatingZone"));
    }
    if (from.inFloatingZone && !to.inFloatingZone) tell(PLAYER_FLOATING_ZONE_EXIT);
    tell(PLAYER_GRAVITY_PORTAL_HIT, count(&CharacterState::gravityPortalCounter));
    const bool hasWon = to.logicState == CharacterLogicState::WON && from.logicState != to.logicState;
    // The final touch doesn't raise `laps`, so the win is added: laps 2 to 2 with a change to WON
    // gives 0 + 1.
    tell(PLAYER_FLAG_HIT, to.laps - from.laps + hasWon);
    // Going from DEAD to REVIVE is no second death.
    if (!isAlive && !IsDown(from)) tell(OBJECT_DEATH);
}

// Only a hit sets the timer, which otherwise runs down.
void HitUnit(CharacterEntity& character, const CharacterEntityState& from, const CharacterEntityState& to) {
    // From 0.4 to 0.38 the timer only runs down; from 0 to 0.4, or from 0.4 to 0.4 again, it has
    // been set.
    if (to.invulnerableToUnitsTimer == 0 || to.invulnerableToUnitsTimer < from.invulnerableToUnitsTimer)
        return;
    // The overlaps are looked up where the body is, so the character must first stand where the
    // step began.
    character.pos = from.pos;
    character.SynchronizeTransform();
    UnitEntity* hit = nullptr;
    VisitTouched(character, [&](const Object& other) {
        auto* unit = other.GetInParents<UnitEntity>();
        if (unit && !unit->IsDead()) hit = unit;
        return hit != nullptr;
    });
    if (!hit) hit = FindClosestUnit(character);  // one that came to meet it in this very step
    if (!hit) return;
    character.game->scripts->sleepers.BeginTurn();  // it was hit in the step that comes now
    hit->Damage(CharacterEntity::BASE_DAMAGE);
}

bool IsTurnedByScript(const CharacterEntityState& from, const CharacterEntityState& to) {
    if (from.direction == to.direction) return false;
    auto counts = [&](Sequence CharacterState::* counter) {
        return StepsBetween(from.*counter, to.*counter) > 0;
    };
    // A jump off a grabber in the air may turn it without any script.
    const bool jumpsOffWall = from.onGrabber && !from.onGround && counts(&CharacterState::jumpCounter);
    const bool isTurnedByPad = counts(&CharacterState::bumperCounter) ||
                               counts(&CharacterState::switcherCounter) ||
                               counts(&CharacterState::gravityPortalCounter) || to.usingFan ||
                               to.usingSlingshot || to.dashDuration > from.dashDuration;
    // StandAgain restores an earlier direction and advances this counter.
    const bool isPutBack = counts(&CharacterState::clearTrailCounter);
    return !jumpsOffWall && !isTurnedByPad && !isPutBack;
}

}
