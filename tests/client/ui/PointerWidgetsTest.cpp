// The small widgets of src/client/ui/widgets, used as a player does.
#include "engine/controls/ScrollView.h"
#include "engine/controls/Slider.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/widgets/DragZone.h"
#include "src/client/ui/widgets/MultiTapButton.h"
#include "src/client/ui/widgets/PointerHandlerZone.h"
#include "src/client/ui/widgets/RectSlider.h"
#include "src/client/ui/widgets/SliderLabel.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

// Drives single widgets with touches, keys and frames and compares what their events report with
// an expected text. Handlers write into one shared diary string, and Take hands that text over and
// empties it, so a diary expectation covers only what happened since the last one. An empty diary
// therefore shows that no event came. The tests of the slider's label and of the scrolling list
// leave the diary alone and read the widgets' state instead.
class PointerWidgetsTest : public InterfaceFixture {
protected:
    std::string Take() { return std::exchange(diary, ""); }
    // lround takes halves away from zero, so 2.5 would be written as 3. A 2 in the diary shows
    // that the widget has rounded before its event.
    void Write(float value) { diary += std::to_string(int(std::lround(value))) + " "; }
    std::string diary;
};

TEST_F(PointerWidgetsTest, RectSliderHasTwoValues) {
    Object* square = AddElement({100, 100, 200, 200});
    auto* slider = square->Add<RectSlider>();
    Object* handle = AddElement(*square, {0, 0, 20, 20});
    Rectangle::Of(*handle)->SetPivot({0.5f, 0.5f});
    slider->SetHandleRect(Rectangle::Of(*handle));
    slider->SetMaxValue({10, 10});
    slider->SetWholeNumbers(true);
    slider->onValueChanged.Add(slider, [this](Vector2 value) {
        Write(value.x);
        Write(value.y);
    });
    slider->SetValue({2.5f, 7.5f});  // halves go to the even neighbour
    // Rounding has already made the value 2 and 8, so this call changes nothing and must raise no
    // second event.
    slider->SetValue({2, 8});
    EXPECT_EQ(Take(), "2 8 ");
    Frame();
    // The handle's centre lies at the value's share of the square: 100 + 200 * 2 / 10 = 140 and
    // 100 + 200 * 8 / 10 = 260.
    EXPECT_EQ(Rectangle::Of(*handle)->OnScreen().Center(), Vector2(140, 260));

    Touch(TouchPhase::BEGAN, {145, 265});
    EXPECT_EQ(Take(), "");  // taken by the handle, which stays
    // The finger took hold 5 pixels off the centre on both axes and keeps that distance. So 160
    // and 200 count, which are 0.3 and 0.5 of the square.
    Touch(TouchPhase::MOVED, {165, 205});
    EXPECT_EQ(Take(), "3 5 ");
    Touch(TouchPhase::ENDED, {165, 205});
    PressKey(Key::UP);
    EXPECT_EQ(Take(), "4 6 ");
    // Away from the handle the value jumps to the finger: 199.9 of 200 pixels is 9.995, which
    // rounds to 10.
    Tap({299.9f, 100});
    EXPECT_EQ(Take(), "10 0 ");

    // The least and the greatest x are now both 10. A share of that empty range would be 0 / 0, so
    // 0 is expected, and a share of 0.3 leads back to 10.
    slider->SetMinValue({10, 0});
    EXPECT_EQ(slider->NormalizedValue(), Vector2(0, 0));
    slider->SetNormalizedValue({0.3f, 0.5f});
    EXPECT_EQ(slider->Value(), Vector2(10, 5));
}

TEST_F(PointerWidgetsTest, DragZonesCountSidewaysPixels) {
    auto* zone = AddElement({0, 0, 300, 50})->Add<DragZone>();
    zone->Initialize(5);
    // One handler serves all three events, so the diary also shows their order: start, two drags,
    // end.
    for (Event<float>* event : {&zone->onDragStart, &zone->onDrag, &zone->onDragEnd}) {
        event->Add(zone, [this](float value) { Write(value); });
    }
    Touch(TouchPhase::BEGAN, {100, 10});
    // Ten pixels count as one, measured from where the finger went down: 5 + 30 / 10 = 8, then 5 +
    // 10 / 10 = 6. The height of 500 is far outside the zone and changes nothing.
    Touch(TouchPhase::MOVED, {130, 500});
    Touch(TouchPhase::MOVED, {110, 10});
    Touch(TouchPhase::ENDED, {110, 10});
    EXPECT_EQ(Take(), "5 8 6 6 ");
}

