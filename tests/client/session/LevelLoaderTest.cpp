/*
 * Drives the level loader through downloads, files that are already there, damaged files and
 * built-in levels, and checks what ErrorHandler tells the player. A download stays open until the
 * test writes its file and completes it, and the next frame lets the loader go on. The callback
 * gathers the outcome in one string and keeps result and exception, which the tests then pass to
 * ErrorHandler. No localization table is set, so a text appears as its key in brackets.
 */
#include "src/client/session/levels/LevelLoaderController.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/files/Gzip.h"
#include "src/client/backend/CloudStorage.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/session/Messages.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

// Ends its downloads when the test says so.
struct StorageInTest : CloudStorage {
    struct Request {
        std::string objectPath, filePath;
        TaskSource<> source;
    };
    std::vector<Request> requests;
    Task<> Download(const std::string& objectPath, const std::string& filePath) override {
        // Stored first, and the task is taken from the stored source, so that completing the entry
        // in the list ends the task the loader waits for.
        requests.push_back({objectPath, filePath, {}});
        return requests.back().source.GetTask();
    }
};

class LevelLoaderTest : public testing::Test {
protected:
    // The members are initialized by now, so the level is saved into the temporary folders. Its
    // bytes serve as the content of a whole, readable download.
    LevelLoaderTest() {
        LevelData level;
        level.id = "level";
        std::exception_ptr error;
        EXPECT_TRUE(LevelDataSerializer::Save(level, error));
        file = Files::Read(LevelDataSerializer::GetLocalFilePath("level"));
    }
    ~LevelLoaderTest() override { SetCatalogues({}); }

    template <class T>
    T* Add() {
        return runtime.AddScene("part").Add()->Add<T>();
    }
    void Load(const std::string& id, int32_t version = 1) {
        said.clear();
        loader->LoadLevel(
            id, version, [this](LevelLoaderResult result, auto level, std::exception_ptr exception) {
                // Appends instead of assigning, so a callback that ran twice would show as a
                // doubled text.
                said += std::string(EnumName(result)) + (level ? " " + level->id : "") +
                        (exception ? " why" : "");
                lastResult = result;
                lastException = exception;
            });
    }
    void EndDownload(const Bytes& content) {
        // The file has to be complete before the task is, since the loader reads it as soon as it
        // goes on.
        Files::Write(storage->requests.back().filePath, content);
        storage->requests.back().source.Complete();
        runtime.RunFrame(0.01);
    }

    // The order of the members matters: the folders and the content are in place before the
    // runtime, and the runtime before the components, whose initializers add scenes to it.
    TemporaryFolders folders;
    TemporaryContent content;
    Runtime runtime;
    TaskRunner* runner = Add<TaskRunner>();
    LevelLoaderController* loader = Add<LevelLoaderController>();
    StorageInTest* storage = Add<StorageInTest>();
    SpinnerInTest* spinner = Add<SpinnerInTest>();
    AlertInTest* alert = Add<AlertInTest>();
    Bytes file;
    std::string said;
    LevelLoaderResult lastResult{};
    std::exception_ptr lastException;
};

TEST_F(LevelLoaderTest, DownloadsOnceAndThenReadsTheFile) {
    Load("level", 3);
    EXPECT_EQ(storage->requests[0].objectPath, "levels/level-3.level");
    EXPECT_TRUE(spinner->open);
    EndDownload(file);
    EXPECT_EQ(said, "SUCCESS level");
    EXPECT_FALSE(spinner->open);
    // No frame is run after this call: with the file already there, the callback comes before
    // LoadLevel returns.
    Load("level", 3);
    EXPECT_EQ(said, "SUCCESS level");
    EXPECT_EQ(storage->requests.size(), 1u);
    // The loader has the download written to a file other than the final one, and no such file may
    // stay behind in the cache folder.
    EXPECT_TRUE(Files::List(Folders::Cache()).empty());
}

