// Long lists make rows only for what is in view; lists that come in pages take no answer that is out of date.
#include <gmock/gmock.h>

#include "engine/controls/ScrollView.h"
#include "src/client/ui/lists/LongList.h"
#include "src/client/ui/lists/Pages.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

// Remembers the number it was last given, so a test can tell which entry a reused row stands for.
struct CountRow : Component, IPoolItem<int> {
    int shown = -1;
    void Initialize(const int& number) override { shown = number; }
};
DESCRIBE(CountRow)

class LongListTest : public InterfaceFixture {
protected:
    static constexpr float ROW = 50;

    LongListTest() {
        view = AddElement({100, 100, 400, 300})->Add<ScrollView>();
        Object& content = *AddElement(*view->object, {0, 0, 400, 0}, "content");
        // Spans the view's width and hangs from its upper edge, so that more rows make the content
        // grow downwards.
        Rectangle::Of(content)->SetPlace({{0, 1}, {1, 1}, {0.5f, 1}});
        content.Add<SizeFitter>();
        content.Add<StackGroup>();
        Assign(*view, "content", content);
        Object& rows = *Object::Make(content, "rows");
        rows.Add<Rectangle>();
        Object& row = *Object::Make(rows, "row");
        row.Add<Rectangle>()->SetHeight(ROW);
        row.Add<CountRow>();
        rows.Add<RowWindow>();
        list.emplace(*view->object);
    }
    static void Assign(Component& component, std::string_view field, Object& target) {
        component.Type().FindField(field)->setReference(component, target);
    }

    // From the top, as far as they can be seen.
    std::vector<int> Seen() {
        std::vector<int> numbers;
        const Rect window = Rectangle::Of(*view->object)->OnScreen();
        for (CountRow* row : list->GetActiveItems()) {
            const Rect place = Rectangle::Of(*row->object)->OnScreen();
            // Strict comparisons leave out rows that merely touch the edge. At offset 25000 row
            // 499 ends where the window begins and row 506 begins where it ends, which leaves 500
            // to 505.
            if (place.y < window.y + window.height && place.y + place.height > window.y) {
                numbers.push_back(row->shown);
            }
        }
        return numbers;
    }
    static std::vector<int> Numbers(int from, int to) {
        std::vector<int> numbers;
        for (int n = from; n < to; ++n) numbers.push_back(n);
        return numbers;
    }

    ScrollView* view = nullptr;
    // Optional because it can be made only once the constructor has built the tree it works on.
    std::optional<LongList<CountRow, int>> list;
};

TEST_F(LongListTest, ShowsWhatIsInView) {
    list->Set(Numbers(0, 1000));
    Frame();
    EXPECT_EQ(Seen(), Numbers(0, 6));
    // Six rows of 50 fill the height of 300; a few spare ones are allowed, but not one for each of
    // the 1000 entries.
    EXPECT_LT(list->GetActiveItems().size(), 12u);
    EXPECT_EQ(view->ContentSize().y, 1000 * ROW);

    view->SetOffset({0, 500 * ROW});
    Frame();
    EXPECT_EQ(Seen(), Numbers(500, 506));
    // Far past the end, so the offset is held at 50000 - 300 = 49700, where row 994 is the first
    // in view.
    view->SetOffset({0, 1e6f});
    Frame();
    EXPECT_EQ(Seen(), Numbers(994, 1000));

    list->AddRange({1000, 1001});
    Frame();
    EXPECT_EQ(Seen(), Numbers(994, 1000)) << "more rows below move nothing";

    // The old offset lies far beyond a content of one row, so the view has to return to its top;
    // the second frame lasts a whole second to give it time.
    list->Set({7});
    Frame();
    Frame(1);
    EXPECT_EQ(Seen(), std::vector{7});
    list->Reset();
    Frame();
    EXPECT_TRUE(Seen().empty());
}

class PagesTest : public testing::Test {
protected:
    std::vector<Pages<int>::Answer> answers;
    std::vector<size_t> known;
    std::vector<std::string> problems;
    // Keeps the answer instead of calling it, so that a test decides when and in which order
    // requests are answered.
    Pages<int> pages{[this](const std::vector<int>& rows, Pages<int>::Answer answer) {
        known.push_back(rows.size());
        answers.push_back(answer);
    }};
    static constexpr auto OK = LevelServiceResult::SUCCESS;

    void SetUp() override {
        pages.onAnswer = [this](const std::string& problem) { problems.push_back(problem); };
    }
};

TEST_F(PagesTest, GrowPageByPage) {
    pages.Load();
    pages.Load();  // is under way
    ASSERT_EQ(answers.size(), 1u);
    // The last argument says whether this was the last page; with false the next Load asks again.
    answers[0](OK, {1, 2}, false);
    EXPECT_EQ(pages.Rows(), (std::vector{1, 2}));
    pages.Load();
    // The true is ignored here, since a failed page says nothing about the end of the list.
    answers[1](LevelServiceResult::TIMEOUT, {}, true);
    EXPECT_EQ(pages.State(), PagesState::FAILED);
    EXPECT_TRUE(pages.HasMore()) << "it can be tried again";
    pages.Load();
    answers[2](OK, {3}, true);
    EXPECT_EQ(pages.Rows(), (std::vector{1, 2, 3}));
    pages.Load();
    // The sizes are those at the time of each request: none, two, and two again for the retry. The
    // last Load made no request.
    EXPECT_EQ(known, (std::vector<size_t>{0, 2, 2})) << "there is no more";
    // A success is reported with an empty text, a failure with some words.
    EXPECT_THAT(problems, testing::ElementsAre("", testing::Not(""), ""));
}

TEST_F(PagesTest, TakeNothingThatIsOutOfDate) {
    pages.Load();
    pages.Clear();
    pages.Load();
    // This answer belongs to the request from before Clear. It adds no rows and isn't reported
    // either, so one problem text is counted in the end.
    answers[0](OK, {1}, true);
    EXPECT_TRUE(pages.Rows().empty());
    answers[1](OK, {2}, true);
    EXPECT_EQ(pages.Rows(), std::vector{2});
    EXPECT_EQ(problems.size(), 1u);
}

}
