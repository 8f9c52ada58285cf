// Which scripts start in a step, and what scripts ask of the game.
//
// A trigger's test finds what made it fire; each finding is a Firing. The condition of the script is
// evaluated with it, and then an instance starts with the same data.
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/physics/Collider.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/GameParts.h"
#include "src/shared/game/GameStage.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

namespace {

using Trigger = RavuScriptActivationType;

constexpr int32_t MOST_REPORTED_ERRORS = 100;  // in one run; a script could fail in every step

// Triggers that fire when something happened to an object, and what that is.
constexpr std::optional<GameIncidentType> IncidentOf(Trigger type) {
    if (type >= Trigger::OBJECT_ACTIVATE && type <= Trigger::PLAYER_GRAVITY_PORTAL_HIT) {
        return GameIncidentType(int32_t(type) - int32_t(Trigger::OBJECT_ACTIVATE));
    }
    if (type == Trigger::PLAYER_SLINGSHOT_START) return GameIncidentType::PLAYER_SLINGSHOT_START;
    if (type == Trigger::PLAYER_SLINGSHOT_END) return GameIncidentType::PLAYER_SLINGSHOT_END;
    return std::nullopt;
}
static_assert(IncidentOf(Trigger::OBJECT_REVIVE) == GameIncidentType::OBJECT_REVIVE);
static_assert(IncidentOf(Trigger::PLAYER_JUMP) == GameIncidentType::PLAYER_JUMP);
static_assert(IncidentOf(Trigger::PLAYER_GRAVITY_PORTAL_HIT) == GameIncidentType::PLAYER_GRAVITY_PORTAL_HIT);

bool IsCharacter(const RavuObjectRef& object) {
    return object.prefab->info->type == RavuPrefabType::CHARACTER;
}

// The contact as the two filters want to see it: as it was reported, or from the other side. False: neither.
bool Match(const RavuValue& source, const RavuValue& collided, const RavuScriptActionContext& context,
           CollisionData& contact) {
    if (source.IsValidObject(context, contact.sourceObjectRef) &&
        collided.IsValidObject(context, contact.collidedObjectRef)) {
        return true;
    }
    if (!source.IsValidObject(context, contact.collidedObjectRef) ||
        !collided.IsValidObject(context, contact.sourceObjectRef)) {
        return false;
    }
    std::swap(contact.sourceObjectRef, contact.collidedObjectRef);
    contact.normal = -contact.normal;
    return true;
}

// Whether every other player of the team stands in the object.
bool IsTeamInside(const RavuObjectRef& object, const std::vector<Ref<CharacterEntity>>& others) {
    return std::ranges::all_of(others, [&](const Ref<CharacterEntity>& other) {
        if (!other || !other->object->IsActiveInTree()) return true;
        return std::ranges::any_of(object.colliders, [&](const Ref<Collider>& collider) {
            return collider && collider->Contains(other->pos);
        });
    });
}

}

// Tests the condition with what fired the trigger, and starts an instance with the same. `setData` writes it
// into a context. Gives the instance if it still runs.
template <class SetData>
void Game::Fire(RavuScriptRef& script, SetData&& setData, bool isAnnounced) {
    setData(*activationContext->scriptContext);
    if (!script.script->condition->GetBool(*activationContext)) return;
    auto instance = Pool::Get<RavuScriptInstance>();
    instance->context.Reset();
    setData(instance->context);
    Start(script, std::move(instance), isAnnounced);
}

// --- When scripts start

void Game::ProcessLevelStartScriptActivations() {
    for (size_t n = 0; n < entities.size(); ++n) {
        Entity& entity = *entities[n];
        if (entity.startScriptId.empty()) continue;
        if (auto* script = levelData->scripts.Find(entity.startScriptId)) entity.RunScript(*script, {});
    }
    for (auto& [id, script] : scripts) {
        if (!IsReady(*script)) continue;
        for (const std::shared_ptr<RavuScriptActivation>& activation : script->script->activations) {
            bool fires = activation->type == Trigger::LEVEL_START ||
                         (activation->type == Trigger::LEVEL_START_ONCE && !levelStartOnceDone);
            if (fires) ProcessActivation(*script, *activation, 0);
        }
    }
    levelStartOnceDone = true;
}

void Game::ProcessScriptActivations(float dt) {
    for (auto& [id, script] : scripts) {
        if (!IsReady(*script)) continue;
        for (const std::shared_ptr<RavuScriptActivation>& activation : script->script->activations) {
            if (activation->type != Trigger::LEVEL_START && activation->type != Trigger::LEVEL_START_ONCE) {
                ProcessActivation(*script, *activation, dt);
            }
        }
    }
}

