// Building levels of objects, as an author does it with a finger, and what must hold whatever they do.
#include "src/features/editor/objects/RavuEditorScreen.h"

#include <cstdlib>
#include <limits>
#include <map>
#include <random>

#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Context.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectLayers.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/ShapePainter.h"
#include "src/features/editor/objects/UserTemplates.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelDataWriter.h"
#include "tests/client/session/ShellFixture.h"
#include "tests/engine/OffScreen.h"
#include "tests/features/TestRun.h"
#include "tests/shared/game/ScriptLevel.h"

namespace Brastel {

using enum RavuEditorMode;
using enum RavuPrefabPropertyId;

class RavuEditorTest : public ShellFixture {
protected:
    static void SetUpTestSuite() {
        OffScreenWindow();  // whatever is edited is drawn
        ShellFixture::SetUpTestSuite();
    }
    // A new level isn't empty: it brings two objects with the ids 1 and 2 in its first layer, one
    // of them of the template Terrain. Counts in the tests start from these, so with one bumper
    // there are three. Snapping, size and additive selection are set here because tests change
    // them on an editor that belongs to the scene.
    RavuEditorTest() {
        Screens::Instance().OpenRavuEditor();
        editor.NewLevel();
        editor.GridSnapping = true;
        editor.PlaceSize = 1;
        editor.selection->SelectAdditive = false;
        runtime.RunFrame(0.001);
    }
    ~RavuEditorTest() override { Screens::Instance().OpenMenu(); }

    // Names are compared exactly, one template after the other. A name that isn't in the catalogue
    // throws, so a typing error in a test ends it here and not at a null pointer later.
    static std::shared_ptr<const RavuPrefab> Prefab(std::string_view name) {
        for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
            if (prefab->name == name) return prefab;
        }
        throw MissingValueError("no template " + std::string(name));
    }

    // --- A finger on the level, at places of the world
    PointerEvent At(Vector2 world, int pointer = 0) {
        PointerEvent event;
        event.pointer = pointer;
        event.position = editor.canvas->GetScreenPos(world);
        return event;
    }
    // Unlike Drag and Release, this runs no frame, so a test can do something between the touch
    // and the next frame.
    void Press(Vector2 world, int pointer = 0) { editor.OnPointerDown(At(world, pointer)); }
    void Drag(Vector2 world, int pointer = 0) {
        editor.OnDrag(At(world, pointer));
        runtime.RunFrame(0.0001);  // so short that the view hardly scrolls
    }
    void Release(Vector2 world, int pointer = 0) {
        editor.OnPointerUp(At(world, pointer));
        runtime.RunFrame(0.0001);
    }
    // The way needs at least one place. The first one is pressed and then dragged to as well, so a
    // way of a single place is a press, a drag without distance and a release.
    void Stroke(std::initializer_list<Vector2> way, int pointer = 0) {
        Press(*way.begin(), pointer);
        for (Vector2 place : way) Drag(place, pointer);
        Release(*std::rbegin(way), pointer);
    }
    void TapAt(Vector2 world, int pointer = 0) {
        Press(world, pointer);
        Release(world, pointer);
    }
    // Tests paint right after erasing, so choosing a template also has to leave the mode ERASE.
    void Choose(std::string_view prefab) { editor.creation->SelectPrefab(Prefab(prefab), false); }
    void Paint(std::string_view prefab, std::initializer_list<Vector2> way) {
        Choose(prefab);
        Stroke(way);
    }

    // --- What is there
    LevelData& Level() { return *editor.LevelData; }
    // The tests take the first as the oldest and the last as the newest, so they rest on the order
    // in which the level's records are walked. The pointers are shared: an object found here can
    // still be read after it was deleted from the level.
    std::vector<std::shared_ptr<RavuObjectData>> Objects(std::string_view prefab) {
        std::vector<std::shared_ptr<RavuObjectData>> found;
        for (const auto& [id, object] : Level().objects) {
            if (object->prefabId == Prefab(prefab)->id) found.push_back(object);
        }
        return found;
    }
    // Outlines and holes count alike: ground with one hole has two rings. The result is
    // dereferenced unchecked, so the object must have paths.
    static size_t RingCount(const RavuObjectData& shape) {
        return shape.GetVectorListsProperty(PATHS, nullptr)->size();
    }
    // Returns a copy, which later edits don't change. The button must have had its links set, for
    // there is no fallback but a null pointer.
    static std::vector<int32_t> LinksOf(const RavuObjectData& button) {
        return *button.GetIntListProperty(LINKED_OBJECTS, nullptr);
    }
    // Goes through the panel's way of editing, which works on the selection: afterwards the button
    // is what is selected, whatever was before.
    void Link(int32_t button, std::vector<int32_t> doors) {
        Select({button});
        editor.properties->ApplyProperty(*Prefab("Button")->FindProperty(LINKED_OBJECTS), doors, true);
    }
    // The set is written directly, so the editor has to be told of it. The change is a step of the
    // history: Paint, Select and a deletion take three undos.
    void Select(std::initializer_list<int32_t> ids) {
        editor.selection->Selection = ids;
        editor.RegisterSelectionChange();
        editor.selection->UpdateSelection();
    }
    static Bytes Written(const LevelData& level) {
        LevelDataWriter writer;
        writer.Write(level);
        return writer.data;
    }
    // The level as its file has it, without the templates: their list isn't part of the history.
    Bytes Stored() {
        // States are compared byte by byte, so records that merely lie in another order after an
        // undo would look like a difference without this.
        editor.tree->ArrangeRecords();
        RecordList<RavuUserPrefab> templates = std::exchange(Level().userPrefabs, {});
        Bytes written = Written(Level());
        // The list was moved out, not copied. It has to be back before anyone uses the level
        // again.
        Level().userPrefabs = std::move(templates);
        return written;
    }
    // Reads the level that the editor has open, by its id, and first lets a save that is under way
    // come to its end. The error is dropped: callers dereference the result, so a file that can't
    // be read ends the test.
    std::shared_ptr<LevelData> Load() {
        LevelDataSerializer::FinishSaving();
        std::exception_ptr error;
        return LevelDataSerializer::LoadLocalLevelData(editor.LocalLevel->id, error);
    }

    // The running game shows what the level says.
    void ExpectGameShowsLevel() {
        // The order is brought into the running game first, since the depths below are compared
        // with it.
        editor.tree->ApplyOrder();
        EXPECT_EQ(editor.game->ravuObjects.Count(), Level().objects.Count());
        // One counter for the background and one for the foreground. Layers on the same side share
        // it, so the depths go on from one layer to the next instead of starting again at 0.
        int32_t orders[2] = {};
        for (const auto& layer : Level().layers) {
            const RavuLayerRef* running = editor.game->GetRavuLayer(layer->id);
            ASSERT_TRUE(running);
            ExpectShown(
                layer->objectIds, *editor.tree->TransformOf({layer, nullptr}),
                orders[size_t(layer->sortingLayer)]);
        }
    }
    // Walks data and running objects side by side, children included, and returns how many
    // renderers the given objects have, so that a group above can be compared with the sum.
    size_t ExpectShown(const std::vector<int32_t>& ids, const Object& parent, int32_t& order) {
        size_t renderers = 0;
        for (int32_t id : ids) {
            const RavuObjectRef* running = editor.tree->FindRunning(id);
            const auto data = editor.tree->Find(id);
            if (!running || !data) {
                // Noted as a failure without leaving, so the objects after it are still compared.
                ADD_FAILURE() << "object " << id << " isn't there";
                continue;
            }
            EXPECT_EQ(running->objectData, data);
            EXPECT_EQ(running->transform->Parent(), &parent);
            EXPECT_EQ(running->transform->LocalPosition().XY(), data->pos);
            EXPECT_EQ(running->transform->LocalScale().XY(), data->scale);
            const bool isGroup = editor.tree->TypeOf(*data) == RavuPrefabType::GROUP;
            // The counter goes on only for what isn't a group, in the order of the walk. Take a
            // bumper, a group of dasher and fan, and a door: they get the numbers 0, 1, 2 and 3,
            // while the group itself stays at depth 0 and uses up none.
            EXPECT_EQ(running->transform->LocalPosition().z, isGroup ? 0 : Game::GetZPos(order++));
            const size_t below = ExpectShown(data->childrenIds, *running->transform, order);
            if (isGroup) {
                EXPECT_EQ(running->renderers.size(), below) << "of group " << id;
            }
            // A group's own list already holds those below it, so adding the inner sum too would
            // count them twice.
            renderers += running->renderers.size();
        }
        return renderers;
    }

    RavuEditorScreen& editor = *Runtime::Current().Scenes().front()->Root().GetInTree<RavuEditorScreen>();
};

// --- The life of a level ----------------------------------------------------------------------------------

