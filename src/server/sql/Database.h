#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Zelk::server {

// The text of a statement. It must be known to the compiler, so nothing that a peer has sent can become part of it.
struct Sql {
    // Files that began with an earlier release may have more columns, or another order of them.
    consteval Sql(const char* text) : text(text) {
        if (!NamesColumns(text)) throw "an INSERT names its columns";
    }
    // Whoever makes a table knows them.
    static consteval Sql ForTables(const char* text) {
        Sql sql("");
        sql.text = text;
        return sql;
    }
    const char* text;

private:
    static consteval bool NamesColumns(std::string_view text) {
        constexpr std::string_view into = "INTO ";
        for (size_t at = 0; (at = text.find(into, at)) != text.npos;) {
            at = text.find(' ', at + into.size());
            if (!text.substr(std::min(at, text.size())).starts_with(" (")) return false;
        }
        return true;
    }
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
//     db.Run("INSERT INTO likes (player, place) VALUES (?, ?)", player, place);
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
