#include "src/server/store/Store.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <limits>

#include "engine/base/Log.h"
#include "src/server/net/Notices.h"
#include "src/server/store/Database.h"
#include "src/server/store/StoreDefinitions.h"

namespace Brastel {

namespace {

constexpr size_t MOST_HELD = 4000;         // parsed records
constexpr int64_t PAGE = 4096;             // bytes
constexpr int64_t LONGEST_LOG = 16 << 10;  // pages

std::string KeyOf(const char* collection, std::string_view id) {
    std::string key(collection);
    key += '/';
    key += id;
    return key;
}

// What is told after a transaction can't undo it any more.
void Tell(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        Log::Error("stored, but not told: " + Log::CurrentException());
    }
}

// "clubs" of "clubs.league": every list begins with the name of the only collection that stands in it.
std::string_view CollectionOf(std::string_view list) { return list.substr(0, list.find('.')); }

// E-mail addresses, password hashes and chats are nobody else's on this machine. What SQLite keeps beside the
// file gets the same rights, unless it is there already.
std::unique_ptr<Database> OpenPrivately(const std::string& path) {
    if (path != ":memory:") {
        constexpr mode_t ONLY_MINE = 0600;
        if (const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, ONLY_MINE); file >= 0)
            close(file);
        for (const char* part : {"", "-wal", "-shm"}) chmod((path + part).c_str(), ONLY_MINE);
    }
    return std::make_unique<Database>(path);
}

// The first text after all that begin with the prefix.
std::string EndOf(std::string prefix) {
    while (!prefix.empty() && uint8_t(prefix.back()) == 0xFF) prefix.pop_back();
    if (!prefix.empty()) prefix.back() = char(uint8_t(prefix.back()) + 1);
    return prefix;
}

}

OrderedMap<std::string, PlacesReader>& PlacesReaders() {
    static OrderedMap<std::string, PlacesReader> readers;
    return readers;
}

Store::Store(const std::string& path, const StoreDefinitions& definitions)
    : path(path), database(OpenPrivately(path)) {
    // What was committed survives a killed program; against a power failure, Sync helps.
    for (const char* sql :
         {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA wal_autocheckpoint = 0",
          "PRAGMA journal_size_limit = 0"}) {  // a log that begins anew is cut
        database->Run(sql);
    }
    BringForward(*database, definitions);
    // Whatever is written gets the highest row, so that one has the last version.
    Rows newest = database->Run("SELECT version FROM documents ORDER BY rowid DESC LIMIT 1");
    if (newest.HasMore()) lastVersion = newest.Integer(0);
}

Store::~Store() = default;

void Store::Commit(const std::function<void()>& work) {
    if (isOpen) throw ArgumentError("a transaction is under way");
    isOpen = true;
    std::vector<Written> finished;
    std::vector<std::function<void()>> next;
    try {
        database->Run("BEGIN");
        work();
        WriteEdited();
        database->Run("COMMIT");
        for (Document* document : edited) {
            document->isEdited = false;
            if (const int64_t version = std::exchange(document->version, 0))
                finished.push_back({document->collection, document->id, version, document->text});
            if (document->isRemoved) Forget(*document);
        }
        next.swap(afterCommit);
        edited.clear();
    } catch (...) {
        // What was held has changes that never happened.
        for (Document* document : edited) Forget(*document);
        edited.clear();
        afterCommit.clear();
        isOpen = false;
        try {
            database->Run("ROLLBACK");
        } catch (const DatabaseError&) {  // it hadn't begun, or SQLite has undone it already
        }
        throw;
    }
    isOpen = false;
    // Some at a time, as letting go of thousands would hold up the next call.
    for (int n = 0; n < 200 && held.size() > MOST_HELD; ++n) held.erase(held.begin());
    if (onCommitted && !finished.empty()) Tell([&] { onCommitted(finished); });
    for (const auto& work : next) Tell(work);
    if (isLogLong.exchange(false)) EmptyLog();
}

Store::Document* Store::FindHeld(const char* collection, std::string_view id) {
    if (!isOpen) throw ArgumentError("records are read and written in transactions");
    const auto place = held.find(KeyOf(collection, id));
    return place == held.end() ? nullptr : place->second.get();
}

