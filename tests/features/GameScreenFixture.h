// The game screen with a short level, and a player who hops through it.
#pragma once

#include "src/client/session/Context.h"
#include "src/client/ui/popups/DialogController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "tests/RunUntil.h"
#include "tests/client/session/ShellFixture.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

// A short way to hop along, and its end.
class GameScreenFixture : public ShellFixture {
protected:
    // The finish is 24 cells from the start. The gold time is in milliseconds, a whole minute, so
    // that even a clumsy run wins gold.
    GameScreenFixture() {
        Put("Character", {2, 1});
        Put("Finish", {26, 1});
        for (int x = 0; x < 32; ++x) Put("Terrain", {x, 0});
        level->goldMedalTime = 60000;
    }

    void Open(ContextOrigin origin = ContextOrigin::PRACTICE) {
        Screens::Instance().OpenGame(level, Context::ForPractice(origin, level->id, 1));
    }

    void Put(std::string_view name, Vector2Int cell) {
        // A tile without a prefab is terrain, and any other becomes an object. Its id is the count
        // so far plus one: the character gets 1 and the finish 2.
        const Tile& tile = Runs::FindTile(name);
        if (tile.prefab.empty()) {
            level->terrainTiles.Set(cell, GenericTileData(tile));
        } else {
            auto id = int32_t(level->objectTiles.Count()) + 1;
            level->objectTiles.Set(cell, std::make_shared<ObjectTileData>(tile, id, Vector2()));
        }
    }
    virtual void RunFrame(double seconds) { runtime.RunFrame(seconds); }
    // Simulated time in steps of a sixtieth. The condition is asked before each frame and once
    // more at the end, so one with side effects runs twice when it holds.
    bool WaitUntil(const std::function<bool()>& condition, double seconds = 20) {
        for (; seconds > 0 && !condition(); seconds -= 1 / 60.0) RunFrame(1 / 60.0);
        return condition();
    }
    // Reads away what the robot says. Levels come from the background, in real time.
    bool WaitForRunOn(const std::string& levelId) {
        return RunUntil(runtime, [&] {
            DialogController::Instance().OnClickDismiss();
            return screen.LevelData->id == levelId && screen.Running && screen.game->time > 0;
        });
    }
    // Taps whenever the character stands, until the condition holds.
    bool HopUntil(const std::function<bool()>& condition, double seconds = 20) {
        bool isDown = false;
        return WaitUntil(
            [&] {
                // A press lasts one frame: with isDown set, press is false the next time even if
                // the character still stands, and the finger is lifted.
                bool press = screen.Character && screen.Character->onGround && !isDown;
                if (press != isDown)
                    input.FeedTouch(0, press ? TouchPhase::BEGAN : TouchPhase::ENDED, {640, 300});
                isDown = press;
                return condition();
            },
            seconds);
    }

    std::shared_ptr<LevelData> level = std::make_shared<LevelData>();
    // The base class is constructed before the members, so its scenes are there to be searched.
    GameScreen& screen =
        dynamic_cast<GameScreen&>(*Runtime::Current().Scenes().front()->Root().GetInTree<GameScreen>());
};

}
