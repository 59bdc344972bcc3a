#pragma once

#include "base/Log.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <typeinfo>
#include <vector>

namespace Zelk {

// Items under whole numbers, such as the steps that they still have to wait: the numbers in ascending order, under each
// the items in the order in which they came. A value like any other: a copy is one of its own, and one thread uses it
// at a time.
template <class T>
class SortedNumberedMultiMap {
public:
    using Items = std::vector<T>;

    void Add(int number, T item) { _lists[number].push_back(std::move(item)); }
    Items& AddEmptyListToNumber(int number) { return _lists[number]; }
    void Append(const SortedNumberedMultiMap& other) {
        for (const auto& [number, items] : other) {
            for (const T& item : items) Add(number, item);
        }
    }
    // For pointers: afterwards this is the only one of exactly its class, under whatever number.
    void ReplaceOfSameType(int number, T action) {
        const auto& replacing = *action;
        for (auto& [_, items] : _lists) {
            std::erase_if(items, [&](const T& item) {
                const auto& held = *item;
                return typeid(held) == typeid(replacing);
            });
        }
        Add(number, std::move(action));
    }

    // Null if there is no such number.
    Items* GetFromNumber(int number) {
        auto found = _lists.find(number);
        return found == _lists.end() ? nullptr : &found->second;
    }
    bool ContainsAt(int number, const T& item) const {
        auto found = _lists.find(number);
        return found != _lists.end() && std::ranges::find(found->second, item) != found->second.end();
    }

    // Hands out what stood there.
    Items Remove(int number) {
        auto entry = _lists.extract(number);
        return entry ? std::move(entry.mapped()) : Items();
    }
    void RemoveEmptyCollections() {
        std::erase_if(_lists, [](const auto& entry) { return entry.second.empty(); });
    }
    void Clear() { _lists.clear(); }

    // All come one step closer. What was due and has not been taken is dropped.
    void Shift() {
        std::map<int, Items> shifted;
        while (!_lists.empty()) {
            auto entry = _lists.extract(_lists.begin());
            if (entry.key() <= 0) {
                base::LogInfo("Negative number found in SortedNumberedMultiMap");
                continue;
            }
            entry.key()--;
            shifted.insert(shifted.end(), std::move(entry));
        }
        _lists = std::move(shifted);
    }

    // A number whose list is empty counts, too.
    bool NotEmpty() const { return !_lists.empty(); }
    int MinNumber() const { return _lists.empty() ? 0 : _lists.begin()->first; }
    int MaxNumber() const { return _lists.empty() ? 0 : _lists.rbegin()->first; }

    auto begin() const { return _lists.begin(); }
    auto end() const { return _lists.end(); }
    auto Numbers() const { return std::views::keys(_lists); }
    // From the newest under the highest number back to the very first.
    auto ReversedElements() const { return _lists | std::views::values | std::views::join | std::views::reverse; }

private:
    std::map<int, Items> _lists;
};

}  // namespace Zelk
