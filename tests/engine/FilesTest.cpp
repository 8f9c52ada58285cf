/*
 * Exercises the file layer on real temporary folders and checks what is left there after success,
 * failure, a full disk and a killed writer. The replacements for fsync and rename add their paths
 * to the list behind diskCalls when one is set, then go to the kernel directly. The rename one
 * also counts down renamesLeft, which lives outside these tests, and fails once it is used up. The
 * fixture's TemporaryFolders member is declared before path, because path is built from
 * Folders::Data().
 */
#include "engine/files/Files.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/Error.h"
#include "engine/files/FolderLock.h"
#include "engine/object/Runtime.h"
#include "tests/DiskCalls.h"
#include "tests/ResourceLimit.h"
#include "tests/TemporaryFolders.h"

// In place of the C library's: they note what this thread asks for while somebody listens.
static thread_local std::vector<std::string>* diskCalls = nullptr;

extern "C" int fsync(int file) {
    if (diskCalls) {
        // fsync gets only a number, so the link under /proc/self/fd gives the name that the file
        // has at this moment. A file synced before its rename is therefore noted under its
        // temporary name.
        auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file));
        diskCalls->push_back("sync " + path.string());
    }
    // Calling fsync by name here would end up in this function again, without end.
    return int(syscall(SYS_fsync, file));
}

