/*
 * Answers what value an object has for a property that it doesn't store, and reads such values
 * from text. GetDefaultValue asks a chain of sources, from the most specific to the most general,
 * and the first that knows the property wins. The typed getters go through DefaultOfKind, which
 * checks the kind before it enters that chain. Parse turns text into the same RavuPropertyValue
 * type. Both rely on GetKind to tell which kind of value an id holds.
 */
#include "src/shared/level/objects/RavuPrefab.h"

#include <algorithm>
#include <optional>

#include "engine/base/Error.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

// Limits must match exactly, while the drag speed and the conditions play no part. The choices are
// compared one way only: those of this property must all occur in the other one, which may have
// more. So {A, B} is compatible with {A, B, C}, but not the other way round.
bool RavuPrefabProperty::IsCompatible(const RavuPrefabProperty& other) const {
    return id == other.id && type == other.type && min == other.min && max == other.max &&
           step == other.step && maxLength == other.maxLength && maxLinks == other.maxLinks &&
           std::ranges::all_of(enumValues, [&](const std::string& value) {
               return std::ranges::find(other.enumValues, value) != other.enumValues.end();
           });
}

// The list holds pointers, and the projection reads the id through each of them. The result points
// at a property that this template doesn't own, as the list itself does.
const RavuPrefabProperty* RavuPrefab::FindProperty(RavuPrefabPropertyId id) const {
    const auto found = std::ranges::find(properties, id, &RavuPrefabProperty::id);
    return found == properties.end() ? nullptr : *found;
}

// What terrain takes from the theme of the level.
static std::optional<RavuPropertyValue> DefaultOfTheme(RavuPrefabPropertyId id, const LevelData& level) {
    using Value = RavuPropertyValue;
    // An empty result means that the theme has no say, and GetDefaultValue goes on to its next
    // source. Enums are cast to int32_t because GetKind files FILL_MODE and BLENDING under INT.
    switch (id) {
        using enum RavuPrefabPropertyId;
        case COLOR:
            return Value::Color(level.GetTerrainColor());
        case FILL_MODE:
            return Value::Int(int32_t(level.GetTerrainFillMode()));
        case SECONDARY_COLOR:
            return Value::Color(level.GetTerrainSecondaryColor());
        case PATTERN:
            return Value::Int(level.GetTerrainPatternId());
        case PATTERN_TILING:
            return Value::Vector(level.GetTerrainPatternTiling());
        case PATTERN_OFFSET:
            return Value::Vector(level.GetTerrainPatternOffset());
        case BLENDING:
            return Value::Int(int32_t(level.GetTerrainBlendMode()));
        case BORDER_COLOR:
            return Value::Color(level.GetTerrainBorderColor());
        case BORDER_THICKNESS:
            return Value::Float(level.GetTerrainBorderThickness());
        case CORNER_RADIUS:
            return Value::Float(level.GetTerrainCornerRadius());
        case ROUND_REFLEX_ANGLES:
            return Value::Bool(level.GetTerrainRoundReflexAngles());
        case ROUND_COLLIDER:
            return Value::Bool(level.GetTerrainRoundCollider());
        case FRICTION:
            return Value::Float(level.GetTerrainFriction());
        default:
            return {};
    }
}

// What a drawn shape needs to look like its name.
static std::optional<RavuPropertyValue> DefaultOfMesh(RavuPrefabPropertyId id, RavuPrefabMeshType mesh) {
    using Value = RavuPropertyValue;
    using enum RavuPrefabMeshType;
    // Only what departs from the general default needs a case here. STAR_6 gets thickness 0.5 and
    // 6 corners; STAR gets the thickness alone, so its corners come from a later source, in the
    // end the 5 of GeneralDefault.
    switch (id) {
        case RavuPrefabPropertyId::THICKNESS:
            if (mesh == STAR || mesh == STAR_4 || mesh == STAR_6) return Value::Float(0.5f);
            if (mesh == TRAPEZOID) return Value::Float(0.75f);
            return {};
        case RavuPrefabPropertyId::TOTAL_ANGLE:
            if (mesh == SEMICIRCLE || mesh == SEMICIRCLE_OUTLINE) return Value::Float(180);
            if (mesh == QUARTERCIRCLE || mesh == QUARTERCIRCLE_OUTLINE) return Value::Float(90);
            return {};
        case RavuPrefabPropertyId::CORNERS:
            if (mesh == HEXAGON || mesh == STAR_6) return Value::Int(6);
            if (mesh == HEPTAGON) return Value::Int(7);
            if (mesh == OCTAGON) return Value::Int(8);
            if (mesh == STAR_4) return Value::Int(4);
            return {};
        default:
            return {};
    }
}

