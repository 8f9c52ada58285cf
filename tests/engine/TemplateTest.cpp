/*
 * Builds objects from XML templates and checks the fields, references and event handlers they come
 * out with, and the messages given for mistakes. The fixture writes shorthands and two abstract
 * widgets; Make adds one more template and instantiates it under the scene's root. Log lines are
 * gathered by a listener, so a test can ask for none or look for one at its place in the XML. The
 * last test checks all content without building an object itself.
 */
#include "engine/content/Template.h"

#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/ContentCheck.h"
#include "engine/object/Runtime.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Key {
    float time = 0;
    Ref<Object> target;
};
// DESCRIBE makes members known by name, which is how the XML below can set them.
DESCRIBE(Key, time, target)

struct TestLabel : Component {
    std::string text;
    // Differs from the 12 in the shorthands, so a test can tell which of them was applied.
    float size = 10;
    Color color = Color::White();
    std::vector<Key> keys;
};
DESCRIBE(TestLabel, text, size, color, keys)

struct TestButton : Component {
    Event<> onClick;
    Event<int> onChange;
};
DESCRIBE(TestButton, onClick, onChange)

struct TestDialog : Component {
    Ref<TestLabel> title;
    Ref<TestButton> closeButton;
    std::vector<Ref<Object>> tabs;
    std::shared_ptr<const std::string> note;
    std::vector<std::string> calls;
    int created = 0;

    // Tells three cases apart: 1 when title was already set, -1 when it was not, and 0 when the
    // hook never ran.
    void OnCreate() override { created = title ? 1 : -1; }
    void Close() { calls.push_back("close"); }
    void SelectTab(int tab) { calls.push_back("tab " + std::to_string(tab)); }
    void Show(Ref<Object> object) { calls.push_back("show " + object->name); }
};
// The three methods are listed so that onClick and onChange can name them. calls and created are
// left out: they record what happened and are not content.
DESCRIBE(TestDialog, title, closeButton, tabs, note, Close, SelectTab, Show)

REGISTER_COMPONENT(TestLabel)
REGISTER_COMPONENT(TestButton)
REGISTER_COMPONENT(TestDialog)

}

class TemplateTest : public testing::Test {
protected:
    TemplateTest() {
        Log::SetListener([this](LogLevel, std::string_view line) { log.emplace_back(line); });
        // Label gives a component with a size of its own, Button a whole template, and BigButton
        // the same template with a field of its inner label changed.
        content.AddFile("template", "shorthands.xml", R"xml(<Shorthands>
            <Label component="TestLabel" size="12"/>
            <Button template="widgets/button"/>
            <BigButton template="widgets/button" label.size="30"/>
        </Shorthands>)xml");
        // The button itself has no text field; its text attribute is passed on to the label
        // inside.
        content.AddFile(
            "template", "widgets/button.xml",
            R"xml(<Object component="TestButton" abstract="true">
            <Attribute name="text" sets="label.text"/>
            <Label id="label"/>
        </Object>)xml");
        // What a user of the dialog writes as children lands in body, the slot. Close has no
        // component here to answer it, which an abstract template may leave to its user.
        content.AddFile("template", "widgets/dialog.xml", R"xml(<Object abstract="true">
            <Label id="title"/>
            <Object id="body" slot="true"/>
            <Button id="closeButton" text="close" onClick="Close"/>
        </Object>)xml");
    }
    // The listener holds this, so it must be gone before log is destroyed.
    ~TemplateTest() override { Log::SetListener(nullptr); }

    // Call it once in a test: the file is always test.xml, and AddFile has to come before the
    // content is first used.
    Object* Make(std::string_view xml) {
        content.AddFile("template", "test.xml", xml);
        return Content::Current().Get<Template>("test")->Instantiate(scene.Root());
    }

    std::vector<std::string> log;
    TemporaryContent content;
    Runtime runtime;
    Scene& scene = runtime.AddScene("test");
};

