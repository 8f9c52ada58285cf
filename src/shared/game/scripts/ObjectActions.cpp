// What state objects are in, and how they look.
#include <array>

#include "engine/renderers/ParticleSystem.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/IEntityView.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/game/scripts/ValueLookup.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

namespace {

using Running = RavuScriptActionInstance;
using Id = RavuPrefabPropertyId;

// Applies the properties that a script has changed, and tells the object's entity and its view. What has
// become of an entity in the run stays: only the start takes health and direction from the properties.
void ApplyProperties(Game& game, RavuObjectRef& object, RavuObjectUpdate update) {
    // Health and direction are read before InitializeRavuObjectProperties and written back right
    // after it, so that call cannot change them for good. Without an entity, or with one of
    // another kind, the casts give null and there is nothing to carry over.
    auto* unit = dynamic_cast<UnitEntity*>(object.entity.Get());
    auto* directed = dynamic_cast<IDirectionableEntity*>(object.entity.Get());
    float health = unit ? unit->health : 0;
    int32_t direction = directed ? directed->GetDirection() : 0;
    game.InitializeRavuObjectProperties(object, update);
    if (unit) unit->health = health;
    if (directed) directed->SetDirection(direction);
    // The entity takes the update before its view does, and a view is told only while its object
    // has an entity.
    if (!object.entity) return;
    object.entity->InitializeRavuProperties(update);
    if (object.entityView) object.entityView->InitializeRavuProperties(update);
}

// Calls `act` for those targets whose entity is a T; a target without an entity, or with one of
// another kind, is passed over without an error. The targets must have been found before. The
// action is finished afterwards even if nothing matched, so it suits only kinds that are over at
// once.
template <class T, class Act>
void ForEntities(Running& running, Act&& act) {
    for (const RavuActionTarget& target : running.targets) {
        if (T* entity = dynamic_cast<T*>(target.object->entity.Get())) act(*entity);
    }
    running.finished = true;
}

// --- State

void Activate(Running& running, const ActivateRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    ForEntities<IActivatableEntity>(running, [](auto& entity) { entity.Activate(nullptr); });
}

void Deactivate(Running& running, const DeactivateRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    ForEntities<IActivatableEntity>(running, [](auto& entity) { entity.Deactivate(nullptr); });
}

void SetEnabled(Running& running, const SetEnabledRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    // Read once before the loop, so all targets get the same state.
    bool enabled = action.enabled->GetBool(running.context);
    for (const RavuActionTarget& target : running.targets) {
        // The mark comes before the transform is checked, so an object without a transform is
        // marked as well.
        running.GetGame().MarkRavuObjectUpdated(*target.object, RavuObjectUpdate::TRANSFORM);
        if (target.object->transform) target.object->transform->SetActive(enabled);
    }
    running.finished = true;
}

void ResetObject(Running& running, const ResetObjectRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    Game& game = running.GetGame();
    for (const RavuActionTarget& target : running.targets) {
        RavuObjectRef& object = *target.object;
        // The z below is read from the transform, so an object without one is left out of the
        // reset altogether.
        if (!object.transform) continue;
        // The order matters: the properties go back first, and the transform and the entity are
        // then set up from them. The current local z is handed to the transform's set-up.
        object.ResetProperties();
        game.InitializeRavuObjectTransform(object, object.transform->LocalPosition().z);
        // This goes through ApplyProperties, so a reset also carries the health and direction of
        // the moment across the set-up of the properties.
        ApplyProperties(game, object, RavuObjectUpdate::ALL);
    }
    running.finished = true;
}

void SetDirection(Running& running, const SetDirectionRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    // Only the sign counts, and zero goes with the positive side: -3 gives -1, while 0 and 7 give
    // 1.
    int32_t direction = action.direction->GetInt(running.context) < 0 ? -1 : 1;
    ForEntities<IDirectionableEntity>(running, [&](auto& entity) { entity.SetDirection(direction); });
}

void SetVelocity(Running& running, const SetVelocityRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    Vector2 velocity = action.velocity->GetVector(running.context);
    ForEntities<IVelocityEntity>(running, [&](auto& entity) {
        // A vector with an infinite or NaN part is dropped and the entity keeps the velocity it
        // had; the action still finishes.
        if (velocity.IsFinite()) entity.SetVelocity(velocity);
    });
}

void SetGravity(Running& running, const SetGravityRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    Vector2 gravity = action.gravity->GetVector(running.context);
    ForEntities<CharacterEntity>(running, [&](auto& entity) {
        // As with the velocity, a gravity that is not finite changes nothing.
        if (gravity.IsFinite()) entity.SetGravity(gravity);
    });
}

void Damage(Running& running, const DamageRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    // Worked out once, before any entity is hit, so the damage done to one target cannot alter the
    // amount for the next.
    float amount = action.damage->GetFloat(running.context);
    ForEntities<IDamageableEntity>(running, [&](auto& entity) { entity.Damage(amount); });
}

void Kill(Running& running, const KillRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    ForEntities<IDamageableEntity>(running, [](auto& entity) { entity.Kill(); });
}

// --- Particles, of the targets and of all that lies below them

template <class Act>
void ForParticleSystems(Running& running, Act&& act) {
    PooledList<RavuObjectRef*> objects;
    // The targets go in first, and what lies below them is appended to the same list, so one loop
    // serves both.
    for (const RavuActionTarget& target : running.targets) objects->push_back(target.object);
    ValueLookup::AppendDescendants(running.GetGame(), 0, *objects);
    for (const RavuObjectRef* object : objects) {
        // The type of the prefab is checked before the tree is searched: an object of another type
        // does not lead to a system, even if its transform has one below it. Such a system is
        // reached through its own object in the list.
        bool isSystem = object->prefab->info->type == RavuPrefabType::PARTICLE_SYSTEM;
        auto* system =
            isSystem && object->transform ? object->transform->GetInTree<ParticleSystem>(true) : nullptr;
        if (system) act(*system);
    }
    running.finished = true;
}

void PlayParticles(Running& running, const PlayParticleSystemRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    ForParticleSystems(running, [](ParticleSystem& system) {
        // Only a looping system is left on autoplay; one that runs once is played now and has
        // autoplay turned off.
        system.autoplay = system.loop;
        system.Play();
    });
}

void StopParticles(Running& running, const StopParticleSystemRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    bool clear = action.clear->GetBool(running.context);
    ForParticleSystems(running, [&](ParticleSystem& system) {
        // Turned off in both cases, which undoes what PlayParticles set for a looping system.
        system.autoplay = false;
        if (clear) {
            system.StopAndClear();
        } else {
            system.StopEmitting();
        }
    });
}

// --- Pictures and texts

void SetProperty(
    Running& running, RavuObjectRef& object, Id property, const RavuPropertyValue& value,
    RavuObjectUpdate update) {
    // The property is stored before it is applied, because ApplyProperties works from what the
    // object holds. Marking the object as updated is left to the callers.
    object.properties.Set(property, value);
    ApplyProperties(running.GetGame(), object, update);
}

RavuPropertyValue TextValue(const std::optional<std::string>& text) {
    constexpr int LONGEST_TEXT = 10'000;  // each object keeps its own, and nobody reads more
    return RavuPropertyValue::String(StringUtils::Truncate(text.value_or(""), LONGEST_TEXT));
}

void SetSprite(Running& running, const SetSpriteRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    auto value = TextValue(action.sprite->GetSprite(running.context));
    // A sprite's name has to contain a '#': "tree#3" would pass, "tree" would not.
    bool isNamed = value.StringValue().find('#') != std::string::npos;
    for (const RavuActionTarget& target : running.targets) {
        RavuPrefabType type = target.object->prefab->info->type;
        bool showsSprite = type == RavuPrefabType::IMAGE || type == RavuPrefabType::UNIT;
        // Thrown inside the loop, so targets of other types that came earlier already have the new
        // value. Those types take any name, since they do not show the sprite.
        if (showsSprite && !isNamed) throw ScriptError("a sprite has no name");
        running.GetGame().MarkRavuObjectUpdated(*target.object, RavuObjectUpdate::MESH);
        SetProperty(running, *target.object, Id::SPRITE, value, RavuObjectUpdate::MESH);
    }
    running.finished = true;
}

void SetText(Running& running, const SetTextRavuScriptAction& action) {
    running.FindTargets(*action.targetObjects);
    auto value = TextValue(action.text->GetString(running.context));
    for (const RavuActionTarget& target : running.targets) {
        // Objects that are not texts are skipped in silence, whereas SetSprite stores its property
        // on every target.
        if (target.object->prefab->info->type != RavuPrefabType::TEXT) continue;
        running.GetGame().MarkRavuObjectUpdated(*target.object, RavuObjectUpdate::MESH);
        SetProperty(running, *target.object, Id::TEXT, value, RavuObjectUpdate::MESH);
    }
    running.finished = true;
}

// --- Colours

struct ColorWay {
    // Read for the start colour and written again at every update.
    Id property;
    RavuObjectUpdate update;  // what shows it
};

ColorWay WayOfChannel(int32_t channel) {
    static constexpr std::array CHANNELS{Id::COLOR, Id::COLOR_2, Id::COLOR_3, Id::COLOR_4};
    // Channels count from 1: channel 1 is index 0, COLOR, and channel 4 is COLOR_4. 0 and 5 both
    // throw, before the array is touched.
    if (channel < 1 || channel > int32_t(CHANNELS.size()))
        throw ScriptError("there is no such colour channel");
    return {CHANNELS[size_t(channel - 1)], RavuObjectUpdate::COLOR};
}

// The one way here that asks for a RENDERER update; the channels and the border need only COLOR.
constexpr ColorWay SECONDARY{Id::SECONDARY_COLOR, RavuObjectUpdate::RENDERER};
constexpr ColorWay BORDER{Id::BORDER_COLOR, RavuObjectUpdate::COLOR};

// `getEnd(start)` gives where the colour of one target goes.
template <class Action, class GetEnd>
void StartColors(Running& running, const Action& action, ColorWay way, GetEnd&& getEnd) {
    // Only prepares the run: no colour is written and `finished` stays unset, as UpdateColors does
    // both.
    running.duration = action.duration->GetFloat(running.context);
    running.FindTargets(*action.targetObjects);
    running.easingType = action.easing->GetEasing(running.context);
    Game& game = running.GetGame();
    for (RavuActionTarget& target : running.targets) {
        game.MarkRavuObjectUpdated(*target.object, way.update);
        // Set before `getEnd` runs, so that an end colour which depends on the target is worked
        // out for each one separately.
        running.context.targetObjectRef = target.object;
        target.startColor = target.object->GetColorProperty(way.property, *game.levelData);
        target.endColor = getEnd(target.startColor);
    }
    // Cleared so that nothing evaluated later takes the last target for its own.
    running.context.targetObjectRef = nullptr;
}

// Blends from the stored ends, not from the current colour, so errors do not add up: alpha from
// 0.2 to 1 at progress 0.5 gives 0.6. Without a duration the progress is 1, so the first update
// writes the end colour and finishes.
void UpdateColors(Running& running, ColorWay way) {
    float progress = running.Progress();
    for (RavuActionTarget& target : running.targets) {
        auto color = RavuPropertyValue::Color(Lerp(target.startColor, target.endColor, progress));
        SetProperty(running, *target.object, way.property, color, way.update);
    }
    running.FinishAfterDuration();
}

// The action's own way: by its channel, or always the same.
template <class Action>
ColorWay WayOf(Running& running, const Action& action) {
    // Decided at compile time by whether the action type has a `channel` member.
    if constexpr (requires { action.channel; }) {
        // Kept in the running action so that later updates stay on this channel, even if the
        // script's value changes meanwhile.
        running.channel = action.channel->GetInt(running.context);
        return WayOfChannel(running.channel);
    } else if constexpr (
        std::is_same_v<Action, SetSecondaryColorRavuScriptAction> ||
        std::is_same_v<Action, SetSecondaryTransparencyRavuScriptAction>) {
        return SECONDARY;
    } else {
        // Everything left over lands here, so a new action without a channel is treated as a
        // border unless it is added to the test above.
        return BORDER;
    }
}

template <class Action>
void StartColor(Running& running, const Action& action) {
    ColorWay way = WayOf(running, action);
    // The start colour is ignored, as the new one replaces all four parts.
    StartColors(running, action, way, [&](Color) { return action.color->GetColor(running.context); });
}

template <class Action>
void StartTransparency(Running& running, const Action& action) {
    ColorWay way = WayOf(running, action);
    StartColors(running, action, way, [&](Color start) {
        // Only alpha is replaced, so the colour itself stays: (0.2, 0.4, 0.6, 1) with a value of
        // 0.3 ends at (0.2, 0.4, 0.6, 0.3).
        start.a = action.transparency->GetFloat(running.context);
        return start;
    });
}

template <class Action>
void UpdateColor(Running& running, const Action&) {
    // With a channel, the stored number is used and WayOf is avoided, since that would evaluate
    // the script's value again at each update. The other ways are constants, so WayOf may be asked
    // every time.
    if constexpr (requires(Action action) { action.channel; }) {
        UpdateColors(running, WayOfChannel(running.channel));
    } else {
        UpdateColors(running, WayOf(running, static_cast<const Action&>(*running.context.action)));
    }
}

template <class Action>
constexpr RavuActionKind ColorKind(RavuScriptActionType type) {
    return Brastel::Kind<StartColor<Action>, UpdateColor<Action>>(type);
}

template <class Action>
constexpr RavuActionKind TransparencyKind(RavuScriptActionType type) {
    // Shares UpdateColor with the colour kinds, because StartTransparency has already made a
    // complete end colour for each target.
    return Brastel::Kind<StartTransparency<Action>, UpdateColor<Action>>(type);
}

}

