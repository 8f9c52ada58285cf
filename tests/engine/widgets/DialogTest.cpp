/*
 * Tests a complete dialog built from a view template, with a list of 50 players, a name filter,
 * buttons and a dropdown. The content is loaded once for the whole suite, and the fixture's
 * constructor then instantiates the dialog on the canvas for each test and fills it. Input goes in
 * as taps, keys and wheel turns, and the results are read from the dialog's `calls`, from its
 * rows, or from what lies at a point of the screen.
 */
#include <gmock/gmock.h>

#include "engine/content/ContentCheck.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Theme.h"
#include "src/client/ui/widgets/DropdownController.h"
#include "tests/engine/widgets/InterfaceFixture.h"
#include "tests/engine/widgets/PlayersDialog.h"

namespace Brastel {

// The test never adds these components itself: the dialog comes with the instantiated view, so
// both types have to be registered first.
REGISTER_COMPONENT(PlayerRow)
REGISTER_COMPONENT(PlayersDialog)

class DialogTest : public InterfaceFixture {
protected:
    DialogTest() {
        Object* made =
            Content::Current().Get<Template>("views/players")->Instantiate(canvas->GetBand(Band::DIALOGS));
        dialog = made->Get<PlayersDialog>();
        std::vector<ListedPlayer> players;
        for (int n = 0; n < 50; ++n)
            players.push_back({"Player " + std::to_string(n), "Level " + std::to_string(n)});
        dialog->Show(players);
        Frame();
    }
    Object& Find(std::string_view id) { return *dialog->object->FindInTree(id); }
    // Empties the record as it reads it, so each check sees only the calls since the last one.
    std::string Take() { return std::exchange(dialog->calls, ""); }
    Vector2 CenterOf(const Object& element) { return Rectangle::Of(element)->OnScreen().Center(); }

    // Shared by the tests of the suite and created before the first fixture, whose constructor
    // already needs Content::Current().
    static inline ContentWithFixtures* content = nullptr;
    static void SetUpTestSuite() { content = new ContentWithFixtures; }
    static void TearDownTestSuite() { delete std::exchange(content, nullptr); }