TEST_F(RavuEditorTest, ChangesAreInTheFileWithinASecond) {
    // Lets the save of the new level pass, so that it can't be mistaken for one of those that
    // follow.
    Wait(1.2);
    Paint("Bumper", {{10.5f, 10.5f}});
    for (int n = 0; n < 20; ++n) {  // on and on, without a rest
        Wait(0.1);
        Paint("Bumper", {{float(n) + 0.5f, 20.5f}});
    }
    // Two objects of the new level, the first bumper and nine of the twenty. The loop takes two
    // seconds with pauses of a tenth, so about ten bumpers are older than a second at its end. A
    // save that waits for a rest would have written none of them.
    EXPECT_GE(Load()->objects.Count(), 2 + 1 + 9u);

    // Whoever leaves the level at once loses nothing either.
    const std::string id = editor.LocalLevel->id;
    const size_t count = Level().objects.Count();
    // No time passes between the last stroke and this, so opening another level has to write the
    // old one itself.
    editor.NewLevel();
    std::exception_ptr error;
    EXPECT_EQ(LevelDataSerializer::LoadLocalLevelData(id, error)->objects.Count(), count);
    Paint("Bumper", {{0.5f, 20.5f}});
    Screens::Instance().OpenMenu();
    // The two objects of the new level and the bumper: going to the menu saves at once, too.
    EXPECT_EQ(Load()->objects.Count(), 3u);
    Screens::Instance().OpenRavuEditor();
    EXPECT_EQ(Objects("Bumper").size(), 1u);
}

TEST_F(RavuEditorTest, TestPlayKeepsTheLevelAndItsHistory) {
    Paint("Bumper", {{10.5f, 10.5f}});
    const auto level = editor.LevelData;
    // This makes three steps together with the bumper before and the deletion after it. The undo
    // below takes back only the last, which leaves one to redo.
    Select({Objects("Bumper")[0]->id});
    editor.groups->DeleteSelection();
    editor.Undo();  // it is selected again
    editor.canvas->MoveCamera({30, 3});
    editor.PlayLevel();
    // The address of the running object is kept, not its id: only so can be seen that the return
    // from the game uses the same object.
    const RavuObjectRef* bumper = editor.tree->FindRunning(Objects("Bumper")[0]->id);
    Wait(0.5);
    EXPECT_EQ(Context::Instance()->origin, ContextOrigin::EDITOR);
    // The point (1, 1) lies on the straight line from (0, 0) to (2, 2), so three points are enough
    // to draw the same way.
    GameScreen::Instance().Trajectory = {{0, 0}, {1, 1}, {2, 2}, {3, 0}};
    Screens::Instance().OpenRavuEditor(editor.LocalLevel, level);
    EXPECT_EQ(editor.tree->FindRunning(Objects("Bumper")[0]->id), bumper) << "nothing was built again";
    EXPECT_EQ(editor.canvas->trajectoryLineRenderer->Points().size(), 3u);
    ExpectGameShowsLevel();
    EXPECT_EQ(editor.canvas->CameraPosition(), Vector2(30, 3));
    // The deletion was undone before the test play and can still be redone after it.
    editor.Redo();
    EXPECT_TRUE(Objects("Bumper").empty());
    for (int n = 0; n < 3; ++n) editor.Undo();  // the deletion, the selection and the bumper
    EXPECT_TRUE(Objects("Bumper").empty());

    editor.Redo();
    ASSERT_EQ(Objects("Bumper").size(), 1u);
    const std::string oldId = editor.LocalLevel->id;
    // The level gets another id and file but stays the same object in memory, and the history goes
    // on: the undo below still finds the bumper's step.
    editor.SaveLevelAsNew();
    EXPECT_NE(editor.LocalLevel->id, oldId);
    EXPECT_EQ(editor.LevelData, level);
    editor.Undo();
    EXPECT_TRUE(Objects("Bumper").empty());
    Wait(1.2);
    std::exception_ptr error;
    // Two objects and the bumper. The undo came after the level had its new id, so it must not
    // reach the old file.
    EXPECT_EQ(LevelDataSerializer::LoadLocalLevelData(oldId, error)->objects.Count(), 3u);
}

TEST_F(RavuEditorTest, GroundFallsWithTheGroupThatTookItIn) {
    Paint("Ice", {{20.5f, 10.5f}});
    const int32_t ice = Objects("Ice")[0]->id;
    Select({ice});
    editor.groups->GroupSelection();
    const RavuPrefabProperty& physics = *Prefab("Group")->FindProperty(PHYSICS_TYPE);
    // Only the group becomes dynamic. The ice keeps its own setting and has to fall as a part of
    // it.
    editor.properties->ApplyProperty(physics, int32_t(PhysicsType::DYNAMIC), true);
    editor.PlayLevel();
    Wait(4.5);
    // The position in the world, not the one within the group, which stays the same while the
    // group falls.
    EXPECT_LT(GameScreen::Instance().game->GetRavuObject(ice)->transform->Position().y, 9);
}

TEST_F(RavuEditorTest, LevelsFromStrangersBecomeTrees) {
    auto level = LevelData::NewRavuLevel();
    auto add = [&](int32_t id, std::string_view prefab, std::vector<int32_t> children) {
        auto object = std::make_shared<RavuObjectData>();
        object->id = id;
        object->prefabId = prefab.empty() ? 12345 : Prefab(prefab)->id;
        object->scale = {1, 1};
        object->childrenIds = std::move(children);
        level->objects.Set(id, object);
    };
    // Group 10 names itself and an object 99 that doesn't exist, and groups 10 and 11 name each
    // other. Whoever walked this as it is would never come to an end.
    add(10, "Group", {11, 10, 12, 99});
    add(11, "Group", {10, 13});
    add(12, "", {});  // of a template that nobody knows
    add(13, "Area", {});
    // Object 10 stands here twice, 77 doesn't exist, and 11 is also a child of 10.
    level->layers[0]->objectIds = {1, 2, 10, 10, 77, 11};
    auto entry = std::make_shared<LocalLevel>();
    entry->id = level->id;
    editor.OpenLevel(entry, level);
    // The second 10 and the 77 are gone. Object 11 stays in the layer and leaves the children of
    // 10, so it has one place. The level is mended in the object that was handed over, which is
    // why the test can look at its own pointer.
    EXPECT_EQ(level->layers[0]->objectIds, (std::vector<int32_t>{1, 2, 10, 11}));
    // Object 12 stays although its template is unknown: what can't be shown isn't thrown away.
    EXPECT_EQ(level->objects.At(10)->childrenIds, std::vector<int32_t>{12});
    editor.selection->SelectAll();
    editor.groups->GroupSelection();
    editor.groups->DeleteSelection();
    EXPECT_EQ(level->objects.Count(), 0u);
    editor.Undo();
    editor.Undo();
    // The objects 1, 2 and 10 to 13: the deletion and the grouping were taken back.
    EXPECT_EQ(level->objects.Count(), 6u);
    // Object 12 is there, if only as data, so its number isn't free.
    EXPECT_NE(editor.tree->GetNextObjectId(), 12);
}

// --- Placing and selecting --------------------------------------------------------------------------------

TEST_F(RavuEditorTest, AStrokePlacesOneObjectInEachCell) {
    // From x = 10.2 to 14.9 the finger crosses the cells 10 to 14 of one row, which makes five.
    // The way back to 12.5 crosses cells that are taken and adds none. The first bumper sits in
    // the middle of its cell, not under the finger.
    Paint("Bumper", {{10.2f, 10.7f}, {14.9f, 10.1f}, {12.5f, 10.5f}});
    ASSERT_EQ(Objects("Bumper").size(), 5u);
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(10.5f, 10.5f));
    // The whole stroke is one step, however many objects it has placed.
    editor.Undo();
    EXPECT_TRUE(Objects("Bumper").empty());
    editor.Redo();
    EXPECT_EQ(Objects("Bumper").size(), 5u);

    editor.GridSnapping = false;
    Paint("Dasher", {{20.2f, 10.7f}, {22.2f, 10.7f}});
    // Without the grid the object lies where the finger is, but for the rounding on the way to the
    // screen and back.
    EXPECT_NEAR(Objects("Dasher").back()->pos.x, 22.2f, 0.01f);

    // The new object would belong to a locked layer, so the stroke must leave nothing behind.
    editor.layers->SetAllLayersLocked(true);
    Paint("Fan", {{30.5f, 10.5f}});
    EXPECT_TRUE(Objects("Fan").empty());
}

TEST_F(RavuEditorTest, TapsAndBoxesSelect) {
    Paint("Bumper", {{10.5f, 10.5f}, {12.5f, 10.5f}});
    // The stroke fills the cells 10, 11 and 12, so the last of the three is the one at 12.5.
    const int32_t first = Objects("Bumper")[0]->id, last = Objects("Bumper")[2]->id;
    editor.ChangeMode(SELECT, false);
    // A reference to the live set: each comparison below sees what the tap before it did.
    const OrderedSet<int32_t>& selection = editor.selection->Selection;
    TapAt({10.5f, 10.95f});  // a finger covers more than a point
    EXPECT_EQ(selection, OrderedSet<int32_t>{first});
    editor.selection->SelectAdditive = true;
    TapAt({12.5f, 10.3f});
    EXPECT_EQ(selection, (OrderedSet<int32_t>{first, last}));
    // With additive selection a tap on what is selected takes it out again.
    TapAt({10.5f, 10.3f});
    EXPECT_EQ(selection, OrderedSet<int32_t>{last});
    editor.selection->SelectAdditive = false;
    // Begins and ends beside the bumpers, so it draws a box and moves nothing.
    Stroke({{8, 8}, {15, 13}});
    EXPECT_EQ(selection.Count(), 3u);
    TapAt({10, 20});
    EXPECT_TRUE(selection.IsEmpty());
    editor.Undo();
    EXPECT_EQ(selection.Count(), 3u);

    // A drag moves what is selected, in whole cells.
    Stroke({{10.5f, 10.3f}, {11.2f, 12.4f}});
    // The finger went by (0.7, 2.1), which is rounded to (1, 2). Both ends of the row are checked
    // because the whole selection moves by the same amount.
    EXPECT_EQ(editor.tree->Find(first)->pos, Vector2(11.5f, 12.5f));
    EXPECT_EQ(editor.tree->Find(last)->pos, Vector2(13.5f, 12.5f));
    EXPECT_EQ(editor.Mode, SELECT);
    editor.Undo();
    EXPECT_EQ(editor.tree->Find(first)->pos, Vector2(10.5f, 10.5f));
    ExpectGameShowsLevel();
}

