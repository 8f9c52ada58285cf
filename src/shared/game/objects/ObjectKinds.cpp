// The rows of all kinds of objects, and what some of them need besides fields.
#include "src/shared/game/objects/ObjectKinds.h"

#include <algorithm>
#include <array>

#include "engine/renderers/LineRenderer.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/renderers/TextShape.h"
#include "src/shared/core/Colors.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Displays.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Slingshot.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/game/objects/ObjectSetup.h"
#include "src/shared/graphics/GameMaterials.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/graphics/Halo.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// --- The parts of a row

RavuPropertyValue MakeValue(bool value) { return RavuPropertyValue::Bool(value); }
// The overload, and with it the type under which a default is stored, follows from the C++ type of
// the literal in the row: PATTERN with 1 becomes an Int, FRICTION with 0.0f a Float. Writing plain
// 0 for a float property would store an Int. A double such as 0.25 doesn't compile, since it
// converts equally well to bool, int32_t and float.
RavuPropertyValue MakeValue(int32_t value) { return RavuPropertyValue::Int(value); }
RavuPropertyValue MakeValue(float value) { return RavuPropertyValue::Float(value); }
// Text literals need this overload. Without it the pointer would convert to bool, and a default
// such as "circle" would be stored as true.
RavuPropertyValue MakeValue(const char* value) { return RavuPropertyValue::String(value); }
RavuPropertyValue MakeValue(Vector2 value) { return RavuPropertyValue::Vector(value); }
RavuPropertyValue MakeValue(Color value) { return RavuPropertyValue::Color(value); }
// Enums go in as their number; ObjectSetup::Enum takes the way back by reading an Int and casting
// it.
RavuPropertyValue MakeValue(FillMode value) { return RavuPropertyValue::Int(int32_t(value)); }
RavuPropertyValue MakeValue(PhysicsType value) { return RavuPropertyValue::Int(int32_t(value)); }
RavuPropertyValue MakeValue(IntListPtr value) { return RavuPropertyValue::IntList(std::move(value)); }

template <class T>
ObjectProperty Property(RavuPrefabPropertyId id, const T& standard) {
    // Leaves write null, so the loop in InitializeRavuObjectProperties passes over it. The value
    // serves as the kind's default, which FindKindDefault hands out; applying the property is up
    // to the kind's setUp or the steps it calls.
    return {id, MakeValue(standard)};
}

// One that goes into a field of the entity.
template <RavuPrefabPropertyId ID, auto FIELD, class T>
ObjectProperty Field(const T& standard) {
    // ObjectProperty::write is a plain function pointer, and only a lambda without captures
    // converts to one. That is why the property and the field come in as template arguments: each
    // pair gets a function of its own.
    return {ID, MakeValue(standard), [](Entity& entity, const ObjectSetup& setup) {
                auto write = [&]<class Kind, class Value>(Value Kind::* field) {
                    // The member pointer yields both types: the class to cast the entity to, and
                    // the type that picks the getter in ObjectSetup::Get. The cast checks nothing
                    // at run time; it holds because InitializeRavuObjectProperties compares the
                    // typeid first. The field has to be a bool, int32_t, float, Color or
                    // IntListPtr, the types that Get knows.
                    static_cast<Kind&>(entity).*field = setup.Get<Value>(ID);
                };
                write(FIELD);
            }};
}

// Makes a plain function out of a member function, as TouchReaction::react can't hold a pointer to
// a member. Reactions that are free functions already, such as TouchGrabber, stand in the rows
// without it.
template <void (CharacterEntity::*METHOD)(const Object&)>
void Method(CharacterEntity& character, const Object& touched) {
    (character.*METHOD)(touched);
}

// --- What is more than fields of an entity

void SetUpGroup(const ObjectSetup& setup, RavuObjectUpdate update) {
    // Other updates leave the group's body, layer and tag as they are. The body made here is what
    // parts without one of their own find in ObjectSetup::Falls, so it decides whether they fall.
    if (HasAny(update, RavuObjectUpdate::PHYSICS)) setup.SetUpBody();
}

void SetUpCharacter(const ObjectSetup& setup, RavuObjectUpdate) {
    // Unlike the typeid test of the general path, this also accepts classes derived from
    // CharacterEntity. It gives null for an object without an entity, which is then left alone.
    auto* character = dynamic_cast<CharacterEntity*>(setup.object.entity.Get());
    if (!character) return;
    character->direction = setup.Int(DIRECTION);
    // Scripts test what an object touches by its colliders.
    if (setup.object.colliders.empty()) setup.object.colliders.push_back(character->mainCollider);
}

