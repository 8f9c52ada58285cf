// What lies over the screens: the focus list, alerts, short messages and the tutorial's guides.
#include "engine/controls/ScrollView.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/dialogs/GenericPickerUI.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/DialogController.h"
#include "src/client/ui/popups/HandController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/client/ui/popups/TopPopupController.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// A dialog without a view or animations.
struct PlainDialog : BaseUI {
    // Lets a test choose whether this dialog outlives a change of screen.
    bool stays = false;
    bool KeepOnScreenChange() const override { return stays; }
};

class OverlaysTest : public ShellFixture {
protected:
    template <class T = PlainDialog>
    T& AddDialog() {
        Object* object = Object::Make(Interface::Current().Canvases().front()->GetBand(Band::DIALOGS));
        // Inactive before the dialog is added, so that it doesn't appear until Open is called.
        object->SetActive(false);
        dialogs.push_back(object);
        return *object->Add<T>();
    }
    void TearDown() override {
        ShellFixture::TearDown();
        // A Ref turns empty when its object is destroyed, so a dialog that the test itself
        // destroyed is skipped.
        for (const Ref<Object>& dialog : dialogs) {
            if (dialog) dialog->Destroy();
        }
    }
    std::function<void()> Note(std::string text) {
        return [this, text] { notes += text + " "; };
    }

    std::string notes;
    std::vector<Ref<Object>> dialogs;
    NavigationController& navigation = NavigationController::Instance();
    AlertController& alert = AlertController::Instance();
    DialogController& robot = DialogController::Instance();
    SpinnerController& spinner = SpinnerController::Instance();
};

// The next message opens as soon as the last one is closed, which still fades.
TEST_F(OverlaysTest, ALongTextBeginsAtItsTop) {
    std::string text;
    while (text.size() < 5000) text += "one more line ";
    // Long enough to be scrolled by 500.
    alert.Open(text, {AlertButton::Ok()});
    Wait(0.5);
    auto& list = *alert.object->GetInTree<ScrollView>();
    list.SetOffset({0, 500});
    EXPECT_EQ(list.Offset().y, 500);
    alert.Close();
    // No frame runs between Close and Open, so the alert is still visible with its old offset and
    // has to be scrolled back explicitly.
    alert.Open(text, {AlertButton::Ok()});
    EXPECT_EQ(list.Offset().y, 0);
}

// Such as the chat of a lobby, which follows what is said from its end only.
TEST_F(OverlaysTest, AListThatOpensAgainWhileItClosesKeepsItsPlace) {
    auto& picker = Dialogs::Get<GenericPickerUI>();
    picker.Open(std::vector<GenericItemData>(50), nullptr, true);
    Wait(0.5);
    auto& list = *Seen("listContainer")->Get<ScrollView>();
    list.SetOffset({0, 500});
    picker.Close();
    // Open without arguments shows the same 50 items again. Unlike the alert, this list must not
    // jump to its top.
    picker.Open();
    EXPECT_EQ(list.Offset().y, 500);
}

TEST_F(OverlaysTest, TheBackKeyReachesTheLastThatOpened) {
    navigation.CloseAllUIs();  // the menu page too
    PlainDialog &a = AddDialog(), &b = AddDialog();
    // The listener is told the name at each Open of this dialog, also when it is open already; the
    // opening of b isn't reported to it.
    navigation.onView.Add(&a, [this](const std::string& name) { notes += name + " "; });
    a.Open();
    b.Open();
    a.Open();  // stands in the list twice now
    EXPECT_EQ(notes, "PlainDialog PlainDialog PlainDialog ");
    EXPECT_TRUE(a.IsFocused());
    a.Close();
    // Closing takes away one of the two entries, and the other is still the newest, so a closed
    // dialog holds the focus.
    EXPECT_TRUE(a.IsFocused());
    PressBack();  // reaches the closed one, which does nothing
    // The key was used up on the closed dialog and didn't go on to b.
    EXPECT_TRUE(b.IsOpen());
    a.Open();
    a.Close();
    a.object->Destroy();  // whoever goes leaves no trace
    PressBack();
    EXPECT_FALSE(b.IsOpen());
    // With no dialog left the focus falls back to the screen itself.
    EXPECT_TRUE(Screens::Instance().CurrentScreen()->IsFocused());
    PressBack();

    b.Open();
    spinner.Open();
    // While the spinner is open it catches the key: neither it nor the dialog below closes.
    PressBack();
    EXPECT_TRUE(b.IsOpen() && spinner.IsOpen());
}

