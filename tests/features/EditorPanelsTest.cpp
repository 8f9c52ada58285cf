// The dialogs and panels of the object editor, as an author uses them.
#include <gmock/gmock.h>

#include "engine/controls/TextField.h"
#include "engine/data/ColorText.h"
#include "engine/files/Files.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/ui/dialogs/GenericPickerUI.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/panels/ObjectEditor.h"
#include "src/features/editor/objects/panels/RavuEditorUI.h"
#include "src/features/editor/objects/panels/RavuPatternPickerUI.h"
#include "src/features/editor/objects/scripts/RavuScriptEditorUI.h"
#include "src/features/editor/objects/scripts/RavuValueUI.h"
#include "src/features/editor/objects/scripts/RavuVariableUI.h"
#include "src/features/editor/objects/scripts/ScriptEdits.h"
#include "src/features/editor/panels/ColorPickerUI.h"
#include "src/features/editor/panels/EditorLevelListUI.h"
#include "src/features/editor/panels/EditorLocalRunListUI.h"
#include "src/features/editor/panels/LevelSettingsUI.h"
#include "src/features/editor/panels/SpriteListUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

using testing::ElementsAre;

// Drives the object editor through its dialogs, panels and canvas and checks what reaches the
// level data, the history and the widgets on screen. The fixture opens the editor and starts a new
// level for each test, and its helpers place and select objects, type into fields and read back
// what is shown. Tests mostly act on a widget, run a frame or wait so that the panels catch up,
// and then compare data or text. Since undoing and reopening can put other data in place, later
// checks look things up again by id. A derived fixture opens the script editor on top of this.
class EditorPanelsTest : public ShellFixture {
protected:
    // The member initialiser of editor has already opened the screen when this body runs. The
    // frame afterwards lets the panels take in the new level before a test looks for them.
    EditorPanelsTest() {
        editor.NewLevel();
        runtime.RunFrame(0.001);
    }
    // The screens are reached through a global instance, so the editor is left here and the next
    // test starts from the menu. This runs before the base fixture is torn down.
    ~EditorPanelsTest() override { Screens::Instance().OpenMenu(); }

    // Asks the editor anew at each call, so it follows a switch to another level. A reference kept
    // across NewLevel or OpenLevel would still mean the earlier one.
    LevelData& Level() { return *editor.LevelData; }

    // As if the author had typed it.
    void Type(std::string_view field, const std::string& text) {
        // The field has to be on screen, because the result of Seen is used without a check.
        TextField& input = *Seen(field)->Get<TextField>();
        // Setting the text quietly and then raising the end of the edit makes the listeners run
        // once, with the whole text, instead of at some state in between.
        input.SetTextWithoutNotify(text);
        input.onEndEdit.Raise(text);
        runtime.RunFrame(0.001);
    }
    // Also what stands there in place of a text.
    std::string TextIn(std::string_view field) {
        const std::string& text = Seen(field)->Get<TextField>()->Text();
        // An empty field falls back to its placeholder. Two objects with different tags show "-"
        // this way, although the text of the field itself is "".
        const Object* placeholder = Seen(*Seen(field), "placeholder");
        return text.empty() && placeholder ? placeholder->Get<Label>()->Text() : text;
    }
    std::string Read(std::string_view label) { return Seen(label)->Get<Label>()->Text(); }

    std::shared_ptr<RavuObjectData> Place(std::string_view name, Vector2 place) {
        // Prefabs are found by their name in the catalogue. A name that is not there creates
        // nothing, and the caller then gets whatever object was last already, or null in an empty
        // level.
        for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
            if (prefab->name == name) editor.creation->CreateObject(prefab, place, 1, 1, 0);
        }
        // Registers the placing as a change by itself, so that undoing a later edit takes back
        // that edit and leaves the objects where they are.
        editor.RegisterChange("editor_change_place_objects", true);
        std::shared_ptr<RavuObjectData> last;
        // Walks to the end of the container and keeps the final entry. This counts on the newest
        // object coming last in its order.
        for (const auto& [id, object] : Level().objects) last = object;
        return last;
    }
    void Select(std::initializer_list<std::shared_ptr<RavuObjectData>> objects) {
        // The selection holds ids, not pointers, so it is emptied and filled by hand. The editor
        // has to be told afterwards, and the frame at the end lets the property panel show the new
        // selection.
        editor.selection->Selection.Clear();
        for (const auto& object : objects) editor.selection->Selection.Add(object->id);
        editor.RegisterSelectionChange();
        editor.selection->UpdateSelection();
        runtime.RunFrame(0.001);
    }
    // The row of a property in the panel.
    RavuPrefabPropertyItem& Row(const std::string& name) {
        // Collected again at each call, because the rows change with the selection and with the
        // values of other properties. A row held from before such a change may be gone.
        std::vector<RavuPrefabPropertyItem*> rows;
        Seen("propertyContainer")->CollectInTree(rows);
        for (RavuPrefabPropertyItem* row : rows) {
            if (row->object->FindInTree("nameLabel")->Get<Label>()->Text() == name) return *row;
        }
        // Throwing instead of returning null lets a test state that a row is absent, as the one
        // about conditions does with "Pattern".
        throw MissingValueError("no row " + name);
    }
    // Looks for the input inside the given row, so one input name serves for whichever property is
    // meant. Unlike the other overload it runs no frame.
    static void Type(Component& row, std::string_view input, float number) {
        row.object->FindInTree(input)->Get<NumberInput>()->onType.Raise(number);
    }

    // The screen is opened before the editor is asked for. It is static because it runs while the
    // fixture is still being built.
    static RavuEditorScreen& Opened() {
        Screens::Instance().OpenRavuEditor();
        return ObjectEditor();
    }
    // Initialised after the base fixture, whose shell it needs, and before the constructor's body,
    // which already uses it.
    RavuEditorScreen& editor = Opened();
};