Store::Document& Store::Keep(
    std::unique_ptr<Document> document, const char* collection, std::string_view id) {
    document->collection = collection;
    document->id = id;
    return *(held[KeyOf(collection, id)] = std::move(document));
}

void Store::Forget(Document& document) { held.erase(KeyOf(document.collection, document.id)); }

void Store::MarkEdited(Document& document) {
    if (document.isEdited) return;
    document.isEdited = true;
    document.places = document.text.empty() ? Places() : document.GetPlaces();
    edited.push_back(&document);
}

void Store::WriteEdited(std::string_view collection) {
    for (Document* document : edited) {
        if (collection.empty() || collection == document->collection) Write(*document);
    }
}

void Store::Write(Document& document) {
    std::string text = document.isRemoved ? "" : document.ToText();
    if (text == document.text) return;
    lastVersion = std::max(lastVersion + 1, DateTime::Now().ToTimestamp());
    if (text.empty()) {
        database->Run(
            "DELETE FROM documents WHERE collection = ? AND id = ?", std::string_view(document.collection),
            document.id);
    } else {
        database->Run(
            "INSERT OR REPLACE INTO documents VALUES (?, ?, ?, ?)", std::string_view(document.collection),
            document.id, lastVersion, text);
    }
    Places places = document.isRemoved ? Places() : document.GetPlaces();
    for (const Place& old : document.places) {
        if (std::ranges::find(places, old) != places.end()) continue;
        database->Run(
            "DELETE FROM lists WHERE list = ? AND scope = ? AND value = ? AND id = ?", old.list, old.scope,
            old.value, document.id);
    }
    for (const Place& place : places) {
        if (std::ranges::find(document.places, place) != document.places.end()) continue;
        database->Run(
            "INSERT OR REPLACE INTO lists VALUES (?, ?, ?, ?)", place.list, place.scope, place.value,
            document.id);
    }
    document.places = std::move(places);
    document.text = std::move(text);
    document.version = lastVersion;
}

std::vector<std::string> Store::List(std::string_view list, const ListQuery& query) {
    std::vector<std::string> ids;
    for (auto& [value, id] : ListValues(list, query)) ids.push_back(std::move(id));
    return ids;
}

std::vector<std::pair<ListValue, std::string>> Store::ListValues(
    std::string_view list, const ListQuery& query) {
    WriteEdited(CollectionOf(list));
    // Numbers stand before texts.
    const auto after = query.after.value_or(
        query.descending ? std::pair<ListValue, std::string>("\xFF", "")
                         : std::pair<ListValue, std::string>(-std::numeric_limits<double>::infinity(), ""));
    std::string sql = "SELECT id, value FROM lists WHERE list = ? AND scope = ? AND (value, id) ";
    sql += query.descending ? "< (?, ?)" : "> (?, ?)";
    if (!query.prefix.empty()) sql += " AND value >= ? AND value < ?";
    sql += query.descending ? " ORDER BY value DESC, id DESC" : " ORDER BY value, id";
    sql += " LIMIT ?";
    Rows rows = query.prefix.empty()
                    ? database->Run(sql, list, query.scope, after.first, after.second, query.limit)
                    : database->Run(
                          sql, list, query.scope, after.first, after.second, query.prefix,
                          EndOf(query.prefix), query.limit);
    std::vector<std::pair<ListValue, std::string>> places;
    for (; rows.HasMore(); rows.Next()) places.emplace_back(rows.Value(1), rows.Text(0));
    return places;
}

std::vector<std::string> ListWalk::Next(Store& store, int count) {
    query.limit = count + 1;  // one more tells whether there is one
    auto places = store.ListValues(list, query);
    isThrough = int(places.size()) <= count;
    if (!isThrough) places.pop_back();
    std::vector<std::string> ids;
    for (auto& place : places) {
        ids.push_back(place.second);
        query.after = std::move(place);
    }
    return ids;
}

