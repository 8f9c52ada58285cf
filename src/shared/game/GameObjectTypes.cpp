// Which properties the kinds of objects have, and where they go.
#include "engine/draw/LineRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TextShape.h"
#include "src/shared/game/ObjectSetup.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Displays.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Slingshot.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/looks/GameMaterials.h"
#include "src/shared/looks/GameSprite.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// The kind of the entity goes with that of the template; nothing where a template has another one.
template <class T, class Apply>
void Configure(const RavuObjectRef& object, Apply&& apply) {
    // The cast gives null both for an object without an entity and for one of another class; its
    // fields then stay as the template has them.
    if (auto* entity = dynamic_cast<T*>(object.entity.Get())) apply(*entity);
}

void SetUpUnit(const ObjectSetup& setup, UnitEntity& unit) {
    std::tie(unit.atlasName, unit.spriteName) = GameSprite::Split(setup.Text(SPRITE));
    // Color, direction and health are written twice: the initial fields keep the starting values
    // when play changes the current ones.
    unit.color = unit.initialColor = setup.Color(COLOR);
    unit.blendMode = setup.Enum<BlendMode>(BLENDING);
    // Both kinds are kinematic; TRIGGER just decides whether the unit is solid.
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

void SetUpKiller(const ObjectSetup& setup) {
    Color color = setup.Color(COLOR);
    for (const Ref<Renderer>& renderer : setup.object.renderers) {
        auto* sprite = dynamic_cast<SpriteRenderer*>(renderer.Get());
        // Renderers other than sprites keep their color, and so do sprites with this tag. Unlike
        // those tagged ExcludeRenderer, which AddRavuObject leaves out of the list, they still
        // follow the sorting layer of the object.
        if (sprite && sprite->GetObject().tag != "ExcludeRendererFromColor") sprite->SetColor(color);
    }
}

void SetUpImage(const ObjectSetup& setup) {
    auto* image = setup.root.GetInTree<GameSprite>(true);
    // A template without a picture to set up is left as it is.
    if (!image || !image->spriteRenderer) return;
    auto [atlas, sprite] = GameSprite::Split(setup.Text(SPRITE));
    image->Initialize(atlas, sprite);
    image->spriteRenderer->SetColor(setup.Color(COLOR));
    image->spriteRenderer->SetMaterial(GetMaterial(setup.Enum<BlendMode>(BLENDING)));
    image->spriteRenderer->SetFlip(setup.Bool(FLIP_X), setup.Bool(FLIP_Y));
}

void SetUpText(const ObjectSetup& setup) {
    auto* text = setup.root.GetInTree<TextShape>(true);
    if (!text) return;
    text->SetText(setup.Text(TEXT));
    text->SetColor(setup.Color(COLOR));
    text->SetBoxSize({setup.Float(WIDTH), setup.Float(HEIGHT)});
    // The property is in points, the shape wants units of the world.
    text->SetFontSize(setup.Float(FONT_SIZE) * UNITS_PER_POINT);
}

void SetUpSlingshot(const ObjectSetup& setup) {
    auto* slingshot = setup.root.GetInTree<Slingshot>(true);
    if (!slingshot) return;
    float width = setup.Float(WIDTH), height = setup.Float(HEIGHT);
    // The anchor keeps its size inside the scaled part.
    auto inverse = [](float side) { return side == 0 ? 0 : 1 / side; };
    if (slingshot->scaleTransform) slingshot->scaleTransform->SetLocalScale(Vector3(width, height, 1));
    if (slingshot->anchorTransform) {
        // Not corrected like the scale, so the position stretches along with the zone: 0.5 at a
        // width of 4 lies 2 from the middle.
        slingshot->anchorTransform->SetLocalPosition(setup.Vector(ANCHOR_POS));
        slingshot->anchorTransform->SetLocalScale(Vector3(inverse(width), inverse(height), 1));
    }
    if (slingshot->centerSpriteRenderer) slingshot->centerSpriteRenderer->SetColor(setup.Color(COLOR));
    if (slingshot->center2SpriteRenderer) slingshot->center2SpriteRenderer->SetColor(setup.Color(COLOR_2));
    if (slingshot->rangeLineRenderer) {
        Color color = setup.Color(COLOR_3);
        // The same color for both ends makes the line even.
        slingshot->rangeLineRenderer->SetColors(color, color);
    }
    if (slingshot->zoneSpriteRenderer) slingshot->zoneSpriteRenderer->SetColor(setup.Color(COLOR_4));
}

void SetUpArea(const ObjectSetup& setup) {
    setup.SetUpBody();
    setup.SetUpColliders(ColliderType::POLYGON, 0, setup.Outlines());
}

}

