// The developers' tools, as a developer uses them: with keys, taps and typed commands.
#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/TextField.h"
#include "engine/data/JsonBinding.h"
#include "engine/debug/LogConsole.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/BinaryWriter.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "engine/platform/Application.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/debug/DebugInfo.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/debug/AutomatedTestController.h"
#include "src/features/debug/DebugTrigger.h"
#include "src/features/debug/DebugUI.h"
#include "src/features/debug/FakeAdUI.h"
#include "src/features/debug/LogConsoleUI.h"
#include "src/features/debug/commands/RaceTestData.h"
#include "src/features/debug/commands/ReplayMigration.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/DurationText.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Uses the developers' tools through the same input as a developer and checks what they show, log
// or write to disk. The tools are put over the interface once for a suite, so their state goes
// from one test to the next and tests close what they open. Log lines are caught in `log`, which
// Run empties before it gives a command to the console. Further fixtures build on this one: one
// answers in place of the servers, the other makes replay files of old formats.
class DebugTest : public ShellFixture {
protected:
    // The base comes first, as it makes the canvas that the tools are put on. GoogleTest calls
    // this once for each suite, so also for the two fixtures derived from this one.
    static void SetUpTestSuite() {
        ShellFixture::SetUpTestSuite();
        Object& top = Interface::Current().Canvases().front()->Get<Canvas>()->GetBand(Band::TOASTS);
        Content::Current().Get<Template>("overlays/developer_tools")->Instantiate(top);
    }

    DebugTest() {
        Log::SetListener([this](LogLevel, std::string_view line) { log.emplace_back(line); });
    }
    // The listener holds a pointer to this test and has to be gone before the test is.
    ~DebugTest() override { Log::SetListener(nullptr); }

    // What the command logs, without its own line.
    std::vector<std::string> Run(const std::string& command) {
        // Emptied first, so the result holds nothing of earlier commands. The result is a copy:
        // what is logged later, such as after an answer of the servers, is found in `log` alone.
        log.clear();
        LogConsole::Current().Run(command);
        if (!log.empty() && log.front().starts_with("> ")) log.erase(log.begin());
        return log;
    }
    // Down and up arrive before the same frame, so the key has to count as pressed even if it is
    // up again by then. Keys that must stay down, such as Alt, are fed by hand instead.
    void Press(Key key) {
        input.FeedKey(key, true);
        input.FeedKey(key, false);
        runtime.RunFrame(0.02);
    }
    // A label that cannot be seen reads as an empty text, so the expectation fails with a message
    // and no null is followed.
    std::string Read(const char* label) {
        Object* found = Seen(label);
        return found ? found->Get<Label>()->Text() : "";
    }

    std::vector<std::string> log;
};

// --- Overlays ---------------------------------------------------------------------------------------------

TEST_F(DebugTest, NumbersLieOverTheGameInTwoSteps) {
    DebugInfo& info = DebugInfo::Instance();
    // Given while the mode is still NONE, so it must not bring up the overlay by itself.
    info.AddGeneralInfo("nobody reads this");
    EXPECT_FALSE(Seen("generalLabel"));

    Press(Key::P);
    EXPECT_EQ(info.Mode(), DebugInfoMode::BASIC);
    EXPECT_THAT(Read("generalLabel"), HasSubstr(" (0.0) "));  // nothing is measured yet
    info.AddGeneralInfo("Ping: 35");
    info.AddDetailedInfo("X: 1");
    // The frame takes 0.02 seconds: 1 / 0.02 gives the 50.0 frames per second and 0.02 * 1000 the
    // 20.0 milliseconds expected below.
    runtime.RunFrame(0.02);
    EXPECT_THAT(
        Read("generalLabel"),
        testing::AllOf(StartsWith("Fps: 50.0 FT: 20.0"), testing::EndsWith(" Ping: 35")));
    runtime.RunFrame(0.02);
    EXPECT_THAT(Read("generalLabel"), testing::Not(HasSubstr("Ping")));  // only for one frame

    Press(Key::P);
    // Added anew, as information lasts for one frame. The lines are shown in the order in which
    // they were added, after the tool's own.
    info.AddDetailedInfo("X: 1");
    info.AddDetailedInfo("Y: 2");
    runtime.RunFrame(0.02);
    EXPECT_THAT(Read("detailedLabel"), testing::AllOf(StartsWith("SP: "), testing::EndsWith("\nX: 1\nY: 2")));

    // Alt stays down over the frame in which C is pressed, which opens the console. The next P is
    // then text for its input field and must not switch the mode.
    input.FeedKey(Key::LEFT_ALT, true);
    Press(Key::C);
    input.FeedKey(Key::LEFT_ALT, false);
    Press(Key::P);  // is a letter now
    EXPECT_EQ(info.Mode(), DebugInfoMode::ALL);
    LogConsoleUI::Instance().Close();
    // The console needs a moment to go. Pressed after that, P is a shortcut again and leads from
    // ALL back to NONE.
    Wait(0.5);
    Press(Key::P);
    EXPECT_EQ(info.Mode(), DebugInfoMode::NONE);
    EXPECT_FALSE(Seen("generalLabel"));
}

