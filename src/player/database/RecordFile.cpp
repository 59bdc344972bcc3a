#include "player/database/RecordFile.h"

#include "base/Error.h"
#include "core/BDebug.h"

#include <sqlite3.h>

namespace Zelk {

namespace {

// Each step once, in this order. How many a file has seen is its version. Only ever add at the end.
constexpr const char* migrations[] = {
    "CREATE TABLE Records (Number INTEGER PRIMARY KEY AUTOINCREMENT, Type TEXT NOT NULL, Bytes BLOB NOT NULL);"
    "CREATE INDEX RecordsByType ON Records (Type, Number)",
};
constexpr int Version = int(std::size(migrations));

}  // namespace

// One command with its values in the order of its question marks.
class RecordFile::Statement {
public:
    Statement(sqlite3* database, const char* sql) : _database(database) {
        if (sqlite3_prepare_v2(database, sql, -1, &_statement, nullptr) != SQLITE_OK) Fail();
    }
    Statement(const Statement&) = delete;
    ~Statement() { sqlite3_finalize(_statement); }

    Statement& Bind(int64_t value) {
        sqlite3_bind_int64(_statement, ++_bound, value);
        return *this;
    }
    Statement& BindText(const std::string& text) {
        sqlite3_bind_text64(_statement, ++_bound, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        return *this;
    }
    Statement& BindBytes(const std::string& bytes) {
        sqlite3_bind_blob64(_statement, ++_bound, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
        return *this;
    }

    bool Next() {
        int result = sqlite3_step(_statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Fail();
        return result == SQLITE_ROW;
    }
    int64_t Integer(int column) { return sqlite3_column_int64(_statement, column); }
    std::string Bytes(int column) {
        const void* bytes = sqlite3_column_blob(_statement, column);
        int size = sqlite3_column_bytes(_statement, column);
        return bytes ? std::string(static_cast<const char*>(bytes), size_t(size)) : "";
    }

private:
    [[noreturn]] void Fail() { throw base::Unavailable(sqlite3_errmsg(_database)); }
    sqlite3* _database;
    sqlite3_stmt* _statement = nullptr;
    int _bound = 0;
};

void RecordFile::Close::operator()(sqlite3* database) const { sqlite3_close(database); }

RecordFile::RecordFile(const std::filesystem::path& file) {
    try {
        Open(file);
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::General, "The database cannot be used and a new one is made: {}", error.what());
        _database.reset();
        std::filesystem::rename(file, file.string() + ".damaged");
        Open(file);
    }
}

void RecordFile::Open(const std::filesystem::path& file) {
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    sqlite3* database = nullptr;
    int result = sqlite3_open(file.c_str(), &database);
    _database.reset(database);
    if (result != SQLITE_OK) throw base::Unavailable("cannot open " + file.string());
    // The first look into the file.
    result = sqlite3_exec(database, "PRAGMA quick_check; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL",
                          nullptr, nullptr, nullptr);
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT) throw base::BadData(sqlite3_errmsg(database));
    if (result != SQLITE_OK) throw base::Unavailable(sqlite3_errmsg(database));
    Migrate();
}

void RecordFile::Migrate() {
    int64_t version = 0;
    {
        Statement query(_database.get(), "PRAGMA user_version");
        if (query.Next()) version = query.Integer(0);
    }
    if (version > Version) throw base::BadData("it was written by a newer game");
    if (version == Version) return;
    Transaction([&] {
        for (int64_t step = version; step < Version; step++) Run(migrations[step]);
        Run(("PRAGMA user_version = " + std::to_string(Version)).c_str());
    });
}

void RecordFile::Run(const char* sql) {
    if (sqlite3_exec(_database.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK) {
        throw base::Unavailable(sqlite3_errmsg(_database.get()));
    }
}

void RecordFile::Transaction(const std::function<void()>& write) {
    Run("BEGIN IMMEDIATE");
    try {
        write();
        Run("COMMIT");
    } catch (...) {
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
    Statement(_database.get(), "UPDATE Records SET Bytes = ? WHERE Number = ?").BindBytes(bytes).Bind(number).Next();
}

void RecordFile::Remove(int64_t number) {
    Statement(_database.get(), "DELETE FROM Records WHERE Number = ?").Bind(number).Next();
}

void RecordFile::RemoveAll(const std::string& type) {
    Statement(_database.get(), "DELETE FROM Records WHERE Type = ?").BindText(type).Next();
}

}  // namespace Zelk
