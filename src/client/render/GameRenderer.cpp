/*
 * Keeps one running game on the screen: builds or takes over its level, lists the views of its
 * entities and carries out what scripts want. Requests come in two ways. Lasting ones are fields
 * of the game, and the Update methods act when such a field differs from the copy kept here.
 * Momentary ones, such as PlaySound or Shake, are direct calls, and several of them are dropped or
 * put aside while isUnseen is set. Render first compares the fields, then draws the views, then
 * looks for objects that have begun to move.
 */
#include "src/client/render/GameRenderer.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/physics/Body.h"
#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/TileMap.h"
#include "src/client/audio/Audio.h"
#include "src/client/render/GameDialog.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/TileGround.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

REGISTER_COMPONENT(GameRenderer)

namespace {

// Asks for silence, or for an empty panel.
constexpr std::string_view NOTHING = "_none";
constexpr size_t MOST_DIALOGS = 200;  // speech bubbles at once; a script could open some in every step
constexpr float SLOWEST_END = 0.2f;

// Compares exactly, without a tolerance. An entity that is back at its start counts as unmoved
// again, but a SmoothMotion it got in the meantime stays.
bool HasMoved(const Entity& entity) {
    return entity.pos != entity.initialPos || entity.rotation != entity.initialRotation ||
           entity.scale != entity.initialScale;
}

}

// --- Levels

void GameRenderer::PrepareLevel(const std::shared_ptr<LevelData>& level) {
    // Another level is still loaded here. The views go before the game, since they point to its
    // entities.
    if (game->levelData && game->levelData != level) {
        Shutdown();
        game->Shutdown();
    }
    game->ShowGameBackground(level->theme, level->GetBackgroundColor(), true);
}

CharacterEntity* GameRenderer::BuildLevel(const std::shared_ptr<LevelData>& level) {
    // The same level is still loaded when LeaveLevel has kept it, and then entityViews is still
    // filled. Initialize must not run again, because AddEntityView doesn't look for duplicates and
    // would list each view twice.
    if (game->levelData == level) {
        game->InitializePartial();
    } else {
        game->Initialize(level);
        Initialize();
    }
    // The game comes first: ResetState below copies the fields as the game has just set them.
    game->ResetState(true);
    ResetState();
    // Here the character is one of the level's own entities, so Initialize has listed its view. On
    // the other levels it is spawned only now, after the views were listed, and needs its view
    // added by hand.
    if (!level->ravuLevel) return game->GetEntityWithType<CharacterEntity>();
    CharacterEntity* character = game->SpawnCharacter();
    if (character) AddEntityView(*character);
    return character;
}

void GameRenderer::LeaveLevel(
    const std::shared_ptr<LevelData>& nextScreenLevelData, CharacterEntity* character) {
    // Without its character, as spectators have it, a level of tiles isn't whole.
    if (game->levelData && game->levelData == nextScreenLevelData && character) {
        character->partialSimulation = false;
        // BuildLevel spawns a new character on such a level and lists that one's view, so this one
        // must leave the list while its entity still exists.
        if (game->levelData->ravuLevel) RemoveEntityView(*character);
        game->ShutdownPartial();
        game->ResetState(false);
        ResetState();
    } else {
        Shutdown();
        game->Shutdown();
    }
    gameCamera->Shutdown();
}

CharacterEntityView& GameRenderer::AddGhost(
    const std::string& displayName, bool noSound, const std::shared_ptr<const ObjectTileData>& tileData) {
    // Without tile data, or with an id that the catalogue doesn't know, the ghost keeps the
    // settings of the prefab.
    const Tile* tile = tileData ? GetLevelCatalogue().FindTile(tileData->tileId) : nullptr;
    Object* made = game->characterPrefab->Instantiate(*game->entityContainer);
    auto& character = *made->Get<CharacterEntity>();
    auto& view = *made->Get<CharacterEntityView>();
    if (tile) character.LoadTileData(*tile, tileData);
    character.displayName = displayName;
    character.partialSimulation = true;
    character.body->SetSimulated(false);
    character.Initialize(*game);
    character.InitializeTransform();
    view.Initialize();
    view.SetGhost(noSound);
    // The view isn't put into entityViews here, so ForViews doesn't reach it on account of this
    // call.
    return view;
}

// --- Views

// A view may add or remove others.
template <class Call>
void GameRenderer::ForViews(Call&& call) {
    // Goes by index and asks for the size in each round, because a view that adds another may make
    // the vector move its storage, which would break iterators. References whose view is gone are
    // passed over.
    for (size_t n = 0; n < entityViews.size(); ++n) {
        if (IEntityView* view = entityViews[n].Get()) call(*view);
    }
}

