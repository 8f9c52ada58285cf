// Which properties the kinds of objects have, and where they go.
#include "engine/draw/LineRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/text/TextRenderer.h"
#include "src/game/ObjectSetup.h"
#include "src/game/entities/CharacterEntity.h"
#include "src/game/entities/CourseMarkers.h"
#include "src/game/entities/Displays.h"
#include "src/game/entities/Pads.h"
#include "src/game/entities/Slingshot.h"
#include "src/game/entities/Switches.h"
#include "src/game/entities/UnitEntity.h"
#include "src/render/GameMaterials.h"
#include "src/render/GameSprite.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// Current and initial values are set together, so running this again also puts colour, direction
// and health back to what the properties say.
void SetUpUnit(const ObjectSetup& setup, UnitEntity& unit) {
    // Splits one text property into the atlas and the sprite within it, and stores both at once.
    std::tie(unit.atlasName, unit.spriteName) = GameSprite::Split(setup.Text(SPRITE));
    unit.color = unit.initialColor = setup.Color(COLOR);
    unit.blendMode = setup.Enum<BlendMode>(BLENDING);
    // A unit is kinematic either way; the property only decides between trigger and solid.
    unit.physicsType = setup.Bool(TRIGGER) ? UnitPhysicsType::KINEMATIC_TRIGGER : UnitPhysicsType::KINEMATIC_SOLID;
    unit.direction = unit.initialDirection = setup.Int(DIRECTION);
    unit.health = unit.initialHealth = setup.Float(HEALTH);
    unit.killer = setup.Bool(KILLER);
    unit.damageFromJump = setup.Bool(DAMAGE_FROM_JUMP);
    unit.damageFromDash = setup.Bool(DAMAGE_FROM_DASH);
    unit.reverseDirectionOnDamage = setup.Bool(REVERSE_DIR_ON_DAMAGE);
    unit.floating = setup.Bool(FLOATING);
}

// Colours the object's sprites directly, without an entity. Renderers of other kinds fail the cast
// and are skipped, as are sprites whose tag excludes them.
void SetUpKiller(const ObjectSetup& setup) {
    Color color = setup.Color(COLOR);
    for (const Ref<Renderer>& renderer : setup.object.renderers) {
        auto* sprite = dynamic_cast<SpriteRenderer*>(renderer.Get());
        if (sprite && sprite->GetObject().tag != "ExcludeRendererFromColor") sprite->SetColor(color);
    }
}

void SetUpImage(const ObjectSetup& setup) {
    auto* image = setup.root.GetInTree<GameSprite>(true);
    // A template without such a sprite is left as it is.
    if (!image || !image->spriteRenderer) return;
    auto [atlas, sprite] = GameSprite::Split(setup.Text(SPRITE));
    image->Initialize(atlas, sprite);
    image->spriteRenderer->SetColor(setup.Color(COLOR));
    image->spriteRenderer->SetMaterial(GetMaterial(setup.Enum<BlendMode>(BLENDING)));
    image->spriteRenderer->SetFlip(setup.Bool(FLIP_X), setup.Bool(FLIP_Y));
}

void SetUpText(const ObjectSetup& setup) {
    auto* text = setup.root.GetInTree<TextRenderer>(true);
    if (!text) return;
    text->SetText(setup.Text(TEXT));
    text->SetColor(setup.Color(COLOR));
    text->SetBoxSize({setup.Float(WIDTH), setup.Float(HEIGHT)});
    // The property is in points and is converted to units, unlike the box size above, which is
    // taken as it stands.
    text->SetFontSize(setup.Float(FONT_SIZE) * UNITS_PER_POINT);
}

