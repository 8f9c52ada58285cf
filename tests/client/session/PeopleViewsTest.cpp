// The pieces that show other players on many screens: invitations, what they do now, their rows, chats and
// graphs.
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/Slider.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/client/session/social/ChatView.h"
#include "src/client/session/social/PlayerItem.h"
#include "src/client/ui/GraphView.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "src/shared/records/social/Club.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserPresence.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Tries views that show other people, such as rows, chats and graphs, and the invitation popup, by
// what can be seen and tapped. Make puts a view on the screen and keeps it in made, which TearDown
// destroys before it clears the presences and ends the base fixture. In between, a test hands over
// data by Initialize, Show or the session's UserPresences, lets frames pass with Wait, and reads
// the result from the screen.
class PeopleViewsTest : public ShellFixture {
protected:
    // On a free place of the screen.
    Object& Make(const char* view) {
        Canvas& canvas = *Interface::Current().Canvases().front();
        Object& made = *Content::Current().Get<Template>(view)->Instantiate(canvas.GetBand(Band::DIALOGS));
        Rectangle::Of(made)->SetSize({600, 300});
        this->made = &made;
        Wait(0.1);
        return made;
    }
    void TearDown() override {
        if (made) made->Destroy();
        data.UserPresences.Clear();
        ShellFixture::TearDown();
    }
    std::string TextOf(std::string_view label) {
        Object* found = Seen(label);
        return found ? found->Get<Label>()->Text() : "hidden";
    }

    Ref<Object> made;
    DataController& data = Session();
};

TEST_F(PeopleViewsTest, AnInvitationIsAnsweredOnce) {
    auto& popup = InvitationPopupController::Instance();
    std::string answers;
    // The name is copied into the callback, which outlives this call. Each answer adds a name with
    // + or -, so the string shows the order and would also show a second answer.
    const auto note = [&](std::string name) {
        return [&answers, name](bool accepted) { answers += name + (accepted ? "+ " : "- "); };
    };
    popup.Show("First", note("first"));
    Wait(10);
    popup.Show("Second", note("second"));  // replaces it, and has all of its time
    // An invitation stays for 15 s. Had the 10 s of the first one counted, 17.5 s would have
    // closed this one; as it is, half of its time is gone.
    Wait(7.5);
    EXPECT_TRUE(popup.IsOpen());
    EXPECT_NEAR(Seen("timeSlider")->Get<Slider>()->Value(), 0.5, 0.02);
    Object& accept = *Seen("acceptButton");
    Tap(accept);
    Tap(*accept.Parent());
    popup.OnClickReject();  // while it closes
    // Longer than the 15 s, so that a timeout would show too if it answered an invitation already
    // accepted.
    Wait(20);
    EXPECT_EQ(answers, "second+ ");

    popup.Show("Third", note("third"));
    // After 15 s without an answer the invitation counts as rejected. Hide gives no answer at all:
    // the fourth leaves nothing in the string, even when its time is over.
    Wait(16);
    popup.Show("Fourth", note("fourth"));
    popup.Hide();
    Wait(16);
    EXPECT_EQ(answers, "second+ third- ");
    EXPECT_FALSE(popup.IsOpen());
}

TEST_F(PeopleViewsTest, ARowFollowsWhatItsPlayerDoes) {
    auto& row = *Make("rows/player").Get<PlayerItem>();
    PlayerItemData friendly{.showsPresence = true, .trophies = 12};
    friendly.user.id = "F";
    friendly.user.displayName = "<b>Mira</b>";
    row.Initialize(friendly);
    row.Initialize(friendly);
    EXPECT_EQ(TextOf("lineLabel"), "hidden");
    EXPECT_EQ(TextOf("clubLabel"), "hidden");
    data.UserPresences["F"].state = PresenceState::EDITOR;
    Wait(1.1);
    EXPECT_EQ(TextOf("lineLabel"), "In the editor");
    // The same row now shows somebody without id, trophies or presence: neither the 12 trophies
    // nor the state of F may remain.
    row.Initialize({.line = "2h ago"});
    data.UserPresences["F"].state = PresenceState::MENU;
    Wait(1.1);
    EXPECT_EQ(TextOf("lineLabel"), "2h ago");  // it belongs to somebody else now
    EXPECT_FALSE(Seen("trophies"));
    row.OnLongPressTooltip();  // without an id there is nothing to choose
    EXPECT_FALSE(TooltipController::Instance().IsOpen());
}