// What all others have.
static RavuPropertyValue GeneralDefault(RavuPrefabPropertyId id) {
    using Value = RavuPropertyValue;
    // Lists the ids whose default isn't simply the zero of their kind. The others leave through
    // the break and get their value from the second switch, by kind.
    switch (id) {
        using enum RavuPrefabPropertyId;
        case COLOR:
        case BORDER_COLOR:
        case EDITOR_COLOR:
        case COLOR_2:
        case COLOR_3:
        case COLOR_4:
            return Value::Color(Color::White());
        case RESOLUTION:
            return Value::Int(16);
        case THICKNESS:
            return Value::Float(0.15f);
        case TOTAL_ANGLE:
            return Value::Float(360);
        case CORNERS:
            return Value::Int(5);
        case WIDTH:
        case HEIGHT:
        case FRICTION:
            return Value::Float(1);
        case DIRECTION:
        case ACTIVATION_COUNT:
            return Value::Int(1);
        case PATTERN_TILING:
            return Value::Vector({1, 1});
        case PATTERN_ANIMATION_SPEED:
            return Value::Float(12);
        case HEALTH:
            return Value::Float(10);
        case FONT_SIZE:
            return Value::Float(8);
        case COLLIDE_WITH_PLAYER:
        case BOUNCE:
        case TRIGGER:
        case DAMAGE_FROM_JUMP:
        case DAMAGE_FROM_DASH:
        case REVERSE_DIR_ON_DAMAGE:
            return Value::Bool(true);
        // These must throw here. Past this switch their kinds would give them a zero vector and a
        // null list, which would pass for real defaults.
        case GRID_OFFSET:
        case PATHS:
            throw ArgumentError(std::string(EnumName(id)) + " has no default");
        default:
            break;
    }
    switch (GetKind(id)) {
        using enum RavuPropertyKind;
        case BOOL:
            return Value::Bool(false);
        case INT:
            return Value::Int(0);
        case FLOAT:
            return Value::Float(0);
        case STRING:
            return Value::String("");
        case VECTOR:
            return Value::Vector({});
        // For colours that the first switch doesn't name, such as SECONDARY_COLOR: they start out
        // clear, not white.
        case COLOR:
            return Value::Color(Color::Clear());
        // The list pointer itself is null, not a pointer to an empty list, so check it before use.
        case INT_LIST:
            return Value::IntList(nullptr);
        case VECTOR_LISTS:
            return Value::VectorLists(nullptr);
    }
    // GetKind yields only kinds that have a case above, so this just gives the function an end. A
    // new kind needs its own case.
    return {};
}

// The order of the sources decides: theme, this template, figure, kind of object, then the general
// default, which ends the chain with a value or an ArgumentError. It reads info, so the catalogue
// must have set that first.
RavuPropertyValue RavuPrefab::GetDefaultValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    // The theme comes before the template's own defaults, so for terrain an entry in defaults has
    // no effect on a property that the theme covers.
    if (info->type == RavuPrefabType::TERRAIN) {
        if (auto ofTheme = DefaultOfTheme(propertyId, level)) return *ofTheme;
    }
    const auto own =
        std::ranges::find(defaults, propertyId, &std::pair<RavuPrefabPropertyId, RavuPropertyValue>::first);
    if (own != defaults.end()) return own->second;
    if (auto ofMesh = DefaultOfMesh(propertyId, meshType)) return *ofMesh;
    if (const RavuPropertyValue* ofKind = FindKindDefault(info->type, propertyId)) return *ofKind;
    return GeneralDefault(propertyId);
}