bool Game::IsReady(const RavuScriptRef& script) const {
    int32_t limit = script.script->maxActivationCount;
    return !script.disabled && (limit < 1 || script.activationCount < limit);
}

void Game::ProcessActivation(RavuScriptRef& script, const RavuScriptActivation& activation, float dt) {
    RavuScriptContext& context = *activationContext->scriptContext;
    context.Reset();
    context.game = this;
    context.script = script.script;
    try {
        if (std::optional<GameIncidentType> incident = IncidentOf(activation.type)) {
            ProcessIncidents(script, activation, *incident);
        } else {
            ProcessTrigger(script, activation, dt);
        }
    } catch (...) {
        LogScriptError(context, "script activation error: " + Log::CurrentException());
    }
}

void Game::ProcessTrigger(RavuScriptRef& script, const RavuScriptActivation& activation, float dt) {
    auto fireIf = [&](bool fires) {
        if (fires) Fire(script, [](RavuScriptContext&) {});
    };
    int32_t side = inputState.direction;
    switch (activation.type) {
        case Trigger::LEVEL_START:
        case Trigger::LEVEL_START_ONCE:
        case Trigger::EVERY_FRAME:
            return fireIf(true);
        case Trigger::EVERY_INTERVAL:
            return ProcessInterval(script, activation, dt);
        case Trigger::COLLISION_ENTER:
            return ProcessContacts(script, activation, collisionEnter, true);
        case Trigger::COLLISION_STAY:
            return ProcessContacts(script, activation, collisionStay, false);
        case Trigger::COLLISION_EXIT:
            return ProcessContacts(script, activation, collisionExit, true);
        case Trigger::COOP_GROUP_UP:
            return ProcessGroupUp(script, activation);
        case Trigger::PLAYER_INPUT_ON_OBJECT:
            if (inputDown) ProcessTouchedObjects(script, activation, collisionStay);
            if (inputDown || inputHeld) ProcessTouchedObjects(script, activation, collisionEnter);
            return;
        case Trigger::INPUT_DOWN:
            return fireIf(inputDown);
        case Trigger::INPUT_DOWN_LEFT:
            return fireIf(inputDown && side == -1);
        case Trigger::INPUT_DOWN_RIGHT:
            return fireIf(inputDown && side == 1);
        case Trigger::INPUT_HELD:
            return fireIf(inputHeld);
        case Trigger::INPUT_HELD_LEFT:
            return fireIf(inputHeld && side == -1);
        case Trigger::INPUT_HELD_RIGHT:
            return fireIf(inputHeld && side == 1);
        case Trigger::INPUT_RELEASED:
            return fireIf(inputReleased);
        case Trigger::INPUT_RELEASED_LEFT:
            return fireIf(inputReleased && side == -1);
        case Trigger::INPUT_RELEASED_RIGHT:
            return fireIf(inputReleased && side == 1);
        case Trigger::LEVEL_END:
            return fireIf(logicState == GameLogicState::ENDING && prevLogicState == GameLogicState::PLAYING);
        case Trigger::LEVEL_COUNTDOWN_END:
            return fireIf(logicState == GameLogicState::PLAYING &&
                          prevLogicState == GameLogicState::STARTING);
        case Trigger::POINTER_DOWN:
            return ProcessPointers(script, activation, GameInputTouchState::DOWN);
        case Trigger::POINTER_HELD:
            return ProcessPointers(script, activation, GameInputTouchState::HELD);
        case Trigger::POINTER_RELEASED:
            return ProcessPointers(script, activation, GameInputTouchState::RELEASED);
        default:
            return;  // a number that no version of the game knows
    }
}

void Game::ProcessInterval(RavuScriptRef& script, const RavuScriptActivation& activation, float dt) {
    bool hasRun = script.activationTimer > 0;
    if (hasRun) script.activationTimer -= dt;
    if (script.activationTimer > 0) return;
    if (hasRun) Fire(script, [](RavuScriptContext&) {});
    script.activationTimer = activation.Value(0).GetFloat(*activationContext);
}

void Game::ProcessContacts(RavuScriptRef& script, const RavuScriptActivation& activation,
                           const std::vector<CollisionData>& contacts, bool isAnnounced) {
    for (size_t n = 0; n < contacts.size(); ++n) {
        CollisionData contact = contacts[n];
        if (!Match(activation.Value(0), activation.Value(1), *activationContext, contact)) continue;
        Fire(
            script,
            [&](RavuScriptContext& context) {
                context.sourceObjectRef = contact.sourceObjectRef;
                context.collidedObjectRef = contact.collidedObjectRef;
                context.collisionPoint = contact.point;
                context.collisionNormal = contact.normal;
            },
            isAnnounced);
    }
}

