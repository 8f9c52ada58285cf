// Levels with everything that levels are made of, drawn as a player sees them.
#include <gtest/gtest.h>

#include "engine/draw/Display.h"
#include "engine/widgets/Canvas.h"
#include "src/shared/level/LevelCatalogue.h"
#include "tests/shared/game/Course.h"
#include "tests/shared/game/Runs.h"
#include "tests/shared/game/ShownGame.h"

namespace Brastel {

namespace {

// Each test builds a level, lets it run for a while, and saves what is drawn. The limit on draw
// calls is the only expectation, so the tests are of use even when nobody looks at the pictures.
class Gallery : public testing::Test {
protected:
    void SetUp() override {
        if (!OffScreenWindow()) GTEST_SKIP() << "there are no graphics";
        // Lasts only until the end of SetUp; the tests get their runtimes from a Course or make
        // their own.
        Runtime runtime;
        GetLevelCatalogue();  // comes from the content, which a runtime has
        // Large only for whoever looks at them.
        Display::SetSize(std::getenv("PICTURES") ? Vector2Int{1920, 1080} : Vector2Int{480, 270});
    }
    // Undoes either of the two sizes for the tests that follow.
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
    ShownGame shown(course.runtime, *course.game);
    // At 16:9 a half height of 9 shows 16 units to each side, here x from 2 to 34. The second view
    // reaches from 28 to 60, so the two overlap and nothing in between is missed.
    shown.LookAt({18, 6}, 9);
    shown.Play(1.5);
    shown.Save("entities_left");
    shown.LookAt({44, 6}, 9);
    shown.Play(0.5);
    shown.Save("entities_right");
    EXPECT_LT(shown.painter->Counts().drawCalls, 150);
}

TEST_F(Gallery, PictureOfEveryObject) {
    std::shared_ptr<LevelData> level = LevelData::NewRavuLevel();
    level->GetRavuObject(2)->scale = {40, 1};  // the ground
    // The new objects are numbered from 3, after the ground, which has id 2.
    int32_t nextId = 3, column = 0;
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        const std::string& name = prefab->name;
        // Those that are turned look like the first.
        bool isVariant = name.find(" lower ") != name.npos || name.find(" upper ") != name.npos ||
                         name.find(" on the ") != name.npos || name.find(" to the ") != name.npos;
        using enum RavuPrefabType;
        RavuPrefabType type = prefab->info->type;
        // Besides the variants, types that are not put on show as single objects are left out.
        if (isVariant || type == GROUP || type == SPAWN || type == CHARACTER) continue;
        auto data = std::make_shared<RavuObjectData>();
        data->id = nextId++;
        data->prefabId = id;
        // Twelve to a row, from x -22 to 22. The thirteenth has column 12 and starts the second
        // row at -22, 15.5.
        data->pos = {float(column % 12) * 4 - 22, 20 - float(column / 12) * 4.5f};
        data->scale = {1, 1};
        data->layerId = level->layers.front()->id;
        level->objects.Set(data->id, data);
        // An object is entered twice, in the level by its id and in the list of its layer, and its
        // layerId has to agree with that list.
        level->layers.front()->objectIds.push_back(data->id);
        // Counts only what was placed, so skipped prefabs leave no gaps in the grid.
        ++column;
    }
    Course course(level);
    ShownGame shown(course.runtime, *course.game);
    // Shows y from -5.5 to 23.5 and almost 26 units to each side, which takes in all twelve
    // columns.
    shown.LookAt({0, 9}, 14.5f);
    shown.Play(1);
    shown.Save("objects");
    EXPECT_LT(shown.painter->Counts().drawCalls, 150);
}

TEST_F(Gallery, PictureOfARun) {
    Runtime runtime;
    ShownGame shown(runtime, Runs::Load(runtime, Runs::MakeTileLevel()));
    // Each round adds 1.2 seconds, so the pictures are taken at 1.2, 2.4 and 3.6 seconds of the
    // run.
    for (int n = 0; n < 3; ++n) {
        shown.Play(0.9);
        shown.Play(0.3, true);
        shown.Save("run_" + std::to_string(n));
    }
    // Checked before the overlays are added, so the limit applies to the level without them.
    EXPECT_LT(shown.painter->Counts().drawCalls, 150);

    // The overlays get a canvas in a scene of their own, apart from the level.
    shown.renderer.AddOverlays(*runtime.AddScene("interface").Add()->Add<Canvas>()->object);
    shown.game.cinematic = true;
    shown.game.SetGameText("Something stirs behind the door.", 5);
    shown.game.ShowDialog("Who goes there?", {12, 5}, false, 5);
    shown.Play(1);
    shown.Save("run_cinematic");
}

TEST_F(Gallery, PictureOfEveryTheme) {
    // The same map for each theme, so the pictures differ in nothing but the theme, which is
    // written into the level data before the course is used.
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
        // Near the middle of the map, which is 30 wide and 11 high; the half height of 7 leaves
        // some background above and below.
        shown.LookAt({14, 6}, 7);
        shown.Play(1);
        shown.Save(std::string("theme_") + theme);
        EXPECT_LT(shown.painter->Counts().drawCalls, 150);
    }
}

}
