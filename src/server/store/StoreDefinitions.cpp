#include "src/server/store/StoreDefinitions.h"

#include <optional>
#include <span>

#include "engine/base/Log.h"
#include "src/server/store/Database.h"

namespace Brastel {

const StoreDefinitions& GetStoreDefinitions() {
    static const StoreDefinitions DEFINITIONS{.lists = 5, .steps = {}};
    return DEFINITIONS;
}

namespace {

// SQLite keeps one number for the program: that of the steps, then four digits for the lists.
constexpr int64_t LISTS_END = 10'000;

int64_t NumberOf(const StoreDefinitions& definitions) {
    return int64_t(definitions.steps.size()) * LISTS_END + definitions.lists;
}

// The stored text after all steps that are new to it.
std::string Changed(
    const std::string& collection, const std::string& id, const std::string& text,
    std::span<const RecordStep> steps) {
    std::optional<Json> record;
    try {
        for (const RecordStep& step : steps) {
            if (step.collection != collection) continue;
            if (!record) record = Json::Parse(text);
            step.change(*record);
        }
    } catch (...) {
        throw InvalidDataError(
            collection + "/" + id + " can't be brought forward: " + Log::CurrentException());
    }
    return record ? record->ToString() : text;
}

// A record that can't be read is of no use to any call: it stands in no list.
Places ReadPlaces(const std::string& collection, const std::string& id, const std::string& text) {
    const PlacesReader* read = PlacesReaders().Find(collection);
    if (!read) return {};
    try {
        return (*read)(text);
    } catch (...) {
        Log::Error(collection + "/" + id + " is left out of all lists: " + Log::CurrentException());
        return {};
    }
}

void WriteAnew(Database& database, std::span<const RecordStep> steps) {
    // Sorted before they are written: in any other order, each would change another page of the file.
    database.Run("CREATE TEMP TABLE places (list, scope, value, id)");
    // Whatever is changed goes behind the last row, as the highest row has the last version.
    Rows records = database.Run(
        "SELECT collection, id, json FROM documents WHERE rowid <= (SELECT MAX(rowid) FROM documents) "
        "ORDER BY rowid");
    for (; records.HasMore(); records.Next()) {
        const std::string collection = records.Text(0), id = records.Text(1), old = records.Text(2);
        const std::string text = Changed(collection, id, old, steps);
        if (text != old) {
            database.Run(
                "INSERT OR REPLACE INTO documents SELECT ?, ?, version + 1, ? FROM documents "
                "ORDER BY rowid DESC LIMIT 1",
                collection, id, text);
        }
        for (const Place& place : ReadPlaces(collection, id, text)) {
            database.Run("INSERT INTO places VALUES (?, ?, ?, ?)", place.list, place.scope, place.value, id);
        }
    }
    database.Run("DELETE FROM lists");
    database.Run("INSERT OR IGNORE INTO lists SELECT * FROM places ORDER BY list, scope, value, id");
    database.Run("DROP TABLE places");
}

}

void BringForward(Database& database, const StoreDefinitions& definitions) {
    const int64_t newest = NumberOf(definitions), stored = database.Run("PRAGMA user_version").Integer(0);
    const int64_t steps = stored / LISTS_END, lists = stored % LISTS_END;
    if (steps > int64_t(definitions.steps.size()) || lists > definitions.lists) {
        throw NewerDataError(
            database.Path() + " was written by a newer version of this program, and only that can open it. " +
            "Nothing in it was changed.");
    }
    for (const char* table :
         {"documents (collection TEXT, id TEXT, version INTEGER, json TEXT, PRIMARY KEY (collection, id))",
          "lists (list TEXT, scope TEXT, value, id TEXT, PRIMARY KEY (list, scope, value, id)) WITHOUT ROWID",
          "files (name TEXT PRIMARY KEY, data BLOB)"}) {
        database.Run(std::string("CREATE TABLE IF NOT EXISTS ") + table);
    }
    if (stored == newest) return;
    database.Run("BEGIN");  // where anything fails, closing the file undoes it
    if (database.Run("SELECT 1 FROM documents LIMIT 1").HasMore()) {
        Log::Info("an older version has written " + database.Path() + ": it is brought forward");
        WriteAnew(database, std::span(definitions.steps).subspan(size_t(steps)));
    }
    database.Run("PRAGMA user_version = " + std::to_string(newest));
    database.Run("COMMIT");
    database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
}

}