TEST_F(DebugTest, TheConsoleShowsTheLogAndRunsWhatIsTyped) {
    LogConsoleUI& console = LogConsoleUI::Instance();
    console.OnCreate();  // the test listens otherwise
    console.Toggle();
    Wait(0.5);
    Log::Info("first line\nsecond line");
    auto& field = *Seen("commandInputField")->Get<TextField>();
    EXPECT_TRUE(field.IsEditing());
    // A setting without a value after it is read and not changed, so the console has to answer
    // with 10.
    input.FeedText("settings.game.maxLocalRunHistorySize");
    runtime.RunFrame(0.02);
    Press(Key::RETURN);
    Wait(0.3);
    // Read from the screen, since the console now listens to the log in place of the test.
    EXPECT_TRUE(CanRead("second line") && CanRead("10"));
    // The field is emptied but keeps the focus, so that the next command can be typed straight
    // away.
    EXPECT_EQ(field.Text(), "");
    EXPECT_TRUE(field.IsEditing());
    Press(Key::ESCAPE);
    Wait(0.5);
    console.Close();
    EXPECT_FALSE(LogConsole::Current().isShown);
}

TEST_F(DebugTest, AltBringsASecondFingerThatCanBeSeen) {
    Screens::Instance().OpenEditor();
    Wait(0.5);
    const auto countMarkers = [&] {
        int count = 0;
        // The container may keep markers that are not in use, so the active ones are counted; each
        // adds 1 and the others 0.
        for (const Object* child : Seen("pointerContainer")->Children()) count += child->IsActive();
        return count;
    };
    input.FeedKey(Key::LEFT_ALT, true);
    // One touch is fed and two markers are expected: the second belongs to the finger that Alt
    // adds.
    input.FeedTouch(0, TouchPhase::BEGAN, {160, 90});
    runtime.RunFrame(0.02);
    EXPECT_EQ(countMarkers(), 2);
    input.FeedKey(Key::LEFT_ALT, false);
    input.FeedTouch(0, TouchPhase::ENDED, {160, 90});
    runtime.RunFrame(0.02);
    EXPECT_EQ(countMarkers(), 0);
    // The screens outlive this test, so the editor is left again for the next one.
    Screens::Instance().OpenMenu();
}

TEST_F(DebugTest, ThreeQuickTapsInACornerOpenSomething) {
    const auto tapAt = [&](Vector2 place, double pause) {
        Wait(pause);
        Tap(place);
    };
    const Vector2 corner(310, 5);                                     // lower right
    // Each pause comes before its tap, so the first one plays no part. The taps lie 0.2 and 0.4
    // seconds apart, 0.6 from first to last, which is too slow.
    for (const double pause : {0.0, 0.2, 0.4}) tapAt(corner, pause);  // the last one comes too late
    EXPECT_FALSE(Dialogs::FindOpen<DebugUI>());
    // The pauses from the late tap on are 0.05, 0.05 and 0.1, so it lies 0.2 seconds before the
    // last one and can be the first of the three. The tap in the middle of the screen does not
    // prevent that.
    tapAt({100, 90}, 0.05);
    tapAt(corner, 0.05);
    tapAt(corner, 0.1);
    EXPECT_TRUE(Dialogs::FindOpen<DebugUI>());
}

