#pragma once

#include "base/Log.h"

#include <algorithm>
#include <vector>

namespace Zelk {

// Rows that a tool edits before they become a table: any records with a Uid. What it refuses is logged, and changes
// nothing.
template <class T>
struct LocalConfigObject {
    std::vector<T> EntriesList;

    bool HasKey(const std::string& key) const { return std::ranges::count(EntriesList, key, &T::Uid) > 0; }

    void AddEntry(T entry) {
        if (!CheckKey(entry.Uid)) return;
        if (HasKey(entry.Uid)) return base::LogError("Entry with key {} already exists", entry.Uid);
        EntriesList.push_back(std::move(entry));
    }

    void RemoveEntry(std::string key) {
        if (CheckKey(key) && RemoveEntries(key) == 0) base::LogError("Entry not found on remove");
    }

    // The new one stands at the end.
    void ReplaceEntry(T entry) {
        if (!CheckKey(entry.Uid)) return;
        if (RemoveEntries(entry.Uid) == 0) return base::LogError("Key {} not found on replace", entry.Uid);
        EntriesList.push_back(std::move(entry));
    }

    // The first one cannot go up, nor the last one down.
    void MoveUp(size_t index) {
        if (index > 0 && index < EntriesList.size()) std::swap(EntriesList[index], EntriesList[index - 1]);
    }
    void MoveDown(size_t index) { MoveUp(index + 1); }

private:
    size_t RemoveEntries(const std::string& key) {
        return std::erase_if(EntriesList, [&](const T& entry) { return entry.Uid == key; });
    }

    static bool CheckKey(const std::string& key) {
        const bool isBlank = key.find_first_not_of(" \t\r\n") == key.npos;
        if (isBlank) base::LogError("Key should not be null, empty or white space");
        return !isBlank;
    }
};

}  // namespace Zelk
