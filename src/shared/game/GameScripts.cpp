// A trigger's test finds what made it fire; each finding is a Firing. The condition of the script is
// evaluated with it, and then an instance starts with the same data.
#include "src/shared/game/GameScripts.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/physics/Collider.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameStage.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/game/scripts/DrawnValues.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

namespace {

using Trigger = RavuScriptActivationType;

// Triggers that fire when something happened to an object, and what that is.
constexpr std::optional<GameIncidentType> IncidentOf(Trigger type) {
    // Both enums must list these values in the same order without gaps, as the incident is found
    // by subtraction: OBJECT_ACTIVATE gives incident 0, the trigger after it gives 1. The
    // slingshot triggers are matched by name instead.
    if (type >= Trigger::OBJECT_ACTIVATE && type <= Trigger::PLAYER_GRAVITY_PORTAL_HIT) {
        return GameIncidentType(int32_t(type) - int32_t(Trigger::OBJECT_ACTIVATE));
    }
    if (type == Trigger::PLAYER_SLINGSHOT_START) return GameIncidentType::PLAYER_SLINGSHOT_START;
    if (type == Trigger::PLAYER_SLINGSHOT_END) return GameIncidentType::PLAYER_SLINGSHOT_END;
    return std::nullopt;
}
// Three points along the range are compared while compiling. A value inserted before one of them
// in just one of the enums shifts the numbers and stops the build.
static_assert(IncidentOf(Trigger::OBJECT_REVIVE) == GameIncidentType::OBJECT_REVIVE);
static_assert(IncidentOf(Trigger::PLAYER_JUMP) == GameIncidentType::PLAYER_JUMP);
static_assert(IncidentOf(Trigger::PLAYER_GRAVITY_PORTAL_HIT) == GameIncidentType::PLAYER_GRAVITY_PORTAL_HIT);

// Scripts that answer each other could set off more in every step.
constexpr size_t MOST_PASSED_ON = 1000;

bool IsCharacter(const RavuObjectRef& object) {
    return object.prefab->info->type == RavuPrefabType::CHARACTER;
}

// The contact as the two filters want to see it: as it was reported, or from the other side. False: neither.
bool Match(
    const RavuValue& source, const RavuValue& collided, const RavuScriptActionContext& context,
    CollisionData& contact) {
    // The order as reported goes first, so a contact that fits both ways is not turned around.
    if (source.IsValidObject(context, contact.sourceObjectRef) &&
        collided.IsValidObject(context, contact.collidedObjectRef)) {
        return true;
    }
    if (!source.IsValidObject(context, contact.collidedObjectRef) ||
        !collided.IsValidObject(context, contact.sourceObjectRef)) {
        return false;
    }
    // Changes the caller's contact, which is why callers pass a copy. If A touched B with normal
    // (0, 1) and the filters want B as the source, the contact becomes B touching A with normal
    // (0, -1).
    std::swap(contact.sourceObjectRef, contact.collidedObjectRef);
    contact.normal = -contact.normal;
    return true;
}

// Whether every other player of the team stands in the object.
bool IsTeamInside(const RavuObjectRef& object, const std::vector<Ref<CharacterEntity>>& others) {
    // Players who are gone or inactive don't hold up the others, and with no other players the
    // answer is true. For the rest, it is enough that one collider of the object contains their
    // position.
    return std::ranges::all_of(others, [&](const Ref<CharacterEntity>& other) {
        if (!other || !other->object->IsActiveInTree()) return true;
        return std::ranges::any_of(object.colliders, [&](const Ref<Collider>& collider) {
            return collider && collider->Contains(other->pos);
        });
    });
}

}

GameScripts::GameScripts(Game& game) : game(game) {
    // Two contexts, so that resetting a variable doesn't disturb the data of the trigger being
    // tested. The one for triggers is written anew for each activation; the one for variables is
    // given nothing but the game.
    activationContext.scriptContext = &activationScriptContext;
    variableContext.scriptContext = &variableScriptContext;
    activationScriptContext.game = variableScriptContext.game = &game;
}

