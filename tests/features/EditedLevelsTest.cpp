// What both editors owe to whoever builds a level: it survives being called away, shared and imported.
#include <gmock/gmock.h>

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/panels/EditorMenuUI.h"
#include "src/features/editor/panels/LevelSettingsUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelShareData.h"
#include "src/shared/records/levels/Level.h"
#include "tests/ResourceLimit.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Takes each test through both level editors and checks that work on a level reaches the disk, the
// servers or a shared file as it should. The parameter chooses the editor, and a new level is open
// in it before a test begins. Most tests use the gravity as a mark: SetGravity changes it in the
// open level and asks for a save, and StoredGravity reads what the file holds. Saving goes on in
// the background, so the difference between the two shows what was kept, refused or written over.
class EditedLevelsTest : public ShellFixture, public testing::WithParamInterface<bool> {
protected:
    // The members below have opened the editor by now, as their initializers run before this body.
    // The frame lets the new level take effect.
    EditedLevelsTest() { runtime.RunFrame(0.001); }
    ~EditedLevelsTest() override { Screens::Instance().OpenMenu(); }

    void SetGravity(float value) {
        editor.LevelData->gravity = {0, value};
        editor.SaveLevel(true);
    }
    static float StoredGravity(const std::string& levelId) {
        // Waits for saves that are under way, or the file might still hold the state before them.
        LevelDataSerializer::FinishSaving();
        std::exception_ptr error;
        return LevelDataSerializer::LoadLocalLevelData(levelId, error)->gravity.y;
    }

    static void OpenEditor() {
        GetParam() ? Screens::Instance().OpenRavuEditor() : Screens::Instance().OpenEditor();
    }
    // Static, as it is called while the members are still being initialized.
    static LevelEditorScreen& Opened() {
        OpenEditor();
        LevelEditorScreen::Current().NewLevel();
        return LevelEditorScreen::Current();
    }

    // Of a level that others know otherwise under its version. Gives the one under which it goes out.
    int32_t UploadAfter(const std::vector<Level>& uploaded, void (LevelEditorScreen::*upload)()) {
        // From here on the test answers in place of the servers.
        if (auto* real = RequestController::FindInstance()) real->Destroy();
        auto* requests = Object::Make(runtime.Scenes().front()->Root())->Add<RequestsInTest>();
        // Presses the first button of the open alert. The waits let one alert go and the next one
        // come before anything is tapped.
        const auto agree = [&] {
            Wait(0.5);
            Tap(*Seen(*Seen("buttonContainer"), "label"));
            Wait(0.5);
        };
        (editor.*upload)();
        agree();  // without a run
        agree();
        EXPECT_THAT(requests->Asked(), testing::StartsWith("level/upload"));
        requests->Refuse("INVALID_VERSION");
        // The refusal must not end the upload: the editor first asks which versions the servers
        // know and then offers to go on.
        EXPECT_THAT(requests->Asked(), testing::StartsWith("level/getSpecificLevels"));
        requests->Answer({{"levels", ToJson(uploaded)}});
        agree();
        // Read while the request is still open, before it is answered: this is the version sent,
        // and the local one may move on with the answer.
        const int32_t version = (*requests->open.at(0).body)["localLevel"]["version"].ToInt32();
        requests->Answer();
        return version;
    }

    LevelEditorScreen& editor = Opened();
    // Read from the editor, so it has to be declared after it. It stays the id of the first level,
    // whatever a test opens later.
    const std::string id = editor.LocalLevel->id;
};
INSTANTIATE_TEST_SUITE_P(, EditedLevelsTest, testing::Bool(), [](const auto& kind) {
    return kind.param ? "Objects" : "Tiles";
});

// By an invitation, or by the race that the leader of the group starts.
TEST_P(EditedLevelsTest, WhoeverIsCalledAwayLosesNothing) {
    Dialogs::Get<LevelSettingsUI>().Open();
    Wait(1);
    SetGravity(-5);
    Tap(*Seen("nameInputField"));
    input.FeedText("Mine");
    runtime.RunFrame(0.001);
    // The name is still being typed at this moment. Closing the pages has to take it over,
    // although nobody confirmed it.
    NavigationController::Instance().CloseAllUIs();
    Screens::Instance().OpenMenu();
    EXPECT_EQ(StoredGravity(id), -5);
    // Reads the local data from disk again, so that a name held in memory alone would be noticed.
    LocalData::Load();
    const auto* level = FindBy(LocalData::Instance().GetLocalLevelList().localLevels, &LocalLevel::id, id);
    ASSERT_TRUE(level);
    EXPECT_EQ((*level)->name, "Mine");
}

