// The tile editor, as an author uses it: with taps and drags on the level, and with its panels.
#include <gmock/gmock.h>

#include <random>

#include "engine/controls/TextField.h"
#include "engine/renderers/TileMap.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/NumberInput.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/EditorUI.h"
#include "src/features/editor/tiles/scripts/GameScriptListUI.h"
#include "src/features/editor/tiles/scripts/GameScriptUI.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "tests/client/session/ShellFixture.h"
#include "tests/engine/OffScreen.h"
#include "tests/features/TestRun.h"

namespace Brastel {

using testing::ElementsAre;

// Opens the editor on a new level for each test and works it through made-up pointer events,
// direct calls and the panels' own controls. The brush starts at one cell, centred, so a test that
// needs another size or alignment sets it itself. The editor is found again in the running scenes,
// and the destructor goes back to the menu.
class TileEditorTest : public ShellFixture {
protected:
    static void SetUpTestSuite() {
        OffScreenWindow();  // whatever is edited is drawn
        ShellFixture::SetUpTestSuite();
    }
    TileEditorTest() {
        Screens::Instance().OpenEditor();
        editor.NewLevel();
        editor.placing->PlaceSize = 1;
        editor.placing->TileAlignment = TileAlignment::CENTER;
        runtime.RunFrame(0.001);
    }
    ~TileEditorTest() override { Screens::Instance().OpenMenu(); }

    // To the open script. Gives the rows of its properties.
    std::vector<GameScriptActionPropertyItem*> AddAction(GameScriptActionType type) {
        // The type's number serves as the index in the dropdown, which OnClickAddAction then
        // reads. The frames in between let the new item and its rows come into being before they
        // are looked up. Use it on a script without other actions, as it opens a single item of
        // the container.
        Seen("actionTypeDropdown")->Get<Dropdown>()->SetIndexWithoutNotify(int(type));
        Dialogs::Get<GameScriptUI>().OnClickAddAction();
        runtime.RunFrame(0.001);
        Seen("actionContainer")->GetInTree<GameScriptActionItem>()->OnClickToggleProperties();
        runtime.RunFrame(0.001);
        std::vector<GameScriptActionPropertyItem*> rows;
        Seen("actionContainer")->CollectInTree(rows);
        return rows;
    }

    static EditorScreen& Editor() {
        return *Runtime::Current().Scenes().front()->Root().GetInTree<EditorScreen>(true);
    }
    static const Tile& Kind(std::string_view name) {
        for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
            if (tile->name == name) return *tile;
        }
        // A misspelt name ends the test with that name instead of handing out a null tile.
        throw MissingValueError("no tile " + std::string(name));
    }
    LevelData& Level() { return *editor.LevelData; }
    std::vector<Vector2Int> Selected() {
        return {editor.selection->Cells.begin(), editor.selection->Cells.end()};
    }

    // With a finger, from the middle of one cell over others.
    void Draw(std::initializer_list<Vector2Int> cells) {
        // The pointer goes down on the first cell, is dragged straight to each further one and is
        // lifted at the last, with an update after each step but the lifting. A cell where the
        // pointer already is gets no drag event, so a list of one cell is a plain tap.
        PointerEvent event;
        const auto at = [&](Vector2Int cell) { return editor.canvas->GetScreenPos(CellCenter(cell)); };
        event.position = at(*cells.begin());
        editor.OnPointerDown(event);
        editor.Update();
        for (Vector2Int cell : cells) {
            if (event.position == at(cell)) continue;
            event.position = at(cell);
            editor.OnDrag(event);
            editor.Update();
        }
        editor.OnPointerUp(event);
    }
    void Place(std::string_view kind, std::initializer_list<Vector2Int> cells) {
        editor.placing->SelectTile(Kind(kind), false);
        // Each cell is a stroke of its own, and so a step of its own for undo. Saws placed at {5,
        // 5} and {7, 5} leave {6, 5} empty, which a single drag would not.
        for (Vector2Int cell : cells) Draw({cell});
    }
    void Select(std::initializer_list<Vector2Int> cells) {
        editor.ChangeMode(EditorMode::SELECT, false);
        // The cells are written directly, past the pointer handling, so the change has to be
        // announced by hand. The frame afterwards lets the panels follow before a test looks into
        // them.
        editor.selection->Cells = cells;
        editor.selection->RegisterSelectionChange();
        runtime.RunFrame(0.001);
    }
    // For cells that hold an object. Take a copy, as of the id, when the old value is to be
    // compared after an edit.
    const ObjectTileData& ObjectAt(Vector2Int cell) { return *Level().objectTiles.At(cell); }
    static std::vector<Vector2Int> CellsOf(const auto& map) {
        std::vector<Vector2Int> cells;
        for (const auto& [cell, value] : map) cells.push_back(cell);
        return cells;
    }