GameScripts::~GameScripts() = default;

// Begins a new attempt with the same scripts. levelStartOnceDone is left as it is, so
// LEVEL_START_ONCE doesn't fire again until Clear has been called.
void GameScripts::Reset() {
    for (auto& [id, script] : all) {
        script->disabled = false;
        script->activationCount = 0;
        script->activationTimer = 0;
    }
    DropRunning();
    ResetVariables();
}

void GameScripts::ResetVariables() {
    for (auto& [id, variable] : variables) Reset(*variable);
}

// An error is logged and goes no further, so one broken variable doesn't keep the others from
// being reset.
void GameScripts::Reset(RavuVariableInstance& variable) {
    try {
        variable.Reset(variableContext);
    } catch (...) {
        game.LogScriptError(variableContext, "variable error: " + Log::CurrentException());
    }
}

void GameScripts::SeedVariables(int64_t seed) {
    const DrawnValues drawn(variables);
    // How often chance is asked for a value may hang on one drawn further down. That one doesn't begin with
    // what the last attempt has drawn, but with what this seed gives it.
    game.random = SeededRandom(seed);
    // This first pass only replaces what the last attempt left behind. The results that count come
    // from the pass after it.
    for (RavuVariableInstance* variable : drawn.all) Reset(*variable);
    // The same seed again, so that the second pass draws from the beginning of the sequence and
    // not from where the first one stopped.
    game.random = SeededRandom(seed);
    ResetVariables();
    // Not seeded again: these go on drawing where the pass over the variables ended.
    for (RavuVariableInstance* variable : drawn.late) Reset(*variable);
}

void GameScripts::Clear() {
    DropRunning();
    all.Clear();
    for (auto& [id, variable] : variables) {
        variable->Clear();
        // Moving leaves null pointers in the list, so it has to be emptied right after the loop.
        Pool::Free(std::move(variable));
    }
    variables.Clear();
    levelStartOnceDone = hasChangedMusic = false;
    // It may point to objects that are about to go.
    activationScriptContext.Reset();
    // Set again after the reset, as ProcessActivation does too.
    activationScriptContext.game = &game;
}

// Tests the condition with what fired the trigger, and starts an instance with the same. `setData` writes it
// into a context. Gives the instance if it still runs.
template <class SetData>
void GameScripts::Fire(RavuScriptRef& script, SetData&& setData, bool isAnnounced) {
    // setData runs twice, here for the condition and below for the new instance. It must therefore
    // not move anything out of what it captures.
    setData(activationScriptContext);
    // If the condition throws, the error is caught in ProcessActivation, and what else this
    // activation would have found in this step is skipped.
    if (!script.script->condition->GetBool(activationContext)) return;
    auto instance = Pool::Get<RavuScriptInstance>();
    // Instances come from a pool and may still hold the data of an earlier run.
    instance->context.Reset();
    setData(instance->context);
    Start(script, std::move(instance), isAnnounced);
}

// --- When scripts start

void GameScripts::ProcessLevelStart() {
    // Goes by index and reads the size each time, so that entities added by a start script don't
    // break the loop and get their turn too.
    for (size_t n = 0; n < game.entities.size(); ++n) {
        Entity& entity = *game.entities[n];
        if (entity.startScriptId.empty()) continue;
        if (auto* script = game.levelData->scripts.Find(entity.startScriptId)) entity.RunScript(*script, {});
    }
    for (auto& [id, script] : all) {
        if (!IsReady(*script)) continue;
        for (const std::shared_ptr<RavuScriptActivation>& activation : script->script->activations) {
            bool fires = activation->type == Trigger::LEVEL_START ||
                         (activation->type == Trigger::LEVEL_START_ONCE && !levelStartOnceDone);
            if (fires) ProcessActivation(*script, *activation, 0);
        }
    }
    // Set only after the loop. Set inside it, the first script with LEVEL_START_ONCE would keep
    // the others from firing.
    levelStartOnceDone = true;
}