int Store::Count(std::string_view list, const ListQuery& query) {
    WriteEdited(CollectionOf(list));
    if (!query.after) {
        return int(database->Run("SELECT COUNT(*) FROM lists WHERE list = ? AND scope = ?", list, query.scope)
                       .Integer(0));
    }
    const char* before = "SELECT COUNT(*) FROM lists WHERE list = ? AND scope = ? AND (value, id) < (?, ?)";
    const char* behind = "SELECT COUNT(*) FROM lists WHERE list = ? AND scope = ? AND (value, id) > (?, ?)";
    return int(database
                   ->Run(
                       query.descending ? behind : before, list, query.scope, query.after->first,
                       query.after->second)
                   .Integer(0));
}

std::vector<std::string> Store::Search(
    std::string_view collection, std::string_view text, std::string& last, size_t most) {
    constexpr size_t READ_AT_ONCE = 2'000'000, EACH = 1000;  // bytes, and what a record takes beside its text
    WriteEdited(collection);
    std::vector<std::string> ids;
    Rows rows = database->Run(
        "SELECT id, json FROM documents WHERE collection = ? AND id > ? ORDER BY id", collection, last);
    for (size_t read = 0; rows.HasMore(); rows.Next()) {
        if (ids.size() == most || read >= READ_AT_ONCE) return ids;
        last = rows.Text(0);
        const std::string json = rows.Text(1);
        read += json.size() + EACH;
        if (json.find(text) != std::string::npos) ids.push_back(last);
    }
    last.clear();
    return ids;
}

void Store::PutFile(const std::string& name, ByteSpan data) {
    database->Run("INSERT OR REPLACE INTO files VALUES (?, ?)", name, data);
}

std::optional<Bytes> Store::FindFile(const std::string& name) {
    Rows rows = database->Run("SELECT data FROM files WHERE name = ?", name);
    return rows.HasMore() ? std::optional(rows.Blob(0)) : std::nullopt;
}

bool Store::HasFile(const std::string& name) {
    return database->Run("SELECT 1 FROM files WHERE name = ?", name).HasMore();
}

void Store::RemoveFile(const std::string& name) { database->Run("DELETE FROM files WHERE name = ?", name); }

std::vector<std::string> Store::ListFiles(const std::string& prefix) {
    std::vector<std::string> names;
    Rows rows = database->Run("SELECT name FROM files WHERE name >= ? AND name < ?", prefix, EndOf(prefix));
    for (; rows.HasMore(); rows.Next()) names.push_back(rows.Text(0));
    return names;
}

std::pair<std::string, int64_t> Store::FindText(std::string_view collection, std::string_view id) {
    Rows rows =
        database->Run("SELECT json, version FROM documents WHERE collection = ? AND id = ?", collection, id);
    if (!rows.HasMore()) return {};
    return {rows.Text(0), rows.Integer(1)};
}

void Store::Checkpoint() {
    if (path == ":memory:") return;
    constexpr int MOST_PASSES = 20;
    try {
        Database file(path);
        int64_t length = 0;
        // What is written during one pass is left to the next, which is shorter.
        for (int n = 0; n < MOST_PASSES; ++n) {
            const int64_t before =
                std::exchange(length, file.Run("PRAGMA wal_checkpoint(PASSIVE)").Integer(1));
            if (length <= LONGEST_LOG) return;
            if (length == before) break;
        }
        isLogLong = true;
    } catch (const std::exception&) {
        thread_local Notices notices;  // those of the server belong to its own thread
        notices.TellError("the server's log can't be moved into its file");
    }
}

// The first write after all of it has been moved begins the log anew. A very busy server writes during each
// pass, so it stops for a moment: nearly all has been moved just before. While somebody else reads the file,
// the log stays.
void Store::EmptyLog() {
    try {
        if (int64_t(std::filesystem::file_size(path + "-wal")) <= LONGEST_LOG * PAGE) return;
        database->SetPatience(0);
        database->Run("PRAGMA wal_checkpoint(TRUNCATE)");
    } catch (const std::exception& error) {
        Log::Warning(std::string("the server's log can't be emptied: ") + error.what());
    }
    database->SetPatience(Database::PATIENCE);
}

void Store::Sync() const {
    // SQLite locks the file and its index, never the log: closing it here releases nobody's lock.
    const int log = open((path + "-wal").c_str(), O_RDONLY | O_CLOEXEC);
    if (log < 0) return;  // all of it is in the main file
    if (fsync(log) != 0) Log::Warning("the server's log isn't safe on the disk: " + path);
    close(log);
}

}