// --- The level --------------------------------------------------------------------------------------------

TEST_F(EditorPanelsTest, SettingsAreCheckedAndUndone) {
    Dialogs::Get<LevelSettingsUI>().Open();
    runtime.RunFrame(0.5);
    EXPECT_FALSE(editor.CanUndo()) << "looking changes nothing";
    Dropdown& themes = *Seen("themeDropdown")->Get<Dropdown>();
    // The list of a dropdown lies over the dialog, so the first press of back closes the list and
    // leaves the dialog open.
    themes.Open();
    PressBack();
    EXPECT_FALSE(themes.List());
    EXPECT_TRUE(Dialogs::FindOpen<LevelSettingsUI>()) << "one thing at a time";

    // Blanks at both ends are dropped. The second tap continues the name typed before: "Over the
    // rid" and "ge " give "Over the ridge", where a field that selected everything would be left
    // with "ge".
    TapAndType(*Seen("nameInputField"), "  Over the rid");
    TapAndType(*Seen("nameInputField"), "ge ");  // only the program's own name gives way as a whole
    EXPECT_EQ(editor.LocalLevel->name, "Over the ridge");
    // One letter, 26 letters and a letter outside ASCII are refused alike, and the field returns
    // to the last name that was accepted.
    for (const std::string& bad : {std::string("x"), std::string(26, 'x'), std::string("Höhle")}) {
        Type("nameInputField", bad);
        EXPECT_EQ(TextIn("nameInputField"), "Over the ridge") << bad;
    }

    // Times are written as they are shown.
    const std::pair<const char*, int64_t> times[] = {
        {"12,345", 12345}, {"1:05.123", 65123}, {"-3", 65123}, {"soon", 65123}, {"7", 7000}};
    // Values are in milliseconds: "1:05.123" is 60000 + 5000 + 123 = 65123, and a comma works like
    // a point. The order counts, since "-3" and "soon" are refused and must leave the 65123 of the
    // entry before them.
    for (const auto& [text, time] : times) {
        Type("silverMedalInputField", text);
        EXPECT_EQ(editor.LocalLevel->silverMedalTime, time) << text;
    }
    const LocalRun run = [] {
        LocalRun made;
        made.time = 12345;
        return made;
    }();
    Dialogs::Get<LevelSettingsUI>().ChangeLocalRun(&run);
    // A run of 12345 ms gives 14800 for silver and 13600 for gold. Both are slower than the run,
    // gold is the harder one, and both are whole tenths of a second.
    Dialogs::Get<LevelSettingsUI>().OnClickAutoMedalTimes();
    EXPECT_EQ(editor.LocalLevel->silverMedalTime, 14800);
    EXPECT_EQ(editor.LocalLevel->goldMedalTime, 13600);

    // Undoing one setting leaves the others.
    Dialogs::Get<LevelSettingsUI>().Close();
    // One step goes back from the computed 14800 to 7000, the time typed last in the loop above.
    editor.Undo();
    EXPECT_EQ(editor.LocalLevel->silverMedalTime, 7000);
    EXPECT_EQ(editor.LocalLevel->name, "Over the ridge");
}

// Pasting is possible when terrain alone was copied. A bumper, or terrain together with a bumper,
// is turned down.
TEST_F(EditorPanelsTest, TheLevelTakesOverTheLookOfACopiedTerrain) {
    const auto ground = Place("Terrain", {0, 0}), bumper = Place("Bumper", {3, 0});
    Select({ground});
    const RavuPrefab& prefab = *GetLevelCatalogue().FindRavuPrefab(ground->prefabId);
    // No object is passed here: the property goes to what is selected, so the terrain has to be
    // selected first.
    editor.properties->ApplyProperty(
        *prefab.FindProperty(RavuPrefabPropertyId::COLOR), Color(1, 0.5f, 0), true);
    Level().theme = "custom";
    const auto paste = [&](std::initializer_list<std::shared_ptr<RavuObjectData>> copied) {
        Select(copied);
        editor.clipboard->Copy();
        Dialogs::Get<LevelSettingsUI>().Open();
        runtime.RunFrame(0.5);
        const bool isOffered = Seen("pasteFromTerrainButton")->Get<Button>()->IsInteractable();
        // Clicked even when the button is disabled. The handler must therefore refuse by itself,
        // which the unchanged colour after the first two calls shows.
        Dialogs::Get<LevelSettingsUI>().OnClickPasteFromTerrain();
        Dialogs::Get<LevelSettingsUI>().Close();
        return isOffered;
    };
    const Color before = Level().customTerrainColor;
    EXPECT_FALSE(paste({bumper}));
    EXPECT_FALSE(paste({ground, bumper}));
    EXPECT_EQ(Level().customTerrainColor, before);
    EXPECT_TRUE(paste({ground}));
    EXPECT_EQ(Level().customTerrainColor, Color(1, 0.5f, 0));
}

