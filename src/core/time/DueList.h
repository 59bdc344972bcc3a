#pragma once

#include "base/Clock.h"

#include <algorithm>
#include <vector>

namespace Zelk {

// Things that are due at some moment of game time, but never in the frame that asked for them. What is due together
// comes in the order in which it was asked for.
template <class Item>
class DueList {
    struct Entry {
        double due;
        uint64_t frame;
        Item item;
    };

public:
    void Add(double seconds, Item item) {
        double due = base::Clock::Time() + std::max(seconds, 0.0);
        auto isLater = [](double due, const Entry& entry) { return due < entry.due; };
        auto place = std::upper_bound(_entries.begin(), _entries.end(), due, isLater);
        _entries.insert(place, Entry{due, base::Clock::Frame(), std::move(item)});
    }

    // Hands out the next that is due now. What is added meanwhile waits for another frame.
    bool Take(Item& item) {
        if (_entries.empty()) return false;
        Entry& next = _entries.front();
        if (next.due > base::Clock::Time() || next.frame >= base::Clock::Frame()) return false;
        item = std::move(next.item);
        _entries.erase(_entries.begin());
        return true;
    }

    template <class Test>
    Item* Find(Test test) {
        auto found = std::find_if(_entries.begin(), _entries.end(), [&](Entry& entry) { return test(entry.item); });
        return found == _entries.end() ? nullptr : &found->item;
    }
    template <class Test>
    void RemoveIf(Test test) {
        std::erase_if(_entries, [&](const Entry& entry) { return test(entry.item); });
    }

private:
    std::vector<Entry> _entries;  // the next one first
};

}  // namespace Zelk
