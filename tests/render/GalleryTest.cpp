// Levels with everything that levels are made of, drawn as a player sees them.
#include <gtest/gtest.h>

#include "tests/game/entities/Course.h"
#include "tests/render/ShownGame.h"

namespace Brastel {

namespace {

// The size of the display outlives a test, so TearDown sets it back to 1280 by 720. GoogleTest
// calls TearDown even after SetUp has skipped.
class Gallery : public testing::Test {
protected:
    void SetUp() override {
        // GTEST_SKIP returns from SetUp, so the size stays as it was and the body of the test
        // doesn't run.
        if (!OffScreenWindow()) GTEST_SKIP() << "there are no graphics";
        Display::SetSize({1920, 1080});
    }
    void TearDown() override { Display::SetSize({1280, 720}); }
};

void Change(const std::string& theme, LevelData& level) { level.theme = theme; }

}

TEST_F(Gallery, PictureOfEveryEntity) {
    Course course({
        "############################################################",
        "#                                                          #",
        "#    H            O                    o                   #",
        "#                        U                                 #",
        "#                                                    I     #",
        "#          J    D    S         G##            T            #",
        "#                              ###g                        #",
        "#                              ###                         #",
        "#        /#\\                   ###       ~~~~~~            #",
        "# C  B  /###\\ ^^ b c  A  P  R  ###  u d  ~~~~~~   t    F   #",
        "##################==========###############################",
        "############################################################",
    });
    // Declared after the course because it works on the course's runtime and game, and so it is
    // destroyed before them.
    ShownGame shown(course.runtime, *course.game);
    // The map is 60 characters wide, so it takes two pictures, one around 18 and one around 44.
    shown.LookAt({18, 6}, 9);
    shown.Play(1.5);
    shown.Save("entities_left");
    shown.LookAt({44, 6}, 9);
    shown.Play(0.5);
    shown.Save("entities_right");
    // A bound and not an exact count: new entities may add some draw calls, but 150 of them fail.
    EXPECT_LT(shown.painter->Counts().drawCalls, 150);
}

TEST_F(Gallery, PictureOfEveryTheme) {
    // A course is built anew for each theme, as the theme is set in the level's data before the
    // game has it. The name of the theme is part of the picture's name, so the four don't
    // overwrite each other.
    for (const char* theme : {"mountains", "halloween", "christmas", "custom"}) {
        Course course(
            {
                "                              ",
                "                        ####  ",
                "          O      H      ####  ",
                "                              ",
                "                              ",
                "                           F  ",
                "                          ####",
                "C     B     A     ^^      ####",
                "#######    ###   ####     ####",
                "#######    ###   ####     ####",
                "#######    ###   ####     ####",
            },
            {}, [&](LevelData& level) { Change(theme, level); });
        ShownGame shown(course.runtime, *course.game);
        shown.Play(0.6);
        shown.LookAt({14, 6}, 7);
        shown.Play(1);
        shown.Save(std::string("theme_") + theme);
        EXPECT_LT(shown.painter->Counts().drawCalls, 150);
    }
}

}
