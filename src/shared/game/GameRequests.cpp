// What scripts ask of the game, and what others ask of its scripts.
#include <algorithm>

#include "engine/base/Log.h"
#include "src/shared/game/GameParts.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/GameStage.h"
#include "src/shared/level/scripts/GameScript.h"

namespace Brastel {

namespace {
constexpr int32_t MOST_REPORTED_ERRORS = 100;  // in one run; a script could fail in every step
}

// --- For its scripts

void Game::SetSound(std::string id) {
    soundId = std::move(id);
    // The count begins anew with each call, also when the id is the same as before.
    soundFrames = EPHEMERAL_STATE_FRAMES;
}

void Game::SetMusic(std::string id) {
    musicId = std::move(id);
    musicFrames = EPHEMERAL_STATE_FRAMES;
    // Outlives GameScripts::Reset; only GameScripts::Clear takes it back.
    scripts->hasChangedMusic = true;
}

void Game::SetGameText(std::string text, float duration) {
    gameText = std::move(text);
    gameTextDuration = duration;
    gameTextFrames = EPHEMERAL_STATE_FRAMES;
}

void Game::ShowDialog(const std::string& text, Vector2 position, bool reverseDirection, float duration) {
    if (stage) stage->ShowDialog(text, position, reverseDirection, duration);
}

// Without a stage there is nothing to stop, but the ids are forgotten all the same, and the next
// sound counts from 0 again.
void Game::StopScriptSounds() {
    for (int32_t id : audioInstanceIds) {
        if (stage) stage->StopSound(id, 0);
    }
    audioInstanceIds.clear();
    lastAudioInstanceId = 0;
}

void Game::LogScriptError(std::string_view source, std::string_view error) const {
    // Counts first and compares the old value, so reports 0 to 99 are written and the 101st is
    // dropped. DropRunning sets the count back. The method can be const because the count lies
    // behind the scripts pointer.
    if (scripts->load.reportedErrors++ >= MOST_REPORTED_ERRORS) return;
    Log::Info("script " + std::string(source) + ": " + std::string(error));
}
void Game::LogScriptError(const RavuScriptContext& context, std::string_view error) const {
    // There may be no script: the context in which variables are reset is only given a game. Such
    // errors are logged with an empty source.
    LogScriptError(context.script ? context.script->name : "", error);
}
void Game::LogScriptError(const RavuScriptActionContext& context, std::string_view error) const {
    LogScriptError(*context.scriptContext, error);
}
void Game::LogScriptError(const GameScript& script, std::string_view error) const {
    LogScriptError(script.name, error);
}

// --- Of its scripts

void Game::ProcessLevelStartScriptActivations() { scripts->ProcessLevelStart(); }
void Game::ProcessRunningScripts(float dt) { scripts->ProcessRunning(dt); }
void Game::ProcessScriptActivations(float dt) { scripts->ProcessActivations(dt); }

// Gives null if the instance failed or was already finished after its first update, so the result
// must be tested before use.
RavuScriptInstance* Game::ActivateScript(
    RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance) {
    return scripts->Activate(script, std::move(instance));
}
// Does nothing if the id is unknown, or if the script is disabled or has used up its activations.
// The script's condition is not asked.
void Game::ActivateScript(int32_t scriptId, int32_t collidedObjectId) {
    scripts->Activate(scriptId, collidedObjectId);
}
void Game::DisableScript(const RavuScriptActionContext& context, std::string_view reason) {
    scripts->Disable(context, reason);
}
void Game::StopScript(int32_t scriptId) { scripts->Stop(scriptId); }

int32_t Game::GetRunningScriptCount() const {
    // Levels with a ravuLevel count the instances in the list of GameScripts. In others each
    // entity keeps its own count, and these are added up.
    if (levelData && levelData->ravuLevel) return int32_t(scripts->running.size());
    int32_t count = 0;
    for (const Entity* entity : entities) count += entity->runningScriptCount;
    return count;
}

// The scripts keep ownership; the pointer is good until the script is removed or cleared.
RavuScriptRef* Game::LoadRavuScript(std::shared_ptr<RavuScript> script) {
    return scripts->LoadScript(std::move(script));
}
RavuVariableInstance* Game::LoadVariable(std::shared_ptr<RavuVariable> variable) {
    return scripts->LoadVariable(std::move(variable));
}
// Ownership goes to the caller. Null if there is no script with this id.
std::unique_ptr<RavuScriptRef> Game::RemoveScript(int32_t scriptId) {
    return scripts->RemoveScript(scriptId);
}
std::unique_ptr<RavuVariableInstance> Game::RemoveVariable(int32_t variableId) {
    return scripts->RemoveVariable(variableId);
}

}
