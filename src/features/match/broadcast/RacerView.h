// One racer of a broadcast: a game of their own on the same level, seen in a part of the screen. They run
// elsewhere; here their ghost moves through it.
#pragma once

#include "engine/content/Content.h"
#include "engine/object/Scene.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/WatchedGame.h"
#include "src/shared/records/match/MatchMessages.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

struct LevelData;

class RacerView final {
public:
    static constexpr float ORTHOGRAPHIC_SIZE_FACTOR = 0.5f;  // small pictures show less, and that larger

    RacerView(const Player& player, Rectangle& frame);
    ~RacerView();  // takes the game along

    bool IsLoaded() const { return scene.IsDone(); }
    void Build(const std::shared_ptr<LevelData>& level);
    RoutineHandle FlyIn(bool animate);
    void Restart(int64_t seed);
    void Step(float dt, bool isConnected);
    void Render();
    // What follows the type and number with which a frame begins.
    void Read(
        SocketBinaryMessageType type, GameStateReader& reader, const std::shared_ptr<const Bytes>& frame);

    std::optional<OnlineGhost> ghost;  // empty on a level without a character
    Ref<GameCamera> gameCamera;

private:
    void FitToFrame();

    const Player player;
    const Ref<Rectangle> frame;  // of the interface
    ContentLoadHandle<Scene> scene;
    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    WatchedGame watched;

    // As the level begins: snapshots tell the differences from it.
    CharacterEntityState baseCharacterEntityState;
};

}