TEST_F(OverlaysTest, SomeStayWhenTheScreenChanges) {
    PlainDialog &profile = AddDialog(), &queue = AddDialog();
    queue.stays = true;
    auto openAll = [&] {
        profile.Open();
        queue.Open();
        alert.Open("?", {AlertButton::Ok()});
        robot.Open("Hi!", [this](bool dismissed) { notes += dismissed ? "read " : "not read "; });
        spinner.Open();
    };
    openAll();
    // A change of screen closes what doesn't ask to be kept. The dialog with "stays" set and the
    // spinner remain.
    Screens::Instance().OpenMenu();
    Wait(1);
    EXPECT_FALSE(profile.IsOpen() || alert.IsOpen() || robot.IsOpen());
    EXPECT_TRUE(queue.IsOpen() && spinner.IsOpen());
    // Being closed by the screen counts as not dismissed by the player, and the callback still
    // runs, once.
    EXPECT_EQ(notes, "not read ");

    openAll();
    // Here the given exceptions alone count: "stays" doesn't save the queue, nor is the spinner
    // spared.
    navigation.CloseAllUIs({&profile});
    EXPECT_TRUE(profile.IsOpen());
    EXPECT_FALSE(queue.IsOpen() || alert.IsOpen() || robot.IsOpen() || spinner.IsOpen());
}

TEST_F(OverlaysTest, AnAlertIsAnsweredByItsButtons) {
    alert.Open("First", {AlertButton::Ok(Note("first"))});
    // Replaces the first alert before it was answered, so the callback of "first" is dropped and
    // doesn't show up in the notes.
    alert.Open(
        "Second", std::make_exception_ptr(InvalidDataError("")),
        {AlertButton::Retry([this] {
             // The alert is closed before the callback runs. In the other order the close would
             // take away the "Third" that is opened in here.
             notes += alert.IsOpen() ? "open " : "closed ";
             // The false keeps the alert open when Update is pressed, so the same button could be
             // pressed again.
             alert.Open("Third", {{"", "Update", Note("update"), false}, AlertButton::Cancel()});
         }),
         AlertButton::Cancel()});
    Wait(0.5);
    // The back key must not answer an alert; "Second" is still there afterwards.
    PressBack();
    EXPECT_TRUE(CanRead("Second") && CanRead("InvalidDataError") && !CanRead("First"));
    // The container stays the same for the next alert, so the reference is used again for the
    // buttons of "Third", in the order they were given.
    Object& buttons = *Seen("buttonContainer");
    Tap(*buttons.Children()[0]);
    EXPECT_EQ(notes, "closed ");
    Wait(0.5);
    // The name of the exception belonged to the alert before and must not linger under a new one
    // without an error.
    EXPECT_TRUE(CanRead("Third") && !CanRead("InvalidDataError"));
    Tap(*buttons.Children()[0]);
    Wait(0.5);
    EXPECT_EQ(notes, "closed update ");
    EXPECT_TRUE(alert.IsOpen());
    Tap(*buttons.Children()[1]);
    Wait(0.5);
    EXPECT_FALSE(CanRead("Third"));
}

TEST_F(OverlaysTest, ToastsWaitForEachOther) {
    auto& toasts = ToastController::Instance();
    // "1" comes twice in a row but is not shown a second time: by the third look "4" is there.
    for (const char* text : {"1", "1", "2", "3", "4", "5"})
        toasts.Show(text, text == std::string("1") ? "why" : "");
    std::string seen;
    auto look = [&] {
        for (const char* text : {"1", "2", "3", "4", "5", "why"}) seen += CanRead(text) ? text : "";
        seen += " ";
    };
    // The looks are at 0, 1.4, 2, 3.9, 6.3 and 7.3 seconds. "2" and "3" appear in none of them,
    // and "5" is seen at both 3.9 and 6.3.
    look();
    Wait(1.4);
    look();
    Wait(0.6);
    look();
    Wait(1.9);
    look();
    Wait(2.4);
    look();
    Wait(1);
    look();
    EXPECT_EQ(seen, "1why 1why 4 5 5  ") << "the last one has no other behind it";
    // Once its turn is over, the same text can be shown again, and at once.
    toasts.Show("1", "why");
    EXPECT_TRUE(CanRead("1"));
}