    // The game shows what the level has, and nothing else.
    void ExpectGameLikeLevel() {
        StoredLevelData& level = Level();
        // Each picture of a tile has its own map. A cell whose tile is missing or has no picture
        // there must be null in the map, so a leftover fails just like a gap. The comparison
        // covers cells -30 to 29 both ways; keep edits within that square. A failed ASSERT leaves
        // this helper, but the calling test goes on.
        for (const TilePicture& picture : TILE_PICTURES) {
            const TileMap& map = *((*editor.game).*picture.map);
            for (int x = -30; x < 30; ++x) {
                for (int y = -30; y < 30; ++y) {
                    const GenericTileData* data = (level.*TILE_LAYERS[picture.layer]).Find({x, y});
                    const Tile* tile = data ? GetLevelCatalogue().FindTile(data->tileId) : nullptr;
                    const auto wanted = tile ? picture.Of(*tile) : nullptr;
                    ASSERT_EQ(map.Tile({x, y}), wanted.get())
                        << x << " " << y << " in layer " << picture.layer;
                }
            }
        }
        // The equal counts rule out surplus entities, which the loop below would not notice, as it
        // goes through the level's objects alone.
        ASSERT_EQ(editor.game->entities.size(), level.objectTiles.Count());
        for (const auto& [cell, data] : level.objectTiles) {
            const Entity* entity = editor.game->GetTileEntity(cell);
            ASSERT_TRUE(entity);
            ASSERT_EQ(entity->id, data->entityId);
            ASSERT_TRUE(editor.gameRenderer->GetEntityView(*entity));
        }
    }

    EditorScreen& editor = Editor();
};

// --- Tiles ------------------------------------------------------------------------------------------------

TEST_F(TileEditorTest, PlacesAndErasesSquares) {
    // The size is 3, yet the finish must take a single cell: its neighbour {11, 0} stays empty.
    editor.placing->PlaceSize = 3;
    Place("Finish", {{10, 0}});
    EXPECT_TRUE(Level().objectTiles.Has({10, 0})) << "one that has no size";
    EXPECT_FALSE(Level().objectTiles.Has({11, 0}));

    editor.placing->TileAlignment = TileAlignment::BOTTOM_LEFT;
    Place("Spikes", {{6, 6}});
    // Nine spikes from the square of 3 by 3, the finish, and one object that the new level had
    // from the start.
    EXPECT_THAT(CellsOf(Level().objectTiles), testing::SizeIs(2 + 9));
    // The square around {6, 6} reaches from 5 to 7 both ways. Its cells are filled column by
    // column from below, so {5, 6} gets the id right after that of {5, 5}.
    EXPECT_EQ(ObjectAt({5, 5}).offset, Vector2(-0.5f, -0.5f));
    EXPECT_EQ(ObjectAt({5, 6}).entityId, ObjectAt({5, 5}).entityId + 1);

    // However fast the finger is.
    editor.placing->PlaceSize = 1;
    editor.placing->SelectTile(Kind("Terrain"), false);
    // A single drag event jumps twelve cells, so {-15, 8} has terrain only if the cells in between
    // are filled in.
    Draw({{-20, 8}, {-8, 8}});
    EXPECT_TRUE(Level().terrainTiles.Has({-15, 8}));
    editor.placing->PlaceSize = 3;

    // Ice takes the place of terrain, and terrain that of ice.
    Place("Terrain", {{-6, 0}});
    Place("Ice", {{-6, 0}});
    EXPECT_EQ(editor.game->terrainTilemap->Tile({-6, 0}), nullptr);
    Place("Terrain", {{-6, 0}});
    EXPECT_EQ(editor.game->iceTilemap->Tile({-6, 0}), nullptr);

    // Only layers that are on are erased.
    editor.ObjectLayerActive = false;
    // With the object layer off, the spikes at {6, 6} must outlast the eraser, while the terrain
    // at {-6, 0}, whose layer is still on, must go.
    editor.ChangeMode(EditorMode::ERASE, false);
    Draw({{6, 6}});
    Draw({{-6, 0}});
    editor.ObjectLayerActive = true;
    EXPECT_TRUE(Level().objectTiles.Has({6, 6}));
    EXPECT_FALSE(Level().terrainTiles.Has({-6, 0}));
    ExpectGameLikeLevel();
}

