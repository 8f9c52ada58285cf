// What a character does, as strips of pictures (see ShownGame.h).
#include <gtest/gtest.h>

#include "engine/content/Template.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/shared/records/GameSettings.h"
#include "tests/shared/game/Course.h"
#include "tests/shared/game/ShownGame.h"

namespace Brastel {

namespace {

// The side of a picture in pixels, for the display as well as for the tiles of a sheet.
// Strip::Save copies rows of this length, so the display must have this size while a strip is
// taken.
constexpr int SIDE = 320;

CharacterEntity& Runner(const ShownGame& shown) { return *shown.game.GetEntityWithType<CharacterEntity>(); }

// Pictures to be looked at, with no expectations to fail. Parade lines up all skins or trails in
// one picture, while Strip follows a single character through a run and joins its moments into a
// sheet.
class CharacterPictures : public testing::Test {
protected:
    void SetUp() override {
        // Asked first, so that an ordinary test run doesn't even need a window.
        if (!std::getenv("PICTURES")) GTEST_SKIP() << "nobody wants to look";
        if (!OffScreenWindow()) GTEST_SKIP() << "there are no graphics";
        Display::SetSize({SIDE, SIDE});
    }
    // Previews: characters that code moves, without a run.
    void Parade(const std::string& name, const std::string& folder, int columns,
                const std::function<void(CharacterEntityView&)>& change, float speed) {
        // Replaces the square set in SetUp, since a parade is saved as one wide picture.
        Display::SetSize({1500, 900});
        // The smallest course; it lends the parade its runtime, its game and the prefab of the
        // runners.
        Course course({"C", "#"});
        ShownGame shown(course.runtime, *course.game);
        auto settings = std::make_shared<GameSettings>();
        settings->goldEffectSkins = {"king"};
        settings->silverEffectSkins = {"fox"};
        settings->bronzeEffectSkins = {"bee"};
        SetGameSettings(settings);
        std::vector<CharacterEntity*> runners;
        for (const std::string& address : Content::Current().Addresses<Template>()) {
            if (!address.starts_with(folder)) continue;
            // What follows the folder is the id: "prefabs/skins/fox" gives "fox".
            std::string id = address.substr(folder.size());
            auto* runner = course.game->characterPrefab->Instantiate(*course.game->entityContainer)
                               ->Get<CharacterEntity>();
            runner->Initialize(*course.game);
            auto* view = runner->Get<CharacterEntityView>();
            runner->displayName = id;
            view->Initialize();
            // The speed also selects what is on show. Moving runners all wear the generic skin and
            // differ in their trails; standing ones differ in their skins.
            view->SetSkin(speed > 0 ? "generic" : id);
            view->SetTrail(speed > 0 ? id : "default", "");
            while (!view->character || !view->trail) shown.Frame();
            // Only now, after the loop above has let frames pass until character and trail exist,
            // is there something to change.
            change(*view);
            runners.push_back(runner);
        }
        // Rounds up: 9 runners in 4 columns need (9 + 3) / 4 = 3 rows.
        int rows = (int(runners.size()) + columns - 1) / columns;
        // Trails get 1.5 seconds to grow; for standing characters a third of a second will do.
        for (int frame = 0; frame < (speed > 0 ? 90 : 20); ++frame) {
            float time = float(frame) / 60;
            for (int n = 0; n < int(runners.size()); ++n) {
                // Four units between columns and two between rows, with a gentle bobbing on top.
                // In 4 columns, runner 5 starts at x 4 and y 98.
                runners[size_t(n)]->pos = {float(n % columns) * 4 + time * speed,
                                           100 - float(n / columns) * 2 + std::sin(time * 5) * 0.3f};
                // The position is set by hand, so the velocity has to be stated separately to
                // agree with it.
                if (speed > 0) runners[size_t(n)]->velocity = {speed, 0};
                runners[size_t(n)]->SynchronizeTransform();
                auto* view = runners[size_t(n)]->Get<CharacterEntityView>();
                // Asked on both sides of Render, so that the trail is emitting while the view
                // renders and still is afterwards.
                if (speed > 0 && !view->trail->Emitting()) view->trail->StartTrail();
                view->Render();
                if (speed > 0 && !view->trail->Emitting()) view->trail->StartTrail();
            }
            // Half the visible height, from whichever needs more room. Seven columns ask for 9.1,
            // which at 1500 by 900 shows about 15 units to each side of the middle, enough for the
            // 12 to the outermost runner.
            float height = std::max(float(rows) + 0.5f, float(columns) * 1.3f);
            // Moves along with the runners and stays on the middle of the grid: three rows lie at
            // 100, 98 and 96, so y is 98.
            shown.LookAt({float(columns - 1) * 2 + time * speed, 101 - float(rows)}, height);
            shown.Frame();
        }
        shown.Save(name);
    }
    // Runs after a skipped SetUp too. The display size is shared, so later tests must find the
    // usual one.
    void TearDown() override { Display::SetSize({1280, 720}); }

