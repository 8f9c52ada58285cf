/*
 * Turns SQLite's result codes into exceptions and keeps one prepared statement for each SQL text.
 * Run takes the statement from Prepare, binds its values from number 1 on and hands it to Rows,
 * which steps at once, so an INSERT is done before Run returns. Rows resets the statement at its
 * end, so the Database must outlive it.
 */
#include "src/server/store/Database.h"

namespace Brastel {

namespace {

std::string PathOf(sqlite3* file) {
    const char* path = sqlite3_db_filename(file, "main");
    return path ? path : "";
}

[[noreturn]] void Fail(sqlite3* file, const std::string& what) {
    const std::string reason = PathOf(file) + ": " + what + sqlite3_errmsg(file);
    // The low byte is the primary code: 267, one of the extended codes for corruption, becomes 11,
    // SQLITE_CORRUPT.
    const int code = sqlite3_errcode(file) & 0xFF;
    if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT) throw DamagedDataError(reason);
    throw DatabaseError(reason);
}

}

// Mustn't be called once HasMore is false: another step after SQLITE_DONE would run the statement
// again from its start.
void Rows::Next() {
    const int result = sqlite3_step(statement);
    hasMore = result == SQLITE_ROW;
    if (hasMore || result == SQLITE_DONE) return;
    // The constructor of Rows steps too, and if that throws, no destructor comes to reset the
    // statement.
    sqlite3_reset(statement);  // the reason can still be read
    Fail(sqlite3_db_handle(statement), "");
}

Database::Database(const std::string& path) {
    if (sqlite3_open(path.c_str(), &file) != SQLITE_OK) {
        // SQLite gives a handle even when opening fails. The message belongs to it, so it is
        // copied before the handle is closed; the destructor doesn't run after a throw from here.
        const std::string reason = sqlite3_errmsg(file);
        sqlite3_close(file);
        throw DatabaseError(path + ": " + reason);
    }
    SetPatience(PATIENCE);
}

Database::~Database() {
    // Statements go first, as sqlite3_close refuses while one of them is left.
    for (auto& [sql, statement] : statements) sqlite3_finalize(statement);
    sqlite3_close(file);
}

std::string Database::Path() const { return PathOf(file); }

sqlite3_stmt* Database::Prepare(const std::string& sql) {
    // A reference into the map, null for a new text. If preparing fails it stays null, and the
    // next call tries again.
    sqlite3_stmt*& statement = statements[sql];
    if (!statement &&
        sqlite3_prepare_v2(file, sql.c_str(), int(sql.size()), &statement, nullptr) != SQLITE_OK) {
        Fail(file, sql + ": ");
    }
    // Two Rows of the same text share this statement, so the first must be done with before the
    // text is run again.
    sqlite3_reset(statement);
    return statement;
}

// What is bound lives as long as the statement runs, or is copied where it may not.
void Database::Bind(sqlite3_stmt* statement, int number, int64_t value) {
    sqlite3_bind_int64(statement, number, value);
}
void Database::Bind(sqlite3_stmt* statement, int number, std::string_view text) {
    sqlite3_bind_text(statement, number, text.data(), int(text.size()), SQLITE_TRANSIENT);
}
void Database::Bind(sqlite3_stmt* statement, int number, ByteSpan data) {
    // An empty one is still a value.
    sqlite3_bind_blob(
        statement, number, data.empty() ? "" : static_cast<const void*>(data.data()), int(data.size()),
        SQLITE_TRANSIENT);
}
// Each alternative keeps its own SQLite type, on which the order depends: numbers come before
// texts.
void Database::Bind(sqlite3_stmt* statement, int number, const ListValue& value) {
    if (const auto* text = std::get_if<std::string>(&value)) {
        Bind(statement, number, std::string_view(*text));
    } else if (const auto* real = std::get_if<double>(&value)) {
        sqlite3_bind_double(statement, number, *real);
    } else {
        Bind(statement, number, std::get<int64_t>(value));
    }
}

}
