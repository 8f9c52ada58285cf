/*
 * Operates toggles, sliders, text fields and dropdowns as a user would, through touches, typed
 * text and keys. Handlers append each event to one shared diary, and Take empties it, so a check
 * compares exactly the events since the last one, in their order. Calls ending in WithoutNotify
 * prepare a state and must leave no trace in the diary. The expected positions follow from the
 * rectangles given to AddElement, with y growing upwards.
 */
#include "engine/controls/Dropdown.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "engine/platform/Clipboard.h"
#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/LayoutGroup.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

class ControlsTest : public InterfaceFixture {
protected:
    std::string Take() { return std::exchange(diary, ""); }
    std::string diary;
};

TEST_F(ControlsTest, ChoicesOfAGroupSwitchEachOther) {
    Object* group = AddElement({0, 0, 400, 100});
    group->Add<ToggleGroup>();
    Toggle* tabs[3];
    for (int n = 0; n < 3; ++n) {
        tabs[n] = AddElement(*group, {100.0f * float(n), 0, 100, 100})->Add<Toggle>();
        tabs[n]->onChange.Add(
            tabs[n], [this, n](bool on) { diary += std::to_string(n) + (on ? "on " : "off "); });
    }
    group->Get<ToggleGroup>()->onChoose.Add(
        group, [this](int n) { diary += "chose " + std::to_string(n) + " "; });
    EXPECT_EQ(group->Get<ToggleGroup>()->Chosen(), nullptr);
    Tap(*tabs[0]->object);
    Tap(*tabs[1]->object);
    Tap(*tabs[1]->object);
    // The old choice goes off before the new one comes on, and the group speaks last. The second
    // tap on tab 1 adds nothing, because a chosen tab cannot be tapped off.
    EXPECT_EQ(Take(), "0on chose 0 0off 1on chose 1 ");
    tabs[2]->SetOnWithoutNotify(true);
    // Even without events, the group still allows only one choice.
    EXPECT_FALSE(tabs[1]->IsOn());
    EXPECT_EQ(Take(), "");
    // A locked choice: its handler puts things back, and that is final.
    tabs[0]->onChange.Add(group, [&](bool on) {
        // Runs in the middle of the switch to tab 0, so the group must not go on to finish that
        // switch over the choice made here.
        if (on) tabs[2]->SetOnWithoutNotify(true);
    });
    Tap(*tabs[0]->object);
    EXPECT_EQ(group->Get<ToggleGroup>()->Chosen(), tabs[2]);
    EXPECT_FALSE(tabs[0]->IsOn());

    // Sits outside the group, so a second tap does turn it off.
    auto* alone = AddElement({0, 200, 100, 100})->Add<Toggle>();
    alone->onChange.Add(alone, [this](bool on) { diary += on ? "on " : "off "; });
    // Throws away what the locked choice has written.
    Take();
    Tap(*alone->object);
    Tap(*alone->object);
    EXPECT_EQ(Take(), "on off ");
    // Placed on the canvas, so it switches off the input of everything beneath it, the toggle
    // included.
    auto* fade = canvas->object->Add<FadeGroup>();
    fade->SetInteractable(false);
    Tap(*alone->object);
    EXPECT_EQ(Take(), "");
}

TEST_F(ControlsTest, SlidersFollowTheFinger) {
    Object* track = AddElement({100, 100, 200, 20});
    auto* slider = track->Add<Slider>();
    Object* handle = AddElement(*track, {0, 0, 20, 20});
    // Fields are set by name through the type's description, so renaming one in the slider fails
    // here at run time.
    ASSERT_TRUE(slider->Type().FindField("handle")->setReference(*slider, *handle));
    ASSERT_TRUE(slider->Type().FindField("wholeNumbers")->setText(*slider, "true"));
    // With its pivot in the middle, the handle's centre marks the value: the track runs from x 100
    // to 300, so a range of 10 gives 20 per step and 5 lies at 200.
    Rectangle::Of(*handle)->SetPivot({0.5f, 0.5f});
    slider->onChange.Add(slider, [this](float value) { diary += std::to_string(int(value)) + " "; });
    slider->onRelease.Add(slider, [this](float value) { diary += "release " + std::to_string(int(value)); });
    slider->SetRange(0, 10);
    slider->SetValueWithoutNotify(5);
    Frame();
    Touch(TouchPhase::BEGAN, {205, 110});  // on the handle: nothing moves
    Touch(TouchPhase::MOVED, {225, 300});  // the grip stays under the finger
    // The finger took hold 5 to the right of the centre, so 225 meant a centre of 220 and the
    // value 6. At 900 the value stops at 10, and that the finger is far above the track does not
    // matter.
    Touch(TouchPhase::MOVED, {900, 300});
    Touch(TouchPhase::ENDED, {900, 300});
    EXPECT_EQ(Take(), "6 10 release 10");
    EXPECT_FLOAT_EQ(Rectangle::Of(*handle)->OnScreen().Center().x, 300);
    // A range of no width forces the value to 3. Widening it again does not bring the former 10
    // back, and neither step sends an event.
    slider->SetRange(3, 3);
    EXPECT_EQ(slider->Value(), 3);
    slider->SetRange(0, 8);
    EXPECT_EQ(slider->Value(), 3);
    EXPECT_EQ(Take(), "");
}