TEST_F(TileEditorTest, AnObjectThatCannotBeMadeLeavesTheOldOne) {
    Place("Saw", {{5, 5}});
    // A copy, since the cell's own data may be replaced by the call under test.
    const ObjectTileData old = ObjectAt({5, 5});
    Tile broken = Kind("Saw");
    broken.prefab = "prefabs/objects/nothing";
    auto data = std::make_shared<ObjectTileData>(broken, 99, Vector2());
    // PlaceTile is given this data and not the tile it was made from, so the id has to be unknown
    // too. If the saw were removed before the new object is made, its cell would end up empty or
    // with id 99.
    data->tileId = "nobody knows it";
    editor.placing->PlaceTile(data, {5, 5});
    EXPECT_EQ(ObjectAt({5, 5}).entityId, old.entityId);
    ExpectGameLikeLevel();
}

// --- Selection, moving, copies ----------------------------------------------------------------------------

TEST_F(TileEditorTest, TapsAndBoxesSelect) {
    Place("Terrain", {{5, 0}, {7, 0}, {7, 2}});
    editor.ChangeMode(EditorMode::SELECT, false);
    Draw({{5, 0}});
    EXPECT_THAT(Selected(), ElementsAre(Vector2Int(5, 0)));
    // The box spans columns 4 to 8 and rows -1 to 3. Empty cells within it are not selected, and
    // the result is sorted by column, then by row.
    Draw({{4, -1}, {8, 3}});
    EXPECT_THAT(Selected(), ElementsAre(Vector2Int(5, 0), Vector2Int(7, 0), Vector2Int(7, 2)));
    editor.selection->SelectAdditive = true;
    Draw({{7, 0}});
    EXPECT_THAT(Selected(), ElementsAre(Vector2Int(5, 0), Vector2Int(7, 2))) << "a second tap takes it out";
    editor.selection->SelectAdditive = false;
    Draw({{9, 9}});
    EXPECT_TRUE(Selected().empty());

    // A box over more cells than anybody could visit finds the same, in the same order.
    editor.selection->SelectBox({4, -1000000}, {1000000, 1000000}, false);
    EXPECT_THAT(Selected(), ElementsAre(Vector2Int(5, 0), Vector2Int(7, 0), Vector2Int(7, 2)));
}

TEST_F(TileEditorTest, AThumbThatRestsOnTheLevelSelectsNothing) {
    Place("Terrain", {{5, 0}, {6, 0}});
    for (EditorMode mode : {EditorMode::CAMERA_PAN, EditorMode::SELECT}) {
        editor.ChangeMode(mode, false);
        PointerEvent thumb;
        thumb.position = editor.canvas->GetScreenPos(CellCenter({5, 0}));
        editor.OnPointerDown(thumb);
        editor.Update();
        // The undo comes while the finger is still down, so lifting it must not count as a tap on
        // the level. Each round takes back one of the two strokes: first {6, 0}, then {5, 0},
        // which is why both are gone after the loop.
        Dialogs::Get<EditorUI>().OnClickUndo();
        editor.OnPointerUp(thumb);
        EXPECT_TRUE(editor.selection->Cells.IsEmpty());
    }
    EXPECT_FALSE(Level().terrainTiles.Has({5, 0}) || Level().terrainTiles.Has({6, 0}));
}

TEST_F(TileEditorTest, NothingIsEditedWhileTheThumbnailIsFramed) {
    Place("Terrain", {{5, 0}});
    Dialogs::Get<EditorUI>().StartThumbnailSelection();
    PointerEvent mouse;
    // Neither the right button may erase the terrain nor Control and A select it while the frame
    // is being chosen.
    mouse.pointer = PointerEvent::MOUSE_RIGHT;
    mouse.position = editor.canvas->GetScreenPos(CellCenter({5, 0}));
    editor.OnPointerDown(mouse);
    editor.OnPointerUp(mouse);
    input.FeedKey(Key::LEFT_CONTROL, true);
    input.FeedKey(Key::A, true);
    // Both keys must be down during a frame to be seen together. They are released with a frame of
    // their own, so that the editor sees them go up as well.
    runtime.RunFrame(0.001);
    input.FeedKey(Key::A, false);
    input.FeedKey(Key::LEFT_CONTROL, false);
    runtime.RunFrame(0.001);
    EXPECT_TRUE(Level().terrainTiles.Has({5, 0}));
    EXPECT_TRUE(Selected().empty());
}