// --- Commands ---------------------------------------------------------------------------------------------

class DebugCommandsTest : public DebugTest {
protected:
    // The real controller is removed before its replacement is added, so requests of the commands
    // end in RequestsInTest. They stay open there until the test answers or refuses them.
    DebugCommandsTest() {
        if (auto* real = RequestController::FindInstance()) real->Destroy();
        servers = Object::Make(runtime.Scenes().front()->Root())->Add<RequestsInTest>();
    }

    // Belongs to the object in the scene, not to this test.
    RequestsInTest* servers;
};

TEST_F(DebugCommandsTest, ChangeThePlayerOnceTheServersAgree) {
    User& user = *Session().User;
    // Higher than the trophies set below, which therefore must not change the record.
    user.maxTrophies = 900;
    EXPECT_THAT(Run("trophies -1"), ElementsAre("trophies should be >= 0"));
    EXPECT_THAT(Run("skin nothing"), ElementsAre(StartsWith("invalid skin, possible values: default, cat")));
    EXPECT_THAT(Run("displayName \" a \""), ElementsAre("displayName should be between 2 and 15 characters"));
    EXPECT_THAT(Run("country xx"), ElementsAre("unsupported country xx"));
    // Wrong values are turned down before anything is sent: none of the four commands has asked
    // the servers.
    EXPECT_EQ(servers->Asked(), "");

    Run("trophies 300");
    EXPECT_EQ(servers->Asked(), R"(user/setTrophies {"trophies":300})");
    servers->Answer();
    // Looked for in `log`, as this line comes with the answer, after Run has returned.
    EXPECT_THAT(log, Contains("trophies set to 300"));
    EXPECT_EQ(user.trophies, 300);
    EXPECT_EQ(user.maxTrophies, 900);
    EXPECT_THAT(Run("trophies"), ElementsAre("300"));

    Run("country fr");
    // A refusal is logged as its result, and the player keeps the old country. The change is made
    // when the servers agree, not when they are asked.
    servers->Refuse("INVALID_DATA");
    EXPECT_THAT(log, Contains("result_invalid_data"));
    EXPECT_NE(user.country, Country::FR);

    Run("removeSecondaryTrail");
    // Removing uses the same request as setting, with null as the trail.
    EXPECT_EQ(servers->Asked(), R"(user/setSecondaryTrail {"secondaryTrail":null})");
    servers->Answer();
    // There are no ghost skins yet. The upper bound is the count less one, so 0 gives -1 and no
    // index is accepted.
    EXPECT_THAT(Run("ghostSkin 0 fox"), ElementsAre("index should be between 0 and -1"));
}

TEST_F(DebugCommandsTest, ChangeSettingsAndTheLocalDataAsAText) {
    LocalSettings& settings = LocalData::Instance().settings;
    EXPECT_THAT(
        Run("settings.game.showInputDuringReplay true"),
        ElementsAre("settings.game.showInputDuringReplay set to True"));
    EXPECT_TRUE(settings.game.showInputDuringReplay);

    // Nothing was decrypted yet, so there is no text to read back. The command says so and leaves
    // the data in memory alone, as the next check shows.
    EXPECT_THAT(Run("encryptLocalData"), ElementsAre(StartsWith("there is no ")));
    EXPECT_TRUE(LocalData::Instance().settings.game.showInputDuringReplay);
    EXPECT_THAT(Run("decryptLocalData"), ElementsAre("local data decrypted"));
    const std::string path = Folders::Data() + "/localData.json";
    // The decrypted data lie in this file as plain JSON. One value is changed in it as with a text
    // editor, and encrypting has to read the file back into the running game.
    std::string text = Files::ReadText(path);
    const std::string old = "\"zptRound\": \"round-of-16\"";
    // Has to stop the test if the text is missing: find would give npos, and replace throws for a
    // position beyond the end.
    ASSERT_THAT(text, HasSubstr(old));
    Files::Write(path, text.replace(text.find(old), old.size(), "\"zptRound\": \"final\""));
    EXPECT_THAT(Run("encryptLocalData"), ElementsAre("local data encrypted"));
    EXPECT_EQ(LocalData::Instance().zptRound, "final");
    // The plain text would otherwise remain for later tests, and the command above expects that
    // there is none.
    Files::Delete(path);
}

