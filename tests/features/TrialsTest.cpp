// The scenes in which developers try one thing by itself, and what they are made of.
#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/controls/TextField.h"
#include "engine/files/Picture.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Interface.h"
#include "src/TrialScene.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/local/LocalData.h"
#include "src/features/debug/trials/FirebaseTestController.h"
#include "src/features/debug/trials/GridAtlas.h"
#include "src/features/debug/trials/LayoutSorterTestController.h"
#include "src/features/debug/trials/TrailTestController.h"
#include "src/features/debug/trials/TransformWidgetTestController.h"
#include "src/server/ServerThread.h"
#include "src/server/TestDocument.h"
#include "tests/RunUntil.h"
#include "tests/TemporaryFolders.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {

using testing::ElementsAre;

// Each test gets a fresh fixture. Open() builds a Runtime with one trial scene in it, and the
// tests then drive that scene by hand: time passes as Wait() and Drag() run frames, and input
// reaches it through Input::Current().
class TrialsTest : public testing::Test {
protected:
    // Members are built before this body runs, so the temporary folders are already there when the
    // local data is loaded.
    TrialsTest() {
        LocalData::Load();
        OffScreenWindow();  // all of them are drawn
    }

    void Wait(double seconds) {
        // Runs whole frames only: a rest shorter than 0.05 still gets a full frame, so a little
        // more time may pass than was asked for.
        for (; seconds > 0; seconds -= 0.05) runtime->RunFrame(0.05);
    }
    // References taken from Root() before a call are dead after it, since the old scene goes with
    // its Runtime.
    void Open(const std::string& name) {
        // Without this line make_unique would build the new Runtime while the old one was still
        // alive, as an assignment destroys the old value last.
        runtime = nullptr;  // one at a time
        runtime = std::make_unique<Runtime>();
        AddTrialScene(*runtime, name);
        Wait(0.2);
    }
    // Needs an earlier Open(); until then runtime is null.
    Object& Root() { return runtime->Scenes().front()->Root(); }
    // Both places are screen points. Each phase gets its own frame, and the finger is lifted where
    // it last moved to, so lifting adds no way of its own.
    void Drag(Vector2 from, Vector2 to) {
        Input& input = Input::Current();
        for (const auto& [phase, place] :
             {std::pair(TouchPhase::BEGAN, from), {TouchPhase::MOVED, to}, {TouchPhase::ENDED, to}}) {
            input.FeedTouch(0, phase, place);
            runtime->RunFrame(0.02);
        }
    }

    // Must stay above runtime: members are destroyed in reverse order, so the Runtime goes while
    // its folders still exist.
    TemporaryFolders folders;
    std::unique_ptr<Runtime> runtime;
};

TEST_F(TrialsTest, AllRunWithoutAWord) {
    std::vector<std::string> problems;
    Log::SetListener([&](LogLevel level, std::string_view line) {
        if (level == LogLevel::ERROR) problems.emplace_back(line);
    });
    // An error logged here stays in the list and shows up at the first check in the loop.
    Open("tile");
    const std::vector<std::string> names = TrialNames();
    EXPECT_EQ(names.size(), 10u);
    for (const std::string& name : names) {
        Open(name);
        EXPECT_THAT(problems, ElementsAre()) << name;
        // Keeps an error from being blamed on later scenes too. What the closing of one scene logs
        // counts for the next name, because Open() does the closing.
        problems.clear();
    }
    // The listener holds a reference to the local list, so it has to go before the test returns.
    // EXPECT doesn't leave the function on a failure, so this line is still reached.
    Log::SetListener(nullptr);
}