TEST_F(PeopleViewsTest, AChatIsFollowedUnlessOlderLinesAreRead) {
    ServerTime::Set(DateTime::Now());  // from now on it goes on with the frames
    auto& chat = *Make("widgets/chat").Get<ChatView>();
    std::vector<ClubChannelEvent> events;
    const auto say = [&](Json line) {
        // The lines are a second apart: the size is read before the push, so the first is 100 s
        // old and the twelfth 89 s. After the 30 s below, the first has passed 120 s and reads 2m.
        events.push_back({{}, DateTime::Now() - TimeSpan::FromSeconds(100 - int(events.size())), line});
        chat.Show(events);
        Wait(0.2);
    };
    for (int n = 0; n < 12; ++n)
        say(Json::Record({{"userId", "F"}, {"text", "<size=900>" + std::to_string(n)}}));
    auto& list = *Seen("chatList")->Get<ScrollView>();
    EXPECT_NEAR(list.VerticalPosition(), 0, 0.01);
    list.SetVerticalPosition(0.5);
    // Kept as an offset, because the same fraction of a longer list would be another place.
    const float place = list.Offset().y;
    say(Json::Record({{"text", 7}}));  // a line that makes no sense takes nothing with it
    EXPECT_NEAR(list.Offset().y, place, 1);
    EXPECT_FALSE(CanRead("2m"));
    Wait(30);
    EXPECT_TRUE(CanRead("2m")) << "what was said 100 s ago";
    EXPECT_NEAR(list.Offset().y, place, 1);

    std::string sent;
    chat.OnSend = [&](const std::string& text) { sent += "[" + text + "]"; };
    auto& field = *Seen("chatInputField")->Get<TextField>();
    // Empty and blank texts clear the field but aren't sent.
    for (const char* text : {"", " ", "Hi <b>"}) {
        field.SetText(text);
        Tap(*Seen("sendButton"));
        EXPECT_EQ(field.Text(), "");
    }
    EXPECT_EQ(sent, "[Hi <b>]");
    // WhenSent gives the function that takes the server's answer for this text; after a failure it
    // puts the text back into the field.
    chat.WhenSent("Hi <b>")(GroupServiceResult::INTERNAL_ERROR);
    Wait(0.1);
    EXPECT_EQ(field.Text(), "Hi <b>") << "nobody has heard it";
    EXPECT_TRUE(CanRead(Localization::Get("chat_not_sent")));
}

TEST_F(PeopleViewsTest, AChatLeadsToWhomItTellsOf) {
    auto& chat = *Make("widgets/chat").Get<ChatView>();
    const Json who = Json::Record({{"userId", "F"}, {"displayName", "Mira"}});
    // Events of a lobby go through the same view as those of a club. The long press finds its
    // player by the data of the line, even if that player has left.
    chat.Show(std::vector<LobbyEvent>{{LobbyEventType::USER_LEFT, DateTime::Now(), who}});
    Wait(0.2);
    chat.object->GetInTree<ChatItem>()->OnLongPressTooltip();
    Wait(0.5);
    EXPECT_TRUE(CanRead(Localization::Get("view_profile")));
    EXPECT_TRUE(CanRead(Localization::Get("report")));
}

TEST_F(PeopleViewsTest, AGraphFitsItsPoints) {
    auto& graph = *Make("widgets/graph").Get<GraphView>();
    // Two points are too few for a graph; three are enough.
    graph.Initialize({{{0, 1}, ""}, {{1, 3}, ""}});
    EXPECT_EQ(TextOf("topValueLabel"), "--");
    EXPECT_TRUE(Seen("noDataGo"));
    graph.Initialize({{{0, 1}, "best"}, {{1, 3}, ""}, {{2, 2}, ""}});
    EXPECT_FALSE(Seen("noDataGo"));
    const auto& points = Seen("lineRenderer")->Get<Polyline>()->points;
    ASSERT_EQ(points.size(), 3u);
    EXPECT_GT(points[1].y, points[0].y);
    EXPECT_EQ(points[0].x, 0);
    // Dividing by a width or height of 0 could give NaN, which equals nothing, so the comparison
    // below would fail.
    graph.Initialize({{{5, 2}, ""}, {{5, 2}, ""}, {{5, 2}, ""}});  // no width and no height
    EXPECT_EQ(points[2], Vector2());
}

}