TEST_F(DebugCommandsTest, LookIntoALevelOfTilesAndSaveItUnderAnotherId) {
    EXPECT_THAT(Run("overwriteLevel other 3"), ElementsAre("open a level first"));
    Screens::Instance().OpenEditor();
    Wait(0.5);
    EditorScreen& editor = EditorScreen::Current();
    const std::string unit = "f634ab21-3066-494a-adeb-1797488a511f";
    // One solid unit, one trigger and one for which the property is not set at all, as the empty
    // text is left out below.
    const char* physics[] = {"KINEMATIC_SOLID", "KINEMATIC_TRIGGER", ""};
    for (int n = 0; n < 3; ++n) {
        auto data = std::make_shared<ObjectTileData>();
        data->tileId = unit;
        data->properties.Set("sprite", "s1");
        if (*physics[n]) data->properties.Set("physicsType", physics[n]);
        // The tiles go to x 10, 12 and 14 in the same row, so none takes the place of another.
        editor.placing->PlaceTile(data, {10 + 2 * n, 10});
    }
    // PlaceTile is called past the editor's own input, so the change is registered by hand. This
    // gives the undo further down a state with three tiles to return to.
    editor.RegisterChange("editor_change_place_tile", false);
    EXPECT_THAT(
        Run("countTiles " + unit),
        ElementsAre("total: 3\ns1,KINEMATIC_SOLID: 1\ns1,KINEMATIC_TRIGGER: 1\ns1: 1"));
    // Of the three tiles the solid one cannot be replaced. It alone is still counted as a unit
    // afterwards, until a single undo brings back the other two.
    EXPECT_THAT(
        Run("replaceUnits"), Contains("replaced 2 unit tiles (1 were solid and could not be replaced)"));
    EXPECT_THAT(Run("countTiles " + unit), ElementsAre(StartsWith("total: 1")));
    editor.Undo();
    EXPECT_THAT(Run("countTiles " + unit), ElementsAre(StartsWith("total: 3")));

    const std::string oldId = editor.LocalLevel->id;
    // An id becomes part of a path, and this one would lead out of the folder of levels. It is
    // turned down and the level keeps its id.
    Run("overwriteLevel ../other 3");
    EXPECT_EQ(editor.LocalLevel->id, oldId);
    Run("overwriteLevel other 3");
    EXPECT_EQ(editor.LocalLevel->id, "other");
    EXPECT_EQ(editor.LocalLevel->version, 3);
    std::vector<std::string> ids;
    for (const auto& level : LocalData::Instance().GetLocalLevelList().localLevels) ids.push_back(level->id);
    // Saving under another id adds a level. The one it came from stays in the list.
    EXPECT_THAT(ids, testing::IsSupersetOf({oldId, std::string("other")}));
    Screens::Instance().OpenMenu();
}

// --- Old replays ------------------------------------------------------------------------------------------

class ReplayMigrationTest : public DebugTest {
protected:
    // With a frame of two words, if `length` says nothing else.
    static Bytes OldReplay(int32_t version, int32_t length = 8) {
        // Signature and version come first, then for version 2 a count of numbers and the numbers,
        // then two doubles, the length and the frame. Eight bytes of frame are written whatever
        // `length` claims, so another length makes a damaged file.
        BinaryWriter file;
        file.WriteCharacters("VEKO");
        file.WriteInt32(version);
        if (version == 2) {
            file.WriteInt16(2);
            file.WriteInt16(7);
            file.WriteInt16(9);
        }
        file.WriteDouble(1.5);
        file.WriteDouble(0.25);
        file.WriteInt32(length);
        file.WriteCharacters("abcdefgh");
        // A member of a local variable is not moved by itself on return, so the move is spelled
        // out.
        return std::move(file.data);
    }
    std::string path = Folders::Data() + "/run.replay";
};