void GameRenderer::Initialize() {
    for (const Entity* entity : game->entities) AddEntityView(*entity);
    // Our own levels leave no way to their ends.
    auto* ground = game->terrainTilemap ? game->terrainTilemap->object->Get<TileGround>() : nullptr;
    if (ground) ground->SetWide(GetCatalogues().levels.Find(game->levelData->id));
}

void GameRenderer::Shutdown() {
    StopRoutines();
    // Only references are dropped here; the objects behind them aren't destroyed by this.
    entityViews.clear();
    motions.clear();
    HideOverlays();
}

// Once the copies are equal, each Update method returns at once until the game changes its field.
// If musicId is "a" at this moment, "a" isn't started; a later change to "b" is.
void GameRenderer::ResetState() {
    StopRoutines();
    soundId = game->soundId;
    musicId = game->musicId;
    cinematic = game->cinematic;
    panCameraToEntityId = game->panCameraToEntityId;
    // Ends an unseen pan too: with 0, StepUnseen and GoOnPanning leave the camera alone.
    panEnd = 0;
    gameText = game->gameText;
    ForViews([](IEntityView& view) { view.ResetState(); });
    // Comes after the views have been reset, so that smoothed objects are at their new places at
    // once instead of gliding there from where the last run left them.
    SnapMotions();
    HideOverlays();
}

void GameRenderer::ResetOnGameEnded() {
    ForViews([](IEntityView& view) { view.ResetOnGameEnded(); });
}

void GameRenderer::ResetOnReplaySeek() {
    ForViews([](IEntityView& view) { view.ResetOnReplaySeek(); });
    SnapMotions();
}

void GameRenderer::Render(bool updateState) {
    if (updateState) UpdateState();
    ForViews([](IEntityView& view) { view.Render(); });
    SmoothWhatMoves();
}

// While the run goes on, a script's scale of 0.05 counts as it is. From ENDING on it is raised to
// 0.2, whereas a scale of 1 stays 1.
float GameRenderer::ClockScale() const {
    return game->logicState < GameLogicState::ENDING ? game->timeScale
                                                     : std::max(game->timeScale, SLOWEST_END);
}

void GameRenderer::SkipSteps(const std::function<void()>& steps) {
    isUnseen = true;
    steps();
    isUnseen = false;
    // Particle systems that don't loop may have been started during the skipped steps and would
    // now play late, so they are cleared. Looping ones go on.
    for (const RavuObjectRef* source : game->particleSystemObjects) {
        auto* particles = source->transform ? source->transform->GetInTree<ParticleSystem>(true) : nullptr;
        if (particles && !particles->loop) particles->StopAndClear();
    }
    // isUnseen has to be false by now, or PlaySound would only store the loops again. The exchange
    // empties the list first, so the next skip starts with none.
    for (const ScriptSound& sound : std::exchange(unheardLoops, {})) PlaySound(sound);
}

// Sound, cinematic bars and game text aren't compared here. The next Render(true) does that and
// sees only their latest values, so a sound id that was replaced during the skip isn't heard.
void GameRenderer::StepUnseen() {
    UpdateMusic();
    UpdateCameraPan();
    // The camera's own way takes steps of the screen, which don't come.
    const float step = game->currentDeltaTime, left = float(panEnd - game->elapsed) + step;
    if (panEnd == 0 || left <= 0) return;
    const Vector2 place = gameCamera->Position();
    // Covers the share of the remaining way that this step has of the remaining time, counted from
    // the start of the step. With panEnd 10, a step of 0.1 and elapsed at 9.9 after it, left is
    // 0.2 and the camera goes half the way. When a step takes up all that is left, it lands
    // exactly on panGoal.
    const Vector2 next = step < left ? place + (panGoal - place) * (step / left) : panGoal;
    gameCamera->SetPosition(gameCamera->ClampToBounds(next));
}

void GameRenderer::GoOnPanning() {
    const auto left = float(panEnd - game->elapsed);
    // With panEnd 10 and elapsed 7 the camera pans for the remaining 3 seconds. Without a pan
    // panEnd is 0, so nothing is left.
    if (left > 0) pan = gameCamera->PanToPosition(panGoal, left);
}

void GameRenderer::ShowEditorInfo() {
    ForViews([](IEntityView& view) { view.ShowEditorInfo(); });
}

void GameRenderer::HideEditorInfo() {
    ForViews([](IEntityView& view) { view.HideEditorInfo(); });
}

IEntityView* GameRenderer::GetEntityView(const Entity& entity) const {
    auto shows = [&](const Ref<IEntityView>& view) { return view && view->GetEntity() == &entity; };
    auto found = std::ranges::find_if(entityViews, shows);
    return found == entityViews.end() ? nullptr : found->Get();
}

