// What opens, slides and counts within a page.
#include "src/client/animation/RectangleAnims.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/client/ui/lists/LayoutSorter.h"
#include "src/client/ui/popups/SlideToast.h"
#include "src/client/ui/popups/StackToast.h"
#include "src/client/ui/rewards/FlyingIcon.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/client/ui/widgets/GlobalButton.h"
#include "src/shared/core/Colors.h"
#include "tests/client/ui/Animations.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

class PanelsTest : public InterfaceFixture {
protected:
    // Fills a described reference, as a view would.
    template <class T>
    static void Wire(T& component, std::string_view field, Object& target) {
        // A reference that can't be set fails here with the name of the field, not later as a view
        // that doesn't move.
        ASSERT_TRUE(ComponentTypeOf<T>().FindField(field)->setReference(component, target)) << field;
    }
    // An element with a controller whose animations take 0.15 seconds.
    Object* AddAnimated(Object& parent, std::initializer_list<std::string> animations) {
        Object* element = AddElement(parent, {0, 0, 10, 10});
        element->Add<AnimController>();
        for (const std::string& name : animations) AddAnimation(*element, name).Add<LayoutRebuildAnim>();
        return element;
    }
    template <class T>
    T* AddNote(Object& parent) {
        Object* note = AddAnimated(parent, {"Show", "Hide"});
        note->Add<Label>();
        T* item = note->Add<T>();
        Wire(*item, "animController", *note);
        Wire(*item, "label", *note);
        // Hidden at first; a note comes into view when its toast shows it.
        note->SetActive(false);
        return item;
    }
    static std::string Shown(const Object& list) {
        std::string shown;
        for (Object* child : list.Children()) {
            // Hidden children are skipped, so notes kept for later use don't count as shown.
            if (child->IsActive() && child->Get<Label>()) shown += child->Get<Label>()->Text() + " ";
        }
        return shown;
    }
    void Wait(double seconds) {
        // Runs many short frames instead of one long one, because steps that follow each other,
        // such as closing one panel and then opening the next, need frames of their own. 0.4
        // seconds are about 20 frames.
        for (; seconds > 0; seconds -= 0.02) Frame(0.02);
    }

    Object& root = *AddElement({0, 0, 500, 500});
};

TEST_F(PanelsTest, OnePanelAtATime) {
    auto* group = root.Add<PanelGroup>();
    std::vector<Ref<Panel>> panels;
    for (int n = 0; n < 3; ++n) {
        Object* element = AddAnimated(root, {"Open", "Close"});
        panels.push_back(element->Add<Panel>());
        Wire(*panels.back(), "animController", *element);
        element->name = "panel" + std::to_string(n);
        element->SetActive(false);
    }
    // The least that reading references takes: names are looked up below the root, and the rest is
    // left empty.
    struct : FieldSource {
        Object* root;
        void VisitAttributes(const std::function<void(std::string_view, std::string_view)>&) override {}
        void VisitChildren(const std::function<void(std::string_view, FieldSource&)>&) override {}
        Object* FindObject(std::string_view id) override { return root->FindInTree(id); }
        std::shared_ptr<void> FindAsset(const std::type_info&, std::string_view) override { return nullptr; }
        void Report(std::string) override {}
    } source;
    source.root = &root;
    // Reads the names as a view's description would give them; their order decides which number
    // OpenPanel takes.
    ComponentTypeOf<PanelGroup>().FindField("panels")->read(*group, "panel0, panel1, panel2", source);

    auto open = [&] {
        std::string found;
        for (int n = 0; n < 3; ++n) found += panels[n]->object->IsActive() ? std::to_string(n) : "";
        return found;
    };
    group->OpenPanel(2);
    // No frame has run since panel 2 was opened, so it goes at once and panel 0 needn't wait for
    // it.
    group->OpenPanel(0);
    EXPECT_EQ(open(), "0");  // the first one has hardly come: it doesn't fade
    Wait(0.4);
    group->OpenPanel(1);
    // Panel 1 waits until the closing animation of panel 0, 0.15 seconds long, has ended, so two
    // panels are not seen together.
    EXPECT_EQ(open(), "0");  // still closing
    Wait(0.4);
    EXPECT_EQ(open(), "1");
    group->OpenPanel(0);
    // While panel 1 closes, a newer request replaces the waiting one: panel 0 is not opened in
    // between.
    group->OpenPanel(2);  // the player changed their mind
    Wait(0.4);
    EXPECT_EQ(open(), "2");
    group->OpenPanel(1);
    // Also drops the waiting request, otherwise panel 1 would open once panel 2 has closed.
    group->CloseAll();
    Wait(0.4);
    EXPECT_EQ(open(), "");
}