TEST_F(ReplayMigrationTest, TurnsTheWordsOfOldFiles) {
    for (const int32_t version : {1, 2}) {
        Files::Write(path, OldReplay(version));
        EXPECT_TRUE(ReplayMigration::MigrateReplay(path));
        const Bytes bytes = Files::Read(path);
        BinaryReader file(bytes);
        // The signature changes along with the version, and so a migrated file can be told from an
        // old one.
        EXPECT_EQ(file.ReadCharacters(4), "VEK~");
        EXPECT_EQ(file.ReadInt32(), 3);
        // The new format has the count for every file. Version 1 had none and gets 0, while
        // version 2 keeps its 2 numbers.
        EXPECT_EQ(file.ReadInt16(), version == 1 ? 0 : 2);
        if (version == 2) {
            EXPECT_EQ(file.ReadInt16(), 7);
            EXPECT_EQ(file.ReadInt16(), 9);
        }
        EXPECT_EQ(file.ReadDouble(), 1.5);
        EXPECT_EQ(file.ReadDouble(), 0.25);
        EXPECT_EQ(file.ReadInt32(), 8);
        // Each word of four bytes is turned round by itself: "abcd" becomes "dcba" and "efgh"
        // becomes "hgfe". The order of the words stays.
        EXPECT_EQ(file.ReadCharacters(8), "dcbahgfe");
        EXPECT_FALSE(ReplayMigration::MigrateReplay(path));  // it is a new one now
    }
}

TEST_F(ReplayMigrationTest, ReadsPackedFilesAndRunsOfBots) {
    const int16_t footprint[] = {5};
    Files::Write(path, Gzip::Compress(OldReplay(1)));
    // The flag says that the file is packed. It is also packed again when written, as the next
    // line has to unpack it.
    EXPECT_TRUE(ReplayMigration::MigrateReplay(path, true, footprint));
    const Bytes replay = Gzip::Decompress(Files::Read(path));
    // Version 1 lacks the count and the numbers. The count takes 2 bytes and the single number 2
    // more, which makes the 4.
    EXPECT_EQ(replay.size(), OldReplay(1).size() + 4);
    // The signature takes 4 bytes, the version 4 and the count 2, so the first number begins at
    // byte 10.
    EXPECT_EQ(BinaryReader(ByteSpan(replay).subspan(10)).ReadInt16(), 5);

    // Runs of bots have neither doubles nor a length: the words follow the version and go on to
    // the end of the file.
    BinaryWriter run;
    run.WriteCharacters("VEKO");
    run.WriteInt32(2);
    run.WriteCharacters("abcdefgh");
    Files::Write(path, run.data);
    EXPECT_TRUE(ReplayMigration::MigrateCharacterReplay(path));
    const Bytes bytes = Files::Read(path);
    BinaryReader file(bytes);
    EXPECT_EQ(file.ReadCharacters(4), "VEK#");
    EXPECT_EQ(file.ReadInt32(), 3);
    EXPECT_EQ(file.ReadCharacters(8), "dcbahgfe");
    EXPECT_FALSE(ReplayMigration::MigrateCharacterReplay(path));

    // Nine bytes after the version are no whole number of words. The file must be refused before
    // anything is written over it.
    run.WriteByte(0);
    Files::Write(path, run.data);
    EXPECT_THROW(ReplayMigration::MigrateCharacterReplay(path), InvalidDataError);
    EXPECT_EQ(Files::Read(path), run.data);
}

TEST_F(ReplayMigrationTest, LeavesDamagedFilesAsTheyAre) {
    // A negative length, two that are whole words but more than the 8 bytes there are, and one
    // that ends within a word.
    for (const int32_t length : {-4, 8196, 12, 6}) {
        const Bytes file = OldReplay(1, length);
        Files::Write(path, file);
        EXPECT_THROW(ReplayMigration::MigrateReplay(path), Error) << length;
        // The file is the same byte for byte, so all checks have to come before the writing.
        EXPECT_EQ(Files::Read(path), file);
    }
}

