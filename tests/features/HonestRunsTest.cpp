// Players who press at random, on the real game screen, and the check that their runs have to pass. Others
// press with --gtest_random_seed=7.
#include <random>

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/hud/GameUI.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/ReplayValidator.h"
#include "tests/RunUntil.h"
#include "tests/features/GameScreenFixture.h"

namespace Brastel {

// Plays each level with random input, then runs the validator over every attempt that the local
// history has kept. Since the presses follow from the seed, a failure can be played again.
class HonestRunsTest : public GameScreenFixture {
protected:
    HonestRunsTest() {
        LocalGameSettings& settings = LocalData::Instance().settings.game;
        // Attempts that were broken off have to pass too, and room for 1000 keeps early ones from
        // being dropped before they are checked.
        settings.saveUnfinishedRuns = true;
        settings.maxUnfinishedLocalRunHistorySize = settings.maxLocalRunHistorySize = 1000;
    }
    // The settings belong to the shared LocalData, so they go back to their defaults for the tests
    // that follow.
    ~HonestRunsTest() override { LocalData::Instance().settings.game = {}; }

    // The number drawn is at least 0 and below 1, so a share of 0 never happens and a share of 1
    // always does.
    bool Chance(double share) { return std::uniform_real_distribution<>()(random) < share; }

    // Fingers come down and go, the frames are short and long, and now and then a button is pressed.
    void Play(std::shared_ptr<LevelData> played, double seconds) {
        level = std::move(played);
        Open();
        auto& display = Dialogs::Get<GameUI>();
        std::array<bool, 2> isDown{};
        for (double time = 0; time < seconds;) {
            for (int finger : {0, 1}) {
                // Asked once a frame for each finger. A finger that is down lifts with 0.3, so it
                // stays for about three frames; the second one comes down far less often than the
                // first.
                if (!Chance(isDown[size_t(finger)] ? 0.3 : finger == 0 ? 0.3 : 0.02)) continue;
                isDown[size_t(finger)] ^= true;
                const Vector2 place{Chance(0.5) ? 60.0f : 260.0f, 90};
                input.FeedTouch(
                    finger, isDown[size_t(finger)] ? TouchPhase::BEGAN : TouchPhase::ENDED, place);
            }
            if (screen.Running && display.IsOpen()) {
                const bool hasCheckpoint = screen.Character && screen.Character->checkpointEntityId != 0;
                // Restarting is ten times as likely with a checkpoint, so that returning to one is
                // played often enough.
                if (Chance(hasCheckpoint ? 0.01 : 0.001)) display.OnClickRestart();
                if (Chance(0.0005)) display.OnLongPressRestart();
                if (level->allowDirectionChange && Chance(0.03)) display.OnClickChangeDirection();
            }
            // From one sixtieth of a second to a fifth: a single frame may have to make up for
            // twelve steps.
            const double frame = std::uniform_int_distribution<>(1, 12)(random) / 60.0;
            runtime.RunFrame(frame);
            time += frame;
            if (screen.game->logicState == GameLogicState::ENDED) screen.Restart();
        }
        // No finger may stay down into the next level, where isDown starts out as up again.
        for (int finger : {0, 1}) input.FeedTouch(finger, TouchPhase::ENDED, {60, 90});
        Screens::Instance().OpenMenu();
        runtime.RunFrame(0.001);
    }

    // All that was played on the level, in whatever attempt. Gives how many runs that were.
    int ExpectThatAllCount() {
        LocalRunList& runs = LocalData::Instance().GetLocalRunList(level->id, level->version);
        int count = 0;
        for (const auto* list : {&runs.unfinishedLocalRuns, &runs.localRuns}) {
            for (const std::shared_ptr<LocalRun>& run : *list) {
                // Replays are written in the background, and the validator needs the file.
                RunUntil(runtime, [&] { return !run->replayPath.empty(); });
                const auto result = ReplayValidator::Validate(level, run->replayPath, nullptr, run->time);
                // A finished run must confirm its time. One that was broken off has no finish to
                // confirm, so it counts when it replays without an error and without a difference.
                const bool counts = list == &runs.localRuns ? result.Confirms(run->time)
                                                            : result.error.empty() && result.differences == 0;
                EXPECT_TRUE(counts) << level->id << " attempt " << count << " " << ToJson(result).ToString();
                ++count;
            }
        }
        return count;
    }

    // The same seed gives the same presses, and each test starts its own sequence.
    std::mt19937 random{uint32_t(GTEST_FLAG_GET(random_seed))};
};

TEST_F(HonestRunsTest, CountOnEveryLevelOfTheGame) {
    int runs = 0;
    for (const std::string& address : Content::Current().Addresses<Bytes>()) {
        const size_t at = address.find("/LevelData/");
        if (at == std::string::npos || address.find("/tutorial/") != std::string::npos) continue;
        std::exception_ptr error;
        auto played = LevelDataSerializer::LoadStockLevelData(*Content::Current().Get<Bytes>(address), error);
        ASSERT_TRUE(played);
        // The text searched for has 11 characters. What follows it is the id up to the last dash:
        // "…/LevelData/abc-1" gives "abc". An address without a dash wouldn't do, as the cut needs
        // one.
        played->id = address.substr(at + 11);
        played->id.resize(played->id.rfind('-'));
        Play(played, 15);
        runs += ExpectThatAllCount();
    }
    // Keeps the test from passing when no level was found or no run was recorded.
    EXPECT_GT(runs, 50);
}

}