    // Moments side by side, the camera on the character.
    class Strip {
    public:
        // Keeps a reference, so the shown game has to outlive the strip.
        Strip(ShownGame& shown, float halfHeight) : shown(shown), halfHeight(halfHeight) {}
        // Lets the time pass first and takes the picture afterwards, so each moment shows the
        // state after its interval, with the button held or released throughout.
        void Add(int moments, double apart, bool press = false) {
            for (int n = 0; n < moments; ++n) {
                // The tolerance absorbs rounding: 1/20 of a second must be three frames, not a
                // fourth because the sum fell just short of it.
                for (double time = 0; time < apart - 1e-6; time += 1 / 60.0) {
                    shown.driver->press = press;
                    shown.LookAt(Runner(shown).pos, halfHeight);
                    shown.Frame();
                }
                pictures.push_back(shown.Look());
            }
        }
        void Save(const std::string& name) {
            const char* folder = std::getenv("PICTURES");
            if (!folder) return;
            // Six to a row, rounded up: the 18 moments of a hop fill three rows.
            int columns = 6, rows = (int(pictures.size()) + columns - 1) / columns;
            Picture all;
            all.width = columns * (SIDE + 4);
            all.height = rows * (SIDE + 4);
            // White and opaque everywhere, so the 4 pixels left free beside and below each picture
            // appear as lines between them.
            all.pixels.assign(size_t(all.width * all.height) * 4, 255);
            for (int n = 0; n < int(pictures.size()); ++n) {
                for (int y = 0; y < SIDE; ++y) {
                    const uint8_t* from = pictures[size_t(n)].pixels.data() + size_t(y * SIDE) * 4;
                    // Picture 7 belongs in the second row and second column, so its corner is at
                    // 324, 324.
                    int row = n / columns * (SIDE + 4) + y, column = n % columns * (SIDE + 4);
                    std::copy_n(from, SIDE * 4, all.pixels.data() + size_t(row * all.width + column) * 4);
                }
            }
            Files::Write(std::string(folder) + "/" + name + ".png", EncodePng(all));
        }

    private:
        ShownGame& shown;
        float halfHeight;
        std::vector<Picture> pictures;
    };