// Kinds with one function are over once started; the colour and transparency kinds at the end also
// have an update and can last for a duration.
std::span<const RavuActionKind> ObjectActions() {
    using Type = RavuScriptActionType;
    // Static, because the returned span only points at the table and must stay valid after the
    // call.
    static constexpr RavuActionKind KINDS[] = {
        Kind<Activate>(Type::ACTIVATE),
        Kind<Deactivate>(Type::DEACTIVATE),
        Kind<SetEnabled>(Type::SET_ENABLED),
        Kind<ResetObject>(Type::RESET_OBJECT),
        Kind<SetDirection>(Type::SET_DIRECTION),
        Kind<SetVelocity>(Type::SET_VELOCITY),
        Kind<SetGravity>(Type::SET_GRAVITY),
        Kind<Damage>(Type::DAMAGE),
        Kind<Kill>(Type::KILL),
        Kind<PlayParticles>(Type::PLAY_PARTICLE_SYSTEM),
        Kind<StopParticles>(Type::STOP_PARTICLE_SYSTEM),
        Kind<SetSprite>(Type::SET_SPRITE),
        Kind<SetText>(Type::SET_TEXT),
        ColorKind<SetColorRavuScriptAction>(Type::SET_COLOR),
        ColorKind<SetSecondaryColorRavuScriptAction>(Type::SET_SECONDARY_COLOR),
        ColorKind<SetBorderColorRavuScriptAction>(Type::SET_BORDER_COLOR),
        TransparencyKind<SetTransparencyRavuScriptAction>(Type::SET_TRANSPARENCY),
        TransparencyKind<SetSecondaryTransparencyRavuScriptAction>(Type::SET_SECONDARY_TRANSPARENCY),
        TransparencyKind<SetBorderTransparencyRavuScriptAction>(Type::SET_BORDER_TRANSPARENCY),
    };
    return KINDS;
}

}
