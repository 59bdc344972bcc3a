#pragma once

#include "base/OrderedMap.h"
#include "base/Random.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace Zelk {

// Things to draw from, each exactly as likely as its `Weight` says. Categories are bits: a mask means all that share
// one with it.
template <class T>
class ProbWeightedList {
public:
    // Until then it draws from the shared generator. 0 stands for a seed that nobody knows.
    void SetRandomSeed(int seed) { _ownRandom = seed == 0 ? base::Random() : base::Random(uint64_t(seed)); }

    void Add(T item, int category) { _itemsByCat[category].push_back(std::move(item)); }

    // By category, in the order in which they were added. Without a mask also those that are never drawn.
    std::vector<const T*> Items(std::optional<int> mask = {}) const {
        std::vector<const T*> found;
        for (const auto& [category, items] : _itemsByCat) {
            if (mask && (category & *mask) == 0) continue;
            for (const T& item : items) found.push_back(&item);
        }
        return found;
    }
    int Count() const { return int(Items().size()); }
    int IndexOf(const T* item) const {
        const auto all = Items();
        const auto found = std::ranges::find(all, item);
        return found == all.end() ? -1 : int(found - all.begin());
    }

    int GetTotalWeight(int mask) const {
        int total = 0;
        for (const T* item : Items(mask)) total += item->Weight;
        return total;
    }

    // Null if nothing fits the mask; the first one if none has a weight.
    const T* GetRandom(int mask) {
        const auto candidates = Items(mask);
        int drawn = (_ownRandom ? *_ownRandom : base::Random::Shared()).Range(0, GetTotalWeight(mask));
        for (const T* item : candidates) {
            if (drawn < item->Weight) return item;
            drawn -= item->Weight;
        }
        return candidates.empty() ? nullptr : candidates.front();
    }

private:
    base::OrderedMap<int, std::vector<T>> _itemsByCat;
    std::optional<base::Random> _ownRandom;
};

}  // namespace Zelk