TEST_F(TileEditorTest, AButtonThatIsTappedDuringAPinchEndsIt) {
    PointerEvent first, second;
    first.position = {100, 90};
    second.position = {200, 90};
    // A pointer with another id than the first makes this a pinch instead of a drag.
    second.pointer = 1;
    editor.OnPointerDown(first);
    editor.OnPointerDown(second);
    EXPECT_EQ(editor.Mode, EditorMode::CAMERA_ZOOM);
    // No finger has been lifted yet: the button alone has to bring the mode back from zooming to
    // panning.
    Dialogs::Get<EditorUI>().OnClickResetCamera();
    EXPECT_EQ(editor.Mode, EditorMode::CAMERA_PAN);
}

TEST_F(TileEditorTest, UndoLeavesTheAuthorsColors) {
    Place("Terrain", {{5, 0}});
    // The color is added between two strokes without being registered as a change. Undoing both
    // strokes goes back to a state from before the color existed, and the palette must still keep
    // it.
    Level().colorPalette.push_back(Color(1, 0.5f, 0));
    const std::vector<Color> palette = Level().colorPalette;
    Place("Terrain", {{6, 0}});
    for (int n = 0; n < 2; ++n) editor.Undo();
    EXPECT_EQ(Level().colorPalette, palette);
    editor.Redo();
    EXPECT_EQ(Level().colorPalette, palette);
}

TEST_F(TileEditorTest, ADragMovesTheSelection) {
    Place("Terrain", {{5, 0}, {6, 0}});
    Place("Saw", {{6, 0}});
    const int32_t saw = ObjectAt({6, 0}).entityId;
    Select({{5, 0}, {6, 0}});
    const size_t tiles = Level().terrainTiles.Count();
    // The drag ends one cell to the right of its start, whatever detour it took. {5, 0} goes to
    // {6, 0} and {6, 0} to {7, 0}, so a cell is both left and filled: were the source cleared
    // after the target is written, a tile would be lost. The detour over {6, 1} must leave nothing
    // behind.
    Draw({{5, 0}, {6, 0}, {6, 1}, {6, 0}});
    EXPECT_EQ(Level().terrainTiles.Count(), tiles) << "onto itself";
    EXPECT_FALSE(Level().terrainTiles.Has({5, 0}));
    EXPECT_EQ(ObjectAt({7, 0}).entityId, saw);
    EXPECT_EQ(editor.Mode, EditorMode::SELECT);
    EXPECT_THAT(Selected(), ElementsAre(Vector2Int(6, 0), Vector2Int(7, 0)));

    // The whole drag with all its stops is one step, and the saw comes back with its old id.
    editor.Undo();
    EXPECT_EQ(ObjectAt({6, 0}).entityId, saw);
    ExpectGameLikeLevel();
}

TEST_F(TileEditorTest, CopiesGetNewIdsAndCutObjectsKeepTheirs) {
    Place("Saw", {{5, 5}});
    const int32_t saw = ObjectAt({5, 5}).entityId;
    // Pasting waits for a drag that carries the copies to their place. What has been pasted is
    // selected afterwards, so its id can be read without working out the cell where it landed.
    auto paste = [this] {
        editor.clipboard->Paste();
        EXPECT_EQ(editor.Mode, EditorMode::PASTE_TILE);
        Draw({{0, 8}, {0, 9}});
        return Level().objectTiles.At(Selected().front())->entityId;
    };
    Select({{5, 5}});
    editor.clipboard->Copy();
    const int32_t first = paste(), second = paste();
    EXPECT_NE(first, saw);
    EXPECT_NE(second, saw);

    Select({{5, 5}});
    // Cutting takes the saw out of the level, so its id is free and the pasted one can have it.
    // Links that name the id thus still lead to it. After a mere copy the original still holds the
    // id.
    editor.clipboard->Cut();
    EXPECT_FALSE(Level().objectTiles.Has({5, 5}));
    EXPECT_EQ(paste(), saw);

    // Leaving it changes nothing.
    const size_t count = Level().objectTiles.Count();
    editor.clipboard->Paste();
    // While a paste is pending, deleting calls it off: the ghosts vanish and the mode returns to
    // selecting, but no object is removed.
    editor.selection->DeleteSelection();
    EXPECT_EQ(editor.Mode, EditorMode::SELECT);
    EXPECT_FALSE(editor.ghosts->AreShown());
    EXPECT_EQ(Level().objectTiles.Count(), count);
}