TEST_F(OverlaysTest, ANewBannerTakesThePlaceOfTheOld) {
    auto& popup = TopPopupController::Instance();
    popup.Show("First");
    Wait(2);
    popup.Show("Second");
    // 4.9 seconds after the first banner but 2.9 after the second: the time counts from the newest
    // one and is over by 3.4.
    Wait(2.9);
    EXPECT_TRUE(CanRead("Second"));
    Wait(0.5);
    EXPECT_FALSE(popup.IsOpen() || CanRead("Second"));
}

TEST_F(OverlaysTest, TheRobotIsReadPageByPage) {
    // Replaced before it was read; its callback is dropped without a call, as the notes show.
    robot.Open("Never reported", [this](bool) { notes += "never "; });
    robot.Open(std::vector<std::string>{"One", "Two", "Three"}, [this](bool dismissed) {
        notes += dismissed ? "read" : "not read";
    });
    const Vector2 anywhere{160, 150};
    Wait(0.5);
    // A tap this soon after opening doesn't turn the page. The one 0.6 seconds later does.
    Tap(anywhere);
    EXPECT_TRUE(CanRead("One"));
    Wait(0.6);
    Tap(anywhere);
    EXPECT_TRUE(CanRead("Two"));
    // Later pages need no such pause: the first tap brings "Three" and the second closes the
    // dialog.
    Tap(anywhere);
    Tap(anywhere);
    EXPECT_FALSE(robot.IsOpen());
    Wait(0.5);
    EXPECT_EQ(notes, "read");

    notes.clear();
    robot.onSkipTutorial.Add(&robot, Note("skip"));
    robot.Open("One", [this](bool dismissed) { notes += dismissed ? "read " : "not read "; });
    Wait(0.5);
    EXPECT_FALSE(Seen("loginPanelGo"));
    Tap(*Seen("skipButton"));
    Wait(0.5);
    // Skipping first closes the dialog as not read and then tells the listeners of the skip.
    EXPECT_EQ(notes, "not read skip ");
    // The listener writes to this test's notes, so it has to go before the test does.
    robot.onSkipTutorial.Remove(&robot);
}

TEST_F(OverlaysTest, TheHandPointsAtButtons) {
    auto& hand = HandController::Instance();
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
    Wait(0.5);
    Object& button = *Seen("playButton");
    hand.Open(button, "Here", &button, HandAnim::HOLD);
    Wait(0.3);
    // Compared in x and y only, since the hand may lie at another depth than the button.
    EXPECT_NEAR((Seen("handTransform")->Position() - button.Position()).XY().Length(), 0, 0.01f);
    EXPECT_TRUE(CanRead("Here"));
    hand.Open(button, "", nullptr, HandAnim::POINT);
    // An empty text takes away the words of the call before.
    EXPECT_FALSE(CanRead("Here"));
    // A value outside the enumeration gives an empty name rather than an error.
    EXPECT_EQ(HandController::GetAnimName(HandAnim(7)), "");

    // In the world, the game's camera tells where that is: with the camera at it, in the middle.
    hand.Open(runtime.Scenes().front()->Root(), "", nullptr, HandAnim::POINT);
    const Vector2 middle{float(Display::Size().x) / 2, float(Display::Size().y) / 2};
    EXPECT_NEAR((Rectangle::Of(*Seen("handTransform"))->OnScreen().Center() - middle).Length(), 0, 0.01f);
    hand.Open(button, "", nullptr, HandAnim::POINT);
    Tap(button);  // goes through the hand
    hand.Close();
    Wait(0.5);
    EXPECT_FALSE(Seen("handTransform"));
}

