/*
 * Keeps rows of a type and its bytes in one SQLite table. Opening has a fixed order: connect,
 * check the file, set the journal mode, then bring the schema up to date; BadData on the way makes
 * the constructor move the file aside and start once more. SQL with values goes through Statement,
 * plain SQL through Run, and a failed prepare, step or Run ends in Fail.
 */
#include "player/database/RecordFile.h"

#include "base/Error.h"
#include "base/File.h"
#include "core/log/BDebug.h"

#include <sqlite3.h>

namespace Zelk {

namespace {

// BadData makes the constructor set the file aside, so only the two codes for a ruined file lead
// to it. A locked file or a full disk becomes Unavailable.
[[noreturn]] void Fail(sqlite3* database) {
    const int code = sqlite3_errcode(database);
    if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT) throw base::BadData(sqlite3_errmsg(database));
    throw base::Unavailable(sqlite3_errmsg(database));
}

}  // namespace

// Only ever add at the end. A record that gains or loses a field needs no step.
RecordFile::Migrations RecordFile::GameMigrations() {
    // AUTOINCREMENT never gives a number twice, so the number of a removed row cannot come to mean
    // a newer one. The index holds each type's rows by Number, the order that Read asks for.
    static constexpr const char* steps[] = {
        "CREATE TABLE Records (Number INTEGER PRIMARY KEY AUTOINCREMENT, Type TEXT NOT NULL, Bytes BLOB NOT NULL);"
        "CREATE INDEX RecordsByType ON Records (Type, Number)",
    };
    return steps;
}

// One command with its values in the order of its question marks.
class RecordFile::Statement {
public:
    Statement(sqlite3* database, const char* sql) : _database(database) {
        if (sqlite3_prepare_v2(database, sql, -1, &_statement, nullptr) != SQLITE_OK) Fail(_database);
    }
    Statement(const Statement&) = delete;
    ~Statement() { sqlite3_finalize(_statement); }

    Statement& Bind(int64_t value) {
        sqlite3_bind_int64(_statement, ++_bound, value);
        return *this;
    }
    Statement& BindText(const std::string& text) {
        // SQLITE_TRANSIENT makes SQLite copy the value, so the argument need not outlive this
        // call.
        sqlite3_bind_text64(_statement, ++_bound, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        return *this;
    }
    Statement& BindBytes(const std::string& bytes) {
        sqlite3_bind_blob64(_statement, ++_bound, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
        return *this;
    }

    bool Next() {
        int result = sqlite3_step(_statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(_database);
        return result == SQLITE_ROW;
    }
    int64_t Integer(int column) { return sqlite3_column_int64(_statement, column); }
    std::string Bytes(int column) {
        // The blob is asked for before its size, so that the size is that of the blob. One of zero
        // length comes back as null, hence the empty string.
        const void* bytes = sqlite3_column_blob(_statement, column);
        int size = sqlite3_column_bytes(_statement, column);
        return bytes ? std::string(static_cast<const char*>(bytes), size_t(size)) : "";
    }

private:
    sqlite3* _database;
    sqlite3_stmt* _statement = nullptr;
    // Question marks count from 1, so this is raised before each use.
    int _bound = 0;
};

void RecordFile::Close::operator()(sqlite3* database) const { sqlite3_close(database); }

RecordFile::RecordFile(const std::filesystem::path& file, Migrations migrations) {
    try {
        Open(file, migrations);
    } catch (const base::BadData& error) {
        // Closed first, so that the file is not moved from under an open connection.
        _database.reset();
        const auto aside = base::SetAside(file);
        BDebug::LogError(LogCat::General,
                         "The database cannot be used and a new one is made: {}. The old one is now {}", error.what(),
                         aside.string());
        // A second failure is not caught and reaches whoever makes the RecordFile.
        Open(file, migrations);
    }
}

void RecordFile::Open(const std::filesystem::path& file, Migrations migrations) {
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    sqlite3* database = nullptr;
    int result = sqlite3_open(file.c_str(), &database);
    // SQLite usually hands out a connection even when opening fails, and that one must be closed
    // too; so it gets its owner before the result is looked at.
    _database.reset(database);
    if (result != SQLITE_OK) throw base::Unavailable("cannot open " + file.string());
    // Opening alone does not read the file; one that is no database shows itself here.
    CheckIntegrity();
    // With a write-ahead log a commit does not wait for the disk.
    Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    Migrate(migrations);
}

void RecordFile::CheckIntegrity() {
    Statement check(_database.get(), "PRAGMA quick_check(1)");
    if (check.Next() && check.Bytes(0) != "ok") throw base::BadData(check.Bytes(0));
}

void RecordFile::Migrate(Migrations migrations) {
    int64_t version = 0;
    {
        Statement query(_database.get(), "PRAGMA user_version");
        if (query.Next()) version = query.Integer(0);
    }
    if (version < 0 || version > std::ssize(migrations)) throw base::BadData("this game does not know its version");
    if (version == std::ssize(migrations)) return;
    Transaction([&] {
        // The version is the index of the first step not yet taken: at 0 all run, at 1 the first
        // is skipped. The new version is written in the same transaction, so a failed step leaves
        // the old number.
        for (const char* step : migrations.subspan(size_t(version))) Run(step);
        Run(("PRAGMA user_version = " + std::to_string(migrations.size())).c_str());
    });
}

void RecordFile::Run(const char* sql) {
    if (sqlite3_exec(_database.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK) Fail(_database.get());
}

void RecordFile::Transaction(const std::function<void()>& write) {
    // Takes the write lock before anything is written. SQLite does not nest BEGIN, so the function
    // must not call Transaction itself.
    Run("BEGIN IMMEDIATE");
    try {
        write();
        Run("COMMIT");
    } catch (...) {
        // Not through Run, whose exception would replace the one being passed on.
        sqlite3_exec(_database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

std::vector<RecordFile::Row> RecordFile::Read(const std::string& type) {
    std::vector<Row> rows;
    Statement query(_database.get(), "SELECT Number, Bytes FROM Records WHERE Type = ? ORDER BY Number");
    query.BindText(type);
    while (query.Next()) rows.push_back({query.Integer(0), query.Bytes(1)});
    return rows;
}

int64_t RecordFile::Add(const std::string& type, const std::string& bytes) {
    Statement(_database.get(), "INSERT INTO Records (Type, Bytes) VALUES (?, ?)")
        .BindText(type)
        .BindBytes(bytes)
        .Next();
    return sqlite3_last_insert_rowid(_database.get());
}

void RecordFile::Replace(int64_t number, const std::string& bytes) {
    // A number that is not there changes no row and is no error.
    Statement(_database.get(), "UPDATE Records SET Bytes = ? WHERE Number = ?").BindBytes(bytes).Bind(number).Next();
}

void RecordFile::Remove(int64_t number) {
    Statement(_database.get(), "DELETE FROM Records WHERE Number = ?").Bind(number).Next();
}

void RecordFile::RemoveAll(const std::string& type) {
    Statement(_database.get(), "DELETE FROM Records WHERE Type = ?").BindText(type).Next();
}

void RecordFile::Clear() { Run("DELETE FROM Records"); }

}  // namespace Zelk