void Game::InitializeRavuObjectProperties(RavuObjectRef& object, RavuObjectUpdate update) {
    // Without a transform there is nothing to set up, and without levelData the properties can't
    // be read. Both are left alone without an error, so a caller isn't told.
    if (!object.transform || !levelData) return;
    ObjectSetup setup(*this, object);
    // Kinds that return are done after their own setup; those that break go on to PlaceVisual.
    // Entities just get their fields here: AddRavuObject calls their Initialize right afterwards,
    // so the fields have to be filled by then.
    switch (object.prefab->info->type) {
        using enum RavuPrefabType;
        // These place no visual, and some apply only what has changed.
        case GROUP:
            // A group has nothing to show, so any update without PHYSICS does nothing.
            if (HasAny(update, RavuObjectUpdate::PHYSICS)) setup.SetUpBody();
            return;
        // SPRITE, KILLER and TEXT are names of properties as well, so these cases spell out which
        // enum they mean.
        case RavuPrefabType::SPRITE:
            return SetUpSprite(setup, update);
        case TERRAIN:
        case ICE:
        case FLOATING_ZONE:
        case SPRITE_SHAPE:
            return SetUpShape(setup, update);
        case PARTICLE_SYSTEM:
            return SetUpParticleSystem(setup);
        case AREA:
            return SetUpArea(setup);
        case SLINGSHOT:
            return SetUpSlingshot(setup);
        case CHARACTER:
            Configure<CharacterEntity>(object, [&](auto& character) {
                // Runs before the Initialize of the character, which SpawnCharacter calls once
                // more after placing it.
                character.direction = setup.Int(DIRECTION);
                // Scripts test what an object touches by its colliders.
                if (object.colliders.empty()) object.colliders.push_back(character.mainCollider);
            });
            return;

        // These have no properties of their own to pass on, just a visual to place.
        case SPAWN:
        case REVIVE_PAD:
        case POINT:
            break;
        case END_FLAG:
            // The numbered colors are slots that each kind uses in its own way: COLOR_2 is the
            // border here, the foot of a bumper and the background of a booster.
            Configure<EndFlagEntity>(object, [&](auto& flag) {
                flag.flagColor = setup.Color(COLOR);
                flag.borderColor = setup.Color(COLOR_2);
                flag.tertiaryColor = setup.Color(COLOR_3);
                flag.lapFlagColor = setup.Color(COLOR_4);
            });
            break;
        case GRABBER:
            Configure<GrabberEntity>(object, [&](auto& grabber) { grabber.color = setup.Color(COLOR); });
            break;
        case BUMPER:
            Configure<BumperEntity>(object, [&](auto& bumper) {
                bumper.impulse = setup.Float(IMPULSE);
                bumper.padColor = setup.Color(COLOR);
                bumper.footColor = setup.Color(COLOR_2);
                bumper.tertiaryColor = setup.Color(COLOR_3);
            });
            break;
        case SWITCHER:
            Configure<SwitcherEntity>(object, [&](auto& switcher) {
                switcher.direction = setup.Int(DIRECTION);
                switcher.color = setup.Color(COLOR);
            });
            break;
        case BOOSTER:
            Configure<BoosterEntity>(object, [&](auto& booster) {
                booster.direction = setup.Int(DIRECTION);
                booster.arrowsColor = setup.Color(COLOR);
                booster.backgroundColor = setup.Color(COLOR_2);
            });
            break;
        case HOOK_ANCHOR:
            Configure<HookAnchorEntity>(object, [&](auto& anchor) {
                anchor.radius = setup.Float(RADIUS);
                anchor.centerColor = setup.Color(COLOR);
                anchor.center2Color = setup.Color(COLOR_2);
                anchor.rangeColor = setup.Color(COLOR_3);
            });
            break;
        case DOUBLE_JUMPER:
            Configure<DoubleJumperEntity>(
                object, [&](auto& doubleJumper) { doubleJumper.color = setup.Color(COLOR); });
            break;
        case DASHER:
            Configure<DasherEntity>(object, [&](auto& dasher) { dasher.color = setup.Color(COLOR); });
            break;
        case FAN:
            Configure<FanEntity>(object, [&](auto& fan) {
                // A plain number in the entity; the template isn't scaled by it here.
                fan.size = setup.Float(SIZE);
                fan.lightColor = setup.Color(COLOR);
                fan.footColor = setup.Color(COLOR_2);
                fan.tertiaryColor = setup.Color(COLOR_3);
            });
            break;
        case GRAVITY_PORTAL:
            Configure<GravityPortalEntity>(object, [&](auto& portal) {
                portal.size = setup.Float(SIZE);
                portal.reverseDirection = setup.Bool(REVERSE_DIRECTION);
                portal.lightColor = setup.Color(COLOR);
                portal.footColor = setup.Color(COLOR_2);
                portal.tertiaryColor = setup.Color(COLOR_3);
            });
            break;
        case BUTTON:
            Configure<ButtonEntity>(object, [&](auto& button) {
                button.bounce = setup.Bool(BOUNCE);
                // The list itself: the editor adds to it.
                button.linkedObjectIds = object.GetIntListProperty(LINKED_OBJECTS, *levelData);
            });
            break;
        case DOOR:
            Configure<DoorEntity>(
                object, [&](auto& door) { door.totalActivationCount = setup.Int(ACTIVATION_COUNT); });
            break;
        case CHECKPOINT:
            Configure<CheckpointEntity>(
                object, [&](auto& checkpoint) { checkpoint.restoreVelocity = setup.Bool(RESTORE_VELOCITY); });
            break;
        case UNIT:
            Configure<UnitEntity>(object, [&](auto& unit) { SetUpUnit(setup, unit); });
            break;
        case RavuPrefabType::KILLER:
            SetUpKiller(setup);
            break;
        case IMAGE:
            SetUpImage(setup);
            break;
        case RavuPrefabType::TEXT:
            SetUpText(setup);
            break;
    }
    // Also reached if Configure found no entity of the right class, so such an object still gets
    // its place.
    setup.PlaceVisual();
}

}