TEST_F(TrialsTest, TheCameraGoesAsNearAsOneLikesAndComesBack) {
    Open("tile");
    const auto& camera = *Root().FindInTree("cameraRef")->Get<Camera>();
    const float start = camera.HalfHeight();
    Input& input = Input::Current();
    const auto touch = [&](int finger, TouchPhase phase, Vector2 place) {
        input.FeedTouch(finger, phase, place);
        runtime->RunFrame(0.02);
    };
    touch(0, TouchPhase::BEGAN, {100, 100});
    touch(1, TouchPhase::BEGAN, {140, 100});
    // The fingers go from 40 apart to 80 apart, which leaves 40 / 80 of the half height.
    touch(1, TouchPhase::MOVED, {180, 100});
    EXPECT_NEAR(camera.HalfHeight(), start / 2, 0.01f);
    touch(0, TouchPhase::ENDED, {100, 100});
    touch(1, TouchPhase::MOVED, {140, 100});  // still against the place of the other one
    EXPECT_NEAR(camera.HalfHeight(), start, 0.01f);
    touch(1, TouchPhase::ENDED, {140, 100});
    // Each step of the wheel leaves 0.9 of the height. Forty of them leave about 0.015 of it, and
    // a lower limit above that would show here.
    for (int n = 0; n < 40; ++n) {
        input.FeedWheel({0, 1}, {100, 100});
        runtime->RunFrame(0.02);
    }
    EXPECT_NEAR(camera.HalfHeight(), start * std::pow(0.9f, 40.0f), 0.01f);
    auto& handler = *Root().GetInTree<CameraMovementHandler>();
    handler.ResetCamera();
    // Compared exactly and without a frame in between: the reset has to put back the starting
    // value itself, at once.
    EXPECT_EQ(camera.HalfHeight(), start);
    EXPECT_EQ(camera.GetObject().Position().XY(), Vector2());

    // With Alt one finger is two, and both can be seen.
    const auto countMarks = [&] {
        return std::ranges::count_if(Root().FindInTree("pointerContainer")->Children(), &Object::IsActive);
    };
    input.FeedKey(Key::LEFT_ALT, true);
    touch(0, TouchPhase::BEGAN, {100, 100});
    EXPECT_EQ(countMarks(), 2);
    touch(0, TouchPhase::MOVED, {80, 100});
    EXPECT_LT(camera.HalfHeight(), start);
    // Alt is let go while the finger is still down, and both marks must be gone after the touch
    // all the same.
    input.FeedKey(Key::LEFT_ALT, false);
    touch(0, TouchPhase::ENDED, {80, 100});
    EXPECT_EQ(countMarks(), 0);
}

TEST_F(TrialsTest, RowsSlideToTheirNewPlaces) {
    Open("layout_sorter");
    const auto names = [&] {
        std::vector<std::string> found;
        std::vector<LayoutSorterTestPlayerItem*> rows;
        Root().CollectInTree(rows);
        // The names come in the order in which the tree gives the rows, so the checks are about
        // that order and not about places on the screen.
        for (auto* row : rows)
            found.push_back(row->object->FindInTree("displayNameLabel")->Get<Label>()->Text());
        return found;
    };
    auto& controller = *Root().GetInTree<LayoutSorterTestController>();
    auto& field = *Root().GetInTree<TextField>();
    EXPECT_THAT(names(), ElementsAre("Ben", "Ana", "Dan", "Cleo"));
    // One entry that is no number leaves the whole order as it was, though the other three could
    // be read.
    field.SetText("3, 2, x, 0");
    controller.OnClickSort();
    Wait(1);
    EXPECT_THAT(names(), ElementsAre("Ben", "Ana", "Dan", "Cleo"));
    field.SetText("3, 2, 1, 0");
    controller.OnClickSort();
    Wait(1);
    EXPECT_THAT(names(), ElementsAre("Cleo", "Dan", "Ana", "Ben"));
}

TEST_F(TrialsTest, HandlesMoveAndTurnWhatIsSelected) {
    Open("transform_widget");
    auto& controller = *Root().GetInTree<TransformWidgetTestController>();
    const auto& camera = *Root().GetInTree<Camera>();
    Object& square = *Root().FindInTree("targets")->Children()[0];
    Object& circle = *Root().FindInTree("targets")->Children()[1];
    const Vector2 squarePlace = square.Position().XY(), circlePlace = circle.Position().XY();

    // Adding is switched on first, so that the second Select() joins the circle to the square
    // instead of replacing it.
    controller.OnClickSelectAdd();
    controller.Select(squarePlace);
    controller.Select(circlePlace);
    Wait(0.1);
    // Drag() takes screen points, so the middle between the two is worked out in the world and
    // then converted.
    const Vector2 middle = camera.WorldToScreen((squarePlace + circlePlace) * 0.5f);
    Drag(middle, middle + Vector2(100, 40));
    // The drag as a distance in the world. Taking the difference of two converted points cancels
    // the place of the camera.
    const Vector2 way = camera.ScreenToWorld(middle + Vector2(100, 40)) - camera.ScreenToWorld(middle);
    EXPECT_NEAR((square.Position().XY() - squarePlace - way).Length(), 0, 0.01f);
    EXPECT_NEAR((circle.Position().XY() - circlePlace - way).Length(), 0, 0.01f);

    // Half a turn around the middle: they change places.
    Wait(0.1);
    const Vector2 handle = Rectangle::Of(*Root().FindInTree("rotateTransform"))->OnScreen().Center();
    const Vector2 newMiddle = middle + Vector2(100, 40);
    // Mirrors the handle through the new middle: from 50 above it to 50 below it, for example,
    // which is half a turn.
    Drag(handle, newMiddle * 2 - handle);
    EXPECT_NEAR((square.Position().XY() - circlePlace - way).Length(), 0, 0.05f);

    controller.OnClickReset();
    EXPECT_EQ(square.Position().XY(), squarePlace);
    EXPECT_FALSE(Root().FindInTree("transformWidget")->IsActive());
}