// Lists the view without asking whether it is there already; a second call would have it rendered
// twice in each frame. GetOrAddEntityView is for callers who can't be sure. Entities without a
// view give null.
IEntityView* GameRenderer::AddEntityView(const Entity& entity) {
    auto* view = entity.object->Get<IEntityView>();
    if (!view) return nullptr;
    view->Initialize();
    entityViews.push_back(view);
    return view;
}

IEntityView* GameRenderer::GetOrAddEntityView(const Entity& entity) {
    IEntityView* listed = GetEntityView(entity);
    return listed ? listed : AddEntityView(entity);
}

// Takes the view off the list and no more: neither the view nor the entity is destroyed. It is
// found through its entity, so call this while that still exists.
void GameRenderer::RemoveEntityView(const Entity& entity) {
    auto shows = [&](const Ref<IEntityView>& view) { return view && view->GetEntity() == &entity; };
    auto found = std::ranges::find_if(entityViews, shows);
    if (found != entityViews.end()) entityViews.erase(found);
}

// --- Smooth motion

// Levels hold thousands of objects that never move; only what has moved is worth a SmoothMotion.
void GameRenderer::SmoothWhatMoves() {
    ForViews([this](IEntityView& view) {
        const Entity* entity = view.GetEntity();
        // Entities with a ravuObject are left out here; objects of that kind get their motion on
        // their transform, in the two loops below.
        if (entity && !entity->ravuObject && HasMoved(*entity)) Smooth(*entity->object);
    });
    for (const auto& [moved, update] : game->updatedObjects) {
        if (HasAny(update, RavuObjectUpdate::TRANSFORM) && moved->transform) Smooth(*moved->transform);
    }
    for (const RavuObjectRef* falling : game->dynamicObjects) {
        if (falling->transform) Smooth(*falling->transform);
    }
}

void GameRenderer::Smooth(Object& moving) {
    // This runs in every frame for the same objects. The test keeps each from getting a second
    // SmoothMotion and a second place in the list.
    if (!moving.Get<SmoothMotion>()) motions.push_back(moving.Add<SmoothMotion>());
}

void GameRenderer::SnapMotions() {
    for (const Ref<SmoothMotion>& motion : motions) {
        if (motion) motion->Snap();
    }
}

// --- What object scripts ask for at once

void GameRenderer::Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration) {
    if (gameCamera && !isUnseen) gameCamera->Shake(strength, roughness, fadeIn, fadeOut, duration);
}

void GameRenderer::PlaySound(const ScriptSound& sound) {
    if (isUnseen) {
        // Kept with all its settings, so that SkipSteps can start it as asked. A sound that ends
        // by itself is dropped.
        if (sound.loop) unheardLoops.push_back(sound);
        return;
    }
    // Finished sounds leave the list whenever a new one starts, so it doesn't grow over a long
    // run.
    std::erase_if(scriptSounds, [](const auto& known) { return !known.second.IsPlaying(); });
    AudioInstance instance = Audio::PlaySound(sound.preset, nullptr, sound.volume, sound.pitch, sound.loop);
    if (sound.fadeIn > 0) {
        // Silent before the fade begins, or the sound could be heard at full volume for a moment.
        instance.SetFadeVolume(0);
        Audio::FadeIn(instance, sound.fadeIn);
    }
    scriptSounds.emplace_back(sound.id, instance);
}

void GameRenderer::StopSound(int32_t id, float fadeOut) {
    // A loop that was both started and stopped in skipped steps is never heard. Below, the search
    // goes on after a match, because one id may stand for several sounds.
    std::erase_if(unheardLoops, [id](const ScriptSound& sound) { return sound.id == id; });
    for (const auto& [known, instance] : scriptSounds) {
        if (known != id) continue;
        if (fadeOut > 0) {
            Audio::FadeOut(instance, fadeOut);
        } else {
            instance.Stop();
        }
    }
}

// Leaves musicId alone, so UpdateMusic doesn't know of this music and replaces it only once the
// game's musicId changes. It also works while steps are skipped.
void GameRenderer::PlayMusic(const std::shared_ptr<const AudioPreset>& preset) {
    if (preset) {
        Audio::PlayMusic(preset, AudioGroup::GAME_MUSIC);
    } else {
        Audio::StopMusic();
    }
}

void GameRenderer::ShowDialog(
    const std::string& text, Vector2 position, bool reverseDirection, float duration) {
    // Bubbles that are gone leave empty references. They are removed first, so that the limit
    // counts open ones only; with 200 open, another is dropped silently.
    std::erase_if(gameDialogs, [](const Ref<GameDialog>& dialog) { return !dialog; });
    if (!gameDialogPrefab || gameDialogs.size() >= MOST_DIALOGS || isUnseen) return;
    Object* bubble = gameDialogPrefab->Instantiate(*object);
    bubble->SetPosition(Vector3(position, 0));
    auto* dialog = bubble->Get<GameDialog>();
    dialog->SetReversed(reverseDirection);
    dialog->Show(text, duration);
    gameDialogs.push_back(dialog);
}

