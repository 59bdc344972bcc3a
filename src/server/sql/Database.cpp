/*
 * Runs SQL on one SQLite connection and throws when a checked call fails. Opening sets up the
 * connection and examines the file before anything else uses it. Single statements go through
 * Execute, which prepares a text once, keeps the statement and copies the rows out before it
 * returns. Scripts go through ExecuteAll, which prepares, runs and finalizes one statement after
 * another. Kept statements belong to the connection and have to go before it does.
 */
#include "server/sql/Database.h"

#include "base/Error.h"
#include "base/File.h"
#include "base/Log.h"
#include "core/states/Finally.h"

#include <sqlite3.h>

#include <algorithm>
#include <climits>

namespace Zelk::server {

namespace {

// The operator's commands use the file while the server runs.
constexpr int longestWaitForLock = 5000;  // milliseconds

// A type of its own, so that the constructor replaces a file only for damage. A locked or
// unreadable file throws plain Unavailable and stays where it is.
struct Damaged : base::Unavailable {
    using Unavailable::Unavailable;
};

int Bind(sqlite3_stmt* statement, int place, const SqlValue& bound) {
    if (auto* number = std::get_if<int64_t>(&bound.value)) return sqlite3_bind_int64(statement, place, *number);
    if (auto* number = std::get_if<double>(&bound.value)) return sqlite3_bind_double(statement, place, *number);
    auto* text = std::get_if<std::string_view>(&bound.value);
    if (!text) return sqlite3_bind_null(statement, place);
    // SQLITE_STATIC makes no copy, so the caller's text must outlive the stepping. An empty view
    // may have a null pointer, which SQLite would store as NULL, and a NOT NULL column would
    // refuse that.
    return sqlite3_bind_text64(statement, place, text->empty() ? "" : text->data(), text->size(), SQLITE_STATIC,
                               SQLITE_UTF8);
}

}  // namespace

int64_t Row::Long(size_t column) const {
    // Converting a double outside the range of int64_t is undefined; 9e18 lies just within it, so
    // 1e300 reads as 9e18.
    if (auto* real = std::get_if<double>(&_cells.at(column))) return int64_t(std::clamp(*real, -9e18, 9e18));
    auto* number = std::get_if<int64_t>(&_cells.at(column));
    return number ? *number : 0;
}

int Row::Int(size_t column) const { return int(std::clamp<int64_t>(Long(column), INT_MIN, INT_MAX)); }

double Row::Real(size_t column) const {
    auto* real = std::get_if<double>(&_cells.at(column));
    return real ? *real : double(Long(column));
}

std::string Row::Text(size_t column) const {
    if (auto* number = std::get_if<int64_t>(&_cells.at(column))) return std::to_string(*number);
    auto* text = std::get_if<std::string>(&_cells.at(column));
    return text ? *text : std::string();
}

Database::Database(const std::filesystem::path& file) {
    std::error_code ignored;
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), ignored);
    try {
        Open(file);
    } catch (const Damaged& error) {
        // Setting the file aside happens within this log call. Without it the second Open would
        // meet the same damage.
        base::LogError("{}; a new one is made, and the old one is now {}", error.what(), base::SetAside(file).string());
        Open(file);
    }
}

Database::~Database() { Close(); }

void Database::Open(const std::filesystem::path& file) {
    try {
        Check(sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &_connection));
        sqlite3_busy_timeout(_connection, longestWaitForLock);
        // A commit is with the operating system before it is acknowledged, so no end of this process can lose it.
        RunAll("PRAGMA synchronous = NORMAL; PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON");
        const std::string found = First("PRAGMA quick_check(1)")->Text(0);
        if (found != "ok") throw Damaged("the server's database: " + found);
    } catch (...) {
        // SQLite may hand out a connection even when opening fails, and the constructor calls Open
        // again on this same object.
        Close();
        throw;
    }
}

void Database::Close() {
    // Statements go first, because sqlite3_close refuses while any are left. The exchanges leave
    // the members empty, so closing again, as the destructor does after Copy, does nothing.
    for (const auto& [text, statement] : std::exchange(_statements, {})) sqlite3_finalize(statement);
    sqlite3_close(std::exchange(_connection, nullptr));
}

