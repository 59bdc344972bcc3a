#pragma once

#include <concepts>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Zelk::server {

// The text of a statement. It must be known to the compiler, so nothing that a peer has sent can become part of it.
struct Sql {
    consteval Sql(const char* text) : text(text) {}
    const char* text;
};

// What stands for a "?". Texts may hold any bytes.
struct SqlValue {
    SqlValue(std::nullptr_t = nullptr) {}
    SqlValue(std::integral auto number) : value(int64_t(number)) {}
    SqlValue(double number) : value(number) {}
    SqlValue(const std::convertible_to<std::string_view> auto& text) : value(std::string_view(text)) {}

    std::variant<std::monostate, int64_t, double, std::string_view> value;
};

// A null reads as 0 or as an empty text.
class Row {
public:
    bool IsNull(size_t column) const { return _cells.at(column).index() == 0; }
    int64_t Long(size_t column) const;
    int Int(size_t column) const;  // the nearest that fits
    double Real(size_t column) const;
    std::string Text(size_t column) const;

private:
    friend class Database;
    std::vector<std::variant<std::monostate, int64_t, double, std::string>> _cells;
};

// One SQLite file, for one thread at a time. Throws Unavailable when SQLite fails.
//
//     db.Run("INSERT INTO likes VALUES (?, ?)", player, place);
//     for (const Row& row : db.Rows("SELECT place FROM likes WHERE player = ?", player)) row.Text(0);
class Database {
public:
    // Without a file it lives in memory. A damaged one is set aside.
    explicit Database(const std::filesystem::path& file);
    // Copies all that was committed into one file, also while others write. An older copy stays until this one is
    // whole.
    static void Copy(const std::filesystem::path& file, const std::filesystem::path& copy);
    Database(const Database&) = delete;
    ~Database();

    // How many rows it has changed.
    int Run(Sql sql, const auto&... values) {
        Rows(sql, values...);
        return Changes();
    }
    std::vector<Row> Rows(Sql sql, const auto&... values) {
        const SqlValue bound[] = {SqlValue(values)..., SqlValue()};
        return Execute(sql, std::span(bound, sizeof...(values)));
    }
    std::optional<Row> First(Sql sql, const auto&... values) {
        auto rows = Rows(sql, values...);
        return rows.empty() ? std::nullopt : std::optional(std::move(rows.front()));
    }
    // The first column of the first row; 0 without one.
    int64_t Number(Sql sql, const auto&... values) {
        const auto row = First(sql, values...);
        return row ? row->Long(0) : 0;
    }
    // How many rows have been changed since it was opened.
    int64_t AllChanges() const;
    // Several statements, all with the same values. Each may leave out the last ones.
    void RunAll(Sql sql, const auto&... values) {
        const SqlValue bound[] = {SqlValue(values)..., SqlValue()};
        ExecuteAll(sql, std::span(bound, sizeof...(values)));
    }

    // What is done while it lives is undone, unless it is committed.
    class Transaction {
    public:
        explicit Transaction(Database& db) : _db(db) { db.Run("BEGIN IMMEDIATE"); }
        Transaction(const Transaction&) = delete;
        ~Transaction();
        void Commit() { _db.Run("COMMIT"); }

    private:
        Database& _db;
    };

private:
    Database() = default;
    void Open(const std::filesystem::path& file);
    void Close();
    std::vector<Row> Execute(Sql sql, std::span<const SqlValue> values);
    void ExecuteAll(Sql sql, std::span<const SqlValue> values);
    sqlite3_stmt* Prepared(Sql sql);
    int Changes() const;
    void Check(int result) const;

    sqlite3* _connection = nullptr;
    std::unordered_map<const char*, sqlite3_stmt*> _statements;
};

}  // namespace Zelk::server
