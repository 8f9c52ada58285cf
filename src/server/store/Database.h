// An SQLite file and its prepared statements. Only the store uses it.
//
//     auto& row = database.Run("SELECT id FROM lists WHERE scope = ?", scope);
//     for (; row.HasMore(); row.Next()) ...
#pragma once

#include <sqlite3.h>

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/files/Bytes.h"
#include "src/server/store/Store.h"

namespace Brastel {

// A statement that has been run: its rows, one after the other.
class Rows {
public:
    explicit Rows(sqlite3_stmt* statement) : statement(statement) { Next(); }
    Rows(Rows&& other) noexcept
        : statement(std::exchange(other.statement, nullptr)), hasMore(other.hasMore) {}
    ~Rows() {
        if (statement) sqlite3_reset(statement);
    }

    bool HasMore() const { return hasMore; }
    void Next();

    int64_t Integer(int column) const { return sqlite3_column_int64(statement, column); }
    std::string Text(int column) const {
        return {
            static_cast<const char*>(sqlite3_column_blob(statement, column)),
            size_t(sqlite3_column_bytes(statement, column))};
    }
    ListValue Value(int column) const {
        switch (sqlite3_column_type(statement, column)) {
            case SQLITE_TEXT:
                return Text(column);
            case SQLITE_FLOAT:
                return sqlite3_column_double(statement, column);
            default:
                return Integer(column);
        }
    }
    Bytes Blob(int column) const {
        const auto* data = static_cast<const uint8_t*>(sqlite3_column_blob(statement, column));
        return {data, data + sqlite3_column_bytes(statement, column)};
    }

private:
    sqlite3_stmt* statement;
    bool hasMore = false;
};

class Database {
public:
    explicit Database(const std::string& path);
    ~Database();
    Database(const Database&) = delete;

    std::string Path() const;  // empty in memory
    // How long a statement waits for other connections, in milliseconds.
    static constexpr int PATIENCE = 5000;
    void SetPatience(int time) { sqlite3_busy_timeout(file, time); }

    // The statement's text is kept prepared: values come as parameters.
    template <class... Values>
    Rows Run(const std::string& sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int number = 0;
        (Bind(statement, ++number, values), ...);
        return Rows(statement);
    }

private:
    sqlite3_stmt* Prepare(const std::string& sql);
    static void Bind(sqlite3_stmt* statement, int number, int64_t value);
    static void Bind(sqlite3_stmt* statement, int number, int value) {
        Bind(statement, number, int64_t(value));
    }
    static void Bind(sqlite3_stmt* statement, int number, std::string_view text);
    static void Bind(sqlite3_stmt* statement, int number, const std::string& text) {
        Bind(statement, number, std::string_view(text));
    }
    static void Bind(sqlite3_stmt* statement, int number, ByteSpan data);
    static void Bind(sqlite3_stmt* statement, int number, const ListValue& value);

    sqlite3* file = nullptr;
    std::unordered_map<std::string, sqlite3_stmt*> statements;
};

}
