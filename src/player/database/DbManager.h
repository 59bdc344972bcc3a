#pragma once

#include "base/Log.h"
#include "base/Object.h"
#include "base/Record.h"
#include "player/database/RecordFile.h"

#include <optional>
#include <typeindex>

namespace Zelk {

// What this device remembers of the servers' data: the player's profile, the store's products, leaderboards. It gives
// the game something to show before they answer. The player's own progress is not here but in the save.
//
// A record is a described struct; one with a PrimaryKey() is stored once under each key. What is loaded is the stored
// record itself: all who hold it see the same, and it changes only through UpdateData. Failures are logged, and the
// caller goes on with what it has.
class DbManager : public base::Service {
public:
    explicit DbManager(std::filesystem::path file) : _path(std::move(file)) {}

    // The first, or null.
    template <class T>
    std::shared_ptr<const T> LoadData() {
        return Find<T>([](const T&) { return true; });
    }
    template <class T>
    std::shared_ptr<const T> LoadDataById(std::string_view id) {
        return Find<T>([&](const T& record) { return IsKey(record, id); });
    }
    // Nothing, not even an empty list, if they cannot be read.
    template <class T>
    std::optional<std::vector<std::shared_ptr<const T>>> LoadAll() {
        std::optional<std::vector<std::shared_ptr<const T>>> all;
        Try("loading", [&] {
            auto& table = Table<T>();
            all.emplace(table.size());
            std::transform(table.begin(), table.end(), all->begin(), [](auto& stored) { return stored.record; });
        });
        return all;
    }

    // Takes the place of the record with its key. One without a key is always added.
    template <class T>
    void SaveData(T record) {
        SaveAll<T>({std::move(record)});
    }
    // All or none.
    template <class T>
    void SaveAll(std::vector<T> records);

    template <class T, class F>
    void UpdateData(F update) {
        Update<T>({}, [](const T&) { return true; }, update);
    }
    template <class T, class F>
    void UpdateDataById(std::string_view id, F update) {
        Update<T>(id, [&](const T& record) { return IsKey(record, id); }, update);
    }
    template <class T>
    void DeleteDataById(std::string_view id);
    // That one record, as it was loaded. This and the next two throw when the disk does not play along.
    template <class T>
    void DropCollection(const std::shared_ptr<const T>& record);
    template <class T>
    void DropAllCollections();
    void DropDatabase();

private:
    template <class T>
    struct Stored {
        int64_t number;
        std::shared_ptr<T> record;
    };
    template <class T>
    using Records = std::vector<Stored<T>>;

    template <class T>
    static bool IsKey(const T& record, std::string_view id) {
        return record.PrimaryKey() == id;
    }
    template <class T>
    static std::string NameOf() {
        return base::TypeOf<T>().Name();
    }

    RecordFile& File() {
        if (!_file) _file = std::make_unique<RecordFile>(_path);
        return *_file;
    }
    // All records of a type, read once.
    template <class T>
    Records<T>& Table();
    template <class T, class F>
    std::shared_ptr<const T> Find(F test);
    template <class T, class Test, class F>
    void Update(std::string_view id, Test test, F& update);

    template <class F>
    static void Try(const char* doing, F action) {
        try {
            action();
        } catch (const std::exception& error) {
            base::LogError("Error {} data: {}", doing, error.what());
        }
    }
    static void LogNotFoundWarning(std::string_view id);

    std::filesystem::path _path;
    std::unique_ptr<RecordFile> _file;
    base::OrderedMap<std::type_index, std::shared_ptr<void>> _tables;
};

}  // namespace Zelk

#include "player/database/DbManager.inl"