void Database::Copy(const std::filesystem::path& file, const std::filesystem::path& copy) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(file, error)) throw base::BadData("there is no file " + file.string());
    if (std::filesystem::equivalent(file, copy, error)) throw base::BadData("a copy needs a place of its own");
    const std::filesystem::path unfinished = copy.string() + ".new";
    std::filesystem::remove(unfinished, error);
    try {
        // Made without the public constructor, so a damaged source makes the copy fail and is not
        // set aside.
        Database from, to;
        from.Open(file);
        to.Open(unfinished);
        sqlite3_backup* copying = sqlite3_backup_init(to._connection, "main", from._connection, "main");
        const int copied = copying ? sqlite3_backup_step(copying, -1) : sqlite3_errcode(to._connection);
        sqlite3_backup_finish(copying);
        // Checked only after the backup is finished, so that a failure does not leave its handle
        // open.
        to.Check(copied);
        to.RunAll("PRAGMA journal_mode = DELETE");  // so that it is one file, whoever opens it
        to.Close();
        std::filesystem::rename(unfinished, copy);
    } catch (...) {
        std::filesystem::remove(unfinished, error);
        throw;
    }
}

Database::Transaction::~Transaction() {
    // Autocommit is off only while a transaction is open, so nothing happens after a commit. The
    // plain sqlite3_exec cannot throw, as a destructor must not.
    if (!sqlite3_get_autocommit(_db._connection)) sqlite3_exec(_db._connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

// Counts the latest INSERT, UPDATE or DELETE without the rows that a cascade removed;
// sqlite3_total_changes64 includes those.
int Database::Changes() const { return sqlite3_changes(_connection); }

int64_t Database::AllChanges() const { return sqlite3_total_changes64(_connection); }

void Database::Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_DONE) return;
    const std::string what = std::string("the server's database: ") + sqlite3_errmsg(_connection);
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT) throw Damaged(what);
    throw base::Unavailable(what);
}

sqlite3_stmt* Database::Prepared(Sql sql) {
    // The key is the address of the text, not its content. That holds because an Sql is made at
    // compile time, so its text stays in place.
    sqlite3_stmt*& statement = _statements[sql.text];
    if (!statement)
        Check(sqlite3_prepare_v3(_connection, sql.text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
    return statement;
}

void Database::ExecuteAll(Sql sql, std::span<const SqlValue> values) {
    for (const char* rest = sql.text;;) {
        sqlite3_stmt* statement = nullptr;
        // Moves rest on to the next statement. Each is prepared only after the one before has run,
        // since an index needs its table to exist.
        Check(sqlite3_prepare_v2(_connection, rest, -1, &statement, &rest));
        if (!statement) return;  // only blanks were left
        const Finally finalize([&] { sqlite3_finalize(statement); });
        // With three values, a statement that uses only ?1 and ?2 gets the first two.
        const int places = std::min(sqlite3_bind_parameter_count(statement), int(values.size()));
        for (int place = 1; place <= places; place++) Check(Bind(statement, place, values[size_t(place) - 1]));
        int result;
        do {
            result = sqlite3_step(statement);
        } while (result == SQLITE_ROW);
        Check(result);
    }
}

std::vector<Row> Database::Execute(Sql sql, std::span<const SqlValue> values) {
    sqlite3_stmt* statement = Prepared(sql);
    if (sqlite3_bind_parameter_count(statement) != int(values.size())) {
        throw base::BadCall(std::string("the number of values does not fit: ") + sql.text);
    }
    // The statement is kept, so it must be reset on every way out, also after an exception. Left
    // in mid-step, it would refuse new values and could hold its lock.
    const Finally reset([&] { sqlite3_reset(statement); });
    for (size_t i = 0; i < values.size(); i++) Check(Bind(statement, int(i + 1), values[i]));

    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        auto& cells = rows.emplace_back()._cells;
        cells.resize(size_t(sqlite3_column_count(statement)));
        for (int column = 0; auto& cell : cells) {
            const int type = sqlite3_column_type(statement, column);
            if (type == SQLITE_INTEGER) {
                cell = int64_t(sqlite3_column_int64(statement, column));
            } else if (type == SQLITE_FLOAT) {
                cell = sqlite3_column_double(statement, column);
            } else if (type != SQLITE_NULL) {
                // An empty blob comes as a null pointer, from which no string may be made.
                const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
                cell = std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(statement, column)));
            }
            column++;
        }
    }
    Check(result);
    return rows;
}

}  // namespace Zelk::server