// Levels are listed with the newest first, and the row numbers in this test rest on that order.
TEST_F(EditorPanelsTest, TheListOpensAndDeletesLevels) {
    const std::string first = editor.LocalLevel->id;
    editor.LocalLevel->name = "First";
    // Saved before the next level takes its place, so that the name "First" is there when the
    // level is opened again from the list.
    editor.SaveLevel(true);
    editor.NewLevel();
    const std::string second = editor.LocalLevel->id;
    Dialogs::Get<EditorLevelListUI>().Open(true);
    runtime.RunFrame(0.5);
    std::vector<EditorLocalLevelItem*> rows;
    Seen("localLevelContainer")->CollectInTree(rows);
    ASSERT_GE(rows.size(), 2u);
    // The second level was made last and stands in row 0, which leaves row 1 for the first.
    // Opening it also closes the list.
    rows[1]->OnClickOpen();
    EXPECT_EQ(editor.LocalLevel->id, first);
    EXPECT_EQ(editor.LocalLevel->name, "First");
    EXPECT_FALSE(Dialogs::FindOpen<EditorLevelListUI>());

    // The one that is open makes room for the newest of the others that can be read, and the last one for a
    // new one.
    auto& levels = LocalData::Instance().GetLocalLevelList().localLevels;
    // Deletes the level that is open, so the row passed in must be the one that belongs to it. It
    // confirms the question, waits for the dialogs to settle, and checks that the level has left
    // the list and that a valid one is open in its place.
    const auto deleteOpened = [&](size_t row) {
        const std::string deleted = editor.LocalLevel->id;
        editor.SaveLevel(true);
        Dialogs::Get<EditorLevelListUI>().Open(true);
        runtime.RunFrame(0.5);
        // The items were collected from an earlier opening of the list, so the vector is emptied
        // and filled again before it is indexed.
        rows.clear();
        Seen("localLevelContainer")->CollectInTree(rows);
        rows.at(row)->OnClickDelete();
        TapText(Localization::Get("yes"));
        Wait(2);
        EXPECT_FALSE(FindBy(levels, &LocalLevel::id, deleted));
        EXPECT_TRUE(editor.CheckLevel());
    };
    // Kept so that the first level can be opened again after a third one has been made.
    const auto opened = editor.LocalLevel;
    const auto data = editor.LevelData;
    editor.NewLevel();
    const std::string damaged = LevelDataSerializer::GetLocalFilePath(editor.LocalLevel->id);
    editor.OpenLevel(opened, data);
    // Three bytes are no readable level. From the top the list is now damaged, second, first, so
    // row 2 is the open one. Its successor must be the second level, although the damaged one is
    // newer.
    Files::Write(damaged, Bytes{1, 2, 3});
    deleteOpened(2);
    EXPECT_EQ(editor.LocalLevel->id, second);
    // Leaves a single level in the list. Deleting that one too makes the editor create another,
    // which is why the count is 1 at the end and not 0.
    std::erase_if(levels, [&](const auto& level) { return level->id != second; });
    deleteOpened(0);
    EXPECT_EQ(levels.size(), 1u);
}

// The author's time is tied to the run it was taken from: deleting another run leaves it, deleting
// that run sets it to 0.
TEST_F(EditorPanelsTest, TheAuthorsRunIsChosenAndGoesWithItsFile) {
    LocalRunList& runs = LocalData::Instance().GetEditorRunList(editor.LocalLevel->id);
    // Added out of order on purpose, so that the first row can show 7000 only if the dialog sorts
    // by time.
    for (int64_t time : {9000, 7000, 8000}) {
        runs.localRuns.push_back(std::make_shared<LocalRun>());
        runs.localRuns.back()->time = time;
    }
    auto& list = Dialogs::Get<EditorLocalRunListUI>();
    list.Open(editor.LocalLevel->id);
    runtime.RunFrame(0.5);
    std::vector<EditorLocalRunItem*> rows;
    Seen("localRunContainer")->CollectInTree(rows);
    ASSERT_EQ(rows.size(), 3u);
    rows[0]->OnClickSelect();
    EXPECT_EQ(editor.LocalLevel->authorTime, 7000) << "the fastest one comes first";

    // The stored list keeps the order in which runs were added, unlike the rows. The first call
    // removes 9000 and leaves the author's 7000 alone; the second finds 7000 in front and clears
    // the author's time.
    list.DeleteRun(*runs.localRuns[0]);
    EXPECT_EQ(editor.LocalLevel->authorTime, 7000);
    list.DeleteRun(*runs.localRuns[0]);
    EXPECT_EQ(editor.LocalLevel->authorTime, 0);
    EXPECT_EQ(runs.localRuns.size(), 1u);
}

TEST_F(EditorPanelsTest, ColorsAreTypedKeptAndOrdered) {
    auto& picker = Dialogs::Get<ColorPickerUI>();
    std::optional<Color> chosen;
    picker.Open(Color(0.5f, 0.5f, 0.5f), true, [&](Color color, bool onlyAlpha) {
        EXPECT_FALSE(onlyAlpha);
        chosen = color;
    });
    runtime.RunFrame(0.5);
    // A grey has no saturation, so its red, green and blue hold no hue. The picker has to remember
    // the 0.25 by itself until the next line adds saturation, or the colour would come out with
    // another hue.
    picker.OnChangeHue(0.25f);
    picker.OnChangeSv({0.5f, 1});
    EXPECT_EQ(picker.GetColor(), ToColor({0.25f, 0.5f, 1})) << "a grey keeps its hue";

    // Three digits are doubled to six and a full alpha is added: F00 becomes FF0000FF. Text that
    // is no colour puts this value back.
    TapAndType(*Seen("hexInputField"), "F00");
    EXPECT_EQ(TextIn("hexInputField"), "FF0000FF");
    Type("hexInputField", "no colour");
    EXPECT_EQ(TextIn("hexInputField"), "FF0000FF");

    // A copy, not a reference, since the palette itself changes below and is compared with this at
    // the end.
    const std::vector<Color> before = Level().colorPalette;
    picker.OnClickAddColor();
    ASSERT_EQ(Level().colorPalette.size(), before.size() + 1);
    std::vector<ColorPickerItem*> swatches;
    Seen("colorContainer")->CollectInTree(swatches);
    // A new colour is appended, so the last swatch is the one just added.
    swatches.back()->MoveToFirst();
    EXPECT_EQ(ColorText(Level().colorPalette.front()), "#FF0000FF");
    // Changes to the palette leave no step in the history.
    EXPECT_FALSE(editor.CanUndo());
    // The swatches were collected before the move, yet the first one now stands for the colour
    // that was moved there: deleting it brings back the old palette.
    swatches.front()->Delete();
    EXPECT_EQ(Level().colorPalette, before);

    picker.OnClickSelect();
    EXPECT_EQ(ColorText(*chosen), "#FF0000FF");
}