TEST_F(TrialsTest, ACharacterFliesWithItsTrailAndCanBePictured) {
    Open("trail");
    auto& controller = *Root().GetInTree<TrailTestController>();
    auto& view = *Root().GetInTree<CharacterEntityView>();
    // The trail may not be there yet in the first frames, hence the null check before Emitting().
    ASSERT_TRUE(RunUntil(*runtime, [&] { return view.trail && view.trail->Emitting(); }));
    const float x = view.object->Position().x;
    Wait(1);
    EXPECT_NEAR(view.object->Position().x - x, 20, 0.5f);
    EXPECT_EQ(view.object->Position().y, 0);
    EXPECT_NEAR(Root().FindInTree("cameraRef")->Position().x, view.object->Position().x, 0.5f);

    auto& field = *Root().GetInTree<TextField>();
    // An empty name and one that leads out of the folder come first; after all three clicks the
    // folder may hold only flight.png.
    for (const char* name : {"", "../flight", "flight"}) {
        field.SetText(name);
        controller.OnClickSaveImage();
    }
    EXPECT_THAT(Files::List(Folders::Data() + "/pictures"), ElementsAre("flight.png"));
    EXPECT_EQ(DecodePicture(Files::Read(Folders::Data() + "/pictures/flight.png")).width, 380);
}

TEST_F(TrialsTest, ANumberOnTheServerIsCountedUp) {
    const auto server = std::make_unique<ServerThread>(ServerOptions{});
    SetServer(server->Address());
    // The document is written on the server before the scene opens, so the first fetch finds 5.
    server->Run(
        [](Server& here) { here.store.Commit([&] { here.store.Edit<TestDocument>("test").value = 5; }); });
    Open("backend");
    auto& controller = *Root().GetInTree<FirebaseTestController>();
    const auto shows = [&](const char* text) {
        const Label& label = *Root().FindInTree("statusLabel")->Get<Label>();
        return RunUntil(*runtime, [&] { return label.Text() == text; });
    };
    controller.OnClickCheckDependencies();
    EXPECT_TRUE(shows("Firebase available"));
    EXPECT_TRUE(Root().FindInTree("readyGo")->IsActive());
    controller.OnClickFetch();
    EXPECT_TRUE(shows("Current value: 5"));
    // Each answer is waited for before the next click, so the steps are 5 to 6 and 6 to 7.
    for (const char* text : {"Value increased: 6", "Value increased: 7"}) {
        controller.OnClickIncrease();
        EXPECT_TRUE(shows(text));
    }
    // Looks into the store itself, as the label alone would not prove that the number was saved.
    server->Run([](Server& here) {
        here.store.Commit([&] { EXPECT_EQ(here.store.Get<TestDocument>("test").value, 7); });
    });
    // The server is a local and would be destroyed before the fixture's Runtime, so the Runtime is
    // ended first by hand.
    runtime = nullptr;
    SetServer("");
}

TEST(GridAtlasTest, FillsItsCellsInOrderAndBeginsAnew) {
    const Texture picture(201, 134);
    for (const bool multipage : {false, true}) {
        GridAtlas atlas(201, 134, multipage, 512, 512);
        std::vector<std::shared_ptr<const Sprite>> sprites;
        // Two columns and three rows fit into 512 by 512, so six sprites fill a page and the
        // seventh needs a new beginning.
        for (int n = 0; n < 7; ++n) sprites.push_back(atlas.SetSprite(std::to_string(n), picture, 0, 0));
        // The fourth sprite lies in the second column of the second row; its area is 2 smaller
        // than the picture each way.
        EXPECT_EQ(sprites[3]->area, (Rect{204, 137, 199, 132}));
        EXPECT_EQ(atlas.Pages().size(), multipage ? 2u : 1u);
        // With one page the seventh sprite takes over the first cell: "0" is forgotten and its
        // Sprite object is used again. With several pages it opens a second page and "0" stays.
        EXPECT_EQ(atlas.TryGetSprite("0"), multipage ? sprites[0] : nullptr);
        EXPECT_EQ(sprites[6] == sprites[0], !multipage);

        EXPECT_EQ(atlas.SetSprite("4", picture, 0, 0), sprites[4]);
        // Only the seventh sprite has used a cell since the new beginning. Setting "4" again gave
        // back the known sprite and took no cell.
        EXPECT_EQ(atlas.Pages().back().gridIndex, Vector2Int(1, 0));
        atlas.RemoveSprite("4");
        EXPECT_FALSE(atlas.TryGetSprite("4"));
    }
    // A cell needs more than one spare unit beside its 201, so not even one column fits here.
    EXPECT_THROW(GridAtlas(201, 134, false, 202, 512), Error);
}

}