TEST_F(RavuEditorTest, TheFrameFollowsWhatIsSelected) {
    Paint("Bumper", {{10.5f, 10.5f}});
    Select({Objects("Bumper")[0]->id});
    const float height = editor.selectionFrame->Size().y;
    editor.properties->ApplyScaleY(5, false, false);
    // The frame is brought up to date with the next frame of the game, not by the edit itself.
    runtime.RunFrame(0.001);
    EXPECT_GT(editor.selectionFrame->Size().y, height * 2);
}

TEST_F(RavuEditorTest, WhatIsSeenIsHitInLayersThatFollowTheCamera) {
    const auto layer = editor.layers->CreateLayer(ObjectSortingLayer::BACKGROUND);
    layer->parallaxFactor = {0.5f, 0};
    // The factor was written into the record directly, so the running layer has to be set up again
    // to take it over.
    editor.game->InitializeRavuLayer(*editor.game->GetRavuLayer(layer->id));
    editor.canvas->PlaceCamera({20, 0});
    runtime.RunFrame(0.001);
    Paint("Bumper", {{15.5f, 5.5f}});
    // The camera stands at x = 20 and the layer follows by half, so it is shifted by 10: what is
    // seen at 15.5 lies at 5.5 in the level. The factor for y is 0, so the height is the same.
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(5.5f, 5.5f));
    editor.ChangeMode(SELECT, false);
    TapAt({15.5f, 5.3f});
    EXPECT_EQ(editor.selection->Selection.Count(), 1u);
    // The place that the data names is empty on the screen: a search with the stored position
    // would hit the bumper here.
    TapAt({5.5f, 5.3f});
    EXPECT_TRUE(editor.selection->Selection.IsEmpty());
}

TEST_F(RavuEditorTest, TwoFingersZoomAndMouseButtonsChangeTheMode) {
    editor.ChangeToCameraPan();
    const Vector2 camera = editor.canvas->CameraPosition();
    Press(camera, 0);
    Press(camera + Vector2(4, 0), 1);
    EXPECT_EQ(editor.Mode, CAMERA_ZOOM);
    // The fingers go from 4 to 8 units apart. OnDrag is called directly, as Drag would also run a
    // frame.
    editor.OnDrag(At(camera + Vector2(8, 0), 1));
    EXPECT_NEAR(editor.canvas->OrthographicSize(), 9, 0.1f);
    // When both fingers are up, the mode from before the zoom has to be back.
    Release(camera, 0);
    Release(camera, 1);
    EXPECT_EQ(editor.Mode, CAMERA_PAN);
    Press(camera, 0);
    editor.OnDrag(At(camera + Vector2(3, 0)));
    editor.canvas->ApplyZoom(30);  // the wheel
    const auto underFinger = [&] { return editor.canvas->GetWorldPos(editor.canvas->PointerPos()); };
    // Taken after the zoom: panning keeps the place under the finger, and the zoom has put another
    // place there. If the drag went on from the old one, the view would jump.
    const Vector2 held = underFinger();
    editor.OnDrag(At(camera + Vector2(0, 2)));
    EXPECT_NEAR(underFinger().x, held.x, 0.01f);
    Release(camera, 0);
    // A notch of the wheel, or its parts from a touchpad.
    const float size = editor.canvas->OrthographicSize();
    PointerEvent scroll = At(camera);
    scroll.scroll = {3, 0};
    editor.OnScroll(scroll);
    EXPECT_EQ(editor.canvas->OrthographicSize(), size) << "to the side";
    scroll.scroll = {1, 0.1f};
    // Ten times 0.1 is one notch, which makes the view a tenth smaller. The larger share to the
    // side, 1 each time, must not count.
    for (int n = 0; n < 10; ++n) editor.OnScroll(scroll);
    EXPECT_NEAR(editor.canvas->OrthographicSize(), size * 0.9f, 0.01f);
    editor.canvas->ApplyZoom(1000);
    // However much is asked for, the view ends at 400. The grid isn't shown at that size and comes
    // back with the reset.
    EXPECT_EQ(editor.canvas->OrthographicSize(), 400);
    EXPECT_FALSE(editor.canvas->grid->object->IsActive());
    editor.ResetZoom();
    EXPECT_TRUE(editor.canvas->grid->object->IsActive());

    editor.ChangeMode(SELECT, false);
    // Both places lie in one cell, so the right button takes out a single cell. It erases for as
    // long as it is held and leaves the chosen mode as it was.
    Stroke({{0.5f, 0.5f}, {0.6f, 0.5f}}, PointerEvent::MOUSE_RIGHT);
    EXPECT_EQ(editor.Mode, SELECT);
    EXPECT_EQ(RingCount(*Objects("Terrain")[0]), 2u) << "a hole in the ground";
}

// --- Shapes -----------------------------------------------------------------------------------------------

TEST_F(RavuEditorTest, PaintingGrowsShapesAndErasingSplitsThem) {
    Paint("Ice", {{10.5f, 10.5f}, {12.5f, 10.5f}});
    ASSERT_EQ(Objects("Ice").size(), 1u);
    // Three cells in a row make one rectangle. More than four corners would mean that the borders
    // between the cells were left in the outline.
    EXPECT_EQ(Objects("Ice")[0]->GetVectorListsProperty(PATHS, nullptr)->at(0).size(), 4u);
    Paint("Terrain", {{11.5f, 10.5f}});
    EXPECT_EQ(Objects("Terrain").size(), 2u) << "kinds don't mix";
    editor.Undo();

    editor.ChangeMode(ERASE, false);
    // The middle cell of three goes, so the rest has no connection and becomes two objects.
    TapAt({11.5f, 10.5f});
    EXPECT_EQ(Objects("Ice").size(), 2u);
    Paint("Ice", {{11.5f, 10.5f}});  // joins both again
    EXPECT_EQ(Objects("Ice").size(), 1u);
    editor.Undo();
    EXPECT_EQ(Objects("Ice").size(), 2u);
    // Painting has changed the mode, so it has to be set again.
    editor.ChangeMode(ERASE, false);
    // The ice ends at x = 13, so the tap at 13.5 finds nothing and must not leave a step that
    // undoes nothing.
    const size_t steps = editor.history->Count();
    TapAt({13.5f, 10.5f});
    EXPECT_EQ(editor.history->Count(), steps) << "beside it";
    Stroke({{10.5f, 10.5f}, {12.5f, 10.5f}});
    EXPECT_TRUE(Objects("Ice").empty());
    ExpectGameShowsLevel();
}

TEST_F(RavuEditorTest, ShapesThatMeetThemselvesInACornerGrowOn) {
    Paint("Ice", {{14.5f, 10.5f}});
    Paint("Ice", {{9.5f, 10.5f}, {12.5f, 10.5f}});
    Paint("Ice", {{9.5f, 9.5f}});
    editor.ChangeMode(ERASE, false);
    // The cell at (9, 9) and the row from (10, 10) now share nothing but the point (10, 10).
    TapAt({9.5f, 10.5f});  // the cell below now hangs on a corner
    // Whether this counts as one shape or two is left open. What matters is how the number changes
    // from here.
    const size_t shapes = Objects("Ice").size();
    // Lies on top of the row, so it has to grow a shape and not begin a new one.
    Paint("Ice", {{11.5f, 11.5f}});
    EXPECT_EQ(Objects("Ice").size(), shapes);
    // Fills the gap between the row, which ends at x = 13, and the cell at 14: two shapes become
    // one.
    Paint("Ice", {{13.5f, 10.5f}});  // between it and the first
    EXPECT_EQ(Objects("Ice").size(), shapes - 1);
}

TEST_F(RavuEditorTest, AShapeThatCannotBeClippedLosesNothing) {
    Paint("Ice", {{10.5f, 10.5f}});
    RavuObjectData& ice = *Objects("Ice")[0];
    ice.GetVectorListsProperty(PATHS, nullptr)
        ->push_back({{0, 0}, {1e20f, 0}, {0, 1}});  // a stranger's level
    Paint("Ice", {{11.5f, 10.5f}});
    // The new cell touches the ice but can't be joined with it, so it becomes an object of its
    // own, and both rings of the old one are kept.
    EXPECT_EQ(RingCount(ice), 2);
    EXPECT_EQ(Objects("Ice").size(), 2);
}