TEST_F(ControlsTest, ASliderInAListLetsItScroll) {
    Object* view = AddElement({0, 0, 300, 200});
    auto* list = view->Add<ScrollView>();
    Object* content = AddElement(*view, {0, 0, 300, 600});
    ASSERT_TRUE(list->Type().FindField("content")->setReference(*list, *content));
    auto* slider = AddElement(*content, {0, 50, 300, 50})->Add<Slider>();
    slider->onChange.Add(slider, [this](float value) { diary += std::to_string(int(value * 10)) + " "; });
    slider->onRelease.Add(slider, [this](float) { diary += "release "; });
    Frame();
    // The first place is sent again as a move, so a way with a single place is a tap without
    // travel.
    const auto drag = [&](std::initializer_list<Vector2> way) {
        Touch(TouchPhase::BEGAN, *way.begin());
        for (Vector2 place : way) Touch(TouchPhase::MOVED, place);
        Touch(TouchPhase::ENDED, *std::rbegin(way));
        return Take();
    };
    // The first movement is sideways, so the slider takes the touch and keeps it even when the
    // finger later climbs. 180 of 300 gives 6 and 240 gives 8; the press at 150 sends no 5, as the
    // direction is still open then.
    EXPECT_EQ(drag({{150, 75}, {180, 76}, {240, 120}}), "6 8 release ");
    // Without any movement the value is set on release: 60 of 300 gives 2.
    EXPECT_EQ(drag({{60, 75}}), "2 release ");
    EXPECT_EQ(list->Offset().y, 0);
    // Here the first movement is 35 upwards, so the list takes the touch. The later way to the
    // right does not reach the slider, which sends no release either.
    EXPECT_EQ(drag({{150, 75}, {152, 110}, {250, 150}}), "");
    EXPECT_GT(list->Offset().y, 50);
}

TEST_F(ControlsTest, TextIsTypedSelectedAndPasted) {
    auto* field = AddElement({0, 0, 300, 60})->Add<TextField>();
    field->onChange.Add(field, [this](const std::string& text) { diary += text + "|"; });
    field->onEndEdit.Add(field, [this](const std::string& text) { diary += "end " + text + "|"; });
    field->onSubmit.Add(field, [this](const std::string& text) { diary += "submit " + text + "|"; });
    field->SetTextWithoutNotify("né");
    // No field is being edited yet, so this goes nowhere.
    Type("ignored");
    // Right of the text, which puts the caret at its end.
    Tap({290, 30});
    Type("e\n");  // no new line in a single one
    EXPECT_EQ(Take(), "née|");
    PressKey(Key::BACKSPACE);
    PressKey(Key::BACKSPACE);
    // The é takes two bytes in UTF-8 and is still removed by a single key.
    EXPECT_EQ(Take(), "né|n|");
    PressKey(Key::HOME);
    Type("u");
    input.FeedKey(Key::LEFT_SHIFT, true);
    PressKey(Key::END);
    input.FeedKey(Key::LEFT_SHIFT, false);
    // The caret stood behind the new "u" of "un", so Shift and END select just the "n".
    EXPECT_EQ(field->SelectedText(), "n");
    input.FeedKey(Key::LEFT_CONTROL, true);
    PressKey(Key::X);
    PressKey(Key::V);
    PressKey(Key::V);
    PressKey(Key::A);
    PressKey(Key::C);
    input.FeedKey(Key::LEFT_CONTROL, false);
    // Cutting leaves "u", pasting twice gives "unn", and that is then selected and copied whole.
    EXPECT_EQ(Clipboard::Get(), "unn");
    Take();
    PressKey(Key::RETURN);
    // Submitting comes first, then the end of editing.
    EXPECT_EQ(Take(), "submit unn|end unn|");
    Tap({10, 30});
    PressKey(Key::ESCAPE);
    EXPECT_EQ(Take(), "");  // nothing was changed
    EXPECT_FALSE(field->IsEditing());
    EXPECT_TRUE(Pointers::Current().IsEditingText());  // the key has had its effect
    Frame();
    EXPECT_FALSE(Pointers::Current().IsEditingText());

    field->characterLimit = 5;
    Tap({290, 30});
    Type("🙂🙂");  // counts two each, and none is cut in half
    // The limit is 5: "unn" and one emoji fill it exactly, and the second would make 7.
    EXPECT_EQ(field->Text(), "unn🙂");
    input.FeedComposition("に");
    Frame();
    // While a composition is open the key must not touch the text that is already there.
    PressKey(Key::BACKSPACE);  // the input method's own
    EXPECT_EQ(field->Text(), "unn🙂");
    field->contentKind = ContentKind::PASSWORD;
    Touch(TouchPhase::BEGAN, {1, 30});
    Touch(TouchPhase::MOVED, {290, 30});
    EXPECT_EQ(field->SelectedText(), "unn🙂");
    Touch(TouchPhase::ENDED, {290, 30});
    input.FeedKey(Key::LEFT_CONTROL, true);
    PressKey(Key::X);
    // The clipboard still holds the earlier "unn" and not the selected text with its emoji, so a
    // cut that had worked would show.
    EXPECT_EQ(Clipboard::Get(), "unn");  // secrets stay where they are
}