extern "C" int rename(const char* from, const char* to) noexcept {
    if (diskCalls) diskCalls->push_back(std::string("rename ") + to);
    // Each call takes one off, failing ones too. With 1 left the next rename works and the one
    // after it fails with EIO.
    if (Brastel::renamesLeft-- <= 0) {
        errno = EIO;
        return -1;
    }
    return int(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
}

namespace Brastel {

class FilesTest : public testing::Test {
protected:
    TemporaryFolders folders;
    const std::string path = Folders::Data() + "/deep/down/file.txt";
};

TEST_F(FilesTest, WritesReadsCopiesMovesAndDeletes) {
    // Three bytes of byte order mark and three letters: ReadText drops the mark, while Read
    // returns all 6 bytes.
    Files::Write(path, "\xEF\xBB\xBFone");
    EXPECT_EQ(Files::ReadText(path), "one");
    EXPECT_EQ(Files::Read(path).size(), 6u);
    Files::Copy(path, Folders::Cache() + "/x/copy");
    Files::Write(path, "two");
    // The target still holds "two" here, so this also checks that a move replaces an existing
    // file.
    Files::Move(Folders::Cache() + "/x/copy", path);
    EXPECT_EQ(Files::ReadText(path), "one");
    EXPECT_THAT(Files::Find(Folders::Data(), "file.txt"), testing::ElementsAre(path));
    EXPECT_THAT(Files::List(Folders::Data() + "/deep/down"), testing::ElementsAre("file.txt"));
    EXPECT_TRUE(Files::List(Folders::Data() + "/nowhere").empty());

    std::string aside = Files::SetAside(path);
    EXPECT_FALSE(Files::Exists(path));
    Files::Write(path, "new");
    // The name from the first time is still taken. Using it again would overwrite "one", which the
    // next line looks for.
    EXPECT_NE(Files::SetAside(path), aside);
    EXPECT_EQ(Files::ReadText(aside), "one");
    Files::Delete(path);  // long gone
}

TEST_F(FilesTest, AFailedWriteNamesTheReasonAndLeavesNothingBehind) {
    // A folder in the file's place can't be replaced by a file, so the write fails late. The
    // listing then shows that no temporary file stays beside it.
    Files::MakeFolder(path);
    EXPECT_THROW(Files::Write(path, "text"), FileError);
    EXPECT_THAT(Files::List(Folders::Data() + "/deep/down"), testing::ElementsAre("file.txt"));
    EXPECT_THROW(Files::Read(path), FileError);
    EXPECT_THROW(Files::Read(Folders::Data() + "/none"), FileError);
    EXPECT_THROW(Files::Write("/proc/none/file", "text"), FileError);
}

TEST_F(FilesTest, AFullDiskLeavesTheOldFile) {
    Files::Write(path, "old");
    {
        // A cap of 1000 bytes on file size plays the full disk: the 5000 bytes can't be completed.
        // The block ends the limit before the old content is read back.
        ResourceLimit fullDisk(RLIMIT_FSIZE, 1000);
        EXPECT_THROW(Files::Write(path, std::string(5000, 'n')), FileError);
    }
    EXPECT_EQ(Files::ReadText(path), "old");
    EXPECT_THAT(Files::List(Folders::Data() + "/deep/down"), testing::ElementsAre("file.txt"));
}

TEST_F(FilesTest, AKilledWriterLeavesTheOldOrTheNewFileWhole) {
    // The contents differ in both letter and length, so a mixture or a cut file equals neither.
    const std::string old(3 << 20, 'o'), fresh(4 << 20, 'n');
    for (int n = 0; n < 30; ++n) {
        Files::Write(path, old);
        // The child only leaves its loop by being killed. Waiting for it makes sure that nobody
        // writes any more when the file is read. The delays run from 0 to 5800 microseconds, to
        // hit different moments of a write.
        pid_t writer = fork();
        if (writer == 0) {
            while (true) Files::Write(path, fresh);
        }
        usleep(useconds_t(n * 200));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        std::string left = Files::ReadText(path);
        ASSERT_TRUE(left == old || left == fresh) << "killed after " << n * 200 << " microseconds";
    }
}

// A power cut keeps only what was synced, and in no other order.
TEST_F(FilesTest, SyncsTheDataBeforeTheNameAndThenTheFolder) {
    std::vector<std::string> calls;
    // The list is local to this test, so the pointer has to be cleared again before the list goes
    // away.
    diskCalls = &calls;
    Files::Write(path, "text");
    diskCalls = nullptr;
    const std::string folder = Folders::Data() + "/deep/down";
    EXPECT_THAT(calls, testing::ElementsAre("sync " + path + ".new", "rename " + path, "sync " + folder));
}

TEST_F(FilesTest, AFolderIsKeptForOne) {
    {
        // The lock lasts as long as the object. A second one is refused even within the same
        // process, and the folder is free again after the block.
        const FolderLock first(Folders::Data());
        EXPECT_THROW(FolderLock(Folders::Data()), FolderInUseError);
    }
    EXPECT_NO_THROW(FolderLock(Folders::Data()));
}

TEST_F(FilesTest, BackgroundWorkEndsOnTheMainThreadWithItsFailure) {
    Runtime runtime;
    std::thread::id main = std::this_thread::get_id();
    std::vector<std::string> said;
    // Runs within RunFrame on the main thread, so said needs no lock. An empty exception_ptr means
    // that the work succeeded.
    auto then = [&](std::exception_ptr failure) {
        EXPECT_EQ(std::this_thread::get_id(), main);
        said.push_back(failure ? "failed" : "done");
    };
    Files::RunInBackground([this] { Files::Write(path, "from behind"); }, then);
    Files::RunInBackground([] { Files::Write("/proc/none/file", "text"); }, then);
    while (said.size() < 2) runtime.RunFrame(0.01);
    EXPECT_THAT(said, testing::ElementsAre("done", "failed"));
    EXPECT_EQ(Files::ReadText(path), "from behind");
}

TEST(FileNames, AreOnePlainComponent) {
    for (std::string good : {"a", "a b.level", "...", "é"}) EXPECT_TRUE(Files::IsPlainFileName(good)) << good;
    // The last name needs its length of 3 spelled out. Without it the string would end at the zero
    // byte and be the good name "a".
    for (std::string bad :
         {std::string(), std::string("."), std::string(".."), std::string("a/b"), std::string("..\\x"),
          std::string("a\0b", 3)}) {
        EXPECT_FALSE(Files::IsPlainFileName(bad)) << bad;
    }
}

}
