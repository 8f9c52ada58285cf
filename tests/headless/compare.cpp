/*
 * Checks the default values of prefab properties by working them out twice, once with the table in
 * OldDefault and once with the prefab's own GetDefaultValue. main goes through the catalogue under
 * three themes and asks both sides for each property of each prefab. A side that throws
 * ArgumentError has also given an answer, and the two agree if both throw. Differences are printed
 * one per line, with the totals at the end. The outcome has to be read from that text, since main
 * returns 0 either way.
 */
#include <algorithm>
#include <cstdio>
#include "engine/base/Error.h"
#include "engine/content/Content.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/GameColors.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/Texts.h"
namespace Brastel {
// These ids are for prefabs whose defaults can't be told from type and mesh alone. They are
// compared with prefab.id as they stand; an id that the catalogue doesn't have simply never
// matches.
constexpr int32_t SLINGSHOT_ANCHORED_BELOW = 1021410890;
constexpr int32_t SLINGSHOT_ANCHORED_ABOVE = 1308719934;
constexpr int32_t SLINGSHOT_ANCHORED_LEFT = 1611983220;
// These are 3 wide and 5 high; other slingshots are 5 wide and 3 high.
constexpr int32_t NARROW_SLINGSHOTS[] = {SLINGSHOT_ANCHORED_BELOW, SLINGSHOT_ANCHORED_ABOVE};
constexpr int32_t ENEMY = 1787069168;
constexpr int32_t CIRCLE_WITH_CIRCLE_COLLIDER = -284493993;
constexpr int32_t RESTORING_CHECKPOINT = -152083769;
constexpr int32_t MOONS[] = {-1624426220, -1067600395};
constexpr int32_t FACING_LEFT[] = {970946753,   980351413,  -1730457138, -1493226159,
                                   -1316016952, -329653198, -2023480174, -1829023042};

// Takes the array by reference so that its length N is deduced. As a pointer it would lose its
// length, and std::end couldn't be used.
template <size_t N>
bool IsOneOf(int32_t id, const int32_t (&ids)[N]) {
    return std::ranges::find(ids, id) != std::end(ids);
}
// Picks the default by property first, then by type, mesh or id. Terrain takes many of its values
// from the level, so the same prefab can give different answers under different themes. Throws
// ArgumentError for a property that has no default.
static RavuPropertyValue OldDefault(const RavuPrefab& prefab, RavuPrefabPropertyId propertyId, const LevelData& level) {
    const auto& info = prefab.info; const auto meshType = prefab.meshType; const auto id = prefab.id;
    using Value = RavuPropertyValue;
    using Mesh = RavuPrefabMeshType;
    using Type = RavuPrefabType;
    using enum RavuPrefabPropertyId;

    // The info is read without a check, so the prefab must have one.
    const RavuPrefabType type = info->type;
    const bool terrain = type == Type::TERRAIN;
    const bool particles = type == Type::PARTICLE_SYSTEM;
    // Enum values are stored as plain integers, so both sides have to agree on the numbers behind
    // the names.
    const auto number = [](auto value) { return Value::Int(static_cast<int32_t>(value)); };
    // Other types don't throw for particle properties but get 0: RATE is 10 for a particle system
    // and 0 for a sprite.
    const auto ofParticles = [&](float value) { return Value::Float(particles ? value : 0); };

    switch (propertyId) {
        case COLOR:
            if (terrain) return Value::Color(level.GetTerrainColor());
            if (type == Type::FLOATING_ZONE) return Value::Color(PaletteColor("floatingZoneColor"));
            // The range relies on the order of the enumerators: a type inserted between END_FLAG
            // and GRAVITY_PORTAL turns green without a change here. SLINGSHOT is named separately.
            if ((type >= Type::END_FLAG && type <= Type::GRAVITY_PORTAL) || type == Type::SLINGSHOT)
                return Value::Color(GREEN_COLOR);
            return Value::Color(type == Type::KILLER ? KILL_COLOR : Color::White());
        case RESOLUTION:
            return Value::Int(16);
        case FILL_MODE:
            if (terrain) return number(level.GetTerrainFillMode());
            // Goes together with PATTERN below, where ice has pattern 1 and a floating zone
            // pattern 2.
            return number(type == Type::ICE || type == Type::FLOATING_ZONE ? FillMode::PATTERN
                                                                           : FillMode::FLAT);
        case SECONDARY_COLOR:
            return Value::Color(terrain ? level.GetTerrainSecondaryColor() : Color::Clear());
        case THICKNESS:
            if (meshType == Mesh::STAR || meshType == Mesh::STAR_4 || meshType == Mesh::STAR_6) {
                return Value::Float(0.5f);
            }
            // Meshes that are neither star nor trapezoid get 0.15, whether or not they make use of
            // a thickness.
            return Value::Float(meshType == Mesh::TRAPEZOID ? 0.75f : 0.15f);
        case TOTAL_ANGLE:
            if (meshType == Mesh::SEMICIRCLE || meshType == Mesh::SEMICIRCLE_OUTLINE)
                return Value::Float(180);
            if (meshType == Mesh::QUARTERCIRCLE || meshType == Mesh::QUARTERCIRCLE_OUTLINE)
                return Value::Float(90);
            return Value::Float(360);
        case CORNERS:
            switch (meshType) {
                case Mesh::HEXAGON:
                case Mesh::STAR_6:
                    return Value::Int(6);
                case Mesh::HEPTAGON:
                    return Value::Int(7);
                case Mesh::OCTAGON:
                    return Value::Int(8);
                case Mesh::STAR_4:
                    return Value::Int(4);
                // Mesh::STAR ends up here too and gets its five corners this way.
                default:
                    return Value::Int(5);
            }
        case BLENDING:
            return number(terrain ? level.GetTerrainBlendMode() : BlendMode::ALPHA);
        case CORNER_RADIUS:
            if (terrain) return Value::Float(level.GetTerrainCornerRadius());
            // Read from left to right: 0.25 for a sprite, 0.2 for a floating zone, 0 for the rest.
            // Terrain has already returned.
            return Value::Float(type == Type::SPRITE ? 0.25f : type == Type::FLOATING_ZONE ? 0.2f : 0);
        case WIDTH:
            if (type == Type::TEXT) return Value::Float(5);
            if (type == Type::SLINGSHOT) return Value::Float(IsOneOf(id, NARROW_SLINGSHOTS) ? 3 : 5);
            return Value::Float(1);
        case HEIGHT:
            if (type == Type::TEXT) return Value::Float(2);
            if (type == Type::SLINGSHOT) return Value::Float(IsOneOf(id, NARROW_SLINGSHOTS) ? 5 : 3);
            return Value::Float(1);
        case BORDER_COLOR:
            if (type == Type::FLOATING_ZONE) return Value::Color(PaletteColor("floatingZoneBorderColor"));
            return Value::Color(terrain ? level.GetTerrainBorderColor() : Color::White());
        case BORDER_THICKNESS:
            if (terrain) return Value::Float(level.GetTerrainBorderThickness());
            return Value::Float(type == Type::FLOATING_ZONE ? 0.15f : 0);
        case PHYSICS_TYPE:
            if (terrain || type == Type::ICE) return number(PhysicsType::STATIC);
            return number(type == Type::FLOATING_ZONE || type == Type::AREA ? PhysicsType::TRIGGER
                                                                            : PhysicsType::NONE);
        case FRICTION:
            // Ice is the only type with a fixed friction of 0. Terrain asks the level, and the
            // rest get 1.
            return Value::Float(terrain ? level.GetTerrainFriction() : type == Type::ICE ? 0 : 1);
        case DIRECTION:
            return Value::Int(IsOneOf(id, FACING_LEFT) ? -1 : 1);
        case IMPULSE:
            return Value::Float(type == Type::BUMPER ? 32 : 0);
        // This is the property and not Type::KILLER, which only matters for COLOR. It goes by id,
        // so one single prefab has it set.
        case KILLER:
            return Value::Bool(id == ENEMY);
        case ROUND_REFLEX_ANGLES:
            return Value::Bool(terrain && level.GetTerrainRoundReflexAngles());
        case ROUND_COLLIDER:
            return Value::Bool(terrain && level.GetTerrainRoundCollider());
        case RADIUS:
            return Value::Float(type == Type::HOOK_ANCHOR ? 8 : 0);
        case SIZE:
            return Value::Float(type == Type::FAN ? 10 : type == Type::GRAVITY_PORTAL ? 5 : 0);
        case REVERSE_DIRECTION:
            return Value::Bool(type == Type::GRAVITY_PORTAL);
        case PATTERN:
            if (terrain) return Value::Int(level.GetTerrainPatternId());
            return Value::Int(type == Type::ICE ? 1 : type == Type::FLOATING_ZONE ? 2 : 0);
        case PATTERN_TILING:
            if (terrain) return Value::Vector(level.GetTerrainPatternTiling());
            // A tiling of 1 by 1 is the neutral value; only the floating zone differs among the
            // types that don't ask the level.
            return Value::Vector(type == Type::FLOATING_ZONE ? Vector2(0.1f, 0.1f) : Vector2(1, 1));
        case PATTERN_OFFSET:
            return Value::Vector(terrain ? level.GetTerrainPatternOffset() : Vector2());
        case PATTERN_ANIMATION_SPEED:
            return Value::Float(12);
        case CIRCLE_COLLIDER:
            return Value::Bool(id == CIRCLE_WITH_CIRCLE_COLLIDER);
        case ACTIVATION_COUNT:
            return Value::Int(1);
        case RESTORE_VELOCITY:
            return Value::Bool(id == RESTORING_CHECKPOINT);
        case SPRITE:
            if (type == Type::UNIT) return Value::String("skins#generic");
            return Value::String(type == Type::IMAGE ? "shapes_decoration#square" : "");
        case HEALTH:
            return Value::Float(10);
        case LINKED_OBJECTS:
            // A button begins with an empty list, the others with no list at all. main tells these
            // two apart, so null must not be replaced by an empty list.
            return Value::IntList(type == Type::BUTTON ? std::make_shared<std::vector<int32_t>>() : nullptr);
        case TEXT:
            return Value::String(type == Type::TEXT ? "Text" : "");
        case FONT_SIZE:
            return Value::Float(8);
        case EDITOR_COLOR:
            return Value::Color(type == Type::AREA ? PaletteColor("defaultAreaColor") : Color::White());
        // The four colours are chosen one by one, and types without a colour of their own fall
        // through to white. A slingshot, for example, has green, purple, green and the zone colour
        // from the palette, in that order.
        case COLOR_2:
            if (type == Type::END_FLAG || type == Type::BUMPER || type == Type::FAN ||
                type == Type::GRAVITY_PORTAL) {
                return Value::Color(DARK_PURPLE_COLOR);
            }
            if (type == Type::BOOSTER || type == Type::HOOK_ANCHOR || type == Type::SLINGSHOT)
                return Value::Color(PURPLE_COLOR);
            return Value::Color(Color::White());
        case COLOR_3:
            if (type == Type::HOOK_ANCHOR || type == Type::SLINGSHOT) return Value::Color(GREEN_COLOR);
            return Value::Color(type == Type::GRAVITY_PORTAL ? PURPLE_COLOR : Color::White());
        case COLOR_4:
            if (type == Type::SLINGSHOT) return Value::Color(PaletteColor("slingshotZoneColor"));
            return Value::Color(type == Type::END_FLAG ? YELLOW_COLOR : Color::White());
        case PARTICLE_TEXTURE:
            return Value::String(particles ? "circle" : "");
        case DURATION:
            return ofParticles(5);
        case LIFETIME_MIN:
            return ofParticles(2);
        case LIFETIME_MAX:
            return ofParticles(3);
        case RATE:
            return ofParticles(10);
        // These five share a value only because their defaults happen to be equal; one that
        // changes needs a case of its own.
        case EMITTER_WIDTH:
        case EMITTER_HEIGHT:
        case START_SIZE_MULTIPLIER:
        case END_SIZE_MULTIPLIER:
        case SPEED_MIN:
            return ofParticles(1);
        case EMITTER_TOTAL_ANGLE:
            return ofParticles(360);
        case SIZE_MIN:
            return ofParticles(0.5f);
        case SIZE_MAXIMUM:
            return ofParticles(1.5f);
        case SPEED_MAX:
            return ofParticles(2);
        case LOOP:
        case AUTOPLAY:
            return Value::Bool(particles);
        case START_COLOR_MULTIPLIER:
        case END_COLOR_MULTIPLIER:
            // White leaves a colour as it is when multiplied. Types without particles get the
            // clear colour instead.
            return Value::Color(particles ? Color::White() : Color::Clear());
        case ANCHOR_POS:
            if (type != Type::SLINGSHOT) return Value::Vector({});
            if (id == SLINGSHOT_ANCHORED_BELOW) return Value::Vector({0, -0.5f});
            if (id == SLINGSHOT_ANCHORED_ABOVE) return Value::Vector({0, 0.5f});
            // A slingshot with none of the three ids counts as anchored on the right, at (0.5, 0).
            // Types other than slingshots have already returned a zero vector.
            return Value::Vector({id == SLINGSHOT_ANCHORED_LEFT ? -0.5f : 0.5f, 0});
        case INNER_RADIUS:
            return Value::Float(IsOneOf(id, MOONS) ? 0.4f : 0);
        case OFFSET:
            return Value::Float(IsOneOf(id, MOONS) ? 0.25f : 0);
        // From here on the type plays no part: each group has one answer for all prefabs.
        case COLLIDE_WITH_PLAYER:
        case BOUNCE:
        case TRIGGER:
        case DAMAGE_FROM_JUMP:
        case DAMAGE_FROM_DASH:
        case REVERSE_DIR_ON_DAMAGE:
            return Value::Bool(true);
        case COLLISION_DETECTOR:
        case FLOATING:
        case FLIP_X:
        case FLIP_Y:
        case SIZE_OVER_LIFETIME:
        case COLOR_OVER_LIFETIME:
            return Value::Bool(false);
        case SIMULATION_SPACE:
        case BURST:
        case EMITTER_SHAPE:
        case SIZE_EASING:
            return Value::Int(0);
        case DELAY:
        case SPEED_LIMIT:
        case SPEED_DAMPEN:
        case ROTATION_MIN:
        case ROTATION_MAX:
        case ROTATION_SPEED:
        case GRAVITY_MULTIPLIER:
            return Value::Float(0);
        // Listed although they have no default, so that the switch names them on purpose. They
        // leave it and reach the throw, as does a value that no case covers.
        case GRID_OFFSET:
        case PATHS:
            break;
    }
    throw ArgumentError("No template has a default for property " +
                        std::to_string(static_cast<int>(propertyId)));
}


}
int main() {
    using namespace Brastel;
    Runtime runtime;
    int count = 0, wrong = 0;
    for (const char* theme : {"mountains", "halloween", "custom"}) {
        // Friction 0.5 and pattern 3 appear nowhere among the fixed answers for these two
        // properties, which are 0 and 1 for friction and 0, 1 and 2 for patterns. Where the level
        // hands them on, a mix-up with a fixed value shows.
        LevelData level; level.theme = theme; level.customTerrainFriction = 0.5f; level.customTerrainPatternId = 3;
        for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
            for (const auto& [name, property] : ENUM_ENTRIES<RavuPrefabPropertyId>) {
                // Counts one comparison per theme, prefab and property: 10 prefabs with 50
                // properties would make 3 * 10 * 50 = 1500.
                ++count;
                // Made anew in each round, so a side that throws keeps an untouched value and
                // nothing is left over from the property before.
                RavuPropertyValue a, b; bool ta = false, tb = false;
                // Only ArgumentError counts as an answer; an exception of another kind ends the
                // run.
                try { a = OldDefault(*prefab, property, level); } catch (const ArgumentError&) { ta = true; }
                try { b = prefab->GetDefaultValue(property, level); } catch (const ArgumentError&) { tb = true; }
                // All kinds of value are compared, because the property alone doesn't tell which
                // one is in use. Numbers have to match exactly, with no tolerance. For lists only
                // null against not null is compared, not what they contain.
                bool same = ta == tb && a.BoolValue() == b.BoolValue() && a.IntValue() == b.IntValue() && a.FloatValue() == b.FloatValue() &&
                    a.StringValue() == b.StringValue() && a.VectorValue() == b.VectorValue() && a.ColorValue() == b.ColorValue() && !a.IntListValue() == !b.IntListValue();
                // Only the float and integer values are printed, so a line with equal numbers
                // means that the difference lies in a text, vector, colour, flag or list, or in
                // one side having thrown.
                if (!same) { ++wrong; std::printf("%s %s %f %f %d %d\n", prefab->name.c_str(), std::string(name).c_str(), a.FloatValue(), b.FloatValue(), a.IntValue(), b.IntValue()); }
            }
        }
    }
    std::printf("%d compared, %d differ\n", count, wrong);
}