void SetUpUnit(const ObjectSetup& setup, RavuObjectUpdate) {
    // Placing the picture needs no entity, so it comes before the test and also happens where the
    // template has no unit.
    setup.PlaceVisual();
    auto* entity = dynamic_cast<UnitEntity*>(setup.object.entity.Get());
    if (!entity) return;
    UnitEntity& unit = *entity;
    // One text names both the atlas and the sprite, as in the row's default "skins#generic". The
    // pair that Split returns is written straight into the two fields.
    std::tie(unit.atlasName, unit.spriteName) = GameSprite::Split(setup.Text(SPRITE));
    // Colour, direction and health are each written twice, as the present and as the initial
    // value. Every run therefore resets the present one too: with HEALTH at 3, a unit that is down
    // to 1 has 3 again afterwards.
    unit.color = unit.initialColor = setup.Color(COLOR);
    unit.blendMode = setup.Enum<BlendMode>(BLENDING);
    // Units don't go through SetUpBody. TRIGGER, not PHYSICS_TYPE, picks the type here, and both
    // choices are kinematic.
    unit.physicsType =
        setup.Bool(TRIGGER) ? UnitPhysicsType::KINEMATIC_TRIGGER : UnitPhysicsType::KINEMATIC_SOLID;
    unit.direction = unit.initialDirection = setup.Int(DIRECTION);
    unit.health = unit.initialHealth = setup.Float(HEALTH);
    unit.killer = setup.Bool(KILLER);
    unit.damageFromJump = setup.Bool(DAMAGE_FROM_JUMP);
    unit.damageFromDash = setup.Bool(DAMAGE_FROM_DASH);
    unit.reverseDirectionOnDamage = setup.Bool(REVERSE_DIR_ON_DAMAGE);
    unit.floating = setup.Bool(FLOATING);
}

void SetUpKiller(const ObjectSetup& setup, RavuObjectUpdate) {
    setup.PlaceVisual();
    Color color = setup.Color(COLOR);
    for (const Ref<Renderer>& renderer : setup.object.renderers) {
        auto* sprite = dynamic_cast<SpriteRenderer*>(renderer.Get());
        // Renderers other than sprites keep their looks. Halos are passed over because
        // Halo::SetColors below sees to them.
        if (!sprite || sprite->Get<Halo>()) continue;
        // With this tag a template marks the parts that keep their own colour.
        if (sprite->GetObject().tag != "ExcludeRendererFromColor") sprite->SetColor(color);
    }
    Halo::SetColors(setup.root, color);
}

void SetUpImage(const ObjectSetup& setup, RavuObjectUpdate) {
    setup.PlaceVisual();
    auto* image = setup.root.GetInTree<GameSprite>(true);
    // A template without a GameSprite, or with one that has no renderer, gets its picture placed
    // and nothing more.
    if (!image || !image->spriteRenderer) return;
    auto [atlas, sprite] = GameSprite::Split(setup.Text(SPRITE));
    image->Initialize(atlas, sprite);
    image->spriteRenderer->SetColor(setup.Color(COLOR));
    // Blending belongs to the material, so another mode means another material and not a setting
    // of the renderer.
    image->spriteRenderer->SetMaterial(GetMaterial(setup.Enum<BlendMode>(BLENDING)));
    image->spriteRenderer->SetFlip(setup.Bool(FLIP_X), setup.Bool(FLIP_Y));
}

void SetUpText(const ObjectSetup& setup, RavuObjectUpdate) {
    setup.PlaceVisual();
    auto* text = setup.root.GetInTree<TextShape>(true);
    if (!text) return;
    text->SetText(setup.Text(TEXT));
    text->SetColor(setup.Color(COLOR));
    text->SetBoxSize({setup.Float(WIDTH), setup.Float(HEIGHT)});
    // FONT_SIZE is stored in points and has to be converted, while the sides of the box are handed
    // over as they are, 5 by 2 by default.
    text->SetFontSize(setup.Float(FONT_SIZE) * UNITS_PER_POINT);
}