TEST_F(ReplayMigrationTest, FindsTheRunsOfOldInstalls) {
    const auto level = LevelData::NewLevel();
    std::exception_ptr error;
    ASSERT_TRUE(LevelDataSerializer::Save(*level, error));
    // The file lies in the folder of its level, while the list below names a path that no longer
    // exists. It has to be found by the last part of that path.
    path = ReplayFolders::GetEditorFilePath(level->id, "run");
    Files::Write(path, OldReplay(1));
    LocalRunList list;
    list.levelId = level->id;
    // One run with a file, one that never had a path and one whose file is missing. The last two
    // are reported and passed over, so one replay is migrated.
    for (const char* id : {"run", "unsaved", "gone"}) {
        auto run = std::make_shared<LocalRun>();
        run->id = id;
        if (run->id != "unsaved") run->replayPath = "/where/it/was/" + run->id;
        list.localRuns.push_back(run);
    }
    Files::Write(
        ReplayFolders::GetEditorFolderPath() + "/" + level->id + "/runList.json", ToJson(list).ToString());
    const auto migrate = [&] {
        Run("migrateReplays");
        // The command goes on after Run has returned, so `log` is read after some frames and not
        // the result of Run.
        Wait(0.2);
        return log;
    };
    EXPECT_THAT(
        migrate(), testing::IsSupersetOf<testing::Matcher<std::string>>(
                       {"could not migrate replay unsaved: no replay path",
                        "could not migrate replay gone: replay file not found", "removing downloaded replays",
                        StartsWith("migrated 1 replays in ")}));

    // A damaged one ends all of it, and the downloaded ones stay.
    Files::Write(path, OldReplay(1, 12));
    // Written after the first migration, as that one removes the downloaded replays. This time the
    // damaged run claims 12 bytes and has 8, and the error comes before the removal.
    const std::string downloaded = ReplayFolders::GetDownloadedFolderPath() + "/kept";
    Files::Write(downloaded, "");
    EXPECT_THAT(migrate(), Contains(HasSubstr("Invalid read byte count 8, expected 12")));
    EXPECT_THAT(log, testing::Not(Contains(StartsWith("migrated"))));
    EXPECT_TRUE(Files::Exists(downloaded));
}

// --- Pages and records ------------------------------------------------------------------------------------

TEST_F(DebugTest, ThePageTriesErrorsAndSwitches) {
    DebugUI& page = Dialogs::Get<DebugUI>();
    page.Open();
    Wait(0.5);
    Tap(*Seen("testExceptionUncaughtButton"));
    EXPECT_THAT(log, Contains(HasSubstr("Dummy exception (uncaught)")));
    // Seven clicks have to end at the standard writer. The choice is static and stays after this
    // test, so it matters to later ones where the clicks stop.
    for (int n = 0; n < 7; ++n) page.OnClickToggleEditorSerializationPerformanceTest();
    EXPECT_EQ(LevelDataSerializer::SerializationPerformanceTest, LevelDataSerializer::LevelWriter::STANDARD);
    page.OnClickToggleCleanInterface();
    EXPECT_TRUE(LocalData::Instance().settings.general.cleanInterface);
    // A second click takes the setting back, as the local data are shared with other tests.
    page.OnClickToggleCleanInterface();
    page.OnClickResetGDPRConsent();
    page.OnClickTestExceptionCrashlytics();
    EXPECT_THAT(
        log,
        testing::IsSupersetOf({"this program has no consent forms", "this program has no crash reporter"}));
    // An alert that is still open is closed first, so that the next tap reaches the button and the
    // alert read afterwards is a new one.
    AlertController::Instance().Close();
    Wait(0.5);
    Tap(*Seen("testExceptionButton"));
    Wait(0.5);
    EXPECT_TRUE(CanRead("Something went wrong") && CanRead("ArgumentError"));
}

TEST_F(DebugTest, LaboratoriesMeetAnErrorOrTheEnd) {
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
    Object& stage = *Object::Make(runtime.Scenes().front()->Root());
    auto& controller = *stage.Add<AutomatedTestController>();
    // This scenario ends in an error that nobody catches. It has to be logged without ending the
    // program, while scenario 1 below ends it on purpose.
    controller.StartScenario(3);
    Wait(1.5);
    EXPECT_THAT(log, Contains(HasSubstr("Dummy exception (uncaught)")));
    EXPECT_FALSE(Application::Current().HasQuit());
    controller.StartScenario(1);
    Wait(0.7);
    EXPECT_TRUE(Application::Current().HasQuit());
    // The object hangs in the scene, which would keep it beyond this test.
    stage.Destroy();
}