// The default, as a value of the kind that was asked for.
static RavuPropertyValue DefaultOfKind(
    const RavuPrefab& prefab, RavuPrefabPropertyId id, const LevelData& level, RavuPropertyKind kind) {
    // Checked before the lookup, so a wrong getter fails for every template alike. Asking
    // GetDefaultFloatValue for CORNERS throws, since CORNERS holds an INT.
    if (GetKind(id) != kind) throw ArgumentError(std::string(EnumName(id)) + " holds another kind of value");
    return prefab.GetDefaultValue(id, level);
}

bool RavuPrefab::GetDefaultBoolValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::BOOL).BoolValue();
}
int32_t RavuPrefab::GetDefaultIntValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::INT).IntValue();
}
float RavuPrefab::GetDefaultFloatValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::FLOAT).FloatValue();
}
std::string RavuPrefab::GetDefaultStringValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::STRING).StringValue();
}
Vector2 RavuPrefab::GetDefaultVectorValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::VECTOR).VectorValue();
}
Color RavuPrefab::GetDefaultColorValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::COLOR).ColorValue();
}
// Null for LINKED_OBJECTS unless the template or its kind brings a list.
IntListPtr RavuPrefab::GetDefaultIntListValue(RavuPrefabPropertyId propertyId, const LevelData& level) const {
    return DefaultOfKind(*this, propertyId, level, RavuPropertyKind::INT_LIST).IntListValue();
}

RavuPropertyValue Parse(RavuPrefabPropertyId id, std::string_view text) {
    using Value = RavuPropertyValue;
    using enum RavuPrefabPropertyId;
    // These three go by the enum's own Parse and must come before the switch: their kind is INT,
    // so they would otherwise be read as plain numbers. Other INT ids, such as DIRECTION, are read
    // that way.
    if (id == FILL_MODE) return Value::Int(static_cast<int32_t>(Parse<FillMode>(text)));
    if (id == BLENDING) return Value::Int(static_cast<int32_t>(Parse<BlendMode>(text)));
    if (id == PHYSICS_TYPE) return Value::Int(static_cast<int32_t>(Parse<PhysicsType>(text)));

    switch (GetKind(id)) {
        case RavuPropertyKind::BOOL:
            return Value::Bool(Parse<bool>(text));
        case RavuPropertyKind::INT:
            return Value::Int(Parse<int32_t>(text));
        case RavuPropertyKind::FLOAT:
            return Value::Float(Parse<float>(text));
        case RavuPropertyKind::STRING:
            return Value::String(text);
        case RavuPropertyKind::COLOR: {
            Color color = Color::White();
            // The result is ignored on purpose: the colour set beforehand stands in for text that
            // can't be read.
            TryParse(text, color);
            return Value::Color(color);
        }
        case RavuPropertyKind::VECTOR: {
            // GRID_OFFSET has the kind VECTOR but no text form, so it leaves the switch for the
            // throw below, as PATHS does.
            if (id == GRID_OFFSET) break;
            const std::vector<std::string_view> parts = Split(text, '|');
            // "2|3" gives (2, 3). Parts after the second are ignored, while a single number
            // throws.
            if (parts.size() < 2) throw IndexError("A vector lacks its second number");
            return Value::Vector({Parse<float>(parts[0]), Parse<float>(parts[1])});
        }
        case RavuPropertyKind::INT_LIST: {
            auto list = std::make_shared<std::vector<int32_t>>();
            // "4|7" gives a list of 4 and 7. One part that isn't a number makes the whole text
            // fail.
            for (std::string_view part : Split(text, '|')) list->push_back(Parse<int32_t>(part));
            return Value::IntList(std::move(list));
        }
        case RavuPropertyKind::VECTOR_LISTS:
            break;
    }
    throw ArgumentError(std::string(EnumName(id)) + " has no text form");
}

}