void SetUpSlingshot(const ObjectSetup& setup, RavuObjectUpdate) {
    auto* slingshot = setup.root.GetInTree<Slingshot>(true);
    // From here on each part is optional: a template may lack some of them, and the others are
    // still set up.
    if (!slingshot) return;
    float width = setup.Float(WIDTH), height = setup.Float(HEIGHT);
    // The anchor keeps its size inside the scaled part.
    auto inverse = [](float side) { return side == 0 ? 0 : 1 / side; };
    // The sides are used as the scale itself, so the default of 5 by 3 stretches a part of side 1
    // to 5 by 3.
    if (slingshot->scaleTransform) slingshot->scaleTransform->SetLocalScale(Vector3(width, height, 1));
    if (slingshot->anchorTransform) {
        // This position is scaled along with the part around it: the default x of 0.5 ends up 0.5
        // * 5 = 2.5 units from the origin, which is the right edge of a zone 5 wide.
        slingshot->anchorTransform->SetLocalPosition(setup.Vector(ANCHOR_POS));
        // Undoes the scale set above: at 5 by 3 the anchor gets 0.2 by 1/3, and 5 * 0.2 = 1. A
        // side of zero gives a scale of zero instead of a division by zero.
        slingshot->anchorTransform->SetLocalScale(Vector3(inverse(width), inverse(height), 1));
    }
    if (slingshot->centerSpriteRenderer) slingshot->centerSpriteRenderer->SetColor(setup.Color(COLOR));
    if (slingshot->center2SpriteRenderer) slingshot->center2SpriteRenderer->SetColor(setup.Color(COLOR_2));
    if (slingshot->rangeLineRenderer) {
        Color color = setup.Color(COLOR_3);
        slingshot->rangeLineRenderer->SetColors(color, color);
        // Beside the scaled part, so that it is equally thick on all sides.
        const Vector2 half(width / 2, height / 2);
        // The corners go round counterclockwise from the lower left. For 5 by 3 they are (-2.5,
        // -1.5), (2.5, -1.5), (2.5, 1.5) and (-2.5, 1.5), centred on the origin like the zone.
        slingshot->rangeLineRenderer->SetPoints(
            std::array{Vector2(-half.x, -half.y), Vector2(half.x, -half.y), half, Vector2(-half.x, half.y)});
    }
    if (slingshot->zoneSpriteRenderer) slingshot->zoneSpriteRenderer->SetColor(setup.Color(COLOR_4));
}

void SetUpArea(const ObjectSetup& setup, RavuObjectUpdate) {
    // Has to come before the colliders: SetUpColliders asks Falls, which reads the body that is
    // made or removed here.
    setup.SetUpBody();
    // The radius matters to circles alone, hence 0. Without a usable outline the area gets no
    // collider, and nothing can touch it.
    setup.SetUpColliders(ColliderType::POLYGON, 0, setup.Outlines());
}

}

// --- The rows, in the order of RavuPrefabType