TEST_F(RavuEditorTest, ShapesKeepTheirTransform) {
    Paint("Ice", {{10.5f, 10.5f}});
    RavuObjectData& ice = *Objects("Ice")[0];
    Select({ice.id});
    editor.properties->ApplyRotation(90, false, false);
    editor.properties->ApplyScale(2, false, false);
    // The painted cell is given in the world, while the ring is stored in the turned and scaled
    // space of the shape. It has to be converted into that space, so that the shape grows and its
    // transform stays.
    Paint("Ice", {{10.5f, 11.5f}});
    ASSERT_EQ(Objects("Ice").size(), 1u);
    EXPECT_EQ(Objects("Ice")[0]->scale, Vector2(2, 2));
    editor.properties->ApplyScale(0, false, false);  // squeezed to nothing: no paint reaches it
    Select({Objects("Ice")[0]->id});
    editor.properties->ApplyScale(0, false, false);
    Paint("Ice", {{10.5f, 10.5f}});
    EXPECT_EQ(Objects("Ice").size(), 2u);
}

// --- Groups and copies ------------------------------------------------------------------------------------

TEST_F(RavuEditorTest, GroupsKeepEverythingInItsPlace) {
    Paint("Bumper", {{10.5f, 10.5f}});
    Paint("Dasher", {{14.5f, 12.5f}});
    Paint("Fan", {{12.5f, 16.5f}});
    const int32_t bumper = Objects("Bumper")[0]->id, dasher = Objects("Dasher")[0]->id,
                  fan = Objects("Fan")[0]->id;
    Select({dasher, bumper});
    editor.groups->GroupSelection();
    const auto group = Objects("Group")[0];
    // The middle between (10.5, 10.5) and (14.5, 12.5).
    EXPECT_EQ(group->pos, Vector2(12.5f, 11.5f));
    // The dasher was selected first, but the children stand in the order that they had in the
    // layer, or grouping would change what covers what.
    EXPECT_EQ(group->childrenIds, (std::vector<int32_t>{bumper, dasher}));
    // The group takes the place of its members, below the fan that was above them.
    EXPECT_EQ(Level().layers[0]->objectIds, (std::vector<int32_t>{1, 2, group->id, fan}));
    ExpectGameShowsLevel();

    editor.properties->ApplyRotation(90, false, false);
    editor.properties->ApplyScale(2, false, false);
    editor.groups->UngroupSelection();
    // Seen from the group, the dasher was at (2, 1). Twice as large that is (4, 2), and turned by
    // 90 degrees (-2, 4). Ungrouping has to write this into the dasher, as the group that carried
    // it is gone.
    EXPECT_EQ(editor.tree->Find(dasher)->pos, Vector2(12.5f, 11.5f) + Vector2(-2, 4));
    EXPECT_EQ(editor.tree->Find(dasher)->rotation, 90);
    EXPECT_EQ(editor.selection->Selection.Count(), 2u);
    ExpectGameShowsLevel();
    editor.Undo();
    ExpectGameShowsLevel();
    // This already takes back the grouping: the turn and the scale were applied without steps of
    // their own.
    editor.Undo();
    EXPECT_EQ(editor.tree->Find(dasher)->pos, Vector2(14.5f, 12.5f));
    ExpectGameShowsLevel();

    Select({1, fan});
    editor.groups->OrderUp();
    // Object 1 goes up by one place. The fan is at the top already and stays.
    EXPECT_EQ(Level().layers[0]->objectIds, (std::vector<int32_t>{2, 1, bumper, dasher, fan}));
    editor.groups->OrderTop();
    // Both go to the top and keep their order among themselves, so object 1 ends just below the
    // fan.
    EXPECT_EQ(Level().layers[0]->objectIds, (std::vector<int32_t>{2, bumper, dasher, 1, fan}));
    const size_t steps = editor.history->Count();
    // Nothing moves this time, so there must not be a step either.
    editor.groups->OrderTop();
    EXPECT_EQ(editor.history->Count(), steps);
}

// A group that is pasted into its innermost one gets twice as deep.
TEST_F(RavuEditorTest, GroupsGetNoDeeperThanTheyAreOpenedAgain) {
    Select({2});
    editor.groups->GroupSelection();
    const int32_t outermost = Objects("Group")[0]->id;
    // Each round copies the outermost group into the innermost. Starting from one group, eight
    // rounds without a limit would lead to a depth of 256.
    for (int n = 0; n < 8; ++n) {
        editor.selection->ActiveObjectId = 0;
        Select({outermost});
        editor.clipboard->Copy();
        // The active object is the group into which something is pasted or painted; 0 stands for
        // none.
        editor.selection->ActiveObjectId = Objects("Group").back()->id;
        editor.clipboard->Paste();
    }
    // Nor by a template in the place of what lies there.
    editor.selection->ActiveObjectId = 0;
    Select({outermost});
    editor.templates->CreateUserPrefab();
    editor.selection->ActiveObjectId = Objects("Group").back()->id;
    // Selects the content of the innermost group, which the template of the outermost one is then
    // to replace.
    Select({editor.tree->Find(editor.selection->ActiveObjectId)->childrenIds[0]});
    editor.templates->ApplyUserPrefab(*Level().userPrefabs[0]);
    ExpectGameShowsLevel();
    // Opens a copy of the level, as if it came from its file: what could be built up here has to
    // stand that, too.
    editor.OpenLevel(editor.LocalLevel, std::make_shared<LevelData>(Level()));
    ExpectGameShowsLevel();
}

TEST_F(RavuEditorTest, CopiesKeepTheirLinksAmongThemselves) {
    Paint("Door", {{10.5f, 10.5f}});
    Paint("Door", {{20.5f, 10.5f}});
    Paint("Button", {{14.5f, 12.5f}});
    const int32_t inside = Objects("Door")[0]->id, outside = Objects("Door")[1]->id;
    const int32_t button = Objects("Button")[0]->id;
    Link(button, {inside, outside});
    Select({button, inside});
    editor.clipboard->Copy();
    editor.clipboard->Paste();
    ASSERT_EQ(Objects("Button").size(), 2u);
    // The third door is the copy of the one inside, and the copied button opens it. The door
    // outside wasn't copied, so the link to it stays as it was.
    EXPECT_EQ(LinksOf(*Objects("Button")[1]), (std::vector<int32_t>{Objects("Door")[2]->id, outside}));

    // Works on the pasted pair, which is selected since the paste.
    editor.clipboard->Cut();
    editor.NewLevel();
    editor.clipboard->Paste();
    ASSERT_EQ(Objects("Button").size(), 1u);
    EXPECT_EQ(LinksOf(*Objects("Button")[0]), std::vector<int32_t>{Objects("Door")[0]->id})
        << "here the other door is a stranger";
    editor.clipboard->Duplicate();
    EXPECT_EQ(Objects("Button")[0]->pos, Objects("Button")[1]->pos);
    ExpectGameShowsLevel();
}

TEST_F(RavuEditorTest, NobodyTakesOverTheRoleOfWhatWasDeleted) {
    // The button comes first, so the door has the higher id. Once it is deleted, the highest id
    // plus one would give its number to the next object.
    Paint("Button", {{14.5f, 12.5f}});
    Paint("Door", {{10.5f, 10.5f}});
    const int32_t door = Objects("Door")[0]->id;
    Link(Objects("Button")[0]->id, {door});
    Select({door});
    editor.groups->DeleteSelection();
    // Opened anew, the editor can't remember which numbers it has given. It has to learn from the
    // level itself, where the button may still name the door.
    editor.OpenLevel(editor.LocalLevel, std::make_shared<LevelData>(Level()));
    Paint("Door", {{10.5f, 10.5f}});
    EXPECT_NE(Objects("Door")[0]->id, door);
}

TEST_F(RavuEditorTest, TemplatesOpenTheDoorsOutside) {
    Paint("Door", {{10.5f, 10.5f}});
    Paint("Button", {{14.5f, 12.5f}});
    Paint("Bumper", {{15.5f, 12.5f}});
    const std::vector<int32_t> door{Objects("Door")[0]->id};
    // The door isn't in the group, so the template holds a link to something outside of it. Both a
    // new instance and one that is replaced have to keep that link.
    Link(Objects("Button")[0]->id, door);
    Select({Objects("Button")[0]->id, Objects("Bumper")[0]->id});
    editor.groups->GroupSelection();
    const int32_t group = Objects("Group")[0]->id;
    editor.templates->CreateUserPrefab();
    editor.creation->SelectUserPrefab(Level().userPrefabs[0]);
    TapAt({20.5f, 10.5f});
    Select({group});
    editor.templates->CreateAndReplaceUserPrefab(Level().userPrefabs[0]);
    ASSERT_EQ(Objects("Button").size(), 2u);
    for (const auto& button : Objects("Button")) EXPECT_EQ(LinksOf(*button), door);
}