void Game::ProcessTouchedObjects(RavuScriptRef& script, const RavuScriptActivation& activation,
                                 const std::vector<CollisionData>& contacts) {
    for (size_t n = 0; n < contacts.size(); ++n) {
        CollisionData contact = contacts[n];
        if (!Match(activation.Value(0), activation.Value(1), *activationContext, contact)) continue;
        Fire(script, [&](RavuScriptContext& context) {
            context.sourceObjectRef = contact.sourceObjectRef;
            context.collidedObjectRef = contact.collidedObjectRef;
        });
    }
}

void Game::ProcessGroupUp(RavuScriptRef& script, const RavuScriptActivation& activation) {
    const RavuValue& place = activation.Value(0);
    for (size_t n = 0; n < collisionStay.size(); ++n) {
        RavuObjectRef* character = collisionStay[n].sourceObjectRef;
        RavuObjectRef* object = collisionStay[n].collidedObjectRef;
        if (!IsCharacter(*character) || !place.IsValidObject(*activationContext, object)) {
            std::swap(character, object);
            if (!IsCharacter(*character) || !place.IsValidObject(*activationContext, object)) continue;
        }
        if (!IsTeamInside(*object, otherCharacters)) continue;
        Fire(
            script,
            [&](RavuScriptContext& context) {
                context.sourceObjectRef = character;
                context.collidedObjectRef = object;
            },
            true);
    }
}

void Game::ProcessIncidents(RavuScriptRef& script, const RavuScriptActivation& activation,
                            GameIncidentType type) {
    // Scripts that start here may report more, which this step leaves alone: they could go on for ever.
    for (size_t n = 0, count = incidents.size(); n < count && n < incidents.size(); ++n) {
        const GameIncident incident = incidents[n];
        if (incident.type != type) continue;
        if (!activation.Value(0).IsValidObject(*activationContext, incident.sourceObjectRef)) continue;
        Fire(script, [&](RavuScriptContext& context) {
            context.sourceObjectRef = incident.sourceObjectRef;
            // Conditions don't see the damage: levels are built on that.
            if (&context != activationContext->scriptContext) context.damageAmount = incident.damageAmount;
        });
    }
}

void Game::ProcessPointers(RavuScriptRef& script, const RavuScriptActivation& activation,
                           GameInputTouchState state) {
    int32_t selected = activation.Value(0).GetInt(*activationContext);
    auto test = [&](int32_t index, const GameInputTouch& touch) {
        if ((selected != 0 && selected != index) || touch.state != state) return;
        Fire(script, [index](RavuScriptContext& context) { context.pointerIndex = index; });
    };
    test(1, inputState.touch);
    test(2, inputState.secondaryTouch);
}

// --- Running instances

RavuScriptInstance* Game::ActivateScript(RavuScriptRef& script,
                                         std::unique_ptr<RavuScriptInstance> instance) {
    return Start(script, std::move(instance), false);
}

RavuScriptInstance* Game::Start(RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance,
                                bool isAnnounced) {
    try {
        instance->Initialize(*this, script.script);
        instance->Update();
    } catch (...) {
        LogScriptError(instance->context, "script activation error: " + Log::CurrentException());
        Pool::Free(std::move(instance));
        return nullptr;
    }
    ++script.activationCount;
    RavuScriptInstance* started = instance.get();
    if (!instance->finished) runningScripts.push_back(std::move(instance));
    // Told while the instance still holds its data, whether or not it runs on.
    if (isAnnounced) OnActivateRavuScript.Raise(*started);
    if (!instance) return started;
    Pool::Free(std::move(instance));
    return nullptr;
}

void Game::ActivateScript(int32_t scriptId, int32_t collidedObjectId) {
    auto* script = scripts.Find(scriptId);
    if (!script || !IsReady(**script)) return;
    auto instance = Pool::Get<RavuScriptInstance>();
    instance->context.Reset();
    instance->context.collidedObjectRef = GetRavuObject(collidedObjectId);
    ActivateScript(**script, std::move(instance));
}

void Game::ProcessRunningScripts(float dt) {
    scriptLoad.runningActions = 0;
    GameScript::ForgetWork(scriptLoad);
    for (size_t n = 0; n < runningScripts.size();) {
        RavuScriptInstance& instance = *runningScripts[n];
        try {
            instance.Step(dt);
            instance.Update();
        } catch (...) {
            LogScriptError(instance.context, "script error: " + Log::CurrentException());
            instance.finished = true;
        }
        if (!instance.finished) {
            ++n;
            continue;
        }
        Pool::Free(std::move(runningScripts[n]));
        runningScripts.erase(runningScripts.begin() + std::ptrdiff_t(n));
    }
}

void Game::DropRunningScripts() {
    for (std::unique_ptr<RavuScriptInstance>& instance : runningScripts) Pool::Free(std::move(instance));
    runningScripts.clear();
    scriptLoad.reportedErrors = 0;
    scriptLoad.startedWork = 0;
    scriptLoad.exhausted = false;
}

