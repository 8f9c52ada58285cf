// Whoever watches an online race sees the level as its runner has met it: what they touch and do there has
// set off the same, and what moves is where it was.
#include "src/client/render/WatchedGame.h"

#include <gtest/gtest.h>

#include "src/client/local/LocalData.h"
#include "src/client/render/GameRenderer.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/replay/ReplayValidator.h"
#include "tests/TemporaryFolders.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

namespace {

constexpr int MOST_STEPS = 1500;
// One snapshot is told for each third step, so 20 of them cover 60 steps, which is the second
// between two bundles.
constexpr size_t SNAPSHOTS_IN_FRAME = 20;

const std::string FOLDER = "/LevelData/";

std::shared_ptr<LevelData> LoadLevel(const std::string& path) {
    std::exception_ptr error;
    return LevelDataSerializer::LoadStockLevelData(*Content::Current().Get<Bytes>(path), error);
}

// Where everything is but the runner, and which switches are on.
std::vector<Vector2> LookAt(const Game& game) {
    std::vector<Vector2> places;
    for (const Entity* entity : game.entities) {
        if (auto* button = dynamic_cast<const ButtonEntity*>(entity))
            places.emplace_back(button->activated ? 100 : 0, 0);
        if (auto* door = dynamic_cast<const DoorEntity*>(entity))
            places.emplace_back(door->CanActivate() ? 100 : 0, 0);
        if (!dynamic_cast<const CharacterEntity*>(entity)) places.push_back(entity->pos);
    }
    for (const auto& [id, object] : game.ravuObjects) {
        // The runner is left out here as well, because the ghost and the viewer's own character do
        // not stand where the told runner does.
        const bool isRunner = object->prefab->info->type == RavuPrefabType::CHARACTER;
        if (object->transform && !isRunner) places.push_back(object->transform->Position().XY());
    }
    return places;
}

// As the runner's own client tells it, in frames that come once a second.
struct ToldRun {
    explicit ToldRun(std::string path) {
        Runtime runtime;
        Game& game = Runs::Load(runtime, LoadLevel(path));
        game.ResetState(true);
        CharacterEntity& runner = *game.GetEntityWithType<CharacterEntity>();
        CharacterEntityState base;
        // The state is saved before the run moves the runner, since Watch takes its base from a
        // fresh character in the same level.
        runner.SaveState(base);
        // The level was loaded by its own path above; from here on the same name leads to the
        // replay.
        path.replace(path.find(FOLDER), FOLDER.size(), "/Replays/");
        ReplayValidator run(game, 0);
        run.Open(path, Content::Current().Get<Bytes>(path));
        run.Start();
        OnlineSnapshot snapshot;
        std::vector<OnlineSnapshot::Details> details;
        GameInputState input;
        while (!run.HasEnded() && game.frame < MOST_STEPS) {
            run.ProcessFrame();
            const bool isPressed = input.jump;
            input = game.inputState;
            // Two of three steps are not told, so a jump pressed in one of them is carried to the
            // next snapshot. Without this a short press would be lost.
            input.jump |= isPressed;
            snapshot.time += double(Game::FIXED_STEP);
            if (game.frame % 3 != 1) continue;
            snapshot.gameLogicState = game.logicState;
            runner.SaveState(snapshot.characterEntityState);
            snapshot.Write(writer, base);
            // The exchange empties the input, so a jump that has been told is not carried into the
            // next snapshot too.
            details.push_back({snapshot.time, std::exchange(input, {}), runner.gravity, game.randomSeed});
            // Taken with the snapshot and not at the end of the run, as up to two later steps are
            // never told.
            level = LookAt(game);
            if (details.size() < SNAPSHOTS_IN_FRAME) continue;
            TakeFrame();
            OnlineSnapshot::WriteDetails(writer, std::exchange(details, {}));
            TakeFrame();
        }
        // The rest is told as a pair as well, even if it is short or empty, so the number of
        // frames stays even.
        TakeFrame();
        OnlineSnapshot::WriteDetails(writer, details);
        TakeFrame();
    }

    std::vector<Bytes> frames;   // of snapshots and of their details in turn
    std::vector<Vector2> level;  // as the last snapshot has left it

private:
    void TakeFrame() {
        writer.Flush();
        frames.emplace_back(buffer.begin(), buffer.begin() + long(writer.GetLength()));
        writer.Clear();
    }

