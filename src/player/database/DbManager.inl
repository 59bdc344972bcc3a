#pragma once

#include <algorithm>

namespace Zelk {

template <class T>
DbManager::Records<T>& DbManager::Table() {
    if (auto* table = _tables.Find(std::type_index(typeid(T)))) return *static_cast<Records<T>*>(table->get());
    auto table = std::make_shared<Records<T>>();
    for (const auto& row : File().Read(NameOf<T>())) {
        try {
            table->push_back({row.number, std::make_shared<T>(base::Decode<T>(row.bytes))});
        } catch (const base::BadData& error) {
            // One bad record must not lock its whole table for good.
            base::LogError("Error loading data: a {} is dropped: {}", NameOf<T>(), error.what());
            File().Remove(row.number);
        }
    }
    _tables[std::type_index(typeid(T))] = table;
    return *table;
}

template <class T, class F>
std::shared_ptr<const T> DbManager::Find(F test) {
    std::shared_ptr<const T> found;
    Try("loading", [&] {
        for (const auto& stored : Table<T>()) {
            if (!found && test(*stored.record)) found = stored.record;
        }
    });
    return found;
}

template <class T>
void DbManager::SaveAll(std::vector<T> records) {
    Try("saving", [&] {
        Records<T> changed = Table<T>();
        std::vector<std::pair<std::shared_ptr<T>, T*>> replaced;
        File().Transaction([&] {
            for (T& record : records) {
                auto place = changed.end();
                if constexpr (requires { record.PrimaryKey(); }) {
                    place = std::find_if(changed.begin(), changed.end(),
                                         [&](auto& stored) { return IsKey(*stored.record, record.PrimaryKey()); });
                }
                std::string bytes = base::Encode(record);
                if (place != changed.end()) {
                    File().Replace(place->number, bytes);
                    replaced.emplace_back(place->record, &record);
                } else {
                    int64_t number = File().Add(NameOf<T>(), bytes);
                    changed.push_back({number, std::make_shared<T>(record)});
                }
            }
        });
        // Whoever holds a stored record sees the new one from now on.
        for (auto& [stored, record] : replaced) *stored = std::move(*record);
        Table<T>() = std::move(changed);
    });
}

template <class T, class Test, class F>
void DbManager::Update(std::string_view id, Test test, F& update) {
    Try("updating", [&] {
        auto& table = Table<T>();
        auto place = std::find_if(table.begin(), table.end(), [&](auto& stored) { return test(*stored.record); });
        if (place == table.end()) return LogNotFoundWarning(id);
        auto [number, record] = *place;
        T before = *record;
        try {
            update(*record);
            if constexpr (requires { before.PrimaryKey(); }) {
                if (!IsKey(*record, before.PrimaryKey())) throw base::BadCall("a stored record keeps its key");
            }
            File().Transaction([&] { File().Replace(number, base::Encode(*record)); });
        } catch (...) {
            *record = std::move(before);
            throw;
        }
    });
}

template <class T>
void DbManager::DeleteDataById(std::string_view id) {
    Try("deleting", [&] {
        for (const auto& stored : Table<T>()) {
            if (IsKey(*stored.record, id)) return DropCollection<T>(stored.record);
        }
        LogNotFoundWarning(id);
    });
}

template <class T>
void DbManager::DropCollection(const std::shared_ptr<const T>& record) {
    auto& table = Table<T>();
    auto place = std::find_if(table.begin(), table.end(), [&](auto& stored) { return stored.record == record; });
    if (place == table.end()) return;
    File().Transaction([&] { File().Remove(place->number); });
    table.erase(place);
}

template <class T>
void DbManager::DropAllCollections() {
    File().Transaction([&] { File().RemoveAll(NameOf<T>()); });
    Table<T>().clear();
}

}  // namespace Zelk
