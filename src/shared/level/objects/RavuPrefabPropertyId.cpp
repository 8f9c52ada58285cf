/*
 * Tells which kind of value each property id holds, and which properties belong to an object's
 * look. The table KINDS is built once at compile time and indexed by the number of the id. GetKind
 * is the checked way into it, and IsLook goes through GetKind as well, so both throw for an
 * unknown id.
 */
#include "src/shared/level/objects/RavuPrefabPropertyId.h"

#include <algorithm>
#include <array>
#include <string>

#include "engine/base/Error.h"

namespace Brastel {

static constexpr int ID_COUNT = EnumCount<RavuPrefabPropertyId>();

// The enum's numbers must run from 0 without gaps, since they serve as indices.
static constexpr auto KINDS = [] {
    using enum RavuPrefabPropertyId;
    std::array<RavuPropertyKind, ID_COUNT> kinds{};
    // Every id starts as FLOAT and the calls of set overwrite the others. A new id that isn't
    // listed below is therefore a FLOAT without any warning.
    kinds.fill(RavuPropertyKind::FLOAT);
    const auto set = [&](RavuPropertyKind kind, std::initializer_list<RavuPrefabPropertyId> ids) {
        for (RavuPrefabPropertyId id : ids) kinds[static_cast<int>(id)] = kind;
    };
    set(RavuPropertyKind::COLOR, {COLOR, SECONDARY_COLOR, BORDER_COLOR, EDITOR_COLOR, COLOR_2, COLOR_3,
                                  COLOR_4, START_COLOR_MULTIPLIER, END_COLOR_MULTIPLIER});
    set(RavuPropertyKind::INT, {RESOLUTION, FILL_MODE, CORNERS, BLENDING, PHYSICS_TYPE, DIRECTION, PATTERN,
                                ACTIVATION_COUNT, SIMULATION_SPACE, BURST, EMITTER_SHAPE, SIZE_EASING});
    set(RavuPropertyKind::VECTOR, {GRID_OFFSET, PATTERN_TILING, PATTERN_OFFSET, ANCHOR_POS});
    set(RavuPropertyKind::VECTOR_LISTS, {PATHS});
    set(RavuPropertyKind::BOOL, {KILLER,
                                 ROUND_REFLEX_ANGLES,
                                 ROUND_COLLIDER,
                                 REVERSE_DIRECTION,
                                 COLLISION_DETECTOR,
                                 COLLIDE_WITH_PLAYER,
                                 CIRCLE_COLLIDER,
                                 BOUNCE,
                                 RESTORE_VELOCITY,
                                 TRIGGER,
                                 DAMAGE_FROM_JUMP,
                                 DAMAGE_FROM_DASH,
                                 REVERSE_DIR_ON_DAMAGE,
                                 FLOATING,
                                 FLIP_X,
                                 FLIP_Y,
                                 LOOP,
                                 AUTOPLAY,
                                 SIZE_OVER_LIFETIME,
                                 COLOR_OVER_LIFETIME});
    set(RavuPropertyKind::STRING, {SPRITE, TEXT, PARTICLE_TEXTURE});
    set(RavuPropertyKind::INT_LIST, {LINKED_OBJECTS});
    return kinds;
}();

RavuPropertyKind GetKind(RavuPrefabPropertyId id) {
    const int number = static_cast<int>(id);
    // An id may be a number cast to the enum, so both ends are checked before the table is read.
    if (number < 0 || number >= ID_COUNT)
        throw ArgumentError("Unknown property id " + std::to_string(number));
    return KINDS[number];
}

bool IsLook(RavuPrefabPropertyId id) {
    using enum RavuPrefabPropertyId;
    // Colours aren't listed, because the kind already covers them. A new property of the look that
    // isn't a colour must be added here.
    constexpr std::array LOOKS{FILL_MODE, PATTERN,     PATTERN_TILING,   PATTERN_OFFSET,
                               BLENDING,  GRID_OFFSET, BORDER_THICKNESS, PATTERN_ANIMATION_SPEED};
    return GetKind(id) == RavuPropertyKind::COLOR || std::ranges::find(LOOKS, id) != LOOKS.end();
}

}