TEST_F(RavuEditorTest, InstancesFollowTheirTemplate) {
    Paint("Bumper", {{10.5f, 10.5f}});
    Paint("Dasher", {{14.5f, 12.5f}});
    Select({Objects("Bumper")[0]->id, Objects("Dasher")[0]->id});
    editor.groups->GroupSelection();
    editor.templates->CreateUserPrefab();
    ASSERT_EQ(Level().userPrefabs.size(), 1u);
    EXPECT_TRUE(editor.templates->GetUserPrefabSprite(*Level().userPrefabs[0]));
    editor.creation->SelectUserPrefab(Level().userPrefabs[0]);
    TapAt({20.5f, 10.5f});
    EXPECT_EQ(Objects("Dasher").size(), 2u);

    const auto group = Objects("Group")[0];
    // What is painted while a group is active becomes its child: bumper, dasher and now the fan.
    editor.selection->ActiveObjectId = group->id;
    Paint("Fan", {{12.5f, 10.5f}});
    EXPECT_EQ(group->childrenIds.size(), 3u);
    editor.selection->ActiveObjectId = 0;
    Select({group->id});
    // Makes the template anew from the selected group and rebuilds the other instance from it,
    // hence the second fan.
    editor.templates->CreateAndReplaceUserPrefab(Level().userPrefabs[0]);
    EXPECT_EQ(Objects("Fan").size(), 2u);
    EXPECT_EQ(Objects("Group").size(), 2u);
    EXPECT_TRUE(editor.tree->Find(group->id)) << "it keeps its id";
    ExpectGameShowsLevel();
    // The template and its instances change in one step: a single undo takes the fan out of the
    // other instance and leaves the one that was painted.
    editor.Undo();
    EXPECT_EQ(Objects("Fan").size(), 1u);

    editor.templates->DeleteUserPrefab(*Level().userPrefabs[0]);
    // The creation had this template chosen. It must let go of it, or the next tap would place
    // something that was deleted.
    EXPECT_FALSE(editor.creation->ActiveUserPrefab);
    // An object without a template of the catalogue and a picture that can't be read: there is
    // still a sprite to show, and placing it adds nothing.
    RavuUserPrefab broken;
    broken.objectDatas.push_back(std::make_shared<RavuObjectData>());
    broken.thumbnail = {1, 2, 3};
    EXPECT_TRUE(editor.templates->GetUserPrefabSprite(broken));
    const size_t count = Level().objects.Count();
    editor.creation->CreateUserPrefabObject(broken, {}, 1, 1, 0);
    EXPECT_EQ(Level().objects.Count(), count);
}

// Other instances have others for the same objects, which scripts and buttons name.
TEST_F(RavuEditorTest, InstancesKeepWhoIsWho) {
    // The stroke fills five cells, so there are five doors, and the objects after them get higher
    // ids.
    Paint("Door", {{10.5f, 10.5f}, {12.5f, 10.5f}, {14.5f, 10.5f}});  // with numbers that templates have, too
    Paint("Button", {{20.5f, 12.5f}});
    Paint("Bumper", {{21.5f, 12.5f}});
    Paint("Dasher", {{22.5f, 12.5f}});
    Paint("Fan", {{23.5f, 12.5f}});
    Select(
        {Objects("Button")[0]->id, Objects("Bumper")[0]->id, Objects("Dasher")[0]->id,
         Objects("Fan")[0]->id});
    editor.groups->GroupSelection();
    const int32_t group = Objects("Group")[0]->id;
    editor.templates->CreateUserPrefab();
    editor.creation->SelectUserPrefab(Level().userPrefabs[0]);
    TapAt({40.5f, 10.5f});

    // All but the button, which is what changes.
    const auto ids = [&] {
        std::vector<int32_t> found;
        // The dasher isn't in this list since it is deleted below. The ids are sorted because only
        // their set counts, not the order in which instances are rebuilt.
        for (const char* kind : {"Group", "Button", "Bumper", "Fan"}) {
            for (const auto& object : Objects(kind)) found.push_back(object->id);
        }
        std::ranges::sort(found);
        return found;
    };
    const std::vector<int32_t> before = ids();
    std::vector<int32_t> doors;
    for (const auto& door : Objects("Door")) doors.push_back(door->id);
    editor.selection->ActiveObjectId = group;
    Link(Objects("Button")[0]->id, doors);
    // The children stand in the order in which they were painted: button, bumper, dasher, fan. So
    // the index 2 is the dasher.
    Select({editor.tree->Find(group)->childrenIds[2]});  // the dasher makes room for another object
    editor.groups->DeleteSelection();
    Paint("Grabber", {{22.5f, 12.5f}});
    editor.selection->ActiveObjectId = 0;
    // The first instance has lost its dasher, so the one found here is that of the other instance.
    // It goes with the replacement, and the grabber that comes in its place must not get its id.
    const int32_t deleted = Objects("Dasher")[0]->id;
    Select({group});
    editor.templates->CreateAndReplaceUserPrefab(Level().userPrefabs[0]);
    // The other instance was rebuilt, yet group, button, bumper and fan kept their ids in both, so
    // whatever names them still finds the same objects.
    EXPECT_EQ(ids(), before);
    ASSERT_EQ(Objects("Grabber").size(), 2u);
    for (const auto& grabber : Objects("Grabber")) EXPECT_NE(grabber->id, deleted);
    for (const auto& button : Objects("Button")) EXPECT_EQ(LinksOf(*button), doors);
}

// Also when the copy lies below it.
TEST_F(RavuEditorTest, NoCopyInAnInstanceTakesTheRoleOfWhatItWasMadeFrom) {
    Paint("Bumper", {{20.5f, 12.5f}});
    Paint("Fan", {{23.5f, 12.5f}});
    const int32_t bumper = Objects("Bumper")[0]->id;
    Select({bumper, Objects("Fan")[0]->id});
    editor.groups->GroupSelection();
    const int32_t group = Objects("Group")[0]->id;
    editor.templates->CreateUserPrefab();
    editor.creation->SelectUserPrefab(Level().userPrefabs[0]);
    TapAt({40.5f, 10.5f});
    const int32_t other = Objects("Bumper")[1]->id;

    editor.selection->ActiveObjectId = group;
    Select({bumper});
    // Leaves the copy selected, so the impulse and the new order below are those of the copy. The
    // original stays without an impulse.
    editor.clipboard->Duplicate();
    editor.properties->ApplyProperty(*Prefab("Bumper")->FindProperty(IMPULSE), 5.0f, true);
    // Now the copy stands before the original. If instances were matched by order, the old bumper
    // of the other instance would get the impulse of 5.
    editor.groups->OrderBottom();
    editor.selection->ActiveObjectId = 0;
    Select({group});
    editor.templates->CreateAndReplaceUserPrefab(Level().userPrefabs[0]);
    // The original and its copy in both instances.
    EXPECT_EQ(Objects("Bumper").size(), 4u);
    EXPECT_EQ(editor.tree->Find(other)->GetFloatProperty(IMPULSE, 0), 0) << "that of the copy";
}

// A lamp that was put into a house.
TEST_F(RavuEditorTest, UnlinkingAnInstanceLeavesThoseInIt) {
    const auto makeTemplate = [&](std::string_view kind, Vector2 place) {
        Paint(kind, {place});
        Select({Objects(kind)[0]->id});
        editor.groups->GroupSelection();
        editor.templates->CreateUserPrefab();
        // The new group is still selected, alone, so this is its id.
        return *editor.selection->Selection.begin();
    };
    // The lamp is made first, so its template is the one with the index 0 in the calls below.
    const int32_t lamp = makeTemplate("Bumper", {10.5f, 10.5f}), house = makeTemplate("Fan", {20.5f, 10.5f});
    editor.selection->ActiveObjectId = house;
    editor.creation->SelectUserPrefab(Level().userPrefabs[0]);
    TapAt({22.5f, 10.5f});
    editor.selection->ActiveObjectId = 0;
    Select({house});
    // The house no longer follows its template, but the lamp in it has to go on following its own.
    editor.templates->UnlinkUserPrefab();

    editor.selection->ActiveObjectId = lamp;
    Paint("Dasher", {{12.5f, 10.5f}});
    editor.selection->ActiveObjectId = 0;
    Select({lamp});
    editor.templates->CreateAndReplaceUserPrefab(Level().userPrefabs[0]);
    EXPECT_EQ(Objects("Dasher").size(), 2u) << "in both lamps";
}

// --- One thing at a time ----------------------------------------------------------------------------------