void GameRenderer::ClearDialogs() {
    for (const Ref<GameDialog>& dialog : gameDialogs) {
        if (dialog) dialog->object->Destroy();
    }
    gameDialogs.clear();
}

void GameRenderer::ShowMessage(const std::string& text) {
    auto* toasts = ToastController::FindInstance();
    if (toasts && !isUnseen) toasts->Show(text);
}

// --- What the game asks for, compared in every frame

void GameRenderer::AddOverlays(Object& parent) {
    if (gameTextLabel) return;  // another screen has done so
    Object* overlays = Content::Current().Get<Template>("overlays/game")->Instantiate(parent);
    cinematicAnimController = overlays->FindInTree("cinematicAnimController")->Get<AnimController>();
    gameTextAnimController = overlays->FindInTree("gameTextAnimController")->Get<AnimController>();
    gameTextLabel = overlays->FindInTree("gameTextLabel")->Get<Label>();
}

void GameRenderer::HideOverlays() {
    if (cinematicAnimController) cinematicAnimController->object->SetActive(false);
    if (gameTextAnimController) gameTextAnimController->object->SetActive(false);
}

void GameRenderer::UpdateState() {
    UpdateSound();
    UpdateMusic();
    UpdateCinematic();
    UpdateCameraPan();
    UpdateGameText();
}

void GameRenderer::UpdateSound() {
    // Only a change is heard. To play the same sound twice, the id has to be something else in
    // between, for instance empty, at a moment when this looks.
    if (soundId == game->soundId) return;
    soundId = game->soundId;
    // Once: nobody could stop one that goes on, not even by leaving the level.
    if (!soundId.empty())
        Audio::PlaySound(AudioCollection::Current().FindSound(soundId), nullptr, 1, 1, false);
}

void GameRenderer::UpdateMusic() {
    if (musicId == game->musicId) return;
    musicId = game->musicId;
    // An empty id leaves the current music playing; only NOTHING stops it, by way of the null
    // below.
    if (musicId.empty()) return;
    auto music = musicId == NOTHING ? nullptr : AudioCollection::Current().FindMusic(musicId);
    Audio::PlayMusic(music, AudioGroup::GAME_MUSIC);
}

void GameRenderer::UpdateCinematic() {
    if (cinematic == game->cinematic) return;
    cinematic = game->cinematic;
    if (cinematicAnimController)
        cinematicAnimController->PlayAnimation(cinematic ? "Show" : "Hide", !cinematic);
}

void GameRenderer::UpdateCameraPan() {
    if (panCameraToEntityId == game->panCameraToEntityId) return;
    // Noted before the target is looked up, so an id that isn't found is logged once and not in
    // every frame.
    panCameraToEntityId = game->panCameraToEntityId;
    panEnd = 0;
    if (panCameraToEntityId == 0) {
        pan.Stop();  // not that to whoever has finished, which no script has begun
        gameCamera->Offset = gameCamera->GetDefaultCameraOffset();
        gameCamera->StartFollow();
    } else if (const Entity* target = game->GetEntityWithId(panCameraToEntityId)) {
        gameCamera->Offset = {};
        // A camera that still followed the character would work against the pan.
        gameCamera->StopFollow();
        // The place is taken once; if the target moves on, the camera doesn't go after it.
        panGoal = target->pos;
        panEnd = game->elapsed + double(game->panCameraDuration);
        // In skipped steps panGoal and panEnd are enough: StepUnseen moves the camera by them, and
        // GoOnPanning starts the real pan for the rest.
        if (!isUnseen) pan = gameCamera->PanToPosition(panGoal, game->panCameraDuration);
    } else {
        game->LogScriptError(
            "renderer", "could not find camera pan target entity " + std::to_string(panCameraToEntityId));
    }
}

void GameRenderer::UpdateGameText() {
    if (gameText == game->gameText) return;
    gameText = game->gameText;
    if (gameText.empty()) return;  // what is shown stays for its time
    // The old routine still waits to close the panel. If a text for 5 seconds is replaced after 3,
    // its "Close" would shut the new one 2 seconds later.
    gameTextRoutine.Stop();
    gameTextRoutine = Run(ShowGameText(gameText == NOTHING ? "" : gameText, game->gameTextDuration));
}

// The text is taken by value, because the caller passes a temporary and a routine keeps its
// parameters, but not what a reference points to.
Routine GameRenderer::ShowGameText(std::string text, float duration) {
    if (gameTextAnimController) {
        gameTextAnimController->PlayAnimation("Open");
        gameTextLabel->SetText(text);
    }
    co_await Seconds(duration);
    // Asked again, since the overlays may have gone during the wait.
    if (gameTextAnimController) gameTextAnimController->PlayAnimation("Close", true);
}

}