TEST_F(LevelLoaderTest, NeverTakesAPartForTheWhole) {
    const std::string path = LevelDataSerializer::GetDownloadedFilePath("level", 1);
    Load("level");
    // The first 30 bytes play a download that broke off halfway.
    Files::Write(storage->requests[0].filePath, ByteSpan(file).first(30));
    // One frame this long passes the loader's time limit. The request itself stays open, which is
    // why it can still be completed below.
    runtime.RunFrame(16);
    EXPECT_EQ(said, "ERROR_DOWNLOADING_LEVEL why");
    EXPECT_FALSE(Files::Exists(path));
    EndDownload(file);  // late, and useful all the same
    EXPECT_EQ(Files::Read(path), file);

    // Now the damaged file lies where finished downloads are kept. The loader has to notice that
    // it can't be read and ask the storage again.
    Files::Write(path, ByteSpan(file).first(30));
    Load("level");
    EndDownload(file);
    EXPECT_EQ(said, "SUCCESS level");

    Files::Write(path, ByteSpan(file).first(30));
    Load("level");
    // The second copy is unreadable as well. This ends in an error instead of a further download.
    EndDownload(Bytes{1, 2, 3});
    EXPECT_EQ(said, "ERROR_PARSING_DOWNLOADED_LEVEL why");

    // From a newer game: asking again would bring the same file.
    Bytes newer = Gzip::Decompress(file);
    // Changed in the unpacked bytes and packed again, so that the file is still intact and only
    // its content is refused.
    newer[4] = 99;
    Files::Write(path, Gzip::Compress(newer));
    size_t requests = storage->requests.size();
    Load("level");
    EXPECT_EQ(said, "ERROR_PARSING_DOWNLOADED_LEVEL why");
    EXPECT_EQ(storage->requests.size(), requests);
    ErrorHandler::HandleLevelLoaderError(lastResult, lastException);
    EXPECT_EQ(alert->said, "[unsupported_level_format]||ok");
}

TEST_F(LevelLoaderTest, SaysWhatFailed) {
    Load("../../level");
    // The id is refused within the call, before any frame, and the reason is an ArgumentError.
    EXPECT_EQ(said, "ERROR_DOWNLOADING_LEVEL why");
    ErrorHandler::HandleLevelLoaderErrorWithRetry(lastResult, lastException, nullptr, nullptr);
    EXPECT_EQ(alert->said, "[level_loader_error_downloading_level]|ArgumentError|retry|cancel");

    Load("level");
    storage->requests.back().source.Fail(
        std::make_exception_ptr(StorageException(StorageError::ErrorObjectNotFound, "")));
    runtime.RunFrame(0.01);
    ErrorHandler::HandleLevelLoaderError(lastResult, lastException);
    EXPECT_EQ(alert->said, "[level_loader_not_found]||ok");
    Load("level");
    // The request is never completed, so this is the time limit again. Unlike the missing object
    // above, it has no text of its own and falls back to the unknown error as the detail.
    runtime.RunFrame(16);
    ErrorHandler::HandleLevelLoaderError(lastResult, lastException);
    EXPECT_EQ(alert->said, "[level_loader_error_downloading_level]|[result_unknown_error]|ok");
    ErrorHandler::HandleReplayLoaderError(ReplayLoaderResult::ERROR_REPLAY_UNAVAILABLE, nullptr);
    EXPECT_EQ(alert->said, "[replay_loader_error_replay_unavailable]||ok");
}

TEST_F(LevelLoaderTest, TakesBuiltInLevelsFromTheContent) {
    Catalogues catalogues;
    catalogues.levels.tutorialLevels.emplace_back().id = "level";
    catalogues.levels.tutorialLevels.back().group = "Tutorial";
    SetCatalogues(catalogues);
    // The path is made of the group, the id and the version, so this content has version 1 only.
    content.AddFile("bytes", "Assets/_Levels/Tutorial/LevelData/level-1.bytes.gz", AsText(file));
    // Loading from the content needs real time and not just frames, hence the sleep of one
    // millisecond per round. After 1000 rounds it gives up, and the expectation that follows fails
    // instead of the test hanging.
    auto wait = [this] {
        for (int n = 0; n < 1000 && said.empty(); ++n) {
            runtime.RunFrame(0.01);
            usleep(1000);
        }
    };
    Load("level");
    wait();
    EXPECT_EQ(said, "SUCCESS level");
    Load("level", 2);
    wait();
    EXPECT_EQ(said, "ERROR_LOADING_STOCK_LEVEL");
    // The storage wasn't asked even for the missing version 2: a level of the catalogue comes from
    // the content or not at all.
    EXPECT_TRUE(storage->requests.empty());
}

}
