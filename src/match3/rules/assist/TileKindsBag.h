/*
 * Holds the candidate colours for a tile as a bit mask and draws one of them, evenly or by weight.
 * SetupUsed has to come first, because it gives each colour the bit of its place in the list.
 * After that Remove strikes colours out for one tile, a draw picks from what is left without
 * changing it, and Reset brings the full list back for the next tile.
 */
#pragma once

#include "match3/rules/FixedList.h"
#include "match3/rules/Random.h"
#include "match3/rules/TileVocabulary.h"

#include <algorithm>
#include <array>
#include <bit>

namespace Zelk {

using UsedKinds = FixedList<TileKinds, 8>;
// A number for every colour.
using KindCounts = std::array<int, static_cast<size_t>(TileKinds::COUNT)>;

// The colours that the next tile may get, in a fixed order. The last one that is left is taken without a draw.
class TileKindsBag {
public:
    void SetupUsed(const UsedKinds& kinds) {
        _used = kinds;
        _places = {};
        // A byte has room for the eight places that UsedKinds can hold. Three colours get 1, 2 and
        // 4. A colour outside the list keeps 0, so Remove does nothing for it and Contains is
        // false.
        for (int place = 0; place < _used.Count(); ++place)
            _places[static_cast<size_t>(_used[place])] = static_cast<uint8_t>(1 << place);
        Reset();
    }
    void Reset() { _left = (1u << _used.Count()) - 1; }
    void Remove(int kind) { _left &= ~uint32_t{_places[static_cast<size_t>(kind)]}; }
    bool Contains(TileKinds kind) const { return _left & _places[static_cast<size_t>(kind)]; }
    bool IsEmpty() const { return _left == 0; }

    TileKinds GetRandomKind(RandomSystem& random) const {
        // With every colour struck out the draw falls back to the whole list, so None comes back
        // only when the list itself is empty.
        const uint32_t from = _left ? _left : (1u << _used.Count()) - 1;
        const int count = std::popcount(from);
        if (count == 0) return TileKinds::None;
        return Nth(from, count == 1 && _left ? 0 : random.Next(count));
    }
    // Rare colours are the likelier ones.
    TileKinds GetRandomKindByDensity(RandomSystem& random, const KindCounts& density) const {
        const int most = *std::max_element(density.begin(), density.end());
        if (most == 0) return GetRandomKind(random);
        // The added 1 keeps the most frequent colour possible: counts of 3, 1 and 0 give the
        // weights 1, 3 and 4.
        return GetWeightedRandomKind(
            random, [&](TileKinds kind) { return static_cast<float>(most - density[static_cast<size_t>(kind)] + 1); });
    }
    template <class Weight>
    TileKinds GetWeightedRandomKind(RandomSystem& random, Weight weight) const {
        if (std::has_single_bit(_left)) return Nth(_left, 0);
        float total = 0;
        for (uint32_t left = _left; left; left &= left - 1) total += weight(Nth(left, 0));
        const float drawn = random.Next(total);
        float sum = 0;
        // The first colour whose running sum reaches the drawn number wins. With the weights 1, 3
        // and 4 a draw of 3.5 passes 1 and stops at 4, the second colour.
        for (uint32_t left = _left; left; left &= left - 1) {
            sum += weight(Nth(left, 0));
            if (sum >= drawn) return Nth(left, 0);
        }
        return GetRandomKind(random);
    }

private:
    // Clears the lowest set bit n times, then takes the place of the lowest one left: 0b1101 with
    // n = 1 becomes 0b1100, which is place 2. n must be below the number of set bits.
    TileKinds Nth(uint32_t from, int n) const {
        while (n-- > 0) from &= from - 1;
        return _used[std::countr_zero(from)];
    }

    UsedKinds _used;
    uint32_t _left = 0;  // a bit for each place in the list
    std::array<uint8_t, static_cast<size_t>(TileKinds::COUNT)> _places{};
};

}  // namespace Zelk
