/*
 * Drives objects and components through a Runtime and checks when their hooks run, what a Ref says
 * after destruction, how copies are wired, and how transforms and events behave. Diary writes each
 * hook into a list that all diaries share, and tests take that list away piece by piece with
 * TakeLines. Hooks for creating, enabling, disabling and destroying run within the call that
 * causes them; starting and updating wait for RunFrame, which also frees what was destroyed.
 */
#include "engine/object/Object.h"

#include <gtest/gtest.h>

#include "engine/object/Runtime.h"

namespace Brastel {

struct Diary : Component {
    DESCRIBED_PRIVATELY(Diary)
    static inline std::vector<std::string> lines;
    std::string note;
    Ref<Object> friendObject;
    Ref<Diary> friendDiary;
    Event<int> onNumber;
    int number = 0;

    void Write(const std::string& what) { lines.push_back(object->name + " " + what); }
    void OnCreate() override { Write("create"); }
    void OnEnable() override { Write("enable"); }
    void OnStart() override { Write("start"); }
    void OnDisable() override { Write("disable"); }
    void OnDestroy() override { Write("destroy"); }
    void SetNumber(int value) { number = value; }
};
// SetNumber is listed with the fields so that an Event binding can find it by its name.
DESCRIBE(Diary, note, friendObject, friendDiary, onNumber, SetNumber)

struct Updater : Component {
    std::function<void()> work;
    int updates = 0;
    void Update() override {
        ++updates;
        if (work) work();
    }
};

struct FirstUpdater : Updater {
    // Lower numbers run earlier. An Updater without the constant comes after this one.
    static constexpr int UPDATE_ORDER = -10;
};

class ObjectTest : public testing::Test {
protected:
    // The list is static and would otherwise still hold the lines of the test before.
    ObjectTest() { Diary::lines.clear(); }
    std::vector<std::string> TakeLines() { return std::exchange(Diary::lines, {}); }