// Each part of the slingshot is optional and skipped when the template lacks it; without the
// component itself nothing is applied.
void SetUpSlingshot(const ObjectSetup& setup) {
    auto* slingshot = setup.root.GetInTree<Slingshot>(true);
    if (!slingshot) return;
    float width = setup.Float(WIDTH), height = setup.Float(HEIGHT);
    // The anchor keeps its size inside the scaled part.
    auto inverse = [](float side) { return side == 0 ? 0 : 1 / side; };
    // With width 4 and height 2 this part is scaled by (4, 2, 1) and the anchor below by (0.25,
    // 0.5, 1), which multiply to 1. A side of 0 gives the anchor 0 instead of a division by zero.
    if (slingshot->scaleTransform) slingshot->scaleTransform->SetLocalScale(Vector3(width, height, 1));
    if (slingshot->anchorTransform) {
        slingshot->anchorTransform->SetLocalPosition(setup.Vector(ANCHOR_POS));
        slingshot->anchorTransform->SetLocalScale(Vector3(inverse(width), inverse(height), 1));
    }
    if (slingshot->centerSpriteRenderer) slingshot->centerSpriteRenderer->SetColor(setup.Color(COLOR));
    if (slingshot->center2SpriteRenderer) slingshot->center2SpriteRenderer->SetColor(setup.Color(COLOR_2));
    if (slingshot->rangeLineRenderer) {
        // One colour for both arguments, so the line has no gradient.
        Color color = setup.Color(COLOR_3);
        slingshot->rangeLineRenderer->SetColors(color, color);
    }
    if (slingshot->zoneSpriteRenderer) slingshot->zoneSpriteRenderer->SetColor(setup.Color(COLOR_4));
}

// The shape of an area comes from its outlines, as polygon colliders.
void SetUpArea(const ObjectSetup& setup) {
    setup.SetUpBody();
    setup.SetUpColliders(ColliderType::POLYGON, 0, setup.Outlines());
}

}