// --- Objects ----------------------------------------------------------------------------------------------

TEST_F(EditorPanelsTest, PropertiesReachAllThatIsSelected) {
    const auto a = Place("Bumper", {1, 0}), b = Place("Bumper", {2, 0});
    Select({a, b});
    // The places differ in x and agree in y, so x shows a dash and y its common value.
    EXPECT_EQ(TextIn("posXInput"), "-");
    EXPECT_EQ(TextIn("posYInput"), "0");

    // Sideways, as far as the view is zoomed; one step of the history.
    editor.canvas->ResetZoom();
    NumberInput& x = *Seen("posXInput")->Get<NumberInput>();
    x.onDragStart.Raise();
    // Dragging moves the objects by the same distance, from 1 to 2 and from 2 to 3, so they keep
    // their spacing. Typing, further down, gives both the same place instead. The zoom is reset
    // first because it decides how far a drag reaches.
    x.onDrag.Raise(4);
    x.onDrag.Raise(10);
    x.onDragEnd.Raise();
    EXPECT_EQ(a->pos.x, 2);
    EXPECT_EQ(b->pos.x, 3);
    editor.Undo();
    // After an undo the objects are fetched from the level by id, as the pointers held from before
    // may no longer be the ones in it.
    Select({Level().GetRavuObject(a->id), Level().GetRavuObject(b->id)});
    EXPECT_EQ(TextIn("posXInput"), "-");
    Seen("posXInput")->Get<NumberInput>()->onType.Raise(5);
    runtime.RunFrame(0.001);
    EXPECT_EQ(TextIn("posXInput"), "5");
    EXPECT_EQ(Level().GetRavuObject(a->id)->pos.x, 5);
}

// The dash for differing values is a placeholder and no text. Were it text, typing 5 behind it
// could read as -5; the test expects 5 for both objects.
TEST_F(EditorPanelsTest, TypingTakesThePlaceOfWhatStoodThere) {
    const auto a = Place("Bumper", {1, 0}), b = Place("Bumper", {2, 0});
    Select({a});
    TapAndType(*Seen("rotationInput"), "45");
    EXPECT_EQ(Level().GetRavuObject(a->id)->rotation, 45);
    // Tags one of the two objects, so that the selection of both below has differing tags.
    Type("tagInputField", "gate");
    Select({a, b});
    EXPECT_EQ(TextIn("posXInput"), "-");
    TapAndType(*Seen("posXInput"), "5");
    EXPECT_EQ(Level().GetRavuObject(a->id)->pos.x, 5);
    EXPECT_EQ(Level().GetRavuObject(b->id)->pos.x, 5);
    EXPECT_EQ(TextIn("tagInputField"), "-");
    EXPECT_EQ(Seen("tagInputField")->Get<TextField>()->Text(), "");
}

TEST_F(EditorPanelsTest, SlidersOfWholeNumbersTakeTheNearest) {
    const auto booster = Place("Booster", {1, 0});
    Select({booster});
    // The fallback for a missing value is 1, so the tap that expects -1 comes first: it can
    // succeed only with a value that was really stored.
    const auto direction = [&] { return booster->GetIntProperty(RavuPrefabPropertyId::DIRECTION, 1); };
    Slider& slider = *Row("Direction").object->GetInTree<Slider>();
    const Rect track = Rectangle::Of(*slider.object)->OnScreen();
    // Taps at a share of the track's width, at half its height. 0.02 and 0.9 lie a little inside
    // the ends, so the slider has to go to the nearest whole number to give -1 and 1.
    const auto slide = [&](float share) {
        Tap(Vector2(track.x + share * track.width, track.Center().y));
        return direction();
    };
    EXPECT_EQ(slide(0.02f), -1);
    EXPECT_EQ(slide(0.9f), 1);
}

TEST_F(EditorPanelsTest, EscapeEndsATextAndNothingElse) {
    Select({Place("Bumper", {1, 0})});
    Tap(*Seen("posXInput"));
    // The text is left unfinished, so the first press of back has an edit to end. With none left,
    // the second one opens the menu.
    input.FeedText("5");
    PressBack();
    auto& menu = Dialogs::Get<EditorMenuUIBase>();
    EXPECT_FALSE(menu.IsOpen());
    PressBack();
    EXPECT_TRUE(menu.IsOpen());
}