    static void Dress(ShownGame& shown, const std::string& skin, const std::string& trail = "default",
                      const std::string& hook = "default", const std::string& glider = "default") {
        auto* view = Runner(shown).Get<CharacterEntityView>();
        view->SetSkin(skin);
        view->SetTrail(trail, "");
        view->SetHookSkin(hook);
        view->SetGliderSkin(glider);
        while (!view->character || !view->trail || !view->hook || !view->glider) shown.Frame();
        // The loop above waits until all four parts exist; this lets the character settle before
        // the first picture.
        shown.Play(0.3);
    }
};

}

TEST_F(CharacterPictures, EveryTrail) {
    // A speed above 0 makes Parade read the ids as trails.
    Parade(
        "trails", "prefabs/trails/", 4, [](CharacterEntityView&) {}, 12);
}

TEST_F(CharacterPictures, EveryGhost) {
    Parade(
        "skins_ghosts", "prefabs/skins/", 7, [](CharacterEntityView& view) { view.SetGhost(true); }, 0);
}

TEST_F(CharacterPictures, EverySkin) {
    Parade(
        "skins", "prefabs/skins/", 7, [](CharacterEntityView& view) { view.SetSkinNightMode(false); }, 0);
    // A second sheet of the same skins; both set the mode explicitly and don't rely on a default.
    Parade(
        "skins_night", "prefabs/skins/", 7, [](CharacterEntityView& view) { view.SetSkinNightMode(true); },
        0);
}

TEST_F(CharacterPictures, Hop) {
    Course course({"                    ", "                    ", "                    ",
                   "                    ", "C                   ", "####################",
                   "####################"});
    ShownGame shown(course.runtime, *course.game);
    Dress(shown, "default");
    Strip strip(shown, 2.5f);
    strip.Add(1, 0.1);
    // Held for 6 * 1/20 = 0.3 seconds, then released for the remaining 11 moments.
    strip.Add(6, 1 / 20.0, true);
    strip.Add(11, 1 / 20.0);
    strip.Save("hop");
}

TEST_F(CharacterPictures, Swing) {
    Course course({"                              ", "        H                     ",
                   "                              ", "                              ",
                   "                              ", "                              ",
                   "C                             ", "##############################",
                   "##############################"});
    ShownGame shown(course.runtime, *course.game);
    Dress(shown, "frog", "hearts");
    Strip strip(shown, 5);
    strip.Add(4, 1 / 12.0, true);
    // A single frame without the button, so that the next hold counts as a new press.
    strip.Add(1, 1 / 60.0);
    strip.Add(12, 1 / 20.0, true);
    strip.Add(7, 1 / 12.0);
    strip.Save("swing");
}

TEST_F(CharacterPictures, FanAndDash) {
    Course course({"                              ", "                              ",
                   "                              ", "                              ",
                   "                              ", "      D                       ",
                   "                              ", "C   A                         ",
                   "##############################"});
    ShownGame shown(course.runtime, *course.game);
    Dress(shown, "king", "rainbow");
    Strip strip(shown, 4);
    strip.Add(4, 1 / 12.0, true);
    // This release and the one further down split the holding into three separate presses.
    strip.Add(1, 1 / 60.0);
    strip.Add(7, 1 / 15.0, true);
    strip.Add(1, 1 / 60.0);
    strip.Add(11, 1 / 30.0, true);
    strip.Save("fan_dash");
}

TEST_F(CharacterPictures, Glide) {
    Course course({"                              ", "                              ",
                   "                              ", "                              ",
                   "                              ", "                              ",
                   "                              ", "C   A       B   bbbb          ",
                   "####################======####"});
    ShownGame shown(course.runtime, *course.game);
    Dress(shown, "cat", "stardust");
    Strip strip(shown, 3);
    // Sets the character down at a chosen place, so the strip doesn't have to follow it all the
    // way there. The transform is synchronized because only the position was changed.
    auto put = [&](float x) {
        course.character->pos = {x, 1.5f};
        course.character->SynchronizeTransform();
        shown.Play(0.1);
    };
    shown.Play(1);
    // Within the column of the A, which has index 4 in the map.
    put(4.5f);
    strip.Add(9, 1 / 20.0, true);
    strip.Add(3, 1 / 20.0);
    // Just before the four b, which begin at column 16.
    put(15.5f);
    strip.Add(6, 1 / 20.0);
    strip.Save("glide");
}

TEST_F(CharacterPictures, DeathAndRevival) {
    Course course(
        {"                ", "                ", "                ", "C     ^^^^      ", "################"});
    ShownGame shown(course.runtime, *course.game);
    Dress(shown, "default");
    Strip strip(shown, 3);
    strip.Add(1, 1 / 60.0);
    // The frames right after the death are taken one by one, the later ones at 1/15 of a second.
    course.character->Die();
    strip.Add(3, 1 / 60.0);
    strip.Add(8, 1 / 15.0);
    // Passes without pictures, between the end of the death and the preparation for the revival.
    shown.Play(0.6);
    // Comes before Revive, with three moments in between to show the waiting state.
    course.character->ReadyToRevive();
    strip.Add(3, 0.2);
    course.character->Revive();
    strip.Add(9, 1 / 20.0);
    strip.Save("death");
}

}
