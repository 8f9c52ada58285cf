/*
 * Checks where elements end up once their anchors, stacks, grids, texts and canvas have been laid
 * out. The tests build a small tree on the canvas of the fixture, change it, run a frame and
 * compare rectangles, since layout is settled in the frame or by an explicit UpdateLayout. Places
 * are given from the lower left corner with y upwards, so a column begins at its greatest y. The
 * expected numbers follow from the sizes, paddings and gaps set at the start of each test.
 */
#include "engine/widgets/Label.h"
#include "engine/widgets/LayoutGroup.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

class LayoutTest : public InterfaceFixture {
protected:
    // Sets a described field from text by its name. A failed assertion leaves only this helper,
    // and the calling test goes on.
    template <class T>
    static void Set(Component* component, std::string_view field, T text) {
        ASSERT_TRUE(component->Type().FindField(field)->setText(*component, text)) << field;
    }
    // Gives a size but no position, which is left to the group that holds the row.
    Rectangle* AddRow(Object& parent, float width, float height) {
        auto* area = Object::Make(parent)->Add<Rectangle>();
        area->SetWidth(width);
        area->SetHeight(height);
        return area;
    }
};

TEST_F(LayoutTest, ElementsHangOnTheirAnchors) {
    Object* parent = AddElement({100, 100, 400, 300});
    auto* child = Object::Make(*parent)->Add<Rectangle>();
    struct {
        std::string_view place, insets;
        Rect expected;
    } cases[] = {
        {"center", "0", {280, 240, 40, 20}},           {"top right", "0", {460, 380, 40, 20}},
        {"top right", "0 0 10 5", {450, 375, 40, 20}}, {"left", "7 0", {107, 240, 40, 20}},
        {"fill", "10 20", {110, 120, 380, 260}},       {"bottom wide", "10 20", {110, 120, 380, 20}},
        {"0.5 0 1 1", "0", {300, 100, 200, 300}},
    };
    // A new child for each case, so that no place, inset or size of the case before lingers. With
    // "top right" and insets "0 0 10 5" the right edge is at 500 - 10 and the top at 400 - 5,
    // which puts the corner at (450, 375).
    for (const auto& one : cases) {
        child->object->Destroy();
        child = Object::Make(*parent)->Add<Rectangle>();
        Set(child, "place", one.place);
        Set(child, "insets", one.insets);
        // These count only along an axis whose two anchors coincide. "fill" stretches both, so the
        // insets alone give 400 - 2 * 10 by 300 - 2 * 20.
        child->SetWidth(40);
        child->SetHeight(20);
        Frame();
        EXPECT_EQ(child->OnScreen(), one.expected) << one.place << " / " << one.insets;
    }
}

TEST_F(LayoutTest, SizesAndPositionsFollowTheParentAndCode) {
    Object* parent = AddElement({0, 0, 400, 300});
    auto* child = Object::Make(*parent)->Add<Rectangle>();
    // Anchored over the full width and the lower half of the parent, with the pivot in the middle.
    // That span is 400 × 150 with its centre at (200, 75). Moved by (10, 20), the child's centre
    // is at (210, 95) and its corner at (60, 45).
    child->SetPlace({{0, 0}, {1, 0.5f}, {0.5f, 0.5f}});
    child->SetSize({300, 100});
    child->SetPosition({10, 20});
    Frame();
    EXPECT_EQ(child->OnScreen(), Rect(60, 45, 300, 100));
    // A stretched child keeps its difference to the anchored span, here -100 and -50. The span
    // grows to 500 × 200, so the size becomes 400 × 150.
    Rectangle::Of(*parent)->SetSize({500, 400});
    Frame();
    EXPECT_EQ(child->Size(), Vector2(400, 150));
    EXPECT_EQ(child->Position(), Vector2(10, 20));
    child->object->SetLocalPosition(child->object->LocalPosition() + Vector3{5, 0});
    EXPECT_EQ(child->Position(), Vector2(15, 20));

    Object* copy = child->object->Clone(*parent);
    Frame();
    EXPECT_EQ(Rectangle::Of(*copy)->OnScreen(), child->OnScreen());

    parent->SetLocalScale(Vector2{2, 2});
    parent->SetLocalAngle(90);
    Vector2 local;
    // A point taken to the world and back must return to itself, also when the parent is turned
    // and scaled.
    ASSERT_TRUE(child->FromScreen(child->object->ToWorld(Vector2{3, 4}), local));
    EXPECT_NEAR((local - Vector2{3, 4}).Length(), 0, 1e-3);
    // With a width of zero there is no way back from the screen, so the conversion has to report
    // failure.
    parent->SetLocalScale(Vector2{0, 1});
    EXPECT_FALSE(child->FromScreen({1, 1}, local));
}