// The first tap selects the group and brings up the panel right under the finger. The second must
// still count for the group, as long as it follows quickly.
TEST_F(EditorPanelsTest, ADoubleTapEntersAGroupUnderThePanel) {
    // Far to the right and at half height, where the property panel appears once something is
    // selected.
    const Vector2 spot(0.9f * float(Display::Size().x), 0.5f * float(Display::Size().y));
    const auto bumper = Place("Bumper", editor.canvas->GetWorldPos(spot));
    Select({bumper});
    editor.groups->GroupSelection();
    // Grouping leaves the new group as the selection, so its first entry is the id of the group.
    const int32_t group = *editor.selection->Selection.begin();
    editor.selection->ClearSelection();
    editor.ChangeMode(RavuEditorMode::SELECT, false);
    Wait(1);
    // Inside a group the place of an object is relative to the group, so the two are added to get
    // the place in the world.
    const Vector2 place = editor.canvas->GetScreenPos(bumper->pos + Level().GetRavuObject(group)->pos);
    Tap(place);
    // Short enough for two taps to count as one double tap. The waits of a whole second elsewhere
    // in this test keep taps apart.
    Wait(0.15);
    EXPECT_TRUE(Seen("objectPropertyPanel"));
    Tap(place);
    EXPECT_EQ(editor.selection->ActiveObjectId, group);
    Wait(1);

    // After a single one the panel takes the next, and the group comes out from under it.
    editor.selection->ActiveObjectId = 0;
    Tap(place);
    Wait(1);
    EXPECT_TRUE(editor.selection->Selection.Has(group));
    const float panel = Rectangle::Of(*Seen("objectPropertyPanel"))->OnScreen().x;
    // The view has moved by now: the group lies to the left of the panel's left edge. The next tap
    // at the old place therefore hits the panel and neither enters the group nor loses the
    // selection.
    EXPECT_LT(editor.canvas->GetScreenPos(Level().GetRavuObject(group)->pos).x, panel);
    Tap(place);
    EXPECT_TRUE(editor.selection->Selection.Has(group));
    EXPECT_EQ(editor.selection->ActiveObjectId, 0);
}

TEST_F(EditorPanelsTest, NothingElseIsOfferedWhileSomethingIsPicked) {
    const auto button = Place("Button", {1, 0});
    const auto door = Place("Door", {4, 0});
    Select({button});
    // Starts picking objects for this property. Until the choice is saved, the panel and the
    // buttons beside it stay away.
    Row("Linked objects").OnClickSelect();
    runtime.RunFrame(0.001);
    for (const char* name : {"objectPropertyPanel", "scriptsButton", "layersButton", "playButton"}) {
        EXPECT_FALSE(Seen(name)) << name;
    }
    editor.picking->LinkSelectPoint(door->pos);
    editor.picking->SaveLinkSelection();
    runtime.RunFrame(0.001);
    EXPECT_TRUE(Seen("objectPropertyPanel") && Seen("scriptsButton"));
    // Reads the level anew each time, and turns a property that was not set into an empty list.
    const auto links = [&] {
        const auto ids = Level()
                             .GetRavuObject(button->id)
                             ->GetIntListProperty(RavuPrefabPropertyId::LINKED_OBJECTS, nullptr);
        return ids ? *ids : std::vector<int32_t>();
    };
    EXPECT_THAT(links(), ElementsAre(door->id));

    // Its line goes with the door, and comes back with it.
    const auto line = [&] {
        // Counts the points of the line drawn for the button in the running game. It is looked up
        // on each call, so the checks after deleting and undoing see the current object.
        return editor.game->GetRavuObject(button->id)
            ->transform->GetInTree<LineRenderer>(true)
            ->Points()
            .size();
    };
    EXPECT_GT(line(), 0u);
    Select({door});
    editor.groups->DeleteSelection();
    EXPECT_EQ(line(), 0u);
    editor.Undo();
    EXPECT_GT(line(), 0u);
}

TEST_F(EditorPanelsTest, PicturesOfAllKindsCanBeChosen) {
    Dialogs::Get<SpriteListUI>().Open([](const std::string&, const std::string&) {});
    runtime.RunFrame(0.3);
    std::vector<SpriteAtlasItem*> groups;
    Seen("spriteAtlasContainer")->CollectInTree(groups);
    EXPECT_EQ(groups.size(), 1 + 4u) << "skins and decorations";
}

// The row "Pattern" exists only while the fill mode asks for one. The panel is rebuilt with the
// next frame, hence the frame before each look at it.
TEST_F(EditorPanelsTest, ConditionsShowOnlyWhatCounts) {
    const auto ground = Place("Terrain", {0, 0});
    Select({ground});
    EXPECT_THROW(Row("Pattern"), MissingValueError);
    Row("Fill mode").OnChangeEnum(int(FillMode::PATTERN));
    runtime.RunFrame(0.001);
    EXPECT_NO_THROW(Row("Pattern"));
    Row("Fill mode").OnClickReset();
    runtime.RunFrame(0.001);
    EXPECT_THROW(Row("Pattern"), MissingValueError);

    // Numbers keep to their steps and bounds.
    const auto thickness = [&] {
        // The fallback of -1 is outside the expected values, so a thickness that was not stored
        // would be noticed.
        return Level()
            .GetRavuObject(ground->id)
            ->GetFloatProperty(RavuPrefabPropertyId::BORDER_THICKNESS, -1);
    };
    // 0.52 goes to the step at 0.5, and a huge number stops at the upper bound of 2.
    Type(Row("Border thickness"), "numberInput", 0.52f);
    EXPECT_FLOAT_EQ(thickness(), 0.5f);
    Type(Row("Border thickness"), "numberInput", 1e30f);
    EXPECT_FLOAT_EQ(thickness(), 2);
}