TEST_F(RavuEditorTest, NothingElseEditsDuringAGesture) {
    Paint("Bumper", {{10.5f, 10.5f}});
    editor.ChangeMode(SELECT, false);
    Press({10.5f, 10.3f});
    Drag({12.5f, 10.3f});
    // The drag has begun to move the bumper. Until the release, the deletion, the undo and the
    // selection below must do nothing.
    ASSERT_EQ(editor.Mode, MOVE);
    editor.groups->DeleteSelection();
    editor.Undo();
    editor.selection->SelectAll();
    EXPECT_EQ(Objects("Bumper").size(), 1u);
    Release({12.5f, 10.3f});
    // The finger went two cells to the right, and the attempts in between have left no trace.
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(12.5f, 10.5f));
    editor.Undo();
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(10.5f, 10.5f));

    // Another finger on the buttons of the modes ends it.
    Choose("Bumper");
    Press({20.5f, 10.5f});
    // Ends the stroke after its first bumper. The drag and the release that follow belong to no
    // gesture any more and place nothing.
    editor.ChangeMode(SELECT, false);
    Drag({24.5f, 10.5f});
    Release({24.5f, 10.5f});
    EXPECT_EQ(Objects("Bumper").size(), 2u);
    EXPECT_TRUE(editor.MayEdit());
    editor.Undo();
    EXPECT_EQ(Objects("Bumper").size(), 1u);

    // What an earlier press has hit doesn't move, nor what is deleted under the finger.
    TapAt({10.5f, 10.3f});
    editor.ChangeToCameraPan();
    Press({20.5f, 10.3f});
    editor.ChangeMode(SELECT, false);
    Drag({22.5f, 10.3f});
    Release({22.5f, 10.3f});
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(10.5f, 10.5f));
    Select({Objects("Bumper")[0]->id});
    Press({10.5f, 10.3f});
    // No drag has begun since the press, so here the deletion takes effect, unlike above. The drag
    // must then cope with an object that is gone.
    editor.groups->DeleteSelection();
    Drag({12.5f, 10.3f});
    Release({12.5f, 10.3f});
    editor.Undo();
    EXPECT_EQ(Objects("Bumper").size(), 1u);

    // A drag that never ends: the step is complete when the level is left.
    Press({10.5f, 10.3f});
    // There is no release on purpose: going to the menu has to finish the move, in memory and in
    // the file.
    Drag({12.5f, 10.3f});
    Screens::Instance().OpenMenu();
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(12.5f, 10.5f));
    EXPECT_EQ(Load()->objects.At(Objects("Bumper")[0]->id)->pos, Vector2(12.5f, 10.5f));
}

TEST_F(RavuEditorTest, AnEditOfAPanelEndsBeforeAnythingElse) {
    Paint("Bumper", {{10.5f, 10.5f}});
    Select({Objects("Bumper")[0]->id});
    SelectionEdit edit;
    // From here on the panel's changes belong to one open edit, until it is committed or something
    // else ends it.
    ASSERT_TRUE(edit.Start(editor, "editor_change_move_objects"));
    editor.properties->ApplyPosX(5, true);
    // Ends the open edit as a step of its own and then deletes, so the commit after it has nothing
    // left to do. Two undos take back first the deletion and then the move.
    editor.groups->DeleteSelection();
    EXPECT_FALSE(edit.IsOpen());
    edit.Commit();
    editor.Undo();
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(15.5f, 10.5f));
    editor.Undo();
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(10.5f, 10.5f));
    // Nobody is editing the bumper now, and ending what was never begun is an error of the caller.
    EXPECT_THROW(editor.history->EndEditObject(*Objects("Bumper")[0]), ArgumentError);

    // Also before a setting of the level.
    ASSERT_TRUE(edit.Start(editor, "editor_change_move_objects"));
    editor.properties->ApplyPosX(5, true);
    const LevelSettings before(*editor.LocalLevel, Level());
    Level().theme = "halloween";
    // The open move becomes a step before that of the settings. One undo therefore brings back the
    // theme alone, and the bumper stays at 15.5.
    editor.RegisterSettingsChange(before);
    EXPECT_FALSE(edit.IsOpen());
    editor.Undo();
    EXPECT_EQ(Level().theme, "mountains");
    EXPECT_EQ(Objects("Bumper")[0]->pos, Vector2(15.5f, 10.5f));
}

TEST_F(RavuEditorTest, LinksAndPlacesArePicked) {
    Paint("Door", {{10.5f, 10.5f}, {12.5f, 10.5f}});
    const auto doors = Objects("Door");
    std::vector<int32_t> picked;
    // The stroke has placed three doors. The picking starts with the first and with 999, which
    // doesn't exist.
    editor.picking->StartLinkSelection({doors[0]->id, 999}, 1, [&](const auto& ids) { picked = ids; });
    editor.picking->SelectLinkAdditive = true;
    TapAt({12.5f, 10.5f});
    editor.Undo();
    editor.groups->DeleteSelection();
    editor.picking->SaveLinkSelection();
    // The third door alone, although the picking is additive: the first had to make room and the
    // unknown id was dropped. Neither the undo nor the deletion has had an effect meanwhile.
    EXPECT_EQ(picked, std::vector<int32_t>{doors[2]->id});
    EXPECT_EQ(editor.Mode, SELECT);

    Vector2 place;
    editor.picking->StartPosSelection({1, 1}, [&](Vector2 pos) { place = pos; });
    // The tap is in the cell from (7, 8) to (8, 9), and its middle is what the callback gets.
    TapAt({7.2f, 8.9f});
    editor.picking->SavePosSelection();
    EXPECT_NEAR(place.x, 7.5f, 0.001f);
    EXPECT_NEAR(place.y, 8.5f, 0.001f);
}

TEST_F(RavuEditorTest, SettingsComeBackOneByOne) {
    const LevelSettings before(*editor.LocalLevel, Level());
    editor.LocalLevel->name = "Deep blue";
    Level().theme = "halloween";
    editor.RegisterSettingsChange(before);
    // Written without a step. An undo that put back all the settings from before would lose this
    // time, so it may touch only what its step has changed.
    editor.LocalLevel->authorTime = 12345;  // a test play since then
    editor.Undo();
    EXPECT_EQ(editor.LocalLevel->name, "New level");
    EXPECT_EQ(Level().theme, "mountains");
    EXPECT_EQ(editor.LocalLevel->authorTime, 12345);
    editor.Redo();
    EXPECT_EQ(editor.LocalLevel->name, "Deep blue");
}

TEST_F(RavuEditorTest, LayersMoveAcrossTheCharacters) {
    const int32_t back = Level().layers[0]->id, front = Level().layers[1]->id;
    // A new layer of the background comes after the old one and before the foreground: back,
    // added, front.
    const int32_t added = editor.layers->CreateLayer(ObjectSortingLayer::BACKGROUND)->id;
    EXPECT_EQ(Level().layers[1]->id, added);
    editor.layers->LayerOrderUp(added);
    // The first move up only crosses the characters: the layer keeps its place in the list but is
    // now in the foreground. The second one changes places with the front layer.
    EXPECT_EQ(Level().layers[1]->sortingLayer, ObjectSortingLayer::FOREGROUND);
    editor.layers->LayerOrderUp(added);
    EXPECT_EQ(Level().layers[1]->id, front);
    // Changes nothing and must not count as a step, see the number of undos below.
    editor.layers->LayerOrderDown(back);  // it is the last one already
    editor.layers->DeleteLayer(back);
    EXPECT_EQ(Level().objects.Count(), 0u);
    // Creation, two moves and the deletion. If the useless move had made a step, too, the added
    // layer would still be there.
    for (int n = 0; n < 4; ++n) editor.Undo();
    EXPECT_EQ(Level().objects.Count(), 2u);
    EXPECT_EQ(Level().layers.size(), 2u);
    EXPECT_EQ(Level().GetActiveRavuLayer()->id, back);
    ExpectGameShowsLevel();
}

// --- Whatever an author does ------------------------------------------------------------------------------

// Edits, undos, redos, saves, loads and kills by chance. BRASTEL_TRIAL=100000 makes it a long one.
class RavuEditorTrial : public RavuEditorTest {
protected:
    // Hides that of the base class, which would open a window.
    static void SetUpTestSuite() {
        ShellFixture::SetUpTestSuite();
    }  // nothing is drawn: that would take most of the time
    // From 0 to end - 1, and end must be more than 0. The remainder is taken by hand because the
    // standard fixes the numbers of the generator but not those of its distributions.
    int Any(int end) { return int(chance() % unsigned(end)); }
    // From -8 to 21.75 and from -4 to 15.75 in quarters, so that some places lie exactly on the
    // border between cells.
    Vector2 AnyPlace() { return {float(Any(120)) / 4 - 8, float(Any(80)) / 4 - 4}; }
    // One in four of the objects at the top, or, in one of four cases, the children of the last
    // group instead. It may well select nothing, which the edits have to stand, too.
    void SelectSome() {
        editor.selection->ActiveObjectId = 0;
        editor.selection->Selection.Clear();
        for (const auto& [id, object] : Level().objects) {
            if (object->parentId == 0 && Any(4) == 0) editor.selection->Selection.Add(id);
        }
        if (Any(4) == 0) {
            // Each turn overwrites the one before, so the last group stays. Without groups it
            // remains 0.
            for (const auto& group : Objects("Group")) editor.selection->ActiveObjectId = group->id;
            editor.selection->Selection.Clear();
            if (const auto group = editor.tree->Find(editor.selection->ActiveObjectId)) {
                for (int32_t id : group->childrenIds) editor.selection->Selection.Add(id);
            }
        }
        editor.RegisterSelectionChange();
        editor.selection->UpdateSelection();
    }