TEST_P(EditedLevelsTest, WhatAFullDiskRefusedIsSavedOnceThereIsRoom) {
    Wait(2);
    {
        // No file may grow beyond 0 bytes, so writing fails as on a full disk. The limit lasts to
        // the end of the block.
        ResourceLimit fullDisk(RLIMIT_FSIZE, 0);
        SetGravity(-5);
        Wait(2);
        LevelDataSerializer::FinishSaving();
        Wait(0.5);
        EXPECT_TRUE(CanRead(Localization::Get("save_level_error")));
    }
    // There is room again, and leaving the editor has to make up for the failed save.
    Screens::Instance().OpenMenu();
    EXPECT_EQ(StoredGravity(id), -5);

    // It is still there when there was none until the editor opens again, and no other level takes its place.
    OpenEditor();
    {
        ResourceLimit fullDisk(RLIMIT_FSIZE, 0);
        SetGravity(-6);
        // A new level would push out the one that cannot be saved, so the editor keeps the old one
        // and its id.
        editor.NewLevel();
        EXPECT_EQ(editor.LocalLevel->id, id);
        Screens::Instance().OpenMenu();
        OpenEditor();
        // The change was never written, so the editor can have it from memory alone.
        EXPECT_EQ(editor.LevelData->gravity.y, -6);
    }
    editor.NewLevel();
    EXPECT_NE(editor.LocalLevel->id, id);
    EXPECT_EQ(StoredGravity(id), -6);
}

// Nobody nests so deep by hand, but blocks can be pasted into themselves.
TEST_P(EditedLevelsTest, WhatCouldNotBeReadAgainIsNotSaved) {
    SetGravity(-5);
    // Saves at once and tells whether it worked. This gives the file a state that the refused save
    // must leave alone.
    ASSERT_TRUE(editor.SavePendingLevel());
    const auto variable = std::make_shared<RavuVariable>();
    // Each round puts the value so far into a new one, which ends in 1100 levels of nesting.
    for (int depth = 0; depth < 1100; ++depth) {
        const auto outer = std::make_shared<RavuValue>();
        outer->subValues.emplace().push_back(variable->initialValue);
        variable->initialValue = outer;
    }
    editor.LevelData->variables.Set(variable->id, variable);
    SetGravity(-6);
    Wait(2);
    EXPECT_EQ(StoredGravity(id), -5);
    Wait(0.5);
    EXPECT_TRUE(CanRead(Localization::Get("level_too_large")));
    // The change stays pending after the refusal. Once the variable is gone, the same call
    // succeeds and the -6 reaches the file.
    EXPECT_FALSE(editor.SavePendingLevel());
    editor.LevelData->variables.Remove(variable->id);
    EXPECT_TRUE(editor.SavePendingLevel());
    EXPECT_EQ(StoredGravity(id), -6);
}

TEST_P(EditedLevelsTest, ALevelThatCannotBeReadIsToldAndLeft) {
    Screens::Instance().OpenMenu();
    // Three bytes that are no level. They are written after the editor was left, so that its own
    // save cannot replace them.
    Files::Write(LevelDataSerializer::GetLocalFilePath(id), Bytes{1, 2, 3});
    OpenEditor();
    Wait(0.5);
    ASSERT_TRUE(CanRead(Localization::Get("open_level_error")));
    // No level is open while the question stands. Its button then gives a new one under another
    // id, and the damaged one is not reused.
    EXPECT_FALSE(editor.LevelData);
    Tap(*Seen(*Seen("buttonContainer"), "label"));
    Wait(0.5);
    ASSERT_TRUE(editor.LevelData);
    EXPECT_NE(editor.LocalLevel->id, id);
}

// After a backup, or from a second device.
TEST_P(EditedLevelsTest, WhoIsBehindTheirUploadedVersionGoesOnAfterIt) {
    Level uploaded;
    // The servers have version 4, so the level goes out as 5. The local one then stands at 6,
    // ready for the changes that follow.
    uploaded.version = 4;
    EXPECT_EQ(UploadAfter({uploaded}, &LevelEditorScreen::UploadLevel), 5);
    EXPECT_EQ(editor.LocalLevel->version, 6);
}

TEST_P(EditedLevelsTest, ACorrectedRankedLevelGoesOnAsTheNextVersion) {
    // The servers name no version this time, and the level goes out as 2. Unlike after an ordinary
    // upload, the local version stays at the one sent.
    EXPECT_EQ(UploadAfter({}, &LevelEditorScreen::UploadRankedLevel), 2);
    EXPECT_EQ(editor.LocalLevel->version, 2);
}

TEST_P(EditedLevelsTest, NotesGoWithTheEditor) {
    const std::string note = Localization::Get("zoom_reset");
    editor.ResetZoom();
    Wait(0.3);
    EXPECT_TRUE(CanRead(note));
    Screens::Instance().OpenMenu();
    Wait(0.3);
    OpenEditor();
    // Time enough for the note to show again if the editor had kept it.
    Wait(0.3);
    EXPECT_FALSE(CanRead(note));
}