TEST_F(EditorPanelsTest, EveryLinkedObjectHasALine) {
    const auto button = Place("Button", {0, 0});
    std::vector<int32_t> doors;
    // Relies on Place returning the object just made, so that seven different ids are collected.
    for (int n = 0; n < 7; ++n) doors.push_back(Place("Door", {float(n), 5})->id);
    Select({button});
    const RavuPrefab& prefab = *GetLevelCatalogue().FindRavuPrefab(button->prefabId);
    editor.properties->ApplyProperty(*prefab.FindProperty(RavuPrefabPropertyId::LINKED_OBJECTS), doors, true);
    Select({button});
    Object& row = *Row("Linked objects").object;
    // Seven lines have six breaks between them. The height is checked as well, since a label could
    // otherwise run over the rows below: 7 * 16 = 112 is the least it must exceed.
    EXPECT_EQ(std::ranges::count(row.FindInTree("textLabel")->Get<Label>()->Text(), '\n'), 6);
    EXPECT_GT(Rectangle::Of(row)->Size().y, 7 * 16) << "the row is as high as they are";
}

TEST_F(EditorPanelsTest, APatternIsReplacedWhereItIsSeen) {
    auto& ui = Dialogs::Get<RavuEditorUI>();
    // Needs the pattern editor to be open, since it sets the dropdown there. The size is an index
    // into the list: the first entry gives a texture 128 wide, the third one 512.
    const auto take = [&](int size) {
        Seen("patternSizeDropdown")->Get<Dropdown>()->SetIndexWithoutNotify(size);
        ui.OnClickSavePattern();
        Dialogs::Get<RavuPatternPickerUI>().Close();
        runtime.RunFrame(0.5);
    };
    Dialogs::Get<RavuPatternPickerUI>().Open([](int32_t) {});
    Dialogs::Get<RavuPatternPickerUI>().OnClickCreate();
    runtime.RunFrame(0.5);
    take(0);
    ASSERT_EQ(Level().patterns.size(), 1u);
    const int32_t id = Level().patterns[0]->id;
    const auto ground = Place("Terrain", {0, 0});
    Select({ground});
    Row("Fill mode").OnChangeEnum(int(FillMode::PATTERN));
    const RavuPrefab& prefab = *GetLevelCatalogue().FindRavuPrefab(ground->prefabId);
    editor.properties->ApplyProperty(*prefab.FindProperty(RavuPrefabPropertyId::PATTERN), id, true);
    const auto width = [&] {
        // Measures the texture the terrain is drawn with, not the pattern in the level, so a stale
        // texture would show.
        return editor.game->GetRavuObject(ground->id)->renderers[0]->ColorTexture()->Size().x;
    };
    EXPECT_EQ(width(), 128);
    // Edits the existing pattern under the same id. The terrain is not touched in between, so the
    // new width must reach it through the pattern alone.
    ui.StartPatternSelection(Level().patterns[0]);
    runtime.RunFrame(0.5);
    take(2);
    EXPECT_EQ(width(), 512);

    // What is pasted is another pattern, also when its source is gone.
    editor.clipboard->PatternClipboard = std::make_shared<RavuPattern>(*Level().patterns[0]);
    Level().patterns.clear();
    Dialogs::Get<RavuPatternPickerUI>().Open([](int32_t) {});
    Dialogs::Get<RavuPatternPickerUI>().OnClickPastePattern();
    EXPECT_NE(Level().patterns.at(0)->id, id);
}

TEST_F(EditorPanelsTest, LayersAreHiddenWithTheirSelection) {
    const auto bumper = Place("Bumper", {1, 0});
    Select({bumper});
    Tap(*Seen("layersButton"));
    runtime.RunFrame(0.01);
    std::vector<RavuLayerItem*> rows;
    // The layer of the bumper may be listed in front or behind, so the rows of both containers are
    // searched for its id.
    Seen("foregroundContainer")->CollectInTree(rows);
    Seen("backgroundContainer")->CollectInTree(rows);
    RavuLayerItem* own = nullptr;
    for (RavuLayerItem* row : rows) {
        if (row->Layer->id == bumper->layerId) own = row;
    }
    ASSERT_TRUE(own);
    // Hiding also drops the selection, as the selected object can no longer be seen. A single undo
    // brings back both.
    own->OnClickHide();
    EXPECT_TRUE(Level().GetRavuLayer(bumper->layerId)->hidden);
    EXPECT_TRUE(editor.selection->Selection.IsEmpty());
    editor.Undo();
    EXPECT_FALSE(Level().GetRavuLayer(bumper->layerId)->hidden);
    EXPECT_EQ(editor.selection->Selection.Count(), 1u);
}

TEST_F(EditorPanelsTest, LongNamesOfLayersStayInTheirRows) {
    // Renamed before the panel opens, so the row is made with the long name. The test counts on
    // this layer being the first row of the background.
    Level().layers[0]->name = "Clouds and distant mountains";
    Tap(*Seen("layersButton"));
    runtime.RunFrame(0.01);
    Object& row = *Seen("backgroundContainer")->Children().front();
    // Text that wrapped into more lines would be laid out higher than the row that holds it.
    EXPECT_LT(Seen(row, "nameLabel")->Get<Label>()->Layout().Size().y, Rectangle::Of(row)->Size().y);
}

// --- Scripts ----------------------------------------------------------------------------------------------

struct ScriptPanelsTest : EditorPanelsTest {
    // Runs after the base fixture, so the editor already has a new level when the script editor
    // opens.
    ScriptPanelsTest() { scripts.Open(); }