    PlayersDialog* dialog;
};

TEST_F(DialogTest, WidgetsAndViewsFitTogether) {
    Theme::Load(*Content::Current().Get<std::string>("theme"));  // views name its colours
    EXPECT_THAT(CheckContent(Content::Current()), testing::IsEmpty());
}

TEST_F(DialogTest, IsUsedThroughFingersMouseAndKeys) {
    Tap(Find("inviteButton"));
    Tap(Find("friendsToggle"));
    EXPECT_EQ(Take(), "invite, friends, ");

    Tap(*dialog->modeDropdown->object);
    Frame();
    // Aims at a place and not at an element: 112 below the middle of the dropdown, where the
    // second option has to lie.
    Tap(CenterOf(*dialog->modeDropdown->object) - Vector2{0, 60 + 52});
    EXPECT_EQ(Take(), "mode 1, ");

    Tap(Find("nameField"));
    Type("49");
    // Of "Player 0" to "Player 49" just one contains "49".
    EXPECT_EQ(dialog->rows->GetActiveItems().size(), 1u);
    Tap(Find("raceButton"));
    EXPECT_EQ(dialog->rows->GetActiveItems()[0]->player.name, "Player 49");
    EXPECT_EQ(dialog->rows->GetActiveItems()[0]->races, 1);
    Tap(Find("nameField"));
    Type("x");
    // The filter now holds three characters that match no name, so the label appears in place of
    // rows.
    EXPECT_TRUE(dialog->nobodyLabel->IsActive());
    PressKey(Key::HOME);
    // Three deletions from the start empty the filter again, which brings back all 50 rows.
    for (int n = 0; n < 3; ++n) PressKey(Key::DELETE);
    EXPECT_EQ(dialog->rows->GetActiveItems().size(), 50u);
    EXPECT_FALSE(dialog->nobodyLabel->IsActive());

    Tap(Find("closeButton"));
    EXPECT_FALSE(dialog->object->IsActive());
}

TEST_F(DialogTest, OptionsCanBeSeenButNotChosen) {
    Object& dropdown = *dialog->modeDropdown->object;
    // Added before the list opens, so the options are already restricted when they appear.
    dropdown.Add<DropdownController>()->indexesToDisable = {0, 2};
    Tap(dropdown);
    Frame();
    std::vector<Toggle*> options;
    dialog->modeDropdown->List()->CollectInTree(options);
    ASSERT_EQ(options.size(), 3u);
    Tap(*options[2]->object);
    // The disabled option neither calls the dialog nor closes the list, so the same rows can be
    // tapped again below.
    EXPECT_EQ(Take(), "");
    Tap(*options[1]->object);
    EXPECT_EQ(Take(), "mode 1, ");
}

TEST_F(DialogTest, LongListsOpenAtWhatIsChosen) {
    std::vector<Dropdown::Option> years;
    for (int year = 1980; year < 2030; ++year) years.push_back({std::to_string(year)});
    dialog->modeDropdown->SetOptions(years);
    // Index 30 is the year 2010, far down a list of 50, so opening must scroll to it. It is enough
    // that the middle of its row is in view.
    dialog->modeDropdown->SetIndexWithoutNotify(30);
    Tap(*dialog->modeDropdown->object);
    Frame();
    const Object& view = *dialog->modeDropdown->List()->GetInTree<ScrollView>()->object;
    std::vector<Toggle*> options;
    view.CollectInTree(options);
    EXPECT_TRUE(Rectangle::Of(view)->OnScreen().Contains(CenterOf(*options[30]->object)));
}

TEST_F(DialogTest, TheListScrolls) {
    ScrollView* list = dialog->playerList.Get();
    Rect seen = list->Area().OnScreen();
    auto rowAt = [&](Vector2 place) {
        // Finds what a finger would hit at that place and climbs from there to the row; an empty
        // name means that no row is there.
        Object* hit = Interface::Current().ElementAt(place);
        auto* row = hit ? hit->GetInParents<PlayerRow>() : nullptr;
        return row ? row->player.name : "";
    };
    Vector2 top{seen.x + 100, seen.y + seen.height - 30};
    EXPECT_EQ(rowAt(top), "Player 0");
    // A flick: the finger leaves while it moves, and the list goes on.
    Touch(TouchPhase::BEGAN, top - Vector2{0, 100});
    // Four moves of 20 carry the finger 80 upwards.
    for (float way = 20; way <= 80; way += 20) Touch(TouchPhase::MOVED, top - Vector2{0, 100 - way});
    Touch(TouchPhase::ENDED, top - Vector2{0, 20});
    float left = list->Offset().y;
    // Roughly the way of the finger; the tolerance leaves room for the distance that passes before
    // a touch counts as a drag.
    EXPECT_NEAR(left, 80, 25);
    for (int n = 0; n < 20; ++n) Frame();
    // No finger is down any more, so this further way comes from momentum alone.
    EXPECT_GT(list->Offset().y, left + 100);
    EXPECT_EQ(dialog->rows->Items()[0]->races, 0);

    // Far more than the list is long, so it must come to rest exactly at its end. Vertical
    // position 0 is the bottom and 1 the top.
    input.FeedWheel({0, -1000}, seen.Center());
    for (int n = 0; n < 100; ++n) Frame();
    EXPECT_FLOAT_EQ(list->VerticalPosition(), 0);
    EXPECT_EQ(rowAt({seen.x + 100, seen.y + 30}), "Player 49");
    list->SetVerticalPosition(1);
    EXPECT_EQ(rowAt(top), "Player 0");

    // Rows that come below leave what is shown where it is.
    list->SetOffset({0, 500});
    // The offset is measured from the top, so a longer list leaves it at 500, whereas the relative
    // position would change.
    dialog->rows->Add({"new", ""});
    Frame();
    EXPECT_FLOAT_EQ(list->Offset().y, 500);
}

}