TEST_P(EditedLevelsTest, ASharedFileBringsTheLevelBack) {
    SetGravity(-5);
    Dialogs::Get<EditorMenuUI>().Open(false);
    Dialogs::Get<EditorMenuUI>().OnClickShareLevel();
    // The level goes on after it was shared, so that the file and the stored level can be told
    // apart: -5 in one, -7 in the other.
    SetGravity(-7);
    editor.SavePendingLevel();
    std::exception_ptr error;
    const auto shared = LevelDataSerializer::LoadLevelShareData(
        LevelDataSerializer::GetShareFilePath(editor.LocalLevel->name), error);
    ASSERT_TRUE(shared);

    const auto open = [&](auto level, auto data) { editor.OpenLevel(level, data); };
    // With true the level comes in as a copy under a new id, and the original keeps its -7. With
    // false, further down, it takes the place of the level with the same id.
    LevelUtils::ImportLevelInternal(*shared, true, open);
    EXPECT_NE(editor.LocalLevel->id, id);
    EXPECT_EQ(editor.LevelData->gravity.y, -5);
    EXPECT_EQ(StoredGravity(id), -7);

    LevelUtils::ImportLevelInternal(*shared, false, open);
    // Long enough for a late save of the level that was open before, which would put back its own
    // gravity.
    Wait(2);
    EXPECT_EQ(editor.LocalLevel->id, id);
    EXPECT_EQ(StoredGravity(id), -5) << "what was open is not written over it";
}

TEST_P(EditedLevelsTest, NobodyGetsATimeOfAnotherLevel) {
    const auto run = std::make_shared<LocalRun>();
    run->time = 5000;
    LocalData::Instance().GetEditorRunList(id).localRuns.push_back(run);
    AuthorRuns::Set(*editor.LocalLevel, run.get());
    editor.OpenLevel(editor.LocalLevel, editor.LevelData);  // takes it for one of the level as it is
    const auto share = [&] {
        Dialogs::Get<EditorMenuUI>().Open(false);
        Dialogs::Get<EditorMenuUI>().OnClickShareLevel();
        std::exception_ptr error;
        return *LevelDataSerializer::LoadLevelShareData(
            LevelDataSerializer::GetShareFilePath(editor.LocalLevel->name), error);
    };
    run->replayPath = Folders::Cache() + "/author.replay";
    Files::Write(run->replayPath, "way");
    // The theme does not alter the course, so time and replay still go along. The gravity changed
    // below does, and the run no longer proves anything about the level.
    editor.LevelData->theme = "halloween";
    EXPECT_EQ(share().localLevel.authorTime, 5000);
    // The three bytes of "way", so the replay went into the file itself and not just its path.
    EXPECT_EQ(share().authorReplay.size(), 3u);
    SetGravity(-5);
    const LevelShareData shared = share();
    EXPECT_EQ(shared.localLevel.authorTime, 0);
    EXPECT_EQ(shared.levelData->authorTime, 0);
    EXPECT_TRUE(shared.authorReplay.empty());
    // Only what is shared loses the time. The level in the editor must not be changed by sharing
    // it.
    EXPECT_EQ(editor.LocalLevel->authorTime, 5000) << "the builder keeps it";
    EXPECT_EQ(editor.LevelData->authorTime, 5000);
}

// They say in another way on which level they were made.
TEST_P(EditedLevelsTest, RunsOfEarlierVersionsStillCount) {
    const auto made = std::make_shared<LocalRun>(), older = std::make_shared<LocalRun>();
    // The hashes that earlier versions would have given the same level. A run that carries one of
    // them was made on this very course.
    const std::vector<std::string> former = GetFormerCourseHashes(*editor.LevelData);
    made->courseHash = former.front();
    older->courseHash = "of another level";
    LocalData::Instance().GetEditorRunList(id).localRuns = {made, older};
    for (const auto& run : {made, older}) {
        AuthorRuns::Set(*editor.LocalLevel, run.get());
        editor.OpenLevel(editor.LocalLevel, editor.LevelData);
        // Has to be false for the run with the former hash and true for the one whose hash fits
        // nothing.
        EXPECT_EQ(AuthorRuns::IsOutdated(*editor.LocalLevel, GetCourseHash(*editor.LevelData)), run == older);
    }
}

// Also who copies the level with the keys finds it first in the list.
TEST_P(EditedLevelsTest, ACopyIsTheNewestLevel) {
    // Three days back, so that a copy which took over the date of its original would fail the
    // check against one day.
    editor.LocalLevel->creationDate = DateTime::Now() - TimeSpan::FromDays(3);
    // The keys that modify go down before S and come up after it, so S never counts alone.
    for (Key key : {Key::LEFT_CONTROL, Key::LEFT_SHIFT, Key::S}) input.FeedKey(key, true);
    runtime.RunFrame(0.001);
    for (Key key : {Key::S, Key::LEFT_SHIFT, Key::LEFT_CONTROL}) input.FeedKey(key, false);
    EXPECT_NE(editor.LocalLevel->id, id);
    EXPECT_GT(editor.LocalLevel->creationDate, DateTime::Now() - TimeSpan::FromDays(1));
}

}
