/*
 * Finds which objects and layers a level refers to, and removes or renumbers those references. The
 * first test names a different id in each place that can hold one, so an id absent from the result
 * points at the place that was not searched. It then clears the links of a script and a user
 * prefab and collects again, to see that the rest of the level keeps its own. The second test maps
 * the ids in a tile script through a function.
 */
#include "src/shared/level/ObjectLinks.h"

#include <gmock/gmock.h>

#include "engine/object/Runtime.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/scripts/GameScriptActions.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using enum RavuValueType;

// Makes an object whose linked objects are the given ids. Its prefab is looked up by type in the
// catalogue, so a Runtime has to exist before this is called.
static std::shared_ptr<RavuObjectData> Button(int32_t id, std::vector<int32_t> links) {
    auto button = std::make_shared<RavuObjectData>();
    button->id = id;
    for (const auto& [prefabId, prefab] : GetLevelCatalogue().ravuPrefabs) {
        if (prefab->info->type == RavuPrefabType::BUTTON) button->prefabId = prefabId;
    }
    button->properties.Set(
        RavuPrefabPropertyId::LINKED_OBJECTS,
        RavuPropertyValue::IntList(std::make_shared<std::vector<int32_t>>(std::move(links))));
    return button;
}

// Object and layer constants both keep their id in intValue, and the type alone tells which of the
// two it is.
static RavuValuePtr Constant(RavuValueType type, int32_t id) {
    RavuValuePtr value = Create(type);
    value->intValue = id;
    return value;
}

// Collects anew on each call, so changes made to the level since the last call show. The ids are
// copied out because the links end with this function.
static std::vector<int32_t> ObjectsOf(const LevelData& level) {
    const ObjectLinks links(level);
    return {links.objects.begin(), links.objects.end()};
}

TEST(ObjectLinks, AreFoundWhereverAnObjectIsNamed) {
    const Runtime runtime;  // has the catalogue
    LevelData level;
    level.objects.Set(1, Button(1, {11}));
    auto own = std::make_shared<RavuUserPrefab>();
    // Ids 1 and 2 are the prefab's own objects, so links between them stay inside it and must not
    // be reported. Only 12 points out of it.
    own->objectDatas = {Button(1, {2, 12}), Button(2, {1})};
    level.userPrefabs.push_back(own);
    auto variable = std::make_shared<RavuVariable>();
    variable->initialValue = Constant(OBJECT_CONSTANT, 13);
    level.variables.Set(variable->id, variable);

    auto script = std::make_shared<RavuScript>();
    script->condition = Create(BOOL_EQUAL_OBJECT);
    (*script->condition->subValues)[1] = Constant(OBJECT_CONSTANT, 14);
    script->activations.push_back(Create(RavuScriptActivationType::OBJECT_DEATH));
    script->activations[0]->values[0] = RavuValue::ObjectSet({15, 16});
    auto block = std::make_shared<ConditionBlockRavuScriptAction>();
    auto kill = Create(RavuScriptActionType::KILL);
    kill->SetProperty("targetObjects", Constant(OBJECT_CONSTANT, 17));
    // The action sits in the else branch of a block, so its id is found only if the search goes
    // down into nested actions.
    block->elseActions.push_back(kill);
    auto set = std::make_shared<SetVariableRavuScriptAction>();
    set->value = Create(OBJECT_SET_OBJECTS_IN_LAYER);
    (*set->value->subValues)[0] = Constant(LAYER_CONSTANT, 3);
    auto call = std::make_shared<RunFunctionRavuScriptAction>();
    call->parameterValues.Set(1, Constant(OBJECT_CONSTANT, 18));
    script->actions.push_back(block);
    script->actions.push_back(set);
    script->actions.push_back(call);
    level.ravuScripts.Set(script->id, script);

    // Also fails on an id that is reported twice or that doesn't belong here, such as 1 or 2.
    EXPECT_THAT(ObjectsOf(level), UnorderedElementsAre(11, 12, 13, 14, 15, 16, 17, 18));
    EXPECT_EQ(ObjectLinks(level).layers, OrderedSet<int32_t>{3});

    // The level shares this script and the prefab, so what is cleared here is gone from the level
    // as well.
    ForgetLinks(*script);
    ForgetLinks(*own);
    // 11 belongs to a level object and 13 to a variable, neither of which was asked to forget
    // anything.
    EXPECT_THAT(ObjectsOf(level), UnorderedElementsAre(11, 13));
    EXPECT_TRUE(ObjectLinks(level).layers.IsEmpty());
    // The link to 12 is gone, but 2 is a sibling in the same prefab and stays.
    EXPECT_THAT(
        *own->objectDatas[0]->GetIntListProperty(RavuPrefabPropertyId::LINKED_OBJECTS, nullptr),
        ElementsAre(2));
}

TEST(ObjectLinks, OfTileScriptsKeepWhoRunsThem) {
    GameScript script;
    auto action = std::make_shared<RotateAroundGameScriptAction>();
    action->targetEntityIds.value = {GameScriptAction::LINK_ENTERING_ENTITY, 5, 6};
    action->entityId.value = 7;
    script.actions.push_back(action);
    // An id mapped to 0 is dropped from a list, so 5 disappears while 6 becomes 16. The marker for
    // the entering entity is no real id and stays unchanged, although the function would have
    // added 10 to it.
    ChangeLinks(script, [](int32_t id) { return id == 5 ? 0 : id + 10; });
    EXPECT_THAT(*action->targetEntityIds, ElementsAre(GameScriptAction::LINK_ENTERING_ENTITY, 16));
    EXPECT_EQ(*action->entityId, 17);
}

}
