// A game that is played before one's eyes: stepped by frames, drawn off screen, and written as pictures for
// whoever wants to look at them:
//
//     PICTURES=pictures build-sanitize/tests --gtest_filter='*Picture*'
#pragma once

#include <cstdlib>
#include <string>

#include "engine/content/Content.h"
#include "engine/files/Files.h"
#include "engine/files/Picture.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/Theme.h"
#include "src/client/render/GameRenderer.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameStage.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {

// Steps the game as the screen of a run does.
class GameDriver final : public Component {
public:
    void FixedUpdate() override {
        game->inputState.jump = press;
        game->Step(Game::FIXED_STEP, false);
        if (followed) game->stage->GetView()->DoUpdate(Game::FIXED_STEP);
    }

    void Update() override {
        if (renderer) renderer->Render(true);
    }

    Game* game = nullptr;
    GameRenderer* renderer = nullptr;  // shown right after the steps of the frame; null: not by this
    bool press = false, followed = true;
};

class ShownGame {
public:
    ShownGame(Runtime& runtime, Game& game)
        : runtime(runtime), game(game), renderer(*game.object->Get<GameRenderer>()) {
        Theme::Load(*Content::Current().Get<std::string>("theme"));
        painter = &runtime.Service<Painter>();
        const LevelData& level = *game.levelData;
        game.ShowGameBackground(level.theme, level.GetBackgroundColor(), true);
        renderer.Initialize();
        game.ResetState(true);
        game.ProcessLevelStartScriptActivations();
        renderer.ResetState();
        renderer.gameCamera->Initialize(false);
        renderer.gameCamera->Restart();
        driver = runtime.AddScene("driver").Add()->Add<GameDriver>();
        driver->game = &game;
        driver->renderer = &renderer;
    }

    void Frame(double seconds = 1 / 60.0) { runtime.RunFrame(seconds); }
    // In few frames, as drawing takes its time on machines without a graphics card.
    void Play(double seconds, bool press = false) {
        constexpr double FRAME = 0.05;
        driver->press = press;
        for (double time = 0; time < seconds; time += FRAME) Frame(FRAME);
    }
    void LookAt(Vector2 place, float halfHeight) {
        driver->followed = false;
        renderer.gameCamera->StopFollow();
        renderer.gameCamera->SetPosition(place);
        renderer.gameCamera->SetOrthographicSize(halfHeight);
    }

    // What the window shows.
    Picture Look() { return painter->CaptureScreen()->Read(); }
    void Save(const std::string& name) {
        const char* folder = std::getenv("PICTURES");
        if (folder) Files::Write(std::string(folder) + "/" + name + ".png", EncodePng(Look()));
    }

    Runtime& runtime;
    Game& game;
    GameRenderer& renderer;
    Painter* painter = nullptr;
    GameDriver* driver = nullptr;
};

}
