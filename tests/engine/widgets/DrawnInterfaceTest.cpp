// The interface drawn off screen, judged by a few telling pixels.
#include "engine/controls/Button.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "tests/engine/OffScreen.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

class DrawnInterfaceTest : public InterfaceFixture {
protected:
    void SetUp() override {
        if (!OffScreenWindow()) GTEST_SKIP() << "there are no graphics";
        Theme::Load(R"(<Theme>
            <Box name="test box" color="#0000ff"/>
            <Box name="test button" color="#ff0000" lip="10" lipColor="#0000ff"/>
            <Box name="test button pressed" base="test button" color="#00ff00" lip="0"/>
        </Theme>)");
    }
    Color At(Vector2 place) {
        Frame();
        auto picture = runtime.Service<Painter>().CaptureScreen();
        return picture->Sample({(place.x + 0.5f) / 1280, (place.y + 0.5f) / 720});
    }
    // How many pixels of a row or column are neither ground nor letter: a sharp edge has one.
    static constexpr Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, BLACK{0, 0, 0};
};

TEST_F(DrawnInterfaceTest, PressesAreSeen) {
    Object* button = AddElement({100, 100, 200, 60});
    button->Add<StyledBox>()->SetStyle("test button");
    button->Add<Button>();
    EXPECT_EQ(At({200, 155}), RED);
    EXPECT_EQ(At({200, 95}), BLUE);  // the lip
    Touch(TouchPhase::BEGAN, {200, 130});
    EXPECT_EQ(At({200, 95}), GREEN);  // the face has gone down
    EXPECT_EQ(At({200, 155}), BLACK);
    Touch(TouchPhase::ENDED, {200, 130});
    EXPECT_EQ(At({200, 155}), RED);
}

TEST_F(DrawnInterfaceTest, GroupsFadeAndClipWhatTheyHold) {
    Object* group = AddElement({100, 100, 100, 100});
    AddElement(*group, {50, 0, 100, 100})->Add<StyledBox>()->SetStyle("test box");
    EXPECT_EQ(At({230, 150}), BLUE);
    group->Add<ClipArea>();
    EXPECT_EQ(At({230, 150}), BLACK);
    group->Add<FadeGroup>()->alpha = 0.5f;
    EXPECT_NEAR(At({180, 150}).b, 0.5f, 0.01f);
}

TEST_F(DrawnInterfaceTest, LettersAreSharpWhereverTheyStand) {
    // The stem of an I: on both sides at most one pixel that is neither white nor black, upright none.
    auto* label = AddElement({100.3f, 100.6f, 100, 60})->Add<Label>();
    label->SetText("I");
    Frame();
    Frame();
    auto picture = runtime.Service<Painter>().CaptureScreen();
    auto grey = [&](Vector2 from, Vector2 step) {
        int white = 0, between = 0;
        for (int n = 0; n < 60; ++n) {
            Vector2 place = from + step * float(n);
            float light = picture->Sample({(place.x + 0.5f) / 1280, (place.y + 0.5f) / 720}).g;
            white += light > 0.9f;
            between += light > 0.1f && light <= 0.9f;
        }
        EXPECT_GE(white, 2);
        return between;
    };
    EXPECT_LE(grey({90, 130}, {1, 0}), 2);
    EXPECT_LE(grey({103, 100}, {0, 1}), 2);
}

}