TEST_F(PanelsTest, NotesFollowEachOther) {
    Object* note = AddAnimated(root, {"Show"});
    note->Add<Label>();
    auto* slide = root.Add<SlideToast>();
    Wire(*slide, "animController", *note);
    Wire(*slide, "label", *note);
    std::string seen;
    // The first one shows at once. Of the four behind it only the last two, "c" and "d", get their
    // turn.
    for (const char* text : {"a", "b", "b", "c", "d"}) slide->Show({text, [&, text] { seen += text; }});
    EXPECT_EQ(seen, "a");
    Wait(1);
    EXPECT_EQ(seen, "acd");
    EXPECT_FALSE(note->IsActive());
    // A note may come without a callback.
    slide->Show({"e", nullptr});
    slide->Show({"f", [&] { seen += "f"; }});
    // Takes away the note in view and the one that waits, so the callback of "f" doesn't run.
    slide->Hide();
    Wait(1);
    EXPECT_EQ(seen, "acd");
}

TEST_F(PanelsTest, NotesStackUpOrStepAside) {
    Object& stackList = *AddElement(root, {0, 0, 10, 10});
    AddNote<StackToastItem>(stackList);
    auto* stack = stackList.Add<StackToast>();
    for (const char* text : {"1", "2", "3", "4", "5", "6", "7"}) stack->Show(text);
    // The newest is on top and at most five are in view: "1" and "2" had to go.
    EXPECT_EQ(Shown(stackList), "7 6 5 4 3 ");
    // The tree must not grow with each text that is shown.
    EXPECT_LE(stackList.Children().size(), 7u);

    Object& stepList = *AddElement(root, {0, 0, 10, 10});
    AddNote<StepToastItem>(stepList);
    auto* step = stepList.Add<StepToast>();
    step->Show("1");
    Wait(0.1);
    // The first note is still in view and steps aside, so that 0.2 seconds later the second stands
    // alone.
    step->Show("2");
    Wait(0.2);
    EXPECT_EQ(Shown(stepList), "2 ");
    Wait(0.4);
    EXPECT_EQ(Shown(stepList) + Shown(stackList), "");
    step->Show("3");
    // Hides the note at once; no frame runs before the check.
    step->Clear();
    EXPECT_EQ(Shown(stepList), "");
}

TEST_F(PanelsTest, RowsMoveToANewOrder) {
    root.Add<StackGroup>();
    AddElement(root, {0, 0, 10, 10}, "title");
    for (const char* name : {"a", "b", "c"})
        Rectangle::Of(*AddElement(root, {0, 0, 10, 10}, name))->SetHeight(40);
    auto order = [&] {
        std::string found;
        for (Object* child : root.Children()) found += child->name;
        return found;
    };
    auto* sorter = root.Add<LayoutSorter>();
    // The rows get their places in this frame; the height read below would mean nothing without
    // it.
    Frame();
    // Two rows can't go to the same place 0.
    EXPECT_THROW(sorter->Sort({0, 0, 1}, 1), ArgumentError);
    const float top = root.FindChild("a")->LocalPosition().y;
    // The numbers are the new places of a, b and c, and the 1 leaves the title out: a goes to 2, b
    // to 0 and c to 1, which gives b, c, a.
    sorter->Sort({2, 0, 1}, 1);
    EXPECT_EQ(order(), "titlebca");  // the farthest lies on top
    Wait(0.25);
    // Halfway through: a moves down by two rows of 40 and has done about 40 of the 80.
    EXPECT_NEAR(root.FindChild("a")->LocalPosition().y, top - 40, 5);
    Wait(0.5);
    EXPECT_EQ(order(), "titlebca");
    EXPECT_NEAR(root.FindChild("b")->LocalPosition().y, top, 0.01f);

    AddElement(root, {0, 0, 100, 20}, "d");
    Frame();
    // b goes to 2, c to 3, a to 1 and d to 0, which gives d, a, b, c. Rows of different heights
    // may be mixed.
    sorter->Sort({2, 3, 1, 0}, 1);  // of b, c, a, d
    // Ends the move at once, without a frame.
    sorter->Finish();
    EXPECT_EQ(order(), "titledabc");

    root.FindChild("c")->SetActive(false);
    EXPECT_TRUE(sorter->Sort({2, 3, 1, 0}, 1).HasEnded());
    sorter->Sort({1, 0}, 1);
    root.SetActive(false);
    // Hiding the list in the middle of a move must leave the group enabled, or it would no longer
    // lay out its rows.
    EXPECT_TRUE(root.Get<StackGroup>()->IsEnabled());
}

