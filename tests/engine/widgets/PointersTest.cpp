/*
 * Checks which element receives a pointer event, and in what order. Watch hangs triggers on
 * elements that write each event into a shared diary and keep a copy of the latest one. The tests
 * feed touches, mouse or wheel through the input, run a frame and compare the diary, which Take
 * empties so that each check sees only what is new. The last tests do the same with whole
 * controls, where a press, a scroll or an edit has to end in favour of another.
 */
#include "engine/controls/Pointers.h"

#include "engine/controls/Button.h"
#include "engine/controls/EventTrigger.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/widgets/FadeGroup.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

class PointersTest : public InterfaceFixture {
protected:
    // Writes down all events of these kinds that reach the element.
    EventTrigger* Watch(Object* element, std::initializer_list<PointerKind> kinds) {
        // An element has one trigger for all its handlers, and returning it lets a test add its
        // own next to these.
        auto* trigger = element->GetOrAdd<EventTrigger>();
        for (PointerKind kind : kinds) {
            trigger->AddTrigger(kind, element, [this, kind, element](PointerEvent& event) {
                diary += element->name + std::string(" ") + std::string(EnumName(kind)) + ", ";
                last = event;
            });
        }
        return trigger;
    }
    std::string Take() { return std::exchange(diary, ""); }

    using enum PointerKind;
    std::string diary;
    PointerEvent last;
};

// The whole sequence for a tap, then for a drag that leaves the element. A finger that is lifted
// also leaves, hence the EXIT after the CLICK.
TEST_F(PointersTest, OnePressComesInItsOrder) {
    Watch(
        AddElement({0, 0, 100, 100}, "a"),
        {ENTER, DOWN, POTENTIAL_DRAG, BEGIN_DRAG, DRAG, END_DRAG, UP, CLICK, EXIT});
    Tap({50, 50});
    EXPECT_EQ(Take(), "a ENTER, a DOWN, a POTENTIAL_DRAG, a UP, a CLICK, a EXIT, ");
    Touch(TouchPhase::BEGAN, {50, 50}, 4);
    Touch(TouchPhase::MOVED, {55, 50}, 4);
    EXPECT_EQ(Take(), "a ENTER, a DOWN, a POTENTIAL_DRAG, ");  // not far enough for a drag
    Touch(TouchPhase::MOVED, {300, 55}, 4);
    EXPECT_EQ(Take(), "a EXIT, a BEGIN_DRAG, a DRAG, ");
    // The finger is outside by now, yet the element it pressed goes on receiving the drag.
    EXPECT_EQ(last.pointer, 4);
    // Counted from the previous position (55, 50), not from the press at (50, 50).
    EXPECT_EQ(last.movement, Vector2(245, 5));
    EXPECT_EQ(last.pressPosition, Vector2(50, 50));
    Touch(TouchPhase::ENDED, {300, 55}, 4);
    EXPECT_EQ(Take(), "a END_DRAG, a UP, ");
    EXPECT_FALSE(last.mayClick);
    // Down and up within one frame are a tap too.
    input.FeedTouch(0, TouchPhase::BEGAN, {50, 50});
    // Both are fed before the one frame runs, so neither may swallow the other.
    input.FeedTouch(0, TouchPhase::ENDED, {50, 50});
    Frame();
    EXPECT_TRUE(Take().ends_with("a UP, a CLICK, a EXIT, "));
}

// Each kind looks for its own handler, upwards from the topmost element. The inner one handles
// only CLICK, so DOWN goes to its parent. The sibling beneath gets nothing, although it handles
// both.
TEST_F(PointersTest, EventsGoUpToTheNearestHandlerAndNeverBelow) {
    Object* below = AddElement({0, 0, 100, 100}, "below");
    Object* outer = AddElement({0, 0, 200, 100}, "outer");
    Object* inner = AddElement(*outer, {0, 0, 100, 100}, "inner");
    Watch(below, {DOWN, CLICK, SCROLL});
    Watch(outer, {DOWN, CLICK, SCROLL});
    Watch(inner, {CLICK});
    Tap({50, 50});
    EXPECT_EQ(Take(), "outer DOWN, inner CLICK, ");
    EXPECT_TRUE(last.IsOn(*inner) && last.IsOn(*outer) && !last.IsOn(*below));
    input.FeedWheel({0, 1}, {50, 50});
    Frame();
    EXPECT_EQ(Take(), "outer SCROLL, ");
    EXPECT_GT(last.scroll.y, 0);

    auto* fade = outer->Add<FadeGroup>();
    // Lets touches through the whole group, the inner element included, and so they reach the
    // sibling beneath.
    fade->blocksTouches = false;
    Tap({50, 50});
    EXPECT_EQ(Take(), "below DOWN, below CLICK, ");
    fade->blocksTouches = true;
    outer->Add<ClipArea>();
    // The inner element still reaches to 100, but its clipping parent now ends at 60. A tap at 80
    // hits only what lies beneath.
    Rectangle::Of(*outer)->SetSize({60, 100});
    Frame();
    Tap({80, 50});
    EXPECT_EQ(Take(), "below DOWN, below CLICK, ");
    EXPECT_EQ(Interface::Current().ElementAt({500, 500}), nullptr);
}