// Hands the properties of an object to its entity or renderers, by the type of its prefab. A case
// that returns is finished; one that breaks goes on to PlaceVisual at the end. A new type has to
// choose between the two, and one without a case gets just PlaceVisual.
void Game::InitializeRavuObjectProperties(RavuObjectRef& object, RavuObjectUpdate update) {
    // Nothing is applied without a transform or level data; the BUTTON case dereferences the
    // latter.
    if (!object.transform || !levelData) return;
    ObjectSetup setup(*this, object);
    // The entity of the object, whose kind goes with that of the template.
    auto with = [&]<class T>(auto&& apply) {
        // A missing entity, or one of another kind, makes the cast null: its values are skipped
        // silently, while the rest of the case still runs.
        if (auto* entity = dynamic_cast<T*>(object.entity.Get())) apply(*entity);
    };
    switch (object.prefab->info->type) {
        using enum RavuPrefabType;
    // These place no visual, and some apply only what has changed.
    case GROUP:
        // Properties other than physics have no effect on a group, so other updates do nothing.
        if (HasAny(update, RavuObjectUpdate::PHYSICS)) setup.SetUpBody();
        return;
    // SPRITE, KILLER and TEXT are each both a type and a property; the full name shows that the
    // type is meant.
    case RavuPrefabType::SPRITE: return SetUpSprite(setup, update);
    case TERRAIN:
    case ICE:
    case FLOATING_ZONE:
    case SPRITE_SHAPE: return SetUpShape(setup, update);
    // From here on the update isn't passed along: these types apply all of their properties at
    // each call.
    case PARTICLE_SYSTEM: return SetUpParticleSystem(setup);
    case AREA: return SetUpArea(setup);
    case SLINGSHOT: return SetUpSlingshot(setup);
    case CHARACTER:
        // The entity type can't be deduced from the arguments, hence the explicit operator() call.
        // The collider is added only to an empty list, so a repeated call doesn't add it twice.
        with.operator()<CharacterEntity>([&](CharacterEntity& character) {
            character.direction = setup.Int(DIRECTION);
            // Scripts test what an object touches by its colliders.
            if (object.colliders.empty()) object.colliders.push_back(character.mainCollider);
        });
        return;

    case SPAWN:
    case REVIVE_PAD:
    // No properties of their own are read for these; they only have their visual placed.
    case POINT: break;
    case END_FLAG:
        // The numbered colours mean something different for each type: COLOR_4 is the lap flag
        // here, but the zone of a slingshot.
        with.operator()<EndFlagEntity>([&](EndFlagEntity& flag) {
            flag.flagColor = setup.Color(COLOR);
            flag.borderColor = setup.Color(COLOR_2);
            flag.tertiaryColor = setup.Color(COLOR_3);
            flag.lapFlagColor = setup.Color(COLOR_4);
        });
        break;
    case GRABBER:
        with.operator()<GrabberEntity>([&](GrabberEntity& grabber) { grabber.color = setup.Color(COLOR); });
        break;
    case BUMPER:
        with.operator()<BumperEntity>([&](BumperEntity& bumper) {
            bumper.impulse = setup.Float(IMPULSE);
            bumper.padColor = setup.Color(COLOR);
            bumper.footColor = setup.Color(COLOR_2);
            bumper.tertiaryColor = setup.Color(COLOR_3);
        });
        break;
    case SWITCHER:
        with.operator()<SwitcherEntity>([&](SwitcherEntity& switcher) {
            switcher.direction = setup.Int(DIRECTION);
            switcher.color = setup.Color(COLOR);
        });
        break;
    case BOOSTER:
        with.operator()<BoosterEntity>([&](BoosterEntity& booster) {
            booster.direction = setup.Int(DIRECTION);
            booster.arrowsColor = setup.Color(COLOR);
            booster.backgroundColor = setup.Color(COLOR_2);
        });
        break;
    case HOOK_ANCHOR:
        // Only the record of the entity is filled here and in the similar cases; no renderer is
        // touched directly.
        with.operator()<HookAnchorEntity>([&](HookAnchorEntity& anchor) {
            anchor.radius = setup.Float(RADIUS);
            anchor.centerColor = setup.Color(COLOR);
            anchor.center2Color = setup.Color(COLOR_2);
            anchor.rangeColor = setup.Color(COLOR_3);
        });
        break;
    case DOUBLE_JUMPER:
        with.operator()<DoubleJumperEntity>(
            [&](DoubleJumperEntity& doubleJumper) { doubleJumper.color = setup.Color(COLOR); });
        break;
    case DASHER:
        with.operator()<DasherEntity>([&](DasherEntity& dasher) { dasher.color = setup.Color(COLOR); });
        break;
    case FAN:
        with.operator()<FanEntity>([&](FanEntity& fan) {
            fan.size = setup.Float(SIZE);
            fan.lightColor = setup.Color(COLOR);
            fan.footColor = setup.Color(COLOR_2);
            fan.tertiaryColor = setup.Color(COLOR_3);
        });
        break;
    case GRAVITY_PORTAL:
        with.operator()<GravityPortalEntity>([&](GravityPortalEntity& portal) {
            portal.size = setup.Float(SIZE);
            portal.reverseDirection = setup.Bool(REVERSE_DIRECTION);
            portal.lightColor = setup.Color(COLOR);
            portal.footColor = setup.Color(COLOR_2);
            portal.tertiaryColor = setup.Color(COLOR_3);
        });
        break;
    case BUTTON:
        with.operator()<ButtonEntity>([&](ButtonEntity& button) {
            button.bounce = setup.Bool(BOUNCE);
            // The list itself: the editor adds to it.
            button.linkedObjectIds = object.GetIntListProperty(LINKED_OBJECTS, *levelData);
        });
        break;
    case DOOR:
        with.operator()<DoorEntity>(
            [&](DoorEntity& door) { door.totalActivationCount = setup.Int(ACTIVATION_COUNT); });
        break;
    case CHECKPOINT:
        with.operator()<CheckpointEntity>(
            [&](CheckpointEntity& checkpoint) { checkpoint.restoreVelocity = setup.Bool(RESTORE_VELOCITY); });
        break;
    case UNIT: with.operator()<UnitEntity>([&](UnitEntity& unit) { SetUpUnit(setup, unit); }); break;
    // This type and the two below need no entity: they write straight to the renderers of the
    // object.
    case RavuPrefabType::KILLER: SetUpKiller(setup); break;
    case IMAGE: SetUpImage(setup); break;
    case RavuPrefabType::TEXT: SetUpText(setup); break;
    }
    // Comes last, so the entity already holds its new values when the visual is placed.
    setup.PlaceVisual();
}

}