TEST_F(TemplateTest, ADialogIsBuiltFromTemplatesWiredAndAnswersItsButtons) {
    content.AddFile("text", "note.txt", "hello");
    // title and closeButton are not assigned here: the references find the objects whose ids equal
    // the field names. Dotted names reach into the template, while tabs lists the ids of children
    // given below.
    Object* dialog = Make(R"xml(
        <Object template="widgets/dialog" component="TestDialog" title.text="friends" tabs="first, second"
                note="note" position="1 2" closeButton.label.color="#ff0000">
            <Button id="first" text="one" onClick="SelectTab(1)" onChange="SelectTab"/>
            <BigButton id="second" onClick="Show(first)" active="false" rotation="90"/>
        </Object>)xml");
    EXPECT_THAT(log, IsEmpty());

    auto* component = dialog->Get<TestDialog>();
    ASSERT_TRUE(component->title && component->closeButton);
    EXPECT_EQ(component->created, 1) << "the references were there when the hook ran";
    EXPECT_EQ(component->title->text, "friends");
    // From the shorthand, not the component's own 10.
    EXPECT_EQ(component->title->size, 12);
    EXPECT_EQ(*component->note, "hello");
    EXPECT_EQ(component->closeButton->object->FindChild("label")->Get<TestLabel>()->color, Color(1, 0, 0));
    EXPECT_EQ(dialog->LocalPosition(), Vector3(1, 2));

    Object* body = dialog->FindChild("body");
    ASSERT_EQ(component->tabs.size(), 2u);
    Object *first = component->tabs[0].Get(), *second = component->tabs[1].Get();
    EXPECT_TRUE(first->Parent() == body && second->Parent() == body && !second->IsActive());
    EXPECT_EQ(first->GetInTree<TestLabel>()->text, "one");
    // The second button is inactive, hence the true.
    EXPECT_EQ(second->GetInTree<TestLabel>(true)->size, 30);

    component->closeButton->onClick.Raise();
    first->Get<TestButton>()->onClick.Raise();
    // SelectTab written without brackets receives the event's own value, here 7, while
    // SelectTab(1) above has its argument fixed in the XML.
    first->Get<TestButton>()->onChange.Raise(7);
    second->Get<TestButton>()->onClick.Raise();
    EXPECT_THAT(component->calls, ElementsAre("close", "tab 1", "tab 7", "show first"));

    // A copy of the copy works like the first, on its own objects.
    auto* copy = dialog->Clone(scene.Root())->Get<TestDialog>();
    copy->tabs[1]->Get<TestButton>()->onClick.Raise();
    // The four calls made on the first dialog are missing here: calls is not described, so the
    // clone starts without them.
    EXPECT_THAT(copy->calls, ElementsAre("show first"));
    EXPECT_TRUE(copy->tabs[0]->IsInside(*copy->object));
}

TEST_F(TemplateTest, RecordsAreWrittenAsElementsAndPointIntoTheCopy) {
    Object* object = Make(R"xml(
        <Object>
            <TestLabel text="a"><keys time="0.5" target="part"/><keys time="1"/></TestLabel>
            <Object id="part"/>
        </Object>)xml");
    EXPECT_THAT(log, IsEmpty());
    const auto& keys = object->Get<TestLabel>()->keys;
    ASSERT_EQ(keys.size(), 2u);
    EXPECT_EQ(keys[0].time, 0.5f);
    EXPECT_EQ(keys[0].target, object->FindChild("part"));
    EXPECT_TRUE(keys[1].target.IsNone());
}