TEST_F(PanelsTest, IconsFlyToTheirCounter) {
    Object& notes = *AddElement(root, {0, 0, 10, 10});
    AddNote<StepToastItem>(notes);
    Object* icon = AddElement(root, {0, 0, 10, 10}, "icon");
    icon->Add<AnimController>();
    auto* flying = icon->Add<FlyingIcon>();
    Wire(*flying, "animController", *icon);
    Wire(*flying, "iconTransform", *icon);
    for (const char* name : {"Show", "Move", "Hide"}) {
        Object& group = AddAnimation(*icon, name);
        auto* way = group.Add<PositionAnim>();
        // Hide has its animation too, but only Show and Move are tied to the icon and to fields of
        // the view.
        if (name == std::string("Hide")) continue;
        way->target = icon;
        Wire(
            *flying, name == std::string("Show") ? "showAnchoredPositionAnim" : "moveAnchoredPositionAnim",
            group);
    }
    icon->SetActive(false);
    auto* animator = root.Add<FlyingIconAnimator>();
    Wire(*animator, "iconGo", *icon);
    Wire(*animator, "stepToast", *notes.Add<StepToast>()->object);

    // Copies keep the name of the icon they are made from, so the hidden pattern itself is
    // subtracted.
    auto icons = [&] { return std::ranges::count(root.Children(), "icon", &Object::name) - 1; };
    int arrived = 0;
    animator->Animate(25, {300, 200}, 5, 0.5f, [&] { ++arrived; });
    EXPECT_EQ(Shown(notes), "+25 ");
    // The first icon starts at once; the others join it within the next 0.3 seconds.
    EXPECT_EQ(icons(), 1);
    Wait(0.3);
    EXPECT_EQ(icons(), 12);
    EXPECT_EQ(arrived, 0);
    Wait(0.25);
    // The callback belongs to the first arrival and runs once, not for each of the 12 icons.
    EXPECT_EQ(arrived, 1);
    Wait(1);
    EXPECT_EQ(icons(), 0);
    animator->Animate(3, {300, 200}, 5, 0.5f);
    Wait(0.2);
    // The amount is not the number of icons: 25 sent 12 and 3 sends 5.
    EXPECT_EQ(icons(), 5);
    // Icons still on their way are removed as soon as their parent is hidden.
    root.SetActive(false);
    EXPECT_EQ(icons(), 0);
    EXPECT_EQ(arrived, 1);
}

TEST_F(PanelsTest, BarsFillLevelByLevel) {
    Object& levelElement = *AddAnimated(root, {"Show"});
    auto* levelLabel = levelElement.Add<Label>();
    Object& xpElement = *AddElement(root, {0, 0, 10, 10});
    auto* xpLabel = xpElement.Add<Label>();
    auto* xp = xpElement.Add<NumericValueAnimator>();
    Wire(*xp, "label", xpElement);
    auto* bar = root.Add<LevelBar>();
    Wire(*bar, "levelAnimController", levelElement);
    Wire(*bar, "levelLabel", levelElement);
    Wire(*bar, "xpAnimator", xpElement);

    // From 50 points in level 3 to 20 in level 4. Level 3 takes 70 points and level 4 takes 80, so
    // the bar first fills to 70/70 and then runs from the start of the next level to 20/80.
    bar->Animate(3, 50, 4, 20);
    EXPECT_EQ(levelLabel->Text() + " " + xpLabel->Text(), "3 50/70");
    Wait(0.2);
    // The level changes while the full bar of the old one still stands.
    EXPECT_EQ(levelLabel->Text() + " " + xpLabel->Text(), "4 70/70");
    Wait(0.5);
    EXPECT_EQ(levelLabel->Text() + " " + xpLabel->Text(), "4 20/80");
    xp->Animate(0, 100, 0, 0, nullptr, 1);
    // Half of the one second has passed, so the number is halfway between 0 and 100. With zeros as
    // the middle values there is no "/" part.
    Frame(0.5);
    EXPECT_EQ(xpLabel->Text(), "50");
    // With no duration the end value stands there at once, before a frame runs.
    xp->Animate(0, 7, 0, 0, nullptr, 0);
    EXPECT_EQ(xpLabel->Text(), "7");
}

TEST_F(PanelsTest, TimesAreComparedByColour) {
    auto* label = root.Add<Label>();
    auto* difference = root.Add<TimeDifferenceLabel>();
    struct {
        int64_t time;
        const char* text;
        Color color;
    } cases[] = {
        {11250, "+1.250", GetColors().redTimerColor},
        {8750, "-1.250", GetColors().greenTimerColor},
        {10000, "0.000", GetColors().neutralTimerColor}};
    // The difference is in thousandths of a second: 11250 - 10000 = 1250 gives "+1.250". A slower
    // time is red with a plus, a faster one green with a minus, and an equal one has no sign.
    for (const auto& [time, text, color] : cases) {
        difference->Initialize(time, 10000);
        EXPECT_EQ(label->Text(), text);
        EXPECT_EQ(label->GetColor(), color);
    }
}

TEST_F(PanelsTest, AButtonIsSeenWhileSomebodyAsksForIt) {
    Object& button = *AddAnimated(root, {"Open", "Close"});
    auto* global = button.Add<GlobalButton>();
    Wire(*global, "animController", button);
    button.SetActive(false);
    // Taking back a request that nobody made changes nothing.
    global->RemoveRequest("home");
    EXPECT_FALSE(button.IsActive());
    // Requests are told apart by their code, so "home" made twice counts once and a single removal
    // takes it back.
    for (const char* code : {"home", "home", "editor"}) global->AddRequest(code);
    global->RemoveRequest("home");
    Wait(0.4);
    // "editor" still asks for the button; it closes when the last code is gone.
    EXPECT_TRUE(button.IsActive());
    global->RemoveRequest("editor");
    Wait(0.4);
    EXPECT_FALSE(button.IsActive());
}

}
