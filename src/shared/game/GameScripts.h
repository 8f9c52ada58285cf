// The scripts of an object level in a running game: which of them start in a step, and those that run.
//
// A trigger's test finds what made it fire. The condition of the script is evaluated with it, and then an
// instance starts with the same data.
#pragma once

#include <memory>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/object/Sleepers.h"
#include "src/shared/game/GameIncident.h"
#include "src/shared/game/GameInputState.h"
#include "src/shared/game/GameState.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/game/scripts/ScriptLoad.h"

namespace Brastel {

class Game;

// A script of the level, as the running game knows it.
struct RavuScriptRef {
    int32_t id = 0;
    std::shared_ptr<RavuScript> script;
    bool disabled = false;        // until the next reset: it ran too long
    int32_t activationCount = 0;  // since the last reset
    float activationTimer = 0;    // seconds to the next start by an interval
};

class GameScripts {
public:
    explicit GameScripts(Game& game);
    ~GameScripts();

    void Reset();  // at the start of a run
    // After that, as the first values of variables may be drawn by chance.
    void SeedVariables(int64_t seed);
    void Clear();  // with the level

    void ProcessLevelStart();
    void ProcessRunning(float dt);
    void ProcessActivations(float dt);
    // Starts an instance whose context is filled. Null when it has ended or failed.
    RavuScriptInstance* Activate(RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance);
    // On behalf of another player: unknown ids do nothing.
    void Activate(int32_t scriptId, int32_t collidedObjectId);
    void Disable(const RavuScriptActionContext& context, std::string_view reason);
    void Stop(int32_t scriptId);

    RavuScriptRef* LoadScript(std::shared_ptr<RavuScript> script);
    RavuVariableInstance* LoadVariable(std::shared_ptr<RavuVariable> variable);
    std::unique_ptr<RavuScriptRef> RemoveScript(int32_t scriptId);
    std::unique_ptr<RavuVariableInstance> RemoveVariable(int32_t variableId);

    OrderedMap<int32_t, std::unique_ptr<RavuScriptRef>> all;
    OrderedMap<int32_t, std::unique_ptr<RavuVariableInstance>> variables;
    std::vector<std::unique_ptr<RavuScriptInstance>> running;  // in the order of their starts
    bool levelStartOnceDone = false;
    bool hasChangedMusic = false;  // until whoever shows the game plays the level's own again
    ScriptLoad load;
    Sleepers sleepers;  // tile scripts that wait; each step is a turn

private:
    bool IsReady(const RavuScriptRef& script) const;
    void ProcessActivation(RavuScriptRef& script, const RavuScriptActivation& activation, float dt);
    void ProcessTrigger(RavuScriptRef& script, const RavuScriptActivation& activation, float dt);
    void ProcessInterval(RavuScriptRef& script, const RavuScriptActivation& activation, float dt);
    void ProcessContacts(
        RavuScriptRef& script, const RavuScriptActivation& activation,
        const std::vector<CollisionData>& contacts, bool isAnnounced);
    void ProcessTouchedObjects(
        RavuScriptRef& script, const RavuScriptActivation& activation,
        const std::vector<CollisionData>& contacts);
    void ProcessGroupUp(RavuScriptRef& script, const RavuScriptActivation& activation);
    void ProcessIncidents(
        RavuScriptRef& script, const RavuScriptActivation& activation, GameIncidentType type);
    void ProcessPointers(
        RavuScriptRef& script, const RavuScriptActivation& activation, GameInputTouchState state);
    template <class SetData>
    void Fire(RavuScriptRef& script, SetData&& setData, bool isAnnounced = false);
    RavuScriptInstance* Start(
        RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance, bool isAnnounced);
    void DropRunning();
    void ResetVariables();
    void Reset(RavuVariableInstance& variable);

    Game& game;
    RavuScriptContext activationScriptContext, variableScriptContext;
    RavuScriptActionContext activationContext;  // in which conditions of triggers are tested
    RavuScriptActionContext variableContext;    // in which variables get their first values

    // What the triggers of a step hear of.
    std::vector<GameIncident> incidents;
    GameLogicState logicState{};
};

}
