/*
 * Runs one racer's game in a scene of its own and shows it in one part of the screen. Build needs
 * the loaded scene; it puts an online ghost in place of the level's character and keeps that
 * character's first state for reading frames. Restart, Step and Render work on what Build has
 * found, so they must come after it.
 */
#include "src/features/broadcast/RacerView.h"

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"
#include "src/client/render/FollowedGame.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

namespace {

constexpr double GHOST_TIMEOUT = 5;                // seconds of silence after which a racer is hidden
constexpr float ORTHOGRAPHIC_SIZE_FACTOR = 0.5f;  // small pictures show less, and that larger

}

void RacerView::Build(const std::shared_ptr<LevelData>& level, const Player& player, Rect place) {
    playerId = player.playerId;
    Object& root = sceneHandle.Result()->Root();
    game = root.GetInTree<Game>(true);
    gameRenderer = root.GetInTree<GameRenderer>(true);
    gameCamera = root.GetInTree<GameCamera>(true);
    // Each racer has a render layer of his own, named by his id, such as GamePart3 for player 3.
    // His camera draws that layer alone, so the games don't show up in each other's pictures.
    const int layer = RenderLayerNamed("GamePart" + std::to_string(playerId));

    const Vector2Int screen = Display::Size();
    Camera& camera = *gameCamera->camera;
    // Pixels become fractions of the screen: on one 1920 wide, a place that starts at 960 gives
    // 0.5.
    camera.viewport = {place.x / float(screen.x), place.y / float(screen.y), place.width / float(screen.x),
                       place.height / float(screen.y)};
    camera.layers = {uint64_t(1) << layer};
    camera.order = 1;  // over the main one
    gameCamera->SetOrthographicSizeFactor(ORTHOGRAPHIC_SIZE_FACTOR);

    gameRenderer->PrepareLevel(level);
    if (CharacterEntity* character = gameRenderer->BuildLevel(level)) {
        // The state and the tile data are taken now, because the character is destroyed a few
        // lines below.
        character->SaveState(start.emplace());
        const auto tileData = character->tileData;
        // The racer's ghost takes its place.
        gameRenderer->RemoveEntityView(*character);
        game->DestroyEntity(*character);
        ghost.emplace();
        ghost->characterView = &gameRenderer->AddGhost(player.displayName, true, tileData);
        ghost->character = ghost->characterView->Get<CharacterEntity>();
        ghost->characterView->Dress(player);
        ghost->character->object->SetActive(false);  // until enough is known to show it
    }
    // Done last, so that what was built above gets the layer too.
    root.SetRenderLayerInTree(layer);
}

void RacerView::Restart(int64_t seed) {
    game->ResetState(true);
    gameRenderer->ResetState();
    gameCamera->Restart();
    // Set after the reset and before the start scripts, so that these already run with the given
    // seed.
    game->SetRandomSeed(seed);
    game->ProcessLevelStartScriptActivations();
}

void RacerView::Step(float dt, bool isConnected) {
    game->Step(dt, false);
    gameCamera->DoUpdate(dt);
    if (ghost) MoveGhost(dt, isConnected);
}

void RacerView::MoveGhost(float dt, bool isConnected) {
    try {
        // An error is caught here, so that one unreadable run does not keep the other racers from
        // being stepped.
        if (isConnected) ghost->ReadBotRun();
    } catch (...) {
        Log::Error("can't read the run of a bot: " + Log::CurrentException());
    }
    if (ghost->CanInterpolate()) ghost->Interpolate(dt);
    const double silence = GetClock().realTime - ghost->lastReceivedSnapshotTime;
    // A racer who has won stays visible, however long he is silent.
    if (silence > GHOST_TIMEOUT && ghost->character->object->IsActive() &&
        ghost->character->logicState != CharacterLogicState::WON) {
        ghost->character->object->SetActive(false);
        Log::Info("ghost " + std::to_string(playerId) + " disabled because of timeout");
    }
    if (ghost->gameLogicState) FollowGameOf(*ghost, *gameRenderer);
}

void RacerView::Render() {
    gameRenderer->Render(true);
    if (ghost && ghost->interpolationEnabled) ghost->characterView->Render();
}

void RacerView::Unload() {
    // The scene may still have been loading, with Build not yet called; then there is only the
    // handle to release.
    if (gameRenderer) {
        gameRenderer->Shutdown();
        game->Shutdown();
        gameCamera->Shutdown();
    }
    ContentLoadHandleExtensions::SafeRelease(sceneHandle);
}

}