TEST_F(TileEditorTest, LinksAmongCopiesFollow) {
    Place("Door", {{5, 5}});
    Place("Button", {{7, 5}});
    Select({{7, 5}});
    const TileProperty& links = *Kind("Button").FindProperty("linkedObjects");
    // A link is stored as the text of the other object's entity id, so a copy that kept the text
    // would still point at the original door.
    editor.properties->ApplyProperty(links, ToText(ObjectAt({5, 5}).entityId), true);
    // Finds the copy of a kind among the selected cells, which after a paste are the pasted ones.
    // It gives null if there is none.
    const auto pasted = [&](std::string_view kind) -> const ObjectTileData* {
        for (Vector2Int cell : Selected()) {
            if (ObjectAt(cell).tileId == Kind(kind).id) return &ObjectAt(cell);
        }
        return nullptr;
    };
    const auto paste = [this] {
        editor.clipboard->Paste();
        Draw({{0, 8}, {0, 9}});
    };
    Select({{5, 5}, {7, 5}});
    editor.clipboard->Copy();
    paste();
    const int32_t door = pasted("Door")->entityId;
    EXPECT_NE(door, ObjectAt({5, 5}).entityId);
    EXPECT_EQ(pasted("Button")->properties.At("linkedObjects"), ToText(door));

    Select({{7, 5}});
    // The button is copied without its door and pasted into another level. There the same number
    // could belong to an unrelated object, so the link has to be dropped.
    editor.clipboard->Copy();
    editor.NewLevel();
    paste();
    EXPECT_EQ(pasted("Button")->properties.At("linkedObjects"), "") << "no stranger's";
}

// --- Any order of edits -----------------------------------------------------------------------------------

// Random edits, undos and deaths of the program: the level is always what it was, and the file always one of
// the states that were saved.
TEST_F(TileEditorTest, SurvivesWhateverOneDoes) {
    // The level is compared as the bytes that would be saved, and the selection separately, as
    // undo and redo have to bring back both.
    struct State {
        Bytes level;
        std::vector<Vector2Int> selection;
        bool operator==(const State&) const = default;
    };
    auto now = [this] { return State{LevelDataSerializer::ToBytes(Level()), Selected()}; };
    // The seed is fixed, so a failure comes back in the next run with the same standard library.
    std::mt19937 random(7);
    auto any = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
    const char* kinds[] = {"Terrain", "Ice", "Floating zone", "Saw", "Spikes", "Button", "Colour: violet"};

    for (int n = 0; n < 120; ++n) {
        // Within braces the calls run from left to right, so the same numbers go to the same
        // coordinates each time. As arguments of a function their order would be open.
        const Vector2Int cell{any(-8, 8), any(-6, 6)}, other{any(-8, 8), any(-6, 6)};
        const int choice = any(0, 9);
        // Of ten equally likely numbers three place tiles, two work on the selection, and the
        // other five kinds of edit have one each.
        if (choice < 3) {
            // Gives a size of 1 or 3.
            editor.placing->PlaceSize = any(0, 1) * 2 + 1;
            editor.placing->SelectTile(Kind(kinds[any(0, 6)]), false);
            Draw({cell, other});
        } else if (choice < 5) {
            editor.ChangeMode(EditorMode::SELECT, false);
            // This draws a box, or moves the selection if the drag begins on a selected cell.
            Draw({cell, other});
        } else if (choice == 5) {
            editor.ChangeMode(EditorMode::ERASE, false);
            Draw({cell, other});
        } else if (choice == 6) {
            editor.clipboard->Copy();
            editor.clipboard->Paste();
            Draw({cell, other});
        } else if (choice == 7) {
            editor.selection->DeleteSelection();
        } else if (choice == 8) {
            editor.properties->ApplyOffset(0.25f, true, 0, true, true);
        } else {
            // The program dies, and opens the level again.
            editor.SavePendingLevel();
            std::exception_ptr error;
            const auto read = LevelDataSerializer::LoadLocalLevelData(Level().id, error);
            ASSERT_TRUE(read);
            ASSERT_EQ(LevelDataSerializer::ToBytes(*read), now().level);
        }
        // The way back and forth is tried in every fourth round, beginning with the first.
        if (n % 4 != 0) continue;
        const State before = now();
        int undone = 0;
        // Counts the undos that were really made, as the history may be shorter than wanted. Just
        // as many redos must then lead to the same state.
        for (const int wanted = any(1, 9); undone < wanted && editor.CanUndo(); ++undone) editor.Undo();
        ExpectGameLikeLevel();
        while (undone-- > 0) editor.Redo();
        ASSERT_EQ(now(), before) << "after " << n << " edits";
        ExpectGameLikeLevel();
        // Rounds 0, 20, 40 and so on up to 100. Being multiples of four, they get past the check
        // above.
        if (n % 20 == 0) ExpectTestRunOfTheFile(editor);
    }
}