// What the scripts that start here set off themselves is for the next step. So all hear of it, wherever they
// stand in the list.
void GameScripts::ProcessActivations(float dt) {
    // The own list was emptied at the end of the last call, so the game gets an empty one in
    // exchange. What happens from here on is collected there for the next step.
    incidents.swap(game.incidents);
    // Copied once, so that each script in this pass is tested against the same state even if one
    // of them changes it.
    logicState = game.logicState;
    for (auto& [id, script] : all) {
        if (!IsReady(*script)) continue;
        for (const std::shared_ptr<RavuScriptActivation>& activation : script->script->activations) {
            if (activation->type != Trigger::LEVEL_START && activation->type != Trigger::LEVEL_START_ONCE) {
                ProcessActivation(*script, *activation, dt);
            }
        }
    }
    incidents.clear();
    // Keeps the oldest 1000 and drops the rest.
    if (game.incidents.size() > MOST_PASSED_ON) game.incidents.resize(MOST_PASSED_ON);
    // Stores the copy, not the state the game has now. If a script ends the level during this
    // pass, PLAYING is stored, and the next step sees ENDING after PLAYING and fires LEVEL_END.
    game.prevLogicState = logicState;
}

bool GameScripts::IsReady(const RavuScriptRef& script) const {
    // A limit below 1 means no limit. With a limit of 3, the script is ready at counts 0, 1 and 2
    // and no longer at 3.
    int32_t limit = script.script->maxActivationCount;
    return !script.disabled && (limit < 1 || script.activationCount < limit);
}

void GameScripts::ProcessActivation(RavuScriptRef& script, const RavuScriptActivation& activation, float dt) {
    RavuScriptContext& context = activationScriptContext;
    // Emptied for each activation, so that objects or contact data of the previous trigger don't
    // show up in this one. The script is set before anything can throw, since the log takes the
    // name from here.
    context.Reset();
    context.game = &game;
    context.script = script.script;
    try {
        if (std::optional<GameIncidentType> incident = IncidentOf(activation.type)) {
            ProcessIncidents(script, activation, *incident);
        } else {
            ProcessTrigger(script, activation, dt);
        }
    } catch (...) {
        // Caught for each activation, so that a failing script doesn't stop those after it.
        game.LogScriptError(context, "script activation error: " + Log::CurrentException());
    }
}