    void UseThreeFingers() {
        static constexpr RavuEditorMode MODES[] = {CAMERA_PAN, SELECT, ERASE, CREATE, BRUSH};
        Choose("Terrain");
        editor.ChangeMode(MODES[Any(5)], false);
        bool isDown[3] = {};
        // Twelve turns of chance; after them no finger comes down any more, and the loop goes on
        // until the last one is lifted.
        for (int n = 0; n < 12 || isDown[0] || isDown[1] || isDown[2]; ++n) {
            const int finger = Any(3);
            if (!isDown[finger] && n < 12) {
                Press(AnyPlace(), finger);
                isDown[finger] = true;
            } else if (isDown[finger]) {
                Drag(AnyPlace(), finger);
                if (Any(2) == 0) Release(AnyPlace(), finger);
                // A change of the mode can end a gesture while its finger is still down. The
                // editor is asked whether it still knows the finger, or the loop would go on with
                // one that counts no more.
                isDown[finger] = editor.canvas->IsValidPointer(At({}, finger)) && isDown[finger];
            }
            if (Any(8) == 0) editor.ChangeMode(MODES[Any(5)], false);
        }
        // The fingers may have moved the view far away, while the places chosen by chance lie
        // around the origin.
        editor.canvas->PlaceCamera({});
    }

    void EditByChance() {
        static constexpr const char* KINDS[] = {"Terrain", "Terrain", "Ice",    "Bumper", "Button",
                                                "Door",    "Text",    "Square", "Area",   "Particles"};
        const Vector2 from = AnyPlace();
        // Painting has four of the nineteen cases and erasing two, as they give the other edits
        // something to work on. Several cases take the selection as the last edit left it.
        switch (Any(19)) {
            case 0:
            case 1:
            case 2:
            case 3:
                // One, three or five cells wide.
                editor.PlaceSize = 1 + 2 * Any(3);
                Choose(KINDS[Any(10)]);
                return Stroke({from, from + Vector2(float(Any(4)), float(Any(3)))});
            case 4:
            case 5:
                editor.ChangeMode(ERASE, false);
                return Stroke({from, from + Vector2(float(Any(6)), float(Any(6)))});
            case 6:
                SelectSome();
                return editor.groups->GroupSelection();
            case 7:
                return editor.groups->UngroupSelection();
            case 8:
                // Duplicating can double the level each time, so it stops at 150 objects to keep
                // the rounds short. The same holds for pasting and for templates.
                if (Level().objects.Count() < 150) editor.clipboard->Duplicate();
                return;
            case 9:
                if (Any(2) == 0) return editor.clipboard->Copy();
                if (Level().objects.Count() < 150) editor.clipboard->Paste();
                return;
            case 10:
                SelectSome();
                return editor.groups->DeleteSelection();
            case 11:
                return Any(2) == 0 ? editor.groups->OrderDown() : editor.groups->OrderTop();
            case 12:
                return editor.groups->CenterPivot();
            case 13: {
                SelectionEdit edit;
                // Starting fails where there is nothing to edit now. Otherwise the scale, from 0.5
                // to 2, and the turn by a multiple of 45 degrees belong to one edit.
                if (!edit.Start(editor, "editor_change_scale_objects")) return;
                editor.properties->ApplyScale(0.5f + float(Any(4)) / 2, false, false);
                return editor.properties->ApplyRotation(float(Any(8) * 45), true, true);
            }
            case 14: {
                // Comes before the choice of a layer: even if the last one was deleted, there is
                // one again, and Any isn't called with 0.
                if (Level().layers.size() < 5) editor.layers->CreateLayer(ObjectSortingLayer(Any(2)));
                const int32_t layerId = Level().layers[size_t(Any(int(Level().layers.size())))]->id;
                if (Any(3) == 0) return editor.layers->DeleteLayer(layerId);
                editor.layers->SetActiveLayer(layerId);
                return Any(2) == 0 ? editor.layers->LayerOrderUp(layerId)
                                   : editor.layers->LayerOrderDown(layerId);
            }
            case 15:
                SelectSome();
                if (Any(2) == 0) return editor.templates->CreateUserPrefab();
                if (!Level().userPrefabs.empty() && Level().objects.Count() < 150) {
                    editor.templates->ApplyUserPrefab(*Level().userPrefabs.back());
                }
                return;
            case 16: {
                editor.ChangeMode(SELECT, false);
                return Stroke({from, from + Vector2(float(Any(6)), float(Any(6)))});
            }
            case 17:
                return editor.properties->ApplyTag(Any(2) == 0 ? "red" : "");
            case 18:
                return UseThreeFingers();
        }
    }

    // Opens a level full of odd values, selects its objects one by one, edits by chance, takes
    // everything back and plays it. Nothing may crash, and no object may get lost.
    void EditAnyLevel() {
        constexpr float MOST = std::numeric_limits<float>::max(),
                        NONE = std::numeric_limits<float>::quiet_NaN();
        const auto number = [&] {
            static constexpr float ODD[] = {0, 1, -1, 1e-30f, 1e9f, -MOST, MOST, NONE};
            return ODD[Any(8)];
        };
        // The value has the kind that the property expects, and only its content is odd: what is
        // tested is the range, not the type.
        const auto value = [&](RavuPrefabPropertyId id) {
            // Half of the time from -2 to 9, which can name real objects or choices, otherwise one
            // of the two ends of the range.
            const int32_t whole = Any(2) == 0 ? Any(12) - 2 : Any(2) == 0 ? INT32_MAX : INT32_MIN;
            switch (GetKind(id)) {
                case RavuPropertyKind::BOOL:
                    return RavuPropertyValue::Bool(Any(2) == 0);
                case RavuPropertyKind::INT:
                    return RavuPropertyValue::Int(whole);
                case RavuPropertyKind::FLOAT:
                    return RavuPropertyValue::Float(number());
                case RavuPropertyKind::STRING:
                    return RavuPropertyValue::String(std::string(size_t(Any(3) * 400), '<') + "#a");
                case RavuPropertyKind::VECTOR:
                    return RavuPropertyValue::Vector({number(), number()});
                case RavuPropertyKind::COLOR:
                    return RavuPropertyValue::Color(Color(number(), number(), number(), number()));
                case RavuPropertyKind::INT_LIST:
                    return RavuPropertyValue::IntList(
                        std::make_shared<std::vector<int32_t>>(size_t(Any(9)), whole));
                default:
                    return RavuPropertyValue::VectorLists(std::make_shared<Paths>(
                        Any(3), std::vector<Vector2>{{number(), 0}, {1, number()}, {number(), 2}}));
            }
        };
        auto level = LevelData::NewRavuLevel();
        level->gravity = {number(), number()};
        level->theme = "nobody knows";
        level->colorPalette.assign(20, Color(NONE, MOST, -MOST));
        auto brush = std::make_shared<RavuBrush>();
        brush->parts.push_back(std::make_shared<RavuBrushPart>());
        level->brushes = {brush, std::make_shared<RavuBrush>()};
        level->layers[1]->parallaxFactor = {MOST, -1};
        for (const auto& [prefabId, prefab] : GetLevelCatalogue().ravuPrefabs) {
            // Each template comes twice: once with a plain transform in the first layer, and once
            // with odd numbers for it in the second.
            for (int n = 0; n < 2; ++n) {
                auto object = std::make_shared<RavuObjectData>();
                // The level has two objects at first, so this counts from 12 on and never meets
                // the ids 1 and 2.
                object->id = int32_t(level->objects.Count()) + 10;
                object->prefabId = prefabId;
                object->scale = n == 0 ? Vector2(1, 1) : Vector2(number(), number());
                object->pos = n == 0 ? AnyPlace() : Vector2(number(), number());
                object->rotation = n == 0 ? 0 : number();
                for (const RavuPrefabProperty& property : prefab->info->properties) {
                    if (Any(2) == 0) object->properties.Set(property.id, value(property.id));
                }
                level->objects.Set(object->id, object);
                level->layers[size_t(n)]->objectIds.push_back(object->id);
            }
        }
        auto entry = std::make_shared<LocalLevel>();
        entry->id = level->id;
        editor.OpenLevel(entry, level);
        runtime.RunFrame(0.02);
        // A copy, taken after the level was opened, because the edits below change the list
        // itself.
        const std::vector<int32_t> ids(level->layers[0]->objectIds);
        for (int32_t id : ids) {
            Select({id});
            // A frame for each selection, so that what belongs to it is brought up to date with
            // the odd values.
            runtime.RunFrame(0.001);
        }
        editor.selection->SelectAll();
        editor.groups->GroupSelection();
        editor.properties->ApplyRotation(30, true, true);
        editor.groups->UngroupSelection();
        for (int n = 0; n < 40; ++n) EditByChance();
        while (editor.CanUndo()) editor.Undo();
        runtime.RunFrame(0.02);
        // With N templates the first layer has N + 2 objects, as the two of the new level lie
        // there, too. The level has 2N + 2, which is twice that less 2.
        EXPECT_EQ(level->objects.Count(), ids.size() * 2 - 2);
        editor.SavePendingLevel();
        editor.PlayLevel();
        Wait(1);
        EXPECT_TRUE(GameScreen::Instance().IsOpen());
        Screens::Instance().OpenRavuEditor(entry, level);
    }

    // The default is 400. Text that isn't a number gives 0, so a test that needs at least one
    // round has to see to it itself.
    static int Rounds() {
        const char* wanted = std::getenv("BRASTEL_TRIAL");
        return wanted ? std::atoi(wanted) : 400;
    }

    // A fixed seed and a new generator for each test: whatever fails fails again in the same
    // round.
    std::mt19937 chance{20260101};
};