TEST_F(DebugTest, AdvertisementsEndAsTheDeveloperChooses) {
    std::string ended;
    const auto open = [&] {
        Dialogs::Get<FakeAdUI>().Open([&](AdResult result, const std::string& message) {
            ended = std::string(EnumName(result)) + message;
            // The page has to be closed before it reports, so that whoever is told can open
            // something else at once.
            EXPECT_FALSE(Dialogs::FindOpen<FakeAdUI>());
        });
    };
    open();
    Dialogs::Get<FakeAdUI>().OnClickAdError();
    // The name of the result and its message in one text. Cancelling gives no message, so only the
    // name is left below.
    EXPECT_EQ(ended, "ERRORfake error");
    open();
    Dialogs::Get<FakeAdUI>().Back();
    EXPECT_EQ(ended, "CANCELED");
}

TEST_F(DebugTest, SampleRacesAddUp) {
    // Players are numbered through both teams with three in each: the third of the second team is
    // 3 + 3 = 6.
    EXPECT_EQ(TeamRaceTestData::GetTeamRaceFromMenu().teams[1].players[2].id, "player_6");
    EXPECT_TRUE(RoundsRaceTestData::GetRoundsRace(1).teams[0].players[0].points.empty());
    EXPECT_EQ(RoundsRaceTestData::GetRoundsRace(3).round, 1);
    const RoundsRace race = RoundsRaceTestData::GetRoundsRace(5);
    EXPECT_EQ(race.teams[0].GetPoints(), 13);
    EXPECT_EQ(race.teams[1].position, 1);
    EXPECT_EQ(race.teams[0].competitive2v2EventResult->elo, 1771);
    EXPECT_EQ(race.teams[1].competitive2v2EventResult->elo, 1974);
    // The side with the lower number wins the duel with 1 and index 0, the other gets 0 and index
    // 1, and equal numbers give 0.5 and index 2.
    for (const auto& [own, other, score, index] :
         {std::tuple(0, 1, 1.0f, 0), {1, 0, 0.0f, 1}, {1, 1, 0.5f, 2}}) {
        EXPECT_EQ(RoundsRaceTestData::GetDuelScore(own, other), score);
        EXPECT_EQ(RoundsRaceTestData::GetDuelIndex(own, other), index);
    }
}

TEST_F(DebugTest, DurationsReadWell) {
    using enum DurationFormat;
    const struct {
        int seconds;
        const char *text, *withZeros, *shortText;
    } cases[] = {{0, "0s", "0s", "0s"},        {5, "5s", "5s", "5s"},
                 {60, "1m", "1m 0s", "1m"},    {65, "1m 5s", "1m 5s", "1m"},
                 {3600, "1h", "1h 0m", "1h"},  {3905, "1h 5m", "1h 5m", "1h"},
                 {86400, "1d", "1d 0h", "1d"}, {104705, "1d 5h", "1d 5h", "1d"},
                 {-104705, "0s", "0s", "0s"}};
    // At most two units are shown, and the rest is cut off. 104705 seconds are 86400 + 5 * 3600 +
    // 305, so "1d 5h", and the short form keeps "1d". A second unit of zero is shown on request
    // alone, and a negative span reads as "0s".
    for (const auto& [seconds, text, withZeros, shortText] : cases) {
        const TimeSpan span = TimeSpan::FromSeconds(seconds);
        EXPECT_EQ(StringUtils::GetDurationString(span, ABBREVIATION), text);
        EXPECT_EQ(StringUtils::GetDurationString(span, ABBREVIATION_AGO), text + std::string(" ago"));
        EXPECT_EQ(StringUtils::GetDurationString(span, ABBREVIATION, true), withZeros);
        EXPECT_EQ(
            StringUtils::GetDurationString(span, ABBREVIATION_AGO, true), withZeros + std::string(" ago"));
        EXPECT_EQ(StringUtils::GetShortDurationString(span, ABBREVIATION), shortText);
        EXPECT_EQ(
            StringUtils::GetShortDurationString(span, ABBREVIATION_AGO), shortText + std::string(" ago"));
    }
}

}
