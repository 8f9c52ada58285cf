/*
 * Checks that several players can share one device without seeing or losing each other's files.
 * Each player signs in through PlayerFiles::GiveTo, leaves a club id, a medal, a level and a
 * replay, all named after the player, and must find exactly these on coming back. The second test
 * also breaks off a change of player after each possible number of renames and expects nobody to
 * have lost anything.
 */
#include "src/client/local/PlayerFiles.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "tests/DiskCalls.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

// The members are built before the constructor's body runs, so LocalData is loaded when the
// temporary folders are already in place.
class PlayerFilesTest : public testing::Test {
protected:
    PlayerFilesTest() { LocalData::Load(); }

    static std::string LevelOf(const std::string& player) {
        return data + "/levels/local/" + player + ".level";
    }
    static std::string ReplayOf(const std::string& player) { return data + "/replays/editor/" + player; }

    static void SignIn(const std::string& player) { PlayerFiles::GiveTo(player, "here"); }
    // Signs in first, so that all that is written afterwards counts as this player's.
    static void Play(const std::string& player) {
        SignIn(player);
        LocalData::Instance().lastClubId = player;
        LocalData::Save();
        LocalProgress& progress = LocalData::Instance().GetLocalProgress();
        progress.pendingLevelProgresses[player][1].medalType = MedalType::GOLD;
        progress.Save();
        Files::Write(LevelOf(player), player);
        Files::Write(ReplayOf(player), player);
    }
    // All that is theirs, and nothing else.
    static void ExpectOwn(const std::string& player) {
        SignIn(player);
        LocalData::Load();
        EXPECT_EQ(LocalData::Instance().userId, player);
        EXPECT_EQ(LocalData::Instance().lastClubId, player);
        const auto& medals = LocalData::Instance().GetLocalProgress().pendingLevelProgresses;
        EXPECT_TRUE(medals.Count() == 1 && medals.Has(player)) << player;
        EXPECT_THAT(Files::List(data + "/levels/local"), testing::ElementsAre(player + ".level"));
        EXPECT_THAT(Files::List(data + "/replays/editor"), testing::ElementsAre(player));
    }

    Runtime runtime;
    TemporaryFolders folders;
    inline static std::string data;
    void SetUp() override { data = Folders::Data(); }
};

TEST_F(PlayerFilesTest, WaitForTheirOwner) {
    LocalData::Instance().settings.audio.sfxVolume = 0.3f;
    for (const char* player : {"ann", "bob", "cem"}) Play(player);
    // The order covers a return after others, a neighbour, and bob twice in a row, where the owner
    // stays the same.
    for (const char* player : {"ann", "cem", "bob", "bob", "ann"}) ExpectOwn(player);
    EXPECT_EQ(LocalData::Instance().settings.audio.sfxVolume, 0.3f) << "is about the device";
}

TEST_F(PlayerFilesTest, AChangeThatStopsInTheMiddleLosesNothing) {
    // After the broken change from ann to bob, the next start may go on to bob, back to ann, or to
    // cem, who had no part in it.
    for (const std::string next : {"bob", "ann", "cem"}) {
        bool isWhole = false;
        // Allows 0 renames, then 1, then 2, until the change gets through whole, so each point of
        // failure is met once.
        for (int renames = 0; !isWhole; ++renames) {
            SCOPED_TRACE(next + " after " + std::to_string(renames));
            Files::DeleteFolder(data);
            LocalData::Load();
            for (const char* player : {"cem", "bob", "ann"}) Play(player);
            renamesLeft = renames;
            try {
                SignIn("bob");
                isWhole = true;
            } catch (const FileError&) {
            }
            renamesLeft = INT_MAX;
            LocalData::Load();  // as the next start does
            ExpectOwn(next);
            for (const char* player : {"ann", "bob", "cem"}) ExpectOwn(player);
            // Ends the loop if the change never gets through.
            ASSERT_LT(renames, 100);
        }
    }
}

}