TEST_F(TileEditorTest, ASavedCopyStaysItselfThroughUndo) {
    Place("Terrain", {{5, 0}});
    const std::string original = Level().id;
    editor.SaveLevelAsNew();
    const std::string copy = Level().id;
    ASSERT_NE(copy, original);
    // This returns to a state from when the level still had the original's id. Both the level and
    // its local entry have to keep the id of the copy.
    editor.Undo();
    EXPECT_EQ(Level().id, copy);
    EXPECT_EQ(editor.LocalLevel->id, copy);
}

// --- Properties -------------------------------------------------------------------------------------------

TEST_F(TileEditorTest, PropertiesOfSeveralObjectsChangeTogether) {
    Place("Saw", {{5, 5}, {7, 5}});
    Place("Terrain", {{9, 5}});
    Select({{5, 5}, {7, 5}, {9, 5}});
    const TileProperty& rotation = *Kind("Saw").FindProperty("rotation");
    SelectedTileProperties& properties = *editor.properties;
    // The terrain is selected too but has no such properties, so the two saws alone count.
    EXPECT_EQ(properties.GetSelectionCommonProperties().tiles.size(), 2u);

    // One saw is changed past the selection, so the two differ and there is no common value to
    // show until the next call sets both.
    editor.placing->EditObject({5, 5}).properties.Set("rotation", "90");
    EXPECT_FALSE(properties.GetSelectionUniqueValue(rotation));
    properties.ApplyProperty(rotation, "45", true);
    EXPECT_EQ(properties.GetSelectionUniqueValue(rotation), "45");
    EXPECT_EQ(editor.game->GetTileEntity({7, 5})->rotation, 45);
    properties.ApplyProperty(rotation, rotation.defaultValue, true);
    EXPECT_TRUE(ObjectAt({5, 5}).properties.IsEmpty()) << "defaults aren't stored";

    const TileProperty& color = *Kind("Saw").FindProperty("color");
    properties.ApplyProperty(color, "#11223344", false);
    // Replaces the last two digits alone: 44 becomes FF, and 112233 stays.
    properties.ApplyPropertyColorAlpha(color, 1, true);
    EXPECT_EQ(ObjectAt({7, 5}).properties.At("color"), "#112233FF");
}

TEST_F(TileEditorTest, ThePanelShowsAndChangesWhatIsSelected) {
    Place("Saw", {{5, 5}, {7, 5}});
    Select({{5, 5}});
    ASSERT_TRUE(Seen("tilePropertyPanel"));
    EXPECT_TRUE(CanRead("Saw " + std::to_string(ObjectAt({5, 5}).entityId)));
    // Raises what the input raises when a number is typed, then runs a frame so that the panel
    // catches up.
    auto type = [this](std::string_view input, float number) {
        Seen(input)->Get<NumberInput>()->onType.Raise(number);
        runtime.RunFrame(0.001);
    };
    type("offsetXInput", 0.5f);
    EXPECT_EQ(ObjectAt({5, 5}).offset, Vector2(0.5f, 0));
    Select({{5, 5}, {7, 5}});
    // The offsets are 0.5 and 0, so a dash stands in for the missing common value. Typing a number
    // then sets it for both.
    EXPECT_EQ(Seen(*Seen("offsetXInput"), "placeholder")->Get<Label>()->Text(), "-");
    TapAndType(*Seen("offsetXInput"), "2");
    EXPECT_EQ(ObjectAt({5, 5}).offset.x, 2);
    EXPECT_EQ(ObjectAt({7, 5}).offset.x, 2);
    // One step takes back both saws, to x 0.5 and 0. Their y is 0 alike and is shown as such, and
    // typing a new y must leave the two differing x alone.
    editor.Undo();
    runtime.RunFrame(0.001);
    EXPECT_EQ(Seen("offsetYInput")->Get<TextField>()->Text(), "0");
    type("offsetYInput", -0.25f);
    EXPECT_EQ(ObjectAt({5, 5}).offset, Vector2(0.5f, -0.25f));
    EXPECT_EQ(ObjectAt({7, 5}).offset, Vector2(0, -0.25f));
    // This cell belongs to the ground of the new level.
    Select({{0, 0}});
    EXPECT_FALSE(Seen("tilePropertyPanel")) << "terrain has none";
}

