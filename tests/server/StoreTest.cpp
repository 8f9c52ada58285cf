/*
 * Checks the store from the outside: transactions, sorted lists, search, files, and what survives
 * when a database is closed and opened again. Records are made and edited inside Commit, which
 * keeps all of it or, after an exception, nothing, and then tells onCommitted and runs what was
 * left for AfterCommit. Tests of one store alone work in memory; those about restarts, upgrades,
 * the log and damage use a real file, which NewFile clears first.
 */
#include "src/server/store/Store.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files/Files.h"
#include "src/server/store/Collections.h"
#include "src/server/store/StoreDefinitions.h"

namespace Brastel {

// A record that stands in another list from one version of the program to the next.
struct Song {
    std::string title;
    int length = 0;
};
DESCRIBE(Song, title, length)
template <>
struct Collection<Song> {
    static constexpr const char* NAME = "songs";
    // Plays the two versions of the program: with false a song stands in a list by title, with
    // true in another by length. The whole process shares it, so a test that sets it has to put it
    // back.
    inline static bool isByLength = false;
    static Places GetPlaces(const Song& song) {
        if (isByLength) return {{"songs.length", "", song.length}};
        return {{"songs.title", "", song.title}};
    }
};

namespace {

using testing::ElementsAre;

std::string NewFile() {
    const std::string path = testing::TempDir() + "/store.db";
    // SQLite keeps two more files beside the database. A log left by an earlier run would belong
    // to another database, so they go as well.
    for (const char* ending : {"", "-wal", "-shm"}) Files::Delete(path + ending);
    return path;
}

User Named(const std::string& name) {
    User user;
    user.displayName = user.displayNameSearch = name;
    return user;
}

TEST(StoreTest, ATransactionHappensWholeOrNotAtAll) {
    Store store(":memory:");
    std::vector<std::string> written;
    store.onCommitted = [&](const std::vector<Written>& records) {
        for (const Written& record : records) written.push_back(record.id);
    };
    int after = 0;
    store.Commit([&] {
        store.Make<User>("b", Named("ben"));
        store.Make<User>("a", Named("ann"));
        store.AfterCommit([&] { ++after; });
    });
    EXPECT_THAT(written, ElementsAre("b", "a"));
    EXPECT_THROW(
        store.Commit([&] {
            store.Edit<User>("a").displayName = "changed";
            store.Remove<User>("b");
            EXPECT_EQ(store.Find<User>("b"), nullptr);
            store.AfterCommit([&] { ++after; });
            EXPECT_THAT(store.List("users.name"), ElementsAre("a"));  // a list sees what was just written
            throw InvalidDataError("no");
        }),
        InvalidDataError);
    // Still 1, from the first commit: what the failed transaction had left for later was dropped
    // along with its changes.
    EXPECT_EQ(after, 1);
    written.clear();
    store.Commit([&] {
        EXPECT_EQ(store.Get<User>("a").displayName, "ann");
        EXPECT_THAT(store.List("users.name"), ElementsAre("a", "b"));
        store.Edit<User>("a").displayName = "ann";
    });
    EXPECT_THAT(written, ElementsAre());  // what is the same isn't written
    store.Commit([&] {
        store.Edit<User>("b").displayNameSearch = "bob";
        // This presence is the first of the two "a" in the ids written; the second is the user,
        // who is edited after it.
        store.Make<UserPresence>("a").state = PresenceState::MENU;
        store.Edit<User>("a").displayNameSearch = "zoe";
        EXPECT_THAT(store.List("userPresences.online"), ElementsAre("a"));
        EXPECT_THAT(store.List("users.name"), ElementsAre("b", "a"));
    });
    EXPECT_THAT(written, ElementsAre("b", "a", "a"));  // in the order of the first edits, whatever was listed

    // Who is told of it can't undo it.
    store.onCommitted = [](const auto&) { throw InvalidDataError("I don't understand"); };
    store.Commit([&] {
        store.Edit<User>("a").displayName = "anna";
        store.AfterCommit([&] { ++after; });
    });
    // One from the first commit and one from this: the exception of onCommitted neither leaves
    // Commit nor keeps the later work from running.
    EXPECT_EQ(after, 2);
}

TEST(StoreTest, ListsGoOnAfterAnyPlace) {
    Store store(":memory:");
    store.Commit([&] {
        // The last name begins with the byte C3, which sorts after the ASCII letters, so the order
        // is anna, anne, ben and then this one.
        for (const char* name : {"anna", "anne", "ben", "\xC3\xA9mile"}) store.Make<User>(name, Named(name));
        EXPECT_THAT(store.List("users.name", {.prefix = "ann"}), ElementsAre("anna", "anne"));
        EXPECT_THAT(
            store.List(
                "users.name", {.limit = 2, .after = std::pair<ListValue, std::string>("anna", "anna")}),
            ElementsAre("anne", "ben"));
        // The row of before may have gone.
        const std::pair<ListValue, std::string> gone("bea", "bea");
        // No row is called "bea", yet the place holds: going down from it come anne and anna, and
        // going up there are two more, ben and the accented name.
        EXPECT_THAT(
            store.List("users.name", {.descending = true, .after = gone}), ElementsAre("anne", "anna"));
        EXPECT_EQ(store.Count("users.name", {.after = gone}), 2);
        EXPECT_THAT(store.List("users.name", {.limit = 1, .descending = true}), ElementsAre("\xC3\xA9mile"));
    });
}

TEST(StoreTest, ASearchPassesOverNothingWhereItPauses) {
    Store store(":memory:");
    store.Commit([&] {
        const std::string large(1'500'000, '-');  // two of them end a turn
        for (const char* id : {"a", "b", "c", "d", "e"}) store.Make<Song>(id, {large + id + "!"});
        for (const char* id : {"f", "g", "h"}) store.Make<Song>(id, {"!"});
        std::vector<std::string> found;
        std::string last;
        int turns = 0;
        // Search moves last along and empties it when it is through. The bound of 20 turns ends
        // the loop even if that never happens.
        do {
            for (std::string& id : store.Search("songs", "!", last, 2)) found.push_back(std::move(id));
        } while (++turns < 20 && !last.empty());
        EXPECT_THAT(found, ElementsAre("a", "b", "c", "d", "e", "f", "g", "h"));
        // Begins at the start again, as last is empty by now. Nothing matches in the two long
        // songs of this turn, so an empty result doesn't mean the end; only an empty last does.
        // The question mark counts as plain text, not as a wildcard for "b!".
        EXPECT_TRUE(store.Search("songs", "b?", last, 2).empty());
        EXPECT_EQ(last, "b") << "it goes on from there";
    });
}

TEST(StoreTest, EverythingIsThereAfterARestart) {
    const std::string path = NewFile();
    int64_t version = 0;
    {
        Store store(path);
        store.Commit([&] {
            store.Make<User>("a", Named("ann"));
            store.PutFile("levels/x.level", AsBytes("bytes"));
        });
        // What was committed before goes into the main file and what follows stays in the log, so
        // opening it again has to bring both together.
        store.Checkpoint();
        store.Commit([&] { store.Edit<User>("a").trophies = 30; });
        version = store.LastVersion();
        store.Sync();
        // Looked at while the store is open, since SQLite removes the log when the last connection
        // closes cleanly.
        for (const char* part : {"", "-wal"}) {
            EXPECT_EQ(std::filesystem::status(path + part).permissions(), std::filesystem::perms(0600))
                << "there are password hashes in it";
        }
    }
    Store store(path);
    EXPECT_EQ(store.LastVersion(), version);  // whatever the clock says now
    store.Commit([&] { EXPECT_EQ(store.Get<User>("a").trophies, 30); });
    EXPECT_EQ(AsText(*store.FindFile("levels/x.level")), "bytes");
    EXPECT_THAT(store.ListFiles("levels/"), ElementsAre("levels/x.level"));
}

TEST(StoreTest, AnOlderFileIsBroughtForward) {
    const std::string path = NewFile();
    {
        Store store(path, {});
        store.Commit([&] {
            store.Make<Song>("a", {"alpha", 5});
            store.Make<Song>("b", {"beta", 3});
        });
    }
    Collection<Song>::isByLength = true;
    // No song has lyrics, so this step throws. The lengths found later show that the failed
    // opening left the file as it was.
    StoreDefinitions newer{.lists = 1, .steps = {{"songs", [](Json& song) { song["lyrics"].ToText(); }}}};
    EXPECT_THROW(Store(path, newer), InvalidDataError);  // and nothing has happened
    newer.steps = {{"songs", [](Json& song) { song.Set("length", song["length"].ToInt32() * 60); }}};
    // The step may run only once for a file: the first opening turns 5 into 300 and 3 into 180,
    // and the next must find 300 and not make 18000 of it.
    for (const char* start : {"the first", "the next"}) {
        SCOPED_TRACE(start);
        Store store(path, newer);
        store.Commit([&] {
            EXPECT_THAT(store.List("songs.length"), ElementsAre("b", "a"));
            EXPECT_THAT(store.List("songs.title"), ElementsAre());
            EXPECT_EQ(store.Get<Song>("a").length, 300);
            EXPECT_EQ(
                store.FindText("songs", "b").second,
                store.LastVersion());  // who holds the old one hears of it
        });
    }
    // The file now has one step behind it and lists of number 1. A program that knows less of
    // either has to refuse it.
    EXPECT_THROW(Store(path, {.lists = 1}), NewerDataError);
    EXPECT_THROW(Store(path, {.lists = 0, .steps = newer.steps}), NewerDataError);
    Collection<Song>::isByLength = false;
}

TEST(StoreTest, TheLogDoesNotGrowForEver) {
    const std::string path = NewFile();
    Store store(path);
    store.Commit([&] { store.PutFile("long", Bytes(65 << 20)); });
    // After an ordinary checkpoint SQLite's log keeps its size and is written over from the start,
    // so 65 MiB would stay on the disk. Here it must be below 1 MiB after the next commit.
    store.Checkpoint();
    store.Commit([&] { store.PutFile("short", Bytes(1)); });
    EXPECT_LT(std::filesystem::file_size(path + "-wal"), 1 << 20);
    EXPECT_EQ(store.FindFile("long")->size(), 65 << 20);
}

TEST(StoreTest, AnErrorNamesTheFile) {
    const std::string path = NewFile();
    Files::Write(path, std::string(5000, '?'));
    try {
        const Store store(path);
        ADD_FAILURE();
    } catch (const DamagedDataError& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("/store.db: "));
    }
}

}
}
