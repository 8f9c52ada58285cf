// One racer of a broadcast: a game of his own on the same level, in a part of the screen. He runs elsewhere; here
// his ghost moves through it.
#pragma once

#include "engine/content/Content.h"
#include "engine/object/Scene.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/OnlineGhost.h"

namespace Brastel {

struct LevelData;

struct RacerView {
    ContentLoadHandle<Scene> sceneHandle;
    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    Ref<GameCamera> gameCamera;
    std::optional<OnlineGhost> ghost;  // none on a level without a character

    // The character at the start of the level, from which snapshots tell the differences.
    std::optional<CharacterEntityState> start;

    // Builds the level in the scene, once that is there. It is seen on that part of the screen, in pixels.
    void Build(const std::shared_ptr<LevelData>& level, const Player& player, Rect place);
    void Restart(int64_t seed);
    void Step(float dt, bool isConnected);
    void Render();
    void Unload();

private:
    int playerId = 0;
    void MoveGhost(float dt, bool isConnected);
};

}