    // Finds the script by its id at each call, so it stays right after an undo. A script must be
    // open in the editor.
    std::shared_ptr<RavuScript> Script() { return ScriptEdits::Find(scripts.Script->id); }
    // Adding takes two steps: the editor remembers the place and the picker then supplies the
    // kind.
    void Add(RavuScriptActionType kind, const ActionPlace& place) {
        scripts.AddAction(place);
        Dialogs::Get<GenericPickerUI>().Select(kind);
    }
    void AddLast(RavuScriptActionType kind) {
        // An index equal to the number of actions puts the new one behind the last.
        Add(kind, {.script = Script(), .index = Script()->actions.size()});
    }
    std::vector<RavuScriptActionType> Kinds(const RavuScriptActionList& list) {
        std::vector<RavuScriptActionType> kinds;
        for (const auto& action : list) kinds.push_back(action->type);
        return kinds;
    }

    RavuScriptEditorUI& scripts = Dialogs::Get<RavuScriptEditorUI>();
    using Kind = RavuScriptActionType;
};

TEST_F(ScriptPanelsTest, ActionsAreAddedMovedCopiedAndUndone) {
    scripts.OnClickNewScript();
    AddLast(Kind::REPEAT);
    AddLast(Kind::MOVE);
    // A new action concerns the objects of the one before it.
    Script()->actions[1]->SetProperty("targetObjects", RavuValue::ObjectSet({7}));
    AddLast(Kind::KILL);
    EXPECT_THAT(*Script()->actions[2]->GetProperty("targetObjects")->intListValue, ElementsAre(7));

    // A place with a block means the list inside that action, here the one of REPEAT, and not the
    // script's own list.
    const ActionPlace inside{.script = Script(), .block = Script()->actions[0]};
    Add(Kind::WAIT, inside);
    EXPECT_THAT(Kinds(inside.List()), ElementsAre(Kind::WAIT));

    // Copying takes the actions marked as selected, wherever they are nested.
    inside.List()[0]->selected = true;
    scripts.OnClickCopy();
    scripts.PasteActions({.script = Script(), .index = 1});
    EXPECT_THAT(Kinds(Script()->actions), ElementsAre(Kind::REPEAT, Kind::WAIT, Kind::MOVE, Kind::KILL));
    scripts.OnClickDelete();
    // The count includes nested actions. Before the deletion there were five: REPEAT with a WAIT
    // inside, the pasted WAIT, MOVE and KILL.
    EXPECT_EQ(Script()->GetActionCount(), 4);

    // Two steps take back the deletion and the paste, in that order.
    for (int n = 0; n < 2; ++n) editor.Undo();
    EXPECT_THAT(Kinds(Script()->actions), ElementsAre(Kind::REPEAT, Kind::MOVE, Kind::KILL));
    while (editor.CanUndo()) editor.Undo();
    EXPECT_FALSE(scripts.Script) << "the script isn't there any more: the list is";
}

// Else blocks that are pasted into themselves a few times fill the memory.
TEST_F(ScriptPanelsTest, ARowIsMadeWithoutWhatTheFirstOneHolds) {
    scripts.OnClickNewScript();
    scripts.OnChangeScriptTab(int(ScriptEditorScriptTab::ACTIONS));
    AddLast(Kind::REPEAT);
    Add(Kind::WAIT, {.script = Script(), .block = Script()->actions[0]});
    AddLast(Kind::KILL);
    std::vector<RavuScriptActionItem*> rows;
    scripts.object->CollectInTree(rows, true);
    // Three rows are expected, for REPEAT, the WAIT inside it and KILL. If a row were copied from
    // the first one with its contents, KILL would bring a second WAIT and make it four.
    EXPECT_EQ(int(rows.size()), Script()->GetActionCount());
}

TEST_F(ScriptPanelsTest, ValuesAreEditedInsideOut) {
    auto& dialog = Dialogs::Get<RavuValueUI>();
    RavuValuePtr saved;
    dialog.Open(
        *RavuValue::Float(3), "speed", {RavuValueCategory::INT, RavuValueCategory::FLOAT}, true,
        [&](RavuValuePtr value) { saved = value; });
    runtime.RunFrame(0.3);
    // Kinds of whole numbers come first, then those of all numbers, by the same names.
    const auto choose = [&](const std::string& name, bool isWhole) {
        // Options are read again at each call, because the list can differ between the whole value
        // and an operand.
        const auto& options = Seen("typeDropdown")->Get<Dropdown>()->Options();
        std::vector<int> found;
        for (int n = 0; n < int(options.size()); ++n) {
            if (options[size_t(n)].text == name) found.push_back(n);
        }
        // A failed assertion leaves this lambda only, and the test goes on after it.
        ASSERT_EQ(found.size(), 2u);
        dialog.OnChangeType(found[isWhole ? 0 : 1]);
    };
    choose("Add", false);
    std::vector<RavuValueItem*> operands;
    Seen("valueContainer")->CollectInTree(operands);
    ASSERT_EQ(operands.size(), 2u);
    // Operands are edited in the same dialog, one level further in. Saving there returns to the
    // sum, and only saving the sum itself calls back.
    operands[0]->OnClickEdit();
    choose("Constant", false);
    Seen("numberInput")->Get<NumberInput>()->onType.Raise(0.0025f);
    dialog.OnClickSave();
    EXPECT_FALSE(saved) << "only the operand is done";
    operands[1]->OnClickEdit();
    choose("Constant", true);
    Seen("numberInput")->Get<NumberInput>()->onType.Raise(-2.9f);
    // Goes back without saving, so the switch of the second operand to a whole number is dropped
    // and it stays a FLOAT_CONSTANT.
    dialog.Back();
    dialog.OnClickSave();
    ASSERT_TRUE(saved);
    EXPECT_FALSE(dialog.IsOpen());
    EXPECT_EQ(saved->type, RavuValueType::FLOAT_ADD);
    EXPECT_EQ((*saved->subValues)[0]->floatValue, 0.0025f);
    EXPECT_EQ((*saved->subValues)[1]->type, RavuValueType::FLOAT_CONSTANT) << "going back changes nothing";
}