TEST_F(RavuEditorTrial, NoEditIsEverLost) {
    const int rounds = Rounds();
    std::map<size_t, Bytes> states = {{0, Stored()}};  // by the number of steps in force
    auto check = [&](const char* what) {
        // A number of steps that is new gets its state noted. A known one must give the same bytes
        // again, whether it was reached by an undo, a redo or an edit that did nothing.
        const auto [known, isNew] = states.try_emplace(editor.history->Applied(), Stored());
        EXPECT_TRUE(isNew || known->second == Stored()) << "after " << what;
    };
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        SCOPED_TRACE("round " + std::to_string(round));
        const size_t before = editor.history->Applied();
        const int kind = Any(20);
        if (kind < 10) {
            EditByChance();
            // A new edit drops what could be redone. After an undo from step 5 to 3, an edit leads
            // to another step 4, so the states noted for 4 and 5 no longer hold.
            if (editor.history->Applied() > before) states.erase(states.upper_bound(before), states.end());
            check("an edit");
        } else if (kind < 15) {
            editor.Undo();
            check("undo");
        } else if (kind < 18) {
            editor.Redo();
            check("redo");
        } else if (kind == 18) {
            Wait(1.1);
            // Compared with the templates this time, for the file has to hold them as well.
            EXPECT_TRUE(Written(*Load()) == Written(Level())) << "the file";
        } else {
            const bool couldRedo = editor.CanRedo();
            editor.PlayLevel();
            if (!GameScreen::Instance().IsOpen()) continue;  // it has no start
            Screens::Instance().OpenRavuEditor(editor.LocalLevel, editor.LevelData);
            EXPECT_EQ(editor.CanRedo(), couldRedo);
            // Starting a test run may itself add a step, for example when it ends something that
            // was still open. Then the states above are outdated, as after an edit.
            if (editor.history->Applied() > before) states.erase(states.upper_bound(before), states.end());
            check("a test run");
        }
        if (round % 10 == 0) ExpectGameShowsLevel();
        // The numbers of the steps serve as keys, so they must not shift. At a hundred steps the
        // level is opened anew, and the states start again at 0 with it. By chance this also
        // happens earlier.
        if (editor.history->Count() == 100 || Any(200) == 0) {
            editor.OpenLevel(editor.LocalLevel, std::make_shared<LevelData>(Level()));
            states = {{0, Stored()}};
        }
    }
}

// Whatever was edited, and in which order.
TEST_F(RavuEditorTrial, AuthorsTryWhatOthersWillPlay) {
    using namespace Scripts;
    const auto level = LevelData::NewRavuLevel();
    const auto script = std::make_shared<RavuScript>();
    // At the start the script puts what is tagged red at a height of 20, somewhere between -20 and
    // 20, so the run depends on the tags and on random numbers of the game.
    script->activations.push_back(Create(Trigger::LEVEL_START));
    Add<MoveRavuScriptAction>(
        script->actions,
        {{"targetObjects", Of(OBJECT_SET_OBJECTS_WITH_TAG, {Text("red")})},
         {"position", Of(VECTOR_VALUES, {Of(FLOAT_RANDOM, {Float(-20), Float(20)}), Float(20)})},
         {"duration", Float(0)}});
    level->ravuScripts.Set(script->id, script);
    const auto entry = std::make_shared<LocalLevel>();
    entry->id = level->id;
    // The level didn't come from the editor, so its entry has to be put into the list of local
    // levels by hand.
    LocalData::Instance().GetLocalLevelList().localLevels.push_back(entry);
    editor.OpenLevel(entry, level);

    // Ten rounds at the default of 400, and 2500 for a trial of 100000.
    for (int rounds = std::max(10, Rounds() / 40); rounds > 0 && !HasFailure(); --rounds) {
        SCOPED_TRACE("round " + std::to_string(rounds));
        for (const char* kind : {"Circle outline", "Cross", "Square"}) {
            Paint(kind, {AnyPlace()});
            // The newest of its kind, as there may be others from earlier rounds.
            Select({Objects(kind).back()->id});
            editor.properties->ApplyProperty(
                *Prefab(kind)->FindProperty(PHYSICS_TYPE), int32_t(PhysicsType::DYNAMIC), true);
            editor.properties->ApplyTag(Any(2) == 0 ? "red" : "");
            SelectionEdit edit;
            edit.Start(editor, "editor_change_scale_objects");
            editor.properties->ApplyScale(float(1 + Any(8)), false, false);
        }
        for (int n = 0; n < 10; ++n) EditByChance();
        ExpectTestRunOfTheFile(editor);
    }
}

// Whoever tidies up a level keeps the time in which it was finished.
TEST_F(RavuEditorTrial, GroupsAreNoOtherCourse) {
    editor.GridSnapping = false;
    std::vector<int32_t> ids;
    // The order matters, since the objects are named by their index below: 0 and 5 are terrain, 1
    // the ice, 2 the bumper, 6 the door, 7 the button and 8 the square.
    for (const char* kind :
         {"Terrain", "Ice", "Bumper", "Spikes", "Fan", "Terrain", "Door", "Button", "Square"}) {
        // Uneven places off the grid, so that grouping and ungrouping really have to round their
        // numbers.
        Paint(kind, {{float(Any(10000)) / 37 - 100, float(Any(10000)) / 61 - 50}});
        RavuObjectData& object = *Objects(kind).back();
        // Half of them aren't turned at all, the others by tenths of a degree.
        object.rotation = float(Any(2) * Any(3600)) / 10;
        object.scale = object.scale * (1 + float(Any(100)) / 77);
        ids.push_back(object.id);
    }
    editor.selection->ClearSelection();
    Link(ids[7], {ids[6]});
    using namespace Scripts;
    const auto script = std::make_shared<RavuScript>();
    RavuScriptActionList& actions = script->actions;
    // The namespace is spelled out because the fixture has an Objects of its own, which would be
    // found first.
    Add<ActivateRavuScriptAction>(actions, {{"targetObjects", Scripts::Objects({ids[6]})}});
    Add<SetEnabledRavuScriptAction>(actions, {{"targetObjects", Scripts::Objects({ids[0], ids[8]})}});
    Add<MoveRavuScriptAction>(actions, {{"targetObjects", AnObject(ids[1])}, {"global", Bool(true)}});
    // The script reads where an object is. Within a group its stored position is another one than
    // in the level, so this has to come out the same in spite of it.
    const auto here = Of(VECTOR_OBJECT_POS, {Of(OBJECT_TARGET_OBJECT)});
    Add<MoveRavuScriptAction>(
        actions, {{"targetObjects", AnObject(ids[2])}, {"position", Of(VECTOR_ADD, {here, Vector(5, 0)})}});
    Add<ScaleRavuScriptAction>(actions, {{"targetObjects", AnObject(ids[5])}});

    for (const bool isScripted : {false, true}) {
        if (isScripted) Level().ravuScripts.Set(1, script);
        // Taken after the script was added, so each half is compared with its own beginning.
        const std::string hash = GetCourseHash(Level());
        // Grouping computes positions anew and may round them, which must still count as the same
        // course, while the small changes below must not.
        const auto isSame = [&] { return IsSameCourse(GetCourseHash(Level()), hash); };
        for (int round = 0; round < 150 && !HasFailure(); ++round) {
            SCOPED_TRACE("round " + std::to_string(round));
            SelectSome();
            const int kind = Any(8);
            if (kind < 3) editor.groups->GroupSelection();
            if (kind == 3 || kind == 4) editor.groups->UngroupSelection();
            if (kind == 5) editor.groups->OrderTop();
            if (kind == 6) editor.Undo();
            if (kind == 7) editor.Redo();
            EXPECT_TRUE(isSame());

            // But not what can be noticed in a run.
            const auto changed = editor.tree->Find(ids[size_t(Any(isScripted ? 9 : 6))]);
            // The record is changed past the history, so it is kept here as a whole and put back
            // at the end of the round.
            const RavuObjectData before = *changed;
            switch (Any(5)) {
                case 0:
                    // A twentieth of a cell, like the two percent and the one degree below, is
                    // little, but far more than rounding can do.
                    changed->pos.x += 0.05f;
                    break;
                case 1:
                    changed->scale.y *= 1.02f;
                    break;
                case 2:
                    changed->rotation += 1;
                    break;
                case 3:
                    changed->properties.Set(KILLER, RavuPropertyValue::Bool(true));
                    break;
                case 4:
                    // An object that moves into a hidden layer is no longer there for the player.
                    changed->layerId = Level().layers[0]->id;
                    Level().layers[0]->hidden = true;
                    break;
            }
            EXPECT_FALSE(isSame()) << "object " << changed->id;
            // Done in every case, as it changes nothing where the layer wasn't hidden.
            Level().layers[0]->hidden = false;
            *changed = before;
        }
        while (editor.CanUndo() && !Objects("Group").empty()) editor.Undo();
    }
}

// Levels of strangers say anything: they can be looked at, mended and tried all the same.
TEST_F(RavuEditorTrial, AnyLevelCanBeEdited) {
    // One level at the default of 400, and 250 for a trial of 100000.
    for (int rounds = std::max(1, Rounds() / 400); rounds > 0; --rounds) EditAnyLevel();
}

}