std::vector<ObjectKind> ObjectKinds::MakeRows() {
    using Type = RavuPrefabType;
    using Self = CharacterEntity;
    using enum TouchReaction::Phases;
    // The colours are copied into the rows, and Get builds those only once. A palette that changes
    // later doesn't change the defaults.
    const Colors& palette = GetColors();
    const Color white = Color::White();
    // What a row leaves out keeps the initial value in ObjectKind: no entity, no properties, no
    // touches, no setUp. SPAWN and POINT are such rows, and merely get their visual placed.
    // Designated initializers have to follow the order of the members. Phases combine as bits, so
    // ENTER | STAY is 1 + 2 = 3. One touch may match several reactions: entering a Switcher
    // matches both of its entries, as ENTER is in each.
    return {
        {.type = Type::GROUP, .setUp = SetUpGroup},
        {.type = Type::SPAWN},
        {.type = Type::SPRITE, .properties = {Property(CORNER_RADIUS, 0.25f)}, .setUp = SetUpSprite},
        // Its looks are those of the level's theme.
        {.type = Type::TERRAIN,
         .properties = {Property(PHYSICS_TYPE, PhysicsType::STATIC)},
         .setUp = SetUpShape},
        {.type = Type::ICE,
         .properties =
             {Property(FILL_MODE, FillMode::PATTERN), Property(PATTERN, 1), Property(FRICTION, 0.0f),
              Property(PHYSICS_TYPE, PhysicsType::STATIC)},
         .setUp = SetUpShape},
        {.type = Type::FLOATING_ZONE,
         .properties =
             {Property(COLOR, palette.floatingZoneColor), Property(FILL_MODE, FillMode::PATTERN),
              Property(PATTERN, 2), Property(PATTERN_TILING, Vector2(0.1f, 0.1f)),
              Property(BORDER_COLOR, palette.floatingZoneBorderColor), Property(BORDER_THICKNESS, 0.15f),
              Property(CORNER_RADIUS, 0.2f), Property(PHYSICS_TYPE, PhysicsType::TRIGGER)},
         .touches =
             {{"FloatingZone", EXIT, Method<&Self::CollideWithFloatingZoneExit>},
              {"FloatingZone", ENTER | STAY, Method<&Self::CollideWithFloatingZone>}},
         .setUp = SetUpShape},
        {.type = Type::CHARACTER, .entity = &typeid(CharacterEntity), .setUp = SetUpCharacter},
        {.type = Type::END_FLAG,
         .entity = &typeid(EndFlagEntity),
         .properties =
             {Field<COLOR, &EndFlagEntity::flagColor>(GREEN_COLOR),
              Field<COLOR_2, &EndFlagEntity::borderColor>(DARK_PURPLE_COLOR),
              Field<COLOR_3, &EndFlagEntity::tertiaryColor>(white),
              Field<COLOR_4, &EndFlagEntity::lapFlagColor>(YELLOW_COLOR)},
         .touches = {{"Finish", ENTER, Method<&Self::CollideWithEndFlag>}}},
        {.type = Type::GRABBER,
         .entity = &typeid(GrabberEntity),
         .properties = {Field<COLOR, &GrabberEntity::color>(GREEN_COLOR)},
         .touches = {{"Grabber", ENTER | STAY, TouchGrabber}}},
        {.type = Type::BUMPER,
         .entity = &typeid(BumperEntity),
         .properties =
             {Field<IMPULSE, &BumperEntity::impulse>(32.0f),
              Field<COLOR, &BumperEntity::padColor>(GREEN_COLOR),
              Field<COLOR_2, &BumperEntity::footColor>(DARK_PURPLE_COLOR),
              Field<COLOR_3, &BumperEntity::tertiaryColor>(white)},
         .touches = {{"Bumper", ENTER, Method<&Self::CollideWithBumper>}}},
        {.type = Type::SWITCHER,
         .entity = &typeid(SwitcherEntity),
         .properties =
             {Field<DIRECTION, &SwitcherEntity::direction>(1),
              Field<COLOR, &SwitcherEntity::color>(GREEN_COLOR)},
         .touches =
             {{"Switcher", ENTER, Method<&Self::CollideWithSwitcher>},
              {"Switcher", ENTER | STAY, Method<&Self::CollideWithSwitcherEnterOrStay>}}},
        {.type = Type::BOOSTER,
         .entity = &typeid(BoosterEntity),
         .properties =
             {Field<DIRECTION, &BoosterEntity::direction>(1),
              Field<COLOR, &BoosterEntity::arrowsColor>(GREEN_COLOR),
              Field<COLOR_2, &BoosterEntity::backgroundColor>(PURPLE_COLOR)},
         .touches = {{"Booster", ENTER | STAY | EXIT, Method<&Self::CollideWithBooster>}}},
        {.type = Type::HOOK_ANCHOR,  // found from afar
         .entity = &typeid(HookAnchorEntity),
         .properties =
             {Field<RADIUS, &HookAnchorEntity::radius>(8.0f),
              Field<COLOR, &HookAnchorEntity::centerColor>(GREEN_COLOR),
              Field<COLOR_2, &HookAnchorEntity::center2Color>(PURPLE_COLOR),
              Field<COLOR_3, &HookAnchorEntity::rangeColor>(GREEN_COLOR)}},
        {.type = Type::DOUBLE_JUMPER,
         .entity = &typeid(DoubleJumperEntity),
         .properties = {Field<COLOR, &DoubleJumperEntity::color>(GREEN_COLOR)},
         .touches = {{"DoubleJumper", ENTER | STAY, TouchDoubleJumper}}},
        {.type = Type::DASHER,
         .entity = &typeid(DasherEntity),
         .properties = {Field<COLOR, &DasherEntity::color>(GREEN_COLOR)},
         .touches = {{"Dasher", ENTER | STAY, Method<&Self::CollideWithDasher>}}},
        {.type = Type::FAN,
         .entity = &typeid(FanEntity),
         .properties =
             {Field<SIZE, &FanEntity::size>(10.0f), Field<COLOR, &FanEntity::lightColor>(GREEN_COLOR),
              Field<COLOR_2, &FanEntity::footColor>(DARK_PURPLE_COLOR),
              Field<COLOR_3, &FanEntity::tertiaryColor>(white)},
         .touches = {{"FanZone", ENTER | STAY, Method<&Self::CollideWithFan>}}},
        {.type = Type::GRAVITY_PORTAL,
         .entity = &typeid(GravityPortalEntity),
         .properties =
             {Field<SIZE, &GravityPortalEntity::size>(5.0f),
              Field<REVERSE_DIRECTION, &GravityPortalEntity::reverseDirection>(true),
              Field<COLOR, &GravityPortalEntity::lightColor>(GREEN_COLOR),
              Field<COLOR_2, &GravityPortalEntity::footColor>(DARK_PURPLE_COLOR),
              Field<COLOR_3, &GravityPortalEntity::tertiaryColor>(PURPLE_COLOR)},
         .touches = {{"GravityPortal", ENTER, Method<&Self::CollideWithGravityPortal>}}},
        {.type = Type::BUTTON,
         .entity = &typeid(ButtonEntity),
         // The list is the object's own: the editor adds to it.
         .properties =
             {Field<BOUNCE, &ButtonEntity::bounce>(true),
              Field<LINKED_OBJECTS, &ButtonEntity::linkedObjectIds>(
                  std::make_shared<std::vector<int32_t>>())},
         .touches = {{"Button", ENTER, Method<&Self::CollideWithButton>}}},
        {.type = Type::DOOR,
         .entity = &typeid(DoorEntity),
         .properties = {Field<ACTIVATION_COUNT, &DoorEntity::totalActivationCount>(1)}},
        {.type = Type::KILLER,
         .properties = {Property(COLOR, KILL_COLOR)},
         .touches = {{"Killer", ENTER, [](CharacterEntity& character, const Object&) { character.Die(); }}},
         .setUp = SetUpKiller},
        {.type = Type::CHECKPOINT,
         .entity = &typeid(CheckpointEntity),
         .properties = {Field<RESTORE_VELOCITY, &CheckpointEntity::restoreVelocity>(false)},
         .touches = {{"Checkpoint", ENTER, Method<&Self::CollideWithCheckpoint>}}},
        {.type = Type::REVIVE_PAD,
         .entity = &typeid(RevivePadEntity),
         .touches = {{"RevivePad", ENTER, TouchRevivePad}}},
        {.type = Type::UNIT,
         .entity = &typeid(UnitEntity),
         .properties = {Property(SPRITE, "skins#generic")},
         .touches = {{"Unit", ENTER, Method<&Self::CollideWithUnit>}},
         .setUp = SetUpUnit},
        {.type = Type::IMAGE,
         .properties = {Property(SPRITE, "shapes_decoration#square")},
         .setUp = SetUpImage},
        {.type = Type::TEXT,
         .properties = {Property(TEXT, "Text"), Property(WIDTH, 5.0f), Property(HEIGHT, 2.0f)},
         .setUp = SetUpText},
        {.type = Type::AREA,
         .properties =
             {Property(PHYSICS_TYPE, PhysicsType::TRIGGER), Property(EDITOR_COLOR, palette.defaultAreaColor)},
         .setUp = SetUpArea},
        {.type = Type::POINT},
        {.type = Type::SPRITE_SHAPE, .setUp = SetUpShape},
        {.type = Type::PARTICLE_SYSTEM,
         .properties =
             {Property(PARTICLE_TEXTURE, "circle"), Property(DURATION, 5.0f), Property(LIFETIME_MIN, 2.0f),
              Property(LIFETIME_MAX, 3.0f), Property(RATE, 10.0f), Property(EMITTER_WIDTH, 1.0f),
              Property(EMITTER_HEIGHT, 1.0f), Property(EMITTER_TOTAL_ANGLE, 360.0f), Property(SIZE_MIN, 0.5f),
              Property(SIZE_MAXIMUM, 1.5f), Property(START_SIZE_MULTIPLIER, 1.0f),
              Property(END_SIZE_MULTIPLIER, 1.0f), Property(SPEED_MIN, 1.0f), Property(SPEED_MAX, 2.0f),
              Property(LOOP, true), Property(AUTOPLAY, true), Property(START_COLOR_MULTIPLIER, white),
              Property(END_COLOR_MULTIPLIER, white)},
         .setUp = [](const ObjectSetup& setup, RavuObjectUpdate) { SetUpParticleSystem(setup); }},
        {.type = Type::SLINGSHOT,
         .properties =
             {Property(WIDTH, 5.0f), Property(HEIGHT, 3.0f), Property(ANCHOR_POS, Vector2(0.5f, 0)),
              Property(COLOR, GREEN_COLOR), Property(COLOR_2, PURPLE_COLOR), Property(COLOR_3, GREEN_COLOR),
              Property(COLOR_4, palette.slingshotZoneColor)},
         .touches = {{"Slingshot", ENTER | STAY, Method<&Self::CollideWithSlingshot>}},
         .setUp = SetUpSlingshot},
    };
}

