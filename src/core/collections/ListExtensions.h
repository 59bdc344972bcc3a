#pragma once

#include "base/Random.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace Zelk {

// An iterator to any of them; end() if there is none.
template <class List>
auto GetRandomItem(List& items, base::Random& random = base::Random::Shared()) {
    return std::next(std::begin(items), random.Range(0, int(std::size(items))));
}

// The one that this draw (from 0 to the sum of the weights) falls on, the earlier one at a border.
// Weights that are no numbers or below 0 count as 0.
template <class List, class Weight>
auto GetItemByWeight(List& items, Weight weightOf, float draw) {
    float sum = 0;
    auto found = std::begin(items);
    for (auto item = std::begin(items); item != std::end(items); ++item) {
        float weight = weightOf(*item);
        if (!(weight > 0) || !std::isfinite(weight)) continue;
        found = item;
        sum += weight;
        if (sum >= draw) break;
    }
    return found;
}

// An iterator to one of them, each as likely as its weight says. If all weigh nothing, the first; end() if there is
// none.
template <class List, class Weight>
auto GetRandomItemByWeight(List& items, Weight weightOf, base::Random& random = base::Random::Shared()) {
    float total = 0;
    for (auto& item : items) {
        float weight = weightOf(item);
        if (weight > 0 && std::isfinite(weight)) total += weight;
    }
    return GetItemByWeight(items, weightOf, random.Range(0.0f, total));
}

// Mixes them. With a Random made from a seed, the same seed gives the same order.
template <class List>
void Shuffle(List& items, base::Random& random = base::Random::Shared()) {
    for (int last = int(std::size(items)) - 1; last > 0; last--) {
        using std::swap;
        swap(items[size_t(last)], items[size_t(random.Range(0, last + 1))]);
    }
}
template <class List>
void Shuffle(List& items, base::Random&& random) {
    Shuffle(items, random);
}

// The same order for the same seed, in which none has kept its place.
template <class List>
void Shuffle(List& items, int seed) {
    base::Random random{uint64_t(seed)};
    for (int last = int(std::size(items)) - 1; last > 0; last--) {
        using std::swap;
        swap(items[size_t(last)], items[size_t(random.Range(0, last))]);
    }
}

// Moves one item in front of the one that now stands at toIndex, or to the end. Returns its new place, -1 if it stays.
template <class List>
int MoveFromTo(List& items, int fromIndex, int toIndex) {
    int count = int(std::size(items));
    if (fromIndex == toIndex || fromIndex < 0 || toIndex < 0 || fromIndex >= count) return -1;
    auto at = [&](int index) { return items.begin() + index; };
    if (fromIndex > toIndex) {
        std::rotate(at(toIndex), at(fromIndex), at(fromIndex + 1));
        return toIndex;
    }
    int target = std::min(toIndex, count);
    std::rotate(at(fromIndex), at(fromIndex + 1), at(target));
    return target - 1;
}

}  // namespace Zelk