TEST_F(TileEditorTest, VariantsOfTheGroundHaveTheColorOfTheTheme) {
    editor.placing->SelectTile(Kind("Terrain"), false);
    const auto expectColors = [&] {
        runtime.RunFrame(0.001);
        std::vector<EditorTileItem*> variants;
        Seen("subtileContainer")->CollectInTree(variants);
        // Makes sure there are variants to look at, as the loop would pass with none.
        ASSERT_GT(variants.size(), 2u);
        for (const EditorTileItem* variant : variants) {
            EXPECT_EQ(
                variant->object->FindInTree("iconImage")->Get<Image>()->GetColor(),
                Level().GetTerrainBorderColor());
        }
    };
    expectColors();
    // The old settings have to be taken before the theme is written, because the change is
    // registered with them.
    const LevelSettings before(*editor.LocalLevel, Level());
    Level().theme = "halloween";
    editor.RegisterSettingsChange(before);
    expectColors();
}

TEST_F(TileEditorTest, WhatIsTappedDoesNotStayUnderItsPanel) {
    // Far enough to the right that the panel would cover it, which is checked below before the
    // camera is judged.
    const Vector2 spot(0.9f * float(Display::Size().x), 0.5f * float(Display::Size().y));
    const Vector2Int cell = EditorCanvas::GetGridPos(editor.canvas->GetWorldPos(spot));
    Place("Saw", {cell});
    editor.ChangeMode(EditorMode::SELECT, false);
    const Vector2 before = editor.canvas->CameraPosition();
    Draw({cell});
    Wait(0.5);
    const float panel = Rectangle::Of(*Seen("tilePropertyPanel"))->OnScreen().x;
    EXPECT_LT(panel, spot.x);
    // The right edge of the cell has to be left of the panel, so the camera must have moved.
    EXPECT_LE(editor.canvas->GetScreenPos(EditorCanvas::GetCellCorner({cell.x + 1, cell.y})).x, panel);

    editor.canvas->MoveCamera(before);  // whoever goes back wants to
    // An edit with the same selection must not move the camera a second time.
    editor.RegisterChange("editor_change_edit_object_properties", true);
    Wait(0.5);
    EXPECT_EQ(editor.canvas->CameraPosition(), before);
}

TEST_F(TileEditorTest, PickedLinksGoToTheObjectsThatAskedForThem) {
    Place("Button", {{5, 5}});
    Place("Saw", {{7, 5}, {9, 5}});
    Select({{5, 5}});
    Seen("choiceButton")->Get<Button>()->onClick.Raise();
    // The button asked for the link before this. If the link went to the current selection, the
    // saw at {7, 5} would get one too, and its properties must stay empty.
    editor.selection->SelectAll();  // whatever is selected by then
    Draw({{9, 5}});
    editor.picking->SaveLinkSelection();
    EXPECT_EQ(ObjectAt({5, 5}).properties.At("linkedObjects"), std::to_string(ObjectAt({9, 5}).entityId));
    EXPECT_TRUE(ObjectAt({7, 5}).properties.IsEmpty());
}

// --- Scripts ----------------------------------------------------------------------------------------------

TEST_F(TileEditorTest, ScriptsAreEditedAndUndone) {
    Dialogs::Get<GameScriptListUI>().Open();
    Dialogs::Get<GameScriptListUI>().OnClickNew();
    runtime.RunFrame(0.001);
    auto& ui = Dialogs::Get<GameScriptUI>();
    ASSERT_TRUE(ui.IsOpen());
    const std::string id = ui.FindScript()->id;
    EXPECT_EQ(ui.FindScript()->name, "Script 1");
    auto add = [&](GameScriptActionType type) {
        Seen("actionTypeDropdown")->Get<Dropdown>()->SetIndexWithoutNotify(int(type));
        ui.OnClickAddAction();
        // Names the action by script, position and type instead of by pointer, so it can be looked
        // up anew after edits and found missing.
        return ScriptActionPlace{id, ui.FindScript()->actions.size() - 1, type};
    };
    const ScriptActionPlace move = add(GameScriptActionType::MOVE);
    EXPECT_TRUE(move.SetProperty("target", "4,7"));
    const ScriptActionPlace wait = add(GameScriptActionType::WAIT_FRAMES);
    EXPECT_TRUE(wait.SetProperty("frames", "3,4"));
    EXPECT_FALSE(wait.SetProperty("frames", "soon"));
    // With the toggle on, a new action takes over targets set earlier: the jump gets 4 and 7 from
    // the move, although a wait lies between them.
    Seen("copyTargetToggle")->Get<Toggle>()->SetOn(true);
    const ScriptActionPlace jump = add(GameScriptActionType::JUMP);
    EXPECT_THAT(*std::get<std::vector<int32_t>*>(jump.Find()->GetProperty("target")), ElementsAre(4, 7));

    // What a picker answers late goes to that action, or nowhere.
    editor.Undo();
    EXPECT_EQ(ui.FindScript()->actions.size(), 2u);
    EXPECT_FALSE(jump.SetProperty("height", "2"));
    // An edit after an undo gives up what could have been redone. That is why redoing everything
    // later ends with two actions, without the jump.
    EXPECT_TRUE(move.SetProperty("duration", "2"));
    while (editor.CanUndo()) editor.Undo();
    EXPECT_FALSE(ui.IsOpen()) << "its script was never made";
    while (editor.CanRedo()) editor.Redo();
    EXPECT_EQ(Level().scripts.At(id)->actions.size(), 2u);
}

