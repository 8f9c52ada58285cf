// One level with every trigger, every action and every kind of value, the operands chosen by chance. Its run
// must come out the same everywhere: replays, ghosts and the server's check of a run stand on it.
#include "tests/shared/game/ScriptFixture.h"

namespace Brastel {

using namespace Scripts;
using Category = RavuValueCategory;

// Fills a level with drawn scripts, plays it with scripted input and boils its end state down to
// one hash. Everything drawn comes from one seeded generator, so the order of the calls is part of
// the level: one draw more or less changes whatever is drawn after it. AddValues, AddActions and
// AddTriggers build their scripts on variables and parameters which the test has to declare first.
// Play then feeds the running game step by step.
class EveryScriptTest : public ScriptFixture {
protected:
    // From 0 to sides - 1, since the results serve as indices.
    int32_t Dice(int32_t sides) { return chance.NextInt(sides); }

    // A tree of one of the categories.
    RavuValuePtr AnyValue(const std::vector<Category>& categories, int depth) {
        Category category = categories[size_t(Dice(int32_t(categories.size())))];
        // Beyond depth 2 the first type is taken without a draw. That ends the tree, as long as
        // the first type of a category needs no operands that lead on and on.
        std::vector<RavuValueType> types = GetSortedValueTypes(category);
        std::erase(types, INT_LAST_SOUND_INSTANCE);  // never the same
        return Filled(depth > 2 ? types[0] : types[size_t(Dice(int32_t(types.size())))], depth);
    }
    // Sets the plain fields whatever the type, so each value takes the same eight draws before
    // those that depend on its type.
    RavuValuePtr Filled(RavuValueType type, int depth = 0) {
        RavuValuePtr value = Create(type);
        value->boolValue = Dice(2) == 0;
        // Quarters from -3 to 6.75, which a float holds exactly.
        value->floatValue = float(Dice(40)) / 4 - 3;
        value->intValue = Dice(10);
        // Within braces the language evaluates from left to right. As arguments of a plain call
        // the two draws could come in either order, depending on the compiler.
        value->vectorValue = {float(Dice(20)), float(Dice(20))};
        value->colorValue = {float(Dice(5)) / 4, float(Dice(5)) / 4, float(Dice(5)) / 4, 1};
        if (type == STRING_CONSTANT) value->stringValue = "text " + std::to_string(Dice(5));
        if (type == OBJECT_SET_CONSTANT) value->intListValue = {Dice(12), Dice(12), Dice(12)};
        // A layer has to exist, so the drawn number gives way to the id of the level's first one.
        if (type == LAYER_CONSTANT) value->intValue = level->layers.front()->id;
        bool isSlot = IsVariable(type) || IsParameter(type);
        if (isSlot) {
            // For variables and parameters the number is an id. It has to name the slot of the
            // same category, or the value would have the wrong type for its place.
            value->intValue = SlotOf(GetCategory(type));
        } else if (value->subValues) {
            const RavuValueSpec& spec = value->GetSpec();
            for (size_t n = 0; n < value->subValues->size(); ++n) {
                (*value->subValues)[n] = AnyValue(spec.properties[n].categories, depth + 1);
            }
        }
        return value;
    }
    // The variable and the parameter of each category share an id.
    int32_t SlotOf(Category category) const { return 100 + int32_t(category); }