const ObjectKind& ObjectKinds::Get(RavuPrefabType type) {
    // Built on the first call and kept until the program ends, so references and pointers into the
    // rows stay valid. If the check below throws, the variable counts as not initialized, and the
    // next call tries again.
    static const std::vector<ObjectKind> ROWS = [] {
        std::vector<ObjectKind> rows = MakeRows();
        for (const auto& [name, kind] : ENUM_ENTRIES<RavuPrefabType>) {
            // Get uses the type as an index, so each row must stand at the number of its type.
            // Were the row of TERRAIN left out, that of ICE would move into its place, and the
            // check for TERRAIN would find ICE there and throw. The size is tested first, so that
            // a missing last row isn't read.
            if (size_t(kind) >= rows.size() || rows[size_t(kind)].type != kind) {
                throw MissingValueError("objects of the kind " + std::string(name) + " have no row");
            }
        }
        return rows;
    }();
    // A number beyond the rows, as a cast could produce, throws std::out_of_range here.
    return ROWS.at(size_t(type));
}

std::span<const TouchReaction> ObjectKinds::Touches() {
    // Gathers the reactions of all rows into one list, once. Filling it calls Get, so the rows are
    // built first if need be; MakeRows must not call Touches in turn.
    static const std::vector<TouchReaction> TOUCHES = [] {
        using Self = CharacterEntity;
        using enum TouchReaction::Phases;
        // These areas are of levels of tiles only.
        std::vector<TouchReaction> touches{
            {"Trigger", ENTER, Method<&Self::CollideWithTriggerEnter>},
            {"Trigger", STAY, Method<&Self::CollideWithTriggerStay>},
            {"Trigger", EXIT, Method<&Self::CollideWithTriggerExit>}};
        for (const auto& [name, kind] : ENUM_ENTRIES<RavuPrefabType>) {
            // Reactions keep the order they have in their row, so those of one tag stay
            // neighbours. The copied tags are views of string literals, which outlive the list.
            touches.insert(touches.end(), Get(kind).touches.begin(), Get(kind).touches.end());
        }
        return touches;
    }();
    // The span only points into the static list, which is never changed after it is built.
    return TOUCHES;
}

