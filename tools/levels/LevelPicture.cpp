/*
 * Plays inputs in a level with graphics but no visible window, and returns a picture of the moment
 * after the last one. DrawLevel sets up game, renderer and camera, then adds a Driver, which plays
 * an input at each fixed update while the loop renders and runs frames. When the inputs are used
 * up, the camera is enabled and placed, and the screen is read.
 */
#include "tools/levels/LevelPicture.h"

#include "engine/content/Content.h"
#include "engine/draw/Display.h"
#include "engine/opengl/Painter.h"
#include "engine/opengl/Window.h"
#include "engine/renderers/TileMap.h"
#include "engine/widgets/Theme.h"
#include "src/client/render/GameCamera.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/shared/game/LoadGame.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/graphics/TileGround.h"

namespace Brastel {

namespace {

constexpr size_t LAST_STEPS = 24;  // whose trails are seen
// From the character to the middle of the picture, when the view names no centre: a little to the
// right and up.
constexpr Vector2 AHEAD{2, 1};

class Driver final : public Component {
public:
    void FixedUpdate() override {
        // After the last input the game stands still, so the frames run for the picture don't
        // change the scene.
        if (next >= inputs.size()) return;
        camera->DoUpdate(PlayStep(*game, inputs[next++]));
    }

    Game* game = nullptr;
    GameCamera* camera = nullptr;
    Inputs inputs;
    size_t next = 0;
};

// The window is opened by the first call and kept until the program ends; later calls only change
// the size. If it couldn't be opened, each later call throws as well.
Window& OffScreen(Vector2Int size) {
    static Window* const WINDOW = Window::Open({.offScreen = true}).release();
    if (!WINDOW) throw InvalidDataError("there are no graphics");
    Display::SetSize(size);
    return *WINDOW;
}

void Dress(CharacterEntityView& view) {
    view.SetSkin("default");
    view.SetGliderSkin("default");
    view.SetHookSkin("default");
    view.SetTrail("default", "");
}

}

Picture DrawLevel(const std::shared_ptr<LevelData>& level, const Inputs& inputs, const PictureView& view) {
    OffScreen(view.size);
    Runtime runtime;
    Game& game = LoadGame(runtime, level);
    const CharacterEntity& character = FindCharacter(game);
    Theme::Load(*Content::Current().Get<std::string>("theme"));
    auto& painter = runtime.Service<Painter>();
    game.ShowGameBackground(level->theme, level->GetBackgroundColor(), true);
    GameRenderer& renderer = *game.object->Get<GameRenderer>();
    renderer.Initialize();
    if (game.terrainTilemap)
        game.terrainTilemap->object->Get<TileGround>()->SetWide(true);  // a level of ours
    // The same reset, seed and start scripts as in RecordAuthorRun, so the inputs meet the same
    // game as there.
    game.ResetState(true);
    game.SetRandomSeed(1);
    game.ProcessLevelStartScriptActivations();
    renderer.ResetState();
    Dress(*dynamic_cast<CharacterEntityView*>(renderer.GetEntityView(character)));
    GameCamera& camera = *renderer.gameCamera;
    camera.Initialize(false);
    camera.Restart();
    auto* driver = runtime.AddScene("driver").Add()->Add<Driver>();
    driver->game = &game;
    driver->camera = &camera;
    driver->inputs = inputs;
    camera.camera->SetEnabled(false);  // nobody looks before the end
    while (driver->next < inputs.size()) {
        // Long frames save time while nothing is seen; short ones near the end give the trails
        // more points. Of 100 inputs, the frames are short once 76 are played. Without inputs the
        // loop is skipped and the start is drawn.
        bool smooth = driver->next + LAST_STEPS >= inputs.size();
        renderer.Render(true);
        runtime.RunFrame(smooth ? 1 / 30.0 : 0.1);
    }
    camera.camera->SetEnabled(true);
    // Without a height the camera stays where following the run has brought it, and the centre is
    // ignored.
    if (view.halfHeight > 0) {
        camera.StopFollow();
        camera.SetPosition(view.center ? *view.center : character.pos + AHEAD);
        camera.SetOrthographicSize(view.halfHeight);
    }
    // The camera was disabled during the run, so frames are needed after it is enabled and placed,
    // before there is something to capture.
    for (int n = 0; n < 2; ++n) {
        renderer.Render(true);
        runtime.RunFrame(1 / 60.0);
    }
    return painter.CaptureScreen()->Read();
}

}