void Game::DisableScript(const RavuScriptActionContext& context) {
    auto disable = [this](int32_t id) {
        if (auto* script = scripts.Find(id)) (*script)->disabled = true;
        for (const std::unique_ptr<RavuScriptInstance>& instance : runningScripts) {
            if (instance->context.script->id == id) instance->finished = true;
        }
    };
    const RavuScript& disabled = *context.scriptContext->script;
    disable(disabled.id);
    // A function would be called again by the script that was triggered.
    if (context.scriptContext->root) disable(context.scriptContext->root->script->id);
    if (stage) stage->ShowMessage("Script " + disabled.name + " disabled: process time too long");
}

void Game::StopScript(int32_t scriptId) {
    for (const std::unique_ptr<RavuScriptInstance>& instance : runningScripts) {
        if (instance->context.script->id == scriptId) instance->finished = true;
        instance->StopScriptInChildren(scriptId);
    }
}

int32_t Game::GetRunningScriptCount() const {
    if (levelData && levelData->ravuLevel) return int32_t(runningScripts.size());
    int32_t count = 0;
    for (const Entity* entity : entities) count += entity->runningScriptCount;
    return count;
}

// --- Registration

RavuScriptRef* Game::LoadRavuScript(std::shared_ptr<RavuScript> script) {
    auto ref = std::make_unique<RavuScriptRef>();
    ref->id = script->id;
    ref->script = std::move(script);
    RavuScriptRef* loaded = ref.get();
    scripts.Set(loaded->id, std::move(ref));
    return loaded;
}

RavuVariableInstance* Game::LoadVariable(std::shared_ptr<RavuVariable> variable) {
    auto instance = Pool::Get<RavuVariableInstance>();
    instance->Initialize(variable);
    RavuVariableInstance* loaded = instance.get();
    variables.Set(variable->id, std::move(instance));
    return loaded;
}

std::unique_ptr<RavuScriptRef> Game::RemoveScript(int32_t scriptId) {
    auto* script = scripts.Find(scriptId);
    std::unique_ptr<RavuScriptRef> removed = script ? std::move(*script) : nullptr;
    scripts.Remove(scriptId);
    return removed;
}

std::unique_ptr<RavuVariableInstance> Game::RemoveVariable(int32_t variableId) {
    auto* variable = variables.Find(variableId);
    std::unique_ptr<RavuVariableInstance> removed = variable ? std::move(*variable) : nullptr;
    variables.Remove(variableId);
    return removed;
}

// --- What scripts ask for

void Game::SetSound(std::string id) {
    soundId = std::move(id);
    soundFrames = EPHEMERAL_STATE_FRAMES;
}

void Game::SetMusic(std::string id) {
    musicId = std::move(id);
    musicFrames = EPHEMERAL_STATE_FRAMES;
}

void Game::SetGameText(std::string text, float duration) {
    gameText = std::move(text);
    gameTextDuration = duration;
    gameTextFrames = EPHEMERAL_STATE_FRAMES;
}

void Game::ShowDialog(const std::string& text, Vector2 position, bool reverseDirection, float duration) {
    if (stage) stage->ShowDialog(text, position, reverseDirection, duration);
}

void Game::StopScriptSounds() {
    for (int32_t id : audioInstanceIds) {
        if (stage) stage->StopSound(id, 0);
    }
    audioInstanceIds.clear();
    lastAudioInstanceId = 0;
}

void Game::MarkRavuObjectUpdated(RavuObjectRef& object, RavuObjectUpdate update) {
    RavuObjectUpdate& marked = updatedObjects[&object];
    marked = marked | update;
}

void Game::UpdateObjectTag(RavuObjectRef& object, std::string_view tag, std::string_view previousTag) {
    if (!previousTag.empty()) {
        if (auto* objects = parts->objectsByTag.Find(previousTag)) std::erase(*objects, &object);
    }
    if (!tag.empty()) parts->objectsByTag[tag].push_back(&object);
}

void Game::LogScriptError(std::string_view source, std::string_view error) const {
    if (scriptLoad.reportedErrors++ >= MOST_REPORTED_ERRORS) return;
    Log::Info("script " + std::string(source) + ": " + std::string(error));
}
void Game::LogScriptError(const RavuScriptContext& context, std::string_view error) const {
    LogScriptError(context.script ? context.script->name : "", error);
}
void Game::LogScriptError(const RavuScriptActionContext& context, std::string_view error) const {
    LogScriptError(*context.scriptContext, error);
}
void Game::LogScriptError(const GameScript& script, std::string_view error) const {
    LogScriptError(script.name, error);
}

}
