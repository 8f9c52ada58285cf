// Levels come from strangers: whatever their scripts do, the game goes on at full speed.
#include <chrono>

#include "engine/physics/Body.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"
#include "tests/shared/game/ScriptFixture.h"

namespace Brastel {

using namespace Scripts;

// Plays levels whose scripts loop, call themselves, hoard memory or hand over impossible numbers,
// and checks that the game keeps stepping. Tests fill the level through the builders of
// ScriptFixture, then either call Survive, which loads the level and watches an honest script and
// the time of a step, or call Start and Run with their own limits. Those limits sit in
// scripts->load of the loaded game, so they can only be set after loading. A script that goes
// beyond them ends up disabled, which IsDisabled reads from the running instance.
class HostileScriptTest : public ScriptFixture {
protected:
    // Runs the level until its scripts have been stopped; then steps must be short again.
    void Survive(int steps = 30) {
        // An honest script beside it.
        int32_t alive = AddVariable(Int(0));
        // It adds 1 in each step, so its count must equal the number of steps: it may be neither
        // stopped nor left out because of its neighbours.
        AddCount(AddScript(Trigger::EVERY_FRAME).actions, alive);
        game = &Runs::Load(runtime, level);
        // Set between loading and starting, so that scripts which run at the level's start fall
        // under it too.
        game->scripts->load.mostSeconds = 0.05;
        Runs::Start(*game);
        Run(steps);
        EXPECT_EQ(IntOf(alive), steps);
        // The quickest of some, as other programs may run beside the tests.
        double seconds = 1;
        // The least of ten steps is kept; the 1 above is only a value that a normal step falls
        // below.
        for (int n = 0; n < 10; ++n) {
            auto start = std::chrono::steady_clock::now();
            Run(1);
            seconds = std::min(
                seconds, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        // Below the 0.05 seconds allowed above, so a script that still used up its whole time in
        // each step would be noticed.
        EXPECT_LT(seconds, 0.03);
    }
    bool IsDisabled(const RavuScript& script) { return game->scripts->all.At(script.id)->disabled; }

    // In the level before the body of a test begins. It starts in each step unless the test
    // changes the type of its activation before loading.
    RavuScript& script = AddScript(Trigger::EVERY_FRAME);
    int32_t count = AddVariable(Int(0));
};

TEST_F(HostileScriptTest, EndlessLoop) {
    // The body is empty, so the rounds of the loop must count by themselves; no action inside
    // would do it.
    Add<RepeatWhileRavuScriptAction>(script.actions);
    Survive();
    EXPECT_TRUE(IsDisabled(script));
}

TEST_F(HostileScriptTest, NestedLoopsWithHugeCounts) {
    // About 2 * 10^12 rounds in all. The inner loop ends properly after 1000, so what was used has
    // to add up across the rounds of the outer one.
    auto& outer = Add<RepeatRavuScriptAction>(script.actions, {{"count", Int(INT32_MAX)}});
    auto& inner = Add<RepeatRavuScriptAction>(outer.actions, {{"count", Int(1000)}});
    AddCount(inner.actions, count);
    Survive();
    EXPECT_TRUE(IsDisabled(script));
}

TEST_F(HostileScriptTest, EndlessLoopInAFunctionDisablesItsCaller) {
    RavuScript& function = AddFunction();
    Add<RepeatWhileRavuScriptAction>(function.actions);
    RavuScript& between = AddFunction();
    AddCall(between.actions, function.id);
    // The loop sits two calls down. The script that a trigger started has to answer for it, so
    // that is the one to be disabled.
    AddCall(script.actions, between.id);
    Survive();
    EXPECT_TRUE(IsDisabled(script));
}

TEST_F(HostileScriptTest, FunctionsThatCallThemselves) {
    RavuScript& deep = AddFunction();
    // Endless in depth: it never returns, so calls must be ended before the stack is used up.
    AddCall(deep.actions, deep.id);
    AddCall(script.actions, deep.id);

    // Two calls each: no stack is too small, but no time is enough.
    RavuScript& wide = AddFunction();
    wide.variables.push_back(std::make_shared<RavuVariable>());
    // The number of calls doubles with each level: 30 levels down it is already over a billion,
    // though the depth is harmless.
    AddCall(wide.actions, wide.id, false);
    AddCall(wide.actions, wide.id, false);
    AddCall(AddScript(Trigger::LEVEL_START).actions, wide.id);
    Survive();
}

// Alone, or in turns; with a pause in each, or only in the last.
TEST_F(HostileScriptTest, FunctionsThatCallEachOtherAfterAPause) {
    // Each ring is to be started once. With a start in each step, new rings would pile up on the
    // old ones.
    script.activations.front()->type = Trigger::LEVEL_START;
    int least = 0;
    for (int inTurns : {1, 2, 3}) {
        for (bool isEachWaiting : {true, false}) {
            // The id that the next function will get. It must be known ahead, because each
            // function calls one that does not exist yet and the last calls the first.
            const int32_t first = int32_t(level->ravuScripts.Count()) + 1;
            for (int n = 1; n <= inTurns; ++n) {
                RavuScript& function = AddFunction();
                // At least one pause per ring is what makes it legal: the ring goes on forever but
                // does little in a step.
                if (isEachWaiting || n == inTurns) {
                    Add<WaitFramesRavuScriptAction>(function.actions);
                    AddCount(function.actions, count);
                }
                auto& block = Add<ConditionBlockRavuScriptAction>(function.actions);
                AddCall(block.actions, n == inTurns ? first : function.id + 1);
            }
            AddCall(script.actions, first, false);
            // Either way a ring counts about once a step: with a pause in each function one of
            // them counts, otherwise only the last does.
            least += 5000;
        }
    }
    // Six rings over 5000 steps make 30,000. Survive runs ten more steps for its timing, which
    // leaves some room for the beginning.
    Survive(5000);
    EXPECT_GE(IntOf(count), least);
    // Going on without end is no reason to be stopped, as long as each step stays small.
    EXPECT_FALSE(IsDisabled(script));
}

// Each hears of what the other does and answers twice.
TEST_F(HostileScriptTest, ScriptsThatAnswerEachOther) {
    const int32_t button = Put("Button", {50, 10});
    // The third script only sets it off. After that each change of the button can start an answer
    // with four more actions, so the work grows without any loop or function.
    for (RavuScript* answer :
         {&AddScript(Trigger::OBJECT_ACTIVATE, {AnObject(button)}),
          &AddScript(Trigger::OBJECT_DEACTIVATE, {AnObject(button)}), &AddScript(Trigger::LEVEL_START)}) {
        for (int n = 0; n < 2; ++n) {
            Add<ActivateRavuScriptAction>(answer->actions, {{"targetObjects", AnObject(button)}});
            Add<DeactivateRavuScriptAction>(answer->actions, {{"targetObjects", AnObject(button)}});
        }
    }
    Survive();
}

TEST_F(HostileScriptTest, TextsAndSetsThatDouble) {
    int32_t text = AddVariable(Text("ha")), objects = AddVariable(Objects({1, 2}));
    RavuValuePtr allText = Id(STRING_VARIABLE, text), all = Id(OBJECT_SET_VARIABLE, objects);
    // Two scripts double the same set by different operations, so both ways of growing are
    // covered.
    for (RavuValuePtr doubled :
         {Of(OBJECT_SET_UNION, {all, all, Bool(true)}), Of(OBJECT_SET_CONCAT_DEPRECATED, {all, all})}) {
        auto& loop =
            Add<RepeatRavuScriptAction>(AddScript(Trigger::EVERY_FRAME).actions, {{"count", Int(1000)}});
        AddSet(loop.actions, objects, doubled);
    }
    auto& loop = Add<RepeatRavuScriptAction>(script.actions, {{"count", Int(1000)}});
    // From 2 letters, 20 doublings already give 2,097,152, more than the bound below, and the loop
    // asks for 1000 in a step.
    AddSet(loop.actions, text, Of(STRING_CONCAT, {allText, allText}));
    Survive();
    EXPECT_LT(Variable(text).stringValue->size(), 2'000'000);
    EXPECT_LT(Variable(objects).objectRefs.size(), 1'000'000);
}

TEST_F(HostileScriptTest, TextsThatWaitingCallsKeep) {
    RavuScript& function = AddFunction();
    auto parameter = std::make_shared<RavuScriptParameter>();
    parameter->type = RavuValueCategory::STRING;
    parameter->defaultValue = Text(std::string(100'000, 'a'));
    function.parameters.push_back(parameter);
    // The wait never ends within the test, so the call from each step keeps its own parameter.
    AddWait(function.actions, 1e9f);
    AddCall(script.actions, function.id, false);
    Start().scripts->load.mostActions = 10'000;
    // 50 waiting calls hold about 5 million letters, which is still allowed; 150 hold about 15
    // million, which is not. The number of calls stays far below 10,000, so it is the text that
    // decides.
    Run(50);
    EXPECT_FALSE(IsDisabled(script));
    Run(100);
    EXPECT_TRUE(IsDisabled(script));
}

// What counts is what scripts hold at once, not what they have held one after the other.
TEST_F(HostileScriptTest, ATextThatIsPassedOnAndOnTakesNoMore) {
    const int32_t text = AddVariable(Text(std::string(100'000, 'a')));
    RavuScript& function = AddFunction();
    auto parameter = std::make_shared<RavuScriptParameter>();
    parameter->type = RavuValueCategory::STRING;
    // The default is the variable itself, and the function writes the parameter back to it, so one
    // text goes round and round.
    parameter->defaultValue = Id(STRING_VARIABLE, text);
    function.parameters.push_back(parameter);
    AddSet(function.actions, text, Id(STRING_PARAMETER, parameter->id));
    AddCount(function.actions, count);
    AddCall(Add<RepeatRavuScriptAction>(script.actions, {{"count", Int(10)}}).actions, function.id);
    Start().scripts->load.mostActions = 300;
    Run(10);
    // Ten calls in each of ten steps. Together they pass on 10 million letters, but only a few
    // copies exist at once, so even the low limit must not stop them.
    EXPECT_EQ(IntOf(count), 100);
}

// Whether they end by themselves, by an error or by another script.
TEST_F(HostileScriptTest, CallsThatHaveEndedHoldNothing) {
    RavuScript& function = AddFunction();
    auto variable = std::make_shared<RavuVariable>();
    variable->type = RavuValueCategory::STRING;
    variable->initialValue = Text(std::string(100'000, 'a'));
    function.variables.push_back(variable);
    Add<WaitFramesRavuScriptAction>(function.actions);
    AddCall(script.actions, function.id, false);
    RavuScript& failing = AddScript(Trigger::EVERY_FRAME);
    AddCall(failing.actions, function.id, false);
    // No value is given, so this action fails after the call before it has begun.
    Add<SetVariableRavuScriptAction>(failing.actions).variableId = count;
    RavuScript& stopped = AddScript(Trigger::EVERY_FRAME);
    AddCall(stopped.actions, function.id);
    // Keeps the script open so that the one below finds it running and can stop it.
    AddWait(stopped.actions, 100);
    RavuValuePtr id = GetDefaultValue(RavuValueCategory::SCRIPT);
    id->intValue = stopped.id;
    Add<StopScriptRavuScriptAction>(AddScript(Trigger::EVERY_FRAME).actions, {{"script", id}});
    Start();
    Run(10);
    // By the tenth step as many calls end as begin, so the sum must have settled. If one of the
    // three ways of ending forgot to give back its text, it would grow by 100,000 or more in a
    // step.
    const int64_t held = game->scripts->load.heldBytes;
    EXPECT_GT(held, 100'000);
    Run(100);
    EXPECT_EQ(game->scripts->load.heldBytes, held);
}

// Each is small; a level can have thousands of them in every call.
TEST_F(HostileScriptTest, VariablesOfWaitingCalls) {
    RavuScript& function = AddFunction();
    // 1000 variables in each of 50 waiting calls make 50,000, beyond the limit of 10,000. The 50
    // calls alone would not come near it, so variables have to count too.
    function.variables.assign(1000, std::make_shared<RavuVariable>());
    AddWait(function.actions, 1e9f);
    AddCall(script.actions, function.id, false);
    Start().scripts->load.mostActions = 10'000;
    Run(50);
    EXPECT_TRUE(IsDisabled(script));
}

TEST_F(HostileScriptTest, ActionsThatPileUp) {
    // Nothing here is waited for, so the loop could leave a new open wait behind in each of its
    // rounds.
    auto& loop = Add<RepeatRavuScriptAction>(script.actions, {{"count", Int(INT32_MAX)}}, false);
    AddWait(loop.actions, 1e9f, false);
    // NaN compares as false with any time, so a check of whether the wait is over can't be relied
    // on to come out true.
    AddWait(AddScript(Trigger::EVERY_FRAME).actions, NAN);
    for (int n = 0; n < 100; ++n) {
        Add<DialogShowRavuScriptAction>(script.actions, {{"duration", Float(1e9f)}}, false);
    }
    game = nullptr;
    Survive(100);
}

TEST_F(HostileScriptTest, ActionsOfTheLastRunDoNotCountInTheNext) {
    RavuScript& start = AddScript(Trigger::LEVEL_START);
    // One run leaves 60 waits open and the limit is 100. If those of the run before still counted,
    // the second run would reach 120 and be stopped.
    auto& loop = Add<RepeatRavuScriptAction>(start.actions, {{"count", Int(60)}});
    AddWait(loop.actions, 100, false);
    AddWait(start.actions, 100);
    Start().scripts->load.mostActions = 100;
    for (int run = 1; run <= 3; ++run) {
        Run(2);
        EXPECT_FALSE(IsDisabled(start)) << run;
        // Restarts the same game without loading, so the limit set above stays in force.
        Runs::Start(*game);
    }
}

TEST_F(HostileScriptTest, NumbersThatAreNone) {
    int32_t box = Put("Square", {0, 20}, PhysicsType::DYNAMIC),
            fixed = Put("Square", {9, 20}, PhysicsType::STATIC);
    RavuValuePtr all = Of(OBJECT_SET_UNION, {Objects({box, fixed}), Of(OBJECT_SET_PLAYERS), Bool(false)});
    // Besides NaN and infinity: a number near the end of the float range that overflows when
    // doubled, zero as a divisor, and one so small that its square becomes 0.
    for (float number : {NAN, INFINITY, -3e38f, 0.0f, 1e-30f}) {
        RavuValuePtr wrong = Vector(number, number);
        RavuScriptActionList& actions = script.actions;
        Add<ScaleRavuScriptAction>(actions, {{"targetObjects", all}, {"scale", wrong}, {"duration", Int(0)}});
        Add<RotateRavuScriptAction>(
            actions, {{"targetObjects", all}, {"rotation", Float(number)}, {"duration", Int(0)}});
        Add<RotateAroundRavuScriptAction>(
            actions, {{"targetObjects", all}, {"pivot", wrong}, {"duration", Int(0)}});
        Add<SetVelocityRavuScriptAction>(actions, {{"velocity", wrong}});
        Add<SetGravityRavuScriptAction>(actions, {{"gravity", wrong}});
        Add<TimeScaleRavuScriptAction>(actions, {{"timeScale", Float(number)}, {"duration", Int(0)}});
        // Lets a step pass with these values in force before the next number replaces them, so the
        // physics meets them as well.
        Add<WaitFramesRavuScriptAction>(actions);
        Add<MoveRavuScriptAction>(
            actions, {{"targetObjects", all}, {"position", wrong}, {"duration", Float(number)}});
    }
    // Once is enough, as the list of actions already goes through the five numbers.
    script.activations.front()->type = Trigger::LEVEL_START;
    Survive();
    for (const auto& [id, object] : game->ravuObjects) {
        // Objects without a transform have no position to check.
        EXPECT_TRUE(!object->transform || object->transform->Position().XY().IsFinite()) << id;
    }
    EXPECT_TRUE(std::isfinite(game->timeScale));
}

// A shape that has shrunk to nothing touches nothing until it grows again; a mirrored one stands as before.
TEST_F(HostileScriptTest, CollidersFollowTheirScale) {
    int32_t box = Put("Square", {0, 30}, PhysicsType::STATIC), size = AddVariable(Vector(1, 1));
    // The point is the centre of the box, so a box with any area covers it, whatever its size or
    // mirroring.
    RavuValuePtr isThere = Of(BOOL_OBJECTS_COLLIDING_WITH_POINT, {AnObject(box), Vector(0, 30)});
    int32_t seen = AddVariable(Bool(false));
    Add<ScaleRavuScriptAction>(
        script.actions,
        {{"targetObjects", AnObject(box)}, {"scale", Id(VECTOR_VARIABLE, size)}, {"duration", Int(0)}});
    AddSet(script.actions, seen, isThere);
    Start();
    for (auto [scale, touches] : std::initializer_list<std::pair<Vector2, bool>>{
             {{1, 1}, true}, {{0, 0}, false}, {{-2, 1}, true}, {{1, 0}, false}, {{3, 3}, true}}) {
        // Written straight into the running game; the script reads the variable in its next step,
        // scales the box and then asks again.
        game->scripts->variables.At(size)->vectorValue = scale;
        Run(3);
        EXPECT_EQ(Variable(seen).boolValue, touches) << scale.x << "," << scale.y;
    }
}

TEST_F(HostileScriptTest, ObjectsInsideEachOther) {
    int32_t outer = Put("Group", {0, 0}), inner = Put("Group", {0, 0}, PhysicsType::NONE, outer);
    RavuValuePtr all = Of(OBJECT_SET_CHILDREN, {AnObject(outer), Bool(true)});
    // Walks the children at any depth, which would never end in a ring unless the walk notices it.
    AddSet(script.actions, count, Of(INT_OBJECT_SET_COUNT, {all}));
    Add<PlayParticleSystemRavuScriptAction>(
        AddScript(Trigger::EVERY_FRAME).actions, {{"targetObjects", AnObject(outer)}});
    Start();
    // Done after Start, so the ring reaches the running scripts without passing through loading.
    level->GetRavuObject(inner)->childrenIds = {outer, 999};  // no level that is read has such
    Run(5);
    // The variable begins at 0 and has to stay there: no object of the ring may be counted.
    EXPECT_EQ(IntOf(count), 0);
}

// As deep as the reader of levels lets values and blocks be nested, at the end of a chain of calls.
TEST_F(HostileScriptTest, DeepTrees) {
    RavuScript& function = AddFunction();
    RavuScriptActionList* actions = &function.actions;
    RavuValuePtr deep = Int(1);
    for (int n = 0; n < 990; ++n) {
        // The pointer moves into the new block each time, so the action added after the loop lies
        // inside 990 blocks.
        actions = &Add<ConditionBlockRavuScriptAction>(*actions).actions;
        deep = Of(FLOAT_ADD, {deep, Float(1)});
    }
    int32_t depth = AddVariable(Float(0));
    AddSet(*actions, depth, deep);
    RavuScript& chain = AddFunction();
    // Calls itself without end from the level's start, so the deep tree also has to work beside a
    // chain that is cut off.
    AddCall(chain.actions, chain.id);
    AddCall(script.actions, function.id);
    AddCall(AddScript(Trigger::LEVEL_START).actions, chain.id);
    Start();
    Run(1);
    // 1 and 990 additions of 1. The exact sum shows that the whole tree was worked out and not cut
    // short.
    EXPECT_EQ(Variable(depth).floatValue, 991);
}

TEST_F(HostileScriptTest, OthersMayNameWhatTheyLike) {
    Start();
    game->ActivateScript(4711, 1);
    // The script exists but the object does not, and it still starts. No step is run, so this call
    // alone accounts for the 1.
    game->ActivateScript(script.id, 4711);
    EXPECT_EQ(Starts(script), 1);
}

}