    void AddValues() {
        for (const auto& [name, type] : ENUM_ENTRIES<RavuValueType>) {
            // A parameter only has a value within a call, so those types go into the function. The
            // others each get a script of their own that repeats every 0.1 to 0.9 seconds.
            RavuScript& script = IsParameter(type)
                                     ? function
                                     : AddScript(Trigger::EVERY_INTERVAL, {Float(0.1f * float(1 + Dice(9)))});
            // The last sound instance gets its own variable, which the hash can then leave out
            // without losing the other whole numbers.
            AddSet(
                script.actions, type == INT_LAST_SOUND_INSTANCE ? soundId : SlotOf(GetCategory(type)),
                Filled(type));
        }
    }
    void AddActions() {
        for (const auto& [name, type] : ENUM_ENTRIES<RavuScriptActionType>) {
            RavuScript& script = AddScript(Trigger::EVERY_INTERVAL, {Float(0.1f * float(1 + Dice(9)))});
            std::shared_ptr<RavuScriptAction> action = Create(type);
            for (RavuScriptAction::Property* property : action->properties) {
                // Times and the time scale keep their defaults, so that chance doesn't decide how
                // much happens within the steps played.
                bool isTime = property->name == "duration" || property->name == "frames";
                if (!isTime && property->name != "timeScale")
                    property->value = AnyValue(property->categories, 1);
            }
            if (auto* variable = dynamic_cast<VariableRavuScriptAction*>(action.get())) {
                // The category is drawn first, so that the variable and the value set to it agree.
                auto category = Category(Dice(EnumCount<Category>()));
                variable->variableId = SlotOf(category);
                if (auto* set = dynamic_cast<SetVariableRavuScriptAction*>(variable))
                    set->value = AnyValue({category}, 1);
            }
            if (auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get()))
                AddCount(block->actions, passes);
            // Replaces the drawn condition, which might never turn false. Each pass adds one to
            // the counter and the loop ends at a multiple of 7, so after seven passes at most:
            // from 9 it takes five, to 14.
            if (type == RavuScriptActionType::REPEAT_WHILE) {
                action->SetProperty(
                    "condition",
                    Of(BOOL_NOT_EQUAL_NUMBER, {Of(INT_MODULO, {Id(INT_VARIABLE, passes), Int(7)}), Int(0)}));
            }
            if (auto* call = dynamic_cast<RunFunctionRavuScriptAction*>(action.get())) {
                call->scriptId = function.id;
                for (const auto& parameter : function.parameters) {
                    // Parameters left out here fall back to their default value, so both ways are
                    // taken.
                    if (Dice(2)) call->parameterValues.Set(parameter->id, AnyValue({parameter->type}, 1));
                }
            }
            // With at most 0.9 seconds the game would be over almost at once. At 60 steps a second
            // 9 seconds are about 540 steps, which leaves some of the 700 for what follows the
            // end.
            if (type == RavuScriptActionType::GAME_FINISH) script.activations[0]->values[0] = Float(9);
            script.actions.push_back(action);
        }
    }
    void AddTriggers() {
        for (const auto& [name, type] : ENUM_ENTRIES<Trigger>) {
            RavuScript& script = AddScript(type);
            for (RavuValuePtr& value : script.activations[0]->values) {
                // Widened to any object, since a trigger that waits for one certain object might
                // never start.
                bool isFilter = value->type == OBJECT_SET_CONSTANT || value->type == OBJECT_PLAYER;
                if (isFilter) value = Of(OBJECT_ANY_OBJECT);
            }
            AddCount(script.actions, triggered);
            triggers.push_back(&script);
        }
    }
    // What no level can bring about in some seconds.
    void Play(int step) {
        static constexpr GameInputTouchState STATES[] = {
            GameInputTouchState::DOWN, GameInputTouchState::HELD, GameInputTouchState::RELEASED};
        // Pressed for 9 steps, then released for 18. The direction turns every 30 steps, and a
        // touch goes through its three states in three steps.
        game->inputState.jump = step / 9 % 3 == 0;
        game->inputState.direction = step / 30 % 2 ? 1 : -1;
        game->inputState.touch.state = STATES[step % 3];
        game->inputState.touch.worldPosition = {float(step % 10), 3};
        // Goes through the incident types in turn, with the objects 3 to 7.
        game->AddIncident(
            {GameIncidentType(step % EnumCount<GameIncidentType>()), game->GetRavuObject(3 + step % 5), 5});
        Run(1);
    }

    SeededRandom chance{42};
    RavuScript& function = AddFunction();
    int32_t passes = 1, triggered = 2, soundId = 3;
    std::vector<RavuScript*> triggers;
};

TEST_F(EveryScriptTest, ComesOutTheSameEverywhere) {
    constexpr uint64_t EXPECTED = 15928625509413357966u;

    for (std::string_view name :
         {"Square", "Unit", "Button", "Door", "Text", "Image", "Particles", "Group"}) {
        Put(name, {float(nextId) * 2, 8}, nextId % 2 ? PhysicsType::DYNAMIC : PhysicsType::STATIC);
    }
    // The next id less one is the object put last, the group, so the circle becomes its child.
    Put("Circle", {1, 1}, PhysicsType::KINEMATIC, nextId - 1);
    auto declare = [&](int32_t id, Category category) {
        auto variable = std::make_shared<RavuVariable>();
        variable->id = id;
        variable->type = category;
        variable->initialValue = GetDefaultValue(category);
        level->variables.Set(id, variable);
    };
    for (int32_t id : {passes, triggered, soundId}) declare(id, Category::INT);
    for (const auto& [name, category] : ENUM_ENTRIES<Category>) {
        declare(SlotOf(category), category);
        auto parameter = std::make_shared<RavuScriptParameter>();
        parameter->id = SlotOf(category);
        parameter->type = category;
        parameter->defaultValue = GetDefaultValue(category);
        function.parameters.push_back(parameter);
    }
    // The function's parameters have to be complete by now, since calls draw their arguments from
    // that list. The order of these three is part of the expected hash.
    AddValues();
    AddActions();
    AddTriggers();

    Start();
    for (int step = 0; step < 700; ++step) Play(step);
    // Without this a trigger that never fires would go unnoticed, as the hash would come out the
    // same each time.
    for (const RavuScript* script : triggers)
        EXPECT_GT(Starts(*script), 0) << EnumName(script->activations[0]->type);
    EXPECT_EQ(game->logicState, GameLogicState::ENDED);

    Runs::Hash hash{Runs::HashOf(*game)};
    for (const auto& [id, variable] : game->scripts->variables) {
        if (id == soundId) continue;
        // The flag sits above the 32 bits of the number. The cast to unsigned keeps a negative
        // number from spreading its sign over the flag.
        hash.Add(uint64_t(variable->boolValue) << 32 | uint32_t(variable->intValue));
        hash.Add(variable->floatValue);
        hash.Add(variable->vectorValue);
        hash.Add(Vector2(variable->colorValue.r, variable->colorValue.a));
        hash.Add(uint64_t(variable->objectRefs.size()));
        for (char c : variable->stringValue.value_or("")) hash.Add(uint64_t(c));
    }
    EXPECT_EQ(hash.hash, EXPECTED);
}

}