    std::array<uint8_t, 8192> buffer{};
    GameStateWriter writer{buffer};
};

struct Watched {
    std::vector<Vector2> level;
    double time = 0;  // of the run
};

// The frames come once a second, each third one so late that the ghost has to wait for it, and in the middle
// the line is dead for some seconds. Who watches chooses the runner in that step.
Watched Watch(const std::string& path, const std::vector<Bytes>& frames, size_t firstStep = 0) {
    Runtime runtime;
    Object& root = runtime.AddScene("watched").Root();
    Content::Current().Get<Template>("prefabs/game")->Instantiate(root);
    auto& renderer = *root.GetInTree<GameRenderer>(true);
    CharacterEntity& own = *renderer.BuildLevel(LoadLevel(path));
    CharacterEntityState base;
    own.SaveState(base);
    WatchedGame watched;
    watched.Take(renderer, own);
    OnlineGhost ghost(OnlineGhost::MAX_WATCHED_SNAPSHOTS);
    ghost.characterView = &renderer.AddGhost("Mira", true, own.tileData);
    ghost.character = ghost.characterView->Get<CharacterEntity>();
    ghost.character->object->SetActive(false);

    size_t next = 0;
    for (size_t step = 0; next < frames.size() || ghost.IsMoving(); ++step) {
        // The delay is in steps. Bundle 2 comes at 120 + 50 = 170, and bundle 7 at 420 + 200 = 620
        // instead of 420. Those that fell due meanwhile follow one in each step: 8 at 621, 9 at
        // 622.
        const size_t bundle = next / 2, delay = bundle == 7 ? 200 : bundle % 3 == 2 ? 50 : 0;
        if (next < frames.size() && step >= bundle * 60 + delay) {
            GameStateReader snapshots(frames[next]), details(frames[next + 1]);
            snapshots.SetLength(frames[next].size());
            details.SetLength(frames[next + 1].size());
            // Snapshots go in before their details, because details are attached to snapshots that
            // are already there.
            ghost.AddSnapshots(snapshots, base, Replay::VERSION);
            ghost.AddDetails(details);
            next += 2;
        }
        ghost.Step(Game::FIXED_STEP, true);
        if (step >= firstStep) watched.Follow(ghost);
    }
    // For a viewer who comes after the finish this is the first call, and it alone has to bring
    // the level and its time up to date.
    watched.Follow(ghost);
    return {LookAt(*renderer.game), renderer.game->time};
}

}

TEST(WatchedGame, ShowsTheLevelAsItsRunnerHasMetIt) {
    TemporaryFolders folders;
    LocalData::Load();
    std::vector<std::string> paths;
    {
        Runtime runtime;
        paths = Content::Current().Addresses<Bytes>();
    }
    int levelsWithOthers = 0;
    for (const std::string& path : paths) {
        if (path.find(FOLDER) == path.npos) continue;
        SCOPED_TRACE(path);
        const ToldRun run(path);
        const std::vector<Vector2> seen = Watch(path, run.frames).level;
        // The loop below compares entry by entry, so a different count has to end the test first.
        ASSERT_EQ(seen.size(), run.level.size());
        int others = 0;
        // Half a unit allows for small differences in what moves; a switch in the wrong state is
        // off by 100.
        for (size_t n = 0; n < seen.size(); ++n) others += (seen[n] - run.level[n]).Length() > 0.5f;
        EXPECT_LE(others, 2) << "of " << seen.size();
        levelsWithOthers += others > 0;
    }
    EXPECT_LE(levelsWithOthers, 3) << "A touch between two snapshots may still be missed";
}

TEST(WatchedGame, WhoIsChosenInTheMiddleOfARunHasTheirTime) {
    TemporaryFolders folders;
    LocalData::Load();
    std::string path;
    {
        Runtime runtime;
        for (const std::string& address : Content::Current().Addresses<Bytes>()) {
            // The last level in the list is taken; any one will do whose run lasts beyond the step
            // at which the second viewer joins.
            if (address.find(FOLDER) != address.npos) path = address;
        }
    }
    const ToldRun run(path);
    const double whole = Watch(path, run.frames).time;
    // Joining at step 240 means four seconds in, so a shorter run would not test the middle.
    EXPECT_GT(whole, 5);
    EXPECT_NEAR(Watch(path, run.frames, 240).time, whole, 0.1);
    EXPECT_NEAR(Watch(path, run.frames, SIZE_MAX).time, whole, 0.1) << "who stands behind the finish";
}

}
