// In which step scripts do what: blocks, waits, functions, variables, and how they end.
#include "src/shared/game/scripts/DrawnValues.h"
#include "tests/shared/game/ScriptFixture.h"

namespace Brastel {

using namespace Scripts;
using testing::ElementsAre;

// Puts scripts together action by action, starts the level and checks after how many steps their
// effects show in variables. Scripts that begin with the level run up to their first wait within
// Start, so some results can be read before any step. Scripts and variables have to be complete
// before that. Run moves on by a number of steps, while StepsUntil tells how many it takes until a
// variable has a value. Runs::Start begins the same level again.
class FlowTest : public ScriptFixture {
protected:
    // The id of a variable, not its value. It is added before those of the tests, which therefore
    // get count + 1, count + 2 and so on; some tests name variables by these ids before they are
    // added.
    int32_t count = AddVariable(Int(0));
};

TEST_F(FlowTest, OneSecondTakes61Steps) {
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    AddCount(script.actions, count);
    AddWait(script.actions, 1);
    AddCount(script.actions, count);
    Add<WaitFramesRavuScriptAction>(script.actions, {{"frames", Int(3)}});
    AddCount(script.actions, count);
    AddWait(script.actions, 0);
    // Doesn't hold up the list, so the count after it comes in the same step. The script itself
    // stays running until this wait is over.
    AddWait(script.actions, 5, false);
    AddCount(script.actions, count);
    Start();
    EXPECT_EQ(IntOf(count), 1);
    // Sixty steps add up to slightly less than the second, so it takes one more. Waits of half a
    // second take 30, so steps can't simply be worked out as seconds times 60.
    EXPECT_EQ(StepsUntil(count, 2), 61);
    // The three frames end, the wait of 0 takes no step and the 5 seconds don't hold, so the count
    // goes from 2 to 4 at once.
    EXPECT_EQ(StepsUntil(count, 4), 3);
    EXPECT_EQ(game->scripts->running.size(), 1);
    Run(301);
    EXPECT_EQ(game->scripts->running.size(), 0);
}

TEST_F(FlowTest, OnlyTheLatestActionHoldsItsList) {
    int32_t box = Put("Square", {0, 10});
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    AddWait(script.actions, 1, false);
    Add<MoveRavuScriptAction>(
        script.actions,
        {{"targetObjects", AnObject(box)}, {"position", Vector(4, 10)}, {"duration", Float(0.5f)}});
    AddCount(script.actions, count);
    Start();
    // Half of the move's 30 steps, so half of the way from 0 to 4.
    Run(15);
    EXPECT_NEAR(game->GetRavuObject(box)->transform->Position().x, 2, 0.001f);
    EXPECT_EQ(StepsUntil(count, 1), 15);  // though the first wait still runs
    EXPECT_EQ(game->GetRavuObject(box)->transform->Position().x, 4);
    EXPECT_EQ(game->scripts->running.size(), 1);
}

TEST_F(FlowTest, BlocksRunTheirPasses) {
    struct Case {
        int32_t passes;
        bool waits;
        int steps, starts;  // until the end; of the body
        int32_t body = 0, last = 0, end = 0;
    };
    // With waiting, three passes of 30 steps follow each other. Without it all three begin at
    // once, but the block still lasts until their waits are over, 30 steps. Zero and negative
    // counts pass at once, and the lowest number must not overflow into a large count.
    std::vector<Case> cases{
        {3, true, 90, 3}, {3, false, 30, 3}, {0, true, 0, 0}, {-1, true, 0, 0}, {INT32_MIN, true, 0, 0}};
    for (Case& c : cases) {
        c.body = AddVariable(Int(0));
        // Begins at -1, so that the number of the last pass is starts - 1 for blocks without a
        // pass too: 2 after three, -1 after none.
        c.last = AddVariable(Int(-1));
        c.end = AddVariable(Int(0));
        RavuScript& script = AddScript(Trigger::LEVEL_START);
        auto& repeat = Add<RepeatRavuScriptAction>(script.actions, {{"count", Int(c.passes)}});
        AddCount(repeat.actions, c.body);
        AddSet(repeat.actions, c.last, Of(INT_REPEAT_COUNT));
        AddWait(repeat.actions, 0.5f, c.waits);
        AddCount(script.actions, c.end);
    }
    Start();
    // Step 0 is the state right after Start. Looking at each step shows that the end comes neither
    // early nor late.
    for (int step = 0; step <= 90; ++step, Run(1)) {
        for (const Case& c : cases)
            EXPECT_EQ(IntOf(c.end), step >= c.steps) << c.passes << " in step " << step;
    }
    for (const Case& c : cases) {
        EXPECT_EQ(IntOf(c.body), c.starts);
        EXPECT_EQ(IntOf(c.last), c.starts - 1);
    }
}

TEST_F(FlowTest, WhileAsksAfterEachPassAndConditionsAskOnce) {
    int32_t branch = AddVariable(Int(0));
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    // The count goes to 3, which is less than 4, then to 6, which is not. Asked within a pass, the
    // loop would already end at 4.
    auto& loop = Add<RepeatWhileRavuScriptAction>(
        script.actions, {{"condition", Of(BOOL_LESS, {Id(INT_VARIABLE, count), Int(4)})}});
    AddCount(loop.actions, count);
    AddCount(loop.actions, count);
    AddCount(loop.actions, count);

    auto& condition = Add<ConditionBlockRavuScriptAction>(
        script.actions, {{"condition", Of(BOOL_EQUAL_NUMBER, {Id(INT_VARIABLE, count), Int(6)})}});
    // Makes the condition false while its block is still running. Asked again after the wait, it
    // would turn to the other branch and leave 2.
    AddCount(condition.actions, count);
    AddWait(condition.actions, 0.1f);
    AddSet(condition.actions, branch, Int(1));
    AddSet(condition.elseActions, branch, Int(2));
    Start();
    EXPECT_EQ(IntOf(count), 7);
    Run(20);
    EXPECT_EQ(IntOf(branch), 1);
}

TEST_F(FlowTest, ForEachHandsItsObjectsToWhatItRuns) {
    int32_t objects[] = {Put("Square", {0, 10}), Put("Square", {5, 10}), Put("Square", {9, 10})};
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    auto& each = Add<RepeatForEachObjectRavuScriptAction>(
        script.actions, {{"targetObjects", Objects({objects[0], objects[1], objects[2]})}});
    // The object of the outer block, from two levels down.
    auto& inner = Add<ConditionBlockRavuScriptAction>(each.actions);
    // Level 0 would be the condition block around the move, level 1 is the loop. The positions
    // become 0 + 0, 5 + 1 and 9 + 2, since the count of passes begins at 0.
    Add<MoveRavuScriptAction>(
        inner.actions,
        {{"targetObjects", Of(OBJECT_REPEAT_OBJECT, {Int(1)})},
         {"position", Of(VECTOR_ADD, {Of(VECTOR_OBJECT_POS, {Of(OBJECT_TARGET_OBJECT)}),
                                      Of(VECTOR_VALUES, {Of(INT_REPEAT_COUNT, {Int(1)}), Int(0)})})},
         {"duration", Int(0)}});
    Start();
    std::vector<float> places;
    for (int32_t id : objects) places.push_back(game->GetRavuObject(id)->transform->Position().x);
    EXPECT_THAT(places, ElementsAre(0, 6, 11));
}

TEST_F(FlowTest, FunctionsGetArgumentsAndKeepTheirVariables) {
    RavuScript& function = AddFunction();
    auto parameter = [&](int32_t id, int32_t initial) {
        auto added = std::make_shared<RavuScriptParameter>();
        added->id = id;
        added->type = RavuValueCategory::INT;
        added->defaultValue = Int(initial);
        function.parameters.push_back(added);
    };
    parameter(1, 10);
    parameter(2, 20);
    auto local = std::make_shared<RavuVariable>();
    local->id = count;  // hides the level's
    local->type = RavuValueCategory::INT;
    // Needs the arguments, so it is worked out at the call and not at the start of the level: 1 as
    // passed plus 20 by default makes 21.
    local->initialValue = Of(INT_ADD, {Id(INT_PARAMETER, 1), Id(INT_PARAMETER, 2)});
    function.variables.push_back(local);
    int32_t sum = AddVariable(Int(0));
    AddWait(function.actions, 0.1f);
    AddCount(function.actions, count);
    AddSet(function.actions, sum, Id(INT_VARIABLE, count));

    RavuScript& script = AddScript(Trigger::LEVEL_START);
    AddCall(script.actions, 999);  // missing: goes on
    AddCall(script.actions, function.id);
    // Only the first parameter gets an argument, the second keeps its default.
    static_cast<RunFunctionRavuScriptAction&>(*script.actions.back()).parameterValues.Set(1, Int(1));
    AddCount(script.actions, count);
    Start();
    // The wait of 0.1 seconds takes 6 steps, then 21 becomes 22. The caller goes on in the same
    // step and counts in the level's variable, which the function has left at 0.
    EXPECT_EQ(StepsUntil(sum, 22), 6);
    EXPECT_EQ(IntOf(count), 1);
    // Being called isn't a start: the function runs within its caller.
    EXPECT_EQ(Starts(function), 0);
}

TEST_F(FlowTest, VariablesChangeOverTime) {
    int32_t text = AddVariable(Text("a")), color = AddVariable(RavuValue::Color({0, 0, 0, 0}));
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    auto change = [&](int32_t variable, RavuValuePtr value, float duration, bool wait) {
        auto& action =
            Add<SetVariableOverTimeRavuScriptAction>(script.actions, {{"duration", Float(duration)}}, wait);
        action.variableId = variable;
        action.value = std::move(value);
    };
    change(count, Int(3), 1, false);
    change(text, Text("b"), 1, false);
    change(color, RavuValue::Color({1, 1, 1, 1}), 1, true);
    // There is no such variable, so this takes no time despite its duration. Otherwise the actions
    // below would come a second later than expected.
    change(12345, nullptr, 1, true);
    // Reads the count in the step in which the first change ends, so that one has to have written
    // its 3 before this adds 1.
    change(count, Of(INT_ADD, {Id(INT_VARIABLE, count), Int(1)}), 0, true);
    Add<ResetVariableRavuScriptAction>(script.actions).variableId = text;
    Start();
    // Text has nothing in between and changes at once.
    EXPECT_EQ(Variable(text).stringValue, "b");
    // Whole numbers are rounded down on the way: a third of the way to 3 gives 1, two thirds give
    // 2.
    EXPECT_EQ(StepsUntil(count, 1), 20);
    EXPECT_EQ(StepsUntil(count, 2), 20);
    Run(20);
    // After 60 steps the time is still a little short of the second. The colour is as good as
    // there, but just under 3 still counts as 2.
    EXPECT_EQ(IntOf(count), 2);
    EXPECT_NEAR(Variable(color).colorValue.g, 1, 1e-5f);
    Run(1);
    EXPECT_EQ(IntOf(count), 4);
    EXPECT_EQ(Variable(text).stringValue, "a");
}

// A variable that names itself counts attempts: it is reset twice at each start, whatever is drawn for it.
TEST_F(FlowTest, FirstValuesNameAnyVariable) {
    const int32_t attempts = AddVariable(Of(INT_ADD, {Id(INT_VARIABLE, count + 1), Int(1)}));
    // Stands before the variable it names and still has to get the number drawn for this start.
    const int32_t early = AddVariable(Id(FLOAT_VARIABLE, count + 3));
    const int32_t drawn = AddVariable(Of(FLOAT_RANDOM, {Float(1), Float(5)}));
    AddVariable(Id(INT_VARIABLE, count + 5));
    // Names the last variable, which names this one, so the two form a circle. Drawn from 1 to 1,
    // the random part is known and the count stays predictable.
    const int32_t coins =
        AddVariable(Of(INT_ADD, {Id(INT_VARIABLE, count + 6), Of(INT_RANDOM, {Int(1), Int(1)})}));
    const int32_t before = AddVariable(Id(INT_VARIABLE, coins));
    Start();
    for (int attempt = 1; attempt <= 3; ++attempt) {
        EXPECT_EQ(IntOf(attempts), 2 * attempt);
        EXPECT_EQ(IntOf(coins), 2 * attempt);
        EXPECT_EQ(IntOf(before), 2 * attempt);
        EXPECT_EQ(Variable(early).floatValue, Variable(drawn).floatValue);
        // Starting again keeps what these variables have counted, so they hold 2, 4 and 6.
        Runs::Start(*game);
    }
}

// The last one leads back to the first one only through a circle within the other.
TEST_F(FlowTest, VariablesInCirclesKeepWhatTheyCount) {
    const auto sum = [&](int32_t first, int32_t second) {
        return Of(INT_ADD, {Id(INT_VARIABLE, count + first), Id(INT_VARIABLE, count + second)});
    };
    AddVariable(sum(2, 4));
    AddVariable(sum(3, 1));
    // A random part alone would make this a drawn value, but it is in a circle with the second
    // variable.
    AddVariable(Of(INT_ADD, {Id(INT_VARIABLE, count + 2), Of(INT_RANDOM, {Int(1), Int(5)})}));
    AddVariable(Id(INT_VARIABLE, count + 3));
    Start();
    // The first and second name each other, the second and third as well, and the fourth gets back
    // to itself by way of the third, second and first. So none of them is left as drawn.
    EXPECT_TRUE(DrawnValues(game->scripts->variables).all.empty());
}

// Recorded runs stand on it.
TEST_F(FlowTest, VariablesAreDrawnInTheirOrder) {
    const int32_t group = Put("Group", {0, 10});
    Put("Square", {0, 0}, PhysicsType::NONE, group);
    // Needs the set of the next variable, which is itself drawn. Both sets hold a single object.
    AddVariable(Of(OBJECT_RANDOM_FROM_SET, {Id(OBJECT_SET_VARIABLE, count + 2)}));
    AddVariable(Of(OBJECT_SET_CHILDREN, {Of(OBJECT_RANDOM_FROM_SET, {Objects({group})}), Bool(false)}));
    const int32_t third = AddVariable(Of(FLOAT_RANDOM, {Float(0), Float(1)}));
    Start();
    SeededRandom random(game->randomSeed);
    // A choice from one object still takes a number from the generator. Without these two the
    // third variable would get a different one.
    for (int n = 0; n < 2; ++n) random.NextInt(1);
    EXPECT_EQ(Variable(third).floatValue, random.NextFloat());
}

// Wherever they stand in the list. Each hears of it once.
TEST_F(FlowTest, AllHearInTheNextStepWhatAScriptHasSetOff) {
    const int32_t unit = Put("Unit", {50, 10});
    const auto listen = [&] {
        return std::array{
            &AddScript(Trigger::OBJECT_DEATH, {AnObject(unit)}), &AddScript(Trigger::LEVEL_END)};
    };
    // Two listeners of each kind stand before the acting script and two after it. If events were
    // heard at once, the later ones would start a step ahead.
    const auto before = listen();
    RavuScript& acting = AddScript(Trigger::INPUT_DOWN);
    Add<KillRavuScriptAction>(acting.actions, {{"targetObjects", AnObject(unit)}});
    Add<GameFinishRavuScriptAction>(acting.actions);
    const auto after = listen();
    Start();
    Run(70);
    game->inputState.jump = true;
    Run(1);
    EXPECT_EQ(Starts(acting), 1);
    // Looked at first in the step of the deed itself, then in the next one, and once more to see
    // that nobody starts twice.
    for (const int32_t heard : {0, 1, 1}) {
        for (const auto& listeners : {before, after}) {
            for (const RavuScript* listener : listeners) EXPECT_EQ(Starts(*listener), heard);
        }
        Run(1);
    }
}

// Whatever the curve and the target: without time there would be no end of it.
TEST_F(FlowTest, TimeNeverStandsStill) {
    struct Case {
        float scale;
        EasingType easing;
        float end;
    };
    // The first two curves run past their end before they settle: at 1.25 of the way from 1 to 0.2
    // the scale would be 0. The other two aim at 0 and below and have to end at 0.01.
    for (const Case& c :
         {Case{0.2f, EasingType::ELASTIC_OUT, 0.2f}, Case{0.05f, EasingType::BACK_OUT, 0.05f},
          Case{0, EasingType::LINEAR, 0.01f}, Case{-3, EasingType::LINEAR, 0.01f}}) {
        // A level for each case, so that the slowed time of one doesn't carry over into the next.
        ScriptLevel slowed;
        auto& action = Add<TimeScaleRavuScriptAction>(
            slowed.AddScript(Trigger::LEVEL_START).actions, {{"timeScale", Float(c.scale)}});
        RavuValuePtr easing = GetDefaultValue(RavuValueCategory::EASING);
        easing->intValue = int32_t(c.easing);
        action.SetProperty("easing", easing);
        Game& game = slowed.Start();
        float least = 1;
        for (int n = 0; n < 70; ++n) {
            slowed.Run(1);
            least = std::min(least, game.timeScale);
        }
        EXPECT_NEAR(game.timeScale, c.end, 1e-5f);
        // On the way the scale may not fall below 0.1, or below its end where that is lower: 0.1
        // for the first case, 0.05 for the second.
        EXPECT_GE(least, std::min(c.end, 0.1f) - 1e-5f);
    }
}

TEST_F(FlowTest, StoppedScriptsHaveOneMoreStep) {
    RavuScript& victim = AddScript(Trigger::LEVEL_START);
    AddWait(victim.actions, 100);
    RavuScript& function = AddFunction();
    AddWait(function.actions, 100);
    RavuScript& caller = AddScript(Trigger::LEVEL_START);
    AddCall(caller.actions, function.id);
    AddCount(caller.actions, count);
    RavuScript& stopper = AddScript(Trigger::LEVEL_START);
    Add<WaitFramesRavuScriptAction>(stopper.actions);
    // Stops itself last, with a count still to come, to show that the rest of its list is carried
    // out up to the next wait.
    for (const RavuScript* script : {&victim, &function, &stopper}) {
        Add<StopScriptRavuScriptAction>(stopper.actions, {{"script", Id(SCRIPT_CONSTANT, script->id)}});
    }
    AddCount(stopper.actions, count);
    AddWait(stopper.actions, 100);
    Start();
    // The victim, the caller and the stopper. The function doesn't count apart from its caller.
    EXPECT_EQ(game->scripts->running.size(), 3);
    Run(1);
    EXPECT_EQ(IntOf(count), 1);  // it stopped itself and still went on to its next wait
    EXPECT_EQ(game->scripts->running.size(), 2);
    Run(1);
    // Stopping the function only ends the call: the caller goes on behind it and counts.
    EXPECT_EQ(IntOf(count), 2);
    EXPECT_EQ(game->scripts->running.size(), 0);
}

TEST_F(FlowTest, AnErrorEndsOneInstanceOnly) {
    // Rounding to 99 decimals fails when it is evaluated, not when the script is built.
    RavuValuePtr broken = Of(INT_ROUND, {Of(FLOAT_ROUND_DECIMALS, {Float(1), Int(99)})});
    RavuScript& failing = AddScript(Trigger::LEVEL_START);
    AddSet(failing.actions, count, broken);
    RavuScript& late = AddScript(Trigger::LEVEL_START);
    Add<WaitFramesRavuScriptAction>(late.actions);
    AddSet(late.actions, count, broken);
    RavuScript& refused = AddScript(Trigger::EVERY_FRAME);
    refused.condition = Of(BOOL_EQUAL_NUMBER, {broken, Int(0)});
    RavuScript& good = AddScript(Trigger::LEVEL_START);
    Add<WaitFramesRavuScriptAction>(good.actions, {{"frames", Int(2)}});
    AddCount(good.actions, count);
    Start();
    // An error in the very first step means that the script doesn't count as started. The late one
    // has got through its first step and does.
    EXPECT_EQ(Starts(failing), 0);
    EXPECT_EQ(Starts(late), 1);
    Run(2);
    EXPECT_EQ(Starts(refused), 0);
    // Neither assignment has changed the variable, and the good script has counted as if it were
    // alone.
    EXPECT_EQ(IntOf(count), 1);

    Runs::Start(*game);
    EXPECT_EQ(IntOf(count), 0);
    // Only the late and the good script are waiting again, so the errors left nothing behind that
    // disturbs a new start.
    EXPECT_EQ(game->scripts->running.size(), 2);
}

}