TEST_F(PointerWidgetsTest, AltMirrorsThePointer) {
    auto* zone = AddElement({0, 0, 1000, 700})->Add<PointerHandlerZone>();
    for (Event<PointerEvent&>* event :
         {&zone->onPointerHandlerDown, &zone->onPointerHandlerDrag, &zone->onPointerHandlerUp}) {
        event->Add(zone, [this](PointerEvent& data) {
            Write(float(data.pointer));
            Write(data.position.x);
            Write(data.position.y);
        });
    }
    input.FeedKey(Key::RIGHT_ALT, true);
    Touch(TouchPhase::BEGAN, {100, 100});
    // The second pointer has the number 1000. On both axes the two places add up to 350, so 100 is
    // answered by 250, and later 120 and 90 by 230 and 260.
    EXPECT_EQ(Take(), "0 100 100 1000 250 250 ");
    // Letting go of the key in the middle of a touch must not lose the second pointer, or its
    // press would never get a release. Only the next press goes without it.
    input.FeedKey(Key::RIGHT_ALT, false);
    Touch(TouchPhase::MOVED, {120, 90});
    EXPECT_EQ(Take(), "0 120 90 1000 230 260 ");
    Touch(TouchPhase::ENDED, {120, 90});
    EXPECT_EQ(Take(), "0 120 90 1000 230 260 ");
    Tap({100, 100});
    EXPECT_EQ(Take(), "0 100 100 0 100 100 ");
}

TEST_F(PointerWidgetsTest, TapsCountOnlyWhenTheyAreQuick) {
    auto* button = AddElement({0, 0, 100, 100})->Add<MultiTapButton>();
    button->onMultiTap.Add(button, [this] { diary += "fired "; });
    auto tapTwice = [&](double pause) {
        Tap({50, 50});
        Frame(pause);
        Tap({50, 50});
        // A long pause keeps this pair of taps from counting together with the first tap of the
        // next call.
        Frame(1);
        return Take();
    };
    EXPECT_EQ(tapTwice(0.2), "fired ");
    EXPECT_EQ(tapTwice(0.35), "");
}

TEST_F(PointerWidgetsTest, SliderLabelsFollowTheirSlider) {
    auto* slider = AddElement({0, 0, 100, 50})->Add<Slider>();
    auto* label = AddElement({0, 100, 100, 50})->Add<Label>();
    auto* follower = label->object->Add<SliderLabel>();
    // The link is made inside the assertion, by the field's name as a stored view would do it.
    ASSERT_TRUE(follower->Type().FindField("slider")->setReference(*follower, *slider->object));
    Frame();
    EXPECT_EQ(label->Text(), "0");
    // No frame follows: the label has to change with the slider's event.
    slider->SetValue(0.5f);
    EXPECT_EQ(label->Text(), "0.5");
}

TEST_F(PointerWidgetsTest, ListsScrollToTheirElements) {
    auto* list = AddElement({0, 0, 100, 200})->Add<ScrollView>();
    Object* content = AddElement(*list->object, {0, 0, 100, 200});
    Rectangle::Of(*content)->SetPlace({{0, 1}, {0, 1}, {0, 1}});
    ASSERT_TRUE(list->Type().FindField("content")->setReference(*list, *content));
    Object* row = AddElement(*content, {0, 0, 100, 0});
    Rectangle::Of(*row)->SetPlace({{0, 1}, {0, 1}, {0, 1}});
    using namespace ScrollViewExtensions;
    // Content and view are both 200 high here. With no way to scroll, the position counts as the
    // top, which is 1.
    EXPECT_EQ(GetNormalizedVerticalPosition(*list, *row, false), 1);  // nothing to scroll
    Rectangle::Of(*content)->SetSize({100, 1000});
    // Of 1000 pixels 800 can scroll, so a row 400 down gives 1 - 400 / 800 = 0.5. When centred,
    // the share is taken of the whole height: 1 - 400 / 1000 = 0.6.
    struct {
        float fromTop;
        bool center;
        float expected;
    } cases[] = {{0, false, 1}, {800, false, 0}, {400, false, 0.5f}, {400, true, 0.6f}, {0, true, 1}};
    for (const auto& one : cases) {
        // The row hangs from the content's top edge and y grows upwards, hence the minus.
        Rectangle::Of(*row)->SetPosition({0, -one.fromTop});
        ScrollToTransform(*list, *row, one.center);
        EXPECT_NEAR(list->VerticalPosition(), one.expected, 1e-5) << one.fromTop;
    }
    ScrollToBottom(*list);
    EXPECT_FLOAT_EQ(list->Offset().y, 800);
}

}