TEST_F(ControlsTest, TabLeadsFromFieldToField) {
    auto* name = AddElement({0, 0, 300, 60})->Add<TextField>();
    auto* password = AddElement({0, 100, 300, 60})->Add<TextField>();
    Tap({10, 30});
    Type("ann");
    PressKey(Key::TAB);
    Type("secret");
    EXPECT_EQ(name->Text(), "ann");
    EXPECT_EQ(password->Text(), "secret");
    input.FeedKey(Key::LEFT_SHIFT, true);
    PressKey(Key::TAB);
    input.FeedKey(Key::LEFT_SHIFT, false);
    // Moving back by key selects the whole text of the field.
    EXPECT_EQ(name->SelectedText(), "ann");
    PressKey(Key::END);
    // All within one long frame.
    input.FeedKey(Key::LEFT_CONTROL, true);
    // Control is already up again when the frame handles these events, so A must count with the
    // modifiers held at the moment it was pressed.
    input.FeedKey(Key::A, true);
    input.FeedKey(Key::A, false);
    input.FeedKey(Key::LEFT_CONTROL, false);
    Frame();
    EXPECT_EQ(name->SelectedText(), "ann");
}

TEST_F(ControlsTest, LinesAreEditedUpAndDown) {
    auto* field = AddElement({0, 0, 300, 200})->Add<TextField>();
    field->multiLine = true;
    field->SetTextWithoutNotify("abc\n\nd");
    Tap({290, 190});
    // The offsets are a 0, b 1, c 2, the line breaks 3 and 4, and d 5. A tap right of the first
    // line lands at its end, before the break.
    EXPECT_EQ(field->Caret(), 3u);
    PressKey(Key::DOWN);
    EXPECT_EQ(field->Caret(), 4u);
    PressKey(Key::DOWN);
    PressKey(Key::END);
    // In a field of several lines this key inserts a break instead of submitting.
    PressKey(Key::RETURN);
    EXPECT_EQ(field->Text(), "abc\n\nd\n");
    PressKey(Key::UP);
    // From the empty last line at 7 the caret goes up to the start of the "d" line.
    EXPECT_EQ(field->Caret(), 5u);
}

TEST_F(ControlsTest, DropdownsOpenOverTheirDialog) {
    Object* box = AddElement({100, 300, 200, 50});
    auto* dropdown = box->Add<Dropdown>();
    auto* caption = AddElement(*box, {0, 0, 200, 50})->Add<Label>();
    Object* list = AddElement(*box, {0, 0, 200, 100});
    list->SetActive(false);
    list->Add<StackGroup>();
    list->Add<SizeFitter>();
    // One row serves as the pattern, and three options give three rows when the list opens.
    Object* row = Object::Make(*list);
    row->Add<Rectangle>()->SetHeight(40);
    Rectangle::Of(*row)->SetWidth(200);
    row->Add<Toggle>();
    Object::Make(*row)->Add<Label>();
    ASSERT_TRUE(dropdown->Type().FindField("list")->setReference(*dropdown, *list));
    ASSERT_TRUE(dropdown->Type().FindField("caption")->setReference(*dropdown, *caption->object));
    dropdown->onChange.Add(dropdown, [this](int index) { diary += std::to_string(index) + " "; });
    dropdown->SetOptions({{"one"}, {"two"}, {"three"}});
    EXPECT_EQ(caption->Text(), "");
    dropdown->SetIndexWithoutNotify(7);  // outside: shows nothing
    dropdown->SetIndexWithoutNotify(1);
    EXPECT_EQ(caption->Text(), "two");
    dropdown->SetCaption("-");

    Tap(*box);
    ASSERT_TRUE(dropdown->List());
    Frame();
    std::vector<Toggle*> rows;
    dropdown->List()->CollectInTree(rows);
    ASSERT_EQ(rows.size(), 3u);
    // The row spans y 252 to 292, just under the box, whose lower edge is at 300.
    EXPECT_EQ(Rectangle::Of(*rows[0]->object)->OnScreen(), Rect(100, 252, 200, 40));
    Tap(*rows[1]->object);
    EXPECT_EQ(Take(), "");  // it was that already
    // Tapping the current option sends no event but still closes the list.
    EXPECT_FALSE(dropdown->List());
    Tap(*box);
    // The earlier rows belonged to the list that has closed, so they are gathered again from the
    // new one.
    rows.clear();
    dropdown->List()->CollectInTree(rows);
    Tap(*rows[2]->object);
    EXPECT_EQ(Take(), "2 ");
    EXPECT_EQ(caption->Text(), "three");
    Tap(*box);
    Tap({1200, 700});
    EXPECT_FALSE(dropdown->List());
}

}