TEST_F(OverlaysTest, ChoicesComeBackWithTheirValue) {
    auto& picker = Dialogs::Get<GenericPickerUI>();
    // There is one dialog of each type, and asking again returns the same one.
    EXPECT_EQ(&picker, &Dialogs::Get<GenericPickerUI>());
    auto callback = [this](const std::any& value) {
        // A choice may carry no value. any_cast would throw on an empty any, so that is asked
        // first.
        notes += value.has_value() ? std::to_string(std::any_cast<int>(value)) : "nothing";
    };
    picker.Open({{"One", "", nullptr, 1}, {"Two", "detail", nullptr, 2}}, callback, true);
    Wait(0.5);
    EXPECT_TRUE(CanRead("detail"));
    // Leaving by the back key chooses nothing: the notes, compared at the end, hold no trace of
    // this round.
    PressBack();
    EXPECT_FALSE(picker.IsOpen());
    // The last argument picks the layout: with true the choices stand in listContainer, with false
    // in cells.
    picker.Open({{"One", "", nullptr, 1}, {"Nothing", "", nullptr, {}}}, callback, false);
    Wait(0.5);
    EXPECT_FALSE(Seen("listContainer"));
    Object& choice = *Seen("cells")->Children()[1];
    Tap(choice);
    Tap(choice);  // it is still on its way out
    EXPECT_EQ(notes, "nothing");
    EXPECT_FALSE(picker.IsOpen());
}

TEST_F(OverlaysTest, MenusOpenBesideWhatWasPressed) {
    auto& menu = TooltipController::Instance();
    Object& row = *Object::Make(Interface::Current().Canvases().front()->GetBand(Band::PAGES), "row");
    dialogs.push_back(&row);
    auto* area = row.Add<Rectangle>();
    // Puts the row at an edge or corner, opens the menu beside it and returns the menu's place on
    // the screen, after checking that it lies wholly inside.
    auto openAt = [&](const char* place, TooltipSide side) {
        Anchors anchors;
        ParseField(std::string_view(place), anchors);
        area->SetPlace(anchors);
        area->SetSize({40, 40});
        // Laid out at once, so that the menu finds the row at its new place and not where the last
        // call left it.
        area->UpdateLayout();
        auto note = [&](std::string text) {
            // Adds "!" if the menu is still open while the callback runs, which tells the order of
            // closing and choosing.
            return [this, &menu, text] { notes += text + (menu.IsOpen() ? "!" : " "); };
        };
        menu.Open(
            row, side, false,
            {{.text = "Last", .callback = note("last"), .order = 2},
             {.text = "First", .callback = note("first")},
             {.text = "<b>Second</b>",
              .callback = note("second"),
              .type = TooltipOptionType::DANGER_BUTTON}});
        Wait(0.5);
        const Rect panel = Rectangle::Of(*Seen("panelTransform"))->OnScreen();
        const Vector2 screen{float(Display::Size().x), float(Display::Size().y)};
        EXPECT_TRUE(panel.x >= 0 && panel.y >= 0 && panel.Max().x <= screen.x && panel.Max().y <= screen.y)
            << place;
        return panel;
    };
    EXPECT_GT(openAt("center", TooltipSide::RIGHT).x, area->OnScreen().Max().x);
    // The menu is to the right, so the arrow on its left side is the one that points back at the
    // row.
    EXPECT_TRUE(Seen("leftArrowTransform") && !Seen("rightArrowTransform"));
    PressBack();
    EXPECT_FALSE(menu.IsOpen());

    // At the lower edge the menu moves up, and its arrow stays beside the row.
    openAt("bottom left", TooltipSide::RIGHT);
    EXPECT_LT(Seen("leftArrowTransform")->Position().y, Seen("panelTransform")->Position().y);
    // A tap beside the menu closes it without choosing, so the notes stay empty.
    Tap(Vector2{float(Display::Size().x) - 2, 2});
    EXPECT_FALSE(menu.IsOpen());
    EXPECT_EQ(notes, "");

    openAt("top right", TooltipSide::BOTTOM);
    // "Last" was given first, but its order of 2 puts it behind the others, so the child at index
    // 1 is "Second".
    Object& second = *Seen("optionContainer")->Children()[1];
    EXPECT_TRUE(CanRead("<b>Second</b>"));
    Tap(second);
    Tap(second);
    EXPECT_EQ(notes, "second ") << "it is closed before, and chooses once";
}

}