// Null means that the row says nothing about this property, not that its value is zero or empty.
// Otherwise the result points into the static rows: callers may keep it but don't own it.
const RavuPropertyValue* FindKindDefault(RavuPrefabType type, RavuPrefabPropertyId id) {
    const std::vector<ObjectProperty>& properties = ObjectKinds::Get(type).properties;
    // The first match counts, so a property listed twice in a row would have its second default
    // ignored.
    auto found = std::ranges::find(properties, id, &ObjectProperty::id);
    return found == properties.end() ? nullptr : &found->standard;
}

void Game::InitializeRavuObjectProperties(RavuObjectRef& object, RavuObjectUpdate update) {
    // ObjectSetup turns both pointers into references in its constructor, so this test has to come
    // before it.
    if (!object.transform || !levelData) return;
    ObjectSetup setup(*this, object);
    const ObjectKind& kind = ObjectKinds::Get(object.prefab->info->type);
    // A setUp replaces everything below. It has to call PlaceVisual itself where the visual should
    // move, and a Field in such a row would never be written; that is why those rows use Property.
    if (kind.setUp) return kind.setUp(setup, update);
    // The kind of the entity goes with that of the template; nothing where a template has another one.
    Entity* entity = object.entity.Get();
    // The exact type is compared, so an entity of a derived class gets no writes either. This
    // match is what makes the static_cast in Field valid.
    if (entity && kind.entity && typeid(*entity) == *kind.entity) {
        for (const ObjectProperty& property : kind.properties) {
            // Entries made by Property have no write.
            if (property.write) property.write(*entity, setup);
        }
    }
    // Happens whether or not the entity matched.
    setup.PlaceVisual();
}

}