// Whoever saw a DOWN may rely on an UP, whether the pointer leaves, is cancelled, loses the window
// or its element is switched off. None of these endings is a click.
TEST_F(PointersTest, EveryDownGetsItsUp) {
    Object* a = AddElement({0, 0, 100, 100}, "a");
    Watch(a, {DOWN, UP, CLICK});
    Touch(TouchPhase::BEGAN, {50, 50});
    Touch(TouchPhase::ENDED, {900, 600});
    EXPECT_EQ(Take(), "a DOWN, a UP, ");
    Touch(TouchPhase::BEGAN, {50, 50});
    Touch(TouchPhase::CANCELLED, {50, 50});
    EXPECT_EQ(Take(), "a DOWN, a UP, ");
    input.FeedMouse(MouseButton::RIGHT, true, {50, 50});
    input.FeedFocusLost();
    Frame();
    EXPECT_EQ(Take(), "a DOWN, a UP, ");
    EXPECT_EQ(last.pointer, PointerEvent::MOUSE_RIGHT);
    Touch(TouchPhase::BEGAN, {50, 50});
    a->SetActive(false);
    Frame();
    EXPECT_EQ(Take(), "a DOWN, a UP, ");
    // The UP was already given when the element went inactive, so lifting the finger must not
    // bring a second one.
    Touch(TouchPhase::ENDED, {50, 50});
    EXPECT_EQ(Take(), "");
}

TEST_F(PointersTest, AnUpHandlerMayTakeTheClickAway) {
    Object* a = AddElement({0, 0, 100, 100}, "a");
    // UP comes before CLICK and shares its mayClick, which is why this handler can still prevent
    // the click.
    Watch(a, {CLICK})->AddTrigger(UP, a, [](PointerEvent& event) { event.mayClick = false; });
    Tap({50, 50});
    EXPECT_EQ(Take(), "");
    // A click made by code has no UP before it, so it gets through.
    Pointers::Current().Click(*a);
    EXPECT_EQ(Take(), "a CLICK, ");
}

TEST_F(PointersTest, ADragOnARowScrollsTheListAndEndsThePress) {
    Object* view = AddElement({0, 0, 300, 200});
    Object* content = AddElement(*view, {0, 0, 300, 1000});
    auto* area = Rectangle::Of(*content);
    // Hangs the content by its upper left corner. It is 1000 high in a view of 200, which leaves
    // room to scroll when the finger moves up.
    area->SetPlace({{0, 1}, {0, 1}, {0, 1}});
    area->SetPosition({});
    auto* scroll = view->Add<ScrollView>();
    ASSERT_TRUE(scroll->Type().FindField("content")->setReference(*scroll, *content));
    Object* row = AddElement(*content, {0, 0, 300, 1000}, "row");
    int clicks = 0, longPresses = 0;
    row->Add<Button>()->onClick.Add(row, [&] { ++clicks; });
    row->Add<LongPress>()->onLongPress.Add(row, [&] { ++longPresses; });
    Frame();

    Touch(TouchPhase::BEGAN, {50, 50});
    EXPECT_TRUE(row->Get<Button>()->IsPressed());
    Touch(TouchPhase::MOVED, {50, 90});
    EXPECT_FALSE(row->Get<Button>()->IsPressed());
    EXPECT_FLOAT_EQ(scroll->Offset().y, 40);
    // Nearly a second of rest. A press that was still alive would become a long press, and a list
    // that kept its speed would glide on after the release.
    for (int n = 0; n < 60; ++n) Frame();
    Touch(TouchPhase::ENDED, {50, 90});
    EXPECT_EQ(clicks + longPresses, 0);
    float rest = scroll->Offset().y;
    Frame();
    EXPECT_FLOAT_EQ(scroll->Offset().y, rest);  // the finger rested before it left

    Tap({50, 50});
    EXPECT_EQ(clicks, 1);
    Touch(TouchPhase::BEGAN, {50, 50});
    // 32 frames of 0.016 seconds are 0.512 seconds, enough for a long press. The release after it
    // must not count as a click as well.
    for (int n = 0; n < 32; ++n) Frame();
    EXPECT_EQ(longPresses, 1);  // while it is held
    Touch(TouchPhase::ENDED, {50, 50});
    EXPECT_EQ(clicks, 1);
}

// Ending the edit can change the interface, so it has to happen before the pressed element is
// looked up. Otherwise the DOWN would go to the old element, which the handler destroys.
TEST_F(PointersTest, APressElsewhereFirstEndsTheEdit) {
    auto* field = AddElement({0, 0, 200, 60}, "field")->Add<TextField>();
    Object* old = AddElement({0, 100, 100, 100}, "old");
    Watch(old, {DOWN});
    // Its handler rebuilds what the finger is about to press.
    field->onEndEdit.Add(field, [&](const std::string&) {
        diary += "end, ";
        old->Destroy();
        Watch(AddElement({0, 100, 100, 100}, "new"), {DOWN});
    });
    Tap({20, 20});
    EXPECT_TRUE(Pointers::Current().IsEditingText());
    Type("x");
    Touch(TouchPhase::BEGAN, {50, 150});
    EXPECT_EQ(Take(), "end, new DOWN, ");
    EXPECT_FALSE(Pointers::Current().IsEditingText());
    EXPECT_EQ(Pointers::Current().Selected(), nullptr);
}

}
