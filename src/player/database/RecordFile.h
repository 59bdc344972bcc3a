#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct sqlite3;

namespace Zelk {

// One SQLite file with records of many types, each as its bytes. Throws when it cannot be read or written.
class RecordFile {
public:
    struct Row {
        int64_t number;  // in the order in which they came
        std::string bytes;
    };

    // The SQL that leads from each version of the file to the next. How many steps a file has seen is its version.
    using Migrations = std::span<const char* const>;
    static Migrations GameMigrations();

    // Makes the file if need be and brings an older one up to date, in one transaction. One that is damaged, or that a
    // newer game wrote, is set aside: nothing in here is lost for good, the servers have it all.
    explicit RecordFile(const std::filesystem::path& file, Migrations migrations = GameMigrations());

    std::vector<Row> Read(const std::string& type);
    // All that the function writes, or nothing of it.
    void Transaction(const std::function<void()>& write);
    int64_t Add(const std::string& type, const std::string& bytes);
    void Replace(int64_t number, const std::string& bytes);
    void Remove(int64_t number);
    void RemoveAll(const std::string& type);
    void Clear();

private:
    class Statement;
    void Open(const std::filesystem::path& file, Migrations migrations);
    void CheckIntegrity();
    void Migrate(Migrations migrations);
    void Run(const char* sql);

    struct Close {
        void operator()(sqlite3* database) const;
    };
    std::unique_ptr<sqlite3, Close> _database;
};

}  // namespace Zelk