void GameScripts::ProcessTrigger(RavuScriptRef& script, const RavuScriptActivation& activation, float dt) {
    auto fireIf = [&](bool fires) {
        if (fires) Fire(script, [](RavuScriptContext&) {});
    };
    int32_t side = game.inputState.direction;
    switch (activation.type) {
        case Trigger::LEVEL_START:
        case Trigger::LEVEL_START_ONCE:
        case Trigger::EVERY_FRAME:
            return fireIf(true);
        case Trigger::EVERY_INTERVAL:
            return ProcessInterval(script, activation, dt);
        case Trigger::COLLISION_ENTER:
            return ProcessContacts(script, activation, game.collisionEnter, true);
        case Trigger::COLLISION_STAY:
            return ProcessContacts(script, activation, game.collisionStay, false);
        case Trigger::COLLISION_EXIT:
            return ProcessContacts(script, activation, game.collisionExit, true);
        case Trigger::COOP_GROUP_UP:
            return ProcessGroupUp(script, activation);
        case Trigger::PLAYER_INPUT_ON_OBJECT:
            // Contacts that already last count only in the step of the press. New contacts also
            // count while the input is held, so sliding onto an object with the finger down fires
            // when it is reached, and not again in each step on it.
            if (game.inputDown) ProcessTouchedObjects(script, activation, game.collisionStay);
            if (game.inputDown || game.inputHeld)
                ProcessTouchedObjects(script, activation, game.collisionEnter);
            return;
        case Trigger::INPUT_DOWN:
            return fireIf(game.inputDown);
        case Trigger::INPUT_DOWN_LEFT:
            return fireIf(game.inputDown && side == -1);
        case Trigger::INPUT_DOWN_RIGHT:
            return fireIf(game.inputDown && side == 1);
        case Trigger::INPUT_HELD:
            return fireIf(game.inputHeld);
        case Trigger::INPUT_HELD_LEFT:
            return fireIf(game.inputHeld && side == -1);
        case Trigger::INPUT_HELD_RIGHT:
            return fireIf(game.inputHeld && side == 1);
        case Trigger::INPUT_RELEASED:
            return fireIf(game.inputReleased);
        case Trigger::INPUT_RELEASED_LEFT:
            // Uses the side the game has kept, not the current direction as the triggers for
            // pressing and holding do.
            return fireIf(game.inputReleased && game.heldSide == -1);
        case Trigger::INPUT_RELEASED_RIGHT:
            return fireIf(game.inputReleased && game.heldSide == 1);
        case Trigger::LEVEL_END:
            return fireIf(
                logicState == GameLogicState::ENDING && game.prevLogicState == GameLogicState::PLAYING);
        case Trigger::LEVEL_COUNTDOWN_END:
            return fireIf(
                logicState == GameLogicState::PLAYING && game.prevLogicState == GameLogicState::STARTING);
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

void GameScripts::ProcessInterval(RavuScriptRef& script, const RavuScriptActivation& activation, float dt) {
    // A timer at 0 has not been started. The first call only sets it and doesn't fire, so the
    // script waits one full interval. With an interval of 1 and steps of 0.4 the timer goes 1,
    // 0.6, 0.2, -0.2, and the fourth call fires.
    bool hasRun = script.activationTimer > 0;
    if (hasRun) script.activationTimer -= dt;
    if (script.activationTimer > 0) return;
    if (hasRun) Fire(script, [](RavuScriptContext&) {});
    // Evaluated anew for each round, so the interval may change during a run. The time by which
    // the last round was overshot is not carried over. With 0 or less the timer is never above 0,
    // and the script doesn't fire.
    script.activationTimer = activation.Value(0).GetFloat(activationContext);
}

void GameScripts::ProcessContacts(
    RavuScriptRef& script, const RavuScriptActivation& activation, const std::vector<CollisionData>& contacts,
    bool isAnnounced) {
    // The list belongs to the game. Going by index and working on a copy keeps this valid if a
    // script started here adds contacts and the vector moves its memory.
    for (size_t n = 0; n < contacts.size(); ++n) {
        CollisionData contact = contacts[n];
        if (!Match(activation.Value(0), activation.Value(1), activationContext, contact)) continue;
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

void GameScripts::ProcessTouchedObjects(
    RavuScriptRef& script, const RavuScriptActivation& activation,
    const std::vector<CollisionData>& contacts) {
    for (size_t n = 0; n < contacts.size(); ++n) {
        CollisionData contact = contacts[n];
        if (!Match(activation.Value(0), activation.Value(1), activationContext, contact)) continue;
        // Unlike ProcessContacts, this passes on the two objects but no point or normal.
        Fire(script, [&](RavuScriptContext& context) {
            context.sourceObjectRef = contact.sourceObjectRef;
            context.collidedObjectRef = contact.collidedObjectRef;
        });
    }
}

void GameScripts::ProcessGroupUp(RavuScriptRef& script, const RavuScriptActivation& activation) {
    const RavuValue& place = activation.Value(0);
    for (size_t n = 0; n < game.collisionStay.size(); ++n) {
        RavuObjectRef* character = game.collisionStay[n].sourceObjectRef;
        RavuObjectRef* object = game.collisionStay[n].collidedObjectRef;
        // A contact may name its two sides in either order. If the first reading fails, the roles
        // are swapped and tested once more; between two characters, the place decides which one is
        // taken as the object.
        if (!IsCharacter(*character) || !place.IsValidObject(activationContext, object)) {
            std::swap(character, object);
            if (!IsCharacter(*character) || !place.IsValidObject(activationContext, object)) continue;
        }
        // Tested for each contact, so a script can fire several times in a step if several
        // contacts fit.
        if (!IsTeamInside(*object, game.otherCharacters)) continue;
        Fire(
            script,
            [&](RavuScriptContext& context) {
                context.sourceObjectRef = character;
                context.collidedObjectRef = object;
            },
            true);
    }
}

void GameScripts::ProcessIncidents(
    RavuScriptRef& script, const RavuScriptActivation& activation, GameIncidentType type) {
    // A plain loop over references is fine here: incidents set off by the scripts go to the game's
    // list, not to this one.
    for (const GameIncident& incident : incidents) {
        if (incident.type != type) continue;
        if (!activation.Value(0).IsValidObject(activationContext, incident.sourceObjectRef)) continue;
        Fire(script, [&](RavuScriptContext& context) {
            context.sourceObjectRef = incident.sourceObjectRef;
            // Conditions don't see the damage: levels are built on that.
            if (&context != activationContext.scriptContext) context.damageAmount = incident.damageAmount;
        });
    }
}

void GameScripts::ProcessPointers(
    RavuScriptRef& script, const RavuScriptActivation& activation, GameInputTouchState state) {
    int32_t selected = activation.Value(0).GetInt(activationContext);
    auto test = [&](int32_t index, const GameInputTouch& touch) {
        // 0 selects both pointers, 1 the first touch and 2 the second; other numbers match
        // nothing. With 0 the script fires twice in a step if both touches are in the wanted
        // state.
        if ((selected != 0 && selected != index) || touch.state != state) return;
        Fire(script, [index](RavuScriptContext& context) { context.pointerIndex = index; });
    };
    test(1, game.inputState.touch);
    test(2, game.inputState.secondaryTouch);
}

// --- Running instances

RavuScriptInstance* GameScripts::Activate(
    RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance) {
    // Tests neither the condition nor the activation limit. That is left to the caller.
    return Start(script, std::move(instance), false);
}

RavuScriptInstance* GameScripts::Start(
    RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance, bool isAnnounced) {
    try {
        instance->Initialize(game, script.script);
        // The first update happens right away, so a script without any waiting can be finished
        // before it gets into the list of running ones.
        instance->Update();
    } catch (...) {
        game.LogScriptError(instance->context, "script activation error: " + Log::CurrentException());
        RavuScriptInstance::Free(std::move(instance));
        return nullptr;
    }
    // Counted only after a start without errors, so a failed one doesn't use up the limit.
    ++script.activationCount;
    // Taken before the move below, which leaves `instance` null if the script runs on. That null
    // is also what tells the two cases apart after the announcement: a finished instance is still
    // held here and has to be freed.
    RavuScriptInstance* started = instance.get();
    if (!instance->finished) running.push_back(std::move(instance));
    // Told while the instance still holds its data, whether or not it runs on.
    if (isAnnounced) game.OnActivateRavuScript.Raise(*started);
    if (!instance) return started;
    RavuScriptInstance::Free(std::move(instance));
    return nullptr;
}

void GameScripts::Activate(int32_t scriptId, int32_t collidedObjectId) {
    auto* script = all.Find(scriptId);
    // The list holds owning pointers and Find gives a pointer to one of them, hence the double
    // dereference.
    if (!script || !IsReady(**script)) return;
    auto instance = Pool::Get<RavuScriptInstance>();
    instance->context.Reset();
    instance->context.collidedObjectRef = game.GetRavuObject(collidedObjectId);
    Activate(**script, std::move(instance));
}

void GameScripts::ProcessRunning(float dt) {
    load.runningActions = 0;
    GameScript::ForgetWork(load);
    // Scripts started during an update are appended and so still get their turn in this pass.
    for (size_t n = 0; n < running.size();) {
        // Refers to the instance itself, not to its place in the vector, so it stays valid when
        // the vector grows during the update.
        RavuScriptInstance& instance = *running[n];
        try {
            instance.Step(dt);
            instance.Update();
        } catch (...) {
            game.LogScriptError(instance.context, "script error: " + Log::CurrentException());
            // An instance that has thrown is not continued. It is removed below like one that
            // ended normally.
            instance.finished = true;
        }
        if (!instance.finished) {
            ++n;
            continue;
        }
        RavuScriptInstance::Free(std::move(running[n]));
        // Erasing keeps the order of the others. The next instance moves to place n, which is why
        // n isn't raised in this case.
        running.erase(running.begin() + std::ptrdiff_t(n));
    }
}

void GameScripts::DropRunning() {
    for (std::unique_ptr<RavuScriptInstance>& instance : running)
        RavuScriptInstance::Free(std::move(instance));
    running.clear();
    sleepers.Clear();
    load.runningActions = 0;
    load.heldBytes = 0;
    // Variables outlive the running instances, so the sum starts again with what they hold.
    for (const auto& [id, variable] : variables) load.heldBytes += variable->Bytes();
    load.running.clear();
    load.runningWork = 0;
    // From here on, LogScriptError writes up to its limit again.
    load.reportedErrors = 0;
    load.startedWork = 0;
    load.exhausted = false;
}

void GameScripts::Disable(const RavuScriptActionContext& context, std::string_view reason) {
    auto disable = [this](int32_t id) {
        if (auto* script = all.Find(id)) (*script)->disabled = true;
        for (const std::unique_ptr<RavuScriptInstance>& instance : running) {
            // Only marked, not removed: the call may come from an action of one of these
            // instances, which must still exist when it returns. ProcessRunning frees them when it
            // gets to them.
            if (instance->context.script->id == id) instance->finished = true;
        }
    };
    const RavuScript& disabled = *context.scriptContext->script;
    disable(disabled.id);
    // A function would be called again by the script that was triggered.
    if (context.scriptContext->root) disable(context.scriptContext->root->script->id);
    if (game.stage) game.stage->ShowMessage("Script " + disabled.name + " disabled: " + std::string(reason));
}

// Stops what runs now, including runs of this script inside other instances. The script isn't
// disabled, so its triggers can start it again. Instances are only marked here too, and
// ProcessRunning takes them out.
void GameScripts::Stop(int32_t scriptId) {
    for (const std::unique_ptr<RavuScriptInstance>& instance : running) {
        if (instance->context.script->id == scriptId) instance->finished = true;
        instance->StopScriptInChildren(scriptId);
    }
}

// --- Registration

RavuScriptRef* GameScripts::LoadScript(std::shared_ptr<RavuScript> script) {
    auto ref = std::make_unique<RavuScriptRef>();
    // Read before the script is moved into the reference on the next line.
    ref->id = script->id;
    ref->script = std::move(script);
    RavuScriptRef* loaded = ref.get();
    all.Set(loaded->id, std::move(ref));
    return loaded;
}

RavuVariableInstance* GameScripts::LoadVariable(std::shared_ptr<RavuVariable> variable) {
    auto instance = Pool::Get<RavuVariableInstance>();
    instance->Initialize(variable);
    // The plain pointer is taken before ownership goes to the list, and stays good because only
    // the owning pointer moves, not the instance.
    RavuVariableInstance* loaded = instance.get();
    variables.Set(variable->id, std::move(instance));
    return loaded;
}

std::unique_ptr<RavuScriptRef> GameScripts::RemoveScript(int32_t scriptId) {
    auto* script = all.Find(scriptId);
    // Moved out before the entry is removed, as removing it would otherwise destroy the script.
    // Instances that are already running are not stopped by this.
    std::unique_ptr<RavuScriptRef> removed = script ? std::move(*script) : nullptr;
    all.Remove(scriptId);
    return removed;
}

std::unique_ptr<RavuVariableInstance> GameScripts::RemoveVariable(int32_t variableId) {
    auto* variable = variables.Find(variableId);
    // The instance goes to the caller with its value and, unlike in Clear, not back to the pool.
    // An unknown id gives null.
    std::unique_ptr<RavuVariableInstance> removed = variable ? std::move(*variable) : nullptr;
    variables.Remove(variableId);
    return removed;
}

}
