/*
 * Runs a separate copy of the game for one racer and draws it into that racer's frame. The
 * constructor starts loading the scene; once it is loaded, Build prepares the level in it and
 * FlyIn puts a ghost in place of the character. Read then feeds the ghost with frames from the
 * server, Step moves ghost, game and camera on, and Render draws them.
 */
#include "src/features/match/broadcast/RacerView.h"

#include "engine/draw/Display.h"
#include "engine/renderers/Camera.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

RacerView::RacerView(const Player& player, Rectangle& frame)
    : player(player), frame(&frame), scene(Content::Current().LoadScene("prefabs/game")) {}

RacerView::~RacerView() {
    // Build sets these references, so a view dropped while its scene is still loading has only the
    // scene to release.
    if (gameRenderer) {
        gameRenderer->Shutdown();
        game->Shutdown();
        gameCamera->Shutdown();
    }
    ContentLoadHandleExtensions::SafeRelease(scene);
}

void RacerView::Build(const std::shared_ptr<LevelData>& level) {
    Object& root = scene.Result()->Root();
    game = root.GetInTree<Game>(true);
    gameRenderer = root.GetInTree<GameRenderer>(true);
    gameCamera = root.GetInTree<GameCamera>(true);

    // Each player id has its own layer. The copies all lie in the same world, and a camera that
    // sees one layer alone keeps the other racers out of this picture.
    const int layer = RenderLayerNamed("GamePart" + std::to_string(player.playerId));
    root.SetRenderLayerInTree(layer);  // all that is built into it follows
    Camera& camera = *gameCamera->camera;
    camera.layers = {uint64_t(1) << layer};
    camera.order = 1;  // over that of the program
    gameCamera->SetOrthographicSizeFactor(ORTHOGRAPHIC_SIZE_FACTOR);
    FitToFrame();

    gameRenderer->PrepareLevel(level);
    if (CharacterEntity* character = gameRenderer->BuildLevel(level)) {
        // Saved before any step of the game, because BOT_RUN and TEAM_RACE_SNAPSHOT are both read
        // against this state.
        character->SaveState(baseCharacterEntityState);
        character->object->SetActive(false);
    }
}

// Its corners lie below the round ones of the frame.
void RacerView::FitToFrame() {
    // Pixels taken off each side. A frame at x 100 with a width of 400 on a screen 1000 wide gives
    // a viewport from 102 / 1000 = 0.102 with a width of 396 / 1000 = 0.396.
    constexpr float BORDER = 2;
    if (!frame) return;
    const Vector2Int screen = Display::Size();
    const Rect place = frame->OnScreen();
    gameCamera->camera->viewport = {
        (place.x + BORDER) / float(screen.x), (place.y + BORDER) / float(screen.y),
        (place.width - 2 * BORDER) / float(screen.x), (place.height - 2 * BORDER) / float(screen.y)};
}

// The flight starts from the level's own character, which the racer's ghost then replaces.
RoutineHandle RacerView::FlyIn(bool animate) {
    RoutineHandle flight = gameCamera->Initialize(animate);
    if (auto* character = game->GetEntityWithType<CharacterEntity>()) {
        const auto tileData = character->tileData;
        watched.Take(*gameRenderer, *character);
        CharacterEntityView& view = gameRenderer->AddGhost(player.displayName, true, tileData);
        // The ghost is added after Build has set the layer of the tree, so it is given the layer
        // by hand to be seen by this camera.
        view.SetLayer(game->object->RenderLayer());
        view.Dress(player);
        view.object->SetActive(false);  // until enough is known to show it
        ghost.emplace(OnlineGhost::MAX_WATCHED_SNAPSHOTS);
        ghost->playerId = player.playerId;
        ghost->characterView = &view;
        ghost->character = view.Get<CharacterEntity>();
    }
    return flight;
}

void RacerView::Restart(int64_t seed) {
    game->ResetState(true);
    gameRenderer->ResetState();
    gameCamera->Restart();
    game->SetRandomSeed(seed);
    game->ProcessLevelStartScriptActivations();
}

void RacerView::Read(
    SocketBinaryMessageType type, GameStateReader& reader, const std::shared_ptr<const Bytes>& data) {
    // On a level without a character there is no ghost, and frames for it are dropped.
    if (!ghost) return;
    switch (type) {
        case SocketBinaryMessageType::BOT_RUN:
            return ghost->AddBotRun(reader, data, baseCharacterEntityState);
        case SocketBinaryMessageType::TEAM_RACE_SNAPSHOT:
            return ghost->AddSnapshots(reader, baseCharacterEntityState, Replay::VERSION);
        case SocketBinaryMessageType::SNAPSHOT_DETAILS:
            return ghost->AddDetails(reader);
        default:
            return;  // of other modes
    }
}

void RacerView::Step(float dt, bool isConnected) {
    if (ghost) ghost->Step(dt, isConnected);
    // The game takes a plain step of its own only when there is no ghost or Follow has not moved
    // it along with one.
    if (!ghost || !watched.Follow(*ghost)) game->Step(dt, false);
    gameCamera->DoUpdate(dt);
}

void RacerView::Render() {
    // Fitted anew for each picture, so the viewport follows a frame that moves or a window that
    // changes size.
    FitToFrame();
    gameRenderer->Render(true);
    if (ghost && ghost->interpolationEnabled) ghost->characterView->Render();
}

}