TEST_F(TileEditorTest, AScriptStaysOpenWhileAnotherIsChosenForIt) {
    auto& list = Dialogs::Get<GameScriptListUI>();
    auto& ui = Dialogs::Get<GameScriptUI>();
    for (int n = 0; n < 2; ++n) {
        list.Open();
        list.OnClickNew();
    }
    // The script made last is the open one, and the level's first entry serves as the other.
    const std::string id = ui.FindScript()->id, other = Level().scripts.begin()->key;
    auto& row = *AddAction(GameScriptActionType::RUN_SCRIPT).at(1);  // after the targets
    const auto chosen = [&] {
        return *std::get<std::string*>(ui.FindScript()->actions[0]->GetProperty("script"));
    };
    row.OnClickChoose();
    PressBack();
    EXPECT_TRUE(ui.IsOpen()) << "nothing was chosen";
    // Its own id is tried first, while the property is still empty, so a refusal shows as an empty
    // text. The other id is then accepted.
    for (const std::string& answer : {id, other}) {
        row.OnClickChoose();
        list.Select(answer);
        EXPECT_EQ(ui.FindScript()->id, id);
        EXPECT_EQ(chosen(), answer == other ? other : "") << "none calls itself";
    }
}

// Of every action: typed as the author does it.
TEST_F(TileEditorTest, NumbersOfScriptsAreTyped) {
    Dialogs::Get<GameScriptListUI>().Open();
    Dialogs::Get<GameScriptListUI>().OnClickNew();
    auto& ui = Dialogs::Get<GameScriptUI>();
    int count = 0;
    for (auto [name, type] : EnumEntries(std::type_identity<GameScriptActionType>())) {
        for (GameScriptActionPropertyItem* row : AddAction(type)) {
            Object* input = Seen(*row->object, "startXInput");
            // Rows for targets, choices and the like may have no number input and are passed over.
            if (!input) continue;
            ++count;
            input->Get<NumberInput>()->onType.Raise(3);
            EXPECT_EQ(input->Get<TextField>()->Text(), "3") << name;
        }
        // Removes the action again, so that the next AddAction finds its own item in the
        // container.
        ui.DeleteAction(0);
        runtime.RunFrame(0.001);
    }
    // Keeps the test from passing when the inputs are no longer found and the loop has checked few
    // or none.
    EXPECT_GE(count, 29);
}

// --- The way to the game and back -------------------------------------------------------------------------

TEST_F(TileEditorTest, OneTapToTryTheLevelAndOneBack) {
    editor.selection->SelectAll();
    editor.selection->DeleteSelection();
    // This also leaves a step that can be redone, so the history can be checked in both directions
    // after the game.
    editor.Undo();  // all is selected again
    editor.canvas->MoveCamera({12, 3});
    editor.canvas->ApplyZoom(9);
    const Vector2 camera = editor.canvas->CameraPosition();
    Dialogs::Get<EditorUI>().OnClickPlay();
    Wait(1);
    GameScreen& game = GameScreen::Instance();
    ASSERT_TRUE(game.IsOpen());
    // The very same level object is played, not a copy read from the file.
    EXPECT_EQ(game.game->levelData, editor.LevelData);

    // Coming back with the same entry and level must keep history, zoom and camera, unlike opening
    // a new level.
    Screens::Instance().OpenEditor(editor.LocalLevel, editor.LevelData);
    runtime.RunFrame(0.001);
    EXPECT_TRUE(editor.CanUndo() && editor.CanRedo()) << "the history stays";
    EXPECT_EQ(editor.canvas->OrthographicSize(), 9);
    EXPECT_NEAR((editor.canvas->CameraPosition() - camera).Length(), 0, 0.001f);
    ExpectGameLikeLevel();
}

}