TEST_F(LayoutTest, ColumnsShareTheirRoom) {
    Object* column = AddElement({0, 0, 200, 400});
    auto* group = column->Add<StackGroup>();
    group->SetPadding({10, 20, 10, 20});
    group->SetSpacing({5, 5});
    Rectangle* a = AddRow(*column, 50, 40);
    Rectangle* hidden = AddRow(*column, 50, 1000);
    // An inactive row takes neither room nor a gap, or its height of 1000 would leave nothing for
    // the others.
    hidden->object->SetActive(false);
    Rectangle* b = AddRow(*column, 500, 60);
    Rectangle* c = AddRow(*column, 50, 0);
    c->SetFlex({1, 1});
    Frame();
    // From the top: 400 - 20 of padding is 380, less 40 gives 340, less a gap of 5 and 60 gives
    // 275. The flexible row takes what remains between 270 and the lower padding of 20.
    EXPECT_EQ(a->OnScreen(), Rect(10, 340, 50, 40));
    EXPECT_EQ(b->OnScreen(), Rect(10, 275, 500, 60));  // never below its minimum
    EXPECT_EQ(c->OnScreen(), Rect(10, 20, 180, 250));

    c->object->SetChildIndex(0);
    Frame();
    EXPECT_EQ(c->OnScreen().y + c->OnScreen().height, 380);
    // Now the fixed rows alone need 1060 of the 360 units, and the flexible one shrinks to zero
    // but not below.
    hidden->object->SetActive(true);
    a->object->Destroy();
    Frame();
    EXPECT_EQ(c->Size().y, 0);
    group->SetEnabled(false);
    b->object->SetLocalPosition(Vector2{7, 7});
    // Asks for a layout although the group is off, to show that a disabled group no longer moves
    // its rows.
    b->MarkLayout();
    Frame();
    EXPECT_EQ(b->object->LocalPosition(), Vector3(7, 7, 0));
}

TEST_F(LayoutTest, GridsFillTheirRows) {
    Object* grid = AddElement({0, 0, 330, 400});
    auto* group = grid->Add<GridGroup>();
    group->SetSpacing({10, 20});
    auto* fitter = grid->Add<SizeFitter>();
    std::vector<Rectangle*> cells;
    for (int n = 0; n < 5; ++n) cells.push_back(AddRow(*grid, -1, -1));
    Frame();
    // Three cells of 100 with two gaps of 10 need 320 of the 330 units, so the fourth begins a new
    // row. Two rows and a gap of 20 make the height of 220.
    EXPECT_EQ(cells[2]->OnScreen().x, 220);
    EXPECT_EQ(cells[3]->OnScreen().x, 0);
    EXPECT_EQ(Rectangle::Of(*grid)->Size().y, 220);
    // Just enough for two cells and a gap. Five cells then need three rows: 3 * 100 + 2 * 20 =
    // 340.
    Rectangle::Of(*grid)->SetLength(Axis::X, 210);
    Frame();
    EXPECT_EQ(Rectangle::Of(*grid)->Size().y, 340);
    (void)fitter;
}

TEST_F(LayoutTest, TextsDecideHeightsOnceWidthsAreKnown) {
    Object* column = AddElement({0, 0, 300, 100});
    Set(column->Add<StackGroup>(), "expandWidth", "true");
    column->Add<SizeFitter>();
    auto* text = Object::Make(*column)->Add<Label>();
    text->SetText("one two three four five six seven eight nine ten");
    Rectangle* below = AddRow(*column, 10, 10);
    Rectangle::Of(*column)->UpdateLayout();  // readable in the same call
    const TextStyle& style = Theme::Text("body").For({});
    const float lineHeight = style.size * style.lineHeight;
    float lines = std::round(text->Area().Size().y / lineHeight);
    EXPECT_GE(lines, 2);
    EXPECT_NEAR(Rectangle::Of(*column)->Size().y, text->Area().Size().y + 10, 0.01);
    Rectangle::Of(*column)->SetLength(Axis::X, 150);
    Frame();
    // Half the width needs about twice the lines. One fewer is allowed, because words break at
    // different places.
    EXPECT_GE(std::round(text->Area().Size().y / lineHeight), lines * 2 - 1);
    EXPECT_NEAR(below->OnScreen().y, Rectangle::Of(*column)->OnScreen().y, 0.01);
    text->SetText("one");
    Frame();
    EXPECT_NEAR(text->Area().Size().y, lineHeight, 0.01);
}

TEST_F(LayoutTest, LettersGetSmallerInsteadOfBreakingAWord) {
    auto* text = AddElement({0, 0, 100, 100})->Add<Label>();
    Set(text, "shrink", "true");
    const auto countLines = [&](float width) {
        Rectangle::Of(*text->object)->SetLength(Axis::X, width);
        Frame();
        return text->Layout().Lines().size();
    };
    text->SetText("quantum");
    // PreferredWidth is read before the call narrows the label, so the new width is 5 units less
    // than the word needs at full size.
    EXPECT_EQ(countLines(text->PreferredWidth() - 5), 1u);
    text->SetText("quantum quantum");
    EXPECT_EQ(countLines(text->PreferredWidth() / 2 - 5), 2u);
}

TEST_F(LayoutTest, CanvasesFitEveryScreen) {
    struct {
        Vector2Int screen;
        Vector2 units;
    } cases[] = {
        {{1280, 720}, {1280, 720}},
        {{2400, 1080}, {1600, 720}},
        {{1024, 768}, {1440, 1080}},
        {{900, 900}, {1280, 1280}},  // from here on the width decides, so that dialogs stay whole
        {{720, 1440}, {1280, 2560}}};
    // This band fills the canvas, so its size shows how many units the screen has. On 2400 × 1080
    // a unit is 1.5 pixels, which gives 1600 × 720. On 720 × 1440 the width stays at 1280 and a
    // unit is 0.5625 pixels.
    auto* area = Rectangle::Of(canvas->GetBand(Band::TOASTS));
    for (const auto& one : cases) {
        Display::SetSize(one.screen);
        Frame();
        EXPECT_NEAR(area->Size().x, one.units.x, 0.01);
        EXPECT_NEAR(area->Size().y, one.units.y, 0.01);
        EXPECT_NEAR(area->OnScreen().width, float(one.screen.x), 0.01);
    }
    // Later children lie above earlier ones, so an alert covers an open dialog.
    EXPECT_LT(canvas->GetBand(Band::DIALOGS).ChildIndex(), canvas->GetBand(Band::ALERT).ChildIndex());
}

}