    Runtime runtime;
    // Must stay below runtime, from which it is initialised.
    Scene& scene = runtime.AddScene("test");
};

TEST_F(ObjectTest, HooksRunOnceInOrderAndFollowTheWholeTree) {
    Object* parent = scene.Add("parent");
    // Under an inactive parent a component isn't even created in the sense of its hooks: OnCreate
    // waits until the tree is active.
    parent->SetActive(false);
    Object* child = Object::Make(*parent, "child");
    child->Add<Diary>();
    EXPECT_TRUE(TakeLines().empty());

    parent->SetActive(true);
    EXPECT_EQ(TakeLines(), (std::vector<std::string>{"child create", "child enable"}));
    // OnStart comes with the first frame, not with activation. The second frame shows that it runs
    // once.
    runtime.RunFrame(0.1);
    runtime.RunFrame(0.1);
    EXPECT_EQ(TakeLines(), (std::vector<std::string>{"child start"}));

    parent->SetActive(false);
    // Setting the state that it already has must not send the hooks again.
    parent->SetActive(false);
    EXPECT_FALSE(child->IsActiveInTree());
    // The child's own flag stays set while its parent is off, which is why it comes back with the
    // parent.
    EXPECT_TRUE(child->IsActive());
    parent->SetActive(true);
    EXPECT_EQ(TakeLines(), (std::vector<std::string>{"child disable", "child enable"}));

    parent->Destroy();
    EXPECT_EQ(TakeLines(), (std::vector<std::string>{"child disable", "child destroy"}));
}

// As speech bubbles do, which end with the view that they hang on.
struct EndsWithItsTree : Component {
    // Destroys the object in the middle of the walk that disables its tree, so that walk must cope
    // with children that vanish.
    void OnDisable() override { object->Destroy(); }
};

TEST_F(ObjectTest, WhatIsDestroyedWhileItsTreeIsDisabledHearsOfBoth) {
    Object* tree = scene.Add("tree");
    Object* bubble = Object::Make(*tree, "bubble");
    bubble->Add<EndsWithItsTree>();
    Object::Make(*bubble, "text")->Add<Diary>();
    TakeLines();
    tree->SetActive(false);
    EXPECT_EQ(TakeLines(), (std::vector<std::string>{"text disable", "text destroy"}));
    EXPECT_TRUE(tree->Children().empty());
}

TEST_F(ObjectTest, HandlesTellNoneAliveAndDestroyedApart) {
    Ref<Object> none;
    Object* object = scene.Add("object");
    Ref<Object> ref = object, same = object;
    EXPECT_TRUE(ref && ref == same && !none);
    object->Destroy();
    // Destroying twice is allowed and changes nothing.
    object->Destroy();
    EXPECT_FALSE(ref);
    EXPECT_TRUE(ref.IsDestroyed() && !none.IsDestroyed());
    // Two handles to the same destroyed object stay equal, though neither leads to it any more.
    EXPECT_TRUE(ref == same);
    runtime.RunFrame(0.1);
    Ref<Object> other = scene.Add("other");  // may get the memory and the slot
    EXPECT_FALSE(ref == other);
    EXPECT_FALSE(ref);
}

TEST_F(ObjectTest, FrameHooksKeepTheirOrderAndSurviveWhatTheyDo) {
    std::vector<std::string> order;
    auto* late = scene.Add("late")->Add<Updater>();
    auto* early = scene.Add("early")->Add<FirstUpdater>();
    auto* thrower = scene.Add("thrower")->Add<Updater>();
    auto* last = scene.Add("last")->Add<Updater>();
    late->work = [&] { order.push_back("late"); };
    early->work = [&] { order.push_back("early"); };
    // Does the worst that an update can do: it ends its own object and then throws. The frame must
    // still reach "last".
    thrower->work = [&] {
        thrower->object->Destroy();
        throw std::runtime_error("expected by the test");
    };
    last->work = [&] { order.push_back("last"); };
    runtime.RunFrame(0.1);
    last->SetEnabled(false);
    runtime.RunFrame(0.1);
    // "early" was added second but goes first by its UPDATE_ORDER of -10; equals go in the order
    // of adding. "last" is missing from the second frame because it was switched off.
    EXPECT_EQ(order, (std::vector<std::string>{"early", "late", "last", "early", "late"}));
}

TEST_F(ObjectTest, ACopyPointsIntoItselfAndKeepsItsHandlers) {
    Object* row = scene.Add("row");
    auto* diary = row->Add<Diary>();
    Object* part = Object::Make(*row, "part");
    part->SetActive(false);
    auto* partDiary = part->Add<Diary>();
    diary->friendObject = part;
    diary->friendDiary = partDiary;
    // Points out of the row, so the copy must keep pointing at the same root. References to what
    // lies within the row lead to the copied parts instead.
    partDiary->friendObject = &scene.Root();
    diary->note = "hello";
    // A binding consists of a target and a method name, so it can be copied and redirected like a
    // reference.
    diary->onNumber.bindings.push_back({partDiary, "SetNumber"});
    diary->onNumber.Add(diary, [](int) { FAIL() << "a listener of code must not be copied"; });

    Object* copy = row->Clone(scene.Root());
    auto* copied = copy->Get<Diary>();
    EXPECT_EQ(copied->note, "hello");
    EXPECT_EQ(copied->friendObject.Get(), copy->FindChild("part"));
    EXPECT_EQ(copied->friendDiary->friendObject.Get(), &scene.Root());
    EXPECT_FALSE(copied->friendObject->IsActive());
    copied->onNumber.Raise(7);
    // Raising the copy's event reached the copied part and left the original at 0.
    EXPECT_EQ(copied->friendDiary->number, 7);
    EXPECT_EQ(partDiary->number, 0);
}

TEST_F(ObjectTest, TransformsConvertExactlyBetweenSpaces) {
    Object* parent = scene.Add();
    parent->SetLocalPosition(Vector3{10, 0, 5});
    parent->SetLocalScale(Vector2{2, -1});
    parent->SetLocalAngle(90);
    Object* child = Object::Make(*parent);
    child->SetLocalPosition(Vector2{3, 4});
    child->SetLocalAngle(-30);
    EXPECT_FLOAT_EQ(child->LocalAngle(), 330);
    EXPECT_FLOAT_EQ(child->Angle(), 60);
    // The local (3, 4) is scaled by (2, -1) to (6, -4), turned by 90 degrees to (4, 6) and moved
    // by (10, 0), which gives (14, 6).
    EXPECT_NEAR(child->Position().x, 14, 1e-5);
    EXPECT_NEAR(child->Position().y, 6, 1e-5);
    EXPECT_NEAR(child->ToLocal(child->ToWorld(Vector2{1, 2})).y, 2, 1e-5);
    EXPECT_NEAR(parent->Right().y, 1, 1e-6);
    EXPECT_NEAR(parent->Up().x, -1, 1e-6);  // mirroring doesn't flip it

    child->SetPosition(Vector3{1, 2, 3});
    EXPECT_NEAR(child->Position().x, 1, 1e-5);
    EXPECT_NEAR(child->Position().z, 3, 1e-5);
    // The counter must also rise when just a parent moves, because the place in the world changes
    // with it.
    uint32_t moves = child->Moves();
    parent->SetLocalPosition(Vector2{0, 0});
    EXPECT_GT(child->Moves(), moves);

    Object* turned = scene.Add();
    turned->SetLocalPosition(Vector3{1, 0, 0});
    turned->TurnAround({0, 0, 0}, {0, 0, 1}, 90);
    EXPECT_NEAR(turned->Position().y, 1, 1e-6);
    EXPECT_NEAR(turned->LocalAngle(), 90, 1e-4);
    // The object sits at (0, 1, 0), on the axis itself, so this turn changes its direction and not
    // its place.
    turned->TurnAround({0, 1, 0}, {0, 1, 0}, 40);
    EXPECT_NEAR(turned->LocalEuler().y, 40, 1e-3);
    EXPECT_NEAR(turned->LocalAngle(), 90, 1e-3);
}

TEST_F(ObjectTest, ListenersMayChangeTheListWhileItIsRaised) {
    std::string said;
    auto event = std::make_unique<Event<int>>();
    Object* a = scene.Add();
    Object* b = scene.Add();
    // The first Raise says just "a": b is removed before its turn, and what is added during a
    // Raise waits for the next one. That next one adds "new".
    event->Add(a, [&](int) {
        said += "a";
        event->Remove(a);
        event->Remove(b);
        event->Add(b, [&](int) { said += "new"; }, "later");
    });
    event->Add(b, [&](int) { said += "b"; });
    event->Raise(1);
    EXPECT_EQ(said, "a");
    event->Raise(1);
    EXPECT_EQ(said, "anew");
    // The listener belongs to b and falls silent with it, without a Remove.
    b->Destroy();
    event->Raise(1);
    EXPECT_EQ(said, "anew");
    // Deletes the event from within its own Raise, which then must not touch the event or go on to
    // the second listener.
    event->Add(a, [&](int) { event = nullptr; });
    event->Add(a, [&](int) { FAIL() << "the event is gone"; }, "second");
    event->Raise(1);
}

struct ChildWatcher : Component {
    int changes = 0;
    void OnChildrenChanged() override { ++changes; }
};

TEST_F(ObjectTest, ParentsHearOfChangesAmongTheirChildren) {
    auto* watcher = scene.Add()->Add<ChildWatcher>();
    // Hands out the count since the last call and sets it back to 0.
    auto changes = [&] { return std::exchange(watcher->changes, 0); };
    Object* first = Object::Make(watcher->GetObject());
    Object* second = Object::Make(watcher->GetObject());
    EXPECT_EQ(changes(), 2);
    first->SetChildIndex(1);
    EXPECT_EQ(changes(), 1);
    first->SetActive(false);
    first->SetActive(false);
    EXPECT_EQ(changes(), 1);
    second->SetParent(scene.Root());
    EXPECT_EQ(changes(), 1);
    first->Clone(watcher->GetObject());
    // How many notices a copy causes is left open; it must be one at least.
    EXPECT_GE(changes(), 1);
    first->Destroy();
    EXPECT_GE(changes(), 1);
}

}