TEST_F(ScriptPanelsTest, ValuesOfAnotherLevelNameNobody) {
    auto& dialog = Dialogs::Get<RavuValueUI>();
    RavuValuePtr saved;
    // Starts from an empty set, so whatever is returned came from the clipboard.
    const auto paste = [&] {
        dialog.Open(
            *RavuValue::ObjectSet({}), "targets", {RavuValueCategory::OBJECT_SET}, true,
            [&](RavuValuePtr value) { saved = value; });
        dialog.OnClickPaste();
        dialog.OnClickSave();
        return *saved->intListValue;
    };
    dialog.Open(
        *RavuValue::ObjectSet({1, 2}), "targets", {RavuValueCategory::OBJECT_SET}, true, [](RavuValuePtr) {});
    dialog.OnClickCopy();
    dialog.Close();
    EXPECT_THAT(paste(), ElementsAre(1, 2));
    Dialogs::Get<RavuScriptEditorUI>().Close();
    editor.NewLevel();
    // Ids count within one level. In the new one, 1 and 2 would mean other objects or none, so the
    // pasted set is empty.
    EXPECT_THAT(paste(), ElementsAre());
}

// With another finger, the author closes what the first one still drags.
TEST_F(ScriptPanelsTest, AFingerThatStaysChangesNothing) {
    RavuValuePtr saved;
    auto& dialog = Dialogs::Get<RavuValueUI>();
    dialog.Open(*RavuValue::Float(3), "speed", {RavuValueCategory::FLOAT}, true, [&](RavuValuePtr value) {
        saved = value;
    });
    runtime.RunFrame(0.3);
    NumberInput& number = *Seen("numberInput")->Get<NumberInput>();
    // The drag is begun and not ended before saving. What it sends afterwards must not reach the
    // value already handed over.
    number.onDragStart.Raise();
    dialog.OnClickSave();
    number.onDrag.Raise(50);
    EXPECT_EQ(saved->floatValue, 3);

    scripts.OnClickNewScript();
    runtime.RunFrame(0.3);
    NumberInput& count = *Seen("activationCountInput")->Get<NumberInput>();
    count.onDragStart.Raise();
    count.onDrag.Raise(50);
    // Leaves the script while the drag is still open. The end of the drag comes too late, and the
    // count of activations stays at 0.
    scripts.OnClickScriptList();
    count.onDragEnd.Raise();
    EXPECT_EQ(Level().ravuScripts.begin()->value->maxActivationCount, 0);
}

TEST_F(ScriptPanelsTest, PicksOnTheCanvasComeBackToTheirValue) {
    const auto bumper = Place("Bumper", {30, 0});
    scripts.OnClickNewScript();
    RavuValuePtr saved;
    auto& dialog = Dialogs::Get<RavuValueUI>();
    dialog.Open(
        *RavuValue::ObjectSet({}), "objects", {RavuValueCategory::OBJECT_SET}, true,
        [&](RavuValuePtr value) { saved = value; });
    dialog.OnClickSelect();
    EXPECT_FALSE(dialog.IsOpen());
    EXPECT_FALSE(scripts.IsOpen());
    // A little below the centre of the bumper, which still hits it.
    editor.picking->LinkSelectPoint(bumper->pos - Vector2{0, 0.2f});
    editor.picking->SaveLinkSelection();
    EXPECT_TRUE(scripts.IsOpen());
    // Whoever gives up goes on where they were.
    dialog.OnClickSelect();
    // Nothing lies there, and going back ends the picking without saving. The value keeps the
    // bumper from the first pick.
    editor.picking->LinkSelectPoint({-50, 0});
    PressBack();
    EXPECT_TRUE(scripts.IsOpen() && dialog.IsOpen());
    dialog.OnClickSave();
    EXPECT_THAT(*saved->intListValue, ElementsAre(bumper->id));
}

TEST_F(ScriptPanelsTest, VariablesOfTheLevelAndOfScripts) {
    scripts.OnClickNewVariable();
    auto& dialog = Dialogs::Get<RavuVariableUI>();
    dialog.OnChangeName("speed");
    // Until it is created, the variable lives in the dialog alone and the level has none.
    EXPECT_EQ(Level().variables.Count(), 0u);
    dialog.OnChangeType(int(RavuValueCategory::FLOAT));
    dialog.OnClickCreate();
    ASSERT_EQ(Level().variables.Count(), 1u);
    const auto speed = Level().variables.begin()->value;
    EXPECT_EQ(speed->initialValue->type, RavuValueType::FLOAT_CONSTANT);

    dialog.Open(*speed, nullptr, true);
    // An empty name is refused and the old one stays.
    dialog.OnChangeName("");
    EXPECT_EQ(speed->name, "speed");
    dialog.OnChangeName("haste");
    EXPECT_EQ(Level().variables.begin()->value->name, "haste");
    dialog.Close();
    editor.Undo();
    EXPECT_EQ(Level().variables.begin()->value->name, "speed");

    scripts.OnClickNewFunction();
    // With a function open, the new variable belongs to that script, and the count in the level
    // stays at 1. No name is typed, so the one the dialog offers has to do.
    scripts.OnClickNewVariable();
    dialog.OnClickCreate();
    EXPECT_EQ(Script()->variables.size(), 1u);
    EXPECT_EQ(Level().variables.Count(), 1u);
    scripts.OnClickAddParameter();
    Dialogs::Get<RavuScriptParameterUI>().OnClickCreate();
    EXPECT_EQ(Script()->parameters.size(), 1u);
}

}