TEST_F(TemplateTest, EveryMistakeIsNamedWithItsPlace) {
    content.AddFile(
        "template", "widgets/page.xml", R"xml(<Object abstract="true"><Button onClick="Turn"/></Object>)xml");
    // The raw string starts right at the tag, so the first row of the XML is row 1 of test.xml and
    // the mistakes can be found by counting down.
    Object* object = Make(R"xml(<Object component="TestDialog, Nothing"
        closeButton="" size="3">
        <TestLabel txt="a" size="big"><keys when="1"/></TestLabel>
        <Object template="missing"/>
        <Frame/>
        <Button id="title" onClick="Explode" onChange="Close(3)"/>
        <Object id="a" template="test" position="x" wheel.text="b"/>
        <Object template="widgets/page"/>
        </Object>)xml");
    EXPECT_TRUE(object) << "what is right is still there";
    auto problems = [&](int line) {
        std::string found;
        for (const std::string& entry : log) {
            // The colon after the number keeps row 1 from matching rows 10 and up.
            if (entry.starts_with("test.xml:" + std::to_string(line) + ": ")) found += entry + "\n";
        }
        return found;
    };
    EXPECT_THAT(problems(1), HasSubstr("there is no component type \"Nothing\""));
    // There is an object called title, but it is a button and no TestLabel, so the reference stays
    // empty.
    EXPECT_THAT(problems(1), HasSubstr("TestDialog.title is empty"));
    EXPECT_THAT(problems(3), HasSubstr("TestLabel has no field \"txt\""));
    EXPECT_THAT(problems(3), HasSubstr("TestLabel.size can't be \"big\""));
    EXPECT_THAT(problems(3), HasSubstr("there is no field \"when\""));
    EXPECT_THAT(problems(4), HasSubstr("there is no template \"missing\""));
    EXPECT_THAT(problems(5), HasSubstr("there is no element \"Frame\""));
    EXPECT_THAT(problems(6), HasSubstr("there is no handler \"Explode\""));
    // The handler exists but takes no argument, and the XML gives it 3.
    EXPECT_THAT(problems(6), HasSubstr("TestDialog.Close doesn't take what onChange gives it"));
    // Row 7 makes three mistakes at once: refusing the template must not hide the other two.
    EXPECT_THAT(problems(7), HasSubstr("contains itself"));
    EXPECT_THAT(problems(7), HasSubstr("position=\"x\" doesn't fit"));
    EXPECT_THAT(problems(7), HasSubstr("there is nothing called \"wheel\" inside"));
    // Turn is written in widgets/page, but reported where that template is used, since the user
    // could have supplied the handler.
    EXPECT_THAT(problems(8), HasSubstr("there is no handler \"Turn\"")) << "the template leaves it open";
}

TEST_F(TemplateTest, TheCheckOfAllContentFindsEachMistakeOnce) {
    // Faultless, so it must add nothing to the result.
    content.AddFile("template", "rows/good.xml", R"xml(<Button text="play"/>)xml");
    content.AddFile("template", "rows/bad.xml", R"xml(<Button text="plya" txt="play"/>)xml");
    // Uses rows/bad a second time; its two mistakes must still be reported once, at their own
    // place.
    content.AddFile("template", "views/list.xml", R"xml(<Object>
        <Object template="rows/bad"/>
        <Button onClick="Start"/>
    </Object>)xml");
    content.AddFile("template", "views/broken.xml", "<Object>");
    // An empty answer means that the text is fine. Texts of other components and fields pass
    // unasked, and "close" is allowed because the dialog's own button uses it.
    auto isKnownText = [](const ComponentType& type, std::string_view field, std::string_view text) {
        bool known = type.name != "TestLabel" || field != "text" || text == "play" || text == "close";
        return known ? "" : "there is no text \"" + std::string(text) + "\"";
    };
    EXPECT_THAT(
        CheckContent(Content::Current(), isKnownText),
        testing::UnorderedElementsAre(
            "rows/bad.xml:1: <Button> there is no text \"plya\"",
            "rows/bad.xml:1: <Button> there is no attribute \"txt\"",
            "views/list.xml:3: <Button> there is no handler \"Start\"",
            "the template \"views/broken\" can't be read"));
}

}
